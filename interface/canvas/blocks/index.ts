import { loadTypesetter } from "../../shared/text";
import type { BlockView } from "../blockView";
import { CodeCellBlock } from "./code/CodeCellBlock";
import { pythonColours } from "./code/CodeView";
import { LinkBlock } from "./link/LinkBlock";
import { ImageBlock } from "./pictures/ImageBlock";
import { measured } from "./services/MeasuredBlock";
import { ShapeBlock } from "./shape/ShapeBlock";
import { TableBlock } from "./table/TableBlock";
import { EquationBlock } from "./text/EquationBlock";
import { ParagraphBlock } from "./text/ParagraphBlock";

/** What shows a block, by its type. Types that are not here are kept as they are and shown as unknown. */
export const blockViews: Partial<Record<string, BlockView>> = {
  paragraph: measured(ParagraphBlock),
  equation: measured(EquationBlock),
  table: measured(TableBlock),
  code_cell: measured(CodeCellBlock),
  link: measured(LinkBlock),
  image: measured(ImageBlock),
  shape: measured(ShapeBlock),
};

/** Loads what blocks otherwise load when they are first shown, for pictures that are drawn at once. */
export async function prepareBlocks(): Promise<void> {
  await Promise.all([loadTypesetter(), pythonColours.load()]);
}

export { CopyBlockButton } from "./copy/CopyBlockButton";
export { InsertMenu } from "./insert/InsertMenu";
export { BlockServices } from "./services/BlockServices";
export { blocksToLatex } from "./copy/blockToLatex";
export { pictureAddresses } from "./pictures/Picture";

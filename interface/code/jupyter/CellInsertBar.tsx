import { Button, classNames } from "../../shared/controls";
import type { IpynbCellType } from "./ipynb";

/** Adds a cell where it stands. Between cells it shows itself only under the pointer or the keyboard. */
export function CellInsertBar({
  onInsert,
  always,
}: {
  onInsert(type: IpynbCellType): void;
  always?: boolean;
}) {
  return (
    <div
      className={classNames(
        "flex items-center justify-center gap-2",
        always ? "py-4" : "relative z-10 h-3 opacity-0 focus-within:opacity-100 hover:opacity-100",
      )}
    >
      <Button small className={classNames(!always && "h-5")} onClick={() => onInsert("code")}>
        + Code
      </Button>
      <Button small className={classNames(!always && "h-5")} onClick={() => onInsert("markdown")}>
        + Markdown
      </Button>
    </div>
  );
}

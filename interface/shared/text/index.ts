export { HIDDEN_BLOCK_LANGS, stripInternalThinking } from "../../../bridge/rules/hiddenText";
export { HighlightedCode } from "./blocks/HighlightedCode";
export { jumpToEquation } from "./equations/jumpToEquation";
export { renderInline } from "./inline/Inline";
export { normalizeDisplayMath } from "./math/displayMath";
export { repairMath } from "./math/repairMath";
export { TypesetMath } from "./math/TypesetMath";
export { loadTypesetter, typesetCached, typesettingProblem, useTypesetter } from "./math/typeset";
export { ScientificMarkdown, type ScientificMarkdownProps } from "./ScientificMarkdown";

import {
  autocompletion,
  closeBrackets,
  closeBracketsKeymap,
  completionKeymap,
  type CompletionSource,
} from "@codemirror/autocomplete";
import { defaultKeymap, history, historyKeymap, indentWithTab } from "@codemirror/commands";
import {
  bracketMatching,
  codeFolding,
  foldGutter,
  foldKeymap,
  indentOnInput,
  indentUnit,
} from "@codemirror/language";
import { lintGutter, lintKeymap, linter, type Diagnostic } from "@codemirror/lint";
import { highlightSelectionMatches, search, searchKeymap } from "@codemirror/search";
import { EditorState, Prec, type Extension } from "@codemirror/state";
import {
  crosshairCursor,
  drawSelection,
  dropCursor,
  EditorView,
  highlightActiveLine,
  highlightActiveLineGutter,
  highlightSpecialChars,
  keymap,
  lineNumbers,
  rectangularSelection,
  type Command,
  type KeyBinding,
} from "@codemirror/view";
import { restingCursor } from "./restingCursor";

export interface BaseEditorOptions {
  lineWrapping?: boolean;
  /** Also how far a step of indentation goes, in spaces. */
  tabSize?: number;
  /** Short programs need no gutter for it. */
  folding?: boolean;
  /** Take the place of the language's own. */
  completionSources?: CompletionSource[];
  activateOnTyping?: boolean;
  lintSource?(text: string, view: EditorView): readonly Diagnostic[] | Promise<readonly Diagnostic[]>;
  /** How long after the last change the text is checked, in ms. */
  lintDelay?: number;
  /** Win over everything built in. */
  extraKeys?: readonly KeyBinding[];
  /** Takes Mod-g and Mod-Alt-g. */
  goToLine?: Command;
}

/** The component's own words in the form that the rest of the workspace has. */
const FIND_WORDS = {
  next: "Next",
  previous: "Previous",
  all: "Select all",
  "match case": "Match case",
  regexp: "Regular expression",
  "by word": "Whole words",
  replace: "Replace",
  "replace all": "Replace all",
};

const GO_TO_LINE_KEYS = ["Mod-g", "Mod-Alt-g"];

/**
 * What every source editor can do. The language (`loadCodeLanguage`) and a look (`codeEditorExtensions`,
 * `latexEditorExtensions`) are added to it. Build it once for an editor and keep it.
 */
export function baseEditorExtensions({
  lineWrapping = false,
  tabSize = 2,
  folding = true,
  completionSources,
  activateOnTyping = true,
  lintSource,
  lintDelay = 500,
  extraKeys = [],
  goToLine,
}: BaseEditorOptions = {}): Extension {
  return [
    lineNumbers(),
    highlightActiveLineGutter(),
    highlightSpecialChars({ render: controlSign }),
    history(),
    folding ? [codeFolding(), foldGutter({ openText: "⌄", closedText: "›" })] : [],
    drawSelection(),
    restingCursor,
    dropCursor(),
    EditorState.allowMultipleSelections.of(true),
    indentOnInput(),
    indentUnit.of(" ".repeat(tabSize)),
    EditorState.tabSize.of(tabSize),
    bracketMatching(),
    closeBrackets(),
    rectangularSelection(),
    crosshairCursor(),
    highlightActiveLine(),
    highlightSelectionMatches(),
    search({ top: true }),
    EditorState.phrases.of(FIND_WORDS),
    autocompletion({
      activateOnTyping,
      closeOnBlur: true,
      maxRenderedOptions: 60,
      icons: true,
      defaultKeymap: false,
      override: completionSources,
    }),
    lineWrapping ? EditorView.lineWrapping : [],
    lintSource
      ? [lintGutter(), linter((view) => lintSource(view.state.doc.toString(), view), { delay: lintDelay })]
      : [],
    extraKeys.length > 0 ? Prec.highest(keymap.of(extraKeys)) : [],
    keymap.of([
      ...closeBracketsKeymap,
      // Before the editing keys, so that an open list of completions gets the keys that both have.
      ...completionKeymap,
      ...searchKeys(goToLine),
      ...historyKeymap,
      ...foldKeymap,
      ...lintKeymap,
      ...defaultKeymap,
      indentWithTab,
    ]),
  ];
}

/** The component's own signs for control characters are missing in many fonts. */
function controlSign(code: number, description: string | null, sign: string): HTMLElement {
  const element = document.createElement("span");
  element.className = "cm-specialChar";
  element.title = description ?? "";
  element.ariaLabel = description;
  element.textContent = code < 32 ? `^${String.fromCharCode(code + 64)}` : sign;
  return element;
}

function searchKeys(goToLine: Command | undefined): readonly KeyBinding[] {
  if (!goToLine) return searchKeymap;
  return [
    ...searchKeymap.filter((binding) => !GO_TO_LINE_KEYS.includes(binding.key ?? "")),
    ...GO_TO_LINE_KEYS.map((key) => ({ key, run: goToLine, preventDefault: true })),
  ];
}

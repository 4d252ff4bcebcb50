import { useEffect, useState } from "react";
import { CodeEditor, editorFontStack, editorPalette, type CodeEditorProps } from "../../shared/editor";
import { takeTurn } from "./turns";

interface CellEditorProps extends CodeEditorProps {
  /** The keyboard shall go into it now. */
  isWanted: boolean;
}

/** A cell's editor. While the notebook flies past, and until its turn comes, only the text is shown. */
export function CellEditor({ isWanted, ...editor }: CellEditorProps) {
  const [isMade, setMade] = useState(isWanted);
  const [wasPressed, setPressed] = useState(false);
  if ((isWanted || wasPressed) && !isMade) setMade(true);
  useEffect(() => (isMade ? undefined : takeTurn(() => setMade(true))), [isMade]);
  return (
    <div className="overflow-hidden rounded-md border border-hairline bg-page focus-within:border-violet-400">
      {isMade ? (
        <CodeEditor autoFocus={wasPressed} {...editor} />
      ) : (
        <PlainText text={editor.value} onPress={() => setPressed(true)} />
      )}
    </div>
  );
}

/** Stands where the editor will have its text. */
function PlainText({ text, onPress }: { text: string; onPress(): void }) {
  const { paper, gutter, border, ink } = editorPalette;
  return (
    <div
      onClick={onPress}
      className="flex text-[13px] leading-[1.65]"
      style={{ background: paper, color: ink }}
    >
      <div className="w-[43.6px] shrink-0 border-r" style={{ background: gutter, borderColor: border }} />
      <pre className="py-1.5 pl-1.5" style={{ fontFamily: editorFontStack }}>{`${text}\n`}</pre>
    </div>
  );
}

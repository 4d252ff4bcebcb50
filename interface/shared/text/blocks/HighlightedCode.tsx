import { Check, Copy } from "lucide-react";
import { useEffect, useState } from "react";
import { useCopy } from "../../clipboard/useCopy";
import { highlightCode, type CodeSpan } from "./highlight";

/** A code block with its language and a button that copies it. */
export function HighlightedCode({
  code,
  lang,
  isOpen = false,
}: {
  code: string;
  lang: string;
  /** The code is still being written; it gets its colours when it is complete. */
  isOpen?: boolean;
}) {
  const spans = useColours(code, lang, isOpen);
  return (
    <div className="my-2 overflow-hidden rounded-lg bg-stone-900 text-stone-100">
      <header className="flex items-center gap-2 border-b border-white/10 py-1 pr-1 pl-3 text-[11px] text-stone-400">
        <span aria-hidden className="size-1.5 rounded-full bg-emerald-400" />
        <span className="flex-1 font-mono">{lang.split(":")[0]?.trim().toLowerCase() || "code"}</span>
        <CopyCode code={code} />
      </header>
      <pre className="overflow-x-auto px-3 py-2.5 font-mono text-[12.5px] leading-[1.55]">
        <code>
          {spans?.map((span, index) =>
            span.look ? (
              <span key={index} className={span.look}>
                {span.text}
              </span>
            ) : (
              span.text
            ),
          ) ?? code}
        </code>
      </pre>
    </div>
  );
}

function useColours(code: string, lang: string, isOpen: boolean): CodeSpan[] | null {
  const [coloured, setColoured] = useState<{ code: string; spans: CodeSpan[] | null }>();
  useEffect(() => {
    if (isOpen) return;
    let isCurrent = true;
    highlightCode(code, lang).then(
      (spans) => isCurrent && setColoured({ code, spans }),
      // A grammar that does not load leaves the code plain.
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [code, lang, isOpen]);
  return coloured?.code === code ? coloured.spans : null;
}

function CopyCode({ code }: { code: string }) {
  const { isCopied, copy } = useCopy(code);
  const Icon = isCopied ? Check : Copy;
  return (
    <button
      type="button"
      title="Copy code"
      onClick={(event) => {
        event.stopPropagation();
        copy();
      }}
      className="flex h-6 items-center gap-1 rounded px-1.5 hover:bg-white/10 hover:text-stone-100"
    >
      <Icon size={13} aria-hidden />
      {isCopied ? "Copied!" : "Copy"}
    </button>
  );
}

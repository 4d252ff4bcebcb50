import { Check, Copy } from "lucide-react";
import { memo, useEffect, useMemo, useState } from "react";
import { useCopy } from "../../clipboard/useCopy";
import { loadColouring, loadedColouring, type CodeSpan, type Colouring } from "./highlight";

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
  const plain = useMemo(() => partsOfCode(code), [code]);
  const coloured = useColouredParts(code, lang, isOpen);
  return (
    <div className="my-2 overflow-hidden rounded-lg bg-stone-900 text-stone-100">
      <header className="flex items-center gap-2 border-b border-white/10 py-1 pr-1 pl-3 text-[11px] text-stone-400">
        <span aria-hidden className="size-1.5 rounded-full bg-emerald-400" />
        <span className="flex-1 font-mono">{lang.split(":")[0]?.trim().toLowerCase() || "code"}</span>
        <CopyCode code={code} />
      </header>
      <pre className="overflow-x-auto px-3 py-2.5 font-mono text-[12.5px] leading-[1.55]">
        <code>
          {plain.map((text, index) => (
            <CodePart key={index} text={text} spans={coloured[index]} />
          ))}
        </code>
      </pre>
    </div>
  );
}

/** The browser lays out each part alone, so that neither a new line nor colours cost the whole of a long code. */
const LINES_IN_PART = 40;

function partsOfCode(code: string): string[] {
  const lines = code.split(/(?<=\n)/);
  const parts: string[] = [];
  for (let at = 0; at < lines.length; at += LINES_IN_PART)
    parts.push(lines.slice(at, at + LINES_IN_PART).join(""));
  return parts;
}

function partsOfSpans(spans: readonly CodeSpan[]): CodeSpan[][] {
  const parts: CodeSpan[][] = [[]];
  let lines = 0;
  for (const span of spans) {
    parts.at(-1)?.push(span);
    if (span.text === "\n" && ++lines % LINES_IN_PART === 0) parts.push([]);
  }
  return parts;
}

const CodePart = memo(function CodePart({ text, spans }: { text: string; spans: CodeSpan[] | undefined }) {
  return (
    <span className="block">
      {spans?.map((span, index) =>
        span.look ? (
          <span key={index} className={span.look}>
            {span.text}
          </span>
        ) : (
          span.text
        ),
      ) ?? text}
    </span>
  );
});

/** Longer code stays plain: colours are not worth holding the page for. */
const LONGEST = 50_000;

/** How many parts get their colours at a time. */
const AT_A_TIME = 2;

/** The parts that have colours by now, from the first. */
function useColouredParts(code: string, lang: string, isOpen: boolean): CodeSpan[][] {
  const colouring = useColouring(lang);
  const parts = useMemo(
    () => (colouring && !isOpen && code.length <= LONGEST ? partsOfSpans(colouring(code)) : []),
    [code, colouring, isOpen],
  );
  const [progress, setProgress] = useState({ parts, count: AT_A_TIME });
  const count = progress.parts === parts ? progress.count : AT_A_TIME;
  useEffect(() => {
    if (count >= parts.length) return;
    const frame = requestAnimationFrame(() => setProgress({ parts, count: count + AT_A_TIME }));
    return () => cancelAnimationFrame(frame);
  }, [parts, count]);
  return parts.slice(0, count);
}

function useColouring(lang: string): Colouring | null {
  const [, setLoaded] = useState<Colouring | null>();
  const colouring = loadedColouring(lang);
  useEffect(() => {
    if (colouring !== undefined) return;
    let isCurrent = true;
    loadColouring(lang).then(
      (loaded) => isCurrent && setLoaded(() => loaded),
      // A grammar that does not load leaves the code plain.
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [lang, colouring]);
  return colouring ?? null;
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

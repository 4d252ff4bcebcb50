import { memo, useEffect, useRef } from "react";
import { classNames } from "../../shared/controls";
import { PrintedText } from "../editor/runs/PrintedText";
import { HtmlOutputFrame } from "./HtmlOutputFrame";
import { isRecord, joinIpynbSource, type IpynbOutput } from "./ipynb";
import { NotebookMarkdown } from "./NotebookMarkdown";
import { stripAnsi } from "./outputs";
import { CodedPicture, Picture } from "./Picture";

const TINTS = {
  plain: "",
  warning: "bg-amber-50 text-amber-950",
  error: "bg-rose-50 text-rose-950",
};

/** One output of a code cell. Outputs may be long, so a key in the cell does not draw them again. */
export const OutputView = memo(function OutputView({ output }: { output: IpynbOutput }) {
  switch (output.output_type) {
    case "stream":
      return (
        <TextBlock
          text={joinIpynbSource(output.text)}
          tint={output.name === "stderr" ? "warning" : "plain"}
        />
      );
    case "error": {
      const short = `${joinIpynbSource(output.ename)}: ${joinIpynbSource(output.evalue)}`;
      const whole = Array.isArray(output.traceback)
        ? output.traceback.map(joinIpynbSource).join("\n")
        : short;
      return <TextBlock text={whole} tint="error" isFollowed />;
    }
    case "display_data":
    case "execute_result": {
      const count = output.output_type === "execute_result" ? output.execution_count : null;
      return (
        <div className="flex items-start gap-2">
          {typeof count === "number" && (
            <span className="shrink-0 pt-1 pl-3 font-mono text-[11px] text-faint">Out[{count}]:</span>
          )}
          <div className="min-w-0 flex-1">
            <MimeBundleView data={isRecord(output.data) ? output.data : {}} />
          </div>
        </div>
      );
    }
    default:
      return null;
  }
});

/** The richest form of a value that can be shown here. */
export function MimeBundleView({ data }: { data: Record<string, unknown> }) {
  const valueOf = (mime: string): string => (mime in data ? joinIpynbSource(data[mime]) : "");
  for (const mime of ["image/png", "image/jpeg"]) {
    const picture = valueOf(mime).replace(/\s+/g, "");
    if (picture) return <CodedPicture type={mime} content={picture} />;
  }
  const svg = valueOf("image/svg+xml");
  if (svg) return <Picture address={`data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`} />;
  const html = valueOf("text/html");
  if (html) return <HtmlOutputFrame html={html} />;
  const text = valueOf("text/markdown") || valueOf("text/latex");
  if (text) return <NotebookMarkdown content={text} className="px-3 py-1" />;
  if ("text/plain" in data) return <TextBlock text={valueOf("text/plain")} tint="plain" />;
  const isWidget = "application/vnd.jupyter.widget-view+json" in data;
  return (
    <p className="px-3 py-1 text-secondary text-faint italic">
      {isWidget
        ? "An interactive widget — it displays only in Jupyter."
        : `Output of type ${Object.keys(data).join(", ") || "unknown"} is not shown here.`}
    </p>
  );
}

interface TextBlockProps {
  text: string;
  tint?: keyof typeof TINTS;
  /** Shows the end, where the news are. */
  isFollowed?: boolean;
}

export function TextBlock({ text, tint = "plain", isFollowed = false }: TextBlockProps) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (isFollowed && text && place.current) place.current.scrollTop = place.current.scrollHeight;
  }, [text, isFollowed]);
  return (
    <div ref={place} className={classNames("max-h-[420px] overflow-y-auto px-3 py-1", TINTS[tint])}>
      <PrintedText text={stripAnsi(shortened(text))} />
    </div>
  );
}

const [SHOWN_FIRST, SHOWN_LAST] = [1_000_000, 300_000];

/** The page would not survive a text of a hundred megabytes; the file keeps it whole. */
function shortened(text: string): string {
  const left = text.length - SHOWN_FIRST - SHOWN_LAST;
  if (left <= 0) return text;
  const size = Math.max(1, Math.round(left / 1_000_000));
  return `${text.slice(0, SHOWN_FIRST)}\n\n… ${size} MB more are in the file …\n\n${text.slice(-SHOWN_LAST)}`;
}

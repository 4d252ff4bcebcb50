/*
 * Renders Markdown that contains LaTeX as React elements. Formulas are first swapped for numbered
 * markers, the remaining text is lexed by marked, and the token tree is walked by two sets of
 * components: Blocks and Block for block tokens, Inline and renderInline for what stands inside a
 * line. The list of protected spans travels down unchanged beside the tokens, since a marker is
 * only an index into it. At the leaves, Text turns markers back into formulas and references into
 * small labels, while code and pictures get the original source back.
 */
import { Lexer, type Token, type Tokens } from "marked";
import { Fragment, memo, useMemo, type ReactNode } from "react";
import {
  classifyMathSpan,
  protectMathSpans,
  restoreMathSpans,
  splitProtectedText,
  unwrapMathSpan,
} from "../../../shared/latex";
import { DisplayMath, InlineMath } from "./Formula";
import { ProjectImage } from "./ProjectImage";
import { joinSoftBreaks, sectionCommandsToHeadings, splitReferences } from "./prose";

export interface MarkdownTextProps {
  text: string;
  /** Joins lines that were broken only to fit an editor's width. */
  softBreaks?: boolean;
}

/** Markdown with formulas, references and the project's pictures. */
export const MarkdownText = memo(function MarkdownText({ text, softBreaks = false }: MarkdownTextProps) {
  // The order matters. Formulas are protected first, so that Markdown does not read their
  // underscores or asterisks as emphasis. Section commands become headings before lines are
  // joined, because joinSoftBreaks keeps a line starting with "### " apart but would join a bare
  // \section{A} to the line after it. Tokens and spans are returned together, as the markers in
  // the one fit only the other.
  const { tokens, spans } = useMemo(() => {
    const safe = protectMathSpans(text);
    const prose = sectionCommandsToHeadings(safe.text);
    return {
      tokens: new Lexer().lex(softBreaks ? joinSoftBreaks(prose, safe.spans) : prose),
      spans: safe.spans,
    };
  }, [text, softBreaks]);
  return (
    <div className="flex flex-col gap-2 leading-relaxed">
      <Blocks tokens={tokens} spans={spans} />
    </div>
  );
});

/**
 * The tokens may be undefined because marked leaves children out on some tokens; Blocks and Inline
 * then render nothing.
 */
interface Tokened {
  tokens: readonly Token[] | undefined;
  spans: readonly string[];
}

function Blocks({ tokens, spans }: Tokened) {
  return tokens?.map((token, index) => <Block key={index} token={token} spans={spans} />);
}

function Block({ token, spans }: { token: Token; spans: readonly string[] }): ReactNode {
  switch (token.type) {
    case "space":
    // A link definition has already been resolved into the links that use it, so it leaves nothing
    // to draw.
    case "def":
      return null;
    case "hr":
      return <hr className="border-hairline" />;
    case "heading": {
      const { depth, tokens } = token as Tokens.Heading;
      return (
        <div className={depth <= 2 ? "text-[1.15em] font-semibold" : "font-semibold"}>
          <Inline tokens={tokens} spans={spans} />
        </div>
      );
    }
    case "list":
      return <List list={token as Tokens.List} spans={spans} />;
    // Protection ran before the lexer knew what was code, so a $x$ inside a code block is a marker
    // by now and has to be turned back into its source.
    case "code":
      return (
        <pre className="overflow-x-auto rounded-md bg-desk px-3 py-2 font-mono text-[0.85em]">
          {restoreMathSpans((token as Tokens.Code).text, spans)}
        </pre>
      );
    case "blockquote":
      return (
        <blockquote className="flex flex-col gap-2 border-l-2 border-edge pl-3 text-soft">
          <Blocks tokens={(token as Tokens.Blockquote).tokens} spans={spans} />
        </blockquote>
      );
    case "table":
      return <Table table={token as Tokens.Table} spans={spans} />;
    // Tokens without a case of their own, such as raw HTML, end here too and are shown as plain
    // text instead of becoming markup.
    default:
      return <Paragraph token={token} spans={spans} />;
  }
}

function Paragraph({ token, spans }: { token: Token; spans: readonly string[] }) {
  const { text, tokens } = token as Partial<Tokens.Paragraph>;
  // Trimming matters for the next test: white space around a lone formula would count as a text
  // part beside it.
  const parts = splitProtectedText((text ?? token.raw).trim(), spans);
  const only = parts.length === 1 && parts[0]?.type === "span" ? parts[0].value : null;
  // A paragraph that is nothing but $$x$$ gets the centred, scrolling frame. A lone $x$ or a tie
  // is left to the ordinary text flow below.
  if (only !== null && !["inline", "tie"].includes(classifyMathSpan(only))) {
    return <MathSpan source={only} isBlock />;
  }
  return (
    <div className="break-words whitespace-pre-wrap">
      {tokens?.length ? (
        <Inline tokens={tokens} spans={spans} />
      ) : (
        <Text text={text ?? token.raw} spans={spans} />
      )}
    </div>
  );
}

function List({ list, spans }: { list: Tokens.List; spans: readonly string[] }) {
  const items = list.items.map((item, index) => (
    <li key={index} className="pl-1">
      {item.tokens.map((token, part) => {
        if (token.type === "space" || token.type === "checkbox") return null;
        // Items of a tight list hold text tokens and those of a loose list hold paragraphs. Both
        // are rendered inline, so the words stay beside the bullet; nested lists, code and the
        // like go through Block.
        const isLine = token.type === "text" || token.type === "paragraph";
        return isLine ? (
          <Inline key={part} tokens={(token as Tokens.Text).tokens ?? [token]} spans={spans} />
        ) : (
          <Block key={part} token={token} spans={spans} />
        );
      })}
    </li>
  ));
  return list.ordered ? (
    <ol start={Number(list.start) || 1} className="list-decimal pl-6">
      {items}
    </ol>
  ) : (
    <ul className="list-disc pl-5">{items}</ul>
  );
}

function Table({ table, spans }: { table: Tokens.Table; spans: readonly string[] }) {
  const look = "border border-hairline px-2 py-1 text-left align-top";
  return (
    <div className="overflow-x-auto">
      <table className="border-collapse">
        <thead>
          <tr>
            {table.header.map((cell, column) => (
              <th key={column} className={`${look} bg-paper font-semibold`}>
                <Inline tokens={cell.tokens} spans={spans} />
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {table.rows.map((row, index) => (
            <tr key={index}>
              {row.map((cell, column) => (
                <td key={column} className={look}>
                  <Inline tokens={cell.tokens} spans={spans} />
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

function Inline({ tokens, spans }: Tokened) {
  return tokens?.map((token, index) => <Fragment key={index}>{renderInline(token, spans)}</Fragment>);
}

function renderInline(token: Token, spans: readonly string[]): ReactNode {
  // A function, so that children are rendered only for the token types that ask for them.
  const inner = (): ReactNode => <Inline tokens={(token as Tokens.Strong).tokens} spans={spans} />;
  switch (token.type) {
    case "strong":
      return <strong className="font-semibold">{inner()}</strong>;
    case "em":
      return <em>{inner()}</em>;
    case "del":
      return <del className="opacity-60">{inner()}</del>;
    case "codespan":
      return (
        <code className="rounded bg-ink/6 px-1 py-px font-mono text-[0.88em]">
          {restoreMathSpans((token as Tokens.Codespan).text, spans)}
        </code>
      );
    case "br":
      return <br />;
    case "link":
      return (
        <a href={(token as Tokens.Link).href} className="text-emerald-700 underline underline-offset-2">
          {inner()}
        </a>
      );
    case "image": {
      // An address or alt text may contain dollar signs that were taken for a formula, so both are
      // restored before the picture is looked up.
      const { href, text } = token as Tokens.Image;
      return <ProjectImage address={restoreMathSpans(href, spans)} alt={restoreMathSpans(text, spans)} />;
    }
    case "escape":
      return token.raw;
    case "text":
      // The text token of a list item can carry children with emphasis or links; only a leaf goes
      // to Text.
      if ((token as Tokens.Text).tokens?.length) return inner();
      return <Text text={(token as Tokens.Text).text} spans={spans} />;
    default:
      return <Text text={token.raw} spans={spans} />;
  }
}

function Text({ text, spans }: { text: string; spans: readonly string[] }) {
  const parts = splitProtectedText(text, spans);
  return parts.map((part, index) => {
    if (part.type === "span") return <MathSpan key={index} source={part.value} />;
    // A formula on a line of its own breaks the line already.
    const start = isDisplay(parts[index - 1]) ? part.value.trimStart() : part.value;
    // The surrounding paragraph preserves line breaks, so "so", a display formula and "then" on
    // three lines would otherwise show extra blank space around the formula. Text beside an inline
    // formula keeps its spaces.
    const words = isDisplay(parts[index + 1]) ? start.trimEnd() : start;
    return <Fragment key={index}>{withReferences(words)}</Fragment>;
  });
}

/**
 * Takes undefined because the first and last parts have no neighbour on one side.
 */
function isDisplay(part: { type: string; value: string } | undefined): boolean {
  return part?.type === "span" && ["display", "environment"].includes(classifyMathSpan(part.value));
}

/**
 * "see \cite{a,b}" becomes the plain text "see " and a label "[a, b]" that shows the whole command
 * as its tip.
 */
function withReferences(text: string): ReactNode {
  return splitReferences(text).map((part, index) =>
    part.command === undefined ? (
      part.text
    ) : (
      <span
        key={index}
        data-tip={part.command}
        className="rounded bg-ink/6 px-1 font-mono text-[0.8em] whitespace-nowrap text-soft"
      >
        {part.text}
      </span>
    ),
  );
}

/**
 * Ties, comments and inline formulas return early, so isBlock affects only display formulas and
 * environments.
 */
function MathSpan({ source, isBlock = false }: { source: string; isBlock?: boolean }) {
  const kind = classifyMathSpan(source);
  if (kind === "tie") return "\u00a0";
  if (kind === "comment") return <span className="font-mono text-[0.8em] text-faint">{source}</span>;
  if (kind === "inline") return <InlineMath tex={unwrapMathSpan(source)} />;
  const math = <DisplayMath tex={unwrapMathSpan(source)} />;
  return isBlock ? <div className="my-1 overflow-x-auto overflow-y-hidden text-center">{math}</div> : math;
}

/*
 * Turns one line or cell of text into React elements. `renderInline` lexes the text once, then
 * `renderTokens` and `renderToken` call each other down the token tree, through mended formulas,
 * bold, emphasis and the labels of references. Plain text goes out as React children, so a tag in
 * it shows as characters. File targets become links by way of `localPathAddress`, and other
 * Markdown links stay live only for http, https and mailto.
 */
import { Fragment, type ReactNode } from "react";
import { baseName } from "../../../../bridge/rules/paths";
import { isFileAddress, filePathOf } from "../../../../bridge/rules/fileAddress";
import { TypesetMath } from "../math/TypesetMath";
import { lexInline, type FormulaToken, type InlineToken, type ReferenceToken } from "./lexInline";
import { Picture } from "./Picture";
import { localPathAddress } from "./links";

/** The elements of one line or cell of text, mathematics included. */
export function renderInline(text: string): ReactNode {
  return text === "" ? null : renderTokens(lexInline(text));
}

/**
 * The parameter is loose because nested tokens carry marked's own type, hence the cast. The
 * position serves as key, since tokens have no identity of their own.
 */
function renderTokens(tokens: readonly { type: string }[]): ReactNode {
  return (tokens as InlineToken[]).map((token, index) => (
    <Fragment key={index}>{renderToken(token)}</Fragment>
  ));
}

function renderToken(token: InlineToken): ReactNode {
  switch (token.type) {
    case "formula":
      return <Formula token={token} />;
    // A repaired formula can hold prose too, so its parts are drawn in its place without a
    // wrapper.
    case "mended":
      return renderTokens(token.tokens);
    case "reference":
      return token.isPicture ? (
        <Picture source={token.target} alt={token.label} />
      ) : (
        <Reference token={token} />
      );
    case "path":
      return <FileLink path={token.raw}>{baseName(token.raw)}</FileLink>;
    case "codespan":
      return <code className="rounded bg-ink/6 px-1 py-px font-mono text-[0.88em]">{token.text}</code>;
    case "strong":
      return <strong className="font-semibold">{renderTokens(token.tokens)}</strong>;
    case "em":
      return <em>{renderTokens(token.tokens)}</em>;
    case "link":
      return <BareAddress address={token.href} />;
    case "br":
      return <br />;
    // Text and escapes end here. The `text` of an escape has lost its backslash, so `\[` shows as
    // `[`.
    default:
      return token.text;
  }
}

/**
 * Direction is fixed to left to right, so that mathematics keeps its order inside right-to-left
 * text. A wide display formula scrolls within its own block.
 */
function Formula({ token }: { token: FormulaToken }) {
  const math = <TypesetMath tex={token.tex} displayMode={token.isDisplay} fallback={token.source} />;
  return token.isDisplay ? (
    <span
      dir="ltr"
      className="math-block my-1.5 block overflow-x-auto overflow-y-hidden py-1"
      data-tex={token.tex}
    >
      {math}
    </span>
  ) : (
    <span dir="ltr" className="math-inline" data-tex={token.tex}>
      {math}
    </span>
  );
}

const LINK_LOOK =
  "text-emerald-700 underline decoration-emerald-700/35 underline-offset-2 hover:decoration-current";

function Reference({ token }: { token: ReferenceToken }) {
  const label = renderTokens(token.tokens);
  if (isFileAddress(token.target)) return <FileLink path={filePathOf(token.target)}>{label}</FileLink>;
  // A target with another scheme, or with none, keeps its label and gets no link.
  if (!/^(https?|mailto):/i.test(token.target)) return label;
  return (
    <a href={token.target} className={LINK_LOOK}>
      {label}
    </a>
  );
}

function FileLink({ path, children }: { path: string; children: ReactNode }) {
  return (
    <a href={localPathAddress(path)} className={LINK_LOOK}>
      📄 {children}
    </a>
  );
}

const SHOWN_ADDRESS = 34;

/**
 * The suffix must end the address: `a.png` becomes a picture, `a.png?x=1` stays a link. Up to 34
 * characters are shown whole; a longer address shows its first 31 and an ellipsis.
 */
function BareAddress({ address }: { address: string }) {
  if (/\.(gif|jpe?g|png|webp|mp4|webm|mov)$/i.test(address)) return <Picture source={address} alt="" />;
  return (
    <a href={address} className={`${LINK_LOOK} inline-block max-w-[220px] truncate align-bottom`}>
      {address.length <= SHOWN_ADDRESS ? address : `${address.slice(0, SHOWN_ADDRESS - 3)}…`}
    </a>
  );
}

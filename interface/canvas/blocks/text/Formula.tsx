import { memo } from "react";
import { classNames } from "../../../shared/controls";
import { typesetCached, typesettingProblem, useTypesetter } from "../../../shared/text";

/** A typeset formula; one that does not parse shows its source, and why on hover. */
const Formula = memo(function Formula({ tex, isDisplay }: { tex: string; isDisplay: boolean }) {
  const isReady = useTypesetter();
  const markup = isReady ? typesetCached(tex, isDisplay) : null;
  if (!isReady) return <span className="font-mono text-[0.85em] text-faint">{tex}</span>;
  if (markup === null) {
    return (
      <code
        data-tip={typesettingProblem(tex, isDisplay)}
        className={classNames(
          "rounded border border-red-200 bg-red-50 font-mono text-red-800",
          isDisplay
            ? "block px-2 py-1 text-left text-[0.85em] break-all whitespace-pre-wrap"
            : "px-1 text-[0.8em]",
        )}
      >
        {tex}
      </code>
    );
  }
  // The typesetter escapes what it was given: this is the only markup that is put in as it is.
  return <span className={isDisplay ? "block" : undefined} dangerouslySetInnerHTML={{ __html: markup }} />;
});

export function DisplayMath({ tex }: { tex: string }) {
  return <Formula tex={tex} isDisplay />;
}

export function InlineMath({ tex }: { tex: string }) {
  return <Formula tex={tex} isDisplay={false} />;
}

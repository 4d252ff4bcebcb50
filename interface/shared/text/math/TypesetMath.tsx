import { memo } from "react";
import { stripProvenanceTags } from "./provenanceTags";
import { typesetCached, useTypesetter } from "./typeset";

/** A typeset formula, or its source when it cannot be typeset. */
export const TypesetMath = memo(function TypesetMath({
  tex,
  displayMode = false,
  fallback,
}: {
  tex: string;
  displayMode?: boolean;
  /** The source as it was written. */
  fallback: string;
}) {
  const isReady = useTypesetter();
  const markup = isReady ? typesetCached(displayMode ? stripProvenanceTags(tex) : tex, displayMode) : null;
  // The typesetter escapes what it was given: this is the only markup that is put in as it is.
  if (markup !== null) return <span dangerouslySetInnerHTML={{ __html: markup }} />;
  if (!displayMode) {
    return (
      <span
        className="font-mono text-[0.9em]"
        title={isReady ? "This could not be typeset; its LaTeX source is shown" : undefined}
      >
        {fallback}
      </span>
    );
  }
  return (
    <span
      className="block text-left font-mono text-[0.85em] break-all whitespace-pre-wrap"
      title={isReady ? "This equation could not be typeset; its LaTeX source is shown" : undefined}
    >
      {fallback.trim()}
    </span>
  );
});

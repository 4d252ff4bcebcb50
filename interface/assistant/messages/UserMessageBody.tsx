/*
 * Splits a sent message into typed text and long pastes, then draws pictures first, the text next
 * and the pastes last as chips. Pictures that fail to load are remembered and hidden, and a click
 * on one that loads opens it through onOpenUrl.
 */
import { useState } from "react";
import { bridge } from "../../shared/bridge/bridge";
import { MentionText } from "../composer/MentionText";
import { splitPastedBlocks } from "../composer/messageText";
import { PastedTextChip } from "../composer/PastedTextChip";

/** What the user sent: the pictures, the text, and its long pastes as chips. */
export function UserMessageBody({
  content,
  images = [],
  onOpenUrl,
}: {
  content: string;
  images?: readonly string[];
  onOpenUrl(url: string): void;
}) {
  const pieces = splitPastedBlocks(content);
  const pastes = pieces.filter((piece) => piece.kind === "paste");
  // Typed parts are joined as if the pastes between them were not there. A message made of pastes
  // alone gives an empty string, and then no paragraph is drawn.
  const text = pieces
    .filter((piece) => piece.kind === "text")
    .map((piece) => piece.text)
    .join("")
    .trim();
  return (
    <div className="flex flex-col gap-2">
      <Pictures paths={images} onOpenUrl={onOpenUrl} />
      {text && (
        <p dir="auto" className="leading-[1.55] break-words whitespace-pre-wrap select-text">
          <MentionText text={text} />
        </p>
      )}
      {pastes.length > 0 && (
        <div className="flex flex-wrap justify-end gap-2">
          {pastes.map((paste, index) => (
            <PastedTextChip key={index} text={paste.text} />
          ))}
        </div>
      )}
    </div>
  );
}

function Pictures({ paths, onOpenUrl }: { paths: readonly string[]; onOpenUrl(url: string): void }) {
  const [broken, setBroken] = useState<readonly string[]>([]);
  // This also covers an empty list, because every() is true when there is nothing to test.
  if (paths.every((path) => broken.includes(path))) return null;
  // Broken pictures stay in the list as hidden buttons, so the others keep their numbers: if the
  // first of two fails, the second is still "Attached context 2".
  return (
    <div className="flex flex-wrap gap-2">
      {paths.map((path, index) => (
        <button
          key={path}
          type="button"
          hidden={broken.includes(path)}
          onClick={() => onOpenUrl(`file://${path.replaceAll("\\", "/")}`)}
        >
          <img
            src={bridge().getFileUrl?.(path)}
            alt={`Attached context ${index + 1}`}
            onError={() => setBroken((known) => [...known, path])}
            className="max-h-[150px] max-w-[200px] rounded-md object-contain"
          />
        </button>
      ))}
    </div>
  );
}

import { splitMentions } from "./mentions";

/** A text with the files that it points to marked. */
export function MentionText({ text }: { text: string }) {
  return splitMentions(text).map((piece, index) =>
    piece.kind === "mention" ? (
      // No padding: in the composer this lies exactly behind the text that is typed.
      <span key={index} className="rounded-sm bg-emerald-100 text-emerald-900">
        {piece.text}
      </span>
    ) : (
      piece.text
    ),
  );
}

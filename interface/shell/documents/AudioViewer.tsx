/*
 * Shows a sound file under a header with the browser's own audio controls. useMedia turns the
 * given url into an address to play and a path; until it yields something, only the header and
 * title appear. If the player reports an error, MediaProblem takes its place and receives the
 * path.
 */
import { AudioLines } from "lucide-react";
import { useState } from "react";
import { MediaProblem } from "./MediaProblem";
import { PaneHeader } from "./PaneHeader";
import { useMedia } from "./useMedia";

/** A sound file and its player. */
export default function AudioViewer({ url, title }: { url: string; title: string }) {
  const media = useMedia(url);
  // Set by the audio element's error event, as for a file that is gone or cannot be decoded.
  const [failed, setFailed] = useState(false);
  return (
    <section aria-label={title} className="flex h-full min-h-0 flex-col bg-desk">
      <PaneHeader icon={AudioLines} accent="text-slate-500" title={title} />
      {failed && media ? (
        <MediaProblem title={title} path={media.path} />
      ) : (
        <div className="flex min-h-0 flex-1 items-center justify-center p-6">
          <div className="flex w-full max-w-md flex-col items-center gap-4 rounded-xl border border-hairline bg-page px-6 py-8">
            <AudioLines size={48} strokeWidth={1} aria-hidden className="text-faint" />
            <h2 className="max-w-full text-center text-[15px] font-medium break-words">{title}</h2>
            {media && (
              <audio
                src={media.url}
                aria-label={title}
                controls
                onError={() => setFailed(true)}
                className="w-full"
              />
            )}
          </div>
        </div>
      )}
    </section>
  );
}

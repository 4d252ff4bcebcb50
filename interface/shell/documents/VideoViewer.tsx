/*
 * Shows a film in a pane: useMedia turns the tab's address into something a player can take, the
 * area stays black until it has, and then the video element starts. An error from that element
 * swaps the player for MediaProblem.
 */
import { Clapperboard } from "lucide-react";
import { useState } from "react";
import { MediaProblem } from "./MediaProblem";
import { PaneHeader } from "./PaneHeader";
import { useMedia } from "./useMedia";

/** Plays a film at once, muted and over again. */
export default function VideoViewer({ url, title }: { url: string; title: string }) {
  const media = useMedia(url);
  // Set by the video element's onError. MediaProblem needs media.path as well, so the two are
  // tested together.
  const [failed, setFailed] = useState(false);
  return (
    <section aria-label={title} className="flex h-full min-h-0 flex-col bg-page">
      <PaneHeader icon={Clapperboard} accent="text-slate-500" title={title} />
      {failed && media ? (
        <MediaProblem title={title} path={media.path} />
      ) : (
        <div className="flex min-h-0 flex-1 items-center justify-center bg-black">
          {media && (
            <video
              src={media.url}
              aria-label={title}
              controls
              autoPlay
              muted
              loop
              playsInline
              onError={() => setFailed(true)}
              className="max-h-full max-w-full"
            />
          )}
        </div>
      )}
    </section>
  );
}

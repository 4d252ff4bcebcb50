/*
 * Shows an image file and follows its changes on disk. Each change sets a new version, which is
 * part of Picture's key and of the image's address. Picture therefore starts over, with its
 * loading and error states cleared, and the browser fetches the file again.
 */
import { Image } from "lucide-react";
import { useEffect, useState } from "react";
import { bridge } from "../../shared/bridge/bridge";
import { onFileChanged } from "../../shared/files/fileChanges";
import { PaneHeader } from "./PaneHeader";

/** A picture, scaled down to the pane and never enlarged. Shown anew when its file changes. */
export default function ImageViewer({ filePath, title }: { filePath: string; title: string }) {
  // 0 stands for a file that has not changed since it was opened; its address then carries no
  // version.
  const [version, setVersion] = useState(0);
  // What onFileChanged returns is the effect's cleanup, so a new path ends the old subscription.
  useEffect(() => onFileChanged(filePath, () => setVersion(Date.now())), [filePath]);
  return (
    <section aria-label={title} className="flex h-full min-h-0 flex-col bg-desk">
      <PaneHeader icon={Image} accent="text-slate-500" title={title} />
      <Picture key={`${filePath} ${version}`} filePath={filePath} title={title} version={version} />
    </section>
  );
}

function Picture({ filePath, title, version }: { filePath: string; title: string; version: number }) {
  const [isLoaded, setLoaded] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const address = bridge().getFileUrl?.(filePath) ?? "";

  // The image's error event gives no reason, so the host is asked whether the file still exists. A
  // host that cannot tell leaves undefined, which gets the general message.
  async function explain(): Promise<void> {
    const exists = await bridge().fileExists?.(filePath);
    setProblem(exists === false ? `${title} is not there any more.` : "Failed to load image");
  }

  return (
    <div className="relative flex min-h-0 flex-1 items-center justify-center p-6">
      {problem ? (
        <p role="alert" className="text-red-700">
          {problem}
        </p>
      ) : (
        <>
          {!isLoaded && <p className="absolute text-soft">Loading image...</p>}
          <img
            src={version === 0 ? address : `${address}?v=${version}`}
            alt={title}
            onLoad={() => setLoaded(true)}
            onError={() => void explain()}
            className="max-h-full max-w-full object-contain"
          />
        </>
      )}
    </div>
  );
}

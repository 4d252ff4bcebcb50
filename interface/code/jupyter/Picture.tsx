import { useEffect, useState } from "react";
import { takeTurn } from "./turns";

/** A figure that a program has drawn, given as base64. Its place is kept until its turn comes. */
export function CodedPicture({ type, content }: { type: string; content: string }) {
  const [isDue, setDue] = useState(false);
  useEffect(() => takeTurn(() => setDue(true)), []);
  const size = pngSize(content);
  if (isDue) return <Picture address={`data:${type};base64,${content}`} {...size} />;
  return (
    <div className="px-3 py-1">
      {size && (
        <div
          className="max-w-[min(100%,680px)]"
          style={{ width: size.width, aspectRatio: `${size.width} / ${size.height}` }}
        />
      )}
    </div>
  );
}

export function Picture({ address, ...size }: { address: string; width?: number; height?: number }) {
  return (
    <div className="px-3 py-1">
      <img src={address} alt="figure" decoding="async" {...size} className="h-auto max-w-[min(100%,680px)]" />
    </div>
  );
}

/** A PNG tells its size in its first bytes. */
function pngSize(content: string): { width: number; height: number } | null {
  if (!/^iVBORw0KGgo[\w+/]{21}/.test(content)) return null;
  const bytes = Uint8Array.from(atob(content.slice(0, 32)), (character) => character.charCodeAt(0));
  const view = new DataView(bytes.buffer);
  return { width: view.getUint32(16), height: view.getUint32(20) };
}

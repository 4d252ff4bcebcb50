import { useState, type ReactNode } from "react";
import { filePathOf, isFileAddress, oldFilePathOf } from "../../../../bridge/rules/fileAddress";
import { bridge } from "../../../shared/bridge/bridge";

/** Where a picture may be: older notebooks name files without encoding them. */
export function pictureAddresses(source: string): string[] {
  const isPath = /^(?:[A-Za-z]:)?[\\/]/.test(source);
  if (!isPath && !isFileAddress(source)) return [source];
  const paths = isPath ? [source] : [filePathOf(source), oldFilePathOf(source)];
  return [...new Set(paths)].map((path) => bridge().getFileUrl?.(path) ?? "");
}

interface PictureProps {
  /** An address of any kind, or a path. */
  source: string;
  alt: string;
  height?: number;
  className?: string;
  /** Stands in for a picture that is not there. */
  children: ReactNode;
}

export function Picture(props: PictureProps) {
  // Another picture gets its own tries.
  return <TriedPicture key={props.source} {...props} />;
}

function TriedPicture({ source, alt, height, className, children }: PictureProps) {
  const [tried, setTried] = useState(0);
  const address = pictureAddresses(source)[tried];
  if (!address) return children;
  return (
    <img
      src={address}
      alt={alt}
      draggable={false}
      onError={() => setTried(tried + 1)}
      style={{ height }}
      className={className}
    />
  );
}

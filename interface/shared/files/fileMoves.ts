const listeners = new Set<(from: string, to: string) => void>();

/** Calls back when the user gives the file, or a folder around it, another path. Answers a way to stop. */
export function onFileMoved(path: string, callback: (newPath: string) => void): () => void {
  const listener = (from: string, to: string): void => {
    if (path === from || path.startsWith(`${from}/`)) callback(to + path.slice(from.length));
  };
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** To be told before the file's tabs go along, while its panes are still there. */
export function tellFileMoved(from: string, to: string): void {
  for (const listener of listeners) listener(from, to);
}

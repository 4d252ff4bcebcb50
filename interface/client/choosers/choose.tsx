import { createRoot } from "react-dom/client";
import type { OpenDialogOptions, SaveDialogOptions } from "../../../bridge/files";
import { Chooser } from "./Chooser";
import { withExtension } from "./path";

/** The choosers that a browser lacks: real paths of this computer, drawn by the page. */

export function selectDirectory(options: OpenDialogOptions = {}): Promise<string | null> {
  return show((finish) => (
    <Chooser kind="folder" title={options.title ?? "Choose a folder"} onFinish={finish} />
  ));
}

export function selectFile(options: OpenDialogOptions = {}): Promise<string | null> {
  return show((finish) => (
    <Chooser
      kind="file"
      title={options.title ?? "Choose a file"}
      filters={options.filters}
      onFinish={finish}
    />
  ));
}

/** Adds the filter's ending to a name without one, and asks before a file is replaced. */
export async function showSaveDialog(options: SaveDialogOptions = {}): Promise<string | null> {
  const path = await show((finish) => (
    <Chooser
      kind="save"
      title={options.title ?? "Save as"}
      filters={options.filters}
      suggested={options.defaultPath}
      onFinish={finish}
    />
  ));
  return path === null ? null : withExtension(path, options.filters);
}

function show(render: (finish: (path: string | null) => void) => React.ReactElement): Promise<string | null> {
  return new Promise((resolve) => {
    const place = document.createElement("div");
    document.body.append(place);
    const root = createRoot(place);
    const finish = (path: string | null): void => {
      root.unmount();
      place.remove();
      resolve(path);
    };
    root.render(render(finish));
  });
}

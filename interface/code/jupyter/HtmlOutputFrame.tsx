import { useState, type SyntheticEvent } from "react";

const STYLE = `
body { font: 12px/1.5 system-ui, sans-serif; margin: 4px 12px; color: #1b1917; }
table { border-collapse: collapse; font-size: 12px; }
th, td { border: 1px solid #e4e0d8; padding: 3px 8px; text-align: right; }
thead th { background: #f3f1ec; }
tbody tr:nth-child(odd) { background: #faf9f6; }
`;

const [LOWEST, HIGHEST] = [24, 600];

/** HTML that a program made, such as a table: without scripts, and without a way to anywhere else. */
export function HtmlOutputFrame({ html }: { html: string }) {
  const [height, setHeight] = useState(60);

  function settle(event: SyntheticEvent<HTMLIFrameElement>): void {
    const page = event.currentTarget.contentDocument;
    if (!page) return;
    for (const link of page.querySelectorAll("a[href], area[href]")) link.removeAttribute("href");
    for (const form of page.querySelectorAll("form[action]")) form.removeAttribute("action");
    setHeight(Math.min(HIGHEST, Math.max(LOWEST, page.documentElement.scrollHeight)));
  }

  return (
    <iframe
      title="HTML output"
      // The frame's document can be read from here, but nothing in it runs, is sent or navigates.
      sandbox="allow-same-origin"
      srcDoc={`<!doctype html><head><meta charset="utf-8"><style>${STYLE}</style></head><body>${html}</body>`}
      onLoad={settle}
      style={{ height }}
      className="block w-full border-0"
    />
  );
}

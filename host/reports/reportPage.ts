/** A whole page for what a model wrote: a page as it is, a part of one or plain text with a frame around it. */
export function reportPage(title: string, content: string): string {
  if (/<html[\s>]/i.test(content)) return content;
  const body = /<\/?[a-z][^>]*>/i.test(content) ? content : `<pre>${escapeHtml(content)}</pre>`;
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<style>
body { max-width: 46rem; margin: 3rem auto; padding: 0 1.5rem; font: 16px/1.6 system-ui, sans-serif; color: #1b1917; }
pre { white-space: pre-wrap; font: inherit; }
table { border-collapse: collapse; }
td, th { border: 1px solid #e4e0d8; padding: 0.3rem 0.6rem; }
img { max-width: 100%; }
</style>
</head>
<body>
${body}
</body>
</html>
`;
}

function escapeHtml(text: string): string {
  return text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
}

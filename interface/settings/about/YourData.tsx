/**
 * Lists, as fixed text, what goes over the network. The first string of a pair is set in bold and
 * serves as the React key, so it must be unique; the second continues it as one sentence.
 */
const LEAVES: [what: string, where: string][] = [
  [
    "AI requests",
    "go straight to the provider you chose, with your key: the chat, handwriting to LaTeX, LaTeX edits. A local model keeps them on this computer.",
  ],
  ["Web pages", "that you open, and the previews of links in notebooks, are fetched from their sites."],
];

/** What leaves the computer. Each part of the application that sends something has its line here. */
export function YourData() {
  // Reads neither the draft nor the host, so the words about local-only mode appear whether it is
  // on or off.
  return (
    <div className="flex flex-col gap-2 pt-1.5 text-pretty text-soft">
      <p className="text-ink">
        Nothing is sent to Quillmar: no usage statistics, no crash reports, no copies of your work. Your
        papers, notebooks, notes and keys stay on this computer.
      </p>
      <p>What does leave, and only where it says:</p>
      <ul className="flex list-disc flex-col gap-1 pl-4">
        {LEAVES.map(([what, where]) => (
          <li key={what}>
            <b className="font-semibold text-ink">{what}</b> {where}
          </li>
        ))}
      </ul>
      <p>
        Local-only mode (Settings → Providers) refuses every cloud model on this computer. It does not switch
        off web pages.
      </p>
    </div>
  );
}

/*
 * Runs `pdftotext` on a file and answers with its text or a sentence for the user, chosen by exit
 * code and error output.
 */
import { run } from "../processes";
import { findProgram } from "../system/programs";

/** The text of a PDF, page after page, through poppler. */
export async function pdfText(file: string): Promise<{ text?: string; error?: string }> {
  const program = findProgram(["pdftotext"]);
  if (!program) {
    return { error: "Text of PDFs needs poppler. Install it, on Debian with: apt install poppler-utils" };
  }
  // The last "-" sends the text to standard output, where `run` collects it.
  const result = await run(program, ["-enc", "UTF-8", "-layout", file, "-"], {
    timeout: 120_000,
    most: 64 << 20,
  });
  if (result.code === 0) return { text: result.stdout };
  return {
    error: /password/i.test(result.stderr)
      ? "This PDF is locked with a password."
      : "This PDF could not be read.",
  };
}

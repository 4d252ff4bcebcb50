/** Why something on the disk did not work, as the end of a sentence: "could not be saved: …". */
export function reasonOf(error: unknown): string {
  const code = (error as NodeJS.ErrnoException | null)?.code ?? "";
  const known = REASONS[code];
  if (known) return known;
  const message = error instanceof Error ? error.message : String(error);
  return /[.!?]$/.test(message) ? message : `${message}.`;
}

const REASONS: Record<string, string> = {
  ENOENT: "it is not there any more.",
  EACCES: "you may not read or change it.",
  EPERM: "you may not read or change it.",
  EROFS: "the disk can only be read.",
  ENOSPC: "the disk is full.",
  EEXIST: "something of that name is already there.",
  ENOTDIR: "it is not a folder.",
  EISDIR: "it is a folder.",
  EMFILE: "too many files are open.",
  EBUSY: "another program is using it.",
  ENAMETOOLONG: "the name is too long.",
  ENOTEMPTY: "the folder is not empty.",
};

/** Runs work whose failures are expected and turns them into an answer that the page can show. */
export async function attempt<Answer extends { success: true }>(
  what: string,
  work: () => Promise<Answer>,
): Promise<Answer | { success: false; error: string }> {
  try {
    return await work();
  } catch (error) {
    return { success: false, error: `${what}: ${reasonOf(error)}` };
  }
}

import { messageOf } from "../bridge/bridge";
import { chooseAction } from "../dialogs";
import { unsavedWorks, type AskedWork } from "./registry";

/**
 * Finishes what is unsaved in a tab, or everywhere, before it goes: panes that save by themselves do it
 * now, for the others the user is asked. Answers false when the user wants to stay.
 */
export async function finishWork(area?: string): Promise<boolean> {
  const works = unsavedWorks(area);
  const asked = works.filter((work): work is AskedWork => "save" in work);
  const tasks = works.flatMap((work) => ("flush" in work ? [() => work.flush()] : []));
  if (asked.length > 0) {
    const answer = await chooseAction(questionFor(asked), ["Don't save", "Save"]);
    if (answer === null) return false;
    if (answer === "Save") tasks.push(...asked.map((work) => () => work.save()));
  }
  const results = await Promise.allSettled(tasks.map((task) => task()));
  const failures = results.flatMap((result) =>
    result.status === "rejected" ? [messageOf(result.reason)] : [],
  );
  if (failures.length === 0) return true;
  const question = `${failures.join("\n")}\n\nClose it anyway? What is not saved is lost.`;
  return (await chooseAction(question, ["Close without saving"], { danger: true })) !== null;
}

function questionFor(works: AskedWork[]): string {
  const [first, ...others] = works;
  if (first && others.length === 0) return `Save the changes to "${first.name}"?`;
  return `Save the changes to these ${works.length} files?\n\n${works.map((work) => work.name).join("\n")}`;
}

/**
 * Questions that any code may ask, component or not. They are built from plain elements, and they wait
 * above everything else.
 */

interface Question<Answer> {
  label: string;
  fields: HTMLElement[];
  yes: string;
  danger?: boolean;
  answer(): Answer;
  /** Further answers, each with a button between "Cancel" and the main one. */
  others?: { label: string; value: Answer }[];
  onOpen(dialog: HTMLDialogElement): void;
}

function ask<Answer>({
  label,
  fields,
  yes,
  danger,
  answer,
  others = [],
  onOpen,
}: Question<Answer>): Promise<Answer | null> {
  return new Promise((resolve) => {
    const dialog = element(
      "dialog",
      "mx-auto mt-[18vh] w-[min(420px,calc(100vw-32px))] rounded-xl border border-edge bg-paper p-4 text-control text-ink shadow-2xl backdrop:bg-ink/25",
    );
    dialog.setAttribute("aria-label", label);
    const form = element("form", "flex flex-col gap-3");
    form.method = "dialog";
    const finish = (value: Answer | null): void => {
      document.removeEventListener("keydown", onKey, true);
      dialog.close();
      dialog.remove();
      resolve(value);
    };
    const onKey = (event: KeyboardEvent): void => {
      if (event.key !== "Escape") return;
      event.preventDefault();
      event.stopPropagation();
      finish(null);
    };
    const cancel = button("Cancel", "border border-edge bg-page hover:bg-desk");
    cancel.type = "button";
    cancel.addEventListener("click", () => finish(null));
    const ok = button(
      yes,
      danger ? "bg-red-700 text-white hover:bg-red-800" : "bg-emerald-700 text-white hover:bg-emerald-800",
    );
    const buttons = element("div", "flex justify-end gap-2");
    const between = others.map(({ label, value }) => {
      const other = button(label, "border border-edge bg-page hover:bg-desk");
      other.type = "button";
      other.addEventListener("click", () => finish(value));
      return other;
    });
    buttons.append(cancel, ...between, ok);
    form.append(...fields, buttons);
    form.addEventListener("submit", (event) => {
      event.preventDefault();
      finish(answer());
    });
    let hasPressed = false;
    form.addEventListener("keydown", (event) => {
      // The application's shortcuts stay silent while the user types here.
      event.stopPropagation();
      if (!event.repeat) hasPressed = true;
      else if (event.key === "Enter") event.preventDefault();
    });
    // The key that brought the question up must not answer it too.
    form.addEventListener("keypress", (event) => hasPressed || event.preventDefault());
    dialog.addEventListener("mousedown", (event) => {
      if (event.target === dialog) finish(null);
    });
    dialog.append(form);
    document.body.append(dialog);
    document.addEventListener("keydown", onKey, true);
    dialog.showModal();
    onOpen(dialog);
  });
}

/** Asks for one line of text. Answers it trimmed, or null when nothing was entered. */
export async function promptText(label: string, initial = ""): Promise<string | null> {
  const caption = element("label", "flex flex-col gap-1.5 font-medium");
  const input = element(
    "input",
    "h-8 w-full rounded-md border border-edge bg-page px-2.5 font-normal focus:outline-2 focus:outline-emerald-600/40",
  );
  input.value = initial;
  input.spellcheck = false;
  caption.append(label, input);
  const text = await ask({
    label,
    fields: [caption],
    yes: "OK",
    answer: () => input.value.trim(),
    onOpen: () => {
      input.focus();
      input.select();
    },
  });
  return text || null;
}

/** Asks before something that cannot simply be taken back. `yes` names the action. */
export async function confirmAction(
  question: string,
  yes: string,
  options: { danger?: boolean } = {},
): Promise<boolean> {
  return (await chooseAction(question, [yes], options)) !== null;
}

/** Offers several ways on, the main one last. Answers the chosen label, or null for "Cancel". */
export async function chooseAction<Label extends string>(
  question: string,
  labels: [...Label[], Label],
  options: { danger?: boolean } = {},
): Promise<Label | null> {
  const text = element("p", "max-h-[50vh] overflow-y-auto leading-5 break-words whitespace-pre-wrap");
  text.textContent = question;
  const main = labels[labels.length - 1] as Label;
  return ask({
    label: question,
    fields: [text],
    yes: main,
    danger: options.danger,
    answer: () => main,
    others: labels.slice(0, -1).map((label) => ({ label, value: label })),
    onOpen: (dialog) => dialog.querySelector<HTMLButtonElement>("button[type=submit]")?.focus(),
  });
}

function element<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  look: string,
): HTMLElementTagNameMap[Name] {
  const made = document.createElement(name);
  made.className = look;
  return made;
}

function button(label: string, look: string): HTMLButtonElement {
  const made = element("button", `h-8 rounded-md px-3 font-medium ${look}`);
  made.type = "submit";
  made.textContent = label;
  return made;
}

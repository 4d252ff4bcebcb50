/*
 * Asks for a title in a dialog whose wording depends on the kind of document. The kind comes from
 * the useNewDocument store: setting it shows the dialog, and null takes it away. Once a title is
 * confirmed, the store is cleared and the title goes to createNotebook or createDocument, which do
 * the writing. The typed text lives only in the dialog's own state.
 */
import { useState } from "react";
import { accentPalette, type AccentName } from "../../shared/accents/accents";
import { Button, classNames, TextField } from "../../shared/controls";
import { Dialog } from "../../shared/dialogs";
import { TexGlyph } from "../../shared/icons/TexGlyph";
import { createDocument, createNotebook } from "./createDocument";
import { newFiles } from "./newDocuments";
import { useNewDocument, type CreatableKind } from "./useNewDocument";

/**
 * The about text may hold a line break, which the dialog shows as one; the accent colours the chip
 * behind the glyph.
 */
interface DialogTexts {
  heading: string;
  about: string;
  placeholder: string;
  yes: string;
  accent: AccentName;
  glyph: React.ReactNode;
}

/**
 * Keyed by CreatableKind, so a new kind does not compile until it has its texts.
 */
const TEXTS: Record<CreatableKind, DialogTexts> = {
  latex: {
    heading: "New LaTeX document",
    about: placeOf("latex"),
    placeholder: "e.g. Vortex Shedding Draft",
    yes: "Create",
    accent: "emerald",
    glyph: <TexGlyph size={16} />,
  },
  code: {
    heading: "New script",
    about: placeOf("code"),
    placeholder: "e.g. spectral_solver",
    yes: "Create",
    accent: "amber",
    glyph: "🐍",
  },
  jupyter: {
    heading: "New Jupyter notebook",
    about: placeOf("jupyter"),
    placeholder: "e.g. data exploration",
    yes: "Create",
    accent: "violet",
    glyph: "📙",
  },
  markdown: {
    heading: "Create New Markdown Document",
    about: "Enter a descriptive title for your research notes or draft.",
    placeholder: "e.g. Quantum Entanglement Derivations",
    yes: "Create Document",
    accent: "amber",
    glyph: "📝",
  },
  notebook: {
    heading: "New notebook",
    about: "Handwritten pages (.rnb)\nWrite by hand on its pages; your ink turns into LaTeX.",
    placeholder: "Title, e.g. Weakly binding potentials",
    yes: "Create notebook",
    accent: "violet",
    glyph: "📓",
  },
};

/**
 * Reads the same table that createDocument writes by, so the place shown is the place used. TEXTS
 * calls it while the module loads, which works because function declarations are hoisted.
 */
function placeOf(kind: keyof typeof newFiles): string {
  return `${newFiles[kind].folder}/ · ${newFiles[kind].extension}`;
}

/** Asks for the title of the document that is being begun. */
export function NewDocumentDialog() {
  const kind = useNewDocument((state) => state.kind);
  // The key gives each kind a fresh dialog, so text typed for one kind does not turn up in
  // another.
  return kind && <TitleDialog key={kind} kind={kind} />;
}

function TitleDialog({ kind }: { kind: CreatableKind }) {
  const [typed, setTyped] = useState("");
  // Spaces alone count as no title.
  const title = typed.trim();
  const { heading, about, placeholder, yes, accent, glyph } = TEXTS[kind];

  const close = (): void => useNewDocument.setState({ kind: null });

  function create(): void {
    // Enter in the field submits the form whatever the state of the button, so the empty title is
    // stopped here as well.
    if (title === "") return;
    // Closing comes first, so the dialog does not wait for the file. Title and kind are already
    // held by this closure and outlast the store's reset.
    close();
    void (kind === "notebook" ? createNotebook(title) : createDocument(kind, title));
  }

  return (
    <Dialog
      title={heading}
      onClose={close}
      actions={
        <>
          <Button onClick={close}>Cancel</Button>
          <Button look="solid" disabled={title === "" && kind !== "markdown"} onClick={create}>
            {yes}
          </Button>
        </>
      }
    >
      <form
        className="flex flex-col gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault();
          create();
        }}
      >
        <div className="flex items-center gap-3">
          <span
            aria-hidden
            className={classNames(
              "flex size-10 shrink-0 items-center justify-center rounded-lg text-lg",
              accentPalette[accent].chip,
            )}
          >
            {glyph}
          </span>
          <p className="whitespace-pre-line text-soft">{about}</p>
        </div>
        <TextField
          label="Title"
          autoFocus
          value={typed}
          placeholder={placeholder}
          onChange={(event) => setTyped(event.target.value)}
        />
      </form>
    </Dialog>
  );
}

/** A notebook whose file cannot be used; the message is fit to show. */
export class UnusableNotebook extends Error {}

/** The notebook is no longer in the state that a save builds on. */
export class StaleNotebook extends UnusableNotebook {
  constructor() {
    super("The notebook was changed elsewhere since it was last read here.");
  }
}

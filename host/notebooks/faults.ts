/** A notebook whose file cannot be used; the message is fit to show. */
export class UnusableNotebook extends Error {}

/** The file holds something else than a whole notebook. */
export class DamagedNotebook extends UnusableNotebook {}

/** The notebook is no longer in the state that a save builds on. */
export class StaleNotebook extends UnusableNotebook {
  constructor() {
    super("The notebook was changed elsewhere since it was last read here.");
  }
}

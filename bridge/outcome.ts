/**
 * How most operations answer: expected failures are answered, never thrown, and `error` is a whole
 * sentence fit to show.
 */
export type Outcome<Fields = object> =
  | ({ success: true; error?: string } & Fields)
  | ({ success: false; error: string } & Partial<Fields>);

/** Ends a listener's registration. */
export type Remover = () => void;

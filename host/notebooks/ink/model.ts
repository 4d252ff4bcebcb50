import { askModel } from "../../assistant";
import type { Page } from "../../family";
import type { AskAboutPicture } from "./ink";

/** Asks the model that the user has chosen for handwriting. */
export function askHandwritingModel(page: Pick<Page, "home" | "emit">): AskAboutPicture {
  return ({ picture, ...question }) =>
    askModel(page, { ...question, purpose: "handwriting", pictures: [picture] });
}

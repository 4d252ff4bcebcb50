import type { AskAboutPicture } from "./ink";

/** The model that the user has chosen for handwriting. */
export const askHandwritingModel: AskAboutPicture = () =>
  Promise.reject(new Error("No model is set up to read handwriting. Choose one in Settings, under Models."));

/*
 * Gets a transcription or a drawing out of a picture of handwriting with a single request to a
 * model. Both exported functions pick an instruction and a time limit and hand them to `askAbout`,
 * which turns private files and missing pictures away before it asks. A failed request comes back
 * as a value with an `error` field that the callers pass on as it is. Otherwise the reply's text
 * goes to a parser, whose null becomes an error sentence too.
 */
import type { InkRequest, NotebooksBridge } from "../../../bridge/notebooks";
import { privateNotice } from "../../../bridge/rules/paths";
import type { Page } from "../../family";
import { isPrivateFile } from "../../files/privateFolder";
import { drawingInstruction, readDrawing } from "./drawing";
import { formulaInstruction, markdownInstruction, readTranscription } from "./transcription";

/** Asks the model that the user has chosen for handwriting. Rejects with a sentence fit to show. */
export type AskAboutPicture = (request: {
  instruction: string;
  picture: { mediaType: string; base64: string };
  signal: AbortSignal;
}) => Promise<{ text: string; engine: string }>;

/**
 * Milliseconds for `AbortSignal.timeout`: 85 seconds to transcribe, 115 to draw.
 */
const READING_TIME = 85_000;
const DRAWING_TIME = 115_000;

type Answer<Name extends "notebookRecognizeInk" | "notebookInkToSvg"> = Awaited<
  ReturnType<NotebooksBridge[Name]>
>;

export async function recognizeInk(
  page: Pick<Page, "project">,
  ask: AskAboutPicture,
  { mode = "auto", strokeData, imageBase64, filePath }: InkRequest,
): Promise<Answer<"notebookRecognizeInk">> {
  const instruction = mode === "math" ? formulaInstruction : markdownInstruction;
  // The picture inside `strokeData` wins over `imageBase64`; with neither, `askAbout` receives
  // undefined and answers that there is no picture.
  const reply = await askAbout(
    page,
    ask,
    instruction,
    strokeData?.imageBase64 ?? imageBase64,
    filePath,
    READING_TIME,
  );
  if ("error" in reply) return reply;
  const transcription = readTranscription(reply.text, mode);
  return transcription
    ? { success: true, data: { ...transcription, engine: reply.engine } }
    : { success: false, error: "Nothing readable was found in that selection." };
}

export async function inkToSvg(
  page: Pick<Page, "project">,
  ask: AskAboutPicture,
  { imageBase64, width, height, filePath }: Parameters<NotebooksBridge["notebookInkToSvg"]>[0],
): Promise<Answer<"notebookInkToSvg">> {
  const instruction = drawingInstruction(width, height);
  const reply = await askAbout(page, ask, instruction, imageBase64, filePath, DRAWING_TIME);
  if ("error" in reply) return reply;
  const drawing = readDrawing(reply.text);
  return drawing
    ? { success: true, data: { ...drawing, engine: reply.engine } }
    : { success: false, error: "The model answered without a drawing. Try again, or choose another model." };
}

async function askAbout(
  { project }: Pick<Page, "project">,
  ask: AskAboutPicture,
  instruction: string,
  image: string | undefined,
  filePath: string | undefined,
  time: number,
): Promise<{ text: string; engine: string } | { success: false; error: string }> {
  // Has to come before `ask`, so that a picture from a private file is not sent to the model.
  if (filePath && (await isPrivateFile(filePath, project?.folder))) {
    return { success: false, error: privateNotice(filePath) };
  }
  // Accepts a data URL or bare base64: `data:image/jpeg;base64,AAAA` gives `image/jpeg` and
  // `AAAA`, while `AAAA` alone falls back to `image/png`. Text that does not match leaves `base64`
  // empty.
  const [, mediaType = "image/png", base64 = ""] =
    /^(?:data:([^;,]+);base64,)?([A-Za-z0-9+/=\s]+)$/.exec(image ?? "") ?? [];
  if (base64 === "") return { success: false, error: "There is no picture to read." };
  try {
    // Without this `await` a rejection would pass by the catch below and reach the page as an
    // exception.
    return await ask({ instruction, picture: { mediaType, base64 }, signal: AbortSignal.timeout(time) });
  } catch (error) {
    // The name that `AbortSignal.timeout` gives its error.
    const isLate = error instanceof Error && error.name === "TimeoutError";
    const message = error instanceof Error ? error.message : String(error);
    return { success: false, error: isLate ? "The model did not answer in time. Try again." : message };
  }
}

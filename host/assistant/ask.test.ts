/*
 * Checks single questions and the stored configuration together, with a scripted server in the
 * place of the providers. Each test saves a configuration in a fresh home and asks through
 * `askModel`, so choosing the model, building the request and wording a failure are all exercised.
 * The server is shared by all tests and keeps its list of requests, which is why they look at the
 * last request or compare counts.
 */
import { mkdtemp, readdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { ProviderApi } from "../../bridge/assistant";
import { startModels, WRONG_KEY, type ModelServer } from "../../journeys/support/models";
import { openHome, type Home } from "../home";
import { askModel } from "./ask";
import { loadConfig, saveConfig } from "./config";
import { listModels } from "./providers/listModels";

const DIALECTS: ProviderApi[] = ["google-genai", "anthropic-messages", "openai-completions", "ollama"];

let models: ModelServer;
let home: Home;
beforeAll(async () => {
  models = await startModels();
});
// Vitest runs the returned function after each test, which removes that test's home.
beforeEach(async () => {
  home = await openHome(await mkdtemp(path.join(tmpdir(), "quillmar-home-")));
  return () => rm(home.folder, { recursive: true, force: true, maxRetries: 5 });
});
afterAll(() => models.stop());

const picture = { mediaType: "image/png", base64: "iVBORw0KGgo=" };

describe("a single question", () => {
  it.each(DIALECTS)("is answered in the dialect %s, with its picture", async (dialect) => {
    models.reply({ text: "So $x$." });
    await saveConfig(home, models.config(dialect));
    const emit = vi.fn();
    const answer = await askModel(
      { home, emit },
      { purpose: "handwriting", instruction: "Read it.", pictures: [picture] },
    );
    expect(answer.text).toBe("So $x$.");
    // Only the model's name is fixed; the provider in front of it changes with the dialect.
    expect(answer.engine).toMatch(/\/scripted-1$/);
    const { body, headers } = models.requests.at(-1)!;
    expect(body).toContain("Read it.");
    expect(body).toContain(picture.base64);
    // No key is expected in the requests to Ollama, which is also why the refused key is not tried
    // with it below.
    if (dialect !== "ollama") expect(JSON.stringify(headers)).toContain("scripted-key");
    expect(emit).toHaveBeenCalledWith("onAiTokenUsage", expect.objectContaining({ promptTokenCount: 12 }));
    const service = { provider: "x", baseUrl: models.addresses[dialect], api: dialect };
    const listed = ["scripted-1", "scripted-2"].map((id) => ({ id, name: id }));
    // The second argument is the stored configuration; with null, the listing has to manage with
    // what the request itself says.
    expect(await listModels(service, null)).toEqual(listed);
    if (dialect === "ollama") return;
    await expect(listModels({ ...service, apiKey: WRONG_KEY }, null)).rejects.toThrow("x refused the key.");
  });

  // Each row holds the status, the provider's text and a part of the sentence expected. The texts
  // for 401 and 400 repeat the key, and the last row shows it replaced by "…".
  it.each([
    [401, "Incorrect API key provided: scripted-key", "OpenAI refused the key. Check it in Settings"],
    [404, "no such model", 'OpenAI has no model "scripted-1"'],
    [429, "slow down", "its limit is reached"],
    [402, "pay", "Your credit with OpenAI is used up."],
    [403, "Country not supported", "OpenAI does not allow this: Country not supported."],
    [400, "bad scripted-key, sorry", "OpenAI did not accept the question: bad …, sorry."],
  ])("refused with %s says what to do, and never the key", async (status, text, sentence) => {
    models.reply({ status, text });
    await saveConfig(home, models.config());
    // The rejection is turned into its message here. Should the question succeed by mistake, an
    // answer object arrives instead and the checks on the text fail.
    const failure = await askModel(
      { home, emit: vi.fn() },
      { purpose: "chat", instruction: "", text: "Hi" },
    ).catch((error: Error) => error.message);
    expect(failure).toContain(sentence);
    expect(failure).not.toContain("scripted-key");
  });

  it("does not stumble over what was copied with a key", async () => {
    const config = models.config();
    // A zero-width space cannot stand in an HTTP header, so the stored key must be cleaned before
    // it is sent. The line break at the end comes along just as easily when copying.
    config.adapters!.openai!.apiKey = "\u200bscripted-key\n";
    await saveConfig(home, config);
    models.reply({ text: "Hello." });
    const answer = await askModel({ home, emit: vi.fn() }, { purpose: "chat", instruction: "", text: "Hi" });
    expect(answer.text).toBe("Hello.");
    expect(models.requests.at(-1)?.headers.authorization).toBe("Bearer scripted-key");
  });

  // With null nothing is saved, and the choice falls back to Google, hence its name in the first
  // sentence. The second row has a provider but no model, so the sentence names the place for the
  // purpose "editor". In the last row a key is there and the provider is on, yet local-only mode
  // wins.
  it.each([
    [null, "No key is stored for Google Gemini. Enter it in Settings, under Providers."],
    [{ provider: "xai" }, "No model is set up for this. Choose one in Settings, under Notebook → LaTeX."],
    [{ adapters: { google: { enabled: false, apiKey: "k" } } }, "Google Gemini is switched off."],
    [{ localOnly: true, adapters: { google: { enabled: true, apiKey: "k" } } }, "Local-only mode is on"],
  ])("that no model can answer with %j names the place in Settings", async (config, sentence) => {
    if (config) await saveConfig(home, config);
    // Other tests have left requests on the shared server, so the count before is what matters:
    // the refusal must come before anything is sent.
    const before = models.requests.length;
    const question = { purpose: "editor" as const, instruction: "", text: "Hi" };
    await expect(askModel({ home, emit: vi.fn() }, question)).rejects.toThrow(sentence);
    expect(models.requests).toHaveLength(before);
  });
});

describe("the configuration", () => {
  it("is readable by the user only, and a damaged one is not written over", async () => {
    expect(await loadConfig(home)).toBeNull();
    await saveConfig(home, { apiKey: "k1" });
    const file = home.path("assistant.json");
    // The mask leaves the permission bits alone; 0o600 lets the owner read and write and nobody
    // else.
    expect((await stat(file)).mode & 0o777).toBe(0o600);

    // Cut off in the middle of a name, as an interrupted write could leave it.
    await writeFile(file, '{"apiKey": "k1", "ada');
    await expect(saveConfig(home, {})).rejects.toThrow("It was kept as");
    // The damaged file lives on under a longer name, and the key in it can still be recovered.
    const kept = (await readdir(home.folder)).find((name) => name.startsWith("assistant.json.damaged"));
    expect(await readFile(home.path(kept!), "utf8")).toContain("k1");
  });
});

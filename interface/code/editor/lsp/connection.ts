/*
 * Runs language servers through the host and shares one connection among the editors of the same
 * language and project. A connection asks the host for a server, registers a route under the key
 * it gets, and then lets a client initialize over a transport that sends through the host and
 * receives through that route. A crash leads to a limited number of restarts; a stop, a failed
 * initialization or a long time without users ends the connection and removes it from the shared
 * map. Editors learn of all this through the status, and need new extensions after a restart.
 */
import type { LSPClient, Transport } from "@codemirror/lsp-client";
import { Prec, type Extension } from "@codemirror/state";
import { keymap, type EditorView } from "@codemirror/view";
import type { LspBridge, LspLanguage, LspStartAnswer } from "../../../../bridge/lsp";
import { baseName, pathKey } from "../../../../bridge/rules/paths";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { createClient } from "./client";
import { goToDefinition } from "./definition";
import { reportFileChanges } from "./fileChanges";
import { pathToFileUri } from "./fileUris";
import { documentationLook } from "./look";
import { RequestTracker } from "./RequestTracker";
import { isAlive, LABELS, stoppedText, type LspStatus } from "./status";

const IDLE_FOR = 10 * 60_000;
/** How often a server that ends by itself is started again. */
const MOST_RESTARTS = 3;

/** Tells this window's servers from those of others. */
const clientTag = `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`;

/**
 * By language, project and folder. An entry goes when its connection ends or cannot start, so that
 * the next request for it makes a new one.
 */
const connections = new Map<string, LspConnection>();
/**
 * By the key that the host gave to a running server. Messages for a key without a route are
 * dropped.
 */
const routes = new Map<
  string,
  { receive(message: string): void; exit(reason: string, crashed: boolean): void }
>();
/**
 * The host is listened to once for all connections; a second pair of listeners would deliver each
 * message twice.
 */
let isListening = false;

/**
 * The connection to a language's server for a project, started on first use and shared by all editors.
 * Call `acquire` on it, and `release` when the editor goes. Null where the host has no language servers.
 */
export function connectLanguageServer(
  language: LspLanguage,
  projectId: string,
  projectDir: string,
): LspConnection | null {
  const { lspStart, lspSend, lspStop, onLspMessage, onLspExit } = bridge();
  if (!lspStart || !lspSend || !lspStop || !onLspMessage || !onLspExit) return null;
  if (!isListening) {
    isListening = true;
    onLspMessage(({ key, message }) => routes.get(key)?.receive(message));
    onLspExit(({ key, token, kind, message }) => {
      // An exit that carries another window's tag is not ours. One without a tag is taken by its
      // key alone.
      if (token && token !== clientTag) return;
      // A deliberate stop counts as no crash and has no reason to show, so it ends the connection
      // instead of restarting the server.
      routes.get(key)?.exit(kind === "stopped" ? "" : message, kind !== "stopped");
    });
  }
  const id = `${language}::${projectId}::${pathKey(projectDir)}`;
  const known = connections.get(id);
  if (known) return known;
  const made = new LspConnection(id, language, projectId, projectDir, { lspStart, lspSend, lspStop });
  connections.set(id, made);
  // Not awaited: the caller gets the connection while it is still starting and follows it through
  // `subscribe`.
  void made.start();
  return made;
}

/** The client names the project only in a form that some servers no longer read. */
function withProjectFolder(json: string, projectDir: string): string {
  // A cheap look at the text spares parsing every other message. It relies on JSON written without
  // spaces.
  if (!json.includes('"method":"initialize"')) return json;
  const message = JSON.parse(json) as { params: Record<string, unknown> };
  message.params.workspaceFolders = [{ uri: pathToFileUri(projectDir), name: baseName(projectDir) }];
  return JSON.stringify(message);
}

/** One language server and the editors that use it. */
export class LspConnection {
  readonly label: string;
  /** Shows a short message to the user. */
  notice: (text: string) => void = () => undefined;
  status: LspStatus;
  /**
   * Also tells a step that has waited whether its server is still the current one: `letGo` clears
   * it and a restart sets another.
   */
  private client: LSPClient | null = null;
  private key: string | null = null;
  private readonly listeners = new Set<(status: LspStatus) => void>();
  private users = 0;
  /**
   * Counts over the whole life of the connection; a restart that succeeds does not set it back.
   */
  private restarts = 0;
  private idleTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Outlives restarts, and reports slowness at most once for the connection.
   */
  private readonly tracker = new RequestTracker((method) =>
    this.setStatus({ kind: "slow", text: `${this.label}: language server slow to answer (${method})` }),
  );
  private readonly handlers = new Set<(message: string) => void>();
  /**
   * By file URI. Editors of one file get the same extension object until the server goes.
   */
  private readonly extensions = new Map<string, Extension>();
  private stopReports = (): void => undefined;

  constructor(
    private readonly id: string,
    private readonly language: LspLanguage,
    private readonly projectId: string,
    private readonly projectDir: string,
    private readonly host: Pick<LspBridge, "lspStart" | "lspSend" | "lspStop">,
  ) {
    this.label = LABELS[language];
    this.status = { kind: "starting", text: `${this.label}: starting language server…` };
  }

  /** The listener gets the present status at once. */
  subscribe(listener: (status: LspStatus) => void): () => void {
    this.listeners.add(listener);
    listener(this.status);
    return () => this.listeners.delete(listener);
  }

  /**
   * Also cancels a pending shutdown, so an editor that comes back within the idle time finds the
   * server still running.
   */
  acquire(): void {
    this.users += 1;
    clearTimeout(this.idleTimer);
    this.idleTimer = undefined;
  }

  release(): void {
    this.users = Math.max(0, this.users - 1);
    if (this.users > 0 || this.idleTimer) return;
    this.idleTimer = setTimeout(() => {
      // Read before `die`, which clears the key that the host needs for stopping the server.
      const { key } = this;
      this.die("");
      if (key) void this.host.lspStop(key);
    }, IDLE_FOR);
  }

  /** What an editor needs for a file; the same for all editors of it. Null while there is no server. */
  extensionFor(filePath: string, languageId: string): Extension | null {
    // Callers have to ask again once the status changes, since null here may just mean that the
    // server is not there yet.
    const { client } = this;
    if (!client || !isAlive(this.status)) return null;
    const uri = pathToFileUri(filePath);
    let extension = this.extensions.get(uri);
    if (!extension) {
      const run = (view: EditorView): boolean => {
        void this.goToDefinition(view);
        return true;
      };
      extension = [
        client.plugin(uri, languageId),
        Prec.high(keymap.of([{ key: "F12", run, preventDefault: true }])),
        documentationLook,
      ];
      this.extensions.set(uri, extension);
    }
    return extension;
  }

  async goToDefinition(view: EditorView): Promise<void> {
    if (this.client) await goToDefinition(view, this.client, this.label, this.notice);
  }

  async start(): Promise<void> {
    const { language, projectId, projectDir } = this;
    const answer = await this.host
      .lspStart({ language, projectId, projectDir, token: clientTag })
      .catch((error: unknown): LspStartAnswer => ({ ok: false, message: messageOf(error) }));
    const { ok, key, reason, message } = answer;
    if (!ok || !key) {
      // A connection that could not start is not kept, so a later request tries afresh. A rejected
      // call to the host ends up here as well, as an answer that is not ok.
      connections.delete(this.id);
      const isMissing = reason === "missing" || reason === "no-project";
      return this.setStatus(
        isMissing
          ? { kind: "missing", text: message || `${this.label}: no language server` }
          : { kind: "failed", text: stoppedText(language, message || "could not start") },
      );
    }
    this.key = key;
    // Must be in place before `connect`, or the server's answer to the initialization would find
    // no receiver.
    routes.set(key, {
      receive: (json) => {
        this.tracker.received(json);
        for (const handler of this.handlers) handler(json);
      },
      exit: (reason, crashed) => (crashed ? this.recover(reason) : this.die(reason)),
    });
    await this.connect(answer);
  }

  private async connect({ initializationOptions, serverName, backend }: LspStartAnswer): Promise<void> {
    const client = createClient({
      language: this.language,
      projectDir: this.projectDir,
      initializationOptions,
      notice: (text) => this.notice(text),
    });
    // Set before the wait below, so that a server which goes meanwhile can be noticed by the
    // comparison afterwards.
    this.client = client;
    try {
      await client.connect(this.transport()).initializing;
    } catch (error) {
      // If `letGo` has already cleared or replaced the client, whoever called it has dealt with
      // the failure, and a late one must not end the server that was started since.
      if (this.client === client) this.die((error as { message?: string }).message ?? messageOf(error));
      return;
    }
    if (this.client !== client || !isAlive(this.status)) return;
    this.stopReports = reportFileChanges(client, this.language);
    this.setStatus({ kind: "ready", text: `${this.label}: ${serverName || "language server"}`, backend });
  }

  private transport(): Transport {
    return {
      subscribe: (handler) => this.handlers.add(handler),
      unsubscribe: (handler) => this.handlers.delete(handler),
      send: (json) => {
        const { key } = this;
        if (!key || !isAlive(this.status)) throw new Error(`${this.label} language server is not running`);
        this.tracker.sent(json);
        const message = withProjectFolder(json, this.projectDir);
        // `key` is the one the message was sent with. A delivery that fails after a restart finds
        // a different key and is ignored, so one crash does not use up two restarts.
        const gone = (): void => {
          // A server that ended by itself says so, and may have been started again meanwhile.
          if (this.key === key) this.recover("the server is gone");
        };
        void this.host.lspSend(key, message).then((delivered) => {
          if (!delivered) gone();
        }, gone);
      },
    };
  }

  /** Starts a server again that has ended by itself, unless it keeps doing so. */
  private recover(reason: string): void {
    if (!isAlive(this.status)) return;
    // With a limit of 3, the first three crashes each start the server again and the fourth ends
    // the connection.
    if (this.restarts === MOST_RESTARTS) return this.die(reason);
    this.restarts += 1;
    // Comes before `start`, which sets a new key and route; clearing afterwards would tear down
    // the new server.
    this.letGo(reason);
    this.setStatus({ kind: "starting", text: `${this.label}: starting the language server again…` });
    void this.start();
  }

  private die(reason: string): void {
    // Makes a repeated report harmless: once the connection has ended, nothing is cleared or
    // announced again.
    if (!isAlive(this.status)) return;
    this.letGo(reason);
    connections.delete(this.id);
    this.setStatus({ kind: "failed", text: stoppedText(this.language, reason) });
  }

  /** Ends everything that belongs to the server that is gone; what waits for its answers fails. */
  private letGo(reason: string): void {
    // Copied and cleared first, because the failures sent below run the client's own code, which
    // must already find this server gone.
    const { client, key } = this;
    this.client = null;
    this.key = null;
    if (key) routes.delete(key);
    // The failures travel as ordinary answers through the handlers, so this has to happen before
    // those are cleared. Otherwise the requests would wait for their timeout.
    for (const failure of this.tracker.failAll(reason || "the language server stopped")) {
      for (const handler of this.handlers) handler(failure);
    }
    this.handlers.clear();
    // These are bound to the old client; a restarted server needs ones made from its own.
    this.extensions.clear();
    this.stopReports();
    client?.disconnect();
  }

  private setStatus(status: LspStatus): void {
    // Stored before anyone is told, so a listener that calls `extensionFor` is judged by the new
    // status.
    this.status = status;
    for (const listener of this.listeners) listener(status);
  }
}

/*
 * Tests the running host from outside, over real HTTP and WebSocket connections on the loopback
 * address. One home and one host in a temporary folder are shared by the tests, so log lines and
 * files from one are still there in the next. Plain requests go through `get`, which adds no
 * credentials itself; `ownHeaders` supplies those that the guard accepts. Socket tests use
 * `Window`, which collects incoming frames and polls them, since answers and events arrive in
 * their own time.
 */
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { request } from "node:http";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { WebSocket } from "ws";
import type { HostFrame, PageFrame } from "../../bridge/rules/frames";
import { openHome, type Home } from "../home";
import { startServer, type RunningHost } from "./start";

let folder = "";
let home: Home;
let host: RunningHost;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "quillmar-server-"));
  home = await openHome(path.join(folder, "home"));
  // Port 0 lets the system choose a free one, so the tests do not clash with a host already
  // running.
  host = await startServer(home, 0);
});

afterAll(async () => {
  await host.stop();
  await rm(folder, { recursive: true, force: true });
});

function get(
  where: string,
  headers: Record<string, string> = {},
): Promise<{ status: number; headers: Record<string, unknown>; text: string }> {
  return new Promise((resolve, reject) => {
    request({ host: "127.0.0.1", port: host.port, path: where, headers }, (answer) => {
      let text = "";
      answer.setEncoding("utf8").on("data", (piece: string) => (text += piece));
      answer.on("end", () => resolve({ status: answer.statusCode ?? 0, headers: answer.headers, text }));
    })
      .on("error", reject)
      .end();
  });
}

function ownHeaders(): Record<string, string> {
  // The port is part of both values, so they can be built only once the host is listening.
  return { Cookie: `quillmar-${host.port}=${home.secret}`, Origin: `http://127.0.0.1:${host.port}` };
}

describe("the guard", () => {
  // Each row spoils one part of headers that would otherwise pass, so a 403 can be put down to
  // that part. The headers come from functions because the port is unknown while the table is
  // built.
  it.each<[string, () => Record<string, string>]>([
    ["no secret", () => ({ Origin: ownHeaders().Origin ?? "" })],
    ["a wrong secret", () => ({ ...ownHeaders(), Cookie: `quillmar-${host.port}=guess` })],
    ["a foreign Origin", () => ({ ...ownHeaders(), Origin: "https://example.org" })],
    ["a page without an origin", () => ({ ...ownHeaders(), Origin: "null" })],
    ["a name that was pointed here", () => ({ ...ownHeaders(), Host: `example.org:${host.port}` })],
  ])("refuses %s over HTTP and over the socket", async (_why, headers) => {
    expect((await get("/bridge/greeting", headers())).status).toBe(403);
    const socket = new WebSocket(`ws://127.0.0.1:${host.port}/bridge/socket?page=x`, { headers: headers() });
    // The ws client reports a refused upgrade as an error whose text holds the status.
    await expect(
      new Promise((resolve, reject) => socket.on("open", resolve).on("error", reject)),
    ).rejects.toThrow(/403/);
  });

  it("logs a refusal without what was sent", async () => {
    await get("/?key=somebodys-guess");
    const log = await readFile(home.log.file, "utf8");
    expect(log).toContain("Refused GET because of a wrong secret");
    expect(log).not.toContain("somebodys-guess");
  });

  it("lets the right address in and keeps the secret from scripts", async () => {
    const answer = await get(`/?key=${home.secret}`);
    expect(answer.status).toBe(303);
    expect(String(answer.headers["set-cookie"])).toMatch(/HttpOnly; SameSite=Strict/);
  });
});

describe("files of a project", () => {
  it("are read by their key alone, in an origin of their own, in parts where asked", async () => {
    const name = "50% done #1?.html";
    await writeFile(path.join(folder, name), "0123456789");
    // The folder's path brings its own leading slash and so follows the key directly. The name
    // must be encoded, or its `#` and `?` would end the path early and its `%` would be read as an
    // escape.
    const address = `/files/${home.fileKey}${folder}/${encodeURIComponent(name)}`;
    const whole = await get(address);
    expect(whole).toMatchObject({ status: 200, text: "0123456789" });
    expect(whole.headers["content-security-policy"]).toMatch(/^sandbox allow-scripts/);
    expect(whole.headers["content-security-policy"]).not.toContain("allow-same-origin");
    expect(await get(address, { Range: "bytes=2-4" })).toMatchObject({ status: 206, text: "234" });
    expect(await get(address, { Range: "bytes=-3" })).toMatchObject({ status: 206, text: "789" });
    expect((await get(address, { Range: "bytes=20-" })).status).toBe(416);
    expect((await get(`/files/guess${folder}/x`)).status).toBe(403);
  });
});

/** A window as the host sees it. */
class Window {
  readonly frames: HostFrame[] = [];
  private socket!: WebSocket;
  private next = 1;

  constructor(private readonly name: string) {}

  async open(): Promise<this> {
    this.socket = new WebSocket(`ws://127.0.0.1:${host.port}/bridge/socket?page=${this.name}`, {
      headers: ownHeaders(),
    });
    this.socket.on("message", (data) => this.frames.push(JSON.parse(String(data)) as HostFrame));
    // On a second `open` the frame from the first already satisfies this, so a test that needs the
    // new socket's greeting must wait for it itself.
    await expect.poll(() => this.frames.some((frame) => "known" in frame)).toBe(true);
    return this;
  }

  send(frame: PageFrame): void {
    this.socket.send(JSON.stringify(frame));
  }

  async call(member: string, ...values: unknown[]): Promise<HostFrame> {
    // Ids go on counting after a reconnect, so an old answer in `frames` is not taken for a new
    // one.
    const id = this.next++;
    this.send({ id, member, values });
    await expect.poll(() => this.frames.find((frame) => "id" in frame && frame.id === id)).toBeDefined();
    return this.frames.find((frame) => "id" in frame && frame.id === id) as HostFrame;
  }

  cut(): void {
    this.socket.terminate();
  }
}

describe("the socket", () => {
  it("answers calls, says what it does not offer, and survives nonsense", async () => {
    const window = await new Window("one").open();
    expect(window.frames[0]).toEqual({ known: false });
    // These go past the typed `send` to reach the parser raw: a null, broken JSON, an object that
    // is no call, and an id of the wrong type. The call after them shows that the socket still
    // works.
    for (const nonsense of ["null", "{", "[]", '{"id":"x"}'])
      (window as unknown as { socket: WebSocket }).socket.send(nonsense);
    expect(await window.call("fileExists", folder)).toMatchObject({ value: true });
    // Objects inherit this name, so a plain property lookup would find something to call.
    expect(await window.call("constructor")).toMatchObject({
      failure: expect.stringContaining("does not offer") as string,
    });
  });

  it("keeps a window's state over a short cut, with what happened meanwhile", async () => {
    const window = await new Window("two").open();
    await window.call("watchDirectory", folder);
    window.cut();
    await writeFile(path.join(folder, "changed meanwhile.txt"), "x");
    // Gives the watcher time to report while no socket is attached; otherwise the event could come
    // after the reconnect and prove nothing about keeping it.
    await new Promise((resolve) => setTimeout(resolve, 300));
    await window.open();
    await expect.poll(() => window.frames).toContainEqual({ known: true });
    await expect
      .poll(() => JSON.stringify(window.frames.filter((frame) => "event" in frame)))
      .toContain("changed meanwhile.txt");
  });

  it("sends large answers beside itself, once", async () => {
    const window = await new Window("three").open();
    const large = path.join(folder, "large.txt");
    await writeFile(large, "x".repeat(500_000));
    const frame = await window.call("readFile", large);
    const address = `/bridge/parcel/${(frame as { parcel: string }).parcel}`;
    // The 500,000 characters plus the two quotes of a JSON string make 500,002. Fetching uses the
    // parcel up, so the second request finds nothing.
    expect((await get(address, ownHeaders())).text).toHaveLength(500_002);
    expect((await get(address, ownHeaders())).status).toBe(404);
  });
});

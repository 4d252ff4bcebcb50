import { test as base, expect, type Page } from "@playwright/test";
import { spawn, type ChildProcess } from "node:child_process";
import { mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";

/** A real host on a home and a project folder of its own. */
export interface Workspace {
  /** Opens a window of it. */
  address: string;
  home: string;
  /** The project folder; nothing is registered for it yet. */
  folder: string;
  /** Paths are relative to the project folder. */
  write(file: string, content: string | Uint8Array): Promise<string>;
  read(file: string): Promise<string>;
  /** Ends the host. */
  stop(): Promise<void>;
  /** Starts it again on the same home. */
  start(): Promise<void>;
}

interface HostOptions {
  /** Added to the host's environment, such as the address of a scripted model server. */
  env?: Record<string, string>;
}

export async function startWorkspace(options: HostOptions = {}): Promise<Workspace> {
  const place = await mkdtemp(path.join(tmpdir(), "quillmar-journey-"));
  const home = path.join(place, "home");
  const folder = path.join(place, "My research");
  await mkdir(folder);
  let child: ChildProcess | null = null;

  const workspace: Workspace = {
    address: "",
    home,
    folder,
    async write(file, content) {
      const full = path.join(folder, file);
      await mkdir(path.dirname(full), { recursive: true });
      await writeFile(full, content);
      return full;
    },
    read: (file) => readFile(path.join(folder, file), "utf8"),
    async start() {
      child = spawn(process.execPath, ["scripts/start.mjs", "--home", home, "--no-open"], {
        // What a journey deletes goes to a trash of its own.
        // Shells and other programs find no settings of whoever runs the tests.
        env: { ...process.env, HOME: place, XDG_DATA_HOME: path.join(place, "data"), ...options.env },
        stdio: ["ignore", "pipe", "inherit"],
      });
      workspace.address = await addressOf(child);
    },
    async stop() {
      const ended = child;
      child = null;
      if (!ended || ended.exitCode !== null) return;
      const exit = new Promise((resolve) => ended.once("exit", resolve));
      ended.kill("SIGTERM");
      await exit;
    },
  };
  await workspace.start();
  return workspace;
}

function addressOf(child: ChildProcess): Promise<string> {
  return new Promise((resolve, reject) => {
    let printed = "";
    child.once("exit", (code) => reject(new Error(`The host ended with ${code}:\n${printed}`)));
    child.stdout?.on("data", (data) => {
      printed += String(data);
      const address = /^Quillmar is running at (\S+)$/m.exec(printed)?.[1];
      if (address) resolve(address);
    });
  });
}

/**
 * Journeys get a workspace each. They fail when the page reports an error that nobody caught,
 * or when something makes it larger than the window, so that its tabs can be scrolled away.
 */
export const test = base.extend<{
  workspace: Workspace;
  hostEnv: Record<string, string>;
  uncaught: string[];
}>({
  hostEnv: [{}, { option: true }],
  workspace: async ({ hostEnv }, use) => {
    const workspace = await startWorkspace({ env: hostEnv });
    await use(workspace);
    await workspace.stop();
    await rm(path.dirname(workspace.home), { recursive: true, force: true, maxRetries: 3 });
  },
  uncaught: [
    async ({ page }, use) => {
      const errors: string[] = [];
      page.on("pageerror", (error) => errors.push(error.stack ?? error.message));
      await use(errors);
      expect(errors).toEqual([]);
      if (page.isClosed()) return;
      const overhang = await page.evaluate(() => document.documentElement.scrollHeight - window.innerHeight);
      expect(overhang).toBe(0);
    },
    { auto: true },
  ],
});

export { expect };

/** Registers the workspace's folder as a project and shows it. */
export async function openProject(page: Page, workspace: Workspace): Promise<void> {
  await page.goto(workspace.address);
  await page.getByRole("button", { name: "New project" }).first().click();
  const path = page.getByRole("textbox", { name: "Path" });
  await path.fill(workspace.folder);
  await page.getByRole("button", { name: "Choose", exact: true }).click();
  await expect(page.getByRole("tree", { name: "Files" })).toBeVisible();
}

/** Shows the project again that was open last. */
export async function reopenProject(page: Page): Promise<void> {
  await page.getByRole("region", { name: "Open now" }).getByRole("button", { name: "My research" }).click();
  await expect(page.getByRole("tree", { name: "Files" })).toBeVisible();
}

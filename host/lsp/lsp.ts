/*
 * Runs one language server process for each start request and carries messages between it and the
 * page. Starting files the child under a fresh random key, which later calls and the emitted
 * events use to name it. The map of running children belongs to one opened page, and leaving the
 * page stops them all.
 */
import { spawn, type ChildProcess } from "node:child_process";
import { randomUUID } from "node:crypto";
import { stat } from "node:fs/promises";
import type { LspBridge } from "../../bridge/lsp";
import type { Family } from "../family";
import { endGroup } from "../processes";
import { framed, MessageReader } from "./messages";
import { findServer } from "./servers";

/** Language servers for a window's editors. They end with the window. */
export const lspFamily: Family<LspBridge> = {
  listeners: ["onLspMessage", "onLspExit"],
  open(page) {
    const running = new Map<string, ChildProcess>();

    function stop(key: string): void {
      const child = running.get(key);
      running.delete(key);
      endGroup(child?.pid);
    }

    page.onLeave(() => [...running.keys()].forEach(stop));

    return {
      async lspStart({ language, projectId, projectDir, token }) {
        // Spawning in a folder that does not exist fails with the same error as a missing program,
        // so the folder is checked first.
        if (!projectDir || !(await stat(projectDir).catch(() => null))?.isDirectory()) {
          return { ok: false, reason: "no-project" };
        }
        const command = await findServer(language, projectId, page.home);
        if (typeof command === "string") return { ok: false, reason: "missing", message: command };

        const key = randomUUID();
        const { name, program, values, env } = command;
        const child = spawn(program, values, {
          cwd: projectDir,
          env,
          detached: process.platform !== "win32",
          stdio: ["pipe", "pipe", "ignore"],
        });
        running.set(key, child);
        const reader = new MessageReader((message) => page.emit("onLspMessage", { key, message }));
        child.stdout.on("data", (piece: Buffer) => reader.add(piece));
        // Writing to a server that has just died raises an error on this pipe, which would be
        // uncaught without a listener.
        child.stdin.on("error", () => undefined);
        const end = (how: string): void => {
          // A requested stop removes the key before the process ends, so a key still present means
          // that the server ended by itself.
          const kind = running.delete(key) ? "crashed" : "stopped";
          page.emit("onLspExit", { key, token, kind, message: `${name} language server ${how}` });
        };
        child.once("exit", (code, signal) =>
          end(signal ? `was ended by ${signal}` : `exited with code ${code}`),
        );
        // A failed spawn shows only after the page was told ok, so it has to travel as an exit
        // event.
        child.once("error", (error) => end(`could not start: ${error.message}`));
        return { ok: true, key, serverName: name, backend: "host" };
      },
      lspSend(key, json) {
        const child = running.get(key);
        if (!child?.stdin?.writable) return false;
        child.stdin.write(framed(json));
        return true;
      },
      lspStop: stop,
    };
  },
};

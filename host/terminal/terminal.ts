/*
 * Gives each page its own set of shells, found by a random id. Output goes out as events that
 * carry this id, and the page reports back what it has shown, which lets a paused shell go on.
 * Calls with an unknown id do nothing.
 */
import { randomUUID } from "node:crypto";
import { stat } from "node:fs/promises";
import { homedir } from "node:os";
import path from "node:path";
import type { TerminalBridge } from "../../bridge/terminal";
import type { Family } from "../family";
import { TerminalSession } from "./session";

/** Shells in the project folder. They end with their tab, and at the latest with their window. */
export const terminalFamily: Family<TerminalBridge> = {
  listeners: ["onTerminalData"],
  open(page) {
    const sessions = new Map<string, TerminalSession>();
    page.onLeave(async () => {
      await Promise.all([...sessions.values()].map((session) => session.end()));
    });
    return {
      async terminalCreate(_projectId, cwd) {
        // An absolute cwd replaces the project folder, a relative one is resolved against it;
        // without a project the home folder is the base.
        const folder = path.resolve(page.project?.folder ?? homedir(), cwd);
        const about = await stat(folder).catch(() => null);
        if (!about?.isDirectory()) throw new Error(`The folder ${folder} is not there any more.`);
        const id = randomUUID();
        sessions.set(
          id,
          new TerminalSession(folder, (data) => page.emit("onTerminalData", { termId: id, data })),
        );
        return id;
      },
      terminalResize: (id, columns, rows) => sessions.get(id)?.resize(columns, rows),
      terminalWrite: (id, data) => sessions.get(id)?.write(data),
      terminalSeen: (id, characters) => sessions.get(id)?.seen(characters),
      async terminalKill(id) {
        const session = sessions.get(id);
        // Removed before the wait, so later input finds no session and leaving the page does not
        // end it twice.
        sessions.delete(id);
        await session?.end();
      },
    };
  },
};

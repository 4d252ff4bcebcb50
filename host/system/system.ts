/*
 * Answers what a page asks of the system: writing its errors to the log, describing the
 * installation, opening files and addresses, and looking at web pages for frames and cards. The
 * first family takes its log and folder from the home it is opened with, so the diagnostics name
 * the same log that page errors go to. The second family gives fixed answers and keeps no state.
 */
import type { SystemBridge, UpdatesBridge } from "../../bridge/system";
import { filePathOf, isFileAddress } from "../../bridge/rules/fileAddress";
import type { Family } from "../family";
import { applicationVersion } from "../root";
import { linkPreview } from "./linkPreview";
import { openAddress, openFile } from "./programs";
import { checkWebPage } from "./webPage";

export const systemFamily: Family<SystemBridge> = {
  open: ({ home }) => ({
    reportRendererError({ kind, message, stack, source }) {
      // Stacks name places in the program; messages may quote what a user wrote, so they are kept short.
      const where = [
        source,
        ...(stack ?? "").split("\n").filter((line) => /^\s*(at |in )/.test(line)),
      ].filter(Boolean);
      // The source counts as one of the 20 places, so 25 stack lines with a source leave 19 of
      // them.
      home.log.write("page", `${kind}: ${message.slice(0, 300)}\n${where.slice(0, 20).join("\n")}`);
    },
    diagnostics: () => ({
      version: applicationVersion,
      buildHash: "",
      packaged: false,
      node: process.version,
      browser: "",
      platform: `${process.platform} ${process.arch}`,
      logPath: home.log.file,
      crashDumps: "",
      userData: home.folder,
    }),
    openLogFolder: () => openFile(home.log.folder),
    async openExternal(url) {
      // Comes before the check of schemes, which lets only http, https and mailto through and
      // would turn a file address away.
      if (isFileAddress(url)) return openFile(filePathOf(url));
      if (!/^(https?|mailto):/i.test(url))
        return { success: false, error: "Only web and mail addresses can be opened." };
      return openAddress(url);
    },
    checkWebPage,
    // Passes on the address alone, since linkPreview takes a way to the outside as its second
    // argument.
    linkPreview: (url) => linkPreview(url),
  }),
};

/** Updates come with the program's own source here, so there is never one to fetch. */
export const updatesFamily: Family<UpdatesBridge> = {
  group: "updates",
  listeners: ["onState"],
  open: () => ({
    getState: () => ({
      status: "idle",
      version: null,
      percent: 0,
      error: null,
      currentVersion: applicationVersion,
    }),
    check: () => ({ ok: false, reason: "not packaged" }),
  }),
};

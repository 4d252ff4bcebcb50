/*
 * Builds the bridge object from the member names in the host's greeting. A name that begins with
 * `on` becomes a subscription, another one a call over the connection. The page's own members are
 * laid over these last and win where names are equal. File contents travel by fetch, beside the
 * connection.
 */
import type { DesktopBridge } from "../../bridge";
import type { Outcome } from "../../bridge/outcome";
import { filePathOf, isFileAddress } from "../../bridge/rules/fileAddress";
import type { HostGreeting } from "../../bridge/rules/frames";
import { unpackTree, type PackedTree } from "../../bridge/rules/packedTree";
import { sendUntilReceived, type Connection } from "./connection";

/**
 * The object that the interface knows as `desktopBridge`: the members that this host serves, and those
 * that only the page itself can serve. A missing member stays missing.
 */
export function createBridge(greeting: HostGreeting, connection: Connection): DesktopBridge {
  const bridge: Record<string, unknown> = { isDesktop: true };
  for (const name of greeting.members) {
    // A dotted name makes a group: `updates.get` is reached as `bridge.updates.get`, but is still
    // called under its full name.
    const [group, member] = name.includes(".") ? (name.split(".") as [string, string]) : [null, name];
    const target = group ? ((bridge[group] ??= {}) as Record<string, unknown>) : bridge;
    target[member] = member.startsWith("on")
      ? (callback: (...values: unknown[]) => void) => connection.listen(name, callback)
      : (...values: unknown[]) => connection.call(name, values);
  }
  return Object.assign(bridge as DesktopBridge, pageMembers(greeting, connection) satisfies DesktopBridge);
}

function pageMembers(greeting: HostGreeting, connection: Connection): DesktopBridge {
  // The path `C:\a b\c.pdf` becomes `C%3A/a%20b/c.pdf` below `filesPath`. Segments are encoded one
  // by one, which keeps the slashes between them; a `#` in a plain path is encoded as part of the
  // name.
  const getFileUrl = (pathOrAddress: string): string => {
    const path = isFileAddress(pathOrAddress)
      ? filePathOf(pathOrAddress)
      : pathOrAddress.replaceAll("\\", "/");
    const segments = path.replace(/^\/+/, "").split("/").map(encodeURIComponent);
    // A query and a fragment belong to the page that is shown, not to the file.
    const rest = isFileAddress(pathOrAddress) ? (/[?#].*$/s.exec(pathOrAddress)?.[0] ?? "") : "";
    return `${greeting.filesPath}/${segments.join("/")}${rest}`;
  };
  const chooser =
    <Name extends "selectDirectory" | "selectFile" | "showSaveDialog">(name: Name): DesktopBridge[Name] =>
    async (options?: object) => {
      const choosers = await import("./choosers/choose");
      return choosers[name](options);
    };
  return {
    getFileUrl,
    // Takes the place of the plain call of this name, whose answer is still packed.
    async readDirectory(folder) {
      return unpackTree((await connection.call("readDirectory", [folder])) as PackedTree);
    },
    selectDirectory: chooser("selectDirectory"),
    selectFile: chooser("selectFile"),
    showSaveDialog: chooser("showSaveDialog"),
    async readFileAsBase64(path) {
      const answer = await fetch(getFileUrl(path));
      if (!answer.ok) throw new Error(await answer.text());
      return base64Of(await answer.blob());
    },
    // Repeats the request until a host accepts it, so the promise stays open while the host is
    // away. Repeating does no harm, as the whole content is written again.
    async writeFileBlob(path, content) {
      const address = `/bridge/file?path=${encodeURIComponent(path)}`;
      const answer = await sendUntilReceived(address, { method: "PUT", body: content });
      return (await answer.json()) as Outcome;
    },
    // Uploads the content and gives the path that the host answers with. It tries once and does
    // not throw when the request fails or is refused; the caller gets the fallback instead.
    async getPathForFile(file) {
      const answer = await fetch(`/bridge/upload?name=${encodeURIComponent(file.name)}`, {
        method: "POST",
        body: file,
      }).catch(() => null);
      return answer?.ok ? ((await answer.json()) as { path: string }).path : "";
    },
  };
}

function base64Of(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    // Cuts off the data URL's head: `data:text/plain;base64,SGk=` leaves `SGk=`.
    reader.addEventListener("load", () => resolve(String(reader.result).replace(/^data:[^,]*,?/, "")));
    reader.addEventListener("error", () => reject(new Error("The file could not be read.")));
    reader.readAsDataURL(blob);
  });
}

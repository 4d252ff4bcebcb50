/*
 * Asks the desktop bridge which local model servers are running and lets the user take one over
 * for chat. `LocalServers` scans once by itself and again on request, then hands the answer
 * through `answeringServers` to `LocalServerList`. Adopting a server there edits the settings
 * draft with `adoptLocalServer` and reports the provider id through `onAdopt`, so that the page
 * can open its row.
 */
import { ScanSearch } from "lucide-react";
import { useCallback, useEffect, useState } from "react";
import { bridge } from "../../shared/bridge/bridge";
import { Button } from "../../shared/controls";
import { chatModelOf } from "../../shared/models";
import { SettingsSection } from "../blocks";
import { useDraft } from "../draft/useDraft";
import { adoptLocalServer, answeringServers, type LocalServer } from "./adapterEdits";

const MOST_NAMED = 3;

/** Finds the model servers that run on this computer. */
export function LocalServers({ onAdopt }: { onAdopt(provider: string): void }) {
  // Null means that no scan has finished yet, an empty array that one has finished and found
  // nothing. The button label, the placeholder text and the first scan all depend on this
  // difference.
  const [servers, setServers] = useState<LocalServer[] | null>(null);
  const [isScanning, setIsScanning] = useState(false);
  const scan = useCallback(async () => {
    setIsScanning(true);
    // If the bridge lacks this method, the optional call skips the rest of the chain, `catch`
    // included, and gives undefined. A rejected scan gives null. Both count as an empty result
    // below.
    const answer = await bridge()
      .detectLocalProviders?.()
      .catch(() => null);
    // Must become an array even after a failure. If it stayed null, the user would go on reading
    // that servers are being looked for, with no result to follow.
    setServers(answer?.providers ?? []);
    setIsScanning(false);
  }, []);
  // The page is shown again and again; later scans are the user's.
  useEffect(() => {
    // `scan` keeps its identity through `useCallback`, so this effect runs again only when
    // `servers` changes, and by then it is no longer null.
    if (!servers) void scan();
  }, [servers, scan]);

  return (
    <SettingsSection
      title="Local models on this computer"
      right={
        <Button small icon={ScanSearch} busy={isScanning} onClick={() => void scan()}>
          {servers ? "Scan again" : "Scan"}
        </Button>
      }
    >
      <p className="text-soft">
        Ollama, LM Studio, llama.cpp, Jan, MLX, vLLM, LocalAI, KoboldCpp and GPT4All are found automatically
        when their server is running.
      </p>
      {servers ? (
        <LocalServerList servers={answeringServers(servers)} onAdopt={onAdopt} />
      ) : (
        // As high as what follows, which is mostly that there is none.
        <p role="status" className="h-9 text-secondary text-faint">
          Looking for servers…
        </p>
      )}
    </SettingsSection>
  );
}

function LocalServerList({ servers, onAdopt }: { servers: LocalServer[]; onAdopt(provider: string): void }) {
  const { config, change } = useDraft();
  const chatProvider = chatModelOf(config)?.provider;
  // The chat provider is tested first, because its button is disabled and should say why. For the
  // others the label tells whether adopting will also switch the provider on.
  function labelFor(id: string): string {
    if (id === chatProvider) return "Used for chat";
    return config.adapters?.[id]?.enabled ? "Use for chat" : "Enable & use";
  }
  if (servers.length === 0) {
    return (
      <p className="text-secondary text-pretty text-faint">
        No local server is answering. Start one — for example install <b>Ollama</b> and run{" "}
        <code className="rounded bg-desk px-1 font-mono text-ink">ollama pull qwen3-vl:8b</code>, or open{" "}
        <b>LM Studio</b>, download a model and start its server — then scan again.
      </p>
    );
  }
  return (
    <ul className="flex flex-col divide-y divide-hairline rounded-lg border border-hairline bg-page">
      {servers.map((server) => (
        <li key={server.baseUrl} className="flex items-center gap-3 px-3 py-2">
          <span aria-hidden className="size-2 shrink-0 rounded-full bg-emerald-600" />
          <div className="min-w-0 flex-1">
            <p className="truncate font-medium">
              {server.sharedWith.length > 0 ? `A server on ${server.baseUrl}` : server.name}
            </p>
            <p className="truncate text-secondary text-faint">{detailOf(server)}</p>
          </div>
          <Button
            small
            disabled={chatProvider === server.id}
            onClick={() => {
              // The draft is edited before `onAdopt` is called, as that call goes on to open the
              // provider's row and scroll to it.
              change((draft) => adoptLocalServer(draft, server));
              onAdopt(server.id);
            }}
          >
            {labelFor(server.id)}
          </Button>
        </li>
      ))}
    </ul>
  );
}

function detailOf({ name, baseUrl, models, sharedWith }: LocalServer): string {
  // Complements the title in the list. When several programs could be behind one address, the
  // title shows the address and this part the candidate names; otherwise the title is the name and
  // this part the address.
  const where = sharedWith.length > 0 ? [name, ...sharedWith].join(", ") : baseUrl;
  // Five models a to e read "5 models: a, b, c…", while exactly three are named without the
  // ellipsis.
  const names = models.slice(0, MOST_NAMED).join(", ") + (models.length > MOST_NAMED ? "…" : "");
  const what =
    models.length === 0
      ? "running, but no model is loaded"
      : `${models.length} ${models.length === 1 ? "model" : "models"}: ${names}`;
  return `${where} · ${what}`;
}

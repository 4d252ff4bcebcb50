import { FolderOpen } from "lucide-react";
import { bridge } from "../shared/bridge/bridge";
import { Button } from "../shared/controls";
import { notice } from "../shared/notices";
import { EmptyState } from "../shared/status";

export function App() {
  return (
    <EmptyState
      icon={FolderOpen}
      title="No project is open"
      actions={
        <Button
          look="solid"
          onClick={async () => notice((await bridge().selectDirectory?.()) ?? "Nothing chosen")}
        >
          Open a folder
        </Button>
      }
    />
  );
}

/*
 * Shows a Python script in a card whose lower part follows `status`: buttons to run or decline it
 * while pending, a spinner while running, then a line for success or error. The card runs nothing
 * itself; it reports the choice through `onAccept` and `onReject` and waits for a new `status`. A
 * `fixAttempt` above zero changes the title, so 2 gives "Proposed Fix Attempt 2".
 */
import { ChevronDown, CircleAlert, CircleCheck, Play, SquareTerminal, X } from "lucide-react";
import { useState } from "react";
import { Button, classNames, IconButton } from "../../shared/controls";
import { Spinner } from "../../shared/status";
import { HighlightedCode } from "../../shared/text";
import type { CodeBlock } from "../conversation/messages";
import { Card, CardStatus } from "./Card";

/** A script that waits for the user's word, runs, or ran. */
export function CodeBlockCard({
  code,
  status,
  fixAttempt = 0,
  onAccept,
  onReject,
}: Pick<CodeBlock, "code" | "status" | "fixAttempt"> & { onAccept(): void; onReject(): void }) {
  // Folding hides the whole body, so the run buttons and the status line go with the code. The
  // state is local: a change of `status` leaves it as it is, and a new mount starts unfolded.
  const [isFolded, setIsFolded] = useState(false);
  return (
    <Card
      icon={SquareTerminal}
      title={fixAttempt > 0 ? `Proposed Fix Attempt ${fixAttempt}` : "Algorithmic Simulation"}
      aside={
        <IconButton
          small
          icon={ChevronDown}
          label={isFolded ? "Show the code" : "Hide the code"}
          aria-expanded={!isFolded}
          onClick={() => setIsFolded(!isFolded)}
          className={classNames("transition-transform duration-150", isFolded && "-rotate-90")}
        />
      }
    >
      {!isFolded && (
        <div className="flex flex-col gap-2">
          <div className="-my-2 max-h-[300px] overflow-y-auto">
            <HighlightedCode code={code} lang="python" />
          </div>
          {status === "pending" && (
            <div className="mt-2 flex gap-2">
              <Button look="solid" icon={Play} onClick={onAccept}>
                Execute Payload
              </Button>
              <IconButton icon={X} label="Do not run it" onClick={onReject} />
            </div>
          )}
          {status === "running" && (
            <p role="status" className="mt-2 flex items-center gap-2 text-soft">
              <Spinner size={14} /> Running In-Memory Simulation
            </p>
          )}
          {status === "success" && (
            <CardStatus icon={CircleCheck} tone="good">
              Simulation Verified
            </CardStatus>
          )}
          {status === "error" && (
            <CardStatus icon={CircleAlert} tone="bad">
              Simulation Aborted
            </CardStatus>
          )}
        </div>
      )}
    </Card>
  );
}

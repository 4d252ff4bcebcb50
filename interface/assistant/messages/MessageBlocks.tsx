/*
 * Draws the code, execution result, plan, report and papers that a message may carry, in that
 * order and each only when present. Buttons pass the message id to the functions from
 * MessageActionsContext, so the conversation is changed there and not here. Code is folded by its
 * status, the result by the message's place in the conversation, and an older plan is left out
 * unless it has got past step 0.
 */
import { ChevronRight, FileDown } from "lucide-react";
import { use, type ReactNode } from "react";
import { Card } from "../cards/Card";
import { CodeBlockCard } from "../cards/CodeBlockCard";
import { DownloadablePaperRow } from "../cards/DownloadablePaperRow";
import { ExecutionResultView } from "../cards/ExecutionResultView";
import { PlanCard } from "../cards/PlanCard";
import { ReportBlockCard } from "../cards/ReportBlockCard";
import type { ChatMessage } from "../conversation/messages";
import { MessageActionsContext } from "./actions";

/** What a message carries besides its text. Under older messages it is folded. */
export function MessageBlocks({
  message,
  isLast,
  projectDir,
}: {
  message: ChatMessage;
  isLast: boolean;
  projectDir: string;
}) {
  const actions = use(MessageActionsContext);
  const { id, codeBlock, plan, reportBlock, papers } = message;
  // Without a provider above there is nobody to carry out a click, so no block is drawn at all.
  if (!actions) return null;
  // Code that awaits a decision or still runs stays unfolded even under older messages, so its
  // controls remain in sight. With other statuses it folds, also in the last message.
  const isOpenCode = codeBlock?.status === "pending" || codeBlock?.status === "running";
  const code = codeBlock && (
    <CodeBlockCard
      {...codeBlock}
      onAccept={() => actions.runScript(id)}
      onReject={() => actions.rejectScript(id)}
    />
  );
  const result = codeBlock?.result && (
    <ExecutionResultView result={codeBlock.result} projectDir={projectDir} />
  );
  return (
    <>
      {codeBlock && (isOpenCode ? code : <Folded title={`Code ${codeBlock.status}`}>{code}</Folded>)}
      {result && (isLast ? result : <Folded title="Execution Result">{result}</Folded>)}
      {plan && (isLast || plan.currentStep > 0) && <PlanCard plan={plan} />}
      {reportBlock && (
        <ReportBlockCard
          title={reportBlock.title}
          status={reportBlock.status}
          onGenerate={() => actions.generateReport(id)}
          onOpen={() => {
            const { title, path } = reportBlock;
            // A report that has no path yet cannot be opened, so the click then does nothing.
            if (path) actions.openFile({ name: title, path, type: "file" });
          }}
        />
      )}
      {papers && papers.length > 0 && (
        <Card icon={FileDown} title="Downloadable PDFs">
          <ul className="-my-1.5 divide-y divide-hairline">
            {papers.map((paper, index) => (
              <DownloadablePaperRow
                key={paper.id ?? index}
                paper={paper}
                projectDir={projectDir}
                onOpenUrl={actions.openUrl}
              />
            ))}
          </ul>
        </Card>
      )}
    </>
  );
}

function Folded({ title, children }: { title: string; children: ReactNode }) {
  return (
    <details className="group/folded">
      <summary className="flex w-fit list-none items-center gap-1 rounded text-secondary font-medium text-soft hover:text-ink [&::-webkit-details-marker]:hidden">
        <ChevronRight
          size={14}
          aria-hidden
          className="transition-transform duration-150 group-open/folded:rotate-90"
        />
        {title}
      </summary>
      <div className="mt-2">{children}</div>
    </details>
  );
}

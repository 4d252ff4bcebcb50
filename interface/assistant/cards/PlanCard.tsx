/*
 * Draws a plan as a numbered list inside a `Card`, with a line joining the steps. The status of a
 * step drives two things: the colour of its title through `TITLES` and the look of its circle
 * through `Marker`. It keeps no state, so progress shows when a new `plan` is passed in.
 */
import { Check, ListChecks, X } from "lucide-react";
import { classNames } from "../../shared/controls";
import { Spinner } from "../../shared/status";
import type { Plan, StepStatus } from "../conversation/messages";
import { Card } from "./Card";

/**
 * Classes for the title text. The record must name each `StepStatus`, so a new status fails to
 * compile here, whereas `Marker` would quietly show it as a number.
 */
const TITLES: Record<StepStatus, string> = {
  active: "text-emerald-800 font-medium",
  success: "text-ink",
  error: "text-red-700",
  pending: "text-soft",
};

/** The steps that the assistant means to take. */
export function PlanCard({ plan }: { plan: Plan }) {
  const { steps } = plan;
  return (
    <Card
      icon={ListChecks}
      title={plan.goal || "Research Task"}
      hint={`Plan • ${steps.length} ${steps.length === 1 ? "Step" : "Steps"}`}
    >
      <ol>
        {steps.map((step, index) => (
          <li key={step.id} className="relative flex gap-2.5 pb-3 last:pb-0">
            {index < steps.length - 1 && (
              <span aria-hidden className="absolute top-5 bottom-0 left-2.5 w-px bg-hairline" />
            )}
            <Marker status={step.status} number={index + 1} />
            <div className="min-w-0 flex-1">
              <p className={classNames("truncate leading-5", TITLES[step.status])} title={step.title}>
                {step.title}
              </p>
              {step.description && (
                <p className="text-secondary whitespace-pre-wrap text-faint">{step.description}</p>
              )}
            </div>
          </li>
        ))}
      </ol>
    </Card>
  );
}

function Marker({ status, number }: { status: StepStatus; number: number }) {
  // The joining line in `PlanCard` depends on this size: it starts at top-5, just under the size-5
  // circle, and left-2.5 is half its width. Change the three together.
  const look = "z-10 grid size-5 shrink-0 place-items-center rounded-full text-[11px] tabular-nums";
  switch (status) {
    case "success":
      return (
        <span className={`${look} bg-emerald-700 text-white`}>
          <Check size={12} aria-label="Done" />
        </span>
      );
    case "error":
      return (
        <span className={`${look} bg-red-700 text-white`}>
          <X size={12} aria-label="Failed" />
        </span>
      );
    case "active":
      return (
        <span className={`${look} bg-page text-emerald-700`} aria-label="Running">
          <Spinner size={16} />
        </span>
      );
    // A step that has not started shows its place in the list, counted from 1.
    default:
      return <span className={`${look} border border-edge bg-page text-soft`}>{number}</span>;
  }
}

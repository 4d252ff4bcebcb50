import { fieldLook } from "../../shared/controls";
import { printedPageLabel, type PageLabels } from "../document/pageLabels";
import { pageFor } from "./pageFor";

interface PageBoxProps {
  currentPage: number;
  pageCount: number;
  labels: PageLabels;
  /** Null when the typed text means no page. The focus has to leave the field either way. */
  onGo(page: number | null): void;
  /** What is typed so far means this page. */
  onPrepare(page: number): void;
}

/** Shows the page being read and takes the one to go to, by its number or by the label printed on it. */
export function PageBox({ currentPage, pageCount, labels, onGo, onPrepare }: PageBoxProps) {
  const label = printedPageLabel(labels, currentPage);
  return (
    <div
      className="flex shrink-0 items-center gap-1.5 text-secondary whitespace-nowrap text-soft tabular-nums"
      data-tip={
        label === null
          ? "Type a page number, or a printed page label, and press Enter"
          : `Printed page ${label}`
      }
    >
      <input
        type="text"
        inputMode="numeric"
        aria-label="Page number"
        placeholder={String(currentPage)}
        onFocus={({ currentTarget: field }) => {
          const shown = String(currentPage);
          field.value = shown;
          field.select();
          // A press puts the caret somewhere after it has given the focus.
          requestAnimationFrame(() => field.value === shown && field.select());
        }}
        onBlur={({ currentTarget: field }) => {
          field.value = "";
        }}
        onInput={({ currentTarget: field }) => {
          const page = pageFor(field.value, pageCount, labels);
          if (page !== null) onPrepare(page);
        }}
        onKeyDown={({ key, currentTarget: field }) => {
          if (key === "Enter") onGo(pageFor(field.value, pageCount, labels));
          else if (key === "Escape") onGo(null);
        }}
        style={{ width: `${Math.max(2, String(pageCount).length) + 2.5}ch` }}
        className={`${fieldLook} h-7 px-1.5! text-center placeholder:text-ink`}
      />
      <span>
        / {pageCount}
        {label !== null && ` (${label})`}
      </span>
    </div>
  );
}

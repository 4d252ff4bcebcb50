import { useRef, useState } from "react";
import { fieldLook } from "../../shared/controls";
import { printedPageLabel, type PageLabels } from "../document/pageLabels";

interface PageBoxProps {
  currentPage: number;
  pageCount: number;
  labels: PageLabels;
  onGo(page: number): void;
}

/** Shows the page being read and takes the one to go to, by its number or by the label printed on it. */
export function PageBox({ currentPage, pageCount, labels, onGo }: PageBoxProps) {
  const [text, setText] = useState("");
  const field = useRef<HTMLInputElement>(null);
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
        ref={field}
        type="text"
        inputMode="numeric"
        aria-label="Page number"
        placeholder={String(currentPage)}
        value={text}
        onFocus={() => {
          setText(String(currentPage));
          requestAnimationFrame(() => field.current?.select());
        }}
        onBlur={() => setText("")}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          if (event.key !== "Enter") return;
          const page = pageFor(text, pageCount, labels);
          field.current?.blur();
          if (page !== null) onGo(page);
        }}
        style={{ width: `${Math.max(2, String(pageCount).length) + 2.5}ch` }}
        className={`${fieldLook} h-7 px-1.5 text-center placeholder:text-ink`}
      />
      <span>
        / {pageCount}
        {label !== null && ` (${label})`}
      </span>
    </div>
  );
}

/** The page that a typed number or label means; a number within the document wins over a label. */
export function pageFor(typed: string, pageCount: number, labels: PageLabels): number | null {
  const text = typed.trim();
  const number = text === "" ? Number.NaN : Number(text);
  if (Number.isInteger(number) && number >= 1 && number <= pageCount) return number;
  const index = text === "" ? -1 : (labels?.indexOf(text) ?? -1);
  return index < 0 ? null : index + 1;
}

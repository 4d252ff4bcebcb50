/*
 * Composes the drawing operators of each page as text and leaves it to writePdf to make a file of
 * them. One seeded generator feeds the choice of words, the kerning and the plots, so the same
 * arguments give the same pages. An added or moved draw therefore changes everything that is drawn
 * after it.
 */
import { writePdf, type PdfPage } from "../../journeys/support/pdf";

const WORDS =
  "the of model field energy state phase measure lattice boundary operator spectrum function system result theorem proof where under which between gradient vector random process limit".split(
    " ",
  );

/**
 * A book as a typesetter writes it: every word is kerned, formulas jump between sizes, and every fourth
 * page has a plot. `word` stands on one page only.
 */
export function writeBook(pageCount: number, word: string, onPage: number): Buffer {
  let seed = 7;
  const random = (): number => {
    // From 7 the first step gives 1,282,168,116, so the first number is about 0.597; the result
    // stays below 1.
    seed = (seed * 1_103_515_245 + 12_345) % 2_147_483_648;
    return seed / 2_147_483_648;
  };
  const someWord = (): string => WORDS[Math.floor(random() * WORDS.length)]!;
  const kerned = (text: string): string => {
    // Both halves keep a letter, since the cut lies between 1 and the length less one. TJ counts
    // in thousandths of the font size and subtracts, so -333 opens a gap of 3.33 points at size
    // 10.
    const cut = 1 + Math.floor(random() * (text.length - 1));
    return `(${text.slice(0, cut)}) ${Math.round(random() * 40 - 20)} (${text.slice(cut)}) -333`;
  };
  const line = (y: number, words: string[]): string =>
    `/F1 10 Tf 1 0 0 1 72 ${y} Tm [${words.map(kerned).join(" ")}] TJ`;
  const formula = (y: number): string =>
    Array.from({ length: 14 }, (_none, step) => {
      const size = step % 3 === 0 ? 10 : 7;
      return `/F1 ${size} Tf 1 0 0 1 ${150 + step * 17} ${y + (step % 3) * 3} Tm (${someWord()[0]}) Tj`;
    }).join("\n");
  const plot = (): string => {
    const points = Array.from(
      { length: 1500 },
      (_none, step) => `${(100 + step * 0.27).toFixed(2)} ${(90 + random() * 120).toFixed(2)} l`,
    );
    return `0.4 w 0.1 0.4 0.3 RG 100 150 m ${points.join(" ")} S`;
  };
  const pages = Array.from({ length: pageCount }, (_none, index): PdfPage => {
    // Pages 4, 8, 12 and so on. Their 38 rows end at y 257.5, above the plot, which reaches up to
    // 210.
    const hasPlot = index % 4 === 3;
    const text = Array.from({ length: hasPlot ? 38 : 50 }, (_nothing, row) => {
      const y = 720 - row * 12.5;
      if (row % 10 === 7) return formula(y);
      const words = Array.from({ length: 12 }, someWord);
      // Row 20 exists on both kinds of page and is no formula row (those are 7, 17, 27 and so on),
      // so the word finds its place on whichever page is asked for.
      if (index + 1 === onPage && row === 20) words[5] = word;
      return line(y, words);
    });
    return { drawing: `${hasPlot ? plot() : ""}\nBT ${text.join("\n")} ET` };
  });
  return writePdf(pages);
}

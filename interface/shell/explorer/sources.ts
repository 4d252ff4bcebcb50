/**
 * Offers web links that suit a folder, chosen by words in its name. The groups are fixed lists,
 * and the writing link closes each answer, so the result is not empty.
 */
export interface SourceLink {
  label: string;
  emoji: string;
  url: string;
}

const PAPERS: SourceLink[] = [
  { label: "Google Scholar", emoji: "🎓", url: "https://scholar.google.com/" },
  { label: "arXiv", emoji: "📄", url: "https://arxiv.org/" },
  { label: "Semantic Scholar", emoji: "🔬", url: "https://www.semanticscholar.org/" },
  { label: "Google Scholar Labs", emoji: "🧪", url: "https://scholar.google.com/scholar_labs/search" },
];
const DATA: SourceLink[] = [
  { label: "Kaggle", emoji: "📊", url: "https://www.kaggle.com/datasets" },
  { label: "HuggingFace", emoji: "🤗", url: "https://huggingface.co/datasets" },
];
const WRITING: SourceLink = { label: "Overleaf", emoji: "✍️", url: "https://www.overleaf.com/" };

/** Where files for a folder of this name can be found. */
export function sourcesFor(folderName: string): SourceLink[] {
  const name = folderName.toLowerCase();
  // Case is ignored and the groups add up: "Paper Data" gets 4 + 2 + 1 = 7 links, "code" just the
  // last one.
  return [...(/literature|paper/.test(name) ? PAPERS : []), ...(name.includes("data") ? DATA : []), WRITING];
}

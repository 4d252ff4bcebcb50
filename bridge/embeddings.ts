import type { Outcome, Remover } from "./outcome";

export interface EmbeddingsBridge {
  /** From path to a short status; only indexed files have a key. */
  getEmbeddingStatus(projectId: string): Promise<Record<string, string>>;
  onEmbeddingStatusUpdated(callback: () => void): Remover;
  getEmbeddingProviderState(): Promise<
    Outcome<{
      message?: string;
      provider: string;
      dims: number;
      needsReindex: boolean;
      orphanedChunks: number;
      stores: { orphans: { provider: string }[] }[];
      staleTotal: number;
      fellBack?: { from: string; to: string; reason: string };
    }>
  >;
  /** Settles when the run has ended or was cancelled. */
  reindexEmbeddings(): Promise<Outcome>;
  cancelEmbeddingReindex(): Promise<void>;
  onEmbeddingReindexProgress(
    callback: (progress: {
      phase: string;
      store?: string;
      done?: number;
      total?: number;
      failed?: number;
    }) => void,
  ): Remover;
  getCacheStats(): Promise<{ totalFiles: number; totalSizeMb: number | string } | null>;
  clearCache(): Promise<boolean>;
}

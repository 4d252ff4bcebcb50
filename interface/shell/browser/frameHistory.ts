/**
 * Where a frame has been, as far as its owner can know: a page of another site does not tell which of
 * its links were followed, only that something else was loaded.
 */
export interface FrameHistory {
  addresses: readonly string[];
  index: number;
  /** The frame has gone on from the known address by itself. */
  wandered: boolean;
}

export function startHistory(address: string): FrameHistory {
  return { addresses: [address], index: 0, wandered: false };
}

export function currentAddress(history: FrameHistory): string {
  return history.addresses[history.index] ?? "";
}

export function visit(history: FrameHistory, address: string): FrameHistory {
  if (address === currentAddress(history)) return { ...history, wandered: false };
  const addresses = [...history.addresses.slice(0, history.index + 1), address];
  return { addresses, index: addresses.length - 1, wandered: false };
}

/** Takes the address where redirects ended in place of the one that was asked for. */
export function arriveAt(history: FrameHistory, address: string): FrameHistory {
  return { ...history, addresses: history.addresses.with(history.index, address) };
}

export function canGo(history: FrameHistory, steps: -1 | 1): boolean {
  if (history.wandered && steps === -1) return true;
  return history.addresses[history.index + steps] !== undefined;
}

/** From a page that the frame went to by itself, the way back leads to the last known one. */
export function go(history: FrameHistory, steps: -1 | 1): FrameHistory {
  if (!canGo(history, steps)) return history;
  const stays = history.wandered && steps === -1;
  return { ...history, index: stays ? history.index : history.index + steps, wandered: false };
}

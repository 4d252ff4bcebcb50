/** In points of ink. */
const FEWEST = 3000;
const MOST = 60_000;
/** Until the page is there nothing can be held up by drawing it. */
const FIRST = 120_000;
/** Beside a stroke that is being written. */
const WHILE_WRITING = 2500;

/** A frame that takes longer was asked for too much. In ms. */
const CALM_FRAME = 22;
const WRITING_PAUSE = 100;

/**
 * How much ink a frame may draw, so that none is held. Browsers draw later than they are told to, so the
 * time until the next frame is what counts.
 */
export class FrameBudget {
  private points = 8000;
  private previousFrame = 0;
  private wasShown = false;
  private writtenAt = 0;

  /** A part of a stroke was written: what waits must not hold up the next one. */
  write(): void {
    this.writtenAt = performance.now();
  }

  forFrame(now: number): number {
    if (this.previousFrame > 0) {
      const factor = now - this.previousFrame > CALM_FRAME ? 0.7 : 1.3;
      this.points = Math.min(MOST, Math.max(FEWEST, this.points * factor));
    }
    if (now - this.writtenAt < WRITING_PAUSE) return WHILE_WRITING;
    return this.wasShown ? this.points : FIRST;
  }

  /** `isBusy` while any ink waits to be drawn, `isShown` once all that is in view is there. */
  endFrame(now: number, { isBusy, isShown }: { isBusy: boolean; isShown: boolean }): void {
    this.previousFrame = isBusy ? now : 0;
    this.wasShown ||= isShown;
  }
}

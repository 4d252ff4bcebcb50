/** A part of a stroke that is drawn at one width. Neighbouring runs share a point. */
export interface PressureRun {
  /** Index of the first point. */
  from: number;
  /** Index of the last point. */
  to: number;
  width: number;
}

export const noPressure = 0.5;

/** Smooths pressures one after another; it only looks back, so what was drawn stays right. */
export function smoothPressure(previous: number | undefined, pressure: number | undefined): number {
  if (previous === undefined) return clamp(pressure ?? noPressure);
  return 0.8 * previous + 0.2 * clamp(pressure ?? previous);
}

/** The width at a smoothed pressure, from 0.6 to 1.4 times the pen's. */
export function widthAt(smoothed: number, width: number): number {
  return Math.round(width * (Math.round((0.6 + 0.8 * smoothed) * 5) / 5) * 100) / 100;
}

/** Splits a stroke where its width changes. Without a pressure for each point it has one width. */
export function splitPressureRuns(
  count: number,
  pressures: readonly number[] | undefined,
  width: number,
): PressureRun[] {
  if (!pressures || pressures.length < count || count < 2) return [{ from: 0, to: count - 1, width }];
  let smoothed = smoothPressure(undefined, pressures[0]);
  let run: PressureRun = { from: 0, to: 0, width: widthAt(smoothed, width) };
  const runs = [run];
  for (let index = 1; index < count; index += 1) {
    smoothed = smoothPressure(smoothed, pressures[index]);
    run.to = index;
    const here = widthAt(smoothed, width);
    if (here === run.width) continue;
    run = { from: index, to: index, width: here };
    runs.push(run);
  }
  return runs;
}

function clamp(pressure: number): number {
  return Math.min(1, Math.max(0, pressure));
}

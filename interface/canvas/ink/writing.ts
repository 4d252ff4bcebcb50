import type { Box } from "../model/bounds";
import { bodyTopOf, cellAtPageY } from "../model/cells";
import { pathBox } from "../model/lasso";
import { hundredth, thousandth, type Point } from "../model/objects";
import { noPressure, smoothPressure, widthAt, type PressureRun } from "../model/pressure";
import { drawLine, inkReach } from "./drawStroke";
import { samplesOf, type Gesture, type Surface } from "./gesture";

/**
 * Writes one stroke. Each event paints only what it adds, straight onto the ink that is there: no
 * component and no stored stroke takes part until the pen is lifted.
 */
export function startWriting({ canvas, ink }: Surface, press: PointerEvent): Gesture | null {
  const { penColour, penWidth, layout } = canvas.store.getState();
  // The page may not move under the pen, so its place at the press counts for the whole stroke.
  const toPage = canvas.viewport.pointMapper();
  const start = toPage?.(press);
  if (!toPage || !start) return null;
  const section = cellAtPageY(layout, start.y)?.id ?? "";
  const bodyTop = bodyTopOf(layout, section);
  const points: Point[] = [];
  const pressures: number[] = [];
  let smoothed: number | undefined;
  let drawn = 0;

  const add = (sample: PointerEvent, pressure: number): void => {
    const { x, y } = toPage(sample);
    points.push([hundredth(x), hundredth(y)]);
    pressures.push(thousandth(pressure));
  };

  const paintUpTo = (last: number): void => {
    if (last <= drawn) return;
    const runs: PressureRun[] = [];
    const added = pathBox(points.slice(drawn, last + 1));
    for (let index = drawn; index < last; index += 1) {
      smoothed = smoothPressure(smoothed, pressures[index]);
      const width = widthAt(smoothed, penWidth);
      const run = runs.at(-1);
      if (run?.width === width) run.to = index + 1;
      else runs.push({ from: index, to: index + 1, width });
    }
    drawn = last;
    ink.write(section, inSection(added), (context, view) => {
      context.strokeStyle = penColour;
      for (const run of runs) {
        context.lineWidth = run.width;
        drawLine(context, points, run.from, run.to, { x: 0, y: -bodyTop }, view);
      }
    });
  };

  const inSection = ({ x, y, width, height }: Box): Box => ({
    x: x - inkReach,
    y: y - inkReach - bodyTop,
    width: width + 2 * inkReach,
    height: height + 2 * inkReach,
  });
  const forget = (): void => {
    ink.hideTip();
    ink.forget(section, inSection(pathBox(points)));
  };

  add(press, pressureOf(press));
  return {
    move(event) {
      if (canvas.store.getState().tool !== "pen") return;
      const samples = samplesOf(event);
      if (samples.length > 1) for (const sample of samples) add(sample, sample.pressure);
      else add(event, pressureOf(event));
      // How the newest part bends shows with the next point; until then a straight tip stands in for it.
      const [from, to] = points.slice(-2);
      paintUpTo(points.length - 2);
      if (from && to) ink.showTip(from, to, widthAt(smoothed ?? noPressure, penWidth), penColour);
    },
    end() {
      if (points.length < 2 || canvas.store.getState().tool !== "pen") return forget();
      ink.hideTip();
      paintUpTo(points.length - 1);
      ink.keep(section, () => {
        canvas.createBlock("sketch", { points, color: penColour, strokeWidth: penWidth, pressures });
      });
    },
    drop: forget,
  };
}

/** Only pens know how hard they are pressed. */
function pressureOf(event: PointerEvent): number {
  return event.pointerType === "pen" && event.pressure > 0 ? event.pressure : noPressure;
}

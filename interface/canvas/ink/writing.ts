import { cellAtPageY } from "../model/cells";
import { hundredth, thousandth, type InkContent } from "../model/objects";
import { noPressure } from "../model/pressure";
import { samplesOf, type Gesture, type Surface } from "./gesture";
import { strokePainter } from "./painter";

/** Writes one stroke. No component and no stored stroke takes part until the pen is lifted. */
export function startWriting(surface: Surface, press: PointerEvent): Gesture | null {
  const { canvas } = surface;
  const { penColour, penWidth, layout } = canvas.store.getState();
  // The page may not move under the pen, so its place at the press counts for the whole stroke.
  const toPage = canvas.viewport.pointMapper();
  const start = toPage?.(press);
  if (!toPage || !start) return null;
  const stroke = {
    points: [],
    color: penColour,
    strokeWidth: penWidth,
    pressures: [],
  } as Required<InkContent>;
  const painter = strokePainter(surface, cellAtPageY(layout, start.y)?.id ?? "", stroke);

  const add = (sample: PointerEvent, pressure: number): void => {
    const { x, y } = toPage(sample);
    stroke.points.push([hundredth(x), hundredth(y)]);
    stroke.pressures.push(thousandth(pressure));
  };

  add(press, pressureOf(press));
  return {
    move(event) {
      if (canvas.store.getState().tool !== "pen") return;
      const samples = samplesOf(event);
      if (samples.length > 1) for (const sample of samples) add(sample, sample.pressure);
      else add(event, pressureOf(event));
      painter.grow();
    },
    end() {
      const isStroke = stroke.points.length > 1 && canvas.store.getState().tool === "pen";
      if (isStroke) painter.finish(() => canvas.createBlock("sketch", stroke));
      else painter.forget();
    },
    drop: painter.forget,
  };
}

/** Only pens know how hard they are pressed. */
function pressureOf(event: PointerEvent): number {
  return event.pointerType === "pen" && event.pressure > 0 ? event.pressure : noPressure;
}

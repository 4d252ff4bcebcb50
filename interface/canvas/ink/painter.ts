import type { Box } from "../model/bounds";
import { bodyTopOf } from "../model/cells";
import { pathBox } from "../model/lasso";
import { highlighterWidth, type InkContent, type Point } from "../model/objects";
import { noPressure, smoothPressure, widthAt, type PressureRun } from "../model/pressure";
import { coarsePart, drawLine, drawStroke, inkReach } from "./drawStroke";
import { oncePerFrame, type Surface } from "./gesture";

/** Shows a stroke while it is written. */
export interface StrokePainter {
  /** The stroke has got more points. */
  grow(): void;
  /** Has the stroke stored, and lets the stored one take over. */
  finish(store: () => void): void;
  /** Leaves nothing of it. */
  forget(): void;
}

/** `stroke` is in page form and grows while it is written; `section` is the one that it began in. */
export function strokePainter(
  surface: Surface,
  section: string,
  stroke: Required<InkContent>,
): StrokePainter {
  return stroke.strokeWidth === highlighterWidth
    ? highlighterPainter(surface, stroke)
    : inkPainter(surface, section, stroke);
}

/** Paints only what each event adds, straight onto the ink that is there. */
function inkPainter(
  { canvas, ink }: Surface,
  section: string,
  { points, pressures, color, strokeWidth }: Required<InkContent>,
): StrokePainter {
  const { layout, zoom } = canvas.store.getState();
  const bodyTop = bodyTopOf(layout, section);
  const tip = document.createElement("div");
  let smoothed: number | undefined;
  let drawn = 0;

  const paintUpTo = (last: number): void => {
    if (last <= drawn) return;
    const runs: PressureRun[] = [];
    const added = pathBox(points.slice(drawn, last + 1));
    for (let index = drawn; index < last; index += 1) {
      smoothed = smoothPressure(smoothed, pressures[index]);
      const width = widthAt(smoothed, strokeWidth);
      const run = runs.at(-1);
      if (run?.width === width) run.to = index + 1;
      else runs.push({ from: index, to: index + 1, width });
    }
    drawn = last;
    ink.write(section, inSection(added), (context, view) => {
      context.strokeStyle = color;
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

  const showTip = ([left, top]: Point, x: number, y: number): void => {
    const width = widthAt(smoothed ?? noPressure, strokeWidth) * zoom;
    tip.style.cssText =
      `position:absolute;left:${-width / 2}px;top:${-width / 2}px;height:${width}px;` +
      `width:${Math.hypot(x, y) * zoom + width}px;border-radius:${width}px;background:${color};` +
      `transform-origin:${width / 2}px ${width / 2}px;` +
      `transform:translate(${left * zoom}px,${top * zoom}px) rotate(${Math.atan2(y, x)}rad)`;
    ink.lay(tip);
  };

  return {
    grow() {
      const [from, to] = points.slice(-2);
      if (!from || !to) return;
      const [x, y] = [to[0] - from[0], to[1] - from[1]];
      // How a long part bends shows with the next point; until then a straight tip stands in for it.
      const isLong = Math.hypot(x, y) * zoom * window.devicePixelRatio > coarsePart;
      paintUpTo(points.length - (isLong ? 2 : 1));
      if (isLong) showTip(from, x, y);
      else tip.remove();
    },
    finish(store) {
      tip.remove();
      paintUpTo(points.length - 1);
      ink.keep(section, store);
    },
    forget() {
      tip.remove();
      ink.forget(section, inSection(pathBox(points)));
    },
  };
}

/** Paints the whole stroke anew for each frame, since parts that let light through may not overlap. */
function highlighterPainter({ canvas, ink }: Surface, stroke: Required<InkContent>): StrokePainter {
  const { zoom } = canvas.store.getState();
  const { x, y, width, height } = canvas.viewport.visibleBox();
  const scale = zoom * window.devicePixelRatio;
  const sheet = document.createElement("canvas");
  sheet.width = Math.ceil(width * scale);
  sheet.height = Math.ceil(height * scale);
  sheet.style.cssText =
    `position:absolute;left:${x * zoom}px;top:${y * zoom}px;` +
    `width:${sheet.width / window.devicePixelRatio}px;height:${sheet.height / window.devicePixelRatio}px`;
  const context = sheet.getContext("2d");
  context?.setTransform(scale, 0, 0, scale, -x * scale, -y * scale);
  const show = oncePerFrame(() => {
    if (!context) return;
    context.clearRect(x, y, width + 1, height + 1);
    context.lineCap = context.lineJoin = "round";
    drawStroke(context, { x: 0, y: 0, content: stroke }, { scale });
    ink.lay(sheet);
  });
  const remove = (): void => {
    show.cancel();
    sheet.remove();
  };
  return {
    grow: show,
    finish(store) {
      store();
      // The stored stroke is drawn in the next frame.
      requestAnimationFrame(remove);
    },
    forget: remove,
  };
}

/**
 * Runs in the page, and watches any PDF viewer in the same way: by the canvases in its page boxes and by
 * the "1/1" that it shows when a word has been found. `boxes` selects the page boxes.
 */
export function watchPages(boxes: string) {
  let commanded = 0;
  const isShown = (box: Element): boolean => {
    const canvas = box.querySelector("canvas");
    return canvas !== null && !canvas.hidden && canvas.width > 0;
  };
  /** Ends after the frame: what else was drawn in it counts, whoever asked for the frame first. */
  const nextFrame = (): Promise<number> =>
    new Promise((resolve) => requestAnimationFrame((now) => setTimeout(resolve, 0, now)));
  const timeUntil = async (isDone: () => boolean): Promise<number> => {
    while (!isDone()) await nextFrame();
    return performance.now() - commanded;
  };
  /** Whether any page in the view is still blank. */
  const isBlank = (scroller: Element): boolean => {
    const view = scroller.getBoundingClientRect();
    return [...document.querySelectorAll(boxes)].some((box) => {
      const { top, bottom } = box.getBoundingClientRect();
      return bottom > view.top && top < view.bottom && !isShown(box);
    });
  };
  for (const name of ["click", "keydown", "input"]) {
    addEventListener(name, () => (commanded = performance.now()), true);
  }

  const watch = {
    /** From the last command until a page is there. */
    drawn: (page: number): Promise<number> =>
      timeUntil(() => {
        const box = document.querySelector(`${boxes}[data-page-number="${page}"]`);
        return box !== null && isShown(box);
      }),
    found: (): Promise<number> =>
      timeUntil(() =>
        [...document.querySelectorAll("[role=status]")].some((status) =>
          status.textContent.startsWith("1/1"),
        ),
      ),
    async scroll(pages: number, time: number) {
      const [first, second] = document.querySelectorAll<HTMLElement>(boxes);
      let scroller = first!.parentElement!;
      while (getComputedStyle(scroller).overflowY === "visible") scroller = scroller.parentElement!;
      const distance = pages * (second!.getBoundingClientRect().top - first!.getBoundingClientRect().top);
      const [start, from] = [performance.now(), scroller.scrollTop];
      let [frames, blank, now] = [0, 0, start];
      while (now < start + time) {
        scroller.scrollTop = from + (distance * (now - start)) / time;
        now = await nextFrame();
        frames += 1;
        if (isBlank(scroller)) blank += 1;
      }
      scroller.scrollTop = from + distance;
      commanded = performance.now();
      await nextFrame();
      return { blankFrames: (100 * blank) / frames, lastPage: await timeUntil(() => !isBlank(scroller)) };
    },
    memory() {
      const canvases = [...document.querySelectorAll<HTMLCanvasElement>(`${boxes} canvas`)];
      const pixels = canvases.reduce((sum, canvas) => sum + canvas.width * canvas.height, 0);
      return { canvases: canvases.filter((canvas) => canvas.width > 0).length, megapixels: pixels / 1e6 };
    },
  };
  globalThis.watch = watch;
  return watch;
}

declare global {
  var watch: ReturnType<typeof watchPages>;
}

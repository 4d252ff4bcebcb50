/** Lines of handwriting down a long page: short waves, forty to a line. */
export function inkPage(strokes: number, points: number) {
  const perLine = 40;
  return {
    id: "nb_bench",
    title: "Many strokes",
    version: "2.0",
    updated_at: 1,
    objects: Array.from({ length: strokes }, (_, index) => {
      const left = 40 + (index % perLine) * 26;
      const line = Math.floor(index / perLine);
      // The heights swing from 1 to 19 and are relative to the stroke's y. The index shifts the
      // phase, so neighbours differ.
      const wave = Array.from({ length: points }, (_, at) => [
        round(left + at * 0.55),
        round(10 + 9 * Math.sin(at / 3 + index)),
      ]);
      // The box begins at x 0, so its width includes the way to the wave: 66 + 22 = 88 for stroke
      // 1 with 40 points.
      return {
        id: `obj_${index}`,
        type: "sketch",
        x: 0,
        y: 20 + line * 28,
        width: left + points * 0.55,
        height: 19,
        zIndex: index + 1,
        cellId: null,
        content: {
          points: wave,
          pressures: wave.map((_, at) => round(0.5 + 0.3 * Math.sin(at / 6))),
          color: "#1c2536",
          strokeWidth: 2,
        },
        isEditing: false,
        createdAt: 1,
      };
    }),
  };
}

function round(value: number): number {
  return Math.round(value * 100) / 100;
}

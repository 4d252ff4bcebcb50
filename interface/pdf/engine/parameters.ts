/** What every document is opened with. `files` is the folder that the build copies from the engine's package. */
export function engineParameters(files: string) {
  return {
    cMapUrl: `${files}cmaps/`,
    standardFontDataUrl: `${files}standard_fonts/`,
    wasmUrl: `${files}wasm/`,
    iccUrl: `${files}iccs/`,
    useWorkerFetch: true,
    isEvalSupported: false,
  };
}

export function engineWorkerAddress(files: string): string {
  return `${files}pdf.worker.min.mjs`;
}

/** The engine's package describes only its other half. */
declare module "pdfjs-dist/build/pdf.worker.min.mjs" {
  export const WorkerMessageHandler: { initializeFromPort(port: object): void };
}

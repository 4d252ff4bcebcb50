export {
  downscaleImageFile,
  fetchImageDownscaled,
  fitDisplaySize,
  fitImageSize,
  loadPicture,
  rasterizeSvg,
  readAsDataUrl,
  whiteCanvas,
  type SizedPicture,
} from "./raster";
export { needsRaster, normalizeSvg, svgDataUrl, svgHash, svgPlaceholder, type NormalizedSvg } from "./svg";
export { drawElement } from "./elementPicture";

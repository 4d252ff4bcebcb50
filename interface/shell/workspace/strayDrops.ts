/** A file dropped where nothing takes it would otherwise replace the whole page. */
export function refuseStrayDrops(): void {
  document.addEventListener("dragover", (event) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    if (event.dataTransfer) event.dataTransfer.dropEffect = "none";
  });
  document.addEventListener("drop", (event) => {
    if (!event.defaultPrevented) event.preventDefault();
  });
}

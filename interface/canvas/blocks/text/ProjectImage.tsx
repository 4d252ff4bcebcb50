import { isFileAddress } from "../../../../bridge/rules/fileAddress";
import { baseName, joinPath } from "../../../../bridge/rules/paths";
import { useCanvas } from "../../state/canvas";
import { Picture } from "../pictures/Picture";

/** A picture that a text names by its address, or by its path in the project folder. */
export function ProjectImage({ address, alt }: { address: string; alt: string }) {
  const { projectDir } = useCanvas().place;
  const isWhole = /^(?:data|blob|https?):/i.test(address) || isFileAddress(address);
  const inProject = projectDir ? joinPath(projectDir, address.replace(/^\.\//, "")) : "";
  return (
    <Picture source={isWhole ? address : inProject} alt={alt} className="inline-block max-w-full">
      <span className="rounded bg-ink/6 px-1.5 py-0.5 text-[0.85em] text-faint">
        {alt || "image"} · {baseName(address)}
      </span>
    </Picture>
  );
}

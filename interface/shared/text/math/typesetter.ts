import "katex/dist/katex.min.css";
import "./math.css";

/** The typesetter with its style sheet, in a module of its own so that both load with the first formula. */
export { default } from "katex";

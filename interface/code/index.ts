export { newIpynbNotebook } from "./jupyter/ipynb";

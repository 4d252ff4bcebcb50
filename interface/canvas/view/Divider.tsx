/** Parts the groups of a bar. */
export function Divider() {
  return <span className="mx-1 h-5 w-px shrink-0 bg-hairline" />;
}

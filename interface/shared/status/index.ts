export { EmptyState } from "./EmptyState";
export { PaneLoading } from "./PaneLoading";
export { Progress } from "./Progress";
export { Spinner } from "./Spinner";

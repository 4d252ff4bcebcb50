export { isFailure, notice } from "./notice";
export { useAsyncAction, type ActionResult, type ActionState } from "./useAsyncAction";

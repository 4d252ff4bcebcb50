import { useEffect, useState, type ComponentType } from "react";
import { PaneLoading } from "../status";

type PaneModule<Props> = { default: ComponentType<Props> };

/** Fetches the pane's module before it is shown, so that it then appears at once. */
type Preloading = { preload(): Promise<void> };

/**
 * A pane whose module arrives when it is first shown. It appears as soon as it is there: a component
 * made with React's `lazy` is held back for 300 ms after its placeholder, and starts its work only then.
 */
export function lazyPane<Props extends object>(
  label: string,
  load: () => Promise<PaneModule<Props>>,
): ComponentType<Props> & Preloading {
  let loaded: PaneModule<Props> | null = null;
  async function preload(): Promise<void> {
    loaded ??= await load();
  }
  function LazyPane(props: Props) {
    const [module, setModule] = useState(loaded);
    const [failure, setFailure] = useState<{ reason: unknown } | null>(null);
    useEffect(() => {
      if (!module) {
        preload().then(
          () => setModule(loaded),
          (reason: unknown) => setFailure({ reason }),
        );
      }
    }, [module]);
    // The boundary around the pane says why, and tries again.
    if (failure) throw failure.reason;
    if (!module) return <PaneLoading label={label} />;
    const Pane = module.default;
    return <Pane {...props} />;
  }
  return Object.assign(LazyPane, { preload });
}

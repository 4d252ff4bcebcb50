import { useEffect, useState, type ComponentType } from "react";
import { PaneLoading } from "../status";

type PaneModule<Props> = { default: ComponentType<Props> };

/**
 * A pane whose module arrives when it is first shown. It appears as soon as it is there: a component
 * made with React's `lazy` is held back for 300 ms after its placeholder, and starts its work only then.
 */
export function lazyPane<Props extends object>(
  label: string,
  load: () => Promise<PaneModule<Props>>,
): ComponentType<Props> {
  let loaded: PaneModule<Props> | null = null;
  return function LazyPane(props: Props) {
    const [module, setModule] = useState(loaded);
    const [failure, setFailure] = useState<{ reason: unknown } | null>(null);
    useEffect(() => {
      if (loaded) return;
      load().then(
        (arrived) => {
          loaded = arrived;
          setModule(arrived);
        },
        (reason: unknown) => setFailure({ reason }),
      );
    }, []);
    // The boundary around the pane says why, and tries again.
    if (failure) throw failure.reason;
    if (!module) return <PaneLoading label={label} />;
    const Pane = module.default;
    return <Pane {...props} />;
  };
}

import { useDeferredValue, useEffect, useState } from "react";
import { preparePdfViewer } from "../pdf";
import { lazyPane } from "../shared/panes/lazyPane";
import { ProjectsHome } from "./projects/ProjectsHome";
import { useProjects } from "./projects/useProjects";
import { Settings } from "./settings/Settings";
import { useScreen } from "./workspace/useScreen";

const Workspace = lazyPane("Loading workspace", () => import("./workspace/Workspace"));

/** Who knows where to go presses as soon as there is something to press, and is not to be held up. */
const FIRST_PRESS = 100;

/** The window: the projects home, or the workspace of the open project, which lives on behind it. */
export function App() {
  const { isRestoring, isHome } = useScreen();
  const folder = useProjects((state) => state.folder);
  // Drawn in slices behind the home, which reacts until the workspace stands.
  const isWorkspace = useDeferredValue(!isHome && folder !== null);
  const [wasWorkspace, setWasWorkspace] = useState(false);
  if (isWorkspace && !wasWorkspace) setWasWorkspace(true);
  // The home needs little; the rest comes once it stands and the user looks at it.
  useEffect(() => {
    if (isRestoring) return;
    const waiting = requestIdleCallback(() => Workspace.preload().catch(() => undefined));
    const timer = setTimeout(() => preparePdfViewer().catch(() => undefined), FIRST_PRESS);
    return () => {
      cancelIdleCallback(waiting);
      clearTimeout(timer);
    };
  }, [isRestoring]);

  if (isRestoring) return <Loading />;
  return (
    <>
      {!isWorkspace && <ProjectsHome />}
      {wasWorkspace && folder && (
        <div hidden={!isWorkspace} className="h-full">
          <Workspace />
        </div>
      )}
      <Settings />
    </>
  );
}

function Loading() {
  return (
    <p role="status" className="flex h-full animate-pulse items-center justify-center text-faint">
      Loading...
    </p>
  );
}

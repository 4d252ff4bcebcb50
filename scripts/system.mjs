/*
 * Finds out which Debian packages are missing by trying what they provide, such as a program on
 * the path or a Python import. As root, with apt-get present, it installs them; otherwise, or when
 * the install fails, it prints the command to run and ends the process with 1.
 */
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";

/** What the tests need from the system, and how to see whether it is there. */
const NEEDED = [
  {
    package: "chromium",
    isThere: () => onPath("chromium") || onPath("google-chrome") || process.env.CHROMIUM !== undefined,
  },
  { package: "python3-venv", isThere: () => python("import venv, ensurepip") },
  ...["numpy", "scipy", "sympy", "matplotlib", "pandas", "nbformat"].map((module) => ({
    package: `python3-${module}`,
    isThere: () => python(`import ${module}`),
  })),
  { package: "poppler-utils", isThere: () => onPath("pdftotext") },
  { package: "gcc", isThere: () => onPath("gcc") },
  { package: "libc6-dev", isThere: () => existsSync("/usr/include/stdio.h") },
];

/** Installs what is missing when that is possible without asking anybody, else names it in one line. */
export function provideSystemPackages() {
  const missing = NEEDED.filter((need) => !need.isThere()).map((need) => need.package);
  if (missing.length === 0) return;
  // Windows has no getuid; the call then gives undefined, which is not 0.
  const canInstall = process.getuid?.() === 0 && existsSync("/usr/bin/apt-get");
  if (canInstall) {
    console.log(`Installing ${missing.join(", ")} …`);
    const environment = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
    const apt = (...values) =>
      spawnSync("apt-get", ["-qq", ...values], { env: environment, stdio: ["ignore", "ignore", "inherit"] });
    apt("update");
    // Only the install decides: a failed update above doesn't stop the attempt.
    if (apt("install", "-y", "--no-install-recommends", ...missing).status === 0) return;
  }
  console.error(`The tests need more of the system. On Debian: apt install ${missing.join(" ")}`);
  process.exit(1);
}

function onPath(program) {
  return spawnSync("which", [program]).status === 0;
}

/**
 * The full path asks the system's own Python, where apt puts its modules, and not one from a
 * virtual environment earlier on the path.
 */
function python(code) {
  return spawnSync("/usr/bin/python3", ["-c", code]).status === 0;
}

/** Files with these endings open in the code editor. */
export const scriptExtensions: readonly string[] = (
  "py pyw js jsx mjs cjs ts tsx json c h cpp cc cxx hpp rs java go cs kt scala swift jl r m wl wls f f90 f95 " +
  "lua pl rb hs sh bash zsh ps1 sql yaml yml toml cmake dockerfile"
).split(" ");

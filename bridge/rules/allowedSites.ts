/**
 * The sites that the assistant may always open, each with those below it. The user can add others to the
 * permissions.
 */
export const sandboxHostAllowlist: readonly string[] = Object.freeze(
  [
    // Preprints and open repositories
    "arxiv.org biorxiv.org medrxiv.org chemrxiv.org ssrn.com osf.io zenodo.org scipost.org hal.science",
    // Indexes and bibliographic databases
    "semanticscholar.org openalex.org crossref.org doi.org ncbi.nlm.nih.gov europepmc.org",
    "inspirehep.net adsabs.harvard.edu zbmath.org core.ac.uk ebi.ac.uk unpaywall.org",
    // Publishers, learned societies and archives
    "nature.com science.org sciencedirect.com springer.com wiley.com aps.org iop.org acs.org rsc.org",
    "tandfonline.com sagepub.com cambridge.org oup.com plos.org frontiersin.org mdpi.com elifesciences.org",
    "pnas.org ieee.org acm.org siam.org ams.org jstor.org",
    // Code, models and packages
    "github.com raw.githubusercontent.com gitlab.com huggingface.co pypi.org",
    // Documentation
    "readthedocs.io docs.python.org numpy.org scipy.org matplotlib.org pytorch.org marimo.io",
    // Questions and answers
    "wikipedia.org stackexchange.com stackoverflow.com mathoverflow.net",
  ].flatMap((line) => line.split(" ")),
);

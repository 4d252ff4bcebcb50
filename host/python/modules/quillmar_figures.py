"""Draws figures for Quillmar: nothing opens a window, and the host collects what is shown."""

import sys

from matplotlib._pylab_helpers import Gcf
from matplotlib.backend_bases import FigureManagerBase
from matplotlib.backends.backend_agg import FigureCanvasAgg


def _collect():
    # The driver is the program that was started, whatever the user's code calls itself.
    keep = sys.modules["quillmar_driver"].keep_figures
    keep()


class FigureManager(FigureManagerBase):
    def show(self):
        _collect()


class FigureCanvas(FigureCanvasAgg):
    manager_class = FigureManager


def show(*_arguments, **_options):
    if Gcf.get_all_fig_managers():
        _collect()

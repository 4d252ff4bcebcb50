"""Remembers the pages and films that a program writes, so that they can be shown with its run."""

import os
import sys

KINDS = (".html", ".gif", ".mp4", ".webm")

names = {}


def remember(event, values):
    if event == "open":
        path, _mode, flags = values
        written = [path] if isinstance(flags, int) and flags & (os.O_WRONLY | os.O_RDWR) else []
    elif event == "subprocess.Popen":
        # Films are encoded by a program of their own, which gets the name.
        written = values[1]
    else:
        return
    try:
        for name in written:
            if isinstance(name, (str, os.PathLike)) and os.fspath(name).endswith(KINDS):
                names[os.path.abspath(name)] = os.stat(name).st_mtime_ns if os.path.exists(name) else None
    except (OSError, TypeError, ValueError):
        # An error here would become the program's.
        pass


def take():
    """The files that are there and have changed since they were named."""
    made = [name for name, before in names.items() if os.path.isfile(name) and os.stat(name).st_mtime_ns != before]
    names.clear()
    return made


sys.addaudithook(remember)

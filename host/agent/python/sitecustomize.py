"""Watches a program that the assistant runs.

Python imports this by itself before the program. It keeps the program away from what no model may see,
refuses other programs, which nothing would watch, and copies each file of the project before the program
changes it, so that the change can be taken back.
"""

import json
import os
import shutil
import stat
import sys
import tempfile
import threading

WRITING = os.O_WRONLY | os.O_RDWR | os.O_APPEND | os.O_CREAT | os.O_TRUNC
# The events that name files, with the places of the names among their arguments.
READS = {"os.listdir": (0,), "os.scandir": (0,), "os.chdir": (0,), "os.link": (0,), "os.symlink": (0,)}
WRITES = {
    "os.remove": (0,),
    "os.rename": (0, 1),
    "os.truncate": (0,),
    "os.rmdir": (0,),
    "os.mkdir": (0,),
    "sqlite3.connect": (0,),
}
PROGRAMS = {"subprocess.Popen", "os.system", "os.exec", "os.posix_spawn", "os.spawn", "pty.spawn"}


def is_inside(path, folder):
    return path == folder or path.startswith(folder.rstrip(os.sep) + os.sep)


def watch(settings):
    closed, opened = settings["closed"], settings["open"]
    project, copies = settings["project"], settings["copies"]
    writable = settings["writable"] and [project, tempfile.gettempdir(), "/dev", "/proc", *settings["writable"]]
    seen = set()
    own = threading.local()
    log = os.open(os.path.join(copies, settings["log"]), os.O_WRONLY | os.O_CREAT | os.O_APPEND, 0o600)

    def check(name):
        path = os.path.realpath(os.fsdecode(name))
        if any(is_inside(path, folder) for folder in closed):
            if not any(is_inside(path, folder) for folder in opened):
                raise PermissionError(f"The assistant may not use {path}.")
        return path

    def keep(path):
        if writable and not any(is_inside(path, folder) for folder in writable):
            raise PermissionError(f"The assistant may only write in the project, not to {path}.")
        if path in seen or not is_inside(path, project):
            return
        seen.add(path)
        name = None
        if os.path.exists(path):
            if not stat.S_ISREG(os.stat(path).st_mode):
                return
            name = f"{settings['log']}-{os.getpid()}-{len(seen)}"
            shutil.copyfile(path, os.path.join(copies, name))
        os.write(log, (json.dumps({"path": path, "copy": name}) + "\n").encode("utf-8"))

    def hook(event, values):
        if getattr(own, "is_busy", False):
            return
        if event in PROGRAMS:
            raise PermissionError("Programs that the assistant runs may not start others.")
        places = (0,) if event == "open" else READS.get(event) or WRITES.get(event)
        if places is None:
            return
        writes = event in WRITES or (event == "open" and (values[2] or 0) & WRITING)
        own.is_busy = True
        try:
            for place in places:
                name = values[place]
                if isinstance(name, (str, bytes, os.PathLike)):
                    path = check(name)
                    if writes:
                        keep(path)
        finally:
            own.is_busy = False

    sys.addaudithook(hook)


try:
    watch(json.loads(os.environ.pop("QUILLMAR_WATCH")))
except BaseException as error:
    print(f"The program could not be watched, so it was not run: {error}", file=sys.stderr, flush=True)
    os._exit(78)

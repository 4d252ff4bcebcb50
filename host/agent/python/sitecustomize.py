"""Watches a program that the assistant runs.

Python imports this by itself before the program. It keeps the program away from what no model may see,
refuses other programs, which nothing would watch, and connections to sites that are not allowed, and copies
each file of the project before the program changes it, so that the change can be taken back. It follows what
Python itself does. What a library opens on its own is not seen; from that, the private folder and the keys are
hidden where the system can do so.
"""

import json
import os
import re
import shutil
import socket
import stat
import sys
import tempfile
import threading
import urllib.parse

from quillmar_hidden import hide

WRITING = os.O_WRONLY | os.O_RDWR | os.O_APPEND | os.O_CREAT | os.O_TRUNC
# The events that name files: for each name its place among the arguments, and that of the open folder from
# which it starts, where there can be one.
READS = {
    "os.listdir": [(0, None)],
    "os.scandir": [(0, None)],
    "os.chdir": [(0, None)],
    "os.link": [(0, 2)],
    "os.symlink": [(0, None)],
}
WRITES = {
    "os.remove": [(0, 1)],
    "os.rename": [(0, 2), (1, 3)],
    "os.truncate": [(0, None)],
    "os.rmdir": [(0, 1)],
    "os.mkdir": [(0, 2)],
    "sqlite3.connect": [(0, None)],
}
PROGRAMS = {"subprocess.Popen", "os.system", "os.exec", "os.posix_spawn", "os.spawn", "pty.spawn"}
# What other programs were started with; keys may be among it.
ENVIRONMENTS = re.compile(r"/proc/\d+/(task/\d+/)?environ")


def is_inside(path, folder):
    return path == folder or path.startswith(folder.rstrip(os.sep) + os.sep)


def file_in_address(name):
    """SQLite takes "file:" addresses too."""
    name = os.fsdecode(name)
    return urllib.parse.unquote(name[5:].split("?")[0]) if name.startswith("file:") else name


def folder_behind(descriptor):
    if sys.platform == "darwin":
        import fcntl

        return os.fsdecode(fcntl.fcntl(descriptor, fcntl.F_GETPATH, bytes(1024)).rstrip(b"\0"))
    return os.readlink(f"/proc/self/fd/{descriptor}")


class Sites:
    """The sites that a program may connect to, each with those below it."""

    def __init__(self, names):
        self.names = names
        self.addresses = set()

    def check(self, host):
        name = os.fsdecode(host or "").lower().rstrip(".")
        if name in self.addresses:
            return
        if not any(name == site or name.endswith("." + site) for site in self.names):
            raise PermissionError(f"The assistant may not connect to {name or 'this computer'}.")
        # Connections are made to the addresses that a name stands for.
        self.addresses.update(found[4][0] for found in socket.getaddrinfo(host, None))


class Files:
    def __init__(self, settings):
        self.closed, self.opened = settings["closed"], settings["open"]
        self.project, self.copies, self.name = settings["project"], settings["copies"], settings["log"]
        common = [self.project, tempfile.gettempdir(), "/dev", "/proc"]
        self.writable = settings["writable"] and common + settings["writable"]
        self.seen = set()
        self.log = os.open(os.path.join(self.copies, self.name), os.O_WRONLY | os.O_CREAT | os.O_APPEND, 0o600)

    def check(self, name, descriptor, moves):
        name = os.fsdecode(name)
        if descriptor is not None and descriptor >= 0:
            name = os.path.join(folder_behind(descriptor), name)
        path = os.path.realpath(name)
        is_closed = ENVIRONMENTS.fullmatch(path) or any(is_inside(path, folder) for folder in self.closed)
        # What moves takes the folders below it along.
        if moves and any(is_inside(folder, path) for folder in self.closed):
            is_closed = True
        if is_closed and not any(is_inside(path, folder) for folder in self.opened):
            raise PermissionError(f"The assistant may not use {path}.")
        return path

    def keep(self, path):
        if self.writable and not any(is_inside(path, folder) for folder in self.writable):
            raise PermissionError(f"The assistant may only write in the project, not to {path}.")
        if path in self.seen or not is_inside(path, self.project):
            return
        mode = os.stat(path).st_mode if os.path.exists(path) else None
        if mode is not None and stat.S_ISDIR(mode):
            # A folder is moved with all that is in it.
            for folder, _, names in os.walk(path):
                for inner in (os.path.join(folder, name) for name in names):
                    if not os.path.islink(inner):
                        self.keep(inner)
            return
        self.seen.add(path)
        copy = None
        if mode is not None:
            if not stat.S_ISREG(mode):
                return
            copy = f"{self.name}-{os.getpid()}-{len(self.seen)}"
            shutil.copy(path, os.path.join(self.copies, copy))
        os.write(self.log, (json.dumps({"path": path, "copy": copy}) + "\n").encode("utf-8"))


def watch(settings):
    files, sites = Files(settings), Sites(settings["sites"])
    own = threading.local()

    def look(event, values):
        if event in PROGRAMS:
            raise PermissionError("Programs that the assistant runs may not start others.")
        if event in ("socket.getaddrinfo", "socket.gethostbyname"):
            sites.check(values[0])
        if event in ("socket.connect", "socket.sendto"):
            address = values[1]
            if isinstance(address, tuple):
                sites.check(address[0])
            else:
                # A file behind which another program does what it is told.
                files.keep(files.check(address, None, False))
        writes = event in WRITES or (event == "open" and (values[2] or 0) & WRITING)
        for place, folder in [(0, None)] if event == "open" else READS.get(event) or WRITES.get(event) or []:
            name = values[place]
            if isinstance(name, (str, bytes, os.PathLike)):
                name = file_in_address(name) if event == "sqlite3.connect" else name
                path = files.check(name, None if folder is None else values[folder], event == "os.rename")
                if writes:
                    files.keep(path)

    def hook(event, values):
        if getattr(own, "is_busy", False):
            return
        own.is_busy = True
        try:
            look(event, values)
        finally:
            own.is_busy = False

    sys.addaudithook(hook)


try:
    settings = json.loads(os.environ.pop("QUILLMAR_WATCH"))
    hide(settings["closed"], but=[*settings["open"], settings["copies"]])
    watch(settings)
except BaseException as error:
    print(f"The program could not be watched, so it was not run: {error}", file=sys.stderr, flush=True)
    os._exit(78)

"""Takes folders and files out of a program's sight, so that no library of it can read them either."""

import ctypes
import os
import sys

CLONE_NEWNS = 0x00020000
CLONE_NEWUSER = 0x10000000
MS_RDONLY = 1
MS_BIND = 4096


def hide(places):
    """Call before the program starts a thread. Does nothing where the system does not let users do this."""
    if sys.platform != "linux":
        return
    user, group = os.getuid(), os.getgid()
    libc = ctypes.CDLL(None)
    if libc.unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0:
        return
    # The program stays who it was.
    for name, text in (("setgroups", "deny"), ("uid_map", f"{user} {user} 1"), ("gid_map", f"{group} {group} 1")):
        with open(f"/proc/self/{name}", "w") as file:
            file.write(text)
    for place in map(os.fsencode, filter(os.path.exists, places)):
        if os.path.isdir(place):
            libc.mount(b"none", place, b"tmpfs", ctypes.c_ulong(MS_RDONLY), None)
        else:
            libc.mount(b"/dev/null", place, None, ctypes.c_ulong(MS_BIND), None)

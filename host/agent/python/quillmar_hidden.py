"""Takes folders and files out of a program's sight, so that no library of it can read them either."""

import ctypes
import os
import sys

CLONE_NEWNS = 0x00020000
CLONE_NEWUSER = 0x10000000
MS_RDONLY = 1
MS_REMOUNT = 32
MS_BIND = 4096
MS_REC = 16384


def hide(places, but):
    """
    Leaves what lies at `but` inside them in sight. Call before the program starts a thread. Does nothing where
    the system does not let users do this.
    """
    if sys.platform != "linux":
        return
    libc = ctypes.CDLL(None)
    if not enter_own_view(libc):
        return
    places = {os.path.realpath(place) for place in places if os.path.exists(place)}
    kept = {place: os.open(place, os.O_PATH) for place in but if os.path.exists(place)}
    folders = [place for place in places if os.path.isdir(place)]
    for place in folders:
        libc.mount(b"none", os.fsencode(place), b"tmpfs", ctypes.c_ulong(0), None)
    for place in places.difference(folders):
        libc.mount(b"/dev/null", os.fsencode(place), None, ctypes.c_ulong(MS_BIND), None)
    for place, descriptor in kept.items():
        os.makedirs(place, exist_ok=True)
        source = f"/proc/self/fd/{descriptor}".encode()
        libc.mount(source, os.fsencode(place), None, ctypes.c_ulong(MS_BIND | MS_REC), None)
        os.close(descriptor)
    for place in folders:
        libc.mount(None, os.fsencode(place), None, ctypes.c_ulong(MS_REMOUNT | MS_BIND | MS_RDONLY), None)
    # Whoever covers a place can uncover it. In a view made from this one, the program cannot.
    enter_own_view(libc)


def enter_own_view(libc):
    """Gives the program a view of the file system that it may change for itself."""
    user, group = os.getuid(), os.getgid()
    if libc.unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0:
        return False
    # It stays who it was.
    for name, text in (("setgroups", "deny"), ("uid_map", f"{user} {user} 1"), ("gid_map", f"{group} {group} 1")):
        with open(f"/proc/self/{name}", "w") as file:
            file.write(text)
    return True

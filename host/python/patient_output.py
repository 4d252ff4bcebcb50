"""What a program prints goes out line by line, unless lines come in a flood: then many go together."""

import io
import os
import sys
import threading
import time

PAUSE = 0.005
# A child's own words come after what was printed before it was started.
STARTS = {"subprocess.Popen", "os.system", "os.posix_spawn", "os.fork", "os.forkpty", "os.exec"}


class PatientWriter(io.BufferedWriter):
    def __init__(self, descriptor):
        super().__init__(io.FileIO(descriptor, "w", closefd=False), 65536)
        self.owner = os.getpid()
        self.next_time = 0.0
        self.waits = threading.Event()
        threading.Thread(target=self.follow, daemon=True).start()

    def flush(self):
        # A forked child has no thread that would send the rest.
        if time.monotonic() < self.next_time and os.getpid() == self.owner:
            self.waits.set()
        else:
            self.send()

    def send(self):
        super().flush()
        self.next_time = time.monotonic() + PAUSE

    def follow(self):
        while not self.closed:
            self.waits.wait()
            time.sleep(4 * PAUSE)
            self.waits.clear()
            try:
                self.send()
            except (OSError, ValueError):
                return


writers = {}


def send_all():
    for writer in writers.values():
        try:
            writer.send()
        except (OSError, ValueError):
            pass


def open_output():
    """Gives a program its output, also after an earlier one has closed it. Its first line goes out at once."""
    for name, descriptor in (("stdout", 1), ("stderr", 2)):
        if name not in writers or getattr(getattr(sys, name), "closed", False):
            writers[name] = PatientWriter(descriptor)
            stream = io.TextIOWrapper(writers[name], encoding="utf-8", errors="backslashreplace", line_buffering=True)
            setattr(sys, name, stream)
        writers[name].next_time = 0.0


sys.addaudithook(lambda event, _values: send_all() if event in STARTS else None)

"""Runs Python code for Quillmar's host and keeps its variables between runs.

Requests arrive as JSON lines on descriptor 3 and are answered on descriptor 4, so that nothing that a
program prints can disturb them. What it prints goes through descriptors 1 and 2 as usual; after each
run both end with a mark, which tells the host that all of it has arrived.
"""

import ast
import asyncio
import base64
import builtins
import contextlib
import inspect
import io
import json
import linecache
import os
import re
import select
import signal
import sys
import sysconfig
import threading
import time
import traceback
import types

import made_files
from patient_output import open_output, send_all

requests = os.fdopen(3, "r", encoding="utf-8")
answers = os.fdopen(4, "w", encoding="utf-8")

figures = []
displays = []
# User code gets a "__main__" of its own; this module stays in reach for the figures' backend.
sys.modules["quillmar_driver"] = sys.modules["__main__"]
main = types.ModuleType("__main__")
sys.modules["__main__"] = main
main.__dict__["__builtins__"] = builtins


def figure_png(figure):
    picture = io.BytesIO()
    figure.savefig(picture, format="png", bbox_inches="tight", dpi=max(figure.dpi, 110))
    return base64.b64encode(picture.getvalue()).decode("ascii")


def keep_figures():
    """Takes the figures that the program has drawn; each is shown once."""
    pyplot = sys.modules.get("matplotlib.pyplot")
    if pyplot is None:
        return
    for number in pyplot.get_fignums():
        figure = pyplot.figure(number)
        if figure.get_axes() or figure.texts or figure.images:
            figures.append(figure_png(figure))
    pyplot.close("all")


REPRESENTATIONS = {
    "_repr_html_": "text/html",
    "_repr_markdown_": "text/markdown",
    "_repr_latex_": "text/latex",
    "_repr_svg_": "image/svg+xml",
    "_repr_png_": "image/png",
    "_repr_jpeg_": "image/jpeg",
    "_repr_json_": "application/json",
}


LONGEST_TEXT = 1_000_000
LONGEST_FORM = 20_000_000


def bundle_of(value):
    """A value in every form that it offers, by MIME type, except for forms too long to be shown."""
    bundle = {
        mime: made
        for mime, made in forms_of(value).items()
        if mime == "text/plain" or not isinstance(made, str) or len(made) <= LONGEST_FORM
    }
    text = bundle.get("text/plain")
    if isinstance(text, str) and len(text) > LONGEST_TEXT:
        bundle["text/plain"] = f"{text[:LONGEST_TEXT]}\n\n… {len(text) - LONGEST_TEXT:,} characters left out …"
    return bundle


def forms_of(value):
    figure_class = getattr(sys.modules.get("matplotlib.figure"), "Figure", None)
    if figure_class is not None and isinstance(value, figure_class):
        picture = figure_png(value)
        sys.modules["matplotlib.pyplot"].close(value)
        return {"image/png": picture, "text/plain": "<Figure>"}
    bundle = {"text/plain": repr(value)}
    if isinstance(value, type):
        return bundle
    whole = getattr(value, "_repr_mimebundle_", None)
    if callable(whole):
        made = whole()
        bundle.update((made[0] if isinstance(made, tuple) else made) or {})
    for name, mime in REPRESENTATIONS.items():
        represent = getattr(value, name, None)
        if not callable(represent) or mime in bundle:
            continue
        try:
            made = represent()
        except Exception:
            continue
        if isinstance(made, tuple):
            made = made[0]
        if isinstance(made, bytes):
            made = base64.b64encode(made).decode("ascii")
        if made is not None:
            bundle[mime] = made
    return bundle


def display(*values, **_options):
    for value in values:
        displays.append(bundle_of(value))


def refuse_input(_prompt=""):
    raise EOFError("A program cannot ask for input here. Run it in a terminal.")


builtins.display = display
builtins.input = refuse_input


def take_over_ipython(code):
    """The display function of IPython prints only a name when no notebook of its own is behind it."""
    if "IPython" not in code:
        return
    try:
        import IPython.core.display_functions
        import IPython.display
    except ImportError:
        return
    IPython.display.display = IPython.core.display_functions.display = display


def run_tree(tree, file, flags):
    code = compile(tree, file, "exec" if isinstance(tree, ast.Module) else "eval", flags=flags)
    value = eval(code, main.__dict__)
    if code.co_flags & inspect.CO_COROUTINE:
        value = asyncio.get_event_loop_policy().get_event_loop().run_until_complete(value)
    return value


def run(request, number):
    source = request["code"]
    name = request["fileName"]
    # Cells of one file share its name; the number keeps their lines apart in a traceback.
    file = f"{name}\u2063{number}\u2063"
    linecache.cache[file] = (len(source), None, source.splitlines(keepends=True), file)
    folder = request.get("fileFolder")
    if folder and folder not in sys.path:
        sys.path.insert(0, folder)
    main.__dict__.update(__name__="__main__", __file__=os.path.join(folder or os.getcwd(), name))
    sys.argv = [name]
    flags = ast.PyCF_ALLOW_TOP_LEVEL_AWAIT
    tree = compile(source, file, "exec", flags=flags | ast.PyCF_ONLY_AST)
    take_over_ipython(source)
    last = tree.body[-1] if tree.body else None
    if not request.get("displayLast") or not isinstance(last, ast.Expr) or source.rstrip().endswith(";"):
        run_tree(tree, file, flags)
        return None
    tree.body.pop()
    run_tree(tree, file, flags)
    value = run_tree(ast.Expression(last.value), file, flags)
    if value is None:
        return None
    main.__dict__["_"] = value
    return bundle_of(value)


def clean(text):
    return re.sub("\u2063\\d+\u2063", "", text)


LIBRARIES = tuple(
    {sysconfig.get_path("stdlib"), sysconfig.get_path("platstdlib")}
    | {folder for folder in sys.path if folder.endswith("-packages")}
    | {os.path.dirname(os.path.abspath(__file__))}
)


def is_own(file):
    return "\u2063" in file or (os.path.isabs(file) and not file.startswith(LIBRARIES))


def keep_own_frames(told):
    """Leaves out what libraries did below the user's lines, and what they caught on their way."""
    for link in ("__cause__", "__context__"):
        earlier = getattr(told, link)
        if earlier is None:
            continue
        if any(is_own(frame.filename) for frame in earlier.stack):
            keep_own_frames(earlier)
        else:
            setattr(told, link, None)
    own = [frame for frame in told.stack if is_own(frame.filename)]
    if own:
        told.stack = traceback.StackSummary.from_list(own)


def describe(error):
    if isinstance(error, KeyboardInterrupt):
        kind, message = "KeyboardInterrupt", "The run was stopped."
    elif isinstance(error, SystemExit):
        kind, message = "SystemExit", str(error.code)
        if isinstance(error.code, int):
            message = f"The program ended with exit code {message}."
    else:
        kind, message = type(error).__name__, str(error)
    whole = "".join(traceback.format_exception(type(error), error, error.__traceback__))
    frames = error.__traceback__
    while frames is not None and frames.tb_frame.f_code.co_filename == __file__:
        frames = frames.tb_next
    told = traceback.TracebackException(type(error), error, frames)
    keep_own_frames(told)
    own = "".join(told.format())
    return {
        "type": kind,
        "message": clean(message),
        "traceback": clean(whole),
        "user_traceback": clean(own),
        "missing": error.name if isinstance(error, ModuleNotFoundError) else None,
    }


last_signal = 0.0


def interrupt(_signal, _frame):
    """The host repeats its signal, for an early one is lost. The program hears it once: it may be tidying up."""
    global last_signal
    now = time.monotonic()
    is_repeated = now - last_signal < 0.5
    last_signal = now
    if not is_repeated:
        raise KeyboardInterrupt


def answer(request, number):
    started = time.monotonic()
    result = {}
    try:
        # Only user code is interrupted; a late signal must not end the session.
        signal.signal(signal.SIGINT, interrupt)
        last = run(request, number)
        keep_figures()
        if last is not None:
            result["display"] = last
    except SystemExit as error:
        if error.code not in (None, 0):
            result["error"] = describe(error)
    except BaseException as error:
        # Stopping sends the signal again until the run has ended.
        signal.signal(signal.SIGINT, signal.SIG_IGN)
        result["error"] = describe(error)
    finally:
        signal.signal(signal.SIGINT, signal.SIG_IGN)
    if "error" in result:
        try:
            keep_figures()
        except Exception:
            pass
    result["executionTime"] = round((time.monotonic() - started) * 1000)
    result["plots"] = list(figures)
    result["displays"] = list(displays)
    result["made"] = made_files.take()
    figures.clear()
    displays.clear()
    return result


def finish_output(mark):
    for stream, descriptor in ((sys.stdout, 1), (sys.stderr, 2)):
        with contextlib.suppress(OSError, ValueError, AttributeError):
            stream.flush()
        send_all()
        with contextlib.suppress(OSError):
            os.write(descriptor, mark)


def json_of(result):
    try:
        return json.dumps(result, default=repr, allow_nan=False)
    except ValueError:
        # Only Python's own JSON knows numbers that are none.
        text = json.dumps(result, default=repr)
        return json.dumps(json.loads(text, parse_constant=lambda _name: None))


def prefer_this_process_when_memory_runs_out():
    try:
        with open("/proc/self/oom_score_adj", "w") as score:
            score.write("1000")
    except OSError:
        pass


def end_with_host():
    """A host that was killed ends nothing itself. Its end of the answers closes; what runs here goes too."""
    line = select.poll()
    line.register(answers, 0)
    while not any(event & (select.POLLHUP | select.POLLERR) for _line, event in line.poll()):
        time.sleep(1)
    os.killpg(0, signal.SIGKILL)


def serve():
    signal.signal(signal.SIGINT, signal.SIG_IGN)
    if hasattr(select, "poll"):
        threading.Thread(target=end_with_host, daemon=True).start()
    prefer_this_process_when_memory_runs_out()
    sys.path[0] = os.getcwd()
    for number, line in enumerate(requests, 1):
        request = json.loads(line)
        open_output()
        result = answer(request, number)
        finish_output(request["mark"].encode("utf-8"))
        answers.write(json_of(result) + "\n")
        answers.flush()


serve()

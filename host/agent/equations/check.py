"""Checks the display equations of an answer.

Reads a JSON object with the LaTeX sources of "equations", and of "others" in the text, which may state
conditions. Prints one line for each equation with a JSON list of its equalities: "PASS" when both sides are
the same by algebra, "UNPROVEN" when they only agree in numbers, "FAIL" when they cannot be the same, and an
empty status when nothing can be said. What cannot be read has no equalities.
"""

import json
import random
import re
import signal
import sys

import sympy
from reading import Reader, chains_in

# Seconds for each proof and for each comparison in numbers.
PATIENCE = 2
POINTS = 12
# Relative differences: below the first, two values are the same; up to the second, one may be rounded.
SAME = 1e-8
CLOSE = 0.01


class OutOfTime(Exception):
    pass


def within(seconds, work):
    """What the work answers; raises `OutOfTime` when it takes longer."""

    def give_up(*_):
        raise OutOfTime

    signal.signal(signal.SIGALRM, give_up)
    signal.alarm(seconds)
    try:
        return work()
    finally:
        signal.alarm(0)


def difference(left, right, lowest):
    """The largest relative difference over many points; None when too few have a value on both sides."""
    return within(PATIENCE, lambda: largest_difference(left, right, lowest))


def largest_difference(left, right, lowest):
    make = random.Random(7)
    symbols = sorted(left.free_symbols | right.free_symbols, key=str)
    found = []
    for _ in range(POINTS if symbols else 1):
        place = {symbol: sympy.Float(make.uniform(lowest, 3)) for symbol in symbols}
        try:
            a, b = (complex(side.subs(place).evalf()) for side in (left, right))
        except (TypeError, ValueError, ZeroDivisionError, OverflowError):
            continue
        if max(abs(a), abs(b)) < 1e12:
            found.append(abs(a - b) / max(abs(a), abs(b), 1e-300) if abs(a - b) > 1e-12 else 0)
    return max(found) if len(found) > (POINTS // 2 if symbols else 0) else None


def is_proved(left, right):
    try:
        return within(PATIENCE, lambda: sympy.simplify(left - right) == 0)
    except OutOfTime:
        return False


def is_rounded(left, right, written):
    """Whether a number is right to the digits that are written."""
    number = re.fullmatch(r"-?\s*\d*(?:\.(\d+))?\s*(?:\\(?:times|cdot)\s*10\s*\^\s*\{?\s*(-?\d+)\s*\}?)?", written)
    if number is None:
        return False
    unit = 10.0 ** (int(number[2] or 0) - len(number[1] or ""))
    return abs(float(left - right)) <= 0.5000001 * unit


def judge_numbers(left, right, written):
    apart = difference(left, right, 0)
    if apart is None:
        return "", ""
    if apart < SAME:
        return ("PASS" if is_proved(left, right) else "UNPROVEN"), ""
    if apart < 5 * CLOSE and is_rounded(left, right, written):
        return "UNPROVEN", "It holds to the digits that are written."
    if apart < 5 * CLOSE:
        return "", "The two numbers are close; one may be rounded."
    return "FAIL", "The two numbers are different."


def judge(left, right, written, may_fail):
    symbols = left.free_symbols | right.free_symbols
    if not symbols:
        return judge_numbers(left, right, written)
    apart = difference(left, right, -3)
    if apart is not None and apart < SAME:
        return ("PASS" if is_proved(left, right) else "UNPROVEN"), ""
    if_positive = difference(left, right, 0.1)
    if if_positive is not None and if_positive < SAME:
        positive = {symbol: sympy.Symbol(symbol.name, positive=True) for symbol in symbols}
        proved = is_proved(left.subs(positive), right.subs(positive))
        return ("PASS" if proved else "UNPROVEN"), "It holds where all quantities are positive."
    if apart is None:
        return "", ""
    if may_fail and apart > CLOSE:
        return "FAIL", f"{plain(left)} and {plain(right)} are different."
    return "", "It is no identity; it may define something or state a condition."


def conditions_in(sources):
    """The quantities that each first equality ties to each other, unless it holds for all values."""
    found = []
    for source in sources:
        try:
            for sides in chains_in(source):
                left, right = (Reader(side).whole() for side in sides[:2])
                apart = difference(left, right, -3)
                if apart is None or apart > SAME:
                    found.append(left.free_symbols | right.free_symbols)
        except Exception:
            continue
    return found


def plain(value):
    return str(value).replace("**", "^").replace("*", " ")


def check(source, conditions):
    links = []
    for sides in chains_in(source):
        values = [Reader(side).whole() for side in sides]
        for index in range(len(values) - 1):
            left, right = values[index : index + 2]
            symbols = left.free_symbols
            # A definition or a condition need not hold for all values. A step between two terms of the same
            # must, unless a condition is put on them.
            may_fail = (
                index > 0
                and symbols == right.free_symbols
                and not (left.is_Symbol or right.is_Symbol)
                and not any(tied and tied <= symbols for tied in conditions)
            )
            status, note = judge(left, right, sides[index + 1], may_fail)
            links.append({"left": sides[index], "right": sides[index + 1], "status": status, "note": note})
    return links


def main():
    request = json.load(sys.stdin)
    conditions = conditions_in(request["equations"] + request["others"])
    for source in request["equations"]:
        try:
            links = check(source, conditions)
        except Exception:
            links = []
        print(json.dumps(links), flush=True)


main()

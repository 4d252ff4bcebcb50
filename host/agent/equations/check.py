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

# Seconds.
PER_EQUATION = 3
PER_PROOF = 2
POINTS = 12
# Relative differences: below the first, two values are the same; up to the second, one may be rounded.
SAME = 1e-8
CLOSE = 0.01

FUNCTIONS = {
    name: getattr(sympy, name)
    for name in ("sin cos tan cot sec csc sinh cosh tanh coth exp".split())
} | {
    "ln": sympy.log,
    # Its base is not written.
    "log": lambda value: sympy.log(value) / sympy.Symbol("log_base", positive=True),
    "arcsin": sympy.asin,
    "arccos": sympy.acos,
    "arctan": sympy.atan,
}
GREEK = set(
    "alpha beta gamma delta epsilon varepsilon zeta eta theta vartheta iota kappa lambda mu nu xi rho "
    "varrho sigma tau phi varphi chi psi omega Gamma Delta Theta Lambda Xi Sigma Phi Psi Omega hbar ell".split()
)
# Before a bracket, these are functions more often than factors.
FUNCTION_NAMES = set("f g h u E F G H O P T V Gamma Phi Psi delta phi psi zeta".split())
# One name, whatever is under the mark.
MARKS = {"bar", "tilde", "dot", "ddot", "text", "mathrm", "overline"}
ARRANGED = re.compile(r"\\(?:begin|end)\{(?:equation|align|aligned|gather|gathered|split|multline|eqnarray)\*?\}")
LAYOUT = re.compile(
    r"\\(?:left|right|big|Big|bigg|Bigg|bigl|bigr|Bigl|Bigr|displaystyle|quad|qquad|nonumber|notag|[,;:!])(?![A-Za-z])"
    r"|\\(?:label|tag)\*?\{[^}]*\}|(?<!\\)&|~"
)
TOKEN = re.compile(r"\s*(\\[A-Za-z]+|\d+(?:\.\d+)?|\.\d+|[A-Za-z]|\S)")


class Unreadable(Exception):
    pass


class Reader:
    """Reads one side of an equation. What has more than one meaning is refused, not guessed."""

    def __init__(self, text):
        self.tokens = TOKEN.findall(text)
        self.at = 0

    def peek(self):
        return self.tokens[self.at] if self.at < len(self.tokens) else ""

    def next(self):
        token = self.peek()
        self.at += 1
        return token

    def expect(self, token):
        if self.next() != token:
            raise Unreadable(token)

    def whole(self):
        value = self.sum()
        if self.peek():
            raise Unreadable(self.peek())
        return value

    def sum(self):
        sign = -1 if self.peek() == "-" else 1
        if self.peek() in ("+", "-"):
            self.next()
        value = sign * self.product()
        while self.peek() in ("+", "-"):
            sign = 1 if self.next() == "+" else -1
            value += sign * self.product()
        return value

    def product(self):
        value = self.factor()
        while True:
            token = self.peek()
            if token in ("*", "\\cdot", "\\times"):
                self.next()
                value *= self.factor()
            elif token in ("/", "\\div"):
                self.next()
                value /= self.factor()
                if self.starts_factor(self.peek()):
                    raise Unreadable("what follows may belong below the line")
            elif self.starts_factor(token):
                value *= self.factor()
            else:
                return value

    def starts_factor(self, token):
        name = token[1:]
        return (
            token in ("(", "[", "{")
            or token[:1].isalnum()
            or (token[:1] == "\\" and (name in FUNCTIONS or name in GREEK or name in MARKS or name in ("frac", "dfrac", "tfrac", "sqrt", "pi")))
        )

    def factor(self):
        value = self.atom()
        while self.peek() in ("^", "!"):
            if self.next() == "!":
                value = sympy.factorial(value)
            else:
                value = value ** self.argument()
        return value

    def argument(self):
        """What follows a command: a group, or one sign."""
        if self.peek() == "{":
            return self.group("{", "}")
        token = self.peek()
        if token.isdigit() and len(token) > 1:
            self.tokens[self.at : self.at + 1] = list(token)
        if token == "-" or token == "'":
            raise Unreadable(token)
        return self.atom()

    def group(self, opening, closing):
        self.expect(opening)
        value = self.sum()
        self.expect(closing)
        return value

    def raw_group(self):
        """The text of a group, for names."""
        self.expect("{")
        depth, text = 1, ""
        while depth > 0:
            token = self.next()
            if not token:
                raise Unreadable("{")
            depth += (token == "{") - (token == "}")
            text += token if depth > 0 else ""
        return text

    def atom(self):
        token = self.next()
        if token[:1].isdigit() or token[:1] == ".":
            return sympy.Rational(token)
        if token == "(":
            self.at -= 1
            return self.group("(", ")")
        if token == "[":
            self.at -= 1
            return self.group("[", "]")
        if token == "{":
            self.at -= 1
            return self.group("{", "}")
        if token.isalpha():
            return self.named(token)
        if token[:1] != "\\":
            raise Unreadable(token)
        return self.command(token[1:])

    def command(self, name):
        if name == "pi":
            return sympy.pi
        if name in ("frac", "dfrac", "tfrac"):
            self.refuse_derivative()
            above = self.argument()
            return above / self.argument()
        if name == "sqrt":
            degree = self.group("[", "]") if self.peek() == "[" else 2
            return self.argument() ** (sympy.Integer(1) / degree)
        if name in FUNCTIONS:
            return self.function(FUNCTIONS[name])
        if name in GREEK:
            return self.named(name)
        if name in MARKS:
            return self.named(f"{name}_{self.raw_group()}")
        raise Unreadable(name)

    def refuse_derivative(self):
        """A fraction over "dx" is no quotient."""
        text = "".join(self.tokens[self.at :])
        if re.match(r"\{(d|\\mathrm\{d\})(\^\{?\d\}?)?(\}|[A-Za-z\\])[^{}]*\}?\{(d|\\mathrm\{d\})[A-Za-z\\]", text):
            raise Unreadable("derivative")

    def function(self, apply):
        power = None
        if self.peek() == "^":
            self.next()
            power = self.argument()
            if power == -1:
                raise Unreadable("inverse")
        if self.peek() == "_":
            raise Unreadable("base")
        if self.peek() in ("(", "[", "{"):
            value = self.factor() if self.peek() == "{" else self.atom()
        else:
            # "sin 2x" takes the product up to the next function.
            value = self.factor()
            while self.starts_factor(self.peek()) and self.peek()[1:] not in FUNCTIONS and self.peek() != "(":
                value *= self.factor()
        value = apply(value)
        return value if power is None else value**power

    def named(self, name):
        if self.peek() == "_":
            self.next()
            name += "_" + (self.raw_group() if self.peek() == "{" else self.next())
        while self.peek() == "'":
            name += self.next()
        if name == "e" and self.peek() == "^":
            return sympy.E
        if name == "i":
            raise Unreadable("i is an index or the imaginary unit")
        if self.peek() == "(" and self.is_call():
            name += "".join(self.tokens[self.at : self.tokens.index(")", self.at) + 1])
            self.at = self.tokens.index(")", self.at) + 1
        elif self.peek() == "(" and name in FUNCTION_NAMES:
            raise Unreadable("a function or a factor")
        return sympy.Symbol(name, real=True)

    def is_call(self):
        """ "f(x)" and "u(x,t)" are names of values; "a(x+1)" is a product."""
        text = "".join(self.tokens[self.at :])
        return re.match(r"\((?:[A-Za-z]|\\[a-z]+|\d+)(?:,(?:[A-Za-z]|\\[a-z]+|\d+))*\)", text) is not None


def chains_in(source):
    """The sides of each equation, in order. A line that begins with "=" goes on with the one before."""
    text = re.sub(r"^\s*(\$\$|\\\[)|(\$\$|\\\])\s*$", "", source)
    text = ARRANGED.sub(" ", text)
    if "\\begin" in text:
        raise Unreadable("a matrix or cases")
    text = LAYOUT.sub(" ", text)
    lines = [line.strip().rstrip(".,;") for line in re.split(r"\\\\(?:\[[^\]]*\])?", text)]
    joined = []
    for line in lines:
        if line.startswith("=") and joined:
            joined[-1] += line
        elif line:
            joined.append(line)
    return [[side.strip() for side in line.split("=")] for line in joined]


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
        return within(PER_PROOF, lambda: sympy.simplify(left - right) == 0)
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
                apart = within(1, lambda: difference(left, right, -3))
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
            texts = {"left": plain(left), "right": plain(right), "leftLatex": sides[index], "rightLatex": sides[index + 1]}
            links.append({**texts, "status": status, "note": note})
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

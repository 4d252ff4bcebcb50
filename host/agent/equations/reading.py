"""Reads LaTeX equations. What has more than one meaning is refused, not guessed."""

import re

import sympy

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
# Larger powers and factorials take longer than anyone waits.
LARGEST_POWER = 1000


class Unreadable(Exception):
    pass


class Reader:
    """Reads one side of an equation."""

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
                value = sympy.factorial(self.countable(value))
            else:
                value = value ** self.countable(self.argument())
        return value

    def countable(self, value):
        if value.is_number and abs(value) > LARGEST_POWER:
            raise Unreadable("a number beyond counting")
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

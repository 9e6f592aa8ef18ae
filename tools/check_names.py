#!/usr/bin/env python3
"""Fails on a name that is local to two files of one library: several files are compiled as one unit, and which ones
these are changes as they grow."""
import collections
import pathlib
import re
import sys

from check_includes import read_libraries

TEMPLATE = r"(?:template <.*> )?"
TYPE = re.compile(TEMPLATE + r"(?:struct|class|enum(?: class)?|union) (\w+)(?: final)?(?= [:{]|;)")
ALIAS = re.compile(TEMPLATE + r"using (\w+) = .*")
OTHER = re.compile(r"(?!using |#|//|namespace |friend |static_assert|extern )"
                   r"[\w:<][^=;({]*?[\s&*>](\w+)(?:\[.*?\])*\s*(?:[=;({]|$)")
TEXT = re.compile(r'R"(\w*)\(.*?\)\1"', re.S)
FOUND_BY_TYPE = "EnumTableOf"  # each is for a type of its own


def local_names(text):
    """The unindented ones in unnamed namespaces, static ones and aliases: where each stands, and what it is."""
    text = TEXT.sub(lambda found: "\n" * found[0].count("\n"), text)
    around = []
    for number, line in enumerate(text.splitlines(), 1):
        if opened := re.match(r"(?:inline )?namespace ?([\w:]*) ?\{$", line):
            around.append(opened[1])
        elif line.startswith("}  // namespace"):
            around.pop()
        elif found := ALIAS.match(line):
            yield found[1], number, line  # the same alias may stand twice
        elif "" in around or line.startswith("static "):
            if (found := TYPE.match(line) or OTHER.match(line)) and found[1] != FOUND_BY_TYPE:
                yield found[1], number, number


def local_twice(root):
    folders = read_libraries(root)
    places = collections.defaultdict(dict)
    for top, pattern in (("", "*.cpp"), ("tests/", "*_test.cpp")):
        for folder in ("engine", "services", "server", "game", "apps"):
            for file in sorted((root / top / folder).rglob(pattern)):
                name = file.relative_to(root).as_posix()
                path = name.removeprefix(top)
                library = max((one for one in folders if path.startswith(one + "/")), key=len)
                for local, number, what in local_names(file.read_text()):
                    places[top, library, local].setdefault((name, what), f"{name}:{number}")
    for (_, _, local), found in places.items():
        if len({name for name, _ in found}) > 1 and len({what for _, what in found}) > 1:
            yield f"{local} is local to {' and '.join(found.values())}: files of one library may be compiled as one unit"


if __name__ == "__main__":
    found = [*local_twice(pathlib.Path(__file__).resolve().parent.parent)]
    print("\n".join(found) or "local names: each once in its library")
    sys.exit(1 if found else 0)

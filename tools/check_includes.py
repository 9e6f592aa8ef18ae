#!/usr/bin/env python3
"""Fails on an include that goes against the order of the folders: a folder includes itself and those above it in ORDER."""
import pathlib
import re
import sys

ORDER = [
    "game/sim/fixed",
    "engine",
    "services",
    "game/core",
    "game/sim/grid",
    "game/player/catalogue",
    "game/sim",
    "game/units",
    "game/abilities",
    "game/match",
    "game/ai",
    "apps",
]


def folder_of(path):
    """The longest entry of ORDER that the path lies in, or None."""
    inside = [folder for folder in ORDER if path.startswith(folder + "/")]
    return max(inside, key=len, default=None)


def faults(root):
    for top in ("engine", "services", "game", "apps"):
        for file in sorted((root / top).rglob("*")):
            if file.suffix not in (".h", ".cpp"):
                continue
            name = file.relative_to(root).as_posix()
            own = folder_of(name)
            if own is None:
                yield f"{name}: its folder is missing from ORDER in tools/check_includes.py"
                continue
            for number, line in enumerate(file.read_text().splitlines(), 1):
                included = re.match(r'\s*#include "([^"]+)"', line)
                if not included:
                    continue
                other = folder_of(included.group(1))
                if not (root / included.group(1)).exists():
                    yield f"{name}:{number}: {included.group(1)} is not written from the project's root"
                elif other and ORDER.index(other) > ORDER.index(own):
                    yield f"{name}:{number}: {own} must not include {other}"


found = list(faults(pathlib.Path(__file__).resolve().parent.parent))
print("\n".join(found) or "includes: in order")
sys.exit(1 if found else 0)

#!/usr/bin/env python3
"""Fails on an include of a library that CMakeLists.txt doesn't give the including one, directly or through another; and
on a header that a file includes twice."""
import pathlib
import re
import sys


def read_libraries(root):
    """For each folder that is a library or a program: the folders that it may include, its own among them."""
    build = re.sub(r"#.*", "", (root / "CMakeLists.txt").read_text())
    allowed, folders = {}, {}
    for kind, arguments in re.findall(r"corvane_(library|program)\(([^)]*)\)", build):
        name, *uses = arguments.split()
        folder = uses.pop(0) if kind == "library" else f"apps/{name}"
        for used in uses:
            if used not in folders:
                sys.exit(f"CMakeLists.txt: {name} uses {used}, which is no library declared before it")
        folders[name] = folder
        allowed[folder] = {folder}.union(*(allowed[folders[used]] for used in uses))
    return allowed


def included_twice(root):
    for top in ("engine", "services", "server", "game", "apps", "tests"):
        for file in sorted((root / top).rglob("*")):
            if file.suffix not in (".h", ".cpp"):
                continue
            seen = set()
            for number, line in enumerate(file.read_text().splitlines(), 1):
                included = re.match(r'\s*#\s*include\s*(["<][^">]+[">])', line)
                if included and included[1] in seen:
                    yield f"{file.relative_to(root)}:{number}: {included[1]} is included above, too"
                seen.add(included and included[1])


def misplaced(root):
    allowed = read_libraries(root)

    def folder_of(path):
        return max((folder for folder in allowed if path.startswith(folder + "/")), key=len, default=None)

    for top in ("engine", "services", "server", "game", "apps"):
        for file in sorted((root / top).rglob("*")):
            if file.suffix not in (".h", ".cpp"):
                continue
            name = file.relative_to(root).as_posix()
            own = folder_of(name)
            if own is None:
                yield f"{name}: its folder is no library in CMakeLists.txt"
                continue
            for number, line in enumerate(file.read_text().splitlines(), 1):
                included = re.match(r'\s*#include "([^"]+)"', line)
                if not included:
                    continue
                other = folder_of(included.group(1))
                if not (root / included.group(1)).exists():
                    yield f"{name}:{number}: {included.group(1)} is not written from the project's root"
                elif other not in allowed[own]:
                    yield f"{name}:{number}: {own} must not include {other or included.group(1)}"


if __name__ == "__main__":
    project = pathlib.Path(__file__).resolve().parent.parent
    found = [*misplaced(project), *included_twice(project)]
    print("\n".join(found) or "includes: in order")
    sys.exit(1 if found else 0)

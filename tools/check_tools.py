#!/usr/bin/env python3
"""Fails if a program for players has any developers' tool, or one for developers none: PROGRAM players|developers"""
import pathlib
import re
import subprocess
import sys
import tempfile
import zipfile

ROOT = pathlib.Path(__file__).resolve().parent.parent
CODE = ROOT / "game/devtools"
CONTENT = ROOT / "content/devtools"
OPTIONS = ("--scenario", "--log-to", "--skip-training-after")


def words(folder, pattern):
    for file in sorted(folder.rglob("*")):
        if file.suffix in (".h", ".cpp"):
            yield file, re.findall(pattern, file.read_text())


def classes():
    """Those that only the tools name. The compiler keeps the name of each with virtual functions behind its length."""
    own = {name for _, names in words(CODE, r'type\.(?:Class<.+?>|Record)\("([^"]+)"') for name in names}
    own |= {f"{len(name)}{name}" for _, names in words(CODE, r"(?m)^class (\w+) [:{]") for name in names}
    for top in ("engine", "services", "server", "game"):
        for file, texts in words(ROOT / top, r'"([^"\n]+)"'):
            if CODE not in file.parents:
                own -= set(texts)
    return own


def packed(program):
    with tempfile.TemporaryDirectory() as folder:
        subprocess.run([program, "pack-bundles", folder, "--address", "http://localhost/"],
                       check=True, capture_output=True)
        files = [file for file in pathlib.Path(folder).rglob("*") if file.is_file()]
        names = {file.relative_to(folder).as_posix() for file in files}
        return names.union(*(zipfile.ZipFile(file).namelist() for file in files if zipfile.is_zipfile(file)))


def tools_in(program):
    usage = subprocess.run([program, "--help"], check=True, capture_output=True, text=True).stdout
    yield from (option for option in OPTIONS if option in usage)
    code = pathlib.Path(program).read_bytes()
    yield from (name for name in sorted(classes()) if b"\0" + name.encode() + b"\0" in code)


def main(program, audience):
    found = list(tools_in(program))
    if audience == "developers":
        sys.exit(0 if len(found) > len(OPTIONS) else "developers have no tools")
    tools = tuple("/" + file.relative_to(CONTENT).as_posix() for file in CONTENT.rglob("*.*"))
    found += [name for name in sorted(packed(program)) if ("/" + name).endswith(tools) or "devtools" in name]
    sys.exit("\n".join("players have " + name for name in found) or 0)


main(*sys.argv[1:])

#!/usr/bin/env python3
"""Fails if a program for players has a developers' tool, or one for developers lacks them: PROGRAM players|developers"""
import pathlib
import re
import subprocess
import sys
import tempfile
import zipfile

ROOT = pathlib.Path(__file__).resolve().parent.parent
OPTIONS = ("--scenario", "--log-to", "--skip-training-after")


def texts(folder, pattern, suffixes):
    for file in sorted((ROOT / folder).rglob("*")):
        if file.suffix in suffixes:
            yield file, re.findall(pattern, file.read_text())


def classes():
    """What only game/devtools names."""
    own = {name for _, names in texts("game/devtools", r'type\.(?:Class<.+?>|Record)\("([^"]+)"', (".h", ".cpp")) for name in names}
    for top in ("engine", "services", "server", "game"):
        for file, words in texts(top, r'"([^"\n]+)"', (".h", ".cpp")):
            if ROOT / "game/devtools" not in file.parents:
                own -= set(words)
    return own


def packed(program):
    with tempfile.TemporaryDirectory() as folder:
        subprocess.run([program, "pack-bundles", folder, "--address", "http://localhost/"], check=True, capture_output=True)
        files = [file for file in pathlib.Path(folder).rglob("*") if file.is_file()]
        names = {file.relative_to(folder).as_posix() for file in files}
        return names.union(*(zipfile.ZipFile(file).namelist() for file in files if zipfile.is_zipfile(file)))


def main(program, kind):
    help_text = subprocess.run([program, "--help"], check=True, capture_output=True, text=True).stdout
    code = pathlib.Path(program).read_bytes()
    known = [option for option in OPTIONS if option in help_text]
    known += [name for name in classes() if name.encode() in code]
    if kind == "developers":
        sys.exit(0 if len(known) > len(OPTIONS) else "this program has no developers' tools")
    tools = {file.relative_to(ROOT / "content/devtools").as_posix() for file in (ROOT / "content/devtools").rglob("*.json")}
    known += [file for file in packed(program) if "devtools" in file or any(file.endswith("content/" + tool) for tool in tools)]
    sys.exit("\n".join(f"players have {name}" for name in sorted(known)) or 0)


main(*sys.argv[1:])

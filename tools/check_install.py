#!/usr/bin/env python3
"""Fails unless what a build installs stands by itself, and a second time replaces the first: BUILD"""
import os
import pathlib
import subprocess
import sys
import tempfile


def install(build, prefix):
    subprocess.run(["cmake", "--install", build, "--prefix", prefix], check=True, stdout=subprocess.DEVNULL)


def main(build):
    os.environ.pop("CORVANE_CONTENT", None)
    os.environ.pop("DESTDIR", None)
    with tempfile.TemporaryDirectory() as home:
        home = pathlib.Path(home)
        (home / "content").mkdir()  # has nothing to do with the game
        prefix = home / ".local"
        progress = prefix / "share/corvane/server.db"
        progress.parent.mkdir(parents=True)
        progress.write_text("a player's")

        install(build, prefix)
        card = prefix / "share/games/corvane/content/units/uFootman.json"
        whole = card.read_text()
        card.write_text("{")
        left_over = card.with_name("left_over.json")
        left_over.write_text("{}")
        entry = (prefix / "share/applications/corvane.desktop").read_text()
        program = next(line for line in entry.splitlines() if line.startswith("Exec="))[5:].removesuffix(" %u")
        told = subprocess.run([program, "check-content"], capture_output=True, text=True)
        assert told.returncode == 1 and "units/uFootman" in told.stdout, told

        install(build, prefix)
        assert card.read_text() == whole
        assert not left_over.exists(), "a file that is no longer the game's"
        assert progress.read_text() == "a player's"


main(*sys.argv[1:])

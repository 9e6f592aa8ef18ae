#!/usr/bin/env python3
"""Reads each file of the game by itself, as the preset "separate" would compile it: what it uses, it must include."""
import concurrent.futures
import json
import os
import pathlib
import shlex
import subprocess
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent


def fault_of(entry):
    command = shlex.split(entry["command"])
    del command[command.index("-o"):command.index("-o") + 2]
    run = subprocess.run(command + ["-fsyntax-only"], cwd=entry["directory"], capture_output=True, text=True)
    return run.stderr if run.returncode else ""


subprocess.run(["cmake", "--preset", "separate"], cwd=ROOT, check=True, stdout=subprocess.DEVNULL)
entries = [entry for entry in json.loads((ROOT / "build/separate/compile_commands.json").read_text())
           if ROOT / "tests" not in pathlib.Path(entry["file"]).parents]
with concurrent.futures.ThreadPoolExecutor(len(os.sched_getaffinity(0))) as threads:
    faults = [fault for fault in threads.map(fault_of, entries) if fault]
print("\n".join(faults) or f"each of {len(entries)} files includes what it uses")
sys.exit(bool(faults))

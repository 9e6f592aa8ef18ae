#!/usr/bin/env python3
"""Reads each file of the game by itself, as the preset "separate" would compile it: what it uses of ours, it must
include."""
import concurrent.futures
import json
import os
import pathlib
import shlex
import subprocess
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
BUILD = ROOT / "build/separate"


def fault_of(entry):
    command = shlex.split(entry["command"])
    del command[command.index("-o"):command.index("-o") + 2]
    run = subprocess.run(command + ["-fsyntax-only"], cwd=BUILD, capture_output=True, text=True)
    return run.stderr if run.returncode else ""


subprocess.run(["cmake", "--preset", "separate"], cwd=ROOT, check=True, stdout=subprocess.DEVNULL)
subprocess.run(["cmake", "--build", "--preset", "separate", "--target", "standard_headers"], cwd=ROOT, check=True)
# Not compile_commands.json, which leaves out the compiler's cache.
steps = json.loads(subprocess.run(["ninja", "-t", "compdb"], cwd=BUILD, check=True, capture_output=True).stdout)
entries = [step for step in steps if step["file"].endswith(".cpp") and " -c " in step["command"]
           and pathlib.Path(BUILD, step["file"]).is_relative_to(ROOT)
           and not pathlib.Path(BUILD, step["file"]).is_relative_to(ROOT / "tests")]
with concurrent.futures.ThreadPoolExecutor(len(os.sched_getaffinity(0))) as threads:
    faults = [fault for fault in threads.map(fault_of, entries) if fault]
print("\n".join(faults) or f"each of {len(entries)} files includes what it uses")
sys.exit(bool(faults))

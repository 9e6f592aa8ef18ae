#!/usr/bin/env python3
"""Fails when battles have changed and the version hasn't: who has updated and who hasn't couldn't fight each other.

The arguments are presets whose corvane is built. All of them must play the same battles.
"""
import concurrent.futures
import hashlib
import os
import pathlib
import re
import subprocess
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
SETTINGS, VERSIONS = "content/resources/QMSettings.json", "content/server/versions.json"


def value(file, name):
    return re.search(rf'"{name}": *"?([^",}}\s]+)', (ROOT / file).read_text())[1]


# How a match between two decks ends: "Red wins, 0 to 1. 3165 frames, state 37a86cb5".
def end(preset, decks):
    command = [f"build/{preset}/corvane", "match", "--seed", "7", "--quiet", "--decks", ",".join(decks)]
    sanitized = {**os.environ, "ASAN_OPTIONS": "intercept_tls_get_addr=0"}
    printed = subprocess.run(command, cwd=ROOT, env=sanitized, check=True, text=True, stdout=subprocess.PIPE).stdout
    return re.search(r".*\d+ frames, state \w+", printed)[0]


# Every card is in one of these decks: check-content sees to that.
decks = sorted(file.stem for file in (ROOT / "content/resources/decks").glob("*.json"))
pairs = list(zip(decks, decks[1:] + decks[:1]))


def ends(preset):
    with concurrent.futures.ThreadPoolExecutor(len(os.sched_getaffinity(0))) as threads:
        return list(threads.map(lambda pair: end(preset, pair), pairs))


first, *others = sys.argv[1:]
expected = ends(first)
faults = [f"{other}, {' against '.join(pair)}: {ended}, but {first}: {wanted}"
          for other in others for pair, ended, wanted in zip(pairs, ends(other), expected) if ended != wanted]

# Without words, which may change as they like. These cards are at level 1: what a level adds is named besides.
facts = [re.search(r"\d+ frames.*", ended)[0] for ended in expected]
facts.append(value("content/server/properties.json", "levelUpgradeIncrement"))
battles = hashlib.sha256("\n".join(facts).encode()).hexdigest()[:8]

release = value(SETTINGS, "ReleaseVersion")
if value(VERSIONS, "matchMakingVersion") != battles:
    faults.append(f"""\
Battles run otherwise than in version {release}: who has it and who hasn't can't fight each other.
Raise "ReleaseVersion" in {SETTINGS}. Then, in {VERSIONS}:
"oldestClient" and "newestClient" are that new version, "matchMakingVersion" is "{battles}".""")
elif value(VERSIONS, "newestClient") != release:
    faults.append(f'"newestClient" in {VERSIONS} isn\'t "{release}", the "ReleaseVersion" in {SETTINGS}.')
example = expected[pairs.index(("A", "B"))]
if example not in (ROOT / "docs/README.md").read_text():
    faults.append(f"The example in docs/README.md ends otherwise now:\n{example}")

print("\n".join(faults) or f"battles of version {release}: {battles}")
sys.exit(bool(faults))

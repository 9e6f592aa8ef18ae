#!/usr/bin/env python3
"""Fails on a request of the client for which the server has no rule, on a message that is heard and never sent, and on a
guild's refusal that players couldn't read."""
import pathlib
import re
import sys

# These must stay, each with its reason.
UNANSWERED = {}
UNSENT = {
    "OnButtonClicked_NonConsumed": "a button's handler sends it by name, after the message without that ending",
    "OnDailyQuestClaimed": "for a quest that belongs to the lessons",
    "OnHSMSceneLoading": "for scenes with sounds of their own",
    "OnHSMSceneUnloading": "for scenes with sounds of their own",
    "OnRequestAllNotificationsPermission": "for a lesson that asks",
    "OnRequestLocalNotificationsPermission": "for a lesson that asks",
    "OnRequestRemoteNotificationsPermission": "for a lesson that asks",
    "OnTimedEventsRequestShowDevUI": "for the console's firemsg",
}

HEARS = re.compile(r"\b(AddListener|RemoveListener|To|Await|TakeAwaited|CompleteThoseAwaiting|visit)\(\s*$")


def read(root, *tops):
    for top in tops:
        for file in sorted((root / top).rglob("*")):
            if file.suffix in (".h", ".cpp"):
                yield file.relative_to(root), re.sub(r"//.*", "", file.read_text())


def place(file, text, at):
    return f"{file}:{text.count(chr(10), 0, at) + 1}"


def unanswered(client, server):
    known = {name for _, text in server for name in re.findall(r'"([.\w]+)"', text)}
    for file, text in client:
        for request in re.finditer(r'\bBaseRequest\("(\w+)"', text):
            if request[1] not in known:
                yield request[1], place(file, text, request.start())


def unsent(client, content):
    sent, heard = set(), {}
    for file, text in client:
        for use in re.finditer(r"\bMessages::(\w+)\b", text):
            if HEARS.search(text, max(0, use.start() - 60), use.start()):
                heard.setdefault(use[1], place(file, text, use.start()))
            else:
                sent.add(use[1])
    return ((name, where) for name, where in heard.items() if name not in sent and f'"{name}"' not in content)


def untold(server, texts):
    for file, text in server:
        for refusal in re.finditer(r'\bGuildRefusal\("(\w+)"', text):
            if f'"STR_USER_ERROR_{refusal[1]}"' not in texts:
                yield refusal[1], place(file, text, refusal.start())


def report(found, excused, what):
    found = dict(found)
    faults = [f"{where}: {name} {what}" for name, where in found.items() if name not in excused]
    return faults + [f"{pathlib.Path(__file__).name}: {name} needs no excuse" for name in excused if name not in found]


def main():
    root = pathlib.Path(__file__).resolve().parent.parent
    client = list(read(root, "game", "apps"))
    content = "\n".join(file.read_text() for file in (root / "content").rglob("*.json"))
    texts = "\n".join(file.read_text() for file in (root / "content/resources").glob("TextBlock_*_en_GB.xml"))
    server = list(read(root, "server"))
    faults = report(unanswered(client, server), UNANSWERED, "is no request that the server knows")
    faults += report(untold(server, texts), {}, "has no text STR_USER_ERROR_...")
    faults += report(unsent(client, content), UNSENT, "is heard and never sent")
    sys.exit("\n".join(faults) or 0)


main()

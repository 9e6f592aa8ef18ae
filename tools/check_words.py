#!/usr/bin/env python3
"""Fails on a text for players that calls a thing by another word than all others do."""
import pathlib
import re
import sys

# By what players call a thing: the words that no text uses for it.
OTHER_WORDS = {
    "comet": {"en": r"\bchests?\b", "de": "truhe", "ja": "コメット|宝箱", "ru": "сундук"},
    "realm": {"en": r"\btiers?\b|\bkingdom", "de": "königreich", "ja": "王国|ティア", "ru": r"царств|\bмир(а|у|ом|е|ы|ов)?\b"},
    "power": {"en": r"\benergy\b|\bmana\b", "de": r"\bkraft\b|\bmana\b", "ja": "マナ|エネルギー", "ru": r"\bман[аыуе]\b"},
    "rank points": {"en": "troph", "de": "trophä|pokal", "ja": "トロフィー", "ru": "троф"},
    "guild": {"en": r"\bclans?\b", "de": r"\bclans?\b", "ja": "クラン", "ru": r"\bклан"},
    "event": {"de": "ereignis"},
    "quest": {"de": "quest|auftrag"},
    "alliance": {"de": "bündnis"},
    "gate": {"ja": "ゲート", "ru": r"\bворот"},
    "hero": {"ja": "英雄"},
    "shard": {"ja": "かけら|シャード"},
    "store": {"ja": "ショップ"},
    "overtime": {"en": "sudden death", "ja": "サドンデス", "ru": "внезапн"},
    "free card": {"en": "bonus card", "de": "bonuskarte", "ja": "ボーナスカード", "ru": "бонусн"},
    "signing in and out": {"en": r"\bsign(ed|ing)? (in|out)\b", "ja": "ログ(イン|アウト)"},
    "season pass": {"en": r"\bVIP\b", "de": r"\bVIP\b", "ja": "VIP", "ru": r"\bVIP\b"},
}
# Names of goods and of a comet that looks like one.
NAMES = re.compile(r"STR_STORE_TITLE_\w*(CHEST|PACK4)|STR_COMET_NAME_CHAPTER")


def main():
    folder = pathlib.Path(__file__).resolve().parent.parent / "content/resources"
    faults = []
    for file in sorted(folder.glob("TextBlock*.xml")):
        language = file.stem[-5:-3]
        for name, text in re.findall(r'<Str ID="(\w+)" Loc="([^"]*)"', file.read_text()):
            for thing, words in OTHER_WORDS.items():
                other = language in words and re.search(words[language], text, re.IGNORECASE)
                if other and not NAMES.match(name):
                    faults.append(f'{file.name}: {name} says "{other[0]}" for what all others call {thing}')
    sys.exit("\n".join(faults) or 0)


main()

#!/usr/bin/env python3
"""Sorts assets/texts.csv by key and writes its TEST column: the English texts, a third longer.

A new text is one line at the end of the file, KEY,"Text"; then run this."""

import pathlib
import re

table = pathlib.Path(__file__).parent.parent / "assets" / "texts.csv"
filler = "oh ah eh ih uh " * 100


def cells(line):
    return re.findall(r'(?:^|,)((?:"[^"]*"|[^",])*)', line)


def longer(text):
    # Placeholders, colours and line breaks are not seen.
    seen = len(re.sub(r"<[^>]*>|\[\$[^]]*\]|{[^}]*}", "", text))
    extra = filler[: -(-seen // 3)].strip()
    return f"{text} {extra}" if extra else text


header, *lines = table.read_text(encoding="utf-8").splitlines()
texts = {}
for line in filter(None, lines):
    key, english = cells(line)[:2]
    if key in texts:
        raise SystemExit(f"{key} stands twice in {table.name}")
    texts[key] = english.replace('"', "")
rows = [f'{key},"{text}","{longer(text)}"' for key, text in sorted(texts.items())]
table.write_text("\n".join(["KEY,ENGLISH,TEST", *rows]) + "\n", encoding="utf-8")

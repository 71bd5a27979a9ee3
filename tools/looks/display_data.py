#!/usr/bin/env python3
"""Gives every icon and portrait that has none a template, by whose id screens and records name it.

  tools/looks/display_data.py       prints the ids of the new ones

"Icons/Gold.png" gets "Icons/Gold.data" beside it. Ids that were given stay.
"""
import json
import pathlib
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))

RESOURCES = pathlib.Path(__file__).parents[2] / "content/resources"
FIRST_IDS = {"Icons": 7009100, "Portraits": 7100001}


def main():
    for folder, first in FIRST_IDS.items():
        taken = [json.loads(file.read_text())["id"] for file in (RESOURCES / folder).glob("*.data")]
        next_id = max(taken, default=first - 1) + 1
        for picture in sorted((RESOURCES / folder).glob("*.png")):
            data = picture.with_suffix(".data")
            if data.exists():
                continue
            address = f"{folder}/{picture.stem}"
            data.write_text(f'{{"type": "SpriteDisplayData", "id": {next_id}, "m_uiSprite": "@{address}"}}\n')
            print(next_id, address)
            next_id += 1


if __name__ == "__main__":
    main()

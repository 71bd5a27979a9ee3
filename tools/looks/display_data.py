#!/usr/bin/env python3
"""Creates a template for every icon and portrait that has none. Screens and records refer to its id.

  tools/looks/display_data.py       prints the new ids

The template of "Icons/Gold.png" is "Icons/Gold.data". Existing ids are not changed.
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

"""Draws the crystals of each faction and slot, the empty slots, and the symbols of the crystal sets in three styles.
Writes them to CrystalSheet.png with a .sprite file for each. Run: python3 crystals.py FOLDER"""
import json
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

from draw import *
from factions import SIGNS

folder = sys.argv[1]
CELL, ACROSS = 132, 5
drawn = []  # (name, drawing function), row by row

FACTIONS = {"Generic": "#7FD6F0", "Military": "#7DA64B", "Alien": "#A05CE0", "Scrapper": "#E08438", "Tech": "#3D9BE0", "Mutant": "#DB4A63"}


def facets(a, hull, ridge, color):
    """Draws facets between an outline and a smaller one inside it, which is the lit top."""
    a.ink(hull, 5)
    count = len(hull)
    for i, (nx, ny) in enumerate(normals(hull)):
        k = nx * LIGHT[0] + ny * LIGHT[1]
        j = (i + 1) % count
        a.fill([hull[i], hull[j], ridge[j], ridge[i]], shade(color, 0.5 * k if k > 0 else 0.55 * k))
    a.fill(ridge, shade(color, 0.3))
    a.gleam([(0, 0), (80, 0), (30, 128), (0, 128)], ridge, 0.3)


def within(hull, share, x=64, y=62): return [(x + (px - x) * share, y + (py - y) * share) for px, py in hull]


SHAPES = [
    [(64, 6), (92, 38), (86, 92), (64, 122), (42, 92), (36, 38)],                        # a shard
    [(40, 14), (88, 14), (118, 46), (64, 116), (10, 46)],                                # a cut gem
    [(64, 8), (118, 104), (104, 116), (24, 116), (10, 104)],                             # a pyramid
    [(64, 8), (112, 36), (112, 92), (64, 120), (16, 92), (16, 36)],                      # a block
    [(64, 8), (81, 43), (120, 64), (81, 83), (64, 120), (47, 83), (8, 64), (47, 43)],    # a star
]
SIGN_PLACES = [(64, 44), (56, 54), (78, 54), (64, 62), (64, 54)]  # by shape: y of the centre, size


def crystal(a, faction, shape):
    """Crystals of any faction but Generic show its sign, for players who cannot tell the colours apart."""
    hull = SHAPES[shape]
    facets(a, hull, within(hull, 0.5), FACTIONS[faction])
    if faction not in SIGNS: return
    y, size = SIGN_PLACES[shape]
    a.pen.translate(64, y)
    a.pen.scale(size / 128, size / 128)
    a.pen.translate(-64, -64)
    SIGNS[faction](a)


for faction in FACTIONS:
    for i in range(len(SHAPES)): drawn.append((f"{faction}{i + 1}", lambda a, f=faction, i=i: crystal(a, f, i)))


def place(a, hull):
    """Draws an empty slot, pressed into parchment."""
    a.ink(hull, 4, rgb("#9C7A4E"))
    a.fill(hull, "#B9965F")
    a.fill(moved(within(hull, 0.94), 0, 4), "#CDAF7C")


for i, hull in enumerate(SHAPES): drawn.append((f"Place{i + 1}", lambda a, h=hull: place(a, h)))

flame = [(66, 26), (84, 50), (92, 74), (82, 96), (64, 104), (46, 96), (36, 74), (46, 54), (56, 62)]
guard = [(64, 26), (94, 36), (92, 72), (64, 102), (36, 72), (34, 36)]
heart = [(64, 44), (76, 32), (92, 34), (100, 50), (94, 68), (64, 98), (34, 68), (28, 50), (36, 34), (52, 32)]
bolt = [(74, 24), (38, 68), (60, 68), (52, 104), (92, 56), (68, 56)]
MARKS = [flame, guard, heart, bolt, star(64, 66, 40, 18)]
LOOKS = {"Set": ("#8C86A0", "#4A4463"), "SetLight": ("#F3E7CB", "#A58B62"), "SetActive": (GOLD, "#A8431A")}
for look, (color, ink) in LOOKS.items():
    for i, mark in enumerate(MARKS):
        def draw(a, mark=mark, color=color, ink=ink):
            a.solid(ngon(64, 64, 56, 8, 22.5), color, 8)
            a.fill(moved(mark, 0, 3), shade(color, 0.6))
            a.fill(mark, ink)
        drawn.append((f"{look}{i + 1}", draw))

rows = math.ceil(len(drawn) / ACROSS)
sheet = Art(ACROSS * CELL, rows * CELL)
for i, (name, draw) in enumerate(drawn):
    x, y = i % ACROSS * CELL + 2, i // ACROSS * CELL + 2
    sheet.pen.save()
    sheet.pen.translate(x, y)
    draw(sheet)
    sheet.pen.restore()
    part = [x, rows * CELL - y - 128, 128, 128]
    open(f"{folder}/{name}.sprite", "w").write(json.dumps({"texture": "@Crystals/CrystalSheet", "part": part}) + "\n")
sheet.save(f"{folder}/CrystalSheet.png")

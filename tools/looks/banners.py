"""Draws the guild banners, 240 x 240 pixels: a cloth, a pattern and an emblem, each with its own colour.
Run: python3 banners.py FOLDER [picture of all]"""
import math
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

from draw import *

folder = sys.argv[1]
LEFT, RIGHT, TOP, LOW = 14, 114, 22, 150
CLOTHS = {
    "Tongue": [(LEFT, TOP), (RIGHT, TOP), (RIGHT, 112), (64, LOW), (LEFT, 112)],
    "Tails": [(LEFT, TOP), (RIGHT, TOP), (RIGHT, LOW), (64, 124), (LEFT, LOW)],
    "Shield": [(LEFT, TOP), (RIGHT, TOP), (RIGHT, 104), (98, 130), (64, LOW), (30, 130), (LEFT, 104)],
    "Teeth": [(LEFT, TOP), (RIGHT, TOP), (RIGHT, 140), (97.3, 126), (80.6, LOW), (64, 132), (47.3, LOW), (30.6, 126), (LEFT, 140)],
    "Block": [(LEFT, TOP), (RIGHT, TOP), (RIGHT, 138), (106, 146), (22, 146), (LEFT, 138)],
}


def box(x, y, w, h): return [(x, y), (x + w, y), (x + w, y + h), (x, y + h)]


PATTERNS = {
    "Plain": [],
    "Halves": [box(64, 0, 64, 160)],
    "Stripe": [box(44, 0, 40, 160)],
    "Slant": [[(0, 60), (128, 0), (128, 58), (0, 118)]],
    "Bands": [box(0, 40, 128, 18), box(0, 76, 128, 18), box(0, 112, 128, 18)],
    "Quarters": [box(64, 0, 64, 80), box(0, 80, 64, 80)],
    "Chevron": [[(0, 96), (64, 58), (128, 96), (128, 128), (64, 90), (0, 128)]],
    "Rays": [[(64, 76)] + [(64 + 140 * math.sin(math.radians(a)), 76 - 140 * math.cos(math.radians(a))) for a in (30 * i, 30 * i + 15)] for i in range(12)],
    "Edge": [[(0, 0), (128, 0), (128, 160), (0, 160), (0, 0), (26, 34), (26, 104), (64, 132), (102, 104), (102, 34), (26, 34), (0, 0)]],
}

# Centred on (0, 0) with a radius of up to 30. The second list of shapes is darker and cut out of the first.
EMBLEMS = {
    "Keep": [[(-22, 28), (-18, -4), (-26, -4), (-26, -26), (-15, -26), (-15, -17), (-6, -17), (-6, -26), (6, -26), (6, -17), (15, -17), (15, -26), (26, -26), (26, -4), (18, -4), (22, 28)],
             [(-7, 28), (-7, 12), (0, 5), (7, 12), (7, 28)]],
    "Helmet": [[(0, -30), (20, -22), (24, 18), (10, 30), (6, 2), (-6, 2), (-10, 30), (-24, 18), (-20, -22)], [(-17, -8), (17, -8), (16, -2), (-16, -2)]],
    "Star": [star(0, 3, 32, 14)],
    "Crown": [[(-28, 22), (-30, -16), (-14, 0), (0, -24), (14, 0), (30, -16), (28, 22)], box(-26, 11, 52, 5)],
    "Hammer": [turned([(-26, -28), (26, -28), (26, -6), (5, -6), (5, 32), (-5, 32), (-5, -6), (-26, -6)], 28, 0, 0)],
    "Key": [turned(ngon(0, -16, 16, 10) + [(0, 0)], 0, 0, 0)[:10], ngon(0, -16, 7, 8), [(-4, -2), (4, -2), (4, 30), (-4, 30)], [(4, 14), (15, 14), (15, 21), (4, 21)], [(4, 24), (12, 24), (12, 30), (4, 30)]],
    "Flame": [[(3, -32), (12, -10), (18, -16), (26, 6), (20, 24), (0, 32), (-20, 24), (-26, 4), (-14, -14), (-8, -6)], [(1, 2), (11, 16), (4, 27), (-6, 26), (-10, 14)]],
    "Leaf": [[(0, -32), (20, -14), (24, 8), (8, 24), (4, 32), (-4, 32), (-8, 24), (-24, 8), (-20, -14)], [(-2, -18), (2, -18), (3, 24), (-3, 24)]],
    "Moon": [[(8, -30), (-12, -24), (-24, -4), (-18, 18), (2, 30), (22, 24), (4, 14), (-4, -4), (0, -20)]],
    "Sun": [star(0, 0, 32, 19, 10), ngon(0, 0, 12, 10)],
    "Shard": [[(0, -32), (18, -14), (14, 20), (0, 32), (-14, 20), (-18, -14)], [(0, -32), (4, -6), (3, 32), (14, 20), (18, -14)]],
    "Gear": [[(math.sin(math.radians(45 * i + d)) * r, -math.cos(math.radians(45 * i + d)) * r) for i in range(8) for d, r in ((-14, 22), (-9, 31), (9, 31), (14, 22))], ngon(0, 0, 10, 8, 22)],
    "Arrow": [[(0, -32), (24, -6), (9, -6), (9, 14), (18, 24), (18, 32), (0, 20), (-18, 32), (-18, 24), (-9, 14), (-9, -6), (-24, -6)]],
    "Mushroom": [[(0, -28), (22, -20), (30, 2), (12, 4), (14, 28), (-14, 28), (-12, 4), (-30, 2), (-22, -20)], ngon(-12, -10, 6, 8), ngon(9, -14, 7, 8)],
    "Fish": [[(-32, 0), (-14, -16), (8, -12), (18, -2), (30, -16), (30, 16), (18, 2), (8, 12), (-14, 16)], ngon(-16, -4, 4, 8)],
    "Bolt": [[(7, -33), (-22, 5), (-4, 5), (-10, 33), (22, -8), (4, -8)]],
    "Paw": [[(0, 0), (16, 10), (18, 26), (6, 28), (0, 25), (-6, 28), (-18, 26), (-16, 10)], *[ngon(x, y, 8, 8, 22) for x, y in ((-23, -3), (-9, -18), (9, -18), (23, -3))]],
    "Drop": [[(0, -32), (16, -6), (20, 12), (12, 26), (0, 31), (-12, 26), (-20, 12), (-16, -6)], [(-12, 8), (-7, 20), (2, 24), (-6, 26), (-14, 16)]],
}
SINGLE = {"Key": (1,), "Paw": ()}  # the parts that are cut out; default: all after the first

NIGHT_SKY, ROSE, SAND, PINE, SEA, PLUM, SLATE, LIME, BRICK = "#343C6E", "#E86A9A", "#F0D9A2", "#3E7D54", "#2B9FB0", "#7A45B5", "#66708C", "#9CC74A", "#C8553D"
# The first one is the default banner of new guilds.
BANNERS = [
    ("Shield", "Stripe", "Star", VIOLET, "#8B4FD0", GOLD), ("Tongue", "Plain", "Keep", SEA, SEA, CREAM), ("Tails", "Halves", "Helmet", ORANGE, "#E0701F", CREAM),
    ("Teeth", "Rays", "Sun", BRICK, "#D9694A", "#FFE07A"), ("Block", "Quarters", "Crown", PLUM, GOLD, CREAM), ("Tongue", "Slant", "Hammer", SLATE, "#8792B0", "#FFE07A"),
    ("Shield", "Edge", "Key", NIGHT_SKY, GOLD, "#FFE07A"), ("Tails", "Chevron", "Flame", "#3A2B4F", ORANGE, "#FFD25E"), ("Block", "Plain", "Leaf", PINE, PINE, "#CDEB8B"),
    ("Tongue", "Halves", "Moon", NIGHT_SKY, "#4A5590", "#FFF0B8"), ("Teeth", "Bands", "Bolt", "#4B3A5E", "#5C4873", "#FFD93B"), ("Shield", "Plain", "Shard", "#1F6F78", "#1F6F78", ICE),
    ("Block", "Slant", "Gear", "#8C6A4A", "#A98259", "#E4ECF5"), ("Tails", "Stripe", "Arrow", LIME, "#7FAE32", "#FFFFFF"), ("Tongue", "Edge", "Mushroom", SAND, BRICK, BRICK),
    ("Shield", "Bands", "Fish", ICE, "#7CCBE6", "#2C5E86"), ("Teeth", "Halves", "Paw", ROSE, "#D9558A", CREAM), ("Tails", "Rays", "Drop", "#2F8F83", "#3FAA9B", "#D6FFF4"),
    ("Block", "Chevron", "Star", CREAM, ROSE, PLUM), ("Tongue", "Stripe", "Keep", "#4B3A5E", "#E86A4A", CREAM),
]


def banner(art, cloth, pattern, emblem, color, second, third):
    shape, pen = CLOTHS[cloth], art.pen
    art.solid([(60, 4), (68, 4), (68, 22), (60, 22)], GOLD, 2, 4)
    art.ink(shape, 5)
    art.fill(shape, shade(color, -0.3))
    pen.save()
    art.path(shape)
    pen.clip()
    art.fill(shape, color)
    for part in PATTERNS[pattern]: art.fill(part, second)
    # Folds: light from the upper left, shadow below the bar and at the right edge.
    art.gleam([(LEFT, 0), (LEFT + 12, 0), (LEFT + 12, 160), (LEFT, 160)], None, 0.2)
    art.gleam([(RIGHT - 16, 0), (RIGHT, 0), (RIGHT, 160), (RIGHT - 16, 160)], None, 0.2, INK)
    art.gleam([(0, 0), (128, 0), (128, 42), (0, 36)], None, 0.16, INK)
    pen.restore()
    pen.save()
    art.path(inset(shape, 2.4))
    pen.set_source_rgba(*shade(second if pattern != "Plain" else color, 0.45), 0.75)
    pen.set_line_width(2.4)
    pen.stroke()
    pen.restore()
    parts = [[(64 + x * 1.12, 80 + y * 1.12) for x, y in part] for part in EMBLEMS[emblem]]
    cut = SINGLE.get(emblem, range(1, len(parts)))
    solid = [part for i, part in enumerate(parts) if i not in cut]
    for part in solid: art.ink(moved(part, 0, 1.5), 4.4)
    for part in solid: art.fill(moved(part, 0, 3), shade(third, -0.42))
    for part in solid: art.solid(part, third, 2.4, 0, 0.04, 0.1, 0.1)
    for i in cut: art.fill(parts[i], shade(third, -0.62))
    art.solid(block(4, 14, 120, 15, 6), WOOD, 4, 5)
    for x in (4, 124): art.solid(ngon(x, 21.5, 10, 10, 18), GOLD, 4, 4)


drawn = []
for i, layers in enumerate(BANNERS):
    art = Art(240)
    art.pen.translate(33, 3)
    art.pen.scale(1.36, 1.48)
    banner(art, *layers)
    name = f"Banner{i + 1:02}"
    art.save(f"{folder}/{name}.png")
    drawn.append(name)
print(len(drawn), "banners")
if len(sys.argv) > 2:
    sheet = Art(10 * 150, 2 * 240)
    sheet.pen.set_source_rgb(*rgb("#F7E8C6"))
    sheet.pen.paint()
    for i, name in enumerate(drawn):
        picture = cairo.ImageSurface.create_from_png(f"{folder}/{name}.png")
        for size, dx, dy in ((0.7, 8, 6), (0.2, 10, 182), (0.3, 60, 172)):
            sheet.pen.save()
            sheet.pen.translate(i % 10 * 150 + dx - 24 * size, i // 10 * 240 + dy)
            sheet.pen.scale(size, size)
            sheet.pen.set_source_surface(picture)
            sheet.pen.get_source().set_filter(cairo.FILTER_GOOD)
            sheet.pen.paint()
            sheet.pen.restore()
    sheet.save(sys.argv[2])

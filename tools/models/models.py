"""The models of the town. `python3 models.py FOLDER` writes them as meshes and prints their numbers of triangles."""
import math
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

from shapes import Shape, rgb, shade

PLASTER, TIMBER, PLANK, DOOR, GLASS = "#EFDFBE", "#8E5B38", "#B07A4A", "#6E4429", "#FFD98A"
STONE, PALE, DARK = "#B5AC9C", "#CFC7B6", "#8D867C"
IRON, STEEL, GOLD, STRAW, COPPER, FIRE = "#4B4F5E", "#AEB4C2", "#F2B84B", "#E0AE4F", "#4E9A8E", "#FF9A4A"
SKIN, BOOT, WHITE = "#F0C39A", "#4A3A34", "#F4EEDF"
LEAF, PINE, TRUNK = "#7FA548", "#4F8350", "#7A5236"
ROAD, RIM = "#DABD88", "#A9985A"
GRASS, PATCH, WILD, WATER, SHORE = "#86AA55", "#A0B45B", "#6E9956", "#58B2B8", "#86CEC6"

models = {}


def model(name, feet=0.0):
    """Returns a new shape; objects on the ground get a darker base of this height."""
    models[name] = Shape(len(models) + 1, feet)
    return models[name]


def mixed(a, b, share):
    return tuple(x + (y - x) * max(0, min(1, share)) for x, y in zip(rgb(a), rgb(b)))


def around(n, turn=0.0):
    """Returns n directions on the ground."""
    return [(math.cos((i + turn) * math.tau / n), math.sin((i + turn) * math.tau / n)) for i in range(n)]


# --- Houses. Doors and windows are on the two sides that the camera sees, +z and -x. Roofs use the material's colour.


def timbered(s, x, z, w, d, y0, y1):
    s.box(x, z, w + 0.7, d + 0.7, 0, y0, STONE)
    s.box(x, z, w, d, y0, y1, PLASTER)
    for side in (-1, 1):
        s.panel("z", x + side * (w / 2 - 0.35), y0, 0.7, y1 - y0, z + d / 2, TIMBER)
        s.panel("x", z + side * (d / 2 - 0.35), y0, 0.7, y1 - y0, x - w / 2, TIMBER)


def window(s, side, x, y, at, size):
    s.panel(side, x, y - 0.25, size + 0.6, size + 0.5, at, TIMBER)
    s.panel(side, x, y, size, size, at, GLASS, layer=2)


def chimney(s, x, z, y0, y1, size):
    s.box(x, z, size, size, y0, y1 - 0.7, STONE, feet=False)
    s.box(x, z, size + 0.5, size + 0.5, y1 - 0.7, y1, PALE, "#5A4A44", feet=False)


s = model("SmallHouse", 2.6)
timbered(s, 0, 0, 7.8, 6.8, 0.9, 5.4)
s.roof(0, 0, 10, 9, 5.2, 10.4, "own", "x", 0.2)
chimney(s, 2.4, -1.6, 6.5, 11.4, 1.4)
s.panel("z", -1.6, 0.5, 1.9, 3.4, 3.75, DOOR)
window(s, "z", 1.7, 2.6, 3.4, 1.5)
window(s, "x", 0, 2.6, -3.9, 1.5)

s = model("MediumHouse", 2.6)
timbered(s, 0, -1.6, 16.4, 10, 1.1, 7)
timbered(s, -3.6, 4, 7.4, 7.4, 1.1, 7)
s.roof(0, -1.6, 19, 13, 6.7, 14, "own", "x", 0.2)
s.roof(-3.6, 2, 9.6, 14, 6.7, 12.4, "own", "z", 0.1)
chimney(s, 5, -3.4, 9, 15.6, 1.8)
s.panel("z", -3.6, 0.5, 2.4, 4.4, 8.05, DOOR)
for x in (2.8, 5.8):
    window(s, "z", x, 3.2, 3.4, 1.8)
window(s, "x", -3, 3.2, -8.2, 1.8)
window(s, "x", 4.8, 3.2, -7.3, 1.8)

s = model("LargeHouse", 2.6)
timbered(s, 0, -5, 27, 12, 1.3, 7.6)
timbered(s, -7, 5, 11, 14, 1.3, 7.6)
s.roof(0, -5, 30.4, 16, 7.2, 16.6, "own", "x", 0.18)
s.roof(-7, 3, 14.4, 21, 7.2, 15, "own", "z", 0.14)
for x in (-1, 8.5):
    chimney(s, x, -7, 12, 18.6, 2.1)
s.panel("z", -7, 0.6, 3, 4.8, 12.35, DOOR)
for x in (2, 5.6, 9.2):
    window(s, "z", x, 3.4, 1, 2)
for z, x in ((-7, -13.5), (0.5, -12.5), (4.5, -12.5), (8.5, -12.5)):
    window(s, "x", z, 3.4, x, 2)
s.box(7.5, 6, 9, 6, 0, 0.7, PLANK)
s.box(5, 6.4, 2.4, 2.4, 0.7, 3, PLANK)
s.box(9, 5.6, 2, 2, 0.7, 2.6, TIMBER)

# --- Buildings with a star: each has a unique roof and outline.

s = model("TownHall", 4)  # the highest of all: a tower with a flag
s.box(0, -2, 29, 20, 0, 1.6, PALE)
s.box(0, -3, 26, 15, 1.6, 10, PLASTER, feet=False)
for x in (-12.4, 12.4):
    for z in (-10, 4):
        s.box(x, z, 3, 3, 0, 12, STONE)
        s.spire(x, z, 2.8, 12, 16.5, 4, "own")
s.roof(0, -3, 29, 18.6, 9.6, 19.4, "own", "x", 0.2)
s.box(0, 5.4, 9.6, 8.4, 0, 21, STONE, lean=0.94)
s.box(0, 5.4, 10.6, 9.4, 21, 22.4, PALE)
s.spire(0, 5.4, 7.6, 22.4, 35, 4, "own", flare=0.22)
s.panel("z", 0, 1.2, 4.6, 6.4, 9.58, TIMBER)
s.panel("z", 0, 1.2, 3.6, 5.8, 9.58, DOOR, layer=2)
for side, x, at in (("z", 0, 9.42), ("x", 5.4, -4.62)):
    s.panel(side, x, 14.4, 3.6, 3.6, at, GOLD)
    s.panel(side, x, 15, 2.4, 2.4, at, WHITE, layer=2)
for x in (-9, -6.4, 6.4, 9):
    s.panel("z", x, 3.6, 1.5, 4, 4.5, GLASS)
for z in (-8, -5, -2, 1):
    s.panel("x", z, 3.6, 1.5, 4, -13, GLASS)
s.box(0, 11, 7, 3, 0, 1, PALE)
s.tube((0, 34, 5.4), (0, 39, 5.4), 0.25, 0.2, 4, TIMBER)
back, front = [[(0, 36.4, z), (0, 39, z), (-5, 37.7, z)] for z in (5.3, 5.5)]
s.loft(back, front, "own", bottom=True)

s = model("Storehouse", 4)  # the widest building: a curved straw roof, and goods in front of the door
s.box(0, -2, 27, 19, 0, 1.8, STONE)
s.box(0, -2, 25.6, 17.6, 1.8, 9, PLANK, feet=False)
s.roof(0, -2, 29, 22, 8.6, 15, STRAW, "x", 0.08, bands=2)
s.roof(0, -2, 27.2, 13.4, 12.55, 18.6, STRAW, "x", 0.1, bands=2, thick=0.1)
s.panel("z", 0, 0.8, 8.6, 7.4, 7.5, TIMBER)
for x in (-1.9, 1.9):
    s.panel("z", x, 0.8, 3.5, 6.8, 7.5, DOOR, layer=2)
for x in (-9.5, 9.5):
    s.panel("z", x, 3, 2.6, 3.4, 6.8, TIMBER)
for z in (-7, -2, 3):
    s.panel("x", z, 1.8, 0.9, 7.2, -12.8, TIMBER)
for x, z in ((8, 10), (11.6, 9.6), (9.8, 12.6)):
    s.drum(x, z, 1.9, 1.75, 0, 3.8, 7, TIMBER, STRAW)
s.box(-9, 10.6, 4.4, 3.6, 0, 3.4, PLANK, "#C99560")
s.box(-5, 11.6, 3, 3, 0, 2.6, PLANK, "#C99560")

s = model("Locksmith", 2.6)  # a thick chimney that glows, and a golden key
s.box(0, -2, 17, 11.5, 0, 6.4, STONE)
s.roof(0, -2, 19.4, 14.4, 6, 12.4, COPPER, "x", 0.3)
s.box(5.6, 2.4, 5.4, 5.4, 0, 15, DARK, lean=0.7)
s.box(5.6, 2.4, 4.4, 4.4, 15, 16.2, STONE, FIRE)
s.panel("z", -3.8, 0.6, 4.6, 4.8, 3.75, TIMBER)
s.panel("z", -3.8, 0.6, 3.6, 4.2, 3.75, FIRE, layer=2)
s.panel("x", -2, 2.4, 3, 2, -8.5, GLASS)
s.drum(-4, 8, 1.5, 1, 0, 1.6, 6, TIMBER)
s.box(-4, 8, 3.4, 1.4, 1.6, 2.8, IRON)
s.tube((-3.8, 12.8, 4.2), (-3.8, 12.8, 5), 2.2, 2.2, 8, GOLD)
s.tube((-3.8, 12.8, 5), (-3.8, 12.8, 5.1), 1.1, 1.1, 8, DARK)
s.beam((-3.8, 10.8, 4.6), (-3.8, 6.4, 4.6), 0.8, 0.8, GOLD)
s.beam((-3.8, 7.2, 4.6), (-5.6, 7.2, 4.6), 0.8, 0.8, GOLD)

# --- Towers: a fixed base and a head that aims along +z and rotates around its own origin. A band on the base has the
# owner's colour.


def crown(s, r, y, size):
    for i, (x, z) in enumerate(around(8, 0.5)):
        s.drum(r * x, r * z, size, size * 0.92, y, y + 1.5, 4, PALE, turn=(i + 0.5) / 2 + 0.5, feet=False)


s = model("RepeaterFoot", 5)  # high and round
s.drum(0, 0, 8.2, 7.2, 0, 2.4, 8, DARK)
s.drum(0, 0, 6.6, 5.6, 2.4, 13, 8, STONE, feet=False)
s.drum(0, 0, 5.95, 5.85, 9, 11.6, 8, "own")
s.drum(0, 0, 5.8, 7.2, 12.4, 14, 8, PALE, PLANK)
s.drum(0, 0, 2.2, 1.4, 14, 16.4, 6, TIMBER)
crown(s, 6.3, 14, 1.3)
s = model("RepeaterHead")  # two barrels across a bow
s.box(0, -0.4, 3, 4.4, -1.2, 1.2, IRON)
s.box(0, -2.6, 2.6, 1.6, -0.6, 2.2, GOLD)
for x in (-0.95, 0.95):
    s.tube((x, 0, 1), (x, 0, 9), 0.62, 0.55, 5, IRON, "#22242C")
for x in (-6, 6):
    s.beam((0, 0, 4.2), (x, 0, 1.6), 0.9, 0.9, TIMBER, 0.5)

s = model("MortarFoot", 4)  # low and wide
s.drum(0, 0, 10, 9, 0, 4.4, 8, STONE, PALE)
s.drum(0, 0, 9.35, 9.2, 2, 3.6, 8, "own", top=False)
crown(s, 8, 4.4, 1.6)
for x, z in ((4.6, -3.6), (2.6, -5.2)):
    s.ball(x, 5, z, 1.2, 1.2, 1.2, IRON)
s = model("MortarHead")  # one thick barrel that points upwards
for x in (-3.4, 3.4):
    s.box(x, 0, 1.4, 5, 0, 4, TIMBER, lean=0.6)
s.drum(0, 0, 3, 2.6, 0.6, 7.4, 8, IRON)
s.drum(0, 0, 3.1, 3, 3.4, 4.6, 8, GOLD, top=False)
s.drum(0, 0, 3.3, 3.4, 7.2, 8.8, 8, "#6A6E80")
s.drum(0, 0, 2.4, 2.4, 8.8, 8.86, 8, "#1E2028")

s = model("ChillerFoot", 5)  # slim, with claws around a crystal
s.drum(0, 0, 8, 6.6, 0, 2, 6, DARK)
s.drum(0, 0, 4.6, 2.8, 2, 10, 6, "#8FA0B4", feet=False)
s.drum(0, 0, 3.7, 3.35, 5.8, 8, 6, "own")
s.drum(0, 0, 2.9, 4.4, 9.6, 11, 6, "#C8D6E2")
for x, z in around(3, 0.25):
    s.beam((x * 3.4, 10.6, z * 3.4), (x * 5.2, 14, z * 5.2), 1.3, 1.3, "#6D7F95")
    s.beam((x * 5.2, 13.8, z * 5.2), (x * 3.6, 18, z * 3.6), 1.3, 1.3, "#6D7F95", 0.3)
s = model("ChillerHead")
s.drum(0, 0, 0.3, 3, 0, 4.6, 6, "#7CCFEA", top=False)
s.drum(0, 0, 3, 0, 4.6, 10.4, 6, "#D6F7FF")

# --- Walls and roads consist of a centre and arms, which extend to the +z edge of the tile.

s = model("WallArm", 4)
s.box(0, 2.75, 5, 5.5, 0, 1.2, DARK)
s.box(0, 2.75, 4.2, 5.5, 1.2, 6, STONE, "#C4BBAA")
for x in (-1.6, 1.6):
    s.box(x, 2.75, 1.5, 3.2, 6, 7.6, PALE)

s = model("WallPost", 4)  # at corners and where walls meet
s.box(0, 0, 6.6, 6.6, 0, 1.4, DARK)
s.box(0, 0, 5.8, 5.8, 1.4, 8, STONE)
s.box(0, 0, 6.8, 6.8, 8, 9.2, PALE)
for x in (-2.4, 2.4):
    for z in (-2.4, 2.4):
        s.box(x, z, 1.8, 1.8, 9.2, 10.5, PALE)

s = model("Gate", 4)  # the roof shows the owner's colour
for z in (-4.5, 4.5):
    s.box(0, z, 8, 3.8, 0, 1.4, DARK)
    s.box(0, z, 7.2, 3.2, 1.4, 9, STONE)
s.box(0, 0, 7.2, 6, 6.6, 9, STONE, bottom=True)
s.roof(0, 0, 10, 14, 9, 14, "own", "z", 0.22)
for side in (-1, 1):
    s.box(side * 3.9, 0, 0.5, 5.6, 6.5, 8.9, "own")
    s.box(side * 4.15, 0, 0.3, 1.8, 6.9, 8.5, GOLD)
s = model("GateDoor")  # rotates around its origin; closed, it extends to +z
s.box(0, 1.4, 0.6, 2.8, 0, 6.4, PLANK, TIMBER)
for y in (1.4, 4.6):
    s.box(0, 1.4, 0.8, 2.7, y, y + 0.6, IRON)

# A road has one mesh for each shape; the unrotated one is connected at +z first, then at +x, -z and -x.


def road(name, *arms):
    s = model(name)
    for w, r, y, paint in ((4.2, 4.4, 0.04, RIM), (3.5, 3.7, 0.09, ROAD)):
        s.face([(r * x, y, r * z) for x, z in around(12, 0.5)], paint, (0, -1, 0), vary=0)
        for turn in arms:
            s.face([turned(x, y, z, turn) for x, z in ((-w, 0), (-w, 5.5), (w, 5.5), (w, 0))], paint, (0, -1, 0), vary=0)
    for turn in arms:
        for x, z, r in ((-1.9, 1.6, 0.55), (1.4, 4.2, 0.7)):
            stone = ((-1, -0.5), (-0.6, 0.7), (0.8, 0.6), (1, -0.6))
            s.face([turned(x + a * r, 0.11, z + b * r, turn) for a, b in stone], "#CDAE78", (0, -1, 0))


def turned(x, y, z, quarters):
    for _ in range(quarters):
        x, z = z, -x
    return x, y, z


def trail(name, steps=7, stones=5):
    """The end of a road: a path of trodden grass that becomes narrow and green. Stones lead halfway to the next
    road."""
    s = model(name)
    for i in range(steps):
        far, near = 5.5 - 11 * i / steps, 5.5 - 11 * (i + 1) / steps
        a, b = (1 - 0.75 * (k / steps) ** 1.5 for k in (i, i + 1))
        for w, y, paint in ((4.2, 0.04, RIM), (3.5, 0.09, ROAD)):
            s.face([(-w * a, y, far), (-w * b, y, near), (w * b, y, near), (w * a, y, far)], mixed(paint, GRASS, (i + 0.5) / steps), (0, -1, 0), vary=0)
    for i in range(stones):
        x, z = (0.6, -0.6)[i % 2], -4 - 16.5 * i / (stones - 0.5)
        for r, y, paint in ((1.7, 0.1, RIM), (1.35, 0.12, ROAD)):
            s.face([(x + 1.15 * r * a, y, z + 0.85 * r * b) for a, b in around(6, i / 3)], paint, (0, -1, 0), vary=0)


trail("RoadDeadEnd")
road("RoadTurn", 0, 1)
road("RoadStraight", 0, 2)
road("RoadJunction", 0, 1, 3)
road("RoadCrossroad", 0, 1, 2, 3)

# --- Plants.



def pine(s, x=0.0, z=0.0, size=1.0, paint=PINE):
    s.drum(x, z, 0.9 * size, 0.7 * size, 0, 3 * size, 3, TRUNK, top=False)
    for r, y0, y1, turn in ((3.9, 2.2, 7.4, 0.2), (3.1, 5, 10, 0.7), (2.1, 8, 13, 0.4)):
        s.drum(x, z, r * size, 0, y0 * size, y1 * size, 6, paint, turn=turn, feet=False, vary=0.05,
               up=(y0 * size, y1 * size, 0.7))


def leaf_tree(s, x=0.0, z=0.0, size=1.0, paint=LEAF):
    s.drum(x, z, 0.9 * size, 0.7 * size, 0, 4 * size, 4, TRUNK, top=False)
    s.ball(x, 6.6 * size, z, 3.7 * size, 3.3 * size, 3.7 * size, paint, 0.1)
    s.ball(x + 1.7 * size, 9 * size, z + 0.8 * size, 2.5 * size, 2.2 * size, 2.5 * size, shade(paint, 1.06), 0.1)


def bush(s, x=0.0, z=0.0, size=1.0):
    s.ball(x, 0.8 * size, z, 2 * size, 1.5 * size, 1.7 * size, LEAF, 0.12, 0.6)


def stone(s, x, z, size):
    s.ball(x, 0.3 * size, z, 1.5 * size, 0.9 * size, 1.2 * size, STONE, 0.15, 0.7)


pine(model("Pine", 2))
leaf_tree(model("LeafTree", 2))
bush(model("Bush"))


def flowers(s, places, paint):
    for x, z in places:
        s.drum(x, z, 0.16, 0.12, 0, 0.8, 3, PINE, top=False, feet=False)
        s.ball(x, 1.1, z, 0.6, 0.4, 0.6, paint)


s = model("Meadow", 2)  # for empty tiles; low, so that it hides no units
bush(s, -2, 1.5)
stone(s, 2.5, -2, 0.8)
flowers(s, ((1.2, 2.6), (2.9, 1.6), (2.2, 3.9), (0.3, 4.2), (-0.6, -2.4)), "#FFF3D6")
s = model("Copse", 2)
leaf_tree(s, 0.5, 0, 0.85)
bush(s, -3, -2.4, 0.8)
s.drum(3.2, 3, 1.7, 1.1, 0, 1.5, 6, STRAW, top=False)  # hay
s.drum(3.2, 3, 1.1, 0, 1.5, 2.5, 6, STRAW, feet=False)
s = model("Stones", 2)
for x, z, size in ((-1.6, 1, 1.3), (1.4, -0.6, 0.9), (0.4, 2.8, 0.6)):
    stone(s, x, z, size)
flowers(s, ((-3.6, -0.6), (-2.6, -2), (-0.6, -2.4)), "#F2A65E")

# --- The land. The town's ground has 36 x 36 tiles; the game scales it for other towns. The area around it is
# wilderness.



def hills(x, z, seed=0.0):
    """Returns slow waves between 0 and 1, for patches and shores."""
    return 0.5 + (math.sin(x / 31 + seed) + math.sin(z / 23 + 2 * seed) + math.sin((x + z) / 43 + 3)) / 6


s = model("Ground")
for i in range(-18, 18):
    for j in range(-18, 18):
        x, z = i * 11, j * 11
        corners = ((x, z), (x, z + 11), (x + 11, z + 11), (x + 11, z))
        inside = min(18 - abs(i + 0.5), 18 - abs(j + 0.5))  # distance to the edge in tiles; plants grow near the edge
        paint = mixed(mixed(GRASS, PATCH, (hills(x, z) - 0.55) * 3), WILD, 1 - inside / 4)
        paint = shade(paint, 0.97 if (i + j) % 2 else 1)
        s.face([(a, 0, b) for a, b in corners], paint, (x, -1, z), vary=0.004, feet=False)

# Under a building: a worn patch one unit wide, to be scaled. All are darker than roads.
for name, paint, rim in (("PlotGrass", "#7C9A4D", "#7F9F50"), ("PlotGravel", "#A09C82", "#8E9468"),
                         ("PlotPaving", "#B3AA94", "#8F8C72"), ("PlotHole", "#5B4A3A", "#4A3B2E")):
    s = model(name)
    for r, y, tone in ((0.5, 0, rim), (0.46, 0.03, paint)):
        by = [r / (abs(x) ** 8 + abs(z) ** 8) ** (1 / 8) for x, z in around(16, 0.5)]
        s.face([(b * x, y, b * z) for b, (x, z) in zip(by, around(16, 0.5))], tone, (0, -1, 0), vary=0)

EDGE, FAR = 198, 640  # half the size of the town's ground; the distance at which haze hides everything


def shore(angle):
    """Returns how far the land extends: the sea is in the south-east, in the direction of the camera."""
    open_to = max(0.0, math.cos(angle + 0.6)) ** 2
    return FAR - (FAR - 330) * open_to + 14 * math.sin(angle * 9) + 9 * math.sin(angle * 17 + 1)


s = model("Outskirts")
angles = [i * math.tau / 72 for i in range(73)]
for a, b in zip(angles, angles[1:]):
    def ring(r0, r1, paint, y0=-0.4, y1=-0.4):
        corners = [(r0(a), a, y0), (r1(a), a, y1), (r1(b), b, y1), (r0(b), b, y0)]
        points = [(r * math.cos(t), y, r * math.sin(t)) for r, t, y in corners]
        s.face(points, paint, (points[0][0], -40, points[0][2]), vary=0.004, feet=False)
    ring(lambda t: 120, shore, WILD)
    ring(shore, lambda t: shore(t) + 7, "#E3D3A0", -0.4, -3)
    ring(lambda t: shore(t) + 7, lambda t: shore(t) + 26, SHORE, -3, -3)
    ring(lambda t: shore(t) + 26, lambda t: 4 * FAR, WATER, -3, -3)

s = model("Woods", 2)
places = []
while len(places) < 210:
    angle, far = s.chance.uniform(0, math.tau), s.chance.uniform(0, 1) ** 1.5
    r = 236 + far * (min(shore(angle), 520) - 260)
    x, z = r * math.cos(angle), r * math.sin(angle)
    thick = hills(x * 1.7, z * 1.7, 1) > 0.42
    if max(abs(x), abs(z)) > EDGE + 14 and thick and all(math.dist((x, z), p) > 8 for p in places):
        places.append((x, z))
        kind = pine if s.chance.random() < 0.85 else leaf_tree
        kind(s, x, z, s.chance.uniform(0.9, 1.5))
for i in range(24):
    angle = i * math.tau / 24 + s.chance.uniform(0, 0.2)
    r = s.chance.uniform(288, 320)
    stone(s, r * math.cos(angle), r * math.sin(angle), s.chance.uniform(1.5, 4))

s = model("Meteor", 6)  # a dark stone in a crater beside the town
s.drum(0, 0, 26, 20, 0, 3, 9, "#7A6248", "#4A3B34")
s.ball(0, 9, 0, 15, 13, 14, "#4A4450", 0.16)
for x, z in around(5, 0.3):
    s.tube((x * 6, 5, z * 6), (x * 15.5, 11, z * 15.5), 2.2, 0.5, 4, "#FF9A4A")

# --- Units: small bodies, large heads, and one tool that shows their role. The tool is a separate mesh with the hand at
# its origin, so that it can swing. Coats have the owner's colour.


def legs(s, apart, high):
    for x in (-apart, apart):
        s.box(x, 0, 1.1, 1.4, 0, high, BOOT, False)


def eyes(s, y, z, apart=0.55, r=0.42, x=0.0, white=True):
    """Adds two eyes to a face that looks to +z."""
    for side in (-apart, apart):
        if white: s.tube((x + side, y, z - 0.3), (x + side, y, z + 0.08), r, r, 8, WHITE, high=1.15, vary=0, feet=False)
        s.tube((x + side * 0.9, y - 0.02, z), (x + side * 0.9, y - 0.02, z + 0.14), r * 0.55, r * 0.55, 7, "#2F2430", high=1.2, vary=0, feet=False)


s = model("Brawler")  # broad, with a shield
legs(s, 1.2, 2)
s.drum(0, 0, 2.1, 2.7, 1.7, 5, 6, "own", turn=0)
for x in (-2.7, 2.7):
    s.drum(x, 0, 1.3, 0.8, 3.6, 5.6, 5, "own")
s.drum(0, 0, 1.35, 1.45, 4.9, 6.6, 6, SKIN, turn=0)
s.drum(0, 0, 1.75, 1.2, 6.3, 7.7, 6, STEEL, turn=0)
s.tube((-1.9, 3.2, 2.1), (-1.9, 3.2, 2.6), 2.3, 2, 6, "own")
s.tube((-1.9, 3.2, 2.6), (-1.9, 3.2, 2.9), 0.8, 0.6, 4, GOLD)
eyes(s, 5.85, 1.3)
s = model("Hammer")
s.beam((0, -1, 0), (0.4, 5, -0.4), 0.55, 0.55, TIMBER)
s.beam((0.35, 4.8, -2.2), (0.35, 4.8, 1.4), 2, 2, IRON)

s = model("Marksman")  # slim, under a wide hat
legs(s, 0.75, 2.2)
s.drum(0, 0, 1.75, 1.25, 1.6, 4.8, 6, "own", turn=0)
s.ball(0, 5.6, 0, 1.25, 1.25, 1.25, SKIN, up=0.9)
s.drum(0, 0, 2.8, 2.6, 6.1, 6.5, 7, ("own", 0.9))
s.drum(0, 0, 1.45, 1.1, 6.5, 7.9, 6, "own")
s.drum(0, 0, 1.55, 1.45, 6.5, 7, 6, WHITE, top=False)
s.beam((-1.6, 3.9, 0), (0.4, 4, 2.6), 0.8, 0.8, ("own", 0.9))
s.beam((1.6, 3.9, 0), (1.1, 4, 2), 0.8, 0.8, ("own", 0.9))
eyes(s, 5.65, 1.2, 0.5, 0.38)
s = model("Gun")
s.beam((0, -0.2, -1.6), (0, 0.3, 1.4), 0.7, 1.1, TIMBER)
s.beam((0, 0.3, 1.2), (0, 0.8, 6.4), 0.55, 0.55, IRON)

s = model("Caller")  # a pointed robe down to the ground
s.drum(0, 0, 2.5, 1.1, 0, 5, 7, "own")
s.drum(0, 0, 2.56, 2.4, 0, 0.6, 7, GOLD, top=False)
s.ball(0, 5.5, 0.3, 1.3, 1.3, 1.3, SKIN, up=0.9)
s.drum(0, -0.3, 1.85, 0, 5.4, 9, 6, ("own", 0.85))
s.beam((1, 3.8, 0.2), (2.6, 4.2, 0.8), 0.9, 0.9, ("own", 0.9))
eyes(s, 5.5, 1.55, 0.48, 0.38)
s = model("Staff")
s.beam((0, -4.2, 0), (0, 4.4, 0), 0.5, 0.5, TIMBER)
s.drum(0, 0, 0.4, 1.4, 4, 5.7, 5, "#58E0C8", top=False)
s.drum(0, 0, 1.4, 0, 5.7, 7.6, 5, "#A4FFEC")

s = model("Kite")  # sails, eight units above its ring
for x in (-1, 1):
    low = [(0, 2.6, 4.2), (0, 2.3, -2), (x * 6.2, 3.4, -2.6)]
    s.loft(low, [(0, 3, 4.4), (0, 2.9, -2), (x * 6.4, 3.7, -2.6)], "own", bottom=True)
s.loft([(0, 2.9, 4.5), (-0.5, 2.9, -2), (0.5, 2.9, -2)], [(0, 3.2, 4.5), (-0.5, 3.3, -2), (0.5, 3.3, -2)], WHITE)
s.ball(0, 0.2, 0.2, 0.9, 0.8, 2, PLANK)
s.ball(0, 0.9, 2, 0.95, 0.95, 0.95, SKIN, up=0.9)
s.beam((0, 0.6, -1.6), (0, 1.4, -5), 0.4, 0.4, TIMBER)
tail = [(-1.7, 1.4, -5.8), (1.7, 1.4, -5.8), (0, 1.3, -3.6)]
s.loft(tail, [(x, y + 0.2, z) for x, y, z in tail], "own")
eyes(s, 1, 2.85, 0.38, 0.3)

s = model("Spark")  # a small star on feet
for x in (-0.7, 0.7):
    s.box(x, 0, 0.6, 0.8, 0, 1, BOOT)
s.ball(0, 2.2, 0, 1.5, 1.4, 1.5, "#FFC83D", up=0.85)
for x, y, z in ((0, 1, 0), (0.95, 0.45, 0), (-0.95, 0.45, 0), (0, 0.4, -1)):
    s.tube((x * 1.1, 2.2 + y * 1.1, z * 1.1), (x * 2.9, 2.2 + y * 2.9, z * 2.9), 0.75, 0.1, 4, "#FFE588")
s.drum(0, 0, 1.62, 1.58, 1.5, 2.1, 6, "own", top=False)
eyes(s, 2.75, 1.2, 0.55, 0.42)

# --- On the ground: the ring in the owner's colour under a unit, and a soft shadow one unit wide, to be scaled.

s = model("FootRing")
for (x, z), (u, w) in zip(around(10), around(10, 1)):
    for r0, r1, paint in ((2.7, 3.4, "own"), (3.4, 4.5, "#FFFFFF")):  # the white edge is visible without colours
        corners = ((x, z, r0), (u, w, r0), (u, w, r1), (x, z, r1))
        s.face([(a * r, 0, b * r) for a, b, r in corners], paint, (0, -1, 0), vary=0)
s = model("Bar")  # half of a cross on the ground
s.box(0, 0, 1.4, 9, 0, 0.3, "own")
s = model("Soft")
s.soft(0.38, 0.5, "#291F29", 0.36)

# --- Thimble, the mascot, explains and sells things: a hedgehog under a thimble. Objects stick to the spines, and
# something lives under the hat. Moods are separate meshes with a face and arms.

FUR, CREAM, SPINE, NIGHT, SCARF = "#8B5B3D", "#F6D9AE", "#5E3F35", "#2F2430", "#35BFA4"


def rings(s, levels, paint, n=10):
    """Connects levels of (y, radius, depth, z); paint: a function of how far a side faces the front, from -1 to 1."""
    def ring(y, r, deep, z):
        return [(r * a, y, z + deep * b) for a, b in around(n, 0.5)]
    for low, high in zip(levels, levels[1:]):
        a, b = ring(*low), ring(*high)
        for i, ((_, front), (_, other)) in enumerate(zip(around(n, 0.5), around(n, 1.5))):
            j = (i + 1) % n
            s.face([a[i], b[i], b[j], a[j]], paint((front + other) / 2, low[0]), (0, (low[0] + high[0]) / 2, (low[3] + high[3]) / 2), vary=0.02)


def disc(s, x, y, z, r, paint, high=1.0, deep=0.14, n=10):
    s.tube((x, y, z), (x, y, z + deep), r, r, n, paint, high=high, vary=0, feet=False)


def spines(s, middle, size, rows):
    """Adds rows of spines: (height of the row from -1 to 1, number, first and last angle from the back, length)."""
    for up, n, reach, long in rows:
        for i in range(n):
            side = math.radians((2 * i / (n - 1) - 1) * reach) if n > 1 else 0
            flat = math.sqrt(1 - up * up)
            out = (math.sin(side) * flat, up, -math.cos(side) * flat)
            root = [m + o * r * 0.86 for m, o, r in zip(middle, out, size)]
            tip = [p + o * long for p, o in zip(root, out)]
            bend = [p + (q - p) * 0.62 for p, q in zip(root, tip)]
            s.tube(root, bend, 0.72, 0.34, 4, SPINE, feet=False, vary=0.08)
            s.tube(bend, tip, 0.34, 0.03, 4, CREAM, feet=False, vary=0.04)


s = model("Thimble", 1)
for x in (-0.95, 0.95):
    s.box(x, 0.5, 1.2, 2, 0, 0.7, "#C98F62")
rings(s, [(0.5, 1.5, 1.4, 0), (1.3, 2.05, 1.9, 0), (2.4, 1.95, 1.8, 0), (3.4, 1.5, 1.4, 0)], lambda front, y: CREAM if front > 0.5 else FUR)
rings(s, [(3.1, 1.3, 1.3, 0.2), (3.9, 2.5, 2.2, 0.2), (5, 2.85, 2.4, 0.15), (6.1, 2.6, 2.25, 0), (7.1, 1.9, 1.7, -0.1), (7.6, 1.2, 1.1, -0.1)],
      lambda front, y: CREAM if front > 0.55 and y < 6 else FUR)
s.drum(0, -0.1, 1.2, 1.1, 7.6, 7.7, 10, NIGHT, feet=False)
s.drum(0, 0.05, 1.8, 2.0, 2.6, 3.0, 10, SCARF, feet=False)
s.drum(0, 0.05, 2.0, 1.7, 3.0, 3.4, 10, shade(SCARF, 1.1), feet=False)
s.beam((-0.9, 2.9, 1.75), (-1.35, 1.2, 2.2), 0.95, 0.3, shade(SCARF, 0.9))
s.tube((0, 4.85, 2), (0, 5, 3.4), 1.1, 0.5, 8, "#FBE6C4", feet=False)
s.ball(0, 5.15, 3.55, 0.5, 0.42, 0.42, NIGHT, up=0.9)
for x in (-2.35, 2.35):
    s.tube((x, 6.5, 0.4), (x * 1.1, 6.7, 0.62), 0.78, 0.68, 7, FUR, "#E9A98B", feet=False)
spines(s, (0, 5.2, -0.2), (2.8, 2.7, 2.4), ((-0.62, 6, 88, 1.6), (-0.34, 7, 94, 1.8), (-0.04, 8, 92, 2), (0.26, 7, 96, 2.1), (0.52, 8, 92, 2), (0.78, 5, 88, 1.7)))
spines(s, (0, 2, 0), (2, 2, 1.9), ((-0.2, 6, 84, 1.3), (0.3, 5, 76, 1.4)))
# Objects on the spines: a crystal, a key, a button, a price tag.
s.drum(-3.7, -1.5, 0.25, 0.75, 6.2, 7.3, 5, "#4FD8C4", top=False, feet=False)
s.drum(-3.7, -1.5, 0.75, 0, 7.3, 9, 5, "#B7FFF0", feet=False)
s.tube((4.3, 5.2, -0.9), (4.3, 5.2, -0.5), 1, 1, 10, "#B07AF0", feet=False)
disc(s, 4.3, 5.2, -0.5, 0.74, "#9357DA", deep=0.04)
for x, y in ((-0.24, -0.24), (0.24, -0.24), (-0.24, 0.24), (0.24, 0.24)):
    disc(s, 4.3 + x, 5.2 + y, -0.46, 0.13, NIGHT, deep=0.05, n=5)
s.tube((-4.3, 4.2, -0.9), (-4.3, 4.2, -0.55), 0.85, 0.85, 8, GOLD, feet=False)
disc(s, -4.3, 4.2, -0.55, 0.42, SPINE, deep=0.05, n=8)
s.beam((-4.4, 3.5, -0.7), (-4.75, 1.5, -0.7), 0.42, 0.35, GOLD)
s.beam((-4.7, 1.75, -0.7), (-4.1, 1.65, -0.7), 0.4, 0.35, GOLD)

s = model("ThimbleHat")  # placed on the head if its position is 0
for i, (y0, y1, r0, r1) in enumerate(((0.55, 1.15, 1.72, 1.6), (1.15, 1.75, 1.6, 1.5), (1.75, 2.35, 1.5, 1.36))):
    rings(s, [(y0, r0, r0, 0), (y1, r1, r1, 0)], lambda front, y: "#C3CAD6", 10)
    for k, (x, z) in enumerate(around(10, i / 2)):
        r, y = (r0 + r1) / 2 * 0.97, (y0 + y1) / 2
        s.tube((x * r * 0.96, y, z * r * 0.96), (x * r * 1.02, y + 0.01, z * r * 1.02), 0.17, 0.17, 5, "#8E97A8", vary=0, feet=False)
s.drum(0, 0, 1.36, 0.85, 2.35, 2.75, 10, "#D9DEE7", feet=False)
s.drum(0, 0, 1.98, 1.98, 0, 0.5, 10, GOLD, feet=False)
s.drum(0, 0, 1.85, 1.7, 0.5, 0.62, 10, "#C9912F", feet=False)

s = model("ThimbleGuest")  # the creature under the hat, of which only the eyes are visible
s.drum(0, 0, 1.25, 1.2, -0.1, 1.5, 10, "#1E1828", feet=False, vary=0)
for x in (-0.48, 0.48):
    disc(s, x, 0.5, 1.14, 0.36, "#FFE07A", 1.1, 0.1)
    disc(s, x, 0.5, 1.24, 0.1, "#1E1828", 2.6, 0.05, 6)


def arm(s, side, *points):
    """Adds an arm from the shoulder over the elbow to the paw."""
    way = [(side * 1.75, 2.5, 0.5), *((side * x, y, z) for x, y, z in points)]
    for i, (a, b) in enumerate(zip(way, way[1:])):
        s.tube(a, b, 0.5, 0.46, 6, FUR, feet=False)
    x, y, z = way[-1]
    s.ball(x, y, z, 0.62, 0.62, 0.62, "#C98F62", up=0.9)


def eye(s, x, y, r=0.68, look=(0.08, 0), pupil=0.62):
    z = 2.28 - 0.14 * abs(x)
    disc(s, x, y, z, r, "#FFFDF4", 1.18)
    disc(s, x + look[0], y + look[1], z + 0.14, r * pupil, NIGHT, 1.2, 0.05)
    disc(s, x + look[0] + 0.16, y + look[1] + 0.24, z + 0.19, r * 0.22, "#FFFFFF", 1, 0.05, 6)


def brow(s, x, y, inner, outer):
    side = 1 if x > 0 else -1
    s.beam((x - side * 0.55, y + inner, 2.3), (x + side * 0.55, y + outer, 2.1), 0.34, 0.3, "#F0C792", feet=False)


def mouth(s, wide, high, low=4.16, z=2.75, tongue=True):
    points = [(-wide, low, z - 0.1), (wide, low, z - 0.1), (wide * 0.62, low - high, z - 0.3), (-wide * 0.62, low - high, z - 0.3)]
    s.face(points, "#6B2B35", (0, low, 0), vary=0, feet=False)
    if tongue:
        s.face([(-wide * 0.55, low - high * 0.5, z - 0.14), (wide * 0.55, low - high * 0.5, z - 0.14), (wide * 0.4, low - high * 0.95, z - 0.26), (-wide * 0.4, low - high * 0.95, z - 0.26)],
               "#F08A7E", (0, low, 0), vary=0, feet=False)


s = model("ThimbleGlad")
for x in (-1.15, 1.15):
    eye(s, x, 5.95)
    brow(s, x, 7.0, 0, -0.08)
mouth(s, 0.75, 0.55)
arm(s, -1, (2.5, 1.9, 1.2), (2.2, 1.5, 2))
arm(s, 1, (2.9, 2.6, 1.2), (3.5, 3.7, 1.6))

s = model("ThimbleCurious")  # with a magnifying glass
eye(s, -1.15, 5.9, 0.6, (0.16, 0))
brow(s, -1.15, 6.85, -0.12, 0.05)
brow(s, 1.2, 7.25, 0, 0.1)
s.tube((1.35, 5.6, 2.9), (1.35, 5.6, 3.2), 1.5, 1.5, 12, GOLD, feet=False)
disc(s, 1.35, 5.6, 3.2, 1.22, "#D5F4FF", deep=0.05, n=12)
disc(s, 1.3, 5.6, 3.26, 1.0, "#FFFDF4", 1.08, 0.05, 12)
disc(s, 1.25, 5.6, 3.32, 0.62, NIGHT, 1.1, 0.05)
disc(s, 1.45, 5.9, 3.38, 0.2, "#FFFFFF", 1, 0.04, 6)
s.beam((1.9, 4.3, 3.05), (2.5, 2.7, 3), 0.4, 0.4, TIMBER)
mouth(s, 0.4, 0.35, tongue=False)
arm(s, -1, (2.5, 1.9, 1.2), (2.2, 1.5, 2))
arm(s, 1, (2.7, 2, 1.8), (2.5, 2.7, 3))

s = model("ThimbleWorried")
for x in (-1.15, 1.15):
    eye(s, x, 5.9, 0.72, (0, -0.04), 0.42)
    brow(s, x, 6.98, 0.3, -0.22)
mouth(s, 0.42, 0.5, tongue=False)
arm(s, -1, (2.3, 2.2, 1.7), (1.35, 3.1, 2.5))
arm(s, 1, (2.3, 2.2, 1.7), (1.35, 3.1, 2.5))

s = model("ThimbleCheers")
for x in (-1.15, 1.15):
    for side in (-1, 1):
        s.beam((x, 6.3, 2.3), (x + side * 0.62, 5.65, 2.25), 0.3, 0.3, NIGHT, feet=False)
    brow(s, x, 7.02, 0.05, -0.1)
mouth(s, 0.95, 0.85)
arm(s, -1, (3, 3, 1), (3.8, 4.6, 1.3))
arm(s, 1, (3, 3, 1), (3.8, 4.6, 1.3))
# --- Later additions. The random numbers depend on the order of the models, so new ones must be added at the end.

s = model("Runner")  # bent forward under a large sack
for x, z, y in ((-0.8, -0.7, 0.5), (0.8, 1, 0)):
    s.box(x, z, 1.1, 1.7, y, 2.4, BOOT, False)
s.tube((0, 2.2, -0.4), (0, 4.6, 1), 1.5, 1.15, 6, "own")
s.ball(0, 5.5, 1.7, 1.2, 1.15, 1.2, SKIN, up=0.9)
s.drum(0, 1.6, 1.3, 1.15, 5.5, 6, 6, "#3A3340", top=False)
s.drum(0, 1.5, 1.35, 0.7, 6.1, 7.1, 6, "own")
s.ball(0, 5, -2.4, 2.8, 2.7, 2.4, STRAW, 0.07)
s.drum(0, -2.4, 0.7, 1.3, 7.4, 8.6, 5, "#C98F3E")
s.box(0, -4.7, 1.5, 0.5, 4.3, 5.8, GOLD, feet=False)
eyes(s, 5.75, 2.75, 0.45, 0.34)

s = model("Keg")  # a barrel on legs with a burning fuse
legs(s, 1.1, 1.6)
s.drum(0, 0, 2.1, 2.9, 1.4, 3.9, 8, PLANK)
s.drum(0, 0, 2.9, 2.1, 3.9, 6.4, 8, "#C08A55", TIMBER)
s.drum(0, 0, 2.75, 2.98, 2.9, 3.5, 8, IRON, top=False)
s.drum(0, 0, 2.98, 2.75, 4.3, 4.9, 8, IRON, top=False)
s.drum(0, 0, 2.35, 2.2, 5.6, 6.2, 8, "own", top=False)
for x in (-0.8, 0.8):
    s.ball(x, 4.6, 2.75, 0.5, 0.6, 0.3, WHITE)
s.beam((0, 6.2, 0), (0.7, 8, -0.4), 0.45, 0.45, "#E8DCC0")
s.ball(0.8, 8.5, -0.5, 0.9, 1, 0.9, FIRE, 0.2, up=1)
eyes(s, 4.6, 3, 0.8, 0.5, white=False)  # its bungs

s = model("Strider")  # a small body on three long, thin legs
s.ball(0, 7.6, 0, 2.1, 1.7, 2.3, "own")
s.ball(0, 8.4, 0.5, 1.5, 1.5, 1.6, "#BFE8DC", up=0.9)
eyes(s, 8.6, 2, 0.65, 0.5)

s = model("Parasol")  # in a long coat, below a wide roof of cloth
s.drum(0, 0, 1.9, 1.2, 0.5, 4.6, 6, "own", turn=0)
legs(s, 0.7, 1)
s.ball(0, 5.4, 0, 1.25, 1.25, 1.25, SKIN, up=0.9)
s.drum(0, -0.2, 1.4, 0.9, 6, 6.9, 6, TIMBER)
s.beam((1.2, 3.6, 0.3), (2.2, 4.2, 0.9), 0.8, 0.8, ("own", 0.9))
eyes(s, 5.45, 1.2, 0.5, 0.38)
s = model("Shade")  # the Parasol's parasol: striped, with a knob on top
s.beam((0, -3, 0), (0, 5.4, 0), 0.4, 0.4, TIMBER)
for i, ((x, z), (u, w)) in enumerate(zip(around(8, 0.5), around(8, 1.5))):
    paint = "own" if i % 2 else WHITE
    rings = ((4.9, 3.4), (3.4, 5.2), (0, 6.1))
    for (r0, y0), (r1, y1) in zip(rings, rings[1:]):
        corners = [(x * r0, y0, z * r0), (x * r1, y1, z * r1), (u * r1, y1, w * r1), (u * r0, y0, w * r0)]
        s.face(corners[:2] + corners[3:] if r1 == 0 else corners, paint, (0, 2, 0), feet=False)
s.ball(0, 6.4, 0, 0.5, 0.6, 0.5, GOLD)

s = model("Catapult")  # a cart with a long arm that swings
for x in (-2.3, 2.3):
    for z in (-2.2, 2.2):
        s.tube((x, 1.4, z), (x * 1.25, 1.4, z), 1.4, 1.4, 8, TIMBER, PLANK)
s.box(0, 0, 3.6, 7, 1.4, 2.6, PLANK, feet=False)
s.box(0, 2.9, 3.9, 0.7, 2.4, 4, "own", feet=False)
for x in (-1.5, 1.5):
    s.beam((x, 2.4, -1.8), (x, 5.4, 0.2), 0.7, 0.7, TIMBER)
    s.beam((x, 2.4, 2), (x, 5.4, 0.2), 0.7, 0.7, TIMBER)
s.beam((-2, 5.3, 0.2), (2, 5.3, 0.2), 0.8, 0.8, IRON)
s = model("Arm")
s.beam((0, -1.6, 1), (0, 4.6, -3), 0.7, 0.7, PLANK, 0.8)
s.drum(0, -3.4, 0.9, 1.6, 4.2, 5.2, 6, IRON)

s = model("Dazzler")  # small, with ears and a large mirror
s.drum(0, 0, 1.7, 1.2, 0.8, 4, 6, "own", turn=0)
legs(s, 0.7, 1.2)
s.ball(0, 4.9, 0, 1.5, 1.3, 1.3, "#9FD8C4", up=0.9)
for x in (-1, 1):
    s.beam((x * 0.8, 5.4, -0.1), (x * 2, 7.2, -0.5), 0.6, 0.6, "#7FBFA9", 0.3)
eyes(s, 5, 1.25, 0.6, 0.44)
s = model("Mirror")
s.beam((0, -3.6, 0), (0, 1, 0), 0.5, 0.5, TIMBER)
s.tube((0, 3.6, -0.2), (0, 3.6, 0.3), 3.3, 3.3, 10, GOLD, high=1)
s.tube((0, 3.6, 0.3), (0, 3.6, 0.5), 2.6, 2.4, 10, "#BDEFFC", "#EFFFFF")
for x, z in around(6, 0.25):
    s.beam((x * 3.2, 3.6 + z * 3.2, 0), (x * 4.5, 3.6 + z * 4.5, 0), 0.7, 0.5, GOLD, 0.2)

s = model("Giant")  # a small head on wide shoulders, and a tree as a club
for x in (-1.9, 1.9):
    s.box(x, 0, 2.2, 2.6, 0, 3.6, BOOT, False)
s.drum(0, 0, 3.1, 4.3, 3.2, 9.4, 7, "own", turn=0)
s.drum(0, 0, 3.35, 3.5, 3.9, 4.9, 7, TIMBER, top=False)
s.box(0, 3.4, 1.5, 0.8, 3.7, 5.1, GOLD, feet=False)
for x in (-1, 1):
    s.drum(x * 4.4, 0, 2, 1.4, 7.6, 10.4, 6, STEEL)
    s.beam((x * 4.5, 8.2, 0), (x * 5, 3.6, 1.2), 1.9, 1.9, SKIN)
s.ball(0, 10.6, 0.6, 1.6, 1.6, 1.6, SKIN, up=0.9)
s.drum(0, 0.3, 1.8, 1.2, 11.2, 12.6, 6, STEEL)
s.beam((0, 12.2, 0.3), (0, 13.8, -0.6), 0.6, 0.9, "own", 0.4)
eyes(s, 10.6, 2.1, 0.62, 0.46)
s = model("Club")
s.tube((0, -1.2, 0), (0.6, 7.6, -0.6), 0.55, 1.5, 6, TRUNK)
for y, x, z in ((5, 1.3, 0), (6.6, -0.9, 0.5), (6, 0.6, -1.6)):
    s.beam((0.4, y, -0.4), (0.4 + x, y + 0.8, -0.4 + z), 0.7, 0.7, IRON, 0.2)

s = model("Balloon")  # a ball in the air with a basket of sparks below
for i, ((x, z), (u, w)) in enumerate(zip(around(8, 0.5), around(8, 1.5))):
    rings = ((0.9, 2.6), (3.4, 5.4), (4, 8), (2.7, 10.7), (0, 11.7))
    for (r0, y0), (r1, y1) in zip(rings, rings[1:]):
        corners = [(x * r0, y0, z * r0), (x * r1, y1, z * r1), (u * r1, y1, w * r1), (u * r0, y0, w * r0)]
        s.face(corners[:2] + corners[3:] if r1 == 0 else corners, "own" if i % 2 else WHITE, (0, 7, 0), feet=False, up=(2, 8, 0.8))
s.box(0, 0, 2.6, 2.6, -1.8, 0.2, PLANK, TIMBER, lean=1.15, feet=False)
for x in (-1.2, 1.2):
    for z in (-1.2, 1.2):
        s.beam((x, 0, z), (x * 0.8, 3, z * 0.8), 0.25, 0.25, TIMBER)
for x, z in ((-0.6, 0.3), (0.6, -0.4), (0.3, 0.8)):
    s.ball(x, 0.7, z, 0.65, 0.65, 0.65, "#FFC83D", up=1)
for x, z in ((-0.6, 0.3), (0.3, 0.8)):
    eyes(s, 0.85, z + 0.56, 0.24, 0.19, x)

s = model("CoilFoot", 5)  # a thin mast with rings, and a ball of light on top
s.drum(0, 0, 8, 7, 0, 2.2, 8, DARK)
s.drum(0, 0, 5, 3.8, 2.2, 5.4, 8, "#8B6FB0", feet=False)
s.drum(0, 0, 4.7, 4.4, 3, 4.6, 8, "own", top=False)
s.drum(0, 0, 1.2, 0.9, 5.4, 16.5, 6, "#6A5A86", feet=False)
for y, r in ((7, 3.9), (10, 3.2), (13, 2.5)):
    s.drum(0, 0, r * 0.86, r, y, y + 0.7, 8, "#C88A4E", feet=False)
    s.drum(0, 0, r, r * 0.86, y + 0.7, y + 1.4, 8, "#E0A766", feet=False)
s = model("CoilHead")
s.ball(0, 1.6, 0, 2.5, 2.5, 2.5, "#D9C4FF", up=0.9)
for x, z in around(5):
    s.beam((x * 2, 1.8, z * 2), (x * 3.9, 3, z * 3.9), 0.6, 0.6, "#F4EBFF", 0.2)

s = model("GongFoot", 5)  # an open frame of two posts and a beam
s.box(0, 0, 17, 9, 0, 2.2, DARK)
s.box(0, 0, 15, 7, 2.2, 3.4, PLANK, feet=False)
for x in (-6.3, 6.3):
    s.box(x, 0, 2.2, 2.4, 3.4, 17.6, TIMBER, feet=False)
    s.box(x, 0, 2.7, 2.9, 6.4, 8.6, "own", feet=False)
s.box(0, 0, 19, 2.6, 17.2, 19, "#A4462F", feet=False)
for x in (-9, 9):
    s.beam((x, 18.1, 0), (x * 1.18, 20.4, 0), 1.8, 2, "#A4462F", 0.5)
s = model("GongHead")  # hangs below the beam
s.tube((0, 0, -0.5), (0, 0, 0.5), 5.2, 5.2, 12, GOLD, turn=0.5)
s.tube((0, 0, 0.5), (0, 0, 1), 4.1, 3.7, 12, "#D89A35", turn=0.5)
s.tube((0, 0, 1), (0, 0, 1.7), 1.7, 1.2, 8, "#FFE08A")
for x in (-2.6, 2.6):
    s.beam((x, 4.3, 0), (x, 7, 0), 0.4, 0.4, IRON)

s = model("LurkerFoot", 3)  # looks like a house without windows and chimney; its door has teeth
s.box(0, 0, 15.7, 12.7, 0, 1.1, STONE)
s.box(0, 0, 15, 12, 1.1, 7, "#D9C6A0")
for x in (-7.2, 7.2):
    s.panel("z", x, 1.1, 0.7, 5.9, 6, TIMBER)
s.panel("z", 0, 0.7, 8, 5.4, 6, "#2B1D24")
for x in (-3, -1, 1, 3):
    s.beam((x, 6, 6.3), (x, 3.9, 6.5), 1.3, 0.4, WHITE, 0.1)
for x in (-2, 0, 2):
    s.beam((x, 0.7, 6.3), (x, 2.6, 6.5), 1.3, 0.4, WHITE, 0.1)
s.panel("x", 0, 0.7, 7, 5, -7.5, "#2B1D24")  # on all sides, since the tower attacks in all directions
for z in (-2.6, -0.9, 0.9, 2.6):
    s.beam((-7.8, 5.7, z), (-8, 3.9, z), 0.4, 1.2, WHITE, 0.1)
for z in (-1.7, 0, 1.7):
    s.beam((-7.8, 0.7, z), (-8, 2.4, z), 0.4, 1.2, WHITE, 0.1)
for z in (-4.7, 4.7):
    s.panel("x", z, 3.9, 1.2, 1.2, -7.5, FIRE, layer=2)
s.box(0, 0, 15.3, 12.3, 5.9, 6.9, "own", False)
s = model("LurkerHead")  # the roof, which jumps during an attack
s.roof(0, 0, 18, 15, 0, 7.2, "#B9604A", "x", 0.2)
s = model("Boulder")  # thrown by the Catapult
s.ball(0, 0, 0, 1.3, 1.2, 1.3, STONE, 0.12)
s = model("StriderLeg")  # extends forwards from the hip
s.beam((0, 0, 0), (0, 1, 2.2), 0.7, 0.7, "#5F8E88")
s.beam((0, 1.1, 2.2), (0, -6.8, 3), 0.75, 0.75, "#4C746F", 0.6)
s.ball(0, 1, 2.2, 0.65, 0.65, 0.65, GOLD)

for name, shape in models.items():
    print(name, shape.write(f"{sys.argv[1]}/{name}.mesh"))

"""Puts two maps together, the whole world and its first region. `python3 maps.py content/resources` writes both."""
import math
import random
import sys

import map_models
from authored import at, colour_pairs, drawn, evenly, place, save, view
from map_models import SHALLOW, bridge, coast, field, island, model, models, ribbon, ridge, stand

LOOKS = sys.argv[1] + "/Looks"
MAP = LOOKS + "/Map"
chance = random.Random(11)


def thing(mesh, material, u, v, size=1.0, turn=0, y=0.0, casts=True, name=None):
    """Names that stand here are those of this folder, others those of the town."""
    mesh = f"Map/{mesh}" if mesh in models else f"World/{mesh}"
    where = {"at": place(u, v, y)} | ({"turn": [0, turn, 0]} if turn else {}) | ({"scale": size if isinstance(size, list) else [round(size, 2)] * 3} if size != 1 else {})
    return {"name": name or mesh.split("/")[1], "place": where, "parts": drawn(mesh, material, casts)}


def used(name, tree, u, v, size=1.0, **more):
    return {"name": name, "use": "@Looks/" + tree, "place": {"at": place(u, v)} | ({"scale": [size] * 3} if size != 1 else {})} | ({"set": more["set"]} if more else {})


def shade_under(u, v, wide):
    return thing("Soft", "World/Soft", u, v, [wide, 1, wide], y=0.3, casts=False)


def mill(u, v, size, material="World/Paint"):
    sails = thing("MillSails", material, u, v, size, -15, 32 * size)
    lean = math.radians(-15)
    sails["place"]["at"][0] += round(9.6 * size * math.sin(lean), 2)
    sails["place"]["at"][2] += round(9.6 * size * math.cos(lean), 2)
    sails["parts"].append({"type": "Animator", "graph": {"states": [{"name": "Turn", "loop": True, "clip": {"curves": {"#.turn.z": evenly(12, 360)}}}]}})
    return [thing("Mill", material, u, v, size, -15), sails]


# --- Materials. Won and open points have the owners' colours.
pairs = colour_pairs(MAP, "States", {"Closed": "#9A9DA8", "Gold": "#F2B84B"})
save(MAP + "/Closed.material", {"shader": "Lit"} | pairs["Closed"] | {"colors": {"_tintColor": [0.72, 0.76, 0.82, 1]}, "numbers": {"_tintAmount": 0.45}})
save(MAP + "/Gold.material", {"shader": "Lit"} | pairs["Gold"])
save(MAP + "/Asleep.material", {"shader": "Lit", "colors": {"_tintColor": [0.66, 0.74, 0.82, 1]}, "numbers": {"_tintAmount": 0.5}})

# --- A point of a region: one model in three colours, of which the marker's state shows one.
STATES = {"Won": "World/Own", "Open": "World/Foe", "Closed": "Map/Closed"}


def shows(state):
    return {f"#{each}.active": [[0, int(each == state)]] for each in STATES}


jump = {f"#.scale.{axis}": [[0, 1], [0.12, a], [0.26, b], [0.4, 1]] for axis, a, b in (("x", 0.85, 1.08), ("y", 1.3, 0.92), ("z", 0.85, 1.08))}
save(MAP + "/Marker.graph", {
    "parameters": {"On": False, "Active": False, "Unlock": "trigger", "Fade": "trigger"},
    "states": [{"name": "AsAuthored"}, *({"name": state, "clip": {"curves": shows(state)}} for state in STATES), {"name": "Unlock", "clip": {"curves": shows("Open") | jump}}],
    "transitions": [{"to": "Unlock", "when": "Unlock"}, {"to": "Won", "when": "On"}, {"from": "Unlock", "to": "Open", "when": "Active", "share": 1},
                    {"from": "AsAuthored", "to": "Open", "when": "Active"}, {"from": "Closed", "to": "Open", "when": "Active"}, {"from": "Won", "to": "Open", "when": "Active, !On"},
                    {"from": "Open", "to": "Closed", "when": "!Active, !On"}, {"from": "Won", "to": "Closed", "when": "!Active, !On"}]})
for kind in ("Camp", "Farm", "Keep"):
    colours = [{"name": state, "active": state == "Closed", "children": [
        {"name": "Stand", "parts": drawn("Map/Stand", material, False)}, {"name": "Model", "parts": drawn("Map/" + kind, material)}]} for state, material in STATES.items()]
    blip = {"name": "Blip", "active": False, "place": {"at": [0, 0.6, 0]}, "parts": drawn("Map/Blip", "Effects/Plain", False) + [
        {"type": "Animator", "graph": {"states": [{"name": "Call", "loop": True, "clip": {"curves": {f"#.scale.{axis}": [[0, 1], [0.5, 1.09], [1, 1]] for axis in "xz"}}}]}}]}
    save(f"{MAP}/{kind}.tree", {"name": kind, "parts": [{"type": "Animator", "graph": "@Looks/Map/Marker"}], "children": [
        shade_under(0, 0, 42), *colours, blip, {"name": "ChatNode", "place": {"at": [0, 34, 0]}}]})

# --- The world.
REGIONS = (  # place, half its width and depth, what grows there, and how open it is
    ("Meadows", (-150, -58), (94, 68), ("Pine", "LeafTree"), 26, "open"), ("Rust", (152, -70), (88, 60), ("Bush",), 7, "open"),
    ("Frost", (188, 72), (78, 52), ("Pine",), 12, "open"), ("Heath", (16, 122), (80, 48), ("Bush",), 8, "next"),
    ("Dusk", (-176, 96), (80, 50), ("Bush",), 5, "closed"), ("Arena", (4, 4), (52, 40), (), 0, "open"))
HOME, MILL = (-26, -4), (44, 22)
world = [thing("Sea", "World/Paint", 0, 0, casts=False), thing("Route", "World/Paint", 0, 0, y=map_models.DEPTH, casts=False)]
for name, (u, v), (wide, deep), kinds, trees, state in REGIONS:
    paint = "World/Paint" if state == "open" else "Map/Asleep"
    region = [thing(name, paint, u, v, name="Land")]
    grown = []
    while len(grown) < trees:
        a, r = chance.uniform(0, math.tau), chance.uniform(0.4, 0.84)
        p = (wide * r * math.cos(a), deep * r * math.sin(a))
        busy = ((HOME, 38), (MILL, 20)) if name == "Meadows" else (((0, 0), 34),)
        if all(math.dist(p, q) > far for q, far in busy) and all(math.dist(p, q) > 8 for q in grown):
            grown.append(p)
            region.append(thing(chance.choice(kinds), paint, u + p[0], v + p[1], chance.uniform(0.85, 1.25), chance.randint(1, 359)))
    if name == "Meadows":  # where the player lives
        region += mill(u + MILL[0], v + MILL[1], 1.15)
        for house, a, b, size, roof in (("TownHall", 0, 4, 1.15, "Own"), ("MediumHouse", -32, 0, 0.9, "Clay"), ("SmallHouse", -12, -18, 0.9, "Clay"),
                                        ("MediumHouse", 22, -22, 0.9, "Brick"), ("SmallHouse", 4, -27, 0.9, "Clay")):
            region.append(thing(house, "World/" + roof, u + HOME[0] + a, v + HOME[1] + b, size))
        region += [shade_under(u + HOME[0], v + HOME[1] + 4, 38), thing("Banner", "World/Own", u, v + 2, 1.5, -12)]
    if name == "Arena":
        region += [thing("Banner", "World/" + owner, u + a, v - 6, 1.25, -12) for owner, a in (("Own", -38), ("Foe", 38))]
    if state != "open":
        spots = [(wide * math.cos(a), deep * math.sin(a), 4 + 4 * (i % 3)) for i, a in enumerate((k + 0.2 + u) * math.tau / 7 for k in range(7))]
        if state == "closed":
            spots += [(-34, -18, 20), (30, -22, 18), (6, 24, 20)]
        region += [thing("Cloud", "Effects/Plain", u + a, v + b, chance.uniform(0.8, 1.25), chance.randint(1, 359), y, False) for a, b, y in spots]
    world.append({"name": name, "children": region})
save(MAP + "/World.tree", {"name": "World", "children": view(0, 6, 900, 0.8, 330, 720) + world})

# --- The first region: what its way leads to, in this order.
HOME = (-102, -4)
POINTS = (("Outpost", "Camp", (-64, 42), "Won"), ("MillFarm", "Farm", (-42, -34), "Won"), ("FordWatch", "Camp", (-8, 26), "Won"),
          ("Redbrook", "Keep", (40, -42), "Open"), ("Hillside", "Camp", (84, -6), "Closed"), ("Stronghold", "Keep", (112, 52), "Closed"))
HOARD, METEOR, MILL = (16, 72), (62, 44), (-34, 82)
WALKED = [(HOME, (-92, 26), (-64, 42)), ((-64, 42), (-38, 18), (-52, -12), (-42, -34)), ((-42, -34), (-18, -22), (-22, 8), (-8, 26)), ((-8, 26), (12, 8), (34, -12), (40, -42))]
AHEAD = [((40, -42), (66, -44), (84, -6)), ((84, -6), (112, 10), (112, 52)), ((-8, 26), (-4, 50), (16, 72))]
RIVER = [(58, 128), (52, 100), (40, 70), (32, 40), (22, 14), (18, -14), (-2, -48), (-4, -90), (6, -128)]

s = model("Region1")
island(s, coast(40, 330, 112, 0.03, 4), "Meadows", 7, 8, 46)
for wide, y, paint in ((17, 0.08, "#7D9A50"), (12.5, 0.13, SHALLOW), (8, 0.18, "#6BC0C0")):
    ribbon(s, RIVER, wide, y, paint)
for ways, high, paint in ((WALKED, 0.9, "#FBEBC0"), (AHEAD, 0.7, "#A3B07C")):
    for way in ways:
        ribbon(s, way, 5.6, high, paint, (7.4, 3))
for u, v, r, high, seed in ((-140, 78, 20, 22, 3), (-118, 90, 16, 17, 4), (82, 88, 15, 15, 5), (150, 76, 24, 28, 6), (172, 60, 18, 18, 7)):
    ridge(s, u, v, r, high, "#7F9A55", "#C4B98E", 7, seed, 0.5)
stand(s, bridge, 22, 0, 1, 103)
stand(s, field, -84, -52, 0.9, 10)
stand(s, field, -78, 84, 0.8, -20)

region = [thing("Sea", "World/Paint", 0, 0, casts=False), thing("Region1", "World/Paint", 0, 0, name="Land")]
for name, kind, (u, v), state in POINTS:
    region.append(used(name, "Map/" + kind, u, v, set={"#Closed.active": state == "Closed", f"#{state}.active": True, "#Blip.active": state == "Open"}))
region += [shade_under(*HOME, 46), thing("Stand", "World/Own", *HOME, [1.25, 1, 1.25], casts=False), thing("TownHall", "World/Own", *HOME, 0.72, y=1.9),
           thing("Banner", "World/Own", HOME[0] + 15, HOME[1] - 4, 1.35, -12, 1)]
region += [shade_under(*METEOR, 40), thing("Crater", "World/Paint", *METEOR)]
region += [shade_under(*HOARD, 40), thing("Stand", "Map/Gold", *HOARD, casts=False), thing("Strongbox", "World/Paint", *HOARD, turn=-30)]
region += [shade_under(*MILL, 30), *mill(*MILL, 0.72)]
WOODS = ((-130, 40, 26), (-20, -66, 20), (68, -78, 24), (76, 22, 14), (140, -40, 30), (-70, 4, 13), (40, 112, 22), (-108, 66, 22), (128, 10, 12), (-30, 50, 9), (96, -56, 18), (-110, -76, 20))
busy = [(p, 24) for _, _, p, _ in POINTS] + [(HOME, 30), (HOARD, 22), (METEOR, 24), (MILL, 20), ((-84, -52), 20), ((-78, 84), 20)]
for way in [*WALKED, *AHEAD, RIVER]:
    busy += [((a[0] + (b[0] - a[0]) * k / 6, a[1] + (b[1] - a[1]) * k / 6), 9) for a, b in zip(way, way[1:]) for k in range(7)]
for _ in range(6000):
    u, v, r = chance.choice(WOODS)
    p = (chance.gauss(u, r * 0.6), chance.gauss(v, r * 0.6))
    if math.hypot(p[0] / 322, p[1] / 106) < 1 and all(math.dist(p, q) > far for q, far in busy) and len(region) < 150:
        busy.append((p, 6.5))
        region.append(thing("Pine" if chance.random() < 0.75 else "LeafTree", "World/Paint", *p, chance.uniform(0.75, 1.15), chance.randint(1, 359)))
save(MAP + "/Region1.tree", {"name": "Region1", "children": view(2, 8, 440, 0.7, 190, 460) + region})

for name, shape in models.items():
    print(name, shape.write(f"{MAP}/{name}.mesh"))

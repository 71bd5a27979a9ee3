"""Creates the world map, the map of its first region, and everything on them: `python3 maps.py content/resources`."""
import math
import random
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

import map_models
from shared import colour_pairs, drawn, evenly, grow, place, save
from map_models import SHALLOW, bridge, coast, field, island, model, models, ribbon, ridge, stand

LOOKS = sys.argv[1] + "/Looks"
MAP = LOOKS + "/Map"
chance = random.Random(11)


def thing(mesh, material, u, v, size=1.0, turn=0, y=0.0, casts=True, name=None):
    """Names defined here refer to this folder, all others to the town's."""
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


# --- Materials. Won and unlocked points use the colours of their owners.
pairs = colour_pairs(MAP, "States", {"Closed": "#9A9DA8", "Gold": "#F2B84B"})
save(MAP + "/Closed.material", {"shader": "Lit"} | pairs["Closed"] | {"colors": {"_tintColor": [0.72, 0.76, 0.82, 1]}, "numbers": {"_tintAmount": 0.45}})
save(MAP + "/Gold.material", {"shader": "Lit"} | pairs["Gold"])
save(MAP + "/Asleep.material", {"shader": "Lit", "colors": {"_tintColor": [0.66, 0.74, 0.82, 1]}, "numbers": {"_tintAmount": 0.5}})

# --- A point of a region: one model in three colours, of which the marker's state shows one. The node is at the
# position of its label, at the foot of the model.
FOOT = 19
STATES = {"Won": "World/Own", "Open": "World/Foe", "Closed": "Map/Closed"}
NEXT, UNLOCKED, STRIKE, RING, BESIDE = 7008121, 7008122, 7008123, 7008124, 7008125


def shows(state):
    return {f"#{each}.active": [[0, int(each == state)]] for each in STATES}


def marker(number, name, parts, graph="@Looks/Map/Marker", blip=NEXT):
    save(f"{MAP}/{name}.tree", {"id": number, "name": name, "place": {"at": place(0, FOOT)}, "parts": [
        {"type": "Animator", "graph": graph}, {"type": "MapMarker", "ChatNode": "#ChatNode", "m_blipEffectTID": blip},
        {"type": "TintCurveBehaviour"}], "children": parts + [{"name": "ChatNode", "place": {"at": [0, 34, 0]}}]})


jump = {f"#.scale.{axis}": [[0, 1], [0.12, a], [0.26, b], [0.4, 1]] for axis, a, b in (("x", 0.85, 1.08), ("y", 1.3, 0.92), ("z", 0.85, 1.08))}
save(MAP + "/Marker.graph", {
    "parameters": {"On": False, "Active": False, "Unlock": "trigger", "Fade": "trigger"},
    "states": [{"name": "AsAuthored"}, *({"name": state, "clip": {"curves": shows(state)}} for state in STATES), {"name": "Unlock", "clip": {"curves": shows("Open") | jump}}],
    "transitions": [{"to": "Unlock", "when": "Unlock"}, {"from": "Unlock", "to": "Won", "when": "On", "share": 1}, {"from": "Unlock", "to": "Open", "when": "Active", "share": 1},
                    *({"from": state, "to": "Won", "when": "On"} for state in ("AsAuthored", "Open", "Closed")),
                    {"from": "AsAuthored", "to": "Open", "when": "Active"}, {"from": "Closed", "to": "Open", "when": "Active"}, {"from": "Won", "to": "Open", "when": "Active, !On"},
                    {"from": "Open", "to": "Closed", "when": "!Active, !On"}, {"from": "Won", "to": "Closed", "when": "!Active, !On"}]})
# Points that can be attacked repeatedly are never finally won, so they keep the colour of a reward.
MARKERS = (("Camp", 7008111, "Camp", "World/Own", NEXT), ("Farm", 7008112, "Farm", "Map/Gold", NEXT), ("Keep", 7008113, "Keep", "World/Own", BESIDE),
           ("Fortress", 7008115, "Keep", "World/Own", BESIDE), ("Quarry", 7008116, "Camp", "World/Own", BESIDE))
for name, number, kind, won, blip in MARKERS:
    marker(number, name, [shade_under(0, 0, 42)] + [
        {"name": state, "active": state == "Closed", "children": [{"name": "Stand", "parts": drawn("Map/Stand", won if state == "Won" else material, False)},
                                                                  {"name": "Model", "parts": drawn("Map/" + kind, "World/Own" if state == "Won" else material)}]}
        for state, material in STATES.items()], blip=blip)
marker(7008114, "Impact", [shade_under(0, 0, 40), thing("Crater", "World/Paint", 0, 0)], {"parameters": {"Unlock": "trigger"}, "states": [{"name": "Still"}, {"name": "Jump", "clip": {"curves": jump}}], "transitions": [{"to": "Jump", "when": "Unlock"}]}, RING)
# The next point has a pale ring and the map's only green sign, which can be tapped like the point itself. A meteor has
# the ring only. The sign must not be covered: above the Fortress by the resource bars, on its right by buttons, above
# the Quarry by the name of the Watch, and above the Watch by buttons.


def sign(at):
    return [{"name": "Sign", "place": {"at": at, "turn": [44, 135, 0], "scale": 0.24}, "rect": {"size": [66, 68]}, "parts": [{"type": "Canvas", "inWorld": True}], "children": [
        {"use": "@Stock/NextPoint", "name": "Swords", "rect": {"anchors": [0.5, 0], "at": [0, 0]}, "set": {"#/Picture.takesHits": False}}]},
        {"name": "Touch", "tag": "Building", "layer": "Map", "place": {"at": at}, "parts": [{"type": "RayBox", "size": [14, 16, 14]}]}]


ring = {"name": "Ring", "place": {"at": [0, 0.6, 0]}, "parts": drawn("Map/Blip", "Effects/Plain", False)}
for number, name, more in ((NEXT, "Next", sign([0, 38, 0])), (BESIDE, "NextBeside", sign(place(-24, -8, 10))), (RING, "NextRing", [])):
    gone = {f"#Ring.scale.{axis}": [[0, 1], [0.3, 0]] for axis in "xz"} | (grow("Sign", (0, 0.24), (0.3, 0)) if more else {})
    save(f"{MAP}/{name}.tree", {"id": number, "name": name, "parts": [{"type": "Animator", "graph": {
        "parameters": {"Fade": "trigger"},
        "states": [{"name": "Call", "loop": True, "clip": {"curves": {f"#Ring.scale.{axis}": [[0, 1], [0.5, 1.09], [1, 1]] for axis in "xz"}}}, {"name": "Gone", "clip": {"curves": gone}}],
        "transitions": [{"to": "Gone", "when": "Fade"}]}}], "children": [ring, *more]})
save(MAP + "/Unlocked.tree", {"id": UNLOCKED, "name": "Unlocked", "children": [{"use": "@Looks/Effects/LevelUp", "name": "Arrows"}, {
    "name": "Dust", "place": {"at": [0, 2, 0], "turn": [-90, 0, 0]}, "parts": [{
        "type": "Particles", "material": "@Looks/Effects/Puff", "duration": 0.1, "looping": False, "rate": 0, "burst": 18, "startLifeMin": 0.4, "startLifeMax": 0.7,
        "startSpeed": 30, "startSize": 7, "spread": 88, "sizeOverLife": [[0, 0.45], [0.25, 1], [1, 0]],
        "colorOverLife": {"colors": [{"time": 0, "color": [1, 0.965, 0.875, 1]}, {"time": 1, "color": [0.922, 0.855, 0.729, 1]}]}}]}]})
save(MAP + "/MeteorStrike.tree", {"id": STRIKE, "name": "MeteorStrike", "parts": [{"type": "MeteorStrike", "m_meteor": "#Fall/Rock/Trail/Particles"}], "children": [
    {"use": "@Looks/Effects/FallOfMeteor", "name": "Fall", "set": {"#Rock/Trail/Particles.duration": 0.7}}]})


def tapped(tag, size, v=0.0, y=0.0):
    """Returns the area that reacts to taps, which is not larger than the visible part."""
    return {"name": "Touch", "tag": tag, "layer": "Map", "place": {"at": place(0, v, y), "turn": [0, 45, 0]}, "parts": [{"type": "RayBox", "size": size}]}


# --- The world. A region is built around its own origin, with its name at its foot.
REGIONS = (  # id, position, half width and depth, plants, their number, size of the clearing
    ("Meadows", 1, (-150, -58), (94, 68), ("Pine", "LeafTree"), 26, "open"), ("Rust", 2, (152, -70), (88, 60), ("Bush",), 7, "next"),
    ("Frost", 3, (188, 72), (78, 52), ("Pine",), 12, "closed"), ("Heath", 4, (16, 122), (80, 48), ("Bush",), 8, "closed"),
    ("Dusk", 5, (-176, 96), (80, 50), ("Bush",), 5, "closed"), ("Arena", 0, (4, 4), (52, 40), (), 0, "open"))
HOME, MILL = (-26, -4), (44, 22)
FEET = {"Meadows": (62, -36), "Rust": (-16, 30), "Heath": (0, -38), "Frost": (0, -36), "Dusk": (0, -32)}  # positions of the names, clear of buttons and other islands
world, islands = [thing("Sea", "World/Paint", 0, 0, casts=False), thing("Route", "World/Paint", 0, 0, y=map_models.DEPTH, casts=False)], []
for name, number, (u, v), (wide, deep), kinds, trees, state in REGIONS:
    paint = "World/Paint" if state == "open" else "Map/Asleep"
    # The tap area must be the first child, because tutorials move the first child with a tap area to the overlay. It
    # extends below the name.
    region = [tapped("Tile", [wide * 1.8, 24, deep * 1.9 + 26], -21), thing(name, paint, 0, 0, name="Land")]
    grown = []
    while len(grown) < trees:
        a, r = chance.uniform(0, math.tau), chance.uniform(0.4, 0.84)
        p = (wide * r * math.cos(a), deep * r * math.sin(a))
        busy = ((HOME, 38), (MILL, 20)) if name == "Meadows" else (((0, 0), 34),)
        if all(math.dist(p, q) > far for q, far in busy) and all(math.dist(p, q) > 8 for q in grown):
            grown.append(p)
            region.append(thing(chance.choice(kinds), paint, *p, chance.uniform(0.85, 1.25), chance.randint(1, 359)))
    if name == "Meadows":  # the region of the player's town
        region += mill(*MILL, 1.15)
        for house, a, b, size, roof in (("TownHall", 0, 4, 1.15, "Own"), ("MediumHouse", -32, 0, 0.9, "Clay"), ("SmallHouse", -12, -18, 0.9, "Clay"),
                                        ("MediumHouse", 22, -22, 0.9, "Brick"), ("SmallHouse", 4, -27, 0.9, "Clay")):
            region.append(thing(house, "World/" + roof, HOME[0] + a, HOME[1] + b, size))
        region += [shade_under(HOME[0], HOME[1] + 4, 38), thing("Banner", "World/Own", 0, 2, 1.5, -12)]
    if name == "Arena":
        region += [thing("Banner", "World/" + owner, a, -6, 1.25, -12) for owner, a in (("Own", -38), ("Foe", 38))]
    if state != "open":
        spots = [(wide * math.cos(a), deep * math.sin(a), 4 + 4 * (i % 3)) for i, a in enumerate((k + 0.2 + u) * math.tau / 7 for k in range(7))]
        if state == "closed":
            spots += [(-34, -18, 20), (30, -22, 18), (6, 24, 20)]
        region += [thing("Cloud", "Effects/Plain", a, b, chance.uniform(0.8, 1.25), chance.randint(1, 359), y, False) for a, b, y in spots]
    nodes = [{"name": f"Impact{i + 1}", "place": {"at": place(wide * a, deep * b)}} for i, (a, b) in enumerate(((0.45, -0.5), (-0.55, 0.45), (0.1, 0.6)))]
    region += [{"name": "Foot", "place": {"at": place(*FEET.get(name, (0, -deep - 4)), map_models.DEPTH)}}, *nodes]
    islands.append(f"#{name}/WorldMap_RegionObject")
    # The material of the other islands has a tint of its own, which a flash would replace.
    flashes = {"m_renderers": [{"m_renderer": f"#{name}/Land/MeshDrawn"}]} if state == "open" else {}
    world.append({"name": name, "place": {"at": place(u, v)}, "parts": [{"type": "TintCurveBehaviour"} | flashes, {
        "type": "WorldMap_RegionObject", "m_regionID": number, "m_regionNode": f"#{name}/Foot", "m_impactNodes": [f"#{name}/{node['name']}" for node in nodes],
        "m_tintCurve": f"#{name}/TintCurveBehaviour", "m_touchDownSound": {"m_soundGroup": "UI_MapTap"}, "m_clickSound": {"m_soundGroup": "UI_MapEnter"}}], "children": region})
save(MAP + "/World.tree", {"id": 1344760248, "name": "World", "parts": [{"type": "WorldMap", "m_regions": islands}], "children": world})

# --- The first region and its paths. If several points share a position, a meteor may hide the others.
HOME = (-102, -14)
POINTS = ((1, "Hamlet", (-72, 57)), (2, "Orchard", (-56, -15)), (3, "Ford", (-14, 0)), (4, "Crater", (55, 17)),
          (5, "Mill", (40, -45)), (6, "Quarry", (90, -45)), (7, "Watch", (108, 10)), (8, "Fortress", (71, 78)),
          (9, "Hollow", (-7, 96)), (10, "Furrow", (-42, -72)))
SITES = {"Crater": "Crater", "Hollow": "Crater", "Furrow": "Crater", "Watch": "Keep"}
MILL = (-49, 90)
WAYS = [(HOME, (-110, 26), (-72, 57)), ((-72, 57), (-38, 38), (-14, 0)), ((-42, 35), (-38, 10), (-56, -15)),
        ((-14, 0), (3, -5), (19, -11), (34, -22), (40, -45)), ((40, -45), (65, -52), (90, -45)), ((90, -45), (122, -40), (132, -14), (108, 10)), ((108, 10), (118, 52), (71, 78))]
RIVER = [(46, 106), (34, 72), (26, 40), (18, 14), (18, -14), (-2, -48), (-4, -90), (2, -113)]  # from coast to coast

s = model("Region1")
island(s, coast(40, 330, 112, 0.03, 4), "Meadows", 7, 8, 46)
for wide, y, paint in ((17, 0.08, "#7D9A50"), (12.5, 0.13, SHALLOW), (8, 0.18, "#6BC0C0")):
    ribbon(s, RIVER, wide, y, paint)
for way in WAYS:
    ribbon(s, way, 5.6, 0.9, "#FBEBC0", (7.4, 3))
for u, v, r, high, seed in ((-140, 78, 20, 22, 3), (-118, 90, 16, 17, 4), (126, 96, 13, 13, 5), (164, 82, 24, 28, 6), (186, 62, 18, 18, 7)):
    ridge(s, u, v, r, high, "#7F9A55", "#C4B98E", 7, seed, 0.5)
stand(s, bridge, 19, -11, 1, 155)
stand(s, field, -92, -60, 0.9, 10)
stand(s, field, 152, 24, 0.8, -20)



def site(kind):
    """Returns the grey model of a point without a marker: locked on a side path, or not part of an event."""
    model = [{"name": "Model", "parts": drawn(f"Map/{kind}", "Map/Closed")}]
    return {"name": "Site", "place": {"at": place(0, FOOT)}, "parts": drawn("Map/Stand", "Map/Closed", False), "children": [shade_under(0, 0, 42), *model]}


region, nodes = [thing("Sea", "World/Paint", 0, 0, casts=False), thing("Region1", "World/Paint", 0, 0, name="Land")], []
for number, name, (u, v) in POINTS:
    nodes.append(f"#{name}/POINode")
    region.append({"name": name, "place": {"at": place(u, v - FOOT)}, "parts": [{
        "type": "POINode", "m_nodeID": number, "m_radSignNode": f"#{name}/Glow", "m_siteNode": f"#{name}/Site", "m_touchDownSound": {"m_soundGroup": "UI_MapTap"}, "m_tappedSound": {"m_soundGroup": "UI_MapEnter"}}],
        "children": [tapped("Building", [34, 26, 34], FOOT, 10), site(SITES.get(name, "Farm")), {"name": "Glow", "active": False, "place": {"at": place(0, FOOT, 0.8)}, "parts": drawn("Map/Blip", "Effects/Volt", False)}]})
region += [shade_under(*HOME, 46), thing("Stand", "World/Own", *HOME, [1.25, 1, 1.25], casts=False), thing("TownHall", "World/Own", *HOME, 0.72, y=1.9),
           thing("Banner", "World/Own", HOME[0] + 15, HOME[1] - 4, 1.35, -12, 1)]
region += [shade_under(*MILL, 30), *mill(*MILL, 0.72)]
WOODS = ((-130, 40, 26), (-20, -66, 20), (68, -78, 24), (60, 10, 13), (146, -40, 30), (-70, 4, 13), (36, 112, 22), (-108, 66, 22), (160, 6, 14), (-30, 56, 9), (100, -58, 18), (-110, -76, 20))
busy = [(p, 24) for _, _, p in POINTS] + [(HOME, 30), (MILL, 20), ((-92, -60), 20), ((152, 24), 20)]
for way in [*WAYS, RIVER]:
    busy += [((a[0] + (b[0] - a[0]) * k / 6, a[1] + (b[1] - a[1]) * k / 6), 9) for a, b in zip(way, way[1:]) for k in range(7)]
for _ in range(6000):
    u, v, r = chance.choice(WOODS)
    p = (chance.gauss(u, r * 0.6), chance.gauss(v, r * 0.6))
    if math.hypot(p[0] / 322, p[1] / 106) < 1 and all(math.dist(p, q) > far for q, far in busy) and len(region) < 150:
        busy.append((p, 6.5))
        region.append(thing("Pine" if chance.random() < 0.75 else "LeafTree", "World/Paint", *p, chance.uniform(0.75, 1.15), chance.randint(1, 359)))
save(MAP + "/Region1.tree", {"id": 7008101, "name": "Region1", "parts": [{"type": "RegionMap", "m_POIMarkerNodes": nodes}], "children": region})

for name, shape in models.items():
    print(name, shape.write(f"{MAP}/{name}.mesh"))

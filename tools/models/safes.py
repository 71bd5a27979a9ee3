"""The safes and meteors that open on the screen: `python3 safes.py content/resources` writes meshes, trees, and the
assignment of models to kinds. They face the player at -z and have baked lighting, because they hardly rotate."""
import math
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

from shared import drawn, save
from shapes import Shape, rgb, shade

FOLDER = sys.argv[1] + "/Looks/Safes"
LINE = "#2B1D3D"
LIGHT = [part / math.dist((0, 0, 0), (-0.45, 0.85, -0.75)) for part in (-0.45, 0.85, -0.75)]
FIRST = 7017100  # the first template id of the .tree files

# Body, frame, corners and wheel, in the colours of the icons.
KINDS = {"Starter": ("#8C6449", "#A77B5A", "#5E4236", "#B9AFA6"), "Common": ("#7B8290", "#9BA2AF", "#5FA83F", "#6FBF4B"),
         "Rare": ("#2F6FA8", "#4C93CC", "#C9D3E0", "#DCE4EE"), "Epic": ("#6B3FB4", "#8E5BD6", "#F2B84B", "#FFD36B"),
         "Legendary": ("#D9701E", "#F08C34", "#FFDE8A", "#FFF0BE")}
# The model for each kind of safe.
TYPES = {"Starter": ("WOODEN", "WOODEN_TRAINING"), "Common": ("BRONZE", "SILVER"), "Rare": ("DIAMOND", "GUILD"),
         "Epic": ("GIANT", "GOOTONIUM"), "Legendary": ("GOLD",)}
# Models that are crates: planks, and a lid instead of a door and a wheel.
CRATES = {"Common": ("IRON",), "Rare": ("STEEL", "MISSION"), "Epic": ("BATTLE", "BATTLE_BIG"), "Legendary": ("LEGENDARY", "QUEST")}
SCALES = {"GIANT": 1.12, "BATTLE_BIG": 1.12, "LEGENDARY": 1.12, "GOLD": 1.12}


class Toy(Shape):
    """A Shape with baked lighting and a dark outline around each part."""

    def face(self, points, paint, inside, up=None, vary=0.0, feet=False):
        a, b, c = points[:3]
        u, w = [b[i] - a[i] for i in range(3)], [c[i] - a[i] for i in range(3)]
        out = (u[1] * w[2] - u[2] * w[1], u[2] * w[0] - u[0] * w[2], u[0] * w[1] - u[1] * w[0])
        size = math.dist((0, 0, 0), out) or 1
        if sum(out[i] * (a[i] - inside[i]) for i in range(3)) < 0:
            size = -size
        falls = sum(out[i] / size * LIGHT[i] for i in range(3))
        super().face(points, shade(paint, 0.62 + 0.5 * max(0, falls) - 0.12 * max(0, -falls)), inside, up, 0, False)

    def line(self, corners, faces, middle, wide):
        """Adds a larger copy of the part with inverted faces: its visible edge is the outline."""
        def grown(p):
            return [p[i] + math.copysign(wide, p[i] - middle[i]) if abs(p[i] - middle[i]) > 0.01 else p[i] for i in range(3)]
        for face in faces:
            points = [grown(corners[i]) for i in face]
            centre = [sum(p[i] for p in points) / len(points) for i in range(3)]
            Shape.face(self, points, LINE, [2 * centre[i] - middle[i] for i in range(3)], vary=0, feet=False)

    def block(self, x, y, z, w, h, d, paint, bevel=0.0, line=0.32):
        """Adds a box around its centre; its front is smaller by the bevel."""
        corners = [(x + a * w / 2, y + b * h / 2, z + c * d / 2) for a in (-1, 1) for b in (-1, 1) for c in (-1, 1)]
        faces = ((0, 1, 3, 2), (4, 5, 7, 6), (0, 1, 5, 4), (2, 3, 7, 6), (1, 3, 7, 5), (0, 2, 6, 4))
        if line:
            self.line(corners, faces, (x, y, z), line)
        if bevel:
            front = [(x + a * (w / 2 - bevel), y + b * (h / 2 - bevel), z - d / 2) for a, b in ((-1, -1), (-1, 1), (1, 1), (1, -1))]
            middle = [(x + a * w / 2, y + b * h / 2, z - d / 2 + bevel) for a, b in ((-1, -1), (-1, 1), (1, 1), (1, -1))]
            back = [(p[0], p[1], z + d / 2) for p in middle]
            self.face(front, paint, (x, y, z))
            self.face(back, paint, (x, y, z))
            for ring, next_ring in ((front, middle), (middle, back)):
                for i in range(4):
                    self.face([ring[i], ring[(i + 1) % 4], next_ring[(i + 1) % 4], next_ring[i]], paint, (x, y, z))
            return
        for face in faces:
            self.face([corners[i] for i in face], paint, (x, y, z))

    def disc(self, x, y, z, r, d, n, paint, line=0.32, turn=0.5):
        """Adds a cylinder that faces the player."""
        def ring(r, z):
            return [(x + r * math.cos((i + turn) * math.tau / n), y + r * math.sin((i + turn) * math.tau / n), z) for i in range(n)]
        if line:
            low, high = ring(r + line, z - d / 2), ring(r + line, z + d / 2)
            for i in range(n):
                points = [low[i], low[(i + 1) % n], high[(i + 1) % n], high[i]]
                centre = [sum(p[k] for p in points) / 4 for k in range(3)]
                Shape.face(self, points, LINE, [2 * centre[k] - (x, y, z)[k] for k in range(3)], vary=0, feet=False)
            Shape.face(self, high, LINE, (x, y, z + d), vary=0, feet=False)
        low, high = ring(r * 0.94, z - d / 2), ring(r, z - d / 2 + d * 0.3)
        self.face(low, paint, (x, y, z))
        for ring_a, ring_b in ((low, high), (high, ring(r, z + d / 2))):
            for i in range(n):
                self.face([ring_a[i], ring_a[(i + 1) % n], ring_b[(i + 1) % n], ring_b[i]], paint, (x, y, z))


    def rock(self, x, y, z, r, paint, rough, line=0.34):
        """Adds a polyhedron with twenty faces and an outline."""
        g, chance = (1 + 5 ** 0.5) / 2, self.chance
        corners = [(-1, g, 0), (1, g, 0), (-1, -g, 0), (1, -g, 0), (0, -1, g), (0, 1, g), (0, -1, -g), (0, 1, -g), (g, 0, -1), (g, 0, 1), (-g, 0, -1), (-g, 0, 1)]
        faces = [(0, 11, 5), (0, 5, 1), (0, 1, 7), (0, 7, 10), (0, 10, 11), (1, 5, 9), (5, 11, 4), (11, 10, 2), (10, 7, 6), (7, 1, 8), (3, 9, 4), (3, 4, 2), (3, 2, 6), (3, 6, 8), (3, 8, 9), (4, 9, 5), (2, 4, 11), (6, 2, 10), (8, 6, 7), (9, 8, 1)]
        sizes = [r * (1 + chance.uniform(-rough, rough)) / math.hypot(1, g) for _ in corners]
        at = [[(x, y, z)[i] + c[i] * size for i in range(3)] for c, size in zip(corners, sizes)]
        around = [[(x, y, z)[i] + c[i] * (size + line / math.hypot(1, g)) for i in range(3)] for c, size in zip(corners, sizes)]
        for face in faces:
            points = [around[i] for i in face]
            centre = [sum(p[i] for p in points) / 3 for i in range(3)]
            Shape.face(self, points, LINE, [2 * centre[i] - (x, y, z)[i] for i in range(3)], vary=0, feet=False)
            self.face([at[i] for i in face], paint, (x, y, z))


def coins(shape, places):
    for i, (x, y, z) in enumerate(places):
        shape.ball(x, y, z, 2.6, 1.9, 2.4, ("#FFC83D", "#FFD95E", "#F7B02C")[i % 3], 0.12, 1, 0)


def body(kind):
    """The body of a safe, 24 wide, 22 high and 16 deep, with its floor at height 0. The front is open and shows
    gold."""
    side, frame, corner, _ = KINDS[kind]
    s = Toy(1)
    for x in (-8, 8):
        s.block(x, -0.4, -3, 5, 2.4, 6, shade(corner, 0.8))
    for x in (-11, 11):
        s.block(x, 11, 0, 2.6, 21, 15.6, side)
    for y in (1.6, 20.4):
        s.block(0, y, 0, 20, 2.6, 15.6, side)
    s.block(0, 11, 7, 20, 19, 1.6, "#4A3052", line=0)
    for x, y, w, h in ((-8.9, 11, 0.9, 18), (8.9, 11, 0.9, 18), (0, 3.3, 18, 0.9), (0, 18.7, 18, 0.9)):
        s.block(x, y, -6.6, w, h, 2, shade(frame, 0.62), line=0)
    coins(s, [(-6, 4.6, 2), (-2.4, 4.8, 1), (1.6, 4.7, 2), (5.8, 4.6, 1.4), (-4.2, 7, 3), (0, 7.5, 3), (4, 7, 3.2), (-1.6, 9.8, 4), (2.2, 9.6, 4.2), (0.4, 11.8, 4.8)])
    for x in (-10.6, 10.6):
        for y in (1.8, 20.2):
            s.block(x, y, -6.2, 5, 5, 5, corner, 0.7)
            s.block(x, y, 6.4, 5, 5, 3.4, shade(corner, 0.9), line=0.3)
    return s


def door(kind):
    """The door, 18 wide and 16.4 high; its origin is at the left edge."""
    side, frame, corner, _ = KINDS[kind]
    s = Toy(2)
    s.block(9, 0, 0, 17.6, 16, 2.2, frame, 0.6)
    s.block(9, 0, -1.1, 13.6, 12, 0.8, side, 0.3, 0.22)
    for x in (2.2, 15.8):
        for y in (-6.2, 6.2):
            s.disc(x, y, -1.3, 0.85, 0.8, 6, corner, 0.2)
    for y in (-4.6, 4.6):
        s.block(0, y, -0.6, 1.8, 3, 3, shade(corner, 0.85))
    return s


def lock(kind):
    """The wheel in the middle of the door."""
    _, _, corner, wheel = KINDS[kind]
    s = Toy(3)
    s.disc(0, 0, 0.3, 4.5, 1.2, 10, shade(wheel, 0.72))
    s.disc(0, 0, -0.3, 3.3, 0.8, 10, "#3B3358", 0)
    for i in range(3):
        a = math.tau * (i / 3 + 0.25)
        b = math.tau / 4
        tip = (4 * math.cos(a), 4 * math.sin(a))
        edge = (0.75 * math.cos(a + b), 0.75 * math.sin(a + b))
        low = [(tip[0] * k + edge[0] * m, tip[1] * k + edge[1] * m, -0.6) for k, m in ((0, -1), (0, 1), (1, 1), (1, -1))]
        s.loft(low, [(x, y, -1.5) for x, y, _ in low], wheel)
        s.disc(tip[0], tip[1], -1.1, 1.15, 1.4, 7, wheel, 0.22)
    if kind == "Legendary":
        star = [((2.7 if i % 2 else 1.25) * math.sin(i * math.tau / 10), (2.7 if i % 2 else 1.25) * -math.cos(i * math.tau / 10)) for i in range(10)]
        for i in range(10):
            a, b = star[i], star[(i + 1) % 10]
            s.face([(*a, -1.7), (*b, -1.7), (0, 0, -2.7)], "#FFFFFF", (0, 0, 0))
    else:
        s.disc(0, 0, -1.5, 1.5, 1.2, 8, corner, 0.22)
    return s


def crate(kind):
    """The body of a crate, 24 wide, 13 high and 16 deep; the open top shows gold."""
    side, _, corner, _ = KINDS[kind]
    s = Toy(4)
    s.block(0, 6.5, 0, 24, 13, 16, shade(side, 0.55))
    for i, y in enumerate((2.2, 6.5, 10.8)):
        s.block(0, y, -7.9, 23.6, 4, 1.2, shade(side, (1.02, 1.1, 1.05)[i]), 0.35, 0)
        for x in (-11.9, 11.9):
            s.block(x, y, 0, 1, 4, 15.6, shade(side, 0.95), line=0)
    s.block(0, 13, 0, 21, 0.4, 13, "#4A3052", line=0)
    coins(s, [(x, 13.4, z) for z in (-4, 0, 4) for x in (-7.5, -3.8, 0, 3.8, 7.5)] + [(-4, 15, 1), (0, 15.4, 0), (4, 15, 1.4)])
    for x in (-7.4, 7.4):
        s.block(x, 6.5, -8.4, 3.2, 13.4, 1.4, corner, 0.4, 0.26)
    return s


def lid(kind):
    """The lid, which rotates around its lower back edge."""
    side, _, corner, wheel = KINDS[kind]
    s = Toy(5)

    def slab(x, w, low, high, grown, paint):
        ring = [[(x + a * (w / 2 - lean * w / 25), y, -8.2 + b * (8.6 + grown - lean)) for a, b in ((-1, -1), (-1, 1), (1, 1), (1, -1))] for y, lean in ((low, 0), (high, 2.2))]
        corners, faces = ring[0] + ring[1], ((0, 1, 2, 3), (4, 5, 6, 7), (0, 1, 5, 4), (1, 2, 6, 5), (2, 3, 7, 6), (3, 0, 4, 7))
        middle = (x, (low + high) / 2, -8.2)
        s.line(corners, faces, middle, 0.32)
        for face in faces:
            s.face([corners[i] for i in face], paint, middle)
    slab(0, 25.6, 0, 5.6, 0, shade(side, 1.16))
    for x in (-7.4, 7.4):
        slab(x, 3.4, -0.2, 6.1, 0.5, corner)
    s.block(0, 0.4, -17.2, 5.4, 5.6, 1.6, wheel, 0.5)
    if kind == "Legendary":
        star = [((2.2 if i % 2 else 1.0) * math.sin(i * math.tau / 10), 0.4 - (2.2 if i % 2 else 1.0) * math.cos(i * math.tau / 10)) for i in range(10)]
        for i in range(10):
            s.face([(*star[i], -18.1), (*star[(i + 1) % 10], -18.1), (0, 0.4, -18.9)], "#FFFFFF", (0, 0, 0))
    else:
        s.block(0, 0, -18, 1.2, 2.4, 0.5, LINE, line=0)
    return s


def part(kind, name, tid, shape, inside=()):
    shape.write(f"{FOLDER}/{name}{kind}.mesh")
    tree = {"id": tid, "name": name + kind,
            "parts": [{"type": "SafeVisual", "m_animator": "#/Animator"}, {"type": "Animator", "graph": "@Looks/Safes/" + ("Crate" if inside else "Safe")}],
            "children": [{"name": "Model", "place": {"scale": 10}, "parts": drawn(f"Safes/{name}{kind}", "World/Paint", False)}]}
    if inside:
        tree["children"][0]["place"]["turn"] = [-20, 0, 0]  # tilted, so that the inside is visible
        tree["children"][0]["children"] = inside
    save(f"{FOLDER}/{name}{kind}.tree", tree)


STONE = "#6A6478"
GLOW = {"Starter": "#C9C2B4", "Common": "#8BE05C", "Rare": "#5CD0FF", "Epic": "#C184FF", "Legendary": "#FFC04A"}
RAYS = {"Starter": [0.98, 0.9, 0.74], "Common": [0.55, 0.95, 0.42], "Rare": [0.3, 0.78, 1], "Epic": [0.74, 0.45, 1], "Legendary": [1, 0.74, 0.25]}
# The positions of the pieces within a meteor.
PIECES = ((-4.6, 3.4, 0.5), (4.4, 4, 1), (-4, -4, -0.5), (4.2, -3.8, 0), (0, 0.2, -3.4))


def fragment(rarity, index):
    """A piece of a meteor at its position, with crystals in the colour of the rarity."""
    s = Toy(11 + index)
    x, y, z = PIECES[index]
    s.rock(x, y, z, (6.2, 5.8, 5.9, 6.3, 6)[index], STONE, 0.16)
    for k in range(2):
        a = index * 1.9 + k * 2.4
        s.rock(x + 3.4 * math.cos(a), y + 3.4 * math.sin(a), z - 4, (1.7, 1.1)[k], GLOW[rarity], 0.2, 0.26)
    return s


def meteors():
    """Writes the pieces, the sparks around them, and the record that contains both."""
    pieces, sparks, tid = [], [], FIRST + 30
    for rarity in KINDS:
        for index in range(5):
            name = f"Fragment{rarity}{index + 1}"
            fragment(rarity, index).write(f"{FOLDER}/{name}.mesh")
            for giant, scale in ((False, 10), (True, 13)):
                full = ("Giant" if giant else "") + name
                save(f"{FOLDER}/{full}.tree", {"id": tid, "name": full, "children": [
                    {"name": "Model", "place": {"scale": scale}, "parts": drawn(f"Safes/{name}", "World/Paint", False)}]})
                pieces.append({"m_fragObjectTID": tid, "m_isGiant": giant, "m_rarity": rarity.upper(), "m_index": index, "m_safePrefabType": "METEOR_" + ("BIG_" if giant else "") + rarity.upper()})
                tid += 1
    for rank, rarity in enumerate(KINDS):  # rarer safes contain more
        color = list(rgb(GLOW[rarity])) + [1]
        middle = {"anchors": [0.5, 0.5, 0.5, 0.5], "at": [0, 0], "size": [0, 0]}
        rays = {"#Halo/Picture.color": RAYS[rarity] + [0.7], "#Beams/Picture.color": RAYS[rarity] + [round(0.3 + 0.05 * rank, 2)]}
        save(f"{FOLDER}/Sparks{rarity}.tree", {"id": tid, "name": "Sparks" + rarity, "rect": middle, "place": {"turn": [-90, 0, 0]}, "parts": [
            {"type": "Particles", "material": "@Looks/Safes/Spark", "castsShadows": False, "duration": 1, "looping": True, "rate": 14 + 8 * rank, "startLifeMin": 0.5, "startLifeMax": 1.1,
             "startSpeed": 260, "startSize": 24 + 3 * rank, "spread": 85, "gravity": -60, "sizeOverLife": [[0, 0.3], [0.2, 1], [1, 0]],
             "colorOverLife": {"colors": [{"time": 0, "color": [1, 1, 1, 1]}, {"time": 0.4, "color": color}]}}],
            "children": [{"use": "@Looks/Safes/Rays", "name": "Rays", "place": {"turn": [90, 0, 0]}, "set": rays}]})
        sparks.append(tid)
        tid += 1
    save(f"{sys.argv[1]}/Settings/Meteors.data", {"type": "MeteorModelData", "id": 7017021, "m_glowFXTIDs": sparks, "m_fragmentData": pieces})


def main():
    meteors()
    rows, sounds = [], {"safeRevealed": "SafeDrop", "safeDoorOpened": "SafeOpen"}
    for i, kind in enumerate(KINDS):
        ids = {"m_safeTID": FIRST + 3 * i, "m_doorTID": FIRST + 3 * i + 1, "m_lockTID": FIRST + 3 * i + 2}
        for (name, make), tid in zip((("Body", body), ("Door", door), ("Lock", lock)), ids.values()):
            part(kind, name, tid, make(kind))
        for each in TYPES[kind]:
            rows.append({"m_safeType": each, "m_displayData": {"m_scale": SCALES.get(each, 1), **ids, "m_sounds": sounds}})
    for i, (kind, types) in enumerate(CRATES.items()):
        lid(kind).write(f"{FOLDER}/Lid{kind}.mesh")
        top = {"name": "Lid", "place": {"at": [0, 13, 8.2]}, "parts": drawn(f"Safes/Lid{kind}", "World/Paint", False)}
        part(kind, "Crate", FIRST + 15 + i, crate(kind), [top])
        for each in types:
            rows.append({"m_safeType": each, "m_displayData": {"m_scale": SCALES.get(each, 1), "m_safeTID": FIRST + 15 + i, "m_sounds": sounds}})
    save(f"{sys.argv[1]}/Settings/Safes.data", {"type": "SafeModelSettings", "id": 7017020, "m_safeDisplayDatas": rows})
    # The light inside shines while the rewards appear.
    def pulse(**more):
        return {"curves": {f"#Model.scale.{a}": [[0, 10], [0.08, 10.7], [0.3, 10]] for a in "xyz"} | more}
    save(f"{FOLDER}/Safe.graph", {
        "states": [{"name": "Rest"}, {"name": "Pulse", "clip": pulse()}],
        "transitions": [{"from": "Rest", "to": "Pulse", "when": "Pulse"}, {"from": "Pulse", "to": "Rest", "when": "Clear"},
                        {"from": "Pulse", "to": "Rest", "share": 1}]})
    # The first reward opens the lid of a crate.
    flies, stands = {"#Model/Lid.turn.x": [[0, 0], [0.12, 128], [0.2, 108], [0.28, 115]]}, {"#Model/Lid.turn.x": [[0, 115]]}
    save(f"{FOLDER}/Crate.graph", {
        "states": [{"name": "Shut"}, {"name": "Opens", "clip": pulse(**flies)}, {"name": "Open", "clip": {"curves": stands}}, {"name": "Pulse", "clip": pulse(**stands)}],
        "transitions": [{"from": "Shut", "to": "Opens", "when": "Pulse"}, {"from": "Opens", "to": "Open", "share": 1},
                        {"from": "Open", "to": "Pulse", "when": "Pulse"}, {"from": "Pulse", "to": "Open", "share": 1}]})


main()

"""Converts a .town file to a single tree. tools/show only finds it below content/resources:

python3 tools/models/town.py content/towns/Hamlet.town content/resources/Test.tree [distance of the camera] [x y, in
tiles from the centre]
python3 tools/models/town.py ... --fight N adds N units of each side, --foe gives the town to the other side."""
import json
import random
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 3: sys.exit(__doc__)

from shared import save, view

TILE = 11
BUILDINGS = {1: ("SmallHouse", 1), 2: ("MediumHouse", 2), 3: ("LargeHouse", 3), 1201: ("TownHall", 3), 1202: ("Storehouse", 3),
             1203: ("Locksmith", 2), 1101: ("Repeater", 2), 1102: ("Mortar", 2), 1103: ("Chiller", 2), 1104: ("Coil", 2), 1105: ("Gong", 2), 1106: ("Lurker", 2)}
UNITS = ("Brawler", "Marksman", "Caller", "Kite", "Spark", "Runner", "Keg", "Strider", "Parasol", "Catapult", "Dazzler", "Giant", "Balloon")
FOE = "@Looks/World/Foe"
# The shape and its quarter turns, by the neighbours in the north, east, south and west.
WALLS = {(0, 0, 0, 0): ("Straight", 1), (1, 0, 0, 0): ("Straight", 0), (0, 1, 0, 0): ("Straight", 1), (1, 0, 1, 0): ("Straight", 0),
         (1, 1, 0, 0): ("Corner", 0), (1, 1, 0, 1): ("Tee", 0), (1, 1, 1, 1): ("Cross", 0)}
ROADS = {(0, 0, 0, 0): ("RoadCrossroad", 0), (1, 0, 0, 0): ("RoadDeadEnd", 0), (1, 1, 0, 0): ("RoadTurn", 0), (1, 0, 1, 0): ("RoadStraight", 0),
         (1, 1, 0, 1): ("RoadJunction", 0), (1, 1, 1, 1): ("RoadCrossroad", 0)}


def shape(table, sides):
    for turns in range(4):
        if (found := table.get(sides[turns:] + sides[:turns])) is not None:
            return found[0], (found[1] + turns) % 4


def put(name, tree, x, z, turn=0, foe=False):
    """Returns a node that shows one of the game's trees. Ground pieces, which the game draws differently, are
    replaced by their mesh."""
    node = {"name": name, "place": {"at": [round(x, 2), 0, round(z, 2)]}}
    if turn:
        node["place"]["turn"] = [0, turn, 0]
    if tree.startswith("Land/"):
        node["parts"] = [{"type": "MeshHolder", "mesh": "@Looks/World/" + name}, {"type": "MeshDrawn", "material": "@Looks/World/Paint", "castsShadows": not name.startswith("Road")}]
        return node
    node["use"] = "@Looks/" + tree
    if foe:
        own = {"Buildings": ["#Mesh/Model/Body"] if name == "TownHall" else [], "Towers": ["#Mesh/Model/Foot"], "Walls": ["#Mesh/Model/Body"] if name == "Gate" else [],
               "Units": ["#Ring/Round", "#Model/Coat"]}[tree.split("/")[0]]
        node["set"] = {part + "/MeshDrawn.material": FOE for part in own}
    return node


def lay(town, fighters=0, foe=False):
    rows, chance = town["map"], random.Random(5)
    high, wide = len(rows), max(map(len, rows))
    done, children = set(), [{"name": "Ground", "use": "@Looks/Land/Ground"}, {"name": "Outskirts", "use": "@Looks/Land/Outskirts"}]

    def sign(i, j):
        return rows[j][i] if 0 <= j < high and 0 <= i < len(rows[j]) else " "

    def sides(i, j, like):
        return tuple(int(sign(i + a, j + b) in like) for a, b in ((0, -1), (1, 0), (0, 1), (-1, 0)))

    def at(i, j):
        return (i - wide / 2 + 0.5) * TILE, (high / 2 - j - 0.5) * TILE
    for j in range(high):
        for i in range(wide):
            here = sign(i, j)
            if here in "=+":
                name, turns = shape(ROADS, sides(i, j, "=+"))
                children.append(put(name, "Land/" + name, *at(i, j), turns * 90))
            if here == "#":
                name, turns = shape(WALLS, sides(i, j, "#+"))
                children.append(put(name, "Walls/" + name, *at(i, j), turns * 90))
            if here == "+":
                children.append(put("Gate", "Walls/Gate", *at(i, j), 0 if sides(i, j, "#+")[0] else 90, foe))
            if here == "." and chance.random() < 0.12:
                name = chance.choice(("Meadow", "Copse", "Stones"))
                children.append(put(name, "Land/" + name, *at(i, j), chance.randrange(4) * 90))
            what = town["legend"].get(here, {})
            if ("building" in what or "tower" in what) and (i, j) not in done:
                name, size = BUILDINGS[what.get("building") or what["tower"]]
                done |= {(i + a, j + b) for a in range(size) for b in range(size)}
                x, z = at(i, j)
                children.append(put(name, ("Towers/" if "tower" in what else "Buildings/") + name, x + (size - 1) * TILE / 2, z - (size - 1) * TILE / 2, 0, foe))
    for k in range(fighters * 2):
        x, z = chance.uniform(-45, 20), chance.uniform(-25, 40)
        children.append(put(UNITS[k // 2 % len(UNITS)], "Units/" + UNITS[k // 2 % len(UNITS)], x, z, chance.uniform(0, 360), k % 2 == 1))
    return children


if __name__ == "__main__":
    options = [a for a in sys.argv[1:] if a.startswith("--")]
    source, target, *rest = [a for i, a in enumerate(sys.argv[1:], 1) if not a.startswith("--") and sys.argv[i - 1] != "--fight"]
    distance, x, y = [float(r) for r in rest] + [300, 0, 0][len(rest):]
    fighters = int(sys.argv[sys.argv.index("--fight") + 1]) if "--fight" in options else 0
    with open(source) as file:
        town = json.load(file)
    eye = view(0, 0, distance)
    for axis, by in ((0, x), (2, -y)):
        eye[0]["place"]["at"][axis] += by * TILE
    save(target, {"name": "Town", "children": eye + lay(town, fighters, "--foe" in options)})

"""Functions shared by the scripts that write content."""
import json
import math
import os
import struct
import zlib

HALF = math.sqrt(0.5)
HAZE = [0.8, 0.871, 0.82]


def at(u, v, y=0.0):
    """Converts a position as seen by the camera, u to the right and v away from it, to the world."""
    return (HALF * (v - u), y, -HALF * (u + v))


def place(u, v, y=0.0):
    return [round(x, 2) for x in at(u, v, y)]


def around(n, turn=0.0):
    """Returns n directions on the ground."""
    return [(math.cos((i + turn) * math.tau / n), math.sin((i + turn) * math.tau / n)) for i in range(n)]


def dump(node, indent=""):
    """Formats JSON with one line for each value that fits."""
    flat = json.dumps(node, ensure_ascii=False)
    if len(flat) + len(indent) < 112 or not isinstance(node, (list, dict)):
        return flat
    if isinstance(node, list):
        return "[\n" + ",\n".join(indent + "  " + dump(each, indent + "  ") for each in node) + " ]"
    return "{ " + (",\n" + indent + "  ").join(f'"{k}": {dump(each, indent + "  ")}' for k, each in node.items()) + " }"


def save(path, node):
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, "w") as file:
        file.write(dump(node) + "\n")


def picture(path, rows, parts):
    """Writes a PNG from rows of bytes, with 3 or 4 channels per pixel."""
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    head = struct.pack(">IIBBBBB", len(rows[0]) // parts, len(rows), 8, 2 if parts == 3 else 6, 0, 0, 0)
    data = zlib.compress(b"".join(b"\0" + row for row in rows), 9)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", data) + chunk(b"IEND", b""))


def colour_pairs(folder, name, colours):
    """Writes a texture with white next to each colour: "own" parts of a mesh use the right pixel. Returns the values
    that a material needs for each colour."""
    row = b"".join(bytes([255] * 3) + bytes(int(c[i:i + 2], 16) for i in (1, 3, 5)) for c in colours.values())
    picture(f"{folder}/{name}.png", [row], 3)
    texture, n = {"_MainTex": f"@Looks/{os.path.basename(folder)}/{name}"}, len(colours)
    return {each: {"textures": texture, "vectors": {"_MainTex_ST": [1 / n, 1, round(i / n, 3), 0]}} for i, each in enumerate(colours)}


def drawn(mesh, material, casts=True):
    parts = [{"type": "MeshHolder", "mesh": "@Looks/" + mesh}, {"type": "MeshDrawn", "material": "@Looks/" + material}]
    if not casts:
        parts[1]["castsShadows"] = False
    return parts


def grow(name, *keys, axes="xyz"):
    """Returns the curves for the size of a child; a key is [time, size]."""
    return {f"#{name}.scale.{axis}": [[round(part, 3) for part in key] for key in keys] for axis in axes}


def move(name, axis, *keys):
    return {f"#{name}.at.{axis}": [[round(part, 3) for part in key] for key in keys]}


def turn(name, axis, *keys):
    return {f"#{name}.turn.{axis}": [list(key) for key in keys]}


def evenly(seconds, degrees, start=0):
    """Returns the keys of a continuous rotation. Without tangents, each turn would start and end slowly."""
    return [[0, start, 0, degrees / seconds], [seconds, start + degrees, degrees / seconds, 0]]


def view(u, v, distance, haze=0.85, start=190, end=430):
    """Returns the game's camera at this distance, and the sun."""
    pitch, (x, _, z) = 40 + (distance - 150) / 75, at(u, v)
    back, high = distance * math.cos(math.radians(pitch)) * math.sqrt(0.5), distance * math.sin(math.radians(pitch))
    return [{"name": "Camera", "place": {"at": [round(x - back, 2), round(high, 2), round(z + back, 2)], "turn": [round(pitch, 2), 135, 0]},
             "parts": [{"type": "Camera", "main": True, "fieldOfView": 20, "nearPlane": 10, "farPlane": 3000, "background": HAZE + [1]}]},
            {"name": "Sun", "place": {"turn": [43, 214, 0]}, "parts": [{"type": "Light", "color": [1, 0.89, 0.66, 1], "haze": {"color": HAZE + [haze], "start": start, "end": end}}]}]

"""Draws the town for the title picture and the loading screens, in landscape and portrait format: `python3
title_pictures.py CONTENT SHOW`. SHOW is the program that tools/show starts."""
import json
import math
import os
import subprocess
import sys
import tempfile

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) != 3: sys.exit(__doc__)

from PIL import Image

content, show = sys.argv[1:]
models = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../models")
sys.path.insert(0, models)
from shared import HAZE, at, save  # noqa: E402

# Picture size; town; the point that the camera looks at, to the right and away; its distance, pitch and field of view.
PICTURES = {"Wide": ((2048, 1152), "Hamlet", (14, 40), 800, 21, 24), "Upright": ((1024, 2276), "Hamlet", (0, -20), 640, 30, 46)}

for name, ((width, height), town, (right, away), far, pitch, opening) in PICTURES.items():
    with tempfile.TemporaryDirectory() as folder:
        subprocess.run([sys.executable, f"{models}/town.py", f"{content}/towns/{town}.town", f"{folder}/town.tree"], check=True, stdout=subprocess.DEVNULL)
        tree = json.load(open(f"{folder}/town.tree"))
        x, _, z = at(right, away)
        back, high = far * math.cos(math.radians(pitch)) * math.sqrt(0.5), far * math.sin(math.radians(pitch))
        parts = {child["name"]: child for child in tree["children"]}
        parts["Camera"]["place"] = {"at": [x - back, high, z + back], "turn": [pitch, 135, 0]}
        parts["Camera"]["parts"][0]["fieldOfView"] = opening
        parts["Sun"]["parts"][0]["haze"] = {"color": HAZE + [0.9], "start": far - 40, "end": far + 420}
        # Outside of the town's own water, the map's water fills the picture, up to the upper edge on a tablet.
        tree["children"].append({"name": "Sea", "place": {"at": [0, 7, 0]}, "parts": [{"type": "MeshHolder", "mesh": "@Looks/Map/Sea"}, {"type": "MeshDrawn", "material": "@Looks/World/Paint", "castsShadows": False}]})
        wanted = f"{content}/resources/Outlook{name}.tree"  # only the content's own trees are shown
        save(wanted, tree)
        try:
            subprocess.run([show, "--content", content, f"Outlook{name}", "--size", f"{width}x{height}", "--picture", f"{folder}/shot.png"], check=True)
        finally:
            os.remove(wanted)
        Image.open(f"{folder}/shot.png").convert("RGB").save(f"{content}/resources/Start/{name}.jpg", quality=88, subsampling=0, optimize=True)

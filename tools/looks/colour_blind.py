#!/usr/bin/env python3
"""Saves a copy of a picture as players with deuteranopia see it, who cannot tell red from green.
Run: tools/looks/colour_blind.py PICTURE COPY"""
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 3: sys.exit(__doc__)

from PIL import Image, ImageFilter

SEEN = ((0.367, 0.861, -0.228), (0.28, 0.673, 0.047), (-0.012, 0.043, 0.969))  # for linear red, green and blue


def linear(v): return v / 12.92 if v <= 0.04045 else ((v + 0.055) / 1.055) ** 2.4
def display(v): return 12.92 * v if v <= 0.0031308 else 1.055 * min(v, 1) ** (1 / 2.4) - 0.055


def seen(*color):
    light = [linear(v) for v in color]
    return tuple(display(max(0, sum(a * b for a, b in zip(row, light)))) for row in SEEN)


Image.open(sys.argv[1]).convert("RGB").filter(ImageFilter.Color3DLUT.generate(33, seen)).save(sys.argv[2])

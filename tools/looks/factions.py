"""The signs of the factions, 128 x 128, for icons and crystals."""
from draw import *


def plate(a, color): a.solid(ngon(64, 64, 58, 8, 22.5), color, 8)


def military(a):
    plate(a, "#5E8F4A")
    a.solid([(34, 62), (64, 44), (94, 62), (94, 76), (64, 58), (34, 76)], CREAM, 3, 3)
    a.solid([(34, 84), (64, 66), (94, 84), (94, 98), (64, 80), (34, 98)], CREAM, 3, 3)
    a.gem(star(64, 32, 15, 6.5), (64, 32), "#FFE08A", 3)


def alien(a):
    plate(a, "#8A55CC")
    a.solid([(64, 26), (88, 34), (98, 56), (84, 84), (64, 102), (44, 84), (30, 56), (40, 34)], "#B9F27C", 6, 4)
    for f in (lambda p: p, mirrored): a.fill(f([(38, 54), (58, 64), (58, 76), (46, 70)]), INK)


def scrapper(a):
    plate(a, "#C9682E")
    a.solid(cog(64, 64, 40, 29, 8, 22), "#E3D7C4", 5, 4)
    a.solid(ngon(64, 64, 13, 8), "#8C4318", 3, 3)


def tech(a):
    plate(a, "#2C8FB8")
    for x, y in ((36, 42), (92, 42), (64, 98)):
        a.ink([(64, 62), (x, y)], 7, closed=False)
        a.ink([(64, 62), (x, y)], 3.4, rgb("#DFF8FF"), closed=False)
    for x, y, r in ((36, 42, 11), (92, 42, 11), (64, 98, 11), (64, 62, 18)): a.solid(ngon(x, y, r, 6), "#DFF8FF", r / 4, 4)


def mutant(a):
    plate(a, "#B8405E")
    for x, top, turn in ((40, 30, -10), (64, 22, 0), (88, 30, 10)):
        a.solid(turned([(x - 8, top + 4), (x + 6, top), (x + 9, top + 44), (x + 1, top + 74), (x - 7, top + 44)], turn, x, 64), "#FFD7A8", 4, 4)


SIGNS = {"Military": military, "Alien": alien, "Scrapper": scrapper, "Tech": tech, "Mutant": mutant}

"""Draws the profile pictures for players, 256 x 256 pixels, with a transparent background. Hat, hair and beard make
them recognisable even at 40 pixels. Run: python3 faces.py FOLDER [picture of all]"""
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

from draw import *

folder = sys.argv[1]
PALE, ROSY, TAN, BROWN, DARK = "#FFD9B8", "#F7B98F", "#DE9A66", "#A9683F", "#70432C"
BLOND, GINGER, CHESTNUT, BLACK, GREY, SNOW = "#F3C14B", "#E0702A", "#7A4426", "#33283A", "#9AA0B0", "#EEF0F5"


def head(a, skin, cloth):
    a.solid([(14, 130), (20, 108), (44, 97), (84, 97), (108, 108), (114, 130)], cloth, 5)
    a.solid([(52, 84), (76, 84), (78, 102), (64, 110), (50, 102)], shade(skin, -0.18), 0, 3)
    for x in (29, 99): a.solid(ngon(x, 60, 8, 6, 0, 11), skin, 2, 4)
    a.solid([(34, 38), (46, 24), (82, 24), (94, 38), (96, 66), (84, 88), (70, 97), (58, 97), (44, 88), (32, 66)], skin, 5)


def features(a, skin, mood):
    for x in (49, 79):
        a.fill(ngon(x, 59, 6.5, 8, 0, 8 if mood != "Sly" else 5), "#FFFFFF")
        a.fill(ngon(x + 1, 60, 4.2, 8, 0, 5.5 if mood != "Sly" else 4.5), INK)
        a.fill(ngon(x - 0.5, 57.5, 1.5, 6), "#FFFFFF")
    a.solid([(64, 60), (71, 74), (57, 74)], shade(skin, -0.08), 2, 0)
    mouth = {"Glad": [(52, 80), (76, 80), (70, 89), (58, 89)], "Sly": [(54, 83), (76, 79), (74, 85), (58, 87)],
             "Calm": [(55, 82), (73, 82), (72, 85.5), (56, 85.5)]}[mood]
    a.fill(mouth, "#8E2F3C")
    if mood == "Glad": a.fill([(54, 80), (74, 80), (72, 83.5), (56, 83.5)], "#FFFFFF")


def brows(a, color, angry=0):
    for points in ([(41, 48 - angry), (57, 46 + angry), (57, 50 + angry), (41, 52 - angry)],): a.fill(points, color), a.fill(mirrored(points), color)


# --- hair
def short(a, c): a.solid([(28, 52), (30, 28), (46, 13), (82, 13), (98, 28), (100, 52), (92, 50), (88, 36), (66, 33), (42, 36), (36, 50)], c, 4)
def parted(a, c): a.solid([(28, 56), (28, 26), (48, 10), (84, 12), (101, 30), (100, 56), (92, 52), (88, 40), (50, 24), (38, 40), (36, 54)], c, 4)
def bob(a, c): a.solid([(22, 84), (22, 34), (40, 11), (88, 11), (106, 34), (106, 84), (92, 88), (92, 46), (74, 34), (42, 40), (36, 50), (36, 88)], c, 5)
def spikes(a, c): a.solid([(28, 52), (20, 30), (34, 30), (32, 8), (50, 18), (62, 0), (74, 18), (94, 6), (94, 28), (108, 30), (100, 52), (90, 42), (64, 34), (38, 42)], c, 4)
def crest(a, c): a.solid([(52, 34), (46, 2), (64, -10), (82, 2), (76, 34)], c, 5)
def bun(a, c): a.solid(ngon(64, 4, 15, 9), c, 4), short(a, c)


def curls(a, c):
    for x, y in ((26, 52), (24, 34), (34, 18), (50, 9), (78, 9), (94, 18), (104, 34), (102, 52), (64, 6), (64, 22), (46, 24), (82, 24)): a.solid(ngon(x, y, 13, 8), c, 4, 4)


def braids(a, c):
    for side in (lambda p: p, mirrored):
        for y in (72, 90, 108): a.solid(side(ngon(22, y, 10, 6)), c, 3, 4)
    parted(a, c)


def rim(a, c): a.solid([(26, 70), (24, 46), (34, 40), (37, 66)], c, 3), a.solid(mirrored([(26, 70), (24, 46), (34, 40), (37, 66)]), c, 3)


# --- hats
def straw(a, c): a.solid([(36, 30), (42, 4), (86, 4), (92, 30)], c, 5), a.solid([(2, 40), (30, 26), (98, 26), (126, 40), (98, 42), (30, 42)], c, 4), a.fill([(38, 22), (90, 22), (92, 29), (36, 29)], RED)
def hood(a, c): a.solid([(18, 104), (16, 40), (40, 6), (64, -4), (88, 6), (112, 40), (110, 104), (94, 96), (97, 46), (84, 28), (44, 28), (31, 46), (34, 96)], c, 6)
def chef(a, c): a.solid([(30, 26), (14, 8), (30, -12), (50, -8), (64, -18), (78, -8), (98, -12), (114, 8), (98, 26)], c, 6), a.solid([(32, 38), (32, 22), (96, 22), (96, 38)], c, 3)
def crown(a, c): a.solid([(32, 34), (26, -4), (46, 12), (64, -12), (82, 12), (102, -4), (96, 34)], c, 4), [a.gem(ngon(x, 24, 5, 6), (x, 24), g, 2) for x, g in ((46, RED), (64, SKY), (82, RED))]
def scarf(a, c): a.solid([(28, 46), (32, 22), (48, 10), (80, 10), (96, 22), (100, 46), (64, 38)], c, 5), a.solid([(98, 40), (118, 36), (112, 52), (120, 66), (100, 54)], c, 3)
def cap(a, c): a.solid([(28, 40), (34, 14), (50, 4), (78, 4), (94, 14), (100, 40)], c, 5), a.solid([(50, 32), (106, 30), (124, 42), (100, 46), (52, 42)], shade(c, -0.2), 3)


def helmet(a, c):
    a.solid([(26, 64), (28, 26), (46, 6), (82, 6), (100, 26), (102, 64), (92, 64), (90, 42), (69, 42), (69, 70), (59, 70), (59, 42), (38, 42), (36, 64)], c, 5)
    a.solid([(60, 8), (58, -14), (84, -16), (98, 0), (72, -2), (70, 8)], RED, 4)


def cone(a, c): a.solid([(28, 36), (76, -22), (84, -16), (100, 36)], c, 6), a.solid([(8, 42), (30, 30), (98, 30), (120, 42), (98, 46), (30, 46)], c, 4), [a.fill(star(x, y, 6, 2.6), GOLD) for x, y in ((58, 16), (78, 6), (80, 24))]
def goggles(a, c): short(a, CHESTNUT), [a.solid(ngon(x, 34, 14, 10), c, 4) for x in (48, 80)], [a.fill(ngon(x, 34, 8, 10), ICE) for x in (48, 80)]
def horns(a, c): helm = [(28, 46), (32, 18), (50, 6), (78, 6), (96, 18), (100, 46)]; horn = [(30, 32), (12, 22), (8, -6), (22, 10), (36, 16)]; a.solid(horn, CREAM, 4), a.solid(mirrored(horn), CREAM, 4), a.solid(helm, c, 6)
def flower(a, c): bob(a, c), [a.solid(ngon(94 + 9 * x, 28 + 9 * y, 7, 6), PINK, 2, 3) for x, y in ((-1, 0), (1, 0), (0, -1), (0, 1))], a.fill(ngon(94, 28, 5, 8), GOLD)


# --- beards and the like
def beard(a, c): a.solid([(32, 62), (42, 76), (64, 72), (86, 76), (96, 62), (94, 92), (80, 112), (64, 120), (48, 112), (34, 92)], c, 5), a.fill([(54, 83), (74, 83), (70, 88), (58, 88)], "#8E2F3C")
def moustache(a, c): half = [(64, 75), (44, 74), (32, 84), (48, 86), (64, 81)]; a.solid(half, c, 2, 3), a.solid(mirrored(half), c, 2, 3)
def goatee(a, c): a.solid([(56, 90), (72, 90), (70, 106), (64, 114), (58, 106)], c, 3, 4)
def patch(a, c): a.ink([(34, 40), (94, 66)], 2, closed=False), a.fill(ngon(79, 59, 12, 8), INK)
def glasses(a, c): [a.ink(ngon(x, 59, 12, 12), 1.8, closed=True, opacity=0) or ring(a, x, c) for x in (49, 79)], a.fill([(60, 57), (68, 57), (68, 60), (60, 60)], c)


def ring(a, x, c):
    a.path(ngon(x, 59, 12, 14))
    a.pen.set_source_rgba(*rgb(c), 1)
    a.pen.set_line_width(4)
    a.pen.stroke()


def freckles(a, c): [a.fill(ngon(x, y, 1.8, 5), c) for x, y in ((42, 72), (48, 75), (38, 76), (86, 72), (80, 75), (90, 76))]


# Colours of skin and clothes, mood, colour of the eyebrows; then the accessories, each with its colour.
FACES = [
    (ROSY, SKY, "Glad", CHESTNUT, (short, CHESTNUT)), (BROWN, GREEN, "Calm", BLACK, (curls, BLACK)),
    (BROWN, STEEL, "Calm", BLACK, (helmet, STEEL)), (TAN, STONE, "Calm", GREY, (rim, GREY), (beard, GREY)),
    (DARK, GOLD, "Glad", BLACK, (scarf, ORANGE)), (PALE, VIOLET, "Sly", SNOW, (cone, VIOLET), (beard, SNOW)),
    (ROSY, WOOD, "Glad", BLOND, (straw, "#F2CC6B")), (TAN, NIGHT, "Sly", BLACK, (scarf, RED), (patch, INK), (goatee, BLACK)),
    (PALE, TEAL, "Calm", BLACK, (bob, BLACK)), (PALE, RED, "Glad", GINGER, (braids, GINGER), (freckles, "#D98A5B")),
    (ROSY, CREAM, "Glad", CHESTNUT, (chef, WHITE), (moustache, CHESTNUT)), (DARK, PINK, "Glad", BLACK, (bun, BLACK)),
    (PALE, GREEN, "Sly", "#3E7A32", (hood, "#4B8F3C")), (TAN, RED, "Glad", GOLD, (crown, GOLD), (moustache, BLACK)),
    (ROSY, NIGHT, "Sly", PINK, (crest, PINK)), (BROWN, SKY, "Calm", SNOW, (bob, SNOW), (glasses, NIGHT)),
    (PALE, WOOD, "Glad", GINGER, (horns, STEEL), (beard, GINGER)), (DARK, TEAL, "Sly", BLACK, (cap, TEAL)),
    (TAN, ORANGE, "Glad", CHESTNUT, (goggles, GOLD)), (ROSY, PINK, "Glad", BLOND, (flower, BLOND)),
    (PALE, STEEL, "Calm", NIGHT, (spikes, SKY)), (BROWN, VIOLET, "Glad", BLACK, (moustache, BLACK)),
    (DARK, RED, "Calm", SNOW, (rim, SNOW), (glasses, GOLD), (goatee, SNOW)), (TAN, GREEN, "Sly", BLACK, (parted, BLACK), (freckles, "#B06B3C"))]


def draw(a, face):
    skin, cloth, mood, brow, *worn = face
    head(a, skin, cloth)
    features(a, skin, mood)
    brows(a, brow, 2 if mood == "Sly" else 0)
    for part, color in worn: part(a, color)


def nobody(a):
    head(a, "#C3CBDD", "#8F9AB8")


def fit(a, picture):
    """Draws the face as large as possible, with its shoulders on the lower edge."""
    drawn = Art(surface=cairo.RecordingSurface(cairo.CONTENT_COLOR_ALPHA, None))
    picture(drawn)
    x, y, width, _ = drawn.surface.ink_extents()
    scale = min(128 / width, 126 / (128 - y))
    a.pen.translate(64, 128)
    a.pen.scale(scale, scale)
    a.pen.translate(-x - width / 2, -128)
    picture(a)


pictures = {f"Face{number:02}": lambda a, face=face: draw(a, face) for number, face in enumerate(FACES, 1)} | {"Nobody": nobody}
sheet = Art(9 * 136, 3 * 136)
for number, (name, picture) in enumerate(pictures.items()):
    art = Art(128, scale=2)
    fit(art, picture)
    art.save(f"{folder}/{name}.png")
    sheet.pen.save()
    sheet.pen.translate(136 * (number % 9) + 4, 136 * (number // 9) + 4)
    sheet.fill(block(0, 0, 128, 128, 14), "#8FC3EA")
    fit(sheet, picture)
    sheet.pen.restore()
if len(sys.argv) > 2: sheet.save(sys.argv[2])

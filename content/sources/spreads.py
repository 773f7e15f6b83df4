"""Draws the open book that lies under each section of a stage, one for each shelf: python3 content/sources/spreads.py

A picture is 24 wide and 21.4 deep on the field, and drawn half as deep as it lies: about as the camera sees it. The
paper itself is left clear, so that a stage can give it any colour, and so that little has to be painted.
"""
import itertools
import math
import random
from pathlib import Path

PRINTS = Path(__file__).resolve().parents[1] / "packages" / "battle" / "stages" / "prints"
WIDTH, HEIGHT, FOLD = 960, 428, 480
FINE = 0.75  # finer is no sharper on the screen, and slower to paint
COLUMNS = [(84, 440), (524, 880)]  # of the left and the right page
LINES = range(112, 345, 32)

# A letter's width, and its strokes from the start of its base line.
BOWL = "m8-7q-8-5-8 3t8 2"
LETTERS = {
    "a": (9, BOWL + "m0-7v9"), "b": (9, "m0-14v14m0-7q8-5 8 3t-8 2"), "c": (8, BOWL), "d": (9, BOWL + "m0-12v14"),
    "e": (8, "m0-5h8q-1-4-4-4t-4 5q1 6 8 3"), "f": (6, "m2 0v-11q0-4 5-3m-7 5h6"), "g": (9, BOWL + "m0-7v10q-1 5-7 3"),
    "h": (8, "m0-14v14m0-7q8-5 8 1v6"), "i": (1, "m0-9v9m0-13v-.5"), "l": (2, "m0-14v12q0 2 2 2"),
    "m": (13, "m0-9v9m0-7q6-5 6 1v6m0-7q7-5 7 1v6"), "n": (8, "m0-9v9m0-7q8-5 8 1v6"),
    "o": (9, "m0-4.5a4.5 4.5 0 0 1 9 0a4.5 4.5 0 0 1-9 0"),
    "p": (9, "m0-9v14m0-12q8-5 8 3t-8 2"), "q": (9, BOWL + "m0-7v14"), "r": (6, "m0-9v9m0-6q2-4 6-3"),
    "s": (7, "m7-8q-7-3-7 1q0 2 3.5 2.5t3.5 2.5q0 4-7 1"), "t": (6, "m2-13v11q0 3 4 2m-6-9h6"),
    "u": (8, "m0-9v6q0 6 8 1m0-7v9"), "v": (8, "m0-9l4 9l4-9"), "x": (8, "m0-9l8 9m0-9l-8 9"), ".": (1, "m0 0v-.5"),
}
CAPITALS = {
    "O": "m0-18c-30 0-30 36 0 36s30-36 0-36", "S": "m17-14c-36-14-48 10-17 14s19 28-19 14",
    "N": "m-18 17v-34l36 34v-34m-6 0h12m-48 34h12", "E": "m18-10v-7h-34v34h34v-7m-34-10h22",
}
# Once there was a book, and ink was spilled in it...
TALE = ("olim liber erat et in libro atramentum fusum est. heroes e paginis surgunt et fabulas suas repetunt. "
        "macula crescit et verba devorat sed penna fortior est. qui legit paginam vertat et finem quaerat.")


def stroke(path, color, width, opacity=1):
    return (f'<path d="{path}" fill="none" stroke="{color}" stroke-width="{width}" stroke-linecap="round" '
            f'stroke-linejoin="round" opacity="{opacity}"/>')


def fill(path, color, opacity=1):
    return f'<path d="{path}" fill="{color}" fill-rule="evenodd" opacity="{opacity}"/>'


def oval(x, y, across, up):
    return f"M{x - across} {y}a{across} {up} 0 0 1 {2 * across} 0a{across} {up} 0 0 1 {-2 * across} 0"


def outline(side, front, back):
    """Both pages, which sink into the fold."""
    return (f"M{side} {front}C200 {front + 2} 400 {front - 20} {FOLD} {front + 6}C560 {front - 20} 760 {front + 2} "
            f"{WIDTH - side} {front}V{back}H{side}Z")


def book(cover, dark):
    whole, paper = f"M0 0H{WIDTH}V{HEIGHT}H0Z", outline(30, 378, 14)
    yield fill(whole + paper, "#4A3222")
    yield fill(f"M3 4H957V412H520Q{FOLD} 428 440 412H3Z" + paper, dark)
    yield fill(f"M3 4H957V406H520Q{FOLD} 420 440 406H3Z" + paper, cover)
    yield fill("M3 380L40 406H3ZM957 380L920 406H957Z", "#FFC838")
    yield fill(outline(13, 396, 10) + paper, "#E4D5AE")
    yield stroke(outline(18, 391, 11) + outline(24, 385, 12) + paper, "#B39F70", 1.2)
    for left, right, opacity in [(46, 26, 0.05), (24, 12, 0.06), (9, 4, 0.09), (1.2, 1.2, 0.4)]:
        yield fill(f"M{FOLD - left} 14H{FOLD + right}V{384 - right / 4}L{FOLD} 384L{FOLD - left} {384 - left / 4}Z",
                   "#3A2A14", opacity)
    yield fill("M474 384h14l6 40l-8-6l-8 7Z", "#FFC838")


def word_width(word):
    return sum(LETTERS[letter][0] + 4 for letter in word)


def written(word, x, y):
    return "".join(f"M{x + word_width(word[:n]):.0f} {y}{LETTERS[letter][1]}" for n, letter in enumerate(word))


def line(words, left, right, y, justified):
    """Takes from `words` what fits."""
    taken = []
    while sum(word_width(word) + 8 for word in taken) + word_width(words[0]) <= right - left:
        taken.append(words.pop(0))
    spare = right - left - sum(map(word_width, taken))
    gap = min(spare / max(len(taken) - 1, 1), 22) if justified else 8
    path, x = "", left
    for word in taken:
        path += written(word, x, y)
        x += word_width(word) + gap
    return path


def column(side, lines, capital, ink, color, justified=False):
    """A drop capital two lines high, and the print that runs round it."""
    left, right = COLUMNS[side]
    words = list(itertools.islice(itertools.cycle(TALE.split()), side * 17 + 1, side * 17 + 120))
    top = lines[0] - 18
    yield fill(f"M{left} {top}h84v62h-84Z", color, 0.5)
    yield stroke(f"M{left + 5} {top + 4}h74v54h-74Z", "#FFE39A", 1.5)
    yield stroke(f"M{left + 42} {top + 31}{CAPITALS[capital]}", "#FFF3CE", 6)
    for n, y in enumerate(lines):
        yield stroke(line(words, left + (96 if n < 2 else 0), right, y, justified), ink, 1.7, 0.17)


def history():
    yield from book("#9C3229", "#6B201A")
    for side, (left, right) in enumerate(COLUMNS):
        yield stroke("".join(f"M{left - 8} {y + 3}H{right + 8}" for y in LINES), "#A9703F", 0.8, 0.3)
        yield stroke(f"M{left - 8} 30V366M{left - 12} 30V366M{right + 8} 30V366", "#CA4A3A", 0.9, 0.4)
        yield from column(side, LINES, "OS"[side], "#6E4527", "#CA4A3A")
        vine = range(left, right - 30, 44)
        yield stroke(f"M{left} 358" + "q11-9 22 0t22 0" * len(vine), "#5FA83A", 1.5, 0.5)
        yield fill("".join(oval(x + 11, 361, 5, 2.5) + oval(x + 33, 355, 5, 2.5) for x in vine), "#CA4A3A", 0.5)


def star(x, y, size):
    return f"M{x} {y - size}q0 {size} {2 * size} {size}q{-2 * size} 0 {-2 * size} {size}q0 {-size} {-2 * size} {-size}" \
           f"q{2 * size} 0 {2 * size} {-size}Z"


def mythology():
    yield from book("#2C5FA3", "#1D3F6E")
    dice = random.Random("stars")
    rim = lambda degrees, share: (round(FOLD + 340 * share * math.cos(math.radians(degrees))),
                                  round(236 + 116 * share * math.sin(math.radians(degrees))))
    ray = lambda degrees, inner, outer: "M%d %dL%d %d" % (*rim(degrees, inner), *rim(degrees, outer))
    yield fill(oval(FOLD, 236, 340, 116) + oval(FOLD, 236, 306, 104), "#3E7FD0", 0.16)
    yield stroke("".join(oval(FOLD, 236, round(340 * share), round(116 * share)) for share in (1, 0.9, 0.6, 0.25))
                 + "".join(ray(a, 0.9 if a % 30 else 0.25, 1) for a in range(0, 360, 10)), "#2C5FA3", 1, 0.28)
    for degrees in range(15, 360, 45):
        x, y = rim(degrees, dice.uniform(0.5, 0.72))
        stars = [(x - 48 + 24 * n + dice.randint(-8, 8), y + dice.randint(-17, 17)) for n in range(5)]
        yield stroke("M" + "L".join("%d %d" % place for place in stars), "#2C5FA3", 1.3, 0.4)
        yield fill("".join(star(*place, dice.randint(3, 5)) for place in stars), "#D99A1E", 0.75)
    for side, (left, right) in enumerate(COLUMNS):
        yield from column(side, (62, 94), "ON"[side], "#2C5FA3", "#3E7FD0")
        yield stroke(f"M{left - 30} 364" + "q12 0 16-7t12-2q-9 2-5 6t11 3" * 12, "#3E7FD0", 1.6, 0.5)


def literature():
    yield from book("#437D27", "#2B5217")
    for side, (left, right) in enumerate(COLUMNS):
        middle = (left + right) // 2
        yield stroke(f"M{left - 14} 84H{right + 14}V354H{left - 14}ZM{left - 18} 81H{right + 18}V357H{left - 18}Z",
                     "#437D27", 0.9, 0.4)
        yield stroke(f"M{middle - 70} 64q24-14 50 0m40 0q26-14 50 0", "#437D27", 2, 0.5)
        yield fill(star(middle, 63, 7), "#437D27", 0.5)
        yield from column(side, LINES, "OE"[side], "#33405F", "#437D27", justified=True)
        yield stroke(written(["xiv", "xv"][side], middle - 14, 372), "#33405F", 1.5, 0.4)


for shelf in (history, mythology, literature):
    parts = "".join(f"  {part}\n" for part in shelf())
    (PRINTS / f"spread_{shelf.__name__}.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH * FINE:g}" height="{HEIGHT * FINE:g}" '
        f'viewBox="0 0 {WIDTH} {HEIGHT}">\n'
        f"  <!-- Written by content/sources/spreads.py -->\n{parts}</svg>\n")

"""Writes the scenes of the sample stages, and a first map where one is missing: python3 content/sources/stages.py

A stage's scene is a row of five open books, the sections, each 24 long and 15 deep.
A part of the stage fights two or three of them.
The same seeds give the same files. A map that exists belongs to the editors and is never touched.
"""
import csv
import json
import random
from pathlib import Path
from typing import NamedTuple

PACKAGES = Path(__file__).resolve().parents[1] / "packages"
SECTION, SECTIONS = 24, 5

# Monsters by the last digit of their id; a later stage knows more of them.
BLOT, SMUDGE, INKFANG, INKMOTH, SPATTER, REFILL, STOPPER = range(1, 8)
KNOWN_FROM = {BLOT: 1, SMUDGE: 1, INKMOTH: 2, INKFANG: 3, SPATTER: 4, REFILL: 5, STOPPER: 7}
RANGED = {INKMOTH, SPATTER, REFILL}
BARREL, SUPPLY_BOX = 9301, 9305
WALK, FALL, LEAP = 1, 2, 3

# Cells within a section. The camera closes in on the boss's.
FRONT = [(15, 7), (16, 4), (14, 11), (17, 6), (16, 12), (18, 4), (17, 10)]
BACK = [(18, 8), (19, 5), (19, 11), (20, 7), (20, 9)]
BOSS = (16, 9)
PROPS = [(11, 11), (12, 4), (20, 12)]


def unit(unit_id, section, x, z, **more):
    """Every member of the record, in the middle of its cell, as the editor writes it."""
    return {"ID": unit_id, "S": section, "PX": x + 0.5, "PZ": z + 0.5, "RY": 270, "DK": 0, "DD": 0, "DT": 0, "DH": 0,
            "FN": 0, "LO": False, "T": 0, "WN": 0, "PL": False, **more}


def guards(boss):
    """The kind and the id of those who follow a boss in the table of units."""
    with open(PACKAGES / "tables" / "unit.csv", encoding="utf-8") as table:
        models = {int(row[0]): row[13] for row in csv.reader(table)}
    kinds = {models[100 + kind]: kind for kind in KNOWN_FROM}
    return [(kinds[models[n]], n) for n in range(boss + 1, boss + 4) if n in models]


def monster(kind, unit_id, section, x, z, delay):
    entrance = {"DK": WALK, "DD": 3}
    if kind == INKMOTH:
        entrance = {"DK": FALL, "DD": 6}
    elif kind == INKFANG:
        entrance = {"DK": LEAP, "DD": 5, "DT": 0.7, "DH": 2}
    return unit(unit_id, section, x, z, **entrance, T=round(delay, 1))


def boss_with_guards(boss, count, section, start):
    places = {False: list(FRONT), True: list(BACK)}
    units = [unit(boss, section, start + BOSS[0], BOSS[1])]
    for n, (kind, unit_id) in enumerate(guards(boss)[:count]):
        x, z = places[kind in RANGED].pop(0)
        units.append(monster(kind, unit_id, section, start + x, z, 2 + 0.3 * n))
    return units


def troop(dice, stage, count, section, start):
    """So many monsters: fighters in front, the others behind, who come a little later."""
    kinds = [kind for kind, first in KNOWN_FROM.items() if first <= stage]
    shelf = 100 * ((stage + 4) // 5)
    places = {False: list(FRONT), True: list(BACK)}
    units = []
    for n in range(count):
        kind = dice.choice([k for k in kinds if places[k in RANGED] and (n > 0 or k not in RANGED)])
        if kind == REFILL:
            kinds.remove(REFILL)  # two would heal each other for ever
        x, z = places[kind in RANGED].pop(0)
        units.append(monster(kind, shelf + kind, section, start + x, z, 0.3 * n))
    return units


def layout(stage, part, challenge):
    number, boss, is_waves, parts = int(stage[0]), int(stage[3]), stage[17] == "1", int(stage[19])
    dice = random.Random(f"{number}/{part}/{challenge}")
    has_boss = challenge or part >= parts  # the one after the last is the completed stage, played again
    count = 3 if is_waves or (number > 2 and part > 1 and not has_boss) or part > (3 if challenge else parts) else 2
    first = 1 + (part - 1) % (SECTIONS + 1 - count)
    size = min(6, 4 + part // 3) if challenge else min(5, 2 + number // 4 + part // 3)

    units = []
    for n in range(count):
        start = SECTION * (first - 1 + (0 if is_waves else n))
        is_last = n == count - 1
        if has_boss and is_last:
            group = boss_with_guards(boss, size - 1, n + 1, start)
        else:
            group = troop(dice, number, size + is_last, n + 1, start)
        if not is_waves and number + part > 2 and dice.random() < 0.5:
            x, z = dice.choice(PROPS)
            group.append(unit(SUPPLY_BOX if has_boss and not is_last else BARREL, n + 1, start + x, z))
        units += [{**u, "S": 1, "WN": n} for u in group] if is_waves else group

    units.sort(key=lambda u: (u["S"], u["PZ"], u["PX"]))  # the editor's order: a replay counts the units by it
    head = {"WC": count, "S": 1, "SS": first, "ES": first if is_waves else first + count - 1, "CT": 0,
            "WT": 12 if is_waves else 10}
    record = {"S": head, "P": units, "A": [], "RL": [], "SL": [], "IL": [],
              "BFPX": SECTION * (first - 1) + 8.5, "BFPZ": 7.5, "RFPX": 0, "RFPZ": 0}
    return json.dumps(record, separators=(",", ":")) + "\n"


class Look(NamedTuple):
    """Lists of pictures are names with spaces between; "name*1.5" is half as large again."""
    sky: str
    horizon: str
    page: str
    far: str  # the last row, and its tint
    far_tint: str
    landmark: str  # what the stage is named after
    back: str  # stands round it
    front: str  # low, before the fight
    prints: list  # lie on the page of every section
    light: str = "#FFFFFF"
    far_count: int = 4


def flat(sprite, x, z, width, depth, color="#FFFFFF"):
    """A picture on the page, by the middle of its near edge."""
    return {"name": sprite, "position": [x, 0, z], "rotation": [90, 0, 0],
            "CardRenderer": {"sprite": sprite, "size": [width, depth], "edge": False, "color": color}}


INK, SEPIA = "#4B3F66", "#6E452766"
SHELVES = ["history", "mythology", "literature"]
MARGINS = {
    "history": [flat("compass_rose", 7.5, 13.6, 2.6, 2.8, SEPIA), flat("pointing_hand", 1.9, 6, 1.8, 1.3, SEPIA),
                flat("sea_beast", 20, 13.8, 3.2, 2.2, SEPIA)],
    "mythology": [flat("sea_beast", 3.6, 3, 3.2, 2.2, "#2C5FA377"), flat("compass_rose", 21.3, 2.6, 2.4, 2.6, "#2C5FA377")],
    "literature": [flat("pointing_hand", 1.6, 8, 1.5, 1.1, "#1B223366"), flat("sea_beast", 19.5, 13.8, 3, 2, "#1B223355")],
}
LOOKS = [
    Look("#7FA9DC", "#E3ECF2", "#F3E4C0", "far_hills*1.15", "#A9C98B", "torn_leaf*1.15",
         "town_wall tree_pine war_banner tent tree_pine map_easel*0.9", "tufts bush tufts",
         [flat("page_tear", 19.5, 7.5, 3.4, 10)]),
    Look("#6FA58F", "#E2EFCF", "#EAE6BC", "far_hills*1.15", "#5E9470", "dogear_tree*1.3",
         "dogear_tree tree_pine*1.3 dogear_tree*0.8 tree_round*1.2 dogear_tree war_banner*0.8", "bush tufts tufts",
         [flat("dog_ear", 21.3, 1.1, 3.9, 4.4)]),
    Look("#E9B872", "#FBEFD0", "#F5E3BA", "far_hills*1.15", "#D9BE72", "map_easel*1.5",
         "milestone signpost*1.2 fence tree_round*1.2 tent war_banner milestone", "fence*0.9 milestone*0.7 tufts",
         [flat("margin_road", 12, 2.6, 24, 2.4, "#FFFFFFCC")]),
    Look("#5F9BD3", "#DDEEF5", "#F0E6CA", "far_crags*1.1", "#9FB6D6", "ribbon_bridge*1.3",
         "boat town_wall war_banner gate rock", "boat*0.7 tufts rock",
         [flat("water", 12, 13.2, 24, 4.4), flat("ribbon_road", 12, 2.7, 24, 1.9)]),
    Look("#4D4870", "#D9B9C4", "#EAD9BE", "far_crags*1.1", "#7D7094", "ink_well*1.2",
         "town_wall tree_quill inkbottle war_banner tree_quill*1.2 gate", "inkbottle*0.8 ink_waves*0.7 rock",
         [flat("ink_stain", 14, 12.2, 8, 6, INK), flat("ink_stain", 4.5, 1.6, 4, 3, INK)]),
    Look("#10151F", "#33405F", "#BFC8DC", "far_crags*1.1", "#3D4A6E", "cave_mouth*1.25",
         "asterisk_rock marble_column asterisk_rock*1.3 rock*1.4 asterisk_rock*0.8", "asterisk_rock*0.5 rock",
         [flat("footnotes", 7, 2.4, 7, 3, "#1B223377")], "#D0D6F0"),
    Look("#6FB1E4", "#FBF3D5", "#E6EDE4", "far_hills*1.15", "#E6CB6A", "slate*1.3",
         "wheat*1.3 pencil wheat*1.1 temple*0.9 wheat*1.3 marble_column", "wheat*0.8 wheat*0.7 fence*0.8", []),
    Look("#9DB4D8", "#F4F6FA", "#F6F9FD", "far_crags*1.1", "#D5E2F5", "blank_leaf*1.2",
         "snow_pine snow_pine*1.3 marble_column snow_pine*0.8 blank_leaf*0.7 star_stick", "cloud*0.8 snow_pine*0.5",
         [flat("drift", 5, 9.5, 8, 5), flat("drift", 18, 2, 8, 4.5), flat("drift", 11, 12.5, 7, 4)]),
    Look("#3E7FD0", "#CFE6F2", "#E2EEF0", "far_hills*1.15", "#7FB5E0", "question_light*1.1",
         "sea_waves boat*1.3 sea_waves temple*0.9 marble_column sea_waves", "sea_waves*0.8",
         [flat("water", 12, 13.6, 24, 5), flat("question_bay", 9, 3.6, 4.4, 9.6, "#FFFFFFBB")]),
    Look("#1B2233", "#8A86A8", "#D3D7E4", "far_crags*1.1", "#565C7C", "black_keep*1.15",
         "black_bars marble_column black_bars moon_stick marble_column star_stick", "black_bars*0.8",
         [flat("struck_lines", 6.5, 9.5, 7, 4, "#1B172688"), flat("struck_lines", 18.5, 2.4, 7, 4, "#1B172688")]),
    Look("#4A3826", "#B89B6E", "#E9E1CC", "bookshelf*1.9", "#B09C88", "cobweb_books*1.6",
         "book_stairs street_lamp cobweb_books book_stairs*0.8 pencil", "book_stairs*0.45 cloud*0.6",
         [flat("drift", 5, 10.5, 6, 3.5, "#A79F9077"), flat("drift", 19, 2, 6, 3.5, "#A79F9077")], far_count=7),
    Look("#10151F", "#33405F", "#CDCBD0", "far_roofs", "#56628F", "hand_press*1.2",
         "street_lamp type_blocks moon_stick book_stairs*0.9 street_lamp type_blocks*1.2", "type_blocks*0.6 footlights",
         [flat("drift", x, 11, 6, 6, "#FFE39A77") for x in (5, 19)], "#DADCF2"),
    Look("#8E2F1E", "#F2A65A", "#F5DDB8", "far_roofs", "#8A4634", "burning_leaf*1.15",
         "flames stage_curtain*0.85 flames*1.3 book_stairs*0.9 burning_leaf*0.7 flames*0.8", "flames*0.5 flames*0.6",
         [flat("ink_stain", 5, 11.5, 6, 4.5, "#3A262099"), flat("drift", 20, 1.4, 6, 3, "#3A262099")]),
    Look("#5A3F77", "#F0B7A0", "#F6EBDD", "far_roofs", "#A583A6", "last_leaves*1.2",
         "stage_curtain street_lamp book_stairs street_lamp tree_quill", "footlights", []),
    Look("#15101F", "#6D5F8A", "#D5CDDC", "far_roofs", "#4B3F66", "great_bottle*1.25",
         "ink_waves*1.1 street_lamp stage_curtain*0.85 street_lamp ink_waves book_stairs*0.9", "ink_waves*0.6 inkbottle*0.7",
         [flat("ink_stain", 15, 12.5, 9, 5, INK), flat("ink_stain", 4, 1.8, 5, 4, INK)]),
]

# Pencils that topple across the road: section, seconds after its start.
PILLARS = {"stage_7": [(2, 5), (4, 4)], "stage_12": [(2, 9)]}


def directions(name):
    markers = [text({"name": "Pencil", "position": [SECTION * (section - 1) + 13, 0, 15.2], "rotation": [0, 90, 0],
                     "WorldStageDirectionObject": {"directionType": "PILLAR", "sectionNo": section, "delayTime": delay}})
               for section, delay in PILLARS.get(name, [])]
    if not markers:
        return ""
    return '  { "name": "Directions", "WorldStageDirectionManager": {}, "children": [\n    ' + ",\n    ".join(markers) + " ] },\n"


def card(picture, x, z, color, **more):
    sprite, _, scale = picture.partition("*")
    return {"name": sprite, "position": [round(x, 1), 0, round(z, 2)], "scale": float(scale or 1),
            "CardRenderer": {"sprite": sprite, "fold": 14, "color": color, **more}}


def row(dice, pictures, places, depth, color, **more):
    """The pictures in turn, so that no two alike stand together."""
    names = pictures.split()
    first = dice.randrange(len(names))
    return [card(names[(first + n) % len(names)], x + dice.uniform(-0.4, 0.4), dice.uniform(*depth), color, **more)
            for n, x in enumerate(places)]


def section(dice, shelf, look):
    """An open book with all that lies and stands on it."""
    stains = [flat("ink_stain", x + 0.5, z - size / 2 + 0.5, size, size, INK + "66")
              for (x, z), size in zip(dice.sample(FRONT + BACK, 3), (2.2, 1.6, 1.2))]
    prints = [flat("spread_" + shelf, SECTION / 2, -1.4, SECTION + 0.06, 21.4), *MARGINS[shelf], *look.prints, *stains]
    # Each lies a little above the one before it.
    prints = [{**p, "position": [p["position"][0], round(0.01 + 0.003 * n, 3), p["position"][2]]}
              for n, p in enumerate(prints)]
    middle = dice.choice([10.5, 13.5])
    beside = [x for step in (4, 6.5, 9, 11.5) for x in (middle - step, middle + step) if 1.4 < x < SECTION - 1.4]
    return [*prints,
            *row(dice, look.far, [SECTION * (n + 0.5) / look.far_count for n in range(look.far_count)], (17.6, 18.6),
                 look.far_tint, fold=0, edge=False),
            card(look.landmark, middle, 15.4, look.light),
            *row(dice, look.back, sorted(beside), (15.3, 16.8), look.light),
            *row(dice, look.front, [3, 7.5, 16.5, 21], (2, 2.3), look.light)]


def scene(name, shelf, look):
    dice = random.Random(name)
    # One more at each end: the camera sees beyond the section that is fought.
    strips = []
    for number in range(SECTIONS + 2):
        lines = ",\n".join("      " + text(thing) for thing in section(dice, shelf, look))
        strips.append(f'    {{ "name": "section_{number}", "position": [{SECTION * (number - 1)}, 0, 0], "children": [\n{lines} ] }}')

    def sheet(title, near, far, color):
        return text({"name": title, "position": [SECTION * SECTIONS // 2, 0, (near + far) / 2],
                     "PageRenderer": {"size": [SECTION * (SECTIONS + 3), far - near], "color": color, "lineSpacing": 0}})

    return ('{ "children": [\n  { "name": "SoundManager", "SoundManager": {} },\n'
            f'  {text({"name": "Sky", "StageSky": {"sky": look.sky, "horizon": look.horizon}})},\n'
            f'  {sheet("Ground", -1, 18.5, look.page)},\n  {sheet("Desk", -21, -1, "#4A3222")},\n{directions(name)}'
            f'  {{ "name": "{name}", "children": [\n' + ",\n".join(strips) + " ] } ] }\n")


def text(record):
    return json.dumps(record).replace("{", "{ ").replace("}", " }")


def main():
    maps = PACKAGES / "battle" / "map"
    maps.mkdir(exist_ok=True)
    with open(PACKAGES / "tables" / "stage_data.csv", encoding="utf-8") as table:
        for stage in csv.reader(table):
            layouts = {f"{part}": (part, False) for part in range(1, int(stage[19]) + 2)}
            layouts |= {f"challenge_{level}": (level, True) for level in range(1, 10)}
            for name, which in layouts.items():
                path = maps / f"{stage[0]}-{name}.json"
                if not path.exists():
                    path.write_text(layout(stage, *which))
    for n, look in enumerate(LOOKS):
        name = f"stage_{n + 1}"
        (PACKAGES / "battle" / "stages" / f"{name}.scene").write_text(scene(name, SHELVES[n // 5], look))


main()

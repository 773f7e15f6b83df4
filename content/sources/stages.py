"""Writes the scenes of the sample stages, and a first map where one is missing: python3 content/sources/stages.py

A stage's scene is a road of five sections, each 24 long and 15 deep; a part of the stage fights two or three of them.
The same seeds give the same files. A map that exists belongs to the editors and is never touched.
"""
import csv
import json
import random
from pathlib import Path

PACKAGES = Path(__file__).resolve().parents[1] / "packages"
SECTION, SECTIONS = 24, 5

# Monsters by the last digit of their id; a later stage knows more of them.
BLOT, SMUDGE, INKFANG, INKMOTH, SPATTER, REFILL, STOPPER = range(1, 8)
KNOWN_FROM = {BLOT: 1, SMUDGE: 1, INKMOTH: 2, INKFANG: 3, SPATTER: 4, REFILL: 5, STOPPER: 7}
RANGED = {INKMOTH, SPATTER, REFILL}
BARREL, SUPPLY_BOX = 9301, 9305
WALK, FALL, LEAP = 1, 2, 3

# Cells within a section. The camera closes in on the boss's.
FRONT = [(14, 7), (15, 4), (13, 9), (16, 6), (15, 12), (17, 3), (17, 9)]
BACK = [(18, 8), (19, 4), (19, 12), (20, 6), (20, 9)]
BOSS = (16, 10)
PROPS = [(11, 11), (12, 3), (17, 12)]


def unit(unit_id, section, x, z, **more):
    """Every member of the record, in the middle of its cell, as the editor writes it."""
    return {"ID": unit_id, "S": section, "PX": x + 0.5, "PZ": z + 0.5, "RY": 270, "DK": 0, "DD": 0, "DT": 0, "DH": 0,
            "FN": 0, "LO": False, "T": 0, "WN": 0, "PL": False, **more}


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
        entrance = {"DK": WALK, "DD": 3}
        if kind == INKMOTH:
            entrance = {"DK": FALL, "DD": 6}
        elif kind == INKFANG:
            entrance = {"DK": LEAP, "DD": 5, "DT": 0.7, "DH": 2}
        units.append(unit(shelf + kind, section, start + x, z, **entrance, T=round(0.3 * n, 1)))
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
            group = troop(dice, number, min(size - 1, 3), n + 1, start)
            group = [unit(boss, n + 1, start + BOSS[0], BOSS[1])] + [{**u, "T": u["T"] + 2} for u in group]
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
              "BFPX": SECTION * (first - 1) + 7.5, "BFPZ": 7.5, "RFPX": 0, "RFPZ": 0}
    return json.dumps(record, separators=(",", ":")) + "\n"


# Sky, horizon, page, its lines; what stands far behind; what lines the road.
PAGE, LINE = "#F3E9CF", "#CDBB8F"
LOOKS = {
    "stage_1": ("#8FA3C9", "#D3DBE9", PAGE, LINE, "mountain", "tree_pine tree_pine tree_quill bush signpost inkbottle"),
    "stage_2": ("#7FA08F", "#DCE8D2", PAGE, LINE, "mountain hill", "tree_pine tree_pine tree_round tree_round bush rock"),
    "stage_3": ("#8FA3C9", "#E8E4D4", PAGE, LINE, "hill hill mountain", "fence fence signpost tree_round pencil bush"),
    "stage_4": ("#6F9CC4", "#D9E8EE", "#E3EAE6", "#9FB9C8", "mountain", "gate fence boat rock rock tree_quill"),
    "stage_5": ("#4D4870", "#BDB3CC", PAGE, LINE, "mountain", "inkbottle inkbottle rock tree_quill tree_quill"),
    "stage_6": ("#1B2233", "#4A5A80", "#CFC6B4", "#A89F8C", "mountain", "rock rock rock signpost inkbottle"),
    "stage_7": ("#88B4D8", "#F3E9CF", PAGE, LINE, "hill", "pencil pencil pencil tent fence bush"),
    "stage_8": ("#B4C3DA", "#F4F6FA", "#FAFAF8", "#C9D2E0", "mountain", "tree_pine tree_pine tree_pine rock"),
    "stage_9": ("#4F8FCB", "#CFE6F2", "#DCE9EC", "#8FC3E8", "cloud", "boat boat rock rock fence"),
    "stage_10": ("#2A2F45", "#A5ABBF", PAGE, "#8C8778", "mountain", "gate fence fence inkbottle rock"),
    "stage_11": ("#6B553F", "#D8C39A", PAGE, LINE, "bookshelf", "bookshelf pencil inkbottle tree_quill"),
    "stage_12": ("#10151F", "#33405F", "#C9C3BC", "#A39C94", "bookshelf", "gate inkbottle pencil pencil"),
    "stage_13": ("#8E2F1E", "#F2A65A", "#F1D6AC", "#C77B43", "mountain", "tree_quill rock bookshelf gate inkbottle"),
    "stage_14": ("#5A3F77", "#F0B7A0", PAGE, LINE, "mountain", "gate tree_quill tree_quill tree_quill signpost"),
    "stage_15": ("#15101F", "#5D5570", "#BDB4C4", "#8F86A0", "mountain", "inkbottle inkbottle gate bookshelf rock"),
}


# Pencils that topple across the road: section, seconds after its start.
PILLARS = {"stage_7": [(2, 5), (4, 4)], "stage_12": [(2, 9)]}


def directions(name):
    markers = [text({"name": "Pencil", "position": [SECTION * (section - 1) + 13, 0, 15.2], "rotation": [0, 90, 0],
                     "WorldStageDirectionObject": {"directionType": "PILLAR", "sectionNo": section, "delayTime": delay}})
               for section, delay in PILLARS.get(name, [])]
    if not markers:
        return ""
    return '  { "name": "Directions", "WorldStageDirectionManager": {}, "children": [\n    ' + ",\n    ".join(markers) + " ] },\n"


def scene(name, sky, horizon, page, line, far, near):
    dice = random.Random(name)

    def row(sprites, count, depth, scales):
        step = SECTION / count
        for n in range(count):
            sprite = dice.choice(sprites.split())
            place = [round(step * (n + dice.uniform(0.15, 0.85)), 1), 0, round(dice.uniform(*depth), 1)]
            yield {"name": sprite, "position": place, "scale": round(dice.uniform(*scales), 1),
                   "CardRenderer": {"sprite": "scenery/" + sprite}}

    # One more at each end: the camera sees beyond the section that is fought.
    strips = []
    for number in range(SECTIONS + 2):
        cards = [*row(far, 5, (19.2, 20), (1.2, 1.7)), *row(near, 6, (15.5, 18.5), (0.9, 1.3))]
        lines = ",\n".join("      " + text(card) for card in cards)
        strips.append(f'    {{ "name": "section_{number}", "position": [{SECTION * (number - 1)}, 0, 0], "children": [\n{lines} ] }}')

    ground = {"name": "Ground", "position": [SECTION * SECTIONS // 2, 0, 3],
              "PageRenderer": {"size": [SECTION * (SECTIONS + 3), 34], "color": page, "line": line}}
    return ('{ "children": [\n  { "name": "SoundManager", "SoundManager": {} },\n'
            f'  {text({"name": "Sky", "StageSky": {"sky": sky, "horizon": horizon}})},\n  {text(ground)},\n{directions(name)}'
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
    for name, look in LOOKS.items():
        (PACKAGES / "battle" / "stages" / f"{name}.scene").write_text(scene(name, *look))


main()

"""The tunes, written down: one line a bar, one token a note.

A token is a note's name and its length in steps of the piece ('a5:2'); '.' is a rest; '+' joins notes.
"""
import random

from synth import box, loop, pitch, room, struck, wood

# Lobby: a waltz for somebody who dusts the shelves.
LOBBY = {
    "step": 0.52, "bar": 3,
    "melody": """
        c5 f5 a5        | c6:2 a5         | bb5 d6 bb5      | g5:3
        a5 f5 d5        | bb5:2 a5        | g5 e5 c5        | f5:3
        c5 f5 a5        | c6:2 d6         | d6 f6 d6        | c6:3
        bb5 g5 d6       | c6 bb5 e5       | f5 a5 c6        | f5:3
        f6:2 e6         | d6 a5:2         | d6:2 c6         | bb5 g5:2
        c6 bb5 a5       | g5 e5 g5        | a5:2 g5         | c5 d5 e5""",
    "chords": "f f bb c7 dm gm c7 f f f bb f gm c7 f f dm dm gm gm c7 c7 f c7",
    "comping": "b c c",
}

# Stages: pencils tapping, sleeves rolled up.
STAGE = {
    "step": 0.225, "bar": 8,
    "melody": """
        a4:2 d5:2 f5:2 e5 d5       | a5:4 f5:2 d5:2          | g5:2 e5:2 c5:2 e5 g5     | e5:6 .:2
        f5:2 d5:2 bb4:2 d5 f5      | a5:4 c6:2 a5:2          | bb5:2 a5 g5 f5:2 g5:2    | a5:2 e5:2 cs5:4
        d5 . d5 e5 f5:2 a5:2       | d6:4 a5:2 f5:2          | c6:2 g5:2 e5:2 g5 c6     | bb5:2 g5:4 .:2
        d6:3 c6 bb5:2 a5 g5        | a5:2 f5:2 c5:2 f5:2     | g5 a5 bb5 g5 e5:2 a5:2   | d5:4 .:4""",
    "chords": "dm dm c c bb f gm a7 dm dm c c7 bb f a7 dm",
    "comping": "b . c . b c . c",
    "taps": "x . o . x . o o",
}

# League: two sides march in.
LEAGUE = {
    "step": 0.25, "bar": 8,
    "melody": """
        d5:3 d5 g5:2 b5:2          | a5:3 g5 fs5:2 a5:2      | g5:2 b5:2 e6:2 d6 b5     | c6:4 .:4
        b5:3 b5 d6:2 b5:2          | a5:3 fs5 d5:2 fs5:2     | e5:2 g5:2 c6:2 b5 a5     | d5:2 fs5:2 a5:4
        d5:3 d5 g5:2 b5:2          | a5:3 g5 fs5:2 a5:2      | g5:2 b5:2 e6:2 g6:2      | e6:4 c6:4
        d6:3 b5 g5:2 b5:2          | c6:3 a5 fs5:2 a5:2      | b5:2 g5:2 a5:2 fs5:2     | g5:4 .:4""",
    "chords": "g d em c g d c d g d em c g d d g",
    "comping": "b . c c b . c .",
    "taps": "x . o o x . o .",
}

# Chain attack: short, and always about to arrive.
CHAIN = {
    "step": 0.17, "bar": 8,
    "melody": """
        e5 . b4 e5 . g5 fs5 e5     | e5 . b4 e5 . a5 g5 fs5  | g5 . e5 g5 . b5 a5 g5    | fs5:2 b5:2 ds5:4
        e5 . b4 e5 . g5 fs5 e5     | a5 . e5 a5 . c6 b5 a5   | b5 . g5 b5 . e6 d6 b5    | b5:2 a5:2 fs5:2 ds5:2""",
    "chords": "em em c b7 em am em b7",
    "comping": "b c b c b c b c",
    "taps": "x o o x o o x o",
}

PIECES = {"BGM_UI_Stereo": LOBBY, "BGM_War": STAGE, "BGM_League": LEAGUE, "BGM_Chain": CHAIN}

# Bass note first, then the notes above it.
CHORDS = {
    "f": "f3 a3 c4", "bb": "bb2 f3 d4", "c": "c3 g3 e4", "c7": "c3 bb3 e4", "dm": "d3 a3 f4", "gm": "g3 bb3 d4",
    "a7": "a2 g3 cs4", "g": "g2 d4 b3", "d": "d3 a3 fs4", "em": "e3 g3 b3", "am": "a2 e4 c4", "b7": "b2 a3 ds4",
}


def strings(name):
    """A plucked string, soft, to stand behind the comb."""
    f = pitch(name)
    return struck([(f, 1, 0.16), (2 * f, 0.4, 0.09), (3 * f, 0.16, 0.05)], 0.9, 0.004)


def events(piece):
    """All notes as (time in steps, instrument, note, level)."""
    at = 0
    for token in piece["melody"].replace("|", " ").split():
        names, _, length = token.partition(":")
        if names != ".":
            accent = 0.5 if at % piece["bar"] == 0 else 0.42
            yield from ((at, box, name, accent) for name in names.split("+"))
        at += int(length or 1)
    for bar, chord in enumerate(piece["chords"].split()):
        bass, *above = CHORDS[chord].split()
        for step, mark in enumerate(piece["comping"].split()):
            if mark == "b":
                yield bar * piece["bar"] + step, strings, bass, 0.30
            elif mark == "c":
                yield from ((bar * piece["bar"] + step, strings, name, 0.13) for name in above)
        for step, mark in enumerate(piece.get("taps", "").split()):
            if mark != ".":
                yield bar * piece["bar"] + step, wood, 340 if mark == "x" else 900, 0.16 if mark == "x" else 0.07


def play(piece):
    dice = random.Random(7)
    steps = piece["bar"] * len(piece["chords"].split())
    ready = {}
    layers = []
    for at, instrument, note, level in events(piece):
        if (instrument, note) not in ready:
            ready[instrument, note] = instrument(note)
        late = dice.uniform(0, 0.006)  # nobody's fingers are exact
        layers.append((at * piece["step"] + late, level * dice.uniform(0.88, 1), ready[instrument, note]))
    tune = loop(steps * piece["step"], *layers)
    return room(tune + tune)[len(tune):]

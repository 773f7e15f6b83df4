"""The tunes, written down: one line a bar or four, one token a note.

A token is a note's name and its length in steps of the piece ('a5:2'); '.' is a rest; '+' joins notes.

A piece has themes, and a form: which theme is played when, by whom, over what, and at which pace. So a tune comes back
in other clothes, and a minute and a half passes before anything is heard twice. Their levels make the parts about
equally loud.
"""
import random

from synth import comb, count, loop, pitch, reed, room, rubber, string, swish, thud, whistle, wood

# Lobby: a waltz for somebody who dusts the shelves.
LOBBY = {
    "step": 0.52, "bar": 3,
    "themes": {
        # Somebody opens the door, looks about, and hums the beginning.
        "opening": ("""
        c5:3            | f5 a5:2         | c6:3            | a5:3
        bb5 a5 g5       | d6:2 c6         | a5 g5 e5        | f5:2 .""",
                    "f f f dm gm bb c7 f"),
        "a": ("""
        c5 f5 a5        | c6:2 a5         | bb5 d6 bb5      | g5:3
        a5 f5 d5        | bb5:2 a5        | g5 e5 c5        | f5:3
        c5 f5 a5        | c6:2 d6         | d6 f6 d6        | c6:3
        bb5 g5 d6       | c6 bb5 e5       | f5 a5 c6        | f5:3
        f6:2 e6         | d6 a5:2         | d6:2 c6         | bb5 g5:2
        c6 bb5 a5       | g5 e5 g5        | a5:2 g5         | c5 d5 e5""",
              "f f bb c7 dm gm c7 f f f bb f gm c7 f f dm dm gm gm c7 c7 f c7"),
        # A thought in between, while the duster rests.
        "b": ("""
        d5:2 f5         | bb5:2 f5        | a5:3            | c5:2 f5
        g5:2 bb5        | d6:2 bb5        | c6 bb5 g5       | a5:3
        d6:2 c6         | bb5:2 f5        | c6:2 a5         | a5:2 f5
        bb5:2 g5        | e5 g5 bb5       | a5:3            | bb5 g5 e5""",
              "bb bb f f gm gm c7 f bb bb am dm gm c7 f c7"),
    },
    "form": [
        {"theme": "opening", "tune": "box", "comping": "b . .", "pace": 1.35, "level": 1.1},
        {"theme": "a", "tune": "box", "comping": "b c c", "level": 0.98},
        {"theme": "b", "tune": "whistle", "under": "box", "comping": "b . c", "pad": 0.8, "level": 0.84},
        {"theme": "a", "tune": "box", "under": "reed", "comping": "b c c", "taps": ". s s", "pad": 0.5, "level": 1.07},
    ],
}

# Stages: pencils tapping, sleeves rolled up.
STAGE = {
    "step": 0.235, "bar": 8,
    "themes": {
        "a": ("""
        a4:2 d5:2 f5:2 e5 d5       | a5:4 f5:2 d5:2          | g5:2 e5:2 c5:2 e5 g5     | e5:6 .:2
        f5:2 d5:2 bb4:2 d5 f5      | a5:4 c6:2 a5:2          | bb5:2 a5 g5 f5:2 g5:2    | a5:2 e5:2 cs5:4
        d5 . d5 e5 f5:2 a5:2       | d6:4 a5:2 f5:2          | c6:2 g5:2 e5:2 g5 c6     | bb5:2 g5:4 .:2
        d6:3 c6 bb5:2 a5 g5        | a5:2 f5:2 c5:2 f5:2     | g5 a5 bb5 g5 e5:2 a5:2   | d5:4 .:4""",
              "dm dm c c bb f gm a7 dm dm c c7 bb f a7 dm"),
        # The sun comes out over the page.
        "b": ("""
        c6:3 a5 f5:4               | g5:3 e5 c5:4            | f5:2 a5:2 d6:4           | c6:4 a5:2 e5:2
        d6:3 bb5 f5:4              | c6:3 a5 f5:4            | g5:2 bb5:2 d6:2 bb5:2    | a5:4 cs6:4
        c6:3 a5 f5:2 a5:2          | g5:3 c6 e6:4            | d6:2 a5:2 f5:4           | e5:2 a5:2 c6:4
        bb5:2 d6:2 f6:4            | e6:2 c6:2 bb5:2 g5:2    | a5:2 f5:2 d5:4           | e5:2 cs5:2 a4:2 .:2""",
              "f c dm am bb f gm a7 f c dm am bb c7 dm a7"),
    },
    "form": [
        {"theme": "a", "tune": "box", "comping": "b . c . b c . c", "taps": "x . o . x . o o", "level": 1.02},
        {"theme": "a", "tune": "box", "under": "whistle", "comping": "b . c b b c . c", "taps": "k s o s x s o o",
         "pad": 0.5, "level": 0.97},
        {"theme": "b", "tune": "whistle", "under": "string", "comping": "b . c c . c c .", "taps": "k . s . x . s o",
         "pad": 1, "level": 0.95},
    ],
}

# League: two sides march in.
LEAGUE = {
    "step": 0.25, "bar": 8,
    "themes": {
        "a": ("""
        d5:3 d5 g5:2 b5:2          | a5:3 g5 fs5:2 a5:2      | g5:2 b5:2 e6:2 d6 b5     | c6:4 .:4
        b5:3 b5 d6:2 b5:2          | a5:3 fs5 d5:2 fs5:2     | e5:2 g5:2 c6:2 b5 a5     | d5:2 fs5:2 a5:4
        d5:3 d5 g5:2 b5:2          | a5:3 g5 fs5:2 a5:2      | g5:2 b5:2 e6:2 g6:2      | e6:4 c6:4
        d6:3 b5 g5:2 b5:2          | c6:3 a5 fs5:2 a5:2      | b5:2 g5:2 a5:2 fs5:2     | g5:4 .:4""",
              "g d em c g d c d g d em c g d d g"),
        # The other side has a march, too.
        "b": ("""
        e5:3 e5 g5:2 b5:2          | b5:4 g5:4               | c6:3 g5 e5:4             | a5:2 c6:2 e6:4
        d6:3 b5 g5:2 b5:2          | a5:4 fs5:4              | g5:2 b5:2 e6:2 b5:2      | ds6:4 b5:4
        e6:3 b5 g5:4               | e6:3 c6 g5:4            | c6:2 e6:2 a5:4           | b5:2 g5:2 e5:4
        g5:2 c6:2 e6:4             | fs5:2 a5:2 d6:4         | b5:2 d6:2 g6:4           | fs6:2 d6:2 a5:2 fs5:2""",
              "em em c am g d em b7 em c am em c d g d"),
    },
    "form": [
        {"theme": "a", "tune": "box", "under": "string", "comping": "b . c c b . c .", "taps": "k . o o x . o .",
         "level": 1.1},
        {"theme": "b", "tune": "reed", "under": "string", "comping": "b . c . b . c c", "taps": "k . s . k s s s",
         "pad": 0.7, "level": 1.02},
        {"theme": "a", "tune": "whistle", "under": "box", "comping": "b . c c b c c .", "taps": "k s o o x s o s",
         "pad": 0.7},
    ],
}

# Chain attack: short, and always about to arrive.
CHAIN = {
    "step": 0.17, "bar": 8,
    "themes": {
        "a": ("""
        e5 . b4 e5 . g5 fs5 e5     | e5 . b4 e5 . a5 g5 fs5  | g5 . e5 g5 . b5 a5 g5    | fs5:2 b5:2 ds5:4
        e5 . b4 e5 . g5 fs5 e5     | a5 . e5 a5 . c6 b5 a5   | b5 . g5 b5 . e6 d6 b5    | b5:2 a5:2 fs5:2 ds5:2""",
              "em em c b7 em am em b7"),
        "b": ("""
        e5 . g5 c6 . e6 d6 c6      | d5 . fs5 a5 . d6 c6 a5  | b5 . g5 b5 . e6 d6 b5    | g5:2 b5:2 e6:4
        c6 . a5 c6 . e6 c6 a5      | b5 . fs5 b5 . ds6 b5 a5 | e6 . b5 g5 . b5 e6 g6    | fs6:2 ds6:2 b5:2 a5:2""",
              "c d em em am b7 em b7"),
    },
    "form": [
        {"theme": "a", "tune": "box", "under": "string", "comping": "b c . c b c . c", "taps": "k o o x o o x o",
         "bass": 0.7},
        {"theme": "b", "tune": "box", "under": "whistle", "comping": "b c . c b c . c", "taps": "k s o x s o x s",
         "pad": 0.8, "level": 1.1, "bass": 0.7},
    ],
}

PIECES = {"BGM_UI_Stereo": LOBBY, "BGM_War": STAGE, "BGM_League": LEAGUE, "BGM_Chain": CHAIN}

# Bass note first, then the notes above it.
CHORDS = {
    "f": "f3 a3 c4", "bb": "bb2 f3 d4", "c": "c3 g3 e4", "c7": "c3 bb3 e4", "dm": "d3 a3 f4", "gm": "g3 bb3 d4",
    "a7": "a2 g3 cs4", "g": "g2 d4 b3", "d": "d3 a3 fs4", "em": "e3 g3 b3", "am": "a2 e4 c4", "b7": "b2 a3 ds4",
}

# Who plays: instrument, level, and where it sits, from -1 on the left to 1 on the right.
PLAYERS = {
    "box": (comb, 0.44, 0.15), "whistle": (whistle, 0.30, -0.2), "reed": (reed, 0.32, -0.35),
    "string": (string, 0.30, 0.4),
    "bass": (rubber, 0.25, 0), "low chord": (string, 0.15, 0.5), "high chord": (string, 0.15, -0.5),
    "low pad": (reed, 0.07, -0.5), "high pad": (reed, 0.07, 0.5),
    # Taps, which have no pitch.
    "x": (lambda _: wood(340), 0.45, -0.3), "o": (lambda _: wood(900), 0.22, 0.45),
    "s": (lambda _: swish(0.09, 2200, 7500, random.Random(3), 0.25), 0.34, 0.6),
    "k": (lambda _: thud(62, 0.3), 0.34, 0),
}
HELD = (whistle, reed)  # they sound for as long as the note is written
PHRASE = (0.86, 0.95, 1.06, 0.92)  # four bars, the third of them the loudest


def accent(step, bar):
    """The beats that a foot would tap are louder."""
    if step == 0:
        return 1
    if bar % 2 == 0 and step == bar // 2:
        return 0.82
    return 0.7 if step % 2 == 0 or bar == 3 else 0.58


def below(name, chord):
    """The chord's note that a second voice takes: the nearest at least a third below."""
    tones = (pitch(tone) * 2 ** octave for tone in CHORDS[chord].split() for octave in range(4))
    return max(tone for tone in tones if tone < pitch(name) / 1.17)


def tune(part, melody, chords, bar):
    """The melody, and a second voice under its longer notes."""
    at = 0
    for token in melody.replace("|", " ").split():
        name, _, steps = token.partition(":")
        steps = int(steps or 1)
        if name != ".":
            level = PHRASE[at // bar % 4] * accent(at % bar, bar)
            yield at, steps, part["tune"], pitch(name), level
            if "under" in part and steps > 1:
                yield at, steps, part["under"], below(name, chords[at // bar]), 0.6 * level
        at += steps
    assert at == len(chords) * bar, f"{at} steps of melody over {len(chords)} bars"


def ground(part, chords, bar):
    """Bass, chords and taps."""
    for start, chord in zip(range(0, len(chords) * bar, bar), chords):
        bass, low, high = map(pitch, CHORDS[chord].split())
        for step, mark in enumerate(part["comping"].split()):
            if mark == "b":
                yield start + step, 1, "bass", bass, part.get("bass", 1) * accent(step, bar)
            elif mark == "c":
                yield start + step, 1, "low chord", low, accent(step, bar)
                yield start + step, 1, "high chord", high, accent(step, bar)
        if "pad" in part:
            yield start, bar, "low pad", low, part["pad"]
            yield start, bar, "high pad", high, part["pad"]
        for step, mark in enumerate(part.get("taps", "").split()):
            if mark != ".":
                yield start + step, 1, mark, None, 0.7 + 0.3 * accent(step, bar)


def seconds_of(piece, part):
    """For a step, and for the whole part."""
    step = piece["step"] * part.get("pace", 1)
    return step, len(piece["themes"][part["theme"]][1].split()) * piece["bar"] * step


def events(piece):
    """All notes, each as (when it begins, its length, player, pitch, level), in seconds."""
    begin, bar = 0, piece["bar"]
    for part in piece["form"]:
        step, length = seconds_of(piece, part)
        melody, chords = piece["themes"][part["theme"]]
        chords = chords.split()
        for at, steps, player, note, level in (*tune(part, melody, chords, bar), *ground(part, chords, bar)):
            yield begin + at * step, steps * step, player, note, level * part.get("level", 1)
        begin += length


def play(piece):
    """What the left ear hears, and the right."""
    dice = random.Random(7)
    waves = {}
    ears = [], []
    for at, seconds, player, note, level in events(piece):
        instrument, loud, place = PLAYERS[player]
        length = (seconds,) if instrument in HELD else ()
        wave = instrument, note, length
        if wave not in waves:
            waves[wave] = instrument(note, *length)
        start = at + dice.uniform(0, 0.012)  # nobody's fingers are exact
        level *= loud * dice.uniform(0.85, 1)
        for ear, side in zip(ears, (-1, 1)):
            ear.append((start, level * (1 + 0.6 * side * place), waves[wave]))
    whole = sum(seconds_of(piece, part)[1] for part in piece["form"])
    # The room is a little larger on the right. It already rings with the end when the piece goes round.
    return [echoing(loop(whole, *ear), size) for ear, size in zip(ears, (1, 1.13))]


def echoing(wave, size):
    tail = count(2)
    return room(wave[-tail:] + wave, 0.2, size)[tail:]

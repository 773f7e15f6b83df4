"""The instruments: everything here is paper, wood, pencil, a music box or a voice.

A wave is a list of floats at RATE samples a second. Each instrument returns one; `mix` lays them over each other.
"""
import math
import random

RATE = 32000


def count(seconds):
    return int(seconds * RATE)


def mix(*layers):
    """Each layer is (start in seconds, level, wave)."""
    length = max(count(start) + len(wave) for start, _, wave in layers)
    out = [0.0] * length
    for start, level, wave in layers:
        at = count(start)
        out[at:at + len(wave)] = [a + level * b for a, b in zip(out[at:], wave)]
    return out


def loop(seconds, *layers):
    """The same, but what rings past the end sounds at the beginning: played again and again, it has no seam."""
    length = count(seconds)
    out = [0.0] * length
    for start, level, wave in layers:
        at = count(start) % length
        while wave:
            part = wave[:length - at]
            out[at:at + len(part)] = [a + level * b for a, b in zip(out[at:], part)]
            wave, at = wave[length - at:], 0
    return out


def played(wave, speed):
    """Quicker and higher, or slower and lower."""
    out = []
    for i in range(int((len(wave) - 1) / speed)):
        before, share = int(i * speed), i * speed % 1
        out.append((1 - share) * wave[before] + share * wave[before + 1])
    return out


def pitch(name):
    """'c4' is middle C; 's' raises and 'b' lowers by a half tone: 'cs4', 'bb4'."""
    steps = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}[name[0]]
    steps += {"s": 1, "b": -1, "": 0}[name[1:-1]]
    return 440 * 2 ** ((steps - 9) / 12 + int(name[-1]) - 4)


def struck(partials, seconds, attack=0.002):
    """Whatever rings after a blow: partials of (frequency, level, seconds to fall by half)."""
    length = count(seconds)
    out = [0.0] * length
    for frequency, level, half in partials:
        if frequency > RATE * 0.45:
            continue
        decay = 0.5 ** (1 / (half * RATE))
        turn = 2 * math.pi * frequency / RATE
        back1, back2 = 2 * decay * math.cos(turn), -decay * decay
        last, now = 0.0, level * math.sin(turn)
        for i in range(length):
            out[i] += last
            last, now = now, back1 * now + back2 * last
    rise = count(attack)
    fall = min(count(0.03), length // 2)
    for i in range(rise):
        out[i] *= i / rise
    for i in range(fall):
        out[-1 - i] *= i / fall
    return out


def box(name, seconds=1.5):
    """A tooth of the music box's comb."""
    f = pitch(name) if isinstance(name, str) else name
    ring = 0.32 * (440 / f) ** 0.4
    return struck([(f, 1, ring), (2.003 * f, 0.16, ring * 0.5), (3.01 * f, 0.05, ring * 0.3), (5.4 * f, 0.10, 0.018)],
                  seconds)


def comb(f, seconds=1.5):
    """The music box from near by, for tunes: its ticks are heard, too."""
    ring = 0.32 * (440 / f) ** 0.4
    return struck([(f, 1, ring), (2.003 * f, 0.22, ring * 0.55), (3.01 * f, 0.16, ring * 0.4), (5.4 * f, 0.2, 0.03)],
                  seconds)


def string(f, seconds=0.9):
    """A plucked thread, soft, to stand behind the comb."""
    return struck([(f, 1, 0.20), (2 * f, 0.45, 0.11), (3 * f, 0.2, 0.06), (4 * f, 0.08, 0.04)], seconds, 0.004)


def rubber(f, seconds=1.1):
    """A rubber band over a matchbox: the bass. Its overtones carry it through small speakers."""
    return struck([(f, 1, 0.24), (2 * f, 0.7, 0.15), (3 * f, 0.35, 0.09), (4 * f, 0.15, 0.05), (7.1 * f, 0.08, 0.01)],
                  seconds, 0.003)


def held(f, seconds, weights, attack, release, wobble, breath=0.0):
    """A tone that lasts, of the given overtones; it trembles once it stands."""
    size = 1024
    table = [sum(w * math.sin(2 * math.pi * k * i / size) for k, w in enumerate(weights, 1)) for i in range(size)]
    loudest = max(map(abs, table))
    dice = random.Random(int(f))
    length, phase, air, out = count(seconds + release), 0.0, 0.0, []
    for i in range(length):
        t = i / RATE
        tremble = wobble * min(1, t / 0.4) * math.sin(33 * t)
        phase += f * (1 + tremble) * size / RATE
        air += 0.3 * (dice.uniform(-1, 1) - air)
        shape = min(1, t / attack) * min(1, (seconds + release - t) / release)
        out.append((table[int(phase) % size] / loudest + breath * air) * shape)
    return out


def whistle(f, seconds):
    """Somebody whistles over a rolled sheet."""
    return held(f, seconds, (1, 0.22, 0.10, 0.03), 0.035, 0.12, 0.004, 0.04)


def reed(f, seconds):
    """A mouth organ of comb and paper. High notes have softer overtones, or they would be shrill."""
    soft = min(1, 480 / f)
    weights = [weight * soft ** k for k, weight in enumerate((1, 0.55, 0.42, 0.24, 0.16, 0.09, 0.05))]
    return held(f, seconds, weights, 0.06, 0.16, 0.0025)


def wood(f, seconds=0.16):
    return struck([(f, 1, 0.016), (2.76 * f, 0.45, 0.007), (5.2 * f, 0.2, 0.003)], seconds, 0.0006)


def metal(f, seconds=0.5):
    return struck([(f, 1, 0.06), (1.51 * f, 0.7, 0.05), (2.32 * f, 0.5, 0.04), (3.17 * f, 0.3, 0.02)], seconds, 0.0006)


def thud(f, seconds=0.25):
    """A low knock whose pitch falls, as of a book put down."""
    out, phase = [], 0.0
    for i in range(count(seconds)):
        t = i / RATE
        phase += 2 * math.pi * f * (1 + 1.2 * math.exp(-t * 45)) / RATE
        out.append(math.sin(phase) * math.exp(-t * 16) * min(1, t * 700))
    return faded(out)


def faded(wave, seconds=0.02):
    length = min(count(seconds), len(wave))
    for i in range(length):
        wave[-1 - i] *= i / length
    return wave


def band(wave, low, high):
    """Keeps what lies between two frequencies, gently."""
    a = 1 - math.exp(-2 * math.pi * high / RATE)
    b = 1 - math.exp(-2 * math.pi * low / RATE)
    first = second = floor1 = floor2 = 0.0
    out = []
    for x in wave:
        first += a * (x - first)
        second += a * (first - second)
        floor1 += b * (second - floor1)
        floor2 += b * (second - floor1 - floor2)
        out.append(second - floor1 - floor2)
    return out


def noise(seconds, dice):
    return [dice.uniform(-1, 1) for _ in range(count(seconds))]


def swish(seconds, low, high, dice, peak=0.4):
    """A sheet moved through the air, loudest at `peak` of its way."""
    wave = band(noise(seconds, dice), low, high)
    length = len(wave)
    rise = max(1, int(length * peak))
    return [x * (math.sin(math.pi / 2 * (i / rise if i < rise else (length - i) / (length - rise))) ** 2)
            for i, x in enumerate(wave)]


def crumple(seconds, dice, density=90):
    """Paper folded or torn: many small cracks."""
    out = [0.0] * count(seconds + 0.05)
    for _ in range(int(seconds * density)):
        at = count(dice.uniform(0, 1) ** 1.2 * seconds)
        level, half = dice.uniform(0.2, 1) ** 2, dice.uniform(0.0008, 0.005) * RATE
        for i in range(min(int(half * 6), len(out) - at)):
            out[at + i] += dice.uniform(-1, 1) * level * 0.5 ** (i / half)
    return faded(band(out, 900, 7000))


def scratch(seconds, dice, strokes=9):
    """Pencil on paper, in strokes a second."""
    wave = band(noise(seconds, dice), 1800, 5200)
    pressure = [dice.uniform(0.5, 1) for _ in range(int(seconds * strokes) + 2)]
    out = []
    for i, x in enumerate(wave):
        stroke = i / RATE * strokes
        out.append(x * pressure[int(stroke)] * math.sin(math.pi * (stroke % 1)) ** 1.5)
    return out


VOWELS = {"a": (750, 1200), "e": (480, 1900), "i": (300, 2200), "o": (480, 850), "u": (330, 700)}


def sing(f, vowel, seconds, bend=0.0, breath=0.04, wobble=0.0, dice=random):
    """One syllable of a little voice; `bend` is the change of pitch on the way, in half tones."""
    formants = VOWELS[vowel]
    weights = []
    for k in range(1, 13):
        near = sum(math.exp(-((k * f - formant) / 260) ** 2) for formant in formants)
        weights.append((0.12 + near) / k ** 0.8 if k * f < 4500 else 0)
    size = 512
    table = [sum(w * math.sin(2 * math.pi * k * i / size) for k, w in enumerate(weights, 1)) for i in range(size)]
    loudest = max(map(abs, table))
    length, phase, air, out = count(seconds), 0.0, 0.0, []
    for i in range(length):
        way = i / length
        f_now = f * 2 ** ((bend * way + wobble * math.sin(40 * i / RATE)) / 12)
        phase += f_now * size / RATE
        air += 0.2 * (dice.uniform(-1, 1) - air)
        shape = min(1, way * 9) * min(1, (1 - way) * 3.5)
        out.append((table[int(phase) % size] / loudest + breath * 3 * air) * shape)
    return out


def room(wave, wet=0.16, size=1.0):
    """A small room: four echoes that feed themselves."""
    out = list(wave)
    for delay, keep in ((0.0297, 0.72), (0.0371, 0.70), (0.0411, 0.68), (0.0437, 0.66)):
        step, soft = count(delay * size), 0.0
        line = [0.0] * step
        for i, x in enumerate(wave):
            back = line[i % step]
            soft += 0.45 * (back - soft)
            line[i % step] = x + keep * soft
            out[i] += wet * back
    return out

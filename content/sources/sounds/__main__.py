"""Makes the game's sounds anew: python3 content/sources/sounds [PART OF A PATH...]

Needs oggenc (package vorbis-tools). The dice fall the same way in every run.
"""
import array
import io
import math
import pathlib
import random
import shutil
import subprocess
import sys
import wave

import effects
import music
from synth import RATE, band, count, faded, mix

CONTENT = pathlib.Path(__file__).resolve().parents[2]
# Heard in the start scene, before there are packages.
BUILTIN = {"UISound/button_touch", "UISound/button_normal", "BackGroundSound/BGM_UI_Stereo"}
LOUDNESS = 0.085  # in the range that a phone plays
# Effects come several at once; music never plays at its full volume.
EFFECT_PEAK, MUSIC_PEAK = 0.7, 0.9


def loudness(samples):
    heard = band(samples, 250, 7000)
    return math.sqrt(sum(x * x for x in heard) / len(heard))


def loudest(samples):
    """An effect is as loud as its loudest eighth of a second."""
    heard = band(samples, 250, 7000)
    size = count(0.125)
    return max(math.sqrt(sum(x * x for x in heard[i:i + size]) / size) for i in range(0, len(heard), size // 2))


def levelled(path, ears, loud, peak):
    """What is `loud` now, at the loudness that its path should have, if no peak forbids it."""
    share = next((share for start, share in effects.SHARES.items() if path.startswith(start)), 1)
    gain = min(LOUDNESS * share / loud, peak / max(abs(x) for ear in ears for x in ear))
    return [[gain * x for x in ear] for ear in ears]


def rounded(samples, peak):
    """Rare peaks bend under the limit, or the whole piece would have to be quieter."""
    knee = 0.7 * peak
    room = peak - knee
    return [x if abs(x) < knee else math.copysign(knee + room * math.tanh((abs(x) - knee) / room), x) for x in samples]


def trimmed(samples):
    """Without the silence at the end."""
    quiet = max(map(abs, samples)) / 700
    end = len(samples)
    while abs(samples[end - 1]) < quiet:
        end -= 1
    return faded(samples[:end])


def save(path, ears, quality=1):
    path.parent.mkdir(parents=True, exist_ok=True)
    plain = io.BytesIO()
    with wave.open(plain, "wb") as out:
        out.setnchannels(len(ears))
        out.setsampwidth(2)
        out.setframerate(RATE)
        out.writeframes(array.array("h", (round(32767 * x) for both in zip(*ears) for x in both)).tobytes())
    subprocess.run(["oggenc", "-Q", "-q", str(quality), "--discard-comments", "-s", "1", "-o", path, "-"],
                   input=plain.getvalue(), check=True)


def place(package, path):
    return CONTENT / ("builtin" if path in BUILTIN else f"packages/{package}") / f"{path}.ogg"


def main(wanted):
    if not shutil.which("oggenc"):
        sys.exit("Please install the package vorbis-tools.")

    def asked(path):
        return not wanted or any(part in path for part in wanted)

    for family in (effects.interface, effects.hits, effects.voices, effects.things):
        for path, layers in family(random.Random(family.__name__)).items():
            if asked(path):
                samples = mix(*layers) if path in effects.LOOPS else trimmed(mix(*layers))
                save(place("sounds", path), levelled(path, [samples], loudest(samples), EFFECT_PEAK))
    for name, piece in music.PIECES.items():
        path = f"BackGroundSound/{name}"
        if asked(path):
            left, right = music.play(piece)
            ears = levelled(path, [left, right], loudness(left + right), 2 * MUSIC_PEAK)
            save(place("music", path), [rounded(ear, MUSIC_PEAK) for ear in ears], quality=3)


if __name__ == "__main__":
    main(sys.argv[1:])

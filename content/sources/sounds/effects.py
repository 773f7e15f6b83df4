"""Every short sound of the game, by path: a few layers of the instruments in synth.py."""
import random

from music import CHAIN
from synth import band, box, count, crumple, loop, metal, mix, played, scratch, sing, struck, swish, thud, wood

# These run in a loop and keep their full length.
LOOPS = {"UISound/desc_sound", "UISound/desc_system_sound", "UISound/chain_chain", "EffectSound/destruction_crystal"}

# What is heard often or long stays in the background: its share of the usual loudness. Little sounds over the lobby's
# music, so that may be louder than a battle's.
SHARES = {
    "BackGroundSound/BGM_UI_Stereo": 1.35, "BackGroundSound/BGM_War": 0.95, "BackGroundSound/BGM_League": 0.77,
    "UISound/desc_": 0.35, "UISound/tutorial_keyboard": 0.4, "UISound/button_": 1.1, "UISound/chain_chain": 0.5,
    "UISound/skill_use": 0.4, "UISound/hit_critical": 0.6, "UISound/end_hero_": 0.6, "UISound/split": 0.5,
    "UISound/upgrade_failed": 0.7, "UISound/overclock_failed": 0.7, "EffectSound/destruction_crystal": 0.3,
    "HitSound/": 0.4, "GetHitSound/": 0.5, "ShoutSound/": 0.6, "SpeechSound_": 0.7, "CastingSound/": 0.7,
    "CheerSound/": 0.45, "DeathSound/": 0.75, "ComeSound/": 0.6,
}


def tune(notes, step=0.09, start=0.0, level=0.5, ring=1.2):
    """Notes one after the other; '+' joins those that sound together, '.' is a rest."""
    return [(start + i * step, level, box(name, ring))
            for i, group in enumerate(notes.split()) if group != "."
            for name in group.split("+")]


def knocks(*hits):
    """Wood, each as (start, frequency, level)."""
    return [(start, level, wood(frequency)) for start, frequency, level in hits]


def interface(dice):
    def page(start, level=0.6, seconds=0.22, low=900, high=5200, peak=0.4):
        return start, level, swish(seconds, low, high, dice, peak)

    def folds(start, seconds, level=1.1, density=180):
        return start, level, crumple(seconds, dice, density)

    tap = knocks((0, 620, 0.6))
    beat = CHAIN["step"]  # of the music that chain_chain goes with
    clips = {
        # Touch and choice
        "button_touch": tap,
        "button_normal": [*tap, (0.012, 0.35, box("c5", 0.5))],
        "button_hero": [page(0, 0.5, 0.12), *knocks((0.05, 480, 0.5)), (0.06, 0.35, box("a4", 0.6))],
        "goggle_click": knocks((0, 900, 0.5), (0.07, 1200, 0.5)),
        "smart_goggle": [*knocks((0, 900, 0.5)), *tune("b5 e6", 0.08, 0.05, 0.3, 0.7)],
        "notice": tune("e5 b5", 0.13, 0, 0.5, 1.0),
        "mod_mount": [*knocks((0, 1400, 0.4), (0.06, 700, 0.7)), (0.07, 0.25, box("d5", 0.5))],
        "item_mount": [(0, 0.18, metal(1700, 0.35)), *knocks((0.05, 520, 0.7))],
        # Writing: these two run in a loop while a text appears
        "desc_sound": [(0, 0.8, scratch(1.0, dice, 8))],
        "desc_system_sound": [(0, 1, loop(1.0, *knocks(*((i / 8, 1500 + 120 * (i % 3), 0.3 + 0.1 * (i % 2))
                                                        for i in range(8)))))],
        "tutorial_keyboard": [(0, 0.8, scratch(0.09, dice, 11))],
        "tutorial_hero_come": [page(0, 0.6, 0.3), *tune("g4 d5", 0.1, 0.16, 0.45)],
        "tutorial_hero_select": [*tap, *tune("c5 e5 g5", 0.07, 0.02, 0.4)],
        # Unpacking: a ball of paper, a chest, cards
        "ball_open_normal": [folds(0, 0.6), *tune("g5", 1, 0.55, 0.4)],
        "ball_open_super": [folds(0, 0.7), *tune("g5 b5 d6 g6", 0.075, 0.55, 0.4, 1.5)],
        "ball_screen_out": [page(0, 0.7, 0.4, 500, 3500, 0.25)],
        "box_open": [(0, 0.5, thud(120)), *knocks((0.03, 330, 0.6), (0.13, 420, 0.5)), *tune("d5 a5", 0.09, 0.2, 0.4)],
        "reward_out": [page(0, 0.7, 0.2, 1200, 6500, 0.6), *knocks((0.17, 820, 0.3))],
        "reward_get": tune("g5 c6", 0.1, 0, 0.5),
        "reward_gold": tune("c6 e6 c7", 0.06, 0, 0.4, 0.9),
        "reward_chip": [*knocks((0, 1800, 0.3), (0.06, 2100, 0.3)), *tune("a5", 1, 0.08, 0.35, 0.8)],
        "reward_hero": [page(0, 0.5), *tune("c5 g5 c6+e6", 0.11, 0.08, 0.42, 1.6)],
        "reward_hero_cri": [page(0, 0.5), *tune("c5 g5 c6 e6 g6+c7", 0.09, 0.08, 0.4, 1.8)],
        "reward_item": [(0, 0.12, metal(1500, 0.4)), *tune("e5 a5", 0.09, 0.05, 0.42)],
        "reward_item_cri": [(0, 0.12, metal(1500, 0.4)), *tune("e5 a5 c6 e6", 0.08, 0.05, 0.42, 1.6)],
        "reward_spray": [page(0, 0.5, 0.35, 2500, 9000, 0.15), *tune("d5 g5", 0.09, 0.22, 0.4)],
        "reward_spray_cri": [page(0, 0.5, 0.35, 2500, 9000, 0.15), *tune("d5 g5 a5 d6", 0.08, 0.22, 0.4, 1.6)],
        "reward_special": tune("e5 g5 c6 e6 g6+c7", 0.1, 0, 0.42, 1.9),
        "superpass_get": [folds(0, 0.25, 0.5), *tune("d5 g5 b5 d6 g6", 0.085, 0.15, 0.42, 1.8)],
        "split": [folds(0, 0.32, 0.9, 260), *knocks((0.34, 700, 0.3))],
        # Upgrades and research
        "upgrade_succeed": [(0, 0.3, thud(140)), *tune("c5 e5 g5 c6", 0.08, 0.04, 0.45, 1.5)],
        "upgrade_failed": [*knocks((0, 330, 0.6)), *tune("e4 ds4", 0.16, 0.03, 0.45, 0.8)],
        "overclock_succeed": [(0, 0.3, thud(140)), *tune("d5 fs5 a5 d6 fs6", 0.07, 0.04, 0.42, 1.6)],
        "overclock_failed": [folds(0, 0.2, 0.6, 200), *tune("f4 e4 ds4", 0.13, 0.08, 0.42, 0.8)],
        "research_item": [*((start, 0.3, struck([(frequency, 1, 0.03)], 0.2))
                            for start, frequency in ((0, 420), (0.11, 560), (0.2, 500), (0.31, 720))),
                          *tune("g5 b5 d6", 0.1, 0.5, 0.4, 1.5)],
        "league_rank_up": [*knocks(*((i * 0.06, 300, 0.15 + 0.05 * i) for i in range(7))),
                           *tune("g4+d5 . g4+d5 g4+d5 b4+g5 . d5+b5 . g5+d6", 0.12, 0.42, 0.38, 1.8)],
        # Battle
        "battle_start": [*knocks((0, 260, 0.7), (0.12, 260, 0.7), (0.24, 330, 0.8)), (0.36, 0.7, thud(90)),
                         *tune("d4+a4+d5", 1, 0.36, 0.4, 1.4)],
        "end_battle": [(0, 0.9, thud(75, 0.4)), page(0.03, 0.5, 0.3), *tune("d5+a5", 1, 0.1, 0.35, 1.4)],
        "end_hero_up": [page(0, 0.8, 0.3, 900, 6000, 0.7)],
        "end_hero_down": [page(0, 0.6, 0.16, 900, 5000, 0.6), (0.12, 0.7, thud(110)), *knocks((0.12, 380, 0.4))],
        "hero_kill": [(0, 0.9, thud(85, 0.35)), *knocks((0, 300, 0.6)), *tune("a4 d4", 0.12, 0.05, 0.4, 1.0)],
        "skill_use": [page(0, 0.7, 0.24, 1000, 6500, 0.6), *tune("a4 e5", 0.06, 0.12, 0.42, 0.9)],
        "hit_critical": [*knocks((0, 1500, 0.7)), (0, 0.9, thud(120)), folds(0, 0.1, 0.8, 300)],
        "chain_start": [page(0, 0.8, 0.5, 500, 6000, 0.8), *tune("e4 b4 e5", 0.1, 0.3, 0.42)],
        "chain_target": [*knocks((0, 1100, 0.6), (0.08, 1500, 0.6))],
        "chain_chain": [(0, 1, loop(4 * beat, *knocks((0, 300, 0.9), *((i * beat, 420, 0.6) for i in (1, 2, 3)),
                                                      *(((i + 0.5) * beat, 1300, 0.25) for i in range(4)))))],
        "chain_end": [(0, 0.8, thud(80, 0.4)), *tune("e4+b4+e5+g5", 1, 0.01, 0.32, 1.6)],
        "win_bgm": tune("g4 c5 e5 g5+c5 . e5+c5 g5+e5 . . a5+f5 . f5+d5 g5+b4 . . c6+g5+e5+c5", 0.15, 0, 0.36, 2.2),
        "lose_bgm": tune("a4+e5 . g4+d5 . f4+c5 . . e4+b4 . . . a3+e4+a4", 0.17, 0, 0.4, 2.4),
    }
    clips |= {"hit_critical" + take: other(clips["hit_critical"], take, dice) for take in ("_b", "_c")}
    return {"UISound/" + name: layers for name, layers in clips.items()}


def other(layers, take, dice):
    """Another take of a blow: nobody strikes twice in the same way."""
    if take == "_b":
        return [(0, 1, played(mix(*layers), 0.92)), *knocks((0.035, 820, 0.25))]
    return [(0, 1, played(mix(*layers), 1.09)), (0.02, 0.4, crumple(0.08, dice, 200))]


# The first number of a hit sound's name is the skill's hit kind.
BLADE, HAMMER, ARROW, POINT, TEETH, WATER, FIRE, STONE, LIGHT, INK, PAPER = range(1, 12)


def blows(dice):
    return {
        BLADE: [(0, 1.4, swish(0.17, 2600, 9000, dice, 0.12)), (0.01, 0.12, metal(3100, 0.25))],
        HAMMER: [(0, 0.8, thud(130, 0.16))],
        ARROW: [*knocks((0, 900, 0.7)), (0, 0.4, struck([(140, 1, 0.03), (147, 0.8, 0.03)], 0.2))],
        POINT: [*knocks((0, 1900, 0.8)), (0.004, 0.16, metal(2300, 0.2))],
        TEETH: [(0, 1.3, crumple(0.05, dice, 420)), (0.09, 1.6, crumple(0.07, dice, 420))],
        WATER: [(0, 1.1, swish(0.24, 250, 1800, dice, 0.1))],
        FIRE: [(0, 0.8, swish(0.30, 180, 1100, dice, 0.15)), (0, 0.5, crumple(0.25, dice, 120))],
        STONE: [(0, 0.9, thud(80, 0.22)), (0.01, 0.6, crumple(0.15, dice, 160))],
        LIGHT: [(0, 0.30, box("e6", 0.5)), (0.03, 0.25, box("b6", 0.5))],
        INK: [(0, 0.7, struck([(260, 1, 0.02), (190, 0.7, 0.03)], 0.18)), (0, 0.5, swish(0.12, 300, 1600, dice, 0.2))],
        PAPER: [(0.045 * i, 1.2 - 0.3 * i, swish(0.05, 1000, 4200, dice, 0.2)) for i in range(3)],
    }


# How much is heard of what they meet.
HEFT = {BLADE: 0.45, HAMMER: 1.3, ARROW: 0.8, POINT: 0.5, TEETH: 0.5, WATER: 0.5, FIRE: 0.4, STONE: 1.2, LIGHT: 0.4,
        INK: 0.7, PAPER: 0.4}


# The second number is what the blow meets: nothing, cloth, iron, a ghost.
def armours(dice):
    return [
        [(0, 0.4, swish(0.16, 700, 3200, dice, 0.12))],
        [(0.006, 0.4, band(thud(170, 0.12), 80, 900)), (0.006, 0.5, swish(0.06, 600, 2500, dice, 0.1))],
        [(0.006, 0.22, metal(1250, 0.3)), *knocks((0.006, 700, 0.35))],
        [(0, 0.2, struck([(520, 1, 0.08), (523, 1, 0.08)], 0.35, 0.008))],
    ]


def hits(dice):
    clips = {}
    for take in ("", "_b", "_c"):
        met = armours(dice)
        for kind, blow in blows(dice).items():
            missed = [(start, 0.4 * level, wave) for start, level, wave in blow]
            for defence, armour in enumerate(met):
                armour = [(start, HEFT[kind] * level, wave) for start, level, wave in armour]
                layers = (blow if defence else missed) + armour
                clips[f"HitSound/hit_{kind}_{defence}{take}"] = other(layers, take, dice) if take else layers
    return clips


# Who speaks: pitch of the voice, vowels in use, how breathy, how wobbly.
VOICES = {
    "maren": (250, "aeo", 0.05, 0), "tobin": (190, "eio", 0.06, 0), "oda": (270, "aoe", 0.04, 0),
    "corvin": (125, "ouo", 0.06, 0.1), "thessa": (310, "uio", 0.09, 0.1), "vix": (430, "iea", 0.05, 0),
    "borro": (78, "uoo", 0.08, 0), "lumen": (150, "oea", 0.10, 0.25), "quill": (205, "aie", 0.04, 0.1),
    "bastion": (140, "oue", 0.12, 0), "sable": (235, "uei", 0.16, 0), "ditto": (290, "eiu", 0.06, 0.2),
    "blot": (160, "uo", 0.06, 0.8), "smudge": (120, "uu", 0.2, 0.6), "inkfang": (105, "oa", 0.2, 0.7),
    "spatter": (200, "ou", 0.1, 0.8), "inkmoth": (380, "ie", 0.1, 1.0), "stopper": (130, "oe", 0.06, 0.5),
    "refill": (260, "uo", 0.06, 0.6), "erratum": (95, "eao", 0.1, 0.7), "redact": (85, "uou", 0.1, 0.2),
    "spill": (66, "oua", 0.16, 0.9),
    "pell": (350, "aio", 0.05, 0), "cinda": (385, "iae", 0.12, 0.15), "marlo": (138, "eou", 0.11, 0),
    "nettle": (262, "oie", 0.13, 0.45),
}
HEROES = list(VOICES)[:12] + list(VOICES)[22:]  # the ten between them are monsters
# A legendary skin says some things in a voice of its own.
SKINS = {"maren_4": (215, "aoa", 0.1, 0.3)}
# They only cry out: the bosses of the raids, those of the stages, the Dangler, the gunboats, Joe,
# the Dust Bunny's little ones, the storm's cloud and the embers.
CRIERS = {"overdue": (90, "oae", 0.07, 0.2), "rubout": (175, "iui", 0.2, 0.5), "mildew": (62, "uou", 0.22, 0.8),
          "dogear": (115, "aua", 0.2, 0.4), "bookworm": (145, "eie", 0.08, 1.0),
          "firstblot": (118, "ouo", 0.06, 0.9), "foldhound": (135, "aua", 0.24, 0.3),
          "marginsnail": (82, "uou", 0.05, 1.0), "ribbonrat": (340, "iei", 0.14, 0.6),
          "parrot": (410, "aea", 0.2, 0.8), "asteriskbat": (470, "iie", 0.1, 0.9),
          "hungrymoth": (240, "eue", 0.18, 1.0), "whyserpent": (165, "aii", 0.3, 0.3),
          "dustbunny": (290, "uiu", 0.28, 0.4), "misprinter": (100, "oeo", 0.04, 0.05),
          "bakedblot": (88, "oao", 0.16, 0.5), "pageripper": (72, "aoa", 0.26, 0.4), "amazonh": (225, "aio", 0.08, 1.0),
          "gunboat": (185, "uo", 0.1, 0.8), "joe": (92, "oau", 0.06, 0.1),
          "dustfluff": (440, "uiu", 0.3, 0.4), "thundercloud": (74, "ouo", 0.3, 0.5), "ember": (330, "iai", 0.34, 0.7)}

# What they say: syllables as (start, length, pitch in half tones, bend in half tones).
PHRASES = {
    "come": [(0, 0.16, 0, 1), (0.2, 0.3, 5, 2)],
    "cheer": [(0, 0.14, 4, 0), (0.17, 0.14, 4, 0), (0.34, 0.42, 9, 3)],
    "casting_3": [(0, 0.12, 2, 0), (0.14, 0.28, 7, -2)],
    "casting_4": [(0, 0.3, 3, 5)],
    "casting_5": [(0, 0.12, 5, 0), (0.14, 0.12, 3, 0), (0.28, 0.26, 8, -1)],
    "casting_7": [(0, 0.16, 0, 2), (0.2, 0.16, 4, 2), (0.4, 0.45, 9, 3)],
    "shout_1": [(0, 0.2, 4, -3)],
    "gethit": [(0, 0.13, 5, -5)],
    "death": [(0, 0.14, 4, -2), (0.17, 0.55, 2, -9)],
}
FOLDERS = {"come": "ComeSound", "cheer": "CheerSound", "casting": "CastingSound", "shout": "ShoutSound",
           "gethit": "GetHitSound", "death": "DeathSound"}


def say(voice, phrase, dice):
    f, vowels, breath, wobble = voice
    slow = (220 / f) ** 0.25
    return [(start * slow, 0.8,
             sing(f * 2 ** (up / 12), dice.choice(vowels), length * slow, bend, breath, wobble, dice))
            for start, length, up, bend in phrase]


def chatter(voice, dice):
    """A sentence in no language: it gives the speech bubble its time."""
    phrase, at = [], 0.0
    for left in reversed(range(dice.randint(8, 10))):
        length = dice.uniform(0.09, 0.16) if left else 0.3
        phrase.append((at, length, dice.choice((0, 0, 2, 3, 5)) if left else 0, dice.uniform(-2, 2) if left else -3))
        at += length + dice.choice((0.02, 0.03, 0.12))
    return say(voice, phrase, dice)


def voices(dice):
    out = {}
    for name, voice in VOICES.items():
        for phrase, syllables in PHRASES.items():
            verb, _, number = phrase.partition("_")
            if name in HEROES or verb in ("gethit", "death"):
                clip = "_".join(filter(None, (verb, name, number)))
                out[f"{FOLDERS[verb]}/{clip}"] = say(voice, syllables, dice)
        if name in HEROES:
            for language in ("kor", "eng"):
                out[f"SpeechSound_{language}/speech_{name}_{language}"] = chatter(voice, dice)
    other_shout = [(0, 0.1, 2, 1), (0.12, 0.2, 7, -2)]
    out |= {f"ShoutSound/shout_{name}_2": say(VOICES[name], other_shout, dice) for name in HEROES}
    for name, voice in SKINS.items():
        for phrase, syllables in PHRASES.items():
            verb, _, number = phrase.partition("_")
            if verb not in ("gethit", "shout"):
                out[f"{FOLDERS[verb]}/" + "_".join(filter(None, (verb, name, number)))] = say(voice, syllables, dice)
    for name, voice in CRIERS.items():
        out |= {f"{FOLDERS[verb]}/{verb}_{name}": say(voice, PHRASES[verb], dice) for verb in ("gethit", "death")}
    for name in list(CRIERS)[:5]:  # the bosses of the raids don't flinch
        del out[f"GetHitSound/gethit_{name}"]
    return out


def glimmer(seconds):
    """What is left of the crystals rings on, far away, for the rest of the battle."""
    dice = random.Random(5)
    notes = [box(name, 2) for name in ("a5", "d6", "e6", "a6")]
    return loop(seconds, *((dice.uniform(0, seconds), dice.uniform(0.1, 0.3), dice.choice(notes))
                           for _ in range(int(2 * seconds))))


def things(dice):
    shards = [(dice.uniform(0, 0.5) ** 2, 0.3, box(dice.uniform(1500, 4200), 0.8)) for _ in range(14)]
    return {
        "DeathSound/death_box": [*knocks((0, 300, 0.8), (0.05, 420, 0.6)), (0, 0.9, crumple(0.4, dice, 160)),
                                 *tune("g5", 1, 0.25, 0.3)],
        "DeathSound/death_barrel": [*knocks((0, 240, 0.9), (0.05, 310, 0.7), (0.11, 380, 0.6)),
                                    (0.05, 0.9, swish(0.5, 200, 1500, dice, 0.2))],
        "DeathSound/death_crystal": [(0, 0.6, thud(120)), *shards],
        "EffectSound/destruction_crystal": [(0, 1, glimmer(12))],
        "EffectSound/thunder": [(0, 0.7, crumple(0.15, dice, 260)), (0, 3, swish(2.2, 50, 300, dice, 0.06))],
        # With these dice no single crack is so loud that the rest must be quiet.
        "EffectSound/rubble": [(0, 0.9, thud(80, 0.4)), (0.22, 0.6, thud(110)),
                               (0, 1.2, crumple(0.7, random.Random(10), 150)),
                               *knocks((0.12, 260, 0.5), (0.3, 200, 0.6), (0.42, 320, 0.4), (0.6, 230, 0.3))],
    }

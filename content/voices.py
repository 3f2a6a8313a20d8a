"""Makes wordless voices for heroes and enemies, and the sounds of skills. New ones get their own automatically.

A voice is a hum with the resonances of a mouth. Its pitch depends on the character's look, so that a man with a
beard doesn't sound like a girl. All say the vowels of their names, each at a pace of their own, so that the player hears
who it is.
"""

import functools
import zlib

import numpy as np

import sounds
from art import creatures, heroes

RATE = 16000

# The resonances of a mouth that says these vowels, in Hz.
VOWELS = {"a": (800, 1250, 2600), "e": (520, 1850, 2500), "i": (320, 2250, 2900), "o": (480, 850, 2450), "u": (330, 800, 2250),
          "y": (300, 1750, 2200)}

# What a character shouts on each occasion, as syllables. Each has a relative pitch at its beginning and end, a
# length in seconds, and a volume.
SAYS = {
    "Attack": ((1.25, 0.95, 0.24, 1.0),),
    "Hit": ((1.05, 0.8, 0.17, 0.9),),
    "Dying": ((1.1, 1.0, 0.2, 0.9), (0.95, 0.5, 0.55, 0.8)),
    "Chosen": ((0.95, 1.1, 0.15, 0.8), (1.2, 1.35, 0.26, 1.0)),
    "SkillReady": ((1.0, 1.15, 0.14, 0.8), (1.4, 1.5, 0.22, 0.9)),
    "SkillUse": ((1.1, 1.2, 0.12, 0.8), (1.5, 1.0, 0.45, 1.0)),
}
# The loudness of each call in decibels, as for sounds.effect().
LOUD = {"Attack": -27, "Hit": -28, "Dying": -26, "Chosen": -22, "SkillReady": -25, "SkillUse": -19}

# These calls are heard so often that they have two recordings, which play in turn.
FREQUENT = {"Attack", "Hit"}

# The music becomes quieter during these calls of a hero.
SPEECH = {"Chosen", "SkillUse"}
STEP_BACK = ({"Path": "snapshot:/speech", "Group": "vca:/music", "Gain": 0.5}, [])

LOW = {"beard", "longbeard", "moustache", "goatee", "tusks", "stern", "eyepatch"}
HIGH = {"dress", "braids", "ponytail", "bun", "bob", "freckles", "witch", "tiara", "small"}

# The pitch of an enemy's voice in Hz, and how much it growls. Enemies that aren't listed get a voice in
# between.
CREATURES = {"bat": (520, 0.1), "bird": (560, 0.0), "moth": (480, 0.1), "mushroom": (300, 0.1), "frog": (190, 0.6), "imp": (330, 0.3),
             "snail": (240, 0.2), "fish": (260, 0.2), "wisp": (420, 0.0), "fox": (290, 0.4), "candle": (380, 0.0), "countess": (230, 0.1),
             "wolf": (130, 0.7), "old_wolf": (95, 0.8), "boar": (110, 0.8), "bear": (85, 0.8), "golem": (70, 0.6), "ice_golem": (75, 0.5),
             "brass_golem": (62, 0.6), "wyrm": (72, 0.8), "drake": (88, 0.8), "walrus": (80, 0.5), "frog_mother": (105, 0.7), "armored": (100, 0.3),
             "octopus": (66, 0.7), "tyrant": (58, 0.9), "gull": (590, 0.2), "hound": (155, 0.8), "kelp_frog": (165, 0.6), "amber_bear": (92, 0.8),
             "smoke": (350, 0.3), "ash_moth": (440, 0.3), "gilded_bat": (470, 0.1), "drowned_knight": (125, 0.4), "iron_knight": (90, 0.4)}
SILENT = {"barricade", "ice_block"}

# How creatures and heroes attack. All others cast a spell.
BLOWS = {"beetle": "snap", "crab": "snap", "scorpion": "snap", "glass_scorpion": "snap", "octopus": "slam", "walrus": "slam",
         "wolf": "bite", "old_wolf": "bite", "hound": "bite", "gilded_bat": "bite", "fox": "bite", "boar": "bite", "fish": "bite", "bat": "bite", "wyrm": "bite", "drake": "bite", "tyrant": "bite",
         "bird": "peck", "gull": "peck", "moth": "peck", "ash_moth": "peck", "golem": "slam", "ice_golem": "slam", "brass_golem": "slam", "bear": "slam", "amber_bear": "slam", "snail": "slam",
         "frog": "slam", "kelp_frog": "slam", "frog_mother": "slam", "armored": "cut", "drowned_knight": "cut", "iron_knight": "cut", "sleepless_king": "cut",
         "Attacker": "cut", "Tank": "slam"}


def syllable(height, throat, growl, vowel, start, end, seconds, strength, chance):
    t = np.arange(int(seconds * RATE)) / RATE
    f = height * start * (end / start) ** (t / seconds) * (1 + 0.012 * np.sin(2 * np.pi * 5.5 * t))
    phase = 2 * np.pi * np.cumsum(f) / RATE
    numbers = np.arange(1, max(4, min(36, int(3800 / (height * max(start, end))))))
    gains = sum(part * np.exp(-((numbers * height * (start + end) / 2 - formant * throat) / (160 + formant * 0.09)) ** 2)
                for formant, part in zip(VOWELS[vowel], (1, 0.6, 0.3))) + 0.12 / numbers
    tone = (gains[:, None] * np.sin(numbers[:, None] * phase)).sum(0)
    tone *= 1 + growl * np.sin(phase / 2 + np.sin(phase / 3))
    tone /= np.abs(tone).max()
    breath = np.convolve(chance.standard_normal(len(t)), (0.25, 0.5, 0.25), "same") * (0.05 + 0.12 * np.exp(-t / 0.03))
    rise, fall = np.clip(t / 0.025, 0, 1), np.clip((seconds - t) / (0.45 * seconds), 0, 1)
    return strength * (tone + breath) * np.sin(rise * np.pi / 2) ** 2 * np.sin(fall * np.pi / 2) ** 2


def say(height, throat, growl, name, kind, take=0):
    own = np.random.default_rng(zlib.crc32(name.encode()))
    pace, lilt = own.uniform(0.75, 1.2), own.uniform(0.5, 1.5) * 0.6 ** take
    vowels = [letter for letter in name if letter in VOWELS] or "a"
    return np.concatenate([
        syllable(height, throat, growl, vowels[number % len(vowels)], start ** lilt, end ** lilt, seconds * pace, strength, own)
        for number, (start, end, seconds, strength) in enumerate(SAYS[kind], take)])


def hero_voice(name, number, hero_class):
    look = set(heroes.look_of(name, number, hero_class))
    size = {"small": 1.14, "tall": 0.94, "broad": 0.9}.get(heroes.build_of(name, number, hero_class), 1)
    base = 118 if look & LOW else 235 if look & HIGH else 165
    return base * size * 2 ** ((number * 7 % 9 - 4) / 14), size * (1.16 if base > 200 else 1), 0.25 if look & {"tusks", "stern"} else 0.04


@functools.cache
def blow(kind):
    """Returns the noise of an attack."""
    s = sounds
    s.random = np.random.default_rng(3)  # the same noises with each build
    wave = {
        "snap": lambda: s.mix(*((at, 1, s.mix((0, 1, s.wood(9, 0.07)), (0, 1, s.noise(1800, 6000, 0.03, 0.002)))) for at in (0.04, 0.13))),
        "bite": lambda: s.mix((0, 0.5, s.noise(500, 2500, 0.12, 0.08)), (0.1, 1, s.noise(900, 5000, 0.05, 0.002)), (0.1, 0.7, s.thud(230, 0.12))),
        "peck": lambda: s.mix(*((at, 1, s.noise(2200, 7000, 0.04, 0.015)) for at in (0, 0.06, 0.12)), (0.16, 0.9, s.wood(7, 0.08))),
        "slam": lambda: s.mix((0, 0.4, s.noise(200, 900, 0.2, 0.15)), (0.14, 1, s.thud(120, 0.35)), (0.14, 0.6, s.noise(250, 1800, 0.2, 0.003))),
        "cut": lambda: s.mix((0, 0.8, s.noise(1500, 6500, 0.16, 0.09)), (0.1, 0.7, s.metal(1150, 0.3))),
        "spell": lambda: s.mix((0, 0.7, s.slide(2, 9, 0.22)), (0, 0.5, s.noise(1500, 5000, 0.25, 0.1)), (0.12, 0.6, s.bell(9, 0.25))),
    }[kind]()
    return (wave / np.abs(wave).max())[::sounds.RATE // RATE]


def add_voice(pictures, name, row, throat, kinds, attack):
    """Adds the sounds of a character. He calls out when he attacks."""
    for kind in kinds:
        takes = []
        for take in range(1 + (kind in FREQUENT)):
            wave = say(*throat, name, kind, take)
            if kind == "Attack":
                strike = blow(attack)
                wave = np.pad(wave, (0, max(0, len(strike) - len(wave))))
                wave[:len(strike)] += 1.2 * strike
            takes.append(sounds.effect(f"voices/{name}_{kind.lower()}", LOUD[kind], 0.04, wave, RATE))
        bank = sounds.bank(takes + [STEP_BACK] * (kind in SPEECH))
        row[f"{kind}SoundFile"] = pictures.add_file(f"voice_{name}_{kind.lower()}", lambda _, bank=bank: bank, ".bank")


def add_voices(pictures, tables):
    for name, hero in tables["StaticHeroes"].items():
        add_voice(pictures, name, hero, hero_voice(name, hero["Id"], hero["Class"]), SAYS, BLOWS.get(hero["Class"], "spell"))
        hero["HeroCardSoundFile"] = hero["ChosenSoundFile"]
        hero["AlmostDieSoundFile"] = hero["HitSoundFile"]
    for name, enemy in tables["StaticEnemies"].items():
        kind = creatures.LOOKS.get(name)
        if kind not in SILENT:
            height, growl = CREATURES.get(kind, (100 + enemy["Id"] * 37 % 160, 0.4))
            add_voice(pictures, name, enemy, (height, 0.85 if height < 120 else 1.25, growl), ("Attack", "Hit", "Dying"), BLOWS.get(kind, "spell"))


# Effects that sound different from others that look the same.
OWN_SOUNDS = {"burn": "fire", "poison": "poison", "frost": "frost", "bleeding": "cut", "defence_change": "shield", "skill_defence": "shield",
              "red_barrier": "shield", "mirror": "shield"}


def skill_parts():
    """Returns loudness and samples by the visible effect, or by the names in OWN_SOUNDS. A hero's call is louder than these sounds."""
    s = sounds
    return {
        "cast": (-29, s.mix((0, 0.7, s.noise(500, 3500, 0.35, 0.15)), (0, 0.6, s.slide(0, 7, 0.3)))),
        "flight": (-29, s.noise(700, 4000, 0.35, 0.16)),
        "strike": (-24, s.mix((0, 1, s.thud(105, 0.3)), (0, 0.7, s.noise(350, 4500, 0.2)))),
        "curse": (-25, s.mix((0, 1, s.run((5, 3, 0, -2), 0.07, s.pluck, 0.4)), (0, 0.4, s.noise(250, 1500, 0.5, 0.1)))),
        "blessing": (-28, s.run((6, 8, 9, 11), 0.06, s.bell, 0.7)),
        "care": (-28, s.run((8, 9, 11), 0.09, s.bell, 0.9)),
        "row": (-22, s.mix((0, 1, s.noise(300, 6000, 0.5, 0.02)), (0, 0.8, s.slide(12, -2, 0.4)))),
        "jump": (-25, s.mix((0, 0.8, s.slide(0, 9, 0.2)), (0.22, 1, s.thud(100, 0.25)))),
        "outline": (-25, s.run((5, 10), 0.08, s.bell, 0.5)),
        "fire": (-25, s.mix((0, 1, s.noise(250, 3000, 0.6, 0.12)), *((0.05 + 0.06 * n, 0.6, s.noise(1800, 6500, 0.03, 0.002)) for n in range(7)))),
        "poison": (-26, s.mix((0, 0.4, s.noise(250, 1300, 0.5, 0.1)), *((0.06 * n, 0.9, s.slide(n % 3 - 4, n % 3 + 1, 0.08)) for n in range(7)))),
        "frost": (-26, s.mix((0, 0.6, s.noise(2500, 8000, 0.5, 0.05)), (0, 1, s.run((14, 12, 11, 9, 7), 0.045, s.glass, 0.4)))),
        "cut": (-24, s.mix((0, 1, s.noise(1500, 6500, 0.16, 0.09)), (0.1, 0.7, s.metal(1150, 0.3)), (0.1, 0.7, s.thud(170, 0.2)))),
        "shield": (-26, s.mix((0, 0.7, s.metal(620, 0.4)), (0, 0.5, s.thud(200, 0.15)), (0.05, 1, s.run((3, 6), 0.07, s.bell, 0.6)))),
    }


def add_skill_sounds(pictures, tables):
    """Adds the sounds of skills. Each visible effect has its sound, and each skill begins with its own call."""
    s = sounds
    s.random = np.random.default_rng(5)  # the same noises with each build
    files = {}
    for name, (loud, wave) in skill_parts().items():
        bank = s.bank([s.effect(f"skills/{name}", loud, 0.04, wave)])
        files[f"@effect_{name}"] = pictures.add_file(f"sound_{name}", lambda _, bank=bank: bank, ".bank")
    files["@effect_column"] = files["@effect_row"]
    for name, effect in tables["StaticSkillEffects"].items():
        for part in ("Player", "Projectile", "Enemy"):
            if effect.get(f"{part}AnimationFile") in files:
                effect[f"{part}SoundFile"] = files[effect[f"{part}AnimationFile"]]
        if name in OWN_SOUNDS:
            effect["EnemySoundFile"] = files[f"@effect_{OWN_SOUNDS[name]}"]
    for name, skill in tables["StaticSkills"].items():
        number = skill["Id"]
        s.random = np.random.default_rng(number)
        call = [number % 5, 2 + number * 3 % 5, 5 + number * 7 % 6]
        wave = s.mix((0, 0.5, s.noise(300, 4500, 0.5, 0.2)), (0, 1, s.run(call, 0.07, (s.bell, s.pluck)[number % 2], 0.6)), (0.2, 0.6, s.thud(95, 0.3)))
        bank = s.bank([s.effect(f"skills/{name}", -29, 0.02, wave)])
        skill["SoundFile"] = pictures.add_file(f"sound_{name}", lambda _, bank=bank: bank, ".bank")

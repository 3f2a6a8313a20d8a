#!/usr/bin/env python3
"""Makes the sounds and the music that come with the client, each from a few notes and noises.

A sound is an entry of SOUNDS: its path, then what it is made of. Everything is in A minor's five notes, so
that whatever sounds together fits. The pieces of MUSIC are chords and a tune in rounds; what rings on at a
piece's end is laid over its beginning, so it loops without a seam.
"""

import json
import pathlib
import sys

import numpy as np

RATE = 32000
MUSIC_RATE = 24000
FAINTEST = 0.035  # a sound of the game, with its gain, as heard() measures it
SCALE = (0, 3, 5, 7, 10)  # minor, without the notes that clash
random = np.random.default_rng(7)


def pitch(step):
    """The frequency of a step of the scale, from the middle A on."""
    octave, note = divmod(step, len(SCALE))
    return 440 * 2 ** (octave + SCALE[note] / 12)


def times(seconds, rate=RATE):
    return np.arange(int(seconds * rate)) / rate


def shape(t, attack, decay):
    """Soft in, ever softer out, and silent at the end."""
    rise = np.clip(t / attack, 0, 1)
    end = np.clip((t[-1] - t) / 0.012, 0, 1)
    return np.sin(rise * np.pi / 2) ** 2 * np.exp(-t / decay) * end


def bell(step, seconds=0.5, soft=0.5, rate=RATE):
    t = times(seconds, rate)
    f = pitch(step)
    tone = sum(part * np.sin(2 * np.pi * f * ratio * t) * np.exp(-t * speed)
               for ratio, part, speed in ((1, 1, 0), (2, 0.35 * soft, 4), (3.01, 0.22 * soft, 9), (5.4, 0.1 * soft, 18))
               if f * ratio < rate / 2)  # what is higher would come back as a wrong tone
    return tone * shape(t, 0.006, seconds / 4)


def pluck(step, seconds=0.4, bright=0.5, rate=RATE):
    t = times(seconds, rate)
    f = pitch(step)
    tone = sum(bright ** (n - 1) / n * np.sin(2 * np.pi * f * n * t) * np.exp(-t * n * 3) for n in range(1, 7) if f * n < rate / 2)
    return tone * shape(t, 0.004, seconds / 3.5)


def slide(start, end, seconds, hollow=0.0):
    """A tone that moves from one step to another."""
    t = times(seconds)
    f = pitch(start) * (pitch(end) / pitch(start)) ** (t / seconds)
    phase = 2 * np.pi * np.cumsum(f) / RATE
    return (np.sin(phase) + hollow * np.sin(3 * phase) / 3) * shape(t, 0.015, seconds / 2)


def thud(frequency=110, seconds=0.25):
    """A blow on something heavy. A phone plays nothing as low as that: there the knock is heard."""
    t = times(seconds)
    fall = np.exp(-t * 22)
    body = np.sin(2 * np.pi * np.cumsum(frequency * (0.45 + 0.55 * fall)) / RATE)
    knock = np.sin(2 * np.pi * np.cumsum((260 + 1.6 * frequency) * (0.75 + 0.25 * fall)) / RATE)
    return np.tanh(1.8 * (0.75 * body + knock * np.exp(-t * 15))) * shape(t, 0.003, seconds / 3.5)


def noise(low, high, seconds=0.2, attack=0.01, decay=0.3):
    """Wind, water, fire: a band of all frequencies."""
    t = times(seconds)
    parts = np.fft.rfft(random.standard_normal(len(t)))
    frequencies = np.fft.rfftfreq(len(t), 1 / RATE)
    middle, width = np.sqrt(low * high), np.log(high / low) / 2
    parts *= np.exp(-(np.log(np.maximum(frequencies, 1) / middle) / width) ** 2)
    band = np.fft.irfft(parts, len(t))
    return band / np.abs(band).max() * shape(t, attack, seconds * decay)


def mix(*layers):
    """Each layer is (when it begins, how loud it is, its samples)."""
    whole = np.zeros(max(int(start * RATE) + len(samples) for start, _, samples in layers))
    for start, gain, samples in layers:
        first = int(start * RATE)
        whole[first:first + len(samples)] += gain * samples
    return whole


def run(steps, gap, kind=bell, seconds=0.5, gain=1.0):
    return mix(*((number * gap, gain, kind(step, seconds)) for number, step in enumerate(steps)))


def sounds():
    """Path: how loud, by how much it varies, and its samples."""
    return {
        "ui/tap": (0.30, 0.02, mix((0, 1, pluck(5, 0.12)), (0, 0.25, noise(1500, 5000, 0.03)))),
        "ui/back": (0.28, 0.02, mix((0, 1, pluck(3, 0.13)), (0.035, 0.6, pluck(0, 0.14)))),
        "ui/tab": (0.28, 0.02, mix((0, 1, pluck(2, 0.14)), (0, 0.3, noise(800, 2500, 0.06)))),
        "ui/switch_on": (0.28, 0, run((2, 5), 0.05, pluck, 0.14)),
        "ui/switch_off": (0.28, 0, run((5, 2), 0.05, pluck, 0.14)),
        "ui/popup_open": (0.26, 0.01, mix((0, 1, noise(500, 2400, 0.16, 0.06)), (0.03, 0.7, slide(0, 4, 0.16)))),
        "ui/popup_close": (0.22, 0.01, mix((0, 1, noise(400, 1600, 0.13, 0.02)), (0, 0.6, slide(3, 0, 0.13)))),
        "ui/toast": (0.28, 0, run((4, 4), 0.08, bell, 0.25)),
        "ui/refusal": (0.34, 0, mix((0, 1, pluck(-2, 0.16, 0.7)), (0.09, 1, pluck(-3, 0.2, 0.7)))),
        "ui/message": (0.34, 0, run((4, 7, 9), 0.07, bell, 0.4)),
        "ui/hero_chosen": (0.34, 0.02, mix((0, 0.7, thud(160, 0.14)), (0.01, 1, pluck(5, 0.24)), (0.05, 0.7, pluck(7, 0.26)))),
        "ui/hero_taken_out": (0.30, 0.02, mix((0, 0.6, noise(400, 1500, 0.12)), (0, 1, pluck(2, 0.2)))),

        "rewards/coins": (0.24, 0.05, mix((0, 1, bell(12, 0.18, 1)), (0.03, 0.7, bell(14, 0.2, 1)))),
        "rewards/gems": (0.26, 0.03, run((10, 13, 15), 0.035, bell, 0.3)),
        "rewards/item": (0.30, 0.03, mix((0, 0.8, thud(180, 0.12)), (0.02, 1, bell(7, 0.3)))),
        "rewards/reward": (0.42, 0, run((0, 2, 4, 5, 7, 10), 0.07, bell, 0.9)),
        "rewards/purchase": (0.42, 0, mix((0, 0.6, run((12, 14, 12, 15), 0.04, bell, 0.2)), (0.16, 1, run((5, 7, 10), 0.08, bell, 0.9)))),
        "rewards/level_up": (0.48, 0, mix((0, 1, run((0, 2, 5, 7, 10, 12), 0.09, pluck, 0.8)), (0.45, 0.7, run((5, 10, 15), 0.01, bell, 1.6)))),
        "rewards/milestone": (0.40, 0, run((5, 7, 10), 0.08, bell, 0.8)),
        "rewards/hero_given_up": (0.28, 0, mix((0, 1, slide(5, -3, 0.6)), (0, 0.5, noise(600, 3000, 0.6, 0.2)))),
        "rewards/hero_trained": (0.38, 0.02, mix((0, 0.8, thud(140, 0.2)), (0.04, 1, run((2, 5, 7), 0.05, pluck, 0.4)))),
        "rewards/hero_ascended": (0.50, 0, mix((0, 0.6, noise(300, 4000, 0.9, 0.25)), (0.15, 1, run((0, 5, 7, 10, 12, 15), 0.1, bell, 1.4)))),
        "rewards/summon_opened": (0.48, 0, mix((0, 0.8, noise(200, 2500, 0.9, 0.7)), (0, 0.6, slide(-5, 7, 0.8)), (0.7, 1, run((5, 7, 10), 0.03, bell, 1.2)))),
        "rewards/card_turned": (0.32, 0.03, mix((0, 1, noise(900, 4500, 0.1, 0.03)), (0.06, 0.8, pluck(5, 0.2)))),
        "rewards/star": (0.34, 0.01, mix((0, 1, bell(10, 0.5, 1)), (0.04, 0.5, bell(15, 0.5, 1)))),
        "rewards/rare": (0.46, 0, mix((0, 1, run((5, 7, 9, 10, 12, 14, 15, 17), 0.05, bell, 1.0)), (0.3, 0.5, noise(4000, 9000, 1.0, 0.3)))),
        "rewards/wheel_tick": (0.24, 0.04, mix((0, 1, pluck(7, 0.06)), (0, 0.5, noise(1500, 4000, 0.02)))),

        "home/second_region": (0.44, 0, mix((0, 0.7, thud(90, 0.5)), (0, 1, run((0, 5, 7, 5, 10), 0.16, pluck, 0.9)), (0.64, 0.7, run((5, 7, 10), 0.02, bell, 1.6)))),
        "home/third_region": (0.44, 0, mix((0, 0.7, thud(70, 0.6)), (0, 1, run((-5, 0, 2, 7, 5, 12), 0.16, pluck, 0.9)), (0.8, 0.7, run((2, 7, 12), 0.02, bell, 1.6)))),
        "home/fourth_region": (0.44, 0, mix((0, 0.7, thud(80, 0.5)), (0, 1, run((2, 5, 9, 7, 14), 0.16, pluck, 0.9)), (0.64, 0.7, run((5, 9, 14), 0.02, bell, 1.6)))),
        "home/fifth_region": (0.44, 0, mix((0, 0.7, thud(60, 0.7)), (0, 1, run((-7, -3, 0, 2, 5, 9), 0.16, pluck, 0.9)), (0.8, 0.7, run((0, 5, 9), 0.02, bell, 1.6)))),
        "home/sixth_region": (0.44, 0, mix((0, 0.7, thud(90, 0.6)), (0, 1, run((0, 5, 7, 10, 12, 14), 0.14, pluck, 0.9)), (0.7, 0.7, run((5, 7, 10, 12), 0.02, bell, 1.8)))),

        "board/tap": (0.28, 0.03, mix((0, 1, thud(240, 0.08)), (0, 0.5, pluck(5, 0.12)))),
        "board/refusal": (0.28, 0.02, thud(130, 0.14)),
        "board/match": (0.38, 0.03, mix((0, 0.8, noise(900, 5000, 0.14)), (0, 1, pluck(5, 0.3)), (0.03, 0.7, pluck(7, 0.3)))),
        "board/fall": (0.22, 0.08, mix((0, 1, thud(190, 0.1)), (0.035, 0.7, thud(230, 0.1)))),
        "board/flight": (0.20, 0.06, noise(700, 3500, 0.3, 0.14)),
        "board/bomb_made": (0.38, 0.02, mix((0, 0.5, noise(500, 3000, 0.3, 0.15)), (0.04, 1, run((2, 5, 10), 0.05, bell, 0.5)))),
        "board/blast_line": (0.46, 0.04, mix((0, 1, noise(300, 6000, 0.5, 0.02)), (0, 0.8, slide(12, -2, 0.4)))),
        "board/blast_cross": (0.50, 0.04, mix((0, 1, noise(250, 6000, 0.6, 0.02)), (0, 0.8, slide(12, -4, 0.4)), (0.08, 0.8, slide(14, -2, 0.4)))),
        "board/blast_radial": (0.52, 0.04, mix((0, 1, thud(90, 0.5)), (0, 0.8, noise(120, 2500, 0.6, 0.01)))),
        "board/blast_color": (0.50, 0.02, mix((0, 1, run((0, 2, 4, 5, 7, 9, 10, 12), 0.045, bell, 0.8)), (0.35, 0.7, noise(300, 5000, 0.6, 0.05)))),
        "board/charge": (0.34, 0.02, mix((0, 1, slide(-7, 9, 0.9)), (0, 0.5, noise(900, 6000, 0.9, 0.7)))),
        "board/shuffle": (0.34, 0.02, mix(*((n * 0.045, 0.7, thud(150 + 20 * n, 0.1)) for n in range(7)))),

        "battle/attack": (0.40, 0.07, mix((0, 1, noise(700, 4000, 0.16, 0.06)), (0.09, 0.7, thud(150, 0.16)))),
        "battle/hit": (0.44, 0.08, mix((0, 1, thud(120, 0.2)), (0, 0.6, noise(400, 2500, 0.09)))),
        "battle/critical_hit": (0.48, 0.05, mix((0, 1, thud(85, 0.34)), (0, 0.8, noise(300, 5000, 0.2)), (0.02, 0.4, bell(5, 0.4, 1)))),
        "battle/miss": (0.24, 0.06, noise(900, 3500, 0.2, 0.08)),
        "battle/healing": (0.36, 0.02, run((5, 7, 9, 10), 0.06, bell, 0.7)),
        "battle/poison": (0.32, 0.05, mix(*((n * 0.06, 0.8, slide(-3 + n, 1 + n, 0.09)) for n in range(4)))),
        "battle/burn": (0.34, 0.06, mix((0, 1, noise(250, 2500, 0.5, 0.08)), *((0.05 + n * 0.07, 0.5, noise(1500, 6000, 0.03)) for n in range(5)))),
        "battle/bleed": (0.38, 0.05, mix((0, 1, thud(95, 0.16)), (0.14, 0.7, thud(85, 0.18)))),
        "battle/frost": (0.32, 0.04, mix((0, 0.5, noise(2500, 7000, 0.4, 0.05)), (0, 1, run((12, 9, 11, 7), 0.04, bell, 0.3)))),
        "battle/delirium": (0.30, 0.03, mix((0, 1, slide(5, 2, 0.3)), (0.15, 1, slide(3, 7, 0.35)))),
        "battle/buff": (0.32, 0.02, run((2, 5, 7), 0.05, pluck, 0.4)),
        "battle/debuff": (0.32, 0.02, run((5, 2, -1), 0.06, pluck, 0.4)),
        "battle/death": (0.32, 0.05, mix((0, 1, slide(0, -9, 0.6)), (0.05, 0.6, noise(200, 1500, 0.6, 0.1)))),
        "battle/revival": (0.46, 0, mix((0, 0.5, noise(400, 4000, 0.9, 0.5)), (0.1, 1, run((0, 2, 5, 7, 10), 0.1, bell, 1.0)))),
        "battle/skill_ready": (0.36, 0.01, run((7, 10, 12), 0.05, bell, 0.6)),
        "battle/skill_use": (0.46, 0.03, mix((0, 0.8, noise(250, 4500, 0.5, 0.2)), (0, 0.8, slide(-2, 10, 0.4)), (0.3, 0.7, thud(100, 0.3)))),
        "battle/target_marked": (0.30, 0.01, run((5, 5), 0.06, pluck, 0.12)),
        "battle/enemies_come": (0.44, 0.03, mix((0, 1, thud(80, 0.3)), (0.16, 0.8, thud(95, 0.3)))),
        "battle/enemies_go": (0.30, 0.03, mix((0, 1, noise(300, 1800, 0.4, 0.1)), (0, 0.5, slide(2, -4, 0.4)))),
        "battle/wave": (0.44, 0, mix((0, 1, thud(75, 0.5)), (0, 0.8, run((-5, -3, 0), 0.14, pluck, 0.8)))),
        "battle/boss_comes": (0.80, 0, mix((0, 1, thud(55, 0.9)), (0.3, 1, thud(55, 0.9)), (0, 0.7, run((-10, -9, -8), 0.3, pluck, 1.2)))),
        "battle/victory": (0.52, 0, mix((0, 1, run((0, 2, 5, 5, 7, 10), 0.13, pluck, 0.9)), (0.65, 0.8, run((5, 7, 10, 15), 0.02, bell, 2.0)))),
        "battle/defeat": (0.46, 0, mix((0, 1, run((5, 3, 2, 0, -5), 0.24, pluck, 1.2)), (0.9, 0.6, thud(60, 0.9)))),
    }


# Of each piece: how loud, beats in a minute, the lowest notes of its chords in steps of the scale (eight
# beats each), its tune (a step for each half beat, None to rest), and how much it drums.
MUSIC = {
    "intro": (0.42, 66, (-10, -8, -7, -9), (5, None, None, 7, None, None, 9, None, 10, None, None, 9, None, 7, None, None), 0),
    "home": (0.36, 84, (-10, -7, -8, -6, -10, -7, -9, -8), (5, None, 7, None, 9, None, None, 7, 10, None, 9, None, 7, None, 5, None,
                                                             4, None, 5, None, 7, None, None, None, 9, None, 7, 5, None, 4, None, None), 0.12),
    "battle": (0.38, 116, (-10, -10, -8, -7, -10, -10, -6, -7), (5, None, 5, 7, None, 5, 9, None, 10, None, 9, 7, None, 5, 4, None,
                                                                 5, None, 7, 9, None, 10, 12, None, 10, None, 9, None, 7, None, 4, None), 0.5),
    "boss": (0.42, 126, (-15, -15, -12, -13, -15, -15, -11, -13), (0, 0, None, 2, 0, None, 4, None, 5, None, 4, 2, None, 0, -1, None), 0.8),
    "dialogue": (0.30, 72, (-10, -8, -9, -7), (None, None, 5, None, None, 7, None, None, None, None, 9, None, 7, None, None, None), 0),
}


def pad(step, seconds):
    t = times(seconds, MUSIC_RATE)
    f = pitch(step)
    tone = sum(np.sin(2 * np.pi * f * n * d * t + n) / n ** 1.8 for n in (1, 2, 3, 4) for d in (0.998, 1.002))
    return tone * np.sin(np.pi * np.clip(t / seconds, 0, 1)) ** 0.8


def drum(frequency, seconds):
    t = times(seconds, MUSIC_RATE)
    return np.sin(2 * np.pi * np.cumsum(frequency * (0.5 + np.exp(-t * 25))) / MUSIC_RATE) * shape(t, 0.004, seconds / 4)


def piece(beats_a_minute, chords, tune, drums):
    beat = 60 / beats_a_minute
    rounds = 2 if len(chords) > 4 else 3
    beats = len(chords) * 8 * rounds
    length = int(beats * beat * MUSIC_RATE)
    sides = np.zeros((2, length))

    def put(at, gain, samples, side=0.0):
        where = (int(at * beat * MUSIC_RATE) + np.arange(len(samples))) % length
        for number, balance in ((0, 1 - side), (1, 1 + side)):
            np.add.at(sides[number], where, gain * balance * samples)

    for number in range(beats // 8):
        root = chords[number % len(chords)]
        for step, side in ((root + 5, -0.3), (root + 7, 0.3), (root + 9, 0)):
            put(number * 8 - 1, 0.07, pad(step, 10 * beat), side)
        for at in (0, 3, 4, 6) if drums else (0, 4):
            put(number * 8 + at, 0.32, pluck(root, 1.2, 0.4, MUSIC_RATE))
        for at in range(8):  # a harp
            put(number * 8 + at + 0.5, 0.09, pluck(root + (5, 7, 9, 10)[at % 4] + 2, 0.8, 0.4, MUSIC_RATE), 0.4)
        for at in range(8) if drums else ():
            put(number * 8 + at, drums * (0.42 if at % 4 == 0 else 0.16), drum(70 if at % 2 == 0 else 130, 0.3))
    for half_beat in range(beats * 2):
        step = tune[half_beat % len(tune)]
        in_round = half_beat // (len(chords) * 16)
        if step is None or in_round == rounds - 1 and half_beat % 4:  # the last round is calmer
            continue
        put(half_beat / 2, 0.24, bell(step + (5 if in_round == 1 and half_beat % 32 >= 16 else 0), 1.4, 0.4, MUSIC_RATE), -0.2)
    return sides.T.reshape(-1)


def as_samples(wave):
    return (wave / np.abs(wave).max() * 32000).astype("<i2")


def heard(wave, rate=RATE):
    """How loud its loudest tenth of a second is, without what a phone's small speaker can't play."""
    parts, f = np.fft.rfft(wave / np.abs(wave).max()), np.fft.rfftfreq(len(wave), 1 / rate)
    played = np.fft.irfft(parts * f ** 2 / (f ** 2 + 300 ** 2), len(wave))
    return np.sqrt(np.convolve(played ** 2, np.full(rate // 10, 10 / rate)).max())


def effect(about, wave):
    samples = as_samples(wave)
    return about | {"Rate": RATE, "Frames": len(samples)}, samples


def bank(entries):
    """Entries are pairs of what the client is told of a sound, and its samples."""
    text = json.dumps([about for about, _ in entries], separators=(",", ":"))
    return b"bank\n" + text.encode() + b"\n" + b"".join(samples.tobytes() for _, samples in entries)


def combo(step):
    """Two notes upwards, the second on the step's own height."""
    return run((step - 2, step), 0.07, bell, 0.5)


def music(name):
    gain, *notes = MUSIC[name]
    samples = as_samples(piece(*notes))
    about = {"Path": f"event:/music/{name}", "Group": "vca:/music", "Gain": gain, "Rate": MUSIC_RATE, "Channels": 2,
             "Frames": len(samples) // 2, "IsLoop": True}
    return bank([(about, samples)])


def main():
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    effects = []
    for name, (gain, variation, wave) in sounds().items():
        if gain * heard(wave) < FAINTEST:
            raise ValueError(f"nobody would hear {name} on a phone")
        effects.append(effect({"Path": f"event:/{name}", "Gain": gain, "Variation": variation}, wave))
    (folder / "effects.bank").write_bytes(bank(effects))
    for name in MUSIC:
        (folder / f"music_{name}.bank").write_bytes(music(name))


if __name__ == "__main__":
    main()

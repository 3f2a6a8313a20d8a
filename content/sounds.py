#!/usr/bin/env python3
"""Makes the sounds that come with the client, each from a few notes and noises.

All sounds use the same five notes, A C D E G, so that they go well together, and with the music. C E G sounds
happy, A C E sounds sad.
"""

import ctypes
import functools
import json
import pathlib
import struct
import subprocess
import sys
import tempfile

import numpy as np

RATE = 32000
FONT = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3"
# How FluidSynth plays: in a hall, and without reading instruments that aren't used.
SETTINGS = {"synth.reverb.room-size": 0.75, "synth.reverb.damp": 0.6, "synth.reverb.width": 1, "synth.reverb.level": 0.9, "synth.chorus.active": 0,
            "synth.gain": 1.2, "synth.default-soundfont": "", "synth.dynamic-sample-loading": 1, "player.reset-synth": 0}
SCALE = (0, 3, 5, 7, 10)  # semitones above A: the minor scale without the notes that clash
random = np.random.default_rng(7)


def pitch(step):
    """Returns the frequency of a step of the scale. Step 0 is the A above middle C."""
    octave, note = divmod(step, len(SCALE))
    return 440 * 2 ** (octave + SCALE[note] / 12)


def perform(messages, seconds, rate):
    """Lets FluidSynth play MIDI messages, each with its time in milliseconds. Returns the samples of both channels."""
    track, now = bytearray(), 0
    for at, *message in sorted([*messages, (1000 * seconds + 1000, 0xFF, 0x2F, 0)], key=lambda message: message[0]):
        wait, now = int(at) - now, int(at)
        track += bytes((128 | wait >> 14, 128 | wait >> 7 & 127, wait & 127, *message))
    with tempfile.TemporaryDirectory() as folder:
        notes, commands, played = (pathlib.Path(folder, name) for name in ("notes.mid", "commands", "played.raw"))
        notes.write_bytes(struct.pack(">4sIHHH4sI", b"MThd", 6, 0, 1, 500, b"MTrk", len(track)) + track)
        commands.write_text(f"load {FONT} 0\n")
        subprocess.run(["fluidsynth", "-niq", f"-r{rate}", *(f"-o{name}={value}" for name, value in SETTINGS.items()),
                        "-f", commands, "-Traw", "-F", played, notes], check=True, stdout=subprocess.DEVNULL)
        return np.fromfile(played, "<i2", 2 * rate * seconds).reshape(-1, 2).T / np.float32(32768)


@functools.cache
def scale(instrument):
    """Returns the notes of an instrument by step, each two seconds long with its echo."""
    steps = range(-7, 15)
    messages = [(0, 0xC0, instrument)]
    for number, step in enumerate(steps):
        key = 69 + 12 * (step // len(SCALE)) + SCALE[step % len(SCALE)]
        messages += [(2000 * number, 0x90, key, 100), (2000 * number + 1200, 0x80, key, 0)]
    return dict(zip(steps, np.split(perform(messages, 2 * len(steps), RATE).mean(0), len(steps))))


def note(instrument, step, seconds=0.5):
    wave = scale(instrument)[step][:int(seconds * RATE)]
    return wave / np.abs(wave).max() * np.clip(np.linspace(3, 0, len(wave)), 0, 1)


# A celesta, a glockenspiel, a marimba, a harp, horns, other brass and a choir, with their numbers in General MIDI.
bell, glass, wood, pluck, horn, brass, choir = (functools.partial(note, number) for number in (8, 9, 12, 46, 60, 61, 52))


def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def shape(t, attack, decay):
    """Returns the volume over time: it rises softly, fades, and is 0 at the end."""
    rise = np.clip(t / attack, 0, 1)
    end = np.clip((t[-1] - t) / 0.012, 0, 1)
    return np.sin(rise * np.pi / 2) ** 2 * np.exp(-t / decay) * end


def slide(start, end, seconds, swells=False):
    """A tone that moves from one step to another, and dies away or swells."""
    t = times(seconds)
    f = pitch(start) * (pitch(end) / pitch(start)) ** (t / seconds)
    phase = 2 * np.pi * np.cumsum(f) / RATE
    return np.sin(phase) * (shape(t, 0.85 * seconds, 9) if swells else shape(t, 0.015, seconds / 2))


def thud(frequency=110, seconds=0.25):
    """A blow on something heavy. A phone can't play such a low tone, so there only the knock is heard."""
    t = times(seconds)
    fall = np.exp(-t * 22)
    body = np.sin(2 * np.pi * np.cumsum(frequency * (0.45 + 0.55 * fall)) / RATE)
    knock = np.sin(2 * np.pi * np.cumsum((260 + 1.6 * frequency) * (0.75 + 0.25 * fall)) / RATE)
    return np.tanh(1.8 * (0.75 * body + knock * np.exp(-t * 15))) * shape(t, 0.003, seconds / 3.5)


def metal(frequency, seconds=0.3):
    """A blow on iron, whose overtones aren't in tune."""
    t = times(seconds)
    parts = ((1, 1, 1), (2.76, 0.8, 0.6), (5.4, 0.5, 0.35), (8.93, 0.25, 0.2))
    return sum(gain * np.sin(2 * np.pi * frequency * ratio * t) * shape(t, 0.002, seconds / 3 * ring) for ratio, gain, ring in parts) / 2.5


def noise(low, high, seconds=0.2, attack=0.01, decay=0.3):
    """Noise like wind, water or fire, made of all frequencies in a band."""
    t = times(seconds)
    parts = np.fft.rfft(random.standard_normal(len(t)))
    frequencies = np.fft.rfftfreq(len(t), 1 / RATE)
    middle, width = np.sqrt(low * high), np.log(high / low) / 2
    parts *= np.exp(-(np.log(np.maximum(frequencies, 1) / middle) / width) ** 2)
    band = np.fft.irfft(parts, len(t))
    return band / np.abs(band).max() * shape(t, attack, seconds * decay)


def mix(*layers):
    """Adds up layers. Each is (start in seconds, volume, samples)."""
    whole = np.zeros(max(int(start * RATE) + len(samples) for start, _, samples in layers))
    for start, gain, samples in layers:
        first = int(start * RATE)
        whole[first:first + len(samples)] += gain * samples
    return whole


def run(steps, gap, kind=bell, seconds=0.5, gain=1.0):
    return mix(*((number * gap, gain, kind(step, seconds)) for number, step in enumerate(steps)))


def echo(wave):
    """Adds the echo of a room, so that great moments sound larger than taps."""
    return mix((0, 1, wave), (0.09, 0.25, wave), (0.17, 0.15, wave), (0.28, 0.08, wave))


def sounds():
    """Returns by path: the loudness on a phone in decibels, how much the pitch varies, and the samples.

    Only noises and blows may vary much, since notes would be out of tune with the music. If there are several
    recordings, they are played in turn."""
    return {
        "ui/tap": (-22, 0.005, mix((0, 1, wood(5, 0.12)), (0, 0.25, noise(1500, 5000, 0.03)))),
        "ui/back": (-22, 0.005, mix((0, 1, wood(3, 0.13)), (0.035, 0.6, wood(0, 0.14)))),
        "ui/tab": (-23, 0.005, mix((0, 1, wood(2, 0.14)), (0, 0.3, noise(800, 2500, 0.06)))),
        "ui/switch_on": (-21, 0, run((2, 5), 0.05, wood, 0.14)),
        "ui/switch_off": (-22, 0, run((5, 2), 0.05, wood, 0.14)),
        "ui/popup_open": (-23, 0.01, mix((0, 1, noise(500, 2400, 0.16, 0.06)), (0.03, 0.7, slide(0, 4, 0.16)))),
        "ui/popup_close": (-27, 0.01, mix((0, 1, noise(400, 1600, 0.13, 0.02)), (0, 0.6, slide(3, 0, 0.13)))),
        "ui/message": (-19, 0, run((4, 6, 8), 0.07, bell, 0.4)),
        "ui/event_opened": (-22, 0, mix((0, 0.4, noise(500, 3500, 0.5, 0.2)), (0, 1, run((1, 3, 6), 0.08, pluck, 0.6)), (0.24, 0.6, run((8, 9), 0.02, bell, 0.9)))),
        "ui/hero_chosen": (-20, 0.005, mix((0, 0.7, thud(160, 0.14)), (0.01, 1, wood(4, 0.24)), (0.05, 0.7, wood(6, 0.26)))),
        "ui/hero_taken_out": (-23, 0.005, mix((0, 0.6, noise(400, 1500, 0.12)), (0, 1, wood(4, 0.2)), (0.05, 0.7, wood(2, 0.24)))),

        "rewards/coins": (-24, 0.005, [mix((0, 1, bell(step, 0.18)), (0, 0.2, glass(step, 0.18)), (0.03, 0.7, bell(step + 2, 0.2))) for step in (8, 9, 11)]),
        "rewards/gems": (-23, 0.005, run((6, 9, 11), 0.035, bell, 0.3)),
        "rewards/item": (-23, 0.005, mix((0, 0.8, thud(180, 0.12)), (0.02, 1, bell(7, 0.3)))),
        "rewards/reward": (-21, 0, run((1, 3, 4, 6, 8, 9), 0.07, bell, 0.9)),
        "rewards/purchase": (-20, 0, mix((0, 0.6, run((11, 13, 11, 14), 0.04, bell, 0.2)), (0.16, 1, run((6, 8, 9), 0.08, bell, 0.9)))),
        "rewards/level_up": (-20, 0, echo(mix((0, 1, run((2, 4), 0.01, brass, 0.12)), (0.13, 1, run((2, 4), 0.01, brass, 0.12)), (0.26, 1, run((1, 4, 6, 8), 0.01, brass, 0.9)), (0.26, 0.7, run((8, 9, 11), 0.05, bell, 1.4))))),
        "rewards/milestone": (-20, 0, run((6, 8, 9, 11), 0.08, bell, 0.8)),
        "rewards/hero_given_up": (-21, 0, mix((0, 1, slide(5, -3, 0.6)), (0, 0.5, noise(600, 3000, 0.6, 0.2)))),
        "rewards/hero_trained": (-22, 0.005, mix((0, 0.8, thud(140, 0.2)), (0.04, 1, run((3, 4, 6), 0.05, pluck, 0.4)))),
        "rewards/hero_ascended": (-20, 0, echo(mix((0, 0.6, noise(300, 4000, 0.9, 0.25)), (0.15, 1, run((1, 4, 6, 8, 9, 11), 0.1, bell, 1.4))))),
        "rewards/summon_opened": (-20, 0, echo(mix((0, 0.8, noise(200, 2500, 0.8, 0.7, 9)), (0, 0.7, run(range(-2, 9), 0.06, pluck, 0.8)), (0.6, 0.5, run((1, 4, 6), 0, choir, 1.6)), (0.7, 1, run((6, 8, 9), 0.03, bell, 1.2))))),
        "rewards/card_turned": (-23, 0.005, mix((0, 1, noise(900, 4500, 0.1, 0.03)), (0.06, 0.8, pluck(5, 0.2)))),
        "rewards/star": (-21, 0.005, mix((0, 1, bell(8, 0.5)), (0, 0.2, glass(8, 0.5)), (0.04, 0.5, bell(13, 0.5)))),
        "rewards/rare": (-20, 0, mix((0, 1, run((3, 4, 6, 8, 9, 11, 13, 14), 0.05, bell, 1.0)), (0.3, 0.5, noise(4000, 9000, 1.0, 0.3)))),
        "rewards/wheel_start": (-24, 0.02, mix((0, 0.7, noise(300, 2500, 0.5, 0.3)), (0, 1, slide(-4, 5, 0.45, swells=True)))),
        "rewards/wheel_tick": (-26, 0.04, mix((0, 1, wood(7, 0.06)), (0, 0.5, noise(1500, 4000, 0.02)))),
        "rewards/wheel_stop": (-25, 0.02, mix((0, 0.6, noise(300, 2000, 1.2, 0.05)), (0, 1, slide(5, -5, 1.6)))),

        "home/second_region": (-21, 0, mix((0, 0.7, thud(90, 0.5)), (0, 1, run((1, 4, 6, 4, 8), 0.16, pluck, 0.9)), (0.64, 0.7, run((6, 8, 9), 0.02, bell, 1.6)))),
        "home/third_region": (-21, 0, mix((0, 0.7, thud(70, 0.6)), (0, 1, run((-5, 0, 1, 3, 5, 8), 0.16, pluck, 0.9)), (0.8, 0.7, run((5, 6, 8), 0.02, bell, 1.6)))),
        "home/fourth_region": (-20, 0, mix((0, 0.7, thud(80, 0.5)), (0, 1, run((3, 6, 9, 8, 11), 0.16, pluck, 0.9)), (0.64, 0.7, run((6, 8, 11), 0.02, bell, 1.6)))),
        "home/fifth_region": (-22, 0, mix((0, 0.7, thud(60, 0.7)), (0, 1, run((-7, -5, -2, 0, 1, 3), 0.16, pluck, 0.9)), (0.8, 0.7, run((0, 1, 3), 0.02, bell, 1.6)))),
        "home/sixth_region": (-21, 0, mix((0, 0.7, thud(90, 0.6)), (0, 1, run((1, 3, 4, 6, 8, 9), 0.14, pluck, 0.9)), (0.7, 0.7, run((6, 8, 9, 11), 0.02, bell, 1.8)))),

        "board/tap": (-22, 0.005, mix((0, 0.6, thud(240, 0.08)), (0, 1, wood(3, 0.12)))),
        "board/refusal": (-24, 0.005, run((-2, -3), 0.07, wood, 0.16)),
        "board/match": (-23, 0.005, [mix((0, 0.8, noise(900, 5000, 0.14)), (0, 1, wood(low, 0.3)), (0.03, 0.7, wood(high, 0.3))) for low, high in ((5, 6), (4, 6), (6, 8), (5, 8))]),
        "board/fall": (-28, 0.08, mix((0, 1, thud(190, 0.1)), (0.035, 0.7, thud(230, 0.1)))),
        "board/flight": (-29, 0.06, noise(700, 3500, 0.3, 0.14)),
        # Blockers that break.
        "board/ice": (-25, 0.01, mix((0, 1, noise(2500, 9000, 0.2, 0.002, 0.2)), (0.01, 0.8, run((14, 12, 13, 11), 0.035, glass, 0.16)))),
        "board/chains": (-25, 0.04, mix(*((at, gain, metal(tone, 0.16)) for at, gain, tone in ((0, 1, 830), (0.05, 0.7, 1090), (0.09, 0.8, 740), (0.15, 0.4, 960))))),
        "board/cloud": (-29, 0.05, noise(350, 1700, 0.4, 0.07, 0.25)),
        "board/shield": (-24, 0.04, mix((0, 1, wood(-4, 0.12)), (0, 0.9, noise(700, 3200, 0.06, 0.002)), (0.045, 0.7, noise(500, 2400, 0.08, 0.002)), (0.045, 0.8, thud(210, 0.14)))),
        "board/iron_shield": (-24, 0.03, mix((0, 1, metal(390, 0.5)), (0, 0.6, noise(900, 5000, 0.05, 0.002)))),
        "board/wall": (-24, 0.05, mix((0, 1, thud(130, 0.3)), (0, 0.8, noise(250, 1800, 0.3, 0.003)), *((0.08 + n * 0.05, 0.35, thud(210 + 30 * n, 0.07)) for n in range(4)))),
        "board/rubble": (-26, 0.06, mix(*((n * 0.028, 0.9 - n * 0.1, noise(500 + 250 * (n * 3 % 5), 3500, 0.04, 0.002)) for n in range(7)))),
        "board/poison": (-26, 0.05, mix((0, 0.5, noise(250, 1300, 0.25, 0.02)), *((n * 0.05, 0.9, slide(-5 + n % 3, 2 + n % 2, 0.07)) for n in range(4)))),

        "board/bomb_made": (-22, 0.005, mix((0, 0.5, noise(500, 3000, 0.3, 0.15)), (0.04, 1, run((4, 6, 8), 0.05, bell, 0.5)))),
        "board/blast_line": (-22, 0.04, mix((0, 1, noise(300, 6000, 0.5, 0.02)), (0, 0.8, slide(12, -2, 0.4)))),
        "board/blast_cross": (-20, 0.04, mix((0, 1, noise(250, 6000, 0.6, 0.02)), (0, 0.8, slide(12, -4, 0.4)), (0.08, 0.8, slide(14, -2, 0.4)))),
        "board/blast_radial": (-21, 0.04, mix((0, 0.6, thud(170, 0.5)), (0, 1.6, noise(350, 5000, 0.7, 0.005, 0.35)))),
        "board/blast_color": (-21, 0.005, mix((0, 1, run((0, 2, 4, 5, 7, 9, 10, 12), 0.045, bell, 0.8)), (0.35, 0.7, noise(300, 5000, 0.6, 0.05)))),
        "board/charge": (-25, 0.02, mix((0, 1, slide(-7, 9, 0.9, swells=True)), (0, 0.5, noise(900, 6000, 0.9, 0.75, 9)))),
        "board/shuffle": (-25, 0.02, mix(*((n * 0.045, 0.7, thud(150 + 20 * n, 0.1)) for n in range(7)))),

        "battle/attack": (-23, 0.07, mix((0, 1, noise(1000, 5500, 0.2, 0.1)), (0.1, 0.3, thud(200, 0.12)))),
        "battle/hit": (-22, 0.06, [mix((0, 1, thud(low, 0.3)), (0, 0.5, noise(400, high, 0.2, 0.002, 0.4))) for low, high in ((240, 3000), (215, 3600), (265, 2700), (228, 3300))]),
        # What a blow of each element adds to battle/hit: fire, leaves, light, water and a spell.
        "battle/red": (-26, 0.05, mix((0, 1, noise(300, 2200, 0.4, 0.015, 0.2)), *((0.03 + n * 0.045, 0.6 - n * 0.08, noise(1800, 6500, 0.025, 0.002)) for n in range(6)))),
        "battle/green": (-27, 0.02, mix((0, 1, wood(0, 0.18)), (0.01, 1.6, noise(2200, 7500, 0.09, 0.02)), (0.1, 1.2, noise(2600, 8000, 0.1, 0.03)))),
        "battle/yellow": (-27, 0.005, mix((0, 1, run((9, 11), 0.025, glass, 0.3)), (0, 0.5, noise(4500, 10000, 0.1, 0.002)))),
        "battle/blue": (-26, 0.04, mix((0, 0.7, noise(500, 2600, 0.22, 0.02)), (0, 1, slide(-2, 6, 0.07)), (0.06, 0.8, slide(1, 9, 0.06)), (0.12, 0.5, slide(3, 11, 0.05)))),
        "battle/purple": (-26, 0.01, mix((0, 1, slide(6, -4, 0.35)), (0, 0.8, slide(8, -2, 0.35)), (0, 0.5, pluck(-2, 0.35)))),
        "battle/critical": (-20, 0.01, mix((0, 1, thud(150, 0.35)), (0, 0.9, noise(500, 7000, 0.25, 0.002, 0.2)), (0.03, 0.6, run((6, 8), 0.01, brass, 0.25)), (0.03, 0.5, glass(8, 0.4)))),
        "battle/miss": (-28, 0.06, mix((0, 1, noise(900, 3600, 0.3, 0.14, 0.2)), (0.05, 0.3, slide(7, 2, 0.22)))),
        "battle/ward": (-25, 0.02, mix((0, 1, metal(620, 0.35)), (0, 0.6, thud(230, 0.1)), (0.02, 0.5, bell(6, 0.3)))),
        "battle/poison": (-25, 0.05, mix(*((n * 0.06, 0.8, slide(-3 + n, 1 + n, 0.09)) for n in range(4)))),
        "battle/burn": (-26, 0.06, mix((0, 1, noise(250, 2500, 0.5, 0.08)), *((0.05 + n * 0.07, 0.5, noise(1500, 6000, 0.03)) for n in range(5)))),
        "battle/bleed": (-25, 0.05, mix((0, 1, thud(95, 0.16)), (0.14, 0.7, thud(85, 0.18)))),
        "battle/frost": (-24, 0.005, mix((0, 0.5, noise(2500, 7000, 0.4, 0.05)), (0, 1, run((12, 9, 11, 7), 0.04, bell, 0.3)))),
        "battle/delirium": (-24, 0.03, mix((0, 1, slide(5, 2, 0.3)), (0.15, 1, slide(3, 7, 0.35)))),
        "battle/buff": (-26, 0.005, run((3, 4, 6), 0.05, pluck, 0.4)),
        "battle/debuff": (-26, 0.005, run((5, 3, 1), 0.06, pluck, 0.4)),
        "battle/death": (-24, 0.05, mix((0, 1, slide(0, -9, 0.6)), (0.05, 0.6, noise(200, 1500, 0.6, 0.1)))),
        "battle/revival": (-21, 0, mix((0, 0.5, noise(400, 4000, 0.9, 0.5)), (0.1, 1, run((1, 3, 4, 6, 8), 0.1, bell, 1.0)))),
        "battle/skill_ready": (-28, 0.01, run((8, 9, 11), 0.05, bell, 0.6)),
        "battle/skill_use": (-30, 0.03, mix((0, 0.8, noise(250, 4500, 0.5, 0.2)), (0, 0.8, slide(-2, 10, 0.4)), (0.3, 0.7, thud(100, 0.3)))),
        "battle/target_marked": (-24, 0.01, run((5, 5), 0.06, wood, 0.12)),
        "battle/enemies_come": (-25, 0.03, mix((0, 1, thud(80, 0.3)), (0.16, 0.8, thud(95, 0.3)))),
        "battle/enemies_go": (-25, 0.03, mix((0, 1, noise(300, 1800, 0.4, 0.1)), (0, 0.5, slide(2, -4, 0.4)))),
        "battle/wave": (-24, 0, mix((0, 1, thud(75, 0.5)), (0, 0.8, run((-5, -2, 0), 0.14, horn, 0.8)))),
        "battle/last_wave": (-22, 0, mix((0, 1, thud(90, 0.5)), (0.42, 1, thud(90, 0.5)), (0, 0.8, run((-2, 0, 1, 3), 0.14, horn, 0.9)))),
        "battle/boss_comes": (-20, 0, mix((0, 0.5, thud(110, 0.9)), (0.3, 0.5, thud(110, 0.9)), (0, 1.2, run((-5, -4), 0.3, brass, 0.28)), (0.6, 1.2, brass(-3, 1.2)))),
        "battle/victory": (-16, 0, echo(mix(*((at, 1, brass(step, seconds)) for at, step, seconds in ((0, 4, 0.14), (0.12, 4, 0.14), (0.24, 4, 0.14), (0.36, 6, 0.35), (0.66, 4, 0.14), (0.78, 6, 0.14))), (0.9, 1, run((1, 4, 6, 8), 0.01, brass, 1.4)), (0.9, 0.7, run((6, 8, 9, 11), 0.02, bell, 1.6)), (0.9, 1, thud(90, 0.6))))),
        "battle/defeat": (-20, 0, mix((0, 1, run((5, 3, 1, 0, -5), 0.24, horn, 1.2)), (0.9, 0.6, thud(60, 0.9)))),
    }


def heard(wave, rate=RATE):
    """Returns how loud the loudest tenth of a second is on a phone, whose speaker plays no low tones."""
    parts, f = np.fft.rfft(wave / np.abs(wave).max()), np.fft.rfftfreq(len(wave), 1 / rate)
    played = np.fft.irfft(parts * f ** 2 / (f ** 2 + 300 ** 2), len(wave))
    return np.sqrt(np.convolve(played ** 2, np.full(rate // 10, 10 / rate)).max())


def effect(path, loud, variation, wave, rate=RATE):
    """Returns an entry of a bank, with the gain that makes the sound as loud on a phone as `loud` says."""
    gain = 10 ** (loud / 20) / heard(wave, rate)
    if gain > 0.9:
        raise ValueError(f"{path} would be too quiet on a phone")
    return {"Path": f"event:/{path}", "Gain": round(gain, 3), "Variation": variation}, compress(wave[:, None], rate)


def compress(wave, rate, is_loop=False):
    """Compresses a sound with Opus. Returns packets of the same size, each for 20 ms. `wave` has a column for each side.

    The length of a loop changes by up to 10 ms, to fill its last packet."""
    count = round(50 * len(wave) / rate) if is_loop else 1 + 50 * len(wave) // rate
    if not is_loop:
        wave = np.pad(wave, ((0, count * rate // 50 - len(wave)), (0, 0)))
    if len(wave) != 960 * count:  # the client plays 48,000 samples a second, 960 of each packet
        wave = np.fft.irfft(np.fft.rfft(wave, axis=0), 960 * count, axis=0)
    if is_loop:
        # The last second comes first, so that the encoder continues the end of the loop when it reaches the beginning.
        # Opus delays everything by 120 samples.
        wave = np.concatenate((wave[120 - 48000:], wave, wave[:120]))
    wave = (wave / np.abs(wave).max()).astype("<f4")
    opus, sides = ctypes.CDLL("libopus.so.0"), wave.shape[1]
    opus.opus_encoder_create.restype = ctypes.POINTER(ctypes.c_char)
    encoder = opus.opus_encoder_create(48000, sides, 2051, None)  # 2051 is OPUS_APPLICATION_RESTRICTED_LOWDELAY
    opus.opus_encoder_ctl(encoder, 4006, 0)  # 4006 is OPUS_SET_VBR
    packet, packets = ctypes.create_string_buffer(40 + 80 * sides), []
    for part in np.split(wave, len(wave) // 960):
        if opus.opus_encode_float(encoder, part.tobytes(), 960, packet, len(packet)) != len(packet):
            raise ValueError("Opus can't compress a sound")
        packets.append(packet.raw)
    opus.opus_encoder_destroy(encoder)
    return packets[-count:]


def bank(entries):
    """Returns a file of sounds. Each entry is a sound's description for the client, and its packets."""
    text = json.dumps([about | {"Packets": len(packets), "PacketSize": len(packets[0])} if packets else about
                       for about, packets in entries], separators=(",", ":"))
    return b"bank\n" + text.encode() + b"\n" + b"".join(b"".join(packets) for _, packets in entries)


def combo(step):
    """Two rising notes. The second one is the step itself."""
    return run((step - 2, step), 0.07, bell, 0.5)


def main():
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    effects = []
    for path, (loud, variation, recordings) in sounds().items():
        for wave in recordings if isinstance(recordings, list) else [recordings]:
            effects.append(effect(path, loud, variation, wave))
    (folder / "effects.bank").write_bytes(bank(effects))


if __name__ == "__main__":
    main()

#!/usr/bin/env python3
"""Composes and plays the music.

All pieces use the seven notes of C major. These include the five notes of the sounds in sounds.py, so that everything
goes well together. Each piece has its own keynote: C in the village, A in a battle and after a defeat, F on the first
day, D in a story. Sounds that fade after the end of a piece are added to its beginning, so that it loops without a
gap. Its last part leads back to its first.

Tunes are written as letters: C to B from middle C upwards, c to b an octave higher, z for a rest. An apostrophe raises
a note by an octave, a comma lowers it. A number after a letter is its length in eighths. A chord lasts a bar, or half a
bar: "Dm,G". After a slash follows its lowest note, if that isn't its root: "C/E".
"""

import functools
import pathlib
import re
import sys
import typing

import numpy as np

import sounds

RATE = 24000
SCALE = (0, 2, 4, 5, 7, 9, 11)
LETTERS = "CDEFGAB"


class Piece(typing.NamedTuple):
    gain: float
    beats_a_minute: int
    eighths: int  # the number of eighth notes in a bar
    parts: dict  # the chords and the tune of each part, by its name
    # The parts in the order in which they are played, each with its name, the instruments of the tune, and
    # those of the accompaniment. If the tune has two instruments, the second one plays a lower voice.
    form: tuple
    # The accompaniment by instrument, for each eighth of one or more bars: x for a drum or the lowest note of the
    # chord, X for an octave above it, a number for one of the chord's notes from D below middle C upwards, or .
    # for a rest.
    patterns: dict


PIECES = {
    "home": Piece(0.38, 90, 8, {
        "Start": ("C", "c6 z2"),
        "A": ("C G/B Am C/G F C/E Dm,G C",
              "e3 d c2 G2 | d2 e d B4 | c3 B A2 c2 | G4 z2 G c | a3 g f2 c2 | g3 f e2 c2 | f2 e d B2 d2 | c6 z2"),
        "A varied": ("C G/B Am C/G F C/E Dm,G C",
                     "e f g e c2 G2 | d e f d B4 | c B c d e2 c2 | G4 z2 G c | a2 b a f2 c2 | g2 a g e2 c2 | f2 e d B c d2 | c6 z2"),
        "B": ("F G Em Am Dm C/E F G",
              "a3 c'3 a2 | b3 g3 d2 | g3 a b4 | c'2 b2 a4 | f3 a3 f2 | g3 e3 c2 | f2 g a c'2 a2 | g4 f2 d2"),
        "C": ("Am Em/G F C/E Dm Am/C F G",
              "c'4 b2 a2 | b4 g4 | a4 g2 f2 | g6 z2 | f4 e2 d2 | e4 c4 | A2 c2 f2 a2 | g4 d4"),
    }, (
        ("Start", "flute", "guitar bass"),
        ("A", "flute", "guitar bass"),
        ("A", "flute clarinet", "guitar bass strings shaker"),
        ("B", "violin", "guitar bass strings shaker"),
        ("A varied", "bells clarinet", "guitar bass strings shaker"),
        ("C", "bells", "harp strings"),
        ("B", "flute violin", "harp guitar bass strings shaker"),
    ), {
        "guitar": "0 2 3 2 4 2 3 2 0 2 3 4 3 2 1 2", "harp": "0 1 2 3 4 3 2 1", "bass": "x . . . x . . X x . . x . . X .",
        "shaker": ". . x . . . x x . . x . . x x .",
    }),
    "battle": Piece(0.38, 120, 8, {
        "A": ("Am F C/E G Am F Dm,G Am",
              "a3 e3 a2 | c'3 a3 f2 | g3 e3 g2 | b4 z g a b | c'3 a3 e2 | f3 a3 c'2 | d'2 c' a g2 b2 | a4 z4"),
        "A varied": ("Am F C/E G Am F Dm,G Am",
                     "a e a b c' b a2 | c' b a f a2 c'2 | g e g a c'2 g2 | b4 z g a b | c' b a b c'2 e2 | f g a f c'4 | d'2 c' a g2 b2 | a4 z4"),
        "B": ("F G Am C/E F G Em Em",
              "f a2 c'5 | g b2 d'5 | e'3 c'3 a2 | g4 z2 e g | f a2 c'5 | b3 d'3 b2 | g3 b3 e'2 | b4 z4"),
        "C": ("Dm/F Dm Am Am/C F F/A G Em",
              "d2 z f2 z d2 | f2 e2 d4 | e2 z a2 z e2 | c'2 b2 a4 | f2 z a2 z f2 | c'2 a2 f4 | g2 z b2 z g2 | b2 g2 e4"),
    }, (
        ("A", "horn", "cello bass kick knock hat"),
        ("A", "violin horn", "cello bass strings kick knock hat cymbal"),
        ("B", "violin", "harp bass strings kick knock hat cymbal"),
        ("A varied", "violin horn", "cello harp bass strings kick knock hat"),
        ("C", "clarinet", "cello kick hat"),
        ("B", "violin horn", "cello harp bass strings kick knock hat cymbal"),
    ), {
        "cello": "x X 2 X x X 3 X x X 2 X 3 X 2 X", "harp": "2 3 4 5 4 3 4 3", "bass": "x . x x x . x x",
        "kick": 3 * "x . . x . . . . x . . x . x . . " + "x . . x . . . . x . . x . . x .",
        "knock": 7 * ". . x . . . x . " + ". . x . x x x x", "hat": "x x x x x x x x", "cymbal": "x" + 63 * " .",
    }),
    "defeat": Piece(0.30, 80, 8, {
        "A": ("Am Am/G F C/E Dm Am/C F G",
              "z8 | e3 d c2 A2 | a3 g f2 c2 | e6 z2 | f3 e d2 A2 | c4 e4 | f3 e c2 A2 | d6 z2"),
    }, (
        ("A", "clarinet", "harp bass strings"),
    ), {
        "harp": "0 1 2 3 4 3 2 1", "bass": "x . . . . . . .",
    }),
    "intro": Piece(0.34, 96, 6, {
        "A": ("F G/F F Am Dm G C F",
              "c2 f2 a2 | b4 g2 | a3 g f2 | e4 c2 | d2 f2 a2 | b3 a g2 | e3 f g2 | f4 z2"),
        "B": ("Am G F C Dm Em/G F C/E",
              "c'4 b2 | d'4 b2 | c'3 b a2 | g6 | f2 a2 d'2 | e'4 b2 | c'3 b a2 | g4 e2"),
    }, (
        ("A", "bells", "harp"),
        ("A", "flute", "harp bass strings"),
        ("B", "violin", "harp bass strings"),
        ("A", "flute violin", "harp bass strings"),
        ("B", "bells flute", "harp strings"),
    ), {
        "harp": "0 2 3 4 3 2 0 1 2 3 4 3", "bass": "x . . . X .",
    }),
    "dialogue": Piece(0.27, 80, 8, {
        "A": ("Dm G/D Dm C/E F C Am Dm",
              "A2 d2 f4 | d4 B4 | A2 d2 f2 a2 | g6 z2 | a3 g f2 c2 | g4 e4 | e3 d c4 | d6 z2"),
        "B": ("F C/E G/D Dm F C/E G/B Am",
              "c'4 a4 | g4 e4 | b4 g2 d2 | a6 z2 | c'2 a2 f2 a2 | g2 e2 c2 e2 | d4 g4 | e6 z2"),
    }, (
        ("A", "clarinet", "guitar"),
        ("A", "clarinet flute", "guitar bass strings"),
        ("B", "flute", "guitar bass strings"),
    ), {
        "guitar": "0 . 2 3 . 4 3 .", "bass": "x . . . . . X .",
    }),
}


def frequency(step):
    octave, note = divmod(step, len(SCALE))
    return 440 * 2 ** (octave + (SCALE[note] - 9) / 12)


def read_tune(tune, eighths):
    """Yields when each note begins, its step and its length."""
    at = 0
    for number, bar in enumerate(tune.split("|"), 1):
        for letter, marks, length in re.findall(r"([A-Ga-gz])([',]*)(\d*)", bar):
            length = int(length or 1)
            if letter != "z":
                octave = letter.islower() + marks.count("'") - marks.count(",")
                yield at, LETTERS.index(letter.upper()) + 7 * octave, length
            at += length
        if at != number * eighths:
            raise ValueError(f"bar {number} of {tune} has the wrong length")


def read_chords(chords, eighths):
    """Returns the root and the lowest note of the chord at each eighth."""
    halves = [bar.split(",") for bar in chords.split()]
    names = [bar[at * len(bar) // eighths] for bar in halves for at in range(eighths)]
    return [(LETTERS.index(name[0]), (LETTERS.index(name.split("/")[-1][0]) - 3) % 7 - 11) for name in names]


def notes_of(root, lowest):
    """Returns the notes of a chord within two octaves. With the same `lowest`, voices move only a little between chords."""
    return [step for step in range(lowest, lowest + 15) if (step - root) % 7 in (0, 2, 4)]


def second_voice(step, root):
    """Returns the nearest note of the chord that is at least a third lower."""
    return notes_of(root, step - 16)[-1]


# The functions of the instruments take a frequency and how long the note is held.

def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def harmonics(f, t, parts, vibrato=0.0):
    """Returns a tone with harmonics. The vibrato begins late, as with real players."""
    phase = 2 * np.pi * f * t
    if vibrato:
        phase = phase + vibrato * f / 5.2 * np.clip(t / 0.5 - 0.3, 0, 1) * np.sin(2 * np.pi * 5.2 * t)
    return sum(part * np.sin(n * phase) for n, part in enumerate(parts, 1) if part and n * f < RATE * 0.45)


def blown(f, seconds, parts, attack, vibrato=0.004):
    t = times(seconds + 0.15)
    tone = harmonics(f, t, parts, vibrato)
    return tone * np.sin(np.clip(t / attack, 0, 1) * np.pi / 2) ** 2 * np.clip((t[-1] - t) / 0.15, 0, 1) ** 2


def flute(f, seconds):
    return blown(f, seconds, (1, 0.35, 0.12, 0.04), 0.06) + 0.06 * sounds.noise(1500, 7000, seconds + 0.15, 0.04, 0.4, RATE)


def clarinet(f, seconds):
    return blown(f, seconds, (1, 0.06, 0.45, 0.05, 0.2, 0.04, 0.08), 0.05, 0.002)


def horn(f, seconds):
    """Brass is brighter the louder it gets."""
    t = times(seconds + 0.12)
    bright = 0.45 + 0.25 * np.exp(-((t - 0.09) / 0.12) ** 2)
    tone = sum(bright ** (n - 1) * np.sin(2 * np.pi * f * n * t) for n in range(1, 10) if n * f < RATE * 0.45)
    return 0.8 * tone * np.sin(np.clip(t / 0.05, 0, 1) * np.pi / 2) ** 2 * np.clip((t[-1] - t) / 0.12, 0, 1) ** 2


def violin(f, seconds, attack=0.09):
    parts = [1 / n ** 1.1 / (1 + (n * f / 4500) ** 2) for n in range(1, 13)]
    return 0.5 * (blown(f * 0.9985, seconds, parts, attack, 0.005) + blown(f * 1.0015, seconds, parts, attack, 0.004))


def strings(f, seconds):
    return violin(f, seconds + 0.5, 0.5)


def plucked(f, seconds, bright, ring):
    t = times(ring)
    tone = sum(bright ** (n - 1) * np.sin(2 * np.pi * f * n * t) * np.exp(-t * n * 1.6) for n in range(1, 9) if n * f < RATE * 0.45)
    return tone * sounds.shape(t, 0.003, ring / 4)


def guitar(f, seconds):
    return plucked(f, seconds, 0.72, 1.4)


def harp(f, seconds):
    return plucked(f, seconds, 0.4, 1.9)


def bass(f, seconds):
    return plucked(f, seconds, 0.75, 1.1)


def cello(f, seconds):
    """Short strokes of the bow."""
    t = times(0.24)
    tone = sum(np.sin(2 * np.pi * f * n * t) / n for n in range(1, 14))
    return 0.6 * tone * sounds.shape(t, 0.012, 0.1)


def bells(f, seconds):
    return sounds.ring(f, 1.6, 0.4, RATE)


def kick(_, seconds):
    """A low drum, of which a phone only plays the knock."""
    return sounds.thud(100, 0.3, RATE)


def knock(_, seconds):
    return sounds.thud(230, 0.12, RATE) * 0.6 + sounds.noise(900, 4500, 0.12, 0.002, 0.25, RATE)


def hat(_, seconds):
    return sounds.noise(3500, 9000, 0.07, 0.001, 0.25, RATE)


def cymbal(_, seconds):
    return sounds.noise(2500, 9000, 1.8, 0.002, 0.25, RATE)


def shaker(_, seconds):
    return sounds.noise(3000, 8000, 0.11, 0.03, 0.3, RATE)


# The volume of each instrument, its position from left to right, and how many octaves above the written notes it plays.
ORCHESTRA = {
    flute: (0.20, -0.15, 0), clarinet: (0.18, 0.2, 0), horn: (0.28, 0.1, -1), violin: (0.26, -0.25, 0), bells: (0.30, -0.3, 1),
    strings: (0.075, 0, 0), guitar: (0.19, 0.35, 0), harp: (0.20, -0.4, 0), cello: (0.42, 0.3, 0), bass: (0.32, 0, 0),
    kick: (0.54, 0, 0), knock: (0.52, 0.15, 0), hat: (0.27, -0.3, 0), cymbal: (0.2, 0.2, 0), shaker: (0.36, 0.4, 0),
}
BY_NAME = {player.__name__: player for player in ORCHESTRA}


def accent(at, eighths):
    """Returns how loud an eighth is played. Each four bars swell and fade."""
    return (1.0 if at % eighths == 0 else 0.85 if at % 2 == 0 else 0.75) * (0.88 + 0.2 * np.sin(np.pi * (at / eighths / 4 % 1)))


def score(piece):
    """Yields who plays, when, which step, how long (in eighths) and how loud."""
    start = 0
    for part, tune_players, others in piece.form:
        chords, tune = piece.parts[part]
        chords = read_chords(chords, piece.eighths)
        for at, step, length in read_tune(tune, piece.eighths):
            first, *second = tune_players.split()
            yield first, start + at, step, length, accent(at, piece.eighths)
            if second:
                yield second[0], start + at, second_voice(step, chords[at][0]), length, 0.42
        for player in others.split():
            if player == "strings":
                yield from held_chords(chords, start)
                continue
            pattern = piece.patterns[player].split()
            for at, (root, lowest) in enumerate(chords):
                sign = pattern[at % len(pattern)]
                if sign != ".":
                    step = lowest + 7 * (sign == "X") if sign in "xX" else notes_of(root, -6)[int(sign)]
                    yield player, start + at, step, 1, accent(at, piece.eighths)
        start += len(chords)


def held_chords(chords, start):
    """Yields long chords."""
    changes = [at for at in range(len(chords)) if at == 0 or chords[at] != chords[at - 1]] + [len(chords)]
    for at, end in zip(changes, changes[1:]):
        for step in notes_of(chords[at][0], -6)[2:5]:
            yield "strings", start + at, step, end - at, 1.0


def lay(sides, first, wave):
    """Adds a wave from the sample `first` on. The part beyond the end continues at the beginning."""
    length = sides.shape[1]
    while wave.shape[1]:
        first %= length
        here = min(wave.shape[1], length - first)
        sides[:, first:first + here] += wave[:, :here]
        first, wave = first + here, wave[:, here:]


def hall(sides):
    """Adds the echo of a hall, a different one on each side."""
    t = times(1.3)
    echo = np.random.default_rng(3).standard_normal((2, len(t))) * np.exp(-t / 0.28) * np.clip(t / 0.02, 0, 1)
    echo /= np.sqrt((echo ** 2).sum(1, keepdims=True))
    size = 2 ** 16  # the Fourier transform is quicker with small parts than with the whole piece
    spectrum = np.fft.rfft(echo, size)
    step = size - len(t)
    heard = sides.copy()
    for first in range(0, sides.shape[1], step):
        part = np.fft.rfft(sides[:, first:first + step], size)
        lay(heard, first, 0.3 * np.fft.irfft(part * spectrum, size))
    return heard + 0.8 * (heard - np.roll(heard, 1, 1))  # brighter, since nothing here is as clear as a real string


def play(piece):
    eighth = 30 * RATE // piece.beats_a_minute
    length = eighth * sum(len(read_chords(piece.parts[part][0], piece.eighths)) for part, *_ in piece.form)
    sides = np.zeros((2, length))
    sounds.random = np.random.default_rng(11)
    human = np.random.default_rng(12)

    @functools.cache
    def sample(player, step, held):
        """Returns a note, and after how many samples it is heard clearly. A bow takes longer than a drum."""
        wave = player(frequency(step), held * eighth / RATE)
        return wave, np.argmax(np.abs(wave) > 0.4 * np.abs(wave).max())

    for name, at, step, held, loud in score(piece):
        player = BY_NAME[name]
        gain, side, octaves = ORCHESTRA[player]
        wave, late = sample(player, step + 7 * octaves, held)
        loud *= gain * human.uniform(0.92, 1.08)
        lay(sides, int(at * eighth + human.uniform(0, 0.008) * RATE) - late, loud * np.array([[1 - side], [1 + side]]) * wave)
    return np.tanh(hall(sides) / 1.5).T.reshape(-1)  # rounds off peaks, to leave room for the sounds of a battle


def bank(name):
    samples = sounds.as_samples(play(PIECES[name]))
    about = {"Path": f"event:/music/{name}", "Group": "vca:/music", "Gain": PIECES[name].gain, "Rate": RATE, "Channels": 2,
             "Frames": len(samples) // 2, "IsLoop": True}
    return sounds.bank([(about, samples)])


def main():
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    # Leaves out the music for dialogues, which the server sends.
    banks = {f"music_{name}.bank": bank(name) for name in PIECES if name != "dialogue"}
    for old in folder.glob("music_*.bank"):
        old.unlink()
    for name, content in banks.items():
        (folder / name).write_bytes(content)


if __name__ == "__main__":
    main()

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

import concurrent.futures
import pathlib
import re
import sys
import typing

import numpy as np

import sounds

RATE = 48000
SCALE = (0, 2, 4, 5, 7, 9, 11)
LETTERS = "CDEFGAB"
LOUDNESS = -21  # in LUFS
LEAD = 200  # milliseconds before the first beat, since some players start early


class Piece(typing.NamedTuple):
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
    "home": Piece(90, 8, {
        "Start": ("C", "c6 z2"),
        "A": ("C G/B Am C/G F C/E Dm,G C",
              "e3 d c2 G2 | d3 e d2 B2 | c3 B A2 c2 | G4 z2 G c | a3 g f2 c2 | g3 f e2 c2 | f2 e d B2 d2 | c6 z2"),
        "A varied": ("C G/B Am C/G F C/E Dm,G C",
                     "e f g e c2 G2 | d e f d B4 | c B c d e2 c2 | G4 z2 G c | a2 b a f2 c2 | g2 a g e2 c2 | f2 e d B c d2 | c6 z2"),
        "B": ("F G Em Am Dm C/E F G",
              "a2 c'4 a2 | b2 d'4 b2 | g2 b4 g2 | a6 z2 | f2 a4 f2 | g2 c'4 g2 | a2 c'2 b a f2 | g4 f2 d2"),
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
        "guitar": "x 2 3 2 4 2 3 2 x 2 3 4 3 2 1 2", "harp": "x 1 2 3 4 3 2 1", "bass": "x . . . x . . X x . . x . . X .",
        "shaker": ". . x . . . x x . . x . . x x .",
    }),
    "battle": Piece(120, 8, {
        "A": ("Am F C/E G Am F Dm,Em Am",
              "a2 b c' e'4 | c'2 b a f4 | g2 a b c'4 | b4 z g a b | c'2 b a e'4 | c'2 d' c' a4 | d'2 c' a g2 b2 | a4 z4"),
        "A varied": ("Am F C/E G Am F Dm,Em Am",
                     "a b c' b c' d' e'2 | c' b a b a g f2 | g a b a b c' e'2 | b4 z g a b | c' b a b c' d' e'2 | c' d' c' b a2 f2 | d'2 c' a g2 b2 | a4 z4"),
        "B": ("F/A G/B Am/C C/E F G Em Em",
              "f a2 c'5 | g b2 d'5 | e'3 c'3 a2 | g4 z2 e g | f a2 c'5 | b3 d'3 b2 | g3 b3 e'2 | b4 z4"),
        "C": ("Dm/F Dm Am Am/C F F/A G Em",
              "d2 z f2 z d2 | f2 e2 d4 | e2 z a2 z e2 | c'2 b2 a4 | f2 z a2 z f2 | c'2 a2 f4 | g2 z b2 z g2 | b2 g2 e4"),
        "D": ("F C/E G/D Am F C/E Dm,Em Am",
              "a6 c'2 | g6 e2 | b6 d'2 | c'6 z2 | a6 c'2 | e'6 c'2 | d'4 b4 | a6 z2"),
    }, (
        ("A", "horn", "cello bass timpani snare maracas"),
        ("A", "trumpet horn", "cello bass strings timpani snare maracas cymbal"),
        ("B", "violin", "harp bass strings timpani snare maracas cymbal"),
        ("A varied", "trumpet violin", "cello harp bass strings timpani snare maracas"),
        ("C", "clarinet", "cello timpani maracas"),
        ("B", "violin trumpet", "cello harp bass strings timpani snare maracas cymbal"),
        ("D", "horn clarinet", "cello harp bass strings timpani maracas"),
        ("A varied", "flute violin", "cello harp bass strings timpani snare maracas"),
    ), {
        "cello": "x X 2 X x X 3 X x X 2 X 3 X 2 X", "harp": "2 3 4 5 4 3 4 3", "bass": "x . x x x . x x",
        "timpani": 3 * "x . . x . . . . x . . x . x . . " + "x . . x . . . . x . . x . . x .",
        "snare": 7 * ". . x . . . x . " + ". . x . x x x x", "maracas": "x x x x x x x x", "cymbal": "x" + 63 * " .",
    }),
    "defeat": Piece(80, 8, {
        "A": ("Am Am/G F C/E Dm Am/C F G",
              "z8 | e4 d c A2 | a4 g f c2 | e6 z2 | f2 d4 A2 | c4 e4 | f2 c4 A2 | d6 z2"),
        "B": ("F C/E Dm Am/C F G C G/B",
              "f2 a4 c'2 | g4 e4 | f2 d4 f2 | e6 z2 | a4 g f a2 | g4 d4 | e2 c4 G2 | d6 z2"),
    }, (
        ("A", "clarinet", "harp bass strings"),
        ("B", "flute clarinet", "harp bass strings"),
    ), {
        "harp": "x 1 2 3 4 3 2 1", "bass": "x . . . . . . .",
    }),
    "intro": Piece(96, 6, {
        "A": ("F G/F F Am Dm G C F",
              "c2 f2 a2 | b4 g2 | a3 g f2 | e4 c2 | d2 f2 a2 | b3 a g2 | e3 f g2 | f4 z2"),
        "B": ("Am G/B F/A C Dm Em/G F C/E",
              "c'4 b2 | d'4 b2 | c'3 b a2 | g6 | f2 a2 d'2 | e'4 b2 | c'3 b a2 | g4 e2"),
    }, (
        ("A", "bells", "harp"),
        ("A", "flute", "harp bass strings"),
        ("B", "violin", "harp bass strings"),
        ("A", "flute violin", "harp bass strings"),
        ("B", "bells flute", "harp strings"),
    ), {
        "harp": "x 2 3 4 3 2 x 1 2 3 4 3", "bass": "x . . . X .",
    }),
    "dialogue": Piece(80, 8, {
        "A": ("Dm G/D Dm C/E F C Am Dm",
              "A2 d2 f4 | d4 B4 | A2 d2 f2 a2 | g6 z2 | a3 g f2 c2 | g4 e4 | e3 d c4 | d6 z2"),
        "B": ("F C/E G/D Dm F C/E G/B Am",
              "c'4 a4 | g4 e4 | b4 g2 d2 | a6 z2 | c'2 a2 f2 a2 | g2 e2 c2 e2 | d4 g4 | e6 z2"),
    }, (
        ("A", "clarinet", "guitar"),
        ("A", "clarinet flute", "guitar bass strings"),
        ("B", "flute", "guitar bass strings"),
    ), {
        "guitar": "x . 2 3 . 4 3 .", "bass": "x . . . . . X .",
    }),
}


def read_tune(tune, eighths):
    """Yields the start of each note, its step in the scale and its length."""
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


class Player(typing.NamedTuple):
    instrument: int  # its number in General MIDI, counted from 0
    volume: int  # up to 127
    side: int  # from 0, left, to 127, right
    late: int = 5  # after how many milliseconds a note is heard clearly. A bow takes longer than a drum
    octaves: int = 0  # above the written notes
    rings: bool = False  # whether strings ring until the chord changes


ORCHESTRA = {
    "drums": Player(48, 88, 64), "timpani": Player(47, 96, 56), "bass": Player(32, 68, 64, octaves=-1), "cello": Player(48, 84, 90, 90),
    "violin": Player(48, 104, 38, 90), "strings": Player(49, 50, 64, 175), "flute": Player(73, 85, 50, 52), "clarinet": Player(71, 85, 82, 30),
    "horn": Player(60, 92, 76, 70, -1), "trumpet": Player(56, 84, 80, 12, -1), "bells": Player(8, 127, 40, 5, 1),
    "guitar": Player(24, 76, 90, rings=True), "harp": Player(46, 74, 34, rings=True),
}
# The number of each drum, and how loud it is.
DRUMS = {"snare": (38, 0.75), "maracas": (70, 0.45), "cymbal": (57, 0.5), "shaker": (82, 0.6)}


def accent(at, eighths):
    """Returns how loud an eighth is played. Each four bars swell and fade."""
    return (1.0 if at % eighths == 0 else 0.85 if at % 2 == 0 else 0.75) * (0.88 + 0.2 * np.sin(np.pi * (at / eighths / 4 % 1)))


def score(piece):
    """Yields for each note: the player, the start, the step in the scale, the length (in eighths) and the volume."""
    start = 0
    for part, tune_players, others in piece.form:
        chords, tune = piece.parts[part]
        chords = read_chords(chords, piece.eighths)
        for at, step, length in read_tune(tune, piece.eighths):
            first, *second = tune_players.split()
            yield first, start + at, step, length, accent(at, piece.eighths)
            if second:
                yield second[0], start + at, second_voice(step, chords[at][0]), length, 0.45
        for player in others.split():
            if player == "strings":
                yield from held_chords(chords, start)
                continue
            pattern, rings = piece.patterns[player].split(), player not in DRUMS and ORCHESTRA[player].rings
            for at, (root, lowest) in enumerate(chords):
                sign = pattern[at % len(pattern)]
                if sign != ".":
                    step = lowest + 7 * (sign == "X") if sign in "xX" else notes_of(root, -6)[int(sign)]
                    end = at + 1
                    while end < len(chords) and (chords[end] == chords[at] if rings else pattern[end % len(pattern)] == "."):
                        end += 1
                    yield player, start + at, step, end - at, accent(at, piece.eighths)
        start += len(chords)


def held_chords(chords, start):
    """Yields a note of the strings for each voice, held until the chord changes."""
    changes = [at for at in range(len(chords)) if at == 0 or chords[at] != chords[at - 1]] + [len(chords)]
    for at, end in zip(changes, changes[1:]):
        for step in notes_of(chords[at][0], -6)[2:5]:
            yield "strings", start + at, step, end - at, 1.0


def notes(piece, eighth):
    """Yields the piece as MIDI messages, each with its time in milliseconds."""
    human = np.random.default_rng(12)
    channels = {name: (number + 9) % 16 for number, name in enumerate(ORCHESTRA)}  # channel 9 is for drums
    for name, player in ORCHESTRA.items():
        yield 0, 0xC0 + channels[name], player.instrument
        yield 0, 0xB0 + channels[name], 7, player.volume
        yield 0, 0xB0 + channels[name], 10, player.side
    for name, at, step, held, loud in score(piece):
        drum, strength = DRUMS.get(name, (0, 1))
        name = "drums" if drum else name
        player, channel, (octave, note) = ORCHESTRA[name], channels[name], divmod(step, 7)
        key = drum or 60 + 12 * (octave + player.octaves) + SCALE[note]
        start = LEAD + at * eighth - player.late + human.normal(0, 4)
        end = start + held * eighth - 25
        yield start, 0x90 + channel, key, min(127, int(105 * np.sqrt(loud * strength) * human.uniform(0.95, 1.05)))
        yield end, 0x80 + channel, key, 0
        if not drum and not player.rings:  # long notes swell and fade
            for part in np.linspace(0, 1, 20) if held > 2 else [0.15]:
                yield start + part * (end - start), 0xB0 + channel, 11, int(103 + 24 * np.sin(np.pi * part ** 0.7))


def play(piece):
    """Returns the samples of both channels. Sounds that fade after the end are added to the beginning."""
    eighths = sum(len(read_chords(piece.parts[part][0], piece.eighths)) for part, *_ in piece.form)
    length = round(eighths * 1500 / piece.beats_a_minute) * RATE // 50  # in whole packets of 20 ms
    eighth = 1000 * length / RATE / eighths
    wave = sounds.perform(notes(piece, eighth), length // RATE + 5, RATE)
    wave = np.pad(wave, ((0, 0), (0, -wave.shape[1] % length))).reshape(2, -1, length).sum(1)
    return np.roll(wave, -LEAD * RATE // 1000, 1)


def loudness(sides):
    """Returns the loudness in LUFS. Passages that are much quieter than the others don't count."""
    block = 2 * RATE // 5
    parts = np.fft.rfft(sides[:, :sides.shape[1] // block * block].reshape(2, -1, block))
    # How well people hear each frequency: the two filters of the standard ITU-R BS.1770, for 48,000 samples a second.
    z = np.exp(-2j * np.pi * np.arange(parts.shape[2]) / block)
    heard = (np.polyval((1.19839281, -2.69169619, 1.53512486), z) / np.polyval((0.73248077, -1.69065929, 1), z)
             * np.polyval((1, -2, 1), z) / np.polyval((0.99007225, -1.99004745, 1), z))
    power = 2 * (np.abs(parts * heard) ** 2).sum((0, 2)) / block ** 2
    return 10 * np.log10(power[power > power.mean() / 10].mean()) - 0.691


def bank(name):
    sides = play(PIECES[name])
    gain = 10 ** ((LOUDNESS - loudness(sides)) / 20) * np.abs(sides).max()
    about = {"Path": f"event:/music/{name}", "Group": "vca:/music", "Gain": round(gain, 3), "IsLoop": True}
    return sounds.bank([(about, sounds.compress(sides.T, RATE, is_loop=True))])


def main():
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    names = [name for name in PIECES if name != "dialogue"]  # the server sends the music for dialogues
    with concurrent.futures.ThreadPoolExecutor() as threads:
        banks = dict(zip(names, threads.map(bank, names)))
    for old in folder.glob("music_*.bank"):
        old.unlink()
    for name, content in banks.items():
        (folder / f"music_{name}.bank").write_bytes(content)


if __name__ == "__main__":
    main()

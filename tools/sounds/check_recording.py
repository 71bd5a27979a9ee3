#!/usr/bin/python3
"""Analyses a recording of the game: clipping, sudden loud moments, and old music that continues under the new one.

    tools/fingers/play NAME sound fight , ...       records while the game is played
    python3 tools/sounds/check_recording.py build/play/NAME/fight.wav

Each result is printed with the sounds that were started just before.
"""
import sys
from pathlib import Path

if len(sys.argv) != 2 or "--help" in sys.argv: sys.exit(print(__doc__))

import numpy as np
from scipy.io import wavfile
from scipy.ndimage import percentile_filter
from scipy.signal import fftconvolve

from check import read
from synth import RATE, count, weighted

MUSIC = Path(__file__).resolve().parents[2] / "content/resources/Audio/Music"


def decibels(power):
    return -0.691 + 10 * np.log10(power + 1e-12)


def smoothed(power, length):
    """Returns the average power over `length` seconds, a hundred times per second."""
    total = np.concatenate(([0], np.cumsum(power)))
    return (total[count(length) :] - total[: -count(length)])[:: count(0.01)] / count(length)


def before(notes, time, length=0.5):
    return ", ".join(what for at, what in notes if time - length <= at <= time + 0.1)


def moments(found, gap=1.0):
    """Returns the strongest of each group of (strength, time) that are close together."""
    groups = []
    for strength, time in found:
        if groups and time - groups[-1][-1][1] < gap:
            groups[-1].append((strength, time))
        else:
            groups.append([(strength, time)])
    return [max(group) for group in groups]


def report_clipping(samples, notes):
    clipped = np.flatnonzero(np.abs(samples.astype(int)).max(0) >= 32767)
    print(f"-- {len(clipped)} clipped samples")
    for _, time in moments([(0, at / RATE) for at in clipped]):
        print(f"{time:8.2f} s: {before(notes, time)}")


def report_peaks(sound, notes):
    """Prints the moments that are at least 6 dB louder than 90 percent of the surrounding half minute."""
    power = (weighted(sound) ** 2).sum(0)
    for name, length in (("400 ms", 0.4), ("50 ms", 0.05)):
        short = decibels(smoothed(power, length))
        rest = np.maximum(percentile_filter(short[::5], 90, 600).repeat(5)[: len(short)], -40)
        loudest = short.argmax()
        print(f"-- peaks of {name}: maximum {short[loudest]:.1f} LUFS at {loudest / 100:.2f} s, normal level there {rest[loudest]:.1f}")
        above = short - rest
        for strength, time in moments([(above[i], i / 100) for i in np.flatnonzero(above > 6)]):
            print(f"{time:8.2f} s: {strength:.1f} dB above the normal level: {before(notes, time)}")


def follow(sound, song, start, at, slack):
    """Searches for the song in the 4 seconds from `start` on. It is expected at its sample `at`, with a tolerance of
    `slack`. Returns its volume, the certainty as a multiple of chance, and the sample at which it was found."""
    reach = count(1)
    part = np.diff(sound[:, count(start) : count(start) + count(4)].mean(0), 2)  # only high frequencies, since other songs have the same low notes
    places = np.arange(at - reach, at + reach + len(part) + 2) % len(song)
    near = np.diff(song[places], 2)
    match = fftconvolve(near, part[::-1], mode="valid")
    best = reach - slack + np.abs(match[reach - slack : reach + slack + 1]).argmax()
    chance = np.sqrt(np.mean(match**2)) + 1e-9
    return match[best] / ((near[best : best + len(part)] ** 2).sum() + 1e-9), abs(match[best]) / chance, at - reach + best


def report_overlapping_songs(sound, notes):
    print("-- songs that continue during the next one")
    length = sound.shape[1] / RATE
    began = [(at, what[5:]) for at, what in notes if what.startswith("song ")]
    for (start, name), (end, after) in zip(began, began[1:]):
        if end - start < 5 or name == after: continue
        song = read(MUSIC / (name + ".ogg")).mean(0)
        middle = (start + end - 4) / 2
        usual, certain, at = follow(sound, song, middle, count(middle - start), count(1))
        if certain < 10: continue  # the song started before the recording, or was not audible
        print(f"{name} at {usual:.2f} ({certain:.0f} times chance) until {end:.2f}, then {after}:", end=" ")
        heard = []
        for late in np.arange(0.7, min(40, length - end - 4), 4):
            share, certain, _ = follow(sound, song, end + late, at + count(end + late - middle), 2)
            heard.append(f"{share / usual:.3f}" if certain > 5 else "-")
        print(" ".join(heard))


def main():
    path = Path(sys.argv[1])
    rate, samples = wavfile.read(path)
    assert rate == RATE
    lines = [line.split(" ", 1) for line in path.with_suffix(".txt").read_text().splitlines()]
    notes = [(float(at), what) for at, what in lines]
    sound = samples.T / 32768
    report_clipping(samples.T, notes)
    report_peaks(sound, notes)
    report_overlapping_songs(sound, notes)


if __name__ == "__main__":
    main()

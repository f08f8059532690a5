#!/usr/bin/python3
"""Mixes the sounds of played stages as a player would hear them, and lists what is too loud or too soft.

    mix.py [--stages 5] [--wav FILE] [TRACE...]

A trace is a file written by the script command `trace`, which lists the sounds in each frame.
Without one, build/kestrev plays some stages by itself first. --wav saves the mix as a sound file."""
import argparse
import functools
import json
import pathlib
import subprocess
import sys
import tempfile

try:
    import numpy as np
    from scipy.io import wavfile
except ModuleNotFoundError as missing:
    sys.exit(f'{missing.name} is missing: tools/sound/sound.md lists the packages that sounds need')

from measure import loudness, read
from synth import SR, length

ROOT = pathlib.Path(__file__).resolve().parents[2]
FILES = ROOT / 'assets/sounds/files'
FPS = 60
FRAME = SR // FPS  # samples
STAGE = """wait 2
debug Backstage
until ScreenOpened
wait 1
trace {trace}
press startStageAutoTestButton
until PopupOpened 900
wait 8
"""
# Each of these must be louder than the one before: beginnings of the sounds' names.
ORDER = dict(throw=('weapon_shoot',),
             miss=('weapon_ground', 'brick_ground'),
             fall=('character_hit_bones',),
             hit=('character_hit_body',),
             blast=('rocket_explosion', 'arrow_firework_main', 'burning_ball_upgrade_boom', 'dubstep_grenade',
                    'nyan_cat_main'))
MEASURED_SECONDS = .3  # from the beginning of a sound
ALONE_SECONDS = .25  # sounds that are nearer to a louder one aren't measured
# How OpenAL pans mono sounds: positions from left to right, and the level of the right speaker at each.
PAN = (-1, -.4, 0, .4, 1), (0, .288, .596, .868, 1)


def play(seed, trace):
    """Lets the computer play a stage, and writes the trace."""
    script = trace.with_suffix('.txt')
    script.write_text(STAGE.format(trace=trace))
    with tempfile.TemporaryDirectory() as profile:
        command = [ROOT / 'build/kestrev', '--headless', '--debug', '--seed', str(seed),
                   '--profile', profile, '--script', script]
        subprocess.run(command, check=True, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)


@functools.cache
def samples(name):
    """Returns the samples of a sound file, and whether it is stereo."""
    x = read(FILES / f'{name}.ogg', 2)
    return x, not np.array_equal(x[:, 0], x[:, 1])


class Playback:
    """One playback of a sound. `first` is the number of the frame in which it begins.
    `frames` has its position in the file, its volume, pan and pitch in each frame."""

    def __init__(self, first, file, sound, kind):
        self.first, self.file, self.sound, self.kind, self.frames = first, file, sound, kind, []

    def end(self):
        return self.first + len(self.frames)

    def render(self):
        """Returns the playback as stereo samples."""
        x, is_stereo = samples(self.file)
        positions, volumes, pans = (np.array([frame[key] for frame in self.frames])
                                    for key in ('position', 'volume', 'pan'))
        positions = np.unwrap(positions, period=len(x) / SR) * SR  # loops start again at 0
        end = positions[-1] + FRAME * self.frames[-1]['pitch']
        t = np.arange(len(positions) * FRAME) / FRAME  # in frames
        places = np.interp(t, np.arange(len(positions) + 1), [*positions, end])
        before = places.astype(int)
        fraction = (places - before)[:, None]
        y = x[before % len(x)] * (1 - fraction) + x[(before + 1) % len(x)] * fraction
        y = y * np.interp(t, np.arange(len(volumes)), volumes)[:, None]
        if is_stereo:
            return y
        pan = np.interp(t, np.arange(len(pans)), pans)
        return y * np.stack([np.interp(-pan, *PAN), np.interp(pan, *PAN)], 1)


def read_traces(traces):
    """Returns all playbacks in the order of their start, and for each frame whether it shows a result."""
    sounds = {file: (name, entry['template'].split('/')[1])
              for name, entry in json.loads((ROOT / 'assets/sounds/sounds.json').read_text()).items()
              for file in entry.get('randomClips', [entry['clip']])}
    playbacks, results = {}, []
    for trace in traces:
        with open(trace) as lines:
            for line in lines:
                frame = json.loads(line)
                for sound in frame['sounds']:
                    new = Playback(len(results), sound['file'], *sounds[sound['file']])
                    playbacks.setdefault((trace, sound['run']), new).frames.append(sound)
                results.append('Result' in frame['popups'])
    return list(playbacks.values()), np.array(results)


def part(x, first, seconds):
    """Returns some seconds of a sound, from the frame `first` on."""
    return x[first * FRAME:first * FRAME + length(seconds)]


def check_order(playbacks, mix, music):
    """Prints how loud the kinds of sounds in ORDER are, and yields a fault if one is too soft."""
    print(f'{"":10} number   LUFS  above the music')
    last = -99
    names = list(ORDER)
    for rank, name in enumerate(names):
        louder = tuple(start for other in names[rank + 1:] for start in ORDER[other])
        others = [playback.first for playback in playbacks if playback.sound.startswith(louder)]
        alone = [playback.first for playback in playbacks if playback.sound.startswith(ORDER[name])
                 and all(abs(playback.first - other) >= ALONE_SECONDS * FPS for other in others)]
        if not alone:
            print(f'{name:10}{0:7}')
            continue
        now, behind = np.median([[loudness(part(x, first, MEASURED_SECONDS), True) for x in (mix, music)]
                                 for first in alone], axis=0)
        print(f'{name:10}{len(alone):7}{now:7.1f}{now - behind:7.1f}')
        if now <= last:
            yield f'{name} is no louder than the sounds that should be softer'
        last = now


def check_announcer(playbacks, mix, announcer):
    """Prints how clearly each line of the announcer is heard, and yields a fault for lines that aren't clear
    or that overlap."""
    lines = [playback for playback in playbacks if playback.kind == 'announcer']
    for playback, after in zip(lines, lines[1:] + [None]):
        seconds = len(playback.frames) / FPS
        if seconds < .9 * len(samples(playback.file)[0]) / SR:
            continue  # the trace ends before the announcer does
        above = (loudness(part(announcer, playback.first, seconds), True)
                 - loudness(part(mix - announcer, playback.first, seconds), True))
        print(f'{playback.first / FPS:7.1f} s {playback.file:14}{above:5.1f} dB above all else')
        if above < 10:
            yield f'{playback.file}: only {above:.1f} dB above all else'
        if after and after.first < playback.end():
            yield f'{after.file} begins before {playback.file} has ended'


def check_peaks(mix):
    over = np.max(np.abs(mix), axis=1) > 1
    print(f'above full scale: {np.sum(over) / SR * 1000:.0f} ms, which the output limiter turns down; '
          f'peak {20 * np.log10(np.max(np.abs(mix))):.1f} dB')
    if np.sum(over) / len(over) > 1e-4:
        yield 'the mix is often above full scale'


def check_results(playbacks, results):
    """Yields sounds that don't stop when the result is shown."""
    for playback in playbacks:
        seconds = np.sum(results[playback.first:playback.end()]) / FPS
        if seconds > 5 and playback.kind not in ('music', 'place', 'crowd', 'announcer'):
            yield f'{playback.file} goes on for {seconds:.0f} s while the result is shown'


def report(traces, wav=None):
    """Mixes the sounds of the traces, and prints measurements and faults. wav: a file for the mix."""
    playbacks, results = read_traces(traces)
    stems = {name: np.zeros((len(results) * FRAME, 2), np.float32)
             for name in ('music', 'announcer', 'place', 'rest')}
    for playback in playbacks:
        y = playback.render()
        stem = stems.get(playback.kind, stems['rest'])
        stem[playback.first * FRAME:playback.first * FRAME + len(y)] += y
    mix = sum(stems.values())
    print(f'{len(results) / FPS:.0f} s, {len(playbacks)} sounds')
    faults = [*check_order(playbacks, mix, stems['music']),
              *check_announcer(playbacks, mix, stems['announcer']),
              *check_peaks(mix),
              *check_results(playbacks, results)]
    print('\n'.join(faults) or 'no faults')
    if wav:
        wavfile.write(wav, SR, mix.astype(np.float32))


if __name__ == '__main__':
    parser = argparse.ArgumentParser(description=__doc__,
                                     formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument('--stages', type=int, default=5)
    parser.add_argument('--wav')
    parser.add_argument('traces', nargs='*', type=pathlib.Path)
    options = parser.parse_args()
    with tempfile.TemporaryDirectory() as folder:
        if not options.traces:
            options.traces = [pathlib.Path(folder) / f'trace{seed}' for seed in range(1, options.stages + 1)]
            for seed, trace in enumerate(options.traces, 1):
                play(seed, trace)
        report(options.traces, options.wav)

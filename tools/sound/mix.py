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
FRAME = SR // 60
STAGE = """wait 2
debug Backstage
until ScreenOpened
wait 1
trace {trace}
press startStageAutoTestButton
until PopupOpened 900
wait 8
"""
# Each of these must be louder than the one before, measured over its first FIRST seconds.
# Sounds within ALONE seconds of a louder kind aren't counted.
ORDER = dict(throw=('weapon_shoot',),
             miss=('weapon_ground', 'brick_ground'),
             fall=('character_hit_bones',),
             hit=('character_hit_body',),
             blast=('rocket_explosion', 'arrow_firework_main', 'burning_ball_upgrade_boom', 'dubstep_grenade',
                    'nyan_cat_main'))
FIRST, ALONE = .3, .25
# How OpenAL pans mono sounds: positions from left to right, and the level of the right speaker at each.
PAN = (-1, -.4, 0, .4, 1), (0, .288, .596, .868, 1)


def play(seed, trace):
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
    """One playback of a sound, with its position in the file, its volume and its panning in each frame."""

    def __init__(self, first, name):
        self.first, self.name, self.frames = first, name, []

    def render(self):
        """Returns the playback as stereo samples."""
        x, is_wide = samples(self.name)
        at, gain, pan = (np.array([frame[key] for frame in self.frames])
                         for key in ('position', 'volume', 'pan'))
        at = np.unwrap(at, period=len(x) / SR) * SR
        t = np.arange(len(at) * FRAME) / FRAME
        place = np.interp(t, np.arange(len(at) + 1), [*at, at[-1] + FRAME * self.frames[-1]['pitch']])
        gain = np.interp(t, np.arange(len(at)), gain)
        whole = place.astype(int)
        part = (place - whole)[:, None]
        y = x[whole % len(x)] * (1 - part) + x[(whole + 1) % len(x)] * part
        if is_wide:
            return y * gain[:, None]
        side = np.interp(t, np.arange(len(at)), pan)
        return y * gain[:, None] * np.stack([np.interp(way * side, *PAN) for way in (-1, 1)], 1)


def read_traces(traces):
    """Returns all playbacks in the order of their start, and for each frame whether it shows a result."""
    playbacks, results = {}, []
    for trace in traces:
        with open(trace) as lines:
            for line in lines:
                frame = json.loads(line)
                for sound in frame['sounds']:
                    new = Playback(len(results), sound['file'])
                    playbacks.setdefault((trace, sound['run']), new).frames.append(sound)
                results.append('Result' in frame['popups'])
    return list(playbacks.values()), np.array(results)


def report(traces, wav=None):
    keys = {file: (key, row['template'].split('/')[1])
            for key, row in json.loads((ROOT / 'assets/sounds/sounds.json').read_text()).items()
            for file in row.get('randomClips', [row['clip']])}
    playbacks, results = read_traces(traces)
    stems = {name: np.zeros((len(results) * FRAME, 2), np.float32)
             for name in ('music', 'announcer', 'place', 'rest')}
    for playback in playbacks:
        kind = keys[playback.name][1]
        y = playback.render()
        stems[kind if kind in stems else 'rest'][playback.first * FRAME:playback.first * FRAME + len(y)] += y
    mix, faults = sum(stems.values()), []

    def part(stem, start, seconds):
        return stem[start * FRAME:start * FRAME + length(seconds)]

    print(f'{len(results) / 60:.0f} s, {len(playbacks)} sounds\n{"":10} number   LUFS  above the music')
    last = -99
    louder = list(ORDER)
    for rank, name in enumerate(louder):
        mine = [playback for playback in playbacks if keys[playback.name][0].startswith(ORDER[name])]
        others = [playback.first for playback in playbacks for other in louder[rank + 1:]
                  if keys[playback.name][0].startswith(ORDER[other])]
        alone = [playback for playback in mine
                 if not any(abs(playback.first - other) < ALONE * 60 for other in others)]
        heard = [(loudness(part(mix, playback.first, FIRST), True),
                  loudness(part(stems['music'], playback.first, FIRST), True))
                 for playback in alone]
        if not heard:
            print(f'{name:10}{0:7}')
            continue
        now, music = np.median(heard, axis=0)
        print(f'{name:10}{len(heard):7}{now:7.1f}{now - music:7.1f}')
        if now <= last:
            faults.append(f'{name} is no louder than the sounds that should be softer')
        last = now

    lines = [playback for playback in playbacks if keys[playback.name][1] == 'announcer']
    all_else = mix - stems['announcer']
    for playback, after in zip(lines, lines[1:] + [None]):
        s = len(playback.frames) / 60
        if s < .9 * len(samples(playback.name)[0]) / SR:
            continue  # the trace ends before the announcer does
        above = (loudness(part(stems['announcer'], playback.first, s), True)
                 - loudness(part(all_else, playback.first, s), True))
        print(f'{playback.first / 60:7.1f} s {playback.name:14}{above:5.1f} dB above all else')
        if above < 10:
            faults.append(f'{playback.name}: only {above:.1f} dB above all else')
        if after and after.first < playback.first + len(playback.frames):
            faults.append(f'{after.name} begins before {playback.name} has ended')

    over = np.max(np.abs(mix), axis=1) > 1
    print(f'above full scale: {np.sum(over) / SR * 1000:.0f} ms, which the output limiter turns down; '
          f'peak {20 * np.log10(np.max(np.abs(mix))):.1f} dB')
    if np.sum(over) / len(over) > 1e-4:
        faults.append('the mix is often above full scale')
    for playback in playbacks:
        end = playback.first + len(playback.frames)
        seconds = np.sum(results[playback.first:end]) / 60
        if seconds > 5 and keys[playback.name][1] not in ('music', 'place', 'crowd', 'announcer'):
            faults.append(f'{playback.name} goes on for {seconds:.0f} s while the result is shown')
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

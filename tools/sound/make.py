#!/usr/bin/python3
"""Makes the sounds in assets/sounds/ from the recipes in recipes/, and measures them.

    make.py [--check] [NAME...]

NAME is a sound, such as character_hit_body, or a pattern, such as 'crowd*'.
Without names, it makes all sounds, which takes about a minute. --check only measures the existing files.
"""
import argparse
import fnmatch
import importlib
import json
import pathlib
import subprocess
import sys
from multiprocessing import Pool

parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument('--check', action='store_true')
parser.add_argument('names', nargs='*', metavar='NAME')
options = parser.parse_args()  # before the imports, so that --help works without the packages

try:
    import numpy as np
    from scipy import ndimage, signal
    from scipy.io import wavfile
except ModuleNotFoundError as missing:
    sys.exit('%s is missing: tools/sound/sound.md lists the packages that sounds need' % missing.name)

from measure import loudness, report
from registry import DEFAULTS, KINDS, sounds
from synth import SR, length, seed

HERE = pathlib.Path(__file__).resolve().parent
SOUNDS = HERE.parent.parent / 'assets/sounds'
TEMPLATES = HERE.parent.parent / 'assets/settings/sounds'
CEILING = 10 ** (-1.5 / 20)
for family in sorted((HERE / 'recipes').glob('*.py')):
    importlib.import_module('recipes.' + family.stem)


def trim(x, loop):
    if loop:
        return x
    size = np.max(np.abs(x), axis=-1) if x.ndim > 1 else np.abs(x)
    heard = np.flatnonzero(size > np.max(size) * .004)
    x = x[max(0, heard[0] - 20):heard[-1] + length(.01)].copy()
    start, end = np.linspace(0, 1, 20), np.linspace(1, 0, min(len(x), length(.02)))
    x[:20] = (x[:20].T * start).T
    x[-len(end):] = (x[-len(end):].T * end).T
    return x


def limit(x):
    """Limiter: lowers the volume around peaks for some milliseconds, instead of clipping them."""
    size = np.max(np.abs(x), axis=-1) if x.ndim > 1 else np.abs(x)
    gain = np.minimum(1, CEILING / np.maximum(size, 1e-9))
    if np.min(gain) >= 1:
        return x
    n = length(.003)
    window = np.hanning(n)
    lowest_gain = ndimage.minimum_filter1d(gain, 2 * (n // 2) + 1)
    smooth_gain = ndimage.convolve1d(lowest_gain, window / window.sum(), mode='nearest')
    return (x.T * smooth_gain).T


def names(key):
    return [key + (f'_{take}' if take > 1 else '') + '.ogg' for take in range(1, sounds[key]['takes'] + 1)]


def make(job):
    key, take = job
    plan = sounds[key]
    seed(key, take)
    x = trim(np.nan_to_num(plan['recipe']()), plan['loop'])
    rumble = signal.butter(2, 28, 'high', fs=SR, output='sos')
    x = signal.sosfilt(rumble, np.concatenate([x, x]) if plan['loop'] else x, axis=0)[-len(x):]
    for _ in range(4):
        x = limit(x * 10 ** ((plan['loudness'] - loudness(x, plan['whole'])) / 20))
    wav = SOUNDS / 'files' / f'.{key}{take}.wav'
    wavfile.write(wav, SR, x.astype(np.float32))
    subprocess.run(['oggenc', '-Q', '--serial', '1', '-q', str(plan['quality']), wav,
                    '-o', SOUNDS / 'files' / names(key)[take - 1]], check=True, stderr=subprocess.DEVNULL)
    wav.unlink()


def properties(plan):
    """Returns a sound's settings for the game.
    Loops, which include music and ambience, are never stopped to make room for others."""
    is_theme = plan['group'] == 'music' and not plan.get('onstage')
    return dict(soundType='Music' if is_theme else 'Common', outputGroup=plan['group'],
                loop=plan['loop'], priority=plan['priority'], volume=plan.get('volume', 1),
                canBeStoppedAutomatically=not plan['loop'], soundLimit=plan['limit'],
                spatialBlend=plan['side'])


def write_list():
    """Writes a template for each kind of sound, and sounds.json with what differs from the templates."""
    common = {}
    for kind, changes in KINDS.items():
        plan = DEFAULTS | changes
        common[kind] = properties(plan)
        template = common[kind] | dict(pitchVariation=plan['pitch'])
        (TEMPLATES / f'{kind}.json').write_text(json.dumps(template, indent=2) + '\n')
    rows = []
    for key, plan in sorted(sounds.items()):
        files = [name[:-4] for name in names(key) if (SOUNDS / 'files' / name).exists()]
        if files:
            row = dict(template='sounds/' + plan['kind'], clip=files[0])
            if len(files) > 1:
                row |= dict(playRandomClip=True, randomClips=files)
            row |= {name: value for name, value in properties(plan).items()
                    if value != common[plan['kind']][name]}
            rows.append(f' "{key}": {json.dumps(row)}')
    (SOUNDS / 'sounds.json').write_text('{\n' + ',\n'.join(rows) + '\n}\n')


if __name__ == '__main__':
    wanted = options.names or ['*']
    for pattern in wanted:
        if not fnmatch.filter(sounds, pattern):
            parser.error(f'there is no sound {pattern}; there are: {" ".join(sorted(sounds))}')
    keys = [key for key in sounds if any(fnmatch.fnmatch(key, w) for w in wanted)]
    if not options.check:
        jobs = [(key, take) for key in keys for take in range(1, sounds[key]['takes'] + 1)]
        with Pool() as pool:
            pool.map(make, jobs, chunksize=1)
        write_list()
        if wanted == ['*']:
            there = {path.name for path in (SOUNDS / 'files').glob('*.ogg')}
            for old in there - {name for key in sounds for name in names(key)}:
                (SOUNDS / 'files' / old).unlink()
    report({key: (sounds[key], [SOUNDS / 'files' / name for name in names(key)]) for key in keys})

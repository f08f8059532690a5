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
HIGHEST_PEAK = 10 ** (-1.5 / 20)  # -1.5 dB
for file in sorted((HERE / 'recipes').glob('*.py')):
    importlib.import_module('recipes.' + file.stem)  # adds its recipes to `sounds`


def trim(x):
    """Cuts off the silence at both ends, and fades them."""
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
    gain = np.minimum(1, HIGHEST_PEAK / np.maximum(size, 1e-9))
    if np.min(gain) >= 1:
        return x
    n = length(.003)
    window = np.hanning(n)
    lowest_gain = ndimage.minimum_filter1d(gain, 2 * (n // 2) + 1)
    smooth_gain = ndimage.convolve1d(lowest_gain, window / window.sum(), mode='nearest')
    return (x.T * smooth_gain).T


def file_names(key):
    """Returns the names of a sound's files, one for each take."""
    return [key + (f'_{take}' if take > 1 else '') + '.ogg' for take in range(1, sounds[key]['takes'] + 1)]


def make(job):
    """Makes one take of a sound and writes its file. job: (the sound's name, the take's number)."""
    key, take = job
    settings = sounds[key]
    seed(key, take)
    x = np.nan_to_num(settings['recipe']())
    remove_rumble = signal.butter(2, 28, 'high', fs=SR, output='sos')
    if settings['loop']:  # filter it twice and keep the second pass, so that the ends still match
        x = signal.sosfilt(remove_rumble, np.concatenate([x, x]), axis=0)[-len(x):]
    else:
        x = signal.sosfilt(remove_rumble, trim(x), axis=0)
    for _ in range(4):  # the limiter makes the sound softer, so set the loudness again
        x = limit(x * 10 ** ((settings['loudness'] - loudness(x, settings['whole'])) / 20))
    wav = SOUNDS / 'files' / f'.{key}{take}.wav'
    wavfile.write(wav, SR, x.astype(np.float32))
    ogg = SOUNDS / 'files' / file_names(key)[take - 1]
    subprocess.run(['oggenc', '-Q', '--serial', '1', '-q', str(settings['quality']), wav, '-o', ogg],
                   check=True, stderr=subprocess.DEVNULL)
    wav.unlink()


def properties(settings):
    """Returns a sound's settings as the game reads them.
    Loops, which include music and ambience, are never stopped to make room for others."""
    is_theme = settings['group'] == 'music' and not settings['scene_music']
    return dict(soundType='Music' if is_theme else 'Common', outputGroup=settings['group'],
                loop=settings['loop'], priority=settings['priority'], volume=1,
                canBeStoppedAutomatically=not settings['loop'], soundLimit=settings['limit'],
                spatialBlend=settings['side'])


def write_list():
    """Writes a template for each kind of sound, and sounds.json with what differs from the templates."""
    common = {}
    for kind, changes in KINDS.items():
        settings = DEFAULTS | changes
        common[kind] = properties(settings)
        template = common[kind] | dict(pitchVariation=settings['pitch'])
        (TEMPLATES / f'{kind}.json').write_text(json.dumps(template, indent=2) + '\n')
    rows = []
    for key, settings in sorted(sounds.items()):
        clips = [name[:-4] for name in file_names(key) if (SOUNDS / 'files' / name).exists()]
        if clips:
            row = dict(template='sounds/' + settings['kind'], clip=clips[0])
            if len(clips) > 1:
                row |= dict(playRandomClip=True, randomClips=clips)
            row |= {name: value for name, value in properties(settings).items()
                    if value != common[settings['kind']][name]}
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
            for old in there - {name for key in sounds for name in file_names(key)}:
                (SOUNDS / 'files' / old).unlink()
    report({key: (sounds[key], [SOUNDS / 'files' / name for name in file_names(key)]) for key in keys})

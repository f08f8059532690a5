#!/usr/bin/env python3
"""Makes the drawings of the interface: pieces/, skeletons/ and inks.json in assets/ui/, and assets/icon.png.

    tools/art/ui/make.py              all, with previews: kit.png and skeletons.png in build/pictures/
    tools/art/ui/make.py pieces       only these; or: skeletons, inks, icon

Layouts aren't made: they are written by hand, as format.md describes."""
import json
import os
import shutil
import subprocess
import sys
import tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit'), os.path.join(HERE, '..', 'figures')]
sys.dont_write_bytecode = True
from rooms import *  # noqa: E402

UI = os.path.join(ASSETS, 'ui')
# Names of pieces that aren't made here, because they are drawn by hand, such as 'icon_gear'.
HAND_DRAWN = []


def bent(shape):
    """How much lines would be distorted when the game stretches the piece.
    That happens to slanting lines and circles across a slice."""
    left, top, right, bottom = shape.stretch
    worst = 0
    for d in re.findall(r' d="([^"]*)"', shape.art):
        for ring_ in d.split('M')[1:]:
            points = [tuple(map(float, v.split()[-2:])) for v in re.findall(r'[^LQAZ]+', ring_) if v.strip()]
            for (x1, y1), (x2, y2) in zip(points, points[1:] + points[:1]):
                for a, b, c, d_, one, two in ((x1, x2, y1, y2, left, shape.width - right),
                                              (y1, y2, x1, x2, top, shape.height - bottom)):
                    sliced = one or two < (shape.width if a is x1 else shape.height)
                    crossed = any(min(a, b) < line - .01 and max(a, b) > line + .01 for line in (one, two))
                    if sliced and crossed:
                        worst = max(worst, abs(d_ - c))
    for x, y, r in re.findall(r'cx="([^"]*)" cy="([^"]*)" r="([^"]*)"', shape.art):
        x, y, r = float(x), float(y), float(r)
        across = left + right and any(x - r < line < x + r for line in (left, shape.width - right))
        along = top + bottom and any(y - r < line < y + r for line in (top, shape.height - bottom))
        if across or along:
            worst = max(worst, r)
    return worst


def write(path, text):
    """Saves a file. Returns what is wrong with it."""
    save(path, text)
    faults = lint(path) if path.endswith('.svg') else []
    return ['%s: %s' % (os.path.basename(path), fault) for fault in faults]


def make_pieces():
    folder = os.path.join(UI, 'pieces')
    everything = {name: piece_of(name) for name in [*PIECES, *signs(), *LAZY_PIECES]
                  if name not in HAND_DRAWN}
    for name, shape in everything.items():
        faults = write(os.path.join(folder, name + '.svg'), shape.file())
        if shape.stretch and bent(shape) > 2:
            faults.append('%s is distorted by %s when stretched' % (name, n(bent(shape))))
        for fault in faults:
            print(fault)
    art, x, y, row = '', 30, 30, 0
    for name, shape in sorted(everything.items(),
                              key=lambda item: (-(min(260, item[1].height) // 30), item[0])):
        k = min(1, 420 / shape.width, 260 / shape.height)
        wide, high = shape.width * k, shape.height * k
        if x + max(wide, 9 * len(name)) > 3370:
            x, y, row = 30, y + row + 52, 0
        if shape.width >= 2000:  # backgrounds reach beyond their edges, so they are clipped
            shown = '<svg width="%s" height="%s">%s</svg>' % (shape.width, shape.height, shape.art)
        else:
            shown = shape.art if name == 'thread' else hung(shape.art, .7)
        art += group(shown, x, y, sx=k)
        art += ('<text x="%s" y="%s" font-family="Lato" font-size="17" fill="%s">%s</text>'
                % (n(x), n(y + high + 30), INKS['paper'], name))
        x, row = x + max(wide, 9 * len(name)) + 26, max(row, high)
    draw(os.path.join(PREVIEWS, 'kit.png'), picture(3400, round(y + row + 60), art, back='sky6'))


# What skeletons.png shows: (skeleton, skin, scale, middle of the view, animations and their times).
STRIPS = (
    ('emote_figure', 'emote_left', .8, 80, (('happy', (.08, .16, .5, .9)), ('hello', (.3, .5, .8, 1)))),
    ('emote_figure', 'emote_right', .8, 80,
     (('scared', (.1, .3, .5, 1.2)), ('bye_flipped', (.5, .7, 1.9, 2.2)))),
    ('clock', 'clock', 1.3, 0, (('ring', (0, 1.1, 2.1, 3.1, 3.42, 4, 4.5, 4.9)),)),
    ('stage_arrow', 'stage_arrow', .34, (150, 0),
     (('stage1', (.24, .3, .37)), ('stage2', (.24, .36, .5, .62, .8)))),
    ('chest', 'chest', .5, 110, (('jump', (.12, .28)), ('unlock', (.7, 1.3, 1.7)), ('open', (.16, .28, .9)))),
    ('gift', 'gift_6', .62, 100,
     (('idle', (0, 1.34)), ('open', (.16, .24, .32, .42)), ('idle_opened', (0,)))),
    ('ability_card', 'ability_card', .34, 0,
     (('info_skill_open', (0, .08, .16, .5)), ('open_skill', (.2, .45)), ('upgrade', (.14, .24)))),
    ('announcer', 'announcer', .95, 100, (('idle', (0,)), ('call', (.24, .5, 1)), ('sleep', (0, 1.5)))),
    ('loading', 'loading', .42, 60, (('idle', (.14, .24, .36, .5, .7, 1.4, 1.98, 2.04)),)),
    ('emote_dock', 'emote_dock', .24, (330, 0),
     (('show', (.08, .2, .3)), ('shown', (0,)), ('hide', (.2,)), ('hidden', (0,)))),
)


def words(text, x, y, size):
    return ''.join(
        '<text x="%s" y="%s" font-family="Lato" font-weight="900" font-size="%s" fill="%s">%s</text>'
        % (n(x), n(y + size * (.36 + 1.2 * i)), size, INKS['paper'], line)
        for i, line in enumerate(text.split('\n')))


def make_skeletons():
    folder, files = os.path.join(UI, 'skeletons'), {}
    for rig in RIGS.values():
        files[rig.name + '.json'] = rig.text()
        files.update({skin + '.svg': rig.file(skin) for skin in rig.skins})
    for name, text in files.items():
        for fault in write(os.path.join(folder, name), text):
            print(fault)
    art, cell, side = '', 230, 226
    for j, (name, skin, size, middle, rows) in enumerate(STRIPS):
        dx, middle = middle if isinstance(middle, tuple) else (0, middle)
        cells = [(animation, time) for animation, times in rows for time in times]
        for i, (animation, time) in enumerate(cells):
            x, y = 150 + i * cell, j * cell
            art += ('<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>'
                    % (x, y, side, side, ink(('hill2', 'hill3')[i % 2])))
            shown = group(RIGS[name].frame(animation, time, skin),
                          cell / 2 + dx * size, cell / 2 + middle * size + 8, sx=size)
            art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="0 0 %s %s">%s</svg>'
                    % (x, y, side, side, side, side, shown))
            art += words('%s %s' % (animation, n(time)), x + 8, y + 16, 15)
        art += words(name.replace('_', '\n'), 12, j * cell + cell / 2, 22)
    draw(os.path.join(PREVIEWS, 'skeletons.png'),
         picture(150 + 8 * cell, len(STRIPS) * cell, art, back='sky6'))


def draw(png, svg):
    source_ = os.path.join(tempfile.gettempdir(), os.path.basename(png)[:-4] + '.svg')
    save(source_, svg)
    render(source_, png)
    os.remove(source_)
    if shutil.which('pngquant'):  # makes the file two thirds smaller
        subprocess.run(['pngquant', '--force', '--skip-if-larger', '--output', png, png])


def make_icon():
    """The icon of the game's window: a fighter in front of the sun."""
    sky = ''.join('<circle r="%s" fill="%s"/>' % (r, ink(name))
                  for r, name in ((126, 'paper'), (114, 'sky6'), (96, 'sky4'), (78, 'sky2'), (60, 'sky1')))
    source_ = os.path.join(tempfile.gettempdir(), 'icon.svg')
    save(source_, picture(256, 256, group(sky + face('RobinHood', 96), 128, 128)))
    render(source_, os.path.join(ASSETS, 'icon.png'))
    os.remove(source_)


def make_inks():
    save(os.path.join(UI, 'inks.json'), json.dumps(dict(INKS, white='#FFFFFF'), indent=1) + '\n')


if __name__ == '__main__':
    makers = dict(pieces=make_pieces, skeletons=make_skeletons, inks=make_inks, icon=make_icon)
    chosen = check_names(arguments(__doc__), makers)
    for name, make in makers.items():
        if name in chosen or not chosen:
            make()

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
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit')]
sys.dont_write_bytecode = True
from rooms import *  # noqa: E402

UI = os.path.join(ASSETS, 'ui')
# Names of pieces that aren't made here, because they are drawn by hand, such as 'icon_gear'.
HAND_DRAWN = []


def distortion(shape):
    """How far lines of a piece are bent when the game stretches it, in pixels.
    That happens to slanting lines and circles that cross the edge of a margin."""
    left, top, right, bottom = shape.stretch
    edges = ((left, shape.width - right) if left or right else (),
             (top, shape.height - bottom) if top or bottom else ())

    def crosses_edge(axis, low, high):
        return any(low < edge < high for edge in edges[axis])

    worst = 0
    for path in re.findall(r' d="([^"]*)"', shape.art):
        for polygon in path.split('M')[1:]:
            points = [tuple(map(float, values.split()[-2:]))
                      for values in re.findall(r'[^LQAZ]+', polygon) if values.strip()]
            for start, end in zip(points, points[1:] + points[:1]):
                for axis, other in ((0, 1), (1, 0)):
                    low, high = sorted((start[axis], end[axis]))
                    if crosses_edge(axis, low + .01, high - .01):
                        worst = max(worst, abs(end[other] - start[other]))
    for circle in re.findall(r'cx="([^"]*)" cy="([^"]*)" r="([^"]*)"', shape.art):
        x, y, r = map(float, circle)
        if crosses_edge(0, x - r, x + r) or crosses_edge(1, y - r, y + r):
            worst = max(worst, r)
    return worst


def write(path, text):
    """Saves a file, and prints what is wrong with it."""
    save(path, text)
    for fault in lint(path) if path.endswith('.svg') else ():
        print('%s: %s' % (os.path.basename(path), fault))


def make_pieces():
    pieces = {name: shape for name, shape in all_pieces().items() if name not in HAND_DRAWN}
    for name, shape in pieces.items():
        write(os.path.join(UI, 'pieces', name + '.svg'), shape.svg())
        if shape.stretch and distortion(shape) > 2:
            print('%s is distorted by %s when stretched' % (name, num(distortion(shape))))
    preview_pieces(pieces)


def preview_pieces(pieces):
    """Draws kit.png: all pieces in rows, the highest first."""
    art, x, y, row = '', 30, 30, 0
    for name, shape in sorted(pieces.items(),
                              key=lambda item: (-(min(260, item[1].height) // 30), item[0])):
        scale = min(1, 420 / shape.width, 260 / shape.height)
        wide, high = shape.width * scale, shape.height * scale
        if x + max(wide, 9 * len(name)) > 3370:
            x, y, row = 30, y + row + 52, 0
        if shape.width >= 2000:  # backgrounds reach beyond their edges, so they are clipped
            shown = '<svg width="%s" height="%s">%s</svg>' % (shape.width, shape.height, shape.art)
        else:
            shown = shape.art if name == 'thread' else with_game_shadows(shape.art, .7)
        art += group(shown, x, y, sx=scale)
        art += ('<text x="%s" y="%s" font-family="Lato" font-size="17" fill="%s">%s</text>'
                % (num(x), num(y + high + 30), INKS['paper'], name))
        x, row = x + max(wide, 9 * len(name)) + 26, max(row, high)
    save_preview('kit.png', picture(3400, round(y + row + 60), art, back='sky6'))


# What skeletons.png shows: skeleton, skin, scale, where its 0,0 is from the middle of the image, and the
# animations with the times of their frames.
STRIPS = (
    ('emote_figure', 'emote_left', .8, (0, 80), (('happy', (.08, .16, .5, .9)), ('hello', (.3, .5, .8, 1)))),
    ('emote_figure', 'emote_right', .8, (0, 80),
     (('scared', (.1, .3, .5, 1.2)), ('bye_flipped', (.5, .7, 1.9, 2.2)))),
    ('clock', 'clock', 1.3, (0, 0), (('ring', (0, 1.1, 2.1, 3.1, 3.42, 4, 4.5, 4.9)),)),
    ('stage_arrow', 'stage_arrow', .34, (150, 0),
     (('stage1', (.24, .3, .37)), ('stage2', (.24, .36, .5, .62, .8)))),
    ('chest', 'chest', .5, (0, 110),
     (('jump', (.12, .28)), ('unlock', (.7, 1.3, 1.7)), ('open', (.16, .28, .9)))),
    ('gift', 'gift_6', .62, (0, 100),
     (('idle', (0, 1.34)), ('open', (.16, .24, .32, .42)), ('idle_opened', (0,)))),
    ('ability_card', 'ability_card', .34, (0, 0),
     (('info_skill_open', (0, .08, .16, .5)), ('open_skill', (.2, .45)), ('upgrade', (.14, .24)))),
    ('announcer', 'announcer', .95, (0, 100),
     (('idle', (0,)), ('call', (.24, .5, 1)), ('sleep', (0, 1.5)))),
    ('loading', 'loading', .42, (0, 60), (('idle', (.14, .24, .36, .5, .7, 1.4, 1.98, 2.04)),)),
    ('emote_dock', 'emote_dock', .24, (330, 0),
     (('show', (.08, .2, .3)), ('shown', (0,)), ('hide', (.2,)), ('hidden', (0,)))),
)


def label(text, x, y, size):
    return ''.join(
        '<text x="%s" y="%s" font-family="Lato" font-weight="900" font-size="%s" fill="%s">%s</text>'
        % (num(x), num(y + size * (.36 + 1.2 * i)), size, INKS['paper'], line)
        for i, line in enumerate(text.split('\n')))


def make_skeletons():
    folder = os.path.join(UI, 'skeletons')
    for rig in RIGS.values():
        write(os.path.join(folder, rig.name + '.json'), rig.json())
        for skin in rig.skins:
            write(os.path.join(folder, skin + '.svg'), rig.svg(skin))
    preview_skeletons()


def preview_skeletons():
    """Draws skeletons.png: a row for each entry of STRIPS."""
    art, cell, side = '', 230, 226
    for row, (name, skin, size, (dx, dy), animations) in enumerate(STRIPS):
        frames = [(animation, time) for animation, times in animations for time in times]
        for column, (animation, time) in enumerate(frames):
            x, y = 150 + column * cell, row * cell
            art += ('<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>'
                    % (x, y, side, side, ink(('hill2', 'hill3')[column % 2])))
            shown = group(RIGS[name].frame(animation, time, skin),
                          cell / 2 + dx * size, cell / 2 + dy * size + 8, sx=size)
            art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="0 0 %s %s">%s</svg>'
                    % (x, y, side, side, side, side, shown))
            art += label('%s %s' % (animation, num(time)), x + 8, y + 16, 15)
        art += label(name.replace('_', '\n'), 12, row * cell + cell / 2, 22)
    save_preview('skeletons.png', picture(150 + 8 * cell, len(STRIPS) * cell, art, back='sky6'))


def save_png(png, svg):
    with tempfile.TemporaryDirectory() as folder:
        svg_file = os.path.join(folder, 'image.svg')
        save(svg_file, svg)
        render(svg_file, png)


def save_preview(name, svg):
    png = os.path.join(PREVIEWS, name)
    save_png(png, svg)
    if shutil.which('pngquant'):  # makes the file two thirds smaller
        subprocess.run(['pngquant', '--force', '--skip-if-larger', '--output', png, png])


def make_icon():
    """The icon of the game's window: a fighter in front of the sun."""
    sky = ''.join('<circle r="%s" fill="%s"/>' % (r, ink(name))
                  for r, name in ((126, 'paper'), (114, 'sky6'), (96, 'sky4'), (78, 'sky2'), (60, 'sky1')))
    icon = group(sky + face('RobinHood', 96), 128, 128)
    save_png(os.path.join(ASSETS, 'icon.png'), picture(256, 256, icon))


def make_inks():
    save(os.path.join(UI, 'inks.json'), json.dumps(dict(INKS, white='#FFFFFF'), indent=1) + '\n')


if __name__ == '__main__':
    makers = dict(pieces=make_pieces, skeletons=make_skeletons, inks=make_inks, icon=make_icon)
    chosen = check_names(arguments(__doc__), makers)
    for name, make in makers.items():
        if name in chosen or not chosen:
            make()

"""Makes the interface: pieces, skeletons, layouts and inks.json, and pictures of all that to look at.

`make.py pieces`, `make.py skeletons`, `make.py layouts`, `make.py icon` or `make.py NAME...` (screens) makes only those. `make.py NAME:2520` draws one at another
width, `make.py NAME:1920:Chinese` in the other language, both into the temporary folder."""
import json
import multiprocessing
import os
import shutil
import subprocess
import sys
import tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit'), os.path.join(HERE, '..', 'figures')]
sys.dont_write_bytecode = True
from lessons import *  # noqa: E402
from modes import *  # noqa: E402
from popups import *  # noqa: E402

UI = os.path.join(ASSETS, 'ui')

# Drawn in Chinese too.
CHINESE = ('menu', 'game_turn', 'result_won')


def bent(shape):
    """Lines that would break when the game stretches the piece: those that slant across a slice."""
    left, top, right, bottom = shape.stretch
    worst = 0
    for d in re.findall(r' d="([^"]*)"', shape.art):
        for ring_ in d.split('M')[1:]:
            points = [tuple(map(float, v.split()[-2:])) for v in re.findall(r'[^LQAZ]+', ring_) if v.strip()]
            for (x1, y1), (x2, y2) in zip(points, points[1:] + points[:1]):
                for a, b, c, d_, one, two in ((x1, x2, y1, y2, left, shape.width - right), (y1, y2, x1, x2, top, shape.height - bottom)):
                    if (one or two < (shape.width if a is x1 else shape.height)) and any(min(a, b) < line - .01 and max(a, b) > line + .01 for line in (one, two)):
                        worst = max(worst, abs(d_ - c))
    for x, y, r in re.findall(r'cx="([^"]*)" cy="([^"]*)" r="([^"]*)"', shape.art):
        x, y, r = float(x), float(y), float(r)
        if left + right and any(x - r < line < x + r for line in (left, shape.width - right)) or top + bottom and any(y - r < line < y + r for line in (top, shape.height - bottom)):
            worst = max(worst, r)
    return worst


def write(path, text):
    """Saves a file and says what is wrong with it."""
    save(path, text)
    return ['%s: %s' % (os.path.basename(path), fault) for fault in (lint(path) if path.endswith('.svg') else [])]


def clear(folder, names):
    os.makedirs(folder, exist_ok=True)
    for old in os.listdir(folder):
        if old not in names:
            os.remove(os.path.join(folder, old))


def make_pieces():
    folder, everything = os.path.join(UI, 'pieces'), {name: piece_of(name) for name in [*PIECES, *signs(), *LATER]}
    clear(folder, {name + '.svg' for name in everything})
    for name, shape in everything.items():
        for fault in write(os.path.join(folder, name + '.svg'), shape.file()) + (['%s bends by %s when stretched' % (name, n(bent(shape)))] if shape.stretch and bent(shape) > 2 else []):
            print(fault)
    art, x, y, row = '', 30, 30, 0
    for name, shape in sorted(everything.items(), key=lambda item: (-(min(260, item[1].height) // 30), item[0])):
        k = min(1, 420 / shape.width, 260 / shape.height)
        wide, high = shape.width * k, shape.height * k
        if x + max(wide, 9 * len(name)) > 3370:
            x, y, row = 30, y + row + 52, 0
        wide_art = '<svg width="%s" height="%s">%s</svg>' % (shape.width, shape.height, shape.art)  # rooms reach beyond their edge
        art += group(wide_art if shape.width >= 2000 else shape.art if name == 'thread' else hung(shape.art, .7), x, y, sx=k) + \
            '<text x="%s" y="%s" font-family="Lato" font-size="17" fill="%s">%s</text>' % (n(x), n(y + high + 30), INKS['paper'], name)
        x, row = x + max(wide, 9 * len(name)) + 26, max(row, high)
    draw(os.path.join(VIEWS, 'kit.png'), picture(3400, round(y + row + 60), art, back='sky6'))


# (skeleton, skin, size, middle of the view, animations with the times that tell them)
STRIPS = (
    ('emote_figure', 'emote_left', .8, 80, (('happy', (.08, .16, .5, .9)), ('hello', (.3, .5, .8, 1)))), ('emote_figure', 'emote_right', .8, 80, (('scared', (.1, .3, .5, 1.2)), ('bye_flipped', (.5, .7, 1.9, 2.2)))),
    ('clock', 'clock', 1.3, 0, (('ring', (0, 1.1, 2.1, 3.1, 3.42, 4, 4.5, 4.9)),)), ('stage_arrow', 'stage_arrow', .34, (150, 0), (('stage1', (.24, .3, .37)), ('stage2', (.24, .36, .5, .62, .8)))),
    ('chest', 'chest', .5, 110, (('jump', (.12, .28)), ('unlock', (.7, 1.3, 1.7)), ('open', (.16, .28, .9)))), ('gift', 'gift_6', .62, 100, (('idle', (0, 1.34)), ('open', (.16, .24, .32, .42)), ('idle_opened', (0,)))),
    ('ability_card', 'ability_card', .34, 0, (('info_skill_open', (0, .08, .16, .5)), ('open_skill', (.2, .45)), ('upgrade', (.14, .24)))), ('announcer', 'announcer', .95, 100, (('idle', (0,)), ('call', (.24, .5, 1)), ('sleep', (0, 1.5)))),
    ('loading', 'loading', .42, 60, (('idle', (.14, .24, .36, .5, .7, 1.4, 1.98, 2.04)),)), ('emote_dock', 'emote_dock', .24, (330, 0), (('show', (.08, .2, .3)), ('shown', (0,)), ('hide', (.2,)), ('hidden', (0,)))),
)


def make_skeletons():
    folder, files = os.path.join(UI, 'skeletons'), {}
    for rig in RIGS.values():
        files[rig.name + '.json'] = rig.text()
        files.update({skin + '.svg': rig.file(skin) for skin in rig.skins})
    os.makedirs(folder, exist_ok=True)
    clear(folder, files)
    for name, text in files.items():
        for fault in write(os.path.join(folder, name), text):
            print(fault)
    art, cell = '', 230
    for j, (name, skin, size, middle, rows) in enumerate(STRIPS):
        dx, middle = middle if isinstance(middle, tuple) else (0, middle)
        cells = [(animation, time) for animation, times in rows for time in times]
        for i, (animation, time) in enumerate(cells):
            x, y = 150 + i * cell, j * cell
            art += '<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>' % (x, y, cell - 4, cell - 4, ink(('hill2', 'hill3')[i % 2]))
            art += '<svg x="%s" y="%s" width="%s" height="%s" viewBox="0 0 %s %s">%s</svg>' % (x, y, cell - 4, cell - 4, cell - 4, cell - 4, group(RIGS[name].frame(animation, time, skin), cell / 2 + dx * size, cell / 2 + middle * size + 8, sx=size))
            art += words('%s %s' % (animation, n(time)), x + 8, y + 16, 15, 'ink', 'start')
        art += words(name.replace('_', '\n'), 12, j * cell + cell / 2, 22, 'paper', 'start')
    draw(os.path.join(VIEWS, 'skeletons.png'), picture(150 + 8 * cell, len(STRIPS) * cell, art, back='sky6'))


def draw(png, svg):
    source_ = os.path.join(tempfile.gettempdir(), os.path.basename(png)[:-4] + '.svg')
    save(source_, svg)
    render(source_, png)
    os.remove(source_)
    if shutil.which('pngquant'):  # a third of the size
        subprocess.run(['pngquant', '--force', '--skip-if-larger', '--output', png, png])


def whole(name, width, scale=1.0):
    return '<svg width="%s" height="%s" viewBox="0 0 %s 1080"><g transform="translate(%s 540)">%s</g></svg>' % (n(width * scale), n(1080 * scale), n(width), n(width / 2), SCREENS[name][0](width).draw())


def make_screen(job):
    """(file, screens on it, width, language)"""
    path_, names, width, texts.LANGUAGE = job
    if len(names) == 1:
        draw(path_, picture(width, 1080, whole(names[0], width)))
    else:  # three in a row, half as large
        draw(path_, picture(2904, -(-len(names) // 3) * 552, ''.join(group(whole(name, width, .5), i % 3 * 972, i // 3 * 552) for i, name in enumerate(names)), back='ink'))
    return sorted(texts.UNKNOWN), sorted(texts.NARROW)


def jobs(chosen):
    out, sheets = [], {}
    for each in chosen or SCREENS:
        name, width, language = (each.split(':') + ['1920', 'English'][each.count(':'):])[:3]
        sheet_ = SCREENS[name][1]
        if sheet_ and not chosen:
            sheets.setdefault(sheet_, []).append(name)
        else:
            folder = os.path.join(VIEWS, 'screens') if each == name and not sheet_ else tempfile.gettempdir()
            out.append((os.path.join(folder, each.replace(':', '_') + '.png'), [name], int(width), language))
    if not chosen:
        out += [(os.path.join(VIEWS, 'screens', name + '.png'), names, 1920, 'English') for name, names in sheets.items()]
        out += [(os.path.join(VIEWS, 'screens', name + '_chinese.png'), [name], 1920, 'Chinese') for name in CHINESE]
        clear(os.path.join(VIEWS, 'screens'), {os.path.basename(o[0]) for o in out})
    return out


def make_icon():
    """What the desktop shows of the game: its first hero before the sun."""
    sky = ''.join('<circle r="%s" fill="%s"/>' % (r, ink(name)) for r, name in ((126, 'paper'), (114, 'sky6'), (96, 'sky4'), (78, 'sky2'), (60, 'sky1')))
    source_ = os.path.join(tempfile.gettempdir(), 'icon.svg')
    save(source_, picture(256, 256, group(sky + face('RobinHood', 96), 128, 128)))
    render(source_, os.path.join(ASSETS, 'icon.png'))
    os.remove(source_)


# ---------------------------------------------------------------- layouts

def written(e, depth=1):
    """An element a line."""
    own = json.dumps({k: v for k, v in e.items() if k != 'children'}, ensure_ascii=False)
    below = ',\n'.join(' ' * depth + written(c, depth + 1) for c in e.get('children', ()))
    return own if not below else '%s"children": [\n%s]}' % (own[:-1] + ', ' * (own != '{}'), below)


def make_layouts():
    folder = os.path.join(UI, 'layouts')
    for name in LAYOUTS:
        texts_ = []
        for w in (1920, WIDEST):
            root = build(name)
            root.parent = scene(w)
            texts_.append(written(record(root)) + '\n')
        assert texts_[0] == texts_[1], name + ' depends on the width of the screen'
        save(os.path.join(folder, name + '.json'), texts_[0])
    clear(folder, {name + '.json' for name in LAYOUTS})
    save(os.path.join(UI, 'inks.json'), json.dumps(dict(INKS, white='#FFFFFF'), indent=1) + '\n')


if __name__ == '__main__':
    chosen = sys.argv[1:]
    if not chosen or 'pieces' in chosen:
        make_pieces()
    if not chosen or 'skeletons' in chosen:
        make_skeletons()
    if not chosen or 'layouts' in chosen:
        make_layouts()
    if not chosen or 'icon' in chosen:
        make_icon()
    pictures = [c for c in chosen if c not in ('pieces', 'skeletons', 'layouts', 'icon')]
    if pictures or not chosen:
        with multiprocessing.Pool() as pool:
            found = pool.map(make_screen, jobs(pictures), 1)
        for title, k in (('Not in texts.csv', 0), ('Hardly fits', 1)):
            print('%s: %s' % (title, '; '.join(sorted({word_ for each in found for word_ in each[k]})) or 'nothing'))

#!/usr/bin/env python3
"""Draws the weapons. Writes NAME.svg in assets/weapons/, and NAME.json if the weapon has animations.

    tools/art/weapons/make.py                       all, with a preview: build/pictures/weapons.png
    tools/art/weapons/make.py NAME... [OUT.png]     only these, such as Hatchet

-bumps    shows the collision shapes in OUT.png

Each weapon is drawn by the function of the same name in one of the FAMILIES, such as blades.py.
NAME can also be a family, such as `blades`. Animations are in weapon_animations.py. What weapons spawn or
leave behind is in pieces.py, and is written to pieces/.

Also checks the collision shapes, and two columns of assets/weapons/weapons.tsv: `length` and `clips`."""
import importlib
import json
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit')]
sys.dont_write_bytecode = True
from weapon_parts import *  # noqa: E402
import weapon_animations  # noqa: E402

FAMILIES = ['blades', 'arrows', 'bombs', 'food', 'animals', 'tools', 'things', 'cards', 'pieces']


def roster():
    with open(os.path.join(ASSETS, 'figures', 'roster.tsv')) as f:
        rows = [line.split('\t') for line in f.read().splitlines()]
    column = rows[0].index('weapons')
    return [name for row in rows[1:] for name in row[column].split()]


def functions():
    """Returns {name: (function, family)}."""
    found = {}
    for family in FAMILIES:
        if os.path.exists(os.path.join(HERE, family + '.py')):
            module = importlib.import_module(family)
            found.update({name: (f, family) for name, f in vars(module).items()
                          if getattr(f, '__module__', '') == family and name[0].isupper() and callable(f)})
    return found


def check(art):
    """Faults of the collision shapes, which the physics couldn't handle."""
    shapes = re.findall(r'<polygon id="(\w+)" points="([^"]*)"', art)
    if not shapes:
        yield 'no colliders'
        return
    for shape, text in shapes:
        p = [tuple(map(float, c.split(','))) for c in text.split()]
        turns = [(b[0] - a[0]) * (c[1] - b[1]) - (b[1] - a[1]) * (c[0] - b[0])
                 for a, b, c in zip(p, p[1:] + p[:1], p[2:] + p[:2])]
        if not 3 <= len(p) <= 8:
            yield '%s has %d corners' % (shape, len(p))
        if min(turns) < 0 < max(turns) or min(map(abs, turns)) < .5:
            yield '%s is not convex' % shape
        if min(math.hypot(a[0] - b[0], a[1] - b[1]) for a, b in zip(p, p[1:] + p[:1])) < 1:
            yield '%s has a side that is too short' % shape
    x1, y1, x2, y2 = extent(art)
    c = corners(ET.fromstring('<g>%s</g>' % ''.join('<polygon points="%s"/>' % s for _, s in shapes)))
    if c and (min(p[0] for p in c) < x1 - 3 or max(p[0] for p in c) > x2 + 3
              or min(p[1] for p in c) < y1 - 3 or max(p[1] for p in c) > y2 + 3):
        yield 'colliders reach beyond the art'


def finished(name, art):
    """Returns the weapon's SVG and, if it has animations, its JSON.
    The SVG then has its moving parts side by side."""
    clips = getattr(weapon_animations, name, None)
    if not clips:
        return trim_shadows(art), None
    rig = weapon_animations.rig(art)
    return rig.svg(), weapon_animations.to_json(rig, list(clips(rig)))


def write(name, art, family, motion=None):
    x1, y1, x2, y2 = extent(art, True)
    x1, y1, x2, y2 = math.floor(x1) - 2, math.floor(y1) - 2, math.ceil(x2) + 2, math.ceil(y2) + 2
    path = os.path.join(ASSETS, 'weapons', 'pieces' if family == 'pieces' else '', name + '.svg')
    if not motion:
        art = art.replace('<g id=', '\n<g id=')
    save(path,
         '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%d %d %d %d" width="%d" height="%d">\n%s\n</svg>\n'
         % (x1, y1, x2 - x1, y2 - y1, 2 * (x2 - x1), 2 * (y2 - y1), art))
    if motion:
        save(path[:-4] + '.json', motion)
    return path


def table():
    path = os.path.join(ASSETS, 'weapons', 'weapons.tsv')
    if not os.path.exists(path):
        return {}
    with open(path) as f:
        head, *rows = [line.split('\t') for line in f.read().splitlines()]
    return {row[0]: dict(zip(head, row)) for row in rows}


def show(arts, png, columns=6, wide=236, high=200, largest=2.1, back='hill1', bumps=False, label=True):
    """Draws a contact sheet. Each weapon is shown a second time in the corner, 30 pixels long."""
    art = ''
    for i, (name, each) in enumerate(arts):
        x1, y1, x2, y2 = extent(each)
        scale = min((wide - 26) / (x2 - x1), (high - 56) / (y2 - y1), largest)
        cx, cy = (i % columns + .5) * wide, (i // columns + .5) * high - 16
        place = dict(x=cx - (x1 + x2) / 2 * scale, y=cy - (y1 + y2) / 2 * scale, sx=scale)
        drawn = each
        if bumps:
            drawn = each.replace('id="colliders" opacity="0"', 'opacity=".45"')
        art += group(shadow(each) + drawn, **place)
        small = 30 / max(x2 - x1, y2 - y1)
        cx, cy = (i % columns + 1) * wide - 22, (i // columns + 1) * high - 19
        art += group(each, cx - (x1 + x2) / 2 * small, cy - (y1 + y2) / 2 * small, sx=small)
        if label:
            x, y = i % columns * wide + 12, (i // columns + 1) * high
            art += ('<text x="%d" y="%d" font-family="Lato" font-size="11" fill="%s">%s</text>'
                    % (x, y - 9, ink('sky6'), name))
    svg = png[:-4] + '.svg'
    save(svg, picture(columns * wide, -(-len(arts) // columns) * high, art, back=back))
    render(svg, png)
    os.remove(svg)


if __name__ == '__main__':
    words, found, names = arguments(__doc__), functions(), roster()
    every = names + sorted((name for name in found if name not in names), key=lambda name: found[name][1])
    chosen = check_names([a for a in words if not a.endswith('.png') and a != '-bumps'], FAMILIES + every)
    png = ([a for a in words if a.endswith('.png')] or [None])[0]
    members = {family: [name for name in every if name in found and found[name][1] == family]
               for family in FAMILIES}
    chosen = [name for word in chosen for name in members.get(word, [word])]
    arts, rows = [], table()
    for name in chosen or every:
        if name not in found:
            if not os.path.exists(os.path.join(ASSETS, 'weapons', name + '.svg')):  # it can be drawn by hand
                print('%s: not drawn yet' % name)
            continue
        function, family = found[name]
        art, motion = finished(name, function())
        is_weapon = family != 'pieces' and 'Bow' not in name
        faults = lint(write(name, art, family, motion))
        if 'colliders' in art or is_weapon:
            faults += check(art)
        for fault in faults:
            print('%s: %s' % (name, fault))
        arts.append((name, art))
        x1, y1, x2, y2 = extent(art)
        length = round(max(x2 - x1, y2 - y1))
        if is_weapon and rows.get(name, {}).get('length') != str(length):
            print('%s: weapons.tsv should say that it is %d long' % (name, length))
        clips = ' '.join(json.loads(motion)['animations']) if motion else '-'
        if is_weapon and rows.get(name, {}).get('clips') != clips:
            print('%s: weapons.tsv should say that it plays %s' % (name, clips))
    if png:
        show(arts, png, bumps='-bumps' in words)
    elif not chosen:
        show([a for a in arts if a[0] in names], os.path.join(PREVIEWS, 'weapons.png'),
             columns=12, largest=2.5)

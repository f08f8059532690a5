#!/usr/bin/env python3
"""Draws the weapons. Writes NAME.svg in assets/weapons/, and NAME.json if the weapon has animations.

    tools/art/weapons/make.py                       all, with a preview: build/pictures/weapons.png
    tools/art/weapons/make.py NAME... [OUT.png]     only these, such as Hatchet

-colliders    shows the collision shapes in OUT.png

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
    """Returns the weapons of all fighters."""
    with open(os.path.join(ASSETS, 'figures', 'roster.tsv')) as f:
        rows = [line.split('\t') for line in f.read().splitlines()]
    column = rows[0].index('weapons')
    return [name for row in rows[1:] for name in row[column].split()]


def functions():
    """Returns {name of a drawing: (function, family)}."""
    return {name: (f, family) for family in FAMILIES
            for name, f in vars(importlib.import_module(family)).items()
            if getattr(f, '__module__', '') == family and name[0].isupper() and callable(f)}


def sides_of(points):
    return zip(points, points[1:] + points[:1])


def shape_faults(art):
    """Yields faults of the collision shapes, which the physics couldn't handle."""
    shapes = {shape: [tuple(map(float, point.split(','))) for point in points.split()]
              for shape, points in re.findall(r'<polygon id="(\w+)" points="([^"]*)"', art)}
    if not shapes:
        yield 'no colliders'
        return
    for shape, points in shapes.items():
        turns = [(b[0] - a[0]) * (c[1] - b[1]) - (b[1] - a[1]) * (c[0] - b[0])
                 for (a, b), c in zip(sides_of(points), points[2:] + points[:2])]
        if not 3 <= len(points) <= 8:
            yield '%s has %d corners' % (shape, len(points))
        if min(turns) < 0 < max(turns) or min(map(abs, turns)) < .5:
            yield '%s is not convex' % shape
        if min(math.dist(a, b) for a, b in sides_of(points)) < 1:
            yield '%s has a side that is too short' % shape
    left, top, right, bottom = extent(art)
    if any(x < left - 3 or x > right + 3 or y < top - 3 or y > bottom + 3
           for points in shapes.values() for x, y in points):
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
    """Saves a weapon. `motion`: its JSON, if it has animations. Returns the path of the SVG file."""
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
    """Returns the rows of weapons.tsv: {name: {column: value}}."""
    path = os.path.join(ASSETS, 'weapons', 'weapons.tsv')
    if not os.path.exists(path):
        return {}
    with open(path) as f:
        head, *rows = [line.split('\t') for line in f.read().splitlines()]
    return {row[0]: dict(zip(head, row)) for row in rows}


def make(name, draw, family, row):
    """Draws a weapon or piece, and prints what is wrong with it. Returns its art.
    `row`: its values in weapons.tsv."""
    art, motion = finished(name, draw())
    is_weapon = family != 'pieces' and 'Bow' not in name
    faults = lint(write(name, art, family, motion))
    if 'colliders' in art or is_weapon:
        faults += shape_faults(art)
    if is_weapon:
        left, top, right, bottom = extent(art)
        length = round(max(right - left, bottom - top))
        if row.get('length') != str(length):
            faults.append('the column length of weapons.tsv should be %d' % length)
        clips = ' '.join(json.loads(motion)['animations']) if motion else '-'
        if row.get('clips') != clips:
            faults.append('the column clips of weapons.tsv should be %s' % clips)
    for fault in faults:
        print('%s: %s' % (name, fault))
    return art


def preview(arts, png, columns=6, largest=2.1, with_colliders=False):
    """Draws (name, art) side by side. Each weapon is shown a second time in the corner, 30 pixels long.
    `largest`: the highest scale."""
    wide, high, sheet_art = 236, 200, ''
    for i, (name, art) in enumerate(arts):
        left, top = i % columns * wide, i // columns * high
        x1, y1, x2, y2 = extent(art)

        def centred(drawn, x, y, scale):
            return group(drawn, left + x - (x1 + x2) / 2 * scale, top + y - (y1 + y2) / 2 * scale, sx=scale)
        drawn = art
        if with_colliders:
            drawn = art.replace('id="colliders" opacity="0"', 'opacity=".45"')
        scale = min((wide - 26) / (x2 - x1), (high - 56) / (y2 - y1), largest)
        sheet_art += centred(shadow(art) + drawn, wide / 2, high / 2 - 16, scale)
        sheet_art += centred(art, wide - 22, high - 19, 30 / max(x2 - x1, y2 - y1))
        sheet_art += ('<text x="%d" y="%d" font-family="Lato" font-size="11" fill="%s">%s</text>'
                      % (left + 12, top + high - 9, ink('sky6'), name))
    svg = png[:-4] + '.svg'
    save(svg, picture(columns * wide, math.ceil(len(arts) / columns) * high, sheet_art, back='hill1'))
    render(svg, png)
    os.remove(svg)


def main():
    words = arguments(__doc__)
    found, fighters_weapons = functions(), roster()
    every = fighters_weapons + [name for name in found if name not in fighters_weapons]
    pngs = [word for word in words if word.endswith('.png')]
    chosen = []
    for word in check_names([word for word in words if word not in ('-colliders', *pngs)], FAMILIES + every):
        if word in FAMILIES:
            chosen += [name for name, (_, family) in found.items() if family == word]
        else:
            chosen.append(word)
    arts, rows = [], table()
    for name in chosen or every:
        if name in found:
            arts.append((name, make(name, *found[name], rows.get(name, {}))))
        elif not os.path.exists(os.path.join(ASSETS, 'weapons', name + '.svg')):  # it can be drawn by hand
            print('%s: not drawn yet' % name)
    if pngs and not arts:
        sys.exit('no preview: these weapons are drawn by hand')
    if pngs:
        preview(arts, pngs[0], with_colliders='-colliders' in words)
    elif not chosen:
        preview([(name, art) for name, art in arts if name in fighters_weapons],
                os.path.join(PREVIEWS, 'weapons.png'), columns=12, largest=2.5)


if __name__ == '__main__':
    main()

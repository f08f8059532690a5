#!/usr/bin/env python3
"""Draws the props: writes assets/props/NAME.svg.
Those that move also get NAME.json, with their skeleton and animations.

    tools/art/props/make.py                       all, with previews: build/pictures/props_1.png and so on
    tools/art/props/make.py NAME... [OUT.png]     only these, such as Bike
    tools/art/props/make.py x2 NAME... OUT.png    with a preview of twice the size

Each prop is drawn by the function of the same name, in a file of its own
or in one with similar props. Animations are in prop_animations.py."""
import importlib
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
sys.dont_write_bytecode = True
from prop_parts import *  # noqa: E402
import prop_animations  # noqa: E402
import moves  # noqa: E402

TOOLS = ('prop_parts', 'make', 'play', 'moves', 'prop_animations', 'dancers_and_zombies')


def functions():
    """Returns {name: function}, file by file."""
    found = {}
    for file in sorted(f[:-3] for f in os.listdir(HERE) if f.endswith('.py') and f[:-3] not in TOOLS):
        module = importlib.import_module(file)
        found.update({name: f for name, f in vars(module).items()
                      if getattr(f, '__module__', '') == file and name[0].isupper() and callable(f)})
    return found


def write(name, prop):
    """Writes the prop's SVG file, and its JSON file if it moves. Returns the path of the SVG file."""
    if hasattr(prop_animations, name):
        clips = getattr(prop_animations, name)(prop)
        save(os.path.join(PROPS, name + '.json'), moves.to_json(prop, clips))
    if isinstance(prop, Figure):
        return save_puppet(PROPS, name, prop.parts, prop.build)
    x1, y1, x2, y2 = extent(prop.svg(), True)
    x1, y1, x2, y2 = math.floor(x1) - 2, math.floor(y1) - 2, math.ceil(x2) + 2, math.ceil(y2) + 2
    path = os.path.join(PROPS, name + '.svg')
    w, h = x2 - x1, y2 - y1
    svg = ('<svg xmlns="http://www.w3.org/2000/svg" viewBox="%d %d %d %d" width="%d" height="%d">'
           % (x1, y1, w, h, w, h))
    save(path, svg + prop.svg() + '\n</svg>\n')
    return path


def fighter(name='RobinHood', **pose):
    """A fighter, to compare sizes."""
    return puppet(*load_puppet(name), pose)


def save_preview(png, cells, wide=1800, scale=1, back='hill1', gap=30):
    """Draws cells (label, art, (x1, y1, x2, y2)) in rows, all at the same scale."""
    rows, x = [[]], gap
    for label, each, box in cells:
        width = max((box[2] - box[0]) * scale, len(label) * 7)
        if rows[-1] and x + width + gap > wide:
            rows.append([])
            x = gap
        rows[-1].append((x, label, each, box))
        x += width + gap
    art, y = '', gap
    for row in rows:
        top, low = min(box[1] for *_, box in row), max(box[3] for *_, box in row)
        for x, label, each, box in row:
            art += group(each, x - box[0] * scale, y - top * scale, sx=scale)
            art += ('<text x="%d" y="%d" font-family="Lato" font-weight="700" font-size="12" '
                    'fill="%s">%s</text>' % (x, y + (low - top) * scale + 18, ink('ink'), label))
        y += (low - top) * scale + gap + 12
    svg = png[:-4] + '.svg'
    save(svg, picture(wide, math.ceil(y), art, back=back))
    render(svg, png)
    os.remove(svg)


# Fighters in the previews: {prop: (part, fighter, pose, what is at that part: the fighter's feet or hips)}
GUESTS = {
    'TrashCar': ('seat', 'BaronRubbish', {'arm_r': -172, 'forearm_r': -8, 'arm_l': -60, 'body': 4}, 'feet'),
    'Bike': ('seat', 'FarmerBuck',
             {'thigh_r': -72, 'shin_r': 62, 'thigh_l': -64, 'shin_l': 60,
              'arm_r': -84, 'arm_l': -78, 'body': 6}, 'hips'),
    'Moon': ('cosmonaut', 'LunaLander',
             {'thigh_r': -80, 'shin_r': 70, 'thigh_l': -60, 'shin_l': 60, 'arm_r': -130}, 'hips'),
    'MagicianAquarium': ('seat', 'Tomfool',
                         {'arm_r': -150, 'arm_l': 140, 'thigh_l': -30, 'shin_l': 60}, 'feet'),
    'BigShark': ('seat', 'Bonbona', {'arm_r': 150, 'arm_l': -150, 'head': -8}, 'feet'),
    'SpikyTree': ('seat', 'Javelina', {'arm_r': 14, 'arm_l': -14}, 'feet'),
    'Kite': ('seat', 'Breeza',
             {'arm_r': -66, 'arm_l': -80, 'thigh_r': 20, 'thigh_l': -26, 'shin_l': 20, 'body': -18}, 'feet'),
    'RuneCircle': ('seat', 'MrLedger',
                   {'arm_r': 60, 'arm_l': -70, 'thigh_r': 20, 'thigh_l': -30, 'head': -14}, 'hips'),
    'IceCoatNormal': ('seat', 'Corky', {'arm_r': -40, 'arm_l': -50}, 'hips'),
    'IceCoatBeefy': ('seat', 'Knut', {}, 'hips'),
    'IceCoatPlumpy': ('seat', 'MadameCrumb', {}, 'hips'),
    'IceCoatBigPlumpy': ('seat', 'KingKelp', {}, 'hips'),
}


def staged(name, prop):
    """Draws a prop as it is used: with its rider or victim, or in all its states."""
    if name == 'Lumber':
        beaver = functions()['Beaver']().picture()
        return prop.picture(guests={'beaver_1': beaver, 'beaver_2': beaver})
    if 'damaged' in prop.parts:
        looks, art = ('whole', 'half_damaged', 'damaged'), ''
        for i, look in enumerate(looks):
            others = [other for other in looks if other != look]
            art += group(prop.picture(hide=others, show=[look]), i * (250 if name == 'Platform' else 150))
        return art
    if name == 'AppleBoy':
        return prop.picture() + group(functions()['Apple']().picture(), 1, -200)
    if name not in GUESTS:
        return prop.picture()
    part, who, pose, support = GUESTS[name]
    _, build = load_puppet(who)
    guests = {part: group(fighter(who, **pose), 0, hip_height(build) if support == 'hips' else 0)}
    if name == 'MagicianAquarium':
        fish = functions()['Piranha']().picture()
        guests.update(piranha_1=fish, piranha_2=group(fish, sx=-1, sy=1), piranha_3=fish)
    if 'IceCoat' in name:
        return group(prop.picture(guests={part: group(guests[part], sx=1 / 1.5)}), sx=1.5)
    return prop.picture(guests=guests)


def preview_cell(name, art):
    """Returns a drawing as a cell for `save_preview`."""
    x1, y1, x2, y2 = extent(art, True)
    if name == 'Lumber':  # its ropes are very long
        y1 = -400
        view = x1 - 9, y1, x2 - x1 + 18, y2 - y1 + 9
        art = '<svg x="%s" y="%s" width="%s" height="%s" viewBox="%s %s %s %s">%s</svg>' % (*view, *view, art)
    return name, art, (x1, y1, x2, y2)


if __name__ == '__main__':
    words = arguments(__doc__)
    png = words.pop() if words and words[-1].endswith('.png') else None
    scale = float(words.pop(0)[1:]) if words and re.fullmatch(r'x[\d.]+', words[0]) else 1
    found, cells = functions(), []
    for name in check_names(words, found) or found:
        prop = found[name]()
        for fault in lint(write(name, prop)):
            print('%s: %s' % (name, fault))
        if not words:
            cells.append(preview_cell(name, staged(name, prop)))
        elif png:
            cells.append(preview_cell(name, prop.picture()))
    scale_figure = [('', fighter(), (-45, -205, 45, 10))]
    if not words:
        cells.sort(key=lambda c: round((c[2][1] - c[2][3]) / 40))  # tall ones first
        # Many small sheets are faster than a large one:
        # each transparent group takes as much time as its whole sheet.
        for i in range(0, len(cells), 20):
            png = os.path.join(PREVIEWS, 'props_%d.png' % (i // 20 + 1))
            save_preview(png, scale_figure + cells[i:i + 20], 2600, .8, gap=26)
    elif png:
        save_preview(png, scale_figure + cells, scale=scale)

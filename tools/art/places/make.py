#!/usr/bin/env python3
"""Draws the locations: writes a file LAYER.svg for each layer, and place.json, in assets/places/NAME/.

    tools/art/places/make.py            all
    tools/art/places/make.py NAME...    only these, such as Village

Also saves three previews of each in build/pictures/.

Each location is a file NAME.py with a function draw() that returns its layers, back to front.
If parts of them move, MOVES says how (see `moves` in ../look.md).
In all layers, the ground on which the fighters stand is at y = 0, and up is negative. 1 unit is 1 world
unit; a fighter is 200 high.

The game shows between 1920 x 1080 and 5040 x 2160 units. So layers that have to fill the screen reach from
2900 above the ground to 800 below it."""
import importlib
import json
import math
import os
import random
import re
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit')]
sys.dont_write_bytecode = True
from kit import *  # noqa: E402


# ---------------------------------------------------------------- what most locations need

def dyed(art, inks):
    """Replaces colours: {'old': 'new'}."""
    inks = {ink(a): ink(b) for a, b in inks.items()}
    return re.sub(r'fill="(#\w+)"', lambda m: 'fill="%s"' % inks.get(m[1], m[1]), art)


def toned(art, *inks):
    """Reduces a drawing to a few colours, given from light to dark.
    So things behind the fighters' heads can have the tones of their hill."""
    def tone(colour):
        light = sum(int(colour[i:i + 2], 16) * k for i, k in ((1, .3), (3, .59), (5, .11))) / 255
        return ink(inks[min(int((1 - light) * 1.2 * len(inks)), len(inks) - 1)])
    return re.sub(r'fill="(#\w+)"', lambda m: 'fill="%s"' % tone(m[1]), art)


def cast(points, colour, dx=-5, dy=4, strength=.12):
    """A flat piece of paper, with a small shadow on the sheet behind it."""
    return cut(moved(points, dx, dy), 'ink', opacity=strength) + cut(points, colour)


def strip(x1, y1, x2, y2, thick=1.6, colour='paper', opacity=1):
    """A straight thread, stick or beam."""
    length = math.hypot(x2 - x1, y2 - y1) or 1
    a, b = (y1 - y2) / length * thick / 2, (x2 - x1) / length * thick / 2
    corners = [(x1 + a, y1 + b), (x2 + a, y2 + b), (x2 - a, y2 - b), (x1 - a, y1 - b)]
    return cut(corners, colour, opacity=opacity)


def hoop(x, y, r, thick, colour, opacity=1, segments=16, ry=None):
    """A ring with a hole."""
    ry = ry or r
    d = outline(ring(x, y, r, ry, segments)) + outline(ring(x, y, r - thick, ry - thick, segments)[::-1])
    alpha = ' opacity="%s"' % num(opacity) if opacity != 1 else ''
    return '<path d="%s" fill="%s"%s/>' % (d, ink(colour), alpha)


def bunting(x1, y1, x2, y2, sag, count, colours, size=9, string='paper'):
    """Pennants on a string."""
    def spot(t):
        return x1 + (x2 - x1) * t, y1 + (y2 - y1) * t + sag * 4 * t * (1 - t)
    art = ''.join(strip(*spot(i / count), *spot((i + 1) / count), 1.2, string, .8) for i in range(count))
    for i in range(count):
        (a, b), (c, d) = spot((i + .12) / count), spot((i + .88) / count)
        art += cut([(a, b), (c, d), ((a + c) / 2, (b + d) / 2 + size * 1.3)], colours[i % len(colours)])
    return art


def fog(width, seed, count, colour='paper', opacity=.42):
    """Flat banks of fog, which are lower than the fighters' knees."""
    rng, art = random.Random(seed), ''
    for i in range(count):
        w = width / count * rng.uniform(.36, .47)
        h, x, y = w * rng.uniform(.13, .19), width * (i + .5) / count, -rng.uniform(6, 58)
        bank = [(-1, 0), (-.7, -.5), (-.45, -.5), (-.3, -1), (.1, -1.05),
                (.25, -.55), (.6, -.6), (1, 0), (.5, .34), (-.2, .27)]
        art += cut([(x + a * w, y + b * h) for a, b in bank], colour, opacity=opacity)
    return art


def rough(x, y, r, seed=1, segments=18, wobble=.015, ry=None):
    """A ring that isn't quite round, as if cut by hand."""
    rng, ry = random.Random(seed), ry or r
    out = []
    for i in range(segments):
        a = math.radians((i + rng.uniform(-.3, .3)) * 360 / segments)
        k = 1 + rng.uniform(-wobble, wobble)
        out.append((x + r * k * math.cos(a), y + ry * k * math.sin(a)))
    return out


def sunburst(x, y, rings, seed=1, squash=1):
    """Sheets of paper around a light, from the outside in: (radius, colour[, opacity])."""
    art = ''
    for i, (r, colour, *opacity) in enumerate(rings):
        points = rough(0, 0, r, seed + i, 14 + int(r / 90), ry=r * squash)
        lift = 5 + r * .006
        art += cut(moved(points, x - lift * .5, y - lift * .6, scale=1 + lift / r), 'ink', opacity=.07)
        art += cut(moved(points, x - lift * .2, y - lift * .2, scale=1 + lift * .4 / r), 'ink', opacity=.08)
        art += cut(moved(points, x, y), colour, opacity=opacity[0] if opacity else 1)
    return art


def dots(spots, colour, opacity=1):
    """Many dots (x, y, radius) as a single path."""
    d = ''.join('M%s %sA%s %s 0 1 0 %s %sA%s %s 0 1 0 %s %sZ'
                % tuple(map(num, (x - r, y, r, r, x + r, y, r, r, x - r, y)))
                for x, y, r in spots)
    alpha = ' opacity="%s"' % num(opacity) if opacity != 1 else ''
    return '<path d="%s" fill="%s"%s/>' % (d, ink(colour), alpha)


def halo(x, y, r, colour, rows=6, size=7, step=20, opacity=1, start=0, end=360, squash=1, name=''):
    """Halftone light: rings of dots around x, y, which get smaller outwards. With a `name`, it can rotate."""
    if name:
        return group(halo(0, 0, r, colour, rows, size, step, opacity, start, end, squash), x, y, name=name)
    spots = []
    for k in range(rows):
        rk, s = r + step * k, size * (1 - k / rows * .8)
        count = int(2 * math.pi * r / step / 1.15)
        for i in range(count):
            a = (i + k % 2 / 2) * 360 / count
            if start <= a <= end:
                dx, dy = polar(rk, a)
                spots.append((x + dx, y + dy * squash, s))
    return dots(spots, colour, opacity)


def ridge(width, points, segments=2):
    """The upper edge of a layer: a line through the points, which continues in the next tile.
    x: from 0 to `width`."""
    whole = [(x + width * k, y) for k in (-1, 0, 1) for x, y in points]
    line = spline(whole, segments)
    inside = [p for p in line if -2 < p[0] < width + 2]
    return [(-2, at(line, -2))] + inside + [(width + 2, at(line, width + 2))]


def at(line, x):
    """The y of a line at x."""
    for (x1, y1), (x2, y2) in zip(line, line[1:]):
        if x1 <= x <= x2 and x2 > x1:
            return y1 + (y2 - y1) * (x - x1) / (x2 - x1)
    return line[0][1] if x < line[0][0] else line[-1][1]


def slope(line, colour, edge, bottom=12, thick=3):
    """A hill below its upper edge, on which the bare paper can be seen."""
    rest = [(line[-1][0], bottom), (line[0][0], bottom)]
    return cut(line + rest, edge) + cut([(x, y + thick) for x, y in line] + rest, colour)


def hem(width, y, colour, teeth, depth, opacity=1):
    """The strip that hangs over the edge of the ground. Its lower edge is a zigzag."""
    edge = zigzag(0, y, width, y, teeth, depth)
    return cut([(-2, 0), (-2, y)] + edge + [(width + 2, y), (width + 2, 0)], colour, opacity=opacity)


def cardboard(width=1024, turf=('grass', 'sky4'), earth=('soil1', 'soil2', 'soil3'), seams=('seam', 'soil1'),
              bottom=800, stones=9, teeth=((40, 14), (56, 9))):
    """The ground: grass on top of cardboard, which is seen from its edge.

    `turf`: colours of the upper and the lower strip of grass; None: no grass.
    `teeth`: (how many per tile, how deep) for the zigzags of the lower and the upper strip.
    `earth`, `seams`: colours of the layers of cardboard and of the seams between them, from above."""
    def bed(y, colour, to=bottom, opacity=1):
        return cut([(-2, y), (width + 2, y), (width + 2, to), (-2, to)], colour, opacity=opacity)

    rng = random.Random(width)
    art = bed(0, earth[0])
    for y in (50, 206, 370, 560):
        colour, seam = (earth[1], seams[0]) if y == 50 else (earth[2], seams[1])
        art += bed(y - 5, 'ink', y, .18) + bed(y, colour)
        wave = zigzag(0, y + 24, width, y + 24, 46, -21)
        art += cut(wave + [(x, y + 2.6) for x, y in wave[::-1]], seam)
        art += bed(y, seam, y + 3.5) + bed(y + 25, seam, y + 28.5)
    for i in range(stones):
        x, y = width * (i + rng.uniform(.2, .8)) / stones, rng.choice((96, 128, 166, 188, 262, 310, 440))
        r = rng.uniform(6, 13)
        art += cut(rough(x, y, r, i, 6, .2, r * .7), earth[0])
    if turf:
        art += hem(width, 27, 'ink', *teeth[0], .25) + hem(width, 23, turf[1], *teeth[0])
        art += hem(width, 14, 'ink', *teeth[1], .14) + hem(width, 11, turf[0], *teeth[1])
    return art


# ---------------------------------------------------------------- layers and previews

def layer(name, art, width, top, bottom=0, parallax=0.0, tiled=True, drift=0.0):
    """A layer for the game.

    `art`: None if the layer is drawn by hand. `top`, `bottom`: highest and lowest y.
    `width`: of one tile, which must continue in the next one without a seam.
    `parallax`: 0 stands still, like the ground; 1 moves along with the camera.
    `drift`: units per second."""
    return dict(name=name, art=art, width=width, top=top, bottom=bottom, parallax=parallax,
                tiled=tiled, drift=drift)


def tiles(each, x, width):
    """Draws a layer as a camera at x sees it, `width` units wide."""
    size, top, height = each['width'], each['top'], each['bottom'] - each['top']
    centre = x * each['parallax']
    first = last = overlap = 0
    if each['tiled']:
        first = int((x - width / 2 - centre + size / 2) // size)
        last = int((x + width / 2 - centre + size / 2) // size)
        overlap = .6  # hides the seams
    # As in the game, nothing is shown outside of a tile.
    box = num(size + overlap), num(height), num(top), num(size + overlap), num(height)
    return ''.join(
        '<svg x="%s" y="%s" width="%s" height="%s" viewBox="0 %s %s %s" overflow="hidden">%s</svg>'
        % (num(centre - size / 2 + i * size), num(top), *box, each['art'])
        for i in range(first, last + 1))


def view(layers, x, y, height):
    """What a camera at (x, y above the ground) sees, 1920 pixels wide, with the shadows of the game.
    `height`: of the view, in units."""
    scale = 1080 / height
    width, art = 1920 / scale, ''
    for each in layers:
        whole = tiles(each, x, width)
        if each['parallax'] < 1 and each['top'] < 0:
            flat = re.sub(r'fill="#\w+"', 'fill="%s"' % INKS['ink'], whole)
            for opacity, dy in ((.05, -15), (.06, -9), (.08, -4)):
                art += '<g opacity="%s" transform="translate(0 %s)">%s</g>' % (opacity, dy, flat)
        art += whole
        if each['name'] == 'ground':
            archer = load_puppet('RobinHood')
            aiming = {'arm_l': -92, 'arm_r': -80, 'forearm_r': 10, 'body': -4}
            art += group(puppet(*archer, aiming), -620)
            art += group(puppet(*archer, {'arm_r': -30, 'forearm_r': -50}), 620, sx=-1, sy=1)
    return group(group(art, width / 2 - x, height / 2 + y), sx=scale)


def make(name):
    module = importlib.import_module(name)
    layers = module.draw()
    folder = os.path.join(ASSETS, 'places', name)
    for each in layers:
        path = os.path.join(folder, each['name'] + '.svg')
        if each['art'] is None:
            with open(path) as f:
                each['art'] = re.search(r'<svg[^>]*>(.*)</svg>', f.read(), re.S)[1]
            continue
        w, h = each['width'], each['bottom'] - each['top']
        box = num(each['top']), num(w), num(h), num(w), num(h)
        save(path, '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 %s %s %s" width="%s" height="%s">\n'
                   '%s\n</svg>\n' % (*box, each['art']))
        for fault in lint(path):
            print('%s: %s' % (path, fault))
    place = {'name': name,
             'layers': [{key: value for key, value in each.items() if key != 'art'} for each in layers],
             'moves': getattr(module, 'MOVES', {})}
    save(os.path.join(folder, 'place.json'), json.dumps(place, indent=2) + '\n')
    # The usual view of a match, one further to the side, and everything.
    for kind, x, y, height in (('', 0, 300, 1080), ('_side', 700, 420, 1080), ('_far', 0, 700, 2160)):
        svg = os.path.join(PREVIEWS, name + kind + '.svg')
        save(svg, picture(1920, 1080, view(layers, x, y, height)))
        render(svg, svg[:-4] + '.png', 1920)
        os.remove(svg)


if __name__ == '__main__':
    places = sorted(file[:-3] for file in os.listdir(HERE) if file.endswith('.py') and file != 'make.py')
    for place in check_names(arguments(__doc__), places) or places:
        make(place)

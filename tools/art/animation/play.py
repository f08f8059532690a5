#!/usr/bin/env python3
"""Draws animations as strips of frames. Needs the Debian package librsvg2-bin.

    tools/art/animation/play.py OUT.png                                     the most important animations
    tools/art/animation/play.py OUT.png idle win -who RobinHood,KingKelp    two animations of two fighters
    tools/art/animation/play.py OUT.png idle+shock bow_draw@1.3+aim

"+" adds an animation on a higher track. "@" stops an animation at that second.

-who NAME,NAME    fighters
-build BUILD      bones of another build: normal, beefy, plumpy or bigplumpy
-bow BowLove      a bow from assets/weapons/
-frames 8         frames per animation
-from S -to S     the seconds to show
-scale 1          size of the image"""
import json
import math
import os
import sys
import xml.etree.ElementTree as ET

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.append(os.path.join(HERE, '..', 'kit'))
sys.dont_write_bytecode = True
import kit  # noqa: E402
from joints import inverse, latest, multiply, value_at  # noqa: E402
from kit import ASSETS, option  # noqa: E402

CHANNELS = {'angle': 0, 'x': 0, 'y': 0, 'sx': 1, 'sy': 1}


def load(path):
    with open(os.path.join(ASSETS, path)) as f:
        return json.load(f)


SKELETON = load('animation/skeleton.json')


# ---------------------------------------------------------------- bones, y up

def places(build, moves, skeleton=SKELETON):
    """Matrix of every bone in the world."""
    out = {}
    for b in skeleton['builds'][build]['bones']:
        m = moves.get(b['name'], {})
        a = math.radians(b['angle'] + m.get('angle', 0))
        sx, sy = m.get('sx', 1), m.get('sy', 1)
        own = (math.cos(a) * sx, math.sin(a) * sx, -math.sin(a) * sy, math.cos(a) * sy,
               b['x'] + m.get('x', 0), b['y'] + m.get('y', 0))
        out[b['name']] = multiply(out[b['parent']], own) if b['parent'] else own
    return out


def pose(build, tracks):
    """Adds up the `tracks`, which are [(animation, time)] from the lowest to the highest.
    Returns ({bone: changes}, {slot: art}, slots in front)."""
    moves, shown, front = {}, {}, []
    for level, (a, t) in enumerate(tracks):
        for bone, channels in a.get('bones', {}).get(build, {}).items():
            m = moves.setdefault(bone, dict(CHANNELS))
            if level == 0:
                m.update(CHANNELS)
            for c, keys in channels.items():
                m[c] = m[c] * value_at(keys, t) if c in ('sx', 'sy') else m[c] + value_at(keys, t)
        for slot, keys in a.get('slots', {}).items():
            if latest(keys, t) != 'rest' or level == 0:
                shown[slot] = latest(keys, t)
        if 'front' in a:
            front = latest(a['front'], t)
    return moves, shown, front


# ---------------------------------------------------------------- drawings

def svg_matrix(m):
    """The matrix for SVG, where y points down."""
    return 'matrix(%s)' % ' '.join('%.4f' % v for v in (m[0], -m[1], -m[2], m[3], m[4], -m[5]))


class Drawing:
    """The named groups of an SVG file, each with the transforms of the groups around it.
    Named groups inside others are parts of their own."""
    count = 0

    def __init__(self, path):
        Drawing.count += 1
        self.name, self.parts, self.worn = 'd%d_' % Drawing.count, {}, {}
        root = ET.parse(path).getroot()
        self.order = [e.get('id') for e in root]
        self.whole = [ET.tostring(e, encoding='unicode').replace('ns0:', '')
                      for e in root if e.get('opacity') != '0']
        self.build = root.get('data-build')
        self.collect(root, '')

    def collect(self, parent, around):
        for e in list(parent):
            name, place = e.get('id'), e.get('transform', '')
            if not name:
                continue
            parent.remove(e)
            if name == 'colliders':
                continue
            self.collect(e, around + '<g transform="%s">' % place if place else around + '<g>')
            if e.get('opacity') != '0' and '_' in name:
                self.worn[name.split('_')[0]] = name
            e.attrib.pop('opacity', None)
            e.attrib.pop('id')
            if not self.build:  # parts of things are placed by their bones alone
                e.attrib.pop('transform', None)
            art = ET.tostring(e, encoding='unicode').replace('ns0:', '')
            art = art.replace(' xmlns:ns0="http://www.w3.org/2000/svg"', '')
            self.parts[name] = around + art + '</g>' * around.count('<g')

    def defs(self):
        out = ''
        for name, art in self.parts.items():
            dark = ET.fromstring('<g>%s</g>' % art)
            for e in dark.iter():
                e.attrib.pop('opacity', None)
                if e.get('fill'):
                    e.set('fill', kit.INKS['ink'])
            out += ('<g id="%s%s">%s</g><g id="%s%s_dark">%s</g>'
                    % (self.name, name, art, self.name, name, ET.tostring(dark, encoding='unicode')))
        return out


SHARED = [Drawing(os.path.join(ASSETS, name)) for name in ('weapons/Bow.svg', 'animation/things.svg')]


def puppet(drawing, build, tracks, held=None, skeleton=SKELETON, guests=None, hidden=(), thrown=None):
    """One frame of a fighter or prop, standing at 0,0.

    held      (bone, art) of a weapon; the game draws it in front of everything
    guests    {slot: art} of those who ride on it
    thrown    a function (bone, its matrix) that returns the matrix of a part that has come off"""
    moves, shown, front = pose(build, tracks)
    now, rest = places(build, moves, skeleton), places(build, {}, skeleton)
    art = ''
    slots = [s for s in skeleton['slots'] if s['name'] not in front]
    slots += [next(s for s in skeleton['slots'] if s['name'] == name) for name in front]
    for slot in slots:
        name = shown.get(slot['name'], 'rest')
        if name == 'rest':
            name = slot.get('art')
            if name in ('eyes', 'mouth'):
                name = drawing.worn.get(name, name)
        source = next((s for s in [drawing] + SHARED if name in s.parts), None)
        m = now[slot['bone']]
        if thrown:
            m = thrown(slot['bone'], m)
        if guests and slot['name'] in guests:
            art += '<g transform="%s">%s</g>' % (svg_matrix(m), guests[slot['name']])
        if not source or slot['name'] in hidden:
            continue
        place = svg_matrix(multiply(m, inverse(rest[slot['bone']])) if source is drawing else m)
        if slot['bone'] not in ('mouth', 'eyes', 'brow_l', 'brow_r'):
            for dx, dy, strength in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
                art += ('<g opacity="%s" transform="translate(%s %s) %s"><use href="#%s%s_dark"/></g>'
                        % (strength, dx, dy, place, source.name, name))
        art += '<g transform="%s"><use href="#%s%s"/></g>' % (place, source.name, name)
    if held:
        art += '<g transform="%s">%s</g>' % (svg_matrix(now[held[0]]), held[1])
    return art


# ---------------------------------------------------------------- placeholders for thrown weapons and arrows

def arrow():
    return (kit.cut([(0, -1.2), (84, -1.2), (84, 1.2), (0, 1.2)], 'paper')
            + kit.cut([(80, -5.5), (97, 0), (80, 0)], 'fire')
            + kit.cut([(80, 5.5), (97, 0), (80, 0)], 'fire_dark')
            + kit.cut([(1, 0), (-5, -6), (10, -6), (17, 0)], 'fire')
            + kit.cut([(1, 0), (-5, 6), (10, 6), (17, 0)], 'fire_dark'))


def hatchet():
    return (kit.cut([(-14, -2.4), (44, -2), (44, 2), (-14, 2.4)], 'paper')
            + kit.cut([(-14, 0), (44, 0), (44, 2), (-14, 2.4)], 'wood')
            + kit.cut([(30, -4), (47, -4), (52, 20), (25, 20)], 'fire')
            + kit.cut([(28, 8), (49.5, 8), (52, 20), (25, 20)], 'fire_dark'))


def weapon(name, t, a):
    """(bone, art) of the weapon in the hand at time t, if the animation `name` is a draw or a shot."""
    for word, bone, art in (('bow_', 'arrow', arrow), ('grenade_', 'weapon', hatchet)):
        if name.startswith(word):
            seen = [e[0] for e in a.get('events', []) if e[1] == 'Weapon_Visible']
            gone = [e[0] for e in a.get('events', []) if e[1] == 'Shot_End']
            if t >= (seen or [0])[0] and t < (gone or [99])[0]:
                return bone, art()


def row(text, drawing, build=None, times=None, count=8):
    """Frames of 'name+name@time' as [(time, art)].
    They are at the given times, or spread over the first animation that isn't stopped."""
    names, stops = zip(*[(word.split('@') + [None])[:2] for word in text.split('+')])
    clips = [load('animation/animations/%s.json' % name) for name in names]
    length = next((a['length'] for a, stop in zip(clips, stops) if stop is None), 1)
    out = []
    for t in times or [length * i / max(count - 1, 1) for i in range(count)]:
        tracks = []
        for a, stop in zip(clips, stops):
            looped = t % a['length'] if t > a['length'] + 1e-6 else t
            tracks.append((a, looped if stop is None else float(stop)))
        held = weapon(names[0], tracks[0][1], clips[0])
        out.append((t, puppet(drawing, build or drawing.build, tracks, held)))
    return out


def sheet(path, rows, width=190, height=250, scale=1.0, beside=1):
    """Draws `rows` in `beside` columns. A row is (label, drawing, [(time, frame)], additional height)."""
    art, left = '', 96
    wide = left + max(len(r[2]) for r in rows) * width
    each = -(-len(rows) // beside)
    tall = max(sum(height + r[3] for r in rows[i:i + each]) for i in range(0, len(rows), each))

    def text(x, y, words, size):
        return ('<text x="%s" y="%s" font-family="Lato,sans-serif" font-weight="900" font-size="%s"'
                ' fill="%s">%s</text>' % (x, y, size, kit.INKS['ink'], words))

    for j, (name, _, cells, room) in enumerate(rows):
        x, y = j // each * wide, 0 if j % each == 0 else y
        colour = kit.INKS[('sky3', 'hill1')[(j + j // each) % 2]]
        art += '<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>' % (x, y, wide, tall - y, colour)
        y += height + room
        art += '<rect x="%s" y="%s" width="%s" height="22" fill="%s"/>' % (x, y - 22, wide, kit.INKS['sky4'])
        for i, (t, frame) in enumerate(cells):
            art += kit.group(frame, x + left + (i + .5) * width, y - 22)
            art += text(x + left + i * width + 8, y - 7, '%.2f' % t, 10)
        art += ''.join(text(x + 8, y - 120 + 17 * k, word, 14) for k, word in enumerate(name.split()))
    drawings = {d.name: d for d in SHARED + [r[1] for r in rows]}
    defs = ''.join(d.defs() for d in drawings.values())
    kit.save(path[:-4] + '.svg',
             '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %s %s" width="%s" height="%s">'
             '<defs>%s</defs>%s</svg>'
             % (wide * beside, tall, wide * beside * scale, tall * scale, defs, art))
    kit.render(path[:-4] + '.svg', path)
    os.remove(path[:-4] + '.svg')


# What is shown if no animation is named: (animation, fighter, times, additional height)
ESSENTIAL = [
    ('idle', 'RobinHood', (0, .4, .8, 1.2, 1.4, 1.7, 2.2, 2.8), 0),
    ('bow_draw@1.3+aim', 'RobinHood', (0, .2, .41, .62, .82, 1.02, 1.24, 1.46), 0),
    ('grenade_draw@1.3+aim', 'ThorOdinson', (0, .2, .41, .62, .82, 1.02, 1.24, 1.46), 0),
    ('bow_draw', 'RobinHood', (0, .13, .22, .31, .42, .56, .74, .96), 0),
    ('bow_shot', 'RobinHood', (0, .06, .1, .2, .45, .6, .76, 1), 0),
    ('grenade_draw', 'TildaSplinter', (0, .14, .28, .4, .54, .68, .82, 1), 0),
    ('grenade_shot', 'ThorOdinson', (0, .16, .26, .3, .36, .46, .72, 1), 0),
    ('stand_up', 'MadameCrumb', (0, .38, .54, .7, .84, 1.04, 1.12, 1.4), 0),
    ('finish_him', 'KingKelp', (0, .4, .7, 1, 1.3, 1.6, 2.1, 2.5), 0),
    ('taunt', 'RobinHood', (0, .16, .44, .57, .7, .83, 1.5, 1.9), 0),
    ('win', 'MadameCrumb', (0, .2, .34, .5, .72, .88, 1.12, 1.3), 60),
    ('lose', 'ThorOdinson', (0, .2, .4, .6, 1.3, 1.7, 2, 2.3), 0),
    ('anger', 'KingKelp', (0, .18, .36, .5, .76, .9, 1.32, 1.42), 0),
    ('scare', 'RobinHood', (0, .08, .14, .26, .4, .7, 1.2, 1.5), 50),
    ('default', 'TildaSplinter', (0,), 0),
    ('spawn', 'SirTinpot', (0, .14, .3, .46, .7, .9, 1.2, 1.5), 0),
]


def essential(path):
    names = {e[1] for e in ESSENTIAL}
    people = {name: Drawing(os.path.join(ASSETS, 'figures', name + '.svg')) for name in names}
    rows = []
    for name, who, times, room in ESSENTIAL:
        label = name.replace('+', ' +').replace('@1.3', '')
        rows.append((label, people[who], row(name, people[who], times=times), room))
    faces = [row('default+face_' + face, people[who], times=(0,))[0]
             for who in ('RobinHood', 'KingKelp') for face in ('default', 'hit', 'scream', 'ko')]
    rows[14] = 'default face_default face_hit face_scream face_ko', people['RobinHood'], faces, 0
    sheet(path, rows, scale=.8, beside=2)


if __name__ == '__main__':
    path_, *words = kit.arguments(__doc__, 1)
    who = option(words, 'who', 'RobinHood')
    build = option(words, 'build')
    count = option(words, 'frames', 8)
    scale = option(words, 'scale', 1.)
    start, end, rows = option(words, 'from'), option(words, 'to'), []
    files = sorted(file[:-5] for file in os.listdir(os.path.join(ASSETS, 'animation/animations')))
    kit.check_names([name.split('@')[0] for word in words for name in word.split('+')], files)
    SHARED[0] = Drawing(os.path.join(ASSETS, 'weapons', option(words, 'bow', 'Bow') + '.svg'))
    moments = None
    if start:
        start, end = float(start), float(end)
        moments = [start + (end - start) * i / max(count - 1, 1) for i in range(count)]
    for drawing in [Drawing(os.path.join(ASSETS, 'figures', name + '.svg')) for name in who.split(',')]:
        for name in words:
            rows.append((name.replace('+', ' +'), drawing, row(name, drawing, build, moments, count), 40))
    if words:
        sheet(path_, rows, scale=scale)
    else:
        essential(path_)

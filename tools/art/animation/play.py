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
from joints import add_tracks, bone_matrices, inverse, multiply  # noqa: E402
from kit import ASSETS, option  # noqa: E402


def load(path):
    with open(os.path.join(ASSETS, path)) as f:
        return json.load(f)


SKELETON = load('animation/skeleton.json')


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
        self.prefix = 'd%d_' % Drawing.count  # of the parts' ids in the image
        self.parts = {}                       # {name: art}
        self.worn = {}                        # expressions at rest, such as {'eyes': 'eyes_open'}
        root = ET.parse(path).getroot()
        self.order = [e.get('id') for e in root]
        self.whole = [ET.tostring(e, encoding='unicode').replace('ns0:', '')
                      for e in root if e.get('opacity') != '0']
        self.build = root.get('data-build')
        self.collect(root, '')

    def collect(self, parent, around):
        """Moves the named groups in `parent` to `parts`. `around`: start tags of the groups around them."""
        for e in list(parent):
            name, place = e.get('id'), e.get('transform', '')
            if not name:
                continue
            parent.remove(e)
            if name == 'colliders':
                continue
            self.collect(e, around + '<g transform="%s">' % place if place else around + '<g>')
            if e.get('opacity') != '0' and name.startswith(('eyes_', 'mouth_')):
                self.worn[name.split('_')[0]] = name
            e.attrib.pop('opacity', None)
            e.attrib.pop('id')
            if not self.build:  # parts of things are placed by their bones alone
                e.attrib.pop('transform', None)
            art = ET.tostring(e, encoding='unicode').replace('ns0:', '')
            art = art.replace(' xmlns:ns0="http://www.w3.org/2000/svg"', '')
            self.parts[name] = around + art + '</g>' * around.count('<g')

    def defs(self):
        """SVG definitions of all parts and their silhouettes."""
        out = ''
        for name, art in self.parts.items():
            dark = ET.fromstring('<g>%s</g>' % art)
            for e in dark.iter():
                e.attrib.pop('opacity', None)
                if e.get('fill'):
                    e.set('fill', kit.INKS['ink'])
            out += ('<g id="%s%s">%s</g><g id="%s%s_dark">%s</g>'
                    % (self.prefix, name, art, self.prefix, name, ET.tostring(dark, encoding='unicode')))
        return out


# Drawings whose parts all fighters can show.
SHARED = [Drawing(os.path.join(ASSETS, name)) for name in ('weapons/Bow.svg', 'animation/things.svg')]


def puppet(drawing, build, tracks, held=None, skeleton=SKELETON, guests=None, hidden=(), thrown=None):
    """One frame of a fighter or prop, standing at 0,0.

    held      (bone, art) of a weapon; the game draws it in front of everything
    guests    {slot: art} of those who ride on it
    thrown    a function (bone, its matrix) that returns the matrix of a part that has come off"""
    moves, shown, front = add_tracks(build, tracks)
    bones = skeleton['builds'][build]['bones']
    now, rest = bone_matrices(bones, moves), bone_matrices(bones, {})
    slots = {slot['name']: slot for slot in skeleton['slots']}
    art = ''
    for slot in [slots[name] for name in slots if name not in front] + [slots[name] for name in front]:
        bone, part = slot['bone'], shown.get(slot['name'], 'rest')
        if part == 'rest':
            part = drawing.worn.get(slot.get('art'), slot.get('art'))
        source = next((each for each in [drawing] + SHARED if part in each.parts), None)
        m = thrown(bone, now[bone]) if thrown else now[bone]
        if guests and slot['name'] in guests:
            art += '<g transform="%s">%s</g>' % (svg_matrix(m), guests[slot['name']])
        if source and slot['name'] not in hidden:
            if source is drawing:  # drawn at rest, not around its bone
                m = multiply(m, inverse(rest[bone]))
            has_shadow = bone not in ('mouth', 'eyes', 'brow_l', 'brow_r')
            art += use(source.prefix + part, svg_matrix(m), has_shadow)
    if held:
        bone, weapon_art = held
        art += '<g transform="%s">%s</g>' % (svg_matrix(now[bone]), weapon_art)
    return art


def use(name, place, has_shadow):
    """Shows a part that `Drawing.defs` has defined. `place`: its transform."""
    art = ''
    if has_shadow:
        for dx, dy, strength in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
            art += ('<g opacity="%s" transform="translate(%s %s) %s"><use href="#%s_dark"/></g>'
                    % (strength, dx, dy, place, name))
    return art + '<g transform="%s"><use href="#%s"/></g>' % (place, name)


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


def weapon(name, t, animation):
    """(bone, art) of the weapon in the hand at time t, if the animation `name` is a draw or a shot."""
    appears, vanishes = 0, math.inf
    for time, event in animation.get('events', []):
        if event == 'Weapon_Visible':
            appears = time
        elif event == 'Shot_End':
            vanishes = time
    if appears <= t < vanishes:
        if name.startswith('bow_'):
            return 'arrow', arrow()
        if name.startswith('grenade_'):
            return 'weapon', hatchet()
    return None


def frames(text, drawing, build=None, times=None, count=8):
    """Frames of 'name+name@time' as [(time, art)].
    They are at the given times, or spread over the first animation that isn't stopped."""
    names, stops = zip(*[(word.split('@') + [None])[:2] for word in text.split('+')])
    animations = [load('animation/animations/%s.json' % name) for name in names]
    length = next((a['length'] for a, stop in zip(animations, stops) if stop is None), 1)
    out = []
    for t in times or [length * i / max(count - 1, 1) for i in range(count)]:
        tracks = []
        for animation, stop in zip(animations, stops):
            if stop is not None:
                tracks.append((animation, float(stop)))
            elif t > animation['length'] + 1e-6:  # starts again
                tracks.append((animation, t % animation['length']))
            else:
                tracks.append((animation, t))
        held = weapon(names[0], tracks[0][1], animations[0])
        out.append((t, puppet(drawing, build or drawing.build, tracks, held)))
    return out


def save_rows(path, rows, scale=1.0, columns=1):
    """Draws rows of frames. Each row is (label, drawing, [(time, frame)], additional height)."""
    width, height = 190, 250  # of a frame
    label_width, bar = 96, 22
    column_width = label_width + max(len(cells) for _, _, cells, _ in rows) * width
    per_column = math.ceil(len(rows) / columns)
    total_height = max(sum(height + more for _, _, _, more in rows[i:i + per_column])
                       for i in range(0, len(rows), per_column))
    art = ''

    def text(x, y, words, size):
        return ('<text x="%s" y="%s" font-family="Lato,sans-serif" font-weight="900" font-size="%s"'
                ' fill="%s">%s</text>' % (x, y, size, kit.INKS['ink'], words))

    def block(x, y, high, colour):
        return ('<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>'
                % (x, y, column_width, high, kit.INKS[colour]))

    for i, (label, _, cells, more) in enumerate(rows):
        column, row = divmod(i, per_column)
        x = column * column_width
        if row == 0:
            bottom = 0
        top, bottom = bottom, bottom + height + more
        art += block(x, top, total_height - top, ('sky3', 'hill1')[(i + column) % 2])
        art += block(x, bottom - bar, bar, 'sky4')
        for k, (t, frame) in enumerate(cells):
            art += kit.group(frame, x + label_width + (k + .5) * width, bottom - bar)
            art += text(x + label_width + k * width + 8, bottom - 7, '%.2f' % t, 10)
        art += ''.join(text(x + 8, bottom - 120 + 17 * k, word, 14) for k, word in enumerate(label.split()))
    drawings = {drawing.prefix: drawing for drawing in SHARED + [drawing for _, drawing, _, _ in rows]}
    defs = ''.join(drawing.defs() for drawing in drawings.values())
    svg = path[:-4] + '.svg'
    kit.save(svg,
             '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %s %s" width="%s" height="%s">'
             '<defs>%s</defs>%s</svg>'
             % (column_width * columns, total_height, column_width * columns * scale, total_height * scale,
                defs, art))
    kit.render(svg, path)
    os.remove(svg)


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
    ('spawn', 'SirTinpot', (0, .14, .3, .46, .7, .9, 1.2, 1.5), 0),
]


def fighter(name):
    return Drawing(os.path.join(ASSETS, 'figures', name + '.svg'))


def save_essential(path):
    fighters = {who: fighter(who) for _, who, _, _ in ESSENTIAL}
    rows = []
    for text, who, times, more in ESSENTIAL:
        label = text.replace('+', ' +').replace('@1.3', '')
        rows.append((label, fighters[who], frames(text, fighters[who], times=times), more))
    faces = [frames('default+face_' + face, fighters[who], times=(0,))[0]
             for who in ('RobinHood', 'KingKelp') for face in ('default', 'hit', 'scream', 'ko')]
    rows.insert(-1, ('default face_default face_hit face_scream face_ko', fighters['RobinHood'], faces, 0))
    save_rows(path, rows, scale=.8, columns=2)


if __name__ == '__main__':
    out, *words = kit.arguments(__doc__, 1)
    who = option(words, 'who', 'RobinHood').split(',')
    build = option(words, 'build')
    count = option(words, 'frames', 8)
    scale = option(words, 'scale', 1.)
    times = kit.frame_times(words, count)
    bow = option(words, 'bow', 'Bow')
    kit.check_names(who, kit.drawing_names('figures'))
    kit.check_names([build] if build else [], kit.BUILDS)
    kit.check_names([bow], kit.drawing_names('weapons'))
    SHARED[0] = Drawing(os.path.join(ASSETS, 'weapons', bow + '.svg'))
    files = sorted(file[:-5] for file in os.listdir(os.path.join(ASSETS, 'animation/animations')))
    kit.check_names([name.split('@')[0] for word in words for name in word.split('+')], files)
    if words:
        save_rows(out, [(text.replace('+', ' +'), drawing, frames(text, drawing, build, times, count), 40)
                        for drawing in map(fighter, who) for text in words], scale=scale)
    else:
        save_essential(out)

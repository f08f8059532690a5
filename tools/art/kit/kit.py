"""Draws paper cut-outs as SVG: shapes, faces and whole fighters. Every program in tools/art uses it.

A drawing is a string of SVG elements. x points forwards, y DOWN (as in SVG). Fighters are 200 units high.
Joints are at 0,0, and limbs point along +x. The style and all measures are described in ../look.md.

The Python programs in tools/ read only plain SVG: shapes, groups, `fill`, `opacity` and `transform`.
This checks files:

    python3 tools/art/kit/kit.py FILE.svg...
"""
import functools
import math
import os
import re
import shutil
import subprocess
import sys
import xml.etree.ElementTree as ET

# the folders for the game's files and for preview images
ASSETS = os.path.abspath(os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../../assets'))
PREVIEWS = os.path.abspath(os.path.join(ASSETS, '../build/pictures'))

# ---------------------------------------------------------------- colours

INKS = {
    'fire': '#FF4A1C', 'fire_dark': '#C92C0E',
    'paper': '#FFF4DE', 'paper_dark': '#DCCFB4', 'wood': '#C9A56B', 'wood_dark': '#A07E78',
    'ink': '#15242F', 'slate': '#2B4052', 'slate_dark': '#1D2E3D',
    'mustard': '#F2B33D', 'mustard_dark': '#D48F22',
    'rose': '#E79A94', 'rose_dark': '#C97672', 'brick': '#A85A5B',
    'plum': '#5B2B4E', 'plum_dark': '#431D3A',
    'gold': '#F6D58A',
    'fair': '#F6C9A0', 'fair_dark': '#E2A27A',
    'ruddy': '#EFB08F', 'ruddy_dark': '#D48A6C',
    'brown': '#A9663F', 'brown_dark': '#874C2E',
    'sky1': '#FFF8D2', 'sky2': '#F1E89E', 'sky3': '#C7D88C', 'sky4': '#84BC90',
    'sky5': '#3F9288', 'sky6': '#1B6474', 'sky7': '#0F3B4D',
    'hill1': '#A9D0A8', 'hill2': '#7DB79E', 'hill3': '#539D95',
    'tree': '#3A8085', 'roof': '#C0968C', 'roof_dark': '#A07E78', 'wall': '#E3E7BB',
    'grass': '#D6E2A6', 'soil1': '#1E4B59', 'soil2': '#173C4A', 'soil3': '#112F3C', 'seam': '#2B6070',
}
# The darker colour for the shaded side of a fold.
DARK = {name: name + '_dark' for name in INKS if name + '_dark' in INKS}
DARK.update({
    'gold': 'mustard_dark', 'brick': 'plum', 'ink': 'ink', 'grass': 'sky4', 'wall': 'sky3',
    'sky1': 'sky2', 'sky2': 'sky3', 'sky3': 'sky4', 'sky4': 'sky5', 'sky5': 'sky6', 'sky6': 'sky7',
    'hill1': 'hill2', 'hill2': 'hill3', 'hill3': 'tree', 'tree': 'sky6', 'soil1': 'soil2', 'soil2': 'soil3',
})


def ink(name):
    """The colour code of one of INKS. Colour codes stay as they are."""
    return INKS.get(name, name)


def dark(name):
    """The name of the darker colour."""
    return DARK.get(name, name)


# ---------------------------------------------------------------- outlines: lists of points
# Angles are in degrees, clockwise on the screen. 0 is to the right.

def polar(r, angle):
    """The point that is `r` away from 0,0 in this direction."""
    return r * math.cos(math.radians(angle)), r * math.sin(math.radians(angle))


def arc(cx, cy, rx, ry, start, end, segments):
    """Points on an ellipse, from the angle `start` to `end`."""
    return [(cx + rx * math.cos(math.radians(start + (end - start) * i / segments)),
             cy + ry * math.sin(math.radians(start + (end - start) * i / segments)))
            for i in range(segments + 1)]


def ring(cx, cy, rx, ry=None, segments=14, turn=0):
    """A closed ellipse of straight segments."""
    return arc(cx, cy, rx, ry or rx, turn, turn + 360, segments)[:-1]


def spline(points, segments=3):
    """A smooth curve (a Catmull-Rom spline) through the points.
    `segments`: the number of straight lines from one point to the next."""
    line = []
    for i in range(len(points) - 1):
        a, b, c, d = points[max(i - 1, 0)], points[i], points[i + 1], points[min(i + 2, len(points) - 1)]
        for k in range(segments):
            t = k / segments
            line.append(tuple(.5 * (2 * b[j]
                                    + (c[j] - a[j]) * t
                                    + (2 * a[j] - 5 * b[j] + 4 * c[j] - d[j]) * t * t
                                    + (3 * b[j] - a[j] - 3 * c[j] + d[j]) * t ** 3)
                              for j in (0, 1)))
    return line + [tuple(points[-1])]


def zigzag(x1, y1, x2, y2, teeth, depth):
    """A zigzag line, as cut by pinking shears. The teeth point to the right of its direction."""
    dx, dy = (x2 - x1) / teeth, (y2 - y1) / teeth
    length = math.hypot(dx, dy)
    nx, ny = -dy / length * depth, dx / length * depth
    line = [(x1, y1)]
    for i in range(teeth):
        line += [(x1 + dx * (i + .5) + nx, y1 + dy * (i + .5) + ny), (x1 + dx * (i + 1), y1 + dy * (i + 1))]
    return line


def moved(points, dx=0, dy=0, turn=0, scale=1):
    """Scales an outline about 0,0 and rotates it by `turn`, then moves it."""
    c, s = math.cos(math.radians(turn)) * scale, math.sin(math.radians(turn)) * scale
    return [(x * c - y * s + dx, x * s + y * c + dy) for x, y in points]


def half(points, a, b):
    """Clips a polygon: keeps what lies to the right of the line from a to b."""
    def side(p):
        """Above 0 to the right of the line."""
        return (b[0] - a[0]) * (p[1] - a[1]) - (b[1] - a[1]) * (p[0] - a[0])

    out = []
    for i, p in enumerate(points):
        q = points[(i + 1) % len(points)]
        side_p, side_q = side(p), side(q)
        if side_p >= 0:
            out.append(p)
        if (side_p >= 0) != (side_q >= 0):  # the line crosses this edge
            t = side_p / (side_p - side_q)
            out.append((p[0] + (q[0] - p[0]) * t, p[1] + (q[1] - p[1]) * t))
    return out


# ---------------------------------------------------------------- paper: strings of SVG elements
# Colours are names from INKS.

EDGE = .88  # width of white edges
# White edges are the shape in the colour `paper`. Its own colour is drawn on top, moved by this.
OFF_EDGE = 'translate(-%s %s)' % (EDGE, EDGE)


def num(value):
    """Formats a number for SVG, with at most two decimals."""
    text = ('%.2f' % value).rstrip('0').rstrip('.')
    return '0' if text == '-0' else text


def outline(points, corner=0):
    """A polygon as SVG path data. `corner`: how far from each corner its rounding begins."""
    if not corner:
        return 'M' + 'L'.join('%s %s' % (num(x), num(y)) for x, y in points) + 'Z'
    d = ''
    for i, p in enumerate(points):
        before, after = points[i - 1], points[(i + 1) % len(points)]
        ends = []
        for q in (before, after):
            length = math.hypot(q[0] - p[0], q[1] - p[1]) or 1
            k = min(corner, length / 2) / length
            ends.append((p[0] + (q[0] - p[0]) * k, p[1] + (q[1] - p[1]) * k))
        d += 'L' if d else 'M'
        d += '%s %sQ%s %s %s %s' % tuple(map(num, (*ends[0], *p, *ends[1])))
    return d + 'Z'


def cut(points, colour, corner=0, opacity=1, transform=''):
    """A polygon in one colour. `corner`: see `outline`."""
    if not points:
        return ''
    more = ' opacity="%s"' % num(opacity) if opacity != 1 else ''
    more += ' transform="%s"' % transform if transform else ''
    return '<path d="%s" fill="%s"%s/>' % (outline(points, corner), ink(colour), more)


def sheet(points, colour, fold=None, corner=0, edged=True, shade=None):
    """A piece of paper.

    fold     a line (a, b), to the right of which the paper is dark
    edged    with a white edge
    shade    the colour of the dark part, if it isn't the usual one"""
    art = cut(points, 'paper', corner) if edged else ''
    art += cut(points, colour, corner, transform=OFF_EDGE if edged else '')
    if fold:
        dark_part = half(points, *fold)
        if len(dark_part) > 2:
            off = EDGE if edged else 0
            art += cut(moved(dark_part, -off, off), shade or dark(colour), min(corner, 1))
    return art


def disc(x, y, r, colour, opacity=1):
    more = ' opacity="%s"' % num(opacity) if opacity != 1 else ''
    return '<circle cx="%s" cy="%s" r="%s" fill="%s"%s/>' % (num(x), num(y), num(r), ink(colour), more)


def rivet(x, y, r=2.7):
    return (disc(x + .5, y + .9, r + .5, 'ink', .35) + disc(x, y, r, 'gold')
            + disc(x + .35, y + .45, r * .55, 'mustard_dark'))


def limb(start, end, length, colour, edged=True, pin=True):
    """A limb: a tapering strip with round ends, dark in its lower half.
    `start`, `end`: its radii at the joints. `pin`: with a rivet at 0,0."""
    sine = (start - end) / length  # of the angle between the edges
    cosine = math.sqrt(1 - sine * sine)
    # The straight edges meet the round ends at (x1, ±y1) and (x2, ±y2).
    x1, y1, x2, y2 = start * sine, start * cosine, length + end * sine, end * cosine
    whole = 'M%s %sL%s %sA%s %s 0 0 1 %s %sL%s %sA%s %s 0 1 1 %s %sZ' % tuple(map(num, (
        x1, -y1, x2, -y2, end, end, x2, y2, x1, y1, start, start, x1, -y1)))
    lower = 'M%s 0A%s %s 0 0 0 %s %sL%s %sA%s %s 0 0 0 %s 0Z' % tuple(map(num, (
        -start, start, start, x1, y1, x2, y2, end, end, length + end)))
    art = '<path d="%s" fill="%s"/>' % (whole, ink('paper')) if edged else ''
    transform = ' transform="%s"' % OFF_EDGE if edged else ''
    art += '<path d="%s" fill="%s"%s/>' % (whole, ink(colour), transform)
    art += '<path d="%s" fill="%s"/>' % (lower, ink(dark(colour)))
    return art + (rivet(0, 0) if pin else '')


def band(start, end, length, x1, x2, colour, shade=None):
    """A cuff, bracelet or stripe from x1 to x2 on a `limb` with the same `start`, `end` and `length`."""
    r1, r2 = (start + (end - start) * x / length for x in (x1, x2))
    return (cut([(x1, -r1), (x2, -r2), (x2, r2), (x1, r1)], colour)
            + cut([(x1, 0), (x2, 0), (x2, r2), (x1, r1)], shade or dark(colour)))


def group(art, x=0, y=0, turn=0, sx=1, sy=None, name=''):
    """Scales a drawing about 0,0 and rotates it by `turn`, then moves it.
    `sx`, `sy`: scales of width and height, `sx` alone: of both. `name`: the group's id."""
    place = ''
    if x or y:
        place += 'translate(%s %s) ' % (num(x), num(y))
    if turn:
        place += 'rotate(%s) ' % num(turn)
    if sx != 1 or (sy is not None and sy != 1):
        place += 'scale(%s %s)' % (num(sx), num(sx if sy is None else sy))
    attributes = ' id="%s"' % name if name else ''
    if place:
        attributes += ' transform="%s"' % place.strip()
    return '<g%s>%s</g>' % (attributes, art)


def hidden(named_group):
    """Hides a group. The game shows it when it is needed."""
    return named_group.replace('<g ', '<g opacity="0" ', 1)


def silhouette(art):
    """The visible parts of a drawing, all in the colour `ink`."""
    root = ET.fromstring('<g>%s</g>' % art)
    for parent in list(root.iter()):
        for child in [c for c in parent if c.get('opacity') == '0']:
            parent.remove(child)
        parent.attrib.pop('opacity', None)
        parent.attrib.pop('id', None)
        if parent.get('fill'):
            parent.set('fill', INKS['ink'])
    return ET.tostring(root, encoding='unicode')


def shadow(art, dx=-1.5, dy=2.2, strength=1):
    """The shadow that the game draws behind each part.
    For previews only: the game's drawings contain no shadows."""
    flat = silhouette(art)
    return ''.join('<g opacity="%s" transform="translate(%s %s)">%s</g>'
                   % (num(k * strength), num(dx * far), num(dy * far), flat)
                   for k, far in ((.10, 2.15), (.17, 1)))


# ---------------------------------------------------------------- faces

def eyes(kind, near=(3.5, -38, 10), far=(25, -39, 8), look=(.3, 0), lid=0, pupil=.32, colour='ink'):
    """Both eyes, `near` and `far`: (x, y, radius).

    kind     open, wide, shut, hurt or ko; for faces at rest also glare or odd
    look     where the pupils are, from (-1, -1) to (1, 1); y points down
    lid      closes the upper lids: 0 is open, 1 is shut
    pupil    radius of the pupils, as a fraction of the eye's"""
    if kind == 'odd':
        near, far = near[:2] + (near[2] * 1.2,), far[:2] + (far[2] * .78,)
        return eyes('open', near, far, look, 0, pupil * .8, colour)
    art = ''
    for side, (x, y, r) in ((1, far), (-1, near)):
        if kind == 'open':
            art += open_eye(x, y, r, look, lid, pupil, colour)
        elif kind == 'wide':
            art += open_eye(x, y, r * 1.14, look, 0, pupil * .7, colour)
        elif kind == 'glare':  # the lids slant towards the nose
            art += open_eye(x, y, r, look, .3, pupil, colour, -side * 38)
        elif kind == 'shut':
            curve = arc(x, y - r * .3, r, r * .8, 10, 170, 6)
            art += cut(curve + arc(x, y - r * .3, r * .9, r * .45, 170, 10, 6), 'ink')
        elif kind == 'hurt':  # > <
            art += cut([(x + side * r, y - r * .8), (x - side * r * .8, y), (x + side * r, y + r * .8),
                        (x + side * r * .8, y + r * .35), (x - side * r * .1, y),
                        (x + side * r * .8, y - r * .35)], 'ink')
        elif kind == 'ko':  # x x
            for turn in (45, -45):
                art += cut(moved([(-r, -1.7), (r, -1.7), (r, 1.7), (-r, 1.7)], x, y, turn), 'ink')
        else:
            raise ValueError('there are no eyes called ' + kind)
    return art


def open_eye(x, y, r, look, lid, pupil, colour, slant=0):
    """One eye. `slant`: how much lower the lid would be 99 units further right."""
    lid_y = y - r + 2 * r * lid
    opening = (x - 99, lid_y - slant), (x + 99, lid_y + slant)
    art = cut(half(ring(x - .9, y + 1.2, r, segments=36), *opening), 'ink', opacity=.2)
    art += cut(half(ring(x, y, r, segments=36), *opening), 'paper')
    pupil *= r
    pupil_x, pupil_y = x + look[0] * (r - pupil), max(y + look[1] * (r - pupil), lid_y + pupil * .55)
    art += cut(half(ring(pupil_x, pupil_y, pupil, segments=24), *opening), colour)
    if lid:
        rise = slant * (r + 1) / 99
        art += cut([(x - r - 1, lid_y - 2.6 - rise), (x + r + 1, lid_y - 1.2 + rise),
                    (x + r + 1, lid_y + 1 + rise), (x - r - 1, lid_y - rise)], 'ink')
    return art


def mouth(kind, x=17, y=-10, scale=1):
    """Kinds: flat, smile, grin, open, scream, ko. Only for faces at rest: those in RESTING_MOUTHS."""
    if kind == 'flat':
        art = cut([(-9, -1.6), (9, -2.6), (9, .8), (-9, 2)], 'plum_dark')
    elif kind == 'smile':
        art = cut(arc(0, -4, 11, 8, 8, 160, 5) + arc(0, -4, 9, 4, 160, 8, 5), 'plum_dark')
    elif kind == 'grin':
        art = cut([(-11, -4), (10, -3), (5, 7), (-5, 7)], 'plum_dark')
        art += cut([(-8.5, -2.8), (7.8, -2), (6, 2), (-6.6, 1.6)], 'paper')
        art += ''.join(cut([(i, -3), (i + 1, -3), (i + 1, 2.4), (i, 2.4)], 'plum_dark')
                       for i in (-4.5, -.5, 3.3))
    elif kind == 'open':
        art = cut([(-8, -4), (4, -6), (8, -2), (7, 6), (-3, 7), (-7, 3)], 'ink')
        art += cut([(-5, 3.4), (1, 1), (5.6, 3.6), (4, 5.8), (-2.6, 6.2)], 'rose')
    elif kind == 'scream':
        art = cut([(-11, -7), (-4, -10), (10, -9), (12, -3), (11, 9), (2, 13), (-7, 10)], 'ink')
        art += cut([(-3, -9.6), (4, -9.4), (4.6, -4), (-2.4, -3.6)], 'paper')
        art += cut([(-6, 6), (1, 2.6), (9.6, 6), (3, 11.4), (-5.4, 9.2)], 'rose')
    elif kind == 'ko':
        art = cut([(-10, -1), (-5, -4), (0, -1), (5, -4), (10, -1),
                   (10, 2), (5, -1), (0, 2), (-5, -1), (-10, 2)], 'plum_dark')
        art += cut([(1, .6), (9, -.4), (9.6, 8), (6.6, 11), (3, 10)], 'rose')
        art += cut([(5, 1), (6, 1), (6.6, 7), (5.8, 7)], 'rose_dark')
    else:
        art = RESTING_MOUTHS[kind]()
    return group(art, x, y, sx=scale)


RESTING_MOUTHS = {
    'smirk': lambda: (cut([(-9, 1), (1, 2), (9, -5), (12, -4), (6, 4), (-8, 4.4)], 'plum_dark')
                      + cut([(10, -8), (13, -3), (12, 0), (9, -5)], 'plum_dark', opacity=.5)),
    'pout': lambda: (cut(arc(0, 5, 9, 8, 196, 344, 5) + arc(0, 8, 9, 7, 344, 196, 5), 'plum_dark')
                     + cut([(-4, 5), (5, 4.6), (3, 7), (-2, 7)], 'rose_dark')),
    'tongue': lambda: (cut(arc(0, -4, 11, 8, 8, 160, 5) + arc(0, -4, 9, 4, 160, 8, 5), 'plum_dark')
                       + cut([(2, 1), (9, -1), (11, 7), (7, 11), (3, 8)], 'rose')
                       + cut([(5.6, .8), (6.6, .6), (7.4, 6), (6.8, 6)], 'rose_dark')),
    'gap': lambda: (cut([(-11, -4), (11, -4), (7, 6), (-6, 6)], 'plum_dark')
                    + cut([(-8.6, -3), (-3, -3), (-3, 1.6), (-7, 1.2)], 'paper')
                    + cut([(1.6, -3), (8.6, -3), (7, 1.6), (1.6, 2)], 'paper')),
    'whistle': lambda: cut(ring(5, 0, 5.6, 6.2, 9), 'rose_dark') + cut(ring(5.6, .2, 3, 3.6, 8), 'ink'),
    'wobble': lambda: cut([(-10, 0), (-5, -3.4), (0, .6), (5, -3.4), (10, 0),
                           (10, 3), (5, -.4), (0, 3.8), (-5, -.4), (-10, 3)], 'plum_dark'),
    'bite': lambda: (cut([(-10, -2), (10, -3), (10, .6), (-9, 1.6)], 'plum_dark')
                     + cut([(-1, -1), (3.4, -1.2), (3.6, 6.4), (-.8, 6)], 'paper')
                     + cut([(4.2, -1.2), (8.2, -1.4), (8, 5.6), (4.4, 6)], 'paper')),
    'beam': lambda: (cut([(-12, -6), (11, -6), (8, 6), (1, 10), (-7, 7)], 'ink')
                     + cut([(-9.4, -5), (9, -5), (8, -1.4), (-8.4, -1)], 'paper')
                     + cut([(-5, 5), (1, 2.4), (6.4, 4.6), (1, 8.6)], 'rose')),
    'snarl': lambda: (cut([(-10, 1), (-2, -1), (4, -6), (11, -5), (10, 2), (2, 4), (-9, 4)], 'plum_dark')
                      + cut([(3, -3.6), (7, -4), (5.6, 2)], 'paper')),
}


def brow(x, y, length, turn=0, colour='plum', thick=4.6):
    """An eyebrow with its middle at x, y."""
    return cut(moved([(-length / 2, -thick / 2), (length / 2, -thick * .36),
                      (length / 2, thick * .36), (-length / 2, thick / 2)], x, y, turn), colour)


# {part of the face: (the function that draws it, the expressions that animations use)}
EXPRESSIONS = {'mouth': (mouth, ('flat', 'smile', 'grin', 'open', 'scream', 'ko')),
               'eyes': (eyes, ('open', 'wide', 'shut', 'hurt', 'ko'))}


def head(skull, front='', eyes=None, mouth=None, brows=((4, -52, 20, -12), (25, -51, 15, 12)), hair='plum',
         rest=('open', 'flat'), keepsake=''):
    """A fighter's head in the form that the game needs.

    Its parts, back to front: skull, mouth, eyes, brows, then `front` (nose, moustache, hat, glasses).

    Each expression is a group of its own, such as `eyes_ko` or `mouth_scream`. All but those in `rest`, which
    is (eyes, mouth), are hidden (opacity 0).

    eyes, mouth   arguments for the functions of these names, such as dict(x=14, y=-5)
    brows         (x, y, length, degrees) of the near and the far one; their colour is `hair`
    keepsake      some finishing scenes take away the victim's hat, together with the rest of `front`. For
                  fighters without a hat there, this is taken away, too, such as their hair"""
    art = skull
    for part, settings, worn in (('mouth', mouth, rest[1]), ('eyes', eyes, rest[0])):
        draw, kinds = EXPRESSIONS[part]
        for kind in kinds if worn in kinds else kinds + (worn,):
            expression = group(draw(kind, **(settings or {})), name='%s_%s' % (part, kind))
            art += expression if kind == worn else hidden(expression)
    for name, (x, y, *shape) in zip(('brow_r', 'brow_l'), brows or ()):
        art += group(brow(0, 0, *shape, colour=hair), x, y, name=name)
    if keepsake:
        art += hidden(group(keepsake + front, name='keepsake'))
    if front:
        art += group(front, name='head_front')
    return art


def with_expression(art, eyes_kind=None, mouth_kind=None):
    """Returns the head with other eyes or another mouth."""
    for part, kind in (('eyes', eyes_kind), ('mouth', mouth_kind)):
        if kind:
            art = re.sub(r'<g (?:opacity="0" )?id="%s_' % part, '<g opacity="0" id="%s_' % part, art)
            art = art.replace('<g opacity="0" id="%s_%s"' % (part, kind), '<g id="%s_%s"' % (part, kind))
    return art


# ---------------------------------------------------------------- whole fighters

# body                       (width, height)
# shoulder                   (x, height above the ground)
# hip                        x of the hip joint
# arm                        radii at (shoulder, elbow, wrist)
# leg                        radii at (hip, knee, ankle)
# thigh, shin, upper, fore   lengths of the legs' parts, the upper arm and the forearm
BUILDS = {
    'normal': dict(body=(46, 68), shoulder=(13.5, 125), hip=7.5, arm=(8.6, 7, 5.4), leg=(12, 9.6, 6),
                   thigh=36, shin=34, upper=32, fore=30),
    'beefy': dict(body=(72, 72), shoulder=(26, 122), hip=9, arm=(12, 10, 7.5), leg=(13, 10.5, 7.5),
                  thigh=34, shin=32, upper=34, fore=30),
    'plumpy': dict(body=(80, 74), shoulder=(19, 122), hip=14, arm=(10.5, 9, 6.5), leg=(14, 11, 7.5),
                   thigh=31, shin=29, upper=31, fore=29),
    'bigplumpy': dict(body=(114, 100), shoulder=(37, 116), hip=24, arm=(15, 12, 9), leg=(17, 12, 9),
                      thigh=23, shin=21, upper=36, fore=33),
}
# Heights above the ground. They are the same for all builds, so that every head and hat fits everyone.
NECK_HEIGHT, ANKLE_HEIGHT = 134, 10

# Drawing order, back to front. Fighters face right, so their left side is the far one. `back` is what hangs
# on the back of the body (cape, quiver, tail, pack) and moves with it.
PART_ORDER = ['back', 'arm_l', 'forearm_l', 'hand_l', 'thigh_l', 'shin_l', 'foot_l',
              'thigh_r', 'shin_r', 'foot_r', 'body', 'head', 'arm_r', 'forearm_r', 'hand_r']


def hip_height(build):
    """Height of the hips above the ground, in the rest pose."""
    return BUILDS[build]['thigh'] + BUILDS[build]['shin'] + ANKLE_HEIGHT


def hand_scale(build):
    """Thicker arms have larger hands. The build `normal` has 1."""
    return BUILDS[build]['arm'][2] / 5.4


def foot_scale(build):
    return BUILDS[build]['leg'][2] / 6


def part_places(build, pose=None):
    """Returns where each part is: {part: (x, y, degrees)}. y points down, and the ground is at 0.

    `pose`: {part: degrees} by which parts are rotated, clockwise on the screen. Without it, the arms hang and
    the legs are straight. For 'body', it can also be (degrees, dx, dy)."""
    b, pose, hips = BUILDS[build], pose or {}, hip_height(build)
    turn = pose.get('body', 0)
    turn, dx, dy = turn if isinstance(turn, tuple) else (turn, 0, 0)
    places = {'body': (dx, dy - hips, turn), 'back': (dx, dy - hips, turn)}

    def attach(name, parent, x, y, rest_angle):
        parent_x, parent_y, parent_turn = places[parent]
        (x, y), = moved([(x, y)], parent_x, parent_y, parent_turn)
        places[name] = (x, y, parent_turn + rest_angle + pose.get(name, 0))

    attach('head', 'body', 0, hips - NECK_HEIGHT, 0)
    for side, s in (('_l', 1), ('_r', -1)):
        attach('arm' + side, 'body', s * b['shoulder'][0], hips - b['shoulder'][1], 90)
        attach('forearm' + side, 'arm' + side, b['upper'], 0, 0)
        attach('hand' + side, 'forearm' + side, b['fore'], 0, 0)
        attach('thigh' + side, 'body', s * b['hip'], 0, 90)
        attach('shin' + side, 'thigh' + side, b['thigh'], 0, 0)
        attach('foot' + side, 'shin' + side, b['shin'], 0, -90)
    return places


def puppet(parts, build='normal', pose=None, extras=None, shadows=True):
    """Draws a fighter from {part: art}, standing at 0,0. `pose`: see `part_places`.
    `extras`: [(part it moves with, art, is it in front?)]."""
    places, out = part_places(build, pose), ''
    for name in PART_ORDER:
        x, y, turn = places[name]
        art = parts.get(name, '')
        for part, extra, front in extras or ():
            if part == name:
                art = art + extra if front else extra + art
        if not art:
            continue
        if shadows:
            (dx, dy), = moved([(-1.5, 2.2)], turn=-turn)  # the shadow doesn't rotate with its part
            art = shadow(art, dx, dy) + art
        out += group(art, x, y, turn, name=name)
    return out


# ---------------------------------------------------------------- files

def picture(width, height, *art, back=None):
    """An SVG file. `back`: colour of the background."""
    ground = '<rect width="%s" height="%s" fill="%s"/>' % (width, height, ink(back)) if back else ''
    return ('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %s %s" width="%s" height="%s">\n'
            '%s%s\n</svg>\n' % (width, height, width, height, ground, '\n'.join(art)))


def save_puppet(folder, name, parts, build='normal'):
    """Writes a fighter's SVG file for the game: a group for each part, placed as in the rest pose."""
    path = os.path.join(folder, name + '.svg')
    art = puppet(parts, build, shadows=False).replace('<g id=', '\n<g id=')
    save(path,
         '<svg xmlns="http://www.w3.org/2000/svg" viewBox="-150 -300 300 320" width="600" height="640" '
         'data-build="%s">\n%s\n</svg>\n' % (build, art))
    return path


def load_puppet(name):
    """Reads a fighter from assets/. Returns what `save_puppet` gets: {part: art} and the build.
    `name`: of the fighter, or the path of the SVG file."""
    root = ET.parse(os.path.join(ASSETS, name if '/' in name else 'figures/%s.svg' % name)).getroot()
    parts = {e.get('id'): ''.join(ET.tostring(child, encoding='unicode') for child in e) for e in root}
    parts = {part: re.sub(r' xmlns:ns0="[^"]*"|ns0:|\n| (?=/>)', '', art) for part, art in parts.items()}
    return parts, root.get('data-build')


def save(path, svg):
    folder = os.path.dirname(path)
    if folder:
        os.makedirs(folder, exist_ok=True)
    with open(path, 'w') as f:
        f.write(svg)


@functools.cache
def can_render():
    """Returns the path of rsvg-convert, or None if no PNG images can be drawn.
    PICTURES=no skips them, which saves most of the time."""
    if os.environ.get('PICTURES') == 'no':
        return None
    found = shutil.which('rsvg-convert')
    if not found:
        print('No PNG images are drawn: they need the Debian package librsvg2-bin.', file=sys.stderr)
    return found


def render(svg_file, png_file, width=None):
    """Converts an SVG file to PNG. `width`: in pixels."""
    if not can_render():
        return
    os.makedirs(os.path.dirname(os.path.abspath(png_file)), exist_ok=True)
    # For each group, rsvg-convert allocates memory for the whole image.
    # It is 20 times faster if malloc keeps that memory.
    memory = {'MALLOC_MMAP_MAX_': '0', 'MALLOC_TRIM_THRESHOLD_': '2000000000'}
    size = ['-w', str(width)] if width else []
    subprocess.run(['rsvg-convert', svg_file, '-o', png_file] + size, check=True,
                   env={**os.environ, **memory})


# ---------------------------------------------------------------- checks

# The plain SVG that the Python programs can read: {element: its attributes}. All elements can also have an
# `id`, `data-...` and the attributes in PLAIN_VALUES.
PLAIN_ATTRIBUTES = {'svg': 'viewBox width height', 'g': '', 'path': 'd', 'circle': 'cx cy r',
                    'ellipse': 'cx cy rx ry', 'rect': 'x y width height rx', 'polygon': 'points'}
# {attribute: a regular expression for its values}
PLAIN_VALUES = {'d': r'[MLQAZ\d. -]*', 'points': r'(-?[\d.]+,-?[\d.]+ ?)*', 'fill': '#[0-9A-F]{6}',
                'opacity': r'[\d.]+',
                'transform': r'( ?(translate|rotate|scale|matrix)\(-?[\d.]+( -?[\d.]+)*\))*'}


def not_plain(root):
    """Yields what isn't plain in an SVG file. tools/import-svg converts such files."""
    for e in root.iter():
        tag = e.tag.split('}')[-1]
        name = '<%s id="%s">' % (tag, e.get('id')) if e.get('id') else '<%s>' % tag
        if tag not in PLAIN_ATTRIBUTES:
            yield name
            continue
        for key, value in e.attrib.items():
            if key in PLAIN_VALUES:
                if not re.fullmatch(PLAIN_VALUES[key], value):
                    yield '%s="%s" of %s' % (key, value[:20], name)
            elif not (key == 'id' or key in PLAIN_ATTRIBUTES[tag].split() or key.startswith('data-')):
                yield '%s of %s' % (key.split('}')[-1], name)


def lint(path):
    """Returns what isn't plain in an SVG file, and colours that aren't in INKS."""
    root = ET.parse(path).getroot()
    fills = {e.get('fill') for e in root.iter() if 'fill' in e.attrib}
    faults = {'not plain SVG: ' + what for what in not_plain(root)}
    faults |= {'unknown colour ' + fill for fill in fills - set(INKS.values())}
    return sorted(faults)


# ---------------------------------------------------------------- command lines

def arguments(about, least=0):
    """Returns the program's arguments.
    For -h, --help or fewer than `least` arguments, prints `about` and ends the program."""
    words = sys.argv[1:]
    is_asked = '-h' in words or '--help' in words
    if is_asked or len(words) < least:
        print(about)
        sys.exit(0 if is_asked else 2)
    return words


def check_names(names, known):
    """Returns `names`. If one isn't in `known`, ends the program with an error that lists `known`."""
    for name in names:
        if name not in known:
            sys.exit('unknown argument %s; there are: %s' % (name, ' '.join(known)))
    return names


def option(words, name, default=None):
    """Removes `-name VALUE` from `words`. Returns the value, in the type of `default`."""
    if '-' + name not in words:
        return default
    i = words.index('-' + name)
    if i + 1 == len(words):
        sys.exit('-%s needs a value' % name)
    value = words[i + 1]
    del words[i:i + 2]
    try:
        return value if default is None else type(default)(value)
    except ValueError:
        sys.exit('-%s needs a number, not %s' % (name, value))


def frame_times(words, count):
    """Removes `-from S` and `-to S` from `words`.
    Returns the times of `count` frames between them, or None without these options."""
    start, end = option(words, 'from', 0.), option(words, 'to', 0.)
    if start > end:
        sys.exit('-from needs a later -to')
    return [start + (end - start) * i / max(count - 1, 1) for i in range(count)] if end else None


def drawing_names(folder):
    """Returns the names of the SVG files in a folder of assets/."""
    return sorted(file[:-4] for file in os.listdir(os.path.join(ASSETS, folder)) if file.endswith('.svg'))


if __name__ == '__main__':
    for path in arguments(__doc__, 1):
        for fault in lint(path):
            print('%s: %s' % (path, fault))

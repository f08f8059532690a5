"""Finds pieces by their names, and draws what the large ones show: fighters, things and locations."""
import functools
import json
import re
import xml.etree.ElementTree as ET

import barker  # noqa: F401
import animation_frame
from barker import announcer  # noqa: F401
from emotes import *
from motions import *

# ---------------------------------------------------------------- pieces by name

LAZY_PIECES = {}  # functions for large pieces, called when the piece is needed


def on_disc(art):
    return group(PIECES['ability_disc'].art, -50, -50, sx=100 / 66) + group(cast(art, 2, 3), sx=.74)


def reprinted(art, **inks):
    """The drawing with some colours replaced: old=new."""
    tones = {INKS[a]: INKS[b] for a, b in inks.items()}
    return re.sub('#[0-9A-F]{6}', lambda m: tones.get(m.group(), m.group()), art)


def locked(art):
    """Pale, for an ability that isn't unlocked yet."""
    return reprinted(art, paper='roof', paper_dark='wood_dark', slate='paper_dark', slate_dark='paper_dark')


SIGNS = {'icon_': ICONS, 'achievement_': ACHIEVEMENTS, 'medal_': MEDALS, 'ability_': ABILITIES, '': PICTURES}
KINDS = {'': lambda draw_: draw_(),
         '_small': lambda draw_: plain(draw_()),
         '_disc': lambda draw_: on_disc(plain(draw_())),
         '_locked': lambda draw_: locked(plain(draw_()))}


def signs():
    """The names of all icons and small drawings."""
    return (['icon_' + k for k in ICONS] + list(PICTURES)
            + ['ability_' + k + kind for k in ABILITIES for kind in ('', '_small', '_disc', '_locked')]
            + ['achievement_' + k for k in ACHIEVEMENTS] + ['medal_' + k for k in MEDALS])


@functools.lru_cache(None)
def piece_of(name):
    """Returns a piece. Icons are 128 x 128, including a small shadow."""
    if name in PIECES:
        return PIECES[name]
    if name in LAZY_PIECES:
        return LAZY_PIECES[name]()
    for start, table in SIGNS.items():
        for end, kind in KINDS.items():
            key = name[len(start):len(name) - len(end)]
            if name == start + key + end and key in table:
                art = kind(table[key]).replace(' id="hole"', '')
                if end == '_disc':
                    return Piece(128, 128, group(art, 64, 64, sx=1.28), lift=.5)
                return Piece(128, 128, group(cast(art, 2, 3), 64, 64, sx=1.28))
    raise KeyError('there is no piece or icon ' + name)


def hung(art, lift=1):
    """The drawing with the three shadows that the game adds in the interface."""
    if not lift:
        return art
    flat = re.sub(r'<g[^>]*opacity="0"[^>]*>(?:(?!<g).)*?</g>', '', art)
    flat = re.sub(r'fill="#[0-9A-Fa-f]+"', 'fill="%s"' % INKS['ink'], re.sub(r' opacity="[^"]*"', '', flat))
    shadows = ''.join('<g opacity="%s" transform="translate(0 %s)">%s</g>' % (opacity, n(far * lift), flat)
                      for far, opacity in ((12, .07), (7, .13), (3, .2)))
    return shadows + art


# ---------------------------------------------------------------- people and things

def source(name):
    return name if '/' in name else 'figures/%s.svg' % name


def acting(name, clip, time, scale=1.0, flip=False, look=None):
    """A fighter at one moment of an animation, standing at 0,0.
    `look`: an expression, such as "hit" for face_hit."""
    clips = [(clip, time)]
    if look:
        clips.append(('face_' + look, 0))
    art = animation_frame.puppet(source(name), clips)
    return group(art, sx=-scale if flip else scale, sy=scale)


def posed(name, scale, eyes='open', mouth_='flat', **angles):
    """A fighter in any pose. `angles`: degrees by which bones are rotated, counter-clockwise."""
    parts, worn_, build = animation_frame.drawing(source(name))
    pose_ = dict(bones={build: {bone: dict(angle=[[0, a, 0]]) for bone, a in angles.items()}},
                 slots=dict(eyes=[[0, 'eyes_' + eyes]], mouth=[[0, 'mouth_' + mouth_]]))
    skeleton = animation_frame.load('animation/skeleton.json')
    return group(animation_frame.frame(skeleton, build, parts, worn_, [(pose_, 0)]), sx=scale)


def face(name, r):
    """A head for a portrait with radius `r` around 0,0. Its hat may rise above the rim."""
    art = group(load_puppet(name)[0]['head'], name='head')
    scale = r / 56
    return group(shadow(art, -1, 2, .7) + art, -4 * scale, 29 * scale, sx=.86 * scale)


def thing(path, size, turn=0):
    """A weapon or prop, with its middle at 0,0. `size`: its longer side."""
    root = ET.parse(os.path.join(ASSETS, path + '.svg')).getroot()
    x, y, w, h = map(float, root.get('viewBox').split())
    for parent in root.iter():
        for e in [e for e in parent if e.tag.endswith('polygon') or e.get('opacity') == '0'
                  or e.get('id') == 'colliders']:
            parent.remove(e)
    art = ''.join(ET.tostring(e, encoding='unicode') for e in root)
    art = re.sub(r' xmlns:ns0="[^"]*"|ns0:| id="[^"]*"', '', art)
    return group(group(art, -x - w / 2, -y - h / 2), 0, 0, turn, size / max(w, h))


def trick_cards():
    card = box(-27, -39, 54, 78, 7)
    back_ = cut(moved(card, -19, 4, -16), 'paper') + cut(moved(grown(card, -6), -19, 4, -16), 'plum')
    front = cut(moved(card, 14, 0, 9), 'paper') + cut(moved(grown(card, -6), 14, 0, 9), 'mustard')
    return back_ + cast(front + group(plain(ABILITIES['DiagonalArrows']()), 14, 0, 9, .48))


for name, file, w, h in (('scrap', 'DamageScrap', 120, 65), ('scrap_critical', 'DamageCritical', 181, 134),
                         ('scrap_dodge', 'DodgePuff', 175, 75)):
    piece(name, w, h, group(thing('effects/pieces/' + file, w), w / 2, h / 2))

for name, path, size in (('apple', 'Apple', 92), ('bird', 'BirdDuck', 112), ('plane', 'Plane', 112),
                         ('mistery_box', 'MisteryBox', 112)):
    PICTURES[name] = functools.partial(thing, 'props/' + path, size)
PICTURES['trick_cards'] = trick_cards
PICTURES['chest_sign'] = lambda: group(PIECES['chest'].art, -47, -40, sx=.262)
PICTURES['zombie'] = lambda: group(face('props/ZombieConstable.svg', 92), -4, 4)

# ---------------------------------------------------------------- backdrops

SKIES = {
    'day': ('sky7', 'sky6', 'sky5', 'sky4', 'sky3', 'sky2', 'sky1'),
    'night': ('soil3', 'soil2', 'soil1', 'sky6', 'seam', 'tree', 'hill3'),
    'dusk': ('plum_dark', 'plum', 'brick', 'rose_dark', 'rose'),
}


def backdrop(width, sky, x, y, near=150, step=190):
    """A background of paper sheets with smaller and smaller holes. The last sheet is the light.
    The first one is larger than the image, so that it can swing."""
    inks = SKIES[sky]
    art = '<rect x="-40" y="-60" width="%s" height="1140" fill="%s"/>' % (n(width + 80), ink(inks[0]))
    for i, colour in enumerate(inks[1:]):
        r = near + step * (len(inks) - 2 - i)
        segments = 17 + 3 * (len(inks) - i)
        hoop = [(x + px * (1 + .035 * math.sin(k * 2.7 + i)), y + py * (1 + .035 * math.sin(k * 2.7 + i)))
                for k, (px, py) in enumerate(ring(0, 0, r * 1.08, r, segments, 11 * i))]
        hoop = half(hoop, (width, 1080), (0, 1080))
        lifted = [(x + (px - x) * 1.014 + 2, y + (py - y) * 1.014 + 5) for px, py in hoop]
        art += cut(lifted, 'ink', opacity=.13)
        art += cut(hoop, colour)
    return art


def halftone(x, y, r1, r2, colour='sky1', opacity=1.0):
    """Dots that become smaller outwards, from radius r1 to r2, like printed light."""
    grain = 22  # distance between the dots
    art, k = '', 0
    r = r1
    while r < r2:
        count = int(2 * math.pi * r / grain)
        size = grain * .3 * (1 - (r - r1) / (r2 - r1)) + 1
        for i in range(count):
            a = 2 * math.pi * (i + k % 2 / 2) / count
            art += disc(x + r * math.cos(a), y + r * math.sin(a), size, colour)
        r, k = r + grain * .82, k + 1
    return '<g opacity="%s">%s</g>' % (opacity, art)


# ---------------------------------------------------------------- images of the campaign's worlds

def along_arc(a, rx, ry, large, sweep, b):
    """Points on an SVG arc from a to b, without a."""
    x1, y1, x2, y2 = a[0] / rx, a[1] / ry, b[0] / rx, b[1] / ry
    dx, dy = (x1 - x2) / 2, (y1 - y2) / 2
    k = math.sqrt(max(0, 1 / (dx * dx + dy * dy or 1e-9) - 1)) * (1 if large != sweep else -1)
    x, y = (x1 + x2) / 2 + k * dy, (y1 + y2) / 2 - k * dx
    start, end = math.atan2(y1 - y, x1 - x), math.atan2(y2 - y, x2 - x)
    end += 2 * math.pi * ((sweep and end < start) - (not sweep and end > start))
    segments = math.ceil(abs(end - start) / .3)
    return [((x + math.cos(start + (end - start) * i / segments)) * rx,
             (y + math.sin(start + (end - start) * i / segments)) * ry)
            for i in range(1, segments)] + [b]


def lines_of(d):
    """Converts SVG path data to closed polygons."""
    out = []
    for letter, rest in re.findall('([MLQA])([^MLQAZ]*)', d):
        v = list(map(float, re.findall(r'-?[\d.]+', rest)))
        if letter == 'M':
            out.append([])
        if letter in 'ML':
            out[-1] += zip(v[::2], v[1::2])
        elif letter == 'Q':
            (x, y), (cx, cy, ex, ey) = out[-1][-1], v
            out[-1] += [((1 - t) ** 2 * x + 2 * t * (1 - t) * cx + t * t * ex,
                         (1 - t) ** 2 * y + 2 * t * (1 - t) * cy + t * t * ey)
                        for t in (.33, .67, 1)]
        else:
            out[-1] += along_arc(out[-1][-1], v[0], v[1], v[3], v[4], (v[5], v[6]))
    return out


def cropped(parent, place_, window, silhouette=False):
    """Clips a drawing to a window (left, top, right, bottom). Curves become straight lines.

    `place_`: its matrix, as in SVG. `silhouette`: draws only its larger parts, in the colour `ink`."""
    left, top, right, bottom = window
    art = ''
    for e in parent:
        m = place_
        if silhouette and e.get('opacity'):
            continue
        for how, values in re.findall(r'(\w+)\(([^)]*)\)', e.get('transform', '')):
            v = list(map(float, values.split()))
            a = math.radians(v[0])
            change = {'translate': lambda: (1, 0, 0, 1, v[0], v[-1]),
                      'scale': lambda: (v[0], 0, 0, v[-1], 0, 0),
                      'rotate': lambda: (math.cos(a), math.sin(a), -math.sin(a), math.cos(a), 0, 0),
                      'matrix': lambda: v}[how]()
            m = animation_frame.times(m, change)
        inside = ''
        if e.tag.endswith('g'):
            inside = cropped(e, m, window, silhouette)
        else:
            cx, cy, r = (float(e.get(k, 0)) for k in ('cx', 'cy', 'r'))
            if r:
                segments = max(8, round(r * m[0] ** 2) + 4 if r < 9 else 28)
                lines = [ring(cx, cy, r, segments=segments)]
            else:
                lines = lines_of(e.get('d'))
            lines = [[(m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5]) for x, y in line]
                     for line in lines]
            tall = max(y for line in lines for _, y in line) - min(y for line in lines for _, y in line)
            if tall < (24 if silhouette else .7):
                continue
            for a, b in (((left, 1), (left, 0)), ((right, 0), (right, 1)),
                         ((0, top), (1, top)), ((1, bottom), (0, bottom))):
                lines = [line for line in (half(line, a, b) for line in lines) if len(line) > 2]
            if lines:
                d = ''.join('M' + 'L'.join('%g %g' % (round(x, 1), round(y, 1)) for x, y in line) + 'Z'
                            for line in lines)
                inside = '<path d="%s" fill="%s"/>' % (d, INKS['ink'] if silhouette else e.get('fill'))
        if inside and e.get('opacity') and not silhouette:
            inside = '<g opacity="%s">%s</g>' % (e.get('opacity'), inside)
        art += inside
    return art


def postcard(name, x, y, height, w, h):
    """A location as seen by a camera at (x, y above the ground), w x h. `height`: units that it shows.
    Nothing reaches beyond its edges, because the game doesn't clip pieces."""
    with open(os.path.join(ASSETS, 'places', name, 'place.json')) as f:
        layers = json.load(f)['layers']
    k, art = h / height, ''
    for each in layers:
        root = ET.parse(os.path.join(ASSETS, 'places', name, each['name'] + '.svg')).getroot()
        centre, tile = x * each['parallax'], each['width']
        first, last = (int((x + s * w / k / 2 - centre + tile / 2) // tile) if each['tiled'] else 0
                       for s in (-1, 1))
        for dark_, raised in ((True, 9), (False, 0)):
            if dark_ and (each['parallax'] == 1 or each['top'] >= 0):
                continue
            sheet_ = ''
            for i in range(first, last + 1):
                left = (centre - tile / 2 + i * tile - x) * k + w / 2
                up = (each['top'] - raised + y) * k + h / 2
                down = up + (each['bottom'] - each['top']) * k
                window = max(0, left), max(0, up), min(w, left + tile * k), min(h, down)
                sheet_ += cropped(root, (k, 0, 0, k, left, h / 2 + (y - raised) * k), window, dark_)
            art += '<g opacity="0.13">%s</g>' % sheet_ if dark_ else sheet_
    return art

"""Lists all pieces, and draws what the large ones show: fighters, things and locations."""
import functools
import json
import re
import xml.etree.ElementTree as ET

import animation_frame
from emotes import *
from joints import matrix_inside
from motions import *

# ---------------------------------------------------------------- all pieces

LAZY_PIECES = {}  # {name: function}, for pieces that take long to draw


def on_disc(art):
    return group(PIECES['ability_disc'].art, -50, -50, sx=100 / 66) + group(shadowed(art, 2, 3), sx=.74)


def reprinted(art, **inks):
    """The drawing with some colours replaced: old=new."""
    tones = {INKS[a]: INKS[b] for a, b in inks.items()}
    return re.sub('#[0-9A-F]{6}', lambda m: tones.get(m.group(), m.group()), art)


def locked(art):
    """Pale, for an ability that isn't unlocked yet."""
    return reprinted(art, paper='roof', paper_dark='wood_dark', slate='paper_dark', slate_dark='paper_dark')


def all_pieces():
    """Returns {name: Piece}. Icons and other small drawings are 128 x 128, including a small shadow."""
    small = {prefix + name: draw()
             for prefix, table in (('icon_', ICONS), ('achievement_', ACHIEVEMENTS), ('medal_', MEDALS),
                                   ('', PICTURES))
             for name, draw in table.items()}
    discs = {}
    for name, draw in ABILITIES.items():
        art = draw()
        small['ability_' + name] = art.replace(' id="hole"', '')
        small['ability_%s_small' % name] = plain(art)
        small['ability_%s_locked' % name] = locked(plain(art))
        discs['ability_%s_disc' % name] = on_disc(plain(art))
    pieces = {name: Piece(128, 128, group(shadowed(art, 2, 3), 64, 64, sx=1.28))
              for name, art in small.items()}
    pieces.update({name: Piece(128, 128, group(art, 64, 64, sx=1.28), lift=.5)
                   for name, art in discs.items()})
    pieces.update({name: draw() for name, draw in LAZY_PIECES.items()})
    return {**pieces, **PIECES}


def with_game_shadows(art, lift=1):
    """The drawing with the three shadows that the game adds in the interface."""
    if not lift:
        return art
    flat = re.sub(r'<g[^>]*opacity="0"[^>]*>(?:(?!<g).)*?</g>', '', art)
    flat = re.sub(r'fill="#[0-9A-Fa-f]+"', 'fill="%s"' % INKS['ink'], re.sub(r' opacity="[^"]*"', '', flat))
    shadows = ''.join('<g opacity="%s" transform="translate(0 %s)">%s</g>' % (opacity, num(far * lift), flat)
                      for far, opacity in ((12, .07), (7, .13), (3, .2)))
    return shadows + art


# ---------------------------------------------------------------- people and things

def figure_path(name):
    """`name`: of a fighter, or the path of an SVG file in assets/."""
    return name if '/' in name else 'figures/%s.svg' % name


def acting(name, clip, time, scale=1.0, flip=False, expression=None):
    """A fighter at one moment of an animation, standing at 0,0.
    `expression`: such as "hit" for the animation face_hit."""
    clips = [(clip, time)]
    if expression:
        clips.append(('face_' + expression, 0))
    art = animation_frame.puppet(figure_path(name), clips)
    return group(art, sx=-scale if flip else scale, sy=scale)


def posed(name, scale, eyes='open', mouth_='flat', **angles):
    """A fighter in any pose. `angles`: degrees by which bones are rotated, counter-clockwise."""
    parts, resting_face, build = animation_frame.drawing(figure_path(name))
    pose = dict(bones={build: {bone: dict(angle=[[0, angle, 0]]) for bone, angle in angles.items()}},
                slots=dict(eyes=[[0, 'eyes_' + eyes]], mouth=[[0, 'mouth_' + mouth_]]))
    skeleton = animation_frame.load('animation/skeleton.json')
    return group(animation_frame.frame(skeleton, build, parts, resting_face, [(pose, 0)]), sx=scale)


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
    return back_ + shadowed(front + group(plain(ABILITIES['DiagonalArrows']()), 14, 0, 9, .48))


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
    """A background of paper sheets with smaller and smaller holes around x, y. The last sheet is the light.
    `near`: radius of the smallest hole. `step`: how much larger the next ones are."""
    inks = SKIES[sky]
    art = '<rect x="-40" y="-60" width="%s" height="1140" fill="%s"/>' % (num(width + 80), ink(inks[0]))
    for i, colour in enumerate(inks[1:]):
        r = near + step * (len(inks) - 2 - i)
        segments = 17 + 3 * (len(inks) - i)
        opening = [(x + px * (1 + .035 * math.sin(k * 2.7 + i)), y + py * (1 + .035 * math.sin(k * 2.7 + i)))
                   for k, (px, py) in enumerate(ring(0, 0, r * 1.08, r, segments, 11 * i))]
        opening = half(opening, (width, 1080), (0, 1080))
        edge = [(x + (px - x) * 1.014 + 2, y + (py - y) * 1.014 + 5) for px, py in opening]
        art += cut(edge, 'ink', opacity=.13)
        art += cut(opening, colour)
    return art


def halftone(x, y, r1, r2, colour='sky1', opacity=1.0):
    """Dots that become smaller outwards, from radius r1 to r2, like printed light."""
    grain = 22  # distance between the dots
    art, row, r = '', 0, r1
    while r < r2:
        count = int(2 * math.pi * r / grain)
        size = grain * .3 * (1 - (r - r1) / (r2 - r1)) + 1
        for i in range(count):
            angle = 2 * math.pi * (i + row % 2 / 2) / count
            art += disc(x + r * math.cos(angle), y + r * math.sin(angle), size, colour)
        r, row = r + grain * .82, row + 1
    return '<g opacity="%s">%s</g>' % (opacity, art)


# ---------------------------------------------------------------- images of the campaign's worlds

def points_on_arc(start, rx, ry, large, sweep, end):
    """Points on an elliptical arc in SVG path data, without its start.
    `large`, `sweep`: the flags of the arc."""
    x1, y1, x2, y2 = start[0] / rx, start[1] / ry, end[0] / rx, end[1] / ry
    dx, dy = (x1 - x2) / 2, (y1 - y2) / 2
    k = math.sqrt(max(0, 1 / (dx * dx + dy * dy or 1e-9) - 1)) * (1 if large != sweep else -1)
    x, y = (x1 + x2) / 2 + k * dy, (y1 + y2) / 2 - k * dx
    first, last = math.atan2(y1 - y, x1 - x), math.atan2(y2 - y, x2 - x)
    if sweep and last < first:
        last += math.tau
    elif not sweep and last > first:
        last -= math.tau
    segments = math.ceil(abs(last - first) / .3)
    return [((x + math.cos(first + (last - first) * i / segments)) * rx,
             (y + math.sin(first + (last - first) * i / segments)) * ry)
            for i in range(1, segments)] + [end]


def polygons_of(path_data):
    """Converts SVG path data to closed polygons."""
    out = []
    for command, numbers in re.findall('([MLQA])([^MLQAZ]*)', path_data):
        v = list(map(float, re.findall(r'-?[\d.]+', numbers)))
        if command == 'M':
            out.append([])
        if command in 'ML':
            out[-1] += zip(v[::2], v[1::2])
        elif command == 'Q':
            (x, y), (cx, cy, ex, ey) = out[-1][-1], v
            out[-1] += [((1 - t) ** 2 * x + 2 * t * (1 - t) * cx + t * t * ex,
                         (1 - t) ** 2 * y + 2 * t * (1 - t) * cy + t * t * ey)
                        for t in (.33, .67, 1)]
        else:
            out[-1] += points_on_arc(out[-1][-1], v[0], v[1], v[3], v[4], (v[5], v[6]))
    return out


def cropped_shape(element, m, window, silhouette):
    """Clips a single path or circle. Returns nothing if it would be too small to be seen."""
    x, y, r = (float(element.get(key, 0)) for key in ('cx', 'cy', 'r'))
    if r:
        segments = max(8, round(r * m[0] ** 2) + 4) if r < 9 else 28
        polygons = [ring(x, y, r, segments=segments)]
    else:
        polygons = polygons_of(element.get('d'))
    polygons = [[(m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5]) for x, y in polygon]
                for polygon in polygons]
    heights = [y for polygon in polygons for _, y in polygon]
    if max(heights) - min(heights) < (24 if silhouette else .7):
        return ''
    left, top, right, bottom = window
    for a, b in (((left, 1), (left, 0)), ((right, 0), (right, 1)),
                 ((0, top), (1, top)), ((1, bottom), (0, bottom))):
        polygons = [polygon for polygon in (half(polygon, a, b) for polygon in polygons) if len(polygon) > 2]
    if not polygons:
        return ''
    path_data = ''.join('M' + 'L'.join('%g %g' % (round(x, 1), round(y, 1)) for x, y in polygon) + 'Z'
                        for polygon in polygons)
    return '<path d="%s" fill="%s"/>' % (path_data, INKS['ink'] if silhouette else element.get('fill'))


def cropped(parent, matrix, window, silhouette=False):
    """Clips a drawing to a window (left, top, right, bottom). Curves become straight lines.

    `matrix`: that of the drawing, as in SVG.
    `silhouette`: draws only its larger parts, in the colour `ink`."""
    art = ''
    for element in parent:
        opacity = element.get('opacity')
        if silhouette and opacity:
            continue
        inside = matrix_inside(element, matrix)
        if element.tag.endswith('g'):
            shown = cropped(element, inside, window, silhouette)
        else:
            shown = cropped_shape(element, inside, window, silhouette)
        art += '<g opacity="%s">%s</g>' % (opacity, shown) if shown and opacity else shown
    return art


def postcard(name, camera_y, height, w, h):
    """A location as seen by a camera in its middle, w x h pixels large.
    Nothing reaches beyond its edges, because the game doesn't clip pieces.

    `camera_y`: how high above the ground the camera is, `height`: how much of the location it shows,
    both in world units."""
    with open(os.path.join(ASSETS, 'places', name, 'place.json')) as f:
        layers = json.load(f)['layers']
    scale, art = h / height, ''
    for layer in layers:
        root = ET.parse(os.path.join(ASSETS, 'places', name, layer['name'] + '.svg')).getroot()
        width, first, last = layer['width'], 0, 0
        if layer['tiled']:
            first, last = (int((side * w / scale / 2 + width / 2) // width) for side in (-1, 1))

        def tiles(raised, silhouette):
            """The layer, `raised` units higher than it is."""
            shown = ''
            top = (layer['top'] - raised + camera_y) * scale + h / 2
            bottom = top + (layer['bottom'] - layer['top']) * scale
            for i in range(first, last + 1):
                left = (i * width - width / 2) * scale + w / 2
                window = max(0, left), max(0, top), min(w, left + width * scale), min(h, bottom)
                matrix = scale, 0, 0, scale, left, h / 2 + (camera_y - raised) * scale
                shown += cropped(root, matrix, window, silhouette)
            return shown
        if layer['parallax'] != 1 and layer['top'] < 0:  # a distant layer casts a shadow on those behind it
            art += '<g opacity="0.13">%s</g>' % tiles(9, True)
        art += tiles(0, False)
    return art

"""Draws single frames of animations for images in the interface.
Reads the same files as the game: see animation/format.md."""
import functools
import json
import os
import xml.etree.ElementTree as ET

from joints import inverse, switch, times, value
from kit import ASSETS, INKS, math, n


@functools.lru_cache(None)
def load(path):
    with open(os.path.join(ASSETS, path)) as f:
        return json.load(f)


def places(bones, moves):
    """Matrix of each bone. y points up."""
    out = {}
    for b in bones:
        m = moves.get(b['name'], {})
        a, sx, sy = math.radians(b.get('angle', 0) + m.get('angle', 0)), m.get('sx', 1), m.get('sy', 1)
        own = (math.cos(a) * sx, math.sin(a) * sx, -math.sin(a) * sy, math.cos(a) * sy,
               b.get('x', 0) + m.get('x', 0), b.get('y', 0) + m.get('y', 0))
        out[b['name']] = times(out[b['parent']], own) if b.get('parent') else own
    return out


def matrix(m):
    """The matrix for SVG, where y points down."""
    values = m[0], -m[1], -m[2], m[3], m[4], -m[5]
    return 'matrix(%s)' % ' '.join(n(v) if abs(v) > 4 else '%.4f' % v for v in values)


@functools.lru_cache(None)
def drawing(path):
    """Reads a drawing: ({id: art}, {'eyes': the id shown at rest}, build).
    Named groups inside others are parts of their own."""
    parts, worn = {}, {}
    root = ET.parse(os.path.join(ASSETS, path)).getroot()

    def collect(parent, around):
        for e in list(parent):
            name, place = e.get('id'), e.get('transform', '')
            if not name:
                continue
            parent.remove(e)
            collect(e, around + ('<g transform="%s">' % place if place else '<g>'))
            if e.attrib.pop('opacity', None) != '0' and '_' in name:
                worn[name.split('_')[0]] = name
            e.attrib.pop('id')
            art = ET.tostring(e, encoding='unicode').replace('ns0:', '')
            art = art.replace(' xmlns:ns0="http://www.w3.org/2000/svg"', '')
            parts[name] = around + art + '</g>' * around.count('<g')
    collect(root, '')
    return parts, worn, root.get('data-build')


@functools.lru_cache(None)
def flat(art):
    """The silhouette of a drawing, in the colour `ink`."""
    root = ET.fromstring('<g>%s</g>' % art)
    for e in root.iter():
        e.attrib.pop('opacity', None)
        if e.get('fill'):
            e.set('fill', INKS['ink'])
    return ET.tostring(root, encoding='unicode')


def frame(skeleton, build, parts, worn, tracks, shadow=1.0):
    """One frame of [(animation, time)], lowest track first."""
    bones, moves, shown, front = skeleton['builds'][build]['bones'], {}, {}, []
    for a, t in tracks:
        for bone, channels in a.get('bones', {}).get(build, {}).items():
            m = moves.setdefault(bone, {'angle': 0, 'x': 0, 'y': 0, 'sx': 1, 'sy': 1})
            for c, keys in channels.items():
                m[c] = m[c] * value(keys, t) if c in ('sx', 'sy') else m[c] + value(keys, t)
        for slot, keys in a.get('slots', {}).items():
            if switch(keys, t) != 'rest' or slot not in shown:
                shown[slot] = switch(keys, t)
        front = switch(a['front'], t) if 'front' in a else front
    now, rest, art = places(bones, moves), places(bones, {}), ''
    slots = [s for s in skeleton['slots'] if s['name'] not in front]
    slots += [s for f in front for s in skeleton['slots'] if s['name'] == f]
    for slot in slots:
        name = shown.get(slot['name'], 'rest')
        if name == 'rest':
            name = slot.get('art')
            name = worn.get(name, name) if name in ('eyes', 'mouth') else name
        if name in parts:
            piece, place = parts[name], matrix(times(now[slot['bone']], inverse(rest[slot['bone']])))
            if shadow and slot['bone'] not in ('mouth', 'eyes', 'brow_l', 'brow_r'):
                for dx, dy, opacity in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
                    art += ('<g opacity="%s" transform="translate(%s %s) %s">%s</g>'
                            % (opacity, n(dx * shadow), n(dy * shadow), place, flat(piece)))
            art += '<g transform="%s">%s</g>' % (place, piece)
    return art


def puppet(path, clips):
    """A fighter in [(name of an animation, time)], standing at 0,0."""
    parts, worn, build = drawing(path)
    tracks = [(load('animation/animations/%s.json' % clip), t) for clip, t in clips]
    return frame(load('animation/skeleton.json'), build, parts, worn, tracks)

"""Draws single frames of animations for images in the interface.
Reads the same files as the game: see animation/format.md."""
import functools
import json
import os
import xml.etree.ElementTree as ET

from joints import add_tracks, bone_matrices, inverse, multiply
from kit import ASSETS, INKS, num


@functools.lru_cache(None)
def load(path):
    with open(os.path.join(ASSETS, path)) as f:
        return json.load(f)


def svg_matrix(m):
    """The matrix for SVG, where y points down."""
    values = m[0], -m[1], -m[2], m[3], m[4], -m[5]
    return 'matrix(%s)' % ' '.join(num(v) if abs(v) > 4 else '%.4f' % v for v in values)


@functools.lru_cache(None)
def drawing(path):
    """Reads a drawing: ({id: art}, {'eyes': the id shown at rest}, build).
    Named groups inside others are parts of their own."""
    parts, resting_face = {}, {}
    root = ET.parse(os.path.join(ASSETS, path)).getroot()

    def collect(parent, around):
        for e in list(parent):
            name, place = e.get('id'), e.get('transform', '')
            if not name:
                continue
            parent.remove(e)
            collect(e, around + ('<g transform="%s">' % place if place else '<g>'))
            if e.attrib.pop('opacity', None) != '0' and '_' in name:
                resting_face[name.split('_')[0]] = name
            e.attrib.pop('id')
            art = ET.tostring(e, encoding='unicode').replace('ns0:', '')
            art = art.replace(' xmlns:ns0="http://www.w3.org/2000/svg"', '')
            parts[name] = around + art + '</g>' * around.count('<g')
    collect(root, '')
    return parts, resting_face, root.get('data-build')


@functools.lru_cache(None)
def flat(art):
    """The silhouette of a drawing, in the colour `ink`."""
    root = ET.fromstring('<g>%s</g>' % art)
    for e in root.iter():
        e.attrib.pop('opacity', None)
        if e.get('fill'):
            e.set('fill', INKS['ink'])
    return ET.tostring(root, encoding='unicode')


def frame(skeleton, build, parts, resting_face, tracks, shadow=1.0):
    """One frame of [(animation, time)], lowest track first.

    `parts`, `resting_face`: see `drawing`. `shadow`: how far the shadows fall; 0: none."""
    moves, shown, front = add_tracks(build, tracks)
    bones = skeleton['builds'][build]['bones']
    now, rest, art = bone_matrices(bones, moves), bone_matrices(bones, {}), ''
    slots = [slot for slot in skeleton['slots'] if slot['name'] not in front]
    slots += [slot for name in front for slot in skeleton['slots'] if slot['name'] == name]
    for slot in slots:
        name = shown.get(slot['name'], 'rest')
        if name == 'rest':
            name = slot.get('art')
            if name in ('eyes', 'mouth'):
                name = resting_face.get(name, name)
        if name in parts:
            piece, place = parts[name], svg_matrix(multiply(now[slot['bone']], inverse(rest[slot['bone']])))
            if shadow and slot['bone'] not in ('mouth', 'eyes', 'brow_l', 'brow_r'):
                for dx, dy, opacity in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
                    art += ('<g opacity="%s" transform="translate(%s %s) %s">%s</g>'
                            % (opacity, num(dx * shadow), num(dy * shadow), place, flat(piece)))
            art += '<g transform="%s">%s</g>' % (place, piece)
    return art


def puppet(path, clips):
    """A fighter in [(name of an animation, time)], standing at 0,0."""
    parts, resting_face, build = drawing(path)
    tracks = [(load('animation/animations/%s.json' % clip), t) for clip, t in clips]
    return frame(load('animation/skeleton.json'), build, parts, resting_face, tracks)

"""Draws single frames of animations for images in the interface.
Reads the same files as the game: see animation/format.md."""
import functools
import json
import os
import xml.etree.ElementTree as ET

from joints import inverse, latest, multiply, value_at
from kit import ASSETS, INKS, math, num


@functools.lru_cache(None)
def load(path):
    with open(os.path.join(ASSETS, path)) as f:
        return json.load(f)


def places(bones, moves):
    """The matrix of each bone. y points up.
    `moves`: changes to the rest pose, {bone: dict(angle, x, y, sx, sy)}."""
    out = {}
    for bone in bones:
        move = moves.get(bone['name'], {})
        angle = math.radians(bone.get('angle', 0) + move.get('angle', 0))
        sx, sy = move.get('sx', 1), move.get('sy', 1)
        own = (math.cos(angle) * sx, math.sin(angle) * sx, -math.sin(angle) * sy, math.cos(angle) * sy,
               bone.get('x', 0) + move.get('x', 0), bone.get('y', 0) + move.get('y', 0))
        out[bone['name']] = multiply(out[bone['parent']], own) if bone.get('parent') else own
    return out


def matrix(m):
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


def state_at(tracks, build):
    """What [(animation, time)] show together, lowest track first: changes to the rest pose (see `places`),
    {slot: art}, and the slots in front of all others."""
    moves, shown, front = {}, {}, []
    for animation, time in tracks:
        for bone, channels in animation.get('bones', {}).get(build, {}).items():
            move = moves.setdefault(bone, {'angle': 0, 'x': 0, 'y': 0, 'sx': 1, 'sy': 1})
            for channel, keys in channels.items():
                if channel in ('sx', 'sy'):
                    move[channel] *= value_at(keys, time)
                else:
                    move[channel] += value_at(keys, time)
        for slot, keys in animation.get('slots', {}).items():
            if latest(keys, time) != 'rest' or slot not in shown:
                shown[slot] = latest(keys, time)
        if 'front' in animation:
            front = latest(animation['front'], time)
    return moves, shown, front


def frame(skeleton, build, parts, resting_face, tracks, shadow=1.0):
    """One frame of [(animation, time)], lowest track first.

    `parts`, `resting_face`: see `drawing`. `shadow`: how far the shadows fall; 0: none."""
    moves, shown, front = state_at(tracks, build)
    bones = skeleton['builds'][build]['bones']
    now, rest, art = places(bones, moves), places(bones, {}), ''
    slots = [slot for slot in skeleton['slots'] if slot['name'] not in front]
    slots += [slot for name in front for slot in skeleton['slots'] if slot['name'] == name]
    for slot in slots:
        name = shown.get(slot['name'], 'rest')
        if name == 'rest':
            name = slot.get('art')
            if name in ('eyes', 'mouth'):
                name = resting_face.get(name, name)
        if name in parts:
            piece, place = parts[name], matrix(multiply(now[slot['bone']], inverse(rest[slot['bone']])))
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

"""What programs for skeletons and their animations share: matrices, keyframes and the layout of JSON files.

A matrix is (a, b, c, d, x, y), as in SVG."""
import json
import math
import re

IDENTITY = 1, 0, 0, 1, 0, 0
# The channels of a bone, as changes to its rest pose.
AT_REST = {'angle': 0, 'x': 0, 'y': 0, 'sx': 1, 'sy': 1}


def matrix(x=0, y=0, turn=0, sx=1, sy=1):
    """First scales, then rotates by `turn` degrees, then moves."""
    c, s = math.cos(math.radians(turn)), math.sin(math.radians(turn))
    return c * sx, s * sx, -s * sy, c * sy, x, y


def multiply(parent, child):
    """The matrix that first applies `child`, then `parent`."""
    a, b, c, d, x, y = parent
    return (a * child[0] + c * child[1], b * child[0] + d * child[1],
            a * child[2] + c * child[3], b * child[2] + d * child[3],
            a * child[4] + c * child[5] + x, b * child[4] + d * child[5] + y)


def inverse(m):
    a, b, c, d, x, y = m
    area = a * d - b * c or 1e-9
    return d / area, -b / area, -c / area, a / area, (c * y - d * x) / area, (b * x - a * y) / area


def matrix_inside(element, parent=IDENTITY):
    """The matrix for the children of an SVG element. `parent`: that for the element itself."""
    for kind, values in re.findall(r'(\w+)\(([^)]*)\)', element.get('transform', '')):
        v = [float(value) for value in values.replace(',', ' ').split()]
        if kind == 'translate':
            own = matrix(*v)
        elif kind == 'scale':
            own = matrix(sx=v[0], sy=v[-1])
        elif kind == 'rotate':
            own = matrix(turn=v[0])
        else:
            own = v
        parent = multiply(parent, own)
    return parent


def cubic(u, h, v0, s0, v1, s1):
    """The curve between two keys that are `h` seconds apart, with values v0, v1 and speeds s0, s1.
    `u`: progress from 0 to 1."""
    return ((1 + 2 * u) * (1 - u) ** 2 * v0 + u * (1 - u) ** 2 * h * s0
            + u * u * (3 - 2 * u) * v1 - u * u * (1 - u) * h * s1)


def value_at(keys, t):
    """Value of a channel at time t. `keys`: [(time, value, speed), ...], see animation/format.md.
    Constant before the first key and after the last one."""
    if t <= keys[0][0]:
        return keys[0][1]
    for (t0, v0, s0), (t1, v1, s1) in zip(keys, keys[1:]):
        if t < t1:
            return cubic((t - t0) / (t1 - t0), t1 - t0, v0, s0, v1, s1)
    return keys[-1][1]


def latest(keys, t):
    """The value of the latest key at time t, such as what a slot shows. `keys`: [(time, value), ...]"""
    return [value for time, value in keys if time <= t + 1e-6][-1]


# ---------------------------------------------------------------- skeletons; y points up

def bone_matrices(bones, moves):
    """The matrix of each bone. `moves`: changes to the rest pose, {bone: {channel: value}}."""
    out = {}
    for bone in bones:
        move = {**AT_REST, **moves.get(bone['name'], {})}
        own = matrix(bone.get('x', 0) + move['x'], bone.get('y', 0) + move['y'],
                     bone.get('angle', 0) + move['angle'], move['sx'], move['sy'])
        out[bone['name']] = multiply(out[bone['parent']], own) if bone.get('parent') else own
    return out


def add_tracks(build, tracks):
    """What several animations show together. `tracks`: [(animation, time)], the lowest first.
    Returns ({bone: {channel: value}}, {slot: art}, slots in front). Slots that aren't named show what they
    show at rest."""
    moves, shown, front = {}, {}, []
    for animation, t in tracks:
        for bone, channels in animation.get('bones', {}).get(build, {}).items():
            move = moves.setdefault(bone, dict(AT_REST))
            for channel, keys in channels.items():
                if channel in ('sx', 'sy'):
                    move[channel] *= value_at(keys, t)
                else:
                    move[channel] += value_at(keys, t)
        for slot, keys in animation.get('slots', {}).items():
            if latest(keys, t) != 'rest':
                shown[slot] = latest(keys, t)
        if 'front' in animation:
            front = latest(animation['front'], t)
    return moves, shown, front


# ---------------------------------------------------------------- JSON

def json_lines(entries, indent):
    """Formats a list, or a dictionary whose values are JSON text already, with one line per entry.
    `indent`: spaces before the closing bracket."""
    if isinstance(entries, dict):
        text = ',\n'.join('%s"%s": %s' % (' ' * (indent + 1), k, v) for k, v in entries.items())
        return '{\n%s\n%s}' % (text, ' ' * indent)
    return '[\n%s\n%s]' % (',\n'.join(' ' * (indent + 1) + json.dumps(e) for e in entries), ' ' * indent)

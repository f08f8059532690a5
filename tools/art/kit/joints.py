"""Matrices (a, b, c, d, x, y) as in SVG, and the values of keyframes, for everything that has joints."""
import json
import math


def matrix(x=0, y=0, turn=0, sx=1, sy=1):
    c, s = math.cos(math.radians(turn)), math.sin(math.radians(turn))
    return c * sx, s * sx, -s * sy, c * sy, x, y


def times(m, k):
    return (m[0] * k[0] + m[2] * k[1], m[1] * k[0] + m[3] * k[1],
            m[0] * k[2] + m[2] * k[3], m[1] * k[2] + m[3] * k[3],
            m[0] * k[4] + m[2] * k[5] + m[4], m[1] * k[4] + m[3] * k[5] + m[5])


def inverse(m):
    k = m[0] * m[3] - m[1] * m[2] or 1e-9
    return (m[3] / k, -m[1] / k, -m[2] / k, m[0] / k,
            (m[2] * m[5] - m[3] * m[4]) / k, (m[1] * m[4] - m[0] * m[5]) / k)


def value(keys, t):
    """Value of a channel at time t (see animation/format.md).
    Constant before the first key and after the last one."""
    if t <= keys[0][0]:
        return keys[0][1]
    for (t0, v0, s0), (t1, v1, s1) in zip(keys, keys[1:]):
        if t < t1:
            h, u = t1 - t0, (t - t0) / (t1 - t0)
            return ((1 + 2 * u) * (1 - u) ** 2 * v0 + u * (1 - u) ** 2 * h * s0
                    + u * u * (3 - 2 * u) * v1 - u * u * (1 - u) * h * s1)
    return keys[-1][1]


def switch(keys, t):
    """What a slot shows at time t: the value of the latest key."""
    return [k[1] for k in keys if k[0] <= t + 1e-6][-1]


def lines(entries, indent):
    """Formats a list, or a dictionary whose values are JSON text already, with one line per entry."""
    if isinstance(entries, dict):
        text = ',\n'.join('%s"%s": %s' % (' ' * (indent + 1), k, v) for k, v in entries.items())
        return '{\n%s\n%s}' % (text, ' ' * indent)
    return '[\n%s\n%s]' % (',\n'.join(' ' * (indent + 1) + json.dumps(e) for e in entries), ' ' * indent)

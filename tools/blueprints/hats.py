"""Computes the colliders of hats from the drawings of the fighters.
Weapons hit what is thick enough on top of a head, such as hair or a fish tank, and pass through brims,
feathers, horns and twigs."""
import os
import sys

sys.path += [os.path.join(os.path.dirname(os.path.abspath(__file__)), '../art', folder)
             for folder in ('weapons', 'kit')]
from weapon_parts import ET, hull, load_puppet, matrix, shape  # noqa: E402

THICK = 22  # the least width and height of what can be hit, in units of the drawing
SKULL, HIGHEST, STEP = 50, 170, 2  # looks for hats between these heights above the neck, in these steps


def sheets(element, place=(1, 0, 0, 1, 0, 0)):
    """Returns the outline of each visible piece of paper, without shadows."""
    if element.get('opacity'):
        return []
    place = matrix(element, place)
    own = shape(element, place)
    return [own] * bool(own) + [each for child in element for each in sheets(child, place)]


def span(paper, y):
    """Returns the left and the right end of the paper at a height, up to the first gap from the middle."""
    cuts, left, right = [], 0, 0
    for points in paper:
        edges = zip(points, points[1:] + points[:1])
        xs = sorted(a + (y - b) * (c - a) / (d - b) for (a, b), (c, d) in edges if (b > y) != (d > y))
        cuts += zip(xs[::2], xs[1::2])
    for a, b in sorted(cuts, key=lambda cut: -cut[1]):
        left = min(left, a) if b >= left else left
    for a, b in sorted(cuts):
        right = max(right, b) if a <= right else right
    return left, right


def hat(name):
    """Returns the outline of a fighter's hat, as points relative to the head, or an empty list."""
    paper = sheets(ET.fromstring('<g>%s</g>' % load_puppet(name)[0]['head']))
    heights, blocks = range(SKULL, HIGHEST + 1, STEP), []
    spans = [span(paper, -y) for y in heights]
    for i, low in enumerate(heights[:-THICK // STEP]):
        lefts, rights = zip(*spans[i:i + THICK // STEP + 1])
        left, right = max(lefts), min(rights)
        if right - left >= THICK:
            blocks += [(x, y) for x in (left, right) for y in (low, low + THICK)]
    return [[round(x), round(y)] for x, y in hull(blocks)] if blocks else []

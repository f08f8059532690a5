"""What of a hat a blow strikes: all that is thick enough, be it hair or a fish tank. Brims, feathers, horns and twigs are air."""
import os
import sys

from files import drawing

sys.path += [os.path.join(os.path.dirname(os.path.abspath(__file__)), '../art', workshop) for workshop in ('weapons', 'kit')]
from forge import hull, matrix, shape  # noqa: E402

THICK = 22  # in width and in height
SKULL, HIGHEST, STEP = 50, 170, 2  # above the neck


def sheets(element, place=(1, 0, 0, 1, 0, 0)):
    """The outline of each piece of paper that is seen, without shadows."""
    if element.get('opacity'):
        return []
    place = matrix(element, place)
    own = shape(element, place)
    return [own] * bool(own) + [each for child in element for each in sheets(child, place)]


def span(paper, y):
    """How far to the left and right there is paper without a gap, from the middle of the head on."""
    cuts, left, right = [], 0, 0
    for points in paper:
        xs = sorted(a + (y - b) * (c - a) / (d - b) for (a, b), (c, d) in zip(points, points[1:] + points[:1]) if (b > y) != (d > y))
        cuts += zip(xs[::2], xs[1::2])
    for a, b in sorted(cuts, key=lambda cut: -cut[1]):
        left = min(left, a) if b >= left else left
    for a, b in sorted(cuts):
        right = max(right, b) if a <= right else right
    return left, right


def hat(name):
    """Its outline on the head of a figure, or nothing."""
    head, = (part for part in drawing('figures/%s.svg' % name) if part.get('id') == 'head')
    paper = [sheet for piece in head for sheet in sheets(piece)]
    heights, blocks = range(SKULL, HIGHEST + 1, STEP), []
    spans = [span(paper, -y) for y in heights]
    for i, low in enumerate(heights[:-THICK // STEP]):
        lefts, rights = zip(*spans[i:i + THICK // STEP + 1])
        left, right = max(lefts), min(rights)
        if right - left >= THICK:
            blocks += [(x, y) for x in (left, right) for y in (low, low + THICK)]
    return [[round(x), round(y)] for x, y in hull(blocks)] if blocks else []

"""Computes the colliders of hats from the drawings of the fighters.
Weapons hit what is thick enough on top of a head, such as hair or a fish tank, and pass through brims,
feathers, horns and twigs."""
import os
import sys

sys.path += [os.path.join(os.path.dirname(os.path.abspath(__file__)), '../art', folder)
             for folder in ('weapons', 'kit')]
from weapon_parts import ET, hull, load_puppet, matrix_inside, shape  # noqa: E402

MIN_SIZE = 22  # the least width and height of what can be hit, in units of the drawing
LOWEST, HIGHEST, STEP = 50, 170, 2  # looks for hats between these heights above the neck, in these steps


def paper_outlines(element, place=(1, 0, 0, 1, 0, 0)):
    """Returns the outline of each visible piece of paper in a drawing, without shadows.
    `place` is the matrix of the parent element."""
    if element.get('opacity'):
        return []
    place = matrix_inside(element, place)
    own = shape(element, place)
    outlines = [own] if own else []
    for child in element:
        outlines += paper_outlines(child, place)
    return outlines


def span(outlines, y):
    """Returns the left and the right end of the paper at a height, up to the first gap from the middle."""
    pieces = []
    for points in outlines:
        edges = zip(points, points[1:] + points[:1])
        xs = sorted(x1 + (y - y1) * (x2 - x1) / (y2 - y1) for (x1, y1), (x2, y2) in edges
                    if (y1 > y) != (y2 > y))
        pieces += zip(xs[::2], xs[1::2])
    left = right = 0
    for start, end in sorted(pieces, key=lambda piece: -piece[1]):
        if end >= left:
            left = min(left, start)
    for start, end in sorted(pieces):
        if start <= right:
            right = max(right, end)
    return left, right


def hat_outline(name):
    """Returns the outline of a fighter's hat, as points relative to the head, or an empty list."""
    outlines = paper_outlines(ET.fromstring('<g>%s</g>' % load_puppet(name)[0]['head']))
    heights, corners = range(LOWEST, HIGHEST + 1, STEP), []
    spans, steps = [span(outlines, -y) for y in heights], MIN_SIZE // STEP
    for i, low in enumerate(heights[:-steps]):
        lefts, rights = zip(*spans[i:i + steps + 1])
        left, right = max(lefts), min(rights)  # where there is paper at all of these heights
        if right - left >= MIN_SIZE:
            corners += [(x, y) for x in (left, right) for y in (low, low + MIN_SIZE)]
    return [[round(x), round(y)] for x, y in hull(corners)] if corners else []

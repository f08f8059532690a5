"""Building blocks for props: parts with joints, which are drawn back to front.

Coordinates are those of the fighters' drawings: x points forwards,
y down, and the ground is at 0. Parts that do harm have the colour `fire`."""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'weapons'), os.path.join(HERE, '..', 'kit')]
from weapon_parts import *  # noqa: E402, F401
from weapon_parts import matrix as placed  # noqa: E402
from joints import inverse, matrix, times  # noqa: E402, F401
from kit import ASSETS, PREVIEWS, dark, ink, silhouette  # noqa: E402, F401

PROPS = os.path.join(ASSETS, 'props')


def spread(line, count):
    """`count` places, evenly spaced along a line: (x, y, direction in degrees)."""
    for i in range(count):
        t = (i + .5) / count * (len(line) - 1)
        k = min(int(t), len(line) - 2)
        (ax, ay), (bx, by) = line[k], line[k + 1]
        yield ax + (bx - ax) * (t - k), ay + (by - ay) * (t - k), math.degrees(math.atan2(by - ay, bx - ax))


class Prop:
    """A prop: its parts by name, back to front.
    A rider or victim is drawn where the part `seat` stands in this order."""

    def __init__(self):
        self.parts = {}
        self.boxes = {}  # outlines of the parts that can go limp, around their joints

    def add(self, name, art='', x=0, y=0, turn=0, on=None, hidden=False):
        """Adds a part whose joint is at x, y of the whole prop. `on`: the part that it is attached to."""
        self.parts[name] = (art, x, y, turn, on, hidden)
        return self

    def joint(self, name, x, y):
        """Sets the joint of a part that was drawn in the coordinates of the whole prop."""
        art, _, _, turn, on, hidden = self.parts[name]
        self.parts[name] = (group(art, -x, -y), x, y, turn, on, hidden)
        return self

    def limp(self, *names):
        """Lets parts go limp, as a ragdoll. The physics gets their outlines."""
        def points(element, place):
            here = placed(element, place)
            return shape(element, here) + [p for child in element for p in points(child, here)]
        for name in names:
            art = ET.fromstring('<g>%s</g>' % self.parts[name][0])
            self.boxes[name] = hull(points(art, (1, 0, 0, 1, 0, 0)))
        return self

    def rest(self, name):
        """Where a part is, relative to the one that it is attached to: (x, y, degrees)."""
        _, x, y, turn, on, _ = self.parts[name]
        if not on:
            return x, y, turn
        (x, y), = moved([(x - self.parts[on][1], y - self.parts[on][2])], turn=-self.parts[on][3])
        return x, y, turn - self.parts[on][3]

    def places(self, pose=None):
        """Returns the matrix of each part.

        `pose`: changes to the rest pose, {part: dict(turn, x, y, sx, sy)},
        each relative to the part that it is attached to."""
        out, pose = {}, pose or {}

        def place(name):
            if name not in out:
                (x, y, turn), on, m = self.rest(name), self.parts[name][4], pose.get(name, {})
                own = matrix(x + m.get('x', 0), y + m.get('y', 0), turn + m.get('turn', 0),
                             m.get('sx', 1), m.get('sy', 1))
                out[name] = times(place(on), own) if on else own
            return out[name]
        return {name: place(name) for name in self.parts}

    def svg(self):
        """Returns the prop as SVG for the game, as a flat list of groups.
        Each has its place at rest and the part that it is attached to."""
        out = ''
        for name, (art, x, y, turn, on, hidden) in self.parts.items():
            whole = art if name == 'colliders' else group(art, x, y, turn, name=name)
            more = (' data-on="%s"' % on if on else '') + (' opacity="0"' if hidden else '')
            out += '\n' + whole.replace('<g ', '<g%s ' % more, 1)
        return out

    def picture(self, pose=None, shadows=True, hide=(), show=(), guests=None):
        """Draws a pose, with the shadows that the game adds. `guests`: {part: art} of riders and victims."""
        out, guests = '', guests or {}
        for name, m in self.places(pose).items():
            art, hidden = self.parts[name][0], self.parts[name][5]
            place = 'matrix(%s)' % ' '.join('%.4f' % v for v in m)
            if name in guests:
                out += '<g transform="%s">%s</g>' % (place, guests[name])
            if not art or name in hide or hidden and name not in show or name == 'colliders':
                continue
            if shadows:
                dark_art = silhouette(art)
                for dx, dy, k in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
                    out += ('<g opacity="%s" transform="translate(%s %s) %s">%s</g>'
                            % (n(k), dx, dy, place, dark_art))
            out += '<g transform="%s">%s</g>' % (place, art)
        return out


class Figure:
    """A prop with the fighters' skeleton. Its `hat` is a prop of its own, whose joint is that of the head."""

    def __init__(self, build, parts, hat=''):
        self.build, self.parts, self.hat = build, parts, hat

    def picture(self, pose=None):
        return puppet(self.parts, self.build, pose, [('head', self.hat, True)] if self.hat else None)

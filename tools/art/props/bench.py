"""The workbench of the props: parts with joints, put together back to front.

Measures are those of the figures: x forwards, y down, the ground at 0. `fire` is for the part that hurts."""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'weapons'), os.path.join(HERE, '..', 'kit')]
from forge import *  # noqa: E402, F401
from forge import matrix as placed  # noqa: E402
from joints import inverse, matrix, times  # noqa: E402, F401
from kit import ASSETS, VIEWS, dark, ink, silhouette  # noqa: E402, F401

PROPS = os.path.join(ASSETS, 'props')


def spread(line, count):
    """So many places along a line, evenly: x, y and its way there."""
    for i in range(count):
        t = (i + .5) / count * (len(line) - 1)
        k = min(int(t), len(line) - 2)
        (ax, ay), (bx, by) = line[k], line[k + 1]
        yield ax + (bx - ax) * (t - k), ay + (by - ay) * (t - k), math.degrees(math.atan2(by - ay, bx - ax))


class Prop:
    """Parts by name, back to front. Whoever rides or is caught is drawn where `seat` stands in this order."""

    def __init__(self):
        self.parts = {}
        self.boxes = {}  # outlines of parts that may fall limp, in their own measures

    def add(self, name, art='', x=0, y=0, turn=0, on=None, hidden=False):
        """A part whose joint is at x, y of the whole prop, and that moves with the part `on`."""
        self.parts[name] = (art, x, y, turn, on, hidden)
        return self

    def joint(self, name, x, y):
        """Moves the joint of a part that was drawn in the measures of the whole prop."""
        art, _, _, turn, on, hidden = self.parts[name]
        self.parts[name] = (group(art, -x, -y), x, y, turn, on, hidden)
        return self

    def limp(self, *names):
        """Parts that may fall limp; the physics takes their outlines."""
        def points(element, place):
            here = placed(element, place)
            return shape(element, here) + [p for child in element for p in points(child, here)]
        for name in names:
            self.boxes[name] = hull(points(ET.fromstring('<g>%s</g>' % self.parts[name][0]), (1, 0, 0, 1, 0, 0)))
        return self

    def rest(self, name):
        """Where a part sits on the one that carries it."""
        _, x, y, turn, on, _ = self.parts[name]
        if not on:
            return x, y, turn
        (x, y), = moved([(x - self.parts[on][1], y - self.parts[on][2])], turn=-self.parts[on][3])
        return x, y, turn - self.parts[on][3]

    def places(self, pose=None):
        """World matrix of each part; `pose`: {part: dict(turn, x, y, sx, sy)} away from rest, in the measures of what carries it."""
        out, pose = {}, pose or {}

        def place(name):
            if name not in out:
                (x, y, turn), on, m = self.rest(name), self.parts[name][4], pose.get(name, {})
                own = matrix(x + m.get('x', 0), y + m.get('y', 0), turn + m.get('turn', 0), m.get('sx', 1), m.get('sy', 1))
                out[name] = times(place(on), own) if on else own
            return out[name]
        return {name: place(name) for name in self.parts}

    def svg(self):
        """What the game reads: a flat list of groups, each with its place at rest and the part that carries it."""
        out = ''
        for name, (art, x, y, turn, on, hidden) in self.parts.items():
            whole = art if name == 'colliders' else group(art, x, y, turn, name=name)
            out += '\n' + whole.replace('<g ', '<g%s%s ' % (' data-on="%s"' % on if on else '', ' opacity="0"' if hidden else ''), 1)
        return out

    def picture(self, pose=None, shadows=True, hide=(), show=(), guests=None):
        """One pose, with the shadows that the game gives each part. `guests`: {part: art} of those who sit or hang there."""
        out, guests = '', guests or {}
        for name, m in self.places(pose).items():
            art, hidden = self.parts[name][0], self.parts[name][5]
            if name in guests:
                out += '<g transform="matrix(%s)">%s</g>' % (' '.join('%.4f' % v for v in m), guests[name])
            if not art or name in hide or hidden and name not in show or name == 'colliders':
                continue
            place = 'matrix(%s)' % ' '.join('%.4f' % v for v in m)
            if shadows:
                dark_art = silhouette(art)
                for dx, dy, k in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
                    out += '<g opacity="%s" transform="translate(%s %s) %s">%s</g>' % (n(k), dx, dy, place, dark_art)
            out += '<g transform="%s">%s</g>' % (place, art)
        return out


class Figure:
    """A puppet on the ordinary skeleton; its `hat` is a thing of its own that sits on the head's joint."""

    def __init__(self, build, parts, hat=''):
        self.build, self.parts, self.hat = build, parts, hat

    def picture(self, pose=None):
        return puppet(self.parts, self.build, pose, [('head', self.hat, True)] if self.hat else None)

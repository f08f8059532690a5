"""Building blocks for props: parts with joints, which are drawn back to front.

Coordinates are those of the fighters' drawings: x points forwards,
y down, and the ground is at 0. Parts that do harm have the colour `fire`."""
import os
import sys
import typing

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'weapons'), os.path.join(HERE, '..', 'kit')]
from weapon_parts import *  # noqa: E402, F401
from joints import matrix, multiply  # noqa: E402

PROPS = os.path.join(ASSETS, 'props')


def spread(line, count):
    """`count` places, evenly spaced along a line: (x, y, direction in degrees)."""
    for i in range(count):
        t = (i + .5) / count * (len(line) - 1)
        k = min(int(t), len(line) - 2)
        (ax, ay), (bx, by) = line[k], line[k + 1]
        yield ax + (bx - ax) * (t - k), ay + (by - ay) * (t - k), math.degrees(math.atan2(by - ay, bx - ax))


def transform(place):
    """A matrix as the value of the SVG attribute."""
    return 'matrix(%s)' % ' '.join('%.4f' % v for v in place)


def with_shadow(art, place):
    """Draws a part at its place, a matrix, with the shadow that the game adds."""
    place, flat, out = transform(place), silhouette(art), ''
    for dx, dy, opacity in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
        out += ('<g opacity="%s" transform="translate(%s %s) %s">%s</g>'
                % (num(opacity), dx, dy, place, flat))
    return out + '<g transform="%s">%s</g>' % (place, art)


class Part(typing.NamedTuple):
    art: str      # drawn with the joint at 0,0
    x: float      # the joint's place in the whole prop
    y: float
    turn: float   # degrees, clockwise
    on: str       # the part that it is attached to, or None
    hidden: bool  # at rest


class Prop:
    """A prop: its parts by name, back to front.
    A rider or victim is drawn where the part `seat` stands in this order."""

    def __init__(self):
        self.parts = {}
        self.boxes = {}  # outlines of the parts that can go limp, around their joints

    def add(self, name, art='', x=0, y=0, turn=0, on=None, hidden=False):
        """Adds a part whose joint is at x, y of the whole prop. `on`: the part that it is attached to."""
        self.parts[name] = Part(art, x, y, turn, on, hidden)
        return self

    def joint(self, name, x, y):
        """Sets the joint of a part that was drawn in the coordinates of the whole prop."""
        own = self.parts[name]
        self.parts[name] = own._replace(art=group(own.art, -x, -y), x=x, y=y)
        return self

    def limp(self, *names):
        """Lets parts go limp, as a ragdoll. The physics gets their outlines."""
        for name in names:
            art = ET.fromstring('<g>%s</g>' % self.parts[name].art)
            self.boxes[name] = hull(corners(art, unseen=True))
        return self

    def rest(self, name):
        """Where a part is, relative to the one that it is attached to: (x, y, degrees)."""
        own = self.parts[name]
        if not own.on:
            return own.x, own.y, own.turn
        carrier = self.parts[own.on]
        [(x, y)] = moved([(own.x - carrier.x, own.y - carrier.y)], turn=-carrier.turn)
        return x, y, own.turn - carrier.turn

    def places(self, pose=None):
        """Returns the matrix of each part.

        `pose`: changes to the rest pose, {part: dict(turn, x, y, sx, sy)},
        each relative to the part that it is attached to."""
        out, pose = {}, pose or {}

        def place(name):
            if name not in out:
                (x, y, turn), on, change = self.rest(name), self.parts[name].on, pose.get(name, {})
                own = matrix(x + change.get('x', 0), y + change.get('y', 0), turn + change.get('turn', 0),
                             change.get('sx', 1), change.get('sy', 1))
                out[name] = multiply(place(on), own) if on else own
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

    def picture(self, hide=(), show=(), guests=None):
        """Draws the prop at rest, with the shadows that the game adds.

        `hide`, `show`: parts whose visibility differs from that at rest.
        `guests`: {part: art} of riders and victims."""
        out, guests = '', guests or {}
        for name, place in self.places().items():
            own = self.parts[name]
            if name in guests:
                out += '<g transform="%s">%s</g>' % (transform(place), guests[name])
            is_shown = name in show or not own.hidden and name not in hide
            if own.art and is_shown and name != 'colliders':
                out += with_shadow(own.art, place)
        return out


class Figure:
    """A prop with the fighters' skeleton. Its `hat` is a prop of its own, whose joint is that of the head."""

    def __init__(self, build, parts, hat=''):
        self.build, self.parts, self.hat = build, parts, hat

    def picture(self):
        return puppet(self.parts, self.build, extras=[('head', self.hat, True)] if self.hat else None)

"""The rectangles of the interface: the layouts and the pictures are made of the same ones.

An element hangs on a point of its parent; x and y lead from there to its middle, y up.
What else it may have is in LOOKS, under the names of format.md; `cls` is its `class`."""
import functools
import re
import xml.sax.saxutils

import player
import texts
from texts import fitted, say
from emotes import *
from motions import *

POINTS = {'top left': (0, 1), 'top': (.5, 1), 'top right': (1, 1), 'left': (0, .5), 'middle': (.5, .5), 'right': (1, .5),
          'bottom left': (0, 0), 'bottom': (.5, 0), 'bottom right': (1, 0), 'across': (0, .5, 1, .5), 'across bottom': (0, 0, 1, 0), 'all': (0, 0, 1, 1)}
LOOKS = dict(cls='', set={}, off=False, order=None, group=False, scroll=False, row=None, column=None, pad=0, touch='', disabled=False, hole=None, sound='button', call='', on='', piece=None, skeleton=None, skin='', animation='', effect='',
             text=None, font=40, align='middle', lines=1, spacing=0, shade='', rim='', figures=False, ink='', alpha=1)
PASSING = dict(art='', time=0, fill=1)  # never in a layout
LATER = {}  # large pieces, drawn when somebody asks for them
LAYOUTS = {}  # its name: (what fills it, its topmost element)


# ---------------------------------------------------------------- pieces by name

def on_disc(art):
    return group(PIECES['ability_disc'].art, -50, -50, sx=100 / 66) + group(cast(art, 2, 3), sx=.74)


def reprinted(art, **inks):
    """In other inks."""
    tones = {INKS[a]: INKS[b] for a, b in inks.items()}
    return re.sub('#[0-9A-F]{6}', lambda m: tones.get(m.group(), m.group()), art)


def locked(art):
    """Not printed yet."""
    return reprinted(art, paper='roof', paper_dark='wood_dark', slate='paper_dark', slate_dark='paper_dark')


SIGNS = {'icon_': ICONS, 'achievement_': ACHIEVEMENTS, 'ability_': ABILITIES, '': PICTURES}
KINDS = {'': lambda draw_: draw_(), '_small': lambda draw_: plain(draw_()), '_disc': lambda draw_: on_disc(plain(draw_())), '_locked': lambda draw_: locked(plain(draw_()))}


def signs():
    """The names of all signs and small pictures."""
    return ['icon_' + k for k in ICONS] + list(PICTURES) + \
        ['ability_' + k + kind for k in ABILITIES for kind in ('', '_small', '_disc', '_locked')] + ['achievement_' + k for k in ACHIEVEMENTS]


@functools.lru_cache(None)
def piece_of(name):
    """A piece. Signs are 128 x 128 and bring a small shadow along."""
    if name in PIECES:
        return PIECES[name]
    if name in LATER:
        return LATER[name]()
    for start, table in SIGNS.items():
        for end, kind in KINDS.items():
            key = name[len(start):len(name) - len(end)]
            if name == start + key + end and key in table:
                art = kind(table[key]).replace(' id="hole"', '')
                return Piece(128, 128, group(art if end == '_disc' else cast(art, 2, 3), 64, 64, sx=1.28), None, .5 if end == '_disc' else 0)
    raise KeyError('pieces/%s.svg' % name)


# ---------------------------------------------------------------- elements

class Element:
    def __init__(self, name='', w=0, h=0, x=0, y=0, at='middle', parent=None, pivot=(.5, .5), scale=1, flip=False, turn=0, **looks):
        self.name, self.size, self.x, self.y, self.at, self.parent = name, (w, h), x, y, (POINTS.get(at, at) * 2)[:4], parent
        self.pivot, self.scale, self.flip, self.turn, self.children, self.copied = pivot, scale, flip, turn, [], ''
        assert not set(looks) - set(LOOKS) - set(PASSING), looks
        self.__dict__.update({**LOOKS, **PASSING, **looks})
        self.fitting = self.row is not None and not w or self.column is not None and not h  # as long as what it holds

    def add(self, name='', w=0, h=0, x=0, y=0, at='middle', icon='', **looks):
        """`icon`: a sign on a button."""
        child = Element(name, w, h, x, y, at, self, **looks)
        self.children.append(child)
        if icon:
            side = .6 * min(child.w, child.h)
            child.add('', side, side, 0, child.h * .045, piece='icon_' + icon)
        return child

    def put(self, layout, x=0, y=0, at=None, **looks):
        """Adds a copy of a layout."""
        child = Element.make(layout)
        child.parent, child.x, child.y, child.at, child.copied = self, x or child.x, y or child.y, (POINTS[at] * 2)[:4] if at else child.at, layout
        child.name, child.set = ' '.join(filter(None, (looks.pop('name', ''), child.name))), {**child.set, **looks.pop('set', {})}
        child.__dict__.update(looks)
        self.children.append(child)
        return child

    def own(self, i):
        """Its width or height."""
        span = self.at[i + 2] - self.at[i]
        if not self.size[i] and not span and self.piece and (self.row, self.column)[i] is None:
            return (piece_of(self.piece).width, piece_of(self.piece).height)[i]
        return self.size[i] + (span * self.parent.own(i) if span else 0)

    w, h = property(lambda self: self.own(0)), property(lambda self: self.own(1))

    def lean(self):
        """From its pivot to its middle."""
        (x, y), = moved([((.5 - self.pivot[0]) * self.w * (-1 if self.flip else 1), (self.pivot[1] - .5) * self.h)], turn=self.turn, scale=self.scale)
        return x, -y

    def resize(self, w=None, h=None, scale=None):
        """As the code does it: the pivot stays."""
        x, y = self.lean()
        self.size, self.scale = (self.size[0] if w is None else w, self.size[1] if h is None else h), scale or self.scale
        self.x, self.y = self.x - x + self.lean()[0], self.y - y + self.lean()[1]

    def everything(self):
        yield self
        for child in self.children:
            yield from child.everything()

    def __getitem__(self, name):
        """The first of that name: itself or below it."""
        return next(e for e in self.everything() if name in e.name.split())

    def arrange(self):
        """Gives the children of rows and columns their places."""
        for child in self.children:
            child.arrange()
        gap, i = (self.row, 0) if self.row is not None else (self.column, 1)
        if gap is None:
            return
        here = [c for c in self.children if not c.off]
        for c in here:
            if c.text is not None and not c.size[0]:
                c.size = (sum(s.width for s in figures(c.text)) * c.font / 100 if c.figures else texts.wide(say(c.text), c.font, c.spacing), c.size[1])
        length = sum(c.own(i) for c in here) + gap * (len(here) - 1)
        if self.fitting:
            self.resize(*((length + 2 * self.pad, None) if i == 0 else (None, length + 2 * self.pad)))
        way = -1 if self.align == 'right' or i == 1 else 1  # from the right end, or from the top down
        at = -length / 2 if self.align == 'middle' and i == 0 else way * (self.pad - self.own(i) / 2)
        for c in here:
            middle = at + way * c.own(i) / 2 + c.lean()[i] + (c.pivot[i] - .5) * c.own(i)
            c.x, c.y = (middle, c.y) if i == 0 else (c.x, middle)
            at += way * (c.own(i) + gap)

    # ------------------------------------------------------------ pictures

    def draw(self):
        self.arrange()
        canvases = []
        main = 0, self.drawn(lambda art: art, 0, canvases)
        return ''.join(art for _, art in sorted([main] + canvases, key=lambda c: c[0]))

    def drawn(self, around, order, canvases):
        """`around`: puts art into its place on the screen; `canvases`: [(order, art)] of what isn't drawn with its surroundings."""
        if self.off:
            return ''
        parent, art = self.parent or self, ''
        if self.piece:
            shape = PIECES.get('%s_%s' % (self.piece, texts.LANGUAGE.lower()))  # words that are pictures
            w, h = (shape.width, shape.height) if shape else (self.w, self.h)
            shape = shape or piece_of(self.piece)
            art += group(hung(tinted(shape.at(w * self.fill, h), self.ink), shape.lift, self.turn), -w / 2, -h / 2)
        if self.skeleton:
            art += RIGS[self.skeleton].frame(self.animation, self.time, self.skin or None)
        art += tinted(self.art, self.ink)
        if self.text is not None and self.figures:
            art += numerals(self.text, self.font)
        elif self.text is not None:
            lines, size = fitted(say(self.text), self.w or 9999, self.font, self.spacing, self.lines)
            art += words(lines, {'left': -self.w / 2, 'middle': 0, 'right': self.w / 2}[self.align], 0, size, self.ink or 'paper', {'left': 'start', 'middle': 'middle', 'right': 'end'}[self.align], self.spacing, self.shade, self.rim)
        if self.alpha < 1 and art:
            art = '<g opacity="%s">%s</g>' % (n(self.alpha), art)
        x, y = (((self.at[i] + self.at[i + 2]) / 2 - .5) * parent.own(i) if self.parent else 0 for i in (0, 1))
        follows = RIGS[parent.skeleton].holds(parent.animation, parent.time, self.on.split()) if self.on else None
        if self.on and not follows:
            return ''

        def place(inside):
            inside = group(inside, x + self.x, -y - self.y, self.turn, -self.scale if self.flip else self.scale, self.scale)
            return '<g transform="%s">%s</g>' % (player.matrix(follows), inside) if follows else inside

        def here(inside):
            return around(place(inside))
        own = order if self.order is None else self.order
        art += ''.join(child.drawn(here, own, canvases) for child in self.children)
        if own != order:
            canvases.append((own, here(art)))
            return ''
        return place(art)


def layout(cls='', w=0, h=0, called='', **looks):
    """Keeps a function that fills a layout of its own name; without a size it is as large as the screen."""
    def keep(fill):
        LAYOUTS[called or fill.__name__] = (fill, {'at': 'middle' if w or looks.get('piece') else 'all', **looks, 'cls': cls, 'w': w, 'h': h})
        return fill
    return keep


def variant(name, of, **looks):
    """A layout that is another one but for its topmost element."""
    LAYOUTS[name] = (of, looks)


def build(name):
    fill, looks = LAYOUTS[name]
    if isinstance(fill, str):
        holder = Element()
        root = holder.put(fill, **looks)
        root.parent = None
        return root
    root = Element(**looks)
    fill(root)
    return root


Element.make = staticmethod(build)


# ---------------------------------------------------------------- the files

def short(values):
    """A number, or a list of them, as it is written."""
    if isinstance(values, (list, tuple)):
        return [short(v) for v in values]
    return round(values, 2) + 0 if values != round(values) else round(values)


def record(e):
    """An element as format.md has it."""
    lean, size = e.lean(), (e.w, e.h)
    x, y = ((e.x, e.y)[i] - lean[i] - (e.pivot[i] - .5) * (size[i] - e.size[i] if e.at[i + 2] > e.at[i] else 0) for i in (0, 1))
    x, y = 0 if e.parent and e.parent.row is not None else x, 0 if e.parent and e.parent.column is not None else y
    natural = (piece_of(e.piece).width, piece_of(e.piece).height) if e.piece else (0, 0)
    out = dict(name=e.name, anchor=short(e.at[:2] if e.at[:2] == e.at[2:] else e.at), pivot=short(e.pivot), position=short((x, y)),
               size=short(e.size), scale=short((-e.scale, e.scale) if e.flip else e.scale), angle=short(-e.turn))
    usual = dict(name='', anchor=[.5, .5], pivot=[.5, .5], position=[0, 0], size=[0, 0], scale=1, angle=0)
    if all(own in (0, nat) and lo == hi for own, nat, lo, hi in zip(e.size, natural, e.at[:2], e.at[2:])):
        out['size'] = [0, 0]
    out = {k: v for k, v in out.items() if v != usual[k]}
    for key, default in LOOKS.items():
        value = getattr(e, key)
        if value != default:
            out['class' if key == 'cls' else key] = short(value) if isinstance(value, (int, float, tuple)) and not isinstance(value, bool) else value
    children = [record(c) for c in e.children]
    if e.copied:
        base = record(build(e.copied))
        below = base.pop('children', [])
        assert children[:len(below)] == below, 'only the topmost element of a copied layout may change: ' + e.copied
        own = {k: v for k, v in out.items() if base.get(k) != v}
        if 'name' in own:
            own['name'] = ' '.join(name for name in own['name'].split() if name not in base.get('name', '').split())
        if 'set' in own:
            own['set'] = {k: v for k, v in own['set'].items() if base.get('set', {}).get(k) != v}
        out, children = dict(copy=e.copied, **own), children[len(below):]
    return dict(out, children=children) if children else out


# ---------------------------------------------------------------- words, tints, shadows

def words(text, x, y, size, colour='paper', align='middle', spacing=0, shade=None, rim=None):
    """Lato Black, its capitals centred on y; Chinese in Noto Sans. `rim`: an outline, for what lies on changing ground."""
    lines, out = str(text).split('\n'), ''
    for i, line in enumerate(lines):
        at = y + size * (.36 + 1.2 * (i - (len(lines) - 1) / 2))
        look = 'font-family="Lato, Noto Sans CJK SC" font-weight="900" font-size="%s" text-anchor="%s" letter-spacing="%s"' % (n(size), align, n(spacing))
        if rim:
            out += '<text x="%s" y="%s" %s fill="%s" stroke="%s" stroke-width="%s" stroke-linejoin="round">%s</text>' % (n(x), n(at), look, ink(rim), ink(rim), n(size * .24), xml.sax.saxutils.escape(line))
        if shade:
            out += '<text x="%s" y="%s" %s fill="%s">%s</text>' % (n(x), n(at + size * .055), look, ink(shade), xml.sax.saxutils.escape(line))
        out += '<text x="%s" y="%s" %s fill="%s">%s</text>' % (n(x), n(at), look, ink(colour), xml.sax.saxutils.escape(line))
    return out


def figures(text):
    return [PIECES['figure_' + {'+': 'plus', '-': 'minus', 'x': 'times'}.get(c, c)] for c in text]


def numerals(text, size):
    """In the cut-out alphabet: each sign is a piece, its width the advance."""
    shapes, k, art = figures(text), size / 100, ''
    x = -sum(s.width for s in shapes) * k / 2
    for s in shapes:
        art += group(s.art, x, -s.height * k / 2, sx=k)
        x += s.width * k
    return hung(art)


def tinted(art, colour):
    """As the game does it: every ink times that colour."""
    if not colour or not art:
        return art

    def channels(text):
        return [int(text[i:i + 2], 16) for i in (1, 3, 5)]
    by = channels(ink(colour))
    return re.sub(r'fill="(#\w{6})"', lambda m: 'fill="#%s"' % ''.join('%02X' % round(a * b / 255) for a, b in zip(channels(m.group(1)), by)), art)


def hung(art, lift=1, turn=0):
    """The three shadows that the game gives a sheet in the interface; they fall down however it is turned."""
    if not lift:
        return art
    flat = re.sub(r'<g[^>]*opacity="0"[^>]*>(?:(?!<g).)*?</g>', '', art)
    flat = re.sub(r'fill="#[0-9A-Fa-f]+"', 'fill="%s"' % INKS['ink'], re.sub(r' opacity="[^"]*"', '', flat))
    (x, y), = moved([(0, lift)], turn=-turn)
    return ''.join('<g opacity="%s" transform="translate(%s %s)">%s</g>' % (o, n(d * x), n(d * y), flat) for d, o in ((12, .07), (7, .13), (3, .2))) + art

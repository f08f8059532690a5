"""Draws buttons, plates, bars, cards and other pieces of the interface.
Each becomes a file assets/ui/pieces/NAME.svg.

Lengths are virtual pixels, and y points down. What can be pressed is thick: it shows the edge of its
cardboard. Everything else is thin paper.

stretch    (left, top, right, bottom): margins that keep their size when the piece is stretched
lift       how far its shadows fall; 1 is normal
sink       how far the content of a button moves down while it is pressed"""
import hanzi  # noqa: F401  (adds the Chinese characters)
from icons import *

PIECES = {}
# Beginnings of names. Pieces in FLAT have no shadow, those in LIFTS have a `lift` other than 1.
FLAT = ('back_', 'barker_', 'card_sun', 'dim', 'fuse', 'health_fill', 'health_gain', 'health_lost',
        'health_well', 'iris', 'line', 'loader', 'page_dot', 'picture', 'portrait_glow', 'progress_fill',
        'rays', 'scroll', 'thread', 'well')
LIFTS = {'ability_disc': .5, 'badge_': .5, 'badge_lock': 1, 'bubble': 1.2, 'defeat': 1.4, 'finish_': 1.6,
         'gift_': .5, 'mark_': 1.2, 'popup': 1.6, 'popup_flat': 0, 'hero_card_shade': 0, 'selector': .6,
         'selector_list': 1.4, 'selector_now': 0, 'toggle_': .5, 'tomato': .5, 'turn_': 1.4, 'versus': 1.5,
         'victory': 1.4, 'well_slate': .6}


class Piece:
    def __init__(self, width, height, art, stretch=None, lift=0, sink=0):
        self.width, self.height, self.art = width, height, art
        self.stretch, self.lift, self.sink = stretch, lift, sink

    def svg(self):
        more = ''
        for key, value in (('slice', ' '.join(map(str, self.stretch or ()))),
                           ('shadow', self.lift),
                           ('sink', self.sink)):
            if value:
                more += ' data-%s="%s"' % (key, value)
        return picture(self.width, self.height, self.art).replace('>', more + '>', 1)


def piece(name, width, height, art, stretch=None, sink=0):
    beginnings = [beginning for beginning in LIFTS if name.startswith(beginning)]
    if beginnings:
        lift = LIFTS[max(beginnings, key=len)]
    else:
        lift = 0 if name.startswith(FLAT) else 1
    PIECES[name] = Piece(width, height, art, stretch, lift, sink)


def box(x, y, w, h, r=0):
    """A rectangle. `r`: radius of its corners, which have two straight segments each."""
    if not r:
        return [(x, y), (x + w, y), (x + w, y + h), (x, y + h)]
    k = r * .32
    return [(x + r, y), (x + w - r, y), (x + w - k, y + k), (x + w, y + r),
            (x + w, y + h - r), (x + w - k, y + h - k), (x + w - r, y + h), (x + r, y + h),
            (x + k, y + h - k), (x, y + h - r), (x, y + r), (x + k, y + k)]


def lowered(points, d):
    return moved(points, 0, d)


def cardboard(outer, lip):
    """The edge of thick cardboard, seen from the front: two outer layers, and what is between them."""
    return (cut(lowered(outer, lip), 'paper_dark') + cut(lowered(outer, lip - 2), 'wood')
            + cut(lowered(outer, 3), 'paper_dark'))


# ---------------------------------------------------------------- buttons

# The colours of a button's upper and lower half. Disabled ones aren't printed yet, so they have only one.
FACES = {'fire': ('fire', 'fire_dark'), 'slate': ('slate', 'slate_dark'),
         'mustard': ('mustard', 'mustard_dark'), 'disabled': ('paper_dark', None)}


def face_of(name, pressed, lip):
    """The colours of a button's halves, and how far it is sunk into its edge. `lip`: height of that edge.
    While a button is pressed, its colours are swapped."""
    upper, lower = FACES[name]
    if name == 'disabled':
        return upper, lower, lip - 5
    return (lower, upper, lip - 3) if pressed else (upper, lower, 0)


def button(w, h, lip, rim, r, face, pressed=False):
    """`lip`: height of its cardboard edge. `rim`: width of its white rim. `r`: radius of its corners."""
    upper, lower, sunk = face_of(face, pressed, lip)
    outer = box(0, sunk, w, h - lip, r)
    inner = box(rim, rim + sunk, w - 2 * rim, h - lip - 2 * rim, r - rim * .6)
    art = cardboard(outer, lip - sunk) + cut(outer, 'paper') + cut(inner, upper)
    if lower:
        art += cut(below(inner, sunk + (h - lip) * (.72 if pressed else .6)), lower)
    return art


for size, w, h, lip, rim, r in (('large', 320, 152, 14, 10, 30),
                                ('medium', 240, 116, 11, 8, 24),
                                ('small', 176, 92, 9, 7, 20)):
    margins = (r + 10, r + lip + 6, r + 10, h - int((h - lip) * .5))
    for face in FACES:
        name = 'button_%s_%s' % (size, face)
        piece(name, w, h, button(w, h, lip, rim, r, face), margins)
        if face != 'disabled':
            piece(name + '_pressed', w, h, button(w, h, lip, rim, r, face, True), margins, lip - 3)


def low_part(x, y, r, dy, colour):
    """The part of a disc below its fold, which is `dy` below the middle."""
    dx = math.sqrt(r * r - dy * dy)
    return ('<path d="M%s %sA%s %s 0 0 0 %s %sZ" fill="%s"/>'
            % (num(x - dx), num(y + dy), num(r), num(r), num(x + dx), num(y + dy), ink(colour)))


def round_button(d, lip, rim, face, pressed=False):
    """`d`: its diameter. `lip`, `rim`: see `button`."""
    r = d / 2
    upper, lower, sunk = face_of(face, pressed, lip)
    y = r + sunk
    art = disc(r, r + lip, r, 'paper_dark') + disc(r, r + lip - 2, r, 'wood')
    art += disc(r, y + 3, r, 'paper_dark') + disc(r, y, r, 'paper')
    art += disc(r, y, r - rim, upper)
    if lower:
        art += low_part(r, y, r - rim, (r - rim) * (.5 if pressed else .3), lower)
    return art


for size, d, lip, rim in (('large', 128, 11, 9), ('small', 100, 9, 7)):
    for face in FACES:
        name = 'round_%s_%s' % (size, face)
        piece(name, d, d + lip, round_button(d, lip, rim, face))
        if face != 'disabled':
            piece(name + '_pressed', d, d + lip, round_button(d, lip, rim, face, True), sink=lip - 3)


def weapon_button(chosen):
    """Weapons have the colour `fire` already, so their buttons are light.
    Only the chosen one has a rim in that colour."""
    art = disc(64, 75, 64, 'paper_dark') + disc(64, 73, 64, 'wood') + disc(64, 67, 64, 'paper_dark')
    art += disc(64, 64, 64, 'paper')
    if chosen:
        art += disc(64, 64, 60, 'fire')
    return art + disc(64, 64, 50, 'sky3') + low_part(64, 64, 50, 16, 'sky4')


piece('weapon_button', 128, 139, weapon_button(False))
piece('weapon_button_now', 128, 139, weapon_button(True))


# ---------------------------------------------------------------- plates, tags, ribbons

def frame(x, y, w, h, r, thick, colour):
    """A printed frame on a sheet."""
    outer = box(x, y, w, h, r)
    inner = box(x + thick, y + thick, w - 2 * thick, h - 2 * thick, r - thick * .6)
    return '<path d="%s%s" fill="%s"/>' % (outline(outer), outline(inner[::-1]), ink(colour))


def filled(outer, inner, colour, fold):
    return cut(outer, 'paper') + cut(inner, colour) + cut(below(inner, fold), dark(colour))


def pointed(x, y, w, h, tip):
    """A label with a point at both ends."""
    return [(x + tip, y), (x + w - tip, y), (x + w, y + h / 2),
            (x + w - tip, y + h), (x + tip, y + h), (x, y + h / 2)]


piece('plate', 96, 80, cut(box(0, 0, 96, 80, 16), 'paper'), (22, 22, 22, 22))
piece('plate_print', 120, 96,
      cut(box(0, 0, 120, 96, 18), 'paper') + frame(9, 9, 102, 78, 12, 3, 'paper_dark'), (34, 34, 34, 34))
piece('plate_slate', 96, 72, filled(box(0, 0, 96, 72, 18), box(6, 6, 84, 60, 14), 'slate', 44),
      (24, 24, 24, 32))
piece('plate_pointed', 120, 56, cut(pointed(0, 0, 120, 56, 22), 'paper'), (34, 0, 34, 0))
piece('plate_slate_pointed', 120, 64,
      filled(pointed(0, 0, 120, 64, 25), pointed(10, 6, 100, 52, 21), 'slate', 40), (40, 0, 40, 0))
piece('well', 72, 72, cut(box(0, 0, 72, 72, 14), 'paper_dark'), (20, 20, 20, 20))
piece('well_slate', 72, 72, cut(box(0, 0, 72, 72, 14), 'slate_dark'), (20, 20, 20, 20))

tag = [(0, 26), (26, 0), (200, 0), (200, 150), (26, 150), (0, 124)]
inner = [(8, 29.3), (29.3, 8), (192, 8), (192, 142), (29.3, 142), (8, 120.7)]
piece('tag', 200, 150, cut(tag, 'plum') + cut(inner, 'paper') + disc(29, 75, 8, 'plum'), (48, 90, 20, 40))
piece('tag_gold', 200, 150, cut(tag, 'paper') + cut(inner, 'mustard') + disc(29, 75, 8, 'paper'),
      (48, 90, 20, 40))


def ribbon(colour):
    """A band whose ends are folded behind it, with a notch each."""
    w = 360
    tail = [(0, 24), (92, 24), (92, 112), (0, 112), (26, 68)]
    art = ''
    for side in (1, -1):
        def turned(points):
            return points if side > 0 else [(w - x, y) for x, y in points][::-1]
        art += cut(turned(tail), 'paper')
        art += cut(turned([(15, 32), (84, 32), (84, 104), (15, 104), (36, 68)]), dark(colour))
        art += cut(turned([(60, 88), (92, 88), (92, 112)]), 'ink')
    band = box(60, 0, w - 120, 88)
    return (art + cut(band, 'paper') + cut(box(60, 8, w - 120, 72), colour)
            + cut(box(60, 56, w - 120, 24), dark(colour)))


for name in ('mustard', 'plum', 'slate', 'fire', 'rose'):
    piece('ribbon_' + name, 360, 112, ribbon(name), (110, 0, 110, 0))


def pennant(colour, icon, left=True):
    """Says whose turn it is. It slides in from the left or right edge of the screen, point first."""
    outer = [(0, 0), (600, 0), (660, 70), (600, 140), (0, 140)]
    inner = [(0, 11), (595, 11), (646, 70), (595, 129), (0, 129)]
    art = cut(outer, 'paper') + cut(inner, colour) + cut(below(inner, 85), dark(colour)) + rivet(614, 70, 9)
    x = 82 if left else 578
    if not left:
        art = group(art, 660, 0, sx=-1, sy=1)
    art += disc(x, 70, 54, 'paper') + disc(x, 70, 46, 'slate') + low_part(x, 70, 46, 15, 'slate_dark')
    return art + group(shadowed(icon, 2, 3), x, 70, sx=.67)


piece('turn_player', 660, 140, pennant('mustard', glove()))
piece('turn_player_clockwork', 660, 140, pennant('mustard', clockwork()))
piece('turn_enemy', 660, 140, pennant('rose', clockwork(), left=False))
piece('turn_enemy_glove', 660, 140, pennant('rose', glove(), left=False))


def mark(colour):
    """Points to a fighter who is out of view."""
    def with_tip(rounded, *tip):
        """The box with its right side replaced. Its points begin at the top left corner and run clockwise."""
        return [rounded[0], *tip, *rounded[7:]]
    outer = with_tip(box(0, 0, 210, 132, 22), (170, 0), (216, 66), (170, 132))
    inner = with_tip(box(8, 8, 194, 116, 17), (165, 8), (205, 66), (165, 124))
    return cut(outer, 'paper') + cut(inner, colour) + cut(below(inner, 88), dark(colour))


piece('mark_player', 216, 132, mark('mustard'))
piece('mark_enemy', 216, 132, mark('rose'))

# ---------------------------------------------------------------- health and progress

BAR = 44  # height of a health bar; without stretching, its well is 450 wide


def torn(w, h, colour, rim=True):
    """A bar that was torn off at its right end."""
    end = [(w - 14 + (9 if i % 2 else 0), h * i / 6) for i in range(7)]
    strip = [(0, 0)] + end + [(0, h)]
    art = cut(moved(strip, 5), 'paper') if rim else ''
    return art + cut(strip, colour) + cut(below(strip, h * .56), dark(colour))


plate = [(0, 0), (560, 0), (540, 31), (560, 62), (0, 62)]
piece('health_plate', 560, 62, cut(plate, 'paper') + rivet(517, 30, 7), (20, 0, 70, 0))
piece('health_well', 60, BAR, cut(box(0, 0, 60, BAR), 'slate_dark'), (10, 0, 10, 0))
piece('health_fill', 90, BAR, torn(90, BAR, 'fire'), (20, 0, 30, 0))
piece('health_lost', 90, BAR, torn(90, BAR, 'rose', False), (20, 0, 30, 0))
piece('health_gain', 90, BAR, torn(90, BAR, 'gold', False), (20, 0, 30, 0))

piece('progress_well', 96, 40,
      cut(pointed(0, 0, 96, 40, 16), 'paper') + cut(pointed(9, 6, 78, 28, 12), 'slate_dark'), (30, 0, 30, 0))
piece('progress_fill', 60, 28,
      cut(pointed(0, 0, 60, 28, 12), 'mustard') + cut(below(pointed(0, 0, 60, 28, 12), 17), 'mustard_dark'),
      (16, 0, 16, 0))

r = 66
piece('portrait', 132, 132,
      disc(r, r, r, 'paper') + disc(r, r, r - 9, 'seam') + low_part(r, r, r - 9, 24, 'soil1'))
piece('portrait_lost', 132, 132,
      disc(r, r, r, 'paper_dark') + disc(r, r, r - 9, 'slate') + low_part(r, r, r - 9, 24, 'slate_dark'))
for name, colour in (('portrait_glow', 'fire'), ('portrait_glow_won', 'mustard')):
    piece(name, 168, 168,
          ''.join(cut(moved([(-11, -62), (0, -84), (11, -62)], 84, 84, i * 20), colour) for i in range(18))
          + disc(84, 84, 70, colour))

piece('pin_hole', 28, 28, disc(14, 14, 12, 'paper') + disc(14, 14, 7, 'slate_dark'))
piece('pin', 28, 28, disc(14, 14, 12, 'paper') + disc(14, 14, 9, 'gold') + disc(15, 15.5, 5, 'mustard_dark'))
piece('page_dot', 28, 28, disc(14, 14, 10, 'paper', .45))
piece('page_dot_now', 28, 28, disc(14, 14, 14, 'paper') + disc(14, 14, 8, 'mustard'))

# ---------------------------------------------------------------- switches, tabs, scroll marks

for name, colour in (('on', 'mustard'), ('off', 'slate')):
    piece('toggle_' + name, 176, 92,
          cut(box(0, 0, 176, 92, 30), 'slate_dark') + cut(box(7, 7, 162, 78, 26), colour)
          + cut(below(box(7, 7, 162, 78, 26), 56), dark(colour)))
piece('toggle_knob', 84, 92,
      disc(42, 49, 33, 'wood') + disc(42, 43, 33, 'paper') + disc(42, 43, 13, 'paper_dark')
      + disc(42, 45, 10, 'wood'))

for name, colour in (('tab_now', 'paper'), ('tab', 'paper_dark')):
    piece(name, 200, 84, cut([(0, 84), (16, 12), (34, 0), (166, 0), (184, 12), (200, 84)], colour),
          (50, 0, 50, 0))

piece('scroll_track', 20, 96, cut(box(0, 0, 20, 96, 8), 'slate_dark', opacity=.45), (0, 20, 0, 20))
piece('scroll_thumb', 20, 72, cut(box(2, 0, 16, 72, 7), 'paper'), (0, 20, 0, 20))

# ---------------------------------------------------------------- sheets, bubbles, threads

piece('thread', 4, 40, cut(box(1, 0, 2, 40), 'paper', opacity=.6), (0, 0, 0, 0))


def playbill(w, h):
    sheet_ = box(0, 0, w, h, 26)
    art = cut(sheet_, 'paper') + cut(below(sheet_, h * .6), 'paper_dark', opacity=.32)
    art += frame(18, 18, w - 36, h - 36, 20, 4, 'paper_dark')
    for x in (70, w - 70):  # the threads are tied here
        art += rivet(x, 20, 10)
    return art


piece('popup', 420, 360, playbill(420, 360), (110, 60, 110, 60))
piece('popup_flat', 8, 8, cut(box(0, 0, 8, 8), 'paper') + cut(box(0, 0, 8, 8), 'paper_dark', opacity=.32))

bubble = box(0, 0, 240, 150, 34)
piece('bubble', 240, 186, cut(bubble, 'paper') + cut([(54, 140), (104, 140), (40, 186)], 'paper'),
      (116, 40, 44, 90))


# ---------------------------------------------------------------- cards

def fighter_card(colour):
    """The card behind a fighter, with a dark strip for the name."""
    w, h = 300, 420
    art = cut(box(0, 0, w, h, 24), 'paper') + cut(box(11, 11, w - 22, h - 22, 18), colour)
    return art + cut(below(box(11, 11, w - 22, h - 22, 18), h - 110), dark(colour))


piece('card_player', 300, 420, fighter_card('sky5'), (40, 60, 40, 130))
piece('card_enemy', 300, 420, fighter_card('brick'), (40, 60, 40, 130))


for name, one, two in (('card_sun_player', 'sky4', 'sky3'), ('card_sun_enemy', 'rose_dark', 'rose')):
    piece(name, 300, 300,
          cut(ring(150, 150, 150, segments=17), one) + cut(ring(150, 150, 108, segments=15, turn=9), two))
piece('line', 96, 4, cut(box(0, 0, 96, 4), 'paper_dark'), (10, 0, 10, 0))


def ability_card(state):
    """`state`: front, back or locked. The middle of the card's image is at 180, 178."""
    w, h = 360, 520
    outer, inner = box(0, 0, w, h - 12, 30), box(14, 14, w - 28, h - 40, 22)
    art = cardboard(outer, 12) + cut(outer, 'paper')
    if state == 'back':
        return (art + cut(inner, 'paper_dark', opacity=.3) + frame(14, 14, w - 28, h - 40, 22, 5, 'mustard')
                + frame(26, 26, w - 52, h - 64, 16, 3, 'mustard_dark'))
    window = box(14, 14, w - 28, 330, 22)
    if state == 'locked':
        return (art + cut(inner, 'paper_dark') + cut(below(inner, 344), 'wood_dark')
                + cut(below(inner, 420), 'brick', opacity=.5))
    art += cut(inner, 'slate') + cut(below(inner, 420), 'slate_dark') + cut(window, 'sky6')
    for r, colour in ((164, 'sky5'), (128, 'sky4'), (92, 'sky3')):
        art += cut([(x, max(16, y)) for x, y in ring(180, 180, r, segments=19, turn=r)], colour)
    return art


piece('ability_card', 360, 520, ability_card('front'))
piece('ability_card_back', 360, 520, ability_card('back'))
piece('ability_card_locked', 360, 520, ability_card('locked'))
piece('ability_card_glow', 396, 552,
      cut(box(0, 0, 396, 552, 42), 'fire') + cut(below(box(0, 0, 396, 552, 42), 400), 'fire_dark'))

# colour, number of stars
RARITIES = {'common': ('hill3', 1), 'rare': ('sky6', 2), 'epic': ('plum', 3), 'legend': ('mustard_dark', 4)}
piece('hero_card_shade', 240, 280, cut(box(0, 0, 240, 270, 26), 'ink', opacity=.16))
for name, (colour, stars) in RARITIES.items():
    for state in ('', '_now'):
        w, h = 240, 280
        outer, inner = box(0, 0, w, h - 10, 26), box(10, 10, w - 20, h - 30, 20)
        art = cardboard(outer, 10) + cut(outer, 'paper') + cut(inner, colour)
        if name == 'legend':
            sun = 'gold' if state else 'mustard'
        else:
            sun = 'mustard' if state else dark(colour)
        art += cut(ring(w / 2, 118, 92, segments=17), sun, opacity=1 if state else .6)
        art += cut(below(inner, h - 74), 'fire' if state else 'slate_dark')
        art += ''.join(group(star('gold', 'mustard'), w / 2 + 34 * (i - (stars - 1) / 2), h - 46, sx=.32)
                       for i in range(stars))
        piece('hero_card_%s%s' % (name, state), w, h, art)
    tip = pointed(0, 0, 260, 72, 26)
    piece('rarity_' + name, 260, 72,
          cut(tip, 'paper') + cut(grown(tip, -7), colour) + cut(below(grown(tip, -7), 44), dark(colour))
          + ''.join(group(star('gold', 'mustard'), 130 + 40 * (i - (stars - 1) / 2), 36, sx=.38)
                    for i in range(stars)))

piece('slot', 132, 132,
      disc(66, 66, 66, 'paper') + disc(66, 66, 57, 'slate_dark')
      + ''.join(cut(moved([(-5, -45), (5, -45), (5, -39), (-5, -39)], 66, 66, a), 'seam')
                for a in range(0, 360, 24)))
piece('slot_full', 132, 132,
      disc(66, 66, 66, 'paper') + disc(66, 66, 57, 'mustard') + low_part(66, 66, 57, 18, 'mustard_dark'))

for state, colour, low in (('', 'slate', 'slate_dark'), ('_now', 'mustard', 'slate_dark'),
                           ('_taken', 'paper_dark', 'wood_dark')):
    inner = box(8, 8, 154, 174, 18)
    piece('day' + state, 170, 190,
          cut(box(0, 0, 170, 190, 24), 'paper') + cut(inner, colour) + cut(below(inner, 130), low))


# ---------------------------------------------------------------- gifts and the costume chest

def bow(colour, size):
    art = ''
    for s in (1, -1):
        loop = [(0, 0), (s * 12, -26), (s * 40, -30), (s * 46, -8), (s * 30, 4)]
        art += cut([(0, 0), (s * 34, 20), (s * 24, 26), (s * 18, 34)], dark(colour))
        art += cut(loop, colour if s > 0 else dark(colour))
        art += cut([(s * 14, -8), (s * 20, -18), (s * 34, -20), (s * 36, -9)], 'ink', opacity=.35)
    return group(art + cut(box(-10, -12, 20, 22, 5), colour), sx=size)


def gift(w, h, colour, sash, lid, bow_size, print_='', lid_print='', cover=None):
    """A box and its lid, which comes off: (art, art). The box stands on y 0.

    `sash`: colour of its ribbon. `lid`: height of the lid. `print_`, `lid_print`: patterns on the paper.
    `cover`: outline of the lid, if it isn't rectangular."""
    body, cover = box(-w / 2, -h, w, h), cover or box(-w / 2 - 9, -h - lid, w + 18, lid, 3)
    inside = cut(box(-w / 2 + 4, -h - 6, w - 8, 16), 'ink')
    wide = w * .16
    art = inside + cut(body, colour) + print_
    art += cut(half(body, (w * .14, 9), (w * .14, -999)), dark(colour), opacity=.85)
    art += cut(box(-wide / 2, -h, wide, h), sash) + cut(box(0, -h, wide / 2, h), dark(sash))
    art += cut(box(-w / 2, -h, w, 12), 'ink', opacity=.25)
    up = cut(cover, colour) + lid_print + cut(half(cover, (w * .14, 9), (w * .14, -999)), dark(colour))
    up += cut(box(-wide / 2, -h - lid, wide, lid), sash)
    up += cut(box(0, -h - lid, wide / 2, lid), dark(sash))
    up += group(bow(sash, bow_size), 0, -h - lid)
    return cut(grown(body, 5), 'paper') + art, cut(grown(cover, 5), 'paper') + up


def dots(x1, y1, x2, y2, step, r, colour, opacity=1):
    art = ''
    for j in range(int((y2 - y1) / (step * .6)) + 1):
        for i in range(int((x2 - x1) / step) + 1):
            x = x1 + step * i + (step / 2 if j % 2 else 0)
            if x <= x2:
                art += disc(x, y1 + step * .6 * j, r, colour, opacity)
    return art


def stripes(x1, y1, x2, y2, count, colour):
    step = (x2 - x1) / count
    return ''.join(cut(box(x1 + step * i, y1, step / 2, y2 - y1), colour) for i in range(count))


def eye_slot():
    """A slot, through which somebody looks out."""
    return (cut(box(-84, -104, 64, 34, 8), 'ink')
            + ''.join(disc(x, -87, 12, 'paper') + disc(x - 4, -85, 5.5, 'ink') for x in (-67, -38)))


def nose_hole():
    """A long nose that has pierced the paper."""
    hole_ = moved(burst(25, 15, 7), -62, -108)
    return (cut(hole_, 'paper') + cut(moved(burst(19, 11, 7), -62, -108), 'ink')
            + cut([(-66, -118), (-56, -97), (-120, -84), (-122, -94)], 'fair')
            + cut([(-58, -101), (-56, -97), (-120, -84), (-121, -89)], 'fair_dark'))


GIFTS = [
    gift(120, 92, 'wood', 'paper', 24, .7),
    gift(140, 116, 'sky4', 'mustard', 30, .9, dots(-60, -106, 62, -10, 28, 5, 'paper', .8)),
    gift(112, 168, 'rose', 'plum', 32, 1.0, stripes(-56, -168, 56, 0, 5, 'paper'),
         stripes(-65, -200, 65, -168, 5, 'paper')),
    gift(196, 104, 'plum', 'gold', 36, 1.1,
         cover=[(-107, -104), (-102, -132), (-84, -146), (84, -146), (102, -132), (107, -104)]),
    gift(170, 150, 'slate', 'rose', 34, 1.1,
         ''.join(group(star('gold', 'mustard'), x, y, t, .26)
                 for x, y, t in ((-58, -112, 10), (-30, -50, -12), (-66, -28, 20), (58, -70, 5)))),
    gift(184, 168, 'brick', 'gold', 38, 1.25, eye_slot()),
    gift(214, 184, 'mustard', 'plum', 44, 1.6, dots(-98, -176, 100, -10, 34, 6, 'gold') + nose_hole(),
         cover=[(-118, -184), (-118, -220), (-104, -230), (104, -230), (118, -220), (118, -184)]),
]
for i, (art, lid) in enumerate(GIFTS):
    art = group(art, name='box')
    piece('gift_%d' % (i + 1), 300, 300, group(art + group(lid, name='lid'), 150, 292))
    piece('gift_%d_open' % (i + 1), 300, 300, group(art, 150, 292))


def planks(points, rows):
    art = cut(points, 'wood') + cut(half(points, (40, 99), (40, -999)), 'wood_dark')
    for y in rows:
        gap = half(half(points, (-999, y), (999, y)), (999, y + 4), (-999, y + 4))
        art += cut(gap, 'plum', opacity=.35)
    return art


def straps(y1, y2, wide):
    art = ''
    for x in (-118, 90):
        art += cut(box(x, y1, wide, y2 - y1), 'mustard')
        art += cut(box(x + wide * .6, y1, wide * .4, y2 - y1), 'mustard_dark')
        art += rivet(x + wide / 2, y1 + 14, 5) + rivet(x + wide / 2, y2 - 14, 5)
    return art


# The parts of the costume chest. It was packed in a hurry.
CHEST = {
    'inside': (cut([(-150, -120), (150, -120), (140, -96), (-140, -96)], 'ink')
               + cut([(-146, -128), (146, -128), (150, -110), (-150, -110)], 'plum_dark')),
}
trunk = [(-150, -120), (150, -120), (142, 0), (-142, 0)]
sock = strip([(52, -128), (64, -104), (64, -70)], 24)
# labels from former tours
label_box = disc(0, 0, 27, 'paper') + disc(0, 0, 22, 'sky5') + group(star('gold', 'paper'), sx=.34)
label_lid = cut(box(-30, -19, 60, 38, 4), 'paper') + cut(box(-25, -14, 50, 28, 2), 'rose')
label_lid += group(heroes(), sx=.25)
CHEST['box'] = cut(grown(trunk, 5), 'paper') + planks(trunk, (-80, -40)) + straps(-120, 0, 28)
CHEST['box'] += group(label_box, -56, -54, -12)
CHEST['box'] += cut(box(-150, -122, 300, 14), 'ink', opacity=.25)
cover = [(-158, -168), (-132, -204), (-84, -222), (84, -222),
         (132, -204), (158, -168), (158, -116), (-158, -116)]
CHEST['lid'] = cut(grown(cover, 5), 'paper') + planks(cover, (-176, -146)) + straps(-214, -118, 28)
CHEST['lid'] += group(label_lid, -58, -176, 9) + cut(box(-158, -126, 316, 14), 'mustard_dark')
CHEST['lock'] = cut([(-30, -142), (30, -142), (34, -96), (0, -78), (-34, -96)], 'paper')
CHEST['lock'] += folded([(-23, -135), (23, -135), (26, -100), (0, -87), (-26, -100)], 'slate')
CHEST['lock'] += disc(0, -117, 7, 'gold') + cut([(-4, -116), (4, -116), (6, -100), (-6, -100)], 'gold')
CHEST['sock'] = cut(sock, 'paper') + ''.join(cut(box(52, y, 24, 10), 'plum') for y in (-106, -87))
CHEST['sock'] += cut([(51, -74), (77, -74), (94, -60), (90, -49), (51, -49)], 'plum')
CHEST['lid_open'] = cut(grown([(-166, -190), (-140, -236), (-88, -256), (88, -256),
                               (140, -236), (166, -190), (152, -124), (-152, -124)], 5), 'paper')
CHEST['lid_open'] += cut([(-152, -124), (-166, -190), (-140, -236), (-88, -256),
                          (88, -256), (140, -236), (166, -190), (152, -124)], 'wood_dark')
CHEST['lid_open'] += cut([(-140, -124), (-150, -186), (-128, -222), (-82, -240),
                          (82, -240), (128, -222), (150, -186), (140, -124)], 'plum')
CHEST['lid_open'] += cut([(0, -124), (0, -240), (82, -240),
                          (128, -222), (150, -186), (140, -124)], 'plum_dark')


def chest(*parts):
    return group(''.join(group(CHEST[p], name=p) for p in parts), 180, 272)


piece('chest', 360, 284, chest('inside', 'box', 'sock', 'lid', 'lock'))
piece('chest_open', 360, 284, chest('lid_open', 'inside', 'box'))
for part in ('box', 'lid', 'lid_open', 'inside', 'lock', 'sock'):
    piece('chest_' + part, 360, 284, chest(part))

# ---------------------------------------------------------------- the pointing hand of tutorials

HAND = cut([(-9, 70), (9, 70), (8, 190), (-8, 190)], 'wood')
HAND += cut([(1, 70), (9, 70), (8, 190), (1, 190)], 'wood_dark')
HAND += cut([(-34, 62), (34, 62), (38, 104), (-38, 104)], 'paper')
HAND += cut([(-30, 67), (30, 67), (33, 99), (-33, 99)], 'plum')
HAND += cut([(6, 67), (30, 67), (33, 99), (6, 99)], 'plum_dark')
palm = [(-14, -70), (8, -72), (12, -10), (34, -8), (40, 6), (38, 40), (28, 64), (-26, 64), (-34, 40),
        (-48, 16), (-40, 4), (-28, 8), (-16, 22)]
HAND += cut(grown(palm, 6), 'paper', 6) + cut(palm, 'fair', 6)
HAND += cut(half(palm, (14, 99), (2, -99)), 'fair_dark', 2)
HAND += ''.join(cut(box(x, 0, 3.4, 27), 'ruddy_dark') for x in (10, 23))
HAND += cut([(-10, -64), (4, -65), (5, -52), (-10, -51)], 'paper', 3)
piece('hand', 120, 280, group(HAND, 60, 84))

# The controller's cursor. Its tip is in the middle of the piece.
tip = [(0, 0), (64, 61), (42, 62), (51, 82), (27, 93), (18, 72), (0, 88)]
piece('pointer', 130, 188,
      group(cut(tip, 'paper') + folded(grown(tip, -6), 'fire', ((39, 87), (0, 0))), 65, 94))

# ---------------------------------------------------------------- cut-out words

for name, english, english_size, chinese, chinese_size, colour in (
        ('victory', 'VICTORY', 150, '满堂彩', 150, 'mustard'),
        ('defeat', 'DEFEAT', 150, '喝倒彩', 150, 'plum'),
        ('finish_him', SIGNS['finish_him'][0].upper(), 170, SIGNS['finish_him'][1], 170, 'fire'),
        ('finish_her', SIGNS['finish_her'][0].upper(), 170, SIGNS['finish_her'][1], 170, 'fire'),
        ('versus', 'VS', 190, '对决', 158, 'fire')):
    for text, size, more in ((english, english_size, ''), (chinese, chinese_size, '_chinese')):
        art, wide = word(text, colour, size, 11 if more else 9, 18 if more else 10,
                         rise=14 if len(text) > 2 else 0, tilt=3 if len(text) > 2 else 5)
        wide = round(wide / 2 + 34) * 2
        piece(name + more, wide, size + 70, group(art, wide / 2, size / 2 + 40))

# The game's name is on the curtain: when that opens, each half keeps its letters.
LOGO = dict(text='KESTREV', colour='mustard', size=230, edge=9, tilt=4, rise=22)
stuck = cut(box(-6, -6, 190, 12), 'plum') + cut(box(-6, 0, 190, 6), 'plum_dark')
stuck += cut([(146, 0), (160, -30), (206, -30), (190, 0)], 'fire')
stuck += cut([(146, 0), (160, 30), (206, 30), (190, 0)], 'fire_dark')
piece('logo_left', 1280, 360, group(word(**LOGO, only=slice(3))[0], 640, 200))
piece('logo_right', 1280, 360,
      group(word(**LOGO, only=slice(3, None))[0], 640, 200)
      + cut([(1106 + x, 172 + y) for x, y in burst(17, 9, 6)], 'ink')
      + group(shadowed(stuck, -5, 9), 1108, 171, -38))


# ---------------------------------------------------------------- the theatre

def scallops(x, y, w, count, deep, colour):
    step, art = w / count, ''
    for i in range(count):
        edge = arc(x + step * (i + .5), y, step / 2, deep, 180, 0, 8)
        flap = [(x + step * i, y)] + edge + [(x + step * (i + 1), y)]
        art += cut(moved(flap, 0, 7), 'mustard') + cut(flap, colour)
        art += cut(half(flap, (x + step * (i + .5), 999), (x + step * (i + .5), -999)), dark(colour))
    return art


def folds(x1, x2, top, bottom, y1, y2, count, colour):
    """A curtain with folds. `top`, `bottom`: how far it reaches there from x1 towards x2, from 0 to 1."""
    art = ''
    for i in range(count):
        a, b = i / count, (i + 1) / count
        for k, tone in ((a, colour), ((a + b) / 2, dark(colour))):
            k2 = k + .5 / count
            art += cut([(x1 + (x2 - x1) * top * k, y1), (x1 + (x2 - x1) * top * k2, y1),
                        (x1 + (x2 - x1) * bottom * k2, y2), (x1 + (x2 - x1) * bottom * k, y2)], tone)
    return art


def theatre(w, h, left, top, right, bottom):
    """The front of a toy theatre. Its opening shows one of the campaign's worlds.
    `left`, `top`, `right`, `bottom`: width of the frame around the opening."""
    wide = w - left - right
    outer = [(0, top - 20), (14, top - 42), (w * .3, top - 50), (w * .36, 6), (w * .64, 6),
             (w * .7, top - 50), (w - 14, top - 42), (w, top - 20), (w, h - 30), (0, h - 30)]
    hole_ = box(left, top, wide, h - top - bottom)
    inner = grown(outer, -9)
    base = half(outer, (-99, h - 60), (9999, h - 60))
    art = cut(lowered(base, 26), 'paper_dark') + cut(lowered(base, 22), 'wood')
    art += cut(lowered(base, 5), 'paper_dark')
    art += holed(outer, [hole_], 'paper') + holed(inner, [grown(hole_, 9)], 'plum')
    art += holed(grown(hole_, 9), [hole_], 'mustard')
    low = box(9, h - bottom + 9, w - 18, bottom - 48)
    art += cut(low, 'plum_dark') + cut(box(9, h - bottom + 9, w - 18, 10), 'ink', opacity=.3)
    for i in range(8):  # footlights
        x = left + wide * (i + .5) / 8
        if abs(x - w / 2) > 130:
            shell = arc(x, h - bottom + 14, 26, 28, 180, 360, 6)
            art += cut(grown(shell, 4), 'plum_dark') + cut(shell, 'gold')
            art += cut(half(shell, (x, 999), (x, -999)), 'mustard')
    art += folds(left, left + wide, .075, .05, top, h - bottom, 3, 'rose')
    art += folds(w - right, w - right - wide, .075, .05, top, h - bottom, 3, 'rose')
    art += scallops(left, top, wide, 11, 40, 'rose')
    art += group(star('gold', 'mustard'), w / 2, top * .5 - 2, sx=top * .0072)
    return art + rivet(40, top + 4, 9) + rivet(w - 40, top + 4, 9)


piece('world_frame', 1140, 700, theatre(1140, 700, 66, 104, 66, 116))
piece('world_curtain', 1008, 480,
      folds(0, 1008, .52, .52, 0, 480, 9, 'rose') + folds(1008, 0, .52, .52, 0, 480, 9, 'rose')
      + cut(box(0, 452, 1008, 28), 'mustard') + cut(box(0, 467, 1008, 13), 'mustard_dark'))
piece('curtain', 1280, 1080,
      folds(0, 1280, 1, 1, 0, 1080, 12, 'plum') + cut(box(0, 1000, 1280, 80), 'mustard')
      + cut(box(0, 1040, 1280, 40), 'mustard_dark'),
      (0, 0, 0, 90))
piece('pelmet', 1280, 150,
      cut(box(0, 0, 1280, 84), 'plum') + cut(box(0, 60, 1280, 24), 'plum_dark')
      + scallops(0, 84, 1280, 16, 56, 'plum'))


def spectator(x, kind, size, colour):
    """A spectator, seen from behind."""
    r = 30 * size
    shoulders = [(x - r * 1.7, 0), (x - r * 1.4, -r * .8), (x - r * .5, -r * 1.15),
                 (x + r * .5, -r * 1.15), (x + r * 1.4, -r * .8), (x + r * 1.7, 0)]
    y = -r * 1.9
    art = cut(shoulders, colour) + disc(x, y, r, colour)
    more = {'hat': [(x - r * 1.3, y - r * .5), (x - r * .8, y - r * .6), (x - r * .7, y - r * 1.9),
                    (x + r * .7, y - r * 1.9), (x + r * .8, y - r * .6), (x + r * 1.3, y - r * .5),
                    (x + r * 1.3, y - r * .25), (x - r * 1.3, y - r * .25)],
            'bun': ring(x, y - r * 1.1, r * .55, segments=8),
            'ears': [(x - r * 1.1, y - r * 1.5), (x - r * .2, y - r * .8), (x + r * .2, y - r * .8),
                     (x + r * 1.1, y - r * 1.5), (x + r * .9, y), (x - r * .9, y)],
            'cone': [(x - r * .7, y - r * .6), (x, y - r * 2.4), (x + r * .7, y - r * .6)]}.get(kind)
    if kind == 'arms':
        for s in (1, -1):
            arm = [(x + s * r * 1.3, -r * .5), (x + s * r * 1.9, -r * 2), (x + s * r * 1.7, -r * 3.4)]
            art += cut(strip(arm, r * .5), colour)
            art += disc(x + s * r * 1.7, -r * 3.5, r * .42, colour)
    return art + (cut(more, colour) if more else '')


AUDIENCE = ((40, 'bun', 1), (150, 'hat', 1.1), (268, 'arms', .9), (380, '', 1.05), (478, 'cone', .85),
            (590, 'ears', 1), (704, 'hat', .9), (812, 'arms', 1.05), (930, 'bun', 1.1), (1040, '', .9),
            (1140, 'cone', 1), (1236, 'ears', .9))
piece('audience', 1280, 170,
      group(''.join(spectator(x, kind, size, 'ink') for x, kind, size in AUDIENCE), 0, 170))


# ---------------------------------------------------------------- badges: small discs on corners of pieces

def badge(r, colour, art, size):
    return disc(r, r, r, 'paper') + disc(r, r, r * .81, colour) + group(art, r, r, sx=size)


exclamation = cut([(-7, -24), (7, -24), (4, 6), (-4, 6)], 'paper') + disc(0, 17, 7, 'paper')
piece('badge_alert', 52, 52, badge(26, 'fire', exclamation, .72))
piece('badge_video', 60, 60, badge(30, 'plum', video(), .38))
piece('badge_check', 64, 64, badge(32, 'sky5', check(), .38))
piece('badge_lost', 64, 64, badge(32, 'fire', close(), .36))
dead = cut(ring(0, -10, 42, 36, 12), 'paper') + cut(box(-24, 14, 48, 28), 'paper')
dead += disc(-16, -6, 11, 'ink') + disc(16, -6, 11, 'ink') + cut([(0, 6), (7, 18), (-7, 18)], 'ink')
dead += ''.join(cut(box(x, 28, 4, 14), 'ink') for x in (-12, -2, 8))
piece('badge_dead', 64, 64, badge(32, 'fire', dead, .5))
piece('badge_chosen', 84, 84, badge(42, 'fire', check(), .5))
piece('badge_lock', 132, 132, badge(66, 'slate', lock(), .8))
piece('badge_lock_large', 200, 200, badge(100, 'slate', lock(), 1.2))
piece('ability_disc', 66, 66,
      disc(33, 33, 33, 'paper') + disc(33, 33, 28, 'slate') + low_part(33, 33, 28, 9, 'slate_dark'))


def crossed():
    bar = [(-62, -13), (62, -13), (62, 13), (-62, 13)]
    return (''.join(cut(moved(grown(bar, 7), turn=t), 'paper') for t in (45, -45))
            + cut(moved(bar, turn=45), 'fire') + cut(moved(bar, turn=-45), 'fire_dark'))


piece('crossed', 130, 130, group(crossed(), 65, 65))


def tomato():
    """A tomato, thrown from the gallery."""
    blot = [(-46, -8), (-62, -30), (-36, -28), (-30, -52), (-8, -38), (12, -60), (22, -34), (52, -40),
            (42, -14), (68, 0), (44, 10), (46, 34), (30, 26), (26, 74), (16, 76), (12, 32), (-4, 40),
            (-10, 62), (-20, 60), (-22, 30), (-50, 30), (-40, 10)]
    art = cut(blot, 'fire', 8) + cut(below(blot, 8), 'fire_dark', 3)
    art += disc(-66, -48, 7, 'fire') + disc(70, -26, 6, 'fire') + disc(58, 46, 8, 'fire_dark')
    leaf = [p for i in range(5) for p in moved([(0, -22), (5, -6)], -4, -12, 72 * i)]
    return (art + cut(moved(leaf, -1, 3), 'ink', opacity=.3) + cut(leaf, 'hill3')
            + cut([(-7, -14), (-1, -14), (4, -34), (-2, -35)], 'tree'))


piece('tomato', 150, 144, group(tomato(), 74, 64))

# ---------------------------------------------------------------- cut-out digits, for numbers that change

for sign_, name in [(c, c) for c in '0123456789'] + [('+', 'plus'), ('-', 'minus'), ('x', 'times')]:
    art, wide = word(sign_, 'mustard', 100, 8, tilt=0)
    piece('digit_' + name, round(wide) + 10, 124, group(art, round(wide) / 2 + 5, 62))

# ---------------------------------------------------------------- a drop-down list, and a hole in the dark

piece('selector', 200, 88,
      cardboard(box(0, 0, 200, 80, 18), 8) + cut(box(0, 0, 200, 80, 18), 'paper')
      + cut(box(7, 7, 186, 66, 13), 'slate') + cut(below(box(7, 7, 186, 66, 13), 50), 'slate_dark'),
      (30, 0, 100, 0))
piece('selector_list', 200, 200,
      cut(box(0, 0, 200, 200, 18), 'paper') + cut(box(7, 7, 186, 186, 13), 'slate_dark'), (30, 30, 30, 30))
piece('selector_now', 120, 64,
      cut(box(0, 0, 120, 64, 10), 'fire') + cut(below(box(0, 0, 120, 64, 10), 40), 'fire_dark'),
      (20, 0, 20, 0))

IRIS = 6400  # wide enough for a hole anywhere on any screen
hole_, rim_ = ([(IRIS / 2 + x, IRIS / 2 + y) for x, y in ring(0, 0, r, r, 17)] for r in (100, 104))
piece('iris', IRIS, IRIS,
      '<path d="%s%s" fill="%s" opacity="0.7"/>'
      % (outline(box(0, 0, IRIS, IRIS)), outline(hole_[::-1]), ink('ink'))
      + '<path d="%s%s" fill="%s"/>' % (outline(rim_), outline(hole_[::-1]), ink('paper')))


def window_in_the_dark(w, h):
    """The dark with a rectangular hole, `w` x `h`, for buttons and cards.
    Layouts stretch the piece to the size of the hole that they need, plus IRIS."""
    inner, rim = box(IRIS / 2, IRIS / 2, w, h, 44), box(IRIS / 2 - 6, IRIS / 2 - 6, w + 12, h + 12, 50)
    return ('<path d="%s%s" fill="%s" opacity="0.7"/>'
            % (outline(box(0, 0, IRIS + w, IRIS + h)), outline(inner[::-1]), ink('ink'))
            + '<path d="%s%s" fill="%s"/>' % (outline(rim), outline(inner[::-1]), ink('paper')))


piece('iris_box', IRIS + 120, IRIS + 120, window_in_the_dark(120, 120), (IRIS // 2 + 54,) * 4)

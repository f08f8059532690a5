"""Draws the large pieces: backgrounds, images on popups, and the barker behind the edge of a sheet."""
import barker
from barker import barker_rig
from pictures import *

piece('dim', 8, 8, cut(box(0, 0, 8, 8), 'ink', opacity=.62))


def night(w, y=470, near=200, step=170):
    return group(backdrop(w, 'night', w / 2, y, near, step), -w / 2, -540)


def spotlight(x, top, bottom, narrow, wide, strength=.16, deep=.17):
    """A cone of light, and the bright spot where it meets the floor.
    `narrow`, `wide`: half the width of the cone at both ends. `deep`: height / width of the spot."""
    art = ''
    for k in (1, .72):
        art += cut([(x - narrow * k, top), (x + narrow * k, top),
                    (x + wide * k, bottom), (x - wide * k, bottom)], 'sky1', opacity=strength)
    return art + ('<ellipse cx="%s" cy="%s" rx="%s" ry="%s" fill="%s" opacity="0.5"/>'
                  % (num(x), num(bottom), num(wide), num(wide * deep), ink('sky2')))


def boards(w, top):
    """The floor of the stage. Its planks lead away from the viewer."""
    art = ('<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>'
           % (num(-w / 2), num(top), num(w), num(580 - top), ink('slate_dark')))
    art += ('<rect x="%s" y="%s" width="%s" height="8" fill="%s"/>'
            % (num(-w / 2), num(top), num(w), ink('seam')))
    for i in range(-14, 15):
        a, b = i * 96, i * 170
        art += cut([(a, top + 8), (a + 48, top + 8), (b + 85, 540), (b, 540)], 'slate', opacity=.55)
    return art


def rays():
    """Rays of light from an open box."""
    return ''.join(cut([(0, 0), polar(1600, a), polar(1600, a + 8)], 'sky1', opacity=.15)
                   for a in range(-178, 0, 16))


WIDEST = 2520


def back(name, art):
    """Adds a background for the widest screen. `art` has its middle at 0,0."""
    piece('back_' + name, WIDEST, 1080, group(art, WIDEST / 2, 540))


back('room', night(WIDEST, 520, 240, 170) + boards(WIDEST, 420))


# ---------------------------------------------------------------- backgrounds

back('menu',
     group(backdrop(WIDEST, 'day', WIDEST / 2, 500, 160, 150)
           + halftone(WIDEST / 2, 500, 620, 860, 'sky4', .4), -WIDEST / 2, -540))


def world(name, height):
    """One of the campaign's worlds. `name`: of its location. `height`: units of it that are shown."""
    return Piece(1010, 484, postcard(name, height * 189 / 484, height, 1010, 484))


for i, (name, height) in enumerate((('Village', 640), ('Tropico', 640), ('Cemetry', 640), ('Swamps', 680),
                                    ('City', 640), ('Camp', 640), ('Desert', 640), ('Winter', 640),
                                    ('Volcano', 720), ('Space', 720), ('Brooklyn', 640))):
    LAZY_PIECES['world_%d' % (i + 1)] = functools.partial(world, name, height)

back('start',
     night(WIDEST, 420, 240, 190) + boards(WIDEST, 120)
     + ''.join(spotlight(x, -540, 222, 70, 215 if x else 250, .12 if x else .2) for x in (-580, 0, 580)))


def torn_edge(w, side):
    """One of two sheets that meet at a torn edge."""
    zig = [(130 - 260 * i / 12 + (22 if i % 2 else -16) + 9 * math.sin(i * 2.1), -560 + 1120 * i / 12)
           for i in range(13)]
    far = side * (w / 2 + 10)
    return [(far, -560)] + zig + [(far, 560)] if side > 0 else zig + [(far, 560), (far, -560)]


def clash(w):
    art = ''
    for side, light, low in ((1, 'plum', 'plum_dark'), (-1, 'mustard', 'mustard_dark')):
        half_ = torn_edge(w, side)
        if side < 0:
            art += cut(moved(half_, 16), 'ink', opacity=.3) + cut(moved(half_, 9), 'paper')
        art += cut(half_, light)
        for i in range(1, 8):  # rays
            a, b = (polar(1700, -90 + side * (22 * i + d)) for d in (-3, 8))
            art += cut([(0, 0), a, b], low, opacity=.35)
    return art


CLASH = WIDEST + 2 * 165  # wider than the screen: with several opponents, the sheets meet beside the middle
piece('back_clash', CLASH, 1080, group(clash(CLASH), CLASH / 2, 540))
back('abilities', night(WIDEST) + boards(WIDEST, 300) + spotlight(0, -540, 350, 90, 300, .14))
back('heroes',
     group(backdrop(WIDEST, 'day', WIDEST / 2 - 440, 380, 190, 170)
           + halftone(WIDEST / 2 - 440, 380, 200, 360, 'sky1', .7), -WIDEST / 2, -540)
     + boards(WIDEST, 90) + spotlight(-440, -540, 134, 90, 250, .12))
GIFT_ROOM = night(WIDEST, 680, 230, 160) + boards(WIDEST, 250) + spotlight(0, -540, 312, 110, 330, .17)
back('gift', GIFT_ROOM)
back('gift_open', GIFT_ROOM + group(rays(), 0, 100))


def peeking():
    """Otto looks out between the curtains. He can't wait."""
    left = [(-4, -190), (-64, 50), (-118, 290), (-210, 540)]
    right = [(4, -190), (68, 50), (126, 290), (222, 540)]
    art = cut(left + right[::-1], 'sky7') + cut(ring(-4, 200, 96, 104, 15), 'sky6')
    art += cut(ring(-4, 200, 66, 72, 13), 'sky5')
    otto = posed('RobinHood', 1.78, 'wide', 'grin', head=-4,
                 arm_r=-66, forearm_r=-16, arm_l=116, forearm_l=30)
    art += group(otto, -6, 500)
    for side, edge in ((-1, left), (1, right)):
        hem = [(x + side * (10 + 26 * i), y) for i, (x, y) in enumerate(edge)]
        shade = [(x + side * (14 + 40 * i), y) for i, (x, y) in enumerate(edge)]
        art += cut(edge + hem[::-1], 'brick') + cut(hem + shade[::-1], 'ink', opacity=.25)
    return art


def first_curtain():
    art = group(PIECES['curtain'].art, 0, -540) + group(PIECES['curtain'].art, 0, -540, sx=-1, sy=1)
    art += peeking()
    art += ''.join(shadowed(group(PIECES['pelmet'].art, x, -540), 0, 8)
                   + group(PIECES['audience'].art, x, 370)
                   for x in (-1280, 0))
    return art + shadowed(group(PIECES['logo_left'].art + PIECES['logo_right'].art, -640, -390), 0, 9)


piece('loader', WIDEST, 1080, group(first_curtain(), WIDEST / 2, 540))
back('side_show',
     group(backdrop(WIDEST, 'day', WIDEST / 2, 600, 210, 170), -WIDEST / 2, -540)
     + halftone(0, 60, 230, 420, 'sky1', .8) + boards(WIDEST, 205) + spotlight(-430, -540, 300, 110, 330, .16)
     + ''.join(group(PIECES['audience'].art, x, 370) for x in (-1280, 0))
     + ''.join(group(thing('props/' + name, size, turn), x, y)
               for name, size, turn, x, y in (('ZombieBuilderHat', 110, 40, -640, 290),
                                              ('ZombieConstableHat', 104, -160, -290, 292),
                                              ('ZombieSchoolgirlHat', 96, 12, -345, 312))))


# ---------------------------------------------------------------- images on popups

def switch(face, sign_, y):
    return PIECES['round_large_' + face].art + group(sign_, 64, y, sx=.8)


for name in ('music', 'sound', 'vibration'):
    sign_on = reprinted(ICONS[name](), paper='slate', paper_dark='slate_dark', slate_dark='mustard')
    sign_off = reprinted(crossed_out(ICONS[name]),
                         paper='wood_dark', paper_dark='wood_dark', slate_dark='paper_dark')
    piece('switch_%sOn' % name, 128, 139, switch('mustard', sign_on, 58))
    piece('switch_%sOn_pressed' % name, 128, 139, switch('mustard_pressed', sign_on, 66))
    piece('switch_%sOff' % name, 128, 139, switch('disabled', sign_off, 66))


def curtain_call(win):
    art = group(backdrop(WIDEST, 'day' if win else 'dusk', WIDEST / 2, 600, 210 if win else 330, 170),
                -WIDEST / 2, -540)
    if win:
        art += group(halftone(0, 60, 230, 420, 'sky1', .8))
    # There is light behind the fighter's legs, too, as most trousers are as dark as the floor.
    art += boards(WIDEST, 205) + spotlight(0, -540, 232, 120, 330, .16 if win else .1)
    art += spotlight(520, -540, 290, 60, 245, .08, .32)
    return art + ''.join(group(PIECES['audience'].art, x, 370) for x in (-1280, 0))


back('won', curtain_call(True))
back('lost', curtain_call(False))
back('chest', night(WIDEST, 560, 210, 170) + boards(WIDEST, 300))
piece('rays', 3200, 3200, group(rays(), 1600, 1600))
FLOOR = 112  # of the little stage; y below its middle
GREEN, RED = ('sky6', 'sky5', 'sky4', 'sky3'), ('plum', 'brick', 'rose_dark', 'rose')


def little_stage(inks):
    """The stage on a popup, 780 x 290."""
    x, y = 384, 139

    def clipped(points):
        return [(max(-x, min(x, px)), max(-y, min(FLOOR, py))) for px, py in points]
    art = cut(box(-390, -145, 780, 290, 22), 'paper_dark') + cut(box(-x, -y, 2 * x, 2 * y, 18), inks[0])
    for r, colour, turn in ((236, inks[1], 0), (170, inks[2], 8), (104, inks[3], 3)):
        art += cut(clipped(ring(0, 30, r * 1.12, r, 19, turn)), colour)
    art += cut(half(box(-x, -y, 2 * x, 2 * y, 18), (-999, FLOOR - 16), (999, FLOOR - 16)), 'slate')
    art += cut(box(-x, FLOOR - 16, 2 * x, 5), 'seam')
    for i in range(-5, 5):
        plank = [(i * 62, FLOOR - 11), (i * 62 + 30, FLOOR - 11), (i * 74 + 36, y), (i * 74, y)]
        art += cut(plank, 'slate_dark', opacity=.6)
    return art


def on_floor(art, x, radius=70):
    """Adds the shadow on the floor of the little stage. `radius`: half its width."""
    return ('<ellipse cx="%s" cy="%s" rx="%s" ry="9" fill="%s" opacity="0.35"/>'
            % (num(x - 4), FLOOR + 3, num(radius), ink('ink')) + art)


def tin(x):
    """One end of a tin-can telephone."""
    can = [(-34, -44), (34, -44), (34, 44), (-34, 44)]
    art = cut(grown(can, 4), 'paper') + folded(can, 'mustard', ((8, 99), (8, -99)))
    art += cut(box(-34, -20, 68, 40), 'fire') + cut(box(8, -20, 26, 40), 'fire_dark')
    art += group(star('paper', 'paper_dark'), -2, 0, sx=.3)
    art += cut(box(-37, -47, 74, 7), 'paper') + cut(box(-37, 40, 74, 7), 'paper')
    return group(shadowed(art), x, FLOOR - 50)


def no_line():
    return (tin(-250) + tin(250)
            + cut(strip([(-212, 60), (-150, -6), (-96, -30), (-48, -8), (-30, 40)], 6), 'paper')
            + cut(strip([(212, 60), (160, 4), (100, -34), (60, -20), (40, 20)], 6), 'paper')
            + group(shadowed(scissors()), 4, 2, 0, 3.4))


def missed_cue():
    """The barker has missed his cue: only his board is in the spotlight."""
    light = ''
    for k in (1, .7):
        light += cut([(-40 * k, -139), (40 * k, -139), (150 * k, FLOOR + 4), (-150 * k, FLOOR + 4)], 'sky1',
                     opacity=.4)
    light += '<ellipse cx="0" cy="%s" rx="156" ry="16" fill="%s"/>' % (FLOOR + 4, ink('sky2'))
    parts = barker_rig.skins['announcer']
    return (light + group(shadowed(parts['body_promo']), -10, 62, -5, 1.4)
            + group(shadowed(parts['hat_promo']), 2, 34, -5, 1.4)
            + group(shadowed(barker.megaphone()), 104, FLOOR - 24, 160, 1.2))


def cut_off():
    """Somebody has let go of the other puppet's threads."""
    cross = cut(grown(box(-92, -9, 184, 18), 5), 'paper') + cut(box(-92, -9, 184, 18), 'wood')
    cross += cut(grown(box(-9, -40, 18, 80), 5), 'paper') + cut(box(-9, -40, 18, 80), 'wood')
    cross += cut(box(0, -40, 9, 80), 'wood_dark')
    strings = ''.join(cut(strip([(x, 0), (x + bend, 44), (x - bend, 80 + d)], 4), 'paper')
                      for x, bend, d in ((-82, 6, 0), (0, -5, 14), (82, 6, -10)))
    victim = group(acting('PostmanPell', 'default', 0, 1.1, expression='ko'), 116, FLOOR - 24, -90)
    return group(strings + group(shadowed(cross), 0, 0, -4), 0, -84) + on_floor(victim, 0, 130)


def forgotten():
    """The sock doesn't know its lines."""
    talk = [(-94, -44), (94, -44), (106, -30), (106, 32), (94, 46), (-20, 46), (-74, 80), (-58, 46),
            (-94, 46), (-106, 32), (-106, -30)]
    bubble_ = shadowed(cut(talk, 'paper')) + ''.join(disc(x, 1, 12, 'slate') for x in (-46, 0, 46))
    return group(sock_rig.frame('scared', .7), -96, FLOOR - 22, sx=1.3) + group(bubble_, 130, -62)


def walks_off():
    door = thing('weapons/Door', 236, -90)
    art = on_floor(group(shadowed(door), 150, FLOOR - 114), 150)
    art += on_floor(group(acting('RobinHood', 'fire', .5, .98), -80, FLOOR), -80, 54)
    for i in range(3):
        art += cut(strip([(-260 - 10 * i, 30 * i), (-196 - 10 * i, 30 * i)], 7), 'paper')
    return art


def cup_walks():
    """The trophy has grown legs, and leaves."""
    legs_ = ''
    for hip, foot in ((-26, -34), (16, 40)):
        legs_ += cut(strip([(hip, 50), (hip + 6, 78), (foot, 100)], 10), 'plum')
        legs_ += cut([(foot - 6, 94), (foot + 24, 102), (foot + 24, 111), (foot - 8, 111)], 'ink')
    art = on_floor(group(legs_ + shadowed(group(trophy(), 0, -26, 0, 1.9)), 40, 0, 5), 50)
    for i in range(3):
        art += cut(strip([(-190 + 10 * i, -50 + 40 * i), (-110 + 10 * i, -50 + 40 * i)], 7), 'paper')
    return art


def company(*people):
    """Several fighters: (x, fighter, animation, time, scale) or, for one who looks to the left, (…, True)."""
    return ''.join(on_floor(group(acting(who, clip, t, k, *more), x, FLOOR), x, 46 * k)
                   for x, who, clip, t, k, *more in people)


def safe_target():
    """The arrow has missed the target, and sticks in the floor."""
    target = bullseye('slate') + eyes('open', (-12, -10, 11), (11, -11, 9.5), look=(-.7, .6), lid=.35)
    target += mouth('smirk', -2, 26, 1.1)
    return (on_floor(group(shadowed(target), 76, FLOOR - 84, 0, 1.9), 76, 60)
            + group(shadowed(flying_arrow(132)), -96, FLOOR - 44, 62))


POPUP_IMAGES = dict(
    no_internet=(RED, no_line),
    no_video=(RED, missed_cue),
    opponent_offline=(RED, cut_off),
    error=(RED, forgotten),
    leaving_battle=(GREEN, walks_off),
    leaving_tournament=(GREEN, cup_walks),
    whats_new=(GREEN, lambda: company((-210, 'Pirouetta', 'select_main_1', .8, 1.04),
                                      (210, 'Zib', 'select_main_2', .9, 1.04, True),
                                      (0, 'Neonard', 'winning_2', .8, 1))),
    consent=(GREEN, lambda: company((-150, 'Inka', 'select_main_1', .6, 1.04)) + diary()),
    second_chance=(GREEN, safe_target))


def diary():
    page = [(-70, -60), (70, -60), (70, 60), (-70, 60)]
    art = cut(moved(grown(page, 10), 0, 4, -4), 'plum') + cut(moved(page, 0, 0, -4), 'paper')
    art += ''.join(cut(moved(box(-54, y, width, 7), turn=-4), 'wood_dark')
                   for y, width in ((-40, 100), (-20, 108), (0, 76), (20, 100), (40, 40)))
    return group(shadowed(art), 110, -20, 0, 1.3)


piece('picture', 780, 290, group(little_stage(GREEN), 390, 145))
for name, (sky, draw_) in POPUP_IMAGES.items():
    piece('picture_' + name, 780, 290, group(little_stage(sky) + draw_(), 390, 145))
back('advert', night(WIDEST, 520, 240, 170) + boards(WIDEST, 330) + spotlight(-380, -540, 400, 100, 330, .15))
piece('advert_barker', 560, 660, group(barker_rig.frame('sleep', .7), 280, 640, 0, 3))
piece('advert_clock', 130, 130, group(clock_rig.frame('ring', 0), 65, 68))


# ---------------------------------------------------------------- the barker behind his sheet

def barker_head():
    """His head and hat, above the edge of the sheet."""
    parts = barker_rig.skins['announcer']
    whole = parts['head_promo'] + parts['glasses_promo'] + parts['hat_promo']
    return group(shadow(whole, -1, 2) + whole, -14, 66, 0, 1.42)


def barker_hands():
    hand = cut(grown(box(-24, -13, 48, 32, 9), 3), 'paper') + cut(box(-24, -13, 48, 32, 9), 'ruddy')
    hand += ''.join(cut(box(i, -10, 2.4, 28), 'ruddy_dark') for i in (-9, 4, 16))
    return group(shadowed(hand), -92, 0) + group(shadowed(hand), 96, 0)


piece('barker_head', 200, 200, group(barker_head(), 100, 100))
piece('barker_hands', 260, 60, group(barker_hands(), 130, 24))
piece('pull', 180, 92, ''.join(disc(180 - 21 * i, 10 * i, 4 + i, 'paper') for i in range(1, 9)))

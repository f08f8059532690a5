"""More props for the final gags of finishing scenes: see LastWords.py."""
from prop_parts import *
from things import steer


def GolfClub():
    """A golf club in the hands of a giant, which are at 0,0.
    The sleeve comes from above. The club's head is 240 lower, and strikes to either side."""
    sleeve = [(-30, -40), (30, -40), (52, -700), (-52, -700)]
    art = cut(strip([(0, -8), (0, 226)], 9, 6), 'slate') + cut(strip([(0, -30), (0, 34)], 13, 11), 'plum')
    art += sheet([(-38, 214), (-16, 206), (34, 206), (42, 224), (38, 244), (-38, 244)], 'fire', along(228), 2)
    art += cut(box(-30, 214, 28, 220), 'paper')
    art += sheet(sleeve, 'mustard', ((4, 99), (8, -999)), 1)
    art += ''.join(cut([(x, y - 34), (x + 15, y), (x, y + 34), (x - 15, y)],
                       'plum' if (i + k) % 2 else 'rose')
                   for i, y in enumerate(range(-90, -690, -68)) for k, x in enumerate((-16, 16)))
    art += cut(box(-33, -50, 33, -34), 'paper', 2)
    for y, side in ((-14, 1), (10, -1)):  # both gloves
        art += sheet(ring(0, y, 22, 17, 10), 'paper', ((6, 99), (9, -199)), 2, shade='paper_dark')
        art += ''.join(cut(box(-16 * side, y + d, 2 * side, y + d + 2), 'paper_dark') for d in (-7, -1, 5))
    return Prop().add('club', art)


def Parasol():
    """It stands on its foot. The `cloth` stops what falls on it.
    When the cloth has burnt, only the `ribs` are left."""
    p = Prop()
    pole = cut(box(-5, -344, 5, 0), 'wood') + cut(box(0, -344, 5, 0), 'wood_dark')
    pole += sheet([(-34, 0), (-22, -16), (22, -16), (34, 0)], 'slate', ((6, 99), (9, -99)), 2)
    pole += disc(0, -346, 8, 'gold')
    p.add('pole', pole)
    rim = [(-168, -246), (-112, -262), (-56, -268), (0, -270), (56, -268), (112, -262), (168, -246)]
    top = (0, -338)
    ribs = ''.join(cut(strip([(0, -336), ((x * .62), -306), (x, y)], 4.6, 3), 'ink') for x, y in rim)
    ribs += ''.join(cut([(x - 9, y - 10), (x + 9, y - 12), (x + 2, y + 14)], 'ink') for x, y in rim[::2])
    p.add('ribs', ribs, hidden=True)
    art = cut(moved([(-168, -246), (-112, -306), (0, -340), (112, -306), (168, -246)], -2, 5), 'ink', 2, .2)
    for i, ((ax, ay), (bx, by)) in enumerate(zip(rim, rim[1:])):
        bulge = [(ax * .66, -306 + abs(ax) * .04), (bx * .66, -306 + abs(bx) * .04)]
        colour = ('rose', 'paper')[i % 2] if i < 3 else ('paper_dark', 'rose_dark')[i % 2]
        art += cut([top, bulge[0], (ax, ay), ((ax + bx) / 2, (ay + by) / 2 + 16), (bx, by), bulge[1]], colour)
    p.add('cloth', art)
    shape = [(-168, -246), (-112, -306), (-30, -336), (30, -336), (112, -306), (168, -246), (0, -266)]
    return p.add('colliders', colliders(handle=shape))


def LoveLetter():
    """The answer to the victim's love letter, with a heart as its seal. `flap`: closed; `open`: open."""
    p, front = Prop(), box(-40, -26, 40, 28)
    art = cut([(-40, -26), (0, -60), (40, -26)], 'wood')
    art += cut([(-37, -26), (0, -57), (37, -26)], 'paper_dark') + cut(heart(0, -48, 1.1), 'fire')
    p.add('open', art, hidden=True)
    letter = cut(moved(front, -2, 3), 'ink', 2, .2)
    letter += sheet(front, 'paper', ((20, 99), (22, -99)), 2, shade='paper_dark')
    letter += cut(strip([(-40, 28), (0, -4), (40, 28)], 2.4), 'paper_dark')
    p.add('letter', letter)
    flap = cut([(-40, -26), (0, 10), (40, -26)], 'wood', 2)
    flap += cut([(-38, -26), (0, 7), (38, -26)], 'paper', 2) + cut(heart(0, 16, 1.5), 'fire')
    return p.add('flap', flap)


def PunchGlove():
    """A boxing glove on tongs, which comes out of the love letter.
    Its joint is in the letter, and it strikes 150 units to the right."""
    art = ''
    for x in range(0, 84, 21):  # the tongs
        art += cut(strip([(x, -15), (x + 21, 15)], 6), 'mustard_dark')
        art += cut(strip([(x, 15), (x + 21, -15)], 6), 'gold') + disc(x + 10.5, 0, 3, 'slate')
    art += sheet(box(80, -22, 100, 22), 'paper', along(2), 3, shade='paper_dark')
    glove = [(98, -24), (116, -36), (144, -34), (160, -16), (160, 10), (146, 28), (112, 30), (98, 20)]
    art += cut(moved(glove, -2, 3), 'ink', 6, .2) + sheet(glove, 'fire', along(6), 6)
    art += sheet([(108, -30), (134, -40), (144, -26), (128, -14), (110, -16)], 'fire', None, 5)
    return Prop().add('glove', art + cut(heart(134, 18, 1.1), 'paper'))


def EggTop():
    """The top of a boiled egg. Its joint is at its lower edge."""
    top = [(-36, 0), (-24, 9), (-12, -4), (0, 9), (12, -4), (24, 9), (36, 0), (31, -26), (18, -46), (0, -54),
           (-18, -46), (-31, -26)]
    art = cut(moved(top, -1.5, 2.4), 'ink', 0, .2)
    art += sheet(top, 'paper', ((10, 99), (14, -99)), 1, shade='paper_dark')
    art += disc(-14, -24, 3, 'wood') + disc(6, -36, 2.4, 'wood') + disc(16, -16, 3.4, 'wood_dark')
    return Prop().add('top', art)


def FriedEgg():
    """Sunny side up, seen from above. A head fits on the yolk, whose middle is 104 above the ground."""
    white = [(-168, -60), (-140, -112), (-150, -160), (-96, -198), (-40, -186), (14, -210), (76, -190),
             (112, -196), (150, -150), (142, -104), (172, -64), (130, -18), (78, -24), (30, 0), (-34, -12),
             (-92, 0), (-140, -20)]
    yolk = ring(0, -104, 82, 78, 22)
    art = cut(moved(white, -3, 5), 'ink', 12, .2) + cut(white, 'paper', 12)
    art += cut(moved(yolk, -2, 4), 'mustard_dark') + cut(yolk, 'gold')
    art += cut(ring(-46, -146, 16, 9, 9), 'paper')
    return Prop().add('egg', art)


def TeaString():
    """The string of a tea bag, with its label. It is attached at 0,0.
    `up`: it goes up, out of view. `over`: it hangs over the rim of a cup."""
    def label(x, y):
        card = moved(box(-25, 0, 25, 58), x, y)
        leaf = cut(moved([(-14, 36), (-2, 14), (16, 18), (8, 38), (-6, 46)], x, y), 'sky5', 2)
        leaf += cut(strip(moved([(-16, 46), (8, 24)], x, y), 2.4), 'sky7')
        art = cut(moved(card, -2, 3), 'ink', 2, .2)
        art += sheet(card, 'paper', ((x + 5, 99), (x + 7, -199)), 2, shade='paper_dark')
        return art + leaf
    up = cut(strip([(0, 0), (0, -700)], 4), 'wood') + cut(strip([(0, -104), (38, -96)], 3), 'wood')
    up += label(38, -96)
    over = cut(strip([(0, 0), (-26, -12), (-48, 12), (-60, 64), (-62, 92)], 4), 'wood') + label(-62, 90)
    return Prop().add('up', up).add('over', over, hidden=True)


def Feather():
    """A feather. Its quill points down to the left."""
    vane = [(-34, -3), (-20, -16), (-9, -9), (2, -23), (14, -13), (32, -24), (68, -8), (46, 8), (30, 16),
            (22, 7), (6, 18), (-4, 8), (-20, 13), (-34, 3)]
    quill = [(-72, 3), (-34, 0), (54, -7)]
    feather = sheet(moved(vane, turn=-24), 'slate', None, 2)
    feather += cut(moved(half(vane, (-40, 0), (68, -8)), turn=-24), 'slate_dark', 2)
    feather += cut(strip(moved(quill, turn=-24), 4.4, 2), 'paper')
    return Prop().add('feather', feather)


def Loo():
    """A toilet, seen from the front, with its cistern. It stands in `Doorway`.
    The seat is 74 high. A head fits between `back` and `front`."""
    seat, p = ring(0, -70, 42, 13, 18), Prop()
    art = cut(box(-5, -262, 5, -60), 'wood_dark') + cut(box(0, -262, 5, -60), 'wood')
    art += sheet([(-46, -280), (46, -280), (40, -236), (-40, -236)], 'sky5', ((10, 99), (10, -399)), 2)
    art += cut(strip([(49, -258), (49, -176)], 2.4), 'slate')
    art += cut([(44, -178), (54, -178), (56, -158), (42, -158)], 'mustard', 2)
    p.add('back', art + cut(moved(seat, 0, -4), 'wood_dark', 1) + cut(ring(0, -72, 31, 8, 16), 'sky7'))
    bowl = [(-38, -68), (38, -68), (34, -42), (17, -20), (24, 0), (-24, 0), (-17, -20), (-34, -42)]
    art = cut(moved(bowl, -2, 3), 'ink', 2, .2)
    art += sheet(bowl, 'paper', ((10, 99), (14, -199)), 2, shade='paper_dark')
    rim = [(x, y) for x, y in seat if y >= -71]
    return p.add('front', art + cut(rim + [(x * .74, -71 + (y + 71) * .5) for x, y in reversed(rim)], 'wood'))


def Reader():
    """Somebody on the toilet, from the chin down: the newspaper that he reads, 150 high, and his trousers."""
    art = ''
    for side in (-1, 1):
        art += cut(strip([(24 * side, -96), (31 * side, -12)], 15, 13), 'paper')
        art += ''.join(cut(box(29 * side - 8, y, 29 * side + 7, y + 6), 'brick') for y in (-60, -47, -34))
        shoe = [(x * side, y) for x, y in ((19, 0), (21, -14), (40, -14), (52, -4), (52, 0))]
        art += sheet(shoe, 'ink', None, 2)
    heap = [(-54, -10), (-47, -27), (-26, -24), (0, -17), (27, -25), (48, -28), (54, -10),
            (30, -4), (0, -4), (-30, -4)]
    art += cut(moved(heap, -1.5, 2.4), 'ink', 2, .2) + sheet(heap, 'sky6', ((-60, -14), (60, -13)), 2)
    art += ''.join(cut(heart(x, y, .5), 'rose') for x, y in ((-34, -9), (0, -5), (35, -10)))
    news = [(-62, -148), (0, -142), (62, -148), (60, -82), (0, -77), (-60, -82)]
    art += cut(moved(news, -2, 3), 'ink', opacity=.2)
    art += sheet(news, 'paper', ((0, -199), (0, 99)), shade='paper_dark')
    art += cut([(-52, -138), (-6, -133), (-6, -123), (-52, -128)], 'ink')
    art += cut([(8, -132), (50, -137), (49, -104), (8, -99)], 'slate')
    art += cut([(14, -104), (28, -124), (45, -106)], 'mustard')
    art += ''.join(cut(strip([(-51, y), (-7, y + 5)], 2.6), 'wood') for y in range(-118, -85, 8))
    art += ''.join(cut(strip([(8, y + 5), (49, y)], 2.6), 'wood') for y in range(-96, -85, 8))
    for side in (-1, 1):
        art += ''.join(sheet(ring(side * 60, y, 10, 5, 10), 'gold', None, 1) for y in (-124, -115, -106, -97))
    return Prop().add('reader', art)


def Reduced():
    """A price label: half price, for half of the victim."""
    burst = star(0, 0, 78, 62, 15)
    art = cut(moved(burst, -3, 5), 'ink', opacity=.2) + cut(burst, 'paper')
    art += cut(star(0, 0, 71, 56, 15), 'fire')
    art += cut(half(star(0, 0, 71, 56, 15), (0, 99), (0, -99)), 'fire_dark')
    five = [(9, -19), (-9, -19), (-10, -3), (3, -6), (10, 1), (10, 12), (2, 19), (-11, 17)]
    nought = ring(4, 0, 12, 23, 12) + [(16, 0), (8, 0)] + ring(4, 0, 4, 14, 12)[::-1]
    signs = cut(strip([(-63, 1), (-50, 1)], 8), 'paper') + group(cut(strip(five, 8.5), 'paper'), -30)
    signs += cut(nought, 'paper') + cut(strip([(28, 21), (50, -21)], 6), 'paper')
    signs += ''.join(disc(x, y, 8, 'paper') + disc(x, y, 3, 'fire_dark') for x, y in ((28, -12), (51, 12)))
    return Prop().add('tag', group(art + group(signs, 2, sx=.88), turn=-10))


def Snapshot():
    """A photograph as large as life. The person on it stands between `back` and `front`, 64 high."""
    whole = box(-200, -380, 200, 0)
    art = cut(moved(whole, -4, 6), 'ink', 3, .2) + cut(whole, 'sky3')
    art += cut(ring(0, -180, 150, 150, 12), 'sky2') + cut(box(-200, -110, 200, 0), 'rose')
    p = Prop().add('back', art)
    rim = cut(box(-200, -380, 200, -360), 'paper') + cut(box(-200, -380, -182, 0), 'paper')
    rim += cut(box(182, -380, 200, 0), 'paper') + cut(box(-200, -64, 200, 0), 'paper')
    rim += cut(box(-182, -64, 182, -61), 'paper_dark') + cut(heart(-146, -14, 1.9), 'fire')
    rim += cut(strip([(-104, -38), (60, -38)], 8), 'paper_dark')
    rim += cut(strip([(-104, -20), (-10, -20)], 8), 'paper_dark')
    return p.add('front', rim)


def NeckFork():
    """A slingshot instead of the victim's neck.
    The ends of its fork are 96 above the neck, and 50 to each side."""
    p, arms = Prop(), [(-50, -96), (-44, -62), (0, -26), (44, -62), (50, -96)]
    fork = cut(strip([(0, 24), (0, -28)], 17), 'wood') + cut(strip(arms, 14), 'wood')
    fork += cut(strip([(4, 24), (4, -26), (47, -60), (54, -96)], 7), 'wood_dark')
    fork += cut(strip([(-51, -98), (-49, -82)], 18), 'plum') + cut(strip([(51, -98), (49, -82)], 18), 'plum')
    return p.add('fork', fork)


def RodeoFlag():
    """The pole stands at 0. A head fits on the `emblem`. "half_mast" lowers the flag.
    Each of `fold_1` to `fold_5` is attached to the one before."""
    p, wide, high, stripes = Prop(), 54, 165, 5
    pole = cut(box(-7, -372, 7, 30), 'wood') + cut(box(0, -372, 7, 30), 'wood_dark')
    pole += group(steer(), 0, -250, -90, 1.4)
    p.add('pole', pole)
    p.add('cloth', x=6, y=-350)
    for i in range(5):
        right = wide if i == 4 else wide + 9
        art = cut(box(-1, -3, right, high + 3), 'paper')
        for k in range(stripes):
            art += cut(box(-1, high * k / stripes, right, high * (k + 1) / stripes), ('rose', 'paper')[k % 2])
        if i < 2:
            art += cut(box(-1, 0, right if i == 0 else wide * .7, high * .6), 'plum')
        art += cut(star(wide * .62, high * .3, 25, 11), 'gold') if i == 0 else ''
        art += cut(box(-1, -3, right, high + 3), 'ink', opacity=.13) if i % 2 else ''
        p.add('fold_%d' % (i + 1), art, 6 + wide * i, -350, on='fold_%d' % i if i else 'cloth')
    emblem = disc(0, 0, 64, 'paper_dark') + disc(0, 0, 59, 'gold')
    return p.add('emblem', emblem, 6 + wide * 2.6, -350 + high / 2, on='fold_3')


def CrackedPane():
    """Cracks in the glass between the stage and the audience, where something has hit it."""
    art = ''
    for i, length in enumerate((150, 105, 170, 120, 145, 95, 165, 115, 135)):
        a = math.tau * i / 9
        bend = (.5 * length * math.cos(a + .12), .5 * length * math.sin(a + .12))
        end = (length * math.cos(a), length * math.sin(a))
        art += cut(strip([(0, 0), bend, end], 5, 1), 'paper')
    art += ''.join(cut(strip(arc(0, 0, r, r, a, a + 38, 3), 2.4), 'paper')
                   for r, a in ((62, 8), (60, 130), (64, 250), (104, 60), (98, 190), (108, 300)))
    return Prop().add('cracks', art)

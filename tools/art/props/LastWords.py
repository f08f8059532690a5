"""Props for the final gags of finishing scenes.
There are more in Guests.py, Encores.py, Wings.py and Farewells.py."""
from prop_parts import *
from BigShark import cutlery


def Snowman():
    """All of him but the head, which belongs at 0, 108 high."""
    def ball(x, y, rx, ry):
        shape = ring(x, y, rx, ry, 14, 9)
        return sheet(shape, 'paper', ((x + rx * .3, 999), (x + rx * .16, -999)), 3, shade='paper_dark')

    def arm(side):
        twig = cut(strip([(0, 0), (side * 34, -18)], 5, 3.4), 'brown')
        twig += cut(strip([(side * 22, -12), (side * 30, -30)], 3, 2.4), 'brown')
        return twig + cut(strip([(side * 26, -13), (side * 42, -8)], 3, 2.4), 'brown_dark')
    art = group(arm(-1), -36, -88) + ball(0, -36, 58, 40) + ball(0, -82, 43, 32) + group(arm(1), 36, -86)
    art += ''.join(disc(x, y, 5, 'ink') for x, y in ((4, -88), (6, -70), (5, -40)))
    art += sheet([(-30, -116), (0, -106), (30, -116), (34, -102), (2, -92), (-34, -102)],
                 'rose', along(-103), 2, shade='rose_dark')
    art += sheet([(10, -102), (28, -106), (34, -72), (16, -68)],
                 'rose', ((22, -99), (25, 99)), 2, shade='rose_dark')
    art += ''.join(cut(strip([(16 + 6 * i, -68 - i), (17 + 6 * i, -61 - i)], 2.4), 'rose_dark')
                   for i in range(4))
    return Prop().add('snowman', art)


def Snake():
    """The snake that came with the machete. `jaw` opens wide enough to swallow the victim.
    At the end of "swallow", he is in `link_9`, at her tail. "look_back": she looks at him."""
    p = Prop()
    for i in range(9, 0, -1):  # starts with the tail, so that the head is in front
        r = 12 if i < 7 else 12 - 2.4 * (i - 6)
        body = ring(0, 0, r * 1.25, r, 10)
        spot = [(-r * .5, -r * .6), (0, -r), (r * .5, -r * .6), (0, -r * .1)]
        art = sheet(body, 'tree', along(1), 1) + cut(spot, 'mustard' if i % 2 else 'gold')
        p.add('link_%d' % i, art, -18 * i if i < 8 else (-138, -149)[i - 8], -13)
    jaw = sheet([(-10, -3), (20, 0), (34, 3), (30, 9), (10, 11), (-10, 7)],
                'rose', along(4), 1, shade='rose_dark')
    jaw += cut([(26, 3), (30, -6), (32, 3)], 'paper')
    p.add('jaw', jaw, 0, -13, on='head')
    tongue = cut(strip([(0, 0), (20, 2)], 3), 'fire')
    tongue += cut(strip([(20, 2), (30, -4)], 2.4), 'fire') + cut(strip([(20, 2), (30, 8)], 2.4), 'fire')
    p.add('tongue', tongue, 32, -13, on='head')
    skull = [(-14, -8), (-6, -20), (12, -22), (30, -14), (38, -4), (34, 1), (6, 2), (-12, 4)]
    head = sheet(skull, 'tree', along(-8), 2) + cut([(-4, -19), (10, -21), (4, -13)], 'mustard')
    head += eye(14, -14, 6.4, (.5, .1), .3, .4, turn=12) + cut([(24, 0), (27, 9), (30, 0)], 'paper')
    p.add('head', head, 0, -13)
    return p


def digit(which):
    """A digit as on an athlete's shirt, 40 high."""
    lines = {1: [[(-9, -10), (2, -20), (2, 20)], [(-9, 19), (13, 19)]],
             2: [spline([(-12, -10), (-4, -19), (8, -17), (11, -7), (2, 4), (-12, 18)], 3),
                 [(-13, 18), (13, 18)]],
             3: [spline([(-11, -15), (0, -20), (10, -12), (3, -2), (-3, -1)], 3),
                 spline([(0, -2), (11, 4), (10, 15), (0, 20), (-12, 15)], 3)]}
    return ''.join(cut(strip(line, 8), 'paper') for line in lines[which])


def Podium():
    """The second place is on the left. Its middle is at 0, and it is 60 high and 100 wide.
    The middle of the first place is at 100, and it is 92 high."""
    art = ''
    for which, x, high in ((3, 200, 40), (2, 0, 60), (1, 100, 92)):
        block = box(x - 50, -high, x + 50, 0)
        art += sheet(block, 'plum', ((x + 12, 999), (x + 8, -999)), 2)
        art += sheet(box(x - 54, -high - 8, x + 54, -high),
                     'gold', along(-high - 4), 1.5, shade='mustard_dark')
        art += group(digit(which), x, -high / 2, 0, .8 if which == 3 else 1.1)
    return Prop().add('podium', art)


def Pedestal():
    """124 high. Its edges are 104 from the middle, so there isn't enough room for two."""
    art = sheet(box(-62, -108, 62, 0), 'paper', ((16, 999), (12, -999)), 2, shade='paper_dark')
    art += ''.join(cut(box(x - 2, -98, x + 2, -14), 'paper_dark') for x in (-44, -26, -8))
    art += sheet(box(-74, -12, 74, 0), 'plum', along(-6), 1.5)
    art += sheet(box(-104, -124, 104, -106), 'plum', along(-115), 2)
    art += cut(box(-20, -72, 20, -50), 'gold', 1)
    art += cut(box(-13, -64, 13, -62), 'mustard_dark') + cut(box(-13, -59, 7, -57), 'mustard_dark')
    return Prop().add('pedestal', art)


def Target():
    """A target on legs. A face fits in its middle, 130 high."""
    art = ''.join(cut(strip([(x, -90), (x * 2, 2)], 9, 7), 'wood') for x in (-34, 34))
    art += cut(strip([(-52, -34), (52, -34)], 7), 'brown')
    for r, colour, dark in ((104, 'paper', 'paper_dark'), (84, 'sky5', 'sky6'),
                            (63, 'paper', 'paper_dark'), (42, 'mustard', 'mustard_dark')):
        art += sheet(ring(0, -130, r, r, 22), colour, ((30, 999), (20, -999)), edged=r == 104, shade=dark)
    return Prop().add('target', art)


def RabbitBack():
    """A rabbit from behind. Not his best side."""
    art = ''.join(sheet(ring(x, -104, 9, 34, 12, t), 'slate', ((x + 2, 99), (x + 2, -299)), 1)
                  for x, t in ((-14, -8), (12, 10)))
    art += sheet(ring(0, -66, 27, 25, 14), 'slate', ((8, 99), (10, -199)), 2)
    art += sheet(ring(0, -26, 40, 34, 14), 'slate', ((12, 99), (16, -199)), 2)
    art += disc(0, -18, 14, 'paper') + disc(4, -15, 9, 'paper_dark', .6)
    art += ''.join(cut(ring(x, 4, 14, 7, 10), 'ink') for x in (-22, 22))
    return Prop().add('rabbit', art)


def Bung():
    """The plug of the wine barrel."""
    return Prop().add('bung', sheet([(-9, -12), (9, -12), (7, 10), (-7, 10)], 'wood', ((3, 99), (4, -99)), 2))


def RedStroke():
    """A line with the teacher's pen. It starts at 0,0."""
    upper = [(0, -4), (40, -13), (120, -11), (210, -14), (300, -8), (352, -13)]
    lower = [(360, -4), (318, 6), (240, 8), (150, 12), (70, 7), (14, 8)]
    art = cut(upper + lower, 'fire')
    art += cut([(60, 0), (200, -3), (318, 1), (240, 8), (150, 12), (70, 7)], 'fire_dark')
    return Prop().add('stroke', art + disc(372, -9, 4, 'fire') + disc(384, -3, 2.6, 'fire'))


def Goldfish():
    """It has forgotten what it came for. It is as large as a head, and can wear a face."""
    p = Prop()
    tail = sheet([(4, 0), (-24, -22), (-38, -18), (-28, 0), (-38, 20), (-22, 20)], 'fire', along(1), 2)
    p.add('tail', tail, -26, 0, on='fish')
    art = sheet([(-30, -4), (-14, -20), (10, -22), (30, -10), (36, 1), (28, 13), (8, 20), (-16, 16)],
                'fire', along(2), 3)
    art += cut([(-8, -20), (-18, -34), (6, -30), (12, -21)], 'fire_dark')
    art += eye(15, -7, 9, (.2, -.1), 0, .34) + cut(ring(35, 4, 3.6, 3, 9), 'plum_dark')
    art += ''.join(cut(strip(arc(x, 0, 5, 7, -70, 70, 5), 1.6), 'fire_dark') for x in (-18, -8))
    p.add('fish', art, 0, 0)
    return p.add('fin', cut([(0, 0), (-16, 6), (-10, 14), (4, 8)], 'mustard'), -2, 6, on='fish')


def Cone():
    """An ice-cream cone that stands on its point. A face fits on the scoop, whose middle is at 0, 92 high."""
    cone = [(-26, -76), (26, -76), (0, 0)]
    art = sheet(cone, 'wood', ((4, 999), (6, -999)), 2, shade='brown')
    art += ''.join(cut(strip(line, 2), 'mustard_dark')
                   for line in ([(-18, -74), (8, -24)], [(0, -74), (13, -40)],
                                [(18, -74), (-8, -24)], [(0, -74), (-13, -40)]))
    art += sheet(ring(0, -96, 33, 31, 13), 'rose', ((8, 999), (4, -999)), 3)
    art += sheet([(-34, -86), (-22, -72), (-12, -78), (-2, -66), (10, -77), (22, -70),
                  (34, -86), (20, -92), (-20, -92)], 'rose', along(-79), 3, False)
    return Prop().add('cone', art)


def Crown():
    """The crown for the fighter who has drawn the sword."""
    gold = [(-24, 0), (-32, -26), (-15, -14), (0, -34), (15, -14), (32, -26), (24, 0)]
    crown = sheet(gold, 'gold', ((4, -99), (2, 99)), 2, shade='mustard') + cut(box(-25, -7, 25, 0), 'plum', 1)
    crown += ''.join(disc(x, y, 4.4, 'fire') for x, y in ((-32, -28), (0, -36), (32, -28)))
    return Prop().add('crown', crown)


def Dish():
    """Dinner is served. `lid`, the shield with its eight forks, can be lifted:
    the victim is under it. `steam` rises."""
    p = Prop()
    steam = ''
    for x in (-34, 0, 34):
        line = spline([(x, 0), (x + 8, -16), (x - 6, -32), (x + 4, -50)], 3)
        steam += cut(strip(line, 6, 2), 'paper', opacity=.7)
    p.add('steam', steam, 0, -74)
    plate = sheet([(-96, -14), (96, -14), (74, 0), (-74, 0)], 'paper', along(-6), 2, shade='paper_dark')
    plate += cut(box(-98, -17, 98, -12), 'gold', 2)
    leaves = ''.join(cut(moved([(0, 0), (-9, -9), (-4, -22), (0, -16), (5, -22), (9, -9)], x, -14, t), 'sky5')
                     for x, t in ((-76, -34), (-64, -8), (66, 8), (78, 34)))
    roast = sheet([(-60, -16), (-62, -40), (-40, -66), (0, -74), (38, -64), (60, -38), (56, -16)],
                  'brown', along(-40), 5)
    roast += cut([(-46, -46), (-26, -62), (0, -66), (-18, -54)], 'ruddy')
    for s in (-1, 1):  # legs with paper frills
        leg = stick(0, 34, 9, 'paper')
        leg += sheet([(-8, -13), (10, -9), (14, 0), (10, 9), (-8, 13), (-20, 0)], 'brown', along(0), 3)
        leg += ''.join(cut([(30, y), (42, y - 3), (42, y + 3)], 'rose') for y in (-5, 0, 5))
        roast += group(leg, s * 40, -40, -72 if s > 0 else -108)
    p.add('plate', leaves + roast + plate, 0, 0)
    fork = cut([(-6, -10), (8, -13), (8, 13), (-6, 10)], 'gold')
    fork += ''.join(cut([(8, y - 3.4), (40, y * 1.2), (8, y + 3.4)], 'fire') for y in (-9, 0, 9))
    lid = ''.join(group(fork, 88 * math.cos(math.radians(t)), 86 * math.sin(math.radians(t)), t)
                  for t in (200, 235, 270, 305, 340))
    for size, colour in ((88, 'rose'), (74, 'paper')):
        lid += sheet([(-size, 0)] + arc(0, 0, size, size - 2, 184, 356, 14) + [(size, 0)],
                     colour, ((14, 999), (2, -999)), 1, shade=colour + '_dark')
    lid += ''.join(cut(star(54 * math.cos(math.radians(t)), 54 * math.sin(math.radians(t)), 10, 4.4), 'rose')
                   for t in (200, 235, 270, 305, 340))
    strap = cut(box(-24, -10, 24, 10), 'plum', 3) + disc(-15, 0, 4.4, 'gold') + disc(15, 0, 4.4, 'gold')
    p.add('lid', lid + group(strap, 0, -20, -28), 0, -13)
    return p


def Fork():
    """A giant fork that sticks in the table, which is at 0."""
    return Prop().add('fork', group(cutlery('fork'), 0, -150, 90, 1.6))


def Knife():
    """The knife for the other side of the dish. It sticks in the table, too."""
    return Prop().add('knife', group(cutlery('knife'), 0, -170, 90, 1.6))


def Mammoth():
    """Comes for its leg, which was thrown at the victim.
    Until it has its `leg` back, it limps on its `crutch`. It stands at 0,0 and faces right."""
    p = Prop()

    def foot(colour, edged=True):
        art = sheet([(-22, -14), (22, -14), (20, 50), (26, 62), (-22, 62), (-20, 50)],
                    colour, ((4, 999), (2, -999)), 5, edged)
        return art + ''.join(cut(ring(x, 57, 5, 5, 8), 'paper') for x in (-12, 2, 16))
    p.add('leg_l1', foot('plum', False), -36, -62, on='body')
    p.add('leg_l2', foot('plum', False), 34, -62, on='body')
    tail = cut(strip([(0, 0), (-22, 12), (-28, 40)], 7, 4), 'brown_dark')
    tail += cut([(-36, 34), (-22, 34), (-24, 58), (-34, 58)], 'plum')
    p.add('tail', tail, -112, -160, on='body')
    back = [(-122, -100), (-118, -170), (-88, -204), (-30, -222), (34, -216), (84, -238),
            (120, -214), (118, -96), (96, -72), (72, -86), (46, -66), (20, -84), (-8, -64),
            (-36, -84), (-62, -64), (-92, -82)]
    fur = ''.join(cut([(x, y), (x + 12, y + 4), (x + 3, y + 26)], 'brown_dark')
                  for x, y in ((-90, -170), (-50, -188), (-66, -140), (-20, -160),
                               (-30, -118), (14, -186), (18, -128), (56, -160)))
    p.add('body', sheet(back, 'brown', ((-150, -112), (150, -136)), 4) + fur, 0, 0)
    meat = sheet([(-26, -20), (20, -22), (28, 8), (16, 32), (-12, 34), (-28, 10)],
                 'fire', ((4, 999), (2, -999)), 6)
    meat += sheet([(-8, 32), (9, 32), (8, 56), (15, 62), (6, 70), (0, 64), (-8, 70), (-14, 60), (-7, 54)],
                  'paper', ((2, 99), (2, -99)), 2, shade='paper_dark')
    p.add('leg', group(meat, 0, -2), -78, -66, on='body', hidden=True)
    crutch = sheet(box(-5, 0, 5, 76), 'wood', ((1, 99), (1, -99)), 1)
    crutch += sheet(box(-22, -6, 22, 5), 'wood', along(0), 1)
    p.add('crutch', crutch, -78, -76, on='body')
    p.add('leg_r2', foot('brown'), 70, -60, on='body')
    skull = [(-34, -20), (-26, -62), (4, -84), (38, -74), (52, -40), (48, 0), (20, 20), (-16, 16)]
    tusk = spline([(0, 0), (22, 34), (62, 40), (92, 14), (70, 56), (16, 54), (-14, 8)], 2)
    p.add('tusk_l', cut(tusk, 'paper_dark'), 140, -150, on='head')
    trunk = sheet(spline([(-16, 0), (18, 0), (26, 40), (24, 78), (40, 96), (28, 110), (4, 96), (-6, 60)], 3),
                  'brown', ((8, 999), (4, -999)), 1)
    trunk += ''.join(cut(strip([(x, y), (x + 24, y + 3)], 3), 'brown_dark')
                     for x, y in ((-4, 34), (0, 54), (3, 74)))
    p.add('trunk', trunk, 148, -162, on='head')
    tuft = cut([(-20, -60), (-6, -104), (2, -78), (14, -108), (18, -78), (34, -96), (34, -64)], 'brown_dark')
    head = tuft + sheet(skull, 'brown', ((10, 999), (24, -999)), 5)
    head += eye(14, -38, 10, (.4, .2), .3, .44, turn=9) + cut(strip([(0, -58), (26, -52)], 5), 'plum')
    p.add('head', head, 114, -172, on='body')
    ear = sheet([(0, -16), (-14, -18), (-34, -2), (-36, 26), (-22, 44), (-6, 30), (4, 6)],
                'brown_dark', ((-14, 99), (-20, -99)), 3, shade='plum')
    p.add('ear', ear, 100, -196, on='head')
    tusk = spline([(-8, 0), (10, -4), (30, 30), (66, 32), (98, 2), (76, 52), (18, 54), (-10, 14)], 2)
    art = sheet(tusk, 'paper', ((8, 999), (90, -99)), 0, shade='paper_dark')
    p.add('tusk_r', art, 128, -150, on='head')
    return p


def ChoppingBoard():
    """440 wide. Its top is 22 above the ground."""
    art = sheet([(-226, -22), (214, -22), (226, -12), (226, 0), (-226, 0)],
                'wood', along(-9), 3, shade='brown')
    art += ''.join(cut(strip([(x, -17), (x + w, -17)], 2), 'mustard_dark')
                   for x, w in ((-200, 70), (-90, 120), (70, 50), (150, 40)))
    leaf = [(0, 0), (-8, -9), (-11, -22), (-3, -18), (0, -28), (4, -18), (11, -22), (8, -9)]
    art += ''.join(cut(moved(leaf, x, -21, t), 'sky5')
                   for x, t in ((-216, -28), (-206, 4), (206, -8), (214, 26)))
    return Prop().add('board', art)


def Sprout():
    """A melon plant that grows out of the victim's boot."""
    art = cut(strip(spline([(0, 0), (3, -14), (-2, -30)], 3), 5), 'hill3')
    art += sheet([(-2, -30), (-16, -46), (-34, -46), (-26, -30)], 'sky4', ((-2, -28), (-40, -44)), 2)
    art += sheet([(-2, -30), (6, -52), (26, -60), (22, -40)], 'hill3', ((-2, -28), (30, -60)), 2)
    return Prop().add('sprout', art)


def Flagpole():
    """320 high."""
    pole = sheet(box(-5, -312, 5, 0), 'paper', ((1, 99), (1, -999)), 1, shade='paper_dark')
    pole += disc(0, -318, 11, 'gold') + cut(half(ring(0, -318, 11), (2, 99), (2, -999)), 'mustard_dark')
    pole += sheet([(-26, 2), (-14, -14), (14, -14), (26, 2)], 'slate', ((2, 99), (2, -99)), 2)
    return Prop().add('pole', pole)

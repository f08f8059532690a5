"""More props for the final gags of finishing scenes: see LastWords.py."""
from prop_parts import *


def JackBox():
    """The box of a jack-in-the-box, 92 high. `lid`: closed; `open`: its open lid."""
    p, front = Prop(), box(-58, -92, 58, 0)
    flap = [(-58, -92), (50, -92), (76, -158), (-30, -160)]
    art = sheet(flap, 'plum', ((-20, -92), (12, -160)), 2)
    art += cut([(-56, -92), (56, -92), (46, -100), (-44, -100)], 'ink')
    p.add('open', art, hidden=True)
    art = cut(moved(front, -2, 3), 'ink', 3, .2) + sheet(front, 'mustard', ((20, 99), (28, -199)), 2)
    for i, x in enumerate((-38, 0, 38)):
        art += cut([(x, -84), (x + 18, -46), (x, -8), (x - 18, -46)], 'plum' if i % 2 else 'rose')
        art += cut([(x, -84), (x + 18, -46), (x, -8)], 'plum_dark' if i % 2 else 'rose_dark')
    art += cut(box(-60, -94, 60, -86), 'gold') + cut(box(-60, -7, 60, 1), 'gold')
    art += cut(strip([(56, -50), (76, -50), (76, -26)], 6), 'slate')
    art += disc(77, -24, 8, 'rose') + disc(75, -26, 3, 'paper')
    p.add('box', art)
    lid = sheet(box(-62, -106, 62, -92), 'plum', along(-98), 2) + cut(star(0, -99, 6, 3), 'gold')
    return p.add('lid', lid)


def Coil():
    """A spring, 100 long, that stands on its joint."""
    art = ''
    for y in range(0, 100, 14):
        art += cut([(17, -y - 7), (-17, -y - 14), (-17, -y - 8), (17, -y - 1)], 'mustard_dark')
        art += cut([(-17, -y), (17, -y - 7), (17, -y - 1), (-17, -y + 6)], 'gold')
    return Prop().add('coil', art)


def Diamond():
    """What enough pressure makes of the victim. There is room for a face in its middle, 62 high."""
    table, wide, low = -112, -78, 2
    whole = [(-44, table), (44, table), (78, wide), (0, low), (-78, wide)]
    art = cut(moved(whole, -2, 3), 'ink', opacity=.2) + cut(moved(whole, .9, -.9), 'paper')
    art += cut(whole, 'rose_dark')
    art += cut([(-44, table), (-20, wide), (-78, wide)], 'rose')
    art += cut([(-44, table), (0, table), (-20, wide)], 'paper')
    art += cut([(0, table), (20, wide), (-20, wide)], 'rose_dark')
    art += cut([(0, table), (44, table), (20, wide)], 'rose')
    art += cut([(44, table), (78, wide), (20, wide)], 'rose_dark')
    art += cut([(-78, wide), (-20, wide), (0, low)], 'rose_dark')
    art += cut([(-20, wide), (20, wide), (0, low)], 'rose') + cut([(20, wide), (78, wide), (0, low)], 'brick')
    art += ''.join(cut(star(x, y, r, r * .22, 4), 'paper')
                   for x, y, r in ((-66, -112, 15), (66, -104, 20), (50, -30, 11)))
    return Prop().add('stone', art)


def CatPaw():
    """The paw of a giant cat. It comes from above, and its joint is under the pads."""
    p = Prop()
    leg = spline([(-46, -1100), (-44, -300), (-50, -120), (-62, -60), (-58, -18), (-30, -2), (34, -2),
                  (62, -18), (64, -60), (50, -120), (42, -300), (44, -1100)], 2)
    art = sheet(leg, 'plum', ((10, 99), (16, -1199)), 3)
    art += ''.join(cut([(-47, y), (-8, y + 12), (-47, y + 26)], 'plum_dark')
                   for y in (-520, -420, -320, -220))
    for x in (-38, 0, 38):
        art += sheet(ring(x, -18, 24, 21, 12), 'paper', ((x + 6, 99), (x + 2, -99)), 3, shade='paper_dark')
        art += cut([(x - 3, -2), (x, 9), (x + 3, -2)], 'fire')
    p.add('leg', art)
    return p


def Life():
    """One of the three lives in a video game. Its joint is in the middle."""
    heart = [(0, -17), (12, -28), (25, -26), (31, -13), (26, 1), (0, 26), (-26, 1),
             (-31, -13), (-25, -26), (-12, -28)]
    art = cut(moved(heart, -2, 3), 'ink', 2, .2) + sheet(heart, 'fire', ((0, 99), (0, -99)), 2)
    art += cut([(10, -21), (20, -20), (23, -12), (14, -12)], 'paper', 1)
    return Prop().add('heart', art)


def Piano():
    """The piano that signs warn of. Somebody can look out at the top, 112 high."""
    art = cut(moved(box(-76, -112, 76, 0), -2, 3), 'ink', 3, .2)
    art += ''.join(cut(box(x - 6, -34, x + 6, 0), 'plum_dark', 1) for x in (-66, 66))
    art += sheet(box(-72, -108, 72, -8), 'plum', ((30, 99), (38, -199)), 2)
    art += cut(box(-60, -98, 60, -68), 'plum_dark', 2)
    art += cut(box(-16, -94, 16, -70), 'paper')
    art += ''.join(cut(box(-12, y, 12, y + 2), 'ink') for y in (-89, -83, -77))
    art += cut(box(-74, -60, 74, -38), 'paper', 1)
    art += ''.join(cut(box(x - 4, -60, x + 4, -48), 'ink') for x in (-58, -42, -14, 2, 18, 46, 62))
    art += ''.join(cut(box(x - .7, -48, x + .7, -38), 'paper_dark') for x in range(-58, 70, 16))
    art += cut(box(-80, -38, 80, -28), 'plum_dark', 2) + cut(box(-80, -116, 80, -106), 'gold', 2)
    return Prop().add('piano', art)


def Fridge():
    """`door`: closed; `open`: the same door, open. The middle shelf is 78 high."""
    p, case = Prop(), box(-62, -200, 62, 0)
    art = cut(moved(case, -2, 3), 'ink', 9, .2) + sheet(case, 'rose', ((40, 99), (46, -299)), 8)
    art += cut(box(-52, -190, 52, -12), 'sky1', 4)
    art += ''.join(cut(box(-52, y, 52, y + 5), 'sky4') for y in (-150, -78, -36))
    art += cut(box(-52, -190, 52, -184), 'paper')
    art += cut(box(-44, -182, -22, -150), 'paper', 1) + cut([(-44, -182), (-33, -190), (-22, -182)], 'sky4')
    art += cut(box(-42, -172, -24, -162), 'sky5')
    art += sheet([(-6, -150), (36, -150), (36, -166)], 'mustard', along(-156), 1)
    art += disc(24, -155, 3, 'mustard_dark') + disc(10, -153, 2, 'mustard_dark')
    art += ''.join(cut(ring(x, -43, 8, 10, 10), 'paper')
                   + cut(half(ring(x, -43, 8, 10, 10), (x + 2, 99), (x, -199)), 'paper_dark')
                   for x in (-38, -20, -2))
    art += sheet([(18, -37), (14, -52), (20, -68), (28, -68), (34, -52), (30, -37)], 'sky5', None, 1)
    art += sheet(ring(-30, -24, 11, 10, 9), 'rose', None)
    art += sheet([(-10, -14), (2, -28), (26, -30), (40, -18), (24, -14)], 'hill2', along(-20), 1)
    p.add('case', art)
    door = sheet(box(-63, -201, 63, -1), 'rose', ((36, 99), (42, -299)), 8)
    door += cut(box(-62, -140, 62, -136), 'plum')
    door += cut(box(42, -184, 50, -152), 'slate', 2) + cut(box(42, -126, 50, -74), 'slate', 2)
    door += cut(heart(-24, -152, 1.1), 'paper') + laid(box(-38, -118, -10, -86), 'gold', None, 1)
    door += cut([(-34, -90), (-24, -108), (-14, -90)], 'sky5') + disc(14, -100, 6, 'sky5')
    p.add('door', door)
    art = sheet([(60, -200), (106, -214), (106, 14), (60, 0)], 'rose_dark', None, 3)
    art += ''.join(sheet([(64, y), (100, y + 4), (100, y + 16), (64, y + 10)], 'paper', None)
                   for y in (-150, -90, -36))
    return p.add('open', art, hidden=True)


def BigCatch():
    """Anglers hang up their catch here, to be photographed with it.
    `needle` shows the weight. The scales are at 0, 300 high."""
    p = Prop()
    art = sheet(box(-118, -344, -100, 4), 'wood', ((-107, 99), (-107, -499)), 1, shade='brown')
    art += sheet([(-128, -348), (44, -348), (44, -332), (-128, -332)], 'wood', along(-338), 1, shade='brown')
    art += sheet([(-100, -270), (-52, -332), (-38, -332), (-100, -250)], 'brown', None)
    art += sheet([(-140, 4), (-134, -12), (-84, -12), (-78, 4)], 'brown', along(-5), 1)
    art += cut(box(-2, -334, 2, -318), 'slate') + sheet(ring(0, -302, 26, segments=16), 'paper', None)
    art += disc(0, -302, 21, 'gold') + disc(0, -302, 18, 'paper')
    art += ''.join(cut(moved(box(-1, -17, 1, -12), 0, -302, t), 'ink') for t in range(-120, 121, 40))
    art += cut(strip([(0, -276), (0, -262), (9, -254), (6, -244), (-5, -246)], 4), 'slate')
    p.add('post', art)
    return p.add('needle', cut([(-2.4, 2), (0, -16), (2.4, 2)], 'fire') + disc(0, 0, 3, 'ink'), 0, -302, -120)


def Guitarist():
    """A guitar that smashes its player. Its arms, GuitaristArms, turn at 0, 130 high."""
    p = Prop()
    for side in (-1, 1):
        x = side * 24
        boot = [(x - 13, -18), (x + 11, -18), (x + 30, -6), (x + 30, 2), (x - 13, 2)]
        art = cut(strip([(side * 20, -62), (x, -14)], 14, 12), 'ink') + sheet(boot, 'slate', along(-6), 2)
        p.add('boot_l' if side < 0 else 'boot_r', art)
    neck = cut(strip([(0, -190), (0, -330)], 17, 14), 'wood')
    neck += cut(strip([(5, -190), (5, -330)], 7, 5), 'wood_dark')
    neck += ''.join(cut(box(-8, y, 8, y + 2.4), 'paper') for y in range(-320, -190, 17))
    neck += sheet([(-10, -328), (10, -328), (15, -372), (2, -386), (-15, -366)],
                  'plum', ((3, 99), (3, -499)), 2)
    neck += ''.join(disc(side * 16, y, 4, 'gold') for side in (-1, 1) for y in (-364, -350, -338))
    body = star(0, -116, 112, 66, 9, -90)
    art = neck + cut(moved(star(0, -116, 120, 74, 9, -90), 0, 0), 'paper')
    art += cut(body, 'mustard') + cut(half(body, (10, 99), (16, -399)), 'mustard_dark')
    art += sheet(ring(0, -112, 46, 50, 12), 'plum', ((8, 99), (12, -399)), 3)
    art += ''.join(cut(strip([(x, -214), (x * .7, -74)], 1.5), 'gold') for x in (-5, -1.6, 1.6, 5))
    art += cut([(-40, -138), (-4, -136), (-8, -112), (-32, -112)], 'ink', 3)
    art += cut([(4, -136), (40, -138), (34, -112), (8, -112)], 'ink', 3)
    art += cut(box(-42, -139, 42, -133), 'ink') + cut([(-32, -134), (-22, -134), (-30, -116)], 'sky5')
    art += cut([(12, -134), (22, -134), (14, -116)], 'sky5')
    art += cut([(-18, -96), (20, -99), (14, -84), (-10, -82)], 'ink')
    art += cut([(-15, -95), (17, -97), (15, -91), (-13, -90)], 'paper')
    return p.add('body', art)


def GuitaristArms():
    """They reach up from 0,0. What they hold begins 96 above that."""
    art = ''
    for side in (-1, 1):
        art += cord([(side * 44, 8), (side * 30, -50), (side * 8, -92)], 'ink', 17, 12, True, 'slate')
        art += sheet(ring(side * 9, -96, 14, 13, 10), 'paper', None, 2)
        art += cut(box(side * 18 - 10, -84, side * 18 + 8, -78), 'rose')
    return Prop().add('arms', art)


def FireBucket():
    """The fire brigade. It has come as fast as it could, with `water`."""
    p = Prop()
    p.add('handle', cut(strip(arc(0, -60, 38, 44, 190, 350, 12), 4), 'slate'))
    water = spline([(-36, -60), (-20, -70), (-4, -62), (14, -71), (36, -60)], 3) + [(30, -52), (-30, -52)]
    p.add('water', cut(water, 'sky3'))
    pail = [(-40, -60), (40, -60), (28, 0), (-28, 0)]
    art = cut(moved(pail, -2, 3), 'ink', 2, .2) + sheet(pail, 'sky5', ((12, 99), (18, -199)), 1)
    art += cut([(-42, -64), (42, -64), (40, -56), (-40, -56)], 'paper')
    art += cut([(-36, -40), (36, -40), (33.4, -30), (-33.4, -30)], 'paper')
    art += eye(-10, -20, 7, (.2, -.4)) + eye(12, -20, 7, (.2, -.4)) + cut(ring(2, -8, 4, 3, 8), 'ink')
    return p.add('pail', art)


def WineBarrel():
    """A barrel that stands upright, 132 high."""
    staves = [(-46, 0), (-62, -36), (-66, -66), (-62, -98), (-48, -132), (48, -132), (62, -98), (66, -66),
              (62, -36), (46, 0)]
    art = cut(moved(staves, -2, 3), 'ink', 3, .2) + sheet(staves, 'brown', ((22, 99), (26, -299)), 3)
    for x in (-42, -20, 2, 24, 44):
        art += cut([(x * .74, 0), (x, -66), (x * .76, -132),
                    (x * .76 + 2, -132), (x + 2.4, -66), (x * .74 + 2, 0)], 'brown_dark')
    for y, w, low in ((-116, 56, 58), (-26, 57, 54)):
        art += sheet([(-w, y), (w, y), (low, y + 12), (-low, y + 12)], 'slate', ((22, 99), (26, -299)), 1)
        art += rivet(-w + 8, y + 6) + rivet(w - 8, y + 6)
    art += disc(0, -66, 25, 'gold')
    art += ''.join(disc(x, y, 6, 'plum') for x, y in ((-8, -72), (4, -73), (-2, -63), (9, -63), (3, -54)))
    art += cut([(-2, -78), (8, -88), (12, -80)], 'sky5')
    return Prop().add('barrel', art + cut(box(-49, -136, 49, -130), 'brown_dark', 2))


def Doorway():
    """The lit room behind the victim's door.
    It is as large as the door in front of it: 134 wide and 282 high, with the hinges 105 to the left."""
    art = cut(box(-112, -290, 36, 0), 'wood') + cut(box(-105, -283, 29, 0), 'paper')
    art += cut([(-105, -283), (-40, -200), (-40, -40), (-105, 0)], 'paper_dark')
    art += cut([(-40, -40), (29, -40), (29, 0), (-105, 0)], 'brick')
    return Prop().add('doorway', art)


def Hairball():
    """What the ribbon cat brings up again.
    Its joint is in the middle, and there is room for a head in front of it."""
    fur = []
    for i in range(24):
        fur += moved([(66, 0), (80 + i * 11 % 23, 15 - i * 5 % 9)], turn=i * 15)
    art = cut(moved(fur, -2, 3), 'ink', opacity=.2) + sheet(fur, 'brown', ((-20, -99), (30, 99)), 1)
    # Threads of the sock that the cat is made of.
    for i, colour in enumerate(('plum', 'rose', 'mustard', 'plum', 'rose', 'mustard', 'plum')):
        art += cut(strip(spline(arc(0, 0, 44 + i * 4, 70 - i * 3, i * 53, i * 53 + 120, 6), 3), 4), colour)
    return Prop().add('ball', art)

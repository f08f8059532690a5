"""More props for the final gags of finishing scenes: see LastWords.py."""
from prop_parts import *
from LastWords import digit
from Treats import coin


def Duck():
    """Has never said no to bread."""
    art = ''.join(cut(strip([(x, -16), (x, -3)], 4), 'brown')
                  + cut([(x - 4, 0), (x + 1, -5), (x + 13, 0)], 'brown')
                  for x in (-8, 6))
    art += sheet([(-46, -44), (-34, -40), (-14, -42), (6, -40), (24, -34), (28, -22),
                  (18, -12), (-12, -10), (-32, -18)], 'mustard', ((-60, -22), (60, -26)), 4)
    art += sheet([(-26, -34), (-4, -36), (8, -28), (-4, -18), (-22, -20)],
                 'gold', along(-25), 3, shade='mustard_dark')
    art += sheet(ring(22, -56, 17, 17, 12), 'mustard', ((24, -99), (12, 99)), 2)
    art += cut([(20, -72), (12, -82), (22, -80), (26, -86), (28, -72)], 'mustard_dark')
    art += cut([(36, -60), (58, -54), (56, -48), (36, -48)], 'fire', 2)
    art += cut([(36, -54), (57, -52), (56, -48), (36, -48)], 'fire_dark', 1)
    art += eye(26, -61, 5.6, (.4, .1), 0, .5)
    return Prop().add('duck', art)


def Hook():
    """The hook that pulls bad singers off the stage, to the right. It holds a neck at 0,0."""
    r = 34
    bow = [(12, r)] + arc(0, 0, r, r, 90, 270, 14) + [(1100, -r)]
    art = cut(moved(strip(bow, 13), -2, 3), 'ink', opacity=.2) + cut(strip(bow, 13), 'paper')
    art += cut(strip(bow, 10), 'plum')
    art += ''.join(cut(moved(box(-9, -5, 9, 5), x, -r), 'mustard') for x in range(60, 1100, 62))
    return Prop().add('hook', art + disc(12, r, 9, 'gold') + disc(13, r + 1, 5, 'mustard_dark'))


def Astronaut():
    """The goldfish that steps out of the rocket. It wears its bowl, with legs."""
    art = ''.join(cut(strip([(x, 10), (x, 21)], 5), 'paper_dark') + cut(box(x - 6, 19, x + 9, 25), 'plum', 2)
                  for x in (-12, 10))
    art += cut(ring(0, -16, 35, segments=22), 'paper') + cut(ring(0, -16, 32.5, segments=22), 'sky4')
    art += cut(half(ring(0, -16, 32.5, segments=22), (-40, -26), (40, -26)), 'sky5')
    fish = sheet([(4, 0), (-24, -18), (-32, -14), (-25, 0), (-32, 16), (-22, 16)], 'fire', along(1), 1)
    fish += sheet([(-20, -3), (-8, -16), (10, -17), (24, -5), (26, 2), (18, 11), (2, 16), (-12, 11)],
                  'fire', along(2), 2)
    fish += eye(11, -5, 7, (.3, -.1), 0, .4) + cut(ring(26, 4, 3, 2.6, 9), 'plum_dark')
    art += group(fish, 1, -12, 0, .86) + cut(strip(arc(0, -16, 27, 27, 196, 238, 5), 4), 'paper')
    return Prop().add('astronaut', art + sheet(box(-27, 8, 27, 16), 'gold', along(12), 1, shade='mustard'))


def Tomato():
    """The audience's opinion."""
    art = sheet(ring(0, 0, 19, 17, 12, 9), 'fire', ((6, -99), (2, 99)), 3)
    leaves = [(0, 0), (-12, -5), (-4, -4), (-5, -13), (1, -5), (9, -11), (6, -3), (14, 0)]
    art += cut(moved(leaves, 0, -13), 'tree')
    return Prop().add('tomato', art + cut(strip([(-11, -6), (-6, -11)], 3), 'paper'))


def Rainbow():
    """Stands on both its ends."""
    art = ''
    for i, colour in enumerate(('fire', 'mustard', 'gold', 'sky4', 'sky6', 'plum')):
        r = 156 - 13 * i
        art += cut(arc(0, 0, r + 1, r + 1, 180, 360, 20) + arc(0, 0, r - 14, r - 14, 360, 180, 20), colour)
    for x in (-118, 118):
        for dx, y, r in ((-26, -12, 19), (24, -11, 18), (0, -20, 25)):
            axis = (x + dx, 99), (x + dx + 4, -99)
            art += sheet(ring(x + dx, y, r, r * .8, 11), 'paper', axis, 2, shade='paper_dark')
    return Prop().add('bow', art)


def GoldPot():
    """The pot of gold at the rainbow's end. Its opening is 72 above the ground.
    What is in it stands between `back` and `front`."""
    p = Prop()
    heap = ((-30, -74), (-8, -78), (16, -76), (33, -73), (-20, -86), (4, -91), (23, -85))
    back = cut(ring(0, -70, 44, 9, 16), 'ink')
    back += ''.join(group(coin(13, 3), x, y) for x, y in heap[4:] + heap[:4])
    p.add('back', back)
    art = ''.join(cut([(x - 8, -14), (x + 8, -14), (x + turn + 4, 0), (x + turn - 5, 0)], 'plum_dark', 1)
                  for x, turn in ((-27, -5), (27, 5)))
    art += sheet([(-43, -68), (43, -68), (54, -48), (53, -28), (36, -9), (-36, -9), (-53, -28), (-54, -48)],
                 'plum', ((16, 99), (24, -199)), 5)
    art += group(coin(13, 3), -19, -70, -12) + group(coin(13, 3), 25, -71, 9)
    art += sheet([(-50, -70), (50, -70), (47, -58), (-47, -58)], 'mustard', ((18, 99), (20, -99)), 4)
    return p.add('front', art + cut(strip([(-38, -48), (-41, -36), (-34, -24)], 5), 'rose'))


def BroomHandle():
    """The broom of a neighbour below the stage, who has had enough of the noise. Its end is at 0,0."""
    shape = [(-8, 160), (-8, 5), (-5, 0), (5, 0), (8, 5), (8, 160)]
    handle = sheet(shape, 'wood', ((2, 199), (2, -99)), 1, shade='wood_dark')
    handle += cut(box(-8, 11, 8, 18), 'fire') + cut(box(-8, 23, 8, 26), 'paper')
    return Prop().add('handle', handle)


def AngryFist():
    """The fist of the same neighbour, in pyjamas. It ends at 0,0, too."""
    art = sheet(box(-15, 34, 15, 170), 'sky4', ((5, -99), (5, 299)), 1, shade='sky6')
    art += ''.join(cut(box(-15, y, 15, y + 8), 'paper') for y in range(54, 170, 22))
    art += group(hand('fist', 'ruddy', 3), 0, 34, -90) + cut(box(-19, 30, 19, 43), 'plum', 2)
    return Prop().add('fist', art)


def RoastersHand():
    """The hand of a neighbour below the stage, who toasts something on a stick, which is held at 0,0.
    The sleeve reaches into the ground."""
    art = sheet(box(-13, 16, 13, 290), 'mustard', ((4, -99), (4, 399)), 1)
    art += cut(box(-16, 13, 16, 25), 'rose', 2)
    return Prop().add('hand', art + group(hand('fist', 'ruddy', 2.6), 0, 18, -90))


def Fox():
    """The fox whose tail is the kunai. It looks out of the ground, into which its neck reaches."""
    art = sheet([(-21, -52), (17, -50), (25, 34), (-31, 34)], 'mustard', ((-2, 99), (3, -99)), 2)
    art += cut([(-2, -46), (17, -50), (25, 34), (5, 34)], 'paper', 2)
    face = [(-33, -62), (-31, -92), (-32, -134), (-6, -110), (12, -110), (33, -136), (36, -98), (42, -84),
            (70, -70), (69, -61), (30, -50), (2, -47), (-20, -52)]
    art += cut(moved(face, -2, 3), 'ink', opacity=.2) + sheet(face, 'mustard', ((-6, -199), (-10, 40)), 1)
    art += cut([(-33, -62), (-20, -74), (8, -64), (28, -76), (70, -70), (69, -61),
                (30, -50), (2, -47), (-20, -52)], 'paper', 1)
    art += cut([(-28, -124), (-14, -107), (-27, -99)], 'plum')
    art += cut([(30, -127), (32, -103), (19, -107)], 'plum')
    art += cut(ring(70, -68, 7, 6, 9), 'ink') + cut(strip([(64, -59), (48, -57), (36, -60)], 2.4), 'ink')
    art += eye(-3, -84, 8.5, (.3, .1), .15, .45) + eye(24, -87, 7.5, (.3, .1), .15, .45)
    return Prop().add('fox', art)


def WheelStick():
    """The stick of a paper windmill, which is pinned to it 180 above the ground."""
    art = sheet(box(-4.5, -186, 4.5, 2), 'paper', ((1, 99), (1, -999)), 1, shade='paper_dark')
    art += ''.join(cut([(-4.5, y), (4.5, y - 9), (4.5, y - 1), (-4.5, y + 8)], 'rose')
                   for y in range(-168, -8, 22))
    return Prop().add('stick', art)


def EggCup():
    """An egg cup with a boiled egg. The shell ends 104 above the ground, where `EggTop` sits."""
    bowl = [(-39, -58), (39, -58), (35, -36), (20, -17), (-20, -17), (-35, -36)]
    art = sheet([(-14, -20), (14, -20), (27, 0), (-27, 0)], 'mustard', ((2, 99), (2, -99)), 2)
    art += sheet(bowl, 'mustard', ((10, 99), (14, -99)), 3)
    art += cut([(-39, -58), (39, -58), (37.6, -50), (-37.6, -50)], 'paper')
    shell = [(-36, -104), (-24, -95), (-12, -108), (0, -95), (12, -108), (24, -95), (36, -104), (37, -70),
             (33, -50), (-33, -50), (-37, -70)]
    egg = sheet(shell, 'paper', ((10, 99), (14, -299)), 1, shade='paper_dark')
    egg += disc(-18, -78, 3, 'wood') + disc(4, -88, 2.4, 'wood') + disc(18, -72, 3.4, 'wood_dark')
    return Prop().add('cup', egg + art + cut(strip([(-34, -44), (33, -44)], 4), 'rose'))


def Chopstick():
    """One of a pair. It comes from above, and its tip is at 0,0."""
    art = cut(strip([(0, 0), (0, -900)], 7, 22), 'paper') + cut(strip([(0, -3), (0, -900)], 4.6, 18), 'plum')
    art += cut(strip([(2, -120), (5, -900)], 2, 8), 'plum_dark')
    return Prop().add('stick', art + ''.join(cut(box(-5, y - 8, 5, y), 'mustard') for y in (-96, -112, -128)))


def ClueMark():
    """A detective's marker: `one`, `two` or `three`."""
    p = Prop()
    art = cut([(-6, -62), (20, 2), (36, 2), (12, -62)], 'mustard_dark')
    art += sheet([(-8, -64), (12, -64), (26, 2), (-30, 2)], 'mustard', ((60, 99), (-2, -199)), 1)
    p.add('tent', art)
    for which, name in enumerate(('one', 'two', 'three'), 1):
        p.add(name, group(digit(which).replace(ink('paper'), ink('ink')), -1, -26, 0, .92), hidden=which > 1)
    return p


def Vacuum():
    """A vacuum cleaner that was left on. Its nozzle is at 118, 16 above the ground."""
    hose = spline([(20, -70), (52, -104), (86, -92), (98, -52), (108, -24)], 4)
    art = cut(moved(strip(hose, 15), -2, 3), 'ink', opacity=.2) + cut(strip(hose, 15), 'paper')
    art += cut(strip(hose, 12), 'slate')
    art += ''.join(cut(moved(box(-1.6, -6, 1.6, 6), x, y, turn), 'paper_dark')
                   for x, y, turn in spread(hose, 13))
    art += sheet([(96, -30), (122, -34), (134, 0), (92, 2)], 'plum', ((112, 99), (110, -99)), 2)
    art += cut(box(90, -5, 137, 3), 'ink', 2)
    body = [(-66, -12), (-70, -44), (-50, -78), (-14, -88), (18, -80), (38, -52), (40, -12)]
    art += cut(moved(body, -2, 3), 'ink', 8, .2) + sheet(body, 'sky5', ((10, 99), (-2, -199)), 8)
    art += sheet([(-68, -34), (40, -34), (40, -20), (-68, -20)], 'gold', None, 1)
    art += eye(0, -56, 12, (.4, .2), .2, .45) + eye(25, -55, 10, (.4, .2), .2, .45)
    art += ''.join(disc(x, -8, r, 'ink') + disc(x, -8, r * .45, 'mustard') for x, r in ((-46, 13), (24, 10)))
    vacuum = cut(strip([(-64, -30), (-88, -13), (-118, -4), (-160, -1), (-900, 0)], 4), 'ink') + art
    return Prop().add('vacuum', vacuum)


def TreeRings():
    """The end of a tree trunk, seen a little from above."""
    art = sheet(ring(0, 0, 44, 15, 18), 'brown', None, 1)
    art += ''.join(cut(ring(1, 0, r, r * .34, 16), c)
                   for r, c in ((39, 'gold'), (31, 'wood'), (26, 'gold'),
                                (19, 'wood'), (14, 'gold'), (7, 'brown')))
    return Prop().add('rings', art)


def Parachute():
    """A parachute: underpants, which are held at 0,0."""
    p = Prop()
    p.add('lines', ''.join(cut(strip([(0, 0), (x, -104)], 2), 'paper') for x in (-88, -34, 34, 88)))
    top = [(-96, -104), (-84, -158), (-40, -184), (0, -190), (40, -184), (84, -158), (96, -104)]
    legs = [(56, -88), (12, -104), (0, -134), (-12, -104), (-56, -88)]
    shorts = [(-96, -104)] + spline(top, 3) + legs
    art = sheet(shorts, 'paper', ((24, 99), (30, -999)), 2, shade='paper_dark')
    waistband = spline([(-84, -158), (-40, -184), (0, -190), (40, -184), (84, -158)], 3)
    waistband += spline([(80, -148), (40, -173), (0, -179), (-40, -173), (-80, -148)], 3)
    art += cut(waistband, 'rose')
    art += ''.join(cut(heart(x, y, .8), 'rose_dark')
                   for x, y in ((-66, -116), (-38, -140), (-8, -152), (30, -146),
                                (62, -118), (36, -110), (-34, -106)))
    return p.add('shorts', art)


def Correction():
    """How the teacher would have drawn the victim: from `head` to `legs`, then a `tick`."""
    p = Prop()
    head = cut(strip(arc(0, -150, 28, 28, 0, 360, 16), 7), 'fire')
    head += disc(-9, -157, 4, 'fire') + disc(10, -157, 4, 'fire')
    head += cut(strip(arc(0, -150, 15, 14, 20, 160, 7), 5), 'fire')
    p.add('head', head)
    p.add('trunk', cut(strip([(0, -122), (2, -90), (0, -58)], 8), 'fire'), hidden=True)
    arms = cut(strip([(-44, -132), (-22, -106), (0, -102), (24, -108), (46, -136)], 7), 'fire')
    p.add('arms', arms, hidden=True)
    p.add('legs', cut(strip([(-30, 0), (-14, -34), (0, -62), (16, -32), (32, 0)], 8), 'fire'), hidden=True)
    tick = cut([(62, -66), (72, -74), (86, -54), (124, -124), (136, -118), (90, -30), (84, -30)], 'fire')
    return p.add('tick', tick, hidden=True)

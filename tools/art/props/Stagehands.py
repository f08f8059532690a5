"""Props of the stagehands.
Their gags replace the final gag of a finishing scene that was played a short while ago."""
from prop_parts import *
from LastWords import digit


def LongHook():
    """The hook for acts that go on too long.
    It lies with its opening over 0,0, and reaches back into the wings."""
    crook = [(-1300, -74)] + arc(-20, -38, 40, 36, 270, 450, 9) + [(-44, -2)]
    art = cord(crook, 'wood', 16, 16, True, 'wood_dark', 1)
    art += ''.join(cut(box(x, -83, x + 30, -65), 'plum' if i % 2 else 'rose')
                   for i, x in enumerate(range(-1240, -80, 90)))
    return Prop().add('hook', art + disc(-46, -2, 11, 'gold') + disc(-44, -4, 4, 'paper'))


def ScorePaddle():
    """A judge's hand with a score: `ten` or `one`. Its joint is under the sleeve."""
    p = Prop()
    art = cut(strip([(0, -40), (0, -104)], 8), 'wood') + cut(strip([(2, -40), (2, -104)], 4), 'wood_dark')
    art += cut(moved(ring(0, -140, 46, 44, 14), -2, 3), 'ink', opacity=.2)
    art += sheet(ring(0, -140, 46, 44, 14), 'plum', ((8, 99), (14, -399)), 2)
    art += cut(ring(0, -140, 38, 36, 14), 'plum_dark')
    art += sheet([(-20, 4), (-17, -34), (17, -34), (20, 4)], 'slate', ((4, 99), (6, -99)), 1)
    art += cut(box(-20, -42, 20, -32), 'paper', 2) + disc(12, -18, 3, 'gold')
    art += sheet(ring(0, -54, 17, 15, 10), 'paper', ((6, 99), (8, -199)), 2, shade='paper_dark')
    art += ''.join(cut(box(-14, y, 4, y + 1.6), 'paper_dark') for y in (-60, -54, -48))
    p.add('paddle', art)
    ten = group(digit(1), -18, -140) + cut(ring(13, -140, 13.5, 21, 12), 'paper')
    ten += cut(ring(13, -140, 5.5, 12.5, 12), 'plum_dark')
    p.add('ten', ten)
    return p.add('one', group(digit(1), -1, -140, 0, 1.15), hidden=True)


def Rose():
    """Thrown by somebody who liked the scene."""
    art = cut(strip([(0, 0), (34, -3), (62, 0)], 4), 'tree') + cut([(24, -3), (36, -16), (44, -6)], 'tree')
    art += cut([(14, 0), (20, 12), (32, 4)], 'hill3')
    art += sheet(ring(72, 0, 15, 14, 9), 'rose', ((72, 99), (76, -99)), 1)
    art += cut(ring(74, -1, 9, 8, 7), 'rose_dark') + cut(ring(75, -2, 4, 4, 6), 'rose')
    return Prop().add('rose', art)


def FlowerPot():
    """Thrown by somebody who liked the scene very much. `flower` nods."""
    p = Prop()
    stem = cut(strip([(0, 0), (-3, -34), (2, -66)], 6), 'tree')
    stem += cut([(-2, -22), (-30, -40), (-24, -20)], 'tree') + cut([(-2, -34), (26, -50), (20, -30)], 'hill3')
    bloom = ''
    for i in range(8):
        a = 2 * math.pi * i / 8
        petal = ring(2 + 21 * math.cos(a), -84 + 21 * math.sin(a), 13, 13, 8)
        bloom += cut(petal, 'rose' if i % 2 else 'rose_dark')
    face = disc(2, -84, 15, 'mustard') + disc(-3, -88, 2.6, 'ink') + disc(8, -88, 2.6, 'ink')
    face += cut([(-5, -81), (9, -81), (2, -74)], 'ink')
    p.add('flower', stem + bloom + face, 0, -58)
    pot = [(-40, -50), (40, -50), (28, 0), (-28, 0)]
    art = cut(moved(pot, -2, 3), 'ink', 2, .2) + sheet(pot, 'roof', ((12, 99), (18, -199)), 1)
    art += sheet(box(-46, -66, 46, -48), 'roof', ((14, 99), (17, -199)), 2)
    return p.add('pot', art)


def WetFloor():
    """A "wet floor" sign, which slips and falls over itself. Stands on its joint."""
    art = cut([(-14, -128), (30, 4), (48, 4), (10, -128)], 'mustard_dark')
    art += cut(moved([(-14, -132), (14, -132), (40, 0), (-52, 0)], -2, 3), 'ink', 3, .2)
    art += sheet([(-12, -132), (14, -132), (38, 2), (-50, 2)], 'mustard', ((18, 99), (6, -299)), 2)
    art += cut(ring(0, -126, 8, 5, 8), 'mustard_dark')
    figure = disc(-12, -84, 8, 'ink') + cut(strip([(-12, -74), (0, -50)], 11, 9), 'ink')
    figure += cut(strip([(0, -50), (20, -58)], 7, 5), 'ink') + cut(strip([(0, -50), (14, -36)], 7, 5), 'ink')
    figure += cut(strip([(-10, -70), (10, -76)], 5, 4), 'ink')
    figure += cut(strip([(-10, -70), (-28, -64)], 5, 4), 'ink')
    art += figure + cut(strip([(-34, -22), (-18, -26), (-4, -20), (12, -26), (26, -20)], 4), 'sky5')
    return Prop().add('sign', art)


def Sandbag():
    """The counterweight that pulls up the victim. Its rope goes up, out of view."""
    art = cut(box(-3, -1300, 3, -96), 'wood') + cut(box(0, -1300, 3, -96), 'wood_dark')
    bag = [(-16, -98), (16, -98), (24, -84), (48, -58), (52, -24), (38, 0), (-38, 0),
           (-52, -24), (-48, -58), (-24, -84)]
    art += cut(moved(bag, -2, 3), 'ink', 4, .2)
    art += sheet(bag, 'paper', ((16, 99), (10, -299)), 4, shade='paper_dark')
    art += cut(box(-20, -90, 20, -80), 'brown', 2)
    art += sheet([(-34, -52), (-8, -54), (-8, -28), (-34, -26)], 'rose', None, 1)
    art += ''.join(cut(strip([(x, -50 + i % 2 * 25), (x, -57 + i % 2 * 25)], 2), 'brown')
                   for i, x in enumerate((-30, -26, -18, -14)))
    art += cut(strip([(14, -44), (30, -30)], 4), 'brown') + cut(strip([(30, -44), (14, -30)], 4), 'brown')
    return Prop().add('bag', art)


def LongRope():
    """With a hook at its end, which is at 0, 0."""
    art = cut(box(-3, -1300, 3, -34), 'wood') + cut(box(0, -1300, 3, -34), 'wood_dark')
    art += disc(0, -32, 8, 'gold')
    art += cut(strip([(0, -28), (0, -12), (12, -4), (8, 10), (-6, 10), (-11, 0)], 6), 'slate')
    return Prop().add('rope', art)


def Portrait():
    """The victim's portrait, between two candles. His head fits in at 0, 112 high."""
    p = Prop()
    easel = ''.join(cut(strip([(side * 10, -190), (side * 54, 4)], 8, 9), 'brown' if side > 0 else 'wood')
                    for side in (-1, 1))
    easel += cut(box(-46, -70, 46, -60), 'wood')
    p.add('easel', easel)
    frame = box(-58, -196, 58, -70)
    art = cut(moved(frame, -2, 3), 'ink', 3, .2)
    art += sheet(frame, 'gold', ((20, 99), (26, -499)), 3, shade='mustard_dark')
    art += cut(box(-46, -184, 46, -82), 'sky2') + cut([(-46, -82), (-30, -92), (30, -92), (46, -82)], 'plum')
    art += ''.join(cut(star(x, y, 9, 4), 'mustard_dark')
                   for x, y in ((-52, -190), (52, -190), (-52, -76), (52, -76)))
    p.add('frame', art)
    ribbon = sheet([(18, -204), (40, -204), (66, -162), (66, -138)], 'ink', None)
    ribbon += cut(strip([(30, -198), (62, -150)], 3), 'slate')
    p.add('ribbon', ribbon)
    for x in (-82, 82):
        art = sheet(box(x - 7, -40, x + 7, 0), 'paper', ((x + 2, 99), (x + 2, -99)), 1, shade='paper_dark')
        art += cut(box(x - 13, -5, x + 13, 2), 'gold', 2)
        art += cut([(x - 6, -46), (x, -64), (x + 6, -46), (x, -40)], 'gold')
        art += cut([(x - 3, -46), (x, -55), (x + 3, -46), (x, -42)], 'paper')
        p.add('candle_l' if x < 0 else 'candle_r', art)
    return p


def StageLamp():
    """The lamp that has lit the victim all the time.
    It hangs from its joint, and its glass is 92 below that."""
    p = Prop()
    art = cut(box(-3, -900, 3, 4), 'slate')
    art += cut(strip([(-50, 46), (-50, 8), (50, 8), (50, 46)], 8), 'slate_dark')
    art += disc(-50, 44, 6, 'gold') + disc(50, 44, 6, 'gold')
    can = [(-32, 4), (32, 4), (40, 40), (50, 78), (-50, 78), (-40, 40)]
    art += cut(moved(can, -2, 3), 'ink', 2, .2) + sheet(can, 'slate', ((14, 99), (8, -99)), 2)
    art += ''.join(cut(box(-26, y, 26, y + 4), 'slate_dark') for y in (14, 24, 34))
    art += cut([(-52, 76), (52, 76), (44, 92), (-44, 92)], 'gold')
    art += cut([(-40, 80), (10, 80), (4, 90), (-34, 90)], 'paper')
    for side in (-1, 1):
        art += sheet([(side * 50, 74), (side * 78, 96), (side * 72, 104), (side * 46, 84)],
                     'slate_dark', None)
    return p.add('lamp', art)


def NoParking():
    """A "no parking" sign. Not even the dead may lie here. Stands on its joint."""
    art = sheet(box(-5, -150, 5, 2), 'paper', ((1, 99), (1, -199)), 1, shade='slate')
    art += cut(ring(0, 0, 24, 6, 10), 'slate_dark')
    art += cut(moved(ring(0, -170, 44, 44, 16), -2, 3), 'ink', opacity=.2)
    art += cut(ring(0, -170, 44, 44, 16), 'paper') + cut(ring(0, -170, 40, 40, 16), 'brick')
    art += cut(ring(0, -170, 31, 31, 16), 'sky5')
    art += cut(strip([(-25, -195), (25, -145)], 9), 'brick')
    art += cut(strip([(25, -195), (-25, -145)], 9), 'brick')
    return Prop().add('sign', art)


def WheelClamp():
    """It closes around an ankle, which is at 0,0."""
    art = sheet([(-40, -16), (-12, -30), (24, -24), (38, 2), (22, 24), (-16, 26), (-40, 12)],
                'mustard', ((10, 99), (4, -99)), 3)
    art += cut(ring(0, 0, 15, 14, 10), 'ink')
    art += cut(strip([(-40, -2), (-76, -2)], 14, 12), 'mustard_dark')
    art += sheet(ring(-84, -2, 18, 18, 8), 'slate', ((-80, 99), (-80, -99)), 2) + disc(-84, -5, 5, 'gold')
    art += cut([(-86, -4), (-82, -4), (-80, 8), (-88, 8)], 'gold')
    return Prop().add('clamp', art + rivet(22, -10) + rivet(20, 12) + rivet(-24, 14))

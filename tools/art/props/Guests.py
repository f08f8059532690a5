"""More props for the final gags of finishing scenes: see LastWords.py."""
from prop_parts import *


def TallCard():
    """A giant's playing card. `back`, and `front` with room for a face.
    The joint is in the middle of its lower edge."""
    p, whole = Prop(), box(-62, -196, 62, 0)
    art = cut(moved(whole, -2, 3), 'ink', 8, .2) + cut(whole, 'paper', 8)
    art += cut(box(-54, -188, 54, -8), 'plum', 5)
    art += cut(half(box(-54, -188, 54, -8), (-20, 99), (40, -299)), 'plum_dark', 3)
    art += ''.join(cut(moved(box(-7, -7, 7, 7), x, y, 45), 'mustard' if (i + j) % 2 else 'rose')
                   for i, x in enumerate((-36, -12, 12, 36)) for j, y in enumerate(range(-170, -20, 25)))
    p.add('back', art)
    art = cut(moved(whole, -2, 3), 'ink', 8, .2) + cut(whole, 'paper', 8)
    art += cut(half(whole, (30, 99), (66, -299)), 'paper_dark', 3) + cut(box(-46, -166, 46, -30), 'sky2', 4)
    art += cut(half(box(-46, -166, 46, -30), (-60, 0), (60, -150)), 'sky3', 2)
    pip = cut(heart(0, 8, .62), 'rose') + cut(half(heart(0, 8, .62), (0, 99), (0, -99)), 'rose_dark')
    art += group(pip, -51, -180) + group(pip, 51, -15, 180)
    return p.add('front', art, hidden=True)


def watching(p, x, y, on='heap', r=9):
    """Adds two eyes to the part `on`. `pupils` move, and `lids` close them."""
    p.add('eyes', disc(x - 12, y, r, 'paper') + disc(x + 12, y - 1, r, 'paper'), on=on)
    p.add('pupils', disc(x - 12, y, r * .45, 'ink') + disc(x + 12, y - 1, r * .45, 'ink'), on='eyes')
    lids = ''
    for side in (-12, 12):
        lashes = arc(x + side, y - 1, r, r * .8, 10, 170, 6) + arc(x + side, y - 1, r, r * .45, 170, 10, 6)
        lids += cut(ring(x + side, y, r + .8, segments=20), 'slate') + cut(lashes, 'ink')
    return p.add('lids', lids, on='eyes', hidden=True)


def AshHeap():
    """All that is left of the burnt victim. It still looks around."""
    p = Prop()
    heap = [(-70, 3), (-52, -10), (-38, -12), (-26, -30), (-6, -40), (12, -38), (26, -26), (42, -16),
            (56, -8), (72, 3)]
    art = cut(moved(heap, -2, 3), 'ink', 4, .2) + sheet(heap, 'slate', ((14, -199), (-20, 99)), 4)
    embers = ((-44, -5, 20, 'fire'), (38, -8, -30, 'fire'), (-14, -10, 60, 'wood_dark'),
              (18, -12, 10, 'fire_dark'), (54, -2, 0, 'wood_dark'))
    art += ''.join(cut(moved(box(-3, -2, 4, 2), x, y, t), c) for x, y, t, c in embers)
    p.add('heap', art)
    return watching(p, 2, -25)


def AshBucket():
    """All that is left of the fire bucket that came to help. It looks around, too."""
    p = Prop()
    p.add('handle', cut(strip(arc(4, -22, 46, 50, 184, 344, 12), 5), 'slate'))
    heap = [(-66, 3), (-56, -12), (-42, -16), (-34, -44), (30, -47), (38, -22), (52, -14), (66, 3)]
    art = cut(moved(heap, -2, 3), 'ink', 4, .2) + sheet(heap, 'slate', ((10, -199), (22, 99)), 4)
    art += cut([(-36, -50), (-18, -45), (-4, -51), (14, -46), (33, -53), (31, -44), (-34, -41)], 'paper')
    embers = (-46, -6, 20, 'fire'), (40, -8, -30, 'fire'), (18, -9, 10, 'sky4'), (-20, -8, 40, 'sky5')
    art += ''.join(cut(moved(box(-3, -2, 4, 2), x, y, t), c) for x, y, t, c in embers)
    p.add('heap', art)
    return watching(p, 0, -27)


def AcidPuddle():
    """What acid has made of the victim. He looks out of it."""
    p = Prop()
    pool = spline([(-124, 2), (-98, -9), (-62, -13), (-40, -40), (-14, -56), (16, -55),
                   (40, -38), (60, -13), (100, -9), (124, 2)], 3) + [(60, 8), (-60, 8)]
    art = cut(moved(pool, -2, 3), 'ink', 2, .2) + cut(pool, 'paper', 2)
    art += cut(moved(pool, 0, 3, scale=.97), 'sky3', 2)
    art += cut(half(moved(pool, 0, 3, scale=.97), (8, 99), (30, -99)), 'sky4', 2)
    art += disc(-78, -7, 6, 'sky2') + disc(84, -7, 5, 'sky2') + disc(44, -18, 3.4, 'sky2')
    art += cut(ring(2, -14, 9, 4, 10), 'sky6')
    p.add('heap', art)
    return watching(p, 0, -34, r=11)


def AcidEyes():
    """Only the eyes of `AcidPuddle`, to be drawn in front of what it puts on."""
    return watching(Prop(), 0, -34, on=None, r=11)


def BigEgg():
    """An egg that hatches: `top` comes off."""
    p = Prop()
    crack = [(-36, -38), (-22, -28), (-12, -42), (0, -28), (12, -42), (22, -28), (36, -38)]
    shell = crack + [(34, -30), (24, -6), (12, 0), (0, 2), (-12, 0), (-24, -6), (-34, -30)]
    p.add('shell', sheet(shell, 'paper', ((8, -99), (0, 99)), 1))
    top = crack + [(33, -42), (24, -58), (14, -69), (0, -76), (-14, -69), (-24, -58), (-33, -42)]
    art = sheet(top, 'paper', ((8, -99), (0, 99)), 1)
    art += disc(-12, -54, 4, 'rose') + disc(8, -62, 3, 'rose') + disc(14, -48, 3.6, 'rose')
    return p.add('top', art)


def OldBulb():
    """A light bulb that has waited for somebody with so much current in him:
    `dark`, then `lit`. It rolls on its belly."""
    p = Prop()
    glass = ring(0, -28, 28, segments=22)
    cap = cut([(-12, -54), (12, -54), (10, -74), (-10, -74)], 'wood_dark', 2)
    cap += ''.join(cut([(-12, y), (12, y - 3), (12, y), (-12, y + 3)], 'slate') for y in (-58, -64, -70))
    cap += disc(0, -75, 5, 'ink')
    wire = cut(strip([(-6, -54), (-8, -34), (-3, -40), (0, -32), (3, -40), (8, -34), (6, -54)], 1.8), 'ink')
    face = disc(-9, -22, 3, 'ink') + disc(9, -22, 3, 'ink')
    art = cap + cut(glass, 'paper') + cut(moved(glass, -.9, .9), 'sky4')
    art += cut(half(glass, (6, 99), (0, -99)), 'sky5', opacity=.6) + wire + face
    art += cut(strip([(-7, -11), (7, -11)], 2.4), 'ink')
    p.add('dark', art)
    rays = ''.join(cut(moved([(-5, -40), (0, -62 - 8 * (i % 2)), (5, -40)], 0, -28, i * 30), 'mustard')
                   for i in range(12) if i)
    lit = rays + cap + cut(glass, 'paper') + cut(moved(glass, -.9, .9), 'gold') + wire + face
    lit += cut(arc(0, -16, 11, 9, 8, 172, 8), 'ink')
    return p.add('lit', lit, hidden=True)


def Goal():
    """A goal that is open to the left. `net` bulges when it is hit."""
    p, net = Prop(), ''
    for i in range(7):
        net += cut(strip([(14 + i * 17, 0 - 0), (10 + i * 11, -150 + i * 2)], 1.8), 'paper')
        net += cut(strip([(4, -150 + i * 24), (116 - max(0, 5 - i) * 6, -140 + i * 23)], 1.8), 'paper')
    p.add('net', net)
    post = cut(strip([(0, 4), (0, -154), (82, -154), (122, 4)], 8), 'paper')
    post += cut(strip([(2, 4), (2, -152), (82, -152)], 3), 'paper_dark')
    return p.add('posts', post + ''.join(cut(box(-4, y, 4, y + 14), 'fire') for y in (-130, -90, -50)))

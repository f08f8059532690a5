"""The victim's gravestone, by a gravedigger who guarantees his work: whoever lies here stays here."""
from prop_parts import *


def Tombstone():
    """Stands behind its mound."""
    stone = [(-58, 4), (-62, -112)] + arc(0, -112, 62, 54, 180, 360, 9)[1:-1] + [(62, -112), (58, 4)]
    art = sheet(stone, 'paper_dark', ((28, 999), (34, -999)), 3, shade='roof')
    art += cut([(-61, -62), (-44, -72), (-32, -58), (-14, -66),
                (-34, -48), (-46, -60), (-60, -50)], 'roof_dark')
    for x in (-20, 22):  # the victim's face, with crosses for eyes
        art += ''.join(group(cut(box(-14, -3.4, 14, 3.4), 'slate_dark'), x, -122, turn) for turn in (45, -45))
    art += cut(strip([(-30, -82), (-10, -88), (12, -86), (32, -92)], 6), 'slate_dark')
    art += sheet([(4, -86), (22, -88), (24, -68), (14, -60), (5, -68)],
                 'rose', ((13, -99), (14, 0)), 2, False)
    mound = [(-104, 6), (-88, -14), (-58, -24), (-26, -34), (8, -32), (40, -36),
             (70, -22), (94, -10), (106, 6)]
    art += sheet(mound, 'soil1', ((50, 999), (20, -999)), 3)
    art += ''.join(cut(ring(x, y, r, segments=6, turn=r * 9), 'soil2')
                   for x, y, r in ((-60, -8, 5), (-20, -18, 4), (34, -14, 6), (74, -4, 4)))
    # A flower from the gravedigger.
    art += cut(strip([(-52, -20), (-56, -42), (-48, -60)], 4), 'hill3')
    art += cut([(-55, -38), (-74, -46), (-66, -32)], 'hill3')
    for i in range(6):
        petal = cut([(-5, 0), (-6, -15), (0, -19), (6, -15), (5, 0)], 'fire' if i % 2 else 'fire_dark')
        art += group(petal, -48, -64, i * 60)
    art += disc(-48, -64, 6, 'gold')
    return Prop().add('stone', art)

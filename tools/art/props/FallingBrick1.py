"""A brick that falls on the victim. The last one is the one that counts."""
from prop_parts import *


def FallingBrick1():
    art = sheet([(-26, -14), (26, -14), (26, 8), (-26, 8)], 'rose_dark', along(0), 1)
    art += cut(box(-26, 8, 26, 14), 'plum')
    art += ''.join(cut(ring(x, -3, 5, 3.4, 10), 'brick') for x in (-13, 0, 13))
    return Prop().add('brick', art, 0, -14).add('colliders', colliders(blade=box(-26, -28, 26, 0)))

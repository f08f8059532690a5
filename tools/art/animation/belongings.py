"""Draws the things that animations show besides the fighter, such as a chair or a flag.

Each is a group in assets/animation/things.svg. Things that are held have their grip at 0,0 and point along x.
All others stand on 0,0."""
import os
import re
import sys
import xml.etree.ElementTree as ET

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path += [os.path.join(HERE, '..', folder) for folder in ('kit', 'weapons')]
from weapon_parts import (  # noqa: E402
    ASSETS, along, box, cut, disc, group, half, laid, ring, sheet, sides, spline, star)


def borrowed(path, without=()):
    """The drawing of a weapon or prop, except for its hidden groups and those in `without`."""
    art = ''
    for e in ET.parse(os.path.join(ASSETS, path)).getroot():
        if e.get('opacity') != '0' and e.get('id') not in without:
            text = ET.tostring(e, encoding='unicode')
            art += re.sub(r' (id|data-on|xmlns:\w+)="[^"]*"', '', text).replace('ns0:', '')
    return art


def board():
    """Kim's skateboard. Her weapon has one of her socks on it; this one doesn't."""
    art = ''
    for x in (-30, 30):
        art += cut([(x - 7, -20), (x + 7, -20), (x + 3, -9), (x - 3, -9)], 'slate')
    deck = spline([(-58, -38), (-50, -29), (-38, -23), (0, -22), (38, -23), (50, -29), (60, -39)], 2)
    left, right = sides(deck, 8)
    art += cut(left + right[::-1], 'fire', 1.4) + cut(deck + right[::-1], 'fire_dark', 1.4)
    art += cut(left + sides(deck, 3)[0][::-1], 'ink')
    for x, colour in ((-12, 'paper'), (-2, 'mustard'), (8, 'paper')):
        art += cut([(x, -22), (x + 6, -22), (x + 4, -18), (x - 2, -18)], colour)
    for x in (-30, 30):
        wheel = disc(0, 0, 10.4, 'paper') + disc(0, 0, 9, 'mustard')
        wheel += cut(half(ring(0, 0, 9, segments=24), (2, -99), (-2, 99)), 'mustard_dark')
        art += group(wheel + disc(0, 0, 3.6, 'plum'), x, -10.4)
    return art


def leg(a, b, colour):
    """One leg of the chair, from a to b, with a pointed tip at b."""
    left, right = sides([a, b], 7)
    # the tip begins between these two points
    (x1, y1), (x2, y2) = [tuple(p + (q - p) * .74 for p, q in zip(*edge)) for edge in (left, right)]
    return (sheet(left + right[::-1], colour, (b, a), .8, False)
            + cut([(x1, y1), b, (x2, y2)], 'fire')
            + cut([((x1 + x2) / 2, (y1 + y2) / 2), b, (x2, y2)], 'fire_dark'))


def chair():
    """The wrestler's folding chair, unfolded for once. Its cushion is laced like his mask."""
    art = ''
    for dx, dy, colour in ((13, -4, 'mustard_dark'), (0, 0, 'mustard')):
        post = [(-24 + dx, -50 + dy), (-18 + dx, -50 + dy), (-28 + dx, -116 + dy), (-35 + dx, -116 + dy)]
        art += cut(post, colour)
        art += leg((-26 + dx, -60 + dy), (34 + dx, 0 + dy), colour)
        art += leg((26 + dx, -54 + dy), (-30 + dx, 0 + dy), colour)
        if dx:
            back = [(-36, -118), (-20, -122), (-13, -84), (-29, -80)]
            art += laid(back, 'plum', ((-27, -999), (-27, 999)), 1.2) + cut(star(-25, -101, 5, 2.3), 'gold')
    pillow = [(-32, -64), (-16, -69), (38, -67), (44, -58), (30, -51), (-26, -52), (-34, -56)]
    art += laid(pillow, 'plum', along(-59), 2)
    for x in (-16, -2, 12):
        art += cut([(x, -64), (x + 2, -65), (x + 9, -56), (x + 7, -55)], 'gold')
        art += cut([(x + 8, -65), (x + 10, -64), (x + 3, -55), (x + 1, -56)], 'gold')
    return art


def chair_flat():
    """The same chair, folded."""
    art = leg((44, -14), (-62, -4), 'mustard_dark') + leg((-40, -16), (66, -3), 'mustard')
    pillow = [(-40, -13), (-20, -19), (30, -18), (44, -11), (40, -4), (-36, -5)]
    return art + laid(pillow, 'plum', along(-11), 2)


def card():
    """The goalkeeper's red card: the last thing that some players see."""
    return sheet(box(-14, -40, 14, 0), 'fire', ((5, 999), (5, -999)), 2)


def bale():
    """The prop RocketBlock before it is lit, so without its flames."""
    return borrowed('props/RocketBlock.svg', ('flame_1', 'flame_2', 'colliders'))


def crossbar():
    return borrowed('weapons/Crossbar.svg')


def flag():
    """A flag for the moon. There is no wind, so a rod along its top keeps it open."""
    art = sheet(box(-2.4, -186, 2.4, -16), 'paper', ((0, 999), (0, -999)), .6, False)
    art += cut([(-7, -26), (7, -26), (0, 6)], 'fire') + cut([(0, -26), (7, -26), (0, 6)], 'fire_dark')
    cloth = [(-2, -182)] + [(-2 - i * 9.5, -182 + (3 if i % 2 else 0)) for i in range(1, 8)]
    cloth += [(-68, -128)] + [(-2 - i * 9.5, -128 + (3 if i % 2 else 0)) for i in range(6, -1, -1)]
    art += sheet(cloth, 'slate')
    for i in (1, 3, 5):
        x1, x2 = -2 - i * 9.5, -2 - (i + 1) * 9.5
        art += cut([(x1, -182), (x2, -179), (x2, -125), (x1, -128)], 'slate_dark')
    art += disc(-36, -155, 15, 'paper') + disc(-30, -159, 12.6, 'slate')
    for x, y in ((-12, -170), (-56, -138), (-14, -140), (-58, -170)):
        art += cut(star(x, y, 3.6, 1.4, 4), 'gold')
    art += cut(box(-72, -186, 3, -182), 'gold') + cut(box(-72, -184, 3, -182), 'mustard_dark')
    return art + disc(0, -188, 4, 'gold')


def threads():
    """The threads that pull a fallen fighter up again.
    They hang down behind his hat and shoulder, and their upper ends are out of view."""
    return ''.join(cut(box(x - 1.3, -1600, x + 1.3, 0), 'paper') for x in (-13, 15))


THINGS = (threads, board, chair, chair_flat, card, bale, crossbar, flag)

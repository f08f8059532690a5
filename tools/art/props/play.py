#!/usr/bin/env python3
"""Draws the animations of a prop or weapon as strips of frames, from its files in assets/.
Needs the Debian package librsvg2-bin.

    tools/art/props/play.py OUT.png Turkey                all of its animations
    tools/art/props/play.py OUT.png Turkey flight_haste   only this one

-frames 8        frames per animation
-from S -to S    the seconds to show
-scale .6        size of the image"""
import json
import os
import re
import sys
import xml.etree.ElementTree as ET

sys.dont_write_bytecode = True
# Comes first, because it adds the folders of the others to the path.
from prop_parts import PROPS, INKS, group, matrix, n, render, save, silhouette, times  # noqa: E402
from joints import value  # noqa: E402
from kit import arguments, check_names, option  # noqa: E402

FOLDERS = '', '../weapons', '../weapons/pieces'


def animated():
    """Returns the names of all drawings with animations."""
    names = []
    for folder in FOLDERS:
        files = os.listdir(os.path.join(PROPS, folder))
        names += [file[:-4] for file in files if file.endswith('.svg') and file[:-4] + '.json' in files]
    return sorted(names)


class Player:
    def __init__(self, name):
        path = next(p for p in (os.path.join(PROPS, folder, name) for folder in FOLDERS)
                    if os.path.exists(p + '.json'))
        self.stands = 'weapons' not in path
        with open(path + '.json') as f:
            self.data = json.load(f)
        self.art = {}
        for g in ET.parse(path + '.svg').getroot():
            art = ''.join(ET.tostring(e, encoding='unicode') for e in g)
            self.art[g.get('id')] = re.sub(r' ?xmlns:?\w*="[^"]*"', '', art).replace('ns0:', '')

    def frame(self, animation, t):
        a, now = self.data['animations'][animation], {}
        moved_ = a['bones']['prop']
        for b in self.data['builds']['prop']['bones']:
            m = {c: value(keys, t) for c, keys in moved_.get(b['name'], {}).items()}
            own = matrix(b['x'] + m.get('x', 0), -b['y'] - m.get('y', 0), -b['angle'] - m.get('angle', 0),
                         m.get('sx', 1), m.get('sy', 1))
            now[b['name']] = times(now[b['parent']], own) if b['parent'] else own
        out = ''
        for slot in self.data['slots']:
            shown = [k[1] for k in a.get('slots', {}).get(slot['name'], []) if k[0] <= t + 1e-6]
            art = self.art.get(shown[-1] if shown else slot.get('art'))
            if art:
                place = 'matrix(%s)' % ' '.join('%.4f' % v for v in now[slot['bone']])
                for dx, dy, k in ((-3.2, 4.8, .10), (-1.5, 2.2, .17)):
                    out += ('<g opacity="%s" transform="translate(%s %s) %s">%s</g>'
                            % (n(k), dx, dy, place, silhouette(art)))
                out += '<g transform="%s">%s</g>' % (place, art)
        return out


if __name__ == '__main__':
    words = arguments(__doc__, 2)
    count = option(words, 'frames', 8)
    start = option(words, 'from', 0.)
    end = option(words, 'to', 0.)
    scale = option(words, 'scale', .6)
    png, name = words[:2]
    player, rows = Player(*check_names([name], animated())), []
    from make import extent
    for animation in check_names(words[2:], player.data['animations']) or player.data['animations']:
        last = end or player.data['animations'][animation]['length']
        moments = [start + (last - start) * i / max(count - 1, 1) for i in range(count)]
        rows.append((animation, [(t, player.frame(animation, t)) for t in moments]))
    boxes = [extent(art) for _, cells in rows for _, art in cells if art]
    x1 = max(min(b[0] for b in boxes), -700)
    y1 = max(min(b[1] for b in boxes), -800)
    x2 = min(max(b[2] for b in boxes), 700)
    y2 = min(max(b[3] for b in boxes) + 10, 500)
    w, h, art = (x2 - x1) * scale, (y2 - y1) * scale, ''
    ground = '<rect x="-999" width="2999" height="999" fill="%s"/>' % INKS['soil1'] if player.stands else ''
    for j, (animation, cells) in enumerate(rows):
        for i, (t, frame) in enumerate(cells):
            x, y, back = i * (w + 6), j * (h + 6), INKS[('hill1', 'sky3')[i % 2]]
            art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="%s %s %s %s">'
                    '<rect x="-999" y="-1999" width="2999" height="3999" fill="%s"/>%s%s</svg>'
                    % (x, y, w, h, x1, y1, x2 - x1, y2 - y1, back, ground, frame))
            art += ('<text x="%s" y="%s" font-family="Lato" font-weight="900" font-size="11" '
                    'fill="%s">%s %.2f</text>'
                    % (x + 5, y + 13, INKS['ink'], animation if not i else '', t))
    save(png[:-4] + '.svg',
         '<svg xmlns="http://www.w3.org/2000/svg" width="%s" height="%s">%s</svg>'
         % (count * (w + 6), len(rows) * (h + 6), group(art)))
    render(png[:-4] + '.svg', png)
    os.remove(png[:-4] + '.svg')

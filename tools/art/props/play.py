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
from prop_parts import PROPS, INKS, extent, matrix, render, save, multiply, with_shadow  # noqa: E402
from joints import value_at  # noqa: E402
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
    """A prop or weapon with its animations, read from assets/."""

    def __init__(self, name):
        path = next(p for p in (os.path.join(PROPS, folder, name) for folder in FOLDERS)
                    if os.path.exists(p + '.json'))
        self.has_ground = 'weapons' not in path
        with open(path + '.json') as f:
            self.data = json.load(f)
        self.art = {}
        for g in ET.parse(path + '.svg').getroot():
            art = ''.join(ET.tostring(e, encoding='unicode') for e in g)
            self.art[g.get('id')] = re.sub(r' ?xmlns:?\w*="[^"]*"', '', art).replace('ns0:', '')

    def places(self, animation, t):
        """Returns the matrix of each bone."""
        curves, out = self.data['animations'][animation]['bones']['prop'], {}
        for bone in self.data['builds']['prop']['bones']:
            change = {channel: value_at(keys, t) for channel, keys in curves.get(bone['name'], {}).items()}
            own = matrix(bone['x'] + change.get('x', 0), -bone['y'] - change.get('y', 0),
                         -bone['angle'] - change.get('angle', 0), change.get('sx', 1), change.get('sy', 1))
            out[bone['name']] = multiply(out[bone['parent']], own) if bone['parent'] else own
        return out

    def frame(self, animation, t):
        """Draws the prop at a time of an animation."""
        places, switches = self.places(animation, t), self.data['animations'][animation].get('slots', {})
        out = ''
        for slot in self.data['slots']:
            shown = [art for time, art in switches.get(slot['name'], []) if time <= t + 1e-6]
            art = self.art.get(shown[-1] if shown else slot.get('art'))
            if art:
                out += with_shadow(art, places[slot['bone']])
        return out


def draw_strips(rows, scale, has_ground):
    """Returns an SVG file with a strip of frames for each animation: (name, [(seconds, art)])."""
    boxes = [extent(art) for _, frames in rows for _, art in frames if art]
    x1 = max(min(b[0] for b in boxes), -700)
    y1 = max(min(b[1] for b in boxes), -800)
    x2 = min(max(b[2] for b in boxes), 700)
    y2 = min(max(b[3] for b in boxes) + 10, 500)
    width, height, art = (x2 - x1) * scale, (y2 - y1) * scale, ''
    ground = '<rect x="-999" width="2999" height="999" fill="%s"/>' % INKS['soil1'] if has_ground else ''
    for row, (animation, frames) in enumerate(rows):
        for column, (t, frame) in enumerate(frames):
            x, y = column * (width + 6), row * (height + 6)
            back = INKS['sky3' if column % 2 else 'hill1']
            art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="%s %s %s %s">'
                    '<rect x="-999" y="-1999" width="2999" height="3999" fill="%s"/>%s%s</svg>'
                    % (x, y, width, height, x1, y1, x2 - x1, y2 - y1, back, ground, frame))
            art += ('<text x="%s" y="%s" font-family="Lato" font-weight="900" font-size="11" '
                    'fill="%s">%s %.2f</text>'
                    % (x + 5, y + 13, INKS['ink'], '' if column else animation, t))
    return ('<svg xmlns="http://www.w3.org/2000/svg" width="%s" height="%s">%s</svg>'
            % (len(rows[0][1]) * (width + 6), len(rows) * (height + 6), art))


if __name__ == '__main__':
    words = arguments(__doc__, 2)
    count = option(words, 'frames', 8)
    start = option(words, 'from', 0.)
    end = option(words, 'to', 0.)
    scale = option(words, 'scale', .6)
    png, name = words[:2]
    player, rows = Player(*check_names([name], animated())), []
    for animation in check_names(words[2:], player.data['animations']) or player.data['animations']:
        last = end or player.data['animations'][animation]['length']
        moments = [start + (last - start) * i / max(count - 1, 1) for i in range(count)]
        rows.append((animation, [(t, player.frame(animation, t)) for t in moments]))
    svg = png[:-4] + '.svg'
    save(svg, draw_strips(rows, scale, player.has_ground))
    render(svg, png)
    os.remove(svg)

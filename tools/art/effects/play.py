#!/usr/bin/env python3
"""Draws effects from assets/effects/effects.json as strips of frames. Needs the Debian package librsvg2-bin.

    tools/art/effects/play.py OUT.png Hit Explosion
    tools/art/effects/play.py OUT.png Blood -at -40,120 -who GrannyPurl -place Desert

-times 0,.05,.1    seconds at which the frames are drawn
-at X,Y            where the effect is, in units from the feet of a fighter who faces right
-turn DEGREES      the direction of the effect
-speed X,Y         units per second, if the effect is carried along
-view WIDTH        units that a frame shows
-place Village     the location
-who RobinHood     the fighter, or `none`
-cell 220          width of a frame in pixels"""
import base64
import json
import math
import os
import random
import re
import sys
import tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.join(HERE, '..', 'kit'))
sys.dont_write_bytecode = True
from kit import (  # noqa: E402
    ASSETS, INKS, arguments, check_names, ink, load_puppet, moved, num, option, puppet, render, save)

STEP = 1 / 120
# {piece and colour of its text: an example of what the game writes on it}
SAMPLES = {'DamageScrap fire': '–34', 'DamageCritical paper': '–87', 'DodgePuff slate': 'Dodge',
           'DamageScrap hill3': '+12', 'DamageScrap slate': '+25 %'}


def read(*path):
    with open(os.path.join(*path)) as f:
        return f.read()


def load():
    return json.loads(read(ASSETS, 'effects', 'effects.json'))


def inner(svg):
    """The content of an SVG file, without ids."""
    return re.sub(r'^.*?<svg[^>]*>|</svg>\s*$| id="\w+"', '', svg, flags=re.S)


def find(piece):
    """Path of a piece, which belongs to the effects or to a weapon. None if there is no such piece."""
    for folder in ('effects/pieces', 'weapons/pieces', 'weapons'):
        path = os.path.join(ASSETS, folder, piece + '.svg')
        if os.path.exists(path):
            return path


def drawing(piece):
    return inner(read(find(piece)))


# ---------------------------------------------------------------- particles, y up

def curve(keys, t):
    """(width, height) at time t of [[t, both] or [t, width, height], ...].
    A single number means that it never changes."""
    if not isinstance(keys, list):
        return keys, keys
    for a, b in zip(keys, keys[1:]):
        if t < b[0]:
            u = max(0, t - a[0]) / (b[0] - a[0])
            return a[1] + (b[1] - a[1]) * u, a[-1] + (b[-1] - a[-1]) * u
    return keys[-1][1], keys[-1][-1]


class Player:
    """An effect that is playing. The ground is at y 0."""

    def __init__(self, effects, name, x=0, y=0, turn=0, seed=1):
        self.effects, self.random = effects, random.Random(seed)
        self.time, self.alive, self.sources = 0, [], []
        self.start(name, x, y, turn)
        self.emit_due()

    def choose(self, value):
        return self.random.uniform(*value) if isinstance(value, list) else value

    def start(self, name, x, y, turn):
        for order, part in enumerate(self.effects[name]):
            begin = self.time + part.get('at', 0)
            self.sources.append(dict(part=part, order=order, x=x, y=y, turn=turn, begin=begin, next=begin))

    def emit_due(self):
        for s in self.sources:
            part = s['part']
            while s['next'] < self.time + 1e-6:
                self.emit(s, round(self.choose(part.get('count', 1))))
                s['next'] = s['next'] + 1 / part['rate'] if 'rate' in part else math.inf
                if s['next'] > s['begin'] + part.get('time', math.inf):
                    s['next'] = math.inf
        self.sources = [s for s in self.sources if s['next'] < math.inf]

    def emit(self, source, count):
        part = source['part']
        low, high = part.get('angle', [0, 360])
        for i in range(count):
            degrees = low + (high - low) * (i + self.random.uniform(.1, .9)) / count + source['turn']
            c, s = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
            speed, ring = self.choose(part.get('speed', 0)), self.choose(part.get('ring', 0))
            w, h = part.get('area', (0, 0))
            x, y = part.get('place', (0, 0))
            x += source['x'] + self.random.uniform(-w, w) / 2 + c * ring
            y += source['y'] + self.random.uniform(-h, h) / 2 + s * ring
            if 'effect' in part:
                self.start(part['effect'], x, y, source['turn'])
                continue
            names = part['piece'] if isinstance(part['piece'], list) else [part['piece']]
            self.alive.append(dict(
                part=part,
                names=names if 'frames' in part else [self.random.choice(names)],
                order=source['order'],
                age=0,
                life=self.choose(part.get('life', math.inf)),
                x=x, y=y, middle=(x, y), vx=c * speed, vy=s * speed,
                turn=self.choose(part.get('turn', 0)) + (degrees if part.get('aim') else 0),
                spin=self.choose(part.get('spin', 0)),
                scale=self.choose(part.get('scale', 1)),
                phase=self.random.random(),
                share=i / count,
                lies=False, mirror=1, behind=part.get('layer') == 'back'))
            self.move(self.alive[-1], 0)

    def move(self, p, dt):
        part = p['part']
        keep = math.exp(-part.get('drag', 0) * dt)
        p['vx'], p['vy'] = p['vx'] * keep, (p['vy'] + part.get('gravity', 0) * dt) * keep
        p['x'], p['y'], p['turn'] = p['x'] + p['vx'] * dt, p['y'] + p['vy'] * dt, p['turn'] + p['spin'] * dt
        if 'flutter' in part or 'sway' in part:
            swing = math.sin(math.pi * (p['age'] * part.get('flutter', 1) + 2 * p['phase']))
            p['x'] += part.get('sway', 46) * min(1, p['age'] * 2) * swing * dt
        if part.get('aim') and part.get('gravity'):
            p['turn'] = math.degrees(math.atan2(p['vy'], p['vx']))
        if 'orbit' in part:
            rx, ry, turns = part['orbit']
            a = 2 * math.pi * (p['age'] * turns + p['share'])
            p['x'], p['y'] = p['middle'][0] + rx * math.cos(a), p['middle'][1] + ry * math.sin(a)
            p['behind'], p['mirror'] = math.sin(a) > 0, -1 if math.sin(a) * turns > 0 else 1
        if 'land' in part and p['y'] < 3 and p['vy'] < 0:
            p['y'] = 3
            if part['land'] and p['vy'] < -90:
                p['vx'], p['vy'], p['spin'] = p['vx'] * .7, -p['vy'] * part['land'], -p['spin'] * .6
            else:
                p['lies'], p['turn'] = True, 180 * round(p['turn'] / 180) + (p['phase'] - .5) * 40

    def step(self, dt=STEP):
        self.time += dt
        for p in list(self.alive):
            p['age'] += dt
            if p['age'] > p['life'] - 1e-6:
                self.alive.remove(p)
                if 'then' in p['part']:
                    self.start(p['part']['then'], p['x'], p['y'], 0)
            elif not p['lies']:
                self.move(p, dt)
        self.emit_due()

    def carry(self, dx, dy):
        """Moves the effect along with what carries it."""
        for each in self.sources + [p for p in self.alive if p['part'].get('stick')]:
            each['x'], each['y'] = each['x'] + dx, each['y'] + dy
            if 'middle' in each:
                each['middle'] = each['middle'][0] + dx, each['middle'][1] + dy

    def at(self, time, speed=(0, 0)):
        while self.time < time - 1e-6:
            self.carry(speed[0] * STEP, speed[1] * STEP)
            self.step()
        return self

    def seen(self):
        """What is visible, back to front: (particle, piece, width, height, opacity)."""
        for p in sorted(self.alive, key=lambda p: p['order']):
            part, t = p['part'], p['age'] / p['life'] if 'life' in p['part'] else p['age']
            w, h = curve(part.get('size', 1), t)
            w, h = w * p['scale'] * p['mirror'], h * p['scale']
            if 'flutter' in part and not p['lies']:
                w *= math.cos(2 * math.pi * (p['age'] * part['flutter'] + p['phase']))
            if abs(w) > .01 and abs(h) > .01:
                name = p['names'][int(p['age'] * part.get('frames', 0)) % len(p['names'])]
                yield p, name, w, h, curve(part.get('opacity', 1), t)[0]


# ---------------------------------------------------------------- images

def backdrop(place, x, width, low, high):
    """A part of a location around x, as a PNG image in base64."""
    art = ''
    for layer in json.loads(read(ASSETS, 'places', place, 'place.json'))['layers']:
        w, centre = layer['width'], x * layer['parallax'] - layer['width'] / 2
        first, last = (math.floor((x + s * width / 2 - centre) / w) if layer['tiled'] else 0 for s in (-1, 1))
        tile, sheet = inner(read(ASSETS, 'places', place, layer['name'] + '.svg')), ''
        for i in range(first, last + 1):
            sheet += '<g transform="translate(%s 0)">%s</g>' % (num(centre + i * w), tile)
        if layer['parallax'] < 1:
            flat = re.sub(r'fill="#\w+"', 'fill="%s"' % INKS['ink'], sheet)
            for k, dy in ((.05, -15), (.06, -9), (.08, -4)):
                art += '<g opacity="%s" transform="translate(0 %s)">%s</g>' % (k, dy, flat)
        art += sheet
    with tempfile.TemporaryDirectory() as folder:
        svg, png = os.path.join(folder, 'a.svg'), os.path.join(folder, 'a.png')
        save(svg,
             '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%s %s %s %s" width="%s" height="%s">%s</svg>'
             % (*map(num, (x - width / 2, -high, width, high - low, width, high - low)), art))
        render(svg, png, 700)
        if not os.path.exists(png):
            return ''
        with open(png, 'rb') as f:
            return base64.b64encode(f.read()).decode()


def words(x, y, size, text, colour='ink', more=''):
    return ('<text x="%s" y="%s" font-family="Lato" font-weight="900" font-size="%s" fill="%s"%s>%s</text>'
            % (num(x), num(y), size, ink(colour), more, text))


class Sheet:
    """An image of several strips, one below the other. To continue elsewhere, set `x` and `y`."""

    def __init__(self, cell=220):
        self.cell, self.x, self.y, self.size = cell, 0, 0, [0, 0]
        self.art, self.defs, self.known = '', '', set()

    def define(self, name, art):
        """Defines a piece and its silhouette in the SVG file."""
        if name not in self.known:
            self.known.add(name)
            flat = re.sub(r' opacity="[^"]*"', '', re.sub(r'fill="#\w+"', 'fill="%s"' % INKS['ink'], art))
            self.defs += '<g id="%s">%s</g><g id="%s_dark">%s</g>' % (name, art, name, flat)

    def piece(self, p, name, w, h, opacity):
        self.define(name, drawing(name))
        place = 'translate(%s %s) rotate(%s) ' % (num(p['x']), num(-p['y']), num(-p['turn']))
        place += 'scale(%s %s)' % (num(w), num(h))
        art = ''
        if p['part'].get('shadow', True):
            for k, dx, dy in ((.1, -3.2, 4.8), (.17, -1.5, 2.2)):
                art += ('<g opacity="%s" transform="translate(%s %s) %s"><use href="#%s_dark"/></g>'
                        % (num(k * opacity), dx, dy, place, name))
        art += '<g transform="%s" opacity="%s"><use href="#%s"/></g>' % (place, num(opacity), name)
        if 'text' in p['part']:
            size, colour = p['part']['text']
            text = SAMPLES.get('%s %s' % (name, colour), '34')
            text = words(0, size * .36, size, text, colour, ' text-anchor="middle"')
            art += '<g transform="%s">%s</g>' % (place, text)
        return art

    def show(self, effects, name, times, at=(0, 110), view=300, place='Village', who='RobinHood',
             turn=0, speed=(0, 0), seed=1, across=620, figures=None, title=None):
        """Adds a strip. `figures`: drawings of the fighter for each frame, which replace `who`."""
        low, high, k = -.1 * view, .8 * view, self.cell / view
        back = re.sub(r'\W', '_', 'back_%s_%s_%s' % (place, view, across))
        if back not in self.known:
            self.known.add(back)
            image = backdrop(place, across, view, low, high)
            self.defs += ('<image id="%s" x="%s" y="%s" width="%s" height="%s" '
                          'href="data:image/png;base64,%s"/>'
                          % (back, num(-view / 2), num(-high), num(view), num(high - low), image))
        if who and who not in self.known and not figures:
            self.known.add(who)
            self.defs += '<g id="%s">%s</g>' % (who, re.sub(r' id="\w+"', '', puppet(*load_puppet(who))))
        player = Player(effects, name, *at, turn, seed)
        self.art += words(self.x + 2, self.y + 13, 13, title or name)
        for i, t in enumerate(times):
            front, behind = '', ''
            for seen in player.at(t, speed).seen():
                if seen[0]['behind']:
                    behind += self.piece(*seen)
                else:
                    front += self.piece(*seen)
            figure = figures[i % len(figures)] if figures else '<use href="#%s"/>' % who if who else ''
            if speed != (0, 0):  # shows what leaves the trail
                self.define('Arrow', drawing('Arrow'))
                x, y = at[0] + speed[0] * t, at[1] + speed[1] * t
                way = math.degrees(math.atan2(speed[1], speed[0]))
                figure += ('<use href="#Arrow" transform="translate(%s %s) rotate(%s)"/>'
                           % (num(x), num(-y), num(-way)))
            x, y, h = self.x + i * (self.cell + 3), self.y + 18, (high - low) * k
            self.art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="%s %s %s %s" overflow="hidden">'
                         % (num(x), num(y), self.cell, num(h),
                            num(-view / 2), num(-high), num(view), num(high - low)))
            self.art += '<use href="#%s"/>%s%s%s</svg>' % (back, behind, figure, front)
            if i:
                self.art += words(x + self.cell, self.y + 13, 11, '%g' % t, more=' text-anchor="end"')
        self.y += h + 24
        self.size = [max(self.size[0], x + self.cell), max(self.size[1], self.y)]

    def save(self, path):
        (w, h), svg = self.size, path[:-4] + '.svg'
        save(svg,
             '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %s %s" width="%s" height="%s">'
             '<defs>%s</defs><rect width="%s" height="%s" fill="%s"/>%s</svg>'
             % (num(w), num(h), num(w), num(h), self.defs, num(w), num(h), INKS['hill1'], self.art))
        render(svg, path)
        os.remove(svg)


if __name__ == '__main__':
    out, *chosen = arguments(__doc__, 2)

    def numbers(name, otherwise):
        return tuple(float(v) for v in option(chosen, name, otherwise).split(','))

    times = numbers('times', '0,.04,.08,.15,.3,.7,1.5')
    at, speed = numbers('at', '0,110'), numbers('speed', '0,0')
    view, turn = option(chosen, 'view', 300.), option(chosen, 'turn', 0.)
    place = option(chosen, 'place', 'Village')
    who = option(chosen, 'who', 'RobinHood').replace('none', '')
    sheet = Sheet(option(chosen, 'cell', 220))
    for effect in check_names(chosen, load()):
        sheet.show(load(), effect, times, at, view, place, who, turn, speed)
    sheet.save(out)

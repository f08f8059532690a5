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
    ASSETS, INKS, arguments, check_names, drawing_names, ink, load_puppet, num, option, puppet, render, save)

STEP = 1 / 120  # seconds per step of the simulation
VIEW_X = 620    # the part of the location behind the effect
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
    path = find(piece)
    if not path:
        sys.exit('there is no piece "%s"' % piece)
    return inner(read(path))


# ---------------------------------------------------------------- particles, y up

def size_at(keys, t):
    """(width, height) at time t of [[t, both] or [t, width, height], ...].
    A single number means that it never changes."""
    if not isinstance(keys, list):
        return keys, keys
    for before, after in zip(keys, keys[1:]):
        if t < after[0]:
            u = max(0, t - before[0]) / (after[0] - before[0])
            return tuple(before[i] + (after[i] - before[i]) * u for i in (1, -1))
    return keys[-1][1], keys[-1][-1]


class Player:
    """An effect that is playing. The ground is at y 0. format.md explains the keys of its parts."""

    def __init__(self, effects, name, x=0, y=0, turn=0, seed=1):
        self.effects, self.random, self.time = effects, random.Random(seed), 0
        self.sources = []    # parts that still emit particles
        self.particles = []
        self.start(name, x, y, turn)
        self.emit_due()

    def choose(self, value):
        """The value, or a random one from a range [a, b]."""
        return self.random.uniform(*value) if isinstance(value, list) else value

    def start(self, name, x, y, turn):
        for order, part in enumerate(self.effects[name]):
            begin = self.time + part.get('at', 0)
            self.sources.append(dict(part=part, order=order, x=x, y=y, turn=turn, begin=begin, next=begin))

    def emit_due(self):
        for source in self.sources:
            part = source['part']
            while source['next'] < self.time + 1e-6:
                self.emit(source, round(self.choose(part.get('count', 1))))
                source['next'] = source['next'] + 1 / part['rate'] if 'rate' in part else math.inf
                if source['next'] > source['begin'] + part.get('time', math.inf):
                    source['next'] = math.inf
        self.sources = [source for source in self.sources if source['next'] < math.inf]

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
            self.particles.append(dict(
                part=part,
                names=names if 'frames' in part else [self.random.choice(names)],
                order=source['order'],
                age=0,
                life=self.choose(part.get('life', math.inf)),
                x=x, y=y, vx=c * speed, vy=s * speed,
                middle=(x, y),  # of its orbit
                turn=self.choose(part.get('turn', 0)) + (degrees if part.get('aim') else 0),
                spin=self.choose(part.get('spin', 0)),
                scale=self.choose(part.get('scale', 1)),
                phase=self.random.random(),  # of its flutter
                share=i / count,             # where in the orbit it starts, from 0 to 1
                lies=False, mirror=1, behind=part.get('layer') == 'back'))
            self.move(self.particles[-1], 0)

    def move(self, p, dt):
        """Moves a particle by `dt` seconds."""
        part = p['part']
        drag = math.exp(-part.get('drag', 0) * dt)
        p['vx'], p['vy'] = p['vx'] * drag, (p['vy'] + part.get('gravity', 0) * dt) * drag
        p['x'], p['y'], p['turn'] = p['x'] + p['vx'] * dt, p['y'] + p['vy'] * dt, p['turn'] + p['spin'] * dt
        if 'flutter' in part or 'sway' in part:
            swing = math.sin(math.pi * (p['age'] * part.get('flutter', 1) + 2 * p['phase']))
            p['x'] += part.get('sway', 46) * min(1, p['age'] * 2) * swing * dt
        if part.get('aim') and part.get('gravity'):
            p['turn'] = math.degrees(math.atan2(p['vy'], p['vx']))
        if 'orbit' in part:
            rx, ry, turns = part['orbit']
            angle = 2 * math.pi * (p['age'] * turns + p['share'])
            p['x'], p['y'] = p['middle'][0] + rx * math.cos(angle), p['middle'][1] + ry * math.sin(angle)
            p['behind'] = math.sin(angle) > 0
            p['mirror'] = -1 if math.sin(angle) * turns > 0 else 1
        if 'land' in part and p['y'] < 3 and p['vy'] < 0:
            p['y'] = 3
            if part['land'] and p['vy'] < -90:
                p['vx'], p['vy'], p['spin'] = p['vx'] * .7, -p['vy'] * part['land'], -p['spin'] * .6
            else:
                p['lies'], p['turn'] = True, 180 * round(p['turn'] / 180) + (p['phase'] - .5) * 40

    def step(self):
        self.time += STEP
        for p in list(self.particles):
            p['age'] += STEP
            if p['age'] > p['life'] - 1e-6:
                self.particles.remove(p)
                if 'then' in p['part']:
                    self.start(p['part']['then'], p['x'], p['y'], 0)
            elif not p['lies']:
                self.move(p, STEP)
        self.emit_due()

    def carry(self, dx, dy):
        """Moves the effect along with what carries it."""
        for each in self.sources + [p for p in self.particles if p['part'].get('stick')]:
            each['x'], each['y'] = each['x'] + dx, each['y'] + dy
            if 'middle' in each:
                each['middle'] = each['middle'][0] + dx, each['middle'][1] + dy

    def at(self, time, speed=(0, 0)):
        """Plays until `time`. `speed`: of what carries the effect."""
        while self.time < time - 1e-6:
            self.carry(speed[0] * STEP, speed[1] * STEP)
            self.step()
        return self

    def seen(self):
        """What is visible, back to front: (particle, piece, width, height, opacity)."""
        for p in sorted(self.particles, key=lambda p: p['order']):
            part, t = p['part'], p['age'] / p['life'] if 'life' in p['part'] else p['age']
            w, h = size_at(part.get('size', 1), t)
            w, h = w * p['scale'] * p['mirror'], h * p['scale']
            if 'flutter' in part and not p['lies']:
                w *= math.cos(2 * math.pi * (p['age'] * part['flutter'] + p['phase']))
            if abs(w) > .01 and abs(h) > .01:
                name = p['names'][int(p['age'] * part.get('frames', 0)) % len(p['names'])]
                yield p, name, w, h, size_at(part.get('opacity', 1), t)[0]


# ---------------------------------------------------------------- images

def backdrop(place, x, width, low, high):
    """A part of a location around x, as a PNG image in base64."""
    art = ''
    for layer in json.loads(read(ASSETS, 'places', place, 'place.json'))['layers']:
        tile = inner(read(ASSETS, 'places', place, layer['name'] + '.svg'))
        left = x * layer['parallax'] - layer['width'] / 2  # of the tile in the middle
        first = last = 0
        if layer['tiled']:
            first = math.floor((x - width / 2 - left) / layer['width'])
            last = math.floor((x + width / 2 - left) / layer['width'])
        tiles = ''.join('<g transform="translate(%s 0)">%s</g>' % (num(left + i * layer['width']), tile)
                        for i in range(first, last + 1))
        if layer['parallax'] < 1:
            flat = re.sub(r'fill="#\w+"', 'fill="%s"' % INKS['ink'], tiles)
            for opacity, dy in ((.05, -15), (.06, -9), (.08, -4)):
                art += '<g opacity="%s" transform="translate(0 %s)">%s</g>' % (opacity, dy, flat)
        art += tiles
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


def caption(x, y, size, text, colour='ink', more=''):
    return ('<text x="%s" y="%s" font-family="Lato" font-weight="900" font-size="%s" fill="%s"%s>%s</text>'
            % (num(x), num(y), size, ink(colour), more, text))


class Sheet:
    """An image of several strips, one below the other. To continue elsewhere, set `x` and `y`."""

    def __init__(self, cell=220):
        self.cell, self.x, self.y, self.size = cell, 0, 0, [0, 0]
        self.art, self.defs = '', ''
        self.defined = set()  # the ids in `defs`

    def define(self, name, make):
        """Adds an SVG definition, which make() returns, unless there is one with this id."""
        if name not in self.defined:
            self.defined.add(name)
            self.defs += make()
        return name

    def define_piece(self, name):
        """Defines a piece, and its silhouette as NAME_dark."""
        def make():
            art = drawing(name)
            flat = re.sub(r' opacity="[^"]*"', '', re.sub(r'fill="#\w+"', 'fill="%s"' % INKS['ink'], art))
            return '<g id="%s">%s</g><g id="%s_dark">%s</g>' % (name, art, name, flat)
        return self.define(name, make)

    def define_backdrop(self, place, view, low, high):
        def make():
            return ('<image id="%s" x="%s" y="%s" width="%s" height="%s" href="data:image/png;base64,%s"/>'
                    % (name, num(-view / 2), num(-high), num(view), num(high - low),
                       backdrop(place, VIEW_X, view, low, high)))
        name = re.sub(r'\W', '_', 'back_%s_%s' % (place, view))
        return self.define(name, make)

    def define_fighter(self, who):
        def make():
            return '<g id="%s">%s</g>' % (who, re.sub(r' id="\w+"', '', puppet(*load_puppet(who))))
        return self.define(who, make)

    def piece(self, particle, name, width, height, opacity):
        """Draws what `Player.seen` yields."""
        self.define_piece(name)
        place = 'translate(%s %s) rotate(%s) scale(%s %s)' % tuple(map(num, (
            particle['x'], -particle['y'], -particle['turn'], width, height)))
        art = ''
        if particle['part'].get('shadow', True):
            for strength, dx, dy in ((.1, -3.2, 4.8), (.17, -1.5, 2.2)):
                art += ('<g opacity="%s" transform="translate(%s %s) %s"><use href="#%s_dark"/></g>'
                        % (num(strength * opacity), dx, dy, place, name))
        art += '<g transform="%s" opacity="%s"><use href="#%s"/></g>' % (place, num(opacity), name)
        if 'text' in particle['part']:
            size, colour = particle['part']['text']
            text = SAMPLES.get('%s %s' % (name, colour), '34')
            text = caption(0, size * .36, size, text, colour, ' text-anchor="middle"')
            art += '<g transform="%s">%s</g>' % (place, text)
        return art

    def show(self, effects, name, times, at=(0, 110), view=300, place='Village', who='RobinHood',
             turn=0, speed=(0, 0), figures=None):
        """Adds a strip. The arguments are those of this program.
        `figures`: drawings of the fighter for each frame, which replace `who`."""
        low, high = -.1 * view, .8 * view
        height = (high - low) * self.cell / view
        back = self.define_backdrop(place, view, low, high)
        if not figures:
            figures = ['<use href="#%s"/>' % self.define_fighter(who) if who else '']
        player = Player(effects, name, *at, turn)
        self.art += caption(self.x + 2, self.y + 13, 13, name)
        for i, t in enumerate(times):
            front, behind = '', ''
            for particle, *look in player.at(t, speed).seen():
                if particle['behind']:
                    behind += self.piece(particle, *look)
                else:
                    front += self.piece(particle, *look)
            figure = figures[i % len(figures)]
            if speed != (0, 0):
                figure += self.carrier(at[0] + speed[0] * t, at[1] + speed[1] * t, speed)
            x = self.x + i * (self.cell + 3)
            self.art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="%s %s %s %s" overflow="hidden">'
                         % (num(x), num(self.y + 18), self.cell, num(height),
                            num(-view / 2), num(-high), num(view), num(high - low)))
            self.art += '<use href="#%s"/>%s%s%s</svg>' % (back, behind, figure, front)
            if i:
                self.art += caption(x + self.cell, self.y + 13, 11, '%g' % t, more=' text-anchor="end"')
        self.y += height + 24
        self.size = [max(self.size[0], x + self.cell), max(self.size[1], self.y)]

    def carrier(self, x, y, speed):
        """An arrow that carries the effect."""
        degrees = math.degrees(math.atan2(speed[1], speed[0]))
        return ('<use href="#%s" transform="translate(%s %s) rotate(%s)"/>'
                % (self.define_piece('Arrow'), num(x), num(-y), num(-degrees)))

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
        values = option(chosen, name, otherwise)
        try:
            return tuple(map(float, values.split(',')))
        except ValueError:
            sys.exit('-%s needs numbers such as %s, not %s' % (name, otherwise, values))

    times = numbers('times', '0,.04,.08,.15,.3,.7,1.5')
    at, speed = numbers('at', '0,110'), numbers('speed', '0,0')
    view, turn = option(chosen, 'view', 300.), option(chosen, 'turn', 0.)
    place = option(chosen, 'place', 'Village')
    who = option(chosen, 'who', 'RobinHood')
    check_names([place], sorted(os.listdir(os.path.join(ASSETS, 'places'))))
    check_names([who], ['none', *drawing_names('figures')])
    sheet = Sheet(option(chosen, 'cell', 220))
    for effect in check_names(chosen, load()):
        sheet.show(load(), effect, times, at, view, place, who.replace('none', ''), turn, speed)
    sheet.save(out)

"""Draws finishing scenes as strips of frames: the winner with his prop, the victim, and effects.
Needs the Debian package librsvg2-bin.

    python3 tools/art/animation/scenes.py                             all, into build/pictures/scenes.png
    python3 tools/art/animation/scenes.py OUT.png fatality_punch...   only these animations

-from S -to S    the seconds to show
-frames 8        frames between them
-cell 260        width of a frame in pixels
-wrap 6          frames per line"""
import functools
import importlib.util
import math
import os
import sys

sys.dont_write_bytecode = True
import clips  # noqa: E402,F401
import fatalities  # noqa: E402,F401
import kit  # noqa: E402
import motion  # noqa: E402
import play  # noqa: E402
from joints import add_tracks, bone_matrices, matrix, multiply  # noqa: E402
from play import Drawing, load, svg_matrix  # noqa: E402

HERE = os.path.dirname(os.path.abspath(__file__))
GRAVITY = 981  # units/s²
# The bones with a physics body. When a fighter falls apart, all others stay with their parent.
BODIES = ('body', 'head', 'arm_l', 'arm_r', 'forearm_l', 'forearm_r', 'hand_l', 'hand_r',
          'thigh_l', 'thigh_r', 'shin_l', 'shin_r')


def import_from(path):
    """Imports a module from another folder, such as effects/play.
    A plain import would find the module of the same name in this folder."""
    file = os.path.join(HERE, '..', path + '.py')
    spec = importlib.util.spec_from_file_location(path.replace('/', '_'), file)
    module = importlib.util.module_from_spec(spec)
    spec.loader.exec_module(module)
    return module


effects = import_from('effects/play')
PIECES = effects.Sheet()  # collects the pieces of effects that the image needs
DRAWINGS = []             # all that the image needs


@functools.lru_cache(None)
def drawing(name):
    DRAWINGS.append(Drawing(os.path.join(kit.ASSETS, name + '.svg')))
    return DRAWINGS[-1]


@functools.lru_cache(None)
def clip(name):
    return load('animation/animations/%s.json' % name)


def tracks(*clips):
    """[(animation, time)] from names of clips. Loops start again after their end."""
    return [(clip(name), t % clip(name)['length'] if motion.CLIPS[name]['loop'] else t) for name, t in clips]


def bones(who, *clips):
    """{bone: matrix} of a fighter who stands at 0,0."""
    build = drawing('figures/' + who).build
    return bone_matrices(play.SKELETON['builds'][build]['bones'], add_tracks(build, tracks(*clips))[0])


def actor(who, *clips, x=0, y=0, flipped=False, **more):
    """A fighter in [(clip, time), ...], at a place on the stage."""
    d = drawing('figures/' + who)
    return kit.group(play.puppet(d, d.build, tracks(*clips), **more), x, -y, sx=-1 if flipped else 1, sy=1)


@functools.lru_cache(None)
def prop_skeleton(name):
    """The skeleton of a prop, with slots for its riders where the drawing has their seats."""
    data = load('props/%s.json' % name)
    bones, slots = {b['name'] for b in data['builds']['prop']['bones']}, {s['name']: s for s in data['slots']}
    groups = [group for group in drawing('props/' + name).order if group in bones]
    return dict(data, slots=[slots.get(group, dict(name=group, bone=group)) for group in groups])


def prop(name, animation, t, x=0, y=0, **more):
    skeleton = prop_skeleton(name)
    data = skeleton['animations'][animation]
    tracks = [(data, t % data['length'] if t > data['length'] else t)]
    return kit.group(play.puppet(drawing('props/' + name), 'prop', tracks, skeleton=skeleton, **more), x, -y)


def placed(path, m):
    """A whole drawing, placed by a bone's matrix."""
    return '<g transform="%s">%s</g>' % (svg_matrix(m), ''.join(drawing(path).whole))


def burst(who, clips, t, push, **more):
    """A fighter whose parts came off t seconds ago.
    push(dx, dy) returns the speed of a part that was there, seen from the body."""
    build, start = drawing('figures/' + who).build, bones(who, *clips)
    parent = {b['name']: b['parent'] for b in play.SKELETON['builds'][build]['bones']}

    def thrown(bone, m):
        while bone not in BODIES:
            bone = parent[bone] or 'body'
        x, y = start[bone][4:]
        speed_x, speed_y = push(x - start['body'][4], y - start['body'][5])
        turn = (BODIES.index(bone) * 97 % 7 - 3) * 150 * t  # each part rotates at a speed of its own
        height = y + speed_y * t - GRAVITY / 2 * t * t
        if t > .3 or speed_y < 0:
            height = max(height, 12)
        return multiply(matrix(x + speed_x * t, height, turn), multiply(matrix(-x, -y), m))
    return actor(who, *clips, thrown=thrown, **more)


def spray(t, x, y, *names):
    """Effects that started t seconds ago. Nothing if t is below 0."""
    if t < 0:
        return ''
    players = [effects.Player(effects.load(), name, x, y, 0, i + 1) for i, name in enumerate(names)]
    return ''.join(PIECES.piece(*seen) for player in players for seen in player.at(t).seen())


def around(force):
    """A `push` for `burst`: at right angles to the direction from the body to the part."""
    def push(dx, dy):
        if abs(dx) + abs(dy) <= 1:
            return 0, force
        return -dy / math.hypot(dx, dy) * force, dx / math.hypot(dx, dy) * force
    return push


# ---------------------------------------------------------------- the scenes: each returns its art at a time

SPEED = 620  # of the motorbike and the dustcart; units per second


def bike(name):
    """The view follows the motorbike, except when it shows where the block comes down."""
    def scene(t):
        art = prop('Bike', 'ride', t, guests={'seat': actor('FarmerBuck', (name, t))})
        if name != 'fatality_archi_action':
            return art
        flight, victim, hit = t - .84, [('stand_up', 0)], 2.95  # `flight`: seconds since the block's release
        if hit < t < 3.5:
            return (burst('Grumbart', victim, t - hit, around(700), flipped=True)
                    + spray(t - hit, 0, 60, 'FatalityGuts', 'FatalityExplode'))
        if 2.5 < t < 3.5:
            return (actor('Grumbart', *victim, flipped=True)
                    + prop('RocketBlock', 'fly', t, y=330 + 900 * flight - GRAVITY / 2 * flight * flight))
        art = actor('Grumbart', *victim, x=-92 - flight * SPEED, flipped=True) + art
        if flight > 0:
            art += prop('RocketBlock', 'fly', t, x=-92 - flight * SPEED, y=330 + 900 * flight)
        return art
    return scene


def cart(name):
    def scene(t):
        x = 330 + (1 - t) * SPEED if name == 'fatality_loop' else 400
        art = prop('TrashCar', name, t, guests={'seat': actor('BaronRubbish', (name, t))})
        victim = [('stand_up', 0)]
        if name == 'fatality_loop':
            return actor('RobinHood', *victim, x=x, flipped=True) + art
        return (art + kit.group(burst('RobinHood', victim, max(t - .07, 0), around(620), flipped=True), x)
                + spray(t - .07, x, 60, 'FatalityGuts', 'FatalityExplode'))
    return scene


def skate(t):
    hits = [e[0] for e in clip('fatality_skateboard_final')['events']]
    sunk = 26 * sum(min(1, max(0, (t - h) / .1)) for h in hits[:4])
    head, gone = ('head', 'eyes', 'mouth', 'brow_r', 'brow_l', 'head_front'), t - hits[4]
    victim = actor('Grumbart', ('finish_him', t + .3), y=-sunk, flipped=True, hidden=head if gone > 0 else ())
    art = victim + ground(-900, 900, -300)
    if gone > 0:
        x, y = bones('Grumbart', ('finish_him', hits[4] + .3))['head'][4:]
        others = [s['name'] for s in play.SKELETON['slots'] if s['name'] not in head]
        flying = kit.group(actor('Grumbart', ('default', 0), flipped=True, hidden=others), 0, 134)
        height = max(y - sunk + 620 * gone - GRAVITY / 2 * gone ** 2, 5)
        art += kit.group(flying, -x - 700 * gone, -height, -500 * gone)
        art += spray(gone, -x, y - sunk, 'FatalityBrain')
    return art + actor('Kim', ('fatality_skateboard_final', t))


def chair(t):
    hit = 2.54
    if t < hit:
        victim = actor('SirTinpot', ('stand_up', 0), x=60, flipped=True)
    else:
        victim = spray(t - hit, 50, 40, 'FatalityGuts', 'FatalityExplode')
    return victim + actor('ElCojin', ('tav_rek_fatality', t))


def keeper(name):
    def scene(t):
        limp, up = [('brutality_ron_reaction', .3)], t - 1.28
        if name == 'fatality' and t > 3.6:
            victim = kit.group(burst('Bobble', limp, t - 3.6, around(600), flipped=True), 0, -240)
            victim += spray(t - 3.6, 0, 330, 'FatalityBlood')
        elif name == 'fatality':
            victim = actor('Bobble', *limp, y=240, flipped=True)
        elif up > 0:
            victim = actor('Bobble', *limp, y=700 * up - GRAVITY / 2 * up * up, flipped=True)
        else:
            victim = actor('Bobble', ('finish_him', t), flipped=True)
        return victim + actor('Glover', (name, t))
    return scene


def moon(t):
    """The moon lands at 1.75 s."""
    clips = [('fatality_flag', t)] + ([('fatality_flag_loop', t - 1.6)] if t > 1.6 else [])
    y = 210 * min(1, max(0, (1.75 - t) / .12))
    art = actor('Toffy', ('death_by_guillotine', t), x=20, flipped=True) if y else ''
    art += prop('Moon', 'idle', t, y=y, guests={'cosmonaut': actor('LunaLander', *clips)})
    return art + spray(t - 1.75, 20, 10, 'FatalityGuts', 'FatalityBlood')


def carrier(name):
    def scene(t):
        m = bones('TackleTank', (name, t))['ball_idle_out']
        if name == 'brutality_run':
            x = 500 - t * 1100
            victim = actor('MadameCrumb', ('ball_panic', t), x=x, flipped=True)
            hold = bones('MadameCrumb', ('ball_panic', t))['ball_brutality']
            return (victim + placed('weapons/BurningBallUpgrade', (.9, 0, 0, .9, x - hold[4] - 26, hold[5]))
                    + actor('TackleTank', (name, t)))
        art = ''
        if t < 1:
            def push(dx, dy):
                return -700 + 2 * dx, 260 + 2 * dy
            art = kit.group(burst('MadameCrumb', [('ball_panic', .1)], t, push, flipped=True), 30)
        return (art + actor('TackleTank', (name, t))
                + placed('weapons/BurningBallUpgrade', multiply(m, (1, 0, 0, 1, -30, 0)))
                + spray(t, 50, 100, 'FatalityGuts'))
    return scene


def surfer(name):
    """The kite hangs on her bone `root`, with its seat at her feet, and has waves only near the ground.
    The victim stands where she will arrive."""
    def scene(t):
        x, y, victim = {
            'ride': (-420 + 300 * t, 0, 300),
            'jump': (-200 + 300 * t, 190 * math.sin(min(1, t / .9) * math.pi / 2), 330),
            'attack': (70 + 520 * t, 190 - 210 * t, 330),
            'land': (0, 85 * max(0, 1 - t / 1.2) ** 2, None),
        }[name.split('_')[2]]
        root = bones('Breeza', (name, t))['root']
        kite = prop('Kite', 'ride', t, 6, -26, hidden=('wave',) if y > 60 else ())
        if victim is None:
            art = burst('PostmanPell', [('finish_him', 1)], t, around(600), flipped=True)
            art += spray(t, 0, 90, 'FatalityGuts', 'FatalityExplode')
        else:
            art = actor('PostmanPell', ('finish_him', t), x=victim, flipped=True)
        art += '<g transform="translate(%s %s) %s">%s</g>' % (x, -y, svg_matrix(root), kite)
        return art + actor('Breeza', (name, t), x=x, y=y)
    return scene


def ground(x1, x2, low=-60):
    return (kit.cut([(x1, 0), (x2, 0), (x2, -low), (x1, -low)], 'soil1')
            + kit.cut([(x1, 0), (x2, 0), (x2, 8), (x1, 8)], 'grass'))


# {clip: (scene, times of its frames, (left, right, low, high) of the view, location)}
SCENES = {
    'fatality_archi_idle': (bike('fatality_archi_idle'), (0, .2, .4, .6, .8, 1, 1.2, 1.32, 1.5, 1.7),
                            (-210, 210, -40, 360), 'Village'),
    'fatality_archi_action': (bike('fatality_archi_action'), (0, .2, .5, .66, .8, .9, 1.8, 2.84, 3, 3.7),
                              (-240, 240, -40, 480), 'Village'),
    'fatality_archi_cheer': (bike('fatality_archi_cheer'), (0, .06, .12, .18, .24, .3, .36, .42, .48, .54),
                             (-210, 210, -40, 360), 'Village'),
    'fatality_loop': (cart('fatality_loop'), (0, .12, .24, .36, .48, .6, .7, .8, .9, 1),
                      (-250, 440, -40, 400), 'Brooklyn'),
    'fatality_punch': (cart('fatality_punch'), (0, .06, .1, .2, .34, .5, .76, 1.04, 1.2, 1.45),
                       (-250, 500, -40, 440), 'Brooklyn'),
    'fatality_skateboard_final': (skate, (.94, 1.2, 1.42, 1.92, 2.3, 2.44, 3.14, 4.16, 4.32, 4.6),
                                  (-190, 250, -50, 440), 'City'),
    'tav_rek_fatality': (chair, (.24, .36, .96, 1.02, 1.2, 1.6, 2.1, 2.52, 2.56, 2.7),
                         (-110, 210, -30, 320), 'Tropico'),
    'fatality_appear': (keeper('fatality_appear'), (.36, .42, .5, .72, .94, 1.14, 1.28, 1.36, 1.56, 1.9),
                        (-290, 150, -30, 450), 'Winter'),
    'fatality': (keeper('fatality'), (0, .22, .38, .82, 1.26, 1.7, 2.2, 2.55, 2.9, 3.12),
                 (-200, 200, -30, 470), 'Winter'),
    'fatality_flag': (moon, (0, .3, .62, .72, 1.1, 1.24, 1.34, 1.5, 1.66, 1.9),
                      (-230, 230, -30, 760), 'Space'),
    'fatality_flag_loop': (lambda t: moon(1.9 + t), (0, .04, .08, .13, .17, .22, .26, .3, .35, .39),
                           (-230, 230, 250, 560), 'Space'),
    'brutality_run': (carrier('brutality_run'), (0, .03, .06, .1, .13, .16, .19, .22, .25, .28),
                      (-130, 300, -30, 290), 'Desert'),
    'brutality_collision': (carrier('brutality_collision'),
                            (0, .08, .24, .54, .8, 1.24, 1.52, 1.74, 2.42, 2.9),
                            (-130, 260, -30, 290), 'Desert'),
    'fatality_kite_ride': (surfer('fatality_kite_ride'), (0, .2, .4, .6, .8, .92, 1.04, 1.16, 1.3, 1.5),
                           (-480, 400, -40, 500), 'Swamps'),
    'fatality_kite_jump': (surfer('fatality_kite_jump'), (0, .1, .2, .3, .4, .5, .6, .7, .8, .9),
                           (-320, 560, -40, 660), 'Swamps'),
    'fatality_kite_attack': (surfer('fatality_kite_attack'), (0, .05, .1, .15, .2, .25, .3, .35, .4, .45),
                             (-120, 640, -40, 600), 'Swamps'),
    'fatality_kite_land': (surfer('fatality_kite_land'), (0, .06, .14, .3, .45, .62, .84, 1.1, 1.5, 1.9),
                           (-260, 500, -40, 520), 'Swamps'),
}


def tag(x, y, size, text, colour='paper', letters='ink'):
    w, h = 12 + .56 * size * len(text), size * 1.4
    return (kit.cut([(x, y), (x + w, y), (x + w - 4, y + h), (x, y + h)], colour)
            + effects.caption(x + 6, y + h * .74, size, text, letters))


def save_rows(path, rows, cell):
    """Draws rows of frames: (animation, [(time, art)], (left, right, low, high) of the view, location).
    `cell`: width of a frame in pixels."""
    art, y = '', 0
    backdrops = {}  # {(view, location): the id of its image}
    for name, frames, view, where in rows:
        left, right, low, high = view
        height = (high - low) * (cell - 4) / (right - left)
        back = backdrops.setdefault((view, where), 'back%d' % len(backdrops))
        last = frames[0][0] - .001
        for i, (t, frame) in enumerate(frames):
            art += ('<svg x="%s" y="%s" width="%s" height="%s" viewBox="%s %s %s %s">'
                    '<use href="#%s"/>%s</svg>'
                    % (i * cell + 2, y, cell - 4, height, left, -high, right - left, high - low, back, frame))
            art += effects.caption(i * cell + 8, y + height - 5, 11, '%.2f' % t, 'paper')
            for time, event in clip(name).get('events', []):
                if last < time <= t:
                    art += tag(i * cell + 40, y + height - 17, 11, event, 'fire', 'paper')
            last = t
        art += tag(2, y, 15, name)
        y += height + 4
    defs = ''
    for ((left, right, low, high), where), back in backdrops.items():
        image = effects.backdrop(where, 620 + (left + right) / 2, right - left, low, high)
        defs += ('<image id="%s" x="%s" y="%s" width="%s" height="%s" href="data:image/png;base64,%s"/>'
                 % (back, left, -high, right - left, high - low, image))
    defs += PIECES.defs + ''.join(drawn.defs() for drawn in play.SHARED + DRAWINGS)
    width, svg = max(len(frames) for _, frames, _, _ in rows) * cell, path[:-4] + '.svg'
    kit.save(svg,
             '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %s %s" width="%s" height="%s">'
             '<defs>%s</defs><rect width="100%%" height="100%%" fill="%s"/>%s</svg>'
             % (width, y, width, y, defs, kit.INKS['ink'], art))
    kit.render(svg, path)
    os.remove(svg)


if __name__ == '__main__':
    words = kit.arguments(__doc__)
    chosen_times = kit.frame_times(words, kit.option(words, 'frames', 8))
    per_line = kit.option(words, 'wrap', 99)
    cell = kit.option(words, 'cell', 260)
    path, *names = words or [os.path.join(kit.PREVIEWS, 'scenes.png')]
    rows = []
    for name in kit.check_names(names, SCENES) or SCENES:
        scene, times, view, where = SCENES[name]
        frames = [(t, scene(t)) for t in chosen_times or times]
        rows += [(name, frames[i:i + per_line], view, where) for i in range(0, len(frames), per_line)]
    save_rows(path, rows, cell)

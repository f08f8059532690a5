#!/usr/bin/env python3
"""Makes the fighters' skeleton and animations.
Writes skeleton.json, things.svg and animations/NAME.json in assets/animation/.

    tools/art/animation/make.py            all animations
    tools/art/animation/make.py NAME...    only these, such as idle

Reports loops that jump at their end, feet in the ground and collision shapes that aren't convex."""
import json
import os
import sys
from multiprocessing import Pool

sys.dont_write_bytecode = True
import rig  # noqa: E402
import motion  # noqa: E402
import clips  # noqa: E402,F401
import fatalities  # noqa: E402,F401
import belongings  # noqa: E402
import kit  # noqa: E402
from joints import json_lines  # noqa: E402

OUT = os.path.join(kit.ASSETS, 'animation')
# Drawings whose parts animations can show besides the fighter: the bow, and things from belongings.py.
THINGS = ['weapons/Bow', 'animation/things']
# [from, to, seconds] of blends between two animations. The first match counts; all others take 0.1 s.
BLENDS = [['*', 'fatality_appear', 0], ['bow_draw*', 'bow_shot', 0], ['grenade_draw', 'grenade_shot', 0],
          ['*', 'idle', .2], ['*', 'lose', .2], ['*', 'finish_him', .2],
          ['*', 'death_*', .2], ['*', 'stand_up', .2]]
FLAT = ('mouth', 'eyes', 'brow_r', 'brow_l')  # printed on the face, so without a shadow


def save(path, text):
    os.makedirs(os.path.dirname(os.path.join(OUT, path)), exist_ok=True)
    with open(os.path.join(OUT, path), 'w') as f:
        f.write(text)


def skeleton():
    """Writes skeleton.json. All builds have the same slots, but bones and collision shapes of their own."""
    builds = {}
    for build in rig.BUILDS:
        bones = [dict(name=name, parent=parent, x=motion.tidy(x, 1), y=motion.tidy(y, 1),
                      angle=angle, length=length)
                 for name, parent, x, y, angle, length in rig.bones(build)]
        boxes = {slot: json.dumps([motion.tidy(v, 1) for point in points for v in point])
                 for slot, points in rig.boxes(build).items()}
        builds[build] = json_lines({'bones': json_lines(bones, 3), 'boxes': json_lines(boxes, 3)}, 2)
    slots = []
    for name, bone, art in rig.slots():
        slots.append(dict(name=name, bone=bone))
        if art:
            slots[-1]['art'] = art
        if name in FLAT:
            slots[-1]['shadow'] = False
    out = {'slots': json_lines(slots, 1), 'things': json.dumps(THINGS), 'blends': json.dumps(BLENDS),
           'builds': json_lines(builds, 1)}
    save('skeleton.json', json_lines(out, 0) + '\n')


def things():
    art = ''.join('\n' + kit.group(thing(), name=thing.__name__) for thing in belongings.THINGS)
    kit.save(os.path.join(OUT, 'things.svg'),
             '<svg xmlns="http://www.w3.org/2000/svg" viewBox="-140 -130 280 200" width="560" height="400">'
             '%s\n</svg>\n' % art)


def faces(c):
    """Keys for eyes and mouth, including blinks. They change early in the movement to the next pose."""
    out = {}
    for slot in ('eyes', 'mouth'):
        keys = [(0, c['keys'][0]['pose'][slot])]
        for a, b in zip(c['keys'], c['keys'][1:]):
            if b['pose'][slot] != keys[-1][1]:
                keys.append((b['time'] - min(b['over'] or 9, b['time'] - a['time']) * .7, b['pose'][slot]))
        out[slot] = keys
    for t in c['blink']:
        before = [k for k in out['eyes'] if k[0] <= t][-1][1]
        out['eyes'] = sorted(out['eyes'] + [(t, 'shut'), (t + .1, before)])
    return out


def slots(c):
    if c.get('even'):
        return {}
    out = {slot: [[motion.tidy(t, 3), 'rest' if kind == 'rest' else '%s_%s' % (slot, kind)]
                  for t, kind in keys]
           for slot, keys in (c['face'] if 'face' in c else faces(c)).items()}
    if 'face' in c or c['added_to']:
        return out
    for slot in ('bow', 'string_top', 'string_low'):
        comes, goes = c['bow'] or (None, None)
        out[slot] = [[0, slot if comes == 0 else None]]
        out[slot] += [[t, what] for t, what in ((comes, slot), (goes, None)) if t]
    out['thing'] = [list(k) for k in c['things']] or [[0, None]]
    return out


def front(c):
    """Keys for the slots that are drawn in front of all others. They change halfway between two poses."""
    keys = [[0, list(c['keys'][0]['pose']['front'])]]
    for a, b in zip(c['keys'], c['keys'][1:]):
        if list(b['pose']['front']) != keys[-1][1]:
            halfway = b['time'] - min(b['over'] or 9, b['time'] - a['time']) / 2
            keys.append([motion.tidy(halfway, 3), list(b['pose']['front'])])
    return keys if len(keys) > 1 or keys[0][1] else []


def animation(name):
    c = motion.CLIPS[name]
    out = {'length': json.dumps(c['length'])}
    if c.get('events'):
        out['events'] = json.dumps([list(e) for e in c['events']])
    if slots(c):
        out['slots'] = json_lines({slot: json.dumps(keys) for slot, keys in slots(c).items()}, 1)
    if 'keys' in c:
        if front(c) and not c['added_to']:
            out['front'] = json.dumps(front(c))
        builds = {}
        for build in rig.BUILDS:
            bones = {bone: json.dumps(keys) for bone, keys in motion.bones(build, c).items()}
            builds[build] = json_lines(bones, 2)
        out['bones'] = json_lines(builds, 1)
    save('animations/%s.json' % name, json_lines(out, 0) + '\n')
    return name


def faults(name):
    """What is wrong with an animation that was written: loops that jump at their end, feet in the ground."""
    import play
    c, a = motion.CLIPS[name], play.load('animation/animations/%s.json' % name)
    for build, bones in a.get('bones', {}).items():
        for bone, channels in bones.items() if c['loop'] else ():
            for channel, keys in channels.items():
                apart = abs(keys[0][1] - keys[-1][1]) % 360
                if min(apart, 360 - apart) > .1 or abs(keys[0][2] - keys[-1][2]) > .1:
                    yield '%s, %s: %s of %s jumps at the end of the loop' % (name, build, channel, bone)
        if c['ground'] and not c['added_to']:
            for t in (a['length'] * i / 50 for i in range(51)):
                places = play.places(build, play.pose(build, [(a, t)])[0])
                low = min(m[1] * x * rig.size(build)[1] - m[3] * rig.ANKLE_HEIGHT + m[5]
                          for m in (places['foot_r'], places['foot_l']) for x in (-8, 23))
                if low < -5:
                    yield '%s, %s: a foot is %d units below the ground at %.2f s' % (name, build, -low, t)
                    break


def convex(points):
    turns = [(b[0] - a[0]) * (c[1] - b[1]) - (b[1] - a[1]) * (c[0] - b[0])
             for a, b, c in zip(points, points[1:] + points[:1], points[2:] + points[:2])]
    return len(points) <= 8 and min(turns) > 0


def make(name):
    animation(name)
    return list(faults(name))


if __name__ == '__main__':
    names = kit.check_names(kit.arguments(__doc__), motion.CLIPS) or list(motion.CLIPS)
    skeleton()
    things()
    for build in rig.BUILDS:
        for slot, points in rig.boxes(build).items():
            if not convex(points):
                print('%s: the box of %s is not convex' % (build, slot))
    with Pool() as pool:
        for found in pool.imap_unordered(make, names):
            print(*found, sep='\n', end='\n' if found else '')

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
from joints import add_tracks, bone_matrices, json_lines, latest  # noqa: E402

OUT = os.path.join(kit.ASSETS, 'animation')
# Drawings whose parts animations can show besides the fighter: the bow, and things from belongings.py.
THINGS = ['weapons/Bow', 'animation/things']
# [from, to, seconds] of blends between two animations. The first match counts; all others take 0.1 s.
BLENDS = [['*', 'fatality_appear', 0], ['bow_draw*', 'bow_shot', 0], ['grenade_draw', 'grenade_shot', 0],
          ['*', 'idle', .2], ['*', 'lose', .2], ['*', 'finish_him', .2],
          ['*', 'death_*', .2], ['*', 'stand_up', .2]]
FLAT = ('mouth', 'eyes', 'brow_r', 'brow_l')  # printed on the face, so without a shadow


def save(path, text):
    path = os.path.join(OUT, path)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, 'w') as f:
        f.write(text)


def save_skeleton():
    """All builds have the same slots, but bones and collision shapes of their own."""
    builds = {}
    for build in rig.BUILDS:
        bones = [dict(name=name, parent=parent, x=motion.rounded(x, 1), y=motion.rounded(y, 1),
                      angle=angle, length=length)
                 for name, parent, x, y, angle, length in rig.bones(build)]
        boxes = {slot: json.dumps([motion.rounded(v, 1) for point in points for v in point])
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


def save_things():
    art = ''.join('\n' + kit.group(thing(), name=thing.__name__) for thing in belongings.THINGS)
    save('things.svg',
         '<svg xmlns="http://www.w3.org/2000/svg" viewBox="-140 -130 280 200" width="560" height="400">'
         '%s\n</svg>\n' % art)


def expressions(animation):
    """Keys for eyes and mouth, including blinks. They change early in the movement to the next pose."""
    out, keys = {}, animation['keys']
    for slot in ('eyes', 'mouth'):
        out[slot] = [(0, keys[0]['pose'][slot])]
        for before, after in zip(keys, keys[1:]):
            if after['pose'][slot] != out[slot][-1][1]:
                early = motion.movement_seconds(before, after) * .7
                out[slot].append((after['time'] - early, after['pose'][slot]))
    for t in animation['blink']:
        out['eyes'] = sorted(out['eyes'] + [(t, 'shut'), (t + .1, latest(out['eyes'], t))])
    return out


def slots(animation):
    """{slot: [[time, what it shows], ...]}"""
    if animation.get('sweep'):
        return {}
    faces = animation['face'] if 'face' in animation else expressions(animation)
    out = {slot: [[motion.rounded(t, 3), 'rest' if kind == 'rest' else '%s_%s' % (slot, kind)]
                  for t, kind in keys]
           for slot, keys in faces.items()}
    if 'face' in animation or animation['added_to']:
        return out
    appears, vanishes = animation['bow'] or (None, None)
    for slot in ('bow', 'string_top', 'string_low'):
        out[slot] = [[0, slot if appears == 0 else None]]
        if appears:
            out[slot].append([appears, slot])
        if vanishes:
            out[slot].append([vanishes, None])
    out['thing'] = [list(key) for key in animation['things']] or [[0, None]]
    return out


def front(animation):
    """Keys for the slots that are drawn in front of all others. They change halfway between two poses."""
    keys = animation['keys']
    out = [[0, list(keys[0]['pose']['front'])]]
    for before, after in zip(keys, keys[1:]):
        if list(after['pose']['front']) != out[-1][1]:
            halfway = after['time'] - motion.movement_seconds(before, after) / 2
            out.append([motion.rounded(halfway, 3), list(after['pose']['front'])])
    return [] if out == [[0, []]] else out


def save_animation(name):
    animation = motion.CLIPS[name]
    out = {'length': json.dumps(animation['length'])}
    if animation.get('events'):
        out['events'] = json.dumps([list(event) for event in animation['events']])
    if slots(animation):
        out['slots'] = json_lines({slot: json.dumps(keys) for slot, keys in slots(animation).items()}, 1)
    if 'keys' in animation:
        if front(animation) and not animation['added_to']:
            out['front'] = json.dumps(front(animation))
        builds = {}
        for build in rig.BUILDS:
            bones = {bone: json.dumps(keys) for bone, keys in motion.bones(build, animation).items()}
            builds[build] = json_lines(bones, 2)
        out['bones'] = json_lines(builds, 1)
    save('animations/%s.json' % name, json_lines(out, 0) + '\n')


def faults(name):
    """What is wrong with an animation that was written: loops that jump at their end, feet in the ground."""
    import play  # reads skeleton.json, so that must have been written
    animation, written = motion.CLIPS[name], play.load('animation/animations/%s.json' % name)
    for build, bones in written.get('bones', {}).items():
        if animation['loop']:
            for bone, channels in bones.items():
                for channel, keys in channels.items():
                    if jumps(keys[0], keys[-1]):
                        yield '%s, %s: %s of %s jumps at the end of the loop' % (name, build, channel, bone)
        if animation['ground'] and not animation['added_to']:
            for t in (written['length'] * i / 50 for i in range(51)):
                bones_at_t = bone_matrices(play.SKELETON['builds'][build]['bones'],
                                           add_tracks(build, [(written, t)])[0])
                depth = -lowest_sole(build, bones_at_t)
                if depth > 5:
                    yield '%s, %s: a foot is %d units below the ground at %.2f s' % (name, build, depth, t)
                    break


def jumps(first, last):
    """True if these two keys, (time, value, speed), don't fit together."""
    apart = abs(first[1] - last[1]) % 360
    return min(apart, 360 - apart) > .1 or abs(first[2] - last[2]) > .1


def lowest_sole(build, bones):
    """Height of the heel or toes that are lowest. `bones`: {bone: matrix}"""
    size = rig.foot_scale(build)
    return min(b * x * size - d * rig.ANKLE_HEIGHT + y
               for _, b, _, d, _, y in (bones['foot_r'], bones['foot_l']) for x in rig.HEEL_AND_TOES)


def convex(points):
    turns = [(b[0] - a[0]) * (c[1] - b[1]) - (b[1] - a[1]) * (c[0] - b[0])
             for a, b, c in zip(points, points[1:] + points[:1], points[2:] + points[:2])]
    return len(points) <= 8 and min(turns) > 0


def make(name):
    save_animation(name)
    return list(faults(name))


if __name__ == '__main__':
    names = kit.check_names(kit.arguments(__doc__), motion.CLIPS) or list(motion.CLIPS)
    save_skeleton()
    save_things()
    for build in rig.BUILDS:
        for slot, points in rig.boxes(build).items():
            if not convex(points):
                print('%s: the box of %s is not convex, or has more than 8 corners' % (build, slot))
    with Pool() as pool:
        for found in pool.imap_unordered(make, names):
            for fault in found:
                print(fault)

#!/usr/bin/env python3
"""Makes the animations of dancers and zombies: assets/props/twerk.json and zombie_*.json.
Dancers and zombies have the fighters' skeleton.

    tools/art/props/dancers_and_zombies.py            all
    tools/art/props/dancers_and_zombies.py NAME...    only these, such as zombie_walk

What poses consist of is described at `pose` in ../animation/motion.py, and the format of the files in
../animation/format.md."""
import json
import os
import sys

sys.dont_write_bytecode = True
from prop_parts import PROPS, arguments, check_names
from moves import json_lines  # noqa: E402
import motion  # noqa: E402
from motion import at, pose  # noqa: E402
from poses import STAND  # noqa: E402

# ---- dancers: 120 beats per minute, hands on the knees
LOW = pose(STAND, x=14, y=-34, lean=-30, head=28, foot_r=(-24, 0, 0), foot_l=(26, 0, 0),
           arm_r=(34, 26, 0), arm_l=(46, 22, 0), mouth='grin', eyes='shut')
HIGH = pose(LOW, x=-4, y=-20, lean=-52, head=50, eyes='open')
HEY = pose(LOW, arm_l=(170, 10, 20), lean=-20, head=18, mouth='open', eyes='open')
HO = pose(HIGH, arm_l=(140, 30, -20), lean=-40, head=40, mouth='open', eyes='open')

# ---- zombies
ARMS = dict(arm_r=(84, 12, 10), arm_l=(96, 6, -14))
LURCH = pose(STAND, x=-4, y=-14, lean=10, head=14, foot_r=(-34, 0, -10), foot_l=(30, 0, 12), mouth='open',
             eyes='open', **ARMS)
DRAG = pose(LURCH, x=8, y=-20, lean=-14, head=-22, foot_r=(-20, 10, -20), foot_l=(4, 0, 0),
            arm_r=(72, 20, -10), arm_l=(104, 2, 14))
LURCH_2 = pose(LURCH, x=2, lean=4, head=20, foot_r=(30, 0, 14), foot_l=(-34, 0, -14),
               arm_r=(98, 4, 16), arm_l=(80, 14, -10))
DRAG_2 = pose(DRAG, foot_r=(4, 0, 0), foot_l=(-20, 14, -24), arm_r=(108, 0, -16), arm_l=(74, 20, 10))
COIL = pose(LURCH, x=-10, y=-40, lean=-34, head=30, arm_r=(-50, 20, 0), arm_l=(-40, 20, 0),
            foot_r=(-24, 0, 0), foot_l=(20, 0, 0))
POUNCE = pose(LURCH, y=24, lean=-40, head=40, kick_r=(-40, -50, -30), kick_l=(40, -70, -20),
              arm_r=(130, 10, 20), arm_l=(140, 4, 10), mouth='scream')
MEAL = pose(LURCH, x=12, y=-44, lean=-50, head=-6, foot_r=(-26, 0, 0), foot_l=(22, 0, 0),
            arm_r=(60, 76, 20), arm_l=(66, 70, 20))
MEAL_2 = pose(MEAL, lean=-34, head=26, arm_r=(40, 110, 20), arm_l=(50, 104, 20), mouth='grin')
RAISED = pose(LURCH, x=-6, lean=22, head=-10, arm_r=(196, 30, 30), arm_l=(60, 30, 0),
              foot_r=(-26, 0, 0), foot_l=(30, 0, 0), mouth='scream')
STRUCK = pose(LURCH, x=16, y=-30, lean=-44, head=30, arm_r=(40, 4, 10), arm_l=(100, 30, 0),
              foot_r=(-30, 0, 0), foot_l=(26, 0, 0), mouth='grin')
HIT = pose(LURCH, x=-12, lean=30, head=-20, arm_r=(120, 10, 0), arm_l=(130, 10, 0))
HIT_BELLY = pose(LURCH, x=-16, y=-22, lean=-46, head=30, arm_r=(30, 90, 0), arm_l=(40, 90, 0), mouth='flat')
HIT_BELLY_2 = pose(HIT_BELLY, x=-14, y=-18, lean=-40, head=10, arm_r=(30, 100, 0), arm_l=(40, 100, 0))
HIT_TURN = pose(LURCH, flip=-1, lean=14, arm_r=(130, 0, 0), arm_l=(40, 0, 0))
GRAVE = pose(LURCH, tall=.04, lean=0, head=0, arm_r=(170, 0, 0), arm_l=(176, 0, 0))
HAND = pose(GRAVE, tall=.4, arm_r=(172, 0, 30), arm_l=(178, 0, -30))
FLAIL = pose(LURCH, y=30, lean=8, kick_r=(20, -40, -20), kick_l=(-20, -30, -30),
             arm_r=(150, 20, 20), arm_l=(190, 10, 0), eyes='wide', mouth='scream')
FLAIL_2 = pose(FLAIL, lean=-8, kick_r=(-24, -30, -20), kick_l=(26, -44, -30),
               arm_r=(200, 10, 0), arm_l=(140, 20, 20))
FLAT = pose(LURCH, y=-50, lean=-30, head=-30, arm_r=(40, 10, 0), arm_l=(50, 10, 0),
            foot_r=(-30, 0, 0), foot_l=(30, 0, 0), eyes='hurt')
# Falls flat on his front, and gets up again as stiff as a plank.
DIVE = pose(LURCH, y=0, roll=-84, lift=46, lean=0, head=34, arm_r=(186, 0, 10), arm_l=(170, 0, -10),
            kick_r=(-10, -20, -40), kick_l=(8, -40, -40), eyes='wide', mouth='scream')
DIVE_2 = pose(DIVE, roll=-92, arm_r=(150, 20, -10), arm_l=(200, 0, 10),
              kick_r=(8, -40, -40), kick_l=(-10, -20, -40))
FLOP = pose(DIVE, roll=-90, lift=30, head=8, arm_r=(150, 0, 0), arm_l=(196, 0, 0),
            kick_r=(0, 0, -50), kick_l=(0, 0, -50), eyes='hurt', mouth='flat')
PLANK = pose(LURCH, x=0, y=0, lean=0, head=0, arm_r=(90, 0, 0), arm_l=(94, 0, 0),
             foot_r=(-6, 0, 0), foot_l=(6, 0, 0), kick_r=None, kick_l=None, eyes='wide', mouth='flat')
# Falls on his behind, as if onto a chair.
SEATED = pose(LURCH, x=0, y=6, down=1, lean=10, head=6, kick_r=(84, -20, 10), kick_l=(92, -30, 10),
              arm_r=(40, 40, 0), arm_l=(50, 40, 0), eyes='wide', mouth='flat')
SEATED_2 = pose(SEATED, lean=2, arm_r=(-110, -10, 0), arm_l=(120, 10, 0),
                kick_r=(70, -50, 10), kick_l=(100, -10, 10), mouth='scream')

# {name: (seconds, keys, True if it loops, events)}
CLIPS = {
    'twerk': (1, [at(0, LOW), at(.12, HIGH, 'snap'), at(.25, LOW), at(.37, HIGH, 'snap'),
                  at(.5, HEY), at(.62, HO, 'snap'), at(.75, HEY), at(.87, HO, 'snap')], True, ()),
    'zombie_walk': (1.6, [at(0, LURCH), at(.4, DRAG), at(.8, LURCH_2), at(1.2, DRAG_2)], True, ()),
    'zombie_jump': (1.1, [at(0, LURCH), at(.3, COIL), at(.42, COIL), at(.56, POUNCE, 'snap'),
                          at(1.1, pose(POUNCE, lean=-60, head=60))], False, [(.44, 'Jump')]),
    'zombie_begin_eat': (.5, [at(0, POUNCE), at(.24, MEAL, 'fall'), at(.5, MEAL)], False, [(.34, 'Bite')]),
    'zombie_eat': (.9, [at(0, MEAL), at(.3, pose(MEAL, x=15, head=-14)), at(.45, MEAL_2, 'snap'),
                        at(.7, pose(MEAL_2, head=20, mouth='flat'))], True, [(.4, 'Bite')]),
    'zombie_begin_attack': (.5, [at(0, LURCH), at(.26, RAISED), at(.4, STRUCK, 'snap'),
                                 at(.5, STRUCK)], False, [(.34, 'Bite')]),
    'zombie_attack': (.8, [at(0, STRUCK), at(.4, RAISED), at(.56, STRUCK, 'snap'),
                           at(.7, STRUCK)], True, [(.5, 'Bite')]),
    'zombie_rise': (1.8, [at(0, GRAVE), at(.3, HAND, 'snap'), at(.5, pose(HAND, arm_r=(150, 0, -30))),
                          at(.7, pose(HAND, arm_r=(190, 0, 30))),
                          at(1, pose(LURCH, tall=1.1, arm_r=(160, 0, 0), arm_l=(170, 0, 0)), 'snap'),
                          at(1.3, LURCH), at(1.8, LURCH)], False, ()),
    'zombie_fall': (.4, [at(0, FLAIL), at(.2, FLAIL_2)], True, ()),
    'zombie_land': (1.1, [at(0, FLAIL), at(.08, FLAT, 'fall'), at(.5, FLAT), at(1, LURCH)], False, ()),
    'zombie_dive': (.3, [at(0, DIVE), at(.15, DIVE_2)], True, ()),
    'zombie_dive_up': (1.7, [at(0, DIVE), at(.08, FLOP, 'fall'), at(.16, pose(FLOP, lift=54)),
                             at(.24, FLOP, 'fall'), at(.8, FLOP),
                             at(1.02, pose(PLANK, roll=-50, lift=22), 'fall'),
                             at(1.25, PLANK), at(1.4, PLANK), at(1.7, LURCH)], False, ()),
    'zombie_sit': (.4, [at(0, SEATED), at(.2, SEATED_2)], True, ()),
    'zombie_sit_up': (1.6, [at(0, SEATED), at(.05, pose(SEATED, y=-2, head=-20), 'fall'),
                            at(.18, pose(SEATED, lift=34, head=24)),
                            at(.32, pose(SEATED, y=-2, head=-16), 'fall'), at(.55, SEATED),
                            at(.65, pose(SEATED, facing=-1), 'snap'), at(.95, pose(SEATED, facing=-1)),
                            at(1.05, SEATED, 'snap'), at(1.2, SEATED), at(1.6, LURCH)], False, ()),
    'zombie_hit': (.5, [at(0, LURCH), at(.08, HIT, 'snap'), at(.5, LURCH)], False, [(.46, 'Hit_End')]),
    'zombie_hit_belly': (.6, [at(0, LURCH), at(.08, HIT_BELLY, 'snap'), at(.3, HIT_BELLY_2),
                              at(.6, LURCH)], False, [(.56, 'Hit_End')]),
    'zombie_hit_turn': (.6, [at(0, LURCH), at(.1, HIT_TURN, 'snap'), at(.3, pose(LURCH, flip=-1)),
                             at(.42, LURCH, 'snap'), at(.6, LURCH)], False, [(.56, 'Hit_End')]),
    'zombie_hit_head': (.6, [at(0, LURCH), at(.08, pose(LURCH, lean=16, head=60), 'snap'),
                             at(.3, pose(LURCH, head=40, eyes='hurt')),
                             at(.6, LURCH)], False, [(.56, 'Hit_End')]),
}


def write(name):
    length, keys, loop, events = CLIPS[name]
    # Reactions to hits are added to the walk.
    motion.clip(name, length, *keys, loop=loop, events=events, ground=False,
                added_to=LURCH if name.startswith('zombie_hit') else None)
    slots = {}
    for slot in ('eyes', 'mouth'):
        changes = [[0, keys[0]['pose'][slot]]]
        for key in keys[1:]:
            if key['pose'][slot] != changes[-1][1]:
                changes.append([round(key['time'] - .05, 2), key['pose'][slot]])
        slots[slot] = json.dumps([[t, kind if kind == 'rest' else slot + '_' + kind] for t, kind in changes])
    builds = {}
    for build in motion.BUILDS:
        bones = motion.bones(build, motion.CLIPS[name])
        builds[build] = json_lines({bone: json.dumps(curves) for bone, curves in bones.items()}, 2)
    out = {'length': json.dumps(length)}
    if events:
        out['events'] = json.dumps([list(e) for e in events])
    out['slots'] = json_lines(slots, 1)
    out['bones'] = json_lines(builds, 1)
    with open(os.path.join(PROPS, name + '.json'), 'w') as f:
        f.write(json_lines(out, 0) + '\n')


if __name__ == '__main__':
    for name in check_names(arguments(__doc__), CLIPS) or CLIPS:
        write(name)

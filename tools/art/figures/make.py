#!/usr/bin/env python3
"""Draws the fighters: writes assets/figures/NAME.svg.

    tools/art/figures/make.py [OUT.png]             all, with a preview
    tools/art/figures/make.py NAME... [OUT.png]     only these, such as TildaSplinter

Each fighter is a file NAME.py with its build, BUILD, and a function draw() that returns its parts."""
import importlib
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit')]
sys.dont_write_bytecode = True
from kit import *  # noqa: E402

FIGURES = os.path.join(ASSETS, 'figures')

AT_REST = {}
FIGHTING = {'body': -4, 'arm_r': -100, 'forearm_r': -25, 'arm_l': -70,
            'thigh_l': -24, 'shin_l': 12, 'thigh_r': 14, 'shin_r': 8}
HIT = {'body': -16, 'head': -10, 'arm_l': -120, 'arm_r': 60}
BEATEN = {'body': 8, 'head': 24}


def make(names, picture_file=None):
    art, columns = '', min(6, max(1, len(names)))
    for i, name in enumerate(names):
        module = importlib.import_module(name)
        parts = module.draw()
        for fault in lint(save_puppet(FIGURES, name, parts, module.BUILD)):
            print('%s: %s' % (name, fault))
        at = 160 + 300 * (i % columns), 330 + 360 * (i // columns)
        art += group(puppet(parts, module.BUILD, FIGHTING if i % 2 else AT_REST), *at, sx=1.25)
        if len(names) == 1:  # a single fighter is also shown in a fight, hit and beaten
            states = (FIGHTING, 'open', 'grin'), (HIT, 'wide', 'scream'), (BEATEN, 'ko', 'ko')
            for k, (pose, eyes_kind, mouth_kind) in enumerate(states, 1):
                changed = dict(parts, head=with_expression(parts['head'], eyes_kind, mouth_kind))
                art += group(puppet(changed, module.BUILD, pose), at[0] + 300 * k, at[1], sx=1.25)
    if picture_file:
        svg = picture_file[:-4] + '.svg'
        width = 300 * (4 if len(names) == 1 else columns) + 20
        height = 360 * (-(-len(names) // columns)) + 30
        save(svg, picture(width, height, art, back='hill1'))
        render(svg, picture_file)
        os.remove(svg)


if __name__ == '__main__':
    chosen = arguments(__doc__)
    show = chosen.pop() if chosen and chosen[-1].endswith('.png') else None
    drawn = sorted(file[:-3] for file in os.listdir(HERE) if file.endswith('.py') and file != 'make.py')
    check_names(chosen, drawn)
    if not chosen:
        with open(os.path.join(FIGURES, 'roster.tsv')) as f:
            rows = [line.split('\t')[1] for line in f.read().splitlines()[1:]]
        chosen = [name for name in rows if os.path.exists(os.path.join(HERE, name + '.py'))]
    make(chosen, show)

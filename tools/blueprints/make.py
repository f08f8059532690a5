#!/usr/bin/env python3
"""Writes most of assets/blueprints/ and assets/settings/.
Makes fighters, weapons, finishing scenes, locations, the campaign and the side shows from the drawings,
skeletons, tables and numbers in assets/.

Each of these has a module here, such as weapons.py. Some blueprints are written by hand, such as what all
weapons have in common (assets/blueprints/weapons/Weapon.json)."""
import argparse
import os
import sys

sys.dont_write_bytecode = True
HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '../content')]
import campaign  # noqa: E402
import fatalities  # noqa: E402
import fighters  # noqa: E402
import places  # noqa: E402
import scenes  # noqa: E402
import sideshows  # noqa: E402
import weapons  # noqa: E402
from blueprint_json import format_json  # noqa: E402
from files import ASSETS  # noqa: E402

# Folders without files written by hand. Files that are no longer made get deleted there.
GENERATED_FOLDERS = 'blueprints/fatalities', 'blueprints/locations', 'settings/levels', 'settings/stages'


def files():
    """Returns {path in assets/: text} for all files that this program writes."""
    return {path + '.json': format_json(each) + '\n'
            for part in (fighters, weapons, fatalities, scenes, places, campaign, sideshows)
            for path, each in part.made().items()}


def left_over(made):
    there = {'%s/%s' % (folder, name)
             for folder in GENERATED_FOLDERS for name in os.listdir(os.path.join(ASSETS, folder))}
    return sorted(there - set(made))


if __name__ == '__main__':
    argparse.ArgumentParser(description=__doc__,
                            formatter_class=argparse.RawDescriptionHelpFormatter).parse_args()
    made = files()
    for old in left_over(made):
        print('deleted assets/%s, which is no longer made' % old)
        os.remove(os.path.join(ASSETS, old))
    for path_, text in made.items():
        path_ = os.path.join(ASSETS, path_)
        os.makedirs(os.path.dirname(path_), exist_ok=True)
        with open(path_, 'w', encoding='utf-8') as f:
            f.write(text)

#!/usr/bin/env python3
"""Puts together what the duels are played with: assets/blueprints/ and settings/, out of drawings, skeletons and numbers.

fighters.py, weapons.py, fatalities.py, scenes.py, places.py, campaign.py and sideshows.py say what is made of what. Some blueprints beside the made ones are written
by hand: what all fighters and all weapons have in common, for instance."""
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
from files import ASSETS  # noqa: E402
from written import written  # noqa: E402

# Nothing in these folders is written by hand: what is no longer made is left over.
OWN = 'blueprints/fatalities', 'blueprints/locations', 'settings/levels', 'settings/stages'


def files():
    """{path below assets/: text}"""
    return {path + '.json': written(each) + '\n' for part in (fighters, weapons, fatalities, scenes, places, campaign, sideshows) for path, each in part.made().items()}


def left_over(made):
    return sorted({'%s/%s' % (folder, name) for folder in OWN for name in os.listdir(os.path.join(ASSETS, folder))} - set(made))


if __name__ == '__main__':
    made = files()
    for old in left_over(made):
        print('assets/%s is no longer made: removed' % old)
        os.remove(os.path.join(ASSETS, old))
    for path_, text in made.items():
        path_ = os.path.join(ASSETS, path_)
        os.makedirs(os.path.dirname(path_), exist_ok=True)
        with open(path_, 'w', encoding='utf-8') as f:
            f.write(text)

#!/usr/bin/env python3
"""Makes the drawings for effects, in assets/effects/, and checks effects.json there.

    tools/art/effects/make.py                       all, with a preview: build/pictures/effects.png
    tools/art/effects/make.py NAME... [OUT.png]     only these pieces, with a preview of them

Each piece is drawn by the function of the same name in hits.py, elements.py, gore.py or signs.py.
NAME can also be one of these files, such as `gore`, or `skeletons`, the bones inside the fighters,
which have no preview."""
import importlib
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'kit')]
sys.dont_write_bytecode = True
from effect_parts import *  # noqa: E402
import gore  # noqa: E402
import play  # noqa: E402
import previews  # noqa: E402

FILES = ['hits', 'elements', 'gore', 'signs']


def functions():
    """{name: (function, file)} of all pieces, in the order in which they are defined."""
    found = {}
    for file in FILES:
        module = importlib.import_module(file)
        found.update({name: (f, file) for name, f in vars(module).items()
                      if getattr(f, '__module__', '') == file and name[0].isupper() and callable(f)})
    return found


def write(name, art):
    """Writes a piece's SVG file. Returns its path."""
    x1, y1, x2, y2 = extent(art, True)
    x1, y1, x2, y2 = math.floor(x1) - 1, math.floor(y1) - 1, math.ceil(x2) + 1, math.ceil(y2) + 1
    path = os.path.join(ASSETS, 'effects', 'pieces', name + '.svg')
    save(path,
         '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%d %d %d %d" width="%d" height="%d">\n%s\n</svg>\n'
         % (x1, y1, x2 - x1, y2 - y1, 2 * (x2 - x1), 2 * (y2 - y1), art))
    return path


# of the parts of effects; format.md explains them
KEYS = set('name piece frames effect at count rate time place area ring angle speed aim gravity drag '
           'flutter sway orbit land turn spin scale size opacity life then stick layer shadow text'.split())


def faults():
    """What is wrong with effects.json."""
    effects = play.load()
    for name, parts in effects.items():
        for part in parts:
            names = part.get('piece', [])
            for piece in [names] if isinstance(names, str) else names:
                if not play.find(piece):
                    yield '%s: there is no piece "%s"' % (name, piece)
            for other in ('effect', 'then'):
                if part.get(other, name) not in effects:
                    yield '%s: there is no effect "%s"' % (name, part[other])
            for key in set(part) - KEYS:
                yield '%s: there is no key "%s"' % (name, key)


if __name__ == '__main__':
    chosen, found, drawn = arguments(__doc__), functions(), []
    png = chosen.pop() if chosen and chosen[-1].endswith('.png') else None
    check_names(chosen, [*FILES, 'skeletons', *found])
    for name, (draw, file) in found.items():
        if not chosen or name in chosen or file in chosen:
            art = draw()
            for fault in lint(write(name, art)):
                print('%s: %s' % (name, fault))
            drawn.append((name, art))
    if not chosen or 'skeletons' in chosen:
        folder = os.path.join(ASSETS, 'effects', 'skeletons')
        for build in ('normal', 'beefy', 'plumpy', 'bigplumpy'):
            bones = gore.inside(build)
            for fault in lint(save_puppet(folder, build, bones, build)):
                print('skeleton %s: %s' % (build, fault))
            if png:
                drawn.append((build, puppet(bones, build, shadows=False)))
    for fault in faults():
        print(fault)
    if png and drawn:
        previews.save_pieces(drawn, png)
    elif not chosen:
        previews.save_all(drawn, os.path.join(PREVIEWS, 'effects.png'))

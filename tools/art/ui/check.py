"""Compares the layouts with the pictures that their makers draw.

`check.py` does it for all screens, `check.py NAME...` for some, each 1920 and 2520 wide. A screen is drawn from the files alone,
by the rules of format.md; where it differs from its picture, the difference is left in the temporary folder."""
import multiprocessing
import sys

sys.dont_write_bytecode = True
from make import *  # noqa: E402

sys.path.append(os.path.join(HERE, '../../content'))
from layouts import loaded  # noqa: E402

# ---------------------------------------------------------------- from the file to the picture

SCREEN = [1920, 1080]


def read(name):
    return element(loaded(name), None, SCREEN)


def element(j, parent, around):
    """`around`: the parent's size."""
    a, pivot, position, given, angle, scale = (j.get('anchor', [.5, .5]) * 2)[:4], j.get('pivot', [.5, .5]), j.get('position', [0, 0]), j.get('size', [0, 0]), math.radians(j.get('angle', 0)), j.get('scale', 1)
    scale = scale if isinstance(scale, list) else [scale, scale]
    size = []
    for i, flow, side in ((0, 'row', 'width'), (1, 'column', 'height')):
        own = given[i] or a[i] < a[i + 2] or flow in j or not j.get('piece')
        size.append(given[i] + (a[i + 2] - a[i]) * around[i] if own else getattr(piece_of(j['piece']), side))
    to_middle = [(.5 - pivot[i]) * size[i] * scale[i] for i in (0, 1)]
    to_middle = [to_middle[0] * math.cos(angle) - to_middle[1] * math.sin(angle), to_middle[0] * math.sin(angle) + to_middle[1] * math.cos(angle)]
    x, y = ((a[i] + (a[i + 2] - a[i]) * pivot[i]) * around[i] + position[i] + to_middle[i] - (a[i] + a[i + 2]) / 2 * around[i] for i in (0, 1))
    looks = {key: j['class' if key == 'cls' else key] for key in LOOKS if ('class' if key == 'cls' else key) in j}
    e = Element(j.get('name', ''), *given, x, y, tuple(a), parent, pivot, abs(scale[1]), scale[0] < 0, -j.get('angle', 0), **looks)
    e.children = [element(c, e, size) for c in j['children']]
    return e


def compare(job):
    name, w = job
    SCREEN[0] = w
    arts = []
    for Element.make in (staticmethod(build), staticmethod(read)):
        arts.append(SCREENS[name][0](w).draw())
    if arts[0] == arts[1]:
        return ''
    one, two = (group(art, w / 2, 540) for art in arts)
    # Black wherever no colour differs by more than 8 of 255.
    tolerant = '<filter id="f" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"><feComponentTransfer>%s</feComponentTransfer></filter>' % ''.join('<feFunc%s type="discrete" tableValues="0%s"/>' % (c, ' 1' * 31) for c in 'RGB')
    ground = '<rect width="%s" height="1080"/>' % w
    files = []
    for part, art in (('difference', '%s<g filter="url(#f)">%s%s<g style="mix-blend-mode:difference">%s</g></g>' % (tolerant, ground, one, two)), ('black', ground)):
        files.append(os.path.join(tempfile.gettempdir(), '%s_%s_%s.png' % (name, w, part)))
        save(files[-1][:-4] + '.svg', picture(w, 1080, art))
        render(files[-1][:-4] + '.svg', files[-1])
        os.remove(files[-1][:-4] + '.svg')
    with open(files[0], 'rb') as found, open(files[1], 'rb') as black:
        same = found.read() == black.read()
    os.remove(files[1])
    if same:
        os.remove(files[0])
    return '' if same else '%s differs when it is %s wide: %s' % (name, w, files[0])


if __name__ == '__main__':
    jobs_ = [(name, w) for name in sys.argv[1:] or SCREENS for w in (1920, WIDEST)]
    with multiprocessing.Pool() as pool:
        found = list(filter(None, pool.map(compare, jobs_, 1)))
    print('\n'.join(found) or 'All well: %d drawings agree' % len(jobs_))
    sys.exit(bool(found))

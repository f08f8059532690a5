"""Checks the layouts against what the code expects (fields.json) and against the pictures.

`check.py` does it for all screens, `check.py NAME...` for some, each 1920 and 2520 wide. A screen is drawn from the files alone,
by the rules of format.md; where it differs from its picture, the difference is left in the temporary folder."""
import multiprocessing
import sys

sys.dont_write_bytecode = True
from make import *  # noqa: E402

WORDS = {'grp': 'group', 'cv': 'order', 'strip': 'scroll', 'skel': 'skeleton', 'ps': 'effect', 'img': 'piece', 'txt': 'text'}
VALUES = {'colour': str, 'number': (int, float), 'bool': bool, 'vector': list, 'name': str, 'style': dict, 'spr': str, 'bp': str}


def load(name):
    with open(os.path.join(UI, name)) as f:
        return json.load(f)


@functools.lru_cache(None)
def loaded(name):
    """A layout with what it copies."""
    return joined(load('layouts/%s.json' % name))


def joined(e):
    if 'copy' in e:
        base = loaded(e['copy'])
        e = {**base, **e, 'name': ' '.join(filter(None, (e.get('name'), base.get('name')))), 'set': {**base.get('set', {}), **e.get('set', {})}, 'children': base.get('children', []) + e.get('children', [])}
    return dict(e, children=[joined(c) for c in e.get('children', [])])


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


# ---------------------------------------------------------------- what the code expects

def everything(e):
    yield e
    for child in e['children']:
        yield from everything(child)


def classes(name, tables):
    """A class and those that it builds on."""
    while name:
        yield name
        name = tables.get(name, {}).get('base')


def known(kind, value, tables):
    """Whether a value in `set` makes sense."""
    if kind == 'spr':
        return os.path.exists(os.path.join(UI, 'pieces', value + '.svg'))
    if kind == 'bp':
        return os.path.exists(os.path.join(UI, 'layouts', value + '.json'))
    return isinstance(value, VALUES[kind]) and (kind != 'colour' or value in INKS or value == 'white')


def fits(e, kind, more, tables):
    """Whether an element is what a field asks for."""
    a = (e.get('anchor', [.5, .5]) * 2)[:4]
    wanted = dict(btn=e.get('touch') == 'button', tog=e.get('touch') == 'toggle', block=e.get('touch') == 'block', node=True, rect=True)
    right = wanted[kind] if kind in wanted else WORDS[kind] in e if kind in WORDS else any(kind in classes(c, tables) for c in e.get('class', '').split())
    return right and e.get('off', False) == ('off' in more) and all(dict(off=True, full=a == [0, 0, 1, 1] and not e.get('size'), point=a[:2] == a[2:], left=a == [0, .5, 0, .5], centre=a == [.5] * 4, clear=e.get('alpha') == 0)[word] for word in more)


def fields():
    """All faults of all layouts."""
    data = load('fields.json')
    tables, faults, named = data['classes'], [], set()
    for name, needed in data['layouts'].items():
        if not os.path.exists(os.path.join(UI, 'layouts', name + '.json')):
            faults.append('no layout ' + name)
            continue
        here = {c for e in everything(loaded(name)) for own in e.get('class', '').split() for c in classes(own, tables)}
        faults += ['%s has no %s' % (name, c) for c in needed.split() if c not in here]
    for file in sorted(os.listdir(os.path.join(UI, 'layouts'))):
        if not file.endswith('.json'):
            continue
        for owner in everything(loaded(file[:-5])):
            for own in owner.get('class', '').split():
                for cls in classes(own, tables):
                    for field, kind in tables.get(cls, {}).items():
                        if field == 'base':
                            continue
                        where, (kind, *more) = '%s: %s.%s' % (file[:-5], cls, field), kind.split()
                        field, _, count = field.rstrip(']?').partition('[')
                        if kind in VALUES:
                            values = owner.get('set', {}).get(field)
                            values = values if count else [values]
                            if values is None or None in values or count and len(values) != int(count) or not all(known(kind, v, tables) for v in values):
                                faults.append('%s is %s' % (where, values))
                            continue
                        found = [e for e in everything(owner) if any(re.fullmatch(re.escape(field) + (r'\[\d+\]' if '[' in where else ''), own) for own in e.get('name', '').split())]
                        if '[' in where:
                            if count and len(found) != int(count):
                                faults.append('%s are %d' % (where, len(found)))
                        elif not found and not where.endswith('?'):
                            faults.append(where + ' is missing')
                        faults += ['%s is no %s' % (where, ' '.join([kind, *more])) for e in (found if '[' in where else found[:1]) if not fits(e, kind, more, tables)]
        for e in everything(loaded(file[:-5])):
            faults += names(e, file[:-5])
    return faults


def names(e, where):
    """What an element names that isn't there."""
    with open(os.path.join(ASSETS, 'effects', 'effects.json')) as f:
        effects = {**json.load(f), **load('effects.json')}
    if e.get('piece') and not os.path.exists(os.path.join(UI, 'pieces', e['piece'] + '.svg')):
        yield '%s: no piece %s' % (where, e['piece'])
    if e.get('effect') and e['effect'] not in effects:
        yield '%s: no effect %s' % (where, e['effect'])
    if e.get('skeleton'):
        rig = load('skeletons/%s.json' % e['skeleton'])
        if e['animation'] not in rig['animations'] or not os.path.exists(os.path.join(UI, 'skeletons', (e.get('skin') or e['skeleton']) + '.svg')):
            yield '%s: skeleton %s has no %s' % (where, e['skeleton'], e['animation'])
    yield from ('%s: no ink %s' % (where, e[key]) for key in ('ink', 'shade', 'rim') if e.get(key) and e[key] not in INKS)
    if re.fullmatch(r'[a-z]\w*(\.\w+)+', e.get('text', '')) and e['text'] not in texts.table():
        yield '%s: no text %s' % (where, e['text'])


if __name__ == '__main__':
    chosen = sys.argv[1:]
    found = [] if chosen else fields()
    jobs_ = [(name, w) for name in chosen or SCREENS for w in (1920, WIDEST)]
    with multiprocessing.Pool() as pool:
        found += filter(None, pool.map(compare, jobs_, 1))
    print('\n'.join(found) or 'All well: %d drawings agree%s' % (len(jobs_), '' if chosen else ', every field is there'))
    sys.exit(bool(found))

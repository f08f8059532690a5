"""Reads the layouts of the interface, and checks them against what the code expects of them: ui/fields.json."""
import functools
import re

from files import data, exists, names, table

# Which key of an element makes it what a field asks for.
WORDS = {'grp': 'group', 'cv': 'order', 'strip': 'scroll', 'skel': 'skeleton', 'ps': 'effect', 'img': 'piece', 'txt': 'text'}
VALUES = {'colour': str, 'number': (int, float), 'bool': bool, 'vector': list, 'name': str, 'style': dict, 'spr': str, 'bp': str}


@functools.lru_cache(None)
def loaded(name):
    """A layout with what it copies."""
    return joined(data('ui/layouts/%s.json' % name))


def joined(e):
    if 'copy' in e:
        base = loaded(e['copy'])
        e = {**base, **e, 'name': ' '.join(filter(None, (e.get('name'), base.get('name')))),
             'set': {**base.get('set', {}), **e.get('set', {})}, 'children': base.get('children', []) + e.get('children', [])}
    return dict(e, children=[joined(c) for c in e.get('children', [])])


def everything(e):
    yield e
    for child in e['children']:
        yield from everything(child)


def classes(name, tables):
    """A class and those that it builds on."""
    while name:
        yield name
        name = tables.get(name, {}).get('base')


def known(kind, value):
    """Whether a value in `set` makes sense."""
    if kind == 'spr':
        return exists('ui/pieces/%s.svg' % value)
    if kind == 'bp':
        return exists('ui/layouts/%s.json' % value)
    return isinstance(value, VALUES[kind]) and (kind != 'colour' or value in data('ui/inks.json'))


def fits(e, kind, more, tables):
    """Whether an element is what a field asks for."""
    a = (e.get('anchor', [.5, .5]) * 2)[:4]
    wanted = dict(btn=e.get('touch') == 'button', tog=e.get('touch') == 'toggle', block=e.get('touch') == 'block', node=True, rect=True)
    right = wanted[kind] if kind in wanted else WORDS[kind] in e if kind in WORDS else any(
        kind in classes(c, tables) for c in e.get('class', '').split())
    looks = dict(off=True, full=a == [0, 0, 1, 1] and not e.get('size'), point=a[:2] == a[2:], left=a == [0, .5, 0, .5],
                 centre=a == [.5] * 4, clear=e.get('alpha') == 0)
    return right and e.get('off', False) == ('off' in more) and all(looks[word] for word in more)


def check_field(owner, cls, field, kind, tables):
    """What is wrong with one field of a class, which `field` names as fields.json does: `name`, `name?`, `list[]`, `list[3]`."""
    where, (kind, *more) = '%s.%s' % (cls, field), kind.split()
    field, _, count = field.rstrip(']?').partition('[')
    if kind in VALUES:
        values = owner.get('set', {}).get(field)
        values = values if count else [values]
        if values is None or None in values or count and len(values) != int(count) or not all(known(kind, v) for v in values):
            yield '%s is %s' % (where, values)
        return
    wanted = re.compile(re.escape(field) + (r'\[\d+\]' if '[' in where else ''))
    found = [e for e in everything(owner) if any(wanted.fullmatch(own) for own in e.get('name', '').split())]
    if '[' in where:
        if count and len(found) != int(count):
            yield '%s are %d' % (where, len(found))
    else:
        if not found and not where.endswith('?'):
            yield where + ' is missing'
        found = found[:1]
    for e in found:
        if not fits(e, kind, more, tables):
            yield '%s is no %s' % (where, ' '.join([kind, *more]))


def check_names(e):
    """What an element names that isn't there."""
    inks, texts = data('ui/inks.json'), {row['key'] for row in table('texts/texts.csv')}
    if e.get('piece') and not exists('ui/pieces/%s.svg' % e['piece']):
        yield 'no piece ' + e['piece']
    if e.get('effect') and e['effect'] not in data('ui/effects.json') and e['effect'] not in data('effects/effects.json'):
        yield 'no effect ' + e['effect']
    if e.get('skeleton'):
        if not exists('ui/skeletons/%s.json' % e['skeleton']):
            yield 'no skeleton ' + e['skeleton']
        elif e['animation'] not in data('ui/skeletons/%s.json' % e['skeleton'])['animations']:
            yield 'skeleton %s has no animation %s' % (e['skeleton'], e['animation'])
        if not exists('ui/skeletons/%s.svg' % (e.get('skin') or e['skeleton'])):
            yield 'no skin ' + (e.get('skin') or e['skeleton'])
    for key in ('ink', 'shade', 'rim'):
        if e.get(key) and e[key] not in inks:
            yield 'no ink ' + e[key]
    if re.fullmatch(r'[a-z]\w*(\.\w+)+', e.get('text', '').split('|')[0]) and e['text'].split('|')[0] not in texts:
        yield 'no text ' + e['text']
    if e.get('sound', 'button') and e.get('sound', 'button') not in data('sounds/sounds.json'):
        yield 'no sound ' + e['sound']


def faults():
    """(file, place, what)"""
    wanted = data('ui/fields.json')
    tables = wanted['classes']
    for name, needed in wanted['layouts'].items():
        if not exists('ui/layouts/%s.json' % name):
            yield 'ui/fields.json', name, 'no such layout'
            continue
        here = {c for e in everything(loaded(name)) for own in e.get('class', '').split() for c in classes(own, tables)}
        for c in needed.split():
            if c not in here:
                yield 'ui/layouts/%s.json' % name, '', 'has no ' + c
    for name in names('ui/layouts', '.json'):
        file = 'ui/layouts/%s.json' % name
        for e in everything(loaded(name)):
            place = e.get('name', '') or e.get('class', '')
            for own in e.get('class', '').split():
                for cls in classes(own, tables):
                    for field, kind in tables.get(cls, {}).items():
                        if field != 'base':
                            for what in check_field(e, cls, field, kind, tables):
                                yield file, place, what
            for what in check_names(e):
                yield file, place, what

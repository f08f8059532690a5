"""Checks the layouts in assets/ui/layouts/: the images, effects, texts and sounds that they name must exist.
The game itself checks whether a layout fits its class (--check-content)."""
import functools
import re

from files import data, exists, names, table


@functools.lru_cache(None)
def load(name):
    """Returns a layout, merged with the layouts that it copies."""
    return merged(data('ui/layouts/%s.json' % name))


def merged(e):
    """Returns an element with its children, merged with the layouts that they copy."""
    if 'copy' in e:
        base = load(e['copy'])
        e = {**base, **e, 'name': ' '.join(filter(None, (e.get('name'), base.get('name')))),
             'set': {**base.get('set', {}), **e.get('set', {})},
             'children': base.get('children', []) + e.get('children', [])}
    return dict(e, children=[merged(c) for c in e.get('children', [])])


def elements(e):
    """Yields an element and everything in it."""
    yield e
    for child in e['children']:
        yield from elements(child)


def check_names(e):
    """Yields a message for each name in an element that doesn't exist."""
    inks, texts = data('ui/inks.json'), {row['key'] for row in table('texts/texts.csv')}
    if e.get('piece') and not exists('ui/pieces/%s.svg' % e['piece']):
        yield 'no piece ' + e['piece']
    if (e.get('effect') and e['effect'] not in data('ui/effects.json')
        and e['effect'] not in data('effects/effects.json')):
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
    if (re.fullmatch(r'[a-z]\w*(\.\w+)+', e.get('text', '').split('|')[0])
        and e['text'].split('|')[0] not in texts):
        yield 'no text ' + e['text']
    if e.get('sound', 'button') and e.get('sound', 'button') not in data('sounds/sounds.json'):
        yield 'no sound ' + e['sound']


def faults():
    """Yields (file, element, message) for each fault in all layouts."""
    for name in names('ui/layouts', '.json'):
        for e in elements(load(name)):
            for what in check_names(e):
                yield 'ui/layouts/%s.json' % name, e.get('name', '') or e.get('class', ''), what

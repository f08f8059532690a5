"""Checks the layouts in assets/ui/layouts/: the images, effects, texts and sounds that they name must exist.
The game itself checks whether a layout fits its class (--check-content)."""
import functools
import re

from files import data, exists, names, table


@functools.lru_cache(None)
def load(name):
    """Returns a layout, merged with the layouts that it copies."""
    return merged(data('ui/layouts/%s.json' % name))


def merged(element):
    """Returns an element with its children, merged with the layouts that they copy."""
    if 'copy' in element:
        base = load(element['copy'])
        element = {**base, **element,
                   'name': ' '.join(filter(None, (element.get('name'), base.get('name')))),
                   'set': {**base.get('set', {}), **element.get('set', {})},
                   'children': base.get('children', []) + element.get('children', [])}
    return dict(element, children=[merged(child) for child in element.get('children', [])])


def elements(element):
    """Yields an element and everything in it."""
    yield element
    for child in element['children']:
        yield from elements(child)


def check_skeleton(element):
    skeleton = element['skeleton']
    skin = element.get('skin') or skeleton
    if not exists('ui/skeletons/%s.json' % skeleton):
        yield 'no skeleton ' + skeleton
    elif element['animation'] not in data('ui/skeletons/%s.json' % skeleton)['animations']:
        yield 'skeleton %s has no animation %s' % (skeleton, element['animation'])
    if not exists('ui/skeletons/%s.svg' % skin):
        yield 'no skin ' + skin


def check_names(element):
    """Yields a message for each name in an element that doesn't exist."""
    if element.get('piece') and not exists('ui/pieces/%s.svg' % element['piece']):
        yield 'no piece ' + element['piece']
    effect = element.get('effect')
    if effect and effect not in data('ui/effects.json') and effect not in data('effects/effects.json'):
        yield 'no effect ' + effect
    if element.get('skeleton'):
        yield from check_skeleton(element)
    for key in ('ink', 'shade', 'rim'):
        if element.get(key) and element[key] not in data('ui/inks.json'):
            yield 'no ink ' + element[key]
    text = element.get('text', '').split('|')[0]  # its values follow after |
    if (re.fullmatch(r'[a-z]\w*(\.\w+)+', text)
        and text not in {row['key'] for row in table('texts/texts.csv')}):
        yield 'no text ' + element['text']
    sound = element.get('sound', 'button')
    if sound and sound not in data('sounds/sounds.json'):
        yield 'no sound ' + sound


def faults():
    """Yields (file, element, message) for each fault in all layouts."""
    for name in names('ui/layouts', '.json'):
        for element in elements(load(name)):
            for message in check_names(element):
                yield ('ui/layouts/%s.json' % name, element.get('name', '') or element.get('class', ''),
                       message)

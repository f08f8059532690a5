"""Builds the parts of blueprints and settings, and formats them as JSON."""
import json
import re

MARGIN = 120


def component(name, *fields, **more):
    """Returns a component for a blueprint. `fields` are dictionaries; the last one with a field sets it."""
    out = {'component': name}
    for each in (*fields, more):
        out.update(each)
    return out


def whole(number):
    """Returns whole numbers as int, to write them without a decimal point."""
    return int(number) if number == int(number) else number


def snake_case(name):
    return re.sub('(?<!^)(?=[A-Z])', '_', name).lower()


def format_json(value, indent=0):
    """Short objects take one line, components and children start on lines of their own, and everything else
    is wrapped at the margin."""
    line = json.dumps(value, ensure_ascii=False)
    if len(line) + indent < MARGIN or not value or not isinstance(value, (dict, list)):
        return line
    if isinstance(value, list):
        entries = [format_json(each, indent + 1) for each in value]
        if not isinstance(value[0], dict):
            return '[%s]' % fill(entries, indent + 1)
        return '[\n%s]' % ',\n'.join(' ' * (indent + 1) + each for each in entries)
    members = ['"%s": %s' % (key, format_json(each, indent + 1)) for key, each in value.items()]
    return '{%s}' % fill(members, indent + 1)


def fill(entries, indent):
    """Joins entries into lines no longer than the margin. An entry of several lines gets them to itself."""
    text, room = '', MARGIN - indent
    for each in entries:
        if text and ('\n' in each or len(each) + 2 > room):
            text += ',\n' + ' ' * indent
            room = MARGIN - indent
        elif text:
            text += ', '
            room -= 2
        text += each
        room = -1 if '\n' in each else room - len(each)
    return text

"""Formats blueprints and settings as JSON.
Short objects take one line, components and children start on lines of their own, and everything else is
wrapped at the margin."""
import json

MARGIN = 120


def format_json(value, indent=0):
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
        if text:
            alone = '\n' in each or len(each) + 2 > room
            text += ',\n' + ' ' * indent if alone else ', '
            room = (MARGIN - indent if alone else room - 2)
        text += each
        room = -1 if '\n' in each else room - len(each)
    return text


def component(name, *fields, **more):
    out = {'component': name}
    for each in (*fields, more):
        out.update(each)
    return out


def whole(number):
    return int(number) if number == int(number) else number

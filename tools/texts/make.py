#!/usr/bin/env python3
"""Writes the texts that the game reads, English.csv and Chinese.csv, from texts.csv in assets/texts/.

Checks texts.csv and campaign.tsv first. If it finds a mistake, it prints it and writes nothing.
The written files have no header. Each line is a key, a comma and a text, in which "%tag_comma%" stands for a
comma and "%tag_line%" for a line break.
"""
import argparse
import csv
import io
import re
import sys
from pathlib import Path

ASSETS = Path(__file__).resolve().parent.parent.parent / 'assets'
TEXTS = ASSETS / 'texts'
LANGUAGES = ('English', 'Chinese')

# The greatest length of each kind of text: Latin letters, Chinese characters. The column `fit` of texts.csv
# names the kind, or gives two numbers ("20/8"), or "-" for no limit. If it is empty, the kind is the first
# and the last part of the key.
FIT = {
    'button': (14, 6), 'label': (16, 6), 'title': (20, 8), 'text': (58, 28), 'tutorial': (48, 22),
    'hero.name': (16, 5), 'hero.short': (9, 4), 'hero.title': (32, 6), 'hero.line': (88, 32),
    'weapon.name': (18, 6), 'weapon.line': (72, 28),
    'skill.name': (13, 5), 'skill.line': (52, 20), 'skill.upgrade': (30, 8),
    'award.name': (13, 5), 'award.line': (32, 16),
    'medal.name': (13, 5), 'medal.line': (32, 16),
    'gift.name': (22, 5), 'world.name': (18, 5), 'stage.name': (22, 6),
    'mode.name': (16, 5), 'mode.line': (52, 20),
    'mission.start': (28, 8), 'mission.end': (24, 8), 'mission.remark': (30, 10),
}
# The least and the greatest number of English words.
WORDS = {'hero.title': (2, 4), 'hero.line': (1, 18), 'tutorial': (1, 12)}

# Keys that the game's code uses by name.
LITERAL = ('ui.audio.music', 'ui.audio.sound', 'ui.audio.on', 'ui.audio.off', 'ui.settings.notify',
           'ui.game.turn.player_first', 'ui.game.turn.player_second', 'ui.popup.timer.days',
           'ui.popup.unsaved.text')

problems = []


def check(is_right, where, what):
    if not is_right:
        problems.append(f'{where}: {what}')


def snake(name):
    """SirTinpot -> sir_tinpot, as in the game's code."""
    return re.sub('(?<!^)(?=[A-Z])', '_', name).lower()


def table(path):
    with open(path, encoding='utf-8', newline='') as file:
        return list(csv.DictReader(file, delimiter='\t'))


def check_row(key, english, chinese, fit):
    fixed = key == english  # English text from the code is its own key, and isn't checked for style
    check(english and chinese, key, 'a translation is missing')
    check(not re.search(r'"|%tag_|\[@comment\]', key + english + chinese), key,
          'has a character or tag that the tables cannot store')
    places = [sorted(re.findall(r'\{\w+\}', text)) for text in (english, chinese)]
    check(places[0] == places[1], key, 'the placeholders differ')
    check(not re.search(r"[,;:?!']", chinese), key, 'Chinese needs Chinese punctuation')
    check(fixed or "'" not in english, key, 'use ’ as the apostrophe')
    check(fixed or not re.search('[!！]', english + chinese), key,
          'has an exclamation mark, which only the announcer may use')

    parts = key.split('.')
    kind = fit or next((k for k in (f'{parts[0]}.{parts[-1]}', parts[0]) if k in FIT), '')
    if kind != '-':
        numbers = re.fullmatch(r'(\d+)/(\d+)', kind)
        check(numbers or kind in FIT, key,
              f'the column fit must name a kind of text, such as button or title, not "{kind}"')
        most_letters, most_characters = map(int, numbers.groups()) if numbers else FIT.get(kind, (999, 999))
        english_example, chinese_example = (re.sub(r'\{\w+\}', '00', text) for text in (english, chinese))
        check(len(english_example) <= most_letters, key,
              f'{len(english_example)} letters, but only {most_letters} fit')
        width = sum(.5 if character.isascii() else 1 for character in chinese_example)
        check(width <= most_characters, key, f'{width:g} Chinese characters, but only {most_characters} fit')
    least, most = WORDS.get(kind, (0, 999))
    check(least <= len(english.split()) <= most, key, f'{len(english.split())} words, not {least} to {most}')


def check_cast(texts):
    """Checks that fighters and weapons have texts, that stages are valid and that each fighter is in one."""
    cast = [row['name'] for row in table(ASSETS / 'figures/roster.tsv')]
    weapons = [row['name'] for row in table(ASSETS / 'weapons/weapons.tsv')]
    wanted = {f'hero.{snake(name)}.{part}' for name in cast for part in ('name', 'short', 'title', 'line')}
    wanted |= {f'weapon.{snake(name)}.{part}' for name in weapons for part in ('name', 'line')}
    for key in sorted(wanted ^ {key for key in texts if key.startswith(('hero.', 'weapon.'))}):
        check(False, key, 'is missing' if key in wanted else 'belongs to no fighter or weapon')

    stages = table(TEXTS / 'campaign.tsv')
    for row in stages:
        key = f'stage.{row["world"]}.{row["stage"]}.name'
        enemies = row['enemies'].split()
        check(texts.get(key, ('',))[0] == row['name'], key, f'is called "{row["name"]}" in campaign.tsv')
        check(set(enemies) <= set(cast), key, 'has an opponent who is not in roster.tsv')
        check(1 <= len(enemies) <= 3 and row['duel'] == str(len(enemies)), key,
              'must have 1 to 3 enemies, and their number in the column duel')
        for place in row['place'].split():
            check((ASSETS / f'places/{place}/place.json').exists(), key, f'there is no location "{place}"')
    for world in sorted({int(row['world']) for row in stages} - {0}):  # 0 is the first tutorial
        count = sum(row['world'] == str(world) for row in stages)
        check(6 <= count <= 9, f'world {world}', f'{count} stages, not 6 to 9')
        check(f'world.{world}.name' in texts, f'world {world}', 'has no name')
    unused = set(cast) - {name for row in stages for name in row['enemies'].split()}
    check(not unused, 'campaign.tsv', f'has no stage with {", ".join(sorted(unused))}')


def stored(key, text):
    """Returns a line of the written table.
    A comma in a key is put in quotes, because there is no tag for it."""
    return key.replace(',', '","') + ',' + text.replace('\n', '%tag_line%').replace(',', '%tag_comma%') + '\n'


def read(lines):
    """Parses a written table in the same way as the game."""
    cells = ([cell.replace('","', ',') for cell in re.split('(?<!"),(?!$)', line)]
             for line in lines.split('\n') if line)
    return {key: text.replace('%tag_line%', '\n').replace('%tag_comma%', ',') for key, text in cells}


def tables():
    """Returns ({language: its table}, a list of mistakes)."""
    texts = {}
    source = (TEXTS / 'texts.csv').read_bytes().decode()
    check('\r' not in source, 'texts.csv', 'has carriage returns')
    for row in list(csv.reader(io.StringIO(source.replace('\r', ''))))[1:]:
        key, english, chinese, fit = (row + [''] * 4)[:4]  # the last cells can be missing
        if key and not key.startswith('#'):
            check(key not in texts, key, 'is defined twice')
            check_row(key, english, chinese, fit)
            texts[key] = english, chinese
    for key in LITERAL:
        check(key in texts, key, 'is missing, but the code uses it')
    check_cast(texts)

    written = {}
    for i, language in enumerate(LANGUAGES):
        wanted = {key: both[i] for key, both in texts.items()}
        written[language] = ''.join(stored(key, text) for key, text in wanted.items())
        # Texts with mistakes, such as empty ones, may be impossible to read back.
        check(problems or read(written[language]) == wanted, language,
              'the written table reads back differently')
    return written, problems


def main():
    argparse.ArgumentParser(description=__doc__,
                            formatter_class=argparse.RawDescriptionHelpFormatter).parse_args()
    written, wrong = tables()
    if wrong:
        sys.exit('\n'.join(wrong))
    for language, lines in written.items():
        (TEXTS / f'{language}.csv').write_bytes(lines.encode())
        print(f'{lines.count(chr(10))} texts in {language}')


if __name__ == '__main__':
    main()

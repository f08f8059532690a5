"""The game's words, in both languages, and how wide they are in print."""
import csv
import functools
import os
import re
import struct
import subprocess

from kit import ASSETS

LANGUAGE = 'English'
UNKNOWN, NARROW = set(), set()  # what make.py reports


@functools.lru_cache(None)
def table():
    with open(os.path.join(ASSETS, 'texts', 'texts.csv'), newline='') as f:
        return {row['key']: row for row in csv.DictReader(f) if not row['key'].startswith('#')}


def say(text):
    """'KEY|value|value' in the language that is set; any other text as it is."""
    key, *values = str(text).split('|')
    if key not in table():
        if re.fullmatch(r'[a-z]\w*(\.\w+)+', key):
            UNKNOWN.add(key)
        return str(text)
    line = table()[key][LANGUAGE].replace('%tag_comma%', ',').replace('%tag_line%', '\n')
    for i, value in enumerate(values):
        line = line.replace('{%d}' % i, say(value))
    return line


@functools.lru_cache(None)
def widths():
    """Of Lato Black, in ems."""
    path = subprocess.run(['fc-match', '-f', '%{file}', 'Lato:weight=210'], capture_output=True, text=True).stdout
    with open(path, 'rb') as f:
        data = f.read()
    tables = {data[i:i + 4].decode(): struct.unpack('>II', data[i + 8:i + 16]) for i in range(12, 12 + 16 * struct.unpack('>H', data[4:6])[0], 16)}
    at = {name: offset for name, (offset, _) in tables.items()}
    em, count = struct.unpack('>H', data[at['head'] + 18:at['head'] + 20])[0], struct.unpack('>H', data[at['hhea'] + 34:at['hhea'] + 36])[0]
    advance = [struct.unpack('>H', data[at['hmtx'] + 4 * i:at['hmtx'] + 4 * i + 2])[0] / em for i in range(count)]
    out, cmap = {}, at['cmap']
    for i in range(struct.unpack('>H', data[cmap + 2:cmap + 4])[0]):
        start = cmap + struct.unpack('>I', data[cmap + 8 + 8 * i:cmap + 12 + 8 * i])[0]
        if struct.unpack('>H', data[start:start + 2])[0] != 4:
            continue
        n = struct.unpack('>H', data[start + 6:start + 8])[0] // 2

        def row(k):
            return struct.unpack('>%dH' % n, data[start + 14 + k:start + 14 + k + 2 * n])
        ends, starts, deltas, ranges = row(0), row(2 * n + 2), row(4 * n + 2), row(6 * n + 2)
        for k in range(n):
            for c in range(starts[k], min(ends[k], 0x2fff) + 1):
                glyph = c + deltas[k] if not ranges[k] else struct.unpack('>H', data[start + 16 + 6 * n + 2 * k + ranges[k] + 2 * (c - starts[k]):][:2])[0]
                out[chr(c)] = advance[min(glyph & 0xffff, count - 1)]
    return out


def wide(text, size=1.0, spacing=0):
    return max(sum(widths().get(c, 1) for c in line) * size + spacing * len(line) for line in text.split('\n'))


def widest(text, size=1.0, spacing=0):
    """Of a text in all languages."""
    row = table().get(text, {'English': text})
    return max(wide(row[language], size, spacing) for language in ('English', 'Chinese') if row.get(language))


def broken(text, lines, clauses=False):
    """In so many lines, as even as they get: between words, or after `clauses`. Chinese breaks after its punctuation; if it has none, after any sign."""
    signs = r'[\u2e80-\uffef]'
    parts = re.findall(r'[^，。！？、：；…]*[，。！？、：；”）…]*' if re.search('[，。！？]', text) else r'.+?(?:[.?!]\s|$)' if clauses else signs + r'[，。！？、：；”）…]*|(?:(?!%s)\S)+[，。！？、：；”）…]*|\s+' % signs, text)
    low, high, best = 0, wide(text) + .01, [text]
    for _ in range(24):
        limit, out = (low + high) / 2, ['']
        for p in parts:
            if out[-1].strip() and wide((out[-1] + p).strip()) > limit:
                out.append('')
            out[-1] += p
        out = [o.strip() for o in out if o.strip()]
        if len(out) > lines or max(map(wide, out)) > limit:
            low = limit
        else:
            high, best = limit, out
    return '\n'.join(best)


def fitted(text, w, size, spacing=0, lines=1):
    """(text, size): broken into lines where it may be, then made smaller until it fits."""
    if lines > 1 and '\n' not in text:
        ways = [broken(text, i, clauses) for i in range(1, lines + 1) for clauses in ((True, False) if re.search('[，。！？.?!]', text) else (False,))]
        text = next((way for way in ways if wide(way, size, spacing) <= w), ways[-1])
    k = min(1, w / wide(text, size, spacing)) if text else 1
    if k < .75:
        NARROW.add('%s: “%s” at %d %%' % (LANGUAGE, text.replace('\n', ' '), k * 100))
    return text, size * k

"""Reads files from assets/. All paths are relative to that folder."""
import csv
import functools
import json
import os
import re
import xml.etree.ElementTree as ET

ASSETS = os.path.abspath(os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../assets'))


def exists(path):
    return os.path.exists(os.path.join(ASSETS, path))


def names(folder, ending):
    """Returns the names of all files in a folder that have this ending, without the ending."""
    return sorted(f[:-len(ending)] for f in os.listdir(os.path.join(ASSETS, folder)) if f.endswith(ending))


@functools.lru_cache(None)
def data(path):
    """Reads a JSON file. Lines that begin with // are comments."""
    with open(os.path.join(ASSETS, path), encoding='utf-8') as f:
        try:
            return json.loads(re.sub(r'^\s*//.*$', '', f.read(), flags=re.M))
        except ValueError as error:
            raise ValueError('%s: %s' % (path, error)) from None


@functools.lru_cache(None)
def table(path):
    with open(os.path.join(ASSETS, path), encoding='utf-8', newline='') as f:
        return list(csv.DictReader(f, delimiter='\t' if path.endswith('.tsv') else ','))


@functools.lru_cache(None)
def drawing(path):
    """Returns the root element of an SVG file."""
    try:
        return ET.parse(os.path.join(ASSETS, path)).getroot()
    except ET.ParseError as error:
        raise ValueError('%s: %s' % (path, error)) from None


@functools.lru_cache(None)
def groups(path):
    """Returns all ids in an SVG file."""
    return {e.get('id') for e in drawing(path).iter() if e.get('id')}

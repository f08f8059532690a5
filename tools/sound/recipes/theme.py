"""The duel's theme: nine parts, each with instruments of its own.

It has two ideas: a hop up a fifth that stumbles (HOP), and a wistful melody in long notes (MEMORY).
The hop is only in the first part, as players hear it often enough.

The headings begin with the bar in which a part starts.
Each location starts the theme at parts that suit it: see MUSIC in tools/blueprints/places.py."""
import numpy as np

from registry import sound
from score import CHORDS, Phrase, beat, oom, pah, perform, rest, tune
from synth import peak

# ------------------------------------------------------------ 4: the hop, bassoon and bells

HOP = tune("""
    D4' . A4' . G#4 A4 F4' .  | E4 F4 D4' . A3 - . .  |
    G4' . D5' . C#5 D5 Bb4' . | A4 Bb4 G4' . E4 - . . |
    F4' . C5' . B4 C5 A4' .   | G4 A4 Bb4' . D5 - . . |
    E5' . D5' . Bb4' . G4' .  | A4 - E4 - A4 - . .    |
    D4' . A4' . G#4 A4 F4' .  | E4 F4 D4' . A3 - . .  |
    G4' . D5' . C#5 D5 Bb4' . | A4 Bb4 G4' . E4 - . . |
    . . F4' A4' C5' . A4' .   | D5 - - Bb4 F4 - . .   |
    E5 D5 Bb4 G4 E4' . C#4' . | D4' . A4' D5! - . . .""")
HOP_CHORDS = 'Dm Dm Gm A7 F Gm Eo A7  Dm Dm Gm A7 F Bb A7 Dm'

# ------------------------------------------------------------ 20: the long note, flute

NOTE = tune("""C5 - - - - - A4 Bb4 | C5 - A4 - F4 - - -  | Bb4 - - - - - G4 A4 | Bb4 - G4 - E4 - - -  |
               A4 - - - - - F4 G4  | A4 - F4 - D4 - F4 - | F4 - E4 - D4 - F4 -  | E4 - - - G4 - - -   |
               C5 - - - - - A4 Bb4 | C5 - A4 - Eb5 - - - | D5 - - - - - Bb4 C5  | Db5 - Bb4 - F4 - - - |
               A4 - - - - - F4 G4  | A4 - G4 - E4 - C#4 - | D4 - F4 - Bb4 - - - | A4 - - - - - . .""")
NOTE_CHORDS = 'F F C7 C7 Dm Bb G7 C7  F F7 Bb Bbm FC A7 Gm A7'
RIPPLE = tune("""
    F3' C4' A3' C4' F3' C4' A3' C4'     | F3' C4' A3' C4' F3' C4' A3' C4'       |
    E3' Bb3' G3' Bb3' E3' Bb3' G3' Bb3' | E3' Bb3' G3' Bb3' E3' C4' Bb3' G3'    |
    D3' A3' F3' A3' D3' A3' F3' A3'     | D3' Bb3' F3' Bb3' D3' Bb3' F3' Bb3'   |
    D3' B3' F3' B3' D3' B3' G3' B3'     | E3' C4' G3' C4' E3' Bb3' G3' Bb3'     |
    F3' C4' A3' C4' F3' C4' A3' C4'     | F3' C4' A3' C4' Eb3' C4' A3' C4'      |
    D3' Bb3' F3' Bb3' D3' Bb3' F3' Bb3' | Db3' Bb3' F3' Bb3' Db3' Bb3' F3' Bb3' |
    C3' A3' F3' A3' C3' A3' F3' A3'     | C#3' A3' G3' A3' C#3' A3' G3' A3'     |
    D3' Bb3' G3' Bb3' D3' Bb3' G3' Bb3' | C#3' A3' E3' A3' C#3' A3' G3' E3'""")
STARS = tune(""". . . . A6? . C6? . | . . . . . . F6? . | . . . . F6? . D6? . | . . . . . . Bb5? . |
                . . . . C6? . F6? . | . . . . E6? . C#6? . | . . . . . . D6? . | . . C#6? . E6? . A6? .""")

# ------------------------------------------------------------ 36: everybody holds his breath, bass and drums

CREEP = tune("""
    D2' . . D2' . . F2' G2' | G#2' . A2' . . . . . | D2' . . D2' . . F2' G2' | C3' . Bb2' . A2' . . .   |
    D2' . . D2' . . F2' G2' | G#2' . A2' . . . . . | Bb2' . . Bb2' . . G2' . | A2' . . A2' C#3' . E3' .""")
ECHO = tune(". . . . . . . . | . . . . D3' F3' . . | . . . . . . . . | . . . . . . G3' E3'")

# ------------------------------------------------------------ 44: a limping tango, with a rose

LIMP = tune("""
    . . Bb4 - A4 G4 - F#4 | G4 - - - D4 - . .     | . . A4 - G4 F4 - E4 | F4 - - - A3 - . .        |
    . . G4 - F4 E4 - D#4  | E4 - G4 - Bb4 - A4 -  | A4 - - F4 D4 - - -  | . . F#4 - A4 - C5 -      |
    . . D5 - C5 Bb4 - A4  | Bb4 - - - G4 - . .    | . . A4 - G4 F4 - E4 | F4 - - - D4 - . .        |
    . . E4 - G4 - Bb4 -   | C#5 - - Bb4 A4 - G4 - | F4 - E4 - D4 - - -  | . . . . C#4' E4' G4' A4'""")
LIMP_CHORDS = 'Gm Gm Dm Dm A7 A7 Dm D7  Gm Eb Dm Bb Eo A7 Dm A7'
CANE = tune(""". . . . . . . . | . . . . . G3' D3' G2' | . . . . . . . . | . . . . . F3' D3' A2' |
               . . . . . . . . | . . . . . . . .       | . . . . . . D3' F3' | F#3' . . . . . . . |
               . . . . . . . . | . . . . . Eb3' Bb2' G2' | . . . . . . . . | . . . . . D3' Bb2' F2' |
               . . . . . . . . | . . . . . . . .       | . . . . . D3' A2' D3' | A2' . . . . . . .""")

# ------------------------------------------------------------ 60: the dead march, with rattling bones

MARCH = tune("""A4 - - - - - G#4 A4 | F4 - - - D4 - . .  | Bb4 - - - - - A4 Bb4 | G4 - - - D4 - . .   |
                . . E4 - G4 - Bb4 - | C#5 - - - A4 - - - | F4 - E4 - D4 - - -   | . . . . C#4' . A3' .""")
MEMORY = tune("""A4 - - - - - Bb4 A4 | F4 - - - D4 - . .  | G4 - - - - - F4 G4   | Eb4 - D4 - Bb3 - . . |
                . . Bb4 - A4 - G4 - | Bb4 - - - G4 - - - | C#4 - E4 - G4 - E4 - | D4 - - - - - . .""")
MARCH_CHORDS = 'Dm Dm Gm Gm Eo A7 Dm A7  Dm Bb Eb Eb Gm Eo A7 Dm'
BONES = tune(""". . . . . . . .   | . . . . . . D5',F5' A5'  | . . . . . . . . | . . . . . . G5',Bb5' D6' |
                . . . . . . . .   | . . . . . . C#5',E5' G5' | . . . . . . . . | A5',G5' E5' C#5' . . . . . |
                . . . . . . . .   | . . . . . . D5',F5' Bb5' | . . . . . . . . | . . . . . . G5',Bb5' Eb6' |
                . . . . . . . .   | . . . . . . . .          | . . . . . . . . | . . . . A5',F5' D5' A4' .""")
TOLL = tune("D4 - - - - - - - | . . . . . . . .")
TOLL = TOLL * 5 + rest(16) + TOLL + rest(16)

# ------------------------------------------------------------ 76: down into the cellar, running

RUN = tune("""
    D3' D3' F3' D3' E3' D3' F3' A3'   | Eb3' Eb3' G3' Eb3' F3' Eb3' G3' Bb3' |
    E3' E3' G3' E3' F3' E3' G3' Bb3'  | C#4' . A3' . G3' . E3' .             |
    D3' D3' F3' D3' E3' D3' F3' A3'   | F#3' F#3' A3' F#3' G3' F#3' A3' C4'  |
    G3' G3' Bb3' G3' A3' G3' Bb3' D4' | G#3' . B3' . D4' . F4' .             |
    A3' . . . E3' . . .               | A3' . . . E3' . . .                  |
    A3' . . . E3' . . .               | A3' A3' G3' G3' F3' F3' E3' E3'      |
    D3 . . . . . . .                  | . . . . . . . .                      |
    . . D3' . F3' . A3' .             | Bb3 A3 G3' . E3' . C#3' .""")
RUN_CHORDS = 'Dm Eb Eo A7 Dm Fo Gm Go'
CRIES = rest(64) + tune("""
    . . C#5 D5 Bb4' . . . | . . E5 F5 D5' . . . | . . G5 A5 E5' . . . | . . Bb5 A5 G5 E5 C#5 E5 |
    D5 . . . . . . .      | . . . . . . . .     | . . . . . . . .     | . . . . . . . .""")

# ------------------------------------------------------------ 92: a stomp, with a banjo, and boots in the mud

STOMP = tune("""D4 - - F4 - - A4 - | G4 - F4 - D4 - . .  | . . . B4 - - D5 -  | B4 - A4 - G4 - . .  |
                A4 - - F4 - - D4 - | F4 - E4 - D4 - . .  | . . . E4 - - G4 -  | A4 - - - C#4 - . .  |
                D4 - - F4 - - Bb4 - | A4 - G4 - E4 - . . | . . . F4 - - A4 -  | B4 - A4 - G4 - F4 - |
                G4 - - Bb4 - - D5 - | C#5 - Bb4 - A4 - G4 - | F4 - - D4 - - A3 - | D4 - . . . . . .""")
STOMP_CHORDS = 'Dm Dm G7 G7 Dm Dm A7 A7  Bb A7 Dm G7 Gm A7 Dm Dm'

# ------------------------------------------------------------ 108: a music box in the cold

FROST = tune(""". . A5 . . . F5 .   | D5 - - - . . . .   | . . C6 . . . A5 .    | G5 - - - . . E5 F5 |
                F5 . . A5 . . D6 .  | D6 - C6 Bb5 - - . . | . . Bb5 . G5 . D5 . | E5 - - - C#5 - . . |
                . . D6 . . . F6 .   | E6 - - - C6 - . .  | . . C6 . A5 . F5 .   | A5 - - - . . . .   |
                . . G5 . Bb5 . D6 . | Bb5 - - - G5 - E5 - | C#5 . E5 . G5 . Bb5 . | A5 - - - . . . .""")
FROST_CHORDS = 'Dm Bb F C7 Dm Bb Gm A7  Bb C7 F Dm Gm Eo A7 Dm'

# ------------------------------------------------------------ 124: home, with a straw hat

HOME = tune("""D5' . D5' . F5 - D5' .  | Bb4 - - - F4 - . .  | C5' . C5' . F5 - C5' . | A4 - - - F4 - . .    |
               Bb4' . Bb4' . E5 - Bb4' . | G4 - - - C5 - . . | A4 - C5 - F5 - E5 D5  | C5 - - - - - . .     |
               D5' . D5' . F5 - D5' .  | Db5 - - - Bb4 - . . | C5' . C5' . F5 - C5' . | C5 - A4 - F#4 - . .  |
               G4 - Bb4 - D5 - Bb4 -   | C#5 - - - E4 - G4 - | F4 - E4 - D4 - A3 -   | D4 - . . . . . .""")
HOME_CHORDS = 'Bb Bb F F C7 C7 F F  Bb Bbm FC D7 Gm A7 Dm Dm'
NOD = tune("""
    . . . . . . . . | . . . . . . D5' F5'  | . . . . . . . . | . . . . . . C5' F5'   |
    . . . . . . . . | . . . . . . E5' G5'  | . . . . . . . . | . . A4' C5' F5! . . . |
    . . . . . . . . | . . . . . . Db5' F5' | . . . . . . . . | . . . . . . D5' A4'   |
    . . . . . . . . | . . . . . . . .      | . . . . . . . . | . . A4' A4 D5! . . .""")


def bars(bar, times, last=None):
    """Repeats a bar of the drums. The last one can differ."""
    return beat('|'.join([bar] * (times - 1) + [last or bar]))


def arpeggio(chords, *order):
    """Plays single notes of each chord: 0, 1 and 2 are its three upper voices."""
    return tune('|'.join(' '.join(CHORDS[chord][2].split('+')[k] + "'" for k in order)
                         for chord in chords.split()))


def held(chords):
    """Holds each chord for a whole bar."""
    return tune('|'.join(CHORDS[chord][2] + ' -' * 7 for chord in chords.split()))


def in_turn(*parts):
    """Joins the parts of the theme, which are {instrument: phrase}.
    Instruments rest where a part doesn't name them, and after their phrase has ended."""
    whole = {player: Phrase() for part in parts for player in part}
    for part in parts:
        steps = max(phrase.steps for phrase in part.values())
        for player in whole:
            phrase = part.get(player, rest(0))
            whole[player] += phrase + rest(steps - phrase.steps)
    return whole


@sound('music', loudness=-27)
def theme_main():
    """Clockwork below and bells above. The middle register is left to the fighters."""
    tick, limp, trot = "w? . W? . w? . W? .", "{0}' . . {1}' {0}' . {1}' .", "{0}' . {0}' . {0}' . {0}' ."
    wakes = dict(tuba=oom('Dm Dm Dm A7'), pizzicato=pah('Dm Dm Dm A7'), drums=bars(tick, 4))
    hop = dict(bassoon=HOP.up(-12), glockenspiel=HOP.up(12).force(-14), tuba=oom(HOP_CHORDS),
               pizzicato=pah(HOP_CHORDS), drums=bars(tick, 16))
    note = dict(flute=NOTE.up(12), accordion=NOTE.force(-14), glockenspiel=rest(64) + STARS,
                tuba=oom(NOTE_CHORDS), pizzicato=RIPPLE,
                drums=bars(". . R? . . . R? .", 16, ". . R? . R? . R? R?"))
    breath = dict(tuba=CREEP, bassoon=rest(32) + ECHO,
                  drums=bars("w? . . W? . . w? .", 8, "B . S?,S? . S?,S? . S S"))
    limps = dict(clarinet=LIMP, bassoon=CANE, tuba=oom(LIMP_CHORDS, limp), pizzicato=pah(LIMP_CHORDS),
                 drums=bars("K? . . R? K? . R? .", 16, "K? . . R? S?,S? S? S? S?"))
    march = dict(horn=MARCH + MEMORY, violin=rest(64) + MEMORY.up(12).force(-16), xylophone=BONES,
                 bells=TOLL.force(-10), tuba=oom(MARCH_CHORDS, "{0} - . . {1}' . . .").force(-14),
                 drums=bars("B? . . . . . L? . | . . K?,K? K? . . . .", 8))
    runs = dict(
        bassoon=RUN, xylophone=CRIES, muted_trumpet=CRIES.force(-6), tuba=oom(RUN_CHORDS, trot),
        pizzicato=pah(RUN_CHORDS, ". {2}' . {2}' . {2}' . {2}'"),
        drums=bars("L . . . M . . .", 8)
              + bars("S? S? S? S? S? S? S? S?", 4, "S S S S S S S S,S").force((-30, 5))
              + beat('B+c? . . . . . . . | . . W . . . w . | . . W . . . w . | . . . . S?,S? S?,S? S,S S,S'))
    stomps = dict(recorder=STOMP.up(12), banjo=arpeggio(STOMP_CHORDS, 0, 1, 2, 0, 1, 2, 1, 2),
                  tuba=oom(STOMP_CHORDS, "{0}' . . {0}' . . {1}' ."),
                  drums=bars("B? . J? B? . J? K? .", 16, "B? . J? B? . J? K?,K? K?"))
    frost = dict(music_box=FROST, tremolo=held(FROST_CHORDS).force(-20),
                 pizzicato=oom(FROST_CHORDS, "{0} . . . . . {1} .").up(12).force(-12),
                 drums=bars(". . t? . . . . . | . . . . t? . . .", 8))
    home = dict(muted_trumpet=HOME, xylophone=HOME.up(12).force(-12), clarinet=NOD.force(-14),
                tuba=oom(HOME_CHORDS), pizzicato=pah(HOME_CHORDS),
                drums=bars("B? . S? . B? . S? . | B? . S? . B? . S? . | "
                           "B? . S? . B? . S? . | B? . S? . B? . S?,S? S?", 4))
    levels = dict(clarinet=-3, bassoon=-2, glockenspiel=-8, flute=-5, accordion=-9, xylophone=-5,
                  muted_trumpet=-4, horn=-4, violin=-12, bells=-13, recorder=-4, banjo=-7, music_box=-5,
                  tremolo=-13, tuba=-1, pizzicato=-3, drums=-5)
    places = dict(clarinet=.1, bassoon=-.25, glockenspiel=.45, flute=.2, accordion=-.4, xylophone=.3,
                  muted_trumpet=-.45, horn=-.2, violin=.4, bells=.5, recorder=.3, banjo=-.35, music_box=.2,
                  tremolo=-.3, tuba=0, pizzicato=.35, drums=-.1)
    whole = in_turn(wakes, hop, note, breath, limps, march, runs, stomps, frost, home)
    parts = [(player, phrase, levels[player], places[player]) for player, phrase in whole.items()]
    x = perform(parts, 118, wet=.14)
    return np.stack([peak(peak(side, 1000, -2.5, .7), 4500, 5, .5) for side in x.T], 1)

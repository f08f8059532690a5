"""The announcer's lines and the words on his signs.
The sounds and images are made from them; the game doesn't load them as text."""

SIGNS = {
    'finish_him': ('Finish him!', '送他谢幕！'),
    'finish_her': ('Finish her!', '送她谢幕！'),
    'brutality': ('Big finish!', '炸场！'),
}
WORDS = {key: english for key, (english, _) in SIGNS.items()} | {
    'fatality': 'Curtain!',
    'knockout': 'Folded!',
    'headshot': 'Mind your head!',
    'bullseye': "Bull's eye!",
    'win': 'Bravo!',
    'lose': 'Boo!',
    'player_one_choose': 'Left side, pick your star!',
    'player_two_choose': 'Right side, pick your star!',
    'wave': 'Wave {0}!',
}

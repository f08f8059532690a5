"""What the barker calls, and what his signs read. The game has it as sounds and pictures, never as text."""

SIGNS = {
    'finish_him': ('Finish him!', '送他谢幕！'),
    'finish_her': ('Finish her!', '送她谢幕！'),
    'brutality': ('Big finish!', '炸场！'),
}
CALLS = {key: english for key, (english, _) in SIGNS.items()} | {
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

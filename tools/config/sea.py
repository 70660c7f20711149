"""The sea's areas and their strongholds, from the places that tools/art/sea/waters.py has found."""
import json
from pathlib import Path

CHART = Path(__file__).resolve().parents[2] / 'res/map/sea.json'
POSTS = ('Keep', 'Watch', 'Landing')  # an area's first, second and third stronghold
RANKS = {  # by their picture: the garrison's tier, number and power, and a few words
    10101: (3, 600, 2400, 'A palisade on a rock. A small crew can take it.'),
    10102: (5, 1400, 12600, 'Stone walls and a seasoned garrison.'),
    10103: (7, 2600, 49400, 'A sea castle. It seldom falls to the first attack.')}


def rank(stronghold):
    return stronghold['icon'] - 10100


def area_row(area):
    return {
        'id': area['id'], 'name': area['name'], 'pointX': area['centre'][0], 'pointY': area['centre'][1],
        'rank': max(map(rank, area['strongholds'])),
        'other_point': '|'.join(f'{x},{y}' for x, y in area['slots']),
        'defenders': '|'.join('{}:{}:{}'.format(each['id'], *each['place']) for each in area['strongholds']),
        'path': '|'.join(f'{to}:{",".join(map(str, via))}' if via else to for to, via in area['routes'].items())}


def stronghold_rows(area):
    for stronghold, post in zip(area['strongholds'], POSTS):
        level, npc, power, desc = RANKS[stronghold['icon']]
        yield {'id': stronghold['id'], 'name': f'{area["name"]} {post}', 'icon': str(stronghold['icon']),
               'desc': desc, 'power': power,                'rank': rank(stronghold), 'level': level, 'npc': npc}


def tables():
    areas = json.loads(CHART.read_text('utf-8'))['areas']
    yield 'oceanArea', [area_row(area) for area in areas]
    yield 'shipNpc', [row for area in areas for row in stronghold_rows(area)]

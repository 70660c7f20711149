"""The sea's areas and their strongholds, from the places that tools/art/sea/waters.py has found."""
import json
from pathlib import Path

CHART = Path(__file__).resolve().parents[2] / 'res/map/sea.json'
NAMES_HANS = ('霜峡', '鲸路', '极光深海', '浮冰海峡', '余烬湾', '鸥滩', '灯塔水域', '王冠湾', '巨人浅滩', '翡翠海峡', '磨坊湾', '沉船水道',
              '王者深海', '海蛇急流', '花港', '海龟滩', '珍珠滩', '金红湾', '珊瑚门', '落日潟湖')
POSTS = (('Keep', '要塞'), ('Watch', '哨站'), ('Landing', '渡口'))  # an area's first, second and third stronghold
RANKS = {  # by their picture: the garrison's tier, number and power, and a few words
    10101: (3, 600, 2400, 'A palisade on a rock. A small crew can take it.', '礁石上的木寨，一支小队即可攻下。'),
    10102: (5, 1400, 12600, 'Stone walls and a seasoned garrison.', '石墙坚固，守军久经沙场。'),
    10103: (7, 2600, 49400, 'A sea castle. It seldom falls to the first attack.', '海上坚城，很难一战而下。')}


def rank(stronghold):
    return stronghold['icon'] - 10100


def area_row(area):
    return {
        'id': area['id'], 'name': area['name'], 'name_hans': NAMES_HANS[area['id'] - 1],
        'pointX': area['centre'][0], 'pointY': area['centre'][1], 'rank': max(map(rank, area['strongholds'])),
        'other_point': '|'.join(f'{x},{y}' for x, y in area['slots']),
        'defenders': '|'.join('{}:{}:{}'.format(each['id'], *each['place']) for each in area['strongholds']),
        'path': '|'.join(f'{to}:{",".join(map(str, via))}' if via else to for to, via in area['routes'].items())}


def stronghold_rows(area):
    for stronghold, (post, post_hans) in zip(area['strongholds'], POSTS):
        level, npc, power, desc, desc_hans = RANKS[stronghold['icon']]
        yield {'id': stronghold['id'], 'name': f'{area["name"]} {post}', 'name_hans': NAMES_HANS[area['id'] - 1] + post_hans,
               'icon': str(stronghold['icon']), 'desc': desc, 'desc_hans': desc_hans, 'power': power,
               'rank': rank(stronghold), 'level': level, 'npc': npc}


def tables():
    areas = json.loads(CHART.read_text('utf-8'))['areas']
    yield 'oceanArea', [area_row(area) for area in areas]
    yield 'shipNpc', [row for area in areas for row in stronghold_rows(area)]

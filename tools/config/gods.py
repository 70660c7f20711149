"""What the twelve god-generals bring: books, skills, materials, the rewards of their trials, and their soldiers."""
import csv
import json
from pathlib import Path

HERE = Path(__file__).resolve().parent
BOOK_LEVELS = 5
MATERIALS = {3301: ('Sun ember', 'gem-gold'), 3302: ('Moon dew', 'gem-purple'), 3303: ('Earth jade', 'gem-green')}
BOXES = {3311: ("Champion's reliquary", 'box-gold', 5, 4), 3312: ("Challenger's reliquary", 'box-red', 4, 2)}
RESOURCES = {9001: 'food', 9002: 'wood', 9003: 'stone', 9004: 'gold'}
PROPERTIES = {  # in words, and with their icon
    'AtkBigType1': ('Infantry attack', 'infantry'), 'AtkBigType2': ('Cavalry attack', 'cavalry'),
    'AtkBigType3': ('Archer attack', 'archer'), 'OutType2': ('Food output', 'food'),
    'OutType1': ('Wood output', 'wood'), 'OutType3': ('Stone output', 'stone'),
    'BuildTime': ('Building speed', 'tech-build'), 'TechTime': ('Research speed', 'book'),
    'TreatTime': ('Healing speed', 'tech-heal'), 'SpeedPct': ('March speed', 'march'),
    'TrainTime': ('Training speed', 'army'), 'Carry': ('Load', 'load-up'),
    'AtkBigType5': ('Attack of all soldiers', 'attack-up'), 'DefBigType5': ('Defence of all soldiers', 'defence-up'),
    'HpBigType5': ('Health of all soldiers', 'health-up')}
LINES = {1: 'AtkBigType1', 2: 'AtkBigType2', 3: 'AtkBigType3'}
SOLDIER_LEVELS = ((10, '{}'), (16, 'Elite {}'), (22, 'Exalted {}'))  # by the town centre's
SILVER_TOKEN = 102  # the last level costs one besides, or for greater god-generals a higher one
FREE_ORDERS = 100  # + a god-general: the row of his order while it is refreshed for nothing
HOUR = 3600


def boon(kind, name, share, hours):
    words, _ = PROPERTIES[name]
    gap = '%s' if kind == 108 else hours
    return {'typeid': kind, 'effect': f'{name}:{share / 100}', 'time': hours * HOUR,
            'skilldesc': f'{words} +{share}% for {hours} hours.', 'suctips': f'{words} rises for {gap} hours'}


def gift(kind, item, count):
    words = RESOURCES[item]
    return {'typeid': kind, 'goods': f'{item}:{count}', 'skilldesc': f'Brings {count:,} {words} at once.',
            'suctips': f'You receive %s {words}'}


def haste(kind, work):
    return {'typeid': kind, 'time': 2 * HOUR, 'skilldesc': f'Takes 2 hours off the longest {work} under way.',
            'suctips': '%s: done up to %s hours sooner', 'failtips': f'No {work} is under way'}


HEALING = {'typeid': 103, 'nums': 500, 'skilldesc': 'Heals up to 500 of your best wounded soldiers.',
           'suctips': '%s %s are healed', 'failtips': 'Nobody is wounded'}
LEVY = {'typeid': 102, 'nums': 50, 'soldier': 7101, 'skilldesc': '50 Jade guards join your army.',
        'suctips': '%s %s have joined you'}
CARRIAGE = {'typeid': 104, 'nums': 6, 'time': 8 * HOUR, 'skilldesc': 'A carriage of level 6 halts beside your land for 8 hours.',
            'suctips': 'A carriage has come', 'failtips': 'There is no room beside your land'}

GODS = (  # his soldiers, their line; his blessing; his active skill, its icon and what it does
    ('Noon guards', 1, 'OutType2', 'High noon', 'sun', boon(92, 'AtkBigType5', 10, 2)),
    ('Frost archers', 3, 'TreatTime', 'Mail of ice', 'ice', boon(93, 'DefBigType5', 15, 2)),
    ('Stone wardens', 1, 'OutType3', "Giant's hands", 'hammer', haste(106, 'construction')),
    ('Storm riders', 2, 'SpeedPct', 'Tailwind', 'wind', boon(94, 'SpeedPct', 30, 2)),
    ('Tide archers', 3, 'OutType2', 'Full nets', 'fish', gift(90, 9001, 60000)),
    ('Forge riders', 2, 'BuildTime', 'Spark of wit', 'lightning', haste(107, 'research')),
    ('Grove archers', 3, 'OutType1', 'Wild growth', 'tree', gift(91, 9002, 60000)),
    ('Dune riders', 2, 'Carry', 'Buried hoard', 'money-bag', gift(97, 9004, 8000)),
    ('Moon archers', 3, 'TechTime', 'Stayed scythe', 'moon', HEALING),
    ('Jade guards', 1, 'TrainTime', 'To the banner', 'banner', LEVY),
    ('Wall keepers', 1, 'DefBigType5', 'Last stand', 'defend', boon(108, 'HpBigType5', 15, 4)),
    ('Dawn riders', 2, 'AtkBigType5', 'Guiding flame', 'fire', CARRIAGE))


def material_of(god):
    return list(MATERIALS)[(god - 1) % len(MATERIALS)]


def passive(skill, name, improves, share, star):
    words, icon = PROPERTIES[improves]
    return {'id': skill, 'skillname': name, 'skilltype': 1, 'skillicon': icon, 'star': star,
            'skilldesc': f'{words} +{share}%, for good.', 'effect': f'{improves}:{share / 100}', 'suctips': '', 'failtips': ''}


def skills():
    for god, (_, line, blessing, name, icon, deed) in enumerate(GODS, 1):
        yield passive(god * 10 + 1, 'Blessing', blessing, 3, 1)
        yield {'id': god * 10 + 2, 'skillname': name, 'skilltype': 2, 'skillicon': icon, 'star': 2,
               'coldtime': 20 * HOUR, 'failtips': '', **deed}
        yield passive(god * 10 + 3, 'War cry', LINES[line], 5, 3)


def book_levels(names):
    opens = {1: 1, 2: 2, 4: 3}  # a level's skill
    for god, named in enumerate(names, 1):
        for level in range(1, BOOK_LEVELS + 1):
            yield {'id': god * 10 + level, 'herobookid': god, 'herobooklv': level,
                   'nextbookid': god * 10 + level + 1 if level < BOOK_LEVELS else 0,
                   'herobookname': named['name'], 'herobookicon': god,
                   **{column: round(level * (0.6 if god % 3 == strong else 0.3), 1)
                      for strong, column in ((1, 'atkplus'), (2, 'defplus'), (0, 'dmgplus'))},
                   'showskill': ','.join(f'{god * 10 + skill}/{int(level >= at)}' for at, skill in opens.items()),
                   'openskill': god * 10 + opens[level] if level in opens else 0,
                   'needitem': f'{material_of(god)}:{max(1, level - 1)}', 'itemprice': 20,
                   'needsource': f'{9001 + god % 3}:{1000 * level * level}'}


def items():
    for item, (name, icon) in MATERIALS.items():
        yield {'id': item, 'name': name, 'describe': 'Raises a god-general in the book.',
               'icon': icon, 'quality': 5, 'sort': 330, 'type': 24, 'source': "Won in the god-generals' trials."}
    for item, (name, icon, quality, count) in BOXES.items():
        yield {'id': item, 'name': name, 'describe': 'Materials for the book of the god-generals.',
               'icon': icon, 'quality': quality, 'sort': 331, 'isUse': 1, 'useType': 131,
               'useEffect': ','.join(f'{material}:{count}' for material in MATERIALS)}


def soldiers(peoples, lines):
    """A fifth stronger than the tier that they look like, and dearer."""
    usual = {int(row['id']): row for row in csv.DictReader((HERE / 'soldiers.csv').read_text('utf-8').splitlines())}
    for god, (name, line, *_) in enumerate(GODS, 1):
        for level, (centre, title) in enumerate(SOLDIER_LEVELS, 1):
            tier = 4 + level + (god - 1) // 3
            like = usual[line * 100 + tier]
            soldier = {'id': 7000 + god * 10 + level, 'bigType': line, 'name': title.format(name),
                       'desc': like['desc'], 'icon': f'{peoples[god % len(peoples)]}-{lines[line]}-{tier}',
                       'level': tier, 'miracleSoldier': 1,
                       'skill': like['skill'], 'traintime2': int(like['traintime']),
                       **{column: int(like[column]) for column in ('speed', 'carry', 'atkRange', 'cost', 'traintime')},
                       **{column: round(int(like[column]) * 1.2) for column in ('attack', 'defense', 'hp', 'power')},
                       **{column: round(int(like[column]) * 1.5) for column in ('food', 'wood', 'stone', 'gold')}}
            if level == len(SOLDIER_LEVELS):
                soldier.update(specialId=SILVER_TOKEN + (god - 1) // 3, specialCount=1)
            yield soldier, {'id': soldier['id'], 'type': god, 'level': centre, 'desc': like['desc']}


def tables(peoples, lines):
    """Their soldiers wear the dress of these peoples."""
    rows = json.loads((HERE.parents[1] / 'res/config/godGeneral.json').read_text('utf-8'))
    names = [row for row in rows if row['level'] == 1]
    known = next(row for row in rows if row['level'] == 2)
    numbers = range(1, len(GODS) + 1)
    yield 'heroBook', [{'id': god, 'herobookid': god * 10 + 1, 'needherotypeid': god, 'needherolevel': 1 + (god > 6) + (god > 10)}
                       for god in numbers]
    yield 'heroBookType', list(book_levels(names))
    yield 'godSkill', list(skills())
    yield 'heroMaterial', [{'id': number, 'soureid': item, 'destid': ','.join(str(other) for other in MATERIALS if other != item)}
                           for number, item in enumerate(MATERIALS, 1)]
    yield 'trialReward', [{'id': level, 'reward': f'1:1|3311:{level + 1};2:3|3311:{level};4:10|3312:{level};11:100|3312:1'}
                          for level in range(1, 6)]
    yield 'soldierOrder', [{'id': free + god, 'needherolevel': 2, 'herolvtxt': known['leveltxt'],
                            'daytxt': f'{name}, ready to march', 'refreshcost': cost}
                           for free, cost in ((0, 40), (FREE_ORDERS, 0)) for god, (name, *_) in enumerate(GODS, 1)]
    yield 'item/gods', list(items())
    yield 'soldier/miracles', [soldier for soldier, _ in soldiers(peoples, lines)]
    yield 'miracleRecruit', [recruit for _, recruit in soldiers(peoples, lines)]

"""What the twelve god-generals bring: books, skills, materials, the rewards of their trials, and their soldiers."""
import csv
import json
from pathlib import Path

HERE = Path(__file__).resolve().parent
BOOK_LEVELS = 5
MATERIALS = {3301: ('Sun ember', '日之余烬', 'gem-gold'), 3302: ('Moon dew', '月之露', 'gem-purple'),
             3303: ('Earth jade', '地之玉', 'gem-green')}
BOXES = {3311: ("Champion's reliquary", '冠军圣匣', 'box-gold', 5, 4), 3312: ("Challenger's reliquary", '挑战者圣匣', 'box-red', 4, 2)}
RESOURCES = {9001: ('food', '粮食'), 9002: ('wood', '木材'), 9003: ('stone', '石料'), 9004: ('gold', '黄金')}
PROPERTIES = {  # in words, and with their icon
    'AtkBigType1': ('Infantry attack', '步兵攻击', 'infantry'), 'AtkBigType2': ('Cavalry attack', '骑兵攻击', 'cavalry'),
    'AtkBigType3': ('Archer attack', '弓兵攻击', 'archer'), 'OutType2': ('Food output', '粮食产量', 'food'),
    'OutType1': ('Wood output', '木材产量', 'wood'), 'OutType3': ('Stone output', '石料产量', 'stone'),
    'BuildTime': ('Building speed', '建造速度', 'tech-build'), 'TechTime': ('Research speed', '研究速度', 'book'),
    'TreatTime': ('Healing speed', '治疗速度', 'tech-heal'), 'SpeedPct': ('March speed', '行军速度', 'march'),
    'TrainTime': ('Training speed', '训练速度', 'army'), 'Carry': ('Load', '负重', 'load-up'),
    'AtkBigType5': ('Attack of all soldiers', '所有士兵攻击', 'attack-up'), 'DefBigType5': ('Defence of all soldiers', '所有士兵防御', 'defence-up'),
    'HpBigType5': ('Health of all soldiers', '所有士兵生命', 'health-up')}
LINES = {1: 'AtkBigType1', 2: 'AtkBigType2', 3: 'AtkBigType3'}
SOLDIER_LEVELS = ((10, '{}', '{}'), (16, 'Elite {}', '精锐{}'), (22, 'Exalted {}', '至圣{}'))  # by the town centre's
SPECIAL = {'specialId': 101, 'specialCount': 1}  # what the last level costs besides
HOUR = 3600


def boon(kind, name, share, hours):
    words, words_hans, _ = PROPERTIES[name]
    gap, gap_hans = ('%s', '%s') if kind == 108 else (hours, hours)
    return {'typeid': kind, 'effect': f'{name}:{share / 100}', 'time': hours * HOUR,
            'skilldesc': f'{words} +{share}% for {hours} hours.', 'skilldesc_hans': f'{words_hans}提高{share}%，持续{hours}小时。',
            'suctips': f'{words} rises for {gap} hours', 'suctips_hans': f'{words_hans}提高，持续{gap_hans}小时'}


def gift(kind, item, count):
    words, words_hans = RESOURCES[item]
    return {'typeid': kind, 'goods': f'{item}:{count}', 'skilldesc': f'Brings {count:,} {words} at once.',
            'skilldesc_hans': f'立即获得{count:,}{words_hans}。', 'suctips': f'You receive %s {words}', 'suctips_hans': f'获得%s{words_hans}'}


def haste(kind, work, work_hans):
    return {'typeid': kind, 'time': 2 * HOUR, 'skilldesc': f'Takes 2 hours off the longest {work} under way.',
            'skilldesc_hans': f'耗时最长的{work_hans}缩短2小时。', 'suctips': '%s: done %s hours sooner', 'suctips_hans': '%s：提前%s小时完成',
            'failtips': f'No {work} is under way', 'failtips_hans': f'没有进行中的{work_hans}'}


HEALING = {'typeid': 103, 'nums': 500, 'skilldesc': 'Heals up to 500 of your best wounded soldiers.', 'skilldesc_hans': '治愈至多500名最精锐的伤兵。',
           'suctips': '%s %s are healed', 'suctips_hans': '%s名%s已痊愈', 'failtips': 'Nobody is wounded', 'failtips_hans': '没有伤兵'}
LEVY = {'typeid': 102, 'nums': 50, 'soldier': 7101, 'skilldesc': '50 Jade guards join your army.', 'skilldesc_hans': '50名玉旗卫加入你的军队。',
        'suctips': '%s %s have joined you', 'suctips_hans': '%s名%s已加入'}
CARRIAGE = {'typeid': 104, 'nums': 3, 'time': 8 * HOUR, 'skilldesc': 'A carriage of level 3 halts beside your land for 8 hours.',
            'skilldesc_hans': '一辆3级马车在你的领地旁停留8小时。', 'suctips': 'A carriage has come', 'suctips_hans': '马车已到达',
            'failtips': 'There is no room beside your land', 'failtips_hans': '领地旁没有空地'}

GODS = (  # his soldiers, their line; his blessing; his active skill, its icon and what it does
    ('Noon guards', '正午卫', 1, 'OutType2', 'High noon', '烈日当空', 'sun', boon(92, 'AtkBigType5', 10, 2)),
    ('Frost archers', '霜弓手', 3, 'TreatTime', 'Mail of ice', '寒冰甲', 'ice', boon(93, 'DefBigType5', 15, 2)),
    ('Stone wardens', '磐石卫', 1, 'OutType3', "Giant's hands", '巨人之手', 'hammer', haste(106, 'construction', '建造')),
    ('Storm riders', '风暴骑', 2, 'SpeedPct', 'Tailwind', '顺风', 'wind', boon(94, 'SpeedPct', 30, 2)),
    ('Tide archers', '潮汐弓手', 3, 'OutType2', 'Full nets', '满网而归', 'fish', gift(90, 9001, 60000)),
    ('Forge riders', '熔炉骑', 2, 'BuildTime', 'Spark of wit', '灵光', 'lightning', haste(107, 'research', '研究')),
    ('Grove archers', '林地弓手', 3, 'OutType1', 'Wild growth', '万木生长', 'tree', gift(91, 9002, 60000)),
    ('Dune riders', '沙丘骑', 2, 'Carry', 'Buried hoard', '沙中宝藏', 'money-bag', gift(97, 9004, 8000)),
    ('Moon archers', '月影弓手', 3, 'TechTime', 'Stayed scythe', '镰下留人', 'moon', HEALING),
    ('Jade guards', '玉旗卫', 1, 'TrainTime', 'To the banner', '旗下集结', 'banner', LEVY),
    ('Wall keepers', '城垣卫', 1, 'DefBigType5', 'Last stand', '死守', 'defend', boon(108, 'HpBigType5', 15, 4)),
    ('Dawn riders', '黎明骑', 2, 'AtkBigType5', 'Guiding flame', '引路之火', 'fire', CARRIAGE))


def material_of(god):
    return list(MATERIALS)[(god - 1) % len(MATERIALS)]


def passive(skill, name, name_hans, improves, share, star):
    words, words_hans, icon = PROPERTIES[improves]
    return {'id': skill, 'skillname': name, 'skillname_hans': name_hans, 'skilltype': 1, 'skillicon': icon, 'star': star,
            'skilldesc': f'{words} +{share}%, for good.', 'skilldesc_hans': f'{words_hans}永久提高{share}%。',
            'effect': f'{improves}:{share / 100}', 'suctips': '', 'failtips': ''}


def skills():
    for god, (_, _, line, blessing, name, name_hans, icon, deed) in enumerate(GODS, 1):
        yield passive(god * 10 + 1, 'Blessing', '祝福', blessing, 3, 1)
        yield {'id': god * 10 + 2, 'skillname': name, 'skillname_hans': name_hans, 'skilltype': 2, 'skillicon': icon, 'star': 2,
               'coldtime': 20 * HOUR, 'failtips': '', **deed}
        yield passive(god * 10 + 3, 'War cry', '战吼', LINES[line], 5, 3)


def book_levels(names):
    opens = {1: 1, 2: 2, 4: 3}  # a level's skill
    for god, named in enumerate(names, 1):
        for level in range(1, BOOK_LEVELS + 1):
            yield {'id': god * 10 + level, 'herobookid': god, 'herobooklv': level,
                   'nextbookid': god * 10 + level + 1 if level < BOOK_LEVELS else 0,
                   'herobookname': named['name'], 'herobookname_hans': named['name_hans'], 'herobookicon': god,
                   **{column: round(level * (0.6 if god % 3 == strong else 0.3), 1)
                      for strong, column in ((1, 'atkplus'), (2, 'defplus'), (0, 'dmgplus'))},
                   'showskill': ','.join(f'{god * 10 + skill}/{int(level >= at)}' for at, skill in opens.items()),
                   'openskill': god * 10 + opens[level] if level in opens else 0,
                   'needitem': f'{material_of(god)}:{max(1, level - 1)}', 'itemprice': 20,
                   'needsource': f'{9001 + god % 3}:{1000 * level * level}'}


def items():
    for item, (name, name_hans, icon) in MATERIALS.items():
        yield {'id': item, 'name': name, 'name_hans': name_hans, 'describe': 'Raises a god-general in the book.',
               'describe_hans': '用于提升神将图鉴等级。', 'icon': icon, 'quality': 5, 'sort': 330, 'type': 24,
               'source': "Won in the god-generals' trials.", 'source_hans': '通过神将试炼获得。'}
    for item, (name, name_hans, icon, quality, count) in BOXES.items():
        yield {'id': item, 'name': name, 'name_hans': name_hans, 'describe': 'Materials for the book of the god-generals.',
               'describe_hans': '内含神将图鉴材料。', 'icon': icon, 'quality': quality, 'sort': 331, 'isUse': 1, 'useType': 131,
               'useEffect': ','.join(f'{material}:{count}' for material in MATERIALS)}


def soldiers(peoples, lines):
    """A fifth stronger than the tier that they look like, and dearer."""
    usual = {int(row['id']): row for row in csv.DictReader((HERE / 'soldiers.csv').read_text('utf-8').splitlines())}
    for god, (name, name_hans, line, *_) in enumerate(GODS, 1):
        for level, (centre, title, title_hans) in enumerate(SOLDIER_LEVELS, 1):
            tier = 4 + level + (god - 1) // 3
            like = usual[line * 100 + tier]
            soldier = {'id': 7000 + god * 10 + level, 'bigType': line, 'name': title.format(name), 'name_hans': title_hans.format(name_hans),
                       'desc': like['desc'], 'desc_hans': like['desc_hans'], 'icon': f'{peoples[god % len(peoples)]}-{lines[line]}-{tier}',
                       'level': tier, 'miracleSoldier': 1,
                       'skill': like['skill'], 'traintime2': int(like['traintime']),
                       **{column: int(like[column]) for column in ('speed', 'carry', 'atkRange', 'cost', 'traintime')},
                       **{column: round(int(like[column]) * 1.2) for column in ('attack', 'defense', 'hp', 'power')},
                       **{column: round(int(like[column]) * 1.5) for column in ('food', 'wood', 'stone', 'gold')}}
            if level == len(SOLDIER_LEVELS):
                soldier.update(SPECIAL)
            yield soldier, {'id': soldier['id'], 'type': god, 'level': centre, 'desc': like['desc'], 'desc_hans': like['desc_hans']}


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
    yield 'soldierOrder', [{'id': god, 'needherolevel': 2, 'herolvtxt': known['leveltxt'], 'herolvtxt_hans': known['leveltxt_hans'],
                            'daytxt': f'{name}, ready to march', 'daytxt_hans': f'{name_hans}，整装待发', 'refreshcost': 40}
                           for god, (name, name_hans, *_) in enumerate(GODS, 1)]
    yield 'item/gods', list(items())
    yield 'soldier/miracles', [soldier for soldier, _ in soldiers(peoples, lines)]
    yield 'miracleRecruit', [recruit for _, recruit in soldiers(peoples, lines)]

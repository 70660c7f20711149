"""The tables of the world map that go by level: land, what comes and goes on it, bosses and strongholds."""
import gear

LEVELS = range(1, 11)
# key of what a land brings, its item, the city's output that it raises, amount against food
GOODS = dict(food=('MapOutTypeFood', 9001, 'OutType2', 1), wood=('MapOutTypeWood', 9002, 'OutType1', 1),
             stone=('MapOutTypeStone', 9003, 'OutType3', 1 / 3), gold=('MapOutTypeGold', 9004, None, 1 / 10))
# In the order of LandKind in src/data/config/map.cpp.
PLOTS = [('Farmland', 'food'), ('Timber camp', 'wood'), ('Quarry', 'stone'), ('Gold seam', 'gold')]
WILDS = [('Grassland', 'food'), ('Woodland', 'wood'), ('Hills', 'stone'), ('Desert', 'gold'),
         ('Snowfield', 'stone'), ('Marsh', 'wood'), ('Riverside', 'food'), ('Wayside', 'gold')]
# With what to know about their load.
CARRIAGES = [('Food carriage', ''), ('Wood carriage', ''),
             ('Stone carriage', ' Stone weighs 3 times as much as food.'),
             ('Gold carriage', ' Gold weighs 10 times as much as food.')]
BOSSES = [
    ('Roaming legion', 'goblins', 'Deserters with a stolen cannon.'),
    ('Wolf pack', 'wolf', 'No flock is safe for miles around.'),
    ('Spider brood', 'spider', 'Its webs have closed the paths.'),
    ('Hill ogre', 'ogre', 'He takes his toll in oxen.'),
    ('Goblin siege train', 'goblins', 'They are looking for a wall to try it on.'),
    ('Dire wolves', 'wolf', 'Each is as tall as a horse.'),
    ('Frost giant', 'ice', 'Winter follows wherever he walks.'),
    ('Ogre king', 'ogre', 'Three armies went in. None came out.'),
    ('Storm caller', 'storm', 'Lightning guards its ring of stones.'),
    ('Fire drake', 'fire', 'It sleeps on the gold of a kingdom.'),
]
RALLY = ' Only a rally can win here.'


def grown(first, last, level, levels=10):
    """Between the values of the first and the last level, with two digits that count."""
    return int(float(f'{first * (last / first) ** ((level - 1) / (levels - 1)):.2g}'))


def land(kind, name, goods, level):
    key, _, output, share = GOODS[goods]
    ext = f'{key}:{grown(600 * share, 40000 * share, level)}'
    if output and level > 2:
        ext += f',{output}:{(level - 2) / 200}'
    return {'id': kind * 100 + level, 'name': name, 'landlv': level, 'isTaken': 1,
            'highLand': int(level > 6), 'ext': ext, 'npclv': level, 'npc': grown(10, 40000, level),
            **gear.dig_site(goods, level)}


def lands():
    for kind, about in enumerate(PLOTS + WILDS, 1):
        for level in LEVELS if kind <= len(PLOTS) else (1, 2, 3):
            yield land(kind, *about, level)
    yield {'id': 1300, 'name': 'Ring wall', 'landlv': 10, 'isTaken': 1, 'wall': 1, 'npclv': 10}
    yield {'id': 1400, 'name': 'Mountains', 'landlv': 0, 'isTaken': 0}
    yield {'id': 1500, 'name': 'Open water', 'landlv': 0, 'isTaken': 0}


def event(kind, level, name, desc, **more):
    return {'id': kind * 100 + level, 'type': kind, 'level': level, 'name': name, 'desc': desc, **more}


def events():
    for kind, ((name, weight), (key, item, _, share)) in enumerate(zip(CARRIAGES, GOODS.values()), 1):
        for level in LEVELS:
            grade = (level + 1) // 2  # two levels share it, and its loads
            least, most = (grown(4000 * share, 600000 * share, step, 6) for step in (grade, grade + 1))
            middle = (least + most) // 2
            load = f'{least}:{middle}' if level % 2 else f'{middle}:{most}'
            yield event(kind, level, name, 'Its drivers have fled. Send soldiers to carry the load home.' + weight,
                        color=grade - 1, mapOutType=key, carriageLv=grade, reward=item, load=load)
    for level in LEVELS:
        size, bandits = (level - 1) // 3, grown(20, 50000, level)
        yield event(5, level, 'Roving bandits',
                    f'{bandits:,} men prey on the roads. Break up their camp and take what they stole.',
                    color=min(3, 1 + size), npc=bandits,
                    lootInfo=f'{1201 + size},{1211 + size},{1101 + size},{1251 + min(2, size)},9033')
        yield event(6, level, 'Treasure chest', 'Somebody left in a hurry. It belongs to whoever gets there first.',
                    lootInfo=f'{1231 + size},{1101 + size},{1241 + size // 2}' + (f',{1190 + size}' if size else ''))
    yield event(7, 1, 'Ghost pumpkin', 'It only rolls by during the festival, and is full of gifts.',
                color=4, lootInfo='1241,1103,1271')


def spoils(level):
    """Of a roaming boss: speed-ups, heroes' tales, gold and autumn crabs, and from the fifth level on diamonds."""
    return f'1104:{level},1402:{2 * level},1233:{level},9033:{2 * level}' + (f',1242:{level - 4}' if level > 4 else '')


def bosses():
    def boss(number, kind, level, hp, name, icon, desc, **more):
        return {'id': number, 'name': name, 'desc': desc, 'icon': icon, 'type': kind, 'level': level, 'hp': hp, **more}
    for level, (name, icon, desc) in enumerate(BOSSES, 1):
        yield boss(100 + level, 0, level, grown(20000, 20000000, level), name, icon, desc + RALLY, spoils=spoils(level))
    yield boss(1001, 1, 5, 150000, 'Beast of the year', 'lion', 'It wakes once a year, and fears nothing but noise.',
               strength=40, drop='3101:1', spoils='3103:1,3102:3,1104:2,1242:1')
    yield boss(2001, 2, 10, 20000000, 'Night demon', 'shadow', 'Its gate opens at midnight (UTC).',
               strength=60, drop='1103:1,1402:1', spoils='1244:1,2019:3,1107:1')


def strongholds():
    for level in LEVELS:
        price = grown(5000, 900000, level)
        yield {'id': level, 'food': price, 'wood': price, 'stone': price // 4, 'gold': price // 20,
               'time': 60 * grown(10, 720, level), 'defense': 500 * level, 'num': grown(5000, 200000, level),
               'speed': 40 + 10 * level}


def tables():
    return [('land', lands()), ('mapEvent', events()), ('boss', bosses()), ('bastion', strongholds())]

"""The tables of the world map that go by level: land, what comes and goes on it, bosses and strongholds."""
import gear

LEVELS = range(1, 11)
# key of what a land brings, its item, the city's output that it raises, amount against food
GOODS = dict(food=('MapOutTypeFood', 9001, 'OutType2', 1), wood=('MapOutTypeWood', 9002, 'OutType1', 1),
             stone=('MapOutTypeStone', 9003, 'OutType3', 1 / 3), gold=('MapOutTypeGold', 9004, None, 1 / 10))
# In the order of LandKind in src/data/config/map.cpp.
PLOTS = [('Farmland', '农田', 'food'), ('Timber camp', '伐木场', 'wood'), ('Quarry', '采石场', 'stone'),
         ('Gold seam', '金矿', 'gold')]
WILDS = [('Grassland', '草原', 'food'), ('Woodland', '林地', 'wood'), ('Hills', '丘陵', 'stone'),
         ('Desert', '沙漠', 'gold'), ('Snowfield', '雪原', 'stone'), ('Marsh', '沼泽', 'wood'),
         ('Riverside', '河畔', 'food'), ('Wayside', '路边', 'gold')]
CARRIAGES = [('Food carriage', '粮食马车'), ('Wood carriage', '木材马车'), ('Stone carriage', '石料马车'),
             ('Gold carriage', '黄金马车')]
BOSSES = [
    ('Roaming legion', '流浪军团', 'goblins', 'Deserters with a stolen cannon.', '拖着偷来火炮的逃兵。'),
    ('Wolf pack', '狼群', 'wolf', 'No flock is safe for miles around.', '方圆数里的羊群都不得安宁。'),
    ('Spider brood', '蜘蛛巢群', 'spider', 'Its webs have closed the paths.', '蛛网封住了所有小路。'),
    ('Hill ogre', '山丘食人魔', 'ogre', 'He takes his toll in oxen.', '他收的过路费是整头的牛。'),
    ('Goblin siege train', '哥布林攻城队', 'goblins', 'They are looking for a wall to try it on.', '他们正想找一面城墙试试火力。'),
    ('Dire wolves', '恐狼', 'wolf', 'Each is as tall as a horse.', '每一头都和战马一样高。'),
    ('Frost giant', '霜巨人', 'ice', 'Winter follows wherever he walks.', '他走到哪里，寒冬就跟到哪里。'),
    ('Ogre king', '食人魔王', 'ogre', 'Three armies went in. None came out.', '三支军队进去了，没有一支出来。'),
    ('Storm caller', '唤雷者', 'storm', 'Lightning guards its ring of stones.', '闪电守护着它的石阵。'),
    ('Fire drake', '火龙', 'fire', 'It sleeps on the gold of a kingdom.', '它睡在一整个王国的黄金上。'),
]
RALLY = ' Only a rally can bring it down.', '只有集结才能将其击败。'


def grown(first, last, level, levels=10):
    """Between the values of the first and the last level, with two digits that count."""
    return int(float(f'{first * (last / first) ** ((level - 1) / (levels - 1)):.2g}'))


def words(column, english, chinese):
    return {column: english, column + '_hans': chinese}


def land(kind, name, hans, goods, level):
    key, _, output, share = GOODS[goods]
    ext = f'{key}:{grown(60 * share, 3000 * share, level)}'
    if output and level > 2:
        ext += f',{output}:{(level - 2) / 200}'
    return {'id': kind * 100 + level, **words('name', name, hans), 'landlv': level, 'isTaken': 1,
            'highLand': int(level > 6), 'ext': ext, 'npclv': level, 'npc': grown(10, 40000, level),
            **gear.dig_site(goods, level)}


def lands():
    for kind, about in enumerate(PLOTS + WILDS, 1):
        for level in LEVELS if kind <= len(PLOTS) else (1, 2, 3):
            yield land(kind, *about, level)
    yield {'id': 1300, **words('name', 'Ring wall', '环墙'), 'landlv': 10, 'isTaken': 1, 'wall': 1, 'npclv': 10}
    yield {'id': 1400, **words('name', 'Mountains', '山脉'), 'landlv': 0, 'isTaken': 0}
    yield {'id': 1500, **words('name', 'Open water', '水域'), 'landlv': 0, 'isTaken': 0}


def event(kind, level, name, desc, **more):
    return {'id': kind * 100 + level, 'type': kind, 'level': level, **words('name', *name), **words('desc', *desc),
            **more}


def events():
    for kind, (name, (key, item, _, share)) in enumerate(zip(CARRIAGES, GOODS.values()), 1):
        for level in LEVELS:
            grade = (level + 1) // 2
            least, most = (grown(4000 * share, 600000 * share, step, 6) for step in (grade, grade + 1))
            yield event(kind, level, name, ('Its drivers have fled. Send soldiers to carry the load home',
                                            '车夫已经逃走，派士兵把货物运回来吧'),
                        color=grade - 1, mapOutType=key, carriageLv=grade, reward=item, load=f'{least}:{most}')
    for level in LEVELS:
        size = (level - 1) // 3
        yield event(5, level, ('Roving bandits', '流寇'),
                    ('They prey on the roads. Break up their camp and take what they stole',
                     '他们劫掠商路。捣毁营地，夺回赃物'),
                    color=min(3, 1 + size), npc=grown(20, 50000, level),
                    lootInfo=f'{1201 + size},{1211 + size},{1101 + size},{1251 + min(2, size)}')
        yield event(6, level, ('Treasure chest', '宝箱'),
                    ('Somebody left in a hurry. It belongs to whoever gets there first', '有人走得匆忙。先到先得'),
                    lootInfo=f'{1231 + size},{1101 + size},{1241 + size // 2}' + (f',{1190 + size}' if size else ''))
    yield event(7, 1, ('Ghost pumpkin', '幽灵南瓜'),
                ('It only rolls by during the festival, and is full of gifts', '只在节日出现，装满了礼物'),
                color=4, lootInfo='1241,1103,1271')


def spoils(level):
    """Of a roaming boss: speed-ups, heroes' tales and gold, and from the fifth level on diamonds."""
    return f'1104:{level},1402:{2 * level},1233:{level}' + (f',1242:{level - 4}' if level > 4 else '')


def bosses():
    def boss(number, kind, level, hp, name, hans, icon, desc, desc_hans, **more):
        return {'id': number, **words('name', name, hans), **words('desc', desc, desc_hans), 'icon': icon,
                'type': kind, 'level': level, 'hp': hp, **more}
    for level, (name, hans, icon, desc, desc_hans) in enumerate(BOSSES, 1):
        yield boss(100 + level, 0, level, grown(20000, 20000000, level), name, hans, icon, desc + RALLY[0],
                   desc_hans + RALLY[1], spoils=spoils(level))
    yield boss(1001, 1, 5, 150000, 'Beast of the year', '年兽', 'lion',
               'It wakes once a year, and fears nothing but noise.', '它一年醒来一次，只怕喧闹声。',
               strength=40, drop='3101:1', spoils='3103:1,3102:3,1104:2,1242:1')
    yield boss(2001, 2, 10, 20000000, 'Night demon', '夜魔', 'shadow',
               'It steps through its gate at dusk.', '黄昏时分，它从门中走出。',
               strength=60, drop='1103:1,1402:1', spoils='1244:1,2019:3,1107:1')


def strongholds():
    for level in LEVELS:
        price = grown(5000, 900000, level)
        yield {'id': level, 'food': price, 'wood': price, 'stone': price // 4, 'gold': price // 20,
               'time': 60 * grown(10, 720, level), 'defense': 500 * level, 'num': grown(5000, 200000, level),
               'speed': 40 + 10 * level}


def tables():
    return [('land', lands()), ('mapEvent', events()), ('boss', bosses()), ('bastion', strongholds())]

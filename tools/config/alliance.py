"""The research of alliances: ten levels of each technology."""
from lands import LEVELS, grown, words

# column, row, what it needs, property, gain of a level, icon, name, description
TECHNOLOGIES = [
    (1, 2, '', 'OutTypeAll', 0.01, 'farm', ('Common fields', '公田'),
     ('What one has learnt of the soil, all may use.', '一人得法，全盟丰收。')),
    (2, 3, '1:1', 'BuildTime', 0.01, 'build', ("Masons' lodge", '石匠会馆'),
     ('Builders carry their plans from city to city.', '工匠带着图纸往来各城。')),
    (2, 1, '1:1', 'TechTime', 0.01, 'hero', ('Shared library', '联盟书库'),
     ('No book need be written twice.', '同一本书，不必写两遍。')),
    (3, 3, '2:2', 'Carry', 0.02, 'load', ('Wagon trains', '辎重车队'),
     ('One gauge for all wheels, and spares at every gate.', '车同轨，每座城门都有备件。')),
    (3, 2, '2:1,3:1', 'TrainTime', 0.01, 'flag', ('Joint drill', '联合操练'),
     ('Recruits learn from the best sergeants of all.', '新兵受教于全盟最好的教头。')),
    (3, 1, '3:2', 'TreatTime', 0.02, 'heal', ('Travelling surgeons', '游方军医'),
     ('They ride to wherever the wounded lie.', '伤兵在哪里，军医就赶到哪里。')),
    (4, 3, '4:2', 'SpeedPct', 0.01, 'march', ('Post roads', '驿道'),
     ('Fresh horses and dry feet between all cities.', '各城之间，马常新，路常干。')),
    (4, 1, '6:2', 'TreatNumAdd', 200, 'store', ('Field hospitals', '野战医院'),
     ('Tents and linen stand ready for every member.', '帐篷与绷带，为每位盟友备妥。')),
    (5, 2, '5:3,7:1,8:1', 'BingliAddPct', 0.01, 'scout', ('Council of war', '军议会'),
     ('Captains who know each other can lead more men.', '将领彼此相知，才能统率更多士兵。')),
    (6, 3, '9:2', 'AtkBigType5', 0.01, 'infantry', ('Sworn blades', '盟誓之刃'),
     ('Nobody strikes alone.', '没有人孤身挥剑。')),
    (6, 1, '9:2', 'DefBigType5', 0.01, 'shield', ('Shield wall', '盾墙'),
     ("Each shield covers its neighbour.", '每一面盾都护着身旁的人。')),
    (7, 2, '10:3,11:3', 'HpBigType5', 0.01, 'fort', ('Brothers in arms', '同袍'),
     ('They bring each other home.', '他们把彼此带回家。')),
]


def effect(amount, gain):
    return f'+{amount * 100:.0f}%' if gain < 1 else f'+{amount:,}'


def research():
    for techid, (column, row, needs, key, gain, icon, name, desc) in enumerate(TECHNOLOGIES, 1):
        for level in LEVELS:
            food = grown(1000, 12000, level) * (column + 1) // 2
            yield {'id': techid * 100 + level, 'techid': techid, 'level': level,
                   'nextid': techid * 100 + level + 1 if level + 1 in LEVELS else 0,
                   'posi': column, 'sort': row, 'needtekId': needs or 'nil', 'icon': f'tech-{icon}',
                   **words('name', *name), **words('desc', *desc),
                   'beforetxt': effect(gain * (level - 1), gain), 'successtxt': effect(gain * level, gain),
                   'exttype': key, 'ext': round(gain * level, 4),
                   'point': grown(100, 12000, level) * column, 'getpoint': grown(10, 40, level),
                   'time': grown(10, 1200, level) * 60 * column,
                   'food': food, 'wood': food, 'stone': round(food / 30) * 10, 'gold': food // 10,
                   'getgongxian': 10 + 2 * (level - 1), 'reward': f'exp:{grown(20, 120, level)}'}

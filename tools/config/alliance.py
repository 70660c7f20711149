"""The research of alliances: ten levels of each technology."""
from lands import LEVELS, grown

# column, row, what it needs, property, gain of a level, icon, name, description
TECHNOLOGIES = [
    (1, 2, '', 'OutTypeAll', 0.01, 'farm', 'Common fields', 'What one has learnt of the soil, all may use.'),
    (2, 3, '1:1', 'BuildTime', 0.01, 'build', "Masons' lodge", 'Builders carry their plans from city to city.'),
    (2, 1, '1:1', 'TechTime', 0.01, 'hero', 'Shared library', 'No book need be written twice.'),
    (3, 3, '2:2', 'Carry', 0.02, 'load', 'Wagon trains', 'One gauge for all wheels, and spares at every gate.'),
    (3, 2, '2:1,3:1', 'TrainTime', 0.01, 'flag', 'Joint drill', 'Recruits learn from the best sergeants of all.'),
    (3, 1, '3:2', 'TreatTime', 0.02, 'heal', 'Travelling surgeons', 'They ride to wherever the wounded lie.'),
    (4, 3, '4:2', 'SpeedPct', 0.01, 'march', 'Post roads', 'Fresh horses and dry feet between all cities.'),
    (4, 1, '6:2', 'TreatNumAdd', 200, 'store', 'Field hospitals', 'Tents and linen stand ready for every member.'),
    (5, 2, '5:3,7:1,8:1', 'BingliAddPct', 0.01, 'scout', 'Council of war',
     'Captains who know each other can lead more men.'),
    (6, 3, '9:2', 'AtkBigType5', 0.01, 'infantry', 'Sworn blades', 'Nobody strikes alone.'),
    (6, 1, '9:2', 'DefBigType5', 0.01, 'shield', 'Shield wall', "Each shield covers its neighbour."),
    (7, 2, '10:3,11:3', 'HpBigType5', 0.01, 'fort', 'Brothers in arms', 'They bring each other home.'),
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
                   'name': name, 'desc': desc, 'beforetxt': effect(gain * (level - 1), gain),
                   'successtxt': effect(gain * level, gain),
                   'exttype': key, 'ext': round(gain * level, 4),
                   'point': grown(100, 12000, level) * column, 'getpoint': grown(10, 40, level),
                   'time': grown(10, 1200, level) * 60 * column,
                   'food': food, 'wood': food, 'stone': round(food / 30) * 10, 'gold': food // 10,
                   'getgongxian': 10 + 2 * (level - 1), 'reward': f'exp:{grown(20, 120, level)}'}

"""The tables of archaeology: what is dug up, what the atlas makes of it, and how gear is enhanced.

All comes in four grades, one for each era. The finds of a grade make its gear, and the tools that dig up the next.
"""

GRADES = range(1, 5)
SMITHY = [1, 6, 15, 22]  # the blacksmith's level for each
LOOKS = ['iron', 'steel', 'night', 'gold']
DUST = 7050
AUTUMN_CRAB = 9033
ORE, TIMBER, HIDE, GEM = 1, 2, 3, 4
MATERIALS = {
    ORE: [('Iron ore', 'ore'), ('Steel ingot', 'ingot-iron'), ('Star iron', 'star-iron'), ('Sun gold', 'ingot-gold')],
    TIMBER: [('Ash wood', 'plank'), ('Bog oak', 'bog-oak'), ('Ebony', 'ebony'), ('Dragon wood', 'dragon-wood')],
    HIDE: [('Old hide', 'hide'), ('Fine linen', 'cloth'), ('Night silk', 'night-silk'),
           ('Phoenix feather', 'phoenix-feather')],
    GEM: [('Jade', 'gem-green'), ('Moonstone', 'gem-white'), ('Amethyst', 'gem-purple'), ('Ruby', 'gem-red')],
}
# By the goods of a land: the use type of the tool that digs there, and the two materials that it holds.
SITES = dict(gold=(1, GEM, ORE), food=(2, HIDE, TIMBER), wood=(3, TIMBER, HIDE), stone=(4, ORE, GEM))
GROUNDS = dict(gold='gold seams and deserts', food='farmland and grassland', wood='timber camps and woodland',
               stone='quarries and hills')
LAND_LEVELS = [(1, 3), (4, 6), (7, 8), (9, 10)]
TOOLS = {1: 'shovel', 2: 'hoe', 3: 'saw', 4: 'pick'}
METALS = ['Iron', 'Steel', 'Star-iron', 'Golden']
OWNERS = ["Militia {}", "Knight's {}", "Night watch {}", "Sun king's {}"]
ATTACK, DEFENCE = ('AtkBigType5', 'Attack of all soldiers'), ('DefBigType5', 'Defence of all soldiers')
HEALTH, SPEED = ('HpBigType5', 'Health of all soldiers'), ('Speed', 'March speed')
MARCH = ('BingliAdd', 'Soldiers in a march')
SHARES = [.03, .07, .12, .2]


def of_the_lines(figure):
    return [f'{figure}BigType{line}' for line in range(1, 5)]


# By use type, in the order of the menu: name and picture, materials, attribute, its values, and what scrolls roll.
GEAR = {
    5: ('sword', (ORE, TIMBER), ATTACK, SHARES, of_the_lines('Atk')),
    6: ('helmet', (ORE, HIDE), DEFENCE, SHARES, of_the_lines('Def')),
    7: ('armour', (HIDE, ORE), HEALTH, SHARES, of_the_lines('Hp')),
    8: ('boots', (HIDE, TIMBER), SPEED, SHARES,
        ['Carry', 'MapOutTypeFoodPct', 'MapOutTypeWoodPct', 'MapOutTypeStonePct', 'MapOutTypeGoldPct']),
    9: ('amulet', (GEM, ORE), MARCH, [200, 800, 2500, 6000],
        ['BuildTime', 'TechTime', 'TrainTime', 'TreatTime', 'BingliAdd']),
}
SCROLLS = {5: 'Weapon', 6: 'Helmet', 7: 'Armour', 8: 'Boots', 9: 'Relic'}
ENCHANTING = [8, 11, 14, 18, 22, 26]  # the town centre's level for each level of it
SCROLL_GRADES = [1, 2, 2, 3, 3, 4]
HERO_ITEMS = [
    (TIMBER, 'AtkBigType1', 'Infantry attack', 'drum'),
    (HIDE, 'AtkBigType2', 'Cavalry attack', 'horn'),
    (GEM, 'AtkBigType3', 'Archer attack', 'bow'),
    (ORE, 'AtkBigType4', 'Siege attack', 'hammer'),
]
EQUIPMENT, TOOL_BOOK, HERO_BOOK, SCROLL_BOOK = 1, 2, 3, 4
FORGE, COMBINE = 1, 5


def material(family, grade):
    return 7000 + family * 10 + grade


def tool(kind, grade):
    return 7100 + kind * 10 + grade


def piece(kind, grade):
    return 7200 + kind * 10 + grade


def scroll(kind, level):
    return 7400 + level * 10 + kind - 4


def packed(*amounts):
    return ','.join(f'{item}:{count}' for item, count in amounts if count)


def dig_site(goods, level):
    """The columns of a land for those who dig there; the finds go by weight."""
    grade = next(grade for grade, (_, last) in enumerate(LAND_LEVELS, 1) if level <= last)
    kind, main, second = SITES[goods]
    return {'toolId': tool(kind, grade),
            'kaoguItems': packed((material(main, grade), 8), (material(second, grade), 3), (DUST, 3),
                                 (scroll(4 + kind, SCROLL_GRADES.index(grade) + 1), 1), (AUTUMN_CRAB, 1))}


def item(number, name, describe, icon, quality, sort, **more):
    return {'id': number, 'name': name, 'describe': describe, 'icon': icon, 'quality': quality, 'sort': sort, 'type': 2,
            **more}


def entry(number, book, order, smithy, recipe, **more):
    return {'id': number, 'bookId': book, 'order': order, 'lv': smithy, 'recipe': packed(*recipe), 'buttonname': FORGE,
            **more}


def worn(attribute, value):
    key, name = attribute
    amount = f'+{value:.0%}' if value < 1 else f'+{value:,}'
    return f'{name} {amount} while it is in use.', f'{key}:{value}'


def finds():
    for goods, (_, family, _) in SITES.items():
        for grade, (name, icon) in enumerate(MATERIALS[family], 1):
            first, last = LAND_LEVELS[grade - 1]
            grounds = GROUNDS[goods] if grade == 1 else GROUNDS[goods].split(' and ')[0]  # the wild has low levels only
            yield 'item', item(material(family, grade), name, 'The blacksmith makes gear and tools of it.', icon,
                               grade + 1, 230, source=f'Dug up on {grounds}, Lv. {first}-{last}.')
    yield 'item', item(DUST, 'Rune dust',
                       'It refines sockets, writes scrolls, and takes heroes to their highest ranks.',
                       'rune-dust', 3, 231, source='Dug up everywhere, and left when better gear is broken down.')


def tools():
    for goods, (kind, _, _) in SITES.items():
        name = TOOLS[kind]
        for grade, metal in enumerate(METALS, 1):
            last, of = LAND_LEVELS[grade - 1][1], max(1, grade - 1)
            yield 'item', item(tool(kind, grade), f'{metal} {name}', f'Digs on {GROUNDS[goods]} up to Lv. {last}.',
                               f'{name}-{LOOKS[grade - 1]}', grade + 2, 210, useType=kind, maxPile=1)
            yield 'book', entry(tool(kind, grade), TOOL_BOOK, grade * 10 + kind, max(1, SMITHY[grade - 1] - 2),
                                [(material(ORE, of), grade), (material(TIMBER, of), grade)], num=1)


def gear():
    for kind, (name, (main, second), attribute, values, _) in GEAR.items():
        for grade, owner in enumerate(OWNERS, 1):
            number, (describe, effect) = piece(kind, grade), worn(attribute, values[grade - 1])
            yield 'item', item(number, owner.format(name), describe, f'{name}-{LOOKS[grade - 1]}',
                               grade + 2, 200, isUse=1, useType=kind, useEffect=effect, maxPile=1)
            third = TIMBER if main == GEM else GEM
            yield 'book', entry(number, EQUIPMENT, (50 + grade if name == 'amulet' else grade * 10 + kind), SMITHY[grade - 1],
                                [(material(main, grade), 3 * grade), (material(second, grade), 2 * grade),
                                 (material(third, grade), grade - 1), (DUST, 2 * (grade - 1))])
            holes = min(3, grade + 1)
            yield 'equipAddition', {'id': number, 'holeNum': holes, **{
                f'hole{hole}': packed((DUST, 2 * hole * grade), (material(GEM, grade), hole)) for hole in range(1, holes + 1)}}


def hero_items():
    for place, (family, key, words, name) in enumerate(HERO_ITEMS, 1):
        for grade, owner in enumerate(OWNERS, 1):
            number, (describe, effect) = 7300 + place * 10 + grade, worn((key, words), SHARES[grade - 1])
            yield 'item', item(number, owner.format(name), describe, name, grade + 2, 220,
                               isUse=1, useType=10, useEffect=effect, maxPile=1)
            yield 'book', entry(number, HERO_BOOK, grade * 10 + place, max(4, SMITHY[grade - 1]),
                                [(material(family, grade), 4 * grade), (DUST, 3 * grade)], num=1)


def scrolls():
    for level, (centre, grade) in enumerate(zip(ENCHANTING, SCROLL_GRADES), 1):
        for position, (kind, name) in enumerate(SCROLLS.items(), 1):
            number = scroll(kind, level)
            yield 'item', item(number, f'{name} scroll Lv. {level}',
                               'Rolls one magic attribute for each refined socket.',
                               f'scroll-{GEAR[kind][0]}', level + 1, 225, isUse=1, useType=170 + position, showtxt=str(level))
            yield 'book', entry(number, SCROLL_BOOK, level * 10 + position, centre,
                                [(DUST, 2 * level), (material(HIDE, grade), 1)], buttonname=COMBINE)
            yield 'additionUnlock', {'id': level * 10 + position, 'encLevel': level, 'useType': kind, 'position': position,
                                     'unlock': centre, 'scroll': number}
            for place, key in enumerate(GEAR[kind][-1], 1):
                least, most = (50 * level, 200 * level) if key == 'BingliAdd' else (level / 200, level / 50)
                yield 'additionRoll', {'id': number * 10 + place, 'bookId': number, 'addProperty': key, 'min': least, 'max': most}


def tables():
    rows = {}
    for made in finds(), tools(), gear(), hero_items(), scrolls():
        for table, row in made:
            rows.setdefault('item/gear' if table == 'item' else table, []).append(row)
    return rows.items()

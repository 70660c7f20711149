"""The soldiers that lords train. A people gives colour, hat and dress; the tier gives weapon, armour and honours.

    python3 ranks.py west          # figure/bing_west-infantry-1 … and soldier/west-infantry-1.svg; "guards" for the wonders'
"""
import sys

import puppet
from buildings import across, ball, line, oval, shape, tone
from engines import ballista, block, blocks, cannon, catapult, machine, ram, rockets
from people import COATS, PEOPLES, archer, cavalry, infantry, look
from puppet import add, aim, cap
from wardrobe import (band, bare, battleaxe, bearskin, blade, bowl, crown, glaive, greataxe, hoe, jewelled, plate, sabre, sash, scales, scarf,
                      shield, spear, spot, stick, strap, straw, sword)

BLACK_IRON = '#3F3A4A'


# ------------------------------------------------------------ what tells the tiers apart
def hood(v, k):
    cap(v, 10.4, (-.62, 0, .62), -.12, ball(tone(k.cloth, -.15)))


def skullcap(v, k):
    bowl(v, 'iron', .24)
    band(9.6, -3.4, k.cloth, 2, .3)


def kettle(v, k):
    oval((0, -4.6), 13, 4.2, across('iron', .15))
    bowl(v, 'iron', .48, 9.8, .4)
    band(8.4, -6, k.cloth, 2, .2)


def great_helm(v, k):
    """Closed but for a slit, with a crest in the people's colour."""
    shape([(-2.6, -9), (-5, -17), (0, -21), (5, -17), (2.6, -9)], across(k.cloth, .1), 3)
    shape([(-9, -10), (9, -10), (9.8, 7.5), (-9.8, 7.5)], across(k.metal, .25), 5)
    band(9.3, -6.4, 'gold', 2, .2)
    for yaw in (-24, 24):
        spot(v, yaw, .6, 3, 1.2, 'ink', 9)


def honoured(hat):
    """The people's hat, with two tall feathers."""
    def draw(v, k):
        x, _ = v.at(-3)
        for s, c in ((-1, 'cream'), (1, 'gold')):
            shape([(x, -9), (x + s * 2, -19), (x + s * 8, -25), (x + s * 8, -18), (x + s * 3, -9)], across(c, .05), 2.5)
        hat(v, k)
    return draw


def long_pike():
    stick(34, 13)
    blade([(-2, -33), (0, -42), (2, -33)], [(-.5, -34), (-.1, -39)])


def halberd():
    spear()
    shape([(1, -23), (-3, -23), (-8, -26), (-9.6, -20), (-7.5, -14), (-3, -18), (1, -18), (6, -21)], across('iron', .35), 1.2)


def mace():
    stick(13, 5, 'dark')
    shape([(0, -22), (2, -18), (6, -16), (2.6, -13), (0, -10), (-2.6, -13), (-6, -16), (-2, -18)], across('iron', .5), .6)
    oval((0, -16), 3.8, 3.8, ball('iron'))


def lance(c):
    def lance():
        long_pike()
        shape([(0, -32), (-13, -29.5), (-8, -27), (-12, -23.5), (0, -22)], across(c, .08), 1.5)
    return lance


def dressed(people, tier, also=()):
    """Plain folk at first, then the people's own armour, then capes, gold and black iron."""
    own = PEOPLES[people]
    hat = {1: straw, 2: skullcap, 3: kettle, 7: great_helm, 8: honoured(own['hat']), 9: honoured(own['hat']), 10: great_helm}.get(tier, own['hat'])
    wear = (scarf,) if tier < 3 else own['wear'] if tier < 5 else (plate, *own['wear']) if tier < 9 else (plate, sash)
    cape = {6: 'cream', 7: own['cloth'], 8: own['cloth'], 9: 'white', 10: own['cloth']}.get(tier)
    metal = {9: tone('gold', -.2), 10: BLACK_IRON}.get(tier, 'iron')
    return {**own, 'hat': hat, 'wear': (*wear, *also), 'cape': cape, 'metal': metal, 'edge': 'gold' if tier > 4 else None}


def foot_soldier(people, tier):
    c = PEOPLES[people]['cloth']
    arms = ((hoe, None), (spear, shield('small', c, 'wood')), (long_pike, None), (battleaxe, shield('round', c, 'wood')),
            (sabre if people == 'desert' else sword, shield('round', c)), (glaive if people == 'east' else halberd, None),
            (mace, shield('kite', c, 'cream')), (spear, shield('kite', c)), (greataxe, None), (sword, shield('kite', BLACK_IRON)))
    return infantry(look(**dressed(people, tier)), *arms[tier - 1])


def rider(people, tier):
    c = PEOPLES[people]['cloth']
    arms = ((spear, None), (sabre, None), (lance(c), None), (sabre, shield('small', c)), (battleaxe, shield('round', c, 'wood')),
            (lance('cream'), shield('kite', c)), (mace, shield('kite', c, 'cream')), (glaive, shield('round', c)),
            (lance('gold'), shield('kite', 'white')), (lance(c), shield('kite', BLACK_IRON)))
    coat = {1: ('#B98A5E', 'dark'), 2: ('#B98A5E', 'cream'), 7: ('#6B4632', 'ink'), 8: ('#8E8A99', c), 9: ('white', 'gold'), 10: (BLACK_IRON, c)}
    return cavalry(look(**dressed(people, tier)), *coat.get(tier, COATS[people]), *arms[tier - 1])


def bowman(people, tier):
    own = {1: dict(hat=bare), 2: dict(hat=hood), 3: dict(hat=skullcap), 5: dict(hat=kettle), 6: dict(hat=hood, cape='pine'),
           7: dict(hat=PEOPLES[people]['hat'], cape='ember', edge='ember'), 10: dict(hat=honoured(skullcap))}
    return archer(look(**{**dressed(people, tier, also=(strap,)), **own.get(tier, {})}))


# ------------------------------------------------------------ engines
def chassis(v):
    blocks(v, (0, -9, 7, 44, 4, 5, 'wood'), (0, 9, 7, 44, 4, 5, 'wood'), (17, 0, 7.5, 4, 18, 4, 'timber'), (-17, 0, 7.5, 4, 18, 4, 'timber'))


def mantlet(p, k, c):
    wall = lambda v: blocks(v, *[(14, n, 10, 3, 6.6, 27 + 3 * (i % 2), (c, 'wood')[i % 2]) for i, n in enumerate((-14, -7, 0, 7, 14))])
    p.stand('frame', chassis, (0, 0, 0), over=-3)
    for n in (-9, 9):
        p.limb('prop', (-14, n, 12), (12, n, 31), 3, 'timber', over=-1, long=20)
    p.stand('wall', wall, (k.kick * 1.5, 0, 0), over=5 if p.v.side < 4 else -6)


def tower(p, k, c):
    def storeys(v):
        for u, side, high, paint in ((11, 28, 17, 'wood'), (28, 29, 3, 'timber'), (31, 24, 16, 'wood'), (47, 29, 6, c)):
            block(v, 0, 0, u, side, side * .85, high, paint)
        blocks(v, *[(f, n, 53, 6, 6, 5, c) for f in (-11.5, 11.5) for n in (-9.5, 9.5)])
    p.stand('frame', chassis, (0, 0, 0), over=-3)
    p.stand('storeys', storeys, (0, 0, 0), over=0)
    for n in (-4, 0, 4):
        p.limb('plank', (13, n, 32), add((13, n, 32), aim(8 + 80 * k.shot), 15), 4, 'timber', over=4 if p.v.side < 4 else -9, long=15)


def trebuchet(p, k, c):
    pivot, way = (2, 0, 42), aim(k.arm - 38)
    p.stand('frame', chassis, (0, 0, 0), over=-3)
    for n in (-9, 9):
        for f in (-14, 18):
            p.limb('leg', (f, n, 11), add(pivot, (0, n * .6, 0)), 3.8, 'wood', over=3 if n > 0 else -4, long=30)
    p.limb('beam', add(pivot, way, -13), add(pivot, way, 36), 4.2, 'timber', long=40)
    p.stand('weight', lambda v: block(v, 0, 0, -15, 13, 11, 14, c), add(pivot, way, -13), over=1)
    p.put(p.part('stone', lambda: oval((0, 0), 5.4, 5, ball('rock'))), add(add(pivot, way, 38), (k.shot * 70, 0, k.shot * 20 - 3)),
          over=1.2, clear=k.shot < 1 and not k.gone)


def flying(build, c, barrel=None):
    """The same engine under the people's banner."""
    def banner():
        line([(0, 0), (0, -40)], 'timber', 2)
        shape([(0, -39), (17, -36), (11, -32), (16, -27), (0, -26)], across(c, .08), 1.5)
        oval((0, -41), 2, 2, ball('gold'))

    def both(p, k, _):
        build(p, k, barrel or c)
        p.hold('banner', banner, (-18, -7, 11), aim(0), over=-2)
    return both


def engine(people, tier):
    c = PEOPLES[people]['cloth']
    build = (ram, mantlet, ballista, catapult, tower, rockets, trebuchet, flying(ballista, c, 'gold'), flying(cannon, c, '#C98A3C'),
             flying(cannon, c, BLACK_IRON))[tier - 1]
    return machine(build, c, big=tier in (6, 9, 10))


def guards():
    warden = dict(cloth='slate', hat=bearskin, wear=(scales,), beard='#DDD3C8', cape='#8A5A3C')
    watch = dict(cloth='white', edge='gold', trim='blue', hat=hood, wear=(sash, strap), cape='blue')
    garden = dict(cloth='green', trim='gold', edge='gold', hat=jewelled, wear=(sash,), cape='cream', skin='#D99A66')
    sworn = dict(metal=tone('gold', -.2), wear=(plate,), cape='gold')
    yield 'warden', infantry(look(**warden), mace, shield('round', 'rock', 'slate'))
    yield 'warden-sworn', infantry(look(**{**warden, **sworn, 'hat': honoured(bearskin)}), greataxe, shield('round', 'slate'))
    yield 'watch', archer(look(**watch))
    yield 'watch-sworn', archer(look(**{**watch, **sworn, 'hat': crown, 'wear': (plate, strap)}))
    yield 'rider', cavalry(look(**garden), 'straw', 'cream', lance('green'))
    yield 'rider-sworn', cavalry(look(**{**garden, **sworn, 'hat': crown}), 'white', 'ember', lance('ember'), shield('round', 'ember'))


def ranks(people):
    for name, make in dict(infantry=foot_soldier, cavalry=rider, archer=bowman, siege=engine).items():
        for tier in range(1, 11):
            yield f'{name}-{tier}', make(people, tier)


def main(group):
    for name, make in guards() if group == 'guards' else ranks(group):
        figure = puppet.Puppet(f'bing_{group}-{name}')
        make(figure)
        figure.write()
        figure.portrait(f'{group}-{name}')


main(sys.argv[1])

"""Who waits on the world map: the bosses before their lairs, and the bandits' sentry. They only stand, and look to the front left.

    python3 beasts.py
"""
import math

import puppet  # first: it finds the drawing language
import movements as m
import people
from buildings import across, ball, down, line, oval, shape, tone
from puppet import add, aim, joint, loop, shadow, skin
from wardrobe import battleaxe, belts, bowl, fur, horned, sabre, scarf, spot, strap


def wave(t, times=1, start=0):
    return math.sin((t * times + start) * 2 * math.pi)


def idle(act, ms=2400, keys=12):
    """act(puppet, t) with the time from 0 to 1."""
    return lambda p: p.play('idle2', loop([(ms / keys, i / keys) for i in range(keys)]), act, sides=(2,))


def standing(look, tool):
    return lambda p: p.play('idle2', m.WATCH, lambda p, k: people.act(p, k, look, tool), sides=(2,))


def glare(v, f, apart, u, c, r=1.5):
    for n in (-apart, apart):
        oval(v.at(f, n, u), r, r * 1.1, c)
        oval(v.at(f + .4, n, u), r * .4, r * .8, 'ink')


# ------------------------------------------------------------ on two legs
def club(c, studs):
    def club():
        shape([(-1.4, 5), (1.4, 5), (4.8, -19), (0, -24), (-4.8, -19)], across(c, .05), 2.5)
        for x, y in ((-3, -16), (2.4, -19), (1.6, -11)):
            oval((x, y), 1.3, 1.3, studs)
    return club


def tusks(v, k):
    for yaw in (-24, 24):
        spot(v, yaw, -1, 2.6, .9, tone(k.skin, -.5))
    spot(v, 0, 6.4, 3.6, .9, tone(k.skin, -.55))
    for yaw in (-22, 22):
        spot(v, yaw, 5.2, .9, 2, 'white')


def brute(v, k):
    horned(v, k)
    tusks(v, k)


def pot(v, k):
    for s in (-1, 1):
        shape([(s * 7, -4), (s * 17, -7), (s * 8, 2.5)], tone(k.skin, -.08 * s), 1)
    bowl(v, 'iron')
    spot(v, 0, 6.2, 3, .8, tone(k.skin, -.55))


def hood(v, k):
    bowl(v, 'red', r=9.6)


# ------------------------------------------------------------ on four legs and more
def legs(p, c, t, high=13, wide=4.6):
    for f in (8, -9):
        for n in (-wide, wide):
            p.limb('leg', (f, n, high + .5 * wave(t)), (f + 1, n * 1.1, 2), 5, tone(c, -.12), over=-9)
            p.stand('paw', lambda v: skin(v, ball(tone(c, -.05)), (0, 0, 2, 2.8), (2.6, 0, 1.8, 2.4)), (f + 1, n * 1.1, 0), over=-8.5)


def wolf(p, t):
    c = '#54423F'

    def head(v):
        for n in (-4, 4):
            skin(v, tone(c, -.2), (-1, n - 3.6, 3, .5), (-1, n + 3.6, 3, .5), (-1, n * 1.3, 12, .5))
        skin(v, ball('#DDE0EA'), (-1, 0, -4, 6.4), (2, 0, -9, 2.4))
        skin(v, ball(c), (0, -3, 0, 5.4), (0, 3, 0, 5.4))
        for n in (-2, 2):
            skin(v, 'white', (8, n, -3, .5), (10, n, -3, .5), (9, n, -7.4, .5))
        skin(v, ball(tone(c, .25)), (4, 0, -1.4, 3.6), (11, 0, -2, 2.3))
        oval(v.at(12.4, 0, -.8), 1.8, 1.4, 'ink')
        glare(v, 4.4, 3.2, 3, 'glass')
    howl = max(0, wave(t)) ** 2
    p.stand('shadow', shadow(11, 20), (0, 0, 0), over=-99)
    p.stand('tail', lambda v: skin(v, ball(c), (0, 0, 0, 2), (-7, 0, 6, 3.8), (-11, 0, 12, 1)), (-13, 0, 17), aim(14 * wave(t, 3)), over=-12)
    legs(p, c, t)
    p.stand('body', lambda v: skin(v, ball(c), (6, 0, 1, 8), (-9, 0, 0, 6)), (0, 0, 16 + .5 * wave(t)))
    p.stand('head', head, (13 - 2 * howl, 0, 23 + 2 * howl), aim(6 - 44 * howl), over=2)


def spider(p, t):
    def belly(v):
        skin(v, ball('#6B4A80'), (0, 0, 0, 12))
        for f, r in ((-5, 2), (0, 3), (5, 2)):
            oval(v.at(f, 0, 8), r * 1.2, r * .8, 'ember')

    def head(v):
        for n in (-2.4, 2.4):
            skin(v, 'cream', (5, n, -4, 1.4), (7, n * .6, -9, .4))
        skin(v, ball('#8A63A0'), (0, 0, 0, 7))
        for n, u, r in ((-2.6, 0, 1.9), (2.6, 0, 1.9), (-4, 3.6, 1), (4, 3.6, 1)):
            oval(v.at(5.4, n, u), r, r, 'ember')
    p.stand('shadow', shadow(19, 21), (0, 0, 0), over=-99)
    rise = 1.4 * wave(t)
    for i, f in enumerate((20, 9, -4, -16)):
        for s in (-1, 1):
            feels = 8 * max(0, wave(t, 2, s / 4)) if i == 0 else 0
            hip, foot = (4 - i * 2, s * 4, 11 + rise), (f, s * (14 if i in (0, 3) else 22), feels)
            knee = joint(hip, foot, 32, (0, s * .3, 1))
            p.limb('thigh', hip, knee, 3, tone('plum', -.35), long=16)
            p.limb('shin', knee, foot, 2.4, tone('plum', -.5), long=16)
    p.stand('belly', belly, (-9, 0, 17 + rise * 1.4), over=4)
    p.stand('head', head, (7, 0, 11 + rise), over=6)


def lion(p, t):
    def head(v):
        for i in range(11):
            oval((11 * math.cos(i * .571) + 1.5, 10.4 * math.sin(i * .571) - 1), 4.8, 4.6, ball('gold' if i % 2 else '#FF8A3C'))
        oval((0, 0), 10.4, 9.8, ball('red'))
        shape([(-3, -8), (-1.4, -18), (1.6, -8)], down('cream'), 1)
        for x in (-5.4, 2.6):
            oval((x, -2.6), 3.1, 3.1, 'white')
            oval((x - .6, -2.2), 1.5, 1.8, 'ink')
        shape([(-7.4, 3), (4.4, 3), (3, 7.6), (-6, 7.6)], 'white', 1.6)
        for x in (-4.6, -1.6, 1.4):
            line([(x, 3), (x, 7.4)], 'red', .7)
        oval((-1.8, 1.2), 2.4, 1.7, ball('gold'))

    def body(v):
        skin(v, ball('red'), (6, 0, 1, 8.4), (-9, 0, 0, 7.4))
        for f in (-11, -6, -1):
            oval(v.at(f, 0, 7), 2.8, 2.4, ball('gold'))
    p.stand('shadow', shadow(12, 20), (0, 0, 0), over=-99)
    p.stand('tail', lambda v: skin(v, ball('gold'), (0, 0, 0, 1.6), (-4, 0, 9, 4.4)), (-15, 0, 17), aim(18 * wave(t, 2)), over=-12)
    legs(p, 'red', t, 11, 5.4)
    p.stand('body', body, (0, 0, 15 + wave(t, 2)))
    p.stand('head', head, (12, 0, 22 + 2 * wave(t, 2, .15)), aim(20 * wave(t)), over=2)


def drake(p, t):
    c = '#E0583A'

    def wing():
        shape([(0, 2), (9, -9), (27, -8), (21, 0), (22, 8), (14, 6), (11, 13)], down('#FFB04C', .05), 1)
        for tip in ((27, -8), (22, 8), (11, 13)):
            line([(0, 2), (9, -9), tip], tone(c, -.25), 1.5)

    def head(v):
        for n in (-3, 3):
            skin(v, 'cream', (-1, n, 3, 1.6), (-7, n * 1.6, 11, .4))
        skin(v, ball(c), (0, 0, 0, 5.6), (9, 0, -2, 3.6))
        for n in (-1.6, 1.6):
            oval(v.at(11, n, -.4), .7, .6, 'ink')
        glare(v, 3.6, 3.2, 3.4, 'glass')

    def body(v):
        for f in (-12, -7, -2):
            skin(v, 'gold', (f - 2, 0, 6, .5), (f + 2, 0, 6, .5), (f - 1, 0, 12, .5))
        skin(v, ball(c), (5, 0, 1, 8.4), (-9, 0, 0, 6.6))
        skin(v, across(c, .05), (7, 0, 2, 6), (12, 0, 15, 3.6))
        skin(v, down('#FFD98A'), (11, 0, 0, 3.8), (14, 0, 10, 1.8))
    p.stand('shadow', shadow(13, 22), (0, 0, 0), over=-99)
    p.stand('tail', lambda v: skin(v, ball(c), (0, 0, 0, 4.4), (-18, 4, -2, .8)), (-12, 0, 12), aim(9 * wave(t)), over=-12)
    legs(p, c, t, 10, 5.4)
    flap = math.radians(42 + 20 * wave(t, 2))
    for s in (-1, 1):
        p.flat('wing', wing, (1, s * 4, 19), (-.3, s * math.cos(flap), math.sin(flap)), (-.6, 0, -.7), over=s * 5)
    p.stand('body', body, (0, 0, 13 + .5 * wave(t)))
    p.stand('head', head, (13, 0, 30 + wave(t)), aim(8 * wave(t, 1, .2)), over=6)


FIGURES = {
    'bubingboss': standing(people.look(cloth='#8A5A3C', skin='#9DB05A', hair='ink', hat=brute, wear=(fur,)), club('wood', 'iron')),
    'qibingboss': idle(wolf, 3200, 24),
    'gongbingboss': idle(spider, keys=16),
    'paobingboss': standing(people.look(cloth='rust', skin='#86C24E', hair='#86C24E', hat=pot, wear=(strap,)), battleaxe),
    'nianshouBoss': idle(lion, keys=16),
    'frostboss': standing(people.look(cloth='slate', skin='#A9DCF2', hair='white', beard='white', long=True, hat=horned, wear=(fur,)),
                          club('#8FD3EE', 'white')),
    'drakeboss': idle(drake, keys=16),
    'bing_shijan_bing': standing(people.look(cloth='#5E4A55', trim='red', hair='ink', beard='ink', hat=hood, wear=(belts, scarf)), sabre),
}

if __name__ == '__main__':
    for name, make in FIGURES.items():
        figure = puppet.Puppet(name)
        make(figure)
        figure.write()

"""Flashes, banners, smoke and weather: pieces (effect/<piece>.svg) and how they move (figure/<effect>.json).

    python3 effects.py

An effect is a function under @effect(name, movement, milliseconds). It yields its pieces from back to front, each with a
function of the time, 0 to 1, that says where it is: at(x, y, size, clearness, turn). Pixels, y down, 0, 0 is the middle.
"""
import json
import math
import pathlib
import random
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parent.parent / 'world'))
import buildings as b  # noqa: E402
from buildings import tone  # noqa: E402

STEP = 50                          # milliseconds between two keys


# ------------------------------------------------------------ the pieces
def piece(name, w, h, body, defs=''):
    """Drawn around its middle."""
    b.save('effect/%s.svg' % name, '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%g %g %g %g" width="%g" height="%g">\n<defs>%s</defs>\n%s\n</svg>\n'
           % (-w / 2, -h / 2, w, h, w, h, defs, body))


def soft(colour, *stops):
    return '<radialGradient id="g">%s</radialGradient>' % ''.join('<stop offset="%g" stop-color="%s" stop-opacity="%g"/>' % (o, colour, a) for o, a in stops)


def star(r, inner, points=4, turn=-90):
    corners = [(r if i % 2 == 0 else inner, math.radians(turn + i * 180 / points)) for i in range(points * 2)]
    return 'M' + 'L'.join('%.1f %.1f' % (d * math.cos(a), d * math.sin(a)) for d, a in corners) + 'Z'


def pieces():
    for name, colour in dict(glow='#FFE08A', light='#FFFBEA', red='#FF7A4C', teal='#6FE0CF', purple='#C08CF2').items():
        piece('glow' if name == 'glow' else 'glow-' + name, 256, 256, '<circle r="128" fill="url(#g)"/>', soft(colour, (0, .95), (.3, .6), (1, 0)))
    fan = ''.join('<path d="M0 0L%.1f %.1fL%.1f %.1fZ"/>' % tuple(
        v for a in (i * 30 - w, i * 30 + w) for v in (150 * math.cos(math.radians(a)), 150 * math.sin(math.radians(a))))
        for i in range(12) for w in ((7, 4)[i % 2],))
    piece('rays', 300, 300, '<g fill="url(#g)">%s</g>' % fan, '<radialGradient id="g" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="150">'
          '<stop offset="0" stop-color="#FFF6CF"/><stop offset=".35" stop-color="#FFE28C" stop-opacity=".85"/>'
          '<stop offset="1" stop-color="#F6BD45" stop-opacity="0"/></radialGradient>')
    for name, colour in dict(gold='#FFD35E', white='#FFFBEA', red='#FF6A4C', teal='#4FC7B8', purple='#B07AF0').items():
        piece('ring-' + name, 200, 200, '<circle r="91" fill="none" stroke="%s" stroke-width="14" opacity=".35"/>'
              '<circle r="91" fill="none" stroke="%s" stroke-width="6"/>' % (colour, tone(colour, .2)))
        piece('spark-' + name, 48, 48, '<circle r="15" fill="url(#g)"/><path d="%s" fill="%s"/>' % (star(23, 4.6), tone(colour, .25)),
              soft(colour, (0, .9), (1, 0)))
    piece('puff', 72, 60, ''.join('<circle cx="%d" cy="%d" r="%d" fill="url(#g)"/>' % c for c in ((-16, 6, 17), (15, 8, 16), (0, -6, 20))),
          '<linearGradient id="g" x2="0" y2="1"><stop stop-color="#FFFAEC"/><stop offset="1" stop-color="#D9C7AE"/></linearGradient>')
    piece('smoke', 72, 60, ''.join('<circle cx="%d" cy="%d" r="%d" fill="url(#g)"/>' % c for c in ((-16, 6, 17), (15, 8, 16), (0, -6, 20))),
          '<linearGradient id="g" x2="0" y2="1"><stop stop-color="#8C7A86"/><stop offset="1" stop-color="#54404F"/></linearGradient>')
    flame = 'M0 -38C6 -22 20 -14 19 6A19 22 0 0 1 -19 6C-20 -8 -8 -12 -7 -24C-2 -18 0 -24 0 -38Z'
    piece('flame', 48, 84, ''.join('<path d="%s" fill="%s" transform="translate(0 %g) scale(%g)"/>' % (flame, c, y, s)
                                   for c, y, s in (('#E8553A', 4, 1), ('#FF9A3C', 11, .72), ('#FFDC7C', 17, .44))))
    for name, colour in dict(rust='#D0743B', gold='#F2B53A', red='#E0523A').items():
        piece('leaf-' + name, 28, 20, '<path d="M-12 2Q-4 -9 12 -3Q5 9 -8 5Z" fill="%s"/><path d="M-13 4Q-2 1 9 -2" fill="none" stroke="%s" stroke-width="1.5"/>'
              % (colour, tone(colour, -.25)))
    for name in ('red', 'gold', 'blue'):               # three strips of a flag, each with its fold
        for i, end in enumerate(('H7V10.5', 'H7V10.5', 'H8L3 0L8 10.5')):
            piece('flag-%s-%d' % (name, i + 1), 16, 22, '<path d="M-6 -10.5%sH-6Z" fill="url(#g)"/>' % end,
                  '<linearGradient id="g">%s</linearGradient>' % ''.join('<stop offset="%g" stop-color="%s"/>' % (o, tone(name, k + .1)) for o, k in ((0, -.14), (.45, .18), (1, -.14))))
    piece('petal', 20, 16, '<path d="M-8 1Q-4 -7 4 -6Q9 -1 6 5Q-2 8 -8 1Z" fill="#FFB3C8"/><path d="M-6 1Q0 -2 5 0" fill="none" stroke="#FFE3EA" stroke-width="1.6"/>')
    piece('zed', 32, 34, ''.join('<path d="M-9 -10H9L-8 10H10" fill="none" stroke="%s" stroke-width="%g" stroke-linecap="round" stroke-linejoin="round"/>' % p
                                 for p in (('#24797A', 11), ('#E9FFF6', 5.5))))
    piece('heal', 34, 34, ''.join('<path d="M0 -9V9M-9 0H9" stroke="%s" stroke-width="%g" stroke-linecap="round"/>' % p for p in (('#FFFBEA', 13), ('#4BA53F', 7.5))))
    piece('up', 44, 40, ''.join('<path d="M-13 6L0 -8L13 6" fill="none" stroke="%s" stroke-width="%g" stroke-linecap="round" stroke-linejoin="round"/>' % p
                                for p in (('#BF7318', 15), ('#FFD35E', 9))))
    wing = 'M0 40C-30 34 -60 10 -78 -34C-58 -20 -50 -20 -40 -22C-52 -32 -56 -40 -58 -54C-40 -36 -30 -34 -20 -36C-26 -44 -28 -52 -28 -62C-12 -40 0 -20 0 40Z'
    piece('wing', 96, 120, '<path transform="translate(42 10)" d="%s" fill="url(#g)" stroke="#E9B23C" stroke-width="3" stroke-linejoin="round"/>' % wing,
          '<linearGradient id="g" x2="0" y2="1"><stop stop-color="#FFFDF4"/><stop offset="1" stop-color="#FFE7A6"/></linearGradient>')
    leaf = lambda a: '<path transform="rotate(%d) translate(-112 0)" d="M2 20Q-24 2 -4 -22Q18 -2 2 20Z" fill="%s" stroke="#BF7318" stroke-width="2"/>' % (a, ('#FFD35E', '#F6BD45')[a // 13 % 2])
    piece('laurel', 280, 250, ''.join(leaf(a) for a in range(-72, 48, 13)) + '<g transform="scale(-1 1)">%s</g>' % ''.join(leaf(a) for a in range(-72, 48, 13)))
    piece('crack', 120, 120, '<path d="M-4 -56L10 -20L-8 -4L14 20L-2 56" fill="none" stroke="#93241A" stroke-width="7" stroke-linejoin="round" stroke-linecap="round"/>')
    piece('frame', 220, 220, ''.join('<rect x="-96" y="-96" width="192" height="192" rx="34" fill="none" stroke="%s" stroke-width="%d" opacity="%g"/>' % p
                                     for p in (('#FFE08A', 26, .28), ('#FFE08A', 14, .5), ('#FFFBEA', 5, 1))))


# ------------------------------------------------------------ how things move
def at(x=0, y=0, size=1, clear=1, turn=0, wide=None):
    return [x, y, turn, size if wide is None else wide, size, 0, max(0, min(1, clear))]


def rise(t, a=0, e=1):
    """0 before a, 1 after e, soft between."""
    t = max(0, min(1, (t - a) / (e - a)))
    return t * t * (3 - 2 * t)


def pop(t, length=.25):
    """Grows past its size and settles."""
    t = min(1, t / length)
    return 1 - math.cos(t * 4.4) * math.exp(-4.2 * t) if t < 1 else 1


def arc(t):
    """Appears and fades; nearly unseen at both ends, where a round begins anew elsewhere."""
    return min(1, 1.5 * math.sin(math.pi * max(0, min(1, t))) ** 1.4)


def wave(t, turns=1, start=0):
    return math.sin((t * turns + start) * 2 * math.pi)


EFFECTS = {}


def effect(name, movement, length, once=False):
    def add(f):
        EFFECTS.setdefault(name, []).append((movement, length, once, f))
        return f
    return add


def swarm(what, n, way):
    """n pieces, each a share of the round later; way(t, i) is the path of number i. They come and go unseen."""
    for i in range(n):
        name = what[i % len(what)] if isinstance(what, (list, tuple)) else what
        yield name, lambda t, i=i: way((t + i / n) % 1, i)


def written(name):
    random.seed(name)
    moves, parts = {}, {}
    for movement, length, once, f in EFFECTS[name]:
        steps = max(2, round(length / STEP))
        slots = []
        for part, way in f():
            parts[part] = part if '/' in part else 'effect/' + part
            keys = [[round(v, 2 if i in (3, 4, 6) else 1) for i, v in enumerate(way(k / steps))] for k in range(steps + 1)]
            slots.append([part] + (keys[:1] if all(k == keys[0] for k in keys) else keys))
        moves[movement] = dict(at=[round(length * k / steps) for k in range(steps + 1)], slots=slots, **({'once': True} if once else {}))
    return json.dumps(dict(parts=parts, moves=moves), separators=(',', ':')) + '\n'


# ------------------------------------------------------------ in the city
@effect('scene_tech_update', 'idle', 1500, once=True)
def upgraded():
    """A building is finished: light from below, a ring, arrows and sparks."""
    yield 'glow', lambda t: at(0, 40, 1.3 * pop(t), .8 * (1 - rise(t, .5)))
    yield 'rays', lambda t: at(0, 0, .5 + .7 * rise(t, 0, .5), 1 - rise(t, .4, .9), 70 * t)
    yield 'ring-gold', lambda t: at(0, 60, .3 + 1.3 * rise(t, 0, .7), 1 - rise(t, .25, .75), wide=.6 + 1.5 * rise(t, 0, .7))
    for i, x in enumerate((-70, 0, 70)):
        yield 'up', lambda t, x=x, i=i: at(x, 80 - 170 * rise(t, .06 * i, .8), 1.2, arc((t - .06 * i) / .8))
    for i in range(14):
        a, r, late = i * 2.4, random.uniform(90, 150), random.uniform(0, .25)
        yield 'spark-' + ('gold', 'white')[i % 2], lambda t, a=a, r=r, late=late: at(
            r * math.cos(a) * rise(t, late, .9), r * .8 * math.sin(a) * rise(t, late, .9) - 30 * t, .8, arc((t - late) / .7), 90 * t)


@effect('scene_uild_sleep', 'scene_uild_sleep', 2400)
def sleeping():
    yield from swarm('zed', 3, lambda t, i: at(6 + 34 * t + 5 * wave(t, 1.5), 14 - 62 * t, .55 + .5 * t, arc(t), 12 * wave(t)))


@effect('scene_build_work_3_05', 'scene_build_work', 1600)
def healing():
    yield 'glow-teal', lambda t: at(0, 20, .8 + .05 * wave(t), .35)
    yield from swarm('heal', 6, lambda t, i: at((-52, 28, -14, 56, -34, 6)[i] + 6 * wave(t), 40 - 100 * t, .6 + .3 * (i % 2), arc(t)))


@effect('gongji_huo_zhucheng', 'idle', 1400)
def burning():
    yield from swarm('smoke', 6, lambda t, i: at((-46, 30, -8)[i % 3] + 30 * t, -20 - 120 * t, .7 + 1.1 * t, .6 * arc(t)))
    for x, y, s, start in ((-58, 4, .9, 0), (50, 10, 1, .4), (-18, 26, 1.15, .7), (20, 34, .85, .2)):
        yield 'glow-red', lambda t, x=x, y=y, s=s, start=start: at(x, y, .42 * s + .03 * wave(t, 3, start), .5)
        yield 'flame', lambda t, x=x, y=y, s=s, start=start: at(x, y - 5 * s * abs(wave(t, 2, start)), s * (1 + .14 * wave(t, 3, start)), 1, 5 * wave(t, 2, start), s)
    yield from swarm('spark-red', 5, lambda t, i: at((-50, 44, -10, 20, 0)[i] + 14 * wave(t, 1, i / 5), 20 - 120 * t, .4, arc(t)))


# What moves on a building by itself; the drawings say where, see moves() in ../world/buildings.py.
@effect('building_1', 'idle', 5000)
def chimney():
    yield from swarm('puff', 4, lambda t, i: at(3 + 26 * t ** 1.5, -4 - 46 * t, .09 + .36 * t, .75 * arc(t)))


@effect('building_2', 'idle', 1500)
def hearth():
    yield 'glow', lambda t: at(0, -8, .3 + .03 * wave(t, 3), .16 + .1 * wave(t, 2))
    yield from swarm('spark-red', 4, lambda t, i: at((-5, 4, -1, 7)[i] + 4 * wave(t, 1, i / 4), -10 - 34 * t, .2, arc(t)))


for number, cloth in ((3, 'red'), (4, 'gold'), (5, 'blue')):
    @effect('building_%d' % number, 'idle', 1800)
    def waving(cloth=cloth):
        """Three strips; each begins where the last one ends."""
        def strip(t, last):
            x = y = 0
            for i in range(last + 1):
                a = math.radians((7 + 6 * i) * wave(t, -1, i * .22) + 4)
                x, y, middle = x + 12 * math.cos(a), y + 12 * math.sin(a), (x + 6 * math.cos(a), y + 6 * math.sin(a) + 11)
            return [*middle, math.degrees(a), 1, 1, -math.degrees(a), 1]
        for i in range(3):
            yield 'flag-%s-%d' % (cloth, i + 1), lambda t, i=i: strip(t, i)


def falling(what, n, width, height):
    """From the upper edge to the lower one, swinging; each on its own way."""
    for i in range(n):
        x, start, speed, size = random.uniform(-width / 2, width / 2), random.random(), random.choice((1, 1, 2)), random.uniform(1, 1.7)
        yield what[i % len(what)], lambda t, x=x, start=start, speed=speed, size=size: at(
            x + 60 * wave(t, 2, start) - 90 * ((t * speed + start) % 1), -height / 2 + height * ((t * speed + start) % 1), size,
            arc((t * speed + start) % 1), 200 * wave(t, 1, start))


@effect('scene_city_season_3_3', 'scene_city_season_3', 9000)
def autumn():
    yield from falling(('leaf-rust', 'leaf-gold', 'leaf-red'), 26, 1500, 960)


@effect('scene_city_season_2-3', 'scene_city_season_2', 5000)
def summer():
    yield 'glow', lambda t: at(-560, -360, 3.4 + .1 * wave(t), .35)
    yield from falling(('petal',), 16, 1500, 960)


# ------------------------------------------------------------ won, lost, gained
def banner(size):
    yield 'rays', lambda t: at(0, 0, size * 1.7 * pop(t, .2), .9 * rise(t, 0, .1) * (1 - rise(t, .82)), 60 * t)
    yield 'glow', lambda t: at(0, 0, size * 1.5 * pop(t, .2), .8 * (1 - rise(t, .82)))
    yield 'laurel', lambda t: at(0, 0, size * 1.25 * pop(t, .2), 1 - rise(t, .85))
    for i in range(12):
        a, r = i * math.pi / 6 + .2, random.uniform(150, 230) * size
        yield 'spark-gold', lambda t, a=a, r=r, i=i: at(r * math.cos(a) * rise(t, .05, .5), r * .7 * math.sin(a) * rise(t, .05, .5), .9,
                                                       (1 - rise(t, .7)) * (.6 + .4 * wave(t, 5, i / 5)) * rise(t, 0, .1), 60 * t)


@effect('ui_battle_victory', 'Animation', 2600, once=True)
def victory():
    yield from banner(1)


@effect('ui_battle_defeat', 'ui_battle_defeat', 2400, once=True)
def defeat():
    yield 'glow-red', lambda t: at(0, 0, 1.7 * pop(t, .2), .55 * (1 - rise(t, .8)))
    yield 'icon/shield', lambda t: at(0, 10 * rise(t, .3, .5), 2.7 * pop(t, .2), 1 - rise(t, .8), 9 * rise(t, .3, .45))
    yield 'crack', lambda t: at(0, 6, 1.25 * rise(t, .24, .34), rise(t, .24, .28) * (1 - rise(t, .8)), 9 * rise(t, .3, .45))
    for x, a in ((-80, -30), (80, 30), (-30, -12), (46, 16)):
        yield 'smoke', lambda t, x=x, a=a: at(x * (.5 + .8 * t), 70 - 40 * t, .9 + .7 * t, .5 * arc((t - .25) / .7), a * t)


@effect('ui_item_get_6', 'ui_item_get', 4000)
def gained():
    """Behind something that the player has got."""
    yield 'glow', lambda t: at(0, 0, 1.3 + .06 * wave(t, 2), .9)
    yield 'rays', lambda t: at(0, 0, 1.25, .85, 30 * t)
    yield 'rays', lambda t: at(0, 0, .95, .7, -30 * t)
    yield from swarm('spark-gold', 10, lambda t, i: at(150 * t ** .7 * math.cos(i * 2.4), 150 * t ** .7 * math.sin(i * 2.4), .75, arc(t), 60 * t))


@effect('servantStageUp', 'Animation', 1300, once=True)
def hero_grows():
    yield 'glow', lambda t: at(0, 0, 1.5 * pop(t), .8 * (1 - rise(t, .5)))
    yield from ((('up'), lambda t, x=x, late=late: at(x, 170 - 360 * rise(t, late, late + .7), 1.4, arc((t - late) / .7)))
                for x, late in ((-90, .1), (-45, 0), (0, .2), (45, .05), (90, .25)))
    yield 'ring-gold', lambda t: at(0, 150 - 330 * rise(t), .4, arc(t), wide=1.3)


@effect('servantSummonWing', 'Animation', 1500, once=True)
def hero_ascends():
    yield 'rays', lambda t: at(0, 0, 1.4 * pop(t), 1 - rise(t, .6), 50 * t)
    for side in (-1, 1):
        yield 'wing', lambda t, s=side: [s * (70 + 50 * pop(t, .4)), -20, s * (14 - 24 * rise(t, .1, .6)), s * 1.7 * pop(t, .4), 1.7 * pop(t, .4), 0, 1 - rise(t, .7)]
    yield 'glow-light', lambda t: at(0, 0, 2 * rise(t, 0, .3), 1 - rise(t, .15, .5))
    yield from ((('spark-gold'), lambda t, i=i: at(200 * math.cos(i * 2.4) * rise(t), 200 * math.sin(i * 2.4) * rise(t), .9, arc(t), 90 * t)) for i in range(12))


@effect('servantSummonRect', 'Animation', 2000)
def card_shines():
    yield 'frame', lambda t: at(0, 0, 1 + .03 * wave(t), .75 + .25 * wave(t))


@effect('servantSummonBreak', 'Animation', 900, once=True)
def card_bursts():
    yield 'glow-light', lambda t: at(0, 0, .4 + 2.4 * rise(t, 0, .5), 1 - rise(t, .3))
    yield 'ring-white', lambda t: at(0, 0, .3 + 2 * rise(t), 1 - rise(t, .3))
    yield from ((('spark-' + ('white', 'gold', 'purple')[i % 3]), lambda t, i=i: at(260 * math.cos(i * 2.4) * rise(t), 260 * math.sin(i * 2.4) * rise(t), 1.2, 1 - rise(t, .4), 200 * t))
                for i in range(16))


@effect('EnchantBorder', 'Animation', 6000)
def runes_circle():
    yield 'glow-purple', lambda t: at(0, 0, 1.1 + .08 * wave(t, 3), .8)
    yield 'ring-purple', lambda t: at(0, 0, .92, .55 + .2 * wave(t, 3))
    yield from swarm('spark-purple', 8, lambda t, i: at(84 * math.cos(t * 2 * math.pi), 84 * math.sin(t * 2 * math.pi), .6, .7 + .3 * wave(t, 4)))


@effect('EnchantScroll', 'Animation', 600, once=True)
def scroll_rises():
    yield 'glow-purple', lambda t: at(0, 120 - 120 * rise(t), .7, arc(t))
    yield 'thing/summons', lambda t: at(0, 120 - 120 * rise(t), .8 * pop(t), 1 - rise(t, .8), 20 * wave(t))


def runes(t, i):
    return at(150 * t * math.cos(i * 2.4), 150 * t * math.sin(i * 2.4), .9, arc(t), 180 * t)


@effect('EnchantBreak', 'Animation', 400, once=True)
def runes_scatter():
    yield from (('spark-purple', lambda t, i=i: runes(rise(t) * (1 - i / 40), i)) for i in range(18))


@effect('EnchantBreak', 'AnimationReverse', 400, once=True)
def runes_gather():
    yield from (('spark-white', lambda t, i=i: runes((1 - rise(t)) * (1 - i / 40), i)) for i in range(18))


@effect('EnchantLight', 'Animation', 500, once=True)
def runes_take_hold():
    yield 'glow-light', lambda t: at(0, 0, .4 + 1.4 * rise(t, 0, .5), 1 - rise(t, .3))
    yield 'ring-purple', lambda t: at(0, 0, .3 + 1.4 * rise(t), 1 - rise(t, .3))


@effect('TotalLevelupAni', 'Animation', 2000, once=True)
def level_up():
    yield from banner(.8)


# ------------------------------------------------------------ on buttons and items
@effect('huodong_donghua-1', 'huodong_donghua', 2400)
def shine():
    """Light runs around a cell of 260 pixels."""
    def around(t):
        side, t = divmod(t % 1 * 4, 1)
        x, y = ((-1 + 2 * t, -1), (1, -1 + 2 * t), (1 - 2 * t, 1), (-1, 1 - 2 * t))[int(side)]
        return 130 * x, 130 * y
    for start, colour, head in ((0, 'glow', 'spark-gold'), (.5, 'glow-light', 'spark-white')):
        for i in range(14):
            yield colour, lambda t, start=start, i=i: at(*around(t + start - i * .011), .25 - i * .012, .9 - i * .055)
        yield head, lambda t, start=start: at(*around(t + start), 1.6, 1, 180 * t)


@effect('keji_jiesuo', 'donghua', 1600)
def glow_of_a_queue():
    yield 'glow-light', lambda t: at(0, 0, .5 + .06 * wave(t), .7 + .25 * wave(t))
    yield 'ring-white', lambda t: at(0, 0, .45 + .2 * rise(t), .8 * (1 - rise(t, .2)))


@effect('NewActivityBtn2', 'Animation', 2200)
def something_happens():
    """On the icon of an activity."""
    yield 'glow', lambda t: at(0, 0, .42 + .03 * wave(t), .6 + .2 * wave(t))
    yield from swarm('spark-white', 4, lambda t, i: at((-30, 28, -12, 32)[i], (-20, -28, 30, 18)[i], .8 * arc(t), arc(t), 90 * t))


@effect('buttonAnimation4', 'Animation', 6000)
def something_precious():
    """Behind the icon of a treasure."""
    yield 'glow-purple', lambda t: at(0, 0, .46 + .04 * wave(t, 3), .9)
    yield 'rays', lambda t: at(0, 0, .36 + .02 * wave(t, 3), .9, 60 * t)
    yield from swarm(('spark-white', 'spark-purple'), 6, lambda t, i: at(
        44 * math.cos(i * 2.4), 36 * math.sin(i * 2.4), .7 * arc(3 * t % 1), arc(3 * t % 1), 90 * t))


@effect('NewActivityBtn1', 'Animation', 2600)
def something_to_buy():
    """A small gold button flashes once a round."""
    yield 'ring-white', lambda t: at(0, 0, .16 + .15 * rise(t, 0, .35), rise(t, 0, .05) * (1 - rise(t, .1, .35)))
    yield from swarm('spark-white', 3, lambda t, i: at((14, -15, 8)[i], (-14, -6, 15)[i], .55 * arc(t), arc(t), 90 * t))


@effect('mainTaskEffect', 'Animation', 3000)
def something_to_do():
    """Around the scroll of the task in hand."""
    yield 'glow', lambda t: at(0, 0, .4 + .03 * wave(t), .55 + .15 * wave(t))
    yield 'ring-gold', lambda t: at(0, 0, .2 + .2 * rise(t, 0, .6), .9 * rise(t, 0, .1) * (1 - rise(t, .3, .6)))
    yield from swarm('spark-gold', 5, lambda t, i: at((-30, 19, -8, 24, 8)[i], 24 - 52 * t, .6, arc(t), 60 * t))


@effect('ani_guide_circle', 'Animation', 900, once=True)
def pointing():
    """Draws the eye to the place to tap."""
    yield 'ring-gold', lambda t: at(0, 0, 2.4 - 1.8 * rise(t, 0, .6), rise(t, 0, .2) * (1 - rise(t, .75)))
    yield 'ring-white', lambda t: at(0, 0, .5 + .5 * rise(t, .55, 1), rise(t, .5, .6) * (1 - rise(t, .7)))


for state, colour in (('an', 'white'), ('hong', 'red')):
    @effect('shenjiang_jineng_' + state, 'idle', 1800)
    def skill(colour=colour):
        yield 'ring-' + colour, lambda t: at(0, 0, .5 + .02 * wave(t), .7 + .3 * wave(t))
        yield from swarm('spark-' + colour, 3, lambda t, i: at(46 * math.cos((t + i / 3) * 6.2832), 46 * math.sin((t + i / 3) * 6.2832), .7, 1))


# ------------------------------------------------------------ on the world map
@effect('scene_buildStation', 'scene_buildStation', 900, once=True)
def post_stands():
    yield from (('puff', lambda t, i=i: at(90 * math.cos(i * 1.05) * rise(t), 34 * math.sin(i * 1.05) * rise(t) + 10 - 14 * t, .6 + .7 * t, 1 - rise(t, .3))) for i in range(6))
    yield 'glow-light', lambda t: at(0, -10, .9 * pop(t), 1 - rise(t, .2, .7))


@effect('waicheng_machecaiji_texiao', 'Animation1', 1800)
def gathering():
    yield from swarm('spark-gold', 6, lambda t, i: at((-60, 44, -16, 70, -40, 12)[i], 14 - 60 * t, .6, arc(t), 60 * t))


@effect('waicheng_machecaiji_texiao', 'idle', 1800)
def gathering_still():
    yield from gathering()


@effect('waicheng_baohudun_kaijia', 'Animation1', 3200)
def shield():
    yield 'map/shield', lambda t: at(0, 0, 1 + .012 * wave(t), .8 + .2 * wave(t))
    yield from swarm('spark-teal', 5, lambda t, i: at(170 * math.cos(i * 1.3 + 3.5), -20 + 90 * math.sin(i * 1.3 + 3.5), .7, arc(t)))


@effect('shenjiang_texiao_shilian', 'idle', 2400)
def trial():
    yield 'ring-purple', lambda t: at(0, 20, .7 + .05 * wave(t), .8, wide=1.5 + .1 * wave(t))
    yield from swarm('glow-purple', 5, lambda t, i: at(130 * math.cos(i * 1.26), 20 + 60 * math.sin(i * 1.26) - 90 * t, .22, arc(t)))


for movement in ('Animation', 'idle'):
    @effect('godFortMark', movement, 2000)
    def fort_mark():
        yield 'glow', lambda t: at(0, 0, .45 + .04 * wave(t), .7)
        yield 'icon/heroes', lambda t: at(0, 5 * wave(t), 1)


@effect('godTroopsEffect', 'Animation', 1600)
def heroes_march():
    yield 'ring-gold', lambda t: at(0, 0, .24 + .03 * wave(t), .7, wide=.6 + .07 * wave(t))
    yield from swarm('spark-gold', 5, lambda t, i: at(56 * math.cos(i * 1.26), 20 * math.sin(i * 1.26) - 44 * t, .5, arc(t)))


@effect('godBattleEffect', 'Animation', 900, once=True)
def heroes_clash():
    yield 'glow-red', lambda t: at(0, 0, .8 * pop(t), 1 - rise(t, .4))
    for side in (-1, 1):
        yield 'icon/sword', lambda t, s=side: [s * (70 - 56 * rise(t, 0, .35)), -10, s * (20 - 35 * rise(t, 0, .35)), s * 1.5, 1.5, 0, 1 - rise(t, .7)]
    yield from (('spark-gold', lambda t, i=i: at(90 * math.cos(i * 2.4) * rise(t, .3), 90 * math.sin(i * 2.4) * rise(t, .3), .8, rise(t, .28, .32) * (1 - rise(t, .6)))) for i in range(9))


@effect('landAnimation', 'AnimationLand', 2000)
def special_land():
    yield 'glow', lambda t: at(0, 0, .42, .55 + .25 * wave(t), wide=.84)
    yield from swarm('spark-gold', 6, lambda t, i: at((-70, 50, -20, 76, -44, 10)[i], (4, 16, -18, -6, 20, 26)[i] - 40 * t, .6, arc(t), 60 * t))


@effect('scene_battle1', 'Animation', 1200)
def fight():
    yield from swarm('puff', 6, lambda t, i: at(50 * math.cos(i * 2.1 + t), 22 * math.sin(i * 2.1 + t) - 12 * t, .6 + .5 * t, arc(t)))
    for side in (-1, 1):
        yield 'icon/sword', lambda t, s=side: [s * 18, -26, s * (24 * wave(t, 2)), s * .9, .9, 0, 1]
    yield from swarm('spark-white', 4, lambda t, i: at((-24, 20, 4, -10)[i], (-40, -30, -52, -14)[i], .7, arc(t * 2 % 1)))


if __name__ == '__main__':
    pieces()
    for effect_name in EFFECTS:
        b.save('figure/%s.json' % effect_name, written(effect_name))

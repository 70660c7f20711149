"""Medals for great moments, shown in the middle of the banner effect: texiao_zhi_….svg.    python3 medals.py"""
from peoples import *  # noqa: F403
from countries import manner

MEDALS = {}


def medal(name, field):
    """A picture of 240 × 240 whose middle is 0, 0; what it shows may reach over the gold rim."""
    def add(f):
        MEDALS['texiao_zhi_' + name] = f, field
        return f
    return add


def plate(field):
    """Gold rim, coloured field, light from the upper left."""
    oval((3, 8), 102, 102, '#3A2450', ' opacity=".3" filter="url(#blur6)"')
    for r, k in ((100, -.3), (97, .1), (90, -.25)):
        oval((0, 0), r, r, grade((0, tone('gold', k + .35)), (.5, tone('gold', k)), (1, tone('gold', k - .2)), way='x2=".7" y2="1"'))
    oval((0, 0), 86, 86, grade((0, tone(field, .35)), (1, tone(field, -.25)), way='x2=".5" y2="1"'))
    for i in range(16):
        a = i * math.pi / 8
        oval((93.5 * math.cos(a), 93.5 * math.sin(a)), 3, 3, ball(tone('gold', .2)))


def house(plan, era, s, y):
    """A building of the city, the back corner of its plot at y. Its shadow stays on the medal."""
    with manner('west'):
        here, art = b.art, b.paint(plan, 'west', era)[0]
    b.art = here
    here.defs += ['<clipPath id="field"><circle r="96"/></clipPath>', *(d.replace('id="g', 'id="h') for d in art.defs)]
    with group('clip-path="url(#field)"'), at(0, y, s):
        put(b.shadows(art.shade).replace('#soft', '#blur2'))
    with at(0, y, s):
        put('\n'.join(art.body[art.floor:]).replace('url(#g', 'url(#h'))


def sword(turn):
    with group('transform="rotate(%d)"' % turn):
        shape([(-7, 40), (-6, -62), (0, -78), (6, -62), (7, 40)], grade((0, '#FFFDF4'), (.5, '#E4E4EC'), (.51, '#B9BBCB'), (1, '#D5D6E0')), 2)
        line([(0, 40), (0, 62)], 'timber', 9)
        line([(-20, 41), (20, 41)], tone('gold', -.25), 10)
        line([(-20, 39.5), (20, 39.5)], tone('gold', .15), 6)
        oval((0, 66), 7.5, 7.5, ball('gold'))


def star(x, y, r, c='gold'):
    shape([(x + q * math.sin(i * math.pi / 5), y - q * math.cos(i * math.pi / 5)) for i in range(10) for q in ((r, r * .46)[i % 2],)], ball(c), r * .16)


def crown(y, s=1):
    P = around(0, y, s)
    shape(P(-46, 22, -56, -22, -28, -2, 0, -38, 28, -2, 56, -22, 46, 22, 0, 28), across('gold', .1), 4)
    shape(P(-46, 20, 0, 27, 46, 20, 45, 34, 0, 42, -45, 34), across('gold', -.12), 3)
    for p, c in zip(P(-56, -25, 0, -42, 56, -25), ('cream', 'red', 'cream')):
        oval(p, 7.5 * s, 7.5 * s, ball(c))
    for p, c in zip(P(-26, 30, 0, 34, 26, 30), ('teal', 'red', 'teal')):
        oval(p, 5.5 * s, 5 * s, ball(c))


@medal('shidai_fengjian', 'green')
def feudal_age():
    house('town-centre-1', 1, .54, -38)


@medal('shidai_chengbao', 'blue')
def castle_age():
    house('town-centre-2', 2, .48, -34)


@medal('shidai_diwang', 'plum')
def imperial_age():
    house('town-centre-3', 3, .5, -36)


@medal('shengli', 'red')
def victory():
    sword(-42)
    sword(42)
    shape([(-34, -36), (0, -44), (34, -36), (32, 12), (0, 44), (-32, 12)], tone('gold', -.1), 8)
    shape([(-27, -30), (0, -37), (27, -30), (25, 9), (0, 35), (-25, 9)], grade((0, tone('teal', .25)), (1, tone('teal', -.25))), 6)
    star(0, -2, 21)


@medal('renwu', 'teal')
def task_done():
    shape([(-44, -50), (44, -50), (44, 48), (-44, 48)], grade((0, '#FFF8E4'), (1, '#EBD3A2')), 4)
    for y in (-52, 50):
        line([(-54, y), (54, y)], tone('timber', -.1), 17)
        line([(-52, y - 3), (52, y - 3)], tone('wood', .15), 7)
    for i, w in enumerate((58, 44)):
        line([(-30, -30 + i * 15), (-30 + w, -30 + i * 15)], '#C9A36B', 5)
    line([(-22, 16), (-6, 31), (27, -5)], '#2F7D26', 17)
    line([(-22, 15), (-6, 29), (27, -6)], '#63B547', 9)


@medal('dengji_shengji', 'blue')
def level_up():
    crown(24, .95)
    for y, s in ((-32, 1), (-54, .8)):
        line([(-20 * s, y), (0, y - 16 * s), (20 * s, y)], tone('cream', -.25), 13 * s)
        line([(-20 * s, y - 1), (0, y - 17 * s), (20 * s, y - 1)], 'cream', 8 * s)


@medal('vip_shengji', 'plum')
def vip_level_up():
    crown(22, .9)
    star(0, -44, 26)


@medal('jinjie', 'red')
def hero_grows():
    with at(0, 66, 2.7):
        leader(1, 0, 1, 'west')
    for x, y, r in ((-58, -36, 13), (58, -36, 13), (0, -82, 16)):
        star(x, y, r)


@medal('silian', 'slate')
def trial():
    sword(180)
    oval((0, -10), 44, 42, ball('cream'))
    shape([(-26, 10), (26, 10), (21, 42), (-21, 42)], tone('cream', -.1), 6)
    for x in (-17, 17):
        oval((x, -8), 12, 14, 'ink')
        oval((x, -6), 5, 6, ball('ember'))
    shape([(-5, 16), (0, 6), (5, 16)], 'ink', 2)
    for x in (-10, 0, 10):
        line([(x, 26), (x, 40)], tone('cream', -.45), 2.5)


@medal('zhanling', 'green')
def occupied():
    pile(0, 74, .8, (-34, -16, 60, 34), (34, -14, 64, 36), (0, -42, 56, 34))
    banner(-14, 40, 128, 74, 'red')


for name, (draw, field) in MEDALS.items():
    with Picture(name, 240, 240), at(120, 120):
        plate(field)
        draw()

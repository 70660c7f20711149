"""The buildings of Cairnhold, each described from the back to the front."""
import math

import buildings as b
from buildings import (Wall, across, ball, bar, barrel, battlements, box, building, bush, cast, column, cone, cover,
                       crate, crops, dome, down, fence, flag, gable, hall, hip, line, logs, oval, pad, pine, px, rock, sack,
                       shape, slope, steps, tone, tower, tree, turn)
from figures import person, spear


# The game's kinds of buildings and the plan of each; %d stands for the era.
KINDS = {
    'center': 'town-centre-%d', 'house': 'house-%d', 'food': 'farm', 'lumber': 'lumber-mill', 'stone': 'quarry',
    'barrack': 'barracks', 'range': 'archery-range', 'horse': 'stable', 'siege': 'siege-workshop', 'door': 'gate', 'tower': 'watchtower',
    'castle': 'heroes-hall', 'college': 'college', 'abbey': 'hospital', 'blacksmith': 'blacksmith', 'market': 'market',
    'mapCarriage': 'coach-yard', 'dock': 'harbour', 'wonder1': 'wonder', 'wonder2': 'lighthouse', 'wonder3': 'gardens'}
SAME = [                                                 # what looks the same everywhere
    'grove', 'grove-bare', 'gold-mine', 'gold-mine-bare', 'statue', *('site-%d-%d' % (w, s) for w in (2, 3, 4) for s in (1, 2, 3))]


# ------------------------------------------------------------ tools of the trades
def spots(x, y, *uv):
    """Pixels around a place on the ground, for small props drawn side-on."""
    X, Y = px((x, y, 0))
    return [(X + a, Y + b) for a, b in zip(uv[::2], uv[1::2])]


def target(x, y, s=1.35):
    """An archery target that faces the light."""
    for a in (-.2, .2):
        bar([(x + a * s, y - .1, 0), (x + a * .4, y, .6 * s)], 'timber', 5)
    cast([(x - .2, y, 0), (x + .2, y, 0), (x, y, .6 * s)])
    W = Wall((x, y, 0), 'L', 1, 1)
    W.disc(0, .4 * s, *((r * s, c) for r, c in ((.27, 'straw'), (.25, 'cream'), (.19, 'red'), (.12, 'cream'), (.06, 'red'))))
    bar([W.at(.05, .42 * s), W.at(.12, .5 * s, .35)], 'dark', 2.5)


def dummy(x, y):
    """A straw man to fight with."""
    bar([(x, y, 0), (x, y, .5)], 'timber', 5)
    bar([(x - .2, y, .36), (x + .2, y, .36)], 'timber', 4)
    sack(x, y, 'straw', .2)
    oval((x, y, .62), 6, 6.5, ball('straw'))


def spears(x, y, n=4):
    bar([(x, y, .25), (x + n * .13, y, .25)], 'timber', 4)
    for i in range(n):
        a = x + .06 + i * .13
        bar([(a, y + .1, 0), (a, y - .02, .62)], 'wood', 2.5)
        shape([(a - .035, y, .6), (a, y, .78), (a + .035, y, .6)], tone('iron', .5), 1)


def stall(x, y, c='red', goods='#FF8A3C', w=.85, d=.55, h=.66):
    """A market stall with a striped cloth roof."""
    for a in (x, x + w):
        bar([(a, y, 0), (a, y, h + .16)], 'timber', 4)
    for f in box(x, y + .1, w, d - .15, .28, 'wood'):
        f.planks()
    for i in range(10):
        oval((x + .08 + i % 5 * w * .2, y + .2 + i // 5 * .18, .32), 5.4, 5, ball(goods))
    for a in (x, x + w):
        bar([(a, y + d, 0), (a, y + d, h)], 'timber', 4)
    for i in range(6):
        a, b, p = x - .06 + (w + .12) * i / 6, x - .06 + (w + .12) * (i + 1) / 6, ('cream', c)[i % 2]
        shape([(a, y - .05, h + .2), (b, y - .05, h + .2), (b, y + d + .08, h), (a, y + d + .08, h)], down(p, .08), 0)
        shape([(a, y + d + .08, h), (b, y + d + .08, h), (b, y + d + .08, h - .1), (a, y + d + .08, h - .1)], down(p, -.12), 4)


def scaffold(x, y, w, h):
    for i in range(3):
        bar([(x + w * i / 2, y, 0), (x + w * i / 2, y, h)], 'straw', 4)
    for z in (h * .45, h * .9):
        box(x - .05, y - .12, w + .1, .16, .04, 'wood', z)


def crane(x, y, h=1.5, load='stone'):
    bar([(x, y - .3, 0), (x, y, h)], 'timber', 6)
    for a in (-.2, .2):
        bar([(x + a, y + .1, 0), (x, y, h)], 'timber', 7)
    bar([(x - .12, y + .05, h * .4), (x + .12, y + .05, h * .4)], 'wood', 5)
    bar([(x - .4, y, h * .84), (x, y, h), (x + .75, y, h * 1.14)], 'wood', 8)
    Wall((x, y, h), 'L', 1, 1).disc(0, 0, (.11, 'timber'), (.07, 'gold'), out=.05)
    line([(x + .7, y, h * 1.1), (x + .7, y, h * .55)], 'dark', 1.6)
    box(x + .57, y - .13, .26, .26, .2, load, h * .4)


def cart(x, y, load='stone'):
    """A two-wheeled cart with a load."""
    bar([(x + .1, y + .16, .16), (x - .4, y + .16, .1)], 'timber', 4)
    L, R = box(x, y, .5, .32, .16, 'wood', .14)
    L.planks()
    for a in (.12, .3):
        box(x + a - .06, y + .06, .17, .18, .13, load, .3)
    L.disc(.25, -.0, (.15, 'timber'), (.11, 'wood'), (.04, 'gold'), out=.05)


def horse(x, y, s=1, c='rust'):
    """Stands side-on and looks to the left."""
    P = lambda *uv: spots(x, y, *(v * s for v in uv))
    oval(P(2, 0)[0], 22 * s, 6 * s, 'night', ' opacity=".2"')
    for a, k in ((-9, -.3), (9, -.3), (-13, 0), (12, 0)):
        line(P(a, -12, a, -1), tone(c, k), 4.5 * s)
    shape(P(14, -22, 22, -18, 20, -6, 16, -14), tone('dark', .05), 4)
    shape(P(-17, -22, 0, -24, 16, -24, 17, -11, 0, -10, -15, -11), ball(c), 7 * s)
    shape(P(-17, -40, -10, -38, -5, -22, -16, -14, -18, -27), across(c, .05), 4 * s)
    shape(P(-29, -30, -17, -42, -10, -38, -16, -29, -27, -25), ball(c), 4 * s)
    shape(P(-15, -44, -8, -41, -1, -24, -8, -26, -11, -36), tone('dark', .1), 4)
    oval(P(-20, -34)[0], 1.4 * s, 1.7 * s, 'ink')


def boat(x, y, s=1, c='red'):
    P = lambda *uv: spots(x, y, *(v * s for v in uv))
    oval(P(0, 3)[0], 46 * s, 12 * s, tone('water', .4), ' opacity=".7"')
    shape(P(-42, -16, 0, -10, 42, -18, 30, 4, 12, 9, -16, 8, -32, 2), across('wood'), 9 * s)
    shape(P(-42, -18, 0, -11, 43, -20, 40, -13, 0, -5, -39, -11), across(c), 3 * s)
    bar([(x, y, .13 * s), (x, y, 1.3 * s)], 'timber', 4 * s)
    shape(P(3, -72, 16, -62, 33, -42, 34, -20, 18, -22, 3, -18, 9, -45), across('cream', .05), 7 * s)
    shape(P(-3, -66, -22, -24, -3, -20, -7, -42), across(c, .1), 4 * s)


def saw(x, y, z, r=.42):
    W = Wall((x, y, z), 'L', 1, 1)
    shape([W.at(r * (1, .82)[i % 2] * math.cos(i * .2618), r * (1, .82)[i % 2] * math.sin(i * .2618)) for i in range(24)],
          down('iron', .4), 0)
    W.disc(0, 0, (r * .7, tone('iron', .6)), (r * .22, 'red'))


def well(x, y):
    turn(x, y, 0, [(.24, 0), (.24, .25)], 'stone').stones()
    oval((x, y, .25), 13, 6.5, 'blue')
    for a in (-.2, .2):
        bar([(x + a, y, .2), (x + a, y, .75)], 'timber', 4)
    gable(x - .22, y - .16, .44, .32, .75, .22, 'red', o=.04)


def anvil(x, y, s=1):
    turn(x, y, 0, [(.13 * s, 0), (.12 * s, .16 * s)], 'timber')
    shape(spots(x, y, *(v * s for v in (-15, -23, 12, -23, 9, -17, 4, -15, 7, -9, -6, -9, -4, -15, -9, -18))), down('iron', .2), 2)


def crossed(W, u, v):
    """Crossed swords on a shield."""
    W.disc(u, v, (.23, 'gold'), (.18, 'red'))
    for s in (-1, 1):
        W.beam((u - .2 * s, v - .2), (u + .22 * s, v + .24), c='cream', w=4.5)
        W.beam((u - .2 * s, v - .06), (u - .07 * s, v - .2), c='gold', w=4)


def book(x, y):
    """An open book on a plinth."""
    box(x - .25, y - .2, .5, .4, .3, 'stone')
    for s, k in ((-1, .1), (1, -.06)):
        shape(spots(x, y, 0, -12, 24 * s, -24, 26 * s, -48, 0, -38), tone('teal', k), 3)
        shape(spots(x, y, 0, -16, 21 * s, -27, 23 * s, -48, 12 * s, -49, 0, -40), tone('cream', k), 4)
        for i in range(3):
            line(spots(x, y, 5 * s, -24 - i * 6, 17 * s, -30 - i * 6), tone('straw', -.15), 1.6)


def hat(x, y, z, r, rise, c):
    """The roof of a round tower, in the manner of the people."""
    if b.people == 'desert':
        turn(x, y, z, [(r * .86, 0), (r * .86, .08)], 'gold' if b.era == 3 else 'sand')
        dome(x, y, z + .08, r * .78, c, .16)
    elif b.people == 'east':
        hip(x - r * .75, y - r * .75, r * 1.5, r * 1.5, z, rise * .8, c, .14, .2, cap='gold')
    elif b.people == 'frontier':
        cone(x, y, z, r * 1.12, rise * .62, c, 1)
    else:
        cone(x, y, z, r, rise * (1.25 if b.people == 'north' else 1), c)


def catapult(x, y):
    """Stands ready, its arm drawn down to the right."""
    def wheels(v):
        for u in (x - .4, x + .45):
            Wall((u, v, .16), 'L', 1, 1).disc(0, 0, (.19, 'timber'), (.14, 'wood'), (.05, 'gold'), out=.05)
    for v in (y, y + .5):
        bar([(x - .6, v, .24), (x + .65, v, .24)], 'timber', 9)
        wheels(v)
        bar([(x - .25, v, .26), (x - .1, v + (.1 if v == y else -.1), .92)], 'wood', 7)
        bar([(x + .15, v, .26), (x - .1, v + (.1 if v == y else -.1), .92)], 'wood', 6)
    bar([(x - .1, y + .05, .92), (x - .1, y + .45, .92)], 'timber', 7)
    bar([(x + .75, y + .25, .32), (x - .45, y + .25, 1.3)], 'wood', 8)
    oval((x - .48, y + .25, 1.36), 12, 8, tone('timber', -.1))
    oval((x - .48, y + .25, 1.44), 10, 9, ball('rock'))


def spire(x, y, w, z, rise, c, o=.12, cap=None):
    """The roof of a square tower, in the manner of the people."""
    if b.people == 'desert':
        box(x - .05, y - .05, w + .1, w + .1, .1, 'gold' if b.era == 3 else 'sand', z)
        dome(x + w / 2, y + w / 2, z + .1, w * .52, c, .16)
    elif b.people == 'east':
        hip(x, y, w, w, z, rise * .62, c, .26, .2, cap='gold')
        hip(x + w * .22, y + w * .22, w * .56, w * .56, z + rise * .45, rise * .6, c, .18, .2, cap='gold')
    else:
        hip(x, y, w, w, z, rise * dict(north=1.2, frontier=.7).get(b.people, 1), c, o, cap=cap)


def turret(x, y, h, r=.36, c='blue', wall='stone'):
    tower(x, y, r, h, wall).window(r * 1.2, h * .62, .16, .24)
    hat(x, y, h, r * 1.3, r * 2.3, cover(c))


def keep(x, y, w, d, h, c='stone'):
    L, R = box(x, y, w, d, h, c)
    L.stones(c)
    R.stones(c)
    battlements(x - .03, y - .03, w + .06, d + .06, h, c)
    return L, R


def fire(x, y, z=0, s=1):
    X, Y = px((x, y, z))
    b.moves(2, (X, Y))
    oval((X, Y - 6 * s), 17 * s, 14 * s, 'ember', ' opacity=".3"')
    for c, f in (('red', 1), ('ember', .72), ('glass', .42)):
        shape([(X - 9 * s * f, Y), (X - 8 * s * f, Y - 10 * s * f), (X - 1 * s, Y - 25 * s * f), (X + 3 * s * f, Y - 13 * s * f),
               (X + 9 * s * f, Y - 12 * s * f), (X + 8 * s * f, Y)], c, 6 * s)


# ------------------------------------------------------------ where people live and rule
def rune_stone(x, y, s=1):
    cast([(x - .12, y, 0), (x + .12, y, 0), (x, y, .8 * s)])
    P = lambda *uv: spots(x, y, *(v * s for v in uv))
    shape(P(-13, 3, -15, -26, -8, -48, 6, -52, 14, -30, 13, 3), across('stone', -.05), 8)
    line(P(-1, -8, -1, -40, 7, -32, -1, -25, 7, -15), 'red', 2.4)


def maypole(x, y, h=1.75):
    bar([(x, y, 0), (x, y, h)], 'white', 5)
    for (u, v), c in zip(((-.3, .1), (.1, -.3), (0, .34), (.34, 0)), ('red', 'gold', 'blue', 'green')):
        line([(x, y, h - .2), (x + u * .5, y + v * .5, h * .45), (x + u, y + v, .05)], c, 2.6)
    for i in range(10):
        a = i * math.pi / 5
        oval((x + .17 * math.cos(a), y + .17 * math.sin(a), h - .25), 4.4, 4, ball('leaf' if i % 3 else '#FF9EC0'))


def date_palm(x, y, h=1.5):
    cast([(x + a, y + e, h) for a in (-.3, .3) for e in (-.3, .3)])
    bar([(x + .18 * t * t, y, h * t) for t in (0, .3, .6, 1)], 'wood', 8)
    X, Y = px((x + .18, y, h))
    for u, v, k in ((-34, -10, -.15), (32, -12, -.2), (-12, -24, -.05), (14, -24, -.1), (-36, 14, .05), (36, 12, -.1), (-14, 24, .15), (16, 24, 0)):
        shape([(X, Y + 2), (X + u * .5, Y + v * .5 - 15), (X + u, Y + v), (X + u * .5, Y + v * .5)], down('leaf', k), 9)
    oval((X, Y + 5), 5, 5, ball('ember'))


def lantern_gate(x, y, w=.9, h=1):
    for a in (x, x + w):
        bar([(a, y, 0), (a, y, h)], 'red', 8)
    bar([(x - .08, y, h * .8), (x + w + .08, y, h * .8)], 'red', 5)
    hip(x - .08, y - .06, w + .16, .12, h, .2, 'slate', .12, .08, cap='red')
    for a in (x + w * .28, x + w * .72):
        oval((a, y, h * .64), 6, 7, ball('ember'))


def water_tank(x, y, h=1):
    for u, v in ((-.2, -.2), (.2, -.2), (-.2, .2), (.2, .2)):
        bar([(x + u * 1.2, y + v * 1.2, 0), (x + u, y + v, h)], 'timber', 5)
    for a in (-.22, .22):
        bar([(x + a, y + .23, .1), (x - a, y + .21, h * .9)], 'wood', 3)
    tower(x, y, .3, .5, 'wood', h)
    cone(x, y, h + .5, .36, .26, 'rust', 1)


# What each people sets up before its first hall.
LANDMARKS = dict(west=lambda: maypole(3.45, 2.85), desert=lambda: (date_palm(3.5, 2.4, 1.2), date_palm(3.35, 2.95)),
                 north=lambda: (pine(3.6, 2.2, 1.1), rune_stone(3.55, 2.75, .7), rune_stone(3.3, 3.05)),
                 east=lambda: (tree(3.45, 2.75, 1.15, '#FF9EC0'), lantern_gate(1.55, 3.45)), frontier=lambda: water_tank(3.45, 2.8))


# Walls and roofs of a people's castle, and walls of its towers: those that its cities have on the world map.
ROYAL = dict(west=('stone', 'blue'), north=('#B98A5E', 'red'), desert=('sand', 'teal'), east=('white', 'teal'),
             frontier=('brick', 'slate'))


@building(4, age=1)
def town_centre_1():
    pad(4)
    fence((.35, 2.2), (.35, .35), (3.5, .35), h=.5, c='timber')
    L, R = hall(.8, .75, 2.5, 1.5, .75, 'red', 1.1)
    L.door(.98, .42, .58).disc(.4, .26, (.17, 'gold'), (.13, 'red'), (.05, 'gold')).disc(2.0, .26, (.17, 'gold'), (.13, 'blue'), (.05, 'gold'))
    R.window(.6)
    if b.people not in ('desert', 'east'):
        for a in (1.65, 2.35):
            bar([(a, 2.68, 0), (a, 2.68, .78)], 'timber', 7)
        gable(1.6, 2.3, .8, .4, .8, .5, cover('red'), b.SETTLERS[b.people][0], 'y', cap='red', back=.25)
    flag(.9, 2.9, 0, 1.5, 'red', 1.4)
    logs(.5, 3.0, .7, 2)
    LANDMARKS[b.people]()
    for u, v in ((2.6, 3.45), (2.85, 3.65), (3.1, 3.4), (2.85, 3.25)):
        rock(u, v, .35)
    fire(2.85, 3.45, 0, 1.1)


@building(4)
def town_centre_2():
    pad(4, 'stone')
    wall, roof = ROYAL[b.people]
    tree(.45, .6)
    for f in box(2.55, .45, .8, .8, 2.6, wall):
        f.stones(wall).disc(.4, 2.2, (.28, 'gold'), (.23, 'cream'))
        f.beam((.4, 2.2), (.4, 2.36), c='dark', w=2.5).beam((.4, 2.2), (.5, 2.15), c='dark', w=2.5)
    spire(2.55, .45, .8, 2.6, 1, roof)
    L, R = box(.75, 1.0, 2.3, 1.4, .7, wall)
    L.stones(wall)
    R.stones(wall).window(.5)
    for u in (.15, .65, 1.6):
        L.arch(u, 0, .4, .55, 'ink')
    L.door(1.12, .4, .55)
    L, R = hall(.68, .95, 2.44, 1.52, .6, 'red', .85, z=.7, dormers=(.55, 1.85))
    for u in (.3, .78, 1.42, 1.9):
        L.window(u, .12, .24, .3, flowers=u in (.3, 1.9))
    R.window(.35, .14).window(.9, .14)
    L.banner(1.1, .5, 'blue', .22, .6)
    well(3.2, 3.0)
    flag(.8, 3.1, 0, 1.2, 'blue', 1.2)
    bush(1.3, 3.2, fruit='red')
    bush(2.2, 3.4, .9, fruit='gold')


@building(4, age=3)
def town_centre_3():
    pad(4, 'stone')
    wall, roof = ROYAL[b.people]
    for x, y in ((.6, .6), (3.35, .6)):
        turret(x, y, 1.5, c=roof, wall=wall)
    L, R = keep(1.0, 1.0, 1.7, 1.6, 1.75, wall)
    L.banner(.7, 1.6, 'red', .3, .6).window(.25, 1.05, .22, .34).window(1.23, 1.05, .22, .34)
    R.window(.3, 1.05, .22, .34).window(1.05, 1.05, .22, .34)
    for f in box(1.4, 1.35, .9, .9, .75, 'white', 1.75):
        f.window(.17, .25, .2, .3).window(.55, .25, .2, .3)
    spire(1.4, 1.35, .9, 2.5, 1.15, roof, .14)
    flag(1.85, 1.8, dict(west=3.6, north=3.82, frontier=3.28).get(b.people, 3.3), .45, 'red')
    tree(3.0, 2.9, .6)
    keep(3.1, .9, .32, 2.3, .6, wall)
    turret(.6, 3.35, 1.2, c=roof, wall=wall)
    keep(.9, 3.1, 2.3, .32, .6, wall)
    L, R = keep(1.35, 3.0, 1.05, .55, .95, wall)
    L.arch(.22, 0, .6, .68, 'timber').arch(.28, 0, .48, .61, 'ink').disc(.52, .82, (.12, 'gold'), (.08, 'red'))
    turret(3.35, 3.35, 1.0, c=roof, wall=wall)


def storey(x, y, w, z, h, windows, roof):
    """White, with arched windows; what stands on it comes out of a skirt of tiles, or of a terrace."""
    for f in box(x, y, w, w, h, 'white', z):
        for i in range(windows):
            u = w * (i + .5) / windows - .1
            f.arch(u - .035, h * .2, .27, h * .6, 'timber').arch(u, h * .23, .2, h * .54, 'glass', .1)
        f.beam((0, h - .04), (w, h - .04), c='gold', w=6)
    if b.people == 'desert':
        box(x - .06, y - .06, w + .12, w + .12, .1, 'gold', z + h)
        box(x, y, w, w, .03, 'sand', z + h + .1)
    else:
        hip(x, y, w, w, z + h, w * .55, roof, .16, cap='gold')


@building(4, age=3)
def town_centre_4():
    """The last stage: a palace in three gilded storeys, with what its people are known for before it."""
    pad(4, 'stone')
    wall, roof = ROYAL[b.people]
    for x, y in ((.6, .6), (3.4, .6)):
        turret(x, y, 1.9, .36, roof, wall)
    L, R = keep(.95, .95, 1.9, 1.8, 1.3, wall)
    for f in (L, R):
        f.beam((.05, 1.15), (f.w - .05, 1.15), c='gold', w=5)
    R.window(.35, .6, .22, .34).window(1.15, .6, .22, .34)
    for x, y in ((1.15, 1.15), (2.65, 1.15)):
        turret(x, y, 2.3, .2, roof, wall)
    storey(1.3, 1.3, 1.2, 1.3, .95, 3, roof)
    turret(1.15, 2.55, 2.0, .2, roof, wall)
    storey(1.58, 1.58, .64, 2.4, .7, 2, roof)
    spire(1.58, 1.58, .64, 3.1, 1.35, roof, .14, 'gold')
    flag(1.9, 1.9, dict(west=4.4, north=4.6, frontier=3.9).get(b.people, 3.95), .4, 'gold')
    keep(3.1, .9, .34, 1.5, .7, wall)
    turret(.6, 3.4, 1.4, .36, roof, wall)
    keep(.9, 3.1, 1.5, .34, .7, wall)
    L, R = keep(1.15, 2.95, 1.05, .6, 1.1, wall)
    L.arch(.2, 0, .65, .76, 'gold').arch(.27, 0, .51, .69, 'ink').disc(.52, .93, (.13, 'gold'), (.09, 'red'))
    turret(2.5, 3.3, 1.0, .27, roof, wall)
    LANDMARKS[b.people]()


@building(2, age=1)
def house_1():
    pad(2)
    L, R = hall(.45, .35, 1.15, 1.05, .62, 'teal', .75, 'y', stack=.2)
    L.door(.42, .3, .48)
    R.window(.35, flowers=True)
    logs(.25, 1.6, .4, 2)
    bush(1.5, 1.6, .8, fruit='gold')


@building(2)
def house_2():
    pad(2)
    L, R = hall(.45, .4, 1.2, 1, stack=.25)
    L.door(.75).window(.24, shutters='teal', flowers=True)
    R.window(.35, flowers=True)
    fence((.2, 1.2), (.2, 1.8), (.9, 1.8))
    bush(.5, 1.65, .8, fruit='red')
    barrel(1.82, 1.0)


@building(2, age=3)
def house_3():
    pad(2, 'stone')
    L, R = box(.45, .4, 1.2, 1.05, .62, 'stone')
    L.stones().door(.75, .3, .48).window(.22, .14)
    R.stones().window(.4, .14)
    L, R = hall(.4, .35, 1.3, 1.15, .5, 'plum', .7, z=.62, stack=.2, dormers=(.75,), wall='white')
    L.window(.2, .1, .22, .27, flowers=True).window(.85, .1, .22, .27, flowers=True)
    R.window(.25, .1, .22, .27).window(.7, .1, .22, .27)
    bush(.4, 1.65, .8, fruit='cream')
    bush(1.75, 1.2, .7)


# ------------------------------------------------------------ what feeds and builds
@building(3)
def farm():
    pad(3)
    crops(.25, 1.75, 1.35, 1, 'hay', 4)
    crops(1.85, .3, .95, 1.2, 'leaf', 4)
    L, R = hall(.3, .35, 1.2, 1.05, .7, 'red', .75, wall='red')
    L.arch(.3, 0, .6, .62, 'cream').arch(.36, 0, .48, .55, 'timber', -.1).beam((.4, .05), (.8, .45), c='cream', w=3)
    R.window(.35, bars='cream')
    turn(1.66, .45, 0, [(.2, 0), (.2, 1)], 'cream')
    dome(1.66, .45, 1, .21, 'red')
    dummy(1.7, 1.62)
    crops(1.85, 1.8, .95, .95, '#FF9A3C', 3)


@building(3)
def lumber_mill():
    pad(3)
    pine(.4, .5, 1.1)
    pine(.9, .3, .9)
    logs(.3, 1.0, .9, 4)
    L, R = hall(1.5, .4, 1.15, .9, .7, 'green', .55, wall='wood')
    L.arch(.3, 0, .55, .55, 'ink')
    R.window(.3)
    for a in (1.1, 2.3):
        bar([(a, 2.05, 0), (a, 2.05, .3)], 'timber', 8)
    saw(1.7, 2.0, .38, .46)
    bar([(.9, 2.15, .3), (2.6, 2.15, .3)], 'timber', 14, .05)
    Wall((2.6, 2.65, .3), 'R', 1, 1).disc(.5, 0, (.11, 'straw'), (.05, 'wood'))
    for i in range(4):
        box(.35, 2.2, .3, .6, .06, 'straw', i * .08)


@building(3)
def quarry():
    pad(3, 'stone')
    for x, y, w, d, h in ((.25, .25, 1, .95, 1.2), (1.25, .25, .85, .7, .85), (2.1, .25, .6, .6, .45), (.25, 1.2, .8, .55, .8)):
        L, R = box(x, y, w, d, h, 'rock', r=8)
        for f in (L, R):
            for v in range(1, round(h / .2)):                       # cut in courses
                line([f.at(.04, v * .2), f.at(f.w - .04, v * .2)], tone('rock', f.lit(0) - .16), 1.6)
        shape([(x, y, h), (x + w, y, h), (x + w, y + d, h), (x, y + d, h)], down('grass', .05), 14)
    pine(.65, .6, .6)
    bush(1.65, .55, .7)
    rock(1.35, 1.3, 1.2)
    rock(2.75, .95, .8)
    crane(1.95, 1.4, 1.15 + .2 * b.era, 'cream')
    L, R = hall(.3, 1.85, .62, .6, .45, 'slate', .42)
    L.door(.16, .26, .38)
    for x, y, z in ((1.1, 2.2, 0), (1.46, 2.2, 0), (1.28, 2.2, .28)):
        box(x, y, .34, .34, .28, 'cream', z, 3)
    cart(2.05, 2.15, 'cream')
    rock(.95, 2.65, .5)


@building(3)
def warehouse():
    pad(3)
    L, R = hall(.5, .4, 1.5, 1.8, .85, 'rust', .8, 'y', wall='wood')
    L.rect(.33, 0, .84, .68, 'timber').rect(.38, 0, .36, .62, 'straw').rect(.76, 0, .36, .62, 'straw')
    for u in (.4, .78):
        L.beam((u, .04), (u + .32, .58), c='timber', w=3)
    crate(2.2, .8)
    crate(2.2, 1.2)
    crate(2.2, 1, .24)
    barrel(2.4, 1.75)
    barrel(2.65, 1.6)
    for a, b in ((.6, 2.5), (.8, 2.65), (.95, 2.5)):
        sack(a, b)
    crate(1.9, 2.4, s=.34)


@building(3)
def market():
    pad(3)
    L, R = hall(.35, .35, 1.3, .8, .62, 'rust', .5)
    for u in (.12, .7):
        L.arch(u, 0, .46, .5, 'timber').arch(u + .04, 0, .38, .45, 'ink')
    R.window(.28)
    stall(1.85, .45, 'teal', 'red')
    stall(.5, 1.75, 'red')
    stall(1.85, 1.7, 'gold', 'leaf')
    crate(1.45, 2.45)
    sack(2.0, 2.6)
    sack(1.8, 2.68, 'straw')


@building(3)
def harbour():
    """Stands in the sea, its back to the beach."""
    for x, r in ((.5, 18), (1.2, 26), (1.9, 26), (2.6, 22)):
        oval((x, 2.5, -.1), r, r * .36, tone('water', .35), ' opacity=".6"')
        bar([(x, 2.5, -.1), (x, 2.5, .3)], 'timber', 9)
    box(.2, .2, 2.6, 2.2, .2, 'wood')
    for i in range(1, 13):
        line([(.2 + i * .2, .2, .2), (.2 + i * .2, 2.4, .2)], tone('wood', -.2), 1.4)
    L, R = hall(.4, .35, 1.15, .85, .58, 'blue', .55, z=.2)
    L.door(.7, .28, .42).window(.18, .15)
    crane(1.75, 1.3, 1.3, 'straw')
    crate(.35, 1.6, .2)
    barrel(.8, 1.75, .2)
    barrel(1.02, 1.85, .2)
    crate(2.2, 2.0, .2, .22)
    boat(1.9, 3.1, 1.1)


# ------------------------------------------------------------ what defends
@building(3)
def barracks():
    pad(3)
    L, R = hall(.95, .4, 1.75, 1.15, .78, 'red', .65, wall='stone')
    L.door(.75, .38, .55).banner(.42, .62).banner(1.3, .62)
    crossed(R, .58, .42)
    t = tower(.68, 1.1, .4, 1.4, ROYAL[b.people][0])
    t.window(.5, .8, .2)
    t.banner(.75, .75)
    hat(.68, 1.1, 1.4, .52, .85, cover('red'))
    spears(.4, 2.2, 5)
    dummy(1.5, 2.3)
    dummy(2.1, 2.2)
    fence((.6, 2.75), (1.7, 2.75), h=.3)


@building(3)
def archery_range():
    pad(3, 'grass')
    tree(.45, .75, .8)
    fence((.9, .25), (2.75, .25), (2.75, .7), h=.42)
    for x in (1.05, 1.7, 2.35):
        shape([(x - .22, .7, 0), (x + .22, .7, 0), (x + .22, 2.75, 0), (x - .22, 2.75, 0)], tone('grass', .28), 6)
        target(x, .6, 1.5)
    L, R = hall(.25, 1.45, .55, 1.0, .6, 'green', .5, 'y')
    L.door(.13, .3, .46)
    R.disc(.5, .33, (.2, 'red'), (.14, 'cream'), (.07, 'red'))
    for x, y, z in ((1.0, 2.25, 0), (1.0, 2.5, 0), (1.0, 2.37, .2)):
        turn(x, y, z, [(.13, 0), (.15, .1), (.13, .2)], 'hay')
    spears(1.45, 2.6, 3)


@building(3)
def stable():
    pad(3)
    L, R = hall(.3, .35, 2.4, .95, .7, 'rust', .6)
    for u in (.2, .95, 1.7):
        L.arch(u, 0, .5, .6, 'timber').arch(u + .05, 0, .4, .55, 'ink').rect(u + .05, 0, .4, .25, 'wood')
    fence((.3, 1.7), (.3, 2.7), (1.5, 2.7), h=.3)
    horse(.9, 2.1, 1.15)
    horse(2.2, 2.1, 1.05, 'cream')


@building(2)
def watchtower():
    pad(2)
    wall, roof = ROYAL[b.people]
    t = tower(1, 1, .4, 1.3, ('wood', wall, 'white')[b.era - 1])
    t.door(.42).window(.7, .75, .2).banner(.3, 1.15, 'red')
    turn(1, 1, 1.22, [(.4, 0), (.58, .16), (.58, .24)], 'timber')
    oval((1, 1, 1.46), 36, 18, tone('wood', .1))
    for x, y in ((.68, .68), (1.32, .68), (.68, 1.32)):
        bar([(x, y, 1.46), (x, y, 2.2)], 'timber', 5)
    fire(1, 1.1, 1.46, 1)
    bar([(1.32, 1.32, 1.46), (1.32, 1.32, 2.2)], 'timber', 5)
    hat(1, 1, 2.22, .62, .75, cover(roof))
    crate(.35, 1.2)
    barrel(1.6, 1.35)


def rampart(x, y, h=.8):
    """One field of the city wall."""
    for f in box(x, y, 1.02, .45, h, 'stone', r=0):
        f.stones()
    battlements(x + .08, y, .84, .45, h)


@building(1)
def wall():
    rampart(0, .25)


def wooden_gate():
    stakes = lambda x, w: [bar([(x + i / 6, 1.45, 0), (x + i / 6, 1.45, .6 + i % 3 * .04)], 'wood', 9, i % 2 * .08) for i in range(round(w * 6))]
    stakes(.05, .75)
    for x in (.75, 2.05):
        for a, e in ((-.22, 1.2), (.22, 1.2), (-.22, 1.65), (.22, 1.65)):
            bar([(x + a, e, 0), (x + a, e, 1.35)], 'timber', 8)
        for f in box(x - .3, 1.12, .6, .6, .3, 'wood', .8):
            f.planks()
        spire(x - .26, 1.16, .52, 1.35, .6, 'straw')
    bar([(.9, 1.45, .98), (1.95, 1.45, .98)], 'timber', 10)
    L = Wall((.97, 1.5, 0), 'L', .84, .8)
    L.rect(0, 0, .84, .78, 'timber').rect(.03, 0, .37, .75, 'wood').rect(.44, 0, .37, .75, 'wood')
    L.beam((.05, .18), (.8, .18), c='iron', w=3).beam((.05, .56), (.8, .56), c='iron', w=3)
    stakes(2.3, .7)


@building(3)
def gate():
    shape([(1.2, .2, 0), (1.8, .2, 0), (1.8, 2.9, 0), (1.2, 2.9, 0)], tone('earth', .12), 20)
    if b.era == 1:
        return wooden_gate()
    rampart(0, 1.25)
    L, R = keep(.9, 1.2, 1.2, .6, 1.1)
    L.arch(.25, 0, .7, .82, 'timber').arch(.31, 0, .58, .75, 'ink')
    for i in range(1, 5):
        L.beam((.31 + i * .116, .35), (.31 + i * .116, .68), c='iron', w=3)
    L.beam((.33, .5), (.87, .5), c='iron', w=3)
    turret(.66, 1.5, 1.35, .32)
    rampart(2, 1.25)
    turret(2.34, 1.5, 1.35, .32)


@building(3)
def heroes_hall():
    pad(3, 'stone')
    turret(.72, .62, 1.65, .33, 'red', ROYAL[b.people][0])
    L, R = hall(.85, .6, 1.75, 1.3, .95, 'red', .9, wall='white')
    L.door(.67, .42, .66).banner(.24, .84, 'gold', .24, .55).banner(1.27, .84, 'gold', .24, .55)
    R.window(.2, .3).window(.82, .3)
    L.disc(.88, .86, (.17, 'gold'), (.12, 'red'))
    turret(.7, 2.02, 1.2, .3, 'red', ROYAL[b.people][0])
    for x in (1.25, 2.15):
        box(x, 2.3, .3, .3, .3, 'stone')
        oval((x + .15, 2.45, .36), 9, 9, ball('gold'))
    bush(2.65, 2.2, .8, fruit='gold')
    flag(2.68, .9, 0, 1.5, 'gold', 1.2)


@building(3)
def siege_workshop():
    pad(3)
    L, R = hall(.3, .3, 2.2, 1, .85, 'slate', .6, wall='wood')
    for u in (.2, 1.2):
        L.arch(u, 0, .78, .74, 'timber').arch(u + .06, 0, .66, .68, 'ink')
    R.window(.35)
    catapult(1.5, 1.75)
    logs(.3, 1.95, .45, 2)
    for x, y in ((2.55, 1.65), (2.68, 1.92), (2.5, 2.05)):
        rock(x, y, .5)


@building(2)
def coach_yard():
    pad(2)
    L, R = hall(.3, .3, 1.35, .62, .58, 'rust', .45)
    for u in (.1, .72):
        L.arch(u, 0, .52, .5, 'timber').arch(u + .04, 0, .44, .46, 'ink')
    cart(1.2, 1.2, 'straw')
    horse(.78, 1.5, .9, 'rust')
    sack(1.8, 1.02)


# ------------------------------------------------------------ what teaches, heals and makes
@building(3)
def college():
    pad(3, 'stone')
    L, R = hall(1.0, .4, 1.7, 1.2, .85, 'blue', .7, wall='white', dormers=(1.1,))
    L.door(.75, .4, .6).window(.35).window(1.3)
    R.window(.2, .25).window(.7, .25)
    t = tower(.75, 1.15, .47, 1.15, 'white')
    t.window(.4, .5, .22).window(.85, .5, .22)
    turn(.75, 1.15, 1.15, [(.53, 0), (.53, .1)], 'gold')
    dome(.75, 1.15, 1.25, .48, 'teal')
    bar([(.85, 1.35, 1.5), (.75, 1.95, 1.95)], 'gold', 10)
    bush(.7, 2.2, .9, fruit='cream')
    bush(2.65, 1.9, .9, fruit='cream')
    book(1.95, 2.4)


@building(3)
def hospital():
    pad(3, 'grass')
    tree(.5, .5, .9)
    L, R = hall(.5, .6, 2.0, 1.05, .75, 'teal', .6, wall='white')
    L.window(.15, flowers=True)
    R.window(.4, flowers=True)
    L, R = hall(1.1, 1.68, .95, .4, .74, 'teal', .58, 'y', wall='white', back=.33)
    L.door(.31, .33, .48).disc(.475, .87, (.25, 'teal'), (.2, 'white')).rect(.43, .74, .09, .26, 'leaf').rect(.345, .825, .26, .09, 'leaf')
    crops(.3, 2.05, .65, .65, 'plum', 2)
    crops(2.2, 2.05, .6, .6, 'leaf', 2)
    bush(.95, 2.45, .8, fruit='cream')
    bush(2.1, 2.6, .7, fruit='red')


@building(2)
def blacksmith():
    pad(2)
    L, R = hall(.4, .35, 1.25, 1, .75, 'slate', .55, wall='stone', stack=.2)
    L.arch(.18, 0, .74, .62, 'timber').arch(.24, 0, .62, .56, 'ink')
    fire(.95, 1.36, .14, 1)
    crossed(R, .5, .42)
    anvil(.5, 1.65, 1.15)
    barrel(1.1, 1.75)
    logs(1.45, 1.62, .35, 2)


@building(4)
def wonder():
    pad(4, 'grass')
    steps(.35, .35, 3.3, 3.3, 3, .12, 'stone')
    for x, y in ((.8, .8), (3.2, .8)):
        pine(x, y, .8)
    ring = sorted([(2 + 1.0 * math.cos(i * math.pi / 6 + .26), 2 + 1.0 * math.sin(i * math.pi / 6 + .26)) for i in range(12)], key=sum)
    turn(2, 2, .36, [(1.22, 0), (1.22, .1)], 'white')
    for x, y in ring[:5]:
        column(x, y, .46, 1)
    t = tower(2, 2, .7, 1, 'teal', .46)
    t.door(.9, .42, .72, 'gold')
    for x, y in ring[5:]:
        column(x, y, .46, 1)
    turn(2, 2, 1.44, [(1.18, 0), (1.18, .14)], 'white')
    turn(2, 2, 1.58, [(.95, 0), (.95, .14)], 'gold')
    if b.people == 'west':
        dome(2, 2, 1.72, .85, 'gold', .12)
    elif b.people == 'east':
        spire(1.2, 1.2, 1.6, 1.72, 1.2, 'gold')
    else:
        hat(2, 2, 1.72, 1, 1.15, 'gold')
    for i in range(4):
        box(1.6, 3.05 + i * .15, .8, .16, .34 - i * .1, 'red', r=1)
    for x, y in ((1.3, 3.3), (2.7, 3.3)):
        column(x, y, .24, .45, 'stone', .1)
        fire(x, y, .7, .9)


@building(4)
def lighthouse():
    """A white tower in three tiers; its fire is seen far out at sea."""
    pad(4, 'stone')
    steps(.4, .4, 3.2, 3.2, 2, .14, 'stone')
    pine(.85, .8, .7)
    L, R = box(1.05, 1.05, 1.9, 1.9, 1.1, 'white', .28)
    L.arch(.65, 0, .6, .8, 'gold').arch(.71, 0, .48, .74, 'timber').banner(.2, .95, 'red', .26, .6).banner(1.44, .95, 'red', .26, .6)
    R.window(.3, .45).window(.8, .45).window(1.3, .45)
    for x, y in ((1.1, 1.1), (2.9, 1.1), (1.1, 2.9), (2.9, 2.9)):
        turn(x, y, 1.38, [(.1, 0), (.1, .22)], 'white')
        oval((x, y, 1.66), 7, 7, ball('gold'))
    for f in box(1.4, 1.4, 1.2, 1.2, 1.25, 'white', 1.38):
        f.window(.22, .4, .24, .42).window(.74, .4, .24, .42)
    box(1.34, 1.34, 1.32, 1.32, .1, 'gold', 2.63)
    tower(2, 2, .42, .8, 'white', 2.73).window(.45, .25, .2, .34).window(.85, .25, .2, .34)
    turn(2, 2, 3.53, [(.5, 0), (.5, .1)], 'gold')
    for x, y in ((1.75, 1.75), (2.25, 1.75), (1.75, 2.25)):
        column(x, y, 3.63, .5, 'white', .05)
    fire(2, 2.05, 3.66, 1.35)
    column(2.25, 2.25, 3.63, .5, 'white', .05)
    hat(2, 2, 4.13, .46, .6, 'teal')
    bush(1.0, 3.35, .8, fruit='red')
    bush(3.3, 3.3, .8, fruit='cream')


@building(4)
def gardens():
    """Terraces full of trees and flowers, with water that runs down from step to step."""
    pad(4, 'stone')
    tiers = ((.45, 3.1, .62), (.85, 2.3, .62), (1.25, 1.5, .62))
    for i, (a, w, h) in enumerate(tiers):
        z = sum(t[2] for t in tiers[:i])
        L, R = box(a, a, w, w, h, 'sand', z)
        for f in (L, R):
            n = round(w / .62)
            for k in range(n):
                u = w * (k + .5) / n
                if f is R or abs(u - w / 2) > .3:
                    f.arch(u - .16, 0, .32, .42, 'rust', -.1)
            f.beam((0, h), (w, h), c='white', w=6)
        L.rect(w / 2 - .17, 0, .34, h, 'water').rect(w / 2 - .05, 0, .07, h, tone('water', .5))
        top, rim = z + h, w / 2 + a
        shape([(a + .1, a + .1, top), (a + w - .1, a + .1, top), (a + w - .1, a + w - .1, top), (a + .1, a + w - .1, top)], down('grass', .05), 4)
        if i < 2:
            edge = a + w - .2
            shape([(rim - .17, edge - .2, top), (rim + .17, edge - .2, top), (rim + .17, a + w, top), (rim - .17, a + w, top)], down('water', .1), 1)
            for k in range(5 - i):
                u = a + .25 + k * (w - .5) / (4 - i)
                X, Y = px((edge, u, top))
                for x, y in ((edge, u), (u, edge)):
                    if abs(x - rim) > .3 or y != edge:
                        X, Y = px((x, y, top))
                        for dx, dy, r in ((-8, 4, 8), (8, 4, 8), (0, 9, 9)):
                            oval((X + dx, Y - dy), r, r * .85, ball(('leaf', 'pine')[k % 2]))
                        for dx, dy in ((-6, 8), (4, 13), (8, 6)):
                            oval((X + dx, Y - dy), 2.6, 2.6, ball(('red', 'gold', 'cream')[(k + i) % 3]))
    for x, y in ((1.5, 1.5), (2.5, 1.5), (1.5, 2.5)):
        column(x, y, 1.86, .62, 'white')
    column(2.5, 2.5, 1.86, .62, 'white')
    spire(1.42, 1.42, 1.16, 2.48, .8, 'plum')
    oval((2, 3.72, 0), 34, 12, tone('water', .15))
    oval((2, 3.72, 0), 26, 8, tone('water', .4))


# ------------------------------------------------------------ what is found in the city
def fruit_trees(ripe):
    pad(2, 'grass')
    for x, y in ((.5, .6), (1.1, .4), (1.5, .9), (.7, 1.2), (1.3, 1.4)):
        tree(x, y, .72, '#86BE3C' if ripe else '#9FB25A')
        if ripe:
            for p in spots(x, y, -12, -26, 3, -34, 12, -24, -3, -22, 8, -40):
                oval(p, 3.2, 3.2, ball('red'))
    if not ripe:
        crate(.95, 1.7)


@building(2)
def grove():
    fruit_trees(True)


@building(2)
def grove_bare():
    fruit_trees(False)


def gold_rocks(rich):
    pad(2, 'stone')
    for x, y, s in ((.6, .55, 1.5), (1.2, .5, 1.3), (.5, 1.1, 1.2), (1.35, 1.05, 1)):
        rock(x, y, s if rich else s * .62)
        if rich:
            for p in spots(x, y, *(v * s for v in (-7, -10, 2, -15, 6, -5))):
                oval(p, 3.6 * s, 3 * s, ball('gold'))
    cart(1.0, 1.45, 'gold' if rich else 'rock')


@building(2)
def gold_mine():
    gold_rocks(True)


@building(2)
def gold_mine_bare():
    gold_rocks(False)


@building(1)
def statue():
    """The hero on the square."""
    steps(.05, .05, .9, .9, 2, .12, 'stone')
    box(.28, .28, .44, .44, .4, 'stone', .24)
    b.art.defs.append('<filter id="gilt"><feColorMatrix values=".5 .6 .1 0 .04 .34 .46 .08 0 0 .06 .12 .06 0 0 0 0 0 1 0"/></filter>')
    b.art.body.append('<g filter="url(#gilt)">')
    person('sw', 0, 'cream', 'helm', spear, *px((.5, .5, .64)), 1)
    b.art.body.append('</g>')


# ------------------------------------------------------------ a building grows
def site(n, stage):
    """A plot of n fields while something is built on it: the ground is dug, walls rise, the roof is laid."""
    w, d, m = .85 * n - .5, .85 * n - .65, .85 * n - .02             # the house's width and depth; the far pegs
    pad(n)
    if stage == 1:
        shape([(.4, .4, 0), (w + .4, .4, 0), (w + .4, d + .45, 0), (.4, d + .45, 0)], tone('rust', -.3), 6)
        shape([(.47, .52, 0), (w + .4, .52, 0), (w + .4, d + .45, 0), (.47, d + .45, 0)], tone('rust', -.05), 6)
        for i in range(round(w / .3)):
            box(.5 + i * .27, .5, .25, .2, .16, 'stone', r=3)
        for i in range(round(d / .45)):
            box(.5, .72 + i * .27, .2, .25, .16, 'stone', r=3)
        pegs = [(.3, .3), (m + .04, .3), (m + .04, m - .06), (.3, m - .06)]
        for x, y in pegs:
            bar([(x, y, 0), (x, y, .3)], 'wood', 5)
        line([(x, y, .24) for x, y in pegs + pegs[:1]], 'cream', 2)
        for i in range(n - 1):
            oval((1.2 + i * .55, 1.2 + i * .2, .05), 17, 10, ball('rust'))
        bar([(1.1, 1.3, .1), (1.3, 1.1, .75)], 'wood', 4)
        for i in range(3):
            box(.55, m + .02, .6, .16, .05, 'straw', i * .06)
    elif stage == 2:
        L, R = box(.4, .4, w + .05, d, .42, 'stone')
        L.stones(n=.8).arch(w * .62, 0, .3, .42, 'ink')
        R.stones(n=.8)
        shape([(.5, .5, .42), (w + .35, .5, .42), (w + .35, d + .3, .42), (.5, d + .3, .42)], down('dark', .05), 2)
        for x, y in (.45, .45), (w + .4, .45), (.45, d + .35), (w + .4, d + .35):
            bar([(x, y, .4), (x, y, 1.1)], 'timber', 6)
        bar([(.4, .45, 1.07), (w + .45, .45, 1.07)], 'timber', 6)
        bar([(.45, .45, 1.07), (.45, d + .4, 1.07)], 'timber', 6)
        for i in range(4):
            box(.7 + i * .2, .42, .19, .12, .17, 'brick', .42 + (i < 2) * .17)
        scaffold(.4, d + .6, w * .66, .75)
        if n > 2:
            crane(w + .1, d - .1, 1.5 + .2 * (n - 3), 'stone')
        for x in (w + .3, w + .48):
            bar([(x, d + .75, 0), (x, d + .5, .9)], 'straw', 4)
        for i in range(3):
            bar([(w + .3, d + .7 - i * .05, .15 + i * .2), (w + .48, d + .7 - i * .05, .15 + i * .2)], 'straw', 3)
        cart(w * .8, d + .72, 'brick')
    else:
        y, top = d + .4, 1.1 + .2 * n                               # the front wall, the ridge
        box(.35, .35, w + .15, d + .1, .1, 'stone')
        L, R = box(.4, .4, w + .05, d, .72, 'plaster', .1)
        L.frame().arch(w * .62, 0, .3, .5, 'ink').rect(.25, .22, .26, .3, 'ink')
        R.frame().rect(d * .38, .22, .26, .3, 'ink')
        shape([(.5, .5, .82), (w + .35, .5, .82), (w + .35, d + .3, .82), (.5, d + .3, .82)], down('dark', .08), 2)
        ribs, ridge = round(w / .24), .4 + d / 2
        for i in range(ribs + 1):
            x = .42 + i * w / ribs
            bar([(x, .35, .78), (x, ridge, top), (x, y + .1, .74)], 'straw', 5)
        up = .74 + (top - .74) * .52                                # so far the tiles reach
        half = y + .1 - (y + .1 - ridge) * .52
        slope((.32, y + .1, .74), (.4 + w * .6, y + .1, .74), (.4 + w * .6, half, up), (.32, half, up), 'red')
        bar([(.35, ridge, top), (w + .5, ridge, top)], 'wood', 6)
        scaffold(.4, d + .68, w, .62)
        flag(w + .45, ridge, top, .4, 'gold', .7)


for width in (2, 3, 4):
    for stage in (1, 2, 3):
        building(width)(lambda n=width, s=stage: site(n, s), 'site-%d-%d' % (width, stage))

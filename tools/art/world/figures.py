"""The little people and animals of Cairnhold, 48 pixels high, one SVG each."""

import buildings as b
from buildings import across, ball, down, line, oval, shape, tone

SKIN, FACINGS = '#F5BE8E', ('s', 'sw', 'w', 'nw', 'n')      # the other three are these, mirrored


def person(facing='s', step=0, c='teal', hat='straw', tool=None, x=0, y=0, s=1, skin=SKIN, flip=1):
    """Feet at x, y in pixels; step is -1, 0 or 1 for the leg in front; flip=-1 looks to the right."""
    side = {'s': 0, 'sw': .55, 'w': 1, 'nw': .55, 'n': 0}[facing]     # how far the body is turned to the left
    back = facing in ('nw', 'n')
    P = lambda *q: [(x + u * s * flip, y + v * s) for u, v in zip(q[::2], q[1::2])]
    oval((x + 3 * s, y + .5 * s), 11 * s, 4 * s, 'night', ' opacity=".25"')
    wide = 4.2 - side * 2.2
    for leg in (-1, 1):
        ahead = leg * step
        foot = leg * wide - ahead * 4.5 * side
        up = ahead * 2.2 * (1 - side * .6) * (-1 if back else 1)
        line(P(leg * wide * .8, -11, foot, -3 + min(up, 1)), tone('dark', .1 - .12 * (leg > 0)), 5.5 * s)
        line(P(foot, -2 + min(up, 1), foot - 2.2 * side, -2 + min(up, 1)), 'dark', 5 * s)

    def arm(leg):
        swing = -leg * step * 4.5
        hand = (leg * (8.5 - 4 * side) - swing * side - 1.5 * side, -12.5 - abs(swing) * .3)
        line(P(leg * (6.5 - 3.5 * side), -21, *hand), tone(c, -.12 - .12 * (leg > 0)), 5 * s)
        oval(P(*hand)[0], 2.5 * s, 2.5 * s, tone(skin, -.05))
        return hand
    far, near = (1, -1) if not back else (-1, 1)
    arm(far)
    w = 8 - 1.6 * side
    shape(P(-w + 1, -25, w - 1, -25, w + 1.5, -8, -w - 1.5, -8), across(c, .02), 4 * s)
    line(P(-w - .5, -13, w + .5, -13), tone('dark', .1), 2.4 * s)
    hand = arm(near)
    if tool:
        tool(P, hand, s)
    oval(P(-1.5 * side, -32)[0], 8.8 * s, 8.6 * s, ball(skin))
    if back:
        shape(P(-9.5 - side, -35, 8, -35, 8.5, -26, 3, -23.5, -6 + 3 * side, -24.5), across('timber', .05), 4 * s)
    else:
        for eye in ((-3.4, 3.4) if side < .3 else (-5.6, .6) if side < .8 else (-6,)):
            oval(P(eye, -30)[0], 1.2 * s, 1.7 * s, 'ink')
        oval(P(-7.2 * side, -27.6)[0], 1.7 * s, 1.2 * s, tone(skin, -.14))
    if hat == 'helm':
        shape(P(-10 - side, -33, -8 - side, -42, 0 - side, -45, 8 - side, -42, 9 - side, -33, 0 - side, -35 + 4 * back), across('iron', .42), 4 * s)
        line(P(-side, -44.5, 3 - side, -47, 8, -44), 'red', 3.6 * s)
    elif hat == 'hair':
        shape(P(-10 - side, -33 + 5 * back, -8, -41, 0, -43, 8, -41, 9.5, -28, 6, -33 + 6 * back, -4, -37 + 10 * back), across('timber', .05), 4 * s)
    else:
        oval(P(-1.5 * side, -36.6)[0], 12.5 * s, 4.4 * s, tone(hat, -.2))
        oval(P(-1.5 * side, -37.4)[0], 12.5 * s, 4 * s, across(hat, .05))
        shape(P(-7 - side, -37.5, -5 - side, -45, 4 - side, -45.5, 6 - side, -37.5), across(hat, .1), 4 * s)
        line(P(-6.4 - side, -38.8, 5.4 - side, -38.8), c, 2.2 * s)


def pick(P, hand, s):
    u, v = hand
    line(P(u + 4, v + 6, u - 5, v - 12), 'wood', 2.4 * s)
    line(P(u - 11, v - 9, u - 5, v - 13, u + 1.5, v - 13.5), tone('iron', .3), 3 * s)


def spear(P, hand, s):
    u, v = hand
    line(P(u, v + 11, u, v - 26), 'wood', 2.4 * s)
    shape(P(u - 3, v - 25, u, v - 34, u + 3, v - 25), tone('iron', .5), s)
    shape(P(u + 7, v - 8, u + 19, v - 8, u + 18, v + 3, u + 13, v + 8, u + 8, v + 3), 'gold', 3 * s)
    shape(P(u + 8.5, v - 6.5, u + 17.5, v - 6.5, u + 16.5, v + 2, u + 13, v + 5.5, u + 9.5, v + 2), down('red'), 3 * s)


def sheep(x=0, y=0, s=1, flip=1):
    P = lambda *q: [(x + u * s * flip, y + v * s) for u, v in zip(q[::2], q[1::2])]
    oval((x + 3 * s, y), 17 * s, 5 * s, 'night', ' opacity=".25"')
    for u in (-8, -3, 5, 10):
        line(P(u, -9, u, -2), tone('ink', .12), 3.4 * s)
    for u, v, r in ((9, -12, 7), (-7, -12, 7), (1, -11, 8), (7, -19, 7.5), (-5, -19, 7.5), (1, -21, 7)):
        oval(P(u, v)[0], r * s, r * .92 * s, ball(tone('white', -.03)))
    shape(P(-19, -22, -11, -24, -8, -16, -13, -10, -19, -12), ball('#6B4A52'), 4 * s)
    line(P(-10, -22, -6, -20), '#6B4A52', 3.4 * s)
    oval(P(-11.5, -24)[0], 4.5 * s, 3.8 * s, ball('white'))
    oval(P(-15.5, -17.5)[0], 2 * s, 2.2 * s, 'white')
    oval(P(-16, -17.3)[0], 1.1 * s, 1.4 * s, 'ink')

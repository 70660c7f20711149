"""Cairnhold drawing language: storybook buildings as isometric SVG, one file each.

x runs down to the right, y down to the left, both in fields; z runs up.
Describe a building from the back to the front: what comes later covers what came before.
"""
import math
import os
import pathlib
import random
import re

# ------------------------------------------------------------ space, colour and light
FX, FY, FZ = 49, 25, 60            # a field is 98 x 50; one unit up is 60
SUN = (-.70, .30, .65)             # the way to the light: upper left
PAL = dict(
    plaster='#FDEBC8', white='#FFF8E8', sand='#F3D097', brick='#DB8A5C', stone='#D3C5AC', rock='#C2AE92',
    wood='#C4834A', timber='#8F5731', dark='#5B3B24', red='#E8553A', blue='#3E8FD0', teal='#2BA79B',
    green='#7DB63F', straw='#EFC057', slate='#7488AA', plum='#9B62AE', gold='#F7BE3B', rust='#D0743B',
    leaf='#72B53A', pine='#3E935C', earth='#DFC088', grass='#8FC04B', water='#3DB6BF', glass='#FFDC7C',
    cream='#FFF3D6', iron='#75707E', hay='#F4CD58', night='#3A1E4A', ember='#FF9A3C', ink='#3B2430', turf='#4F9448')

def px(p):
    """Where a place is seen; a pair is in pixels already."""
    x, y = p if len(p) == 2 else ((p[0] - p[1]) * FX, (p[0] + p[1]) * FY - p[2] * FZ)
    art.top = min(art.top, y)
    return x, y

def tone(c, k):
    """k > 0 leads to warm light, k < 0 to plum shade (leaves: to blue green), so that nothing turns grey."""
    c = PAL.get(c, c)
    c = [int(c[i:i + 2], 16) for i in (1, 3, 5)]
    dark = (.1, .36, .5) if c[1] == max(c) else (.4, .2, .25)
    light = (215, 228, 255) if c[2] == max(c) else (255, 236, 160)
    to = [v * m for v, m in zip(c, dark)] if k < 0 else light
    return '#%02X%02X%02X' % tuple(int(v + (t - v) * min(abs(k), 1)) for v, t in zip(c, to))

def lit(n):
    """The tone of a surface, by its normal."""
    d = sum(a * b for a, b in zip(n, SUN)) / math.hypot(*n) - .3
    return d * (.55 if d > 0 else .34)

class Art:
    """One drawing: gradients, ground shadows, and shapes from back to front."""

    def __init__(self, name=''):
        self.defs, self.shade, self.body, self.ids, self.floor, self.top = [], [], [], {}, 0, 0
        self.moving = None         # a list takes what the game moves by itself, and then that isn't drawn
        random.seed(name)

    def fade(self, kind, attrs, c, *stops):
        key = kind, attrs, PAL.get(c, c), stops
        if key not in self.ids:
            self.ids[key] = 'g%d' % len(self.ids)
            inner = ''.join('<stop offset="%g" stop-color="%s"/>' % (o, tone(c, k)) for o, k in stops)
            self.defs.append('<%sGradient id="%s" %s>%s</%sGradient>' % (kind, self.ids[key], attrs, inner, kind))
        return 'url(#%s)' % self.ids[key]

art = Art()

def down(c, k=0):                  # paint for flat faces
    return art.fade('linear', 'x2="0" y2="1"', tone(c, round(k, 2)), (0, .08), (1, -.1))

def across(c, k=0):                # paint for round bodies
    return art.fade('linear', 'x2="1" y2="0"', c, (0, k + .06), (.25, k + .25), (.55, k - .04), (1, k - .4))

def ball(c):                       # paint for leaves, fruit, heads
    return art.fade('radial', 'cx=".36" cy=".28" r=".78"', c, (0, .42), (.45, .04), (1, -.36))

def shape(pts, paint, r=1.5, more=''):
    """A closed shape with corners rounded by r; a big r makes a blob."""
    q, d = [px(p) for p in pts], ''
    for i, p in enumerate(q):
        ends = []
        for o in (q[i - 1], q[(i + 1) % len(q)]):
            k = min(r / (math.dist(p, o) or 1), .5)
            ends.append((p[0] + (o[0] - p[0]) * k, p[1] + (o[1] - p[1]) * k))
        d += '%s%.1f %.1fQ%.1f %.1f %.1f %.1f' % (('L' if i else 'M',) + ends[0] + tuple(p) + ends[1])
    if paint:
        art.body.append('<path d="%sZ" fill="%s"%s/>' % (d, PAL.get(paint, paint), more))
    return d + 'Z'

def line(pts, c, w=2, more=''):
    d = 'M' + 'L'.join('%.1f %.1f' % px(p) for p in pts)
    art.body.append('<path d="%s" fill="none" stroke="%s" stroke-width="%g" stroke-linecap="round" '
                    'stroke-linejoin="round"%s/>' % (d, PAL.get(c, c), w, more))

def bar(pts, c, w=5, k=0):
    """A rounded beam with light on its upper edge."""
    line(pts, tone(c, k - .12), w)
    line([(x, y, z + .015) for x, y, z in pts], tone(c, k + .18), w * .45)

def oval(p, a, b, paint, more=''):
    art.body.append('<ellipse cx="%.1f" cy="%.1f" rx="%.1f" ry="%.1f" fill="%s"%s/>'
                    % (px(p) + (a, b, PAL.get(paint, paint), more)))

def cast(pts):
    """The ground shadow of a solid: the hull of its points, thrown to the right."""
    if not art.shade:
        art.floor = len(art.body)  # what was drawn before the first solid lies under the shadows
    q, hull = sorted({px((x + z * .42, y - z * .17, 0)) for x, y, z in pts}), []
    for run in (q, q[::-1]):
        part = []
        for p in run:
            while len(part) > 1 and ((part[-1][0] - part[-2][0]) * (p[1] - part[-2][1])
                                     <= (part[-1][1] - part[-2][1]) * (p[0] - part[-2][0])):
                part.pop()
            part.append(p)
        hull += part[:-1]
    art.shade.append(shape(hull, None, 6))

# ------------------------------------------------------------ walls
class Wall:
    """An upright face. u runs right as seen and v up, in fields from its lower left corner."""

    def __init__(self, o, side, w, h):
        self.o, self.side, self.w, self.h = o, side, w, h

    def lit(self, u):
        return lit((0, 1, 0) if self.side == 'L' else (1, 0, 0))

    def at(self, u, v, out=0):
        x, y, z = self.o
        return (x + u, y + out, z + v) if self.side == 'L' else (x + out, y - u, z + v)

    def rect(self, u, v, w, h, c, r=1.5, out=0, k=0):
        shape([self.at(u, v, out), self.at(u + w, v, out), self.at(u + w, v + h, out), self.at(u, v + h, out)],
              down(c, self.lit(u + w / 2) + k), r)
        return self

    def arch(self, u, v, w, h, c, k=0):
        a = [i * math.pi / 8 for i in range(9)]
        shape([self.at(u, v)] + [self.at(u + w / 2 * (1 - math.cos(i)), v + h - w / 2 * (1 - math.sin(i))) for i in a]
              + [self.at(u + w, v)], down(c, self.lit(u + w / 2) + k), 1)
        return self

    def disc(self, u, v, *rings, out=0):
        """Rings of (radius, colour), the outer one first."""
        for r, c in rings:
            shape([self.at(u + r * math.cos(i * math.pi / 8), v + r * math.sin(i * math.pi / 8) * .95, out) for i in range(16)],
                  down(c, self.lit(u)), 9)
        return self

    def stones(self, c='stone', v=0, top=None, n=.45):
        """Some blocks stand out; the eye adds the others."""
        while v < (top or self.h) - .1:
            u = random.uniform(-.15, 0)
            while u < self.w:
                w = random.uniform(.16, .26)
                a, b = max(u, 0) + .012, min(u + w, self.w) - .012
                if b - a > .06 and random.random() < n:
                    self.rect(a, v + .012, b - a, .105, c, 2.5, k=random.choice((-.1, .12, .2)))
                u += w
            v += .13
        return self

    def planks(self, c='wood', step=.14):
        for i in range(1, round(self.w / step)):
            line([self.at(i * step, 0), self.at(i * step, self.h)], tone(c, self.lit(0) - .25), 1.3)
        return self

    def beam(self, *uv, c='timber', w=5):
        bar([self.at(u, v) for u, v in uv], c, w, self.lit(0))
        return self

    def frame(self, c='timber', brace=True):
        w, h = self.w, self.h
        if brace:
            self.beam((.03, h * .45), (.2, h), c=c, w=3.5).beam((w - .03, h * .45), (w - .2, h), c=c, w=3.5)
        return self.beam((.03, .02), (.03, h), c=c).beam((w - .03, .02), (w - .03, h), c=c)

    def door(self, u, w=.3, h=.5, c='wood'):
        self.arch(u - .05, 0, w + .1, h + .06, 'timber', .06).arch(u, 0, w, h, c, -.05)
        for i in (1, 2):
            line([self.at(u + w * i / 3, .02), self.at(u + w * i / 3, h - .07)], tone(c, self.lit(u) - .35), 1.2)
        oval(self.at(u + w * .82, h * .42), 1.8, 1.8, 'gold')
        shape([self.at(u - .06, .03), self.at(u + w + .06, .03), self.at(u + w + .06, .03, .16), self.at(u - .06, .03, .16)],
              tone('stone', .25))
        return self.rect(u - .06, -.07, w + .12, .1, 'stone', 2, .16)

    def window(self, u, v=.22, w=.26, h=.3, shutters=None, flowers=False, c='glass', bars='timber'):
        for a in (u - w * .56, u + w * 1.06) if shutters else ():
            self.rect(a, v, w * .5, h, shutters, 2, .02)
        self.rect(u - .035, v - .03, w + .07, h + .06, bars, 2, .02).rect(u, v, w, h, c, 1.5, k=.15 - self.lit(u) * .6)
        line([self.at(u + w / 2, v), self.at(u + w / 2, v + h)], tone(bars, self.lit(u)), 2)
        line([self.at(u, v + h * .55), self.at(u + w, v + h * .55)], tone(bars, self.lit(u)), 2)
        if flowers:
            self.rect(u - .05, v - .12, w + .1, .09, 'wood', 2, .06)
            for i in range(9):
                c = 'leaf' if i < 5 else random.choice(('#FF6F61', '#FFD34F', '#FF9EC0'))
                oval(self.at(u + w * (i / 4 if i < 5 else (i - 4.5) / 4), v - (.01, -.03)[i > 4], .07), 3.2, 3, ball(c))
        return self

    def banner(self, u, v, c='red', w=.2, h=.45, mark='gold'):
        """Hangs down from v."""
        shape([self.at(u, v, .04), self.at(u + w, v, .04), self.at(u + w, v - h, .04), self.at(u + w / 2, v - h + .1, .04),
               self.at(u, v - h, .04)], down(c, self.lit(u) + .1), 1)
        oval(self.at(u + w / 2, v - h * .4, .04), 3.4, 4, mark)
        return self.beam((u - .04, v), (u + w + .04, v), c='gold', w=3)

class Round(Wall):
    """The front half of a round wall; u runs from its left edge to w at its right edge."""

    def __init__(self, x, y, z, r, h):
        self.o, self.r, self.w, self.h = (x, y, z), r, math.pi * r, h

    def lit(self, u):
        a = u / self.r
        return .12 + .1 * math.sin(a * 1.6) - .42 * (a / math.pi) ** 1.5

    def at(self, u, v, out=0):
        a, r = math.pi - u / self.r, (self.r + out) * .707
        c, s = math.cos(a) * r, math.sin(a) * r
        return self.o[0] + c + s, self.o[1] - c + s, self.o[2] + v

def box(x, y, w, d, h, c='plaster', z=0, r=1.5):
    """A block; returns its left and right wall."""
    X, Y, Z = x + w, y + d, z + h
    cast([(a, b, e) for a in (x, X) for b in (y, Y) for e in (z, Z)])
    shape([(x, y, Z), (X, y, Z), (X, Y, Z), (x, Y, Z)], down(c, lit((0, 0, 1))), r)
    return Wall((x, Y, z), 'L', w, h).rect(0, 0, w, h, c, r), Wall((X, Y, z), 'R', d, h).rect(0, 0, d, h, c, r)

def turn(x, y, z, rings, c, k=0):
    """A body from the potter's wheel: rings of (radius, height), from the bottom up."""
    cast([(x + r * math.cos(a), y + r * math.sin(a), z + h) for r, h in rings for a in range(0, 7)])
    for (r, h), (R, H) in zip(rings, rings[1:]):
        (a, b), (A, B) = px((x, y, z + h)), px((x, y, z + H))
        art.body.append('<path d="M%.1f %.1fA%.1f %.1f 0 0 0 %.1f %.1fL%.1f %.1fA%.1f %.1f 0 0 0 %.1f %.1fZ" fill="%s"/>' % (
            a - r * 69, b, r * 69, r * 35, a + r * 69, b, A + R * 69, B, R * 69 + .1, R * 35 + .1, A - R * 69, B,
            across(c, round(k + max(-.1, min(.2, (r - R) / (abs(H - h) + .01) * .1)), 2))))
    return Round(x, y, z, rings[0][0], rings[-1][1])

def tower(x, y, r, h, c='stone', z=0):
    t = turn(x, y, z, [(r, 0), (r, h)], c)
    oval((x, y, z + h), r * 69, r * 35, tone(c, .2))
    return t.planks(c) if c == 'wood' else t.stones(c)

def battlements(x, y, w, d, z, c='stone', s=.17):
    """Merlons around the top of a block, far ones first."""
    n, m = max(1, round(w / s / 2)), max(1, round(d / s / 2))
    spots = {(x + (w - s) * i / n, b) for i in range(n + 1) for b in (y, y + d - s)} \
        | {(a, y + (d - s) * i / m) for i in range(m + 1) for a in (x, x + w - s)}
    for a, b in sorted(spots, key=sum):
        box(a, b, s, s, .15, c, z, 2)

# ------------------------------------------------------------ roofs
def tiles(P, c, k, n, m, fill=None):
    """Rows of tiles on a surface P(s, t): s to the right, t upwards."""
    shape([P(i / 8, 0) for i in range(9)] + [P(1, i / 6) for i in range(1, 7)] + [P(1 - i / 8, 1) for i in range(1, 9)]
          + [P(0, 1 - i / 6) for i in range(1, 6)], fill or down(c, k), 1.5)
    if c in ('straw', 'turf'):
        for kk in (-.22, .3, -.1):
            reeds = [(random.random(), random.random() * .9) for i in range(n * m)]
            art.body.append('<path d="%s" stroke="%s" stroke-width="1.5" stroke-linecap="round"/>' % (
                ''.join('M%.1f %.1fL%.1f %.1f' % (px(P(a, b)) + px(P(a, b + .1))) for a, b in reeds), tone(c, k + kk)))
        n = 0
    for i in range(n * m // 9):
        a, b = random.randrange(m) / m, random.randrange(n) / n
        shape([P(a + u / m, b + v / n) for u, v in ((0, .1), (.5, -.15), (1, .1), (1, .95), (0, .95))],
              tone(c, k + random.choice((-.09, .08))), 1)
    for i in range(n):
        t, off = i / n, (i % 2) / 2
        for dt, kk, w in ((.17 / n, .2, 1.6), (0, -.3, 1.8)):
            d = ''
            for j in range(m + 1):
                a, b = max(0, (j - off) / m), min(1, (j + 1 - off) / m)
                if a < b:
                    p, q, e = (px(P(u, t + dt - v)) for u, v in ((a, 0), (b, 0), ((a + b) / 2, .5 / n)))
                    d += ('' if d else 'M%.1f %.1f' % p) + 'Q%.1f %.1f %.1f %.1f' % (e + q)
            art.body.append('<path d="%s" fill="none" stroke="%s" stroke-width="%g"/>' % (d, tone(c, k + kk), w))

def slope(a, b, c, d, col, sag=.06, size=.17):
    """A tiled roof side with eave a-b and ridge d-c; it hangs a little, as old roofs do."""
    def P(s, t):
        x, y, z = (p + (q - p) * s + (w + (v - w) * s - p - (q - p) * s) * t for p, q, v, w in zip(a, b, c, d))
        return x, y, z - sag * 4 * t * (1 - t) - .12 * s * (1 - s) * t
    n = (0, d[2] - a[2], abs(a[1] - d[1])) if abs(a[1] - b[1]) < .01 else (d[2] - a[2], 0, abs(a[0] - d[0]))
    tiles(P, col, lit(n), max(2, round(math.dist(a, d) / size)), max(2, round(math.dist(a, b) / size)))
    line([P(i / 6, 0) for i in range(7)], tone(col, lit(n) - .25), 4)
    return P

def gable(x, y, w, d, z, h, c='red', wall='plaster', axis='x', o=.1, trim='timber', cap=None, back=0):
    """A gable roof on the walls x, y, w, d; the ridge runs along the axis, o is the overhang.
    A wing's ridge runs back into the house behind it."""
    if axis == 'y':
        x, y, w, d = y, x, d, w
    T = (lambda a, b, e: (a, b, e)) if axis == 'x' else (lambda a, b, e: (b, a, e))
    X, Y, m, drop = x + w, y + d, y + d / 2, o * 2 * h / d
    k, low = lit(T(1, 0, 0)), z - drop - o * .4
    cast([T(a, b, e) for a in (x - o, X + o) for b, e in ((y, z), (Y, z), (m, z + h))])
    shape([T(X, y, z), T(X, Y, z), T(X, m, z + h)], down(wall, k), 1)
    bar([T(X, y + .03, z), T(X, Y - .03, z)], trim, 4.5, k)
    bar([T(X, m, z), T(X, m, z + h)], trim, 4.5, k)
    line([T(X, Y, z - .03), T(X, m, z + h - .1), T(X, y, z - .03)], 'night', 9, ' opacity=".2"')
    shape([T(x, Y, low - .1), T(X, Y, low - .1), T(X, Y, z), T(x, Y, z)], 'night', 0, ' opacity=".2"')
    P = slope(T(x - o, Y + o, z - drop), T(X + o, Y + o, z - drop), T(X + o, m, z + h), T(x - o - back, m, z + h), c)
    line([P(0, i / 6) for i in range(7)], tone(c, .1), 3)
    bar([P(1, i / 6) for i in range(7)] + [T(X + o, y - o * .4, z - drop * .4)], trim, 7, k + .15)
    bar([P(i / 6, 1) for i in range(7)], cap or c, 7)

def dormer(x, y, z, g, c='red', wall='plaster', w=.38, a=.2, b=.2):
    """A little window house on a left roof side that climbs by g; x, y, z is the middle of its foot."""
    X, o = x + w / 2, .05
    shape([(X, y, z), (X, y, z + a), (X, y - a / g, z + a)], tone(wall, -.35), 0)
    shape([(x - w / 2, y, z), (X, y, z), (X, y, z + a), (x, y, z + a + b), (x - w / 2, y, z + a)], down(wall, .03), 1)
    Wall((x - w / 2, y, z), 'L', w, a).window(w * .28, .05, w * .44, .2)
    shape([(X + o, y + o, z + a - o), (x, y + o, z + a + b), (x, y - (a + b) / g, z + a + b), (X + o, y - a / g, z + a - o)], down(c, -.2))
    bar([(x - w / 2 - o, y + o, z + a - o), (x, y + o, z + a + b), (X + o, y + o, z + a - o)], c, 5, .1)
    bar([(x, y + o, z + a + b), (x, y - (a + b) / g, z + a + b)], c, 5)

def hip(x, y, w, d, z, h, c='red', o=.12, sag=.08, r=None, cap=None):
    """A roof that falls to all sides; r is the length of its ridge."""
    r = max(0, w - d) if r is None else r
    X, Y, m, a = x + w + o, y + d + o, y + d / 2, x + (w - r) / 2
    e, low = z - .06, z - .22
    cast([(i, j, z) for i in (x - o, X) for j in (y - o, Y)] + [(a, m, z + h), (a + r, m, z + h)])
    for q in ([(x, y + d), (x + w, y + d)], [(x + w, y + d), (x + w, y)]):
        shape([(i, j, low) for i, j in q] + [(i, j, z) for i, j in q[::-1]], 'night', 0, ' opacity=".2"')
    Q = slope((X, Y, e), (X, y - o, e), (a + r, m, z + h), (a + r, m, z + h), c, sag)
    P = slope((x - o, Y, e), (X, Y, e), (a + r, m, z + h), (a, m, z + h), c, sag)
    for f, s in ((P, 0), (Q, 1), (P, 1)):
        bar([f(s, i / 6) for i in range(7)], cap or c, 5)
    bar([P(0, 1), P(1, 1)], cap or c, 7)

def cone(x, y, z, r, h, c='red', flare=1.2, tip=3):
    """A pointed hat for towers."""
    cast([(x + r * math.cos(a), y + r * math.sin(a), z) for a in range(0, 7)] + [(x, y, z + h)])
    R = Round(x, y, z, 1, 1)

    def P(s, t):
        return R.at(s * math.pi, h * t, r * max(0, 1 - t) ** flare - 1)
    tiles(P, c, -.05, max(3, round(h / .17)), max(4, round(r * 14)), across(c))
    oval((x, y, z + h), tip, tip, ball('gold'))

def dome(x, y, z, r, c='gold', onion=0):
    """A half ball with ribs; onion > 0 makes it bulge and end in a tip."""
    cast([(x + r * math.cos(a), y + r * math.sin(a), z + e * r) for a in range(0, 7) for e in (0, .6)])
    X, Y = px((x, y, z))
    a = [i * math.pi / 16 for i in range(17)]
    rib = lambda s: [(X + 69 * r * s * (math.cos(i) + onion * math.sin(2 * i)),
                      Y + r * (1 - s * s) ** .5 * 35 * math.cos(i) - r * (69 * math.sin(i) + 60 * onion * math.sin(i) ** 12)) for i in a[:9]]
    shape(rib(1) + rib(-1)[::-1] + [(X - r * 69 * math.cos(i), Y + r * 35 * math.sin(i)) for i in a[1:-1]], ball(c), 4)
    for s in (-.8, -.3, .3, .8):
        line(rib(s), tone(c, -.16 - .12 * s), 2, ' opacity=".6"')
    top = (X, Y - r * (69 + 60 * onion))
    bar([(x, y, z + r * (1.12 + onion)), (x, y, z + r * (1.15 + onion) + .15)], 'gold', 4)
    oval((top[0], top[1] - 11), 4, 4, ball('gold'))

# ------------------------------------------------------------ props
def pad(n, c=None, s=1):
    """The trodden ground of a plot, soft at the rim, with pebbles and tufts. The last era paves it."""
    c = c or ('stone' if era == 3 else 'earth')
    ring = [i * math.pi / 14 for i in range(28)]
    reach = [n * random.uniform(.46, .485) * s / (abs(math.cos(a)) ** 4 + abs(math.sin(a)) ** 4) ** .25 for a in ring]
    at = lambda a, r: (n / 2 + r * math.cos(a), n / 2 + r * math.sin(a), 0)
    for f, k in ((1, .08 if c == 'grass' else .22), (.94, 0)):
        shape([at(a, r * f) for a, r in zip(ring, reach)], tone(c, k), 99)
    for i in range(0 if c == 'water' else n * 5):
        a, r = ring[i * 5 % 28], reach[i * 5 % 28]
        if i % 3:
            oval(at(a + .1, r * random.uniform(.75, .93)), 3.4, 2, tone(c, -.13))
        else:
            X, Y = px(at(a, r * .97))
            shape([(X - 6, Y + 2), (X - 7, Y - 6), (X - 2, Y - 2), (X, Y - 10), (X + 3, Y - 2), (X + 8, Y - 6), (X + 6, Y + 2)],
                  tone('leaf', -.05), 1.5)

def tree(x, y, s=1, c='leaf'):
    X, Y = px((x, y, 0))
    turn(x, y, 0, [(.09 * s, 0), (.06 * s, .15 * s), (.055 * s, .5 * s)], 'timber')
    cast([(x + a * s, y + b * s, e * s) for a in (-.2, .2) for b in (-.2, .2) for e in (.4, 1)])
    for u, v, r, k in ((-12, 33, 14, -.16), (13, 32, 13, -.2), (1, 29, 14, -.12), (-8, 47, 15, 0), (9, 46, 14, -.06), (0, 58, 13, .06)):
        oval((X + u * s, Y - v * s), r * s, r * .93 * s, ball(tone(c, k)))

def pine(x, y, s=1, c='pine'):
    turn(x, y, 0, [(.06 * s, 0), (.06 * s, .3 * s)], 'timber')
    for z, r in ((.2, .34), (.5, .27), (.8, .19)):
        cone(x, y, z * s, r * s, .62 * s, c, 1, 0)

def bush(x, y, s=1, c='leaf', fruit=None):
    X, Y = px((x, y, 0))
    for u, v, r in ((-8, 5, 8), (8, 5, 8), (0, 9, 9)):
        oval((X + u * s, Y - v * s), r * s, r * .85 * s, ball(c))
    for u, v in ((-9, 7), (-2, 13), (5, 6), (10, 9)) if fruit else ():
        oval((X + u * s, Y - v * s), 2.2, 2.2, ball(fruit))

def rock(x, y, s=1, c='rock'):
    X, Y = px((x, y, 0))
    cast([(x + a * s * .2, y + b * s * .2, e * s) for a in (-1, 1) for b in (-1, 1) for e in (0, .25)])
    for q, k in (((-17, 0, -14, -13, -3, -21, 10, -16, 17, -3, 11, 6, -8, 7), -.05), ((-13, -12, -3, -20, 3, -10, -6, -4), .3),
                 ((3, -10, 10, -15, 16, -3, 11, 5, 4, 6), -.25)):
        shape([(X + a * s, Y + b * s) for a, b in zip(q[::2], q[1::2])], down(tone(c, k)), 3 * s)

def barrel(x, y, z=0, c='wood'):
    t = turn(x, y, z, [(.085, 0), (.115, .13), (.085, .27)], c)
    oval((x, y, z + .27), 5.5, 2.8, tone(c, .3))
    for v, r in ((.06, .02), (.2, .02)):
        line([t.at(t.w * i / 8, v, r) for i in range(9)], 'iron', 2)

def crate(x, y, z=0, s=.26, c='wood'):
    for f in box(x, y, s, s, s * .9, tone(c, .15), z):
        f.beam((.03, .03), (s - .03, .03), (s - .03, s * .87), (.03, s * .87), (.03, .03), (s - .03, s * .87), c=c, w=3)

def sack(x, y, c='cream', z=0):
    X, Y = px((x, y, z))
    oval((X, Y - 6), 8, 8.5, ball(tone(c, -.08)))
    shape([(X - 4, Y - 18), (X + 5, Y - 18), (X + 2, Y - 12), (X - 2, Y - 12)], tone(c, .1), 2)

def logs(x, y, l=.8, n=3):
    for row in range(n):
        for i in range(n - row):
            v, z = y + .17 * (i + row / 2), .07 + .13 * row
            cast([(x, v, 0), (x + l, v, 0), (x, v, z), (x + l, v, z)])
            bar([(x, v, z), (x + l, v, z)], 'timber', 11, .05)
            Wall((x + l, v + .5, z), 'R', 1, 1).disc(.5, 0, (.085, 'straw'), (.045, 'wood'), out=.03)

def fence(*pts, c='wood', h=.26):
    for (a, b), (A, B) in zip(pts, pts[1:]):
        n = max(1, round(math.dist((a, b), (A, B)) / .25))
        for v in (.4, .8):
            bar([(a, b, h * v), (A, B, h * v)], c, 3.5)
        for i in range(n + 1):
            x, y = a + (A - a) * i / n, b + (B - b) * i / n
            bar([(x, y, 0), (x, y, h)], c, 5)

def moves(number, p):
    """Leaves it to the animation building_<number> of ../effects, if the game shows the picture."""
    if art.moving is None:
        return False
    art.moving.append((number, *p))
    return True

def flag(x, y, z, h=.8, c='red', s=1):
    bar([(x, y, z), (x, y, z + h)], 'timber', 3)
    X, Y = px((x, y, z + h))
    if moves(dict(red=3, gold=4, blue=5).get(c), (X, Y)):
        return
    shape([(X, Y), (X + 9 * s, Y + 4 * s), (X + 18 * s, Y - 1 * s), (X + 28 * s, Y + 5 * s), (X + 22 * s, Y + 10 * s), (X + 27 * s, Y + 17 * s),
           (X + 17 * s, Y + 13 * s), (X + 9 * s, Y + 18 * s), (X, Y + 14 * s)], across(c, .1), 5)
    oval((X, Y), 2.6, 2.6, ball('gold'))

def smoke(x, y, z):
    X, Y = px((x, y, z))
    if moves(1, (X, Y)):
        return
    for u, v, r in ((0, 4, 4), (4, 12, 6), (11, 22, 8)):
        oval((X + u, Y - v), r, r * .85, 'cream', ' opacity="%.2f"' % (.75 - v * .02))

def column(x, y, z, h, c='white', r=.08):
    turn(x, y, z, [(r * 1.5, 0), (r * 1.5, .06)], c)
    turn(x, y, z + .06, [(r, 0), (r * .85, h - .14)], c)
    turn(x, y, z + h - .08, [(r, 0), (r * 1.6, .08)], c, .05)

def crops(x, y, w, d, c='hay', n=3):
    """A field of furrows along x; plants of colour c stand on them."""
    shape([(x, y, 0), (x + w, y, 0), (x + w, y + d, 0), (x, y + d, 0)], tone('rust', -.25), 5)
    for i in range(n):
        v = y + d * (i + .5) / n
        line([(x + .08, v, 0), (x + w - .08, v, 0)], tone('rust', .08), 7)
        for j in range(round(w / .13)):
            X, Y = px((x + .1 + j * .13, v, .04))
            if c == 'hay':
                shape([(X - 3, Y + 1), (X - 4, Y - 12), (X, Y - 17), (X + 4, Y - 11), (X + 3, Y + 1)], down(c, random.uniform(-.1, .1)), 4)
            elif j % 2:
                oval((X, Y - 4), 6, 5.5, ball(c))

def steps(x, y, w, d, n=3, h=.1, c='stone'):
    """A stepped base, each step smaller than the one below."""
    for i in range(n):
        g = i * .12
        L, R = box(x + g, y + g, w - 2 * g, d - 2 * g, h, c, i * h)
    return L, R

# ------------------------------------------------------------ how a people builds
PEOPLES = dict(west=('plaster', 'gable', 'timber'), north=('wood', 'steep', 'dark'), desert=('sand', 'flat', 'rust'),
               east=('white', 'curl', 'red'), frontier=('brick', 'low', 'white'))
# Walls and roofs of the first era: thatch on daub, turf on tarred planks, mud brick, grey tiles on paper, shingles on red boards.
SETTLERS = dict(west=('plaster', 'straw'), north=('timber', 'turf'), desert=('sand', None), east=('cream', 'slate'),
                frontier=('brick', 'wood'))
era, people = 2, 'west'

def cover(roof):
    """What a roof is laid with: at first whatever the people's land gives; only domes have the trade's colour from the start."""
    return era == 1 and SETTLERS[people][1] or roof

def hall(x, y, w, d, h=.72, roof='red', rise=.6, axis='x', stack=None, wall=None, z=0, dormers=(), back=0):
    """A house body with plinth and roof, in the manner of the people and the era; returns its walls."""
    c, form, trim = PEOPLES[people]
    c, top, cap = wall or (SETTLERS[people][0] if era == 1 else c), cover(roof), 'gold' if era == 3 else roof
    if not z:
        z = .12
        for f in box(x - .05, y - .05, w + .1, d + .1, z, 'stone'):
            f.stones(n=.7)
    L, R = box(x, y, w, d, h, c, z)
    for f in (L, R):
        if era == 3 and c != 'stone':
            f.rect(0, 0, f.w, h * .5, 'rock').stones(top=h * .5, n=.8)
        boards = c in ('wood', 'timber') or era == 1 and c == 'brick'
        if c == 'stone' or era == 1 and c == 'sand':
            f.stones(c)
        elif boards:
            f.planks(c)
        if form != 'flat' and c != 'stone':
            f.frame(trim, not boards)
    if stack is not None:
        a, b, t = *((x + stack, y + d / 2 - .3) if axis == 'x' else (x + w / 2 - .3, y + stack)), h + rise + .12
        for f in box(a, b, .24, .24, t, 'stone', z):
            f.stones(v=h)
        box(a - .03, b - .03, .3, .3, .07, 'stone', z + t)
        smoke(a + .12, b + .12, z + t + .13)
    if form == 'flat':
        box(x - .04, y - .04, w + .08, d + .08, .1, 'gold' if era == 3 else trim, z + h)
        dome(x + w / 2, y + d / 2, z + h + .1, min(w, d) * .36, roof, .15)
    elif form == 'curl':
        hip(x, y, w, d, z + h, rise, top, .2, .17, cap=cap)
    else:
        rise *= dict(steep=1.25, low=.8).get(form, 1)
        gable(x, y, w, d, z + h, rise, top, c, axis, .1, trim, cap, back)
        for u in dormers:
            dormer(x + u, y + d * .86, z + h + rise * .28, rise * 2 / d, top, c)
    return L, R

# ------------------------------------------------------------ one picture a building
BUILDINGS = {}

def building(fields, age=2):
    """Marks a plan with its fields a side and its era."""
    def add(f, name=None):
        BUILDINGS[name or f.__name__.replace('_', '-')] = f, fields, age
        return f
    return add

def paint(name, culture='west', age=None, moving=None):
    """Follows a plan; afterwards art holds the gradients, shadows and shapes."""
    global art, era, people
    f, fields, own = BUILDINGS[name]
    art, era, people = Art(name), age or own, culture
    art.moving = moving
    f()
    return art, fields

def paint_kind(kind, culture, stage):
    """As the game shows it. Only the town centre has a stage beyond the last era."""
    import plans
    plan = plans.KINDS[kind]
    return paint(plan % stage if '%' in plan else plan, culture, min(stage, 3), [])

def shadows(shade):
    return '<g fill="#3A2450" opacity=".32" filter="url(#soft)">%s</g>' % ''.join('<path d="%s"/>' % d for d in shade)

def frame(art, fields):
    """The middle of the picture is the middle of the plot, whose front corner lies 24 above the lower edge."""
    w, top = fields * 98 + 80, math.floor(art.top) - 8
    return -w // 2, top, w, fields * 50 + 24 - top

def decorations(art, fields):
    """What moves on the picture and where, from its lower left corner: "1:120|200,3:40|60"."""
    left, top, _, h = frame(art, fields)
    return ','.join('%d:%d|%d' % (number, x - left, top + h - y) for number, x, y in art.moving)

def svg(art, fields):
    box = frame(art, fields)
    return '\n'.join(['<svg xmlns="http://www.w3.org/2000/svg" viewBox="%d %d %d %d" width="%d" height="%d">' % (*box, *box[2:]),
                      '<defs>', '<filter id="soft"><feGaussianBlur stdDeviation="3"/></filter>', *art.defs, '</defs>',
                      *art.body[:art.floor], shadows(art.shade), *art.body[art.floor:], '</svg>\n'])

def plain(shape):
    """A clear shape without outline, or an outline alone, needs no layer of its own: that draws large pictures ten times faster."""
    text = shape.group()
    outline = 'stroke="' in text
    if outline and 'fill="none"' not in text or 'opacity="' not in text:
        return text
    return text.replace(' opacity="', ' stroke-opacity="' if outline else ' fill-opacity="')

def save(name, text):
    """Writes a file below the folder that draw.py names, or below drawn/ in the current one."""
    file = pathlib.Path(os.environ.get('DRAWN', 'drawn'), name)
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(re.sub('<(path|ellipse|circle|rect) [^>]*>', plain, text))

def main():
    """Every kind of building for each era and people, and what is the same for all."""
    import plans
    for kind in plans.KINDS:
        for culture in PEOPLES:
            for stage in (1, 2, 3, 4) if kind == 'center' else (1, 2, 3):
                save('building/%s-%d-%s.svg' % (kind, stage, culture), svg(*paint_kind(kind, culture, stage)))
    for name in plans.SAME:
        save('building/%s.svg' % name, svg(*paint(name)))

if __name__ == '__main__':
    import buildings               # the same copy that the plans draw with
    buildings.main()

"""What lies and stands on the land of a city: collected in `land`, `shade` and `stand`, put together by ../city/land.py."""
import math
import random

import buildings as b
from buildings import bar, cast, down, line, oval, px, shape, tone, turn

OX, OY = 0, 0                      # the pixel of field 0, 0
land, stand, shade, defs = [], [], [], []
pen = b.Art('city')


def curve(pts, close=False):
    """A soft line through points."""
    q = list(pts) if close else [pts[0]] + list(pts) + [pts[-1]]
    n, d = len(q), ''
    for i in range(n if close else n - 3):
        o, p, r, t = (q[(i + k) % n] for k in range(4))
        d += ('' if d else 'M%.2f %.2f' % p) + 'C%.2f %.2f %.2f %.2f %.2f %.2f' % (
            p[0] + (r[0] - o[0]) / 6, p[1] + (r[1] - o[1]) / 6, r[0] - (t[0] - p[0]) / 6, r[1] - (t[1] - p[1]) / 6, *r)
    return d + ('Z' if close else '')


def drawn(f, *args, **kw):
    pen.body, b.art = [], pen
    f(*args, **kw)
    return '\n'.join(pen.body)


def flat(f, *args, **kw):
    """Something that lies on the land."""
    land.append(drawn(f, *args, **kw))


def up(f, x, y, *args, **kw):
    """Something that stands on the land at field x, y."""
    stand.append((x + y, drawn(f, x, y, *args, **kw)))


def bridge(x, y, n=2.5, w=.62):
    """A humped stone bridge that runs along y."""
    z, s = (lambda t: .08 + .3 * math.sin(t * math.pi)), [i / 12 for i in range(13)]
    arch = [(x + w, y + n * (.5 - .32 * math.cos(a * math.pi / 10)), -.14 + .4 * math.sin(a * math.pi / 10)) for a in range(11)]
    cast([(x, y, 0), (x + w, y, 0), (x, y + n, 0), (x + w, y + n, 0), (x + w, y + n / 2, .5)])
    bar([(x, y + n * t, z(t) + .08) for t in s], 'stone', 9)
    shape([(x, y + n * t, z(t)) for t in s] + [(x + w, y + n * t, z(t)) for t in s[::-1]], tone('earth', .25), 1)
    shape([(x + w, y + n * t, z(t) + .08) for t in s] + [(x + w, y + n, -.12)] + arch[::-1] + [(x + w, y, -.12)], down('stone', -.2), 1)
    bar([(x + w, y + n * t, z(t) + .12) for t in s], 'stone', 9)


def fountain(x, y):
    turn(x, y, 0, [(.5, 0), (.5, .16)], 'stone')
    oval((x, y, .16), 29, 14.5, tone('water', .1))
    oval((x, y, .16), 18, 8, tone('water', .4))
    turn(x, y, .14, [(.1, 0), (.07, .3), (.2, .4)], 'stone')
    oval((x, y, .54), 13, 6, tone('water', .3))
    for u in (-1, 1):
        for k in (.5, 1):
            X, Y = px((x, y, .75))
            b.art.body.append('<path d="M%.1f %.1fq%.1f -12 %.1f 26" fill="none" stroke="#F2FFFA" stroke-width="2.6" '
                              'stroke-linecap="round" opacity=".85"/>' % (X, Y, 9 * u * k, 15 * u * k))


def flowers(x, y, c):
    for i in range(7):
        X, Y = px((x + random.gauss(0, .16), y + random.gauss(0, .16), 0))
        line([(X, Y + 4), (X, Y)], tone('leaf', -.2), 1.6)
        oval((X, Y), 2.7, 2.4, c)
        oval((X, Y), 1, .9, 'gold' if c != 'gold' else 'rust')

"""Landscapes in the manner of ../world: sky, mountains, hills, water, woods and towns. The pictures here import it.

Places are pixels of the picture, x to the right and y down. Draw from the back to the front.
"""
import contextlib
import math
import pathlib
import random
import re
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parent.parent / 'world'))

import buildings as b                                           # noqa: E402
import plans                                                    # noqa: E402
from buildings import across, ball, down, line, oval, shape, tone  # noqa: E402, F401
from city import bridge, curve                                  # noqa: E402, F401
from figures import person, pick, sheep, spear                  # noqa: E402, F401

b.PAL.update(lime='#86BE3C', elm='#5DA84A', fir='#4C9A52', blossom='#F4A3B8', frost='#5E9AA0', turf='#79B23C')


# ------------------------------------------------------------ the picture
class Picture:
    """with Picture('login'): … draws login.svg."""

    def __init__(self, name, w=1560, h=960):
        self.name, self.w, self.h = name, w, h

    def __enter__(self):
        b.art = self.art = b.Art(self.name)
        self.art.defs += ['<filter id="blur%d" x="-30%%" y="-30%%" width="160%%" height="160%%"><feGaussianBlur stdDeviation="%d"/></filter>' % (n, n)
                          for n in (2, 6)]

    def __exit__(self, failed, *_):
        if not failed:
            head = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %d %d" width="%d" height="%d">' % (self.w, self.h, self.w, self.h)
            b.save('title/%s.svg' % self.name, '\n'.join([head, '<defs>', *self.art.defs, '</defs>', *self.art.body, '</svg>\n']))


def put(text):
    b.art.body.append(text)


@contextlib.contextmanager
def group(more=''):
    """with group('id="birds"'): …"""
    put('<g %s>' % more)
    yield
    put('</g>')


def at(x, y, s=1):
    """with at(300, 200, .5): … draws around that place, half as large."""
    return group('transform="translate(%.1f %.1f) scale(%.3f)"' % (x, y, s))


def around(x, y, s=1, flip=1):
    """Turns u, v, u, v … into places around x, y."""
    return lambda *q: [(x + u * s * flip, y + v * s) for u, v in zip(q[::2], q[1::2])]


def path(d, paint, more=''):
    put('<path d="%s" fill="%s" %s/>' % (d, b.PAL.get(paint, paint), more))


def rect(x, y, w, h, paint, more=''):
    put('<rect x="%g" y="%g" width="%g" height="%g" fill="%s" %s/>' % (x, y, w, h, b.PAL.get(paint, paint), more))


def stroke(pts, c, w, more=''):
    """A soft line through places, or along a path that is drawn already."""
    put('<path d="%s" fill="none" stroke="%s" stroke-width="%.1f" stroke-linecap="round" stroke-linejoin="round" %s/>'
        % (pts if isinstance(pts, str) else curve(pts), b.PAL.get(c, c), w, more))


def discs(spots):
    """Circles (x, y, r) as one outline."""
    return ''.join('M%.1f %.1fa%.1f %.1f 0 1 1 %.1f 0a%.1f %.1f 0 1 1 %.1f 0Z' % (x - r, y, r, r, 2 * r, r, r, -2 * r) for x, y, r in spots)


# ------------------------------------------------------------ colour and light
def grade(*stops, way='x2="0" y2="1"', kind='linear'):
    """A gradient through several colours: (offset, colour) or (offset, colour, opacity)."""
    key = kind, way, tuple((o, b.PAL.get(c, c), *a) for o, c, *a in stops)
    if key not in b.art.ids:
        b.art.ids[key] = 'm%d' % len(b.art.ids)
        inner = ''.join('<stop offset="%g" stop-color="%s" stop-opacity="%g"/>' % (o, c, *(a or [1])) for o, c, *a in key[2])
        b.art.defs.append('<%sGradient id="%s" %s>%s</%sGradient>' % (kind, b.art.ids[key], way, inner, kind))
    return 'url(#%s)' % b.art.ids[key]


def glow(x, y, r, c, a=1, flat=1):
    """Soft light around a place."""
    oval((x, y), r, r * flat, grade((0, c, a), (.35, c, a * .45), (1, c, 0), kind='radial', way=''))


def haze(k, c):
    """Sets things back into the air: with group(haze(.4, '#F7DFC9')): …"""
    key = 'haze', k, c
    if key not in b.art.ids:
        b.art.ids[key] = 'z%d' % len(b.art.ids)
        inner = ''.join('<feFunc%s type="linear" slope="%g" intercept="%.3f"/>' % (n, 1 - k, int(c[i:i + 2], 16) / 255 * k) for n, i in zip('RGB', (1, 3, 5)))
        b.art.defs.append('<filter id="%s" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"><feComponentTransfer>%s'
                          '</feComponentTransfer></filter>' % (b.art.ids[key], inner))
    return 'filter="url(#%s)"' % b.art.ids[key]


@contextlib.contextmanager
def colours(**new):
    """Another season, hour or country: with colours(grass='#E4F1F1'): …"""
    old = dict(b.PAL)
    b.PAL.update(new)
    yield
    b.PAL.update(old)


def night(k=.6, c='#1B2A6B'):
    """All colours led towards c, but for lit windows and fire: with colours(**night()): …"""
    rgb = lambda v: [int(v[i:i + 2], 16) for i in (1, 3, 5)]
    return {n: '#%02X%02X%02X' % tuple(round(p + (q - p) * k) for p, q in zip(rgb(v), rgb(c))) for n, v in b.PAL.items() if n not in ('glass', 'ember')}


def mist(y, h, c, a=.7):
    """Bright air that lies on the land at y."""
    rect(0, y - h * .6, 1560, h * 1.5, grade((0, c, 0), (.2, c, a * .3), (.4, c, a), (.65, c, a * .4), (1, c, 0)))


def rays(x, y, r, *angles, c='#FFF6CC', a=.22):
    """Sunbeams from x, y down into the land; angles in degrees."""
    paint = grade((0, c), (1, c, 0), way='gradientUnits="userSpaceOnUse" cx="%g" cy="%g" r="%g"' % (x, y, r), kind='radial')
    with group('filter="url(#blur6)" opacity="%g"' % a):
        for i, d in enumerate(angles):
            ends = [math.radians(d + k * (2.5 + i % 3 * 1.6)) for k in (-1, 1)]
            shape([(x, y)] + [(x + r * math.cos(e), y + r * math.sin(e)) for e in ends], paint)


# ------------------------------------------------------------ sky and mountains
def cloud(x, y, w, h, top='#FFFFFA', low='#F4CDBE'):
    """Heaped in three rows, nearly flat below; x, y is the middle of its foot."""
    for wide, lift, k in ((.56, .5, .3), (.8, .27, .12), (1, 0, 0)):
        n, puffs = max(3, round(w * wide / h * 1.9)), []
        for i in range(n):
            t = (i + .5) / n
            r = h * (.13 + .17 * math.sin(math.pi * t)) * random.uniform(.8, 1.25)
            puffs.append((x + (t - .5) * w * wide * .92, y - r * .8 - h * lift * math.sin(math.pi * (t * .8 + .1)), r))
        between = [(u, v - r * .4) for u, v, r in puffs] + [(u, v + r * .8) for u, v, r in (puffs[-1], puffs[0])]
        path(discs(puffs) + shape(between, None, 0), grade((0, top), (.3, top), (1 - k, low)))


def gull(x, y, s=1):
    """A bird far away."""
    for f in (-1, 1):
        P = around(x, y, s, f)
        put('<path d="M%.1f %.1fQ%.1f %.1f %.1f %.1fQ%.1f %.1f %.1f %.1fZ" fill="#FFFDF4"/>' % sum(P(0, 2, 9, -13, 24, -6, 11, -6, 0, 6), ()))


def clouds(*spots, **look):
    """Clouds as layers of their own, cloud-1, cloud-2 …, so that they can drift."""
    for i, c in enumerate(spots, 1):
        with group('id="cloud-%d"' % i):
            cloud(*c, **look)


def birds(*spots):
    with group('id="birds"'):
        for p in spots:
            gull(*p)


LEFT = [(0, 1), (-.05, .93), (-.13, .78), (-.2, .56), (-.3, .4), (-.38, .2), (-.5, 0)]      # a mountain's lines, from the peak down
RIDGE = [(0, 1), (.035, .86), (-.03, .7), (.045, .52), (0, .34), (.08, .16), (.05, 0)]
RIGHT = [(0, 1), (.045, .96), (.11, .82), (.19, .6), (.28, .42), (.37, .2), (.5, 0)]


def mountain(x, y, w, h, c='#8399CC', snow=.42):
    """Lit from the left; x, y is the middle of its foot, snow the share that is white."""
    bent = {}                                                   # no two alike

    def face(pts, paint, r=5):
        shape([(x + (u + bent.setdefault((u, v), random.uniform(-.014, .014) * (0 < v < 1))) * w, y - v * h) for u, v in pts], paint, r)

    def capped(side, v):
        """The part of a line above a height."""
        i = next(i for i, p in enumerate(side) if p[1] <= v)
        (u, e), (U, E) = side[i - 1], side[i]
        return side[:i] + [(u + (U - u) * (v - e) / (E - e), v)]
    face(LEFT[::-1] + RIGHT[1:], grade((0, tone(c, .3)), (.7, tone(c, .05)), (1, tone(c, .2))), 7)
    face(RIDGE + RIGHT[:0:-1], grade((0, tone(c, -.16)), (.7, tone(c, -.12)), (1, tone(c, .05))))
    face([(-.2, .54), (-.13, .46), (-.17, .32), (-.09, .18), (-.13, 0), (-.3, 0), (-.23, .18), (-.25, .34)], grade((0, tone(c, -.08), .8), (1, c, .1)), 6)
    face([(.16, .6), (.12, .48), (.2, .32), (.16, .16), (.24, 0), (.38, 0), (.29, .2), (.24, .42)], grade((0, tone(c, .04), .7), (1, c, .1)), 6)
    v, k = 1 - snow, snow / .46
    ridge = capped(RIDGE, v + .06 * k)
    for side, teeth, paint in ((capped(LEFT, v), ((.2, -.05), (.45, .12), (.7, -.02), (.86, .08)), grade((0, '#FFFFFF'), (1, '#FFF4E6'))),
                               (capped(RIGHT, v + .05 * k), ((.25, -.04), (.45, .12), (.75, 0)), grade((0, '#CBD8EE'), (1, '#B9CBE6')))):
        m, e = ridge[-1][0], side[-1][0]
        face(ridge + [(m + (e - m) * t, v + d * k) for t, d in teeth] + side[:0:-1], paint)


# ------------------------------------------------------------ land and water
def hill(pts, c='grass', k=0, rim=.3, deep=-.14, patches=14):
    """Land under a soft line of places, down to the lower edge of the picture."""
    d, top, left, w = curve(pts), min(y for _, y in pts), pts[0][0], pts[-1][0] - pts[0][0]
    whole, name = d + 'V960H%gZ' % left, 'k%d' % len(b.art.defs)
    path(whole, grade((0, tone(c, k + .2)), (.35, tone(c, k)), (1, tone(c, k + deep)),
                      way='gradientUnits="userSpaceOnUse" x1="0" x2="60" y1="%g" y2="%g"' % (top, min(960, top + 420))))
    b.art.defs.append('<clipPath id="%s"><path d="%s"/></clipPath>' % (name, whole))
    with group('clip-path="url(#%s)"' % name):
        for _ in range(patches):
            y, f = random.uniform(top, min(960, top + 340)), k + random.choice((-.2, -.14, .2, .3))
            r = random.uniform(.03, .09) * w * (.4 + (y - top) / 340)
            oval((left + random.random() * w, y), r, r * .26, grade((0, tone(c, f), .5), (.6, tone(c, f), .3), (1, tone(c, f), 0), kind='radial', way=''))
        stroke(d, tone(c, k + rim), 9, 'opacity=".75"')


def knoll(x, y, w, h, c='grass', k=.1):
    """A swelling of the ground with a clear back, whose foot melts into the land."""
    back = curve(around(x, y)(-w * .5, 0, -w * .36, -h * .5, -w * .14, -h * .95, w * .1, -h, w * .33, -h * .6, w * .5, 0))
    path(back + 'v%.1fh%.1fZ' % (h * .5, -w), grade((0, tone(c, k + .2)), (.25, tone(c, k + .06), .9), (1, tone(c, k - .05), 0), way='x2=".12" y2="1"'))


def ribbon(pts, *layers):
    """A river or road that narrows with the distance: places with their width; layers of a colour and a share of more width."""
    for c, more in layers:
        L, R = [], []
        for i, (x, y, w) in enumerate(pts):
            (a, e), (f, g) = pts[max(i - 1, 0)][:2], pts[min(i + 1, len(pts) - 1)][:2]
            n, h = math.hypot(f - a, g - e), max(w * (.5 + more), .6)
            L.append((x + (e - g) / n * h, y + (f - a) / n * h * .75))
            R.append((x - (e - g) / n * h, y - (f - a) / n * h * .75))
        path(curve(L) + 'L' + curve(R[::-1])[1:] + 'Z', c)


def road(*pts):
    ribbon(pts, (tone('earth', -.14), .13), (tone('earth', .14), 0), (tone('earth', .32), -.43))


def banks():
    return (tone('grass', -.2), .27), (tone('sand', .22), .17), (tone('water', .42), .05)


def river(*pts):
    ribbon(pts, *banks(), (tone('water', .05), -.03))


def sea(coast, corner, *rivers):
    """A sea with its rivers: the coast is places with the width of the beach, the corner closes the sea behind it."""
    for (c, more), beach in zip(banks(), (1.3, 1, .5)):
        for r in rivers:
            ribbon(r, (c, more))
        ribbon([(x, y, w * beach) for x, y, w in coast], (c, 0))
    deep = grade((0, tone('water', .5)), (.14, tone('water', .12)), (.5, 'water'), (1, tone('water', -.2)),
                 way='gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="%g" y2="%g"' % (coast[0][1], coast[-1][1]))
    path(curve([p[:2] for p in coast]) + 'L%g %gZ' % corner, deep)
    for r in rivers:
        ribbon(r, (deep, -.03))


def island(pts, k=0, beach=16):
    """Land in the water, with its beach."""
    d = curve(pts, True)
    for c, w in ((tone('water', .45), beach * 2.6), (tone('sand', .2), beach * 1.3)):
        stroke(d, c, w)
    path(d, grade((0, tone('grass', k + .24)), (.4, tone('grass', k)), (1, tone('grass', k - .2)), way='x2=".2" y2="1"'))


def ripples(x, y, w, h, n, c='#EFFFF9'):
    for _ in range(n):
        t = random.random()
        r = 4 + 14 * t
        stroke('M%.0f %.1fq%.1f %.1f %.1f 0t%.1f 0' % (x + random.uniform(0, w), y + h * t, r / 2, -r * .26, r, r), c, .8 + 1.4 * t, 'opacity=".5"')


# ------------------------------------------------------------ what grows
def snowy(x, y, s, c):
    b.turn(x, y, 0, [(.06 * s, 0), (.06 * s, .3 * s)], 'timber')
    for z, r in ((.2, .34), (.5, .27), (.8, .19)):
        b.cone(x, y, z * s, r * s, .62 * s, c, 1, 0)
        b.cone(x, y, (z + .16) * s, r * .72 * s, .46 * s, '#F6FAFF', 1, 0)


KINDS = dict(oak=(b.tree, 'leaf'), lime=(b.tree, 'lime'), elm=(b.tree, 'elm'), pine=(b.pine, 'pine'), fir=(b.pine, 'fir'),
             cherry=(b.tree, 'blossom'), snowy=(snowy, 'frost'))


def once(key, draw):
    """Draws a thing the first time and gives its name for use()."""
    if key not in b.art.ids:
        b.art.ids[key] = 's%d' % len(b.art.ids)
        own, b.art.body = b.art.body, []
        draw()
        b.art.defs.append('<g id="%s">%s</g>' % (b.art.ids[key], '\n'.join(b.art.body)))
        b.art.body = own
    return b.art.ids[key]


def use(name, x, y, s):
    put('<use href="#%s" transform="translate(%.1f %.1f) scale(%.3f)"/>' % (name, x, y, s))


def tree(x, y, s=1, kind='oak'):
    f, c = KINDS[kind]

    def draw():
        oval((16, -2), 30, 9, '#3A2450', ' opacity=".22"')
        f(0, 0, 1, c)
    use(once((kind, b.PAL[c]), draw), x, y, s)


def wood(x, y, w, h, n, s=.5, kinds=('oak', 'lime', 'elm')):
    """Trees in an oval, small ones behind."""
    spots = []
    for _ in range(n):
        a, r = random.uniform(0, 6.3), random.random() ** .6
        spots.append((h / 2 * r * math.sin(a), w / 2 * r * math.cos(a)))
    for v, u in sorted(spots):
        tree(x + u, y + v, s * random.uniform(.8, 1.15) * (1 + .3 * v / h), random.choice(kinds))


def tufts(x, y, w, h, n, s=1):
    """Grass near the eye."""
    for _ in range(n):
        P = around(x + random.uniform(0, w), y + random.uniform(0, h), s * random.uniform(.7, 1.3))
        shape(P(-6, 2, -9, -8, -3, -2, -1, -15, 3, -2, 9, -9, 7, 2), tone('turf', random.uniform(-.14, .12)), 1.5 * s)


def blossom(x, y, r, c):
    for a in range(5):
        oval((x + r * math.cos(a * 1.257), y + r * .9 * math.sin(a * 1.257)), r * .78, r * .7, c)
    oval((x, y), r * .58, r * .54, 'gold' if c != 'gold' else 'rust')


def flowers(x, y, w, h, n, s=1.3):
    for _ in range(n):
        u, v, c = x + random.uniform(0, w), y + random.uniform(0, h), random.choice(('white', 'gold', '#FF9EC0', '#FF7A6B'))
        for _ in range(random.randint(2, 5)):
            p, q, r = u + random.gauss(0, 13) * s, v + random.gauss(0, 6) * s, s * random.uniform(.8, 1.2)
            line([(p, q + 9 * r), (p, q)], tone('leaf', -.2), 1.8 * r)
            blossom(p, q, 3 * r, c)


def thicket(x, y, w=420, h=200, bloom='#FF9EC0'):
    """Bushes near the eye, for the lower corners; x, y is the middle of their foot."""
    balls = []
    for row in range(4):
        n = round(w / h * 3.4) + 3 - row
        for i in range(n):
            t = (i + random.uniform(.3, .7)) / n
            balls.append((-row, x + (t - .5) * w * (1 - row * .13), y - h * (.06 + .25 * row * math.sin(math.pi * t) ** .6), h * random.uniform(.14, .2)))
    for row, u, v, r in sorted(balls):
        k = .1 + .09 * row + random.uniform(-.06, .06)
        oval((u, v), r, r * .92, grade((0, tone('elm', k + .3)), (.5, tone('elm', k - .06)), (1, tone('elm', k - .44)), kind='radial', way='cx=".36" cy=".24" r=".8"'))
        for _ in range(7):                                      # leaves, the upper left ones in the light
            a, f = random.uniform(0, 6.3), r * random.uniform(.3, .95)
            put('<ellipse rx="%.1f" ry="%.1f" fill="%s" transform="translate(%.1f %.1f) rotate(%d)"/>' % (
                r * .2, r * .09, tone('elm', k - .27 * math.sin(a) - .18 * math.cos(a)), u + f * math.cos(a), v + f * math.sin(a), random.uniform(0, 180)))
    for _, u, v, r in random.sample(balls, len(balls) // 3) if bloom else ():
        blossom(u, v - r * .3, r * .18, bloom)


# ------------------------------------------------------------ what people build; the figures are fields, as in ../world
def with_shadow(body, floor, shade):
    """The ground shadow comes after what lies on the ground."""
    return body[:floor] + ['<g fill="#3A2450" opacity=".3">%s</g>' % ''.join('<path d="%s"/>' % d for d in shade)] + body[floor:]


def house(name, x, y, s=.5, people='west', age=None, ground=True):
    """A building of the city; x, y is the middle of its plot, in pixels."""
    def draw():
        own, luck = b.art, random.getstate()
        art, n = b.paint(name, people, age)
        b.art, mark = own, 'h%d' % len(own.ids)
        random.setstate(luck)
        fix = lambda rows: [re.sub(r'(id="|url\(#)(?=g)', r'\1' + mark, r) for r in rows]
        own.defs.extend(fix(art.defs))
        with at(0, -n * 25):
            own.body.extend(fix(with_shadow(art.body, art.floor, art.shade)[0 if ground else art.floor:]))
    use(once((name, people, age, ground, b.PAL['plaster'], b.PAL['straw']), draw), x, y, s)


def town(x, y, s, plan, people='west'):
    """Buildings and drawings by fields: (name or function, x, y); the back corner of the whole lies at x, y."""
    size = lambda what: getattr(what, 'fields', 0) if callable(what) else b.BUILDINGS[what][1]
    with at(x, y, s):
        for what, u, v in sorted(plan, key=lambda p: p[1] + p[2] + size(p[0])):
            if callable(what):
                own, b.art.body, b.art.shade = b.art.body, [], []
                what(u, v)
                b.art.body = own + with_shadow(b.art.body, b.art.floor if b.art.shade else 0, b.art.shade)
            else:
                house(what, (u - v) * 49, (u + v + size(what)) * 25, 1, people)


def rampart(n, along='x'):
    """A piece of town wall, n fields long."""
    def draw(x, y):
        plot = (n, .45) if along == 'x' else (.45, n)
        for f in b.box(x, y, *plot, .8, 'stone', r=0):
            f.stones()
        b.battlements(x, y, *plot, .8)
    return draw


def windmill(x, y, s=.5):
    with at(x, y, s):
        b.pad(2)
        t = b.turn(0, 0, 0, [(.46, 0), (.31, 1.35)], 'white')
        t.door(.55, .28, .46).window(.62, .72, .18, .24)
        b.cone(0, 0, 1.33, .42, .6, 'red')
        W = b.Wall((0, .42, 1.32), 'L', 1, 1)
        for k in range(4):
            a = .5 + k * math.pi / 2
            p = lambda r, o: W.at(r * math.cos(a) - o * math.sin(a), r * math.sin(a) + o * math.cos(a))
            shape([p(.2, .02), p(.95, .02), p(.95, .24), p(.2, .24)], down('cream', .1), 1)
            for r in (.4, .58, .76):
                line([p(r, .02), p(r, .24)], tone('wood', .1), 1.6)
            b.bar([p(0, 0), p(1, 0)], 'timber', 5)
        W.disc(0, 0, (.09, 'gold'), out=.03)


def crops(x, y, s, w=4, d=3, c='hay'):
    with at(x, y, s):
        b.crops(0, 0, w, d, c, 4)


def boat(x, y, s, c):
    with at(x, y, s):
        plans.boat(0, 0, 1, c)

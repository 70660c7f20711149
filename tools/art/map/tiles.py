"""The land of the world map: soil, water, roads, walls and what grows, one SVG each.

    python3 tiles.py          # map/<tile>.svg

A tile is 247 x 124. Flat pictures may be mirrored both ways, standing ones never.
"""
import math
import pathlib
import random
import re
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parent.parent / 'world'))
import buildings as b  # noqa: E402
from buildings import ball, bar, battlements, box, bush, cast, down, line, oval, pad, pine, px, rock, shape, tone  # noqa: E402

TILE_W, TILE_H = 247, 124
FIELDS = 4                         # a tile holds 4 x 4 fields of the city's land
TURF = '#93C34D'                   # the colour of the empty map
SOILS = dict(                      # colours for the white soil pieces, in the order of painting
    dark=tone(TURF, -.07), light=tone(TURF, .17), meadow='#A9CB55', forest='#78AE48', marsh='#8DB172', dry='#D9CB7C',
    sand='#F2D9A0', dune='#F7E2B0', rock='#C9BCA2', snow='#EFF5F3', ice='#DDEBF0', deep='#2F9FB5')


def at(u, v):
    """Pixels from the middle of a tile; u runs down to the right, v down to the left."""
    return (u - v) * TILE_W / 2, (u + v) * TILE_H / 2


def save(name, body, box, defs='', folder='map'):
    b.save(
        '%s/%s.svg' % (folder, name), '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%d %d %d %d" width="%d" height="%d">\n<defs>%s</defs>\n%s\n</svg>\n'
        % (*box, *box[2:], defs, re.sub(r'(\d)\.0\b', r'\1', body)))


# ------------------------------------------------------------ soil: which corners of a piece are of one kind
CORNERS = dict(n=(-.5, -.5), e=(.5, -.5), s=(.5, .5), w=(-.5, .5))
PIECES = 'n', 'e', 'ne', 'ns', 'ew', 'esw', 'nsw', 'nesw'    # the other seven are these, mirrored


def rim(p, q, wave):
    """A soft line from border to border that leaves both straight and at a right angle, so that neighbours go on without a step."""
    out, k = [], .42 if abs(p[0] - q[0]) % 1 else 0
    a, d = random.choice((-1, 1)) * wave, random.uniform(-1, 1) * wave
    for i in range(19):
        t, s = i / 18, 1 - i / 18
        off = math.sin(math.pi * t) ** 2 * (a + d * math.sin(6.28 * t))
        f, g = (s ** 3 + 3 * s * s * t * (1 - k)) * .86, (t ** 3 + 3 * s * t * t * (1 - k)) * .86
        out.append((p[0] * f + q[0] * g + off * (q[1] - p[1]), p[1] * f + q[1] * g - off * (q[0] - p[0])))
    return [(p[0] * 1.2, p[1] * 1.2)] + out + [(q[0] * 1.2, q[1] * 1.2)]


def borders(piece, wave=.09):
    """The outlines of the filled parts, and their inner borders."""
    names, parts, rims = 'nesw', [], []
    half = lambda i: [(0, -.5), (.5, 0), (0, .5), (-.5, 0)][i % 4]       # between corner i and the next
    if piece == 'nesw':
        return [list(CORNERS.values())], []
    for i in range(4):
        if names[i] in piece and names[i - 1] not in piece:              # a filled run begins here
            n = 1
            while names[(i + n) % 4] in piece:
                n += 1
            rims.append(rim(half(i + n - 1), half(i - 1), wave))
            parts.append(rims[-1] + [CORNERS[names[(i + j) % 4]] for j in range(n)])
    return parts, rims


def way(pts):
    """A path in tiles; all pieces reach beyond their borders, so that neighbours overlap."""
    return 'M' + 'L'.join('%.3f %.3f' % ((u * 1.2, v * 1.2) if abs(u) == abs(v) == .5 else (u, v)) for u, v in pts)


LIE = '<g transform="matrix(%g %g %g %g 0 0)">%%s</g>' % (TILE_W / 2, TILE_H / 2, -TILE_W / 2, TILE_H / 2)


# a mask, not a clip path: that would blend every layer with the neighbour's, and leave a hairline
TILE = ('<mask id="tile" maskUnits="userSpaceOnUse" x="-1" y="-1" width="2" height="2">'
        '<rect x="-.515" y="-.515" width="1.03" height="1.03" fill="#FFF"/></mask>')


def strokes(d, *layers):
    """Lines of colour and width, in tiles, one upon the other."""
    return ''.join('<path d="%s" fill="none" stroke="%s" stroke-width="%g" opacity="%g"/>' % (d, c, w, (o or [1])[0]) for c, w, *o in layers)


def soil():
    for name in PIECES:
        for i in (1, 2):
            random.seed(name + str(i))
            save('soil-%s-%d' % (name, i), '<g filter="url(#soft)">%s</g>' % LIE % '<path d="%s" fill="#FFFFFF"/>'
                 % ''.join(way(p) + 'Z' for p in borders(name)[0]), (-170, -90, 340, 180),
                 '<filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>')


def sea():
    for name in PIECES:
        for i in (1, 2):
            random.seed(name + str(i))
            parts, rims = borders(name)
            edge, fill = ''.join(way(r) for r in rims), ''.join(way(p) + 'Z' for p in parts)
            save('sea-%s-%d' % (name, i), LIE % ('<g mask="url(#tile)">'
                 + strokes(edge, ('#5B4A2A', .38, .1), (tone('sand', .25), .32), ('#D3F5EA', .1))
                 + '<path d="%s" fill="%s"/><g clip-path="url(#in)">' % (fill, b.PAL['water'])
                 + strokes(edge, (tone('water', .17), .3)) + '</g></g>'), (-170, -90, 340, 180),
                 TILE + '<clipPath id="in"><path d="%s"/></clipPath>' % fill)


# ------------------------------------------------------------ lines: what runs from border to border
SIDES = dict(a=(0, -.5), b=(.5, 0), c=(0, .5), d=(-.5, 0))     # up right, down right, down left, up left
RIVER = ('#5B4A2A', .6, .1), (tone('sand', .25), .54), ('#D3F5EA', .4), (tone('water', .17), .33), (b.PAL['water'], .2)
ROAD = ('#5B4A2A', .3, .12), (tone('earth', -.16), .25), (tone('earth', .12), .21), (tone('earth', .3), .1)
PAVED = ('#5B4A2A', .34, .16), (tone('stone', -.3), .29), (tone('stone', -.06), .25)


def runs(name, ways, layers, more=''):
    """Lines between two sides, or from one side to the middle, and how far they sway."""
    d = ''.join(way(rim(SIDES[w[0]], SIDES[w[1]], sway)) if len(w) > 1 else 'M%g %gL0 0' % tuple(c * 1.2 for c in SIDES[w]) for w, sway in ways)
    save(name, LIE % ('<g mask="url(#tile)">%s%s</g>' % (strokes(d, *layers), more)), (-130, -68, 260, 136), TILE)


def slabs(sides):
    """Paving stones, the same at both ends of every piece."""
    step = dict(a=-.0833, b=.0833, c=.0833, d=-.0833)
    spots = {(round(step[s] * k, 3), v, 1) for s in sides if s in 'bd' for k in range(7) for v in (-.058, .058)}
    spots |= {(v, round(step[s] * k, 3), 0) for s in sides if s in 'ac' for k in range(2, 7) for v in (-.058, .058)}
    return ''.join('<rect x="%.3f" y="%.3f" width="%g" height="%g" rx=".022" fill="%s"/>'
                   % (u - w / 2, v - h / 2, w, h, tone('stone', random.choice((.14, .24, .34)))) for u, v, lies in sorted(spots)
                   for w, h in [(.07, .1) if lies else (.1, .07)])


def lines():
    random.seed(3)
    for i in (1, 2):
        runs('river-straight-%d' % i, [('bd', .035 * i)], RIVER)
    for name, ways in dict(bend_n=['ad'], bend_e=['ab'], fork=['bd', 'ab'], cross=['bd', 'ac']).items():
        runs('river-' + name.replace('_', '-'), [(w, .04 if 'bend' in name else 0) for w in ways], RIVER)
    spring = strokes('M0 -.6L.02 -.2L-.02 .02', *RIVER).replace('/>', ' stroke-linecap="round"/>')
    save('river-spring', LIE % ('<g mask="url(#tile)">%s</g>' % spring), (-130, -68, 260, 136), TILE)
    bay = lambda w, near, far, c: ('<path d="M-{0} -{1}V-.42Q-{0} -.5 -{2} -{3}L0 -{4}L{2} -{3}Q{0} -.5 {0} -.42V-{1}Z" fill="{5}"/>').format(
        w, near, w + .17, far - .04, far, c)
    save('river-mouth', LIE % (bay(.2, .38, .57, '#D3F5EA') + bay(.165, .34, .62, tone('water', .17)) + bay(.1, .3, .7, b.PAL['water'])),
         (-170, -90, 340, 180))
    for form, ways in dict(straight=['bd'], fork=['bd', 'a'], cross=['bd', 'ac']).items():
        runs('road-' + form, [(w, .02 * (form == 'straight')) for w in ways], ROAD)
        runs('paved-' + form, [(w, 0) for w in ways], PAVED, slabs(''.join(ways)))


# ------------------------------------------------------------ what stands on a tile, from the back to the front
def stand(name, draw, tiles=1):
    """The picture's middle is the middle of the plot, whose front corner lies 24 above the lower edge."""
    b.art = art = b.Art(name)
    draw()
    top, w = math.floor(art.top * .62) - 24, tiles * TILE_W + 100
    save(name, '<g transform="scale(.63 .62)">%s%s%s</g>' % ('\n'.join(art.body[:art.floor]), b.shadows(art.shade), '\n'.join(art.body[art.floor:])),
         (-w // 2, top, w, tiles * TILE_H + 24 - top), '<filter id="soft"><feGaussianBlur stdDeviation="3"/></filter>' + ''.join(art.defs), 'standing')


def scatter(n, apart, keep=.45):
    """Places all over a tile, the far ones first."""
    spots = []
    for i in range(400):
        p = random.uniform(keep, FIELDS - keep), random.uniform(keep, FIELDS - keep)
        if len(spots) < n and all(math.dist(p, q) > apart for q in spots):
            spots.append(p)
    return sorted(spots, key=sum)


def crown(x, y, s, c):
    """A leafy tree as the map shows it: round, low and full."""
    X, Y = px((x, y, 0))
    line([(X, Y), (X, Y - 12 * s)], 'timber', 6 * s)
    cast([(x + a * s, y + d * s, e * s) for a in (-.24, .24) for d in (-.24, .24) for e in (.1, .8)])
    for u, v, r, k in ((-13, 20, 14, -.1), (14, 20, 13, -.16), (1, 17, 15, -.08), (-6, 34, 16, .03), (9, 33, 14, -.03), (1, 45, 12, .08)):
        oval((X + u * s, Y - v * s), r * s, r * .92 * s, ball(tone(c, k)))


def wood(kind, look):
    if kind == 'palm':                                                # an oasis
        pad(4, '#BFC768', .9)
        if look == 2:
            for r, c in ((58, tone('sand', .25)), (50, '#D3F5EA'), (45, 'water')):
                oval((2.1, 2.2, 0), r * 1.2, r * .62, c)
        for x, y in scatter(3, 1.2):
            bush(x, y, random.uniform(1, 1.6), '#8FB84A')
    for x, y in scatter(8 if kind != 'palm' else (4, 5, 5)[look - 1], 1.02, .5):
        s = random.uniform(1.2, 1.6)
        if kind == 'palm' and look == 2 and math.dist((x, y), (2.1, 2.2)) < 1.1:
            continue
        if kind == 'leaf':
            crown(x, y, s, random.choice(('leaf', '#7BB73C', '#6BAF41')))
        elif kind == 'palm':
            palm(x, y, s * random.uniform(1, 1.45))
        else:
            pine(x, y, s * .95, random.choice(('#A9D0C6', '#94C3B8', '#B7DAD1') if kind == 'snow' else ('pine', '#47975A', '#3A8A60')))


def palm(x, y, s=1):
    X, Y = px((x, y, 0))
    cast([(x + a * s, y + c * s, e * s) for a in (-.2, .2) for c in (-.2, .2) for e in (.7, 1)])
    line([(X, Y), (X + 3 * s, Y - 24 * s), (X + 9 * s, Y - 50 * s)], tone('wood', -.05), 6 * s)
    line([(X - 1, Y), (X + 2 * s, Y - 24 * s), (X + 8 * s, Y - 50 * s)], tone('wood', .25), 2.5 * s)
    for u, v, k in ((-26, -2, -.2), (30, 2, -.25), (-18, -16, 0), (24, -13, -.08), (-27, 10, .06), (22, 15, -.1), (2, -20, .1)):
        shape([(X + 9 * s, Y - 50 * s), (X + (9 + u * .5) * s, Y - (58 - v * .3) * s), (X + (9 + u) * s, Y - (48 - v) * s),
               (X + (9 + u * .45) * s, Y - (50 - v * .35) * s)], down('#6DB548', k), 6 * s)


def peak(x, y, w, h, c='rock', snow=0.):
    """A mountain whose foot is 2 w wide, with a lit and a shaded side."""
    X, Y = px((x, y, 0))
    j = lambda v: v * random.uniform(.85, 1.15)
    ridge = [(0, -h), (j(.14) * w, -j(.74) * h), (-.02 * w, -j(.5) * h), (j(.16) * w, -j(.24) * h), (.05 * w, w * .3)]
    left = [(-j(.3) * w, -j(.62) * h), (-j(.52) * w, -j(.4) * h), (-j(.8) * w, -j(.16) * h), (-w, w * .05), (-.5 * w, w * .25)]
    right = [(j(.36) * w, -j(.58) * h), (j(.58) * w, -j(.34) * h), (j(.85) * w, -j(.12) * h), (w, w * .03), (.55 * w, w * .22)]
    place = lambda q: [(X + u, Y + v) for u, v in q]
    art = b.art
    art.floor = art.floor or len(art.body)
    art.shade.append(shape(place([(-.6 * w, 0), (.3 * w, -.1 * w), (1.45 * w, -.12 * w), (1.1 * w, .2 * w), (0, .34 * w)]), None, 30))
    shape(place(ridge[:1] + left + ridge[:0:-1]), down(c, .16), 9)
    shape(place(ridge[:1] + right + ridge[:0:-1]), down(c, -.24), 9)
    shape(place([ridge[1], ridge[2], ridge[3], (.3 * w, -.2 * h), (.34 * w, -.5 * h)]), down(c, -.12), 9)
    shape(place([left[0], (-.1 * w, -.55 * h), (-.22 * w, -.2 * h), (-.42 * w, .1 * w), left[2], left[1]]), down(c, .3), 9)
    if snow:
        f = lambda p, q, t: (p[0] + (q[0] - p[0]) * t, p[1] + (q[1] - p[1]) * t)
        e = snow
        shape(place([ridge[0], f(ridge[0], left[0], e * 1.5), f(ridge[0], (-.12 * w, -.5 * h), e), f(ridge[0], ridge[1], 1.25 * e + .2), ridge[0]]),
              '#FFFFFF', 5)
        shape(place([ridge[0], f(ridge[0], right[0], e * 1.4), f(ridge[0], (.2 * w, -.55 * h), e * .9),
                     f(ridge[0], ridge[1], 1.25 * e + .2)]), '#CFDDEA', 5)


RANGES = {                         # peaks: place, half width, height
    1: (((2.1, 1.3, 105, 150), (1.2, 2.4, 82, 96), (2.9, 2.7, 74, 78)), ((1.4, 1.5, 96, 118), (2.5, 2.0, 110, 160), (1.7, 3.0, 66, 62)),
        ((2.4, 1.2, 90, 120), (1.7, 2.2, 122, 172), (3.1, 2.6, 60, 60))),
    2: (((2.6, 2.2, 150, 200), (4.6, 3.0, 230, 330), (3.0, 5.0, 170, 200), (5.7, 5.4, 140, 130)),
        ((4.6, 1.8, 170, 230), (2.6, 3.2, 180, 220), (4.4, 4.6, 240, 310), (6.6, 4.4, 110, 110)),
        ((3.0, 2.0, 190, 260), (5.2, 3.0, 180, 230), (2.4, 4.6, 130, 140), (4.8, 5.2, 200, 230)))}


def mountain(c, snow, grow, tiles=1, look=1):
    n = tiles * FIELDS
    for x, y, w, h in RANGES[tiles][look - 1]:
        peak(x, y, w, h * random.uniform(.95, 1.1), c, snow)
    for i in range(5 * tiles):                                        # what grows along the two front borders
        p = random.uniform(.3, .95) * n, n - random.uniform(.3, .6)
        grow(*p[::random.choice((1, -1))], random.uniform(.8, 1.25))


HILLS = (((2.3, 1.8, 156, 84), (1.7, 2.7, 112, 46)), ((2.3, 1.7, 150, 74), (1.7, 2.9, 120, 50)), ((1.6, 1.9, 130, 60), (2.6, 2.5, 150, 70)),
         ((2.6, 1.6, 120, 52), (1.5, 2.1, 136, 78), (2.7, 2.9, 110, 44)))


def foot():
    """The foot of the mounds fades into the soil."""
    b.art.defs.append('<linearGradient id="fade" x2="0" y2="1"><stop offset=".5" stop-color="#FFF"/>'
                      '<stop offset=".95" stop-color="#000"/></linearGradient>'
                      '<mask id="foot" maskContentUnits="objectBoundingBox"><rect width="1" height="1" fill="url(#fade)"/></mask>')
    return ' mask="url(#foot)"'


def hill(c, look, grow):
    """Gentle ground with trees, flowers and stones."""
    soft = foot()
    for k, (x, y, w, h) in enumerate(HILLS[look - 1]):
        X, Y = px((x, y, 0))
        shape([(X - w, Y + 14), (X - w * .7, Y - h * .55), (X - w * .15, Y - h), (X + w * .36, Y - h * .9), (X + w * .8, Y - h * .4), (X + w, Y + 14),
               (X + w * .4, Y + h * .4), (X - w * .4, Y + h * .4)], ball(c), 70, soft)
        for u, v in ((-.62, -.2), (-.3, -.62), (.18, -.7), (.5, -.16), (-.1, .02)):
            x, y = X + (u + random.uniform(-.06, .06)) * w, Y + v * h
            for lean, high in (-5, 8), (0, 12), (5, 8):
                line([(x, y), (x + lean, y - high)], tone('leaf', .02), 2.6)
        for u, v in ((-.46, -.34), (-.4, -.28), (-.48, -.22)) if k == 0 else ((.3, -.42), (.37, -.34)):
            oval((X + u * w, Y + v * h), 3.6, 3.1, '#FFFFFF' if k else '#FFD95A')
    for x, y in scatter((1, 3, 1, 2)[look - 1], .8, 1.1):
        grow(x - .5, y - .5, random.uniform(.9, 1.3))


def drift(c, look, shade=.13, grow=None):
    """Blown sand or snow: a sharp crest between a bright and a shaded side."""
    soft = foot()
    for x, y, w, h in HILLS[look - 1]:
        X, Y = px((x, y, 0))
        place = lambda q: [(X + u * w, Y + v * h) for u, v in q]
        crest = [(.12, -.62), (-.04, -.2), (.16, .42)]
        shape(place([(-.08, -1), (.42, -.6), (1, .12), (.5, .42)] + crest[::-1]), down(c, -shade), 26, soft)
        shape(place([(-1, .14), (-.56, -.5), (-.08, -1)] + crest + [(-.4, .42)]), down(c, .1), 26, soft)
    for x, y in scatter((0, 3, 1, 2)[look - 1], .8, 1.1) if grow else ():
        grow(x - .5, y - .5, random.uniform(.9, 1.3))


def field(c, k):
    """Tilled land, a low plot without a farm; it lies flat."""
    rows = ''.join('M%.3f -.4V.4' % (-.38 + i * .095) for i in range(9))
    save('field-%d' % k, LIE % ('<rect x="-.45" y="-.45" width=".9" height=".9" rx=".12" fill="%s" opacity=".9"/>' % tone(c, -.06)
         + strokes(rows, (tone(c, -.2), .05, .5), (tone(c, .2), .035, .9)).replace('/>', ' stroke-linecap="round"/>')), (-130, -68, 260, 136))


# ------------------------------------------------------------ small things that keep plain ground alive
def bits():
    """Each lies around the picture's middle; put one or two anywhere on an empty tile."""
    def blades(X, c, s=1):
        shape([(X - 6 * s, 2), (X - 8 * s, -8 * s), (X - 2 * s, -2), (X, -13 * s), (X + 3 * s, -2), (X + 9 * s, -8 * s), (X + 6 * s, 2)], c, 1.5)

    def flowers(c):
        for x, y in ((-16, 2), (-7, -6), (2, 4), (9, -4), (17, 3)):
            line([(x, y + 5), (x, y)], tone('leaf', -.15), 1.8)
            oval((x, y), 3.4, 3, c)
            oval((x, y), 1.2, 1.1, 'gold' if c != 'gold' else 'rust')

    def stones(c):
        for x, y, r in ((-9, 1, 8), (4, 4, 6), (10, -3, 4.5)):
            oval((x + 2, y + 2), r * 1.2, r * .5, 'night', ' opacity=".15"')
            oval((x, y), r, r * .66, ball(c))

    def ripples():
        for x, y, w in ((-32, -4, 12), (4, 6, 14)):
            b.art.body.append('<path d="M%d %dq%d -6 %d 0t%d 0" fill="none" stroke="#DDF8F0" stroke-width="2.6" stroke-linecap="round" opacity=".6"/>'
                              % (x, y, w / 2, w, w))

    def drift(c):
        b.art.body.append('<path d="M-34 4Q-14 -9 4 -1T36 -2" fill="none" stroke="%s" stroke-width="4" stroke-linecap="round" opacity=".55"/>' % c)

    def reeds():
        oval((0, 4), 26, 9, tone('water', .1), ' opacity=".8"')
        for x, h in ((-12, 22), (-6, 30), (1, 24), (8, 32), (14, 20)):
            line([(x, 3), (x + 2, -h)], tone('leaf', -.1), 2.4)
            line([(x + 2, -h), (x + 2, -h + 8)], 'timber', 4.5)

    def cactus():
        oval((6, 2), 14, 4, 'night', ' opacity=".16"')
        for q, w in (((0, 0, 0, -30), 9), ((-11, -20, -11, -13, -2, -9), 6), ((11, -24, 11, -17, 2, -13), 6)):
            line(list(zip(q[::2], q[1::2])), '#5FA65A', w)
            line([(a - 1.5, c) for a, c in zip(q[::2], q[1::2])], '#86C377', w * .3)
    for name, f in dict(grass=lambda: (blades(-7, tone('leaf', -.02)), blades(8, tone('leaf', .1), .8)), daisies=lambda: flowers('white'),
                        buttercups=lambda: flowers('gold'), poppies=lambda: flowers('#FF7A6B'), stones=lambda: stones('rock'),
                        pebbles=lambda: stones('#E2B877'), shrub=lambda: bush(0, 0, 1.2), ripples=ripples,
                        drift=lambda: drift('#C3D9E6'), dunes=lambda: drift('#E0BC7C'), reeds=reeds, cactus=cactus).items():
        b.art = b.Art(name)
        f()
        save('bit-' + name, '\n'.join(b.art.body), (-40, -40, 80, 56), ''.join(b.art.defs))


def wall(axis, turret=False):
    """The rampart of a ring; it fills its tile from border to border."""
    T = (lambda a, c: (a, c)) if axis == 'x' else (lambda a, c: (c, a))
    size = T(FIELDS + .04, .62)
    for f in box(*T(0, 1.7), *size, 1.25, 'stone', r=0):
        f.stones(n=.3)
    battlements(*T(.12, 1.7), *T(FIELDS - .2, .62), 1.25, 'stone', .22)
    if turret:
        L, R = box(1.45, 1.45, 1.1, 1.1, 1.75, 'stone')
        L.stones().banner(.4, 1.4, 'red', .32, .75)
        R.stones()
        battlements(1.4, 1.4, 1.2, 1.2, 1.75, 'stone', .24)


def bridge(axis):
    """A humped stone bridge for a road along the axis."""
    T = (lambda a, c, z: (a, c, z)) if axis == 'x' else (lambda a, c, z: (c, a, z))
    A, B, n, s = 1.5, 2.5, 3.2, [i / 14 for i in range(15)]
    z, o = (lambda t: .06 + .42 * math.sin(t * math.pi)), (FIELDS - n) / 2
    cast([T(o, A, 0), T(o + n, A, 0), T(o, B, 0), T(o + n, B, 0), T(2, B, .5)])
    bar([T(o + n * t, A, z(t) + .12) for t in s], 'stone', 10)
    shape([T(o + n * t, A, z(t)) for t in s] + [T(o + n * t, B, z(t)) for t in s[::-1]], tone('earth', .25), 1)
    arch = [T(2 - .95 * math.cos(a * math.pi / 10), B, -.16 + .46 * math.sin(a * math.pi / 10)) for a in range(11)]
    shape([T(o + n * t, B, z(t) + .1) for t in s] + [T(o + n, B, -.1)] + arch[::-1] + [T(o, B, -.1)], down('stone', -.02 if axis == 'x' else -.2), 1)
    bar([T(o + n * t, B, z(t) + .14) for t in s], 'stone', 10)


def nature():
    lands = (('', 'rock', 0, pine), ('-snow', '#B4B4BE', .42, lambda x, y, s: pine(x, y, s, '#94C3B8')),
             ('-dry', '#DDA06C', 0, lambda x, y, s: rock(x, y, s, '#DDA06C')))
    for i in (1, 2, 3):
        for kind in 'leaf', 'pine', 'snow', 'palm':
            stand('wood-%s-%d' % (kind, i), lambda: wood(kind, i))
        for land, c, snow, grow in lands:
            stand('mountain%s-%d' % (land, i), lambda: mountain(c, snow, grow, 1, i))
            stand('massif%s-%d' % (land, i), lambda: mountain(c, snow or .3 * (not land), grow, 2, i), 2)
    for i in (1, 2, 3, 4):
        stand('hill-%d' % i, lambda: hill('#A0CF54', i, lambda x, y, s: crown(x, y, s, 'leaf')))
        stand('hill-snow-%d' % i, lambda: drift('#E6F0F6', i, .08, lambda x, y, s: pine(x, y, s, '#A9D0C6')))
        stand('dune-%d' % i, lambda: drift('#F0D092', i))
    for i in (1, 2):
        field(('#DDC65A', '#C6D25E')[i - 1], i)
    for axis in 'x', 'y':
        stand('wall-' + axis, lambda: wall(axis))
        stand('wall-%s-tower' % axis, lambda: wall(axis, True))
        stand('bridge-' + axis, lambda: bridge(axis))
    bits()


def main():
    soil()
    sea()
    lines()
    nature()


if __name__ == '__main__':
    main()

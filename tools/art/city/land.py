"""The land under the city, 3072 x 3072: land-1.svg (a young settlement), land-2.svg (a town), land-3.svg (a rich city);
field-1.svg to field-4.svg, the crops as they grow.

    python3 land.py
"""
import json
import math
import random
import sys

import scenery as s
import places
from places import SHEEP, along, field, inside, rect, wet
from scenery import b, city, plans, px, tone

PLACES = json.loads(places.FILE.read_text())
SIZE, CELL = 3072, 12
city.OX, city.OY = SIZE // 2, 0                          # where field 0, 0 lies
FLAT = 'transform="matrix(49 25 -49 25 0 0)"'            # for shapes that are given in fields
PAVING = dict(path=(('earth', .36), ('earth', .38), ('cobble', .4)), lane=(('earth', .52), ('earth', .56), ('cobble', .62)),
              street=(('earth', .66), ('cobble', .84), ('slab', .94)))
LAYERS = dict(earth=lambda w: ((tone('earth', -.14), w + .14), (tone('earth', .12), w), (tone('earth', .3), w * .45)),
              cobble=lambda w: ((tone('rock', .02), w + .14), ('url(#cobble)', w)),
              slab=lambda w: ((tone('rock', -.06), w + .2), (tone('stone', .4), w + .06), ('url(#slab)', w - .1)))
look = 1


def way(n):
    return field(*PLACES['path']['paht_p%d' % n])


def patches(kind):
    """Rectangles of ground: the middle in fields, its size along x and y."""
    found = PLACES[kind]
    return [(*field(p['x'], p['y']), *p['fields']) for p in (found.values() if isinstance(found, dict) else found)]


# ------------------------------------------------------------ what is taken: nothing may stand there or reach over it
taken = set()


def take(x, y, r=.5, w=0, d=0):
    """Marks the ground around a place, r in fields; or a patch of w x d with a rim of r."""
    if w or d:
        for i in range(math.ceil(w * 2) + 1):
            for j in range(math.ceil(d * 2) + 1):
                take(x - w / 2 + min(i / 2, w), y - d / 2 + min(j / 2, d), r)
        return
    X, Y = (x - y) * 49 + city.OX, (x + y) * 25
    for i in range(int(-r * 69 // CELL), int(r * 69 // CELL) + 1):
        for j in range(int(-r * 35 // CELL), int(r * 35 // CELL) + 1):
            if (i * CELL / 69) ** 2 + (j * CELL / 35) ** 2 <= r * r:
                taken.add((int(X // CELL) + i, int(Y // CELL) + j))


def free(x, y, w=26, h=70):
    """Whether something w to each side and h high can stand there."""
    X, Y = (x - y) * 49 + city.OX, (x + y) * 25
    return not any((int((X + u) // CELL), int((Y - v) // CELL)) in taken
                   for u in (-w, -w / 2, 0, w / 2, w) for v in range(-4, int(h) + 1, 10) if abs(u) < w or v > h * .3)


# ------------------------------------------------------------ the ground
def stroke(points, paint, width, more=''):
    """A soft band, width in fields."""
    city.land.append('<path d="%s" fill="none" stroke="%s" stroke-width="%.2f" stroke-linecap="round" stroke-linejoin="round" %s%s/>'
                     % (city.curve(points), paint, width, FLAT, more))


def slab(x, y, w, d, paint, r):
    city.land.append('<rect x="%.2f" y="%.2f" width="%.2f" height="%.2f" rx="%.2f" fill="%s" %s/>' % (x - w / 2, y - d / 2, w, d, r, paint, FLAT))


def meadow():
    city.land.append('<g filter="url(#hazy)">')
    for i in range(420):
        x, y = field(random.uniform(0, SIZE), random.uniform(0, SIZE))
        r, k = random.uniform(1, 4), random.choice((-.22, -.12, .14, .26))
        city.flat(b.shape, [(x + r * math.cos(a) * random.uniform(.7, 1.2), y + r * math.sin(a) * random.uniform(.7, 1.2), 0)
                            for a in (0, .8, 1.6, 2.4, 3.1, 3.9, 4.7, 5.5)], tone('grass', k), 99, ' opacity=".4"')
    city.land.append('</g>')


def waters():
    shore = [(x - city.OX, SIZE - y) for x, y in PLACES['sea']]
    sea, river = city.curve(shore, True), [field(*p) for p in PLACES['river']]
    band = lambda colour, w, more='': city.land.append('<path d="%s" fill="none" stroke="%s" stroke-width="%d"%s/>' % (sea, colour, w, more))
    band(tone('grass', -.2), 70)
    band(tone('sand', .2), 56)
    for w, c, k in ((2.75, 'grass', -.2), (2.45, 'sand', .2), (2.1, 'water', .35), (1.85, 'water', 0)):
        stroke(river, tone(c, k), w)
    if look > 1:                                                    # embankments where the river runs through the town
        for w, c, k in ((2.25, 'rock', -.04), (2.13, 'stone', .3), (1.97, 'stone', -.25)):
            stroke(river[5:11], tone(c, k), w)
        stroke(river, tone('water', 0), 1.85)
    stroke([(x - .25, y - .25) for x, y in river], tone('water', .16), .7, ' opacity=".5"')
    city.land.append('<clipPath id="sea"><path d="%s"/></clipPath><g clip-path="url(#sea)"><path d="%s" fill="%s"/>' % (sea, sea, tone('water', 0)))
    for w, k, o in ((230, .18, .3), (130, .25, .35), (62, .35, .5), (16, .8, .55)):
        band(tone('water', k), w, ' opacity="%g"' % o)
    (x, y), (X, Y) = PLACES['river'][-2:]                           # no surf where the river comes in
    city.land.append('<path d="M%d %dL%d %d" stroke="%s" stroke-width="92" filter="url(#mouth)"/>'
                     % (x - city.OX, SIZE - y, X - city.OX + 90, SIZE - Y, tone('water', 0)))
    city.land.append('<path d="%s" fill="url(#deep)"/></g>' % sea)
    for p, q in zip(river, river[1:]):
        for v in along(p, q, .3):
            take(*v, 1.25)
    for p, q in zip(PLACES['sea'], PLACES['sea'][1:]):
        for v in along(p, q, 20):
            take(*field(*v), .75)
    for x in range(0, SIZE, CELL):
        for y in range(0, SIZE, CELL):
            if inside(x + CELL / 2, SIZE - y - CELL / 2, PLACES['sea']):
                taken.add((x // CELL, y // CELL))
    for x, y, r in PLACES['ponds']:
        city.flat(s.pond, *field(x, y), r)
        take(*field(x, y), r * 1.3)
    for x, y, r in PLACES['islands']:
        city.flat(s.island, x - city.OX, SIZE - y, r)
        for i in range(int(r / 8)):
            a, d = random.uniform(0, 6.3), random.uniform(0, .6) * r
            plant(random.choice(trees), *field(x + d * math.cos(a), y + d * math.sin(a) * .5), random.uniform(.6, .95))
        for a in (.4, 1.1, 2.2, 2.7):
            city.up(b.rock, *field(x + r * 1.05 * math.cos(a), y - r * .55 * math.sin(a)), random.uniform(.5, 1.1))


def roads():
    chains = {kind: [[way(n) for n in chain] for chain in PLACES['roads'][kind]] for kind in PAVING}
    for p in PLACES['plots']:                                       # from the last way point to the nearest side
        x, y, X, Y = rect(p)
        a, u, v = way(p['way']), (x + X) / 2, (y + Y) / 2
        chains['path'].append([a, min(((u, Y), (X, v), (x, v), (u, y)), key=lambda side: math.dist(a, side))])
    paint = {kind: LAYERS[PAVING[kind][look - 1][0]](PAVING[kind][look - 1][1]) for kind in PAVING}
    for part in (slice(0, 1), slice(1, 3)):                         # all kerbs lie under all paving
        for kind in PAVING:
            for colour, w in paint[kind][part]:
                for chain in chains[kind]:
                    stroke(chain, colour, w)
    for chain in sum(chains.values(), []):
        for p, q in zip(chain, chain[1:]):
            for v in along(p, q, .2):
                take(*v, .5)


def squares():
    for p, (x, y, w, d) in zip(PLACES['squares'], patches('squares')):
        r = min(w, d) / 2 if p['kind'] in ('heroes', 'throne') else .6
        sand = look == 1 or p['kind'] == 'drill'
        rims = ((-.2, tone('earth', -.14)),) if look == 1 else ((-.2, tone('rock', 0)), (0, tone('stone', .35)), (.3, tone('stone', -.05)))
        for g, colour in rims + ((.4, tone('earth', .2) if sand else 'url(#%s)' % ('cobble', 'slab')[look - 2]),):
            slab(x, y, w - g, d - g, colour, r - g / 2)
        for i in range(round(w * d * sand)):
            u, v = x + random.uniform(-.45, .45) * w, y + random.uniform(-.42, .42) * d
            city.flat(b.oval, (u, v, 0), random.uniform(3, 5), 2.4, tone('earth', random.choice((-.1, -.05, .4))))
        take(x, y, .5, w, d)
    for name in ('crowds', 'crowds_army1', 'crowds_army2', 'crowds_army3', 'crowds_army4'):
        city.flat(s.inlay, *field(*PLACES['points'][name]), 1.35, 1 if 'army' in name else look)
    city.flat(s.inlay, *field(*PLACES['points']['fountain']), 1.1, look)
    city.up(s.gathering, *field(*PLACES['points']['crowds']), look)
    city.up(s.fountain, *field(*PLACES['points']['fountain']), look)


def fields():
    for i, (x, y, w, d) in enumerate(patches('fields') + patches('acres')[:(1, 3, 4)[look - 1]]):
        city.flat(s.acre, x - w / 2, y - d / 2, w, d, 1 if i < 2 else 4 - i % 3)
        take(x, y, .5, w, d)


def quarry():
    x, y = field(*PLACES['points']['floor_stone'])
    city.flat(s.diggings, x, y)
    for i in range(9):
        city.up(b.rock, x + 1.1 * math.cos(i * 2.4) * (i / 9) ** .5, y + 1.1 * math.sin(i * 2.4) * (i / 9) ** .5, random.uniform(.5, .95))
    take(x, y, 1.5)


def plots():
    for p in PLACES['plots']:
        x, y, X, Y = rect(p)
        take((x + X) / 2, (y + Y) / 2, .3, X - x, Y - y)
        if p['kind'] != 'door':
            mark = city.drawn(s.mooring if p['kind'] == 'dock' else s.site, p['fields'])
            city.land.append('<g transform="translate(%.1f %.1f)">%s</g>' % ((x - y) * 49, (x + y) * 25, mark))


def highland():
    low = [(x, SIZE - y) for x, y in PLACES['cliff']]
    for f, dx, dy, h in ((1, 0, 0, 92), (.64, -40, -90, 70)):       # two steps
        edge = [v for p, q in zip(low, low[1:]) for v in along((p[0] * f + dx, p[1] * f + dy), (q[0] * f + dx, q[1] * f + dy), 62)[:-1]]
        city.flat(s.cliff, [(x - city.OX, y) for x, y in edge], h)
        for x, y in edge:
            for v in range(0, h + 20, 10):
                take(*field(x, SIZE - y - v))
    for f in PLACES['falls']:                                       # the river comes down in two falls
        (u, v), x, y = f['source'], f['x'], SIZE - f['y']
        city.flat(s.fall, x - city.OX, y, f['half'], f['deep'], (u - city.OX, SIZE - v))
        for v in range(SIZE - v, y + f['deep'], 20):
            take(*field(x, SIZE - v), 1)


# ------------------------------------------------------------ what people have put there
def walls():
    for p in PLACES['towers']:
        city.up(s.wall_tower, *field(*p), look)
        take(*field(*p), 1)
    for (x, y), (X, Y) in [(field(*p), field(*q)) for p, q in PLACES['walls']]:
        flat = abs(y - Y) < .3
        a, e = sorted((x, X) if flat else (y, Y))
        for i in range(math.ceil(e - a)):
            at = min(a + i, e - 1)
            city.up(s.palisade if look == 1 else s.rampart, *((at, y) if flat else (x, at)), flat)
            take(*((at + .5, y + .2) if flat else (x + .2, at + .5)), .9)


def waterside():
    for p, q in PLACES['bridges']:
        over = [v for v in along(way(p), way(q), .1) if wet((v[0] - v[1]) * 49 + city.OX, SIZE - (v[0] + v[1]) * 25, PLACES)]
        city.up(s.bridge, over[0][0], over[0][1] - .2, over[-1][1] + .3, look)
    x, y, w, d = patches('squares')[0]
    for u, f, *how in ((-4, b.barrel), (-3.7, b.crate), (-3.2, b.sack)) if look == 1 else ():
        city.up(f, x + u, y + d / 2 - .55, *how)
    if look > 1:
        city.flat(s.quay, x - w / 2 + .3, y + d / 2 + .05, w - .6)
    x, y = field(*PLACES['buttons']['Button_SeaWar'])
    city.up(s.jetty, x - 2.6, y - .3, 3)
    for p, c in list(zip(PLACES['boats'], ('gold', 'blue', 'red')))[:look]:
        city.up(plans.boat, *field(*p), .9, c)


def adorn():
    """What a town affords itself: flower beds, lamps, and at last hedges along the streets."""
    for x, y, w, d in patches('gardens')[:(0, 9, 99)[look - 1]]:
        city.up(s.bed, x - w / 2, y - d / 2, w, d)
        take(x, y, .3, w, d)
    lamps = []
    for p, q, side in [(way(p), way(q), side) for chain in PLACES['roads']['street'] for p, q in zip(chain, chain[1:]) for side in (-.78, .78)]:
        n, run = math.dist(p, q), []
        u, v = (q[0] - p[0]) / n, (q[1] - p[1]) / n
        for x, y in along(p, q, .5) + [p]:
            X, Y = x - v * side, y + u * side
            near = min([math.dist((X, Y), lamp) for lamp in lamps] + [99])
            h = next((h for h in (44, 24) if free(X, Y, 3, h)), 0)
            if h and look > 1 and near > (5, 2.6)[look - 2]:
                city.up(s.lamp, X, Y, h / 70, look)
                lamps.append((X, Y))
            elif near > .5 and free(X, Y, 9, 10) and (x, y) != p:
                run.append((X, Y))
                continue
            if look == 3 and len(run) > 2 and max(abs(u), abs(v)) > .99:
                city.up(s.hedge, *min(run), *max(run))
            run = []


# ------------------------------------------------------------ what grows
trees = []                                               # three leafy ones and two pines, as known() gives them


def known(f, *how):
    """Draws a thing once; gives its name and its shadow."""
    own, city.pen.shade = city.pen.shade, ['']
    name = 't%d' % len(city.defs)
    city.defs.append('<g id="%s">%s</g>' % (name, city.drawn(f, 0, 0, *how)))
    dark, city.pen.shade = ''.join('<path d="%s"/>' % d for d in city.pen.shade if d), own
    return name, dark


def plant(thing, x, y, size):
    move = 'transform="translate(%.0f %.0f) scale(%.2f)"' % (*px((x, y, 0)), size)
    city.stand.append((x + y, '<use xlink:href="#%s" %s/>' % (thing[0], move)))
    city.shade.append('<g %s>%s</g>' % (move, thing[1]))


def forest():
    """Trees in groups where nothing else is, the closer together the farther from everything."""
    for p in PLACES['trees']:                                       # the two that the woodcutters work at
        plant(trees[0], *field(*p), 1.35)
    for p in [PLACES['points']['wood_%d' % n] for n in (1, 2, 3, 4)] + [PLACES['path']['paht_p%d' % n] for n in SHEEP]:
        take(*field(*p), 1.1)
    for v in range(-10, SIZE + 90, 28):
        for u in range(0, SIZE + 40, 40):
            random.seed(u * 5000 + v)                               # each tree has its own dice, so it stays when the town grows
            U, V = u + random.uniform(-24, 24), v + random.uniform(-18, 18)
            x, y = field(U, SIZE - V)
            if free(x, y):
                wild = sum(free(x + 2.4 * math.cos(a), y + 2.4 * math.sin(a)) for a in range(7))
                thick = (math.sin(U * .011 + V * .004) + math.sin(V * .013 - U * .006 + 2) + .7 * math.sin(U * .024 + V * .019)
                         + random.uniform(-.5, .5))
                north = .45 + .45 * math.sin(U / 390 + 2) * math.cos(V / 470) + (V < 900) * .3
                if thick > 1.5 + .2 * look - .3 * wild:
                    plant(random.choice(trees[3:] if random.random() < north else trees[:3]), x, y, random.uniform(.75, 1.12))


def greenery():
    """Small trees, bushes and flowers between the houses."""
    small = [known(b.bush, 1, c, fruit) for c, fruit in (('leaf', None), ('#5DA84A', 'red'), ('#86BE3C', 'cream'), ('pine', None))]
    middles = [((x + X) / 2, (y + Y) / 2) for x, y, X, Y in map(rect, PLACES['plots'])]
    for i in range(20000):
        random.seed(i)
        x, y = field(random.uniform(0, SIZE), random.uniform(0, SIZE))
        if i % 2:                                                   # more of them near the houses
            x, y = (v + random.gauss(0, 2.6) for v in random.choice(middles))
        size, kind = random.uniform(.6, .85), i % 9
        if kind < 4 and free(x, y, 20 * size, 68 * size):
            group = random.choice((trees[:3], trees[:3], trees[3:]))
            for j in range(random.choice((1, 2, 3, 4))):
                u, v, size = x + random.uniform(-.8, .8) * (j > 0), y + random.uniform(-.8, .8) * (j > 0), random.uniform(.6, .9)
                if free(u, v, 20 * size, 68 * size):
                    plant(random.choice(group), u, v, size)
            take(x, y, random.choice((1, 2, 3)))
        elif kind == 4 and free(x, y, 14, 20):
            plant(random.choice(small), x, y, size + .2)
            take(x, y)
        elif kind == 5 and free(x, y, 10, 6):
            city.flat(city.flowers, x, y, random.choice(('white', 'gold', '#FF9EC0', '#FF7A6B', 'white')))
            take(x, y)
        elif kind == 6 and free(x, y, 6, 8):
            city.flat(s.tuft, x, y)


# ------------------------------------------------------------ the pictures
def stones(name, n, colour):
    """Paving in rows, n stones to a field."""
    w = 1 / n
    rows = ''.join('<rect x="%.3f" y="%.3f" width="%.3f" height="%.3f" rx="%.3f" fill="%s"/>' % (
        (i + j % 2 / 2 + .04) * w, (j + .04) * w, w * .92, w * .92, w * .2, tone(colour, (.12, .2, .26, .16, .22)[(i * 3 + j) % 5]))
        for j in range(4) for i in range(-1, 4))
    return '<pattern id="%s" width="%.3f" height="%.3f" patternUnits="userSpaceOnUse"><rect width="2" height="2" fill="%s"/>%s</pattern>' % (
        name, 4 * w, 4 * w, tone(colour, -.02), rows)


def svg(box, defs, body):
    return '\n'.join(['<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="%g %g %g %g" width="%g" height="%g">'
                      % (*box, *box[2:]), '<defs>', *defs, '</defs>', *body, '</svg>\n'])


def land():
    city.pen = b.Art('land')
    for things in (city.land, city.stand, city.shade, city.defs, taken):
        things.clear()
    trees[:] = [known(b.tree, 1, c) for c in ('leaf', '#86BE3C', '#5DA84A')] + [known(b.pine, 1, c) for c in ('pine', '#4C9A52')]
    for i, part in enumerate((meadow, waters, roads, squares, fields, quarry, plots, highland, walls, waterside, adorn, forest, greenery)):
        random.seed(i)
        part()
    blur = '<filter id="%s" x="-5%%" y="-5%%" width="110%%" height="110%%"><feGaussianBlur stdDeviation="%g"/></filter>'
    fade = '<linearGradient id="%s" gradientUnits="userSpaceOnUse" x1="%d" y1="%d" x2="%d" y2="%d">%s</linearGradient>'
    stop = '<stop offset="%g" stop-color="%s" stop-opacity="%g"/>'
    return svg((0, 0, SIZE, SIZE), [
        blur % ('soft', 3), blur % ('hazy', 14),
        fade % ('turf', 0, 0, SIZE, SIZE, stop % (0, '#A6D258', 1) + stop % (.5, '#93C44D', 1) + stop % (1, '#7DB748', 1)),
        fade % ('deep', 200, 1000, 1300, 0, stop % (0, '#3DB6BF', 0) + stop % (1, '#1F7FA0', 1)),
        '<filter id="mouth" filterUnits="userSpaceOnUse" x="1000" y="2200" width="800" height="800"><feGaussianBlur stdDeviation="12"/></filter>',
        fade % ('far', 0, 0, 420, 760, stop % (0, '#FFF6D8', .5) + stop % (1, '#FFF6D8', 0)),
        stones('cobble', 5, '#DDCBA6'), stones('slab', 2.5, '#E6D8BC'), *city.defs, *city.pen.defs], [
        '<rect width="%d" height="%d" fill="url(#turf)"/>' % (SIZE, SIZE), '<g transform="translate(%d 0)">' % city.OX, *city.land,
        '<g fill="#3A2450" opacity=".32" filter="url(#soft)">', *city.shade, *('<path d="%s"/>' % d for d in city.pen.shade), '</g>',
        *(thing for _, thing in sorted(city.stand, key=lambda t: t[0])), '</g>', '<rect width="1700" height="900" fill="url(#far)"/>'])


def crops(stage):
    city.pen = b.Art('crops')
    _, _, w, d = patches('fields')[0]
    body = city.drawn(s.acre, 0, 0, w, d, stage)
    return svg((-d * 49, -20, (w + d) * 49, (w + d) * 25 + 20), city.pen.defs, [body])


def main(*looks):
    global look
    for look in map(int, looks):
        b.save('city/land-%d.svg' % look, land())
    if not looks:
        for stage in (1, 2, 3, 4):
            b.save('city/field-%d.svg' % stage, crops(stage))


if __name__ == '__main__':
    main(*sys.argv[1:])

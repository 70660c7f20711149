"""A world of 1201 x 1201 tiles from a seed: coasts, mountains, rivers, climates, roads and city-states.

    python3 worldmap.py [seed]          # res/map/world.map, res/config/unionCity.json

Roads meet every 50 tiles. The middle crossing has the throne, those of res/config/fort.json a fort, and every
other one a city-state beside it.

world.map is zlib data: a byte of soil for every tile, row by row, then a byte of floor for every tile.
Soil: the low half is a number in SOILS, the high half says where a river leaves (RIVER, added up).
Floor: see FLOOR; roads have the ids 61 (along y), 66 (along x) and 71 (crossing), a plot 80 + 10 x resource + level.
"""
import heapq
import json
import math
import pathlib
import random
import sys
import zlib

N, STEP, MID = 1201, 50, 600       # tiles a side, from fort to fort, the throne
G, CELL = 301, 4                   # the rough map: points a side, tiles from point to point
SOILS = 'turf dark light meadow forest marsh dry sand dune rock snow ice sea deep'.split()
FLOOR = {n: i for i, n in enumerate('none under leaf pine snowpine palm reeds field hill snowhill dune mountain snowmountain drymountain '
                                    'massif snowmassif drymassif'.split())}
RIVER = dict(a=1, b=2, c=4, d=8)   # up right, down right, down left, up left
SIDES = ((0, -1, 1, 4), (1, 0, 2, 8), (0, 1, 4, 1), (-1, 0, 8, 2))       # step, its side, the side seen from there


def wall(x, y):
    """The rim, 2 to 6, whose wall stands on a tile, or 0; forts are its gates, water and mountains its gaps."""
    d = max(abs(x - MID), abs(y - MID))
    fort = all(min(v % STEP, -v % STEP) < 2 for v in (x, y))
    return (650 - d) // 100 if d % 100 == 50 and d < 500 and not fort else 0


def noise(size, cell, octaves=3):
    """A square of soft random values from 0 to 1 that repeats at its borders."""
    out = [[0] * size for i in range(size)]
    for o in range(octaves):
        n = max(2, round(size / cell * 2 ** o))
        dots = [[random.random() for i in range(n)] for j in range(n)]
        ease = [(int(i * n / size), (i * n / size) % 1) for i in range(size)]
        ease = [(i, (i + 1) % n, t * t * (3 - 2 * t)) for i, t in ease]
        rows = [[r[i] + (r[j] - r[i]) * t for i, j, t in ease] for r in dots]
        for row, (i, j, t) in zip(out, ease):
            p, q = rows[i], rows[j]
            for x in range(size):
                row[x] += (p[x] + (q[x] - p[x]) * t) * .5 ** o
    low, high = min(map(min, out)), max(map(max, out))
    return [[(v - low) / (high - low) for v in row] for row in out]


def relief():
    """Height of the rough map: below 0 lies the sea, above .5 the mountains."""
    coast, hills, chain, gaps, bend = noise(G, 60, 5), noise(G, 40, 4), noise(G, 120, 3), noise(G, 30, 2), noise(G, 80, 3)
    gulf = random.randrange(4)
    near = lambda p: min(p * CELL % STEP, -p * CELL % STEP) <= 4
    high = []
    for y in range(G):
        row = []
        for x in range(G):
            u, v = x / (G - 1) * 2 - 1, y / (G - 1) * 2 - 1
            edge = 1 - max(abs(u), abs(v), math.hypot(u, v) * .84)
            for i in range(gulf):
                u, v = -v, u
            h = min(edge * 2.6 - .2, .2) + edge * .25 + (coast[y][x] - .5) * max(.1, .9 - edge * 3) * min(1, .2 + edge * 8)
            inlet = abs(v + .4 + (bend[y][x] - .5) * .9) - .2 * max(0, u - .1) ** .7          # a great gulf
            h = min(h, inlet * 4) if u > .1 else h
            ridge = max(0, 1 - abs(chain[y][x] * 3 % 1 - .5) * 7.5) * min(1, max(0, gaps[y][x] * 3 - .75))   # long chains with passes
            h += ridge * .6 * min(1, max(0, h * 5)) + (hills[y][x] - .5) * .1
            if near(x) and near(y) and h > -.02 or math.hypot(u, v) < .06:                    # forts and throne stand on plains
                h = min(max(h, .08), .44)
            row.append(h)
        high.append(row)
    return high


def drain(high):
    """Where the water of every point flows, so that all of it reaches the sea; how much comes together; the lakes."""
    down, order, heap, lakes = {}, [], [], set()
    fort = lambda p: min(p * CELL % STEP, -p * CELL % STEP) <= 5
    for y in range(G):
        for x in range(G):
            if high[y][x] <= 0 or x in (0, G - 1) or y in (0, G - 1):
                down[x, y] = None
                heapq.heappush(heap, (high[y][x], 0, x, y))
    while heap:
        h, level, x, y = heapq.heappop(heap)
        order.append((x, y))
        for dx, dy, *_ in SIDES:
            p = x + dx, y + dy
            if p not in down and 0 <= p[0] < G and 0 <= p[1] < G:
                down[p] = x, y
                own = high[p[1]][p[0]]
                if own < level - .045:
                    lakes.add(p)
                wild = own + random.random() * .06 + 9 * (fort(p[0]) and fort(p[1]))
                heapq.heappush(heap, (max(h + random.random() * .001, wild), max(level, own), *p))
    flow = dict.fromkeys(down, 1)
    for p in reversed(order):
        if down[p]:
            flow[down[p]] += flow[p]
    return down, flow, lakes


def spread(field, y):
    """One row of tiles from the rough map."""
    i, t = divmod(y, CELL)
    p, q, t = field[i], field[min(i + 1, G - 1)], t / CELL
    r = [a + (c - a) * t for a, c in zip(p, q)]
    return [a + (c - a) * k / CELL for a, c in zip(r, r[1:]) for k in range(CELL)] + r[-1:]


def stream(p, q):
    """The tiles from p to q; a river crosses the line of a road straight."""
    (x, y), out = p, [p]
    while (x, y) != q:
        u, v = q[0] - x, q[1] - y
        along = True if x % STEP == 0 else False if y % STEP == 0 else random.random() * (abs(u) + abs(v)) < abs(u)
        x, y = (x + (u > 0) - (u < 0), y) if along else (x, y + (v > 0) - (v < 0))
        out.append((x, y))
    return out


def build(seed=12):
    """The soil and the floor of every tile, two flat lists of bytes."""
    part = lambda name: random.seed('%s %s' % (name, seed))           # so that a change in one part leaves the others alone
    part('relief')
    high = relief()
    part('water')
    down, flow, lakes = drain(high)
    for x, y in lakes:
        if high[y][x] < .5 and not all(min(p * CELL % STEP, -p * CELL % STEP) <= 5 for p in (x, y)):
            high[y][x] = -.05
    part('climate')
    wet, warm = noise(G, 50, 3), noise(G, 60, 3)
    fine, rough, grove = noise(256, 9, 2), noise(211, 6, 2), noise(233, 5, 2)
    S, F = {n: i for i, n in enumerate(SOILS)}, FLOOR
    soil, floor = bytearray(N * N), bytearray(N * N)
    for y in range(N):
        a, c, d = fine[y % 256], rough[y % 211], grove[y % 233]
        for x, (h, w, t) in enumerate(zip(spread(high, y), spread(wet, y), spread(warm, y))):
            i, e, f, g = y * N + x, a[x % 256] - .5, c[x % 211] - .5, d[x % 233]
            h += e * .05
            t = (x + y) / (2 * N) + (t - .5) * .22 + f * .05 - max(0, h - .3) * .2          # north is cold
            w += e * .25
            if h <= 0:
                soil[i] = S['sea'] if h > -.07 else S['deep']
                continue
            cold, hot, trees = t < .27, t > .71, g + (w - .5) * .5
            if cold:
                s = 'ice' if f < -.2 else 'snow'
            elif hot:
                s = 'dry' if w > .56 or t < .75 else 'dune' if f < -.12 else 'sand'
            else:
                s = 'marsh' if w > .7 and h < .16 else 'forest' if trees > .6 else \
                    'meadow' if e < -.16 else 'light' if f > .1 else 'dark' if f < -.14 else 'turf'
            o = 'none'
            if h > .46:
                s = s if cold else 'dry' if hot else 'rock'
                o = 'snowmountain' if cold or h > .72 and not hot else 'drymountain' if hot else 'mountain'
                o = o if random.random() < .75 else 'none'
            elif s == 'marsh':
                o = 'reeds' if random.random() < .4 else 'none'
            elif trees > (.92 if hot else .66):
                o = 'snowpine' if cold else 'palm' if hot else 'pine' if t < .4 + e * .3 else 'leaf'
            elif random.random() < (.3 if h > .36 else .02):
                o = 'snowhill' if cold else 'dune' if hot else 'hill'
            soil[i], floor[i] = S[s], F[o]
    for i in range(N + 1, N * N):                                     # four mountains make a great one
        four, k = (i, i - 1, i - N, i - N - 1), floor[i]
        if F['mountain'] <= k <= F['drymountain'] and all(floor[j] == k for j in four) and random.random() < .6:
            for j in four:
                floor[j] = F['under']
            floor[i] = k + 3
    part('rivers')
    node = lambda p: tuple(v * CELL + random.Random(p[0] * 999 + p[1] + k).randint(-1, 1) for k, v in enumerate(p))
    spot = lambda p: tuple(min(max(v + (v % STEP == 0), 1), N - 2) for v in node(p))
    water, after = S['sea'], {}
    for p, n in flow.items():
        if n > 110 and down[p]:
            way = stream(spot(p), spot(down[p]))
            after.update((a, c) for a, c in zip(way, way[1:]) if a not in after)
    for p, (x, y) in list(after.items()):                             # on to the sea where the rough map was already wet
        u, v, q = x - p[0], y - p[1], (x, y)
        while q not in after and 0 < q[0] < N - 1 and 0 < q[1] < N - 1 and soil[q[1] * N + q[0]] < water:
            after[q] = q = q[0] + u, q[1] + v
    for x, y in list(after):                                          # the first touch of the sea ends a river
        for u, v, *_ in SIDES:
            if soil[(y + v) * N + x + u] >= water:
                after[x, y] = x + u, y + v
    after = {p: q for p, q in after.items() if soil[p[1] * N + p[0]] < water}
    fed = {}
    for q in after.values():
        fed[q] = fed.get(q, 0) + 1
    for p in [p for p in after if p not in fed]:                      # short brooks only clutter the map
        brook = [p]
        while after[brook[-1]] in after and fed[after[brook[-1]]] == 1:
            brook.append(after[brook[-1]])
        if len(brook) < 5:
            for q in brook:
                del after[q]
    for (x, y), (u, v) in after.items():
        out, back = next((o, k) for a, c, o, k in SIDES if (x + a, y + c) == (u, v))
        for i, side in ((y * N + x, out), (v * N + u, back)):
            if soil[i] & 15 < water:
                soil[i] |= side << 4
                floor[i] = 0
    # roads
    land = lambda x, y: soil[y * N + x] & 15 < S['sea']
    crossings = [(x, y) for x in range(STEP, N - 1, STEP) for y in range(STEP, N - 1, STEP)
                 if all(land(x + i, y + j) for i in (-1, 0, 1) for j in (-1, 0, 1))]
    clear = lambda x, y, r: [floor.__setitem__((y + j) * N + x + i, 0) for i in range(-r, r + 1) for j in range(-r, r + 1)]
    for x, y in crossings:
        clear(x, y, 4 if x == y == MID else 2)
    for x, y in crossings:
        for u, v, road in ((1, 0, 66), (0, 1, 61)):
            way = [(x + u * k, y + v * k) for k in range(1, STEP)]
            if (x + u * STEP, y + v * STEP) in crossings and all(land(*p) for p in way):
                for a, c in way:
                    for k in (-1, 0, 1, 2):                       # no mountain hides the road
                        i = (c + k * u) * N + a + k * v
                        floor[i] = 0 if F['mountain'] <= floor[i] <= F['drymassif'] or floor[i] == 1 else floor[i]
                    floor[c * N + a] = road
                floor[y * N + x] = floor[(y + v * STEP) * N + x + u * STEP] = 71
    part('plots')
    near = lambda v: min(v % STEP, -v % STEP) < 4
    dry = lambda i: all(soil[i + k] & 15 < water for k in (-N - 1, -N, 1 - N, -1, 1, N - 1, N, N + 1))
    for i in range(N * 3, N * N - N * 3):
        x, y, s = i % N, i // N, SOILS[soil[i] & 15]
        if soil[i] < water and floor[i] < F['mountain'] and random.random() < .13 \
                and not any(floor[i - k] > 80 for k in (1, 2, N - 1, N, N + 1, 2 * N)) and not (near(x) and near(y)) and dry(i):
            ring = max(abs(x - MID), abs(y - MID))
            what = 1 if 2 <= floor[i] <= 5 else 2 if F['hill'] <= floor[i] <= F['dune'] else \
                0 if s in ('turf', 'light', 'meadow', 'dark', 'dry') else random.randint(1, 3)
            what = 3 if random.random() < .12 else what
            if ring > 7:
                floor[i] = 80 + what * 10 + min(10, max(3, round(random.gauss(8.5 - ring / 110, 1.6))))
    for i in range(N * 3, N * N - N * 3):                             # tilled land beside the farms
        if 80 < floor[i] <= 90:
            for k in (1, -1, N, -N):
                if not floor[i + k] and soil[i + k] < S['sand'] and random.random() < .3 and dry(i + k):
                    floor[i + k] = F['field']
    return soil, floor, crossings


# ------------------------------------------------------------ city-states
FIRSTS = ('Alder Amber Barley Bell Birch Bram Clay Crane Elder Fair Flax Fox Hazel Honey Lark Linden Maple Otter Plum Rose '
          'Rush Swan Willow Wren').split()
LASTS = ('bourne bridge bury by combe cross dale field ford haven holm market mead stead ton well wick worth').split()
STATE_ICONS = 1, 3, 4, 6           # merchants, scholars, monks, smiths


def city_states(soil, crossings):
    """Their rows. Each covers the 2 x 2 tiles right below its crossing, where these are dry."""
    names = [first + last for first in FIRSTS for last in LASTS]
    random.Random('states').shuffle(names)
    for (x, y), name in zip(crossings, names):
        if all(soil[(y + j) * N + x + i] < SOILS.index('sea') for i in (1, 2) for j in (1, 2)):
            icon = STATE_ICONS[(x // STEP + 2 * (y // STEP)) % 4]
            yield dict(id=x + 2 + (y + 2) * N, x=x + 2, y=y + 2, name=name, icon=icon)


def main(seed=12):
    res = pathlib.Path(__file__).resolve().parent.parent / 'res'
    soil, floor, crossings = build(int(seed))
    forts = [(row['x'], row['y']) for row in json.loads((res / 'config/fort.json').read_text('utf-8'))] + [(MID, MID)]
    if not set(forts) <= set(crossings):
        sys.exit('In this world no roads meet at %s: move these forts.' % sorted(set(forts) - set(crossings)))
    states = city_states(soil, [p for p in crossings if p not in forts])
    lines = ',\n'.join(json.dumps(row, ensure_ascii=False) for row in states)
    (res / 'config/unionCity.json').write_text('[\n%s\n]\n' % lines, 'utf-8')
    (res / 'map/world.map').write_bytes(zlib.compress(bytes(soil + floor), 9))


if __name__ == '__main__':
    main(*sys.argv[1:])

"""Checks places.json and completes it: routes, wood paths and water cells follow from the rest.

    python3 places.py        # after every change of places.json
"""
import heapq
import json
import math
import pathlib

FILE = pathlib.Path(__file__).resolve().parents[3] / 'res/map/city.json'
REACH = dict(floor_stone=80, floor_wood=30, fountain=30, wood_1=9, wood_2=9, wood_3=9, wood_4=9)      # how far people stand from a point; else 100
SHEEP = 5, 6, 10, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 27                # way points around which sheep graze
WALKS = dict(patrol=(33, 31, 27, 28, 32, 35, 15, 9, 18, 19, 20, 18, 30, 31, 33), hero=(10, 9, 36, 37))


def field(x, y):
    """Pixels to fields: along x to the lower right, along y to the lower left, from the middle of the upper edge."""
    u, v = (x - 1536) / 49, (3072 - y) / 25
    return (u + v) / 2, (v - u) / 2


def rect(plot):
    """A plot's edges in fields. Its place is the lower right corner of its picture; a resource point's the lower left."""
    n = plot['fields']
    x, y = field(plot['x'] + (49 if plot['kind'] == 'resource' else -49) * n, plot['y'] + 25 * n)
    return x - n / 2, y - n / 2, x + n / 2, y + n / 2


def inside(x, y, polygon):
    hit = False
    for (a, b), (c, d) in zip(polygon, polygon[1:] + polygon[:1]):
        hit ^= (b > y) != (d > y) and x > a + (y - b) * (c - a) / (d - b)
    return hit


def along(p, q, step=12):
    n = max(1, round(math.dist(p, q) / step))
    return [(p[0] + (q[0] - p[0]) * i / n, p[1] + (q[1] - p[1]) * i / n) for i in range(n + 1)]


def wet(x, y, places, half=52):
    return inside(x, y, places['sea']) or any(
        math.dist((x, y), p) < half for a, b in zip(places['river'], places['river'][1:]) for p in along(a, b))


def routes(places):
    """The shortest way along the roads from the workers' gathering point to every plot."""
    at = {int(n[6:]): p for n, p in places['path'].items() if n.startswith('paht')}
    near = {n: {} for n in at}
    for chain in sum(places['roads'].values(), []):
        for a, b in zip(chain, chain[1:]):
            near[a][b] = near[b][a] = math.dist(at[a], at[b])
    start = min((n for n in at if near[n]), key=lambda n: math.dist(at[n], places['points']['crowds']))
    best, queue = {}, [(0, start, [start])]
    while queue:
        far, n, way = heapq.heappop(queue)
        if n not in best:
            best[n] = way
            for m, d in near[n].items():
                heapq.heappush(queue, (far + d, m, way + [m]))
    return {p['name']: ','.join(map(str, best[p['way']])) for p in places['plots']}


def faults(places):
    at = lambda n: places['path']['paht_p%d' % n]
    rects = {p['name']: rect(p) for p in places['plots']}
    for kind in ('fields', 'acres', 'gardens'):
        for p in places[kind].values() if kind == 'fields' else places[kind]:
            (x, y), (w, d) = field(p['x'], p['y']), p['fields']
            rects['%s at %d, %d' % (kind, p['x'], p['y'])] = x - w / 2, y - d / 2, x + w / 2, y + d / 2
    for a in rects:
        for b in rects:
            (x, y, X, Y), (u, v, U, V) = rects[a], rects[b]
            if a < b and x < U and u < X and y < V and v < Y:
                yield '%s lies over %s' % (a, b)
    for kind, chains in list(places['roads'].items()) + [('walk', WALKS.values())]:
        for chain in chains:
            for a, b in zip(chain, chain[1:]):
                for x, y, X, Y, name in [(*r, n) for n, r in rects.items()]:
                    if 'bPace30012' not in name and any(x < u < X and y < v < Y for u, v in (field(*p) for p in along(at(a), at(b)))):
                        yield '%s %d-%d crosses %s' % (kind, a, b, name)
    for p in places['plots']:
        x, y, X, Y = rects[p['name']]
        for u, v in ((x, y), (X, y), (X, Y), (x, Y)):
            sx, sy = 1536 + (u - v) * 49, 3072 - (u + v) * 25
            if not (0 < sx < 3072 and 0 < sy < 3072) or p['kind'] != 'dock' and wet(sx, sy, places):
                yield '%s lies in the water or outside' % p['name']
    for name, (x, y) in places['points'].items():
        for i in range(12):
            u, v = x + REACH.get(name, 100) * math.cos(i * .5236), y + REACH.get(name, 100) * math.sin(i * .5236)
            over = [n for n, (a, b, c, d) in rects.items() if n[0] == 'b' and a < field(u, v)[0] < c and b < field(u, v)[1] < d]
            if over or wet(u, v, places, 46):
                yield '%s reaches over %s' % (name, over or 'water')


def written(places):
    """One line a thing, short things side by side."""
    out = []
    for key, value in places.items():
        if not isinstance(value, (dict, list)) or not any(isinstance(v, (dict, list)) for v in (value.values() if isinstance(value, dict) else value)):
            out.append('"%s": %s' % (key, json.dumps(value)))
            continue
        named = isinstance(value, dict)
        items = ['%s: %s' % (json.dumps(k), json.dumps(v)) for k, v in value.items()] if named else [json.dumps(v) for v in value]
        lines = ['']
        for item in items:
            if lines[-1] and len(lines[-1]) + len(item) > 128:
                lines.append('')
            lines[-1] += (' ' if lines[-1] else '') + item + ','
        out.append('"%s": %s\n  %s\n%s' % (key, '{['[not named], '\n  '.join(lines)[:-1], '}]'[not named]))
    return '{\n' + ',\n'.join(out) + '\n}\n'


def main():
    places = json.loads(FILE.read_text())
    places['routes'] = routes(places)
    path, mills = places['path'], [p for p in places['plots'] if p['kind'] == 'lumber']
    places['woodPath'] = {}
    for k in range(1, 5):                      # from a wood point to the road before a mill; added to the worker's place
        x, y = places['points']['wood_%d' % k]
        for mill in mills:
            a, b = path['paht_p%d' % mill['way']]
            places['woodPath']['woodPath%d_%s' % (k, mill['name'][-1])] = [a - x, b - y]
    places['water'] = {}
    for i, (name, (x, y)) in enumerate(places['tiles'].items()):
        cells = [c + 1 for c in range(16) if any(
            wet(x + c % 4 * 256 + u, y + 768 - c // 4 * 256 + v, places) for u in range(0, 257, 32) for v in range(0, 257, 32))]
        if cells:
            places['water']['waterNode%d' % (i + 1)] = cells
    FILE.write_text(written(places))
    print('\n'.join(faults(places)) or 'places.json is sound: %d plots, %d way points' % (len(places['plots']), len(path)))


if __name__ == '__main__':
    main()

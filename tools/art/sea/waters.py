"""Parts the sea into twenty areas and finds the places in them; writes res/map/sea.json and res/layout/oceanLayer.layout.

    python3 waters.py

Islands lie where three areas meet, so the straight way between two neighbours never runs aground.
Here y runs down, as in the drawings; the files have it upwards, as the game has.
"""
import heapq
import json
import math
import pathlib
import random

W, H = 3072, 2048
WATER = (-320, -180, W + 640, H + 360)  # goes on beyond the edges
RES = pathlib.Path(__file__).resolve().parents[3] / 'res'
NAMES = ('Frost Sound', 'Whale Road', 'Northlight Deep', 'Floe Strait', 'Cinder Bay', 'Gull Reach', 'Lantern Water', 'Crown Sound',
         "Giants' Ford", 'Jade Narrows', "Miller's Bight", "Wreckers' Run", "King's Deep", 'Serpent Race', 'Blossom Roads',
         'Turtle Bank', 'Pearl Shoals', 'Saffron Gulf', 'Coral Gate', 'Sunset Lagoon')
ISLANDS = (                        # what stands on it, near which place, half its width
    ('glacier', 550, 0, 200), ('lodge', 1110, 0, 180), ('glacier', 1670, 0, 210), ('floes', 2230, 0, 120), ('volcano', 3072, 0, 260),
    ('firs', 0, 700, 250), ('floes', 550, 460, 80), ('firs', 830, 620, 140), ('floes', 1390, 620, 95), ('stones', 1950, 620, 140),
    ('ashes', 2510, 620, 120), ('mill', 550, 1100, 160), ('lighthouse', 1110, 1100, 165),
    ('citadel', 1670, 1100, 190), ('giant', 2230, 1100, 135), ('karst', 3072, 1100, 240), ('village', 0, 1700, 270), ('wreck', 830, 1600, 140),
    ('temple', 1390, 1600, 150), ('palms', 1950, 1600, 115), ('pagoda', 2510, 1600, 170), ('skerry', 1110, 1440, 60), ('skerry', 2510, 950, 66),
    ('atoll', 830, 2048, 170), ('domes', 1390, 2048, 220), ('atoll', 1950, 2048, 150), ('palms', 2510, 2048, 190))


def seeds():
    random.seed(4)
    return [(290 + 555 * i + 272 * (row % 2) + random.uniform(-22, 22), 310 + 485 * row + random.uniform(-22, 22))
            for row in range(4) for i in range(5)]


def cell(p, others):
    """All that is nearer to p than to any other: corners, each with the number of who lies beyond the next side."""
    ring = [((0, 0), 0), ((W, 0), 0), ((W, H), 0), ((0, H), 0)]
    for n, q in others:
        side = lambda r: math.dist(r, p) ** 2 - math.dist(r, q) ** 2
        cut = []
        for (a, beyond), (e, _) in zip(ring, ring[1:] + ring[:1]):
            if side(a) <= 0:
                cut.append((a, beyond))
            if (side(a) <= 0) != (side(e) <= 0):
                t = side(a) / (side(a) - side(e))
                cut.append(((a[0] + (e[0] - a[0]) * t, a[1] + (e[1] - a[1]) * t), n if side(a) <= 0 else beyond))
        ring = cut
    return ring


def sway(x, y):
    """Bends all borders alike, but not the map's rim."""
    return (round(x + min(1, x / 150, (W - x) / 150) * (24 * math.sin(y / 61 + x / 400) + 12 * math.sin(x / 140))),
            round(y + min(1, y / 150, (H - y) / 150) * (20 * math.sin(x / 59 + y / 300) + 10 * math.sin(y / 120))))


def off(p, a, e):
    """How far p is from a line between two places."""
    u, v = e[0] - a[0], e[1] - a[1]
    t = max(0, min(1, ((p[0] - a[0]) * u + (p[1] - a[1]) * v) / (u * u + v * v or 1)))
    return math.dist(p, (a[0] + u * t, a[1] + v * t))


def aground(p, island, room=0):
    """Below 1 on an island, or behind what stands on it."""
    x, y, r = island['x'], island['y'], island['radius']
    return math.hypot((p[0] - x) / (r + room), (p[1] - y) / (r * (.56 if p[1] > y else .7) + room))


def clear(p, q):
    """From 1 on, neither of two ships or strongholds hides the other's name."""
    return max(abs(p[0] - q[0]) / 100, abs(p[1] - q[1]) / 130)


def berths(area, islands):
    """Three strongholds around the middle, then five ships, each as far as can be from all else."""
    (x, y), line, taken = area['centre'], area['outline'], [area['centre']]
    water = [(x + u, y + v) for u in range(-290, 291, 10) for v in range(-240, 241, 10)]
    water = [p for p in water if 120 < p[0] < W - 120 and 220 < p[1] < H - 130 and all(aground(p, i, 62) > 1 for i in islands)
             and min(off(p, a, e) for a, e in zip(line, line[1:] + line[:1])) > 62
             and sum((a[1] > p[1]) != (e[1] > p[1]) and p[0] < a[0] + (e[0] - a[0]) * (p[1] - a[1]) / (e[1] - a[1])
                     for a, e in zip(line, line[1:] + line[:1])) % 2]
    for _ in range(3):
        taken.append(max(water, key=lambda p: min(math.dist(p, q) for q in taken) - 2 * abs(math.dist(p, (x, y)) - 175)))
    for _ in range(5):
        taken.append(max(water, key=lambda p: min(clear(p, q) for q in taken)))
    return taken[1:4], taken[4:]


def routes(areas, start):
    """The areas between this one and every other, on the shortest way."""
    found, heap = {}, [(0, [start])]
    while heap:
        far, way = heapq.heappop(heap)
        if way[-1] not in found:
            found[way[-1]], here = way[1:-1], areas[way[-1] - 1]
            for n in here['neighbours']:
                heapq.heappush(heap, (far + math.dist(here['centre'], areas[n - 1]['centre']), way + [n]))
    return {n: via for n, via in sorted(found.items()) if n != start}


def plan():
    points, areas, corners = list(enumerate(seeds(), 1)), [], set()
    for n, p in points:
        ring, line, near = cell(p, [o for o in points if o[0] != n]), [], []
        for (a, beyond), (e, _) in zip(ring, ring[1:] + ring[:1]):
            steps = max(1, round(math.dist(a, e) / 24)) if beyond else 1
            line += [sway(a[0] + (e[0] - a[0]) * i / steps, a[1] + (e[1] - a[1]) * i / steps) for i in range(steps)]
            near += [beyond] * (beyond and math.dist(a, e) > 170)
            corners.add(sway(*a))
        xs, ys = zip(*line)
        areas.append(dict(id=n, name=NAMES[n - 1], centre=(round(p[0]), round(p[1])), neighbours=sorted(near), outline=line,
                          box=(min(xs), min(ys), max(xs) - min(xs), max(ys) - min(ys))))
    ways = [(a['centre'], areas[n - 1]['centre']) for a in areas for n in a['neighbours']]
    lanes = [(a[0] + (e[0] - a[0]) * t / 40, a[1] + (e[1] - a[1]) * t / 40) for a, e in ways for t in range(41)]
    islands = []
    for kind, x, y, r in ISLANDS:
        x, y = min(sorted(corners), key=lambda c: math.dist(c, (x, y)))
        corners.remove((x, y))
        island = dict(kind=kind, x=min(max(x, r // 2), W - r * 2 // 3), y=min(max(y + 14, r * 9 // 10), H - 60), radius=r)
        while min(aground(p, island, 8) for p in lanes) < 1:
            island['radius'] -= 2
        islands.append(island)
    for area in areas:
        area['strongholds'], area['slots'] = berths(area, islands)
        area['routes'] = routes(areas, area['id'])
    return areas, sorted(islands, key=lambda i: i['y'])


def frame(island):
    """Left, top, width and height of an island's picture."""
    r = island['radius']
    return island['x'] - r - 60, island['y'] - r - 130, 2 * r + 120, round(r * 1.6) + 180


def rank(area):
    """1 on the rim of the sea, 3 in its heart: how mighty the strongholds are."""
    far = math.dist(area['centre'], (W / 2, H / 2))
    return 3 if far < 480 else 2 if far < 1020 else 1


def layout(areas, islands):
    image = lambda name, picture, box, more='': '    <image%s picture="sea/%s" left="%d" top="%d" size="%d %d"%s/>\n' % (
        name and ' name="%s"' % name, picture, *box, more)
    return ('<!-- The sea of the ocean war. Written by tools/art/sea/waters.py. -->\n<layout name="oceanLayer">\n'
            '  <panel name="mNode" left="0" bottom="0" size="%d %d">\n' % (W, H) + image('', 'water', WATER)
            + ''.join(image('oceanArea%d' % a['id'], 'area-%d' % a['id'], a['box'], ' hit="yes"') for a in areas)
            + ''.join(image('oceanAreaState%d' % a['id'], 'state-%d' % a['id'], a['box'], ' opacity="0.95" visible="no"') for a in areas)
            + ''.join(image('', 'island-%d' % n, frame(i)) for n, i in enumerate(islands, 1))
            + '    <panel name="floor"/>\n  </panel>\n</layout>\n')


def main():
    areas, islands = plan()
    up = lambda p: [p[0], H - p[1]]
    rows = [dict(id=a['id'], name=a['name'], centre=up(a['centre']), neighbours=a['neighbours'],
                 strongholds=[dict(id=a['id'] * 10 + n, place=up(p), icon=10100 + max(1, rank(a) - (n > 1))) for n, p in enumerate(a['strongholds'], 1)],
                 slots=[up(p) for p in a['slots']], routes=a['routes'], outline=[up(p) for p in a['outline']]) for a in areas]
    text = lambda items: ',\n'.join(json.dumps(i, ensure_ascii=False, separators=(',', ':')) for i in items)
    (RES / 'map/sea.json').write_text('{"size":[%d,%d],\n"areas":[\n%s],\n"islands":[\n%s]}\n'
                                      % (W, H, text(rows), text({**i, 'y': H - i['y']} for i in islands)))
    (RES / 'layout/ocean').mkdir(exist_ok=True)
    (RES / 'layout/ocean/oceanLayer.layout').write_text(layout(areas, islands))


if __name__ == '__main__':
    main()

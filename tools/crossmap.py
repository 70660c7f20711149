"""The island of the cross-server war, 101 x 101 tiles in the form of worldmap.py.

    python3 crossmap.py                 # res/map/cross.map

Its four quarters are one quarter turned, so that no server is better off; only their climates differ. Roads join the
thrones of res/config/crossServer.json and the forts of crossFort.json.
"""
import json
import math
import pathlib
import random
import zlib

from worldmap import FLOOR, SOILS, noise

N, MID = 101, 50
RES = pathlib.Path(__file__).resolve().parent.parent / 'res'
ALONG_Y, ALONG_X, CROSSING, BEFORE_PLOTS = 61, 66, 71, 80


def places(table):
    return [(row['x'], row['y']) for row in json.loads((RES / 'config' / table).read_text('utf-8'))]


def turned(x, y):
    """The tile of the first quarter that this one repeats."""
    while (x, y) != (MID, MID) and not (x < MID and y <= MID):
        x, y = N - 1 - y, x
    return x, y


def build():
    random.seed('cross')
    coast, grove, fine, crags = noise(N, 14), noise(N, 6, 2), noise(N, 8, 2), noise(N, 10, 2)
    luck = [[[random.random() for i in range(3)] for x in range(N)] for y in range(N)]
    thrones = places('crossServer.json')
    sites = thrones + places('crossFort.json')
    lines = sorted({x for x, y in sites})
    soil, floor = bytearray(N * N), bytearray(N * N)
    for y in range(N):
        for x in range(N):
            u, v = turned(x, y)
            out = (abs(u - MID) ** 3 + abs(v - MID) ** 3) ** (1 / 3) + (coast[v][u] - .5) * 12
            lake = math.hypot(u - 41, v - 41) + (fine[v][u] - .5) * 5 < 3.5
            warmth = x + y + (fine[y][x] - .5) * 16
            cold, hot = warmth < 68, warmth > 132
            on_road = [p in lines and lines[0] <= q <= lines[-1] for p, q in ((x, y), (y, x))]
            near = min(max(abs(x - a), abs(y - b)) - 2 * ((a, b) in thrones) for a, b in sites)
            by_road = min(abs(p - line) for p in (x, y) for line in lines) < 3
            chance, kind, level = luck[v][u]
            ground = 'snow' if cold else ('sand' if warmth > 142 else 'dry') if hot else 'forest' if grove[v][u] > .66 else \
                'meadow' if fine[v][u] < .3 else 'light' if fine[v][u] > .62 else 'turf'
            what = 0
            if out > 43 or lake:
                ground = 'deep' if out > 47 else 'sea'
            elif any(on_road):
                what = CROSSING if all(on_road) else ALONG_Y if on_road[0] else ALONG_X
            elif near < 3 or out > 41:
                pass
            elif crags[v][u] > .74 and near > 8 and not by_road and chance < .7:
                what = FLOOR['snowmountain' if cold else 'drymountain' if hot else 'mountain']
            elif chance > .9:
                what = BEFORE_PLOTS + 10 * int(kind * 4) + min(10, max(3, round(9 - out / 9 + level * 2)))
            elif grove[v][u] > .7:
                what = FLOOR['snowpine' if cold else 'palm' if hot else 'pine' if x > y else 'leaf']
            elif chance < .02:
                what = FLOOR['snowhill' if cold else 'dune' if hot else 'hill']
            soil[y * N + x], floor[y * N + x] = SOILS.index(ground), what
    return soil + floor


if __name__ == '__main__':
    (RES / 'map/cross.map').write_bytes(zlib.compress(bytes(build()), 9))

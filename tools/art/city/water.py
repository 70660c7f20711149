"""What lies on the city's water: water-<group>-<cell>.svg, a shimmer and small crests on nothing, for each wet cell of 256;
and maping2.svg, the normals of the waves by which the game bends them, which repeat on all sides."""
import json
import math
import random

import places
from places import wet
from scenery import b

PLACES = json.loads(places.FILE.read_text())
SIZE, CELL = 3072, 256
WAVES = ((2, 3, .10, 0), (-3, 5, .08, 2), (5, 2, .06, 4), (1, -7, .05, 1))    # crests across and down a cell, slope, phase


def svg(left, top, side, body):
    return '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%d %d %d %d" width="%d" height="%d">\n%s\n</svg>\n' % (
        left, top, side, side, side, side, '\n'.join(body))


def open_water(count, least, most):
    """Places and lengths of marks that touch no shore, boat, bridge or pier; y runs down."""
    path, still = PLACES['path'], [(p, 70) for p in PLACES['boats']] + [((x, y), r * 1.7) for x, y, r in PLACES['islands']]
    still += [([(a + e) / 2 for a, e in zip(*(path['paht_p%d' % n] for n in ends))], 110) for ends in PLACES['bridges']]
    still += [((p['x'] - 147, p['y'] + 75), 190) for p in PLACES['plots'] if p['kind'] == 'dock'] + [(PLACES['buttons']['Button_SeaWar'], 130)]
    for i in range(count):
        x, y, r = random.uniform(0, SIZE), random.uniform(0, SIZE), random.uniform(least, most)
        if all(math.dist((x, y), p) > far for p, far in still) and all(wet(x + u, y + v, PLACES, 42) for u in (-r, r) for v in (-9, 9)):
            yield x, SIZE - y, r


def marks():
    for colour, opacity in (('#177F9E', .15), ('#D8FFF4', .17)):
        for x, y, r in open_water(7000, 12, 34):
            yield x, y, '<ellipse cx="%.0f" cy="%.0f" rx="%.0f" ry="%.1f" fill="%s" opacity="%g"/>' % (x, y, r, r * .17, colour, opacity)
    for x, y, r in open_water(3000, 8, 20):
        yield x, y, ('<path d="M%.0f %.0fq%.0f -5 %.0f 0t%.0f 0" fill="none" stroke="#E9FFF6" stroke-width="2.4" stroke-linecap="round" '
                     'opacity=".55"/>' % (x - r, y, r / 2, r, r))


def normals(side=64):
    for j in range(side):
        for i in range(side):
            u = v = 0
            for across, down, slope, phase in WAVES:
                tilt = slope * math.cos(2 * math.pi * (across * i + down * j) / side + phase) / math.hypot(across, down)
                u, v = u + tilt * across, v + tilt * down
            yield '<rect x="%d" y="%d" width="1" height="1" fill="#%02X%02XFF"/>' % (i, j, round(127.5 * (1 + u)), round(127.5 * (1 + v)))


def main():
    random.seed(1)
    drawn = list(marks())
    for name, cells in PLACES['water'].items():
        group = int(name[-1]) - 1
        for cell in cells:
            left, top = (group % 3 * 4 + (cell - 1) % 4) * CELL, (group // 3 * 4 + (cell - 1) // 4) * CELL
            near = [mark for x, y, mark in drawn if -40 < x - left < CELL + 40 and -40 < y - top < CELL + 40]
            if near:
                b.save('city/water-%d-%d.svg' % (group + 1, cell), svg(left, top, CELL, near))
    b.save('city/maping2.svg', svg(0, 0, 64, normals()))


main()

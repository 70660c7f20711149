"""A cloud that drifts high over the world map, with its shadow on the land: drifting.svg.    python3 drifting.py"""
from landscape import *  # noqa: F403


def heap(x, y, r, wide):
    """Round above, softly flat below."""
    puffs = [(x + r * u * wide, y - r * v, r * k) for u, v, k in
             ((-1.5, .3, .42), (-.95, .62, .62), (-.2, .95, .9), (.6, .75, .74), (1.2, .4, .5), (1.62, .2, .28), (0, .35, .7))]
    path(discs(puffs), grade((0, '#FFFFFC'), (.45, '#F4F7FE'), (1, '#B9C9E6')))
    lit = [(u - r * .1, v - r * .14, r * .74) for u, v, r in puffs[:5]]
    path(discs(lit), grade((0, '#FFFFFC'), (.55, '#FFFFFC', .7), (1, '#FFFFFC', 0)))


with Picture('drifting', 620, 400):
    with group('opacity=".15" filter="url(#blur6)"'):
        for x, y, w in (210, 350, 300), (330, 362, 340), (450, 348, 190):
            put('<ellipse cx="%d" cy="%d" rx="%d" ry="%d" fill="#23405C"/>' % (x, y, w / 2, w / 8))
    with group('opacity=".92"'):
        heap(440, 160, 62, 1.15)
        heap(250, 222, 104, 1.1)

"""What lies under the chart of the world: the rings around the throne, whose land is the better the nearer it lies.

    python3 rings.py
"""
import tiles
from chart import path, square
from tiles import b, down, shape

RINGS = (600, '#DCE8B4'), (450, '#BFD884'), (350, '#F3DC92'), (250, '#F0BE6C'), (150, '#E79A58'), (50, '#C9604A')  # how far each reaches


def rings():
    shape([(x, y + 7) for x, y in square(612)], '#5B3B24', 12, ' opacity=".25"')
    shape(square(614), down('#C7935F'), 12)
    for far, colour in RINGS:
        ring = shape(square(far), None, 8 if far == 600 else 3)
        path(ring, down(colour))
        if far < 600:
            path(ring, 'none', ' stroke="#8F5731" stroke-opacity=".35" stroke-width="4"')
            path(ring, 'none', ' stroke="#FFF9EA" stroke-width="2"')


if __name__ == '__main__':
    b.art = b.Art('rings')
    rings()
    tiles.save('rings', '\n'.join(b.art.body), (0, 0, 1000, 520), ''.join(b.art.defs), 'chart')

"""What the gate's defenders lay out, for cards and rows as soldiers are: soldier/<trap>.svg.    python3 traps.py"""
import buildings as b
from buildings import barrel, cast, down, line, oval, px, shape, tone
from plans import fire, spots


def caltrop(x, y, s=1):
    """Falls so that one of its four points looks up."""
    cast([(x - .08, y, 0), (x + .08, y, 0), (x, y, .2 * s)])
    for u, v, k in ((-9, 3, -.1), (8, 5, -.25), (5, -6, .1), (-1, -17, .45)):
        a, o, e = spots(x, y, -1.8 * s, -5 * s, u * s, (v - 4) * s, 1.8 * s, -5 * s)
        shape([a, o, e], tone('iron', k + .25), .6)
    oval(spots(x, y, 0, -5 * s)[0], 2.6 * s, 2.6 * s, tone('iron', .3))


def caltrops():
    for x, y, s in ((.3, .3, 1), (.8, .1, 1), (.1, .8, 1), (.55, .6, 1.3), (1.0, .5, 1), (.5, 1.05, 1.1)):
        caltrop(x, y, s)


def spike_pit():
    rim = [(.05, .05, 0), (1.35, .05, 0), (1.35, 1.35, 0), (.05, 1.35, 0)]
    shape([(x * 1.1 - .07, y * 1.1 - .07, 0) for x, y, _ in rim], tone('earth', -.05), 12)
    shape(rim, down('dark', -.2), 9)
    for y in (.35, .7, 1.05):
        for x in (.3, .65, 1.0):
            X, Y = px((x + (y - .7) * .2, y, 0))
            shape([(X - 4.5, Y + 3), (X - 3.5, Y - 16), (X, Y - 27), (X + 3.5, Y - 16), (X + 4.5, Y + 3)], b.across('straw', -.02), 1)
            line([(X - 1.5, Y - 18), (X, Y - 26)], tone('straw', .5), 1.4)


def burning_barrels():
    for x, y in ((.35, .35), (.8, .2), (.65, .7)):
        barrel(x, y)
        fire(x, y, .24, .8)


def rockfall():
    """Boulders behind stakes and a rope."""
    for x, y, z, r in ((.25, .25, .2, 17), (.75, .2, .15, 14), (.2, .75, .15, 14), (.45, .45, .6, 13), (.7, .7, .18, 17)):
        cast([(x - .2, y, 0), (x + .2, y, 0), (x, y, z + .2)])
        X, Y = px((x, y, z))
        shape([(X + r * u, Y + r * v) for u, v in ((-1, .2), (-.7, -.7), (.1, -1), (.9, -.5), (1, .4), (.3, .95), (-.6, .8))], b.ball('rock'), 4)
    stakes = [(1.15, .3), (1.05, 1.05), (.3, 1.15)]
    for x, y in stakes:
        line([(x, y, 0), (x, y, .42)], 'timber', 5)
    line([(x, y, .3) for x, y in stakes], 'straw', 2.4)


def main():
    for draw, size, x, y in ((caltrops, 96, 0, 20), (spike_pit, 142, 0, 30), (burning_barrels, 86, 14, 10), (rockfall, 120, 0, 16)):
        b.art = art = b.Art(draw.__name__)
        draw()
        b.save('soldier/%s.svg' % draw.__name__.replace('_', '-'), '\n'.join([
            '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%g %g %d %d" width="160" height="160">' % (x - size / 2, y - size / 2, size, size),
            '<defs><filter id="soft"><feGaussianBlur stdDeviation="1.5"/></filter>', *art.defs, '</defs>',
            *art.body[:art.floor], b.shadows(art.shade), *art.body[art.floor:], '</svg>\n']))


main()

"""What stands before a building while it is raised a level, for each width of plot: building/scaffold-<fields>.svg."""
import buildings as b
from buildings import bar, box, crate, down, line, sack, shape, tone
from plans import crane


def staging(at, length, height):
    """Poles, braces and two decks; at(u, v, z) leads along it by u and towards the building by v."""
    bays = max(2, round(length / .55))
    poles = [length * i / bays for i in range(bays + 1)]
    for u in poles:
        bar([at(u, .2, 0), at(u, .2, height + .1)], 'wood', 4)
    for z in (height * .48, height * .92):
        deck = [at(-.08, -.03, z), at(length + .08, -.03, z), at(length + .08, .23, z), at(-.08, .23, z)]
        b.cast(deck)
        shape(deck, down('straw', .15), 1)
        line(deck[:2], tone('wood', -.15), 3.5)
    for i, (u, w) in enumerate(zip(poles, poles[1:])):
        bar([at(u, 0, height * (.05, .46)[i % 2]), at(w, 0, height * (.46, .05)[i % 2])], 'wood', 3)
    for u in poles:
        bar([at(u, 0, 0), at(u, 0, height + .16)], 'wood', 5, .1)


def ladder(x, y, height):
    for u in (0, .17):
        bar([(x + u, y + .2, 0), (x + u, y, height)], 'straw', 3.5)
    for i in range(1, 7):
        bar([(x + u, y + .2 - .2 * i / 7, height * i / 7) for u in (0, .17)], 'straw', 2.5)


def works(n):
    front, length, height = n - .35, n * .5, .6 + .15 * n
    crane(front - .3, .45, height + .5)
    staging(lambda u, v, z: (front - v, .7 + u, z), length - .15, height)
    staging(lambda u, v, z: (.4 + u, front - v, z), length, height)
    sack(.6, front - .1, z=height * .92)
    crate(.4 + length * .55, front - .2, height * .48, .2)
    ladder(.4 + length * .72, front, height)
    for u, v, z in ((0, 0, 0), (.22, 0, 0), (.11, 0, .16)):
        box(front - .3 + u, front - .12 + v, .2, .22, .16, 'stone', z, 3)


for fields in (2, 3, 4):
    b.art = b.Art('scaffold')
    works(fields)
    b.save('building/scaffold-%d.svg' % fields, b.svg(b.art, fields))

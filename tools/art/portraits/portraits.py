"""Draws the heroes of heroes.txt, 400 x 540: all, or those that are named.    python3 portraits.py [name ...]"""
import pathlib
import random
import sys

import dress
import faces
import grounds
import hair
import hats
import hold
from faces import b, tone

AGES = 'young grown ripe old'.split()
MARKS = 'freckles scar paint glasses'.split()
SHAPES = dict(oval={}, round=dict(wide=1.04, chin=.94, cheek=1.05), long=dict(wide=.95, chin=1.07), square=dict(jaw=1.1),
              broad=dict(wide=1.05, jaw=1.06), heart=dict(jaw=.92, cheek=1.03), lean=dict(wide=.95, cheek=.95, jaw=1.04, chin=1.03))
BUILDS = dict(slim=(.88, .9), sturdy=(1.07, 1.15), stout=(1.12, 1.25))  # shoulders, neck


def read(text):
    """One line is one hero; the file's name is the first word of the hero's name."""
    heroes = {}
    for line in text.splitlines():
        if line.strip() and line[0] != '#':
            name, home, *rest = (part.strip() for part in line.split('|'))
            heroes[name.split()[0].lower()] = (name, *home.split(), *rest)
    return heroes


def parts(module, text, *first):
    """Every comma begins a new thing: its name and what it is told."""
    return [getattr(module, w[0])(*first, *(None if v == 'no' else v for v in w[1:])) for w in (p.split() for p in text.split(',')) if w]


def hero(name, land, quality, face, locks, clothes, hat, thing):
    """Draws one hero without the ground."""
    random.seed(name)
    words = face.split()
    known = {'man', 'woman', 'left', 'right', *AGES, *MARKS, *SHAPES, *BUILDS, *faces.SKIN, *faces.MOODS}
    if wrong := [w for w in words if w not in known and not w.endswith(('-eyed', '-nosed'))]:
        raise ValueError('%s: no word %s for a face' % (name, wrong))
    pick = lambda table, other: next((w for w in words if w in table), other)
    ends = lambda end, other: next((w[:-len(end)] for w in words if w.endswith(end)), other)
    woman, side, age = 'woman' in words, -1 if 'left' in words else 1, AGES.index(pick(AGES, 'grown'))
    shape = dict(SHAPES[pick(SHAPES, 'oval')])
    if not woman:
        shape.update(jaw=shape.get('jaw', 1) * 1.04, chin=shape.get('chin', 1) * 1.04)
    wide, thick = BUILDS.get(pick(BUILDS, ''), (1, 1))
    skin, mood = pick(faces.SKIN, 'fair'), pick(faces.MOODS, 'calm')

    h = faces.Head(turn=side * random.uniform(12, 17), nod=-1 if mood == 'proud' else random.uniform(2, 5), tilt=random.uniform(-2.5, 2.5),
                   y=192, **shape)
    body = dress.Body(y=311 if woman else 314, turn=-side * random.uniform(3, 11), tilt=random.uniform(-2.5, 2.5),
                      build=wide * (.92 if woman else 1.03), neck=thick * (.92 if woman else 1.14), skin=skin)
    h.flat = .4 if hat else 1
    colour, style, *beard = locks.split()
    colour = hair.HAIR[colour]
    layers = parts(dress, clothes, body)
    tress, cover = getattr(hair, style)(h, colour), parts(hats, hat, h)
    hands = [hold.give(body, side, *w) for w in [thing.split()] if w]

    for part in (*hands, tress, *cover, *layers):                       # behind the body
        next(part)
    dress.neck(body)
    for i in range(2):                                                  # the body and what lies over it
        for part in layers:
            next(part, None)
    for part in (tress, *cover, *hands):
        next(part, None)
    brow, marks = tone(colour, -.12), [w for w in words if w in MARKS]
    thick = random.uniform(.9, 1.15) * (1 if woman else 1 + .1 * age)
    faces.Face(h, skin, ends('-eyed', 'brown'), brow, mood, woman, age, ends('-nosed', 'straight'), thick, eye=(1.05, 1, .95, .9)[age],
               marks=marks, tilt=random.uniform(-1, 2.5), apart=random.uniform(-1, 1)).draw()
    for style in beard:
        getattr(hair, style)(h, colour)
    for part in (tress, *cover, *hands):
        next(part, None)


RIM = ('<filter id="rim" x="0" y="0" width="1" height="1"><feOffset in="SourceAlpha" dx="-3" dy="3" result="moved"/>'
       '<feFlood flood-color="%s" flood-opacity=".5"/><feComposite in2="SourceAlpha" operator="in"/><feComposite in2="moved" operator="out"/>'
       '<feGaussianBlur stdDeviation="1.6"/><feComposite in2="SourceAlpha" operator="in" result="rim"/>'
       '<feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="rim"/></feMerge></filter>')


def svg(name, *record):
    """The whole picture. Light from behind draws a soft rim."""
    b.art = b.Art(name)
    grounds.ground(*record[:2])
    b.art.defs.append(RIM % grounds.LIGHT[record[1]][0])
    b.art.body.append('<g filter="url(#rim)">')
    hero(name, *record)
    b.art.body.append('</g>')
    return faces.page(name)


if __name__ == '__main__':
    keys = sys.argv[1:]
    heroes = read(pathlib.Path(__file__).with_name('heroes.txt').read_text())
    for key in keys or heroes:
        b.save('portrait/%s.svg' % key, svg(*heroes[key]))

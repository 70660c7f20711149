"""What lies behind a hero: the land of the culture in the light of the quality."""
import math
import random

from faces import b, define, fill, mist, mix, oval, page, ribbon, smooth, stroke

#             light, middle, deep
LIGHT = dict(green=('#E9F7B4', '#86C957', '#2F7A46'), blue=('#D8F1FF', '#5FA9EA', '#27559B'), purple=('#F4DFFF', '#A778E2', '#57328F'),
             orange=('#FFF0B8', '#FBA544', '#B4491B'),
             divine=('#FFF1B0', '#3AA59F', '#12405C'))


def fall(*stops):
    """Paint from above to below: heights and colours in turn."""
    inner = ''.join('<stop offset="%g" stop-color="%s"/>' % q for q in zip(stops[::2], stops[1::2]))
    return define(('fall', stops), '<linearGradient id="%%s" x2="0" y2="1">%s</linearGradient>' % inner)


def ground(culture, quality):
    random.seed(culture + quality)
    light, mid, deep = LIGHT[quality]
    fill('M0 0H400V540H0Z', fall(0, mix(mid, deep, .12), .62, mix(mid, light, .55), 1, mix(mid, light, .2)))
    if quality in ('orange', 'divine'):
        for i in range(18):
            a, w = i * math.pi / 9 + .1, .07 + .03 * (i % 2)
            fill('M200 190L%.0f %.0fL%.0f %.0fZ' % (200 + 600 * math.cos(a - w), 190 + 600 * math.sin(a - w), 200 + 600 * math.cos(a + w),
                                                    190 + 600 * math.sin(a + w)), light, ' opacity=".28"')
    if quality in ('purple', 'blue'):
        for x, w in ((60, 40), (170, 26), (300, 50)):
            fill('M%d -10L%d -10L%d 560L%d 560Z' % (x, x + w, x + w * 2.2 - 190, x - 190), light, ' opacity=".13"')
    LANDS[culture](lambda k: mix(mix(mid, light, .45), deep, k), light)
    mist(200, 190, 235, 235, mix(light, '#FFFFFF', .45), .95)
    for x, y, r in ((0, 540, 230), (400, 540, 230), (0, 0, 190), (400, 0, 190)):
        mist(x, y, r, r, deep, .42)
    SPARKS[quality](light)


def hill(tone, k, *q):
    """A range of land, lit on its upper edge."""
    pts = list(zip(q[::2], q[1::2]))
    d = smooth([(-20, 560, 0), (-20, pts[0][1]) + (0,), *pts, (420, pts[-1][1], 0), (420, 560, 0)])
    c = tone(k)
    fill(d, fall(0, mix(c, '#FFFBE0', .22), .5, c))


def peak(tone, k, x, y, w, h):
    """A snowy mountain with a light and a shaded side."""
    fill([(x - w, y, 0), (x - w * .45, y - h * .6), (x, y - h, 0), (x + w * .5, y - h * .55), (x + w, y, 0)], tone(k))
    fill([(x, y - h, 0), (x + w * .5, y - h * .55), (x + w, y, 0), (x + w * .1, y, 0), (x + w * .2, y - h * .5)], tone(k + .13))
    fill([(x, y - h, 0), (x + w * .25, y - h * .79), (x + w * .13, y - h * .72, 0), (x + w * .04, y - h * .8, 0),
          (x - w * .08, y - h * .66, 0), (x - w * .15, y - h * .76, 0), (x - w * .24, y - h * .79)], '#FFFFFF', ' opacity=".7"')


def fir(tone, k, x, y, s):
    for i in range(3):
        w, v = s * (.34 - i * .08), y - s * (.15 + i * .25)
        fill([(x - w, v, 0), (x, v + s * .05), (x + w, v, 0), (x, v - s * .42, 0)], tone(k + .05 * i))


def house(tone, k, x, y, w, h, roof):
    """A tower or hall with a lit window."""
    fill('M%.0f %.0fH%.0fV%.0fH%.0fZ' % (x - w, y - h, x + w, y, x - w), tone(k))
    fill('M%.0f %.0fH%.0fV%.0fH%.0fZ' % (x + w * .2, y - h, x + w, y, x + w * .2), tone(k + .12))
    t, r = y - h, tone(k + .22)
    if roof == 'cone':
        fill([(x - w * 1.35, t, 0), (x, t + w * .2), (x + w * 1.35, t, 0), (x, t - w * 3, 0)], r)
    elif roof == 'dome':
        fill([(x - w, t, 0), (x - w * 1.1, t - w * .7), (x, t - w * 1.9, 0), (x + w * 1.1, t - w * .7), (x + w, t, 0)], r)
    elif roof == 'curl':
        fill([(x - w * 1.9, t - w * .3, 0), (x - w * .9, t - w * .25), (x, t - w * 1.15, 0), (x + w * .9, t - w * .25),
              (x + w * 1.9, t - w * .3, 0), (x + w, t + w * .25), (x - w, t + w * .25)], r)
    else:
        fill([(x - w * 1.3, t, 0), (x, t - w * 1.2, 0), (x + w * 1.3, t, 0)], r)
    fill('M%.0f %.0fh%.0fv%.0fh-%.0fZ' % (x - w * .45, y - h * .72, w * .4, w * .6, w * .4), '#FFF6C0', ' opacity=".8"')


def north(t, light):
    for a in ((.2, 118, 340, 70, 120), (.22, 290, 340, 64, 110), (.32, 46, 350, 84, 214), (.36, 356, 350, 90, 250)):
        peak(t, *a)
    hill(t, .2, 0, 330, 90, 316, 220, 340, 330, 318, 400, 330)
    for x, y, s in ((20, 362, 90), (62, 352, 66), (350, 352, 76), (388, 366, 100), (310, 346, 50)):
        fir(t, .36, x, y, s)
    hill(t, .46, 0, 380, 110, 360, 300, 366, 400, 384)


def west(t, light):
    hill(t, .05, 0, 270, 80, 250, 180, 282, 300, 244, 400, 270)
    for x, y, w, h in ((48, 300, 15, 96), (80, 300, 22, 56), (112, 302, 12, 74)):
        house(t, .12, x, y, w, h, 'cone')
    hill(t, .2, 0, 304, 120, 290, 260, 320, 400, 290)
    house(t, .26, 352, 320, 16, 44, 'gable')
    for x, y, r in ((300, 316, 16), (318, 310, 20), (388, 318, 20), (20, 330, 22)):
        oval(x, y, r, r * .9, t(.32))
    hill(t, .4, 0, 350, 140, 330, 280, 352, 400, 326)


def desert(t, light):
    hill(t, .02, 0, 280, 100, 262, 220, 290, 330, 258, 400, 276)
    for x, y, w, h, r in ((330, 306, 28, 40, 'dome'), (372, 306, 9, 108, 'dome'), (292, 306, 9, 80, 'dome')):
        house(t, .12, x, y, w, h, r)
    hill(t, .16, 0, 296, 90, 318, 230, 290, 400, 310)
    for x, y, s in ((40, 330, 1), (74, 334, .7)):
        ribbon([(x, y), (x + 6 * s, y - 50 * s), (x + 2 * s, y - 92 * s)], (9 * s, 7 * s, 6 * s), t(.36))
        for a in (-2.9, -2.3, -1.6, -.9, -.2, .3, 2.9):
            u, v = math.cos(a), math.sin(a)
            ribbon([(x + 2 * s, y - 92 * s), (x + 2 * s + 28 * u * s, y - 98 * s + 22 * v * s),
                    (x + 2 * s + 46 * u * s, y - 78 * s + 22 * v * s)], (4 * s, 11 * s, 0), t(.34))
    hill(t, .36, 0, 340, 130, 356, 270, 326, 400, 350)


def east(t, light):
    for k, x, y, w, h in ((.08, 54, 350, 60, 190), (.14, 110, 350, 46, 110), (.1, 350, 350, 66, 220), (.16, 296, 350, 42, 120)):
        fill([(x - w, y, 0), (x - w * .7, y - h * .6), (x - w * .1, y - h), (x + w * .5, y - h * .75), (x + w * .8, y - h * .3),
              (x + w, y, 0)], fall(0, t(k + .14), 1, mix(t(k), light, .7)))
    for i in range(3):
        house(t, .24, 52, 342 - i * 30, 25 - i * 5, 22, 'curl')
    hill(t, .3, 0, 342, 120, 328, 260, 340, 400, 318)
    stroke([(420, 96), (372, 84), (336, 98), (300, 78)], t(.5), 7)
    stroke([(372, 84), (350, 62), (338, 40)], t(.5), 4)
    for x, y in ((336, 96), (316, 84), (302, 76), (350, 62), (338, 42), (372, 82), (390, 94), (360, 92), (326, 74)):
        for a in range(5):
            oval(x + 5 * math.cos(a * 1.257), y + 5 * math.sin(a * 1.257), 4.2, 4.2, '#FFF4F4', ' opacity=".9"')
        oval(x, y, 2, 2, t(.3))


def frontier(t, light):
    for k, x, y, w, h in ((.12, 350, 322, 70, 130), (.17, 282, 324, 32, 74), (.12, 44, 322, 60, 100)):
        fill([(x - w, y, 0), (x - w * .74, y - h * .5), (x - w * .66, y - h, 0), (x + w * .62, y - h, 0), (x + w * .72, y - h * .5),
              (x + w, y, 0)], t(k))
        fill([(x + w * .2, y - h, 0), (x + w * .62, y - h, 0), (x + w * .72, y - h * .5), (x + w, y, 0), (x + w * .2, y, 0)], t(k + .12))
        stroke([(x - w * .62, y - h * .72), (x + w * .58, y - h * .72)], t(k + .1), 5)
    hill(t, .18, 0, 312, 130, 324, 270, 306, 400, 318)
    house(t, .28, 66, 330, 15, 70, 'gable')
    for x in range(-4, 150, 15):
        fill([(x, 350, 0), (x, 310, 0), (x + 6.5, 300, 0), (x + 13, 310, 0), (x + 13, 350, 0)], t(.34 + .05 * (x % 2)))
    hill(t, .4, 0, 342, 120, 350, 260, 334, 400, 350)


LANDS = dict(north=north, west=west, desert=desert, east=east, frontier=frontier)


def star(x, y, r, c):
    tips = (x + r, y), (x, y + r), (x - r, y), (x, y - r)
    fill('M%.1f %.1f' % tips[3] + ''.join('Q%.1f %.1f %.1f %.1f' % (x, y, *p) for p in tips) + 'Z', c, ' opacity=".9"')


def spread(n):
    """Places at the sides and the top, where no face is."""
    while n:
        x, y = random.uniform(12, 388), random.uniform(14, 330)
        if math.hypot((x - 200) / 125, (y - 205) / 170) > 1:
            n -= 1
            yield x, y


def leaves(light):
    for x, y in spread(9):
        a = random.uniform(0, 6)
        ribbon([(x - 7 * math.cos(a), y - 7 * math.sin(a)), (x, y + 2), (x + 7 * math.cos(a), y + 7 * math.sin(a))], (0, 6, 0), light,
               ' opacity=".75"')


def motes(light):
    for x, y in spread(14):
        oval(x, y, *[random.uniform(1.5, 4)] * 2, '#FFFFFF', ' opacity=".6"')


def stars(light):
    motes(light)
    for x, y in spread(9):
        star(x, y, random.uniform(6, 13), '#FFFFFF')


def embers(light):
    for x, y in spread(14):
        mist(x, y, 9, 9, '#FFFBD8', .9)
        oval(x, y, *[random.uniform(1.6, 3.2)] * 2, '#FFFFFF')
    for x, y in spread(8):
        star(x, y, random.uniform(8, 16), '#FFFDE6')


SPARKS = dict(green=leaves, blue=motes, purple=stars, orange=embers, divine=embers)

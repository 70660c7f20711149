"""Pictures in the windows of marches, mail, alliances, ranks and the kingdom: panorama/….    python3 panoramas.py

They are stages: flags, troops and buildings that depend on the player are put on them by the layouts.
"""
from heraldry import *  # noqa: F403


class Panorama(Piece):
    folder = 'panorama'


DAY = (0, '#5DB2DC'), (.55, '#B9E2E2'), (1, '#FFE9B8')
DUSK = (0, '#7A5AA6'), (.45, '#EE8F7E'), (1, '#FFDB94')


def country(w, horizon, sky, sun, air='#FFEFC8', rock='#8399CC', tall=1):
    """Sky, mountains, far woods and a meadow."""
    rect(0, 0, w, horizon + 8, grade(*sky))
    glow(sun, horizon - 16, 300, '#FFF3BC', .95, .6)
    for x in range(70, w, 290):
        cloud(x + random.uniform(-30, 30), horizon * random.uniform(.3, .5), random.uniform(90, 140), 26)
    for k, step, high in ((.5, 120, 44), (.2, 210, 62)):
        with group(haze(k, air)):
            for x in range(-10, w + 100, step):
                mountain(x + random.uniform(-30, 30), horizon + 6, random.uniform(170, 230), high * tall * random.uniform(.7, 1.15), rock)
    hill([(x, horizon + random.uniform(-3, 4)) for x in range(-60, w + 200, 130)], k=.08, patches=20)
    with group(haze(.22, air)):
        for x in range(30, w, 230):
            wood(x, horizon + 7, 150, 9, 22, .19, ('pine', 'fir', 'elm'))


def dusk_below(w, top, bottom, a=.86, c='#2B170A'):
    """A dark foot for cream words."""
    rect(0, top, w, bottom - top, grade((0, c, 0), (.45, c, a * .8), (1, c, a)))


def tent(x, y, s, c):
    P = around(x, y, s)
    oval(P(16, 2)[0], 74 * s, 18 * s, 'night', ' opacity=".25"')
    shape(P(-52, -50, 52, -50, 58, -4, 30, 10, 0, 14, -30, 10, -58, -4), across('cream'), 4 * s)
    shape(P(-13, 13, -8, -34, 0, -44, 8, -34, 13, 13), tone('night', .1), 4 * s)
    low = lambda u: -46 + 16 * (1 - (u / 62) ** 2)
    for i in range(8):
        u, m, w = -62 + i * 15.5, -54.2 + i * 15.5, -46.5 + i * 15.5
        shape(P(0, -118, u, low(u), m, low(m) + 9, w, low(w)), down((c, 'cream')[i % 2], .1 - i * .055), 1.5 * s)
    line(P(0, -116, 0, -142), 'timber', 3.5 * s)
    shape(P(0, -142, 28, -135, 0, -126), c, 2 * s)


def bunting(x, y, X, Y, sag, n):
    spot = lambda t: (x + (X - x) * t, y + (Y - y) * t + sag * 4 * t * (1 - t))
    stroke([spot(i / 8) for i in range(9)], 'cream', 1.5)
    for i in range(n):
        (u, v), (U, V) = spot((i + .12) / n), spot((i + .88) / n)
        shape([(u, v), (U, V), ((u + U) / 2, (v + V) / 2 + 17)], down(('red', 'gold', 'teal', 'cream')[i % 4], .1), 1)


def confetti(w, h, n):
    for _ in range(n):
        put('<rect width="6" height="3.4" rx="1" fill="%s" transform="translate(%.0f %.0f) rotate(%d)"/>' % (
            random.choice(('#FFDD74', '#FF8266', '#FFF6E0', '#A9E5D8')), random.uniform(0, w), random.uniform(0, h), random.uniform(0, 180)))


with Panorama('march', 944, 168):
    country(944, 74, DAY, 720)
    knoll(880, 112, 300, 34)
    road((880, 100, 10), (850, 118, 22), (760, 136, 40), (600, 150, 52), (300, 160, 60), (-20, 164, 64))
    with group(haze(.12, '#FFEFC8')):
        house('town-centre-3', 880, 98, .36)
        wood(800, 98, 50, 8, 5, .34, ('pine', 'fir'))
    wood(934, 136, 50, 20, 5, .55)
    flowers(780, 152, 140, 12, 4, .8)
    rect(0, 0, 660, 168, grade((0, '#173F42', .96), (.76, '#195B60', .88), (1, '#195B60', 0), way='x2="1" y2="0"'))

with Panorama('battle', 944, 168):
    with colours(**night(.16, '#B0503C')):
        country(944, 84, DUSK, 472, '#FFC9A0', '#8C7CC0')
        oval((472, 150), 330, 42, grade((0, 'earth', .95), (.6, 'earth', .6), (1, 'earth', 0), kind='radial', way=''))
        tufts(0, 110, 944, 56, 50, .7)
    rays(472, 70, 300, 200, 222, 246, 270, 294, 318, 340, a=.3)
    for x, c in ((0, '#1F5193'), (1, '#93241A')):
        rect(x * 544, 0, 400, 168, grade((0, c, .92), (.45, c, .72), (1, c, 0), way='x1="%d" x2="%d" y2="0"' % (x, 1 - x)))

with Panorama('alliance', 312, 500):
    country(312, 196, DAY, 156, tall=1.5)
    rays(156, 120, 260, *range(0, 360, 30), a=.4)
    oval((156, 272), 130, 36, grade((0, 'earth', .95), (.7, 'earth', .7), (1, 'earth', 0), kind='radial', way=''))
    tent(34, 240, .62, 'red')
    tent(280, 238, .6, 'blue')
    bunting(-6, 60, 156, 26, 16, 7)
    bunting(156, 26, 318, 60, 16, 7)
    rect(151, 14, 10, 236, across('timber'), 'rx="4"')
    oval((156, 15), 8, 8, ball('gold'))
    cairn(156, 270, .34)
    for x, y, who, f in ((86, 274, 'north', -1), (228, 274, 'desert', 1), (46, 290, 'east', -1), (268, 290, 'frontier', 1)):
        leader(x, y, 1.25, who, f)
    rect(0, 276, 312, 224, grade((0, '#173F42', 0), (.2, '#173F42', .94), (1, '#12302F', 1)))

with Panorama('podium', 328, 442):
    rect(0, 0, 328, 442, grade((0, '#27407E'), (.5, '#3F86A8'), (.8, '#8FD0C4')))
    rays(164, 150, 330, *range(0, 360, 24), a=.42)
    glow(164, 150, 170, '#FFF0B4', .9)
    confetti(328, 250, 46)
    bunting(-6, 8, 164, 2, 18, 7)
    bunting(164, 2, 334, 8, 18, 7)
    rect(0, 390, 328, 52, grade((0, tone('timber', -.1)), (1, tone('timber', -.5))))
    for x, top, c, cloth in ((60, 230, '#B9C4D8', 'blue'), (268, 250, '#DB8F55', 'teal'), (164, 187, 'gold', 'red')):
        oval((x + 6, 418), 62, 10, 'night', ' opacity=".45" filter="url(#blur2)"')
        rect(x - 50, top, 100, 410 - top, across('white', -.08))
        drape = 'M%d %dh92V376L%d 396 %d 376Z' % (x - 46, top, x, x - 46)
        path(drape, grade((0, tone(cloth, -.5)), (.2, tone(cloth, -.12)), (1, tone(cloth, -.4))))
        stroke('M%d 370L%d 389 %d 370' % (x - 44, x, x + 44), c, 3)
        rect(x - 54, 404, 108, 15, across('stone'), 'rx="4"')
        rect(x - 55, top - 2, 110, 14, across(c), 'rx="6"')
        oval((x, top - 1), 55, 13, metal(c, .25))

with Panorama('throne', 360, 442):
    rect(0, 0, 360, 442, grade((0, '#4B2F66'), (.5, '#8A5A7C'), (1, '#5B3550')))
    arch = lambda x, y, w, h: 'M%g %gv%gq0 %g %g %gq%g %g %g %gv%gZ' % (x - w / 2, y + h, -h + w * .7, -w * .5, w / 2, -w * .7, w / 2, w * .2, w / 2, w * .7, h - w * .7)
    for x, y, w, h in ((74, 52, 44, 110), (286, 52, 44, 110), (180, 12, 116, 170)):
        stroke(arch(x, y, w, h), tone('stone', -.1), 9)
        with clipped(arch(x, y, w, h)):
            rect(x - w, y, 2 * w, h, grade((0, '#7FD0E0'), (.55, '#FFF0B4'), (1, '#FFC878')))
            for i in range(-12, 12):
                for f in (-1, 1):
                    line([(x + i * 22, y), (x + i * 22 + f * 130, y + 190)], '#C98F5A', 1.2, ' opacity=".5"')
    rect(0, 196, 360, 246, grade((0, tone('sand', -.3)), (.3, tone('sand', -.05)), (1, tone('sand', -.4))))
    for i in range(-6, 7):
        line([(180 + i * 34, 196), (180 + i * 110, 442)], tone('sand', -.45), 1.2, ' opacity=".4"')
    for x in (18, 342):
        rect(x - 17, 0, 34, 236, across('stone', -.05))
        rect(x - 23, 226, 46, 18, across('stone', -.12), 'rx="4"')
        path('M%d 0h40V112l-20 18-20-18Z' % (x - 20), across('red', -.1))
        stroke('M%d 106l18 16 18-16' % (x - 18), 'gold', 3)
        charge('crown', x, 72, .42, '#FFD35C')
    for i, w in ((2, 236), (1, 196), (0, 156)):
        rect(180 - w / 2, 196 + i * 14, w, 20, grade((0, 'white'), (.35, tone('stone', .3)), (.4, 'stone'), (1, tone('stone', -.25))), 'rx="4"')
    carpet = [(146, 196), (214, 196), (290, 442), (70, 442)]
    shape(carpet, grade((0, tone('red', -.05)), (1, tone('red', -.35))), 1)
    for f in (-1, 1):
        line([(180 + f * 30, 198), (180 + f * 102, 442)], 'gold', 3)
    for y, w in ((216, 40), (230, 44), (244, 49)):
        rect(180 - w, y - 7, 2 * w, 7, 'night', 'opacity=".2"')
    glow(180, 130, 130, '#FFF3BC', .75)
    path(arch(180, 62, 84, 132), metal('gold', -.08))
    path(arch(180, 74, 62, 110), grade((0, tone('red', .12)), (1, tone('red', -.4))))
    for x, y in ((180, 58), (138, 108), (222, 108)):
        oval((x, y), 8, 8, ball('gold'))
    rect(140, 176, 80, 26, metal('gold', -.15), 'rx="5"')
    rect(146, 164, 68, 18, ball('red'), 'rx="8"')
    for x in (130, 214):
        rect(x, 152, 16, 52, across('gold'), 'rx="6"')
        oval((x + 8, 152), 10, 9, ball('gold'))
    rays(180, 20, 330, 62, 78, 102, 118, a=.22)
    dusk_below(360, 200, 442, .96, '#2E1530')

with Piece('crown', 132, 96):
    P = around(66, 50)
    shape(P(-46, 22, -56, -22, -28, -2, 0, -38, 28, -2, 56, -22, 46, 22, 0, 28), across('gold', .1), 4)
    shape(P(-46, 20, 0, 27, 46, 20, 45, 34, 0, 42, -45, 34), across('gold', -.12), 3)
    for p, c in zip(P(-56, -25, 0, -41, 56, -25, -26, 30, 0, 34, 26, 30), ('cream', 'red', 'cream', 'teal', 'red', 'teal')):
        oval(p, 6.5, 6.5, ball(c))

with Piece('king', 120, 150):
    with at(60, 140, 2.7):
        shape([(-8, -26), (8, -26), (16, -1), (-16, -1)], across('plum', -.1), 3)
        folk(0, 0, 1, 's', 0, 'blue', 'hair')
        for i in range(7):
            oval((-9 + i * 3, -21.5 - abs(i - 3) * .7), 2.6, 2.4, ball('white'))
        shape([(-8, -38), (-10, -47), (-4.5, -43), (0, -50), (4.5, -43), (10, -47), (8, -38)], across('gold', .1), .8)
        oval((0, -41), 1.6, 1.6, ball('red'))
        line([(-12, -8), (-15, -33)], 'gold', 1.8)
        oval((-15.2, -34), 2.8, 2.8, ball('teal'))

for name, sky, air, tint in (('attack', DUSK, '#FFC9A0', '#B0503C'), ('defence', DAY, '#E4F0F4', '#3E8FD0')):
    with Panorama(name, 216, 128), colours(**night(.12, tint)):
        country(216, 62, sky, 108, air, tall=.7)

with Panorama('letter', 552, 104):
    country(552, 62, DAY, 380, tall=.7)
    road((500, 76, 8), (470, 88, 16), (380, 100, 24), (200, 116, 30))
    house('town-centre-3', 496, 80, .3)
    wood(540, 98, 40, 10, 3, .36)
    rect(0, 0, 420, 104, grade((0, '#195B60', .96), (.55, '#195B60', .82), (1, '#195B60', 0), way='x2="1" y2="0"'))


# ------------------------------------------------------------ how a fight ended
def sword(x, y, s, turn, c='gold'):
    with group('transform="translate(%g %g) rotate(%d) scale(%g)"' % (x, y, turn, s)):
        shape([(-8, 40), (-7, -62), (0, -78), (7, -62), (8, 40)], grade((0, '#FFFDF4'), (.5, '#DADCE8'), (.51, '#A4A8BE'), (1, '#C2C4D4'), way='x2="1" y2="0"'), 2)
        line([(0, 40), (0, 62)], 'timber', 9)
        line([(-20, 41), (20, 41)], tone(c, -.25), 10)
        line([(-20, 39.5), (20, 39.5)], tone(c, .15), 6)
        oval((0, 66), 7.5, 7.5, ball(c))


def shield(x, y, s, c, rim='gold'):
    outline = 'M0-34Q14-27 30-28V-1Q30 23 0 34-30 23-30-1V-28Q-14-27 0-34Z'
    with at(x, y, s), clipped(outline):
        rect(-36, -36, 72, 72, grade((0, tone(c, .25)), (1, tone(c, -.25))))
        stroke(outline, tone(c, -.45), 11)
        stroke(outline, metal(rim), 8)


with Piece('won', 104, 88):
    for f in (-1, 1):
        for i in range(7):
            a = math.radians(16 + i * 18)
            for out in (-1, 1):
                put('<ellipse rx="8" ry="3.6" fill="%s" transform="translate(%.1f %.1f) scale(%d 1) rotate(%d)"/>' % (
                    tone('gold', -.06 + .16 * out), 52 + f * (39 + 3.4 * out) * math.sin(a), 42 + (36 + 3.4 * out) * math.cos(a), f, -math.degrees(a) + out * 30))
    shield(52, 41, .92, 'teal')
    charge('star', 52, 40, .58, '#FFD35C')

with Piece('lost', 104, 88):
    for turn, x, half in ((-9, -3, 'M52 0 48 28 57 40 47 52 53 88H0V0Z'), (9, 3, 'M52 0 48 28 57 40 47 52 53 88H104V0Z')):
        with group('transform="translate(%d 2) rotate(%d 52 76)"' % (x, turn)), clipped(half):
            shield(52, 42, .92, '#A8474A', '#A9A2AE')

with Piece('scouted', 104, 88):
    shield(52, 43, .92, 'slate', '#B9C4D8')
    charge('eagle', 52, 42, .58, '#FFF6E0')

with Piece('clash', 150, 130):
    glow(75, 60, 64, '#FFF6CC')
    path(spikes(10, 54, 22), '#FFF3BC', 'opacity=".85" transform="translate(75 60)"')
    sword(75, 64, .86, -42)
    sword(75, 64, .86, 42)


# ------------------------------------------------------------ the pictures of tiles that lead to other screens
@contextlib.contextmanager
def way(name, c):
    """A coloured light with a little land before it; round at its upper corners."""
    with Piece('way-' + name, 190, 86), clipped('M0 86V13Q0 0 13 0H177Q190 0 190 13V86Z'):
        rect(0, 0, 190, 86, grade((0, tone(c, -.05)), (.75, tone(c, .6))))
        glow(95, 52, 100, '#FFF6CC', .9, .7)
        with group(haze(.5, tone(c, .4))):
            for x, w, h in ((18, 120, 38), (172, 130, 44)):
                mountain(x, 66, w, h)
        hill([(-20, 66), (50, 61), (140, 61), (210, 66)], k=.05, patches=0)
        yield


with way('rally', 'red'):
    for x, c in ((30, 'gold'), (140, 'teal')):
        banner(x, 76, 60, 34, c)
    for x, y, s in ((62, 84, 1.3), (128, 84, 1.3), (95, 96, 1.65)):
        folk(x, y, s, 'sw', 0, 'red', 'helm', spear)

with way('help', 'teal'):
    house('house-2', 95, 74, .5)
    folk(40, 88, 1.4, 'sw', 1, 'blue', 'straw', pick, -1)
    folk(154, 88, 1.4, 'sw', -1, 'rust', 'straw', bundle)

with way('research', 'blue'):
    wood(26, 74, 30, 6, 3, .4)
    wood(166, 74, 30, 6, 3, .4)
    house('college', 95, 76, .42, age=3)

with way('members', 'gold'):
    for x, y, s, who, f in ((28, 86, 1.2, 'east', -1), (162, 86, 1.2, 'frontier', 1), (60, 90, 1.4, 'north', -1), (130, 90, 1.4, 'desert', 1), (95, 96, 1.65, 'west', 1)):
        leader(x, y, s, who, f)

with way('forts', 'slate'):
    with at(95, 0):
        rect(-62, 48, 124, 36, down('stone', -.08))
        for u in range(-60, 60, 14):
            rect(u, 42, 9, 8, tone('stone', -.02), 'rx="1"')
        for u, top, w in ((-62, 34, 28), (62, 34, 28), (0, 24, 46)):
            rect(u - w / 2, top, w, 86 - top, across('stone'))
            rect(u - w / 2 - 3, top - 3, w + 6, 9, across('stone', .08), 'rx="2"')
            for i in range(3):
                rect(u - w / 2 - 3 + i * (w + 6) * .38, top - 9, (w + 6) * .24, 8, tone('stone', .22 - i * .18), 'rx="1"')
            rect(u - 2.5, top + 13, 5, 11, 'ink', 'rx="2.5"')
        path('M-11 86V66a11 11 0 0 1 22 0V86Z', 'ink')
        for u in (-36, 36):
            path('M%d 52h14v20l-7 6-7-6Z' % (u - 7), down('teal'))
        banner(0, 18, 16, 17, 'teal')

with way('privileges', 'plum'):
    rays(95, 44, 120, *range(0, 360, 30), a=.5)
    rect(52, 14, 86, 60, grade((0, '#FFF8E4'), (1, '#EBD3A2')))
    for x in (50, 140):
        rect(x - 7, 8, 14, 72, across('sand'), 'rx="6"')
    charge('crown', 95, 30, .4, 'gold')
    for y, w in ((48, 56), (56, 44), (64, 30)):
        line([(66, y), (66 + w, y)], tone('sand', -.3), 2.6)
    shape([(114, 66), (110, 84), (119, 79), (128, 84), (124, 66)], tone('red', -.2), 1)
    oval((119, 66), 10, 10, ball('red'))


# ------------------------------------------------------------ for lists that are empty: a peaceful place each
@contextlib.contextmanager
def quiet(name, sky=DAY, air='#FFEFC8', sun=300, shade=None):
    """Wide and low; lists cut it off above and below."""
    with Panorama('quiet-' + name, 380, 172), colours(**(shade or {})):
        country(380, 88, sky, sun, air, tall=.9)
        tufts(0, 104, 380, 58, 20, .6)
        yield


with quiet('tower', sun=90):
    wood(70, 112, 90, 16, 7, .42, ('pine', 'fir'))
    wood(330, 108, 70, 12, 5, .4)
    house('watchtower', 196, 126, .56)
    for x, y, f in ((92, 146, 1), (300, 150, -1), (262, 136, 1)):
        with at(x, y, .8):
            sheep(0, 0, 1, f)
    birds((120, 44, .7), (140, 36, .5))

with quiet('fair', DUSK, '#FFC9A0', 190, night(.08, '#6A4AA0')):
    bunting(-6, 26, 190, 40, 20, 9)
    bunting(190, 40, 386, 26, 20, 9)
    tent(92, 140, .78, 'red')
    tent(292, 140, .78, 'teal')
    tent(192, 134, .6, 'gold')
    glow(192, 120, 90, '#FFD98A', .5)

with quiet('meadow', sun=190):
    crops(70, 116, .32)
    crops(310, 116, .32, c='earth')
    banner(178, 134, 78, 44, 'red')
    folk(224, 142, 1.4, 'sw', 0, 'blue', 'straw', pick, -1)
    flowers(110, 148, 160, 10, 5, .8)

with quiet('garden', sun=190):
    rays(190, 84, 210, *range(200, 350, 24), a=.35)
    wood(44, 116, 70, 12, 5, .46)
    wood(336, 116, 70, 12, 5, .46)
    house('gardens', 190, 132, .38)
    flowers(50, 146, 280, 12, 9, .8)

with quiet('camp', sun=90):
    tent(110, 138, .66, 'blue')
    tent(270, 138, .66, 'red')
    banner(190, 132, 66, 36, 'gold')
    folk(170, 148, 1.3, 'sw', 0, 'red', 'helm', spear)
    folk(214, 150, 1.3, 'sw', 0, 'red', 'helm', spear, -1)

with quiet('forge', sun=90):
    wood(50, 114, 70, 14, 6, .44, ('pine', 'fir'))
    wood(336, 110, 70, 12, 5, .42)
    house('blacksmith', 190, 134, .52)
    folk(286, 144, 1.3, 'sw', 0, 'rust', 'hair', pick, -1)

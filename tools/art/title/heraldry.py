"""Flags of alliances, medals and seals of offices: heraldry/flag-1 to -24, medal-1 to -3, seal-….    python3 heraldry.py"""
from peoples import *  # noqa: F403


class Piece(Picture):
    """A picture with a folder of its own."""
    folder = 'heraldry'

    def __exit__(self, failed, *_):
        if not failed:
            head = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %d %d" width="%d" height="%d">' % (self.w, self.h, self.w, self.h)
            b.save('%s/%s.svg' % (self.folder, self.name), '\n'.join([head, '<defs>', *self.art.defs, '</defs>', *self.art.body, '</svg>\n']))


def clipped(d):
    """with clipped(outline): …"""
    name = 'c%d' % len(b.art.defs)
    b.art.defs.append('<clipPath id="%s"><path d="%s"/></clipPath>' % (name, d))
    return group('clip-path="url(#%s)"' % name)


def metal(c, k=0):
    return grade((0, tone(c, k + .5)), (.5, tone(c, k)), (1, tone(c, k - .25)), way='x2=".5" y2="1"')


def spikes(n, far, near):
    return 'M' + 'L'.join('%.1f %.1f' % (r * math.sin(i * math.pi / n), -r * math.cos(i * math.pi / n)) for i in range(2 * n) for r in ((far, near)[i % 2],)) + 'Z'


# Each is one outline within 60 × 60 around 0, 0; what lies twice is a hole.
CHARGES = dict(
    cairn='M-18 10h36a9 9 0 0 1 0 18h-36a9 9 0 0 1 0-18ZM-11-10h23a8 8 0 0 1 0 16h-23a8 8 0 0 1 0-16ZM-4-28h8a7 7 0 0 1 0 14h-8a7 7 0 0 1 0-14Z',
    tower='M-19 28-15-8-22-14V-28h10v7h7v-7h10v7h7v-7h10v14L15-8 19 28H7V16a7 7 0 0 0-14 0V28ZM-3-9h6v10h-6Z',
    sun=spikes(12, 30, 19) + discs([(0, 0, 15), (0, 0, 11)]),
    pine='M0-30 14-11H8L21 5H13L26 21H4v9h-8v-9H-26L-13 5h-8L-8-11h-6Z',
    crown='M-23 12-28-17-13-3 0-25 13-3 28-17 23 12ZM-23 17h46v7h-46Z',
    star=spikes(5, 30, 13),
    sword='M0-32 6-23V8H17v6H3V23a5 5 0 1 1-6 0V14H-17V8H-6V-23Z',
    moon='M12-25A27 27 0 1 0 26 11 21 21 0 0 1 12-25Z',
    anchor='M-3-16a8 8 0 1 1 6 0v4H13v6H3V20Q14 18 18 10L12 8 26-1 28 15 23 13Q17 26 0 30-17 26-23 13L-28 15-26-1-12 8-18 10Q-14 18-3 20V-6H-13v-6H-3Z' + discs([(0, -23.4, 3)]),
    lily='M0-31Q15-14 4 5H-4Q-15-14 0-31ZM8 5Q10-14 23-12 34-6 24 7 22-5 14 5ZM-8 5Q-10-14-23-12-34-6-24 7-22-5-14 5ZM-14 9h28v4h-28ZM-4 17h8L6 23 0 31-6 23ZM8 17Q13 24 19 20 15 31 8 17ZM-8 17Q-13 24-19 20-15 31-8 17Z',
    key='M-4-3A14 14 0 1 1 4-3V11H16v6H4v5H16v7H-4Z' + discs([(0, -16.4, 6)]),
    flame='M2-31Q4-16 15-6 27 8 19 20 13 29 0 29-21 29-22 9-22-2-13-11-12-3-7-1-10-19 2-31ZM0 23Q12 22 9 11 7 6 2 1 1 9-4 10-11 21 0 23Z',
    wolf='M-23-29-8-16H8L23-29 24-6 29 4 19 8 8 27H-8L-19 8-29 4-24-6ZM-17-4-5 1-12 5ZM17-4 5 1 12 5ZM-5 16H5L0 22Z',
    eagle='M0-28Q7-28 7-21L13-18 6-15V-9Q18-9 27-24 33-11 26-7L29-3Q26 3 20 2L21 7Q14 11 7 7L14 25 5 23 0 30-5 23-14 25-7 7Q-14 11-21 7L-20 2Q-26 3-29-3L-26-7Q-33-11-27-24-18-9-6-9V-21Q-6-28 0-28Z',
    axe='M-3-30h6v9Q13-20 20-28 34-10 20 8 13-1 3-1V30h-6V-1Q-13-1-20 8-34-10-20-28-13-20-3-21Z',
    rose=discs([(17 * math.sin(i * 1.2566), -17 * math.cos(i * 1.2566), 9.6) for i in range(5)] + [(0, 0, 5)]),
    ship='M-28 10H28Q23 26 12 26H-12Q-23 26-28 10ZM2-30Q23-14 21 5H2ZM-3-21V5H-21Q-15-11-3-21Z',
    peak='M-30 23-8-24 5 2 13-11 30 23ZM-8-14-14-1-10-3-7 1-3-4Z',
    cup='M-20-26H20Q21 2 4 7V19L15 24v4H-15v-4L-4 19V7Q-21 2-20-26Z' + discs([(0, -11, 5)]),
    bolt='M8-31-19 5H-3L-8 31 19-7H3Z',
    horseshoe='M-23-26h14v7Q-17-2-11 9 0 22 11 9 17-2 9-19v-7H23v6Q32 4 20 18 0 37-20 18-32 4-23-20Z' + discs([(-19, 0, 1.5), (19, 0, 1.5), (0, 21, 1.5)]),
    leaf='M0-30Q27-10 19 10 14 20 2 21V30h-4V21Q-14 20-19 10-27-10 0-30ZM0-13-2 2-11-4-2 8V16h4V8L11-4 2 2Z',
    gem='M-15-22H15L28-7H-28ZM-27-2H-12L-4 23ZM27-2H12L4 23ZM-7-2H7L0 26Z',
    heart='M0 27Q-28 6-27-10-25-24-12-24-4-24 0-14 4-24 12-24 25-24 27-10 28 6 0 27Z',
    scales='M-2-28h4v6H23v4H2V23H13v5H-13v-5H-2V-18H-23v-4H-2ZM-19-15-8 7Q-19 19-30 7ZM19-15 30 7Q19 19 8 7ZM-19-6-24 5H-14ZM19-6 14 5H24Z',
    quill='M25-29Q27-6 13 5L5 5 8 10Q0 16-12 15L-22 29-25 27-16 12Q-16-18 25-29ZM10-14-9 8Z')


def charge(name, x, y, s, c):
    with at(x, y, s):
        for v, paint in ((2.5, '#3A1E2A" opacity=".35'), (0, metal(c, .05))):
            put('<g transform="translate(0 %g)"><path d="%s" fill-rule="evenodd" fill="%s"/></g>' % (v, CHARGES[name], paint))


HEMS = dict(point='V148L80 190 26 148', tails='V186L80 156 26 186', round='V136Q134 178 80 186 26 178 26 136', teeth='V166L116 184 98 166 80 184 62 166 44 184 26 166')
PARTS = dict(plain='', pale='M80 0h80v200H80Z', bend='M0 0H10L160 190V200H0Z', chief='M0 0H160V50H0Z', quarters='M80 0h80v94H80ZM0 94H80V200H0Z',
             chevron='M0 170 80 112 160 170V200H0Z', stripe='M56 0h48v200H56Z', cross='M0 0 160 190V0L0 190Z')
NAVY, WINE, FOREST, SOOT, AMBER = '#2F55A0', '#A82D48', '#35843F', '#4A3D56', '#E97F2A'
FLAGS = [('cairn', 'teal', 'plain', 'point'), ('tower', 'red', 'pale', 'tails'), ('eagle', NAVY, 'chevron', 'point'), ('pine', FOREST, 'chief', 'teeth'),
         ('sun', AMBER, 'cross', 'round'), ('wolf', SOOT, 'bend', 'tails'), ('lily', 'blue', 'quarters', 'round'), ('crown', 'plum', 'stripe', 'point'),
         ('sword', WINE, 'stripe', 'teeth'), ('anchor', 'blue', 'chevron', 'tails'), ('moon', NAVY, 'plain', 'round'), ('flame', 'red', 'chevron', 'point'),
         ('rose', '#D6598C', 'quarters', 'tails'), ('key', FOREST, 'pale', 'point'), ('axe', 'rust', 'bend', 'teeth'), ('star', 'teal', 'cross', 'tails'),
         ('ship', 'teal', 'chief', 'round'), ('peak', 'slate', 'chevron', 'teeth'), ('cup', WINE, 'quarters', 'point'), ('bolt', 'plum', 'bend', 'tails'),
         ('horseshoe', AMBER, 'pale', 'point'), ('leaf', 'green', 'stripe', 'round'), ('gem', SOOT, 'cross', 'point'), ('heart', 'red', 'chief', 'round')]


def flag(number, sign, c, part, hem):
    cloth = 'M26 18H134%sZ' % HEMS[hem]
    with Piece('flag-%d' % number, 160, 200):
        path(cloth, '#3A2450', 'opacity=".3" transform="translate(3 5)" filter="url(#blur2)"')
        with clipped(cloth):
            rect(0, 0, 160, 200, c)
            if PARTS[part]:
                path(PARTS[part], tone(c, -.36))
            stroke(cloth, tone(c, -.45), 17)
            stroke(cloth, 'gold', 12)
            rect(26, 0, 108, 200, grade((0, '#FFF6D0', .3), (.16, '#FFF6D0', .04), (.27, '#3A1E4A', .1), (.42, '#FFF6D0', .14), (.66, '#3A1E4A', .12),
                                        (.8, '#FFF6D0', .06), (1, '#3A1E4A', .26), way='x2="1" y2=".04"'))
            rect(0, 18, 160, 22, grade((0, '#3A1E4A', .4), (1, '#3A1E4A', 0)))
        charge(sign, 80, 92, 1.22, ('#FFD35C', '#FFF6E0')[number % 2 or c == AMBER])
        rect(12, 10, 136, 11, grade((0, tone('timber', .4)), (1, tone('timber', -.25))), 'rx="5"')
        for x in (36, 73, 110):
            rect(x, 7, 14, 18, metal('gold'), 'rx="4"')
        for x in (11, 149):
            oval((x, 15.5), 9, 9, ball('gold'))


def medal(place, c, band):
    """The layout writes the place into its middle."""
    with Piece('medal-%d' % place, 64, 64):
        for f in (-1, 1):
            shape(around(32, 30, 1, f)(2, 10, 17, 4, 26, 28, 17, 26, 12, 33), down(band, -.1 * f), 1.5)
        with at(32, 28):
            path(spikes(14, 27, 23), tone(c, -.35), 'transform="translate(0 2)"')
            path(spikes(14, 27, 23), metal(c))
            oval((0, 0), 19.5, 19.5, tone(c, -.25))
            oval((0, .6), 17.8, 17.8, metal(c, .28))


def seal(name, sign, c):
    with Piece('seal-' + name, 72, 76):
        shield = 'M36 3Q50 10 66 9V36Q66 60 36 71 6 60 6 36V9Q22 10 36 3Z'
        path(shield, '#3A2450', 'opacity=".35" transform="translate(1 3)"')
        with clipped(shield):
            rect(0, 0, 72, 76, grade((0, tone(c, .25)), (1, tone(c, -.2))))
            rect(36, 0, 36, 76, tone(c, -.5), 'opacity=".2"')
            stroke(shield, tone(c, -.45), 11)
            stroke(shield, metal('gold'), 8)
        charge(sign, 36, 35, .6, '#FFF6E0')


if __name__ == '__main__':
    for i, f in enumerate(FLAGS, 1):
        flag(i, *f)
    for m in ((1, 'gold', 'red'), (2, '#B9C4D8', 'blue'), (3, '#DB8F55', 'teal')):
        medal(*m)
    for s in (('rose', '#D6598C'), ('quill', NAVY), ('sword', 'red'), ('key', FOREST), ('scales', 'plum'), ('tower', 'rust'), ('eagle', 'teal'), ('cup', WINE)):
        seal(s[0], *s)

"""What goes with marches: the flag on their target, the alarm that they raise, and what their soldiers throw.

    python3 marches.py
"""
import math

from effects import arc, at, b, effect, piece, rise, swarm, tone, wave, written

CLOTHS = dict(own='#3FAE3A', ally='#3E8FD0', enemy='#E23B2E', other='#F0A030')     # as the dots of their paths
STRIP = 18


def pieces():
    piece('march-pole', 48, 132, '<ellipse cx="4" cy="56" rx="17" ry="7" fill="#3A2450" opacity=".3"/>'
          '<path d="M0 55V-54" stroke="#6B4226" stroke-width="6" stroke-linecap="round"/>'
          '<path d="M-1 54V-54" stroke="#A9744A" stroke-width="2" stroke-linecap="round"/>'
          '<circle cy="-57" r="6" fill="#F6BD45"/><circle cx="-2" cy="-59" r="2.4" fill="#FFF0B8"/>')
    for who, c in CLOTHS.items():          # a pennant in four strips, narrower towards its tip, with a pale hem
        for i in range(4):
            near, far = 22 - 5 * i, 17 - 5 * i
            hem = 'M-9.5 %dL9.5 %dM-9.5 %dL9.5 %d' % (-near, -far, near, far)
            piece('pennant-%s-%d' % (who, i), 24, 52,
                  '<path d="M-9.5 %dL9.5 %dV%dL-9.5 %dZ" fill="url(#g)"/><path d="%s" stroke="#FFF6E0" stroke-width="3.4" stroke-linecap="round"/>'
                  % (-near, -far, far, near, hem),
                  '<linearGradient id="g" x2="0" y2="1"><stop stop-color="%s"/><stop offset="1" stop-color="%s"/></linearGradient>' % (tone(c, .15), tone(c, -.15)))
    piece('missile-shadow', 40, 20, '<ellipse rx="17" ry="7" fill="#3A2450" opacity=".3"/>')
    edge = '<stop offset="%g" stop-color="#F01810" stop-opacity="%g"/>'
    piece('alert', 320, 180, '<rect x="-160" y="-90" width="320" height="180" fill="url(#g)"/>',
          '<radialGradient id="g" r=".72">%s</radialGradient>' % ''.join(edge % s for s in ((.56, 0), (.66, .3), (.78, .7), (1, .95))))


for whose in CLOTHS:
    @effect('qizi_1', whose, 1400)
    def target_flag(whose=whose):
        """The foot of the pole is at 0, 0; each strip begins where the last one ends."""
        def strip(t, last):
            x, y = 2, -86
            for i in range(last + 1):
                a = math.radians((6 + 6 * i) * wave(t, -1, i * .2) + 4)
                middle = x + STRIP / 2 * math.cos(a), y + STRIP / 2 * math.sin(a)
                x, y = x + STRIP * math.cos(a), y + STRIP * math.sin(a)
            return [*middle, math.degrees(a), 1, 1, -math.degrees(a), 1]
        for i in range(4):
            yield 'pennant-%s-%d' % (whose, i), lambda t, i=i: strip(t, i)
        yield 'march-pole', lambda t: at(0, -56)


@effect('alarm', 'Animation', 1400)
def alarm():
    yield from swarm('ring-red', 2, lambda t, i: at(0, 0, .33 + .3 * t, min(1, 8 * t) * (1 - t)))


@effect('bing403_media', 'media', 600)
def boulder():
    yield 'boulder', lambda t: at(0, 0, 1, 1, 360 * t)


for thrower, strength in ((301, .45), (403, 1)):
    @effect('bing%d_effect' % thrower, 'effect', 600, once=True)
    def burst(k=strength):
        for i in range(5):
            yield 'puff', lambda t, a=i * 1.26: at(56 * k * math.cos(a) * rise(t), k * (26 * math.sin(a) - 16) * rise(t), k * (.5 + .6 * t), arc(.2 + .7 * t))
        yield 'spark-white', lambda t: at(0, -8, 1.6 * arc(2 * t), arc(2 * t))


if __name__ == '__main__':
    pieces()
    for name in 'qizi_1', 'alarm', 'bing403_media', 'bing301_effect', 'bing403_effect':
        b.save('figure/%s.json' % name, written(name))

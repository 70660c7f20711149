"""Puppets: a figure is a sheet of parts, each drawn once a side, and movements that place the parts by key poses.

    python3 puppet.py              # every figure: parts/<name>.svg and parts/<name>.json
    python3 puppet.py worker       # only those whose name begins so

Places are (forward, near, up) from the middle between the feet. Near is the figure's left hand: in all five drawn
sides (1 front, 2 front-left, 3 left, 4 back-left, 5 back) it is the hand nearer to us, or as near as the other.
"""
import json
import math
import pathlib
import re
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parent.parent / 'world'))
import buildings as b  # noqa: E402  the drawing language of the world: colours, light, shapes

TILT = .5                          # the ground is seen from above: its depth is halved


class View:
    """What we see of a figure that looks to one of the five sides."""

    def __init__(self, side, turn=None, tilt=TILT):
        a = math.radians((side - 1) * 45 if turn is None else turn[side - 1])
        self.side, self.sin, self.cos, self.tilt = side, math.sin(a), math.cos(a), tilt
        self.step = 1 + .3 * self.cos ** 4     # steps towards us or away are drawn larger, or one would not see them

    def depth(self, f, n=0, u=0):
        return f * self.cos + n * self.sin

    def at(self, f, n=0, u=0):
        return n * self.cos - f * self.sin, self.depth(f, n) * self.tilt - u


def add(p, q, k=1):
    return tuple(a + c * k for a, c in zip(p, q))


def aim(pitch, yaw=0):
    """A direction: 0 up, 90 forward, 180 down; yaw leads to the near side."""
    p, y = math.radians(pitch), math.radians(yaw)
    return math.sin(p) * math.cos(y), math.sin(p) * math.sin(y), math.cos(p)


def joint(p, q, reach, way):
    """The elbow or knee of a limb of this length between two places; it gives way in one direction."""
    half = math.dist(p, q) / 2
    return add([(a + c) / 2 for a, c in zip(p, q)], way, max(0, (reach / 2) ** 2 - half ** 2) ** .5)


class Puppet:
    def __init__(self, name):
        self.name, self.art, self.parts, self.moves = name, b.Art(name), {}, {}

    # ------------------------------------------------------------ parts
    def part(self, name, draw, *how):
        """Draws a part around its own middle, once."""
        if name not in self.parts:
            b.art, self.art.body = self.art, []
            draw(*how)
            self.parts[name] = self.art.body, bounds(self.art.body)
        return name

    def put(self, name, at, x=(1, 0), y=(0, 1), over=0, clear=1, depth=None, flips=False):
        """Places a part; x and y are where its own axes lead to in the picture. What is nearer to us covers what is farther."""
        n = self.seen[name] = self.seen.get(name, 0) + 1
        self.now[name, n] = self.v.at(*at) + (x, y, clear), (self.v.depth(*at) if depth is None else depth) + over, flips

    def stand(self, name, draw, at, up=(0, 0, 1), over=0, size=1, short=False, clear=1, turn=None, tilt=TILT):
        """A round thing, drawn for each side by draw(view). It leans towards up, and looks shorter then if it is short."""
        x, y = self.v.at(*up)
        part = self.part('%s-%d' % (name, self.v.side), draw, View(self.v.side, turn, tilt))
        r, high = math.atan2(x, -y), math.hypot(x, y) if short else size
        self.put(part, at, (math.cos(r) * size, math.sin(r) * size), (-math.sin(r) * high, math.cos(r) * high), over, clear)

    def limb(self, name, p, q, width, c, over=0, long=8, draw=None):
        """A rounded rod between two places; draw may give it another look: from (0, 0) down to (0, long)."""
        (x, y), (X, Y) = self.v.at(*p), self.v.at(*q)
        part = self.part(name, draw or rod, width, long, c)
        r, high = math.atan2(x - X, Y - y), max(math.dist((x, y), (X, Y)) / long, .25)
        self.put(part, p, (math.cos(r), math.sin(r)), (-math.sin(r) * high, math.cos(r) * high), over, depth=(self.v.depth(*p) + self.v.depth(*q)) / 2)

    def hold(self, name, draw, at, way, over=0, thin=.5, clear=1):
        """A flat thing that points somewhere. It is drawn upright, its front to the left, and never gets thinner than thin."""
        x, y = self.v.at(*way)
        long, r = .4 + .6 * math.hypot(x, y), math.atan2(x, -y)
        wide = max(thin, self.v.sin)
        self.put(self.part(name, draw), at, (math.cos(r) * wide, math.sin(r) * wide), (-math.sin(r) * long, math.cos(r) * long), over, clear)

    def flat(self, name, draw, at, x, y, over=0, clear=1):
        """A flat thing with its x and y axis anywhere in space: wheels, wings, rings on the water."""
        self.put(self.part(name, draw), at, self.v.at(*x), self.v.at(*y), over, clear, flips=True)

    # ------------------------------------------------------------ movements
    def play(self, move, keys, act, sides=(1, 2, 3, 4, 5), turn=None, stride=0):
        """Keys are (milliseconds until the next one, pose); act(puppet, pose) places the parts. The last key ends it.
        turn says how far the five sides are turned, where a tool would hide behind a back that is seen straight on;
        stride is how far one round carries it, so that the feet don't slide."""
        for side in sides:
            self.v, frames = View(side, turn), []
            for _, pose in keys:
                self.now, self.seen = {}, {}
                act(self, pose)
                frames.append(self.now)
            order = sorted(frames[0], key=lambda s: sum(f[s][1] for f in frames))
            at = [round(sum(ms for ms, _ in keys[:i])) for i in range(len(keys))]
            way = dict(stride=round(stride * self.v.step * math.hypot(*self.v.at(1)))) if stride else {}
            self.moves[move + (str(side) if len(sides) > 1 else '')] = dict(
                at=at, **way, slots=[[s[0]] + track([f[s][0] for f in frames], frames[0][s][2]) for s in order])

    def write(self):
        """The sheet, with its parts on shelves, and the list of what is where."""
        x = y = high = 0
        body, places, wide = [], {}, 256
        for name, (lines, (l, t, r, d)) in sorted(self.parts.items(), key=lambda p: (p[1][1][1] - p[1][1][3], p[0])):
            w, h = r - l, d - t
            if x + w > wide:
                x, y, high = 0, y + high, 0
            body.append('<g id="%s" transform="translate(%g %g)">%s</g>' % (name, x - l, y - t, ''.join(lines)))
            places[name], x, high = [x, y, w, h, -l, -t], x + w, max(high, h)
        size = wide, y + high
        b.save(
            'figure/%s.svg' % self.name, '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 %d %d" width="%d" height="%d">\n<defs>%s</defs>\n%s\n</svg>\n'
            % (*size, *size, ''.join(self.art.defs), '\n'.join(body)))
        text = json.dumps(dict(size=size, parts=places, moves=self.moves), separators=(',', ':'))
        b.save('figure/%s.json' % self.name, re.sub(r'("parts"|"moves"|"[^"]+":\{"at"|\["[^"]+",\[)', r'\n\1', text) + '\n')

    def portrait(self, name, move='idle2'):
        """The figure as it stands, in a square picture: for cards and lists."""
        body, xs, ys = [], [0], [0]
        for part, key, *_ in self.moves[move]['slots']:
            x, y, turn, w, h, skew, clear = key + [0, 0, 0, 1, 1, 0, 1][len(key):]
            r, q = math.radians(turn), math.radians(turn + skew)
            m = w * math.cos(r), w * math.sin(r), -h * math.sin(q), h * math.cos(q), x, y
            lines, (left, top, right, low) = self.parts[part]
            if clear > .01:
                body.append('<g opacity="%g" transform="matrix(%.4f %.4f %.4f %.4f %.2f %.2f)">%s</g>' % (clear, *m, ''.join(lines)))
                for u, v in (left, top), (right, top), (right, low), (left, low):
                    xs.append(m[0] * u + m[2] * v + x)
                    ys.append(m[1] * u + m[3] * v + y)
        side = max(max(xs) - min(xs), max(ys) - min(ys)) + 2
        b.save('soldier/%s.svg' % name, '<svg xmlns="http://www.w3.org/2000/svg" viewBox="%.1f %.1f %.1f %.1f" width="160" height="160">\n<defs>%s</defs>\n%s\n</svg>\n'
               % ((min(xs) + max(xs) - side) / 2, max(ys) + 1 - side, side, side, ''.join(self.art.defs), '\n'.join(body)))


def track(keys, flips):
    """Positions as [x, y, turn, width, height, skew, clearness] without the usual ends; one alone if nothing changes.
    From key to key a part turns the short way; a flat one may instead be seen edge-on and from its other side."""
    out, last = [], None
    for x, y, *axes, clear in keys:
        now = []
        for i, (a, c) in enumerate(axes):                          # of the two ways to say it, the one nearer to the last key
            r, s = math.degrees(math.atan2(c, a)) - 90 * i, math.hypot(a, c)
            near = last[i][0] if last else now[0][0] if now else r
            now.append(min(((r + 180 * k, -s if k % 2 else s) for k in range(-8, 9, 2 - flips)), key=lambda v: abs(v[0] - near)))
        last = now
        (r, w), (q, h) = now
        k = [round(x, 1), round(y, 1), round(r), round(w, 2), round(h, 2), round(q) - round(r), round(clear, 2)]
        while len(k) > 2 and k[-1] == (0, 0, 0, 1, 1, 0, 1)[len(k) - 1]:
            k.pop()
        out.append([int(v) if v == int(v) else v for v in k])
    return out[:1] if all(k == out[0] for k in out) else out


def bounds(lines):
    """The box around shapes, with a clear border of one."""
    xs, ys = [], []
    for s in lines:
        e = re.search(r'cx="(\S+)" cy="(\S+)" rx="(\S+)" ry="(\S+)"', s)
        if e:
            x, y, rx, ry = map(float, e.groups())
            q, w = [x - rx, y - ry, x + rx, y + ry], 0
        else:
            w = float((re.search(r'stroke-width="(\S+?)"', s) or [0, 0])[1]) / 2
            q = [float(v) for v in re.findall(r'-?\d+\.?\d*', re.search(r' d="([^"]+)"', s)[1])]
        xs += [min(q[::2]) - w, max(q[::2]) + w]
        ys += [min(q[1::2]) - w, max(q[1::2]) + w]
    return math.floor(min(xs)) - 1, math.floor(min(ys)) - 1, math.ceil(max(xs)) + 1, math.ceil(max(ys)) + 1


def loop(keys):
    """Ends with the first pose, so that the movement can begin again."""
    return keys + [(0, keys[0][1])]


# ------------------------------------------------------------ shapes that many parts share
def soft(c, k=0):
    """Paint for limbs: lighter in the middle, so that it is right however the limb is turned."""
    return b.art.fade('linear', 'x2="1" y2="0"', c, (0, k - .06), (.35, k + .16), (1, k - .24))


def rod(width, long, c):
    r = width / 2
    b.shape([(-r, -r), (r, -r), (r, long + r), (-r, long + r)], soft(c), r * .99)


def shadow(wide, long=0):
    """What stands above the ground darkens it, more along its way than across."""
    def draw(v):
        b.oval((0, 0), wide + (long - wide) * abs(v.sin) if long else wide, (wide + (long - wide) * abs(v.cos)) * .4 if long else wide * .36,
               'night', ' opacity=".25"')
    return draw


def curve(pts):
    """A soft closed line that touches the middle of every side."""
    mid = [((x + X) / 2, (y + Y) / 2) for (x, y), (X, Y) in zip(pts, pts[1:] + pts[:1])]
    d = 'M%.1f %.1f' % mid[-1] + ''.join('Q%.1f %.1f %.1f %.1f' % (p + m) for p, m in zip(pts, mid))
    return re.sub(r'\.0(?=\D|$)', '', d) + 'Z'


def fill(d, paint, more=''):
    b.art.body.append('<path d="%s" fill="%s"%s/>' % (d, b.PAL.get(paint, paint), more))


def skin(v, paint, *balls):
    """One skin over several balls, each (forward, near, up, radius); over points (all radii below 1) it keeps its corners."""
    points = max(q[3] for q in balls) < 1
    ring = [(0, 0)] if points else [(1.035 * math.cos(i / 6 * math.pi), 1.035 * math.sin(i / 6 * math.pi)) for i in range(12)]
    pts, rim = sorted((x + r * c, y + r * s) for *p, r in balls for x, y in [v.at(*p)] for c, s in ring), []
    for run in (pts, pts[::-1]):
        part = []
        for q in run:
            while len(part) > 1 and ((part[-1][0] - part[-2][0]) * (q[1] - part[-2][1])
                                     <= (part[-1][1] - part[-2][1]) * (q[0] - part[-2][0])):
                part.pop()
            part.append(q)
        rim += part[:-1]
    if points:
        b.shape(rim, paint, 1.2)
    else:
        fill(curve([q for i, q in enumerate(rim) if math.dist(q, rim[i - 1]) > .12]), paint)


def cap(v, r, way, t, paint, look=18):
    """The part of a ball beyond a plane: hair, helmets, hoods, wool. way leads to its middle; t = 1 is nothing, -1 all."""
    e, n = math.radians(look), 28

    def seen(f, s, u):             # right, down, towards us
        d = v.depth(f, s)
        return s * v.cos - f * v.sin, d * math.sin(e) - u * math.cos(e), d * math.cos(e) + u * math.sin(e)
    h = seen(*(c / math.hypot(*way) for c in way))
    p = (h[1], -h[0], 0) if abs(h[2]) < .99 else (1, 0, 0)
    p = [c / math.hypot(*p) for c in p]
    q = (h[1] * p[2] - h[2] * p[1], h[2] * p[0] - h[0] * p[2], h[0] * p[1] - h[1] * p[0])
    ring, s = [i * 2 * math.pi / n for i in range(n)], (1 - t * t) ** .5
    edge = [tuple(t * h[i] + s * (p[i] * math.cos(a) + q[i] * math.sin(a)) for i in (0, 1, 2)) for a in ring]
    rim = [(math.cos(a), math.sin(a)) for a in ring]

    def run(pts, ok):              # the points that count, in one piece
        k = [ok(c) for c in pts]
        start = next((i for i in range(n) if k[i] and not k[i - 1]), 0)
        return [(pts[(start + i) % n][0] * r, pts[(start + i) % n][1] * r) for i in range(n) if k[(start + i) % n]]
    rim, edge = run(rim, lambda c: c[0] * h[0] + c[1] * h[1] > t), run(edge, lambda c: c[2] > 0)
    if len(rim) == n and edge:
        fill(curve(rim) + curve(edge), paint, ' fill-rule="evenodd"')
    elif rim or edge:
        if rim and edge and math.dist(rim[-1], edge[0]) > math.dist(rim[-1], edge[-1]):
            edge.reverse()
        fill(curve(rim + edge), paint)


if __name__ == '__main__':
    import puppet, animals, engines, people, ships  # noqa: E401  the same copy that the others draw with
    known = json.loads((pathlib.Path(__file__).resolve().parents[3] / 'res/art/figure-names.json').read_text())
    for group in (people, animals, engines, ships):
        for name, make in group.FIGURES.items():
            if name.startswith(tuple(sys.argv[1:]) or ''):
                p = puppet.Puppet(name)
                make(p)
                p.write()
                for soldier, figure in known.items():
                    if figure == name and soldier.startswith('bing_') and soldier[5:].isdigit():
                        p.portrait(soldier[5:])

#!/usr/bin/env python3
"""Makes the game's music and sound effects from the scores and recipes beside this file.

  make.py                 everything
  make.py login 2014      only these
  make.py --check         reads the scores and prints their analysis, makes nothing
  make.py --measure       measures the finished files and prints the table

Needs fluidsynth, sox and musescore-general-soundfont; README.md says more.
"""
import math
import random
import sys
import tempfile
from concurrent.futures import ProcessPoolExecutor, ThreadPoolExecutor
from pathlib import Path

import audio
import effects
import score

HERE = Path(__file__).resolve().parent
OUT = HERE.parents[1] / 'res/sound'
MUSIC = dict(login='1000_loginmusic', city='1001_citymusic', map='1002_mapmusic')
MUSIC_LOUDNESS = -18           # LUFS
MUSIC_QUALITY = 4              # of Vorbis, -1 to 10
EFFECT_QUALITY = 5
GAME_MUSIC_GAIN = -10.5         # the game plays music at a volume of 0.3

# How each part is played and mixed. `level` is its loudness at mf against the whole, in LU, whatever the
# soundfont makes of it; `room` is its share of the hall; `early` is how long before the beat a player
# starts, in seconds, so that slow attacks land on it; `cut` takes out what other parts own.
PARTS = {
    #           bank program kind     level   pan  room  early  cut
    'flute':    (17, 73, 'sung',      -3.0, -.08,  .30, .030, ('highpass', 220)),
    'oboe':     (17, 68, 'sung',      -3.5,  .12,  .30, .035, ('highpass', 220, 'equalizer', 2800, '1q', -3)),
    'horn':     (17, 60, 'sung',      -4.0, -.25,  .42, .045, ('highpass', 90)),
    'violins':  (21, 48, 'sung',      -4.5, -.35,  .38, .060, ('highpass', 200, 'equalizer', 3200, '1q', -2)),
    'violins1': (21, 49, 'sung',     -13.0, -.45,  .45, .110, ('highpass', 180, 'treble', -3, 4000)),
    'violins2': (26, 49, 'sung',     -13.5, -.20,  .45, .110, ('highpass', 160, 'treble', -3, 4000)),
    'violas':   (31, 49, 'sung',     -13.5,  .20,  .45, .110, ('highpass', 120)),
    'celli':    (41, 49, 'sung',     -11.5,  .32,  .35, .110, ('highpass', 55)),
    'basses':   (51, 49, 'sung',     -14.0,  .10,  .25, .110, ('highpass', 38, 'lowpass', 900)),
    'bows':     (0, 42, 'short',      -9.0,  .20,  .30, .045, ('highpass', 70)),
    'pizz':     (40, 45, 'plucked',   -9.0,  .15,  .30, .012, ('highpass', 60)),
    'harp':     (0, 46, 'plucked',    -8.0,  .35,  .32, .004, ('highpass', 70)),
    'lute':     (0, 24, 'plucked',    -7.5, -.32,  .25, .005, ('highpass', 110, 'equalizer', 1800, '1q', 2)),
    'lead':     (0, 24, 'plucked',    -3.5, -.10,  .28, .005, ('highpass', 140, 'equalizer', 2200, '1q', 2)),
    'drum':     (128, 0, 'drum',     -12.0,  .05,  .28, .003, ('highpass', 50, 'treble', -4, 5000)),
}
FLOORS = dict(harp=40, lute=43, pizz=36, bows=43, basses=28)              # lowest notes of broken chords
STROKES = dict(D=(86, 1.0), t=(62, .62), k=(61, .5))           # the hand drum: deep, edge, light


# --- Playing: from the page to the hand --------------------------------------------------------

def tempo_map(piece):
    """The tempo of every beat: each section eases off a little towards its end."""
    return [(start + i, piece.tempo * (1 - piece.ease / 100 * max(0, 1 - (length - i) / piece.bar)))
            for _, start, length in piece.sections for i in range(0, length, piece.beat)]


def force(level):
    return .22 + .75 * level


def softness(notes):
    """How much softer than mf a part is marked on average, in decibels."""
    power = sum(n.length * force(n.level) ** 4 for n in notes) / sum(n.length for n in notes)
    return 10 * math.log10(power) - 40 * math.log10(force(score.DYNAMICS['mf']))


def length_in_samples(piece):
    return round(sum(60 / tempo for _, tempo in tempo_map(piece)) * audio.RATE)


def places(notes, gap):
    """How far each note is through its phrase, 0 to 1. A rest of `gap` ends a phrase."""
    found, first = [], 0
    for i in range(1, len(notes) + 1):
        if i == len(notes) or notes[i].start - notes[i - 1].end >= gap:
            found += [(k - first) / max(1, i - first - 1) for k in range(first, i)]
            first = i
    return found


def perform(piece, part, channel):
    """The MIDI events of one part as a person would play it: not quite in time, each phrase with an
    arch, each long note with a swell, strong beats a little stronger. The same on every run."""
    bank, program, kind, _, pan, _, early, _ = PARTS[part]
    notes = piece.parts[part]
    chance = random.Random(piece.title + part)
    second = piece.beat * piece.tempo / 60
    middle = sum(n.pitch for n in notes) / len(notes) if kind != 'drum' else 0
    played, swells, drift = [], [], 0
    for i, (note, place) in enumerate(zip(notes, places(notes, piece.beat // 2))):
        after = notes[(i + 1) % len(notes)]
        drift = .8 * drift + chance.gauss(0, .003)
        start = note.start + (drift + chance.gauss(0, .003) - early) * second
        around = 0
        if note.start == 0:                            # the first bar follows the last one
            start, around = (-early * second, piece.length) if kind == 'sung' else (0, 0)
        accent = .05 if note.start % piece.bar == 0 else .02 if note.start % piece.beat == 0 else -.04
        strength = force(note.level) + accent + .05 * math.sin(math.pi * place)
        key, end = note.pitch, note.end - early * second
        if kind == 'drum':
            key, weight = STROKES[note.pitch]
            strength *= weight
        elif kind == 'sung':
            strength += .004 * (note.pitch - middle)
            slurred = after.start == note.end % piece.length
            end += (-.06 if slurred and after.pitch == key else .012 if slurred else -.07) * second
            steps = max(2, int((end - start) / 60))
            for k in range(steps + 1):
                swell = .95 + min(.09, note.length / piece.bar * .09) * math.sin(math.pi * min(1, 1.2 * k / steps))
                swells.append((around + start + k * (end - start) / steps, strength * swell))
        elif kind == 'short':
            end = start + .55 * note.length
        elif note.role == 'pattern':                   # strings ring on until the harmony changes
            chord = score.chord_at(piece, note.start)
            end = min(chord.start + chord.length, note.start + 2 * piece.bar) + .04 * second
        if note.role != 'double' and kind == 'plucked' and i and notes[i - 1].start == note.start:
            start = max(start, played[-1][0] + .016 * second)          # a chord is rolled
        if note.grace:
            above = next(key + s for s in (1, 2) if (key + s) % 12 in piece.scale)
            played.append((start, start + .06 * second, above, strength * .8))
            start += .065 * second
        played.append((around + start, around + end, key, strength + chance.gauss(0, .02)))

    status = lambda kind, *data: bytes([kind | channel, *data])
    seven = lambda value: max(1, min(127, round(value)))
    events = [(0, audio.text_event(3, part)), (0, status(0xB0, 0, bank % 128)), (0, status(0xC0, program)),
              (0, status(0xB0, 10, seven(64 + 63 * pan))), (0, status(0xB0, 2, 90))]
    events += [(max(0, round(at)), status(0xB0, 2, seven(127 * value))) for at, value in swells]
    again = {}                                         # a string stops ringing when it is played again
    for start, end, key, strength in sorted(played, reverse=True):
        start = max(0, round(start))
        end = max(start + 20, min(round(end), again.get(key, 1 << 30) - 1))
        again[key] = start
        events += [(start, status(0x90, key, seven(127 * strength))), (end, status(0x80, key, 0))]
    # Where a note ends as another begins, the end comes first.
    return sorted(events, key=lambda e: (e[0], e[1][0] & 0xF0 == 0x90))


def second_strings(events):
    """The lute's courses are pairs: the second string sounds a moment later, softer, a little sharp,
    and for the deep courses an octave higher."""
    copy = [(0, bytes([0xE0 | 15, 0x60, 0x41]))]
    for tick, event in events:
        kind = event[0] & 0xF0
        if event[0] != 0xFF:
            if kind in (0x80, 0x90):
                key = event[1] + 12 * (event[1] < 52)
                event, tick = bytes([event[0], key, event[2] * 7 // 10]), tick + 6
            copy.append((tick, bytes([kind | 15]) + event[1:]))
    return copy


def make_music(title):
    piece = score.read(HERE / 'scores' / f'{title}.txt', FLOORS)
    if strange := set(piece.parts) - set(PARTS):
        raise SystemExit(f'{title}: nobody plays {", ".join(strange)}')
    parts = [p for p in PARTS if piece.parts[p]]
    size = length_in_samples(piece)
    top, bottom = map(int, piece.meter.split('/'))
    clock = [(0, audio.text_event(3, piece.title)), (0, bytes([0xFF, 0x58, 4, top, bottom.bit_length() - 1, 24, 8]))]
    clock += [(at, audio.tempo_event(tempo * piece.beat / score.QUARTER))
              for at, tempo in [*tempo_map(piece), (piece.length, piece.tempo)]]
    clock.append((piece.length + 16 * piece.beat, b'\xff\x01\0'))      # time for the last notes to die away
    tracks = {}
    for number, part in enumerate(parts):
        channel = 9 if part == 'drum' else number + (number >= 9)
        tracks[part] = [perform(piece, part, channel)]
        if part in ('lute', 'lead'):
            tracks[part].append(second_strings(tracks[part][0]))

    with tempfile.TemporaryDirectory() as folder:
        folder = Path(folder)

        def stem(part):
            midi, raw, done = (folder / f'{part}{end}' for end in ('.mid', '.raw.wav', '.wav'))
            audio.write_midi(midi, [clock, *tracks[part]])
            audio.play_midi(midi, raw)
            audio.run('sox', raw, '-e', 'float', '-b', 32, done, *PARTS[part][7])
            gain = 10 ** ((PARTS[part][3] + softness(piece.parts[part]) - 20 - audio.loudness(done)) / 20)
            return done, gain, [power * gain * gain for power in audio.bands(done)]

        with ThreadPoolExecutor() as pool:
            stems = dict(zip(parts, pool.map(stem, parts)))
        mix = lambda out, share: audio.run('sox', '-m', *(x for p, (wav, gain, _) in stems.items()
                                                          for x in ('-v', f'{gain * share(p):.5f}', wav)),
                                           '-e', 'float', '-b', 32, folder / out)
        mix('dry.wav', lambda part: 1)
        mix('send.wav', lambda part: PARTS[part][5])
        audio.add_room(folder / 'dry.wav', folder / 'send.wav', folder / 'hall.wav', 1.9)
        # What still sounds after the last bar belongs under the first: so the loop has no joint.
        audio.run('sox', folder / 'hall.wav', folder / 'body.wav', 'trim', 0, f'{size}s')
        audio.run('sox', folder / 'hall.wav', folder / 'tail.wav', 'trim', f'{size}s')
        audio.run('sox', '-m', '-v', 1, folder / 'body.wav', '-v', 1, folder / 'tail.wav', folder / 'loop.wav')
        audio.finish(folder / 'loop.wav', OUT / f'{MUSIC[title]}.ogg', MUSIC_LOUDNESS - audio.loudness(folder / 'loop.wav'),
                     MUSIC_QUALITY, piece.title)
    whole = [sum(column) for column in zip(*(powers for _, _, powers in stems.values()))]
    print(f'{piece.title}: who fills which octave, in per cent')
    print(' ' * 10 + ''.join(f'{b:>7}' for b in audio.BANDS))
    for part, (_, _, powers) in stems.items():
        print(f'{part:10}' + ''.join(f'{100 * p / w:7.0f}' for p, w in zip(powers, whole)))


def measure(file):
    """One line of the table: how long, how loud, how it starts, how it loops, and where it is heard."""
    path = OUT / f'{file}.ogg'
    data = audio.samples(path, channels=1)
    top = max(map(abs, data))
    start = next(i for i, x in enumerate(data) if abs(x) > .03 * top) * 1000 / audio.RATE
    music = file in MUSIC.values()
    if music:
        steps = sorted(abs(a - b) for a, b in zip(data[::7], data[1::7]))
        where = f'joint {abs(data[0] - data[-1]) / steps[len(steps) // 2]:.1f} of a usual step'
    else:                     # its loudest 400 ms, in their strongest octave, against the city's music
        blocks = audio.loudness_blocks(path)
        own = audio.bands(path, 'trim', max(0, blocks.index(max(blocks)) / 10 - .1), .4)
        best = max(range(len(own)), key=own.__getitem__)
        under = audio.bands(OUT / f'{MUSIC["city"]}.ogg', 'gain', GAME_MUSIC_GAIN)[best]
        where = f'{10 * math.log10(own[best] / under):+.0f} dB at {audio.BANDS[best]} Hz'
    level = audio.loudness(path) if music else audio.loudest(path)
    use = 'music' if music else effects.RECIPES[file][0]
    return f'| {file} | {use} | {len(data) / audio.RATE:.1f} | {level:.1f} | {audio.true_peak(path):.1f} | {start:.0f} | {where} |'


def main(words):
    if '--check' in words:
        for title in MUSIC:
            print(score.report(score.read(HERE / 'scores' / f'{title}.txt', FLOORS)), '\n')
        return
    with ProcessPoolExecutor() as pool:
        if '--measure' in words:
            print('| file | sound of | s | LUFS | dBTP | starts after ms | joint, or clear of the music |')
            print('|---|---|---|---|---|---|---|')
            print('\n'.join(pool.map(measure, [*MUSIC.values(), *effects.RECIPES])))
            return
        wanted = [f for f in effects.RECIPES if not words or f in words]
        done = pool.map(effects.make, wanted, [OUT / f'{f}.ogg' for f in wanted], [EFFECT_QUALITY] * len(wanted))
        for title in MUSIC:
            if not words or title in words:
                make_music(title)
        list(done)


if __name__ == '__main__':
    main(sys.argv[1:])

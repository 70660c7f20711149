"""What time and resources cost in diamonds: constants that give the price of one by the size of the whole.

More is cheaper by the piece. The steps are small, or a lord would pay more as time passes and his stores fill.
"""
import itertools
import math

STEP = .0025  # of the price
SECONDS = {600: .02, 1800: .018, 3600: .0165, 7200: .015, 14400: .0138, 28800: .0127, 57600: .0117, 115200: .0108,
           230400: .01, 460800: .0092, 921600: .0085}
REBATES = {1e4: 1, 5e4: .92, 2e5: .85, 1e6: .78, 5e6: .72, 2.5e7: .66}
TIMES = {1: 'building', 2: 'training', 3: 'research', 8: 'healing'}
RESOURCES = {4: ('food', .0022), 5: ('wood', .0022), 6: ('stone', .0045), 7: ('gold', .02)}


def steps(prices):
    """The given limits and prices, and as many between them as it takes."""
    fine = [*prices.items()][:1]
    for (low, dear), (high, cheap) in itertools.pairwise(prices.items()):
        count = math.ceil(math.log(dear / cheap) / STEP)
        fine += [(low * (high / low) ** (i / count), dear * (cheap / dear) ** (i / count)) for i in range(1, count + 1)]
    return ','.join(f'{limit:.0f}:{price:.6g}' for limit, price in fine)


def tables():
    rows = [{'id': id, 'data': steps(SECONDS), 'note': f'a second of {work}'} for id, work in TIMES.items()]
    for id, (resource, price) in RESOURCES.items():
        rows.append({'id': id, 'data': steps({limit: price * share for limit, share in REBATES.items()}), 'note': resource})
    yield 'const/diamonds', rows

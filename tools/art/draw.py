"""Makes all drawings that come from scripts: building/, city/, effect/, figure/, map/, portrait/, soldier/, standing/ and title/
below a folder.

    python3 draw.py build/drawn [-j processes]

They are kept in a cache that all build folders share, under a hash of everything here; the folder is a link to it.
"""
import argparse
import concurrent.futures
import hashlib
import os
import pathlib
import shutil
import subprocess
import sys

HERE = pathlib.Path(__file__).resolve().parent
RES = HERE.parent.parent / 'res'
TABLES = RES / 'map/city.json', RES / 'art/figure-names.json'      # the land follows its plots; troops get their numbers
SCRIPTS = [                                            # the slowest first
    'city/land.py 1', 'city/land.py 2', 'city/land.py 3', 'figures/puppet.py', 'title/slides.py', 'title/story.py', 'map/objects.py',
    'title/login.py', 'title/choice.py', 'portraits/portraits.py', 'title/countries.py', 'map/tiles.py', 'world/buildings.py',
    'city/land.py', 'effects/effects.py', 'world/traps.py', 'title/medals.py', 'title/logo.py', 'title/clouds.py']


def state():
    """A hash of all scripts and tables."""
    sum = hashlib.sha256(sys.version.encode())
    for file in sorted(f for f in [*HERE.rglob('*.py'), *HERE.rglob('*.txt'), *TABLES]):
        sum.update(file.name.encode() + file.read_bytes())
    return sum.hexdigest()[:16]


def draw(script, folder):
    file, *words = script.split()
    subprocess.run([sys.executable, '-B', HERE / file, *words], env={**os.environ, 'DRAWN': str(folder)}, check=True)


def main():
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('folder', type=pathlib.Path)
    options.add_argument('-j', type=int, default=os.cpu_count(), help='processes at the same time')
    options = options.parse_args()

    cache = pathlib.Path(os.environ.get('XDG_CACHE_HOME') or pathlib.Path.home() / '.cache') / 'cairnhold-art'
    done = cache / ('drawn-' + state())
    if not done.exists():
        making = done.with_name('%s.%d' % (done.name, os.getpid()))
        try:
            with concurrent.futures.ThreadPoolExecutor(options.j) as crew:
                list(crew.map(lambda script: draw(script, making), SCRIPTS))
            making.rename(done)
        except OSError:
            if not done.exists():                      # else another build was faster, with the same result
                raise
        finally:
            shutil.rmtree(making, ignore_errors=True)
    os.utime(done)
    link = options.folder.with_name('%s.%d' % (options.folder.name, os.getpid()))
    link.symlink_to(done, target_is_directory=True)
    link.replace(options.folder)


if __name__ == '__main__':
    main()

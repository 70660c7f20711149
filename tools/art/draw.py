"""Makes all drawings that come from scripts, below a folder.

    python3 draw.py build/drawn

Each folder here lists its scripts in scripts.txt, one call a line. What a call has drawn is kept in a cache that all
build folders share, with the files that it has read: it runs again only when one of those changes.
"""
import argparse
import concurrent.futures
import fcntl
import functools
import hashlib
import json
import os
import pathlib
import runpy
import shutil
import subprocess
import sys

HERE = pathlib.Path(__file__).resolve().parent
PROJECT = HERE.parent.parent
CACHE = pathlib.Path(os.environ.get('XDG_CACHE_HOME') or pathlib.Path.home() / '.cache') / 'cairnhold-art'
INPUTS = 'inputs.json'


def digest(data):
    return hashlib.sha256(data).hexdigest()[:16]


@functools.cache
def state(file):
    return digest((PROJECT / file).read_bytes()) if (PROJECT / file).is_file() else None


def calls():
    return [f'{table.parent.name}/{line}' for table in sorted(HERE.glob('*/scripts.txt'))
            for line in table.read_text().splitlines() if line and not line.startswith('#')]


def run_watched(call, result):
    """Runs a script in this process, and notes each file of the project that it reads, its modules too."""
    file, *words = call.split()
    opened = set()
    sys.addaudithook(lambda event, details: opened.add(details[0]) if event == 'open' else None)
    sys.pycache_prefix = str(result)                   # so that modules are read from their sources
    sys.argv = [str(HERE / file), *words]
    sys.path[0] = str((HERE / file).parent)
    os.environ['DRAWN'] = str(result / 'drawn')
    runpy.run_path(sys.argv[0], run_name='__main__')

    paths = {pathlib.Path(name).resolve() for name in list(opened) if not isinstance(name, int)}
    inputs = [str(path.relative_to(PROJECT)) for path in paths if PROJECT in path.parents and CACHE not in path.parents]
    (result / INPUTS).write_text(json.dumps({name: state(name) for name in inputs}, sort_keys=True))


def fitting(shelf):
    for table in shelf.glob('*/' + INPUTS):
        if table.parent.name != 'making' and all(state(name) == was for name, was in json.loads(table.read_text()).items()):
            return table.parent
    return None


def drawings(call):
    """The folder of the cache that holds what a call draws."""
    shelf = CACHE / ('script-' + digest(f'{sys.version} {call} {state(HERE / call.split()[0])}'.encode()))
    shelf.mkdir(parents=True, exist_ok=True)
    os.utime(shelf)
    with open(shelf / 'lock', 'w') as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)               # another build may be drawing the same
        result = fitting(shelf)
        if not result:
            making = shelf / 'making'
            shutil.rmtree(making, ignore_errors=True)
            making.mkdir()
            if subprocess.run([PROJECT / 'tools/turn', sys.executable, '-B', __file__, making, '--call', call]).returncode:
                sys.exit(f'{call} has failed')
            result = making.rename(shelf / digest((making / INPUTS).read_bytes()))
    return result / 'drawn'


def gather(sources, folder):
    """Fills the folder with links to all drawings."""
    if folder.is_symlink():
        folder.unlink()
    shutil.rmtree(folder, ignore_errors=True)
    for call, source in sources.items():
        for file in filter(pathlib.Path.is_file, source.rglob('*')):
            link = folder / file.relative_to(source)
            if link.exists():
                sys.exit(f'{call} draws {file.relative_to(source)}, and so does another script')
            link.parent.mkdir(parents=True, exist_ok=True)
            link.symlink_to(file)


def main():
    options = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    options.add_argument('folder', type=pathlib.Path)
    options.add_argument('--call', help=argparse.SUPPRESS)
    options = options.parse_args()
    if options.call:
        return run_watched(options.call, options.folder)
    wanted = calls()
    with concurrent.futures.ThreadPoolExecutor(len(wanted)) as crew:       # tools/turn says how many really run
        gather(dict(zip(wanted, crew.map(drawings, wanted))), options.folder)


if __name__ == '__main__':
    main()

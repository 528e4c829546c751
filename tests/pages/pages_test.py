#!/usr/bin/env python3
"""Runs what users are shown: every script block of the pages, and every example. Each has to end well and without a
warning. Usage: pages_test.py ZEVRA [native | frames]; with a kind of figure they run on a virtual display."""

import concurrent.futures
import os
import pathlib
import re
import subprocess
import sys
import tempfile

SOURCE = pathlib.Path(__file__).resolve().parents[2]
BLOCK = re.compile(r'^```q\n(.*?)^```', re.DOTALL | re.MULTILINE)
RUN_FIRST = {'open.q': 'save.q'}
SECONDS = 400  # for the slowest example, under the sanitizers on a busy machine


def scripts():
    """Yields a name and the text of each."""
    for page in [SOURCE / 'README.md', *sorted(SOURCE.glob('docs/*.md'))]:
        text = page.read_text()
        for block in BLOCK.finditer(text):
            yield f'{page.name}:{text.count(chr(10), 0, block.start()) + 1}', block[1]
    for example in sorted(SOURCE.glob('examples/*.q')):
        first = example.with_name(RUN_FIRST[example.name]).read_text() if example.name in RUN_FIRST else ''
        yield example.name, first + example.read_text()


def failure_of(zevra, start, name, text):
    with tempfile.TemporaryDirectory() as folder:
        pathlib.Path(folder, 'script.q').write_text(f'{start}\n{text}\ndrawnow\n')
        try:
            done = subprocess.run([zevra, 'script.q'], cwd=folder, stdin=subprocess.DEVNULL, capture_output=True, text=True,
                                  errors='replace', timeout=SECONDS)
        except subprocess.TimeoutExpired:
            return f'{name}: does not end'
    if done.returncode or done.stderr or 'while evaluating' in done.stdout:
        return f'{name}: status {done.returncode}\n{done.stdout[-500:]}{done.stderr[-3000:]}'
    return None


def faults_of_recipe(zevra):
    """Runs the shell script that reads numbers from a file."""
    recipe = re.search(r'^```sh\n(.*?)^```', (SOURCE / 'docs/scripts.md').read_text(), re.DOTALL | re.MULTILINE)[1]
    for rows, expected in [
        ('1,-2.5e3\r\n .5 , NaN\r\n\r\n', 'data = [1 -2500; 0.5 NaN]\n'),
        ('1,2\n3\n', 'in ./read_name.q, line 3\n'),
        ("1,2\n4]; show('code'); data = [5,6\n", '3:4]; show'),
        ('1,2\n3,other\n', '3:3,other'),
    ]:
        with tempfile.TemporaryDirectory() as folder:
            pathlib.Path(folder, 'name.csv').write_bytes(b'Gr\xf6\xdfe, x\n' + rows.encode())
            done = subprocess.run(['sh', '-c', f'({recipe}) && "$0" -e "read_name, data"', zevra], cwd=folder,
                                  stdin=subprocess.DEVNULL, capture_output=True, text=True, timeout=SECONDS)
        if expected not in done.stdout + done.stderr or 'code\n' in done.stdout:
            yield f'numbers from a file: {rows!r} gives\n{done.stdout}{done.stderr}'


def omissions():
    """Yields the commands and examples that the pages leave out."""
    tables = ''.join(path.read_text() for pattern in ('host/*.cpp', 'platform/core/script/builtins_*.cpp')
                     for path in SOURCE.glob(pattern))
    rows = re.findall(r'(?:Command \w+|Builtin rows)\[\] = \{(.*?)\};', tables, re.DOTALL)
    commands = set(re.findall(r'\{"(\w+)",', ''.join(rows)))
    commands |= set(re.findall(r'"([a-z]\w+)"', (SOURCE / 'include/library.h').read_text()))
    for_users, own = (SOURCE / 'docs/scripts.md').read_text().split("### Commands for the library's own use")
    forms = ''.join(re.findall(r'^\| (.*?) \| ', for_users, re.MULTILINE)).replace('][', ' ')
    shown = ' '.join(BLOCK.findall(for_users))
    for command in sorted(commands - set(re.findall(r'`(\w+)`', own))):
        for where, text in (('form', forms), ('example', shown)):
            if not re.search(rf'\b{command}\b', text):
                yield f'scripts.md has no {where} of {command}'
    gallery = (SOURCE / 'examples/README.md').read_text()
    yield from (f'the gallery lacks {each.name}' for each in SOURCE.glob('examples/*.q') if f'({each.name})' not in gallery)


def main():
    zevra, kind = os.path.abspath(sys.argv[1]), ''.join(sys.argv[2:])
    os.environ.pop('DISPLAY', None)
    server = None
    if kind:
        server = subprocess.Popen(['Xvfb', '-displayfd', '1', '-screen', '0', '1280x1024x24', '-nolisten', 'tcp', '-noreset'],
                                  stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        os.environ['DISPLAY'] = f':{int(server.stdout.readline())}'
    start = {'': '', 'native': "feature('JavaFrames', 0);", 'frames': "check(feature('JavaFrames'))"}[kind]
    try:
        with concurrent.futures.ThreadPoolExecutor(3) as pool:
            results = list(pool.map(lambda script: failure_of(zevra, start, *script), scripts()))
    finally:
        if server:
            server.terminate()
            del os.environ['DISPLAY']  # which soon is another server's
    failures = [each for each in results if each] + list(faults_of_recipe(zevra)) + list(omissions())
    print(*failures, f'{results.count(None)} of {len(results)} scripts ran well', sep='\n')
    sys.exit(bool(failures))


if __name__ == '__main__':
    main()

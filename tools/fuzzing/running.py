"""Runs scripts, tells what went wrong, and cuts failing ones down."""

import contextlib
import os
import pathlib
import re
import signal
import subprocess
import sys
import tempfile
import time
from dataclasses import dataclass

FOREIGN_LEAKS = pathlib.Path(__file__).resolve().parents[2] / 'tests/leaks.supp'
HANDLES = 14  # variables h0 ... h13


def stop(message):
    print(message, file=sys.stderr)
    sys.exit(2)


@dataclass
class Outcome:
    fault: str  # the kind of failure, equal for equal causes; empty: clean
    out: str
    err: str


def own_frames(report, count):
    frames = re.findall(r'#\d+ 0x\w+ in (.+?) (?:\S*/)?(\w+\.(?:cpp|h)):\d+', report)
    names = [re.sub(r'\(.*', '', name.replace('(anonymous namespace)::', '')) + f' ({file})' for name, file in frames
             if not name.startswith(('std::', '__', 'operator new')) and not file.startswith(('asan_', 'sanitizer_', 'stl_'))]
    return ' < '.join(names[:count])


class Runner:
    def __init__(self, zevra, environment, limit, frames):
        self.zevra, self.environment, self.limit = zevra, environment, limit
        self.frames = frames
        self.start = f"feature('JavaFrames', {int(frames)}); "
        self.leaks = int(not (frames and 'DISPLAY' in environment))  # a frame on a screen leaves blocks without a name

    def wait(self, process, limit):
        """True when it ended. A busy machine is no hang: the limit is in processor time, and far wider on the clock."""
        started = time.monotonic()
        while True:
            with contextlib.suppress(subprocess.TimeoutExpired):
                process.wait(0.5)
                return True
            times = pathlib.Path(f'/proc/{process.pid}/stat').read_text().rsplit(')', 1)[1].split()[11:13]
            if sum(map(int, times)) / os.sysconf('SC_CLK_TCK') > limit or time.monotonic() - started > 5 * limit:
                return False

    def run(self, script, limit=None):
        with tempfile.TemporaryDirectory(prefix='zevra-fuzz-') as folder, \
                tempfile.TemporaryFile() as out, tempfile.TemporaryFile() as err:
            pathlib.Path(folder, 'case.q').write_text(self.start + script + "\nshow('@end')\n", encoding='utf-8')
            environment = dict(self.environment, UBSAN_OPTIONS='print_stacktrace=1',
                               LSAN_OPTIONS=f'suppressions={FOREIGN_LEAKS}:print_suppressions=0',
                               ASAN_OPTIONS='handle_abort=1:allocator_may_return_null=1:max_allocation_size_mb=2000:'
                                            f'hard_rss_limit_mb=4000:intercept_tls_get_addr=0:detect_leaks={self.leaks}')
            process = subprocess.Popen([self.zevra, 'case.q'], cwd=folder, env=environment, stdin=subprocess.DEVNULL,
                                       stdout=out, stderr=err)
            ended = self.wait(process, limit or self.limit)
            if not ended:
                process.send_signal(signal.SIGABRT)  # the sanitizer tells where it was
                with contextlib.suppress(subprocess.TimeoutExpired):
                    process.wait(10)
                process.kill()
                process.wait()
            texts = []
            for stream in (out, err):
                stream.seek(0)
                texts.append(stream.read().decode('utf-8', 'replace'))
        return Outcome(self.fault(ended, process.returncode, *texts), *texts)

    @staticmethod
    def fault(ended, status, out, err):
        if not ended:
            return 'hang: ' + own_frames(err, 1)
        if found := re.search(r'(\w+\.(?:cpp|h):\d+):\d+: runtime error: ([a-z -]*)', err):
            return f'undefined behaviour: {found[2].strip()} at {found[1]}'
        if found := re.search(r'(?:ERROR: |==)\w+Sanitizer: ([A-Za-z-]+(?: [a-z]+ [a-z]+)?)', err):
            return f'{found[1].split(" on ")[0]}: {own_frames(err[found.end():], 3)}'
        if status < 0:
            return 'crash: ' + signal.Signals(-status).name
        if found := re.search(r'^@internal (.*)', out, re.MULTILINE):
            return 'internal error: ' + re.sub(r'\d+', 'N', found[1])[:80]
        if status != 0 or '@end\n' not in out:
            last = (re.findall(r'^error: .*', err, re.MULTILINE) or [''])[-1]
            return f'early end with status {status} ' + re.sub(r'\d+', 'N', last)[:80]
        return ''


def script_of(statements):
    start = 'fuel = 40; refused = 0; bean = -1; ' + ' '.join(f'h{i} = -1;' for i in range(HANDLES))
    caught = "refused = refused + 1; if same(e.identifier, 'ZEVRA:host:Unexpected'); show(['@internal ' e.message]); end"
    return '\n'.join([start, *(f'try; {each}; catch e; {caught}; end' for each in statements), "show(sprintf('@refused %d', refused))"])


def minimised(runner, statements, fault, seconds):
    """Fewer statements with the same fault, as far as the time allows."""
    hang, until = fault.startswith('hang'), time.monotonic() + seconds

    def fails(fewer):
        found = runner.run(script_of(fewer), runner.limit / 4 if hang else None).fault
        return found.startswith('hang') if hang else found == fault

    step = max(len(statements) // 2, 1)
    while time.monotonic() < until:
        before, at = len(statements), len(statements)
        while at > 0 and time.monotonic() < until:
            start = max(at - step, 0)
            if fails(fewer := statements[:start] + statements[at:]):
                statements = fewer
            at = start
        if step == 1 and len(statements) == before:
            break
        step = max(step // 2, 1)
    return statements


@contextlib.contextmanager
def display(wanted):
    """The environment for the program; with a display, that of an Xvfb of our own."""
    environment = {name: value for name, value in os.environ.items() if name != 'DISPLAY'}
    if not wanted:
        yield environment
        return
    server = subprocess.Popen(['Xvfb', '-displayfd', '1', '-screen', '0', '1280x1024x24', '-nolisten', 'tcp', '-noreset'],
                              stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
    try:
        number = server.stdout.readline().strip() or stop('Xvfb did not start')
        yield dict(environment, DISPLAY=':' + number)
    finally:
        server.terminate()
        server.wait()

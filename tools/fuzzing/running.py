"""Runs scripts, tells what went wrong, and cuts failing ones down."""

import collections
import contextlib
import os
import pathlib
import re
import signal
import subprocess
import sys
import tempfile
import threading
import time
from dataclasses import dataclass, field, replace

from fuzzing.values import quoted

FOREIGN_LEAKS = pathlib.Path(__file__).resolve().parents[2] / 'tests/leaks.supp'
HANDLES = 14  # variables h0 ... h13
MARK = 'fuzz:case'  # a warning with it shows where a case begins, also after a crash, which loses what show() printed


def stop(message):
    print(message, file=sys.stderr)
    sys.exit(2)


@dataclass
class Case:
    name: str
    statements: list
    files: dict = field(default_factory=dict)  # what the script finds in its folder: bytes for each name
    start: str = ''  # text before the rest

    def script(self):
        variables = 'fuel = 40; refused = 0; bean = -1; ' + ' '.join(f'h{i} = -1;' for i in range(HANDLES))
        caught = "refused = refused + 1; if same(e.identifier, 'ZEVRA:host:Unexpected'); show(['@internal ' e.message]); end"
        return '\n'.join([self.start, variables, *(f'try; {each}; catch e; {caught}; end' for each in self.statements),
                          "show(sprintf('@refused %d', refused))"])


def with_starts(case, starts):
    return [replace(case, name=f'{case.name}-{number}' if number else case.name, start=start) for number, start in enumerate(starts)]


def joined(cases):
    """One case that runs these one after another."""
    statements = [each for number, case in enumerate(cases)
                  for each in (f'warning({quoted(MARK)}, {quoted(f"{number}")})', *case.statements)]
    return replace(cases[0], statements=statements)


@dataclass
class Outcome:
    fault: str  # the kind of failure, equal for equal causes; empty: clean
    out: str
    err: str

    @property
    def last_mark(self):
        return int((re.findall(MARK + r': (\d+)', self.err) or [0])[-1])

    @property
    def shows_where(self):
        """False for what is only found at the end."""
        return not self.fault.startswith(('detected memory leaks', 'internal error'))


def own_frames(report, count):
    frames = re.findall(r'#\d+ 0x\w+ in (.+?) (?:\S*/)?(\w+\.(?:cpp|h)):\d+', report)
    names = [re.sub(r'\(.*', '', name.replace('(anonymous namespace)::', '')) + f' ({file})' for name, file in frames
             if not name.startswith(('std::', '__', 'operator new')) and not file.startswith(('asan_', 'sanitizer_', 'stl_'))]
    return ' < '.join(names[:count])


def fault_of(ended, status, out, err):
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


class Runner:
    def __init__(self, zevra, environment, limit, frames):
        self.zevra, self.environment, self.limit = zevra, environment, limit
        self.frames = frames
        self.leaks = int(not (frames and 'DISPLAY' in environment))  # a frame on a screen leaves blocks without a name

    def wait(self, process, limit, err):
        """True when it ended. A busy machine is no hang: the limit is in processor time, and far wider on the clock.
        Both begin anew with each case."""
        marks = -1
        while True:
            with contextlib.suppress(subprocess.TimeoutExpired):
                process.wait(0.5)
                return True
            times = pathlib.Path(f'/proc/{process.pid}/stat').read_text().rsplit(')', 1)[1].split()[11:13]
            used = sum(map(int, times)) / os.sysconf('SC_CLK_TCK')
            # Not err.read(): the program writes at the same position.
            found = os.pread(err.fileno(), os.fstat(err.fileno()).st_size, 0).count(MARK.encode())
            if found != marks:
                marks, used_before, started = found, used, time.monotonic()
            if used - used_before > limit or time.monotonic() - started > 5 * limit:
                return False

    def run(self, script, files=None, limit=None, result=None):
        """With `result`, also returns what the script has written to the file of that name."""
        with tempfile.TemporaryDirectory(prefix='zevra-fuzz-') as folder, \
                tempfile.TemporaryFile() as out, tempfile.TemporaryFile() as err:
            for name, text in (files or {}).items():
                pathlib.Path(folder, name).write_bytes(text)
            pathlib.Path(folder, 'case.q').write_text(self.in_windows(script) + "show('@end')\n", encoding='utf-8')
            environment = dict(self.environment, UBSAN_OPTIONS='print_stacktrace=1',
                               LSAN_OPTIONS=f'suppressions={FOREIGN_LEAKS}:print_suppressions=0',
                               ASAN_OPTIONS='handle_abort=1:allocator_may_return_null=1:max_allocation_size_mb=2000:'
                                            f'hard_rss_limit_mb=4000:intercept_tls_get_addr=0:detect_leaks={self.leaks}')
            process = subprocess.Popen([self.zevra, 'case.q'], cwd=folder, env=environment, stdin=subprocess.DEVNULL,
                                       stdout=out, stderr=err)
            ended = self.wait(process, limit or self.limit, err)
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
            outcome = Outcome(fault_of(ended, process.returncode, *texts), *texts)
            return (outcome, pathlib.Path(folder, result).read_bytes()) if result else outcome

    def in_windows(self, script):
        return f"feature('JavaFrames', {int(self.frames)});\n{script}\n"

    def run_case(self, case, limit=None):
        return self.run(case.script(), case.files, limit)


def minimised(runner, case, fault, seconds):
    """Fewer statements with the same fault, as far as the time allows."""
    hang, until = fault.startswith('hang'), time.monotonic() + seconds
    statements = case.statements

    def fails(fewer):
        found = runner.run_case(replace(case, statements=fewer), runner.limit / 4 if hang else None).fault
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
    return replace(case, statements=statements)


class Failures:
    """Keeps failing scripts in a folder, and counts their kinds."""

    def __init__(self, runner, folder, seconds):
        self.runner, self.folder, self.seconds = runner, pathlib.Path(folder), seconds
        self.times, self.first, self.lock = collections.Counter(), {}, threading.Lock()

    def add(self, case, outcome):
        print(f'{case.name}: {outcome.fault}', flush=True)
        with self.lock:
            self.times[outcome.fault] += 1
            is_new = self.first.setdefault(outcome.fault, case.name) == case.name
        self.keep(case, '.q')
        if is_new:
            (self.folder / (case.name + '.txt')).write_text(outcome.err[-30000:], encoding='utf-8')
            self.keep(minimised(self.runner, case, outcome.fault, self.seconds), '.min.q')

    def keep(self, case, ending):
        self.folder.mkdir(parents=True, exist_ok=True)
        script = self.runner.in_windows(case.script())
        (self.folder / (case.name + ending)).write_text(script, encoding='utf-8')
        for name, text in case.files.items():
            (self.folder / name).write_bytes(text)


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

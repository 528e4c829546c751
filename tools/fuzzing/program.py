"""What the program has: its commands and classes, with the properties, words and kinds of value that these take."""

import random
import re
import sys
from dataclasses import dataclass, field

from fuzzing.values import KINDS, Values, quoted

# Never called with random arguments: they wait for a person, end the program, or run text as code.
NOT_AT_RANDOM = {'exit', 'pause', 'waitfor', 'waitforbuttonpress', 'uiopenfile', 'uisavefile', 'uichoosedir',
                 'uisetcolor', 'uisetfont', 'movie', 'feature', 'savepng', 'print'}
# They name files or other displays, or change how the console prints.
NEVER_SET = {'Diary', 'DiaryFile', 'XDisplay', 'More', 'Echo'}


@dataclass
class Property:
    words: list = field(default_factory=list)
    kinds: list = field(default_factory=list)
    handles: list = field(default_factory=list)  # classes whose objects it takes
    settable: bool = False


@dataclass
class Class:
    command: str
    parents: list = field(default_factory=list)
    properties: dict = field(default_factory=dict)


class Program:
    def __init__(self, runner, source, pool):
        self.runner = runner
        self.switches = sorted(set(re.findall(r'^\s*\{"(\w+)", \d', self.read(source, 'object_model/startup/feature_switches.cpp'),
                                              re.MULTILINE)))
        self.commands = self.find_commands(source)
        self.classes = {'root': Class('')}
        self.find_classes()
        list(pool.map(self.find_properties, self.classes))

    @staticmethod
    def read(source, pattern):
        return ''.join(path.read_text() for path in sorted(source.glob(pattern)))

    def ask(self, lines):
        outcome = self.runner.run('\n'.join(lines), limit=120)
        if '@end\n' not in outcome.out:
            print(f'{outcome.err[-3000:]}\nthe program failed while it was asked what it has: {outcome.fault}\n0 of 0 scripts clean')
            sys.exit(1)
        return [line.split('\t')[1:] for line in outcome.out.splitlines() if line.startswith('@\t')]

    @staticmethod
    def tell(*values):
        return "show(sprintf('@" + '\\t%s' * len(values) + "', " + ', '.join(values) + '));'

    def find_commands(self, source):
        names = set(re.findall(r'"([a-z]\w+)"', self.read(source, 'host/command_table.cpp') + self.read(source, 'include/library.h')))
        names |= set(re.findall(r'\{"([a-z]\w+)", (?!nothing)[a-z]\w*(?:<\w+>)?\}', self.read(source, 'host/*.cpp')))
        missing = self.ask(f"try; {name}(); catch e; if same(e.identifier, 'ZEVRA:UndefinedFunction') || "
                           f"same(e.identifier, 'ZEVRA:qv:NotAvailable'); {self.tell(quoted(name))} end; end"
                           for name in sorted(names - NOT_AT_RANDOM))
        return sorted(names - NOT_AT_RANDOM - {name for name, in missing})

    def made(self, name):
        """An expression that makes an object of the class with all that it needs above it."""
        known = self.classes[name]
        return f"{known.command}('Parent', {self.made(known.parents[0])})" if known.parents else '0'

    def find_classes(self):
        new = ['root']
        while new:
            lines = [f"try; p = {self.made(parent)}; h = {command}('Parent', p); if get(h, 'Parent') == p; "
                     + self.tell(quoted(command), "get(h, 'Type')", quoted(parent))
                     + " end; catch; end; try; delete(get(0, 'Children')); catch; end"
                     for parent in new for command in self.commands]
            new = []
            for command, name, parent in sorted(self.ask(lines), key=lambda answer: answer[0] != answer[1]):
                if name not in self.classes:
                    self.classes[name] = Class(command)
                    new.append(name)
                if self.classes[name].command == command:
                    self.classes[name].parents.append(parent)

    def find_properties(self, name):
        start = ["set(0, 'HideUndocumented', 'off');", f'h = {self.made(name)};']
        properties = self.classes[name].properties
        for what, prop, *word in self.ask(start + [
                'n = fields(get(h)); for i = 1:count(n); ' + self.tell("'get'", 'n{i}') + ' end',
                'n = fields(set(h)); for i = 1:count(n); ' + self.tell("'set'", 'n{i}')
                + ' try; w = set(h, n{i}); for k = 1:count(w); ' + self.tell("'word'", 'n{i}', 'w{k}') + ' end; catch; end; end']):
            known = properties.setdefault(prop, Property())
            known.settable |= what == 'set' and prop not in NEVER_SET
            known.words += word
        tame = Values(random.Random(0), 0)
        samples = {kind: make(tame) for kind, make in KINDS.items()}
        samples |= {'>' + other: self.made(other) for other in self.classes if other != 'root'}
        names = [prop for prop, known in properties.items() if known.settable and prop not in ('Parent', 'Children', 'Editing')]
        lines = start + ['n = {' + ', '.join(map(quoted, names)) + '};', 'v = {' + ', '.join(samples.values()) + '};',
                         'kinds = {' + ', '.join(map(quoted, samples)) + '};',
                         'for i = 1:count(n); for k = 1:count(v); try; old = get(h, n{i}); set(h, n{i}, v{k}); '
                         + self.tell('n{i}', 'kinds{k}') + ' set(h, n{i}, old); catch; end; end; end',
                         'for i = 1:count(n); try; old = get(h, n{i}); if ishandle(old) && old != floor(old); '
                         + self.tell('n{i}', "['>' get(old, 'Type')]") + ' end; catch; end; end']
        for prop, kind in self.ask(lines):
            (properties[prop].handles if kind[0] == '>' else properties[prop].kinds).append(kind.lstrip('>'))
        for known in properties.values():
            if 'number' in known.kinds:
                known.handles = []

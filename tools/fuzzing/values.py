"""Script text for values: odd ones, and random ones of each kind."""

import math


def quoted(text):
    return "'" + text.replace("'", "''") + "'"


ODD_NUMBERS = ['NaN', 'Inf', '-Inf', '1e308', '-1e308', '1.7976931348623157e308', '1e-308', '5e-324', '0', '-1', '0.5',
               '1e-17', '1e17', '-1e17', '2147483647', '2147483648', '-2147483648', '4294967296', '32767', '32768',
               '-32769', '65536', '1e5', '1e9', '-1e9', '1e38', '1e150', '1e-150', '9007199254740993', '360', '90', '-90',
               '1.0000000000000002', '255', '256', '1000']
ODD_VALUES = ['[]', "''", '{}', '{[]}', '{{}}', 'zeros(0, 3)', 'zeros(3, 0)', 'zeros(0, 4)', 'zeros(2, 0, 3)', 'cell(0, 2)',
              'cell(2, 2)', 'struct([])', "struct('a', 1)", 'true', '[true false]', 'complex(1, 2)', 'complex([1 2 3], NaN)',
              'complex(ones(3, 3), 1)', 'ones(2, 2, 2)', 'ones(2, 2, 3, 2)', 'ones(1, 1, 4)', 'ones(1, 1, 2)', 'ones(4, 1)',
              'int8([-128 127])', 'uint8([1 2 3])', 'single([1 2 3 4])', 'int64(9e18)', 'uint64([0 1.8e19])', 'single(NaN)',
              '@sin', '@() 1', '{@sin}', "{1, 'a'}", "['ab'; 'cd']", "reshape('abcdefgh', 2, 2, 2)", 'char(0)',
              'char([255 254 192 128])', 'char(65 * ones(1, 70000))', '1:20000', 'NaN * ones(5, 5)', 'ones(300, 300)',
              "'default'", "'factory'", "'remove'", "'\\default'", "'%s%n%d'", "' '", "'none'", "'auto'", "'on'", "'off'"]
MARKUP = ['\\alpha', '\\bf', '\\it', '\\sl', '\\rm', '\\color{red}', '\\color[rgb]{0.2 0.4 1}', '\\color[rgb]{nan 1e999 -1}',
          '\\color{', '\\fontsize{20}', '\\fontsize{1e9}', '\\fontsize{-3}', '\\fontsize{0}', '\\fontsize{900}', '\\fontname{Courier}',
          '\\fontname{}', '{', '}', '{', '}', '^', '_', '^{', '_{', '\\', '\\\\', '$', '$$', '\\frac', '\\frac{a}{b}', '\\sqrt',
          '\\sqrt[3]{x}', '\\sum_{i=1}^n', '\\int', '\\left(', '\\right)', '\\over', '&', '%', '#', '~', 'x', 'Word ', '12.5', '|',
          'é', '漢', '\U0001F600', '%s', '%n', '\\nosuch']
BYTES = ['char(10)', 'char(13)', 'char(9)', 'char(0)', 'char(255)', 'char([192 128])', 'char([226 130])', 'char([237 160 128])',
         'char([244 144 128 128])', 'char(128)']
LINE_SPECS = ['r--', 'b:', 'g-.', 'ko', 'm*-', 'c+', 'ys', 'd', '^', 'v-', 'p', 'h', 'x', '.', 'w<', '>']


class Values:
    """Script text for values. With the chance `wild` a number in them is an odd one."""

    def __init__(self, chance, wild):
        self.r, self.wild = chance, wild

    def number(self, low=-10, high=10, whole=False):
        if self.r.random() < self.wild:
            return self.r.choice(ODD_NUMBERS)
        return str(self.r.randint(low, high)) if whole else f'{self.r.uniform(low, high):.4g}'

    def row(self, *ranges):
        return '[' + ' '.join(self.number(*each) for each in ranges) + ']'

    def array(self, *size, low=-10, high=10, whole=False):
        count, shape = math.prod(size), ', '.join(map(str, size))
        if 0 < count <= 16:
            return f'reshape({self.row(*[(low, high, whole)] * count)}, {shape})'
        text = f'{low} + {high - low} * abs(sin((1:{count}) * {self.r.uniform(0.01, 3):.3g}))'
        text = f'round({text})' if whole else text
        if count and self.r.random() < 3 * self.wild:
            at = self.r.randrange(count)
            text = f'[ones(1, {at}), {self.r.choice(ODD_NUMBERS)}, ones(1, {count - at - 1})] * ({text})'
        elif self.r.random() < self.wild:
            text = f'{self.r.choice(ODD_NUMBERS)} * ({text})'
        return f'reshape({text}, {shape})'

    def length(self):
        return self.r.choice([3, 3, 4, 4, 4, 5, 5, 2, 1, 12, 40] if self.wild else [5])

    def text(self):
        if not self.wild or self.r.random() < 0.3:
            return quoted(self.r.choice(['Word', 'two words', 'Courier', 'Times', 'a|b|c', 'x']))
        pieces = [self.r.choice(BYTES) if self.r.random() < 0.1 else quoted(self.r.choice(MARKUP))
                  for _ in range(self.r.randint(1, 9))]
        if self.r.random() < 0.2:
            pieces = ["'$'", *pieces, "'$'"]
        return '[' + ', '.join(pieces) + ']'

    def limits(self):
        if self.r.random() < 2 * self.wild:
            return self.r.choice(['[-1e308 1e308]', '[0 5e-324]', '[1 1.0000000000000002]', '[1e-300 1e300]', '[-Inf Inf]',
                                  '[1e17 1.0000000000000002e17]', '[-1e-300 0]', '[0 Inf]', '[1e308 1.7e308]', '[-5 -1]'])
        return self.row((-5, 1), (2, 10))


KINDS = {
    'fraction': lambda v: v.number(0, 1),
    'number': lambda v: v.number(2, 30),
    'whole': lambda v: v.number(1, 12, True),
    'negative': lambda v: v.number(-180, -1),
    'limits': Values.limits,
    'pair': lambda v: v.row((1, 15, True), (1, 15, True)),
    'fractions': lambda v: v.row((0, 1), (0, 1)),
    'angles': lambda v: v.row((-180, 180), (-90, 90)),
    'colour': lambda v: v.row(*[(0, 1)] * 3),
    'colour name': lambda v: quoted(v.r.choice(['r', 'green', 'k', 'w'])),
    'point': lambda v: v.row(*[(-10, 10)] * 3),
    'ratio': lambda v: v.row(*[(1, 5)] * 3),
    'small box': lambda v: v.row((0, 0.5), (0, 0.5), (0.1, 0.9), (0.1, 0.9)),
    'box': lambda v: v.row((1, 100), (1, 100), (5, 300), (5, 300)),
    'vector': lambda v: v.array(1, v.length()),
    'rising': lambda v: v.row(*[(3 * i - 4, 3 * i - 2) for i in range(v.length() + 1)]),
    'column': lambda v: v.array(v.length(), 1, low=0, high=1),
    'matrix': lambda v: v.array(v.length(), v.length()),
    'colours': lambda v: v.array(v.length(), 3, low=0, high=1),
    'points': lambda v: v.array(v.length(), v.r.choice([2, 3])),
    'indices': lambda v: v.array(v.length(), v.length(), low=1, high=4, whole=True),
    'picture': lambda v: v.array(v.length(), v.length(), 3, low=0, high=1),
    'byte picture': lambda v: f'uint8({v.array(v.length(), v.length(), 3, low=0, high=255)})',
    'other class': lambda v: f'{v.r.choice(["uint8", "uint16", "single", "int32", "logical"])}({v.array(v.length(), v.length())})',
    'pointer': lambda v: v.array(16, 16, low=1, high=2, whole=True),
    'transform': lambda v: f'[{v.row((1, 2), (0, 1), (0, 0), (-2, 2))}; {v.row((0, 0), (1, 2), (0, 0), (-2, 2))}; 0 0 1 0; 0 0 0 1]',
    'text': Values.text,
    'letter': lambda v: quoted(v.r.choice('abqZ')),
    'texts': lambda v: '{' + '; '.join(v.text() for _ in range(v.r.randint(1, 4))) + '}',
    'text rows': lambda v: f'char({{{v.text()}, {v.text()}}})',
    'line styles': lambda v: v.r.choice(["'-|--|:'", "{'-', 'o', ':+'}"]),
    'table': lambda v: f'{{{v.number()}, {v.text()}; true, []}}',
    'flags': lambda v: v.r.choice(['true', 'false', '[true false]']) if v.wild else 'true',
    'struct': lambda v: f"struct('a', {v.number()})",
    'empty': lambda v: '[]',
    'callback': lambda v: '@(s, e) 1',
}

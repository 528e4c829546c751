"""Damaged figure files."""

import re

from fuzzing.values import ODD_NUMBERS

PIECE = re.compile(r"'(?:[^'\n]|'')*'|[\w.+-]+|\s+|.")
READABLE = ['[]', "''", '{}', '{[]}', 'struct([])', "struct('a', 1)", 'true', 'reshape([], 0, 3)', 'single(NaN)', 'int8([1 2; 3 4])',
            '[1 2 3 4 5]', "['ab'; 'cd']", "{'a', 1}", 'complex(1, 2)', "function('@() 1', struct())", 'sparse(1, int32([0 1]), int32(0), 5)']


def kind(piece):
    return re.match(r"(')|(-?[\d.])|(\w)|(\s)|.", piece).lastindex


def damaged(text, r):
    """A few pieces become others. Mostly such that the file can still be read: else nothing but the reader would be tried."""
    pieces = PIECE.findall(text.decode())
    for _ in range(r.choice([1, 2, 5, 20])):
        at, other = r.randrange(len(pieces)), r.randrange(len(pieces))
        if kind(pieces[at]) in (1, 2):
            like = [piece for piece in pieces[other:] + pieces[:other] if kind(piece) == kind(pieces[at])]
            pieces[at] = r.choice([like[0], like[0], r.choice(ODD_NUMBERS), r.choice(READABLE)])
        elif r.random() < 0.1:
            pieces[at:at + r.randint(0, 9)] = pieces[other:other + r.randint(0, 9)]
    text = ''.join(pieces).encode()
    if r.random() < 0.1:
        at = r.randrange(len(text))
        text = r.choice([text[:at], text[:at] + bytes([r.randrange(256)]) + text[at + 1:]])
    return text

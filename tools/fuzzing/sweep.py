"""Every settable property of every class, over odd values."""

import random

from fuzzing.random_scripts import Generator
from fuzzing.running import Case, joined, with_starts
from fuzzing.values import KINDS, ODD_NUMBERS, ODD_VALUES, Values, quoted

MOST_IN_ONE_PROCESS = 25


def values_for(known, generator):
    odd = Values(generator.r, 0.4)
    values = ODD_NUMBERS + ODD_VALUES + [quoted(word) for word in known.words]
    values += [KINDS[kind](odd) for kind in known.kinds for _ in range(3)]
    values += ['h0', "get(h0, 'Parent')", "get(h0, 'Children')", 'gca'] + [generator.program.made(name) for name in known.handles]
    generator.r.shuffle(values)  # each one meets what those before it have left
    return values


def case_for(program, seed, name, prop):
    """Sets one property of a new object again and again, and draws whatever it accepts."""
    generator = Generator(program, f'{seed}-{name}-{prop}')
    generator.v = Values(generator.r, 0)
    renderers = program.classes['figure'].properties['Renderer'].words
    renderer = generator.r.choice([word for word in renderers if word != 'None'])  # which would draw nothing
    place = f'h0, {quoted(prop)}'
    statements = [f'h0 = {program.made(name)}', f"set(h0, 'Tag', 'x'{generator.data(name)})",
                  f"set(gcf, 'Renderer', {quoted(renderer)})", f'h1 = get({place})']
    statements += [f'set({place}, {value}); drawnow; x = get({place})'
                   for value in values_for(program.classes[name].properties[prop], generator)]
    statements += ["copyobj(h0, get(h0, 'Parent')); drawnow", "print('a.pdf')",
                   f'set({place}, h1)', "delete(get(0, 'Children'))"]  # the root serves the next case, too
    return Case(generator.name, statements)


def groups(program, seed, count, starts):
    """The cases of `count` properties chosen at random, with each of the starts. One process runs a group."""
    properties = [(name, prop) for name, known in program.classes.items()
                  for prop, about in known.properties.items() if about.settable]
    chosen = random.Random(seed).sample(properties, min(count, len(properties)))
    for first in range(0, len(chosen), MOST_IN_ONE_PROCESS):
        cases = [case_for(program, seed, *each) for each in chosen[first:first + MOST_IN_ONE_PROCESS]]
        yield from zip(*(with_starts(case, starts) for case in cases))


def run_group(runner, group, failures):
    """Runs the cases in one process, and after a failure the rest in further ones. Returns how many have failed.
    Leaks of the cases before a crash are not seen."""
    outcome = runner.run_case(joined(group))
    if not outcome.fault:
        return 0
    if len(group) == 1:
        failures.add(group[0], outcome)
        return 1
    if outcome.shows_where:
        last = outcome.last_mark
        suspects, rest = [group[last:last + 1]], group[last + 1:]
    else:
        middle = len(group) // 2
        suspects, rest = [group[:middle], group[middle:]], []
    failed = sum(run_group(runner, part, failures) for part in suspects)
    if not failed:  # it takes several of them
        failures.add(joined(group), outcome)
        failed = 1
    return failed + (run_group(runner, rest, failures) if rest else 0)

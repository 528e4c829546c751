"""Random scripts."""

import random
import re

from fuzzing.damage import damaged
from fuzzing.running import HANDLES, Case
from fuzzing.values import KINDS, LINE_SPECS, ODD_NUMBERS, ODD_VALUES, Values, quoted

def save_figure(program):
    """The file of a figure with an object of each class, with many of its properties set."""
    generator = Generator(program, 'saved')
    generator.v, generator.depth = Values(generator.r, 0), 2  # tame values, short callbacks
    lines = ['of_root = 0;']
    for name, known in program.classes.items():
        if known.parents:
            lines += [f"of_{name} = {known.command}('Parent', of_{known.parents[0]}{generator.data(name)});"]
            lines += [f'try; set(of_{name}, {quoted(prop)}, {generator.value(name, prop)}); catch; end'
                      for prop in generator.settable(name) if prop not in ('Parent', 'Children', 'Visible') and generator.chance(0.3)]
    return program.runner.run('\n'.join([*lines, "print('saved.fig')"]), result='saved.fig')[1]


class Generator:
    """One script. It remembers which class it put into each variable; callbacks and deletion prove it wrong."""

    def __init__(self, program, name, saved_figure=b''):
        self.program, self.name, self.r = program, name, random.Random(name)
        self.saved_figure = saved_figure
        self.files = {}
        self.v = Values(self.r, self.r.choice([0.01, 0.03, 0.08, 0.2]))
        self.held = {}
        self.depth = 0
        # Each script stresses a few things, so that these meet each other.
        self.weights = {action: weight * self.r.choice([0, 1, 1, 1, 4]) for action, weight in self.ACTIONS.items()}
        self.weights[Generator.set] = 30
        self.favourites = {name: self.r.sample(self.settable(name), min(8, len(self.settable(name)))) for name in program.classes}

    def settable(self, name):
        return [prop for prop, known in self.program.classes[name].properties.items() if known.settable]

    def chance(self, p):
        return self.r.random() < p

    def pick(self, *classes):
        """A variable and its class."""
        fitting = [each for each in self.held.items() if not classes or each[1] in classes]
        if self.depth and self.chance(0.3):
            return self.r.choice(['gcbo', "get(gcbo, 'Parent')", 'gcf', 'gca']), self.r.choice(list(self.program.classes))
        if fitting and not self.chance(0.03):
            return self.r.choice(fitting)
        if 'root' in classes or self.chance(0.4):
            return '0', 'root'
        return self.r.choice([*self.held.items(), ('gca', 'axes'), ('gcf', 'figure')])

    def handle(self, *classes):
        if self.chance(0.04):
            return f'[{self.pick(*classes)[0]}, {self.pick()[0]}]'
        if self.chance(0.01):
            return f"builtin('handle', {self.pick(*classes)[0]})"
        return self.pick(*classes)[0]

    def target(self, name):
        """A variable to assign to; figures and axes are overwritten last."""
        free = [f'h{i}' for i in range(HANDLES) if f'h{i}' not in self.held]
        variable = free[0] if free else f'h{self.r.randrange(2, HANDLES)}'
        if not self.depth:
            self.held[variable] = name
        return variable

    def anything(self):
        return self.r.choice([self.handle, lambda: self.r.choice(ODD_VALUES), lambda: self.r.choice(ODD_NUMBERS),
                              lambda: self.r.choice(list(KINDS.values()))(self.v)])()

    def callback(self):
        if self.depth > 1 or self.chance(0.25):
            victim = self.r.choice(['s', 's', "get(s, 'Parent')", self.handle(), "get(0, 'Children')", "get(s, 'Children')"])
            return self.r.choice([f'@(s, e) delete({victim})', f'@(s, e) reset({victim})', '@(s, e) drawnow', "@(s, e) error('a:b', 'c')",
                                  f'{{@(s, e, x) delete(x), {self.handle()}}}', '@(s, e) show(e)', '@nosuch', "'('"])
        self.depth += 1
        body = ' '.join(f'try; {self.statement()}; catch; end;' for _ in range(self.r.randint(1, 3)))
        self.depth -= 1
        return quoted(f'if fuel > 0; fuel = fuel - 1; {body} end')  # callbacks that cause each other come to an end

    def value(self, name, prop):
        known = self.program.classes[name].properties[prop]
        if self.chance(self.v.wild):
            return self.anything()
        if prop == 'Parent':
            return self.handle(*self.program.classes[name].parents)
        if (name, prop) == ('figure', 'Position') and self.chance(0.9):
            return KINDS['box'](self.v)  # as fractions it would leave no room to draw in
        if prop == 'Children':
            return f"flipud(get({self.pick(name)[0]}, 'Children'))"
        if known.handles and self.chance(0.8):
            return self.handle(*known.handles)
        if 'callback' in known.kinds and 'struct' not in known.kinds:
            return self.callback()
        if known.words and (not known.kinds or self.chance(0.7)):
            return quoted(self.r.choice(known.words))
        return KINDS[self.r.choice(known.kinds)](self.v) if known.kinds else self.anything()

    def property(self, name):
        return self.r.choice(self.favourites[name] if self.chance(0.4) else self.settable(name))

    def pairs(self, name, most):
        props = [self.property(name) for _ in range(self.r.randint(0, most))]
        return ''.join(f', {quoted(prop)}, {self.value(name, prop)}' for prop in props)

    def data(self, name):
        """Arrays whose sizes agree, for those of the usual data properties that the class has."""
        v, has = self.v, self.program.classes[name].properties
        m, n = v.length(), v.length()
        if 'Faces' in has:
            data = {'Vertices': v.array(n + 2, 3), 'Faces': v.array(m, self.r.randint(3, 5), low=1, high=n + 2, whole=True),
                    'FaceVertexCData': v.array(self.r.choice([m, n + 2]), self.r.choice([1, 3]), low=0, high=1)}
        elif 'ZData' in has and 'CData' in has:
            data = {'XData': f'1:{n}', 'YData': f'1:{m}'} if self.chance(0.6) else {'XData': v.array(m, n), 'YData': v.array(m, n)}
            data |= {'ZData': v.array(m, n), 'CData': v.array(m, n, self.r.choice([1, 3]), low=0, high=1)}
        elif 'ZData' in has:
            data = {prop: v.array(1, n) for prop in ('XData', 'YData', 'ZData')[:self.r.randint(2, 3)]}
        else:
            data = {prop: self.value(name, prop) for prop in ('CData', 'String', 'Label', 'Data', 'Position') if prop in has}
        # Without a choice among the words of these, most ways of drawing would hardly ever be taken.
        data |= {prop: quoted(self.r.choice(known.words)) for prop, known in has.items()
                 if known.settable and known.words and self.chance(0.5)
                 and re.search('Style$|Marker$|(Face|Edge)(Color|Lighting|Alpha)$|Interpreter|Scale$|Projection|Grid$', prop)}
        return ''.join(f', {quoted(prop)}, {value}' for prop, value in data.items())

    def create(self, name=None):
        possible = [each for each, known in self.program.classes.items() if set(known.parents) & {*self.held.values(), 'root'}]
        name = name or self.r.choice(possible)
        known = self.program.classes[name]
        arguments = f"'Parent', {self.handle(*known.parents)}{self.data(name) if self.chance(0.8) else ''}{self.pairs(name, 2)}"
        return f'{self.target(name)} = {known.command}({arguments})'

    def set(self):
        variable, name = self.pick()
        prop = self.property(name)
        if self.chance(0.03):
            return f'set({self.handle(name)}, {{{quoted(prop)}}}, {{{self.value(name, prop)}}})'
        if self.chance(0.03):
            return f'set({self.handle(name)}, struct({quoted(prop)}, {self.value(name, prop)}))'
        return f'set({variable}, {quoted(prop)}, {self.value(name, prop)}{self.pairs(name, 1)})'

    def set_data(self):
        variable, name = self.pick()
        return f"set({variable}, 'Tag', 'x'{self.data(name)})"

    def set_callback(self):
        variable, name = self.pick()
        prop = self.r.choice([prop for prop, known in self.program.classes[name].properties.items() if 'callback' in known.kinds])
        return f'set({variable}, {quoted(prop)}, {self.callback()})'

    def set_default(self):
        name = self.r.choice([each for each in self.program.classes if each != 'root'])
        prop = self.r.choice(['CreateFcn', 'DeleteFcn']) if self.chance(0.25) else self.property(name)
        value = "'remove'" if self.chance(0.05) else self.value(name, prop)
        return f"set({self.handle('root', 'figure', *self.program.classes[name].parents)}, 'Default{name}{prop}', {value})"

    def get(self):
        variable, name = self.pick()
        prop = quoted(self.r.choice(list(self.program.classes[name].properties)))
        return self.r.choice([f'x = get({variable})', f'x = get({variable})', f'get({variable})', f'set({variable})',
                              f'x = get({self.handle(name)}, {prop})', f"x = get({variable}, 'default')",
                              f'set({self.pick(name)[0]}, {prop}, get({variable}, {prop}))',
                              f'x = findobj({variable}, {prop}, {self.anything()})', 'x = findobj()'])

    def hidden_child(self):
        """Objects that others own, such as the labels of an axes."""
        variable, name = self.pick()
        owned = [(prop, known.handles[0]) for prop, known in self.program.classes[name].properties.items() if known.handles]
        if not owned:
            return self.get()
        prop, child = self.r.choice(owned)
        return f'{self.target(child)} = get({variable}, {quoted(prop)})'

    def reparent(self):
        variable, name = self.pick()
        return f"set({variable}, 'Parent', {self.handle(*self.program.classes[name].parents)})"

    def copy(self):
        variable, name = self.pick()
        return f'{self.target(name)} = copyobj({variable}, {self.handle(*self.program.classes[name].parents)})' if not self.depth \
            else f'if count(findobj()) < 60; copyobj({variable}, {self.handle()}); end'

    def remove(self):
        variable, name = self.pick()
        if name in ('figure', 'axes') and self.chance(0.6) and not self.depth:
            variable, name = self.pick()
        return f'delete({variable})'

    def reset(self):
        return f'reset({self.handle()})'

    def draw(self):
        figure = self.handle('figure')
        return self.r.choice(['drawnow', 'drawnow', 'drawnow', f'x = pixels({figure})', f'x = pixels({figure})', "drawnow('expose')",
                              self.r.choice(["drawnow('update')", "drawnow('discard')", 'pause(0)', f"savepng({figure}, 'a.png')",
                                             f"print('a.{self.r.choice(['pdf', 'ps', 'svg', 'png'])}')"])])

    def renderer(self):
        words = self.program.classes['figure'].properties['Renderer'].words
        return f"set({self.handle('figure')}, 'Renderer', {quoted(self.r.choice(words))})"

    def view(self):
        return f"set({self.handle('axes')}, 'View', {KINDS['angles'](self.v)})"

    def post(self):
        point = self.v.row((1, 400, True), (1, 300, True))
        press = f"{point}, {quoted(self.r.choice(['normal', 'extend', 'alt', 'open']))}"
        key = quoted(self.r.choice(['a', 'q', 'w', ' ', 'return', 'escape', 'backspace', 'delete', 'leftarrow', 'home', 'tab']))
        what = self.r.choice([f"'click', {press}", f"'click', {press}", f"'press', {press}", f"'release', {press}", f"'motion', {point}",
                              f"'key', {key}", f"'key', {key}, {{'control'}}", f"'scroll', {self.v.number(-3, 3, True)}",
                              f"'resize', {self.v.row((0, 500, True), (0, 400, True))}"] * 3 + ["'close'"])
        return f"post({self.handle('figure')}, {what})" + ('; drawnow' if self.chance(0.5) else '')

    def work(self):
        """What a user does to a control, a menu, a tool or a table."""
        variable, name = self.pick('uicontrol', 'uimenu', 'uitable', *(each for each in self.program.classes if each.endswith('tool')))
        cell = self.v.row((1, 3, True), (1, 3, True))
        inputs = [f"'edit', {cell}, {self.anything()}", f"'edit', {cell}, '7'", f"'select', {cell}"] if name == 'uitable' else \
            ["'action'", "'action'", f"'action', {self.v.number(0, 3, True)}", f"'action', {self.v.text()}", f"'action', {self.anything()}"]
        what = self.r.choice(inputs + ["'key', 'return'"])
        return f'drawnow; post({variable}, {what}); drawnow'

    def bean(self):
        """Java objects and registered classes. Only scripts with frames start the machine for them."""
        if not self.program.runner.frames:
            return self.get()
        swing = quoted('javax.swing.' + self.r.choice(['JButton', 'JSlider', 'JTextField', 'JCheckBox']))
        prop = quoted(self.r.choice(['Text', 'Value', 'Maximum', 'Background', 'Enabled', 'Bounds', 'Selected', 'Font', 'Parent']))
        event = quoted(self.r.choice(['StateChangedCallback', 'PropertyChangeCallback', 'DeleteFcn']))
        return self.r.choice([
            f'bean = jnew({swing})', f"bean = jnew({swing}); {self.target('qvjavacomponent')} = jplace(bean, {self.handle('figure', 'uipanel')})",
            f"hregister('thing', 'bean', {swing})", "hregister('thing', 'clear')", f"bean = hcreate('thing', {event}, {self.callback()})",
            f"bean = hcreate('thing', 'Parent', {self.handle()})", f'set(bean, {prop}, {self.anything()})', 'x = get(bean)', 'delete(bean)',
            f"set(bean, {event}, {self.callback()}); set(bean, 'Background', {KINDS['colour'](self.v)}); drawnow",
            f"{self.r.choice(['reset(bean)', 'x = copyobj(bean, 0)', 'x = handle2struct(bean)', 'x = findobj(bean)'])}"])

    def open_figure(self):
        """A saved figure, mostly a damaged one."""
        name = f'{self.name}-{len(self.files)}.fig'
        self.files[name] = damaged(self.saved_figure, self.r) if self.chance(0.9) else self.saved_figure
        return f"{self.target('figure')} = openfigure({quoted(name)})"

    def movie(self):
        """Frames in both formats, with one value in them changed. Not more than a few repetitions, which take their time."""
        frames = f"x = getframe({self.handle('figure', 'axes')}); x = [x x]"
        place = self.r.choice(['x(2).cdata', 'x(2).colormap', 'x(2)', 'x(1, 2)', f"x({KINDS['whole'](self.v)}, 1)", 'y'])
        order = self.r.choice(['1', '-1', '[2 2 1]', '[1 3]', 'NaN', '[]'])
        rate = self.r.choice(['100', '1e5', 'NaN', '0', '[]'])
        return (f"feature('NewMovieFormat', {self.r.choice('0111')}); {frames}; try; {place} = {self.anything()}; catch; end; "
                f"movie({self.handle('figure', 'axes')}, x, {order}, {rate}, {KINDS['box'](self.v)})")

    def plot(self):
        v, n = self.v, self.v.length()
        command = self.r.choice(['plot', 'plot', 'semilogx', 'semilogy', 'loglog', 'plot3', 'line']
                                + [each for each in ('patch', 'fillpoly', 'fillpoly3') if 'patch' in self.program.classes])
        arrays = [v.array(n, self.r.choice([1, 1, 3])) for _ in range(3 if command[-1] == '3' else self.r.choice([1, 2, 2]))]
        if command != 'line' and self.chance(0.6):
            arrays.append(quoted(self.r.choice(LINE_SPECS)))
        if self.chance(0.3):
            arrays.insert(0, self.handle('axes'))
        if self.chance(v.wild):
            arrays[self.r.randrange(len(arrays))] = self.anything()
        return f"x = {command}({', '.join(arrays)}{self.pairs('line', 1)}); {self.target('line')} = x(1)"

    def any_command(self):
        command = self.r.choice(self.program.commands)
        arguments = [self.anything() for _ in range(self.r.choice([0, 1, 1, 2, 2, 3, 4, 5]))]
        if arguments and self.chance(0.5):
            arguments[0] = self.handle()
        return self.r.choice(['', 'x = ', 'x = ', '[x, y] = ']) + f"{command}({', '.join(arguments)})"

    def known_command(self):
        """Commands whose arguments chance alone would hardly ever get right."""
        v, any_one, figure = self.v, self.handle(), self.handle('figure')
        units = [quoted(self.r.choice(self.program.classes['figure'].properties['Units'].words)) for _ in range(2)]
        name = self.r.choice(["'a'", "'b'", "'UseV6PlotAPI'", "'SubplotGrid'", v.text()])
        if self.chance(0.2):
            return f"{self.target('axes')} = subplot({v.number(2, 3, True)}, {v.number(2, 3, True)}, {v.number(1, 4, True)})"
        return self.r.choice([
            f'setappdata({any_one}, {name}, {self.anything()})', f'rmappdata({any_one}, {name})', "rmappdata(0, 'UseV6PlotAPI')",
            f'x = getappdata({any_one})', f"x = hittest({figure}, {KINDS['pair'](v)} * 20)", f"x = hittest({figure}, 'axes')",
            f"x = qvconvertunits({figure}, {KINDS['box'](v)}, {units[0]}, {units[1]}, {any_one})", f'x = getpixelposition({any_one}, 1)',
            f'figure({figure})', f'figure({v.number(1, 4, True)})', f"axes({self.handle('axes')})", 'newplot', f'sendcloserequest({figure})',
            f"x = rbbox({KINDS['box'](v)})", f"x = dragrect({KINDS['box'](v)})", f'x = getframe({any_one})',
            f'x = handle2struct({any_one}); struct2handle(x, {self.handle()})', f"x = contourc({KINDS['matrix'](v)}, {v.number(1, 9, True)})",
            f"{self.target('text')} = text({v.number()}, {v.number()}, {v.text()})",
            f"x = {self.pick()[0]}; waitfor(x, 'Tag', get(x, 'Tag'))",
            f'feature({quoted(self.r.choice(self.program.switches))}, {self.r.choice(["0", "1", any_one])})'])

    ACTIONS = {create: 12, set: 30, set_data: 3, set_callback: 5, set_default: 4, get: 5, hidden_child: 2, reparent: 3, copy: 3,
               remove: 3, reset: 2, draw: 12, renderer: 2, view: 2, post: 6, work: 3, bean: 3, plot: 4,
               open_figure: 1, movie: 1, any_command: 3, known_command: 5}

    def statement(self):
        weights = self.weights | ({Generator.remove: 25, Generator.draw: 12, Generator.reparent: 6} if self.depth else {})
        return self.r.choices(list(weights), list(weights.values()))[0](self)

    def revival(self):
        """Makes anew most of what has gone; else the rest of a script would only try dead handles."""
        order = list(self.program.classes)
        lines = []
        for variable, name in sorted(self.held.items(), key=lambda each: order.index(each[1])):
            known = self.program.classes[name]
            if known.parents and self.chance(0.85):
                lines.append(f"if !ishandle({variable}); {variable} = {known.command}('Parent', {self.pick(*known.parents)[0]}"
                             f"{self.data(name) if 'axes' in known.parents else ''}); end")
        return lines

    def case(self):
        lines = [f"{self.target('figure')} = figure('Position', [50 50 400 300])", f"{self.target('axes')} = axes()"]
        lines += [self.renderer()] * self.chance(0.6) + [self.view()] * self.chance(0.4)
        inside = [name for name, known in self.program.classes.items() if 'axes' in known.parents]
        lines += [self.create(self.r.choice(inside)) for _ in range(self.r.randint(1, 5))]
        for _ in range(self.r.randint(3, 14)):
            lines += [self.statement() for _ in range(8)] + self.revival()
        lines += ['drawnow'] + ["delete(get(0, 'Children'))"] * self.chance(0.5)
        return Case(self.name, lines, self.files)

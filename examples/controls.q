# Controls of all ten styles, in titled panels, steer a plot. Without a display they show only after
# feature('JavaFrames', 1).
grey = get(0, 'FactoryUicontrolBackgroundColor');
figure('Name', 'Controls', 'Position', [80 80 860 520], 'Color', grey, 'MenuBar', 'none');
ink = [0.3 0.33 0.4];
set(gcf, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultTextColor', ink);
a = axes('Units', 'pixels', 'Position', [320 50 510 430], 'Box', 'on', 'XLim', [0 1], 'YLim', [-1.2 1.2], 'Color', 'w');
curve = line('Parent', a, 'LineWidth', 2);
t = (0:800) / 800;
colors = [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45; 0.55 0.3 0.7; 0.8 0.15 0.25; 0.3 0.33 0.4];
switches = {'off', 'on'};

# Every control runs this text, which reads them all.
styles = {'-', '--'};
update = 'turn = 2 * pi * get(cycles, ''Value'') * t;';
update = [update 'waves = {sin(turn), 2 * (sin(turn) > 0) - 1, abs(sin(turn / 2)) * 2 - 1};'];
update = [update 'y = waves{get(shape, ''Value'')} * exp(-3 * t * get(damped, ''Value''));'];
update = [update 'set(curve, ''XData'', t, ''YData'', y * (1 - 2 * get(flipped, ''Value'')));'];
update = [update 'set(curve, ''Color'', colors(get(color, ''Value''), :), ''LineStyle'', styles{1 + get(dashed, ''Value'')});'];
update = [update 'lines = switches{1 + get(gridded, ''Value'')}; set(a, ''XGrid'', lines, ''YGrid'', lines);'];
update = [update 'set(get(a, ''Title''), ''String'', get(heading, ''String''));'];
set(gcf, 'DefaultUicontrolCallback', update);

signal = uipanel('Title', 'Signal', 'Units', 'pixels', 'Position', [15 345 250 160]);
uicontrol(signal, 'Style', 'text', 'String', 'Shape', 'HorizontalAlignment', 'left', 'Position', [10 100 60 24]);
shape = uicontrol(signal, 'Style', 'popupmenu', 'String', 'Sine|Square|Bounce', 'Position', [75 100 160 28]);
uicontrol(signal, 'Style', 'text', 'String', 'Cycles', 'HorizontalAlignment', 'left', 'Position', [10 60 60 24]);
cycles = uicontrol(signal, 'Style', 'slider', 'Min', 1, 'Max', 11, 'Value', 4, 'SliderStep', [0.1 0.2], 'Position', [75 62 160 22], 'TooltipString', 'From 1 to 11');
damped = uicontrol(signal, 'Style', 'checkbox', 'String', 'Damped', 'Value', 1, 'Position', [10 15 105 28]);
flipped = uicontrol(signal, 'Style', 'togglebutton', 'String', 'Upside down', 'Position', [125 15 110 28]);

look = uipanel('Title', 'Look', 'Units', 'pixels', 'Position', [15 130 250 205]);
uicontrol(look, 'Style', 'text', 'String', 'Title', 'HorizontalAlignment', 'left', 'Position', [10 148 60 24]);
heading = uicontrol(look, 'Style', 'edit', 'String', 'A wave', 'BackgroundColor', 'w', 'Position', [75 148 160 24]);
color = uicontrol(look, 'Style', 'listbox', 'String', {'Blue', 'Orange', 'Green', 'Violet', 'Red', 'Slate'}, 'BackgroundColor', 'w', 'Position', [10 50 105 85]);
# Radio buttons exclude each other through their callbacks.
solid = uicontrol(look, 'Style', 'radiobutton', 'String', 'Solid', 'Value', 1, 'Position', [125 107 110 28], 'Callback', ['set(solid, ''Value'', 1); set(dashed, ''Value'', 0);' update]);
dashed = uicontrol(look, 'Style', 'radiobutton', 'String', 'Dashed', 'Position', [125 75 110 28], 'Callback', ['set(solid, ''Value'', 0); set(dashed, ''Value'', 1);' update]);
gridded = uicontrol(look, 'Style', 'checkbox', 'String', 'Grid', 'Value', 1, 'Position', [10 12 105 28]);

uicontrol('Style', 'frame', 'Position', [15 15 250 105]);
uicontrol('Style', 'text', 'Position', [22 55 236 58], 'String', 'Tab moves the keyboard from control to control, and a click on the plot takes it back.');
again = 'set([shape color damped solid gridded], ''Value'', 1); set([flipped dashed], ''Value'', 0); set(cycles, ''Value'', 4);';
uicontrol('String', 'Start again', 'Position', [25 25 110 28], 'Callback', [again update]);
uicontrol('String', 'Close', 'Position', [145 25 110 28], 'Callback', 'delete(gcf)');

call_callback(shape);
drawnow

# A table steers a plot: edit a cell, and the plot follows. Tables need Java.
feature('JavaFrames', 1);
grey = get(0, 'FactoryUicontrolBackgroundColor');
ink = [0.3 0.33 0.4];
f = figure('Name', 'Table', 'Position', [80 80 720 600], 'Color', grey, 'MenuBar', 'none');
set(f, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultTextColor', ink);
a = axes('Position', [0.07 0.37 0.9 0.58], 'Box', 'on', 'XLim', [0 1], 'Color', 'w', 'XGrid', 'on', 'YGrid', 'on');
set(get(a, 'Title'), 'String', 'Four waves and their sum');

t = (0:800) / 800;
colors = [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45; 0.55 0.3 0.7];
waves = [];
for k = 1:4
    waves = [waves line('Parent', a, 'Color', colors(k, :))];
end
total = line('Parent', a, 'Color', ink, 'LineWidth', 2.5);

# A row for each wave
settings = {
    true,  1,    1, 0,    '-'
    true,  0.33, 3, 0,    '--'
    true,  0.2,  5, 0,    '-.'
    false, 0.14, 7, 0.25, ':'
};
switches = {'off', 'on'};
update = 'rows = get(sheet, ''Data''); added = 0 * t;';
update = [update 'for k = 1:4, y = rows{k, 2} * sin(2 * pi * (rows{k, 3} * t + rows{k, 4}));'];
update = [update 'set(waves(k), ''XData'', t, ''YData'', y, ''LineStyle'', rows{k, 5}, ''Visible'', switches{1 + rows{k, 1}});'];
update = [update 'added = added + y * rows{k, 1}; end;'];
update = [update 'set(total, ''XData'', t, ''YData'', added);'];

panel = uipanel(f, 'Title', 'Waves', 'Position', [0.07 0.03 0.9 0.26]);
sheet = uitable(panel, 'Data', settings, 'Units', 'normalized', 'Position', [0.02 0.08 0.96 0.86]);
set(sheet, 'RowName', {'Blue', 'Orange', 'Green', 'Violet'}, 'ColumnName', {'Shown', 'Amplitude', 'Cycles', 'Phase', 'Line'});
set(sheet, 'ColumnFormat', {'logical', 'bank', 'short g', 'rat', {'-', '--', '-.', ':'}}, 'ColumnEditable', true);
set(sheet, 'ColumnWidth', {90, 115, 115, 115, 115}, 'CellEditCallback', update);

post(sheet, 'edit', [2 3], 3);  # as a user would; the callback draws the waves
drawnow

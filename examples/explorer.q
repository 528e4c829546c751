# A small application: two waves that cross, as a surface, as contours over an image and as a table. The sliders and the
# pop-up change them, and the File menu saves, opens and prints.
#
# Callbacks are texts that find their objects by Tag, so a saved explorer works again after it is opened.
paper = get(0, 'FactoryUicontrolBackgroundColor');
ink = [0.25 0.28 0.35];
t = transpose(0:63) / 63;
f = figure('Name', 'Explorer', 'NumberTitle', 'off', 'MenuBar', 'none', 'Position', [60 60 1000 700], 'Color', paper,
           'Colormap', [0.12 + 0.88 * t ^ 1.6, 0.2 + 0.7 * t, 0.5 + 1.1 * t * (1 - t) - 0.15 * t],
           'PaperOrientation', 'landscape', 'PaperPosition', [0.5 0.75 10 7],
           'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesZColor', ink, 'DefaultTextColor', ink);

# What every control runs: it reads the controls of its own figure, computes the waves and shows them.
update = char({
  'me = gcbo; while !same(get(me, ''Type''), ''figure''), me = get(me, ''Parent''); end'
  'part = @(tag) findobj(me, ''Tag'', tag); value = @(tag) get(part(tag), ''Value'');'
  'n = 81; x = (0:n - 1) / 10 - 4; Y = x(1 + mod(reshape(0:n * n - 1, n, n), n)); X = transpose(Y);'
  'wave = @(r) cos(value(''Frequency'') * r) / (1 + r ^ 2 / 6);'
  'away = @(dx) sqrt((X - dx) ^ 2 + Y ^ 2); half = value(''Distance'') / 2;'
  'signs = [1 -1 0]; Z = wave(away(-half)) + signs(value(''Sources'')) * wave(away(half));'
  'set(part(''surface''), ''XData'', x, ''YData'', x, ''ZData'', Z, ''CData'', Z);'
  'set(get(part(''surface''), ''Parent''), ''View'', [value(''Turn'') 48]);'
  'set(part(''image''), ''CData'', Z);'
  'c = contourc(x, x, Z, [-1 -0.5 0.5 1 1.5]); at = 1;'
  'while at < size(c, 2), next = at + c(2, at) + 1; c(:, at) = NaN; at = next; end'
  'set(part(''contours''), ''XData'', c(1, :), ''YData'', c(2, :));'
  'set(part(''table''), ''Data'', Z(n:-10:1, 1:10:n));'
  'for name = {''Frequency'', ''Distance'', ''Turn''}'
  '  set(part([name{1} '' value'']), ''String'', sprintf(''%.3g'', value(name{1})));'
  'end'});
update = sprintf('%s\n', update);

cells = uigridcontainer(f, 'GridSize', [2 2], 'HorizontalWeight', [3 2], 'VerticalWeight', [5 3], 'Margin', 6);

a = axes('Parent', uipanel(cells, 'Title', 'Surface'), 'XLim', [-4 4], 'YLim', [-4 4], 'ZLim', [-2 2], 'CLim', [-1.5 1.5],
         'XGrid', 'on', 'YGrid', 'on', 'ZGrid', 'on', 'Color', 'w');
surface('Parent', a, 'Tag', 'surface', 'FaceColor', 'interp', 'EdgeColor', 'none', 'FaceLighting', 'gouraud',
        'AmbientStrength', 0.55, 'SpecularStrength', 0.25);
light('Parent', a, 'Position', [-1 -1 2]);

a = axes('Parent', uipanel(cells, 'Title', 'From above'), 'XLim', [-4 4], 'YLim', [-4 4], 'CLim', [-1.5 1.5],
         'DataAspectRatio', [1 1 1], 'Box', 'on', 'Layer', 'top');
image('Parent', a, 'Tag', 'image', 'XData', [-4 4], 'YData', [-4 4], 'CDataMapping', 'scaled');
line('Parent', a, 'Tag', 'contours', 'Color', 'w');

names = {'-4' '-3' '-2' '-1' '0' '1' '2' '3' '4'};
values = uipanel(cells, 'Title', 'Values');
uitable(values, 'Tag', 'table', 'Units', 'normalized', 'Position', [0.01 0.02 0.98 0.96],
        'ColumnName', names, 'RowName', names(9:-1:1), 'ColumnWidth', {56 56 56 56 56 56 56 56 56},
        'ColumnFormat', {'bank' 'bank' 'bank' 'bank' 'bank' 'bank' 'bank' 'bank' 'bank'});
if feature('JavaFrames') == 0
  uicontrol(values, 'Style', 'text', 'String', 'Tables show only in Java frames.', 'Units', 'normalized', 'Position', [0 0.4 1 0.2]);
end

settings = uipanel(cells, 'Title', 'Settings', 'DefaultUicontrolUnits', 'normalized');
place = @(row, left, width) [left, 0.99 - 0.22 * row, width, 0.11];
label = @(row, words) uicontrol(settings, 'Style', 'text', 'String', words, 'HorizontalAlignment', 'left', 'Position', place(row, 0.04, 0.23));
label(1, 'Sources');
sources = uicontrol(settings, 'Style', 'popupmenu', 'Tag', 'Sources', 'String', 'Two, in step|Two, opposed|One',
                    'Position', place(1, 0.28, 0.55), 'Callback', update);
sliders = {'Frequency', 1, 8, 3.5; 'Distance', 0, 6, 3; 'Turn', -90, 90, -30};
for k = 1:3
  label(k + 1, sliders{k, 1});
  uicontrol(settings, 'Style', 'slider', 'Tag', sliders{k, 1}, 'Min', sliders{k, 2}, 'Max', sliders{k, 3},
            'Value', sliders{k, 4}, 'Position', place(k + 1, 0.28, 0.55), 'Callback', update);
  uicontrol(settings, 'Style', 'text', 'Tag', [sliders{k, 1} ' value'], 'Position', place(k + 1, 0.84, 0.14));
end

file = uimenu(f, 'Label', '&File');
item = @(words, key, command) uimenu(file, 'Label', words, 'Accelerator', key, 'Callback', command);
item('&Open...', 'o', '[name, folder] = uiopenfile(''*.fig''); if name, openfigure([folder name]); end');
item('&Save...', 's', '[name, folder] = uisavefile(''explorer.fig''); if name, print(''-dfig'', [folder name]); end');
item('&Print...', 'p', '[name, folder] = uisavefile(''explorer.pdf''); if name, print([folder name]); end');
set(item('&Close', 'w', 'closereq'), 'Separator', 'on');

call_callback(sources)
drawnow

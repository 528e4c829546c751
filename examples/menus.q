# Menus, a context menu and a tool bar that steer a plot. Control-G turns the grid on and off; a right click on the
# curve offers colours; the menu "Width" fills itself each time it opens.
f = figure('Name', 'Menus and tools', 'NumberTitle', 'off', 'Position', [200 200 600 420]);
x = 0:0.02:10;
curve = plot(x, sin(x), 'LineWidth', 2);
paper = gca;
set(get(paper, 'Title'), 'String', 'Right-click the curve');

# Marks and accelerators
waves = uimenu(f, 'Label', '&Curve');
names = {'&Sine', '&Damped', '&Beats'};
keys = '123';
shapes = {sin(x), exp(-x / 3) * cos(3 * x), sin(5 * x) * sin(x / 2)};
pick = 'set(findobj(waves, ''Tag'', ''wave''), ''Checked'', ''off''); set(gcbo, ''Checked'', ''on''); set(curve, ''YData'', get(gcbo, ''UserData''));';
for k = 1:3
    uimenu(waves, 'Label', names{k}, 'Accelerator', keys(k), 'Tag', 'wave', 'UserData', shapes{k}, 'Callback', pick);
end
set(findobj(waves, 'Label', '&Sine'), 'Checked', 'on');
gridItem = uimenu(waves, 'Label', '&Grid', 'Accelerator', 'g', 'Separator', 'on', 'Callback', 'if same(get(gridTool, ''State''), ''on''), set(gridTool, ''State'', ''off''); else, set(gridTool, ''State'', ''on''); end');

# A menu that offers the widths around the present one
widths = uimenu(f, 'Label', 'W&idth');
uimenu(widths, 'Label', 'Nothing yet');
offer = @(w) uimenu(widths, 'Label', sprintf('%g points', w), 'Callback', @(item, none) set(curve, 'LineWidth', w));
set(widths, 'Callback', 'delete(get(widths, ''Children'')); w = get(curve, ''LineWidth''); offer(w / 2); set(offer(w), ''Checked'', ''on''); offer(2 * w);');

# A context menu
popup = uicontextmenu;
paint = @(label, color) uimenu(popup, 'Label', label, 'Callback', @(item, none) set(curve, 'Color', color));
paint('Blue', [0.1 0.35 0.8]); paint('Green', [0.1 0.6 0.3]); paint('Red', [0.85 0.2 0.15]);
styles = uimenu(popup, 'Label', 'Style', 'Separator', 'on');
dashes = @(label, style) uimenu(styles, 'Label', label, 'Callback', @(item, none) set(curve, 'LineStyle', style));
dashes('Solid', '-'); dashes('Dashed', '--'); dashes('Dotted', ':');
set(curve, 'UIContextMenu', popup);

# Tools. Where an icon is NaN, the button shows through.
minus = NaN * ones(16, 16, 3); minus(8:9, 3:14, :) = 0.15;
plus = minus; plus(3:14, 8:9, :) = 0.15;
lattice = NaN * ones(16, 16, 3); lattice(1:5:16, :, :) = 0.3; lattice(:, 1:5:16, :) = 0.3;
bar = uitoolbar(f);
uipushtool(bar, 'CData', plus, 'TooltipString', 'Zoom in', 'ClickedCallback', @(tool, none) set(paper, 'XLim', get(paper, 'XLim') / 1.5));
uipushtool(bar, 'CData', minus, 'TooltipString', 'Zoom out', 'ClickedCallback', @(tool, none) set(paper, 'XLim', get(paper, 'XLim') * 1.5));
showGrid = 'on = get(gridTool, ''State''); set(paper, ''XGrid'', on, ''YGrid'', on); set(gridItem, ''Checked'', on);';
gridTool = uitoggletool(bar, 'CData', lattice, 'TooltipString', 'Grid', 'Separator', 'on', 'OnCallback', showGrid, 'OffCallback', showGrid);
set(gridTool, 'State', 'on');
drawnow

// A figure f with an object of every class, and with values that are not the defaults.
#pragma once

// Builds a figure f with nested objects of many kinds and unusual values, for tests that save,
// reopen or damage it. Callers append their own script and rely on the variable f. The order
// matters: the figure's defaults precede the axes that take them, and variables such as moved,
// popup and flow are set before the lines that use them. Objects without a parent go to the
// current axes or figure, so moving a line can change its owner. The NaN in Faces fills up a
// triangle in a matrix with four columns.
inline constexpr const char* figureOfEveryClass = R"(
f = figure('Name', 'All', 'Color', [0.9 0.9 1], 'Position', [50 60 600 450], 'Colormap', [1 0 0; 0 0.6 0; 0 0 1]);
set(f, 'DefaultAxesXColor', 'k', 'DefaultAxesYColor', 'k', 'DefaultAxesZColor', 'k', 'DefaultTextColor', 'k');
flat = axes('OuterPosition', [0 0.5 0.5 0.5], 'YScale', 'log', 'XGrid', 'on', 'Color', 'w');
line(1:4, [1 30 10 100], 'Color', 'r', 'LineWidth', 3, 'Marker', 's', 'UserData', {int64(7), single(0.1), 'a'});
text(2, 3, {'one', 'x^2'}, 'Rotation', 20, 'EdgeColor', 'b');
set(get(flat, 'Title'), 'String', 'Flat', 'FontWeight', 'bold');
set(get(flat, 'YLabel'), 'String', 'Height');
solid = axes('Position', [0.6 0.58 0.33 0.35], 'View', [-30 40]);
surface([1 2 1; 2 4 2; 1 2 3]);
light('Position', [1 -1 2], 'Visible', 'off');
uicontrol('Style', 'slider', 'Min', 2, 'Max', 8, 'Value', 5, 'Position', [10 10 80 20], 'Callback', 'show(1)');
uicontrol('Style', 'popupmenu', 'String', {'a', 'b'}, 'Value', 2, 'Units', 'points', 'Position', [80 8 50 15]);
uitable('Data', {1, 'a'; true, 2.5}, 'ColumnName', {'x', 'y'}, 'Position', [200 5 100 40]);
axes('Position', [0.08 0.18 0.36 0.26]);
shape = patch('Vertices', [0 0; 1 0; 1 1; 0 1; 2 0.5], 'Faces', [1 2 3 4; 2 5 3 NaN], 'FaceVertexCData', [1; 2]);
set(shape, 'FaceColor', 'flat', 'LineStyle', '--');
patch([2; 3; 3], [0; 0; 1], [1; 2; 3], 'Marker', 'o');
moved = qvtransform('Matrix', [1 0 0 3; 0 1 0 0; 0 0 1 0; 0 0 0 1], 'Parent', qvgroup('HitTestArea', 'on'));
image('CData', uint8([0 1; 2 0]), 'XData', [0.25 0.75], 'YData', [0.25 0.75], 'Parent', moved);
rectangle('Position', [1.2 0 1.8 1], 'Curvature', [0.5 0.5], 'FaceColor', 'g', 'Parent', moved);
uimenu(uimenu('Label', '&Outer'), 'Label', 'Inner', 'Accelerator', 'i', 'Checked', 'on');
uimenu('Label', 'Second');
popup = uicontextmenu('Tag', 'popup');
uimenu(popup, 'Label', 'First');
uimenu(popup, 'Label', 'Last', 'Separator', 'on');
set(shape, 'UIContextMenu', popup);
tools = uitoolbar;
uipushtool(tools, 'CData', ones(4, 4, 3) / 2, 'TooltipString', 'Push');
uitoggletool(tools, 'State', 'on');
uisplittool(tools, 'Separator', 'on');
uitogglesplittool(tools, 'Enable', 'off');
panel = uipanel('Title', {'Two', 'lines'}, 'TitlePosition', 'rightbottom', 'BorderType', 'beveledin', 'BorderWidth', 3);
set(panel, 'Position', [0.78 0.1 0.2 0.36], 'FontWeight', 'bold', 'ShadowColor', 'b');
flow = uiflowcontainer(panel, 'FlowDirection', 'bottomup', 'Margin', 5, 'BackgroundColor', 'y');
set(uicontainer(flow, 'BackgroundColor', 'm', 'Clipping', 'off'), 'HeightLimits', [20 20]);
cells = uigridcontainer(flow, 'GridSize', [1 2], 'HorizontalWeight', [3 1], 'Margin', 4, 'BackgroundColor', 'c');
axes('Parent', cells, 'Color', 'g', 'XTick', [], 'YTick', []);
uicontrol(cells, 'String', 'Go');
uijavacontainer('Units', 'pixels', 'Position', [320 5 30 20], 'Opaque', 'on');
)";

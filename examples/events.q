# A figure that tells in its title what you do with it: type, click, move the pointer, turn the wheel, change its size.
# Every click leaves a mark.
f = figure('Name', 'Type, click or move here', 'NumberTitle', 'off', 'Color', [0.95 0.96 0.98], 'Position', [200 200 560 420]);
paper = axes('Units', 'pixels', 'Position', [1 1 2000 2000], 'XLim', [1 2001], 'YLim', [1 2001], 'Visible', 'off');
mark = @(at) line(at(1), at(2), 'Parent', paper, 'LineStyle', 'none', 'Marker', 'o', 'MarkerSize', 12, 'Color', [0.85 0.3 0.2]);

set(f, 'KeyPressFcn', @(f, key) set(f, 'Name', ['Key: ' key.Key]));
set(f, 'WindowButtonDownFcn', @(f, none) set(f, 'Name', sprintf('%s click at %d, %d', get(f, 'SelectionType'), get(f, 'CurrentPoint'))));
set(f, 'WindowButtonUpFcn', @(f, none) mark(get(f, 'CurrentPoint')));
set(f, 'WindowButtonMotionFcn', @(f, none) set(f, 'Name', sprintf('Pointer at %d, %d', get(f, 'CurrentPoint'))));
set(f, 'WindowScrollWheelFcn', @(f, wheel) set(f, 'Name', sprintf('Wheel: %d', wheel.VerticalScrollCount)));
set(f, 'ResizeFcn', @(f, none) set(f, 'Name', sprintf('At %d, %d with %d by %d pixels', get(f, 'Position'))));

# The first three clicks are not yours.
post(f, 'click', [140 210]); post(f, 'click', [280 250]); post(f, 'click', [420 210]);
drawnow

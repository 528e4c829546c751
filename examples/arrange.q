# Axes to arrange with the mouse. Click one to select it, drag it to move it, drag a handle to resize it, and drag with
# the right button to copy it. A drag on the background selects with a rubber band; shift extends the selection.
f = figure('Name', 'Arrange the axes', 'Position', [100 100 760 520], 'ButtonDownFcn', 'selectmoveresize;');
x = 0:0.05:10;
places = [0.08 0.57 0.38 0.36; 0.57 0.57 0.38 0.36; 0.08 0.09 0.87 0.36];
for k = 1:3
    a = axes('Position', places(k, :), 'Box', 'on', 'ButtonDownFcn', 'selectmoveresize;');
    line(x, sin(k * x) * exp(-x / 6), 'Color', [1, 0.3 * k, 0.3], 'HitTest', 'off');
end
set(a, 'Selected', 'on')
drawnow

# What axes look like: scales, grids, ticks and views, in a grid of three by three.
ink = [0.3 0.33 0.4];
set(0, 'DefaultFigureColor', 'w', 'DefaultAxesColor', [0.965 0.97 0.985], 'DefaultTextColor', ink, 'DefaultAxesBox', 'on');
set(0, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesZColor', ink, 'DefaultLineLineWidth', 1.5);
figure('Name', 'Axes', 'Position', [60 60 1080 800]);

t = (0:600) / 600;
turn = 2 * pi * t;
grid = {'XGrid', 'on', 'YGrid', 'on', 'ZGrid', 'on'};
looks = {
    'Grid',                         grid,                                                         10 * t, sin(3 * turn) * exp(-2 * t), []
    'Log scales',                   {grid{:}, 'XScale', 'log', 'YScale', 'log'},                  10^(4 * t), 1 / (0.01 + 10^(-4 * t)), []
    'Reversed, with minor ticks',   {'XDir', 'reverse', 'YDir', 'reverse', 'XMinorTick', 'on', 'YMinorTick', 'on', 'TickDir', 'out'}, 8 * t - 4, 3 * (8 * t - 4)^2, []
    'Large and small numbers',      {'XMinorGrid', 'on', 'YMinorGrid', 'on'},                     1e5 * t, 0.002 * t^3, []
    'Axes on top and on the right', {'XAxisLocation', 'top', 'YAxisLocation', 'right', 'YGrid', 'on', 'GridLineStyle', '--', 'Box', 'off'}, t, t * (1 - t) * 4, []
    'Equal units',                  {grid{:}, 'DataAspectRatio', [1 1 1]},                        sin(turn) * 2, sin(2 * turn), []
    'From the left',                {grid{:}, 'View', [-37.5 30], 'Box', 'off'},                  cos(5 * turn), sin(5 * turn), t
    'From the right, nearly level', {grid{:}, 'View', [60 12]},                                   cos(5 * turn) * t, sin(5 * turn) * t, t
    'In perspective, from above',   {grid{:}, 'View', [-20 45], 'Projection', 'perspective'},     sin(3 * turn), sin(4 * turn), 400 * cos(7 * turn)
};
colors = [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45];
for k = 1:9
    a = subplot(3, 3, k);
    row = floor((k + 2) / 3);
    line('Parent', a, 'XData', looks{k, 3}, 'YData', looks{k, 4}, 'ZData', looks{k, 5}, 'Color', colors(row, :));
    set(a, looks{k, 2}{:});
    set(get(a, 'Title'), 'String', looks{k, 1});
end
drawnow

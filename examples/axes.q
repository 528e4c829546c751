# What axes look like: scales, grids, ticks and views, in a grid of three by three.
ink = [0.25 0.28 0.35];
set(0, 'DefaultFigureColor', [1 1 1], 'DefaultAxesColor', [0.96 0.97 0.99], 'DefaultAxesBox', 'on');
set(0, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesZColor', ink, 'DefaultTextColor', ink);
f = figure('Name', 'Axes', 'Position', [60 60 1050 780]);

looks = {
    'Grid',           {'XGrid', 'on', 'YGrid', 'on'}
    'Log scales',     {'XScale', 'log', 'XLim', [1 1000], 'YScale', 'log', 'YLim', [0.01 100], 'XGrid', 'on', 'YGrid', 'on', 'XMinorGrid', 'off', 'YMinorGrid', 'off'}
    'Reversed, ticks outside', {'XDir', 'reverse', 'YDir', 'reverse', 'XLim', [-4 4], 'YLim', [0 50], 'XMinorTick', 'on', 'YMinorTick', 'on', 'TickDir', 'out'}
    'Large and small numbers', {'XLim', [0 100000], 'YLim', [0 0.002], 'XMinorGrid', 'on', 'YMinorGrid', 'on'}
    'Axes on top and on the right', {'XAxisLocation', 'top', 'YAxisLocation', 'right', 'Box', 'off', 'YGrid', 'on', 'GridLineStyle', '--'}
    'Equal units',    {'DataAspectRatio', [1 1 1], 'XLim', [0 3], 'YLim', [0 1], 'XGrid', 'on', 'YGrid', 'on'}
    'View [-37.5 30]', {'View', [-37.5 30], 'XGrid', 'on', 'YGrid', 'on', 'ZGrid', 'on', 'Box', 'off'}
    'View [60 15]',   {'View', [60 15], 'XGrid', 'on', 'YGrid', 'on', 'ZGrid', 'on', 'YLim', [-1 1]}
    'Perspective',    {'View', [-20 40], 'Projection', 'perspective', 'XGrid', 'on', 'YGrid', 'on', 'ZGrid', 'on', 'ZLim', [0 500]}
};
for row = 0:2
    for column = 0:2
        k = 3 * row + column + 1;
        a = axes('OuterPosition', [column, 2 - row, 1, 1] / 3, looks{k, 2}{:});
        set(get(a, 'Title'), 'String', looks{k, 1});
        set(get(a, 'XLabel'), 'String', 'x');
        set(get(a, 'YLabel'), 'String', 'y');
        set(get(a, 'ZLabel'), 'String', 'z');
    end
end
drawnow

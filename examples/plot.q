# Lines: several from one command, over measured points, in colours that follow each other, and in space.
ink = [0.3 0.33 0.4];
set(0, 'DefaultFigureColor', 'w', 'DefaultAxesColor', [0.965 0.97 0.985], 'DefaultTextColor', ink, 'DefaultLineLineWidth', 1.5);
set(0, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesZColor', ink);
set(0, 'DefaultAxesXGrid', 'on', 'DefaultAxesYGrid', 'on', 'DefaultAxesZGrid', 'on');
set(0, 'DefaultAxesColorOrder', [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45]);
title = @(axes, words) set(get(axes, 'Title'), 'String', words);
figure('Name', 'Lines', 'Position', [60 60 960 740]);

a = subplot(2, 2, 1);
t = 0:0.02:10;
plot(t, [exp(-t / 8) * cos(3 * t); exp(-t / 4) * cos(3 * t); exp(-t / 2) * cos(3 * t)]);
title(a, 'Swinging out');

a = subplot(2, 2, 2);
x = 0:0.4:10;
plot(t, sqrt(t) + sin(t) / 2, x, sqrt(x) + sin(x) / 2 + 0.2 * sin(37 * x), 'o', 'MarkerFaceColor', [1 0.85 0.6]);
title(a, 'Measured and fitted');

a = subplot(2, 2, 3);
t = 2 * pi * (0:300) / 300;
for k = 1:16
    r = k / 16 * (1 + 0.2 * cos(5 * t + k / 4));
    u(1:301, k) = r * cos(t);
    v(1:301, k) = r * sin(t);
    colors(k, 1:3) = [0.1 0.3 0.75] + k / 16 * [0.85 0.15 -0.6];
end
set(a, 'NextPlot', 'add', 'Box', 'on', 'ColorOrder', colors, 'DataAspectRatio', [1 1 1]);
plot(u, v);
title(a, 'Sixteen lines');

a = subplot(2, 2, 4);
t = 2 * pi * (0:2000) / 2000;
plot3((3 + cos(36 * t)) * cos(t), (3 + cos(36 * t)) * sin(t), sin(36 * t));
set(a, 'DataAspectRatio', [1 1 1]);
title(a, 'A wound ring');

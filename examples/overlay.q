# Transparency in flat plots: areas that overlap, an image that fades over another, and smooth lines.
ink = [0.3 0.3 0.36];
colors = [0.12 0.47 0.85; 0.95 0.45 0.15; 0.15 0.65 0.4];
f = figure('Name', 'Overlay', 'Color', [1 1 1], 'Position', [100 100 1080 380], 'DefaultAxesColor', [1 1 1],
           'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultTextColor', ink, 'DefaultAxesBox', 'on');

a = axes('Position', [0.04 0.1 0.28 0.78], 'XLim', [0 10], 'YLim', [0 1.1], 'Layer', 'top');
set(get(a, 'Title'), 'String', 'FaceAlpha');
x = 0:0.05:10;
for k = 1:3
    y = (1.15 - 0.15 * k) * exp(-(x - 1.2 - 1.8 * k)^2 / (1 + k));
    patch('XData', [0 x 10], 'YData', [0 y 0], 'FaceColor', colors(k, :), 'FaceAlpha', 0.4, 'EdgeColor', colors(k, :),
          'LineSmoothing', 'on');
end

# A sunset whose alpha falls from its middle outwards, over a chessboard
n = 160;
grid = reshape(0:n*n-1, n, n);
u = floor(grid / n) / (n - 1);
v = mod(grid, n) / (n - 1);
board = 0.55 + 0.35 * mod(floor(u * 7.999) + floor(v * 7.999), 2);
a = axes('Position', [0.37 0.1 0.28 0.78], 'XLim', [0.5 n + 0.5], 'YLim', [0.5 n + 0.5], 'Layer', 'top');
set(get(a, 'Title'), 'String', 'AlphaData');
image('CData', reshape([board board board], n, n, 3));
image('CData', reshape([1 - 0.6 * v, 0.75 * (1 - v), 0.1 + 0.6 * v], n, n, 3),
      'AlphaData', min(1, 1.5 * exp(-9 * ((u - 0.5)^2 + (v - 0.5)^2))));

a = axes('Position', [0.7 0.1 0.28 0.78], 'XLim', [0 10], 'YLim', [-1.1 1.1]);
set(get(a, 'Title'), 'String', 'LineSmoothing');
for k = 1:3
    line(x, exp(-x * k / 10) * sin(1.5 * x + k), 'Color', colors(k, :), 'LineWidth', 0.8 * k, 'LineSmoothing', 'on');
end
drawnow

# The Mandelbrot set as images: on the left its escape times scaled into the colormap, with a frame around the part
# that the right shows in true colour.
n = 360;
cells = reshape(0:n*n-1, n, n);
across = floor(cells / n) / (n - 1);
down = mod(cells, n) / (n - 1);
views = [-2.1 -1.35 2.7; -0.95 0.05 0.4];  # left, bottom and size

t = reshape(0:63, 64, 1) / 63;
figure('Name', 'Images', 'Position', [100 100 960 480], 'Colormap', [t^0.8, t^1.6, 0.25 + 0.6 * t * (1 - t)]);
for side = 1:2
    v = views(side, :);
    x = zeros(n, n);
    y = x;
    steps = x;
    for k = 1:60 * side
        next = min(max(x * x - y * y + v(1) + v(3) * across, -9), 9);
        y = min(max(2 * x * y + v(2) + v(3) * down, -9), 9);
        x = next;
        steps = steps + (x * x + y * y < 4) * (steps == k - 1);
    end
    escaped = steps < 60 * side;
    a = axes('Position', [0.5 * side - 0.44, 0.09, 0.41, 0.84]);
    if side == 1
        image(v(1) + [0 v(3)], v(2) + [0 v(3)], sqrt(steps) * escaped, 'CDataMapping', 'scaled');
        rectangle('Position', [views(2, :) views(2, 3)], 'EdgeColor', 'w', 'LineWidth', 2, 'Curvature', 0.3);
        rectangle('Position', [-1.25 -0.25 0.5 0.5], 'Curvature', [1 1], 'EdgeColor', 'c', 'LineStyle', '--');
    else
        wave = @(phase) (0.5 + 0.5 * cos(sqrt(steps) * 1.3 + phase)) * escaped;
        image(v(1) + [0 v(3)], v(2) + [0 v(3)], reshape([wave(0) wave(0.8) wave(1.8)], n, n, 3));
    end
    set(a, 'YDir', 'normal')
end
drawnow

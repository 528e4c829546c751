# An island in the evening sun: a surface coloured by height, and a light low above the sea.
n = 320;
grid = reshape(0:n*n-1, n, n);
x = floor(grid / n) / (n - 1) * 8 - 4;
y = mod(grid, n) / (n - 1) * 8 - 4;

# Hills on hills, each half as wide and half as high as those before, and turned a little.
height = 0;
for k = 0:6
    u = (x * cos(k) + y * sin(k)) * 2^k * 0.8;
    v = (y * cos(k) - x * sin(k)) * 2^k * 0.8;
    height = height + (sin(u + 1.3 * k + sin(v)) * cos(v - k) + 0.3) / 2^k;
end
height = exp(-(x^2 + 0.7 * y^2) / 4) * (0.62 * height + 0.75) - 0.45;

# Deep water, shallow water, beach, meadow, forest, rock and snow
stops = [0.02 0.12 0.30; 0.10 0.45 0.60; 0.90 0.82 0.60; 0.50 0.64 0.30; 0.22 0.42 0.24; 0.52 0.46 0.42; 1 1 1];
places = [0 0.24 0.27 0.33 0.55 0.75 1] * 255 + 1;
colors = zeros(256, 3);
for k = 1:6
    for i = floor(places(k)):floor(places(k + 1))
        t = (i - places(k)) / (places(k + 1) - places(k));
        colors(i, :) = stops(k, :) + t * (stops(k + 1, :) - stops(k, :));
    end
end

# The outermost vertices lie far away: the sea fills the window.
far = 1 + 4 * (max(abs(x), abs(y)) > 3.999);

f = figure('Name', 'Island', 'Color', stops(1, :), 'Colormap', colors, 'Position', [100 100 1000 680]);
axes('Position', [0 0 1 1], 'Visible', 'off', 'View', [-32 42], 'DataAspectRatio', [1 1 1], 'CLim', [-0.45 0.95],
     'XLim', [-2.3 2.3], 'YLim', [-2.3 2.3], 'ZLim', [0 1]);
surface(far * x, far * y, max(height, 0), height, 'FaceColor', 'interp', 'EdgeColor', 'none', 'FaceLighting', 'phong', 'Clipping', 'off',
        'AmbientStrength', 0.35, 'DiffuseStrength', 0.8, 'SpecularStrength', 0.15);
light('Position', [-1 -0.4 0.6], 'Color', [1 0.93 0.8]);
drawnow

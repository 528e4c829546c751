# The first picture: lines with markers and a text, a logarithmic plot, and a lit surface.
ink = [0.25 0.28 0.35];
set(0, 'DefaultTextColor', ink, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesColor', [0.97 0.975 0.985]);
set(0, 'DefaultLineLineWidth', 1.5, 'DefaultAxesColorOrder', [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45]);
f = figure('Name', 'Zevra', 'Color', 'w', 'Position', [60 60 1060 620]);

# A wave that fades, and where it was measured
axes('Position', [0.06 0.58 0.38 0.35]);
x = 0:0.05:10;
days = 0:0.5:10;
plot(x, exp(-x / 4) * cos(2 * x), days, exp(-days / 4) * cos(2 * days), 'o', 'MarkerFaceColor', [1 0.85 0.6], 'MarkerSize', 7);
text(3.6, 0.7, 'e^{-x/4} cos 2x', 'FontSize', 13);

# Three ways to grow
a = axes('Position', [0.06 0.09 0.38 0.38]);
n = 1:50;
semilogy(n, [n^2; n^3; 2^n]);
set(a, 'YGrid', 'on', 'YLim', [1 1e15]);
text([30 34 37], [3e1 4e5 1e13], {'n^2'; 'n^3'; '2^n'}, 'FontSize', 13);

# A drop has fallen into the water
n = 121;
grid = reshape(0:n * n - 1, n, n);
x = floor(grid / n) / 6 - 10;
y = mod(grid, n) / 6 - 10;
r = sqrt(x^2 + y^2) + 0.01;
axes('Position', [0.48 0.02 0.51 0.96], 'Visible', 'off', 'View', [-35 52], 'ZLim', [-2 4]);
surface(x, y, 6 * sin(1.6 * r) / (1 + r^1.3), 'FaceColor', [0.25 0.6 0.85], 'EdgeColor', 'none',
        'FaceLighting', 'phong', 'AmbientStrength', 0.35, 'SpecularStrength', 0.9, 'SpecularExponent', 25);
light('Position', [-1 0.6 1.2]);

# A lit surface cut by two crossing panes of glass. On a display the figure takes the OpenGL renderer by itself.
n = 121;
grid = reshape(0:n*n-1, n, n);
x = floor(grid / n) / (n - 1) * 6 - 3;
y = mod(grid, n) / (n - 1) * 6 - 3;
z = 2.2 * exp(-(x - 0.6)^2 - (y - 0.7)^2) + 1.3 * exp(-2 * (x + 1.3)^2 - (y + 0.9)^2) - 1.2 * exp(-(x - 1.3)^2 - 2 * (y + 1.5)^2);

ink = [0.35 0.35 0.4];
f = figure('Name', 'Glass', 'Color', [1 1 1], 'Position', [100 100 900 680]);
axes('View', [-32 26], 'XLim', [-3 3], 'YLim', [-3 3], 'ZLim', [-1.5 2.5], 'XGrid', 'on', 'YGrid', 'on', 'ZGrid', 'on',
     'Color', [0.97 0.97 0.98], 'XColor', ink, 'YColor', ink, 'ZColor', ink);
surface(x, y, z, z, 'FaceColor', 'interp', 'EdgeColor', 'none', 'FaceLighting', 'phong', 'AmbientStrength', 0.45,
        'SpecularStrength', 0.4);
light('Position', [-1 -1 1.5]);

# The panes lean against each other, so neither is in front everywhere.
surface([-3 3], [-3 3], [0.2 1.6; 0.2 1.6], 'FaceColor', [0.2 0.55 1], 'FaceAlpha', 0.35, 'EdgeColor', [0.1 0.3 0.7],
        'FaceLighting', 'none', 'LineSmoothing', 'on');
surface([-3 3; -3 3], [0.4 0.4; 0.9 0.9], [-1.5 -1.5; 2.5 2.5], 'FaceColor', [1 0.45 0.2], 'FaceAlpha', 0.35,
        'EdgeColor', [0.7 0.25 0.1], 'FaceLighting', 'none', 'LineSmoothing', 'on');
drawnow

# Contour lines of two hills and a hollow, each in the colour of its level.
x = -3:0.05:3;
n = count(x);
Y = x(1 + mod(reshape(0:n*n-1, n, n), n));
X = transpose(Y);
bump = @(a, b, width) exp(-((X - a) ^ 2 + (Y - b) ^ 2) / width);
Z = bump(-1, 1, 1.5) + 0.7 * bump(1.4, 0.4, 0.8) - 0.8 * bump(0, -1.4, 1.2);

figure('Color', 'w');
a = axes('Color', 'w', 'XColor', 'k', 'YColor', 'k', 'Box', 'on', 'XLim', [-3 3], 'YLim', [-3 3]);
set(get(a, 'Title'), 'String', 'contourc(x, y, Z, 16)', 'Color', 'k');

# Each line is a column of level and length, followed by its points.
c = contourc(x, x, Z, 16);
at = 1;
while at < count(c) / 2
  height = (c(1, at) + 0.8) / 1.9;
  points = at + (1:c(2, at));
  line(c(1, points), c(2, points), 'LineWidth', 1.5, 'Color', [height, 0.6 - abs(height - 0.5), 1 - height]);
  at = points(end) + 1;
end

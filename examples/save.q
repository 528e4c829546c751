# Saves a figure as wave.fig in the current folder; open.q brings it back. A click on the wave makes it thicker.
t = 0:0.05:10;
figure('Name', 'Click the wave', 'Position', [200 200 560 420]);
wave = plot(t, sin(t), 'Color', [0.85 0.3 0.2], 'Tag', 'wave');
set(get(gca, 'Title'), 'String', 'Saved with its callback');

# The function keeps the values of `wave` and `step`. The handle will be that of the new line.
step = 2;
set(wave, 'ButtonDownFcn', @(source, none) set(wave, 'LineWidth', get(wave, 'LineWidth') + step));
print wave.fig

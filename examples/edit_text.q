# Texts that are edited where they stand: click the title, a label or the note, type, and press Escape or click beside
# it. Markup such as \alpha shows as letters while you type.
ink = [0.2 0.22 0.3];
set(0, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultTextColor', ink);
set(0, 'DefaultTextButtonDownFcn', 'set(gcbo, ''Editing'', ''on'')');
figure('Name', 'Edit text', 'Color', 'w', 'Position', [100 100 640 440]);
t = (0:400) / 40;
plot(t, exp(-0.3 * t) * cos(4 * t), 'LineWidth', 1.5, 'Color', [0.1 0.45 0.75]);
set(get(gca, 'Title'), 'String', 'Click this title and type', 'FontSize', 14);
set(get(gca, 'XLabel'), 'String', 'Time');
set(get(gca, 'YLabel'), 'String', 'Amplitude');
text(5, 0.6, {'A note of two lines:', 'e^{-{\alpha}t} cos({\omega}t)'}, 'BackgroundColor', [1 0.97 0.8], 'EdgeColor', [0.7 0.6 0.3], 'Margin', 6);
drawnow

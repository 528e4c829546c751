# One figure in four formats, written to the current folder. Lines stay lines and text stays text, but for the PNG.
t = 0:0.05:10;
figure('Name', 'Printed four times', 'PaperType', 'A4', 'PaperOrientation', 'landscape', 'PaperPosition', [1.8 1.1 8 6]);
set(gcf, 'DefaultAxesColorOrder', [0.1 0.45 0.85; 0.85 0.3 0.2; 0.1 0.6 0.3]);
plot(t, sin(t), t, cos(t), '--', 1:9, sin(1:9), 'o');
set(gca, 'XGrid', 'on', 'YGrid', 'on');
set(get(gca, 'Title'), 'String', 'Two waves, {\it\omega} = 1', 'FontSize', 14);
set(get(gca, 'XLabel'), 'String', 'Time (s)');
set(get(gca, 'YLabel'), 'String', 'Amplitude');

print waves.pdf
print waves.ps
print waves.svg
print waves.png

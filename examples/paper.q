# A figure for a paper: two panels with error bars, a legend and Greek letters, as wide as the page of a journal. It is
# written to the current folder, as PDF and as PNG.
set(0, 'DefaultFigureColor', 'w', 'DefaultAxesXColor', 'k', 'DefaultAxesYColor', 'k', 'DefaultTextColor', 'k');
f = figure('Name', 'For a paper', 'Units', 'centimeters', 'Position', [3 3 17 7.5]);
label = @(part, words) set(get(gca, part), 'String', words);

tau = 0:0.5:6;
signal = exp(-tau / 2) + 0.04 * sin(17 * tau);
sigma = 0.03 + 0.04 * exp(-tau);

subplot(1, 2, 1);
fine = 0:0.05:6;
plot(fine, exp(-fine / 2), 'r', tau, signal, 'bo');
line([tau; tau], [signal - sigma; signal + sigma], 'Color', 'b');
set(gca, 'XLim', [-0.3 6.3], 'YLim', [0 1.2]);
label('Title', '(a) Decay');
label('XLabel', 'Delay \tau ({\mu}s)');
label('YLabel', 'Signal \Sigma / \Sigma_0');
text(0.45, 0.93, {'\color{blue}o  \color{black}measured, \pm\sigma', '\color{red}—  \color{black}e^{-\tau/2}'},
     'Units', 'normalized', 'VerticalAlignment', 'top', 'EdgeColor', 'k', 'Margin', 4);

subplot(1, 2, 2);
semilogy(tau, sigma, 'k--s');
set(gca, 'XLim', [-0.3 6.3], 'YGrid', 'on');
label('Title', '(b) Uncertainty');
label('XLabel', 'Delay \tau ({\mu}s)');
label('YLabel', '\sigma');

set(f, 'PaperPositionMode', 'auto');
place = get(f, 'PaperPosition');
set(f, 'PaperSize', place(3:4));
print paper.pdf
print paper.png

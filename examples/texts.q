# What texts can show: markup as it is written on the left, as it looks on the right, and formulas below.
ink = [0.2 0.22 0.3];
f = figure('Name', 'Texts', 'Position', [60 60 900 620], 'Color', [1 1 1]);
a = axes('Position', [0 0 1 1], 'XLim', [0 90], 'YLim', [0 62], 'Visible', 'off');
set(f, 'DefaultTextColor', ink, 'DefaultTextFontSize', 15);

text(45, 57, 'Texts with \bf markup', 'FontSize', 24, 'HorizontalAlignment', 'center');
samples = {
    'E = mc^2,  x_{n+1} = x_n^2 + c'
    '0 \leq \alpha \leq 2\pi,  \omega \rightarrow \infty'
    '{\bf bold}, {\it italic}, {\sl oblique}'
    '\color{red}warm \color[rgb]{0 0.45 0.8}and cold'
    'e^{-x^2/2\sigma^2} \times 10^{-3} \pm 5^{\circ}C'
};
for i = 1:5
    y = 54 - 5.5 * i;
    text(4, y, samples{i}, 'Interpreter', 'none', 'FontName', 'Courier', 'FontSize', 11, 'Color', [0.45 0.48 0.55]);
    text(54, y, samples{i});
end

set(f, 'DefaultTextInterpreter', 'latex', 'DefaultTextFontSize', 20);
text(4, 16, '$$\int_0^\infty e^{-x^2}\,dx = \frac{\sqrt{\pi}}{2}$$');
text(35, 16, '$$\sum_{k=1}^n k = \frac{n(n+1)}{2}$$', 'BackgroundColor', [0.94 0.96 1], 'EdgeColor', [0.3 0.45 0.8], 'Margin', 8);
text(65, 10, '$$x_{1,2} = \frac{-b \pm \sqrt{b^2 - 4ac}}{2a}$$', 'Rotation', 20);
text(4, 6, {'Several lines', 'stand below one another'}, 'Interpreter', 'none', 'FontSize', 13, 'FontAngle', 'italic');
drawnow

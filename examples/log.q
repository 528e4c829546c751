# Logarithmic axes: where powers become straight lines, and the very small stands beside the very large.
ink = [0.3 0.33 0.4];
set(0, 'DefaultFigureColor', 'w', 'DefaultAxesColor', [0.965 0.97 0.985], 'DefaultTextColor', ink, 'DefaultLineLineWidth', 1.5);
set(0, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesXGrid', 'on', 'DefaultAxesYGrid', 'on');
set(0, 'DefaultAxesColorOrder', [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45; 0.85 0.2 0.4]);
label = @(axes, x, y) set([get(axes, 'XLabel') get(axes, 'YLabel')], {'String'}, {x; y});
f = figure('Name', 'Logarithmic scales', 'Position', [60 60 960 740]);

# Each planet's year against its distance from the sun: a line with the slope 3/2.
distance = [0.387 0.723 1 1.524 5.203 9.537 19.19 30.07];
year = [0.241 0.615 1 1.881 11.86 29.45 84.02 164.8];
a = subplot(2, 2, 1);
loglog([0.2 60], [0.2 60]^1.5, distance, year, 'o', 'MarkerFaceColor', [1 0.85 0.6], 'MarkerSize', 8);
names = {'Mercury' 'Venus' 'Earth' 'Mars' 'Jupiter' 'Saturn' 'Uranus' 'Neptune'};
for k = 1:8
    text(distance(k) * 1.25, year(k) * 0.8, names{k}, 'FontSize', 8);
end
label(a, 'Distance (Earth = 1)', 'Year (Earth = 1)');

# An oscillator that is pushed faster and faster, with four strengths of damping.
w = 10^(-1:0.005:1);
for k = 1:4
    damping = 0.4^k;
    gain(k, 1:401) = 1 / sqrt((1 - w^2)^2 + (2 * damping * w)^2);
    lag(k, 1:401) = -atan2(2 * damping * w, 1 - w^2) * 180 / pi;
end
a = subplot(2, 2, 2);
loglog(w, gain);
label(a, 'Frequency', 'Gain');
a = subplot(2, 2, 4);
semilogx(w, lag);
label(a, 'Frequency', 'Lag in degrees');

# Half of it is gone after one day, or after two, or four.
a = subplot(2, 2, 3);
t = 0:20;
semilogy(t, [0.5^t; 0.5^(t / 2); 0.5^(t / 4)], 'o-');
label(a, 'Days', 'What is left');

set(get(f, 'Children'), 'XMinorGrid', 'off', 'YMinorGrid', 'off');

# Containers: a weighted grid of plots above a flow of panels, one for each kind of border. Resize the window, and
# everything follows.
ink = [0.3 0.33 0.4];
paper = [0.86 0.87 0.9];
set(0, 'DefaultAxesXColor', ink, 'DefaultAxesYColor', ink, 'DefaultAxesBox', 'on', 'DefaultLineLineWidth', 1.5);
set(0, 'DefaultUipanelBackgroundColor', paper, 'DefaultUipanelShadowColor', ink, 'DefaultTextColor', ink);
f = figure('Name', 'Layout', 'Position', [60 60 960 680]);
page = uiflowcontainer(f, 'FlowDirection', 'topdown', 'Margin', 6, 'BackgroundColor', paper);

# The oldest child takes the top left cell.
cells = uigridcontainer(page, 'GridSize', [2 2], 'HorizontalWeight', [2 1], 'VerticalWeight', [3 2], 'Margin', 6, 'BackgroundColor', paper);
t = (0:400) / 400;
turn = 2 * pi * t;
plots = {
    'Beats',  t,                 sin(20 * turn) * cos(2 * turn)
    'Knot',   sin(3 * turn),     sin(4 * turn)
    'Decay',  t,                 exp(-4 * t) * cos(8 * turn)
    'Spiral', t * cos(5 * turn), t * sin(5 * turn)
};
colors = [0.1 0.45 0.75; 0.95 0.45 0.15; 0.15 0.62 0.45; 0.6 0.3 0.7];
for k = 1:4
    a = axes('Parent', uipanel(cells, 'Title', plots{k, 1}));
    line('Parent', a, 'XData', plots{k, 2}, 'YData', plots{k, 3}, 'Color', colors(k, :));
end

# This row keeps its height, and the grid gets the rest.
strip = uiflowcontainer(page, 'FlowDirection', 'lefttoright', 'Margin', 6, 'BackgroundColor', paper);
set(strip, 'HeightLimits', [90 90]);
borders = {'none', 'etchedin', 'etchedout', 'beveledin', 'beveledout', 'line'};
for k = 1:6
    p = uipanel(strip, 'BorderType', borders{k}, 'BorderWidth', 3);
    a = axes('Parent', p, 'Position', [0 0 1 1], 'Visible', 'off');
    text(0.5, 0.5, borders{k}, 'Parent', a, 'HorizontalAlignment', 'center');
end
drawnow

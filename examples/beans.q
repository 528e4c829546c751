# Two Swing components steer a surface: a JSlider sets the number of ripples, a JSpinner the fineness of the mesh.
# get and set reach the properties and events of any Java object. This needs Java.
feature('JavaFrames', 1);
grey = get(0, 'FactoryUicontrolBackgroundColor');
f = figure('Name', 'Beans', 'Position', [80 80 760 600], 'Color', 'w', 'MenuBar', 'none');
blend = reshape(0:127, 128, 1) / 127;
set(f, 'Colormap', [0.08 + 0.92 * blend^1.5, 0.25 + 0.6 * blend, 0.6 - 0.15 * blend]);
axes('Units', 'pixels', 'Position', [20 80 720 520], 'Visible', 'off', 'View', [-35 48], 'CLim', [-0.6 1],
     'XLim', [-1 1], 'YLim', [-1 1], 'ZLim', [-0.7 1]);
pond = surface(zeros(2), 'EdgeColor', [0.15 0.2 0.3], 'FaceColor', 'interp');

ripples = jnew('javax.swing.JSlider', 0, 40, 20);
set(ripples, 'MajorTickSpacing', 10, 'MinorTickSpacing', 2, 'PaintTicks', 'on', 'PaintLabels', 'on', 'Background', grey);
mesh = jnew('javax.swing.JSpinner', jnew('javax.swing.SpinnerNumberModel', 61, 11, 121, 10));

bar = uipanel('Units', 'pixels', 'Position', [1 1 760 76], 'BorderType', 'none', 'BackgroundColor', grey);
uicontrol(bar, 'Style', 'text', 'String', 'Ripples', 'Position', [15 32 70 22]);
set(jplace(ripples, bar), 'Units', 'pixels', 'Position', [90 10 440 54]);
uicontrol(bar, 'Style', 'text', 'String', 'Mesh', 'Position', [580 32 60 22]);
set(jplace(mesh, bar), 'Units', 'pixels', 'Position', [645 32 80 26]);

update = 'n = get(mesh, ''Value''); places = reshape(0:n*n-1, n, n);';
update = [update 'x = floor(places / n) / (n - 1) * 2 - 1; y = mod(places, n) / (n - 1) * 2 - 1; r = sqrt(x^2 + y^2);'];
update = [update 'z = cos(get(ripples, ''Value'') * 0.6 * r) * exp(-2 * r);'];
update = [update 'set(pond, ''XData'', x, ''YData'', y, ''ZData'', z, ''CData'', z);'];
set(ripples, 'StateChangedCallback', update);
set(mesh, 'StateChangedCallback', update);

set(ripples, 'Value', 22);
drawnow

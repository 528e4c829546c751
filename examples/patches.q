# Patches: a lit solid made from a table of vertices, and concave polygons with blended colours.
figure('Name', 'Patches', 'Color', [0.08 0.09 0.13], 'Position', [100 100 1000 520]);

# A tube around a trefoil knot. Vertex k lies on ring floor(k / sides); each face joins two rings.
rings = 240;
sides = 24;
k = transpose(0:rings*sides-1);
ring = floor(k / sides);
side = mod(k, sides);
t = ring / rings * 2 * pi;
s = side / sides * 2 * pi;
radius = 2.4 + 0.8 * cos(3 * t) + 0.45 * cos(s);
vertices = [(radius * cos(2 * t)) (radius * sin(2 * t)) (0.7 * sin(3 * t) + 0.45 * sin(s))];
here = ring * sides + 1;
next = mod(ring + 1, rings) * sides + 1;
beside = mod(side + 1, sides);
faces = [(here + side) (next + side) (next + beside) (here + beside)];
colors = 0.6 + 0.4 * [cos(t) cos(t + 2.1) cos(t + 4.2)];

axes('Position', [0 0 0.55 1], 'Visible', 'off', 'View', [20 62], 'DataAspectRatio', [1 1 1]);
patch('Vertices', vertices, 'Faces', faces, 'FaceVertexCData', colors, 'FaceColor', 'interp', 'EdgeColor', 'none',
      'FaceLighting', 'phong', 'SpecularStrength', 0.5);
light('Position', [-1 -1 2]);

# Four stars, one in each column. Their tips and their inner corners take different rows of the colormap.
corner = transpose(0:13);
isTip = mod(corner, 2);
x = zeros(14, 4);
y = x;
shade = x;
for n = 1:4
    reach = 0.25 + 0.08 * n + isTip * (0.75 - 0.08 * n);
    x(:, n) = 2.2 * mod(n - 1, 2) + reach * sin(corner * pi / 7 + n);
    y(:, n) = 2.2 * floor((n - 1) / 2) + reach * cos(corner * pi / 7 + n);
    shade(:, n) = n + 1.5 * isTip;
end
axes('Position', [0.55 0.05 0.42 0.9], 'Visible', 'off', 'DataAspectRatio', [1 1 1], 'NextPlot', 'add');
fillpoly(x, y, shade, 'EdgeColor', [1 1 1]);
drawnow

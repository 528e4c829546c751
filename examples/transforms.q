# A moving arm. Each segment is drawn once, lying along x, inside a transform that hangs at the end of the one before.
figure('Name', 'Arm', 'Position', [100 100 700 520]);
parent = axes('XLim', [-5 9], 'YLim', [-1 9], 'DataAspectRatio', [1 1 1], 'Box', 'on');
rectangle('Position', [-1.5 -1 3 1], 'Curvature', 0.4, 'FaceColor', [0.4 0.4 0.45]);

joint = @(x, angle) [cos(angle) -sin(angle) 0 x; sin(angle) cos(angle) 0 0; 0 0 1 0; 0 0 0 1];
lengths = [0 3.5 2.8 2 1.2];
joints = zeros(1, 4);
round = (0:23) * pi / 12;
for k = 1:4
    parent = qvtransform('Parent', parent);
    joints(k) = parent;
    w = 0.55 - 0.1 * k;
    patch([0 1 1 0] * lengths(k + 1), [-1 -0.7 0.7 1] * w, [1, 0.3 + 0.15 * k, 0.15], 'Parent', parent);
    patch(1.2 * w * cos(round), 1.2 * w * sin(round), [0.3 0.55 0.8], 'Parent', parent);
end
line(lengths(5) + [0.6 0.3 0 0.3 0.6], [0.25 0.4 0 -0.4 -0.25], 'Color', 'w', 'LineWidth', 3, 'Parent', parent);

for t = 0:0.04:2 * pi
    angles = [1.5 + 0.5 * sin(t), -0.7 + 0.5 * sin(2 * t), -0.6 + 0.6 * sin(t), 0.5 * cos(3 * t)];
    for k = 1:4
        set(joints(k), 'Matrix', joint(lengths(k), angles(k)))
    end
    drawnow
    pause(0.02)
end

# A surface is turned and captured frame by frame; then the frames are played forward and back.
x = -3:0.2:3;
n = count(x);
Y = x(1 + mod(reshape(0:n*n-1, n, n), n));
X = transpose(Y);
f = figure('Position', [200 200 420 360]);
a = axes('Visible', 'off', 'View', [20 35], 'CameraViewAngle', 5.77, 'PlotBoxAspectRatio', [2 2 1]);
surface(X, Y, X * exp(-(X ^ 2 + Y ^ 2) / 2));

frames = getframe(f);
for k = 2:24
  set(a, 'View', [15 + 5 * k, 35]);
  frames(k) = getframe(f);
end
movie(f, frames, -1, 30)

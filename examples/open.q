# Opens the figure that save.q wrote. Its callback still works: the first click on the wave is made here.
f = openfigure('wave.fig');
drawnow
post(f, 'click', [74 218]);
drawnow

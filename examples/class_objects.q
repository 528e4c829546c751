# The root, figures and user-interface objects also exist as class objects. This walks a figure by those wrappers.
f = figure('Name', 'Wrappers');
p = uipanel('Parent', f, 'Title', 'Settings', 'Tag', 'panel');
uicontrol('Parent', p, 'Style', 'checkbox', 'String', 'Grid', 'Tag', 'grid');
uicontrol('Parent', p, 'Style', 'slider', 'Tag', 'speed', 'Position', [20 60 120 20]);
uimenu(uimenu(f, 'Label', 'View', 'Tag', 'view'), 'Label', 'Zoom', 'Tag', 'zoom');

# With this switch a wrapper converts to its handle.
feature('UseQV2', 1);
w = feature('QVtoVZO', f);
set(w, 'Tag', 'top');

depth = 0;
while depth >= 0
  show(sprintf('%s%s "%s"', char(32 * ones(1, 2 * depth)), get(w, 'Type'), get(w, 'Tag')))
  next = feature('QVVZODown', double(w));
  depth = depth + 1;
  # Without a child, go on to the right, from as far up as it takes.
  while count(next) == 0 && depth >= 0
    depth = depth - 1;
    if depth > 0
      next = feature('QVVZORight', double(w));
      w = get(w, 'Parent');
    else
      depth = -1;
    end
  end
  w = next;
end
feature('UseQV2', 0);

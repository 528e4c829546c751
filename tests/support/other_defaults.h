// Statements that give the root another default for each property, but for callbacks, for the window of a figure, and
// for the font of controls, which is the measure of the unit of characters.
#pragma once

inline constexpr const char* otherDefaults = R"(
for factory = transpose(fields(get(0, 'Factory')))
  name = factory{1}; name = ['Default' name(8:end)];
  stays = count(name) > 20 && same(name(1:20), 'DefaultUicontrolFont');
  for ending = {'Fcn' 'Callback' 'FigureVisible' 'FigureMenuBar' 'FigureToolBar' 'XVisual' 'XVisualMode'}
    stays = stays || count(name) > count(ending{1}) && same(name(end - count(ending{1}) + 1:end), ending{1});
  end
  try
    value = get(0, factory{1}); words = set(0, name);
    if count(words) > 1
      value = words{1 + same(words{1}, value)};
    elseif same(class(value), 'char')
      value = [value 'x'];
    elseif same(class(value), 'double')
      value = value / 2 + 0.25;
    end
    if !stays, set(0, name, value), end
  catch refused
  end
end
check(count(fields(get(0, 'Default'))) > 500)
)";

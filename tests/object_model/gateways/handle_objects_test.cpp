// Handle objects in place of numbers: whatever a script does with the one, it can do with the other.
#include "tests/support/test_host.h"

namespace {

struct HandleObjectScripts : testing::Test {
    ~HandleObjectScripts() override { it.run("feature('DoubleHandles', 1); delete(findobj('Type', 'figure'))"); }
    TestHost& it = host();
};

}  // namespace

// Sets every property to odd values on two like objects, through a number and through a handle object. Prints where the
// errors or the values then differ.
TEST_F(HandleObjectScripts, SetAndGetWhatNumbersDo) {
    EXPECT_EQ(it.printed(R"(
makers = {@(f) f, @(f) gca, @(f) line, @(f) plot(1:3), @(f) text(0, 0, 'a'), @(f) patch([0 1 1], [0 0 1], 'r')};
makers = [makers, {@(f) surface, @(f) image, @(f) rectangle, @(f) light, @(f) qvgroup, @(f) qvtransform}];
makers = [makers, {@(f) uicontrol(f), @(f) uitable('Parent', f), @(f) uipanel(f), @(f) uigridcontainer(f)}];
makers = [makers, {@(f) uicontrol(uiflowcontainer(f)), @(f) uimenu(f), @(f) uipushtool(uitoolbar(f))}];
values = {[], 'x', {1}, -5, NaN, [3 2 1], [NaN 1 1 1], ones(2, 3), uint8(ones(2, 2, 2)), 'on', 'default', {'a'; 'b'}};
known = @(x) x(!isnan(x));
alike = @(x, y) same(x, y) || (same(class(x), 'double') && same(size(x), size(y)) && same(known(x), known(y)));
for make = makers
  f = [figure('Position', [10 10 200 150]), figure('Position', [10 10 200 150])];
  figure(f(1)); n = make{1}(f(1));
  figure(f(2)); feature('DoubleHandles', 0); o = make{1}(f(2));
  drawnow
  for name = transpose(fields(set(n)))
    isCallback = count(name{1}) > 3 && same(name{1}(end-2:end), 'Fcn');
    for value = values(1:count(values) * !isCallback)
      errors = {'', ''};
      try, set(n, name{1}, value{1}), catch e, errors{1} = [e.identifier ' ' e.message]; end
      try, set(o, name{1}, value{1}), catch e, errors{2} = [e.identifier ' ' e.message]; end
      x = get(n, name{1}); y = get(o, name{1});
      if !same(errors{1}, errors{2}) || !(alike(x, y) || same(class(y), 'handle.handle'))
        show([get(n, 'Type') ' ' name{1}]), show(value{1}), show(errors), show({x, y})
      end
    end
  end
  feature('DoubleHandles', 1); delete(f)
end
)"),
              "");
}

TEST_F(HandleObjectScripts, AreTakenByOtherCommands) {
    it.run("feature('DoubleHandles', 0); f = figure('Position', [10 10 60 40]); a = axes; movie(f, getframe(f))");
    EXPECT_EQ(it.errorOf("setappdata([f a], 'x', 1)"), it.errorOf("setappdata(double([f a]), 'x', 1)"));
    EXPECT_EQ(it.value("get(struct2handle(handle2struct([a; a]), [f; f]), 'Type')"), "{'axes'; 'axes'}");
}

#!/usr/bin/env bash
# Installs into a scratch folder and moves that. There the program has to run, and examples/embed, built by either of
# the two ways, has to draw the same picture as the program does. The C++ blocks of docs/embedding.md have to build and
# run there too. Usage: install_test.sh SOURCE_FOLDER BUILD_FOLDER
set -eux
source=$1 build=$2
unset DISPLAY
cd "$(mktemp -d)"
trap 'rm -rf "$PWD"' EXIT
cmake --install "$build" --prefix "$PWD/first" >/dev/null
mv first prefix
cp -r "$source/examples/embed" .

# An empty entry would load libraries from the current folder.
for file in "$build"/{zevra,*.so} prefix/bin/zevra prefix/lib/zevra/*.so; do
  test -z "$(readelf -d "$file" | grep -E 'R(UN)?PATH.*(\[:|::|:\]|\[\])')"
done
ldd prefix/bin/zevra | grep -q "$PWD/prefix/.*libzkqv"
test -f "$(prefix/bin/zevra --help | tail -n 1)/scripts.md"
test -f prefix/lib/zevra/data/FigureToolBar.fig
grep -oh '](\.\./[^)#]*' prefix/lib/zevra/docs/*.md | cut -c3- | while read -r link; do test -e "prefix/lib/zevra/docs/$link"; done
prefix/bin/zevra -e "x = (0:99) / 10; line(x, sin(x), 'Color', 'r', 'LineWidth', 3); savepng(gcf, 'script.png'), print script.pdf
  p = pixels(gcf); red = p(:, :, 1) > p(:, :, 2); if sum(red(:)) < 1000, error('no red line'); end"

cmake -S embed -B embed-build -G Ninja -DCMAKE_PREFIX_PATH="$PWD/prefix" >/dev/null
cmake --build embed-build
test -z "$(embed-build/embed cmake 2>&1)"  # no warning
cmp script.png cmake.png
cmp <(pdftoppm script.pdf) <(pdftoppm cmake.pdf)

read -ra flags < <(PKG_CONFIG_PATH="$PWD/prefix/lib/pkgconfig" pkg-config --cflags --libs zevra)
(cd prefix/include/zevra && printf '#include "%s"\n' include/*.h) >every_header.cpp
c++ -std=c++20 embed/main.cpp every_header.cpp "${flags[@]}" -o embedded
./embedded pkg-config
cmp script.png pkg-config.png
# The toolkit, named first, is loaded before Motif.
c++ -std=c++20 embed/main.cpp "${flags[@]}" -Wl,--no-as-needed -lXt -o with-toolkit
xvfb-run -a ./with-toolkit toolkit
cmp script.png toolkit.png
# Java's threads are still running when the program's global objects are destroyed.
xvfb-run -a ./embedded frames frames
cmp script.png frames.png
grep -qx ended toolkit.log
grep -qx ended frames.log

awk '/^```/ { inside = $0 == "```cpp"; next } inside' "$source/docs/embedding.md" >page.cpp
[[ $(c++ -dumpversion) != 12* ]] || flags+=(-Werror)  # newer compilers have new warnings
c++ -std=c++20 -Wall -Wextra page.cpp "${flags[@]}" -o page
./page | diff - <(awk '/^```/ { inside = $0 == "```text"; next } inside' "$source/docs/embedding.md")
# A hidden figure gives the same picture.
mv figure.png shown.png
sed -i 's/dqMakeText("Embedded")/&, dqMakeText("Visible"), dqMakeText("off")/' page.cpp
grep -q '"Visible"' page.cpp
c++ -std=c++20 page.cpp "${flags[@]}" -o hidden-page
./hidden-page >/dev/null
cmp shown.png figure.png

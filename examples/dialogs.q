# Buttons that open the dialogs: for a colour, a font, a file to print to, a saved figure and a folder.
f = figure('Name', 'Dialogs', 'Color', 'w');
a = axes('Position', [0.1 0.22 0.85 0.68], 'Color', 'w', 'XColor', 'k', 'YColor', 'k');
x = 0:0.1:10;
curve = line(x, sin(x), 'Color', [0.1 0.4 0.8], 'LineWidth', 3);
heading = get(a, 'Title');
set(heading, 'String', 'Choose my font', 'Color', 'k');

button = @(place, label, command) uicontrol(f, 'Position', [20 + 106 * place, 20, 100, 28], 'String', label, 'Callback', command);
button(0, 'Colour...', 'uisetcolor(curve, ''Colour of the line'');');
button(1, 'Font...', 'uisetfont(heading, ''Font of the title'');');
button(2, 'Print...', '[name, folder] = uisavefile(''sine.pdf''); if name, print([folder name]); end');
button(3, 'Open...', '[name, folder] = uiopenfile(''*.fig''); if name, openfigure([folder name]); end');
button(4, 'Folder...', 'folder = uichoosedir; if folder, set(f, ''Name'', folder); end');

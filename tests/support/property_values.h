// One value for each settable property, which differs from the factory value and can be seen where the property shows.
// Tests that visit every property of every class share this table: a new property needs a line here, unless it takes
// words, a colour or a callback.
#pragma once

#include <string>
#include <string_view>

struct ListedValue {
    std::string_view property;  // a name, a class and a name, or after a star the end of many names
    const char* value;          // an expression
};

// The first line that fits is used.
inline constexpr ListedValue propertyValues[] = {
    // Some classes take other values than the rest.
    {"figure.Position", "[40 30 310 210]"},
    {"light.Position", "[-1 2 3]"},
    {"rectangle.Position", "[1 2 5 3]"},
    {"text.Position", "[3 5 0]"},
    {"uicontextmenu.Position", "[20 30]"},
    {"uimenu.Position", "1"},
    {"uicontrol.String", "'Stop'"},
    {"uitable.BackgroundColor", "[0.2 0.4 0.6; 1 1 0]"},
    {"image.CData", "reshape(mod(1:48, 7) / 7, 4, 4, 3)"},
    {"patch.CData", "[9; 20; 40]"},
    {"patch.XData", "[1; 7; 3]"},
    {"patch.YData", "[1; 3; 8]"},
    {"patch.ZData", "[0.2; 0.4; 0.1]"},
    {"surface.AlphaData", "[0.2 0.4; 0.6 0.8]"},
    {"surface.CData", "[9 20; 40 60]"},
    {"surface.XData", "[1 7]"},
    {"surface.YData", "[1 8]"},
    {"surface.ZData", "[0.2 0.4; 0.1 0.3]"},
    {"surface.VertexNormals", "reshape(1:12, 2, 2, 3)"},
    {"image.XData", "[2 7]"},
    {"image.YData", "[1 6]"},
    {"line.ZData", "[0.1 0.2 0.3]"},

    {"Accelerator", "'K'"},
    {"ALim", "[0 5]"},
    {"Alphamap", "(1:64) / 70"},
    {"AlphaData", "0.5"},
    {"AmbientStrength", "0.9"},
    {"ApplicationData", "struct('note', 5)"},
    {"BorderWidth", "4"},
    {"CameraPosition", "[3 -20 7]"},
    {"CameraTarget", "[4 4 0]"},
    {"CameraUpVector", "[1 2 3]"},
    {"CameraViewAngle", "12"},
    {"CLim", "[-10 90]"},
    {"CData", "reshape(mod(1:768, 5) / 5, 16, 16, 3)"},
    {"Colormap", "[1 0 0; 0 1 0; 0 0 1; 1 1 0; 0 1 1]"},
    {"ColorOrder", "[0 0.5 0; 1 0 0.5]"},
    {"ColumnEditable", "[true false]"},
    {"ColumnFormat", "{'char' 'numeric'}"},
    {"ColumnName", "{'one' 'two'}"},
    {"ColumnWidth", "{40 70}"},
    {"CurrentCharacter", "'q'"},
    {"CurrentPoint", "[5 6]"},
    {"Curvature", "[0.3 0.6]"},
    {"Data", "[5 6; 7 8]"},
    {"DataAspectRatio", "[1 3 1]"},
    {"DiffuseStrength", "0.2"},
    {"DisplayName", "'shown'"},
    {"FaceVertexAlphaData", "[0.1; 0.5; 0.9]"},
    {"FaceVertexCData", "[0 0 1; 0 1 0; 1 0 0]"},
    {"Faces", "[3 1 2]"},
    {"FileName", "'kept.fig'"},
    {"FontName", "'Courier'"},
    {"FontSize", "17"},
    {"GridSize", "[2 1]"},
    {"HorizontalWeight", "[3 1]"},
    {"uimenu.Label", "'Leave'"},
    {"LineStyleOrder", "'-|:'"},
    {"LineWidth", "4"},
    {"ListboxTop", "1"},
    {"LooseInset", "[0.2 0.1 0.1 0.2]"},
    {"Margin", "11"},
    {"MarkerSize", "15"},
    {"Matrix", "[1.5 0 0 1; 0 2 0 1; 0 0 1 0; 0 0 0 1]"},
    {"Max", "3"},
    {"Min", "-2"},
    {"MinColormap", "32"},
    {"Name", "'named'"},
    {"OuterPosition", "[0.1 0.2 0.7 0.6]"},
    {"PaperPosition", "[1 2 4 3]"},
    {"PaperSize", "[7 9]"},
    {"PlotBoxAspectRatio", "[2 1 1]"},
    {"PointerShapeCData", "1 + mod(reshape(1:256, 16, 16), 2)"},
    {"PointerShapeHotSpot", "[3 4]"},
    {"Position", "[0.2 0.3 0.5 0.4]"},
    {"Rotation", "35"},
    {"RowName", "{'a' 'b'}"},
    {"SliderStep", "[0.1 0.3]"},
    {"SpecularColorReflectance", "0.3"},
    {"SpecularExponent", "3"},
    {"SpecularStrength", "0.2"},
    {"String", "'Other'"},
    {"Tag", "'tagged'"},
    {"TickLength", "[0.06 0.08]"},
    {"uipanel.Title", "'Titled'"},
    {"TooltipString", "'hint'"},
    {"UserData", "{1 'two'}"},
    {"Value", "1"},
    {"VertexNormals", "[0 0 1; 0 1 1; 1 0 1]"},
    {"VerticalWeight", "[3 1]"},
    {"Vertices", "[1 1; 8 2; 3 7]"},
    {"View", "[30 40]"},
    {"XData", "[1 4 8]"},
    {"YData", "[2 8 3]"},
    {"XDataJitter", "2"},
    {"XDisplay", "':0'"},
    {"XLim", "[1 9]"},
    {"YLim", "[1 9]"},
    {"ZLim", "[-2 3]"},
    {"XTick", "[2 3 7]"},
    {"YTick", "[2 3 7]"},
    {"ZTick", "[0 0.5]"},
    {"*TickLabel", "{'a' 'b' 'c'}"},
    {"*DataSource", "'source'"},
    {"*Color", "[0.2 0.4 0.6]"},
    {"*Alpha", "0.4"},
    {"*Callback", "'done = 1;'"},
    {"*Fcn", "'done = 1;'"},
};

// Returns null for a property without a line.
inline const char* valueFor(const std::string& ofClass, const std::string& property) {
    for (const auto& [name, value] : propertyValues)
        if (name == ofClass + "." + property || name == property ||
            (name[0] == '*' && property.ends_with(name.substr(1))))
            return value;
    return nullptr;
}

#pragma once

#include <string_view>

// What tabs and section buttons have in common: three states, each with an object and a colour of the text style.
enum class TabLook { Selected, Unselected, Disabled };

constexpr TabLook TabLookOf(bool selectable, bool selected) {
    return !selectable ? TabLook::Disabled : selected ? TabLook::Selected : TabLook::Unselected;
}

constexpr std::string_view ColorNameOf(TabLook look) {
    constexpr std::string_view c_names[] = {"SnapButton_Selected", "SnapButton_Unselected", "SnapButton_Disabled"};
    return c_names[static_cast<int>(look)];
}

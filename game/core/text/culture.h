#pragma once

#include <string_view>

namespace QM {

// How numbers and dates are shown in one language and country. Whatever is stored or sent uses Culture::Invariant().
struct Culture {
    std::string_view name;         // as in "pt-BR"; the invariant one has none
    std::string_view displayName;  // as in "Portuguese (Brazil)"
    std::string_view decimalPoint;
    std::string_view groupSeparator;
    std::string_view shortDate;  // {0} day, {1} month, {2} year

    static const Culture& Invariant();
    static const Culture* Find(std::string_view name);  // null when unknown

    // What is shown to the player uses this one. Invariant until a language is chosen.
    static const Culture& Current();
    static void SetCurrent(const Culture& culture);
};

}  // namespace QM

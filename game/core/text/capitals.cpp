#include "game/core/text/capitals.h"

#include <cwctype>

#include "game/core/text/unicode.h"

namespace QM {

std::string InCapitals(std::string_view text) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string capitals;
    capitals.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) {
        const auto letter = static_cast<wint_t>(NextCharacter(text, position));
        AppendCharacter(capitals, static_cast<char32_t>(towupper_l(letter, unicode)));
    }
    return capitals;
}

}  // namespace QM

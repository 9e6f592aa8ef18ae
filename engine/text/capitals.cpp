#include "engine/text/capitals.h"

#include <locale.h>
#include <wctype.h>

namespace engine {

namespace {

locale_t UnicodeLetters() {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return unicode;
}

}  // namespace

char32_t CapitalOf(char32_t letter) {
    if (letter == U'ß') return U'ẞ';  // the C library knows none for it
    return static_cast<char32_t>(towupper_l(static_cast<wint_t>(letter), UnicodeLetters()));
}

char32_t SmallOf(char32_t letter) {
    return static_cast<char32_t>(towlower_l(static_cast<wint_t>(letter), UnicodeLetters()));
}

}  // namespace engine

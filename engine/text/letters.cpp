#include "engine/text/letters.h"

#include <unicode/uchar.h>

namespace engine {

bool IsLetterOrDigit(char32_t character) {
    return u_isalnum(static_cast<UChar32>(character));
}

}  // namespace engine

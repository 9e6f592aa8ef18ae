/*
 * Decodes one character at a time and appends its capital; NextCharacter moves the position on, so
 * the loop needs no step.
 */
#include "game/core/text/capitals.h"

#include "engine/text/capitals.h"
#include "game/core/text/unicode.h"

namespace QM {

std::string InCapitals(std::string_view text) {
    std::string capitals;
    capitals.reserve(text.size());
    for (std::size_t position = 0; position < text.size();)
        AppendCharacter(capitals, engine::CapitalOf(NextCharacter(text, position)));
    return capitals;
}

}  // namespace QM

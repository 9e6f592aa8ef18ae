#include "game/ui/text/wording.h"

#include "engine/text/markup.h"
#include "game/core/text/text.h"

Wording::Wording(const Words& words) : m_label(engine::EscapeMarkup(words.written)) {}

std::string Wording::TextOf(std::string_view strID) {
    return QM::Text::GetIfNotNullOrEmpty(strID);
}

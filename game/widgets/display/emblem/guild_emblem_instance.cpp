#include "game/widgets/display/emblem/guild_emblem_instance.h"

// There is nothing to draw yet, so it only keeps the code.

void GuildEmblemInstance::Randomize() {
    m_code.clear();
}

void GuildEmblemInstance::DecodeFromString(const std::string& emblemDef) {
    m_code = emblemDef;
}

std::string GuildEmblemInstance::EncodeToString() const {
    return m_code;
}

bool GuildEmblemInstance::IsEmpty() const {
    return m_code.empty();
}

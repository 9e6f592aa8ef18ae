#pragma once

#include <string>
#include <utility>

#include "engine/objects/component.h"

// A guild's emblem. It keeps the code; until guilds have emblems of their own, its template shows the same for all.
class GuildEmblemDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildEmblemDisplay>& type) {
        type.Class<engine::Component>("GuildEmblemDisplay");
    }

    const std::string& EmblemConfig() const { return m_emblemConfig; }
    void SetEmblemConfig(std::string code) { m_emblemConfig = std::move(code); }

private:
    std::string m_emblemConfig;
};

#pragma once

#include <string>

#include "engine/objects/component.h"
#include "game/widgets/display/emblem/guild_emblem_instance.h"

// Draws a guild's emblem, or the plain shield of who has none. Until there are emblems, its template shows the same for
// all.
class GuildEmblemDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildEmblemDisplay>& type) {
        type.Class<engine::Component>("GuildEmblemDisplay");
        type.Member("EmblemConfig", &GuildEmblemDisplay::EmblemConfig, &GuildEmblemDisplay::SetEmblemConfig);
    }

    void Refresh(const GuildEmblemInstance& emblem) { m_emblemInstance = emblem; }

    // The same by its code, as guilds' profiles and bindings have it.
    std::string EmblemConfig() const { return m_emblemInstance.EncodeToString(); }
    void SetEmblemConfig(const std::string& code) { Refresh(GuildEmblemInstance(code)); }

private:
    GuildEmblemInstance m_emblemInstance{""};
};

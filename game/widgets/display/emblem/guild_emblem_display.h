#pragma once

#include <optional>
#include <string>

#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "game/widgets/display/emblem/guild_emblem_instance.h"

// Draws a guild's emblem, or the plain shield of who has none.
class GuildEmblemDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildEmblemDisplay>& type);

    void Refresh(const GuildEmblemInstance& emblem);

    // The same by its code, as guilds' profiles and bindings have it.
    std::string EmblemConfig() const { return m_emblemInstance ? m_emblemInstance->EncodeToString() : std::string(); }
    void SetEmblemConfig(const std::string& code) { Refresh(GuildEmblemInstance(code)); }

    void OnUpdate() override;

private:
    void ShowParts(bool hasEmblem) const;
    void UpdateSheen(float seconds);

    engine::Ref<engine::RawImage> m_shield;
    engine::Ref<engine::Image> m_sigil;
    engine::Ref<engine::RawImage> m_glow;  // lists have none
    engine::Ref<engine::RawImage> m_guildlessShield;
    engine::Ref<engine::Material> m_shieldMaterial, m_sigilMaterial, m_glowMaterial;
    bool m_enableSheen = false;
    bool m_testMode = false;  // another emblem each second

    std::optional<GuildEmblemInstance> m_emblemInstance;
    // Of the images, which own them. None before the first emblem.
    engine::Material* m_shieldMaterialInstance = nullptr;
    engine::Material* m_sigilMaterialInstance = nullptr;
    engine::Material* m_glowMaterialInstance = nullptr;
    engine::Ref<engine::Material> m_shieldMaterialSrc;
    float m_sheenTimer = 0;
    float m_glowTimer = 0;
    float m_testModeTimer = 0;
};

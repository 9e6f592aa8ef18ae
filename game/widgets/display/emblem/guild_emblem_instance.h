#pragma once

#include <string>

#include "game/widgets/display/emblem/guild_emblem_data.h"

// One emblem: a shield with its pattern, sigil and hues, which a text such as "V1:020A00101F00" holds.
class GuildEmblemInstance {
public:
    GuildEmblemInstance() { Randomize(); }
    explicit GuildEmblemInstance(const std::string& emblemDef) { DecodeFromString(emblemDef); }

    void Randomize();
    void DecodeFromString(const std::string& emblemDef);  // anything but a code reads as empty
    std::string EncodeToString() const;                   // hues become one of 32 levels

    bool IsEmpty() const { return m_isEmpty; }       // of a player without a guild
    float ShieldHue() const { return m_shieldHue; }  // hues go from 0 to 1
    float TrimHue() const { return m_trimHue; }      // also the sigil's and the glow's
    GuildEmblemData::SpecialFX SpecialFX() const { return m_specialFX; }

    // --- Its parts. A picture that can't be had is none.
    bool HasShield() const { return Shield() != nullptr; }
    engine::Texture* GetShieldTexture() const;
    engine::Texture* GetTrimTexture() const;
    engine::Texture* GetGlowTexture() const;
    engine::Texture* GetPatternTexture() const;
    engine::Sprite* GetSigilSprite() const;
    engine::Material* GetSpecialShieldMaterial() const;  // none for most
    float GetSigilScale() const;
    float GetSigilYOfs() const;
    float GetPatternScale() const;

private:
    const GuildEmblemData::EmblemShield* Shield() const;
    const GuildEmblemData::EmblemSpecialFX* Special() const;

    int m_shieldIdx = 0;
    int m_patternIdx = 0;
    int m_sigilIdx = 0;
    float m_shieldHue = 0;
    float m_trimHue = 0;
    bool m_isEmpty = false;
    GuildEmblemData::SpecialFX m_specialFX = GuildEmblemData::SpecialFX::Off;
};

#pragma once

#include <string>
#include <vector>

#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/shown/materials/material.h"
#include "game/core/services/asset_resource.h"

// What emblems are put together from: "GuildEmblemData". A guild's code counts its parts by their place here, so new
// ones go to the end, and none is ever taken out.
class GuildEmblemData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<GuildEmblemData>& type);
    static constexpr const char* c_resourceName = "GuildEmblemData";
    static const GuildEmblemData& Instance();  // without the asset, one that has no parts

    enum class SpecialFX { Off = -1, Quillmoss, Count };

    // Pictures are named by text and loaded when they are asked for. None where that fails.
    struct EmblemShield {
        static void Describe(engine::TypeBuilder<EmblemShield>& type);

        engine::Texture* ShieldTexture() const;
        engine::Texture* TrimTexture() const;
        engine::Texture* GlowTexture() const;
        float SigilScale() const { return m_sigilScale; }
        float SigilYOfs() const { return m_sigilYOfs; }  // upwards, where the shield is 256 high
        float PatternScale() const { return m_patternScale; }

        std::string m_shieldTexture, m_trimTexture, m_glowTexture;
        float m_sigilScale = 1;
        float m_sigilYOfs = 0;
        float m_patternScale = 1;
    };
    struct EmblemPattern {
        static void Describe(engine::TypeBuilder<EmblemPattern>& type);

        engine::Texture* PatternTexture() const;

        std::string m_patternTexture;
    };
    struct EmblemSigil {
        static void Describe(engine::TypeBuilder<EmblemSigil>& type);

        engine::Sprite* SigilSprite() const;

        QM::AssetResource m_resource;
    };
    // Takes the place of the sigil, the pattern and the shield's material, as far as it has its own.
    struct EmblemSpecialFX {
        static void Describe(engine::TypeBuilder<EmblemSpecialFX>& type);

        engine::Sprite* SigilSprite() const { return m_specialSigilSprite.Get(); }
        engine::Material* ShieldMaterial() const { return m_specialShieldMaterial.Get(); }
        engine::Texture* PatternTexture() const { return m_patternTexture.Get(); }

        engine::Ref<engine::Sprite> m_specialSigilSprite;
        engine::Ref<engine::Material> m_specialShieldMaterial;
        engine::Ref<engine::Texture> m_patternTexture;
    };

    int NumShields() const { return static_cast<int>(m_shields.size()); }
    int NumPatterns() const { return static_cast<int>(m_patterns.size()); }
    int NumSigils() const { return static_cast<int>(m_sigils.size()); }

    // None for an index without one.
    const EmblemShield* GetShield(int idx) const { return At(m_shields, idx); }
    const EmblemPattern* GetPattern(int idx) const { return At(m_patterns, idx); }
    const EmblemSigil* GetSigil(int idx) const { return At(m_sigils, idx); }
    const EmblemSpecialFX* GetSpecialFX(SpecialFX sfx) const { return At(m_specialFXEmblems, static_cast<int>(sfx)); }

    std::vector<std::string> Faults() const;  // parts whose pictures are missing, for check-content

private:
    template <class Part>
    static const Part* At(const std::vector<Part>& parts, int idx) {
        return idx >= 0 && static_cast<std::size_t>(idx) < parts.size() ? &parts[static_cast<std::size_t>(idx)]
                                                                        : nullptr;
    }

    std::vector<EmblemShield> m_shields;
    std::vector<EmblemPattern> m_patterns;
    std::vector<EmblemSigil> m_sigils;
    std::vector<EmblemSpecialFX> m_specialFXEmblems;  // by SpecialFX
};

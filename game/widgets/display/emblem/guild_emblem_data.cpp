/*
 * Gives out the parts that guild emblems are put together from, and checks them. Shields, patterns
 * and sigils hold names, and their getters join a name to one fixed bundle and folder to load the
 * picture. A caller takes the shared asset from Instance(), picks a part by index and asks that
 * part for its pictures. Faults() goes through the same getters, so it tests the very names that a
 * display would load.
 */
#include "game/widgets/display/emblem/guild_emblem_data.h"

#include "game/core/services/named_asset.h"
#include "game/core/settings/settings_asset.h"

namespace {

constexpr const char* c_emblemPicturesBundle = "ui/generic_ui";
constexpr const char* c_emblemPicturesFolder = "ui/generic/emblems/";

engine::Texture* EmblemTexture(const std::string& name) {
    return QM::LoadByName<engine::Texture>(c_emblemPicturesBundle, c_emblemPicturesFolder, name);
}

}  // namespace

void GuildEmblemData::Describe(engine::TypeBuilder<GuildEmblemData>& type) {
    type.Class<engine::Asset>("GuildEmblemData");
    ENGINE_FIELDS(m_shields, m_patterns, m_sigils, m_specialFXEmblems);
}

void GuildEmblemData::EmblemShield::Describe(engine::TypeBuilder<EmblemShield>& type) {
    type.Record("GuildEmblemData.EmblemShield");
    ENGINE_FIELDS(m_shieldTexture, m_trimTexture, m_glowTexture, m_sigilScale, m_sigilYOfs, m_patternScale);
}

void GuildEmblemData::EmblemPattern::Describe(engine::TypeBuilder<EmblemPattern>& type) {
    type.Record("GuildEmblemData.EmblemPattern");
    ENGINE_FIELDS(m_patternTexture);
}

void GuildEmblemData::EmblemSigil::Describe(engine::TypeBuilder<EmblemSigil>& type) {
    type.Record("GuildEmblemData.EmblemSigil");
    ENGINE_FIELDS(m_resource);
}

void GuildEmblemData::EmblemSpecialFX::Describe(engine::TypeBuilder<EmblemSpecialFX>& type) {
    type.Record("GuildEmblemData.EmblemSpecialFX");
    ENGINE_FIELDS(m_specialSigilSprite, m_specialShieldMaterial, m_patternTexture);
}

const GuildEmblemData& GuildEmblemData::Instance() {
    static QM::SharedAsset<GuildEmblemData> shared(c_resourceName);
    // Lets callers have a reference even without the asset: its lists are empty, so its counts are
    // 0 and its lookups by index give null. The choice is made anew at each call.
    static const GuildEmblemData none;
    const GuildEmblemData* const asset = shared.Get();
    return asset ? *asset : none;
}

engine::Texture* GuildEmblemData::EmblemShield::ShieldTexture() const {
    return EmblemTexture(m_shieldTexture);
}

engine::Texture* GuildEmblemData::EmblemShield::TrimTexture() const {
    return EmblemTexture(m_trimTexture);
}

engine::Texture* GuildEmblemData::EmblemShield::GlowTexture() const {
    return EmblemTexture(m_glowTexture);
}

engine::Texture* GuildEmblemData::EmblemPattern::PatternTexture() const {
    return EmblemTexture(m_patternTexture);
}

engine::Sprite* GuildEmblemData::EmblemSigil::SigilSprite() const {
    // Unlike the textures, a sigil is named by a resource, of which only the asset name is used
    // here.
    return QM::LoadByName<engine::Sprite>(c_emblemPicturesBundle, c_emblemPicturesFolder, m_resource.AssetName());
}

std::vector<std::string> GuildEmblemData::Faults() const {
    // Indexes start at 0, so 256 parts take 0 to 255. A list of 257 is reported.
    constexpr std::size_t c_mostInACode = 256;
    std::vector<std::string> faults;
    // Adds a line for an empty list, for one that is too long, and for each part that isn't whole.
    // Kind and index name the part, as in "shield 3 lacks a picture".
    const auto check = [&faults](const auto& parts, const char* kind, auto isWhole) {
        if (parts.empty()) faults.push_back(std::string("no ") + kind);
        if (parts.size() > c_mostInACode) faults.push_back(std::string("a code can't name each ") + kind);
        for (std::size_t i = 0; i < parts.size(); ++i) {
            if (!isWhole(parts[i])) faults.push_back(std::string(kind) + " " + std::to_string(i) + " lacks a picture");
        }
    };
    // The first missing picture ends the test, so a shield gets one line however many of the three
    // it lacks.
    check(m_shields, "shield", [](const EmblemShield& shield) {
        return shield.ShieldTexture() && shield.TrimTexture() && shield.GlowTexture();
    });
    check(m_patterns, "pattern", [](const EmblemPattern& pattern) { return pattern.PatternTexture() != nullptr; });
    check(m_sigils, "sigil", [](const EmblemSigil& sigil) { return sigil.SigilSprite() != nullptr; });
    return faults;
}

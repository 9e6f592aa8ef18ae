#include "game/widgets/display/emblem/guild_emblem_instance.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>

#include "game/core/text/string_extension_methods.h"
#include "game/core/utilities/presentation_random.h"

namespace {

constexpr std::string_view c_emblemVersion = "V1:";
constexpr std::size_t c_emblemCodeLength = 15;
constexpr int c_highestHueLevel = 31;
constexpr int c_mostSpecialFX = 3;  // that a code may tell, with "none"

// The field at that place of a code: 0 for what is no number of two digits, or as many as `count` or more.
int ReadEmblemField(std::string_view code, std::size_t place, int count) {
    unsigned value = 0;
    const char* const end = code.data() + place + 2;
    const auto [read, error] = std::from_chars(end - 2, end, value, 16);
    return error == std::errc() && read == end && static_cast<int>(value) < count ? static_cast<int>(value) : 0;
}

int HueLevel(float hue) {
    return std::clamp(static_cast<int>(std::nearbyint(hue * c_highestHueLevel)), 0, c_highestHueLevel);
}

float HueOf(int level) {
    return static_cast<float>(level) / c_highestHueLevel;
}

}  // namespace

void GuildEmblemInstance::Randomize() {
    const GuildEmblemData& parts = GuildEmblemData::Instance();
    const auto any = [](int count) { return count > 0 ? QM::PresentationRandom().Range(0, count) : 0; };
    m_isEmpty = false;
    m_specialFX = GuildEmblemData::SpecialFX::Off;
    m_shieldIdx = any(parts.NumShields());
    m_patternIdx = any(parts.NumPatterns());
    m_sigilIdx = any(parts.NumSigils());
    m_shieldHue = QM::PresentationRandom().Range(0.0f, 1.0f);
    m_trimHue = QM::PresentationRandom().Range(0.0f, 1.0f);
}

void GuildEmblemInstance::DecodeFromString(const std::string& emblemDef) {
    const GuildEmblemData& parts = GuildEmblemData::Instance();
    m_shieldIdx = m_patternIdx = m_sigilIdx = 0;
    m_shieldHue = m_trimHue = 0;
    m_isEmpty = emblemDef.size() != c_emblemCodeLength || !emblemDef.starts_with(c_emblemVersion);
    if (m_isEmpty) return;
    m_shieldIdx = ReadEmblemField(emblemDef, 3, parts.NumShields());
    m_patternIdx = ReadEmblemField(emblemDef, 5, parts.NumPatterns());
    m_sigilIdx = ReadEmblemField(emblemDef, 7, parts.NumSigils());
    m_shieldHue = HueOf(ReadEmblemField(emblemDef, 9, c_highestHueLevel + 1));
    m_trimHue = HueOf(ReadEmblemField(emblemDef, 11, c_highestHueLevel + 1));
    m_specialFX = static_cast<GuildEmblemData::SpecialFX>(ReadEmblemField(emblemDef, 13, c_mostSpecialFX) - 1);
}

std::string GuildEmblemInstance::EncodeToString() const {
    return QM::Format("V1:{0:X2}{1:X2}{2:X2}{3:X2}{4:X2}{5:X2}", m_shieldIdx, m_patternIdx, m_sigilIdx,
                      HueLevel(m_shieldHue), HueLevel(m_trimHue), static_cast<int>(m_specialFX) + 1);
}

// --- Its parts

const GuildEmblemData::EmblemShield* GuildEmblemInstance::Shield() const {
    return GuildEmblemData::Instance().GetShield(m_shieldIdx);
}

const GuildEmblemData::EmblemSpecialFX* GuildEmblemInstance::Special() const {
    return GuildEmblemData::Instance().GetSpecialFX(m_specialFX);
}

engine::Texture* GuildEmblemInstance::GetShieldTexture() const {
    return Shield() ? Shield()->ShieldTexture() : nullptr;
}

engine::Texture* GuildEmblemInstance::GetTrimTexture() const {
    return Shield() ? Shield()->TrimTexture() : nullptr;
}

engine::Texture* GuildEmblemInstance::GetGlowTexture() const {
    return Shield() ? Shield()->GlowTexture() : nullptr;
}

engine::Texture* GuildEmblemInstance::GetPatternTexture() const {
    if (Special() && Special()->PatternTexture()) return Special()->PatternTexture();
    const GuildEmblemData::EmblemPattern* const pattern = GuildEmblemData::Instance().GetPattern(m_patternIdx);
    return pattern ? pattern->PatternTexture() : nullptr;
}

engine::Sprite* GuildEmblemInstance::GetSigilSprite() const {
    if (Special() && Special()->SigilSprite()) return Special()->SigilSprite();
    const GuildEmblemData::EmblemSigil* const sigil = GuildEmblemData::Instance().GetSigil(m_sigilIdx);
    return sigil ? sigil->SigilSprite() : nullptr;
}

engine::Material* GuildEmblemInstance::GetSpecialShieldMaterial() const {
    return Special() ? Special()->ShieldMaterial() : nullptr;
}

float GuildEmblemInstance::GetSigilScale() const {
    return Shield() ? Shield()->SigilScale() : 1;
}

float GuildEmblemInstance::GetSigilYOfs() const {
    return Shield() ? Shield()->SigilYOfs() : 0;
}

float GuildEmblemInstance::GetPatternScale() const {
    return Shield() ? Shield()->PatternScale() : 1;
}

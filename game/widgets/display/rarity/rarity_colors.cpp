#include "game/widgets/display/rarity/rarity_colors.h"

#include <algorithm>

#include "engine/base/error.h"

namespace {

constexpr std::size_t c_rarityCount = 4;

const RarityVisualData& VisualsAt(const std::vector<RarityVisualData>& set, int level) {
    if (level < 0 || level >= std::ssize(set)) throw engine::Error("there is no rarity " + std::to_string(level));
    return set[level];
}

bool HasEveryPicture(const RarityVisualData& data) {
    return data.icon && data.mysteryCardIcon && data.cardFrameMaterial && data.cardFrameSprite && data.backgroundPanel;
}

}  // namespace

void RarityVisualData::Describe(engine::TypeBuilder<RarityVisualData>& type) {
    type.Record("RarityVisualData");
    ENGINE_FIELDS(rarityColor, icon, mysteryCardIcon, cardFrameMaterial, cardFrameSprite, backgroundPanel);
}

void RarityColors::Describe(engine::TypeBuilder<RarityColors>& type) {
    type.Class<engine::Asset>("RarityColors");
    ENGINE_FIELDS(m_rarityVisuals, m_largeRarityVisuals, m_generalRarityVisuals, m_largeGeneralRarityVisuals);
}

const RarityVisualData& RarityColors::Standard(Level level) const {
    return VisualsAt(m_rarityVisuals, level.number);
}

engine::Sprite* RarityColors::GetSpriteForRarity(Level level, SpriteType spriteType) const {
    if (spriteType == SpriteType::Standard) return Standard(level).icon.Get();
    return spriteType == SpriteType::Large ? VisualsAt(m_largeRarityVisuals, level.number).icon.Get() : nullptr;
}

engine::Sprite* RarityColors::GetGeneralSprite(SpriteType spriteType) const {
    if (spriteType == SpriteType::Standard) return m_generalRarityVisuals.icon.Get();
    return spriteType == SpriteType::Large ? m_largeGeneralRarityVisuals.icon.Get() : nullptr;
}

std::vector<std::string> RarityColors::MissingEntries() const {
    const auto hasIcon = [](const RarityVisualData& data) { return static_cast<bool>(data.icon); };
    const auto isComplete = [](const std::vector<RarityVisualData>& set, const auto& holds) {
        return set.size() >= c_rarityCount && std::ranges::all_of(set, holds);
    };
    std::vector<std::string> missing;
    if (!isComplete(m_rarityVisuals, HasEveryPicture)) missing.emplace_back("m_rarityVisuals");
    if (!isComplete(m_largeRarityVisuals, hasIcon)) missing.emplace_back("m_largeRarityVisuals");
    if (!HasEveryPicture(m_generalRarityVisuals)) missing.emplace_back("m_generalRarityVisuals");
    if (!hasIcon(m_largeGeneralRarityVisuals)) missing.emplace_back("m_largeGeneralRarityVisuals");
    return missing;
}

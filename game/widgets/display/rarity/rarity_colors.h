#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/shown/materials/material.h"
#include "engine/types/type_info.h"
#include "game/player/catalogue/unit_definition.h"

struct RarityVisualData {
    static void Describe(engine::TypeBuilder<RarityVisualData>& type);

    engine::Color rarityColor;
    engine::Ref<engine::Sprite> icon;
    engine::Ref<engine::Sprite> mysteryCardIcon;  // of a card that is still hidden
    engine::Ref<engine::Material> cardFrameMaterial;
    engine::Ref<engine::Sprite> cardFrameSprite;
    engine::Ref<engine::Sprite> backgroundPanel;
};

// How each rarity looks, and the generals, who have none. The game's is "ui/rarity_colors".
class RarityColors : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<RarityColors>& type);

    enum class SpriteType { Standard, Large };

    // A rarity by its number or as CardEnums::Rarity. One without an entry raises an error.
    struct Level {
        Level(int level) : number(level) {}
        Level(CardEnums::Rarity rarity) : number(static_cast<int>(rarity)) {}
        int number;
    };

    engine::Color GetColorForRarity(Level level) const { return Standard(level).rarityColor; }
    engine::Sprite* GetSpriteForRarity(Level level, SpriteType spriteType) const;
    engine::Sprite* GetMysterySpriteForRarity(Level level) const { return Standard(level).mysteryCardIcon.Get(); }
    engine::Sprite* GetCardFrameSpriteForRarity(Level level) const { return Standard(level).cardFrameSprite.Get(); }
    engine::Material* GetCardFrameMaterialForRarity(Level level) const {
        return Standard(level).cardFrameMaterial.Get();
    }
    engine::Sprite* GetBackgroundPanelSpriteForRarity(Level level) const {
        return Standard(level).backgroundPanel.Get();
    }

    engine::Color GetGeneralColor() const { return m_generalRarityVisuals.rarityColor; }
    engine::Sprite* GetGeneralSprite(SpriteType spriteType) const;
    engine::Sprite* GetMysterySpriteForGeneral() const { return m_generalRarityVisuals.mysteryCardIcon.Get(); }
    engine::Sprite* GetCardFrameSpriteForGeneral() const { return m_generalRarityVisuals.cardFrameSprite.Get(); }
    engine::Material* GetCardFrameMaterialForGeneral() const { return m_generalRarityVisuals.cardFrameMaterial.Get(); }
    engine::Sprite* GetBackgroundPanelSpriteForGeneral() const { return m_generalRarityVisuals.backgroundPanel.Get(); }

    std::vector<std::string> MissingEntries() const;  // the names of the sets that are not complete

private:
    const RarityVisualData& Standard(Level level) const;

    std::vector<RarityVisualData> m_rarityVisuals;
    std::vector<RarityVisualData> m_largeRarityVisuals;  // only the icons are read
    RarityVisualData m_generalRarityVisuals;
    RarityVisualData m_largeGeneralRarityVisuals;
};

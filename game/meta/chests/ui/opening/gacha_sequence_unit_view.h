#pragma once

#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/frontend/cards/card_view.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence_stage.h"
#include "game/widgets/display/rarity/rarity_recolor.h"

// The card of a reveal, with all that its texts are bound to.
class GachaSequenceUnitView : public GachaTapSequenceStage {
public:
    static void Describe(engine::TypeBuilder<GachaSequenceUnitView>& type);

    // Nothing for an unknown unit. The inventory holds the cards already; they are counted up.
    void UpdateBindings(const std::string& unitId, int numCardsGained);
    static std::string GetUnitTypeName(UnitDefinition::UnitType type);  // empty for what no card is

private:
    void ReadLevel(const std::string& unitId);
    void ShowCard(const UnitDefinition& unit, int numCardsGained);

    std::vector<engine::Ref<engine::SceneObject>> m_generalContent, m_heroContent, m_otherContent;
    engine::Ref<SimpleFrontEndCardView> m_cardViewTemplate;
    engine::Ref<engine::Transform> m_cardViewRoot;
    float m_cardViewScale = 1.56f;
    engine::Ref<RarityRecolor> m_rarityRecolor;

    engine::Ref<SimpleFrontEndCardView> m_cardView;
    std::string m_name, m_summary, m_rarityString, m_newUnitDescription;
    float m_level = 1;
    float m_levelProgressRatio = 0;
    std::string m_levelProgressText;
    engine::Ref<engine::Sprite> m_cardSprite;
};

// Puts its object where the setting for the nearest shape of the screen says.
class GachaSequenceCardAspectRatio : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GachaSequenceCardAspectRatio>& type);

    struct AspectRatioSettings {
        static void Describe(engine::TypeBuilder<AspectRatioSettings>& type);

        float aspectRatio = 0;  // width divided by height
        engine::Vec3 anchorPosition;
    };

    void OnEnabled() override;

private:
    std::vector<AspectRatioSettings> m_aspectRatioSettings;
};

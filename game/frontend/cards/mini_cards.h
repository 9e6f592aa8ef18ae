#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/objects/scene_object.h"
#include "game/player/catalogue/deck_data.h"

// A card as small as a fingertip: picture, frame, and a mark for generals and heroes.
class MicroFrontEndCardView : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MicroFrontEndCardView>& type);

    void Refresh(const std::string& unitId);  // an empty id hides it

    void OnEnabled() override;

private:
    static constexpr float c_cardRingOfsNormal = -0.65f, c_cardRingOfsHidden = -2;  // a hero's; out of sight

    engine::Ref<engine::Image> m_cardArt, m_cardFrame;
    engine::Ref<engine::SceneObject> m_heroExtras, m_generalExtras;
    engine::Ref<engine::Sprite> m_placeholder;
    std::vector<engine::Ref<engine::Material>> m_frameMaterials;  // by rarity
    engine::Ref<engine::Material> m_generalFrameMaterial;
    std::string m_unitId;
};

// A whole deck in one row of those.
class MiniDeckDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<MiniDeckDisplay>& type);

    void Refresh(const DeckData& deck);
    static void SetCardArt(MicroFrontEndCardView* card, const std::string& unitId);

private:
    engine::Ref<MicroFrontEndCardView> m_generalCard;
    std::vector<engine::Ref<MicroFrontEndCardView>> m_otherCards;
};

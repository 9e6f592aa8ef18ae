#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/canvas/layout_group.h"
#include "game/frontend/cards/card_view.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/display/rarity/rarity_colors.h"

class CardReward;

// The best cards of a comet that the store sells: up to three at a time, which take turns.
class CardRewardsCarousel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CardRewardsCarousel>& type);

    void ShowComet(const StoreItem& comet);
    // Units, and names of rarities: "epic", "general". What is neither is left out.
    void SetFeaturedUnitsAndRaritiesList(const std::vector<std::string>& ids);
    void SetCarouselDescription(const std::string& text);
    void RequestNextCard(CardReward& card);

    const ::RarityColors& RarityColors() const { return *m_rarityColors; }
    const std::vector<CardRewardData>& FeaturedRewards() const { return m_featuredRewardsList; }

private:
    void ShowCards(std::size_t count);

    std::vector<engine::Ref<engine::SceneObject>> m_rewardCards;
    engine::Ref<engine::LayoutGroup> m_layoutGroup;  // lines up the cards that stand still
    engine::Ref<UIText> m_carouselLabel;
    engine::Ref<::RarityColors> m_rarityColors;

    std::vector<CardRewardData> m_featuredRewardsList;
    std::size_t m_nextSpriteIndex = 0;
};

// One of its cards. Its animation asks for the next reward while it is out of sight.
class CardReward : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CardReward>& type);

    void SetReward(const CardRewardData& reward);
    void CardSwap() { m_cardRewardsCarousel->RequestNextCard(*this); }
    void ShowOnTop();
    void ShowOnBottom();

    void OnCreated() override { CardSwap(); }

private:
    engine::Ref<CardRewardsCarousel> m_cardRewardsCarousel;
    engine::Ref<SimpleFrontEndCardView> m_cardView;
};

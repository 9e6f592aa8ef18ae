/*
 * Turns a list of unit ids and rarity names into rewards and deals them out to a fixed set of card
 * objects in a circle. A new list resets the shared index and makes each active card ask for a
 * reward; RequestNextCard answers by calling the card's SetReward and moves the index on. With
 * enough entries the animators run and the cards take turns, otherwise they stand still in the
 * layout group.
 */
#include "game/meta/store/ui/widgets/card_rewards_carousel.h"

#include <optional>

#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "game/meta/chests/records/gacha_types.h"
#include "game/meta/chests/ui/previews/comet_carousel_helper.h"
#include "game/online/providers/game_configuration_provider.h"

namespace {

std::optional<CardRewardData> RewardFor(const std::string& id, const RarityColors& colors) {
    // Units are looked up first, so a unit whose id equals a rarity's name would win.
    if (GameConfigurationProvider::GetUnitDefinition(id)) return CardRewardData{.unitId = id};
    if (id == "general") return CardRewardData{.raritySprite = colors.GetMysterySpriteForGeneral(), .isGeneral = true};
    for (const UnitStackType type :
         {UnitStackType::common, UnitStackType::rare, UnitStackType::epic, UnitStackType::legendary}) {
        // The id must match the enumerator's name exactly; its number then serves as the rarity.
        if (engine::EnumName(type) != id) continue;
        const int rarity = static_cast<int>(type);
        return CardRewardData{.rarity = rarity, .raritySprite = colors.GetMysterySpriteForRarity(rarity)};
    }
    return std::nullopt;
}

}  // namespace

// --- The carousel

void CardRewardsCarousel::Describe(engine::TypeBuilder<CardRewardsCarousel>& type) {
    type.Class<engine::Component>("CardRewardsCarousel");
    ENGINE_FIELDS(m_rewardCards, m_layoutGroup, m_carouselLabel, m_rarityColors);
}

void CardRewardsCarousel::ShowComet(const StoreItem& comet) {
    SetFeaturedUnitsAndRaritiesList(CometCarouselHelper::GetOrderedUnitIds(comet));
    SetCarouselDescription(CometCarouselHelper::GetCarouselDescription(comet, *m_rarityColors));
}

void CardRewardsCarousel::SetFeaturedUnitsAndRaritiesList(const std::vector<std::string>& ids) {
    m_featuredRewardsList.clear();
    // Starts the round again at the first reward; an index left from a longer list could lie past
    // the end of this one.
    m_nextSpriteIndex = 0;
    for (const std::string& id : ids) {
        if (const std::optional<CardRewardData> reward = RewardFor(id, *m_rarityColors))
            m_featuredRewardsList.push_back(*reward);
    }
    ShowCards(ids.size());
}

// The next list may be longer, so a card that isn't needed only hides.
void CardRewardsCarousel::ShowCards(std::size_t count) {
    // With three cards, two ids give two still cards and hide the third, while three or more set
    // all of them moving. An empty list also counts as taking turns.
    const bool takeTurns = count == 0 || count >= m_rewardCards.size();
    for (std::size_t i = 0; i < m_rewardCards.size(); ++i) {
        engine::SceneObject& card = *m_rewardCards[i];
        card.SetActive(takeTurns || i < count);
        if (auto* const animator = card.GetComponent<engine::Animator>()) animator->SetEnabled(takeTurns);
        // Runs in card order after the index was reset, so the first card gets the first reward.
        // Each card object must carry a CardReward.
        if (card.IsActive()) card.GetComponent<CardReward>()->CardSwap();
    }
    if (m_layoutGroup) m_layoutGroup->SetEnabled(!takeTurns);
}

void CardRewardsCarousel::SetCarouselDescription(const std::string& text) {
    if (m_carouselLabel) m_carouselLabel->SetText(text);
}

void CardRewardsCarousel::RequestNextCard(CardReward& card) {
    // An empty list leaves the card as it is and keeps the modulo below from dividing by zero.
    if (m_nextSpriteIndex >= m_featuredRewardsList.size()) return;
    card.SetReward(m_featuredRewardsList[m_nextSpriteIndex]);
    // With four rewards, index 3 is followed by 0.
    m_nextSpriteIndex = (m_nextSpriteIndex + 1) % m_featuredRewardsList.size();
}

// --- A card

void CardReward::Describe(engine::TypeBuilder<CardReward>& type) {
    type.Class<engine::Component>("CardReward");
    ENGINE_FIELDS(m_cardRewardsCarousel, m_cardView);
    type.Operation("CardSwap", &CardReward::CardSwap);
    type.Operation("ShowOnTop", &CardReward::ShowOnTop);
    type.Operation("ShowOnBottom", &CardReward::ShowOnBottom);
}

void CardReward::SetReward(const CardRewardData& reward) {
    // The unit id decides when there is one; a rarity or general reward has none and is told by
    // its sprite.
    if (!reward.unitId.empty()) {
        m_cardView->Setup(reward.unitId, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    } else if (reward.raritySprite) {
        m_cardView->Setup(reward);
    }
    m_cardView->RefreshUI(0);
}

void CardReward::ShowOnTop() {
    sceneObject().SetSiblingIndex(sceneObject().Parent()->ChildCount() - 1);
}

void CardReward::ShowOnBottom() {
    sceneObject().SetSiblingIndex(0);
}

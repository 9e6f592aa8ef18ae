#include "game/frontend/deck/card_list.h"

#include "engine/canvas/canvas_update.h"
#include "game/frontend/deck/card.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/label_format.h"
#include "game/ui/text/tag.h"

const engine::EnumTable& EnumTableOf(FrontEndCardList::UnitDisplayType) {
    static constexpr engine::EnumMember members[] = {{"Inventory", 1}, {"Deck", 2}};
    static constexpr engine::EnumTable table{"UnitDisplayType", members};
    return table;
}

void FrontEndCardList::Describe(engine::TypeBuilder<FrontEndCardList>& type) {
    type.Class<engine::Component>("FrontEndCardList");
    ENGINE_FIELDS(m_displayType, m_cardTemplate, m_generalCard, m_contentTransform, m_uiTagToAdd, m_emptySlot,
                  m_cardSortMode);
}

void FrontEndCardList::OnEnabled() {
    if (m_displayType == UnitDisplayType::Deck) {
        m_listening.To(Messages::OnDeckChanged, this, &FrontEndCardList::OnDeckChanged);
        RefreshEquipped(PlayerManager::Player().EquippedDeck());
    } else {
        m_listening.To(Messages::OnInventoryChanged, this, &FrontEndCardList::OnInventoryChanged);
        OnInventoryChanged();
    }
}

void FrontEndCardList::OnDisabled() {
    m_listening.Stop();
}

void FrontEndCardList::OnInventoryChanged() {
    RefreshInventory(PlayerManager::Player().EquippedDeck());
}

void FrontEndCardList::OnDeckChanged(const DeckData* deck, DeckData::Source /*source*/) {
    if (deck == &PlayerManager::Player().EquippedDeck()) RefreshEquipped(*deck);
}

void FrontEndCardList::RefreshInventory(const DeckData& deck) {
    const PlayerData& player = PlayerManager::Player();
    if (!player.HasReceivedInventory()) return;
    std::vector<std::string> unitIds = player.GetOwnedUnits(&deck, m_cardSortMode);
    for (const std::string& unitId : player.GetUnownedUnits(m_cardSortMode)) unitIds.push_back(unitId);
    SetUnits(unitIds);
}

void FrontEndCardList::RefreshEquipped(const DeckData& deck) {
    if (!PlayerManager::Player().HasReceivedInventory()) return;
    if (m_generalCard) {
        m_generalCard->sceneObject().SetActive(deck.HasGeneral());
        m_generalCard->SetupUnit(GameConfigurationProvider::GetUnitDefinition(deck.GeneralUnitId()), m_displayType);
    }
    SetUnits(deck.UnitIds());
    RefreshEmptyTailSlot(static_cast<int>(deck.Units().size()));
}

void FrontEndCardList::SetUnits(const std::vector<std::string>& unitIds) {
    while (m_frontEndCards.size() < unitIds.size()) SpawnCard();
    for (std::size_t index = 0; index < m_frontEndCards.size(); ++index) {
        FrontEndCard& card = *m_frontEndCards[index];
        card.sceneObject().SetActive(index < unitIds.size());
        if (index >= unitIds.size()) continue;
        card.SetupUnit(GameConfigurationProvider::GetUnitDefinition(unitIds[index]), m_displayType);
        if (!m_uiTagToAdd.empty()) card.GetComponent<UITag>()->SetTagName(FormatLabel(m_uiTagToAdd, unitIds[index]));
    }
    engine::CanvasUpdate::MarkLayout(m_contentTransform->sceneObject());
}

void FrontEndCardList::SpawnCard() {
    FrontEndCard& card = engine::Instantiate(*m_cardTemplate, &m_contentTransform->sceneObject());
    card.transform().SetLocalScale({1, 1, 1});
    if (!m_uiTagToAdd.empty()) card.sceneObject().AddComponent<UITag>();
    m_frontEndCards.emplace_back(card);
}

void FrontEndCardList::SetSort(CardSortMode sortMode, const DeckData& deck) {
    m_cardSortMode = sortMode;
    if (m_displayType == UnitDisplayType::Inventory) RefreshInventory(deck);
}

void FrontEndCardList::RefreshEmptyTailSlot(int equippedStandardUnitCount) {
    if (!m_emptySlot) return;
    engine::SceneObject& slot = m_emptySlot->sceneObject();
    if (equippedStandardUnitCount < PlayerData::MaxEquippedUnits)
        return slot.SetSiblingIndex(slot.Parent()->ChildCount() - 1);
    engine::Destroy(&slot);
    m_emptySlot = nullptr;
}

FrontEndCard* FrontEndCardList::LookupFrontEndCard(const std::string& unitId) const {
    for (const engine::Ref<FrontEndCard>& card : m_frontEndCards) {
        if (card && card->UnitId() == unitId) return card.Get();
    }
    return nullptr;
}

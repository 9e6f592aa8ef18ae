#pragma once

#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/core/messages/listening.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/model/cards/inventory.h"

class FrontEndCard;

// The cards of the equipped deck, or of the collection. They are reused: after any change a card may show another unit.
class FrontEndCardList : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndCardList>& type);

    enum class UnitDisplayType { Inventory = 1, Deck = 2 };

    void RefreshInventory(const DeckData& deck);  // what is owned and not in it, then what is still to be found
    void RefreshEquipped(const DeckData& deck);
    void SetUnits(const std::vector<std::string>& unitIds);
    void SetSort(CardSortMode sortMode, const DeckData& deck);
    void RefreshEmptyTailSlot(int equippedStandardUnitCount);
    FrontEndCard* LookupFrontEndCard(const std::string& unitId) const;  // maybe an inactive one, or none

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void SpawnCard();
    void OnInventoryChanged();
    void OnDeckChanged(const DeckData* deck, DeckData::Source source);

    UnitDisplayType m_displayType = UnitDisplayType::Inventory;
    engine::Ref<FrontEndCard> m_cardTemplate;
    engine::Ref<FrontEndCard> m_generalCard;
    engine::Ref<engine::Transform> m_contentTransform;
    std::string m_uiTagToAdd;  // "{0}" is the unit's id
    engine::Ref<engine::Transform> m_emptySlot;
    CardSortMode m_cardSortMode = CardSortMode::Type;

    std::vector<engine::Ref<FrontEndCard>> m_frontEndCards;
    QM::Listening m_listening;
};
const engine::EnumTable& EnumTableOf(FrontEndCardList::UnitDisplayType);

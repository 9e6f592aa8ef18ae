#include "game/social/ui/donations/unit_picker_dialog.h"

#include <ranges>

#include "game/core/text/text.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/widgets/parts.h"

void UIDialog_CardRequestUnitPicker::Describe(engine::TypeBuilder<UIDialog_CardRequestUnitPicker>& type) {
    type.Class<UIDialog>("UIDialog_CardRequestUnitPicker");
    ENGINE_FIELDS(m_contentParent, m_headerTemplate, m_cardGridTemplate, m_cardWrapperTemplate, m_requestLimitText,
                  m_enableDuringWeekend, m_disableDuringWeekend, m_weekendEndTimer);
    type.Operation("OnWeekendInfoClicked", &UIDialog_CardRequestUnitPicker::OnWeekendInfoClicked);
}

void UIDialog_CardRequestUnitPicker::Fill(const DialogDefinition_CardRequestUnitPicker& /*definition*/) {
    ShowDay(CardDonationHelper::IsLocalWeekend());
}

// Friday may become Saturday while it is open, and the cards may come later.
void UIDialog_CardRequestUnitPicker::OnUpdate() {
    UIDialog::OnUpdate();
    const bool isWeekend = CardDonationHelper::IsLocalWeekend();
    const bool cardsHaveCome = m_waitingForInventoryData && PlayerManager::Player().HasReceivedInventory();
    if (isWeekend != m_isWeekend || cardsHaveCome) ShowDay(isWeekend);
}

void UIDialog_CardRequestUnitPicker::ShowDay(bool isWeekend) {
    using Rarity = CardEnums::Rarity;
    m_isWeekend = isWeekend;
    const auto limit = [](Rarity rarity) { return CardDonationHelper::GetRequestLimit(rarity); };
    m_requestLimitText->SetText(isWeekend ? QM::Text::GetFormatted("STR_DONATION_REQUESTBODY", limit(Rarity::Common),
                                                                   limit(Rarity::Rare), limit(Rarity::Epic))
                                          : QM::Text::GetFormatted("STR_DONATION_REQUESTBODY_NOEPIC",
                                                                   limit(Rarity::Common), limit(Rarity::Rare)));
    for (const auto& part : m_enableDuringWeekend) ShowPart(part, isWeekend);
    for (const auto& part : m_disableDuringWeekend) ShowPart(part, !isWeekend);
    ShowPart(m_weekendEndTimer, isWeekend);
    if (m_weekendEndTimer && isWeekend) m_weekendEndTimer->SetEndTime(CardDonationHelper::EndOfWeekOrWeekend());
    PopulateWithInventoryCards(isWeekend);
}

void UIDialog_CardRequestUnitPicker::PopulateWithInventoryCards(bool isWeekend) {
    const PlayerData& player = PlayerManager::Player();
    m_waitingForInventoryData = !player.HasReceivedInventory();
    if (m_waitingForInventoryData) return;
    for (const auto& child : m_contentParent->Children()) engine::Destroy(child.Get());

    const auto mostRarity = static_cast<int>(isWeekend ? CardEnums::Rarity::Epic : CardEnums::Rarity::Rare);
    int lastRarity = -1;
    engine::SceneObject* grid = nullptr;
    const std::vector<std::string> unitIds = player.GetOwnedUnits(nullptr, CardSortMode::Rarity);
    for (const std::string& unitId : unitIds | std::views::reverse) {  // from common ones upwards
        const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(unitId);
        if (!unit || !unit->UsesRarity() || unit->Rarity() > mostRarity) continue;
        if (unit->Rarity() > lastRarity) {
            lastRarity = unit->Rarity();
            UIText& header = engine::Instantiate(*m_headerTemplate, m_contentParent.Get());
            header.SetText(QM::Text::Get(QM::Format("STR_RARITY_{0}", lastRarity)));
            header.sceneObject().SetActive(true);
            grid = &engine::Instantiate(*m_cardGridTemplate, m_contentParent.Get()).sceneObject();
            grid->SetActive(true);
        }
        AddCard(*unit, *grid);
    }
}

void UIDialog_CardRequestUnitPicker::AddCard(const UnitDefinition& unit, engine::SceneObject& grid) {
    SimpleFrontEndCardView& card = engine::Instantiate(*m_cardWrapperTemplate, &grid);
    card.sceneObject().SetName("Card-" + unit.UnitId());
    card.sceneObject().SetActive(true);
    card.Setup(&unit, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    card.RefreshUI(0);
    if (PlayerManager::Player().GetUnitOrDefault(unit.UnitId()).IsMaxLevel()) return;
    card.OnClickCustomAction = [dialog = engine::Ref(this)](const UnitDefinition* chosen) {
        if (dialog) dialog->CloseSelfIfVisible(chosen->UnitId());
    };
}

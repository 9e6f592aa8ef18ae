#include "game/meta/store/ui/tiles/daily_deal_tile.h"

#include "engine/objects/scene_object.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/meta/store/model/deals/deal_purchases.h"
#include "game/meta/store/model/purchases/virtual_currency_topup_checker.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/widgets/price_button.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/parts.h"

void JaggedListTile_DailyDeal::Describe(engine::TypeBuilder<JaggedListTile_DailyDeal>& type) {
    type.Class<AbstractJaggedListTile>("JaggedListTile_DailyDeal");
    ENGINE_FIELDS(m_cardViewTemplate, m_cardViewHolder, m_unitNameText, m_debugText, m_cardAmountRoot, m_cardAmountText,
                  m_levelLockedRoot, m_levelLockedText, m_alreadyBoughtRoot, m_comingSoonOverlay, m_purchaseButton);
    type.Operation("UI_OnPurchaseButtonPressed", &JaggedListTile_DailyDeal::UI_OnPurchaseButtonPressed);
}

void JaggedListTile_DailyDeal::InitTile(const SectionData::TileRowData::TileData& tileData) {
    const SettingUp silently(*this);
    m_dailyDealSlotRef = tileData.tileDataId;
    AbstractJaggedListTile::InitTile(tileData.tileDataId);
    Listen();
    ShowDeal();
}

const DailyDeal* JaggedListTile_DailyDeal::Deal() const {
    return DailyDealsProvider::Instance()->GetDailyDealBySlotID(m_dailyDealSlotRef);
}

void JaggedListTile_DailyDeal::ShowDeal() {
    const DailyDeal* const deal = Deal();
    ShowPart(m_comingSoonOverlay, !deal);
    if (!deal) return;
    m_displayedCost = deal->IsValid() ? UICost::FromKVP(deal->cost->CurrencyName(), deal->cost->Amount()) : nullptr;
    SetHiddenState(!m_displayedCost);
    if (!m_displayedCost) return;
    AbstractJaggedListTile::InitTile(deal->unitId);
    if (!m_instantiatedCardView) {
        m_instantiatedCardView = engine::Instantiate(*m_cardViewTemplate, &m_cardViewHolder->sceneObject());
        constexpr float c_scaleOnTile = 2;
        m_instantiatedCardView->transform().SetLocalScale({c_scaleOnTile, c_scaleOnTile, c_scaleOnTile});
    }
    RefreshView();
}

void JaggedListTile_DailyDeal::Listen() {
    m_listening.Stop();
    m_listening.To(Messages::OnDailyDealExpired, this, &JaggedListTile_DailyDeal::OnDailyDealExpired);
    m_listening.To(Messages::OnInventoryChanged, this, &JaggedListTile_DailyDeal::OnInventoryChanged);
    m_listening.To(Messages::OnPlayerLeveledUp, this, &JaggedListTile_DailyDeal::RefreshView);
    m_listening.To(Messages::OnUpgradeProcessed, this, &JaggedListTile_DailyDeal::RefreshView);
    m_listening.To(Messages::OnGachaSequenceEnded, this, &JaggedListTile_DailyDeal::RefreshView);
}

// Copies come and go elsewhere, too, as by a guild's donations.
void JaggedListTile_DailyDeal::OnInventoryChanged() {
    if (m_instantiatedCardView) m_instantiatedCardView->RefreshUI(0);
}

void JaggedListTile_DailyDeal::OnDailyDealExpired() {
    const DailyDeal* const deal = Deal();
    if (deal && deal->IsValid()) ShowDeal();
}

// --- What it shows

bool JaggedListTile_DailyDeal::CanBeShown(const DailyDeal& deal) const {
    if (deal.rewards.empty()) return false;
    if (m_lockedByLevel) return true;
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(deal.rewards.front().UnitId());
    return unit && PlayerManager::Player().Tier() >= unit->UnlockedAtTier();
}

void JaggedListTile_DailyDeal::RefreshView() {
    const DailyDeal* const deal = Deal();
    if (!deal || !m_instantiatedCardView) return;
    m_lockedByLevel = deal->IsLockedByPlayerLevel();
    m_alreadyBought = deal->alreadyBought;
    const bool canBeShown = CanBeShown(*deal);
    SetHiddenState(!canBeShown);
    if (!canBeShown) return;
    if (!m_lockedByLevel) ShowCard(*deal);
    ShowLock(*deal);
    ShowPart(m_cardAmountRoot, IsOpen());
    ShowPart(m_alreadyBoughtRoot, m_alreadyBought);
    if (m_purchaseButton) m_purchaseButton->SetInteractable(IsOpen());
    RefreshButtonAppearance();
}

void JaggedListTile_DailyDeal::ShowCard(const DailyDeal& deal) {
    const RewardItem& reward = deal.rewards.front();
    SimpleFrontEndCardView& card = *m_instantiatedCardView;
    card.ShowTooltipWhenClicked = true;
    card.ShowNewCardContent = card.ShowUpgradeAvailableContent = card.ShowLevelProgressContent = true;
    card.ShowCurrentLevelContent = card.ShowResourceCostContent = false;
    card.ShowNotFoundContent = card.ShowLockedContent = false;
    card.ShowGeneralBorder = !m_alreadyBought;
    card.Setup(reward.UnitId(), SimpleFrontEndCardView::DisplayContext::DailyDeals);
    card.RefreshUI(0);
    if (m_unitNameText)
        m_unitNameText->SetText(GameConfigurationProvider::GetUnitDefinition(reward.UnitId())->UnitName());
    if (m_cardAmountText) m_cardAmountText->SetText(FormatLabel("x{0}", reward.AmountToGive()));
}

void JaggedListTile_DailyDeal::ShowLock(const DailyDeal& deal) {
    ShowPart(m_levelLockedRoot, m_lockedByLevel);
    ShowPart(m_instantiatedCardView, !m_lockedByLevel);
    ShowPart(m_unitNameText, !m_lockedByLevel);
    if (!m_lockedByLevel || !m_levelLockedText) return;
    constexpr const char* c_oneLevel = "STR_STORE_DAILYDEAL_LOCKED_SLOT_SINGULAR";
    const int missing = deal.LevelsUntilUnlock();
    const bool isOne = missing == 1 && QM::Text::ExistsAndHasValue(c_oneLevel);
    m_levelLockedText->SetText(
        FormatLabel(QM::Text::Get(isOne ? c_oneLevel : "STR_STORE_DAILYDEAL_LOCKED_SLOT"), missing));
}

void JaggedListTile_DailyDeal::RefreshButtonAppearance() {
    if (m_purchaseButton) ShowPrice(*m_purchaseButton, m_displayedCost);
}

// --- Buying it

void JaggedListTile_DailyDeal::UI_OnPurchaseButtonPressed() {
    const DailyDeal* const deal = Deal();
    if (InputDisabled() || !deal || !deal->IsValid() || !m_displayedCost) return;
    if (!m_displayedCost->PlayerCanAffordThis())
        return void(VirtualCurrencyTopupChecker::DisplayTopupIfNeeded(m_displayedCost->CurrencyType(),
                                                                      *m_displayedCost->CurrencyAmount(), false));
    DailyDealsPurchaseProvider::Instance()->StartPurchase(deal->unitId, m_displayedCost);
}

int JaggedListTile_DailyDeal::GetNotificationCount() const {
    if (!TutorialProgress::Get().IsLastSetComplete() || !DailyDealsProvider::Instance()->ShouldShowStoreNotifications())
        return 0;
    return Deal() && IsOpen() ? 1 : 0;
}

/*
 * Shows single rewards in two settings: as a card to choose, and in the dialog that confirms a
 * claim. Both find the unit by the reward's id and draw it through ShowAsOffer, so the cards look
 * alike but for the upgrade sign. The dialog can also show a currency, and switches between two
 * roots for that.
 */
#include "game/frontend/rewards/reward_panels.h"

#include <utility>
#include <vector>

#include "game/core/text/text.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/currencies.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/dialogs/store_dialogs.h"

namespace {

// The flags are set after Setup and before RefreshUI, so the redraw at the end works with them.
// The caller decides only about the upgrade sign.
void ShowAsOffer(SimpleFrontEndCardView& view, const UnitDefinition* unit, bool showsUpgrade) {
    view.Setup(unit, SimpleFrontEndCardView::DisplayContext::DailyDeals);
    view.ShowCurrentLevelContent = view.ShowResourceCostContent = view.ShowLockedContent = view.ShowNotFoundContent =
        false;
    view.ShowNewCardContent = view.ShowLevelProgressContent = view.ShowGeneralBorder = true;
    view.ShowUpgradeAvailableContent = showsUpgrade;
    view.RefreshUI(0);
}

}  // namespace

void UIRewardChoicePanel::Describe(engine::TypeBuilder<UIRewardChoicePanel>& type) {
    type.Class<engine::Component>("UIRewardChoicePanel");
    ENGINE_FIELDS(m_cardView, m_amountText, m_button);
}

// The amount is written before the unit is looked up, so it may change even when the result is
// false; card and button are then left alone.
bool UIRewardChoicePanel::Setup(const RewardItem* rewardItem, std::function<void()> callbackIfSelected) {
    if (!rewardItem) return false;
    if (m_amountText) m_amountText->SetText(FormatLabel("x{0}", rewardItem->AmountToGive()));
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(rewardItem->UnitId());
    if (!unit) return false;
    ShowAsOffer(*m_cardView, unit, false);
    // Clears the earlier handlers first, so that a panel set up twice does not also run the
    // callback of its former reward.
    m_button->OnClick().RemoveAll();
    if (callbackIfSelected) m_button->OnClick().Add(std::move(callbackIfSelected));
    return true;
}

void UIDialog_RewardSuccess::Describe(engine::TypeBuilder<UIDialog_RewardSuccess>& type) {
    type.Class<UIDialog>("UIDialog_RewardSuccess");
    ENGINE_FIELDS(m_title, m_subtitle, m_buttonLabel, m_unitNameText, m_cardAmountText, m_currencyAmountLabel,
                  m_cardView, m_cardRoot, m_currencyRoot, m_currencyArt);
    type.Operation("Close", &UIDialog_RewardSuccess::Close);
}

// Its texts are ids, although the definition calls itself localised.
void UIDialog_RewardSuccess::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    // A definition of another type gets only the setup of the base dialog.
    const auto* const claim = dynamic_cast<const DialogDefinition_RewardSuccess*>(&definition);
    if (!claim) return;
    if (claim->Reward) ShowReward(*claim->Reward);
    const std::vector<QM::DataValue> parameters(claim->SubtitleParameters.begin(), claim->SubtitleParameters.end());
    PopulateText(m_title, QM::Text::Get(claim->Title));
    PopulateText(m_subtitle, FormatLabelWith(QM::Text::Get(claim->Subtitle), parameters));
    // An empty label keeps the text that the button already has.
    if (!claim->ButtonLabel.empty()) PopulateText(m_buttonLabel, QM::Text::Get(claim->ButtonLabel));
}

// The unit takes precedence: a reward with both a known unit and a currency is shown as a card. If
// neither is known, both roots are hidden. An amount of 50 reads "50" beside a card and "x50"
// beside a currency.
void UIDialog_RewardSuccess::ShowReward(const RewardItem& reward) {
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(reward.UnitId());
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(reward.CurrencyType());
    ShowIf(m_cardRoot, unit != nullptr);
    ShowIf(m_currencyRoot, !unit && currency);
    if (unit) {
        ShowAsOffer(*m_cardView, unit, true);
        PopulateText(m_unitNameText, unit->UnitName());
        PopulateText(m_cardAmountText, std::to_string(reward.AmountToGive()));
    } else if (currency) {
        m_currencyArt->SetSprite(CurrencyAssets::GetAssets(*currency).LargeUISprite);
        PopulateText(m_currencyAmountLabel, FormatLabel("x{0}", reward.AmountToGive()));
    }
}

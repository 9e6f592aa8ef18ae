/*
 * Fills a dialog that tells the player which reward was recovered. Setup shows either the card
 * view or the gift picture, and completes the description with the text that Present chooses by
 * reward type. That call does more than return a text: for a card it fills in the card view, and
 * for a known currency it moves the player's balance down and up again. It is therefore made once
 * in each Setup.
 */
#include "game/online/screens/recovery_dialog.h"

#include "engine/text/markup.h"
#include "game/core/text/text.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/online/providers/claims/recovery_dialog_definition.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/rewards/reward_item.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/rarity/rarity_colors.h"

namespace {

// The balance holds it already: it is taken off and given again, so that its counter is seen to rise.
std::string PresentRecoveredCurrency(const RewardItem& reward) {
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(reward.CurrencyType());
    // An unknown currency leaves the balance alone and is shown as a bare number, without a
    // sprite.
    if (!currency) return std::to_string(reward.AmountToGive());
    const std::int64_t amount = reward.AmountToGive();
    // With 200 in the balance and 50 recovered, this goes to 150 and the next call back to 200, so
    // the total stays the same. The other order would not end on a rise.
    PlayerManager::Player().ApplyCurrencyDelta(*currency, -amount, PlayerData::CurrencyUpdateMode::Immediate);
    PlayerManager::Player().ApplyCurrencyDelta(*currency, amount, PlayerData::CurrencyUpdateMode::Normal);
    return std::to_string(amount) + CurrencyAssets::GetInlineSprite(*currency);
}

}  // namespace

void UIDialog_TrackedResponseRecovery::Describe(engine::TypeBuilder<UIDialog_TrackedResponseRecovery>& type) {
    type.Class<UIDialog>("UIDialog_TrackedResponseRecovery");
    ENGINE_FIELDS(m_title, m_description, m_cardViewRoot, m_cardPicture, m_cardFrame, m_cardAmountText, m_rarityColors,
                  m_giftPicture);
}

void UIDialog_TrackedResponseRecovery::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const recovery = dynamic_cast<const DialogDefinition_TrackedResponseRecovery*>(&definition);
    if (!recovery) return;
    // A default reward stands in for a missing one, so the steps below need no null check.
    const RewardItem reward = recovery->Reward ? *recovery->Reward : RewardItem();
    const bool isCard = reward.GetRewardType() == RewardItem::RewardType::Unit;
    ShowIf(m_cardViewRoot, isCard);
    ShowIf(m_giftPicture, !isCard);
    PopulateText(m_title, QM::Text::Get(recovery->TitleId));
    PopulateText(m_description, QM::Text::GetFormatted(recovery->DescriptionId, Present(reward)));
}

std::string UIDialog_TrackedResponseRecovery::Present(const RewardItem& reward) {
    switch (reward.GetRewardType()) {
        case RewardItem::RewardType::Unit:
            return "<b>" + PresentCard(reward) + "</b>";
        case RewardItem::RewardType::Currency:
            return PresentRecoveredCurrency(reward);
        case RewardItem::RewardType::GachaDelayed:
            return CometDefinition::Get(reward.GachaBoxType()).LocalizedName();
        case RewardItem::RewardType::GachaImmediate:
            return CometDefinition::Get(reward.InstantGachaBoxId()).LocalizedName();
        // Types without a text of their own get the general word for rewards, in brackets.
        default:
            return "(" + QM::Text::Get("STR_REWARDS") + ")";
    }
}

std::string UIDialog_TrackedResponseRecovery::PresentCard(const RewardItem& reward) {
    UnitMetaDataIndex* const index = UnitMetaDataIndex::Instance();
    auto* const art = index ? index->GetUnitMetaData(reward.UnitId()) : nullptr;
    // The index or the unit's entry may be missing; the picture then gets a null sprite, and the
    // amount is still written.
    PopulateOptionalImage(m_cardPicture, art ? art->GetCardSprite() : nullptr);
    PopulateText(m_cardAmountText, std::to_string(reward.AmountToGive()));
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(reward.UnitId());
    // The ID stands in for the name of a unit the configuration doesn't know. Present puts it
    // between bold tags, so characters that would be read as markup are escaped.
    if (!unit) return engine::EscapeMarkup(reward.UnitId());
    // The colour needs both the frame and the colour table; without either, the name is still
    // returned.
    if (m_cardFrame && m_rarityColors) m_cardFrame->SetColor(unit->GetRarityColor(*m_rarityColors));
    return unit->UnitName();
}

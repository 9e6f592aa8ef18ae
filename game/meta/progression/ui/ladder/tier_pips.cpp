/*
 * Draws the ladder's pips and takes a reward from tap to claim. The lock comes from a tutorial set
 * in OnEnabled or from rank points in SetupUI, which then draws state and reward. A tap explains a
 * locked reward, describes a claimed one, or sends a claim to the progress provider, whose answer
 * marks the pip claimed and starts sound, dialog or currency animation. Item, tier and claimed
 * flag must be set before SetupUI, because everything drawn derives from them.
 */
#include "game/meta/progression/ui/ladder/tier_pips.h"

#include "game/audio/playback/audio_controller.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/core/text/text.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/rank/tier_views.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/display/tooltips/simplified_tooltip.h"
#include "game/widgets/parts.h"

namespace {

RovorodRewardsProgressProvider& Track() {
    return *RovorodRewardsProgressProvider::Instance();
}

// Until the ladder's tutorial set is complete the player counts as tier 0, whatever tier the
// player model holds.
int DisplayedTier() {
    return TutorialProgress::Get().IsSetComplete(TutorialSets::c_ladder) ? PlayerManager::Player().Tier() : 0;
}

}  // namespace

// --- The plain one

void TierPip::Describe(engine::TypeBuilder<TierPip>& type) {
    type.Class<engine::Component>("TierPip");
    ENGINE_FIELDS(m_battlePointsLabel, m_rankPointsRequired);
}

void TierPip::OnCreated() {
    // A positive value set in the described field is written to the label at once; 0 leaves the
    // label alone until SetRankPoints is called.
    if (m_rankPointsRequired > 0) SetRankPoints(m_rankPointsRequired);
}

void TierPip::SetRankPoints(int rankPoints) {
    m_rankPointsRequired = rankPoints;
    if (m_battlePointsLabel) m_battlePointsLabel->SetText(std::to_string(rankPoints));
}

// --- A reward

const engine::EnumTable& EnumTableOf(TierRewardPip::PipUnlockType) {
    // The numbers must follow the order of PipUnlockType: BattlePoints is 0, TutorialSetComplete
    // is 1. Both tables are static because the caller receives a reference.
    static constexpr engine::EnumMember members[] = {{"BattlePoints", 0}, {"TutorialSetComplete", 1}};
    static constexpr engine::EnumTable table{"TierRewardPip.PipUnlockType", members};
    return table;
}

void TierRewardPip::Describe(engine::TypeBuilder<TierRewardPip>& type) {
    type.Class<TierPip>("TierRewardPip");
    ENGINE_FIELDS(m_battlePointsIcon, m_currencyRewardImage, m_unitRewardImage, m_claimedTick, m_claimedOverlay,
                  m_claimButton, m_rewardCountLabel, m_rootRewardPanel, m_rewardPanelBorder, m_rewardPanelDefaultColor,
                  m_rewardClaimStateOffset, m_currencySpewAnimationSource, m_tooltipSafezoneRect, m_unlockType,
                  m_requiredTutorialSet, m_autoClaim, m_unitCardAnimationEndOffset, m_highlightColour, m_cardFrameImage,
                  m_cardFrameGeneral, m_cardFrameLegendary, m_cardFrameEpic, m_cardFrameRare, m_cardFrameCommon,
                  m_audioOnClaimCurrency, m_audioOnClaimCard);
    type.Operation("OnClicked", &TierRewardPip::OnClicked);
}

int TierRewardPip::RankPointsRequired() const {
    // Replaces the base's own number with that of the item, and gives 0 as long as no item is set.
    return m_rovorodRewardItem ? m_rovorodRewardItem->rankPointsRequired : 0;
}

void TierRewardPip::OnEnabled() {
    // Read anew at each enabling, so a set completed in the meantime unlocks the pip. Pips that go
    // by battle points get their lock in SetupUI instead.
    if (m_unlockType == PipUnlockType::TutorialSetComplete) {
        m_locked = !TutorialProgress::Get().IsSetComplete(m_requiredTutorialSet);
    }
    if (!m_battlePointsIcon) return;
    // Takes back what EnableBattlePointsIcon did: the icon is hidden and the label returns to x 0,
    // with its height kept.
    m_battlePointsIcon->SetActive(false);
    engine::RectTransform& label = m_battlePointsLabel->rectTransform();
    label.SetAnchoredPosition({0, label.AnchoredPosition().y});
}

void TierRewardPip::SetupUI() {
    if (m_rovorodRewardItem && m_unlockType == PipUnlockType::BattlePoints) {
        // The ladder is asked about league tiers only if it has tiers at all.
        const bool ofLeague = CurrentLadder().NumTiers() > 0 && CurrentLadder().IsLeagueTier(m_tier);
        // Reaching the number is enough: a reward at 300 is locked at 299 and open at 300.
        m_locked = Track().HighestRankPoints(ofLeague) < m_rovorodRewardItem->rankPointsRequired;
    }
    // Such a pip turns claimed as soon as it is open, without asking the provider. This must
    // precede the drawing of the tick.
    if (m_autoClaim && !m_locked) m_claimed = true;
    // Drawn before the check for an item, so a pip without a reward still shows its tick.
    ShowPart(m_claimedTick, m_claimed);
    if (!m_rovorodRewardItem) return;
    if (m_battlePointsLabel) m_battlePointsLabel->SetText(std::to_string(m_rovorodRewardItem->rankPointsRequired));
    if (m_rewardCountLabel) m_rewardCountLabel->SetText("x" + std::to_string(m_rovorodRewardItem->amountToGive));
    ShowState();
    ShowReward();
    // Must follow ShowReward, which sets the m_unitDefinition that SetSaturation uses to choose
    // the picture.
    SetSaturation(IsGreyedOut() ? 0 : 1);
}

bool TierRewardPip::IsGreyedOut() const {
    // For a player at tier 3, a locked reward of tier 3 keeps its colours and one of tier 4 turns
    // grey. Tier 0 is never greyed.
    return m_locked && m_tier != 0 && m_tier != DisplayedTier();
}

void TierRewardPip::ShowState() {
    ShowPart(m_claimedTick, m_claimed);
    ShowPart(m_claimedOverlay, m_claimed);
    ShowPart(m_claimButton, IsClaimable());
    RaisePanel(IsClaimable());
}

void TierRewardPip::RaisePanel(bool raised) {
    if (!m_rootRewardPanel) return;
    // Remembered only once, before the first move. Both states are computed from it, so with the
    // default offset of 24 a panel resting at y 10 stands at 34 however often it is raised.
    if (!m_panelAtRest) m_panelAtRest = m_rootRewardPanel->AnchoredPosition();
    m_rootRewardPanel->SetAnchoredPosition(*m_panelAtRest + engine::Vec2{0, raised ? m_rewardClaimStateOffset : 0});
    if (m_rewardPanelBorder) {
        m_rewardPanelBorder->SetColor(raised ? engine::Color{1, 1, 1, 1} : m_rewardPanelDefaultColor);
    }
}

void TierRewardPip::ShowReward() {
    // A known currency wins and leaves the unit null; only otherwise is the unit id looked up. If
    // that finds nothing either, both pictures stay hidden.
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(m_rovorodRewardItem->currencyType);
    m_unitDefinition =
        currency ? nullptr : UnitDefinitionsProvider::Instance()->GetUnitDefinition(m_rovorodRewardItem->unitId);
    ShowPart(m_currencyRewardImage, currency.has_value());
    ShowPart(m_unitRewardImage, m_unitDefinition != nullptr);
    ShowPart(m_cardFrameImage, m_unitDefinition && IsClaimable());
    if (currency) m_currencyRewardImage->SetSprite(CurrencyAssets::GetAssets(*currency).UISprite);
    if (!m_unitDefinition) return;
    UnitMetaDataIndex* const pictures = UnitMetaDataIndex::Instance();
    UnitMetaDataIndex::UnitMetaData* const art =
        pictures ? pictures->GetUnitMetaData(m_unitDefinition->UnitId()) : nullptr;
    // Without art the sprite is cleared, so a reused pip doesn't keep the picture of another unit.
    m_unitRewardImage->SetSprite(art ? art->GetCardSprite() : nullptr);
    if (!m_cardFrameImage) return;
    // The position is the rarity, from 0 for common to 3 for legendary.
    const engine::Ref<engine::Material>* const byRarity[] = {&m_cardFrameCommon, &m_cardFrameRare, &m_cardFrameEpic,
                                                             &m_cardFrameLegendary};
    const int rarity = m_unitDefinition->Rarity();
    const bool isKnown = rarity >= 0 && rarity < std::ssize(byRarity);
    // Generals have a frame of their own whatever their rarity. A rarity outside the table, such
    // as 4, takes the common frame instead of reading past the end.
    m_cardFrameImage->SetMaterial(m_unitDefinition->IsGeneral() ? m_cardFrameGeneral : *byRarity[isKnown ? rarity : 0]);
}

void TierRewardPip::SetSaturation(float saturation) {
    const engine::Ref<engine::Image>& picture = m_unitDefinition ? m_unitRewardImage : m_currencyRewardImage;
    if (picture) picture->OwnMaterial().SetFloat("_Saturation", saturation);
}

void TierRewardPip::RemoveDesaturation() {
    SetSaturation(1);
}

void TierRewardPip::ForceEnableAnimatedCardFrame() {
    // Unlike ShowReward, this shows the frame on locked and claimed cards too, until ShowReward or
    // a successful claim sets it again.
    ShowPart(m_cardFrameImage, m_unitDefinition != nullptr);
}

void TierRewardPip::EnableBattlePointsIcon() {
    m_battlePointsLabel->SetColor(m_highlightColour);
    if (!m_battlePointsIcon) return;
    m_battlePointsIcon->SetActive(true);
    const engine::RectTransform* const icon = engine::RectTransform::Of(*m_battlePointsIcon);
    engine::RectTransform& label = m_battlePointsLabel->rectTransform();
    // Moves the label left by the icon's width, so an icon 40 wide puts it at x -40; without a
    // rectangle it goes to 0.
    label.SetAnchoredPosition({icon ? -icon->GetRect().width : 0, label.AnchoredPosition().y});
}

// --- Taps

void TierRewardPip::OnClicked() {
    // While a claim is under way taps do nothing, so a quick second tap sends no second claim.
    if (!m_rovorodRewardItem || Track().ClaimingReward()) return;
    // Claimed counts before locked: a claimed reward shows its tooltip even if the pip is locked.
    // Past these two lines the pip is open and unclaimed.
    if (m_locked && !m_claimed) return ExplainLock();
    if (m_claimed) return ShowTooltip();
    const auto onEnded = [self = engine::Ref(this)](bool success) {
        // The answer comes later, when the pip may be gone, hence the test.
        if (self) self->OnServerRewardClaimOrFail(success);
    };
    Track().ClaimRovorodReward(m_rovorodRewardItem->rewardId, m_rovorodRewardItem->rankPointsRequired, onEnded, m_tier,
                               CurrentLadder().IsLeagueTier(m_tier));
}

void TierRewardPip::ExplainLock() const {
    const engine::Ref<SimplifiedTooltip> tooltip = SimplifiedTooltip::Instance();
    if (!tooltip || !m_tooltipSafezoneRect) return;
    std::string text;
    // If the tier is reached, only points are missing and the text names the number. For a pip of
    // tier 4, a player at tier 5 reads that text, while one at tier 3 is told that the tier, or
    // league, is still locked.
    if (PlayerManager::Player().Tier() >= m_tier) {
        text =
            QM::Text::GetFormatted("STR_TOOLTIP_ROVOROD_BP_REQUIRED_REWARD", m_rovorodRewardItem->rankPointsRequired);
    } else {
        text = QM::Text::Get(CurrentLadder().IsLeagueTier(m_tier) ? "STR_TOOLTIP_ROVOROD_LEAGUE_LOCKED_REWARD"
                                                                  : "STR_TOOLTIP_ROVOROD_TIER_LOCKED_REWARD");
    }
    tooltip->ShowTextTooltip(text, *m_tooltipSafezoneRect);
}

void TierRewardPip::ShowTooltip() {
    if (m_unitDefinition) {
        if (const auto tooltip = UnitTooltip::Instance()) tooltip->Show(*m_unitDefinition);
        // Returns even if no unit tooltip exists, since a unit has no currency to describe.
        return;
    }
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(m_rovorodRewardItem->currencyType);
    const auto tooltip = CorvaneTooltip::Instance();
    if (!currency || !tooltip) return;
    tooltip->ShowStandardMode(CurrencyHelper::GetFullCurrencyName(*currency),
                              CurrencyHelper::GetTooltipDescription(*currency), m_currencyRewardImage->GetSprite(),
                              engine::RectTransform::Of(sceneObject()), {}, true);
}

void TierRewardPip::OnServerRewardClaimOrFail(bool claimSuccess) {
    // A failed claim changes nothing, so the reward stays claimable and can be tapped again.
    if (!claimSuccess) return;
    m_claimed = true;
    ShowState();
    // ShowState leaves the frame alone, so it has to be hidden here.
    if (m_cardFrameImage) m_cardFrameImage->sceneObject().SetActive(false);
    if (!m_unitDefinition) return ShowClaimedCurrency();
    AudioController::Play(m_audioOnClaimCard);
    ShowRewardDialog();
    // Reached for units only, as currencies have returned above; the callback is optional.
    if (m_claimAnimationCallback) m_claimAnimationCallback();
}

void TierRewardPip::ShowClaimedCurrency() {
    AudioController::Play(m_audioOnClaimCurrency);
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(m_rovorodRewardItem->currencyType);
    if (!currency) return;
    // Shards are presented in the reward dialog, other currencies by the animation below.
    if (CurrencyHelper::IsShardTypeCurrency(*currency)) return ShowRewardDialog();
    if (!m_currencySpewAnimationSource) return;
    m_currencySpewAnimationSource->SetCurrencyType(*currency);
    m_currencySpewAnimationSource->SetEnabled(true);
    m_listening.To(Messages::OnCurrencySpewAnimationComplete, this, &TierRewardPip::OnSpewComplete);
}

void TierRewardPip::OnSpewComplete(CurrencyType /*currency*/) {
    // Switches the source off and stops listening, so the pip no longer reacts to later animations
    // until its next claim.
    m_currencySpewAnimationSource->SetEnabled(false);
    m_listening.Stop();
}

void TierRewardPip::ShowRewardDialog() const {
    // The item is read without a check, which holds because claims start in OnClicked, where a pip
    // without one returns at once.
    DialogDefinition_RewardSuccess("STR_ROVOROD_CLAIMED_DIALOG_TITLE", "STR_ROVOROD_CLAIMED_DIALOG_SUBTITLE", {},
                                   "STR_OK", std::make_shared<RewardItem>(m_rovorodRewardItem->ToRewardItem()), {})
        .EnqueueNow();
}

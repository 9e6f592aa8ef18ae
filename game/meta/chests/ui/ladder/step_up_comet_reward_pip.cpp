/*
 * One reward pip is filled and updated here. SetupCurrency or SetupUnit writes the numbers, picks
 * image or card and ends in UpdateState, which is also called alone when a claim changes the pip.
 * SpewReward later switches on the currency animation, and the message that it is complete
 * switches it off.
 */
#include "game/meta/chests/ui/ladder/step_up_comet_reward_pip.h"

#include "game/core/text/text.h"
#include "game/player/model/currencies.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/parts.h"

void StepUpCometRewardPip::Describe(engine::TypeBuilder<StepUpCometRewardPip>& type) {
    type.Class<engine::Component>("StepUpCometRewardPip");
    ENGINE_FIELDS(m_amountLabel, m_cometCountLabel, m_currencyImage, m_cardView, m_claimedTickbox, m_claimParticles,
                  m_claimBorder, m_currencyAnimationSource, m_progressTweener);
}

void StepUpCometRewardPip::SetupCurrency(const std::string& currencyCode, int amountToGive, int cometsRequired,
                                         bool claimed, bool nextToClaim) {
    ShowNumbers(amountToGive, cometsRequired);
    // A code that isn't found hides the image, while the numbers are still shown.
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(currencyCode);
    if (currency) m_currencyImage->SetSprite(CurrencyAssets::GetAssets(*currency).UISprite);
    ShowPart(m_currencyImage, currency.has_value());
    ShowPart(m_cardView, false);
    // Kept for SpewReward, which does nothing on a pip that was set up for a unit alone.
    m_currencyReward = UICost::FromKVP(currencyCode, amountToGive);
    UpdateState(claimed, nextToClaim);
}

void StepUpCometRewardPip::SetupUnit(const std::string& unitId, int amount, int cometsRequired, bool claimed,
                                     bool nextToClaim) {
    ShowNumbers(amount, cometsRequired);
    ShowPart(m_currencyImage, false);
    ShowPart(m_cardView, true);
    m_cardView->Setup(unitId, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    m_cardView->UpdateState();
    m_cardView->RefreshUI(0);
    UpdateState(claimed, nextToClaim);
}

void StepUpCometRewardPip::ShowNumbers(int amount, int cometsRequired) const {
    m_amountLabel->SetText("x" + std::to_string(amount));
    // The amount label must be there; the comet count is optional. An amount of 50 reads "x50".
    if (m_cometCountLabel) {
        m_cometCountLabel->SetText(std::to_string(cometsRequired) + " " + QM::Text::Get(c_cometsString));
    }
}

void StepUpCometRewardPip::UpdateState(bool claimed, bool nextToClaim) {
    m_isClaimed = claimed;
    // Claimed wins over next: with both set, only the tick is shown.
    ShowPart(m_claimParticles, nextToClaim && !claimed);
    ShowPart(m_claimBorder, nextToClaim && !claimed);
    ShowPart(m_claimedTickbox, claimed);
}

void StepUpCometRewardPip::SpewReward() {
    if (!m_currencyReward || !m_currencyAnimationSource) return;
    m_currencyAnimationSource->SetCurrencyType(m_currencyReward->CurrencyType());
    m_currencyAnimationSource->SetEnabled(true);
    // Listening lasts just until the animation ends.
    m_listening.To(Messages::OnCurrencySpewAnimationComplete, this, &StepUpCometRewardPip::OnSpewComplete);
}

// The currency isn't compared, so the first completed spew of whatever currency ends this one.
void StepUpCometRewardPip::OnSpewComplete(CurrencyType /*currency*/) {
    m_currencyAnimationSource->SetEnabled(false);
    m_listening.Stop();
}

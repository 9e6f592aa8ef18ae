/*
 * Fills in reward lines: an icon with an amount or a count beside it. CurrencyUI looks up the icon
 * by currency and remembers the currency for its tooltip, while RewardSubpanel takes its icon from
 * the caller.
 */
#include "game/player/ui/currencies/reward_lines.h"

#include "game/core/text/text_format.h"
#include "game/player/model/currencies.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

void CurrencyUI::Describe(engine::TypeBuilder<CurrencyUI>& type) {
    type.Class<QM::CachedComponent>("CurrencyUI");
    ENGINE_FIELDS(Image, TextObj);
    type.Operation("ShowTooltip", &CurrencyUI::ShowTooltip);
}

void CurrencyUI::SetCurrency(CurrencyType currencyType, int currentValue) {
    // Kept for ShowTooltip, which can be called long after the line was filled.
    m_currencyType = currencyType;
    m_currentValue = currentValue;
    SetSprite(CurrencyAssets::GetAssets(currencyType).UISprite);
    // N0 writes the number without decimals and SetText puts the plus in front, so 5 becomes +5.
    SetText(QM::Format("{0:N0}", currentValue));
}

void CurrencyUI::ShowTooltip() {
    if (!CorvaneTooltip::Instance()) return;
    CorvaneTooltip::Instance()->ShowStandardMode(CurrencyHelper::GetFullCurrencyName(m_currencyType),
                                                 CurrencyHelper::GetTooltipDescription(m_currencyType),
                                                 Image->GetSprite(), GetComponent<engine::RectTransform>(), {}, true);
}

void RewardSubpanel::Describe(engine::TypeBuilder<RewardSubpanel>& type) {
    type.Class<engine::Component>("RewardSubpanel");
    ENGINE_FIELDS(m_rewardCount, m_rewardIcon);
}

void RewardSubpanel::Init(int rewardCount, engine::Ref<engine::Sprite> rewardIcon) {
    m_rewardCount->SetText(std::to_string(rewardCount));
    m_rewardIcon->SetSprite(rewardIcon);
}

void RewardSubpanel::Init(int rewardCount, engine::Ref<engine::Sprite> rewardIcon, engine::Color rewardIconTint) {
    // The shorter Init sets no colour, so a tint given here stays until another one is set.
    Init(rewardCount, rewardIcon);
    m_rewardIcon->SetColor(rewardIconTint);
}

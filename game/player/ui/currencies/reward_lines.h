/*
 * Declares two small widgets that show what a reward is worth. CurrencyUI can be derived from,
 * RewardSubpanel is simply filled through Init.
 */
#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/core/components/cached_component.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/text/ui_text.h"

// An amount of a currency that the player gets, with a tooltip that explains it.
class CurrencyUI : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<CurrencyUI>& type);

    // An override that does not call this one must set m_currencyType itself, since the tooltip
    // takes its name and description from it.
    virtual void SetCurrency(CurrencyType currencyType, int currentValue);
    // Does nothing here, so callers can use it on a line that has no advert button.
    virtual void SetAdvertButton(bool /*hasAdvert*/, bool /*interactable*/) {}
    void SetSprite(engine::Ref<engine::Sprite> sprite) { Image->SetSprite(sprite); }
    // The plus is added here, so the text comes without a sign.
    void SetText(const std::string& text) { TextObj->SetText("+" + text); }
    void ShowTooltip();

    // Both must be assigned before the line is filled, as the setters use them without a check.
    engine::Ref<engine::Image> Image;
    engine::Ref<UIText> TextObj;

protected:
    CurrencyType m_currencyType = CurrencyType::softCurrency;
    int m_currentValue = 0;
};

// A count beside any icon.
class RewardSubpanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RewardSubpanel>& type);

    void Init(int rewardCount, engine::Ref<engine::Sprite> rewardIcon);
    void Init(int rewardCount, engine::Ref<engine::Sprite> rewardIcon, engine::Color rewardIconTint);

private:
    engine::Ref<UIText> m_rewardCount;
    engine::Ref<engine::Image> m_rewardIcon;
};

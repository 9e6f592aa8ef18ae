#pragma once

#include <functional>
#include <string>

#include "game/frontend/cards/card_view.h"
#include "game/frontend/rewards/content_info_widget.h"
#include "game/meta/chests/records/chest_contents.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/text/ui_text.h"

// So much of a currency: its picture, "x120", and a tooltip on a tap.
class ContentInfoCurrency : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoCurrency>& type);

    enum class NumberFormat { NumberOnly, NumberAndSmallShardType, Full, Icon };
    enum class SubtitleMode { NoSubtitle, CurrencyDescription, StoreCometPurchasePotential, Best, CurrencyName };
    friend const engine::EnumTable& EnumTableOf(NumberFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    void Init(CurrencyType currencyType, const CurrencyDropData& drop, NumberFormat numberFormat, XFormat xFormat,
              SubtitleMode subtitleMode, bool thousandSeparators);
    void Init(CurrencyType currencyType, int amount, bool thousandSeparators);
    void OnClicked() { DisplayRewardTooltip({}); }
    void DisplayRewardTooltip(std::function<void()> onDismissed) const;

private:
    engine::Ref<engine::Image> m_icon;
    engine::Ref<UIText> m_amountText;

    CurrencyType m_currencyType = CurrencyType::softCurrency;
};

// So many copies of a card.
class ContentInfoUnit : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoUnit>& type);

    enum class NumberFormat { NumberOnly, NumberAndUnitName };
    enum class SubtitleMode { NoSubtitle, UnitName };
    friend const engine::EnumTable& EnumTableOf(NumberFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    void Init(const std::string& unitId, int amountToGive, NumberFormat numberFormat, XFormat xFormat,
              SubtitleMode subtitleMode);
    void Init(const std::string& unitId, int amount);  // "x20"
    SimpleFrontEndCardView* CardView() const { return m_cardView.Get(); }
    void DisplayRewardTooltip(std::function<void()> onDismissed) const;

private:
    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<UIText> m_amountText;
};

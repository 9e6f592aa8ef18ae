#include "game/frontend/rewards/content_info.h"

#include <utility>

#include "game/frontend/cards/unit_tooltip.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/model/currencies.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"

void ContentInfoCurrency::Describe(engine::TypeBuilder<ContentInfoCurrency>& type) {
    type.Class<ContentInfoWidget>("ContentInfoCurrency");
    type.Field("m_icon", &ContentInfoCurrency::m_icon);
    type.Field("m_amountText", &ContentInfoCurrency::m_amountText);
    type.Operation("OnClicked", &ContentInfoCurrency::OnClicked);
}

const engine::EnumTable& EnumTableOf(ContentInfoCurrency::NumberFormat) {
    static constexpr engine::EnumMember members[] = {
        {"NumberOnly", 0}, {"NumberAndSmallShardType", 1}, {"Full", 2}, {"Icon", 3}};
    static constexpr engine::EnumTable table{"ContentInfoCurrency.NumberFormat", members};
    return table;
}

const engine::EnumTable& EnumTableOf(ContentInfoCurrency::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {{"NoSubtitle", 0},
                                                     {"CurrencyDescription", 1},
                                                     {"StoreCometPurchasePotential", 2},
                                                     {"Best", 3},
                                                     {"CurrencyName", 4}};
    static constexpr engine::EnumTable table{"ContentInfoCurrency.SubtitleMode", members};
    return table;
}

void ContentInfoCurrency::Init(CurrencyType currencyType, const CurrencyDropData& drop, NumberFormat /*numberFormat*/,
                               XFormat /*xFormat*/, SubtitleMode /*subtitleMode*/, bool thousandSeparators) {
    Init(currencyType, drop.MinDrop(), thousandSeparators);
}

void ContentInfoCurrency::Init(CurrencyType currencyType, int amount, bool thousandSeparators) {
    m_currencyType = currencyType;
    m_icon->SetSprite(CurrencyAssets::GetAssets(currencyType).LargeUISprite);
    m_amountText->SetText(FormatLabel(thousandSeparators ? "x{0:N0}" : "x{0}", amount));
}

void ContentInfoCurrency::DisplayRewardTooltip(std::function<void()> onDismissed) const {
    if (!CorvaneTooltip::Instance()) return;
    const CurrencyAssetSet& assets = CurrencyAssets::GetAssets(m_currencyType);
    CorvaneTooltip::Instance()->ShowStandardMode(
        assets.GetNameString(), CurrencyHelper::GetTooltipDescription(m_currencyType), assets.UISprite,
        engine::RectTransform::Of(sceneObject()), std::move(onDismissed), true);
}

void ContentInfoUnit::Describe(engine::TypeBuilder<ContentInfoUnit>& type) {
    type.Class<ContentInfoWidget>("ContentInfoUnit");
    type.Field("m_cardView", &ContentInfoUnit::m_cardView);
    type.Field("m_amountText", &ContentInfoUnit::m_amountText);
}

const engine::EnumTable& EnumTableOf(ContentInfoUnit::NumberFormat) {
    static constexpr engine::EnumMember members[] = {{"NumberOnly", 0}, {"NumberAndUnitName", 1}};
    static constexpr engine::EnumTable table{"ContentInfoUnit.NumberFormat", members};
    return table;
}

const engine::EnumTable& EnumTableOf(ContentInfoUnit::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {{"NoSubtitle", 0}, {"UnitName", 1}};
    static constexpr engine::EnumTable table{"ContentInfoUnit.SubtitleMode", members};
    return table;
}

void ContentInfoUnit::Init(const std::string& unitId, int amountToGive, NumberFormat /*numberFormat*/,
                           XFormat /*xFormat*/, SubtitleMode /*subtitleMode*/) {
    Init(unitId, amountToGive);
}

void ContentInfoUnit::Init(const std::string& unitId, int amount) {
    m_cardView->Setup(unitId, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    m_cardView->ShowTooltipWhenClicked = true;
    m_cardView->UpdateState();
    m_cardView->RefreshUI(0);
    m_amountText->SetText(FormatLabel("x{0}", amount));
}

void ContentInfoUnit::DisplayRewardTooltip(std::function<void()> onDismissed) const {
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(m_cardView->UnitID());
    if (unit && UnitTooltip::Instance()) UnitTooltip::Instance()->Show(*unit, nullptr, std::move(onDismissed));
}

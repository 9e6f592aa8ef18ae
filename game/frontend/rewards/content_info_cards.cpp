#include "game/frontend/rewards/content_info_cards.h"

void ContentInfoGachaCard::Describe(engine::TypeBuilder<ContentInfoGachaCard>& type) {
    type.Class<ContentInfoWidget>("ContentInfoGachaCard");
    type.Operation("OnClicked", &ContentInfoGachaCard::OnClicked);
}

const engine::EnumTable& EnumTableOf(ContentInfoGachaCard::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {{"NoSubtitle", 0}, {"CardName", 1}};
    static constexpr engine::EnumTable table{"ContentInfoGachaCard.SubtitleMode", members};
    return table;
}

void ContentInfoGachaCard::Init(std::optional<UnitStackType> /*stackType*/,
                                const IGachaDroppableNumbers& /*dropNumbers*/, bool /*minimalString*/,
                                XFormat /*xFormat*/, SubtitleMode /*subtitleMode*/, bool /*showChanceDivider*/,
                                RarityColors::SpriteType /*iconSpriteType*/) {}

void ContentInfoGachaCard::Init(std::optional<UnitStackType> stackType, int totalAmount, bool minimalString,
                                XFormat xFormat, SubtitleMode subtitleMode) {
    Init(stackType, DroppableUnitStack(static_cast<float>(totalAmount)), minimalString, xFormat, subtitleMode, false,
         RarityColors::SpriteType::Standard);
}

void ContentInfoGachaCard::ToggleChanceDivider(bool /*shown*/) {}
void ContentInfoGachaCard::OnClicked() {}

void ContentInfoUnitChance::Describe(engine::TypeBuilder<ContentInfoUnitChance>& type) {
    type.Class<ContentInfoWidget>("ContentInfoUnitChance");
    type.Operation("OnClicked", &ContentInfoUnitChance::OnClicked);
    type.Field("m_cardView", &ContentInfoUnitChance::m_cardView);
}

const engine::EnumTable& EnumTableOf(ContentInfoUnitChance::CountTextFormat) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"CountOnly", 1}};
    static constexpr engine::EnumTable table{"ContentInfoUnitChance.CountTextFormat", members};
    return table;
}

const engine::EnumTable& EnumTableOf(ContentInfoUnitChance::ChanceTextFormat) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"PercentageOnly", 1}, {"PercentageAndWord", 2}, {"PercentageAndWordAndUnitName", 3}};
    static constexpr engine::EnumTable table{"ContentInfoUnitChance.ChanceTextFormat", members};
    return table;
}

const engine::EnumTable& EnumTableOf(ContentInfoUnitChance::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {
        {"NoSubtitle", 0}, {"UnitName", 1}, {"UpsellUnitName", 2}, {"UpsellUnitNameAndPercentage", 3}};
    static constexpr engine::EnumTable table{"ContentInfoUnitChance.SubtitleMode", members};
    return table;
}

void ContentInfoUnitChance::Init(const std::string& /*unitId*/, int /*unitCount*/, float /*percentageFraction*/,
                                 CountTextFormat /*countFormat*/, ChanceTextFormat /*chanceFormat*/,
                                 XFormat /*xFormat*/, SubtitleMode /*subtitleMode*/) {}
void ContentInfoUnitChance::SetOptionalRarityElements() {}
void ContentInfoUnitChance::OnClicked() {}

void ContentInfoUnitChance_OLD::Describe(engine::TypeBuilder<ContentInfoUnitChance_OLD>& type) {
    type.Class<ContentInfoWidget>("ContentInfoUnitChance_OLD");
    type.Operation("OnClicked", &ContentInfoUnitChance_OLD::OnClicked);
    type.Field("m_cardView", &ContentInfoUnitChance_OLD::m_cardView);
}

const engine::EnumTable& EnumTableOf(ContentInfoUnitChance_OLD::NumberFormat) {
    static constexpr engine::EnumMember members[] = {{"PercentageOnly", 0},
                                                     {"PercentageAndWord", 1},
                                                     {"PercentageAndWordAndUnitName", 2},
                                                     {"UnitNameOnly", 3},
                                                     {"CountOnly", 4}};
    static constexpr engine::EnumTable table{"ContentInfoUnitChance_OLD.NumberFormat", members};
    return table;
}

const engine::EnumTable& EnumTableOf(ContentInfoUnitChance_OLD::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {
        {"NoSubtitle", 0}, {"UnitName", 1}, {"UpsellRarity", 2}, {"UpsellRarityAndPercentage", 3}};
    static constexpr engine::EnumTable table{"ContentInfoUnitChance_OLD.SubtitleMode", members};
    return table;
}

void ContentInfoUnitChance_OLD::Init(const std::string& /*unitId*/, int /*unitCount*/, float /*percentageFraction*/,
                                     NumberFormat /*numberFormat*/, XFormat /*xFormat*/,
                                     SubtitleMode /*subtitleMode*/) {}
void ContentInfoUnitChance_OLD::SetOptionalRarityElements() {}
void ContentInfoUnitChance_OLD::OnClicked() {}

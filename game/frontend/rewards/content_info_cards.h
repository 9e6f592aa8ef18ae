#pragma once

#include <optional>
#include <string>

#include "game/frontend/cards/card_view.h"
#include "game/frontend/rewards/content_info_widget.h"
#include "game/meta/chests/records/chest_contents.h"
#include "game/widgets/display/rarity/rarity_colors.h"

// So many cards of a rarity, or generals.
class ContentInfoGachaCard : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoGachaCard>& type);

    enum class SubtitleMode { NoSubtitle, CardName };
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    // Without a kind only the picture changes.
    void Init(std::optional<UnitStackType> stackType, const IGachaDroppableNumbers& dropNumbers, bool minimalString,
              XFormat xFormat, SubtitleMode subtitleMode, bool showChanceDivider,
              RarityColors::SpriteType iconSpriteType);
    void Init(std::optional<UnitStackType> stackType, int totalAmount, bool minimalString, XFormat xFormat,
              SubtitleMode subtitleMode);
    void ToggleChanceDivider(bool shown);
    void OnClicked();
};

// One named card, with the chance to get it.
class ContentInfoUnitChance : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoUnitChance>& type);

    enum class CountTextFormat { None, CountOnly };
    enum class ChanceTextFormat { None, PercentageOnly, PercentageAndWord, PercentageAndWordAndUnitName };
    enum class SubtitleMode { NoSubtitle, UnitName, UpsellUnitName, UpsellUnitNameAndPercentage };
    friend const engine::EnumTable& EnumTableOf(CountTextFormat);
    friend const engine::EnumTable& EnumTableOf(ChanceTextFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    void Init(const std::string& unitId, int unitCount, float percentageFraction, CountTextFormat countFormat,
              ChanceTextFormat chanceFormat, XFormat xFormat, SubtitleMode subtitleMode);
    SimpleFrontEndCardView* CardView() const { return m_cardView.Get(); }
    void SetOptionalRarityElements();
    void OnClicked();

private:
    engine::Ref<SimpleFrontEndCardView> m_cardView;
};

// The older form of it, for the paged preview.
class ContentInfoUnitChance_OLD : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoUnitChance_OLD>& type);

    enum class NumberFormat {
        PercentageOnly,
        PercentageAndWord,
        PercentageAndWordAndUnitName,
        UnitNameOnly,
        CountOnly
    };
    enum class SubtitleMode { NoSubtitle, UnitName, UpsellRarity, UpsellRarityAndPercentage };
    friend const engine::EnumTable& EnumTableOf(NumberFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    void Init(const std::string& unitId, int unitCount, float percentageFraction, NumberFormat numberFormat,
              XFormat xFormat, SubtitleMode subtitleMode);
    SimpleFrontEndCardView* CardView() const { return m_cardView.Get(); }
    void SetOptionalRarityElements();
    void OnClicked();

private:
    engine::Ref<SimpleFrontEndCardView> m_cardView;
};

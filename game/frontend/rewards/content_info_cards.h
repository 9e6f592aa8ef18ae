/*
 * Declares three widgets for the contents of chests and offers, and the small helper that colours
 * a card by rarity. ContentInfoGachaCard keeps the rarity itself, while the two unit widgets take
 * it from the unit that their base class looks up. In each of them Init is the entry point, and
 * the private string builders only make text from the state that Init has prepared. The
 * EnumTableOf functions give names to the modes.
 */
#pragma once

#include <optional>
#include <string>

#include "game/frontend/rewards/content_info_named_unit.h"
#include "game/meta/chests/records/chest_contents.h"
#include "game/widgets/display/rarity/rarity_colors.h"

// The frame and the ground of a card in the look of its rarity; a template may lack either.
struct RarityDress {
    // Const although it repaints the card: the images it refers to change, not the references held
    // here.
    void SetGeneral(const RarityColors& colors) const;
    // The level picks frame material, frame sprite and background sprite together, so the parts
    // cannot show different rarities.
    void SetRarity(const RarityColors& colors, RarityColors::Level rarity) const;

    // The order matters, as the struct is built from a bare list: frame first, then background.
    // Both have the same type, so swapping them would still compile.
    engine::Ref<engine::Image> frame, background;
};

// So many cards of a rarity, or generals.
class ContentInfoGachaCard : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoGachaCard>& type);

    enum class SubtitleMode { NoSubtitle, CardName };
    // As a friend declared inside the class, the function is found through the type of its
    // argument, with no need to name the class. This holds for the other tables too.
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    // Without a kind nothing changes. The standard pictures are shown, whatever the sprite type.
    void Init(std::optional<UnitStackType> stackType, const IGachaDroppableNumbers& dropNumbers, bool minimalString,
              XFormat xFormat, SubtitleMode subtitleMode, bool showChanceDivider,
              RarityColors::SpriteType iconSpriteType);
    // For a fixed number of cards. It goes through the longer Init with the chance divider off.
    void Init(std::optional<UnitStackType> stackType, int totalAmount, bool minimalString, XFormat xFormat,
              SubtitleMode subtitleMode);
    void ShowTotal(int cards) const;  // of whatever rarity; the picture stays that of the template
    void ToggleChanceDivider(bool shown);
    void OnClicked();

private:
    // Also stores the rarity for the text ids, so it does more than paint.
    void ShowLookOf(UnitStackType stackType);
    std::string MinimalLine(const IGachaDroppableNumbers& drop) const;
    std::string FullLine(const IGachaDroppableNumbers& drop, XFormat xFormat) const;
    // Valid only after Init has set the kind; before that it speaks of the default rarity.
    std::string RarityInIds() const;
    std::string TitleId() const;

    engine::Ref<engine::Image> m_contentImage, m_gachaCardFrame, m_backgroundPanel;
    engine::Ref<RarityColors> m_rarityColors;
    engine::Ref<engine::SceneObject> m_chanceDivider;
    // Changes more than the picture: the minimal line shrinks to a small x and the lower bound,
    // and the tooltip gains a description.
    bool m_useMysteryRarityImages = false;

    // Set anew by each Init. While it is true, m_rarity has no meaning.
    bool m_isGeneral = false;
    CardEnums::Rarity m_rarity = CardEnums::Rarity::Common;
};

// One named card, with the chance to get it.
class ContentInfoUnitChance : public ContentInfoNamedUnit {
public:
    static void Describe(engine::TypeBuilder<ContentInfoUnitChance>& type);

    static constexpr const char* c_strId_percentage = "STR_PERCENTAGE";
    static constexpr const char* c_strId_percentageChance = "STR_COMET_UNIT_CHANCE_NOEXCL";
    static constexpr const char* c_strId_percentageChanceOf = "STR_COMET_DETAILS_CHANCE_OF";
    static constexpr const char* c_strId_percentageChanceToWin = "STR_EVENTS_UPSELL";

    enum class CountTextFormat { None, CountOnly };
    enum class ChanceTextFormat { None, PercentageOnly, PercentageAndWord, PercentageAndWordAndUnitName };
    enum class SubtitleMode { NoSubtitle, UnitName, UpsellUnitName, UpsellUnitNameAndPercentage };
    friend const engine::EnumTable& EnumTableOf(CountTextFormat);
    friend const engine::EnumTable& EnumTableOf(ChanceTextFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    void Init(const std::string& unitId, int unitCount, float percentageFraction, CountTextFormat countFormat,
              ChanceTextFormat chanceFormat, XFormat xFormat, SubtitleMode subtitleMode);
    // Takes the colours from the current unit, so it belongs after a unit has been shown; Init
    // calls it last.
    void SetOptionalRarityElements();

private:
    // The percentage is already multiplied by 100, here and in Subtitle.
    std::string ChanceLine(float percentage, ChanceTextFormat format) const;
    std::string Subtitle(float percentage, SubtitleMode mode) const;

    engine::Ref<UIText> m_dropChanceText;
    engine::Ref<engine::Image> m_gachaCardFrame, m_backgroundPanel;
    engine::Ref<RarityColors> m_rarityColors;
};

// The older form of it, for the paged preview.
class ContentInfoUnitChance_OLD : public ContentInfoNamedUnit {
public:
    static void Describe(engine::TypeBuilder<ContentInfoUnitChance_OLD>& type);

    // The numbers differ from those of ChanceTextFormat above: PercentageOnly is 0 here and 1
    // there. Values must not be cast from one to the other.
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
    void SetOptionalRarityElements();

private:
    // The percentage comes as finished text, so it is put in front of the words without further
    // formatting.
    std::string MainLine(const std::string& percentage, int unitCount, NumberFormat format) const;
    std::string Subtitle(const std::string& percentage, SubtitleMode mode) const;
    std::string RarityUpsell() const;

    engine::Ref<engine::Image> m_gachaCardFrame, m_backgroundPanel;
    engine::Ref<RarityColors> m_rarityColors;
};

/*
 * Fills the cards that tell what a chest or offer holds: a stack of cards of one rarity, or one
 * named unit with its chance. Each Init first settles the look or the unit, then builds the texts,
 * because the texts read state stored by that first step (m_isGeneral and m_rarity, or the unit id
 * kept in the base class). Text ids are put together from the rarity name and looked up through
 * QM::Text, then filled by FormatLabel. RarityDress is shared by the three widgets, so frame and
 * background are coloured in one place.
 */
#include "game/frontend/rewards/content_info_cards.h"

#include "engine/base/letter_case.h"
#include "game/core/text/capitals.h"
#include "game/core/text/text.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

// The id is looked up first and the text found then serves as the format, so the arguments must
// suit the placeholders of that text.
template <class... Arguments>
std::string FilledText(const std::string& id, const Arguments&... arguments) {
    return FormatLabel(QM::Text::Get(id), arguments...);
}

// An unknown unit leaves frame and background as they were, so a widget that is used again keeps
// its former colours. Generals are tested first because they have a look of their own, whatever
// their Rarity() says.
void Dress(const RarityDress& dress, const RarityColors& colors, const UnitDefinition* unit) {
    if (!unit) return;
    if (unit->IsGeneral()) return dress.SetGeneral(colors);
    dress.SetRarity(colors, unit->Rarity());
}

}  // namespace

void RarityDress::SetGeneral(const RarityColors& colors) const {
    if (frame) {
        frame->SetMaterial(colors.GetCardFrameMaterialForGeneral());
        frame->SetSprite(colors.GetCardFrameSpriteForGeneral());
    }
    if (background) background->SetSprite(colors.GetBackgroundPanelSpriteForGeneral());
}

void RarityDress::SetRarity(const RarityColors& colors, RarityColors::Level rarity) const {
    if (frame) {
        frame->SetMaterial(colors.GetCardFrameMaterialForRarity(rarity));
        frame->SetSprite(colors.GetCardFrameSpriteForRarity(rarity));
    }
    if (background) background->SetSprite(colors.GetBackgroundPanelSpriteForRarity(rarity));
}

// --- A stack of cards

void ContentInfoGachaCard::Describe(engine::TypeBuilder<ContentInfoGachaCard>& type) {
    type.Class<ContentInfoWidget>("ContentInfoGachaCard");
    ENGINE_FIELDS(m_contentImage, m_gachaCardFrame, m_backgroundPanel, m_rarityColors, m_chanceDivider,
                  m_useMysteryRarityImages);
    type.Operation("OnClicked", &ContentInfoGachaCard::OnClicked);
}

// The numbers must stay equal to those of the enumerators in the header, which count from 0 in
// order of declaration. Whoever inserts or moves an enumerator there has to change this table too;
// the same holds for the other tables below.
const engine::EnumTable& EnumTableOf(ContentInfoGachaCard::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {{"NoSubtitle", 0}, {"CardName", 1}};
    static constexpr engine::EnumTable table{"ContentInfoGachaCard.SubtitleMode", members};
    return table;
}

// Works in a fixed order: kind, look, main line, subtitle, divider. An empty stackType compares
// unequal to general and ends the method before a picture or text is touched. An empty subtitle
// text hides the second line rather than showing a blank one.
void ContentInfoGachaCard::Init(std::optional<UnitStackType> stackType, const IGachaDroppableNumbers& dropNumbers,
                                bool minimalString, XFormat xFormat, SubtitleMode subtitleMode, bool showChanceDivider,
                                RarityColors::SpriteType /*iconSpriteType*/) {
    m_isGeneral = stackType == UnitStackType::general;
    if (!stackType) return;
    // Has to come before the texts, since it stores m_rarity, from which FullLine and TitleId
    // build their ids.
    ShowLookOf(*stackType);
    SetMainText(minimalString ? MinimalLine(dropNumbers) : FullLine(dropNumbers, xFormat));
    SetAndShowSubtitle(subtitleMode == SubtitleMode::CardName ? QM::Text::Get(TitleId()) : "");
    ToggleChanceDivider(showChanceDivider);
}

// Wraps the plain number in a DroppableUnitStack, so that both overloads share one path, and
// leaves the chance divider hidden.
void ContentInfoGachaCard::Init(std::optional<UnitStackType> stackType, int totalAmount, bool minimalString,
                                XFormat xFormat, SubtitleMode subtitleMode) {
    Init(stackType, DroppableUnitStack(static_cast<float>(totalAmount)), minimalString, xFormat, subtitleMode, false,
         RarityColors::SpriteType::Standard);
}

void ContentInfoGachaCard::ShowLookOf(UnitStackType stackType) {
    // A specific unit has no rarity picture to pick here, so image, frame, background and m_rarity
    // stay as they are.
    if (stackType == UnitStackType::specificUnit) return;
    const RarityDress dress{m_gachaCardFrame, m_backgroundPanel};
    if (m_isGeneral) {
        m_contentImage->SetSprite(m_useMysteryRarityImages
                                      ? m_rarityColors->GetMysterySpriteForGeneral()
                                      : m_rarityColors->GetGeneralSprite(RarityColors::SpriteType::Standard));
        // Leaves before m_rarity is set: for generals that field keeps an older value, and
        // RarityInIds looks at m_isGeneral first for this reason.
        return dress.SetGeneral(*m_rarityColors);
    }
    // The cast relies on the remaining values of UnitStackType having the same numbers as the
    // rarities. A new kind of stack needs a branch of its own above this line.
    m_rarity = static_cast<CardEnums::Rarity>(stackType);
    m_contentImage->SetSprite(m_useMysteryRarityImages
                                  ? m_rarityColors->GetMysterySpriteForRarity(m_rarity)
                                  : m_rarityColors->GetSpriteForRarity(m_rarity, RarityColors::SpriteType::Standard));
    dress.SetRarity(*m_rarityColors, m_rarity);
}

// With mystery pictures only the lower bound is shown, behind a small x, even if the drop has a
// range. Otherwise a drop of 2 to 4 gives "2 - 4", and one without a range gives the bare number.
std::string ContentInfoGachaCard::MinimalLine(const IGachaDroppableNumbers& drop) const {
    if (m_useMysteryRarityImages) return MarkOf(XFormat::SmallX) + std::to_string(drop.MinDrop());
    return drop.HasRange() ? FormatLabel("{0} - {1}", drop.MinDrop(), drop.MaxDrop()) : std::to_string(drop.MinDrop());
}

// The number is made first, with no spaces in a range: 2 to 4 gives "2-4". It then fills the card
// text of the rarity.
std::string ContentInfoGachaCard::FullLine(const IGachaDroppableNumbers& drop, XFormat xFormat) const {
    const std::string number =
        drop.HasRange() ? FormatLabel("{0}-{1}", drop.MinDrop(), drop.MaxDrop()) : std::to_string(drop.MinDrop());
    const std::string text = QM::Text::Get("STR_STORE_CARDBUNDLE_" + RarityInIds() + "CARD");
    // Capitals are applied to the text before it is filled, and the mark is added last. The x and
    // its markup tags therefore keep their small letters.
    return MarkOf(xFormat) + FormatLabel(QM::InCapitals(text), number);
}

// Gives the part of a text id that names the rarity, in capitals: a rarity named Common gives
// "COMMON", and FullLine then asks for "STR_STORE_CARDBUNDLE_COMMONCARD". Renaming a rarity
// therefore changes which texts are looked up.
std::string ContentInfoGachaCard::RarityInIds() const {
    return m_isGeneral ? "GENERAL" : engine::UpperCase(engine::EnumName(m_rarity));
}

// The two ids follow different patterns: generals have a fixed id ending in _SINGULAR, while
// rarities have TITLE in theirs, as in "STR_STORE_TITLE_CARDBUNDLE_COMMONCARD". Used both for the
// subtitle and as the heading of the tooltip.
std::string ContentInfoGachaCard::TitleId() const {
    return m_isGeneral ? "STR_STORE_CARDBUNDLE_GENERALCARD_SINGULAR"
                       : "STR_STORE_TITLE_CARDBUNDLE_" + RarityInIds() + "CARD";
}

// Needs no Init before it, as it reads neither the rarity nor the general flag. A total of 12
// gives "x12".
void ContentInfoGachaCard::ShowTotal(int cards) const {
    SetMainText(MarkOf(XFormat::JustX) + std::to_string(cards));
    HideSubtitle();
}

void ContentInfoGachaCard::ToggleChanceDivider(bool shown) {
    ShowPart(m_chanceDivider, shown);
}

// Shows the sprite that the card has at this moment, so the tooltip matches a mystery picture as
// well as a standard one. Only mystery cards pass an id for a description; for the others it is
// empty.
void ContentInfoGachaCard::OnClicked() {
    if (!CorvaneTooltip::Instance()) return;
    const std::string description = m_useMysteryRarityImages ? "STR_MYSTERY_" + RarityInIds() + "_TOOLTIP" : "";
    CorvaneTooltip::Instance()->ShowStandardMode(TitleId(), description, m_contentImage->GetSprite(),
                                                 engine::RectTransform::Of(sceneObject()));
}

// --- One named card

void ContentInfoUnitChance::Describe(engine::TypeBuilder<ContentInfoUnitChance>& type) {
    type.Class<ContentInfoNamedUnit>("ContentInfoUnitChance");
    ENGINE_FIELDS(m_dropChanceText, m_gachaCardFrame, m_backgroundPanel, m_rarityColors);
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

void ContentInfoUnitChance::Init(const std::string& unitId, int unitCount, float percentageFraction,
                                 CountTextFormat /*countFormat*/, ChanceTextFormat chanceFormat, XFormat xFormat,
                                 SubtitleMode subtitleMode) {
    const float percentage = percentageFraction * 100;
    // Stores the unit id that the name, the subtitle and the rarity dress below look up, so it
    // must stay ahead of them.
    ShowUnit(unitId, SimpleFrontEndCardView::DisplayContext::DailyDeals, Picture::BesideCard);
    SetMainText(MarkOf(xFormat) + FormatLabel("{0:N0}", unitCount));
    if (m_dropChanceText) m_dropChanceText->SetText(ChanceLine(percentage, chanceFormat));
    SetAndShowSubtitle(Subtitle(percentage, subtitleMode));
    SetOptionalRarityElements();
}

// Expects a percentage, not a fraction. Formats without a case of their own, None among them, give
// the bare percentage.
std::string ContentInfoUnitChance::ChanceLine(float percentage, ChanceTextFormat format) const {
    switch (format) {
        case ChanceTextFormat::PercentageAndWord:
            return FilledText(c_strId_percentageChance, percentage);
        case ChanceTextFormat::PercentageAndWordAndUnitName:  // a format that leaves room for the name
            // Fills the text in two passes: the first puts in the percentage, the second takes the
            // result as a new format with the name as its argument 0.
            return FormatLabel(FilledText(c_strId_percentageChanceOf, percentage), NameInCapitals());
        default:
            return FilledText(c_strId_percentage, percentage);
    }
}

std::string ContentInfoUnitChance::Subtitle(float percentage, SubtitleMode mode) const {
    // A known unit appears here under its name as written, not in capitals. For an unknown one
    // NameInCapitals supplies the bracketed notice with the id.
    const auto upsell = [this] {
        return FilledText(c_strId_percentageChanceToWin, Unit() ? Unit()->UnitName() : NameInCapitals());
    };
    switch (mode) {
        case SubtitleMode::UpsellUnitNameAndPercentage:
            return FilledText(c_strId_percentage, percentage) + " " + upsell();
        case SubtitleMode::UpsellUnitName:
            return upsell();
        case SubtitleMode::UnitName:
            return NameInCapitals();
        default:
            return {};
    }
}

// Reads the unit set by the last ShowUnit. Frame and background may be absent, but m_rarityColors
// must be set, as it is dereferenced even when the unit is unknown.
void ContentInfoUnitChance::SetOptionalRarityElements() {
    Dress({m_gachaCardFrame, m_backgroundPanel}, *m_rarityColors, Unit());
}

// --- Its older form

void ContentInfoUnitChance_OLD::Describe(engine::TypeBuilder<ContentInfoUnitChance_OLD>& type) {
    type.Class<ContentInfoNamedUnit>("ContentInfoUnitChance_OLD");
    ENGINE_FIELDS(m_gachaCardFrame, m_backgroundPanel, m_rarityColors);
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

// Here the percentage is made into text at once, and both lines reuse that text. ShowUnit again
// has to run before the lines that need the unit's name or rarity.
void ContentInfoUnitChance_OLD::Init(const std::string& unitId, int unitCount, float percentageFraction,
                                     NumberFormat numberFormat, XFormat xFormat, SubtitleMode subtitleMode) {
    const std::string percentage = FilledText("STR_PERCENTAGE", percentageFraction * 100);
    ShowUnit(unitId, SimpleFrontEndCardView::DisplayContext::DailyDeals, Picture::BesideCard);
    // The mark precedes every format, names included, so a caller who wants a bare name or
    // percentage passes NoX.
    SetMainText(MarkOf(xFormat) + MainLine(percentage, unitCount, numberFormat));
    SetAndShowSubtitle(Subtitle(percentage, subtitleMode));
    SetOptionalRarityElements();
}

std::string ContentInfoUnitChance_OLD::MainLine(const std::string& percentage, int unitCount,
                                                NumberFormat format) const {
    switch (format) {
        case NumberFormat::PercentageAndWord:
            return percentage + " #CHANCE#";
        case NumberFormat::PercentageAndWordAndUnitName:
            return percentage + " #CHANCE# : " + NameInCapitals();
        case NumberFormat::UnitNameOnly:
            return NameInCapitals();
        case NumberFormat::CountOnly:
            return FormatLabel("{0:N0}", unitCount);
        default:
            return percentage;
    }
}

// An unknown unit gives an empty UnitName subtitle, which hides the line; in ContentInfoUnitChance
// the same mode shows the bracketed notice instead.
std::string ContentInfoUnitChance_OLD::Subtitle(const std::string& percentage, SubtitleMode mode) const {
    switch (mode) {
        case SubtitleMode::UpsellRarityAndPercentage:
            return percentage + " " + RarityUpsell();
        case SubtitleMode::UpsellRarity:
            return RarityUpsell();
        case SubtitleMode::UnitName:
            return NameOr("");
        default:
            return {};
    }
}

// Advertises the rarity rather than the unit: a general leads to "STR_EVENTS_GENERALUPSELL". The
// static_cast needs the unit's rarity numbers to agree with CardEnums::Rarity.
std::string ContentInfoUnitChance_OLD::RarityUpsell() const {
    if (!Unit()) return NameInCapitals();
    const std::string kind = Unit()->IsGeneral()
                                 ? "general"
                                 : std::string(engine::EnumName(static_cast<CardEnums::Rarity>(Unit()->Rarity())));
    // A number without a name in the rarity table would give an id with a gap in it, so the number
    // itself is shown in brackets instead.
    if (kind.empty()) return "[unknown rarity: " + std::to_string(Unit()->Rarity()) + "]";
    return QM::Text::Get("STR_EVENTS_" + engine::UpperCase(kind) + "UPSELL");
}

void ContentInfoUnitChance_OLD::SetOptionalRarityElements() {
    Dress({m_gachaCardFrame, m_backgroundPanel}, *m_rarityColors, Unit());
}

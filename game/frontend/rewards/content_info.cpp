/*
 * Fills reward widgets with a picture, a main line and a subtitle, either for an amount of a
 * currency or for copies of a card. Each Init first settles what is shown, the currency type or
 * the unit, and then builds the texts from it, with the formats chosen by the caller. Currency
 * texts and pictures are found by ids made from the enum's names, so those names must match the
 * content. Shards can also say how many store chests they would buy, worked out from the store's
 * present price.
 */
#include "game/frontend/rewards/content_info.h"

#include <algorithm>
#include <utility>

#include "engine/base/letter_case.h"
#include "game/core/services/named_asset.h"
#include "game/core/text/capitals.h"
#include "game/core/text/string_extension_methods.h"
#include "game/core/text/text.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/player/model/currencies.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/label_format.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

constexpr const char* c_currencyPicturesBundle = "ui/generic_ui";

// The id follows the enum entry's name, so an entry named softCurrency asks for STR_SOFTCURRENCY.
// Renaming an entry means renaming its texts, and its picture below, as well.
std::string CurrencyTextId(CurrencyType type) {
    return "STR_" + engine::UpperCase(engine::EnumName(type));
}

engine::Sprite* StandardPictureOf(CurrencyType type) {
    return QM::LoadByName<engine::Sprite>(c_currencyPicturesBundle, "ui/generic/",
                                          std::string(engine::EnumName(type)) + "_storeContentInfo");
}

// "Opens 2 epic comets": how many of the store's chests so many shards buy. Empty where there is nothing to say.
std::string ChestsBoughtBy(CurrencyType shards, int amount) {
    // Only shards are weighed against a chest; other currencies get no such line.
    if (!CurrencyHelper::IsShardTypeCurrency(shards)) return {};
    const StoreItemPtr chest = StoreManager::Instance()->GetPrimaryStoreItemForCurrency(shards);
    // Costs are keyed by the currency's enum name. The pointer stays null if the store has no
    // chest for these shards or the chest has no price in them.
    const std::int64_t* const cost =
        chest ? chest->CurrencyCosts().Find(std::string(engine::EnumName(shards))) : nullptr;
    // Whole chests only: 250 shards at 100 each make 2, and 80 make 0, which ends in an empty
    // line. Testing the cost for more than 0 also keeps the division from dividing by zero.
    const std::int64_t chests = cost && *cost > 0 ? amount / *cost : 0;
    if (chests <= 0) return {};
    const std::string id =
        "STR_STORE_SHARDS_LABEL_" + engine::UpperCase(CurrencyHelper::GetShortCurrencyName_LC(shards));
    std::string text;
    // One chest takes the text whose id ends in _SINGULAR, and two or more take the plain id. A
    // text that is not found is replaced by an empty format.
    QM::StringExtensionMethods::TryFormat(QM::Text::TryGetString(chests == 1 ? id + "_SINGULAR" : id).value_or(""),
                                          text, chests);
    return text;
}

}  // namespace

// --- A currency

void ContentInfoCurrency::CurrencyTypeSpritePair::Describe(engine::TypeBuilder<CurrencyTypeSpritePair>& type) {
    type.Record("ContentInfoCurrency.CurrencyTypeSpritePair");
    ENGINE_FIELDS(currencyType, sprite);
}

void ContentInfoCurrency::Describe(engine::TypeBuilder<ContentInfoCurrency>& type) {
    type.Class<ContentInfoWidget>("ContentInfoCurrency");
    ENGINE_FIELDS(m_contentImage, m_useContentImageSize, m_currencySpriteOverwrites);
    // Registered by name beside the fields, so that a tap set up in the scene can reach it.
    type.Operation("OnClicked", &ContentInfoCurrency::OnClicked);
}

// The numbers must equal the enum's own values, which follow its order in the header, so a new or
// moved entry has to be changed in both places. Both arrays are static because the table is
// returned by reference and refers to the members.
const engine::EnumTable& EnumTableOf(ContentInfoCurrency::NumberFormat) {
    static constexpr engine::EnumMember members[] = {
        {"NumberOnly", 0}, {"NumberAndSmallShardType", 1}, {"Full", 2}, {"Icon", 3}};
    static constexpr engine::EnumTable table{"ContentInfoCurrency.NumberFormat", members};
    return table;
}

// Kept in step with the header by hand, like the table above.
const engine::EnumTable& EnumTableOf(ContentInfoCurrency::SubtitleMode) {
    static constexpr engine::EnumMember members[] = {{"NoSubtitle", 0},
                                                     {"CurrencyDescription", 1},
                                                     {"StoreCometPurchasePotential", 2},
                                                     {"Best", 3},
                                                     {"CurrencyName", 4}};
    static constexpr engine::EnumTable table{"ContentInfoCurrency.SubtitleMode", members};
    return table;
}

void ContentInfoCurrency::Init(CurrencyType currencyType, const CurrencyDropData& drop, NumberFormat numberFormat,
                               XFormat xFormat, SubtitleMode subtitleMode, bool thousandSeparators) {
    // Set first, because Picture, MainLine and Subtitle all read the type from the member and not
    // from a parameter.
    m_currencyType = currencyType;
    const engine::Ref<engine::Sprite> picture = Picture();
    m_contentImage->SetSprite(picture);
    m_contentImage->SetEnabled(static_cast<bool>(picture));  // without a picture it would be a white box
    // The native size is that of the sprite, so this has to follow SetSprite.
    if (m_useContentImageSize) m_contentImage->SetNativeSize();

    // For a drop with a range the lower end is shown. The subtitle below gets the bare number
    // instead of this text, since it may have to divide it by a price.
    const std::string amount = QM::Format(thousandSeparators ? "{0:N0}" : "{0:D}", drop.MinDrop());
    SetMainText(MainLine(amount, numberFormat, xFormat));
    SetAndShowSubtitle(Subtitle(drop.MinDrop(), subtitleMode));
}

// The first entry for the type decides, and later ones for the same type are not looked at. For
// any currency but the soft one, an entry without a sprite still counts: it gives no picture, and
// Init then hides the image.
engine::Ref<engine::Sprite> ContentInfoCurrency::Picture() const {
    const auto found =
        std::ranges::find(m_currencySpriteOverwrites, m_currencyType, &CurrencyTypeSpritePair::currencyType);
    // An entry of which nothing was filled in names soft currency.
    const bool overwrites = found != m_currencySpriteOverwrites.end() &&
                            (found->sprite || found->currencyType != CurrencyType::softCurrency);
    return overwrites ? found->sprite : engine::Ref<engine::Sprite>(StandardPictureOf(m_currencyType));
}

// Puts the mark before the amount, so 120 with a mark of "x" becomes "x120", and then adds what
// the format asks for. NumberOnly, and shard formats used on something other than shards, end with
// just that.
std::string ContentInfoCurrency::MainLine(const std::string& amount, NumberFormat numberFormat, XFormat xFormat) const {
    const std::string marked = MarkOf(xFormat) + amount;
    switch (numberFormat) {
        case NumberFormat::NumberAndSmallShardType: {
            if (!CurrencyHelper::IsShardTypeCurrency(m_currencyType)) return marked;
            const std::string name = QM::Text::Get(CurrencyTextId(m_currencyType) + "_XSHORT");
            // The short name goes on a second line, at 55 percent of the size through a rich text
            // tag.
            return marked + "\n<size=55%>" + QM::InCapitals(name) + "</size>";
        }
        case NumberFormat::Full: {
            // This text is itself a format with a place for the amount. The mark is put in after
            // the capitals are made, so it keeps its own form.
            std::string format = QM::InCapitals(QM::Text::Get(CurrencyTextId(m_currencyType)));
            // The mark goes in front of each opening brace: with "x", "{0} GOLD" becomes "x{0}
            // GOLD" and 120 then reads "x120 GOLD". The step skips the mark and the brace; without
            // it the search would find the same brace again and never end.
            for (std::size_t at = 0; (at = format.find('{', at)) != std::string::npos; at += MarkOf(xFormat).size() + 1)
                format.insert(at, MarkOf(xFormat));
            return FormatLabel(format, amount);
        }
        case NumberFormat::Icon:
            return CurrencyAssets::GetInlineSprite(m_currencyType) + marked;
        default:
            return marked;
    }
}

std::string ContentInfoCurrency::Subtitle(int amount, SubtitleMode mode) const {
    // Best is turned into one of the real modes before the switch. Shards too few for a chest then
    // have an empty subtitle; they do not fall back to the description.
    if (mode == SubtitleMode::Best) {
        mode = CurrencyHelper::IsShardTypeCurrency(m_currencyType) ? SubtitleMode::StoreCometPurchasePotential
                                                                   : SubtitleMode::CurrencyDescription;
    }
    switch (mode) {
        case SubtitleMode::CurrencyDescription:
            return CurrencyHelper::GetShortExplanationSentence(m_currencyType);
        case SubtitleMode::CurrencyName:
            return CurrencyHelper::GetFullCurrencyName(m_currencyType);
        case SubtitleMode::StoreCometPurchasePotential:
            return ChestsBoughtBy(m_currencyType, amount);
        default:
            return {};
    }
}

void ContentInfoCurrency::DisplayRewardTooltip(std::function<void()> onDismissed) const {
    // Without a tooltip in place nothing is shown and onDismissed is not called, so a caller must
    // not count on it to go on.
    if (!CorvaneTooltip::Instance()) return;
    CorvaneTooltip::Instance()->ShowStandardMode(
        CurrencyHelper::GetFullCurrencyName(m_currencyType), CurrencyHelper::GetTooltipDescription(m_currencyType),
        CurrencyAssets::GetAssets(m_currencyType).UISprite, engine::RectTransform::Of(sceneObject()),
        std::move(onDismissed), true);
}

// --- Copies of a card

void ContentInfoUnit::Describe(engine::TypeBuilder<ContentInfoUnit>& type) {
    type.Class<ContentInfoNamedUnit>("ContentInfoUnit");
    ENGINE_FIELDS(m_sceneObjectToEnableIfNotInInventory, m_loadingParent);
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

void ContentInfoUnit::Init(const std::string& unitId, int amountToGive, NumberFormat numberFormat, XFormat xFormat,
                           SubtitleMode subtitleMode) {
    // Comes first, since Unit and the name calls below take no id and speak of the unit shown
    // here.
    ShowUnit(unitId, SimpleFrontEndCardView::DisplayContext::EverywhereElse, Picture::InPlaceOfCard);
    const bool named = numberFormat == NumberFormat::NumberAndUnitName;
    // Three copies read "3", or "3 " and the name in capitals if the name is wanted. The named
    // form needs a known unit; without one the number is left out as well.
    const std::string line = !named   ? std::to_string(amountToGive)
                             : Unit() ? std::to_string(amountToGive) + " " + NameInCapitals()
                                      : std::string();
    SetMainText(MarkOf(xFormat) + line);
    SetAndShowSubtitle(subtitleMode == SubtitleMode::UnitName ? NameOr("") : "");
    ShowPart(m_loadingParent, false);
    // Ownership is asked by id, so this part does not depend on the unit having been found.
    ShowPart(m_sceneObjectToEnableIfNotInInventory, !PlayerManager::Player().IsUnitOwned(unitId));
}

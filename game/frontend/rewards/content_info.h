/*
 * Declares two reward widgets, one for an amount of a currency and one for copies of a card. Both
 * are filled by a call to Init, whose formats decide how the number and the line beneath it read.
 * The currency widget remembers its type, because the tooltip on a later tap needs it.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/frontend/rewards/content_info_named_unit.h"
#include "game/meta/chests/records/chest_contents.h"
#include "game/player/catalogue/currency_type.h"

// So much of a currency: its picture, "x120", and a tooltip on a tap.
class ContentInfoCurrency : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoCurrency>& type);

    // The order gives the values that EnumTableOf repeats by hand, so change both together.
    enum class NumberFormat { NumberOnly, NumberAndSmallShardType, Full, Icon };
    enum class SubtitleMode { NoSubtitle, CurrencyDescription, StoreCometPurchasePotential, Best, CurrencyName };
    // As a friend, the function is found through the enum's class wherever the enum is passed to
    // it, without naming a namespace.
    friend const engine::EnumTable& EnumTableOf(NumberFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    // A picture in place of the currency's usual one.
    struct CurrencyTypeSpritePair {
        static void Describe(engine::TypeBuilder<CurrencyTypeSpritePair>& type);

        // An entry left at these defaults is taken as not filled in, and Picture then uses the
        // standard one.
        CurrencyType currencyType = CurrencyType::softCurrency;
        engine::Ref<engine::Sprite> sprite;
    };

    void Init(CurrencyType currencyType, const CurrencyDropData& drop, NumberFormat numberFormat, XFormat xFormat,
              SubtitleMode subtitleMode, bool thousandSeparators);
    // Wraps a fixed amount as a drop, so both ways of calling share one path.
    void Init(CurrencyType currencyType, int amount, NumberFormat numberFormat, XFormat xFormat,
              SubtitleMode subtitleMode, bool thousandSeparators) {
        Init(currencyType, CurrencyDropData(amount), numberFormat, xFormat, subtitleMode, thousandSeparators);
    }
    // A tap has nobody waiting for the tooltip to close, hence the empty callback.
    void OnClicked() { DisplayRewardTooltip({}); }
    void DisplayRewardTooltip(std::function<void()> onDismissed) const;

private:
    engine::Ref<engine::Sprite> Picture() const;
    std::string MainLine(const std::string& amount, NumberFormat numberFormat, XFormat xFormat) const;
    std::string Subtitle(int amount, SubtitleMode mode) const;

    engine::Ref<engine::Image> m_contentImage;
    bool m_useContentImageSize = false;
    // Searched from the front, so the first entry for a type wins.
    std::vector<CurrencyTypeSpritePair> m_currencySpriteOverwrites;

    // Set by Init; until then a tap would describe soft currency.
    CurrencyType m_currencyType = CurrencyType::softCurrency;
};

// So many copies of a card.
class ContentInfoUnit : public ContentInfoNamedUnit {
public:
    static void Describe(engine::TypeBuilder<ContentInfoUnit>& type);

    enum class NumberFormat { NumberOnly, NumberAndUnitName };
    enum class SubtitleMode { NoSubtitle, UnitName };
    friend const engine::EnumTable& EnumTableOf(NumberFormat);
    friend const engine::EnumTable& EnumTableOf(SubtitleMode);

    void Init(const std::string& unitId, int amountToGive, NumberFormat numberFormat, XFormat xFormat,
              SubtitleMode subtitleMode);

private:
    // Shown by Init while the player does not own the card, and hidden otherwise.
    engine::Ref<engine::SceneObject> m_sceneObjectToEnableIfNotInInventory;
    // Hidden by Init once the card and its texts are set.
    engine::Ref<engine::SceneObject> m_loadingParent;
};

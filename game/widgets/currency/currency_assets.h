#pragma once

#include <cstdint>
#include <string>

#include "engine/base/math.h"
#include "engine/canvas/sprite.h"
#include "engine/types/type_info.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/data/enum_backed_data.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/input/buttons/button_style.h"

// The pictures, colour, sounds and names of one currency.
struct CurrencyAssetSet {
    static void Describe(engine::TypeBuilder<CurrencyAssetSet>& type);

    static constexpr const char* c_currencySpriteAssetName = "CorvaneCurrency";
    static constexpr const char* c_audioTickUpSuffix = "_TickUp";

    ::CurrencyType Index() const { return CurrencyType; }
    void SetIndex(::CurrencyType type) { CurrencyType = type; }
    std::string GameServerID() const;  // the backend's code; real money has none

    std::string GetInlineSprite() const;                              // the tag that a label draws as the icon
    std::string GetNumberWithInlineSprite(std::int64_t value) const;  // the icon, a blank and "12,345"
    std::string NameStringID() const;                                 // of the name with a number
    std::string GetNameString() const;
    std::string GetNameStringWithNumber(int value) const;
    std::string GetTickUpAudioID() const { return AudioID + c_audioTickUpSuffix; }

    ::CurrencyType CurrencyType = ::CurrencyType::UNKNOWN;
    engine::Ref<engine::Sprite> UISprite, LargeUISprite, PileOfSprite;
    std::string AudioID;
    engine::Color PrimaryColor;
    engine::Ref<UIButtonStyle_Cor_New> ButtonStyle;  // of buttons that pay with it
};

// "Data/CurrencyAssets": a row for each currency. Asking for one without a row raises an error.
class CurrencyAssets : public QM::EnumBackedSingletonDataDictionary<CurrencyAssets, CurrencyType, CurrencyAssetSet> {
public:
    static void Describe(engine::TypeBuilder<CurrencyAssets>& type);

    using CurrencyAssetSet = ::CurrencyAssetSet;

    static const CurrencyAssetSet& GetAssets(CurrencyType type) { return GetDataByType(type); }
    static std::string GetInlineSprite(CurrencyType type) { return GetAssets(type).GetInlineSprite(); }

    bool ShouldExclude(CurrencyType type) const override { return type == CurrencyType::UNKNOWN; }
};

#include "game/widgets/currency/currency_assets.h"

#include "engine/base/letter_case.h"
#include "engine/types/enum_table.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"

void CurrencyAssetSet::Describe(engine::TypeBuilder<CurrencyAssetSet>& type) {
    type.Record("CurrencyAssetSet");
    ENGINE_FIELDS(CurrencyType, UISprite, LargeUISprite, PileOfSprite, AudioID, PrimaryColor, ButtonStyle);
}

void CurrencyAssets::Describe(engine::TypeBuilder<CurrencyAssets>& type) {
    type.Class<EnumBackedSingletonDataDictionary>("CurrencyAssets");
}

std::string CurrencyAssetSet::GameServerID() const {
    const bool hasCode = CurrencyType != ::CurrencyType::REAL_MONEY && CurrencyType != ::CurrencyType::UNKNOWN;
    return hasCode ? std::string(engine::EnumName(CurrencyType)) : std::string();
}

std::string CurrencyAssetSet::GetInlineSprite() const {
    return QM::Format("<sprite=\"{0}\" name=\"{1}\">", c_currencySpriteAssetName, GameServerID());
}

std::string CurrencyAssetSet::GetNumberWithInlineSprite(std::int64_t value) const {
    return GetInlineSprite() + QM::Format(" {0:N0}", value);
}

std::string CurrencyAssetSet::NameStringID() const {
    return "STR_" + engine::UpperCase(GameServerID());
}

std::string CurrencyAssetSet::GetNameString() const {
    return QM::Text::Get(NameStringID() + "_NODIGIT");
}

std::string CurrencyAssetSet::GetNameStringWithNumber(int value) const {
    return QM::Text::GetFormatted(NameStringID(), value);
}

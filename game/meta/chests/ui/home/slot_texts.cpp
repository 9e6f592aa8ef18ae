#include "game/meta/chests/ui/home/slot_texts.h"

#include <chrono>

#include "game/core/services/season_pass.h"
#include "game/core/text/capitals.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/currency/currency_assets.h"

namespace {

using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;

Ticks LeftAfterAdverts(const MatchWinGachaBox& chest) {
    const Ticks whole = chest.UnlockDuration();
    if (chest.advertsWatched <= 0) return whole;
    const float takenOff =
        chest.AdvertReductionPercent() * static_cast<float>(chest.advertsWatched) * static_cast<float>(whole.count());
    return takenOff < static_cast<float>(whole.count()) ? whole - Ticks(static_cast<std::int64_t>(takenOff)) : Ticks();
}

// Whole days are left out.
std::string TimeText(Ticks duration) {
    const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(duration).count();
    const std::int64_t hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    const auto part = [](const char* textId, std::int64_t count) { return QM::Text::GetFormatted(textId, count); };
    if (hours >= 1) {
        const std::string rest = minutes > 0 ? " " + part("STR_SOCIAL_TIME_M", minutes) : "";
        return part("STR_SOCIAL_TIME_H", hours) + rest;
    }
    if (minutes >= 1) return part("STR_SOCIAL_TIME_M", minutes);
    return seconds % 60 >= 1 ? part("STR_SOCIAL_TIME_S", seconds % 60) : "";
}

const char* StateTextId(const MatchWinGachaBox& chest) {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    const bool mayQueue = SeasonPass::IsVip() && inventory && inventory->AnyMatchWinGachaUnlockingOrUnlocked();
    if (!mayQueue) return "STR_COMET_HOMESCREEN_STORED";
    return chest.isQueued ? "STR_COMET_HOMESCREEN_IS_QUEUED" : "STR_COMET_HOMESCREEN_QUEUE";
}

}  // namespace

std::string GetUnlockDurationString(const MatchWinGachaBox& chest, const char* between) {
    const std::string time = UnlockTimeText(chest);
    return QM::InCapitals(QM::Text::Get(StateTextId(chest))) + (time.empty() ? "" : between + time);
}

std::string GetNowText(const MatchWinGachaBox& chest) {
    return QM::Text::GetFormatted("STR_COMET_SCREEN_GET_NOW", GetNowHardCurrencyCost(chest),
                                  CurrencyAssets::GetInlineSprite(CurrencyType::hardCurrency));
}

std::string UnlockTimeText(const MatchWinGachaBox& chest) {
    return TimeText(LeftAfterAdverts(chest));
}

#include "game/social/model/donations/card_donation_helper.h"

#include "engine/time/clock.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/social/model/players/social_data_store.h"

namespace {

QM::DateTime LocalNow() {
    if (!ServerTime::IsServerTimeValid()) return engine::Clock::UtcNow() + engine::Clock::LocalOffset();
    return ServerTime::UTCTimeNow() + ServerTime::LocalTimeOffsetFromServerPerspective();
}

}  // namespace

bool CardDonationHelper::MeetsCardDonationRequestRequirements() {
    if (!SocialDataStore::Instance()->LocalPlayerIsInGuild()) return false;
    const services::Json& joinTime = GameServerBackend::Instance()->ScriptData()["guildJoinTime"];
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    if (!settings || !joinTime.IsInt() || !ServerTime::IsServerTimeValid()) return true;
    const std::chrono::hours leastTime(settings->minGuildMembershipTimeBeforeDonatingInHours);
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(static_cast<double>(joinTime.AsInt())) <
           ServerTime::UTCTimeNow() - leastTime;
}

bool CardDonationHelper::IsLocalWeekend() {
    const std::chrono::weekday today(std::chrono::floor<std::chrono::days>(LocalNow()));
    return today == std::chrono::Saturday || today == std::chrono::Sunday;
}

QM::DateTime CardDonationHelper::EndOfWeekOrWeekend() {
    const auto today = std::chrono::floor<std::chrono::days>(LocalNow());
    return today + (std::chrono::weekday(IsLocalWeekend() ? std::chrono::Monday : std::chrono::Saturday) -
                    std::chrono::weekday(today));
}

// --- Not there yet

CardDonationHelper::RequestBlockData CardDonationHelper::GetCardRequestBlockData() {
    return {};
}

int CardDonationHelper::GetRequestLimit(CardEnums::Rarity /*rarity*/) {
    return 0;
}

int CardDonationHelper::GetRequestLimit(const UnitDefinition* /*unitDef*/) {
    return 0;
}

void CardDonationHelper::TryOpenNewCardDonationRequest(const std::string& /*requestedUnitId*/) {}

void CardDonationHelper::TryCleanupDonationWhile(const std::function<bool()>& /*isScreenCurrent*/) {}

/*
 * Leads the player through asking the guild for a card, one dialog at a time, and works out the
 * waits, prices, limits and weekend rule around it. OpenRequest is the hub: it reads the wait
 * anew, then either shows one dialog or sends, and a dialog's answer comes back to it or sends. So
 * the order is wait, card, confirmation. The wait is kept in the script data of GameServerBackend,
 * which is refreshed after an answer. Settings may be missing, and the code that reads them has a
 * fallback for that.
 */
#include "game/social/model/donations/card_donation_helper.h"

#include <algorithm>
#include <chrono>

#include "engine/time/clock.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/for_asker.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/players/social_data_store.h"

namespace {

// The player's "cardRequestBlockData".
struct StoredWait {
    void Fields(RecordFields& field) {
        field("endTime", endTime)("rushedWithAdvert", rushedWithAdvert)("rushedWithCurrency", rushedWithCurrency);
    }

    std::int64_t endTime = 0;  // in Unix milliseconds; 0: it is over
    bool rushedWithAdvert = false, rushedWithCurrency = false;
};

// Added to universal time this gives the player's wall clock, and subtracted it leads back. It
// goes by the server's time while that is valid, by the device's otherwise.
std::chrono::milliseconds LocalOffset() {
    return ServerTime::IsServerTimeValid() ? ServerTime::LocalTimeOffsetFromServerPerspective()
                                           : engine::Clock::LocalOffset();
}

// Wall-clock time in the type that elsewhere holds universal time. Use it for days and weekdays,
// and don't compare it with an end of a wait.
QM::DateTime LocalNow() {
    return ServerTime::UTCTimeNowOrOfDevice() + LocalOffset();
}

// --- From one dialog to the next

void OpenRequest(const std::string& unitId, bool isSupplied);

void OnRequestOpened(const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
    if (!asker) return;
    // With the new wait. One without an answer may have been carried out, and a refusal tells of a wait that was
    // missed.
    GameServerBackend::Instance()->RefreshPlayerDetails();
    // Called after a success as well, since it stays silent when the answer has no error meant for
    // the player.
    TellWhyNoCards(LogEventError::Of(answer).userErrorLocCode);
}

// The chat replaces the current screen at once, before any answer, so a refusal is told there.
// Without a screen manager the request is still sent.
void SendRequest(const std::string& unitId) {
    GSRequestTracker::Send(CardDonation_OpenNewRequestRequest(unitId), ForAsker(OnRequestOpened));
    if (const engine::Ref<ScreenManager> screens = ScreenManager::Instance()) {
        screens->Show("SocialScreen", SocialScreenPayload{"chat"}, StackInteraction::Replace);
    }
}

// Any answer but the currency ends the chain here. OpenRequest reads the wait again rather than
// taking it as over, so this offer returns if the wait still runs and one way to shorten it is
// unused.
void OfferToRush(const std::string& unitId, bool isSupplied) {
    DialogDefinition_CardRequestRushTimer().EnqueueNow([=](const DialogChoice& choice) {
        if (choice == "rushedWithCurrency") OpenRequest(unitId, isSupplied);
    });
}

void LetPlayerChoose(bool isSupplied) {
    using Picker = DialogDefinition_CardRequestUnitPicker;
    Picker().EnqueueNow([isSupplied](const DialogChoice& choice) {
        if (!choice || choice->empty()) return;
        // The picker's special word has to be sorted out first, or it would be sent as a card's
        // id. After the weekend's dialog the empty id leads back to the picker, whatever was
        // answered there.
        if (*choice != Picker::c_showWeekendConstraint) return OpenRequest(*choice, isSupplied);
        DialogDefinition_CardRequestWeekendConstraint().EnqueueNow(
            [isSupplied](const DialogChoice& /*choice*/) { OpenRequest({}, isSupplied); });
    });
}

// A card from the picker needs no second question.
void OpenRequest(const std::string& unitId, bool isSupplied) {
    // The wait comes before the card, so nobody picks one only to learn of a wait. If the advert
    // is used and the currency isn't, the offer still appears. If both are used, a running wait no
    // longer stops the player here.
    const CardDonationHelper::RequestBlockData wait = CardDonationHelper::GetCardRequestBlockData();
    // With both used, the backend has the last word.
    if (wait.endTime && !(wait.rushedWithAdvert && wait.rushedWithCurrency)) return OfferToRush(unitId, isSupplied);
    if (unitId.empty()) return LetPlayerChoose(isSupplied);
    // Only a card that came from outside is confirmed. The picker is reached without a card, so
    // isSupplied is false for what it returns.
    if (!isSupplied) return SendRequest(unitId);
    DialogDefinition_CardRequestConfirmation(unitId).EnqueueNow([unitId](const DialogChoice& choice) {
        if (choice == "button1") SendRequest(unitId);
    });
}

}  // namespace

// --- When and how many

CardDonationHelper::RequestBlockData CardDonationHelper::GetCardRequestBlockData() {
    // No readable record means no wait and nothing rushed.
    const auto stored = TryReadRecord<StoredWait>(GameServerBackend::Instance()->ScriptData()["cardRequestBlockData"]);
    if (!stored) return {};
    RequestBlockData wait{
        .endTime = {}, .rushedWithAdvert = stored->rushedWithAdvert, .rushedWithCurrency = stored->rushedWithCurrency};
    // An end that has passed is left out, and so is one that can't be judged without the server's
    // time; both read as "may ask now". The two rushed flags are handed on either way.
    if (ServerTime::IsServerTimeValid() && ServerTime::UnixMillisecondsNow() < stored->endTime) {
        wait.endTime = QM::DateTimeHelper::FromUnixTime_Milliseconds(stored->endTime);
    }
    return wait;
}

// The price falls with the time left. With 8 hours in full, at most 100, and half an hour left,
// 100 * 1,800,000 / 28,800,000 is 6.25, so it costs 7. Nothing left costs 0, and more than 8 hours
// still costs 100.
std::optional<CardDonationHelper::Price> CardDonationHelper::GetRushPrice(QM::DateTime endOfWait) {
    using std::chrono::milliseconds;
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    if (!settings) return std::nullopt;
    const auto& rush = settings->requestTimeIntervalConfig;
    const std::optional<CurrencyType> currency = CurrencyHelper::Find(rush.skipCurrencyType);
    if (!currency) return std::nullopt;
    const std::int64_t full = milliseconds(std::chrono::hours(rush.durationInHours)).count();
    const std::int64_t most = rush.skipCurrencyMaxAmount;
    // Without a positive duration there is nothing to divide by, and the clamp below would have
    // its bounds reversed, so the full price stands.
    if (full <= 0) return Price{*currency, rush.skipCurrencyMaxAmount};
    // Rounded up, so that a fraction of a millisecond still counts as time left and costs at least
    // 1 where the maximum is positive.
    const auto left = std::chrono::ceil<milliseconds>(endOfWait - ServerTime::UTCTimeNowOrOfDevice()).count();
    // Each begun part costs a whole one, as the backend counts.
    return Price{*currency, static_cast<int>((most * std::clamp<std::int64_t>(left, 0, full) + full - 1) / full)};
}

// Tiers count from 1 and rows from 0, so tier 1 reads the first row; the rarity's number is the
// column. A tier or rarity outside the table gives 0 copies, as missing settings do.
int CardDonationHelper::GetRequestLimit(CardEnums::Rarity rarity) {
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    const int row = PlayerManager::Player().Tier() - 1;
    if (!settings || row < 0 || row >= std::ssize(settings->requestLimits)) return 0;
    const std::vector<int>& limits = settings->requestLimits[static_cast<std::size_t>(row)];
    const int column = static_cast<int>(rarity);
    return column < 0 || column >= std::ssize(limits) ? 0 : limits[static_cast<std::size_t>(column)];
}

int CardDonationHelper::GetRequestLimit(const UnitDefinition* unitDef) {
    return unitDef ? GetRequestLimit(static_cast<CardEnums::Rarity>(unitDef->Rarity())) : 0;
}

bool CardDonationHelper::MeetsCardDonationRequestRequirements() {
    if (!SocialDataStore::Instance()->LocalPlayerIsInGuild()) return false;
    const services::Json& joinTime = GameServerBackend::Instance()->ScriptData()["guildJoinTime"];
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    // What can't be judged here is let through, which leaves the decision to the backend. Being
    // without a guild isn't excused like this.
    if (!settings || !joinTime.IsInt() || !ServerTime::IsServerTimeValid()) return true;
    const std::chrono::hours leastTime(settings->minGuildMembershipTimeBeforeDonatingInHours);
    // Strictly longer than the least time: with 24 hours, someone who joined exactly 24 hours ago
    // doesn't qualify yet.
    return QM::DateTimeHelper::FromUnixTime_Milliseconds(joinTime.AsInt()) < ServerTime::UTCTimeNow() - leastTime;
}

bool CardDonationHelper::IsLocalWeekend() {
    const std::chrono::weekday today(std::chrono::floor<std::chrono::days>(LocalNow()));
    return today == std::chrono::Saturday || today == std::chrono::Sunday;
}

QM::DateTime CardDonationHelper::EndOfWeekOrWeekend() {
    const auto today = std::chrono::floor<std::chrono::days>(LocalNow());
    // Weekdays subtract modulo 7, so this never goes backwards: Wednesday to Saturday is 3,
    // Saturday to Monday 2, Sunday to Monday 1. It can't be 0, as today is never the day aimed at.
    const auto daysLeft = std::chrono::weekday(IsLocalWeekend() ? std::chrono::Monday : std::chrono::Saturday) -
                          std::chrono::weekday(today);
    // Local midnight turned back into universal time. Two hours ahead of it, Saturday 00:00
    // becomes Friday 22:00.
    return today + daysLeft - LocalOffset();
}

// --- Requests

void CardDonationHelper::TryOpenNewCardDonationRequest(const std::string& requestedUnitId) {
    OpenRequest(requestedUnitId, !requestedUnitId.empty());
}

// The screen is checked before sending and again when the answer comes, since the player may have
// moved on meanwhile. The answer's handler holds its own copy of the check, because the reference
// may not outlive this call.
void CardDonationHelper::TryCleanupDonationWhile(const std::function<bool()>& isScreenCurrent) {
    if (!isScreenCurrent()) return;
    const auto onAnswer = [isScreenCurrent](const PlayerDataPtr& asker, const services::BackendAnswer& answer) {
        const std::optional<FinishedCardRequest> ended = ScriptDataOf<FinishedCardRequest>(answer);
        // A request that ended without a single donor passes without a notice.
        if (!asker || !ended || ended->unitId.empty() || ended->finalDonators.empty() || !isScreenCurrent()) return;
        DialogDefinition_CardRequestCompletedNotice(ended->unitId, ended->receivedCount, ended->requestedCount,
                                                    ended->endTime, ended->finalDonators)
            .EnqueueNow();
    };
    GSRequestTracker::Send(CardDonation_TryCleanupDonationRequestRequest(), ForAsker(onAnswer));
}

/*
 * Checks, kind by kind, whether the player's present state gives cause for a reminder, and works
 * out the window of time in which it holds true. RequestAll runs the checks in turn; each reads
 * its provider or store, returns false if there is no cause, and otherwise passes texts, link,
 * earliest time and expiry on, mostly through Remind, to RequestNotification. Nothing is shown
 * from here: these are requests, from which the plan is made later. Windows are on the device's
 * clock, so times that come from the server are converted on the way.
 */
#include <algorithm>

#include "game/core/text/device_time.h"
#include "game/core/text/text.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "game/platform/ui/reminders/local_notification_scheduler.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/navigation/locked_carousel_screens.h"

// When each kind of reminder is true, and what it says.

namespace {

using namespace QM::NotificationsPayload;
namespace Links = QM::NotificationsPayload;  // for those named as a screen's class
using enum NotificationType;
using std::chrono::days;
using std::chrono::hours;
using std::chrono::minutes;
using Scheduler = LocalNotificationScheduler;

QM::DateTime Now() {
    return QM::DeviceTime::Now();
}
// Brings a server time onto the clock that Now() reads. Without it the two can't be compared to
// the hour.
QM::DateTime OnDevice(QM::DateTime serverTime) {
    return Scheduler::NotificationTimeFromServerTime(serverTime);
}

// Null as long as there is no player manager, so callers test the result before they ask it for
// comets.
const PlayerInventory* Inventory() {
    return PlayerManager::IsInstanceCreated() ? PlayerManager::Player().Inventory() : nullptr;
}

// --- Events

bool EventsAreOpen() {
    return PlayerManager::Player().Level() >= LockedCarouselScreens::GetUnlockLevel("EventsScreen") &&
           TimedEventsDataStore::IsInstanceCreated();
}

// Null for an empty list. If two events close at the same moment, the one that stands first in the
// list is taken.
TimedEventInstancePtr FirstToClose(const std::vector<TimedEventInstancePtr>& events) {
    const auto first = std::ranges::min_element(events, {}, &TimedEventInstance::CloseTimeUTC);
    return first == events.end() ? nullptr : *first;
}

template <class Event>
std::string TitleOf(const Event& event) {
    // An event may come without a description for the UI; its title is then empty rather than a
    // reason to drop the reminder.
    const GenericEventUIConfig* const shown = event.GenericEventUIDescription();
    return shown ? shown->GetString("title") : "";
}

// The way up of the event that closes first, among those that the player has entered.
struct EnteredEvent {
    TimedEventInstancePtr event;
    int winsStillOpen = 0;
    bool isWellOnTheWay = false;
};
// Looks at one event alone, the entered one that closes first. If that one has no ladder, the
// result is empty, and no later event is tried in its place.
std::optional<EnteredEvent> FirstEnteredToClose() {
    if (!EventsAreOpen()) return std::nullopt;
    const TimedEventInstancePtr event = FirstToClose(TimedEventsDataStore::Instance()->GetRunningEnrolledEvents());
    const PlayerEventRecordPtr entry = event ? event->GetPrimaryActiveEntry() : nullptr;
    if (!entry || !entry->BattleLadderProgression) return std::nullopt;
    const int wins = entry->BattleLadderProgression->CurrentWins(), most = entry->BattleLadderProgression->MaxWins();
    constexpr float c_wellOnTheWay = 0.4f;
    if (most <= 0) return std::nullopt;  // there is nothing to win
    // With 4 wins of 10, 6 are still open and 0.4 just counts as well on the way; 4 of 12 gives
    // 0.33 and doesn't. Without the casts the division would be one of integers and give 0 until
    // the last win.
    return EnteredEvent{event, most - wins, static_cast<float>(wins) / static_cast<float>(most) >= c_wellOnTheWay};
}

// --- The guild's comet

GuildChestEventPtr GuildChest() {
    if (!SocialDataStore::IsInstanceCreated()) return nullptr;
    const SocialDataStore& guilds = *SocialDataStore::Instance();
    // An active event is handed out only while the player is in a guild; in any other state the
    // callers get null and ask for nothing.
    return guilds.PlayerGuildState() == PlayerGuildState::InGuild ? guilds.GetActiveGuildChestEvent() : nullptr;
}

// --- Seasons

std::optional<QM::DateTime> EndOfSeason() {
    const Season* const season =
        SeasonsProvider::HasInstance() ? SeasonsProvider::Instance()->GetActiveSeason() : nullptr;
    // Empty without an active season, and also when the season has no end date.
    return season ? season->EndDate() : std::nullopt;
}
std::optional<QM::DateTime> EndOfEnteredSeason() {
    // Asks in addition for the player's own entry in the season, for the reminders that make no
    // sense to someone who hasn't taken part.
    return SeasonsProvider::HasInstance() && SeasonsProvider::Instance()->CurrentSeasonEntry() ? EndOfSeason()
                                                                                               : std::nullopt;
}

}  // namespace

// What a reminder adds to its entry. With {} the entry's two texts are used just as they are.
struct LocalNotificationScheduler::Texts {
    std::string title{}, body{};  // what fills them; empty: nothing
    // Appended to the ids of the texts to choose another wording, such as the one for several
    // instead of one.
    std::string titleEnding{}, bodyEnding{};
};

bool Scheduler::Remind(NotificationType type, const Texts& texts, const char* link, QM::DateTime earliest,
                       QM::DateTime expiry) {
    // The text ids come from this entry, so without it there is nothing to say and the caller
    // reports false.
    const NotificationTypeData* const entry = GetDataFromNotificationType(type);
    if (!entry) return false;
    // An empty filling takes the plain text, so a text with a placeholder must be given something
    // to put there.
    const auto text = [](const std::string& id, const std::string& filling) {
        return filling.empty() ? QM::Text::Get(id) : QM::Text::GetFormatted(id, filling);
    };
    // For three claimed quests the title's id gets "_MULTIPLE" and "3" as its filling, while the
    // body keeps its plain id. Title and body are settled separately.
    RequestNotification(text(entry->TitleLocId + texts.titleEnding, texts.title),
                        text(entry->BodyLocId + texts.bodyEnding, texts.body), type, earliest, expiry,
                        GetUserData(link, type));
    // True means that the request was passed on, not that the reminder will get a slot.
    return true;
}

// The results are ignored but for one of the seasons' reminders: a check that finds nothing
// doesn't keep the next from running.
void Scheduler::RequestAll() {
    RequestCometEmptySlotNotificationScheduling();
    RequestGuildChestEndingNotificationScheduling();
    RequestGuildChestStartingNotificationScheduling();
    RequestEnrolledEventEndingNotificationScheduling();
    RequestNotEnrolledEventEndingNotificationScheduling();
    RequestEventEndingNotificationScheduling();
    RequestEventStartingNotificationScheduling();
    RequestLongTermRetentionNotificationsScheduling();
    RequestDailyLoginRewardsReadyNotificationScheduling();
    RequestDailyQuestReminderNotificationScheduling();
    RequestDailyDealsReminderNotificationScheduling();
    RequestTimedDealNotificationScheduling();
    RequestNewVictoryChestNotificationScheduling();
    RequestCardDonationFreeRequestAvailableNotificationScheduling();
    RequestVictoryChestProgressNotificationScheduling();
    RequestCometReadyToOpenNotificationScheduling();
    RequestNewDailyQuestsNotificationScheduling();
    // Ends the method when no season is active. A check that has nothing to do with seasons must
    // therefore stand above this line.
    if (!SeasonsProvider::HasInstance() || !SeasonsProvider::Instance()->HasActiveSeason()) return;
    RequestSeasonsStartingNotificationScheduling();
    RequestSeasonsEndingSoonNotificationScheduling();
    // Both speak of the season's last day and have the same window. The one about missing points
    // is asked for only if there is no reward to claim.
    if (!RequestSeasonsEndingUnclaimedRewardsNotificationScheduling())
        RequestSeasonsEndingRankPointsNotificationScheduling();
}

// --- Comets

bool Scheduler::RequestCometEmptySlotNotificationScheduling() {
    const PlayerInventory* const inventory = Inventory();
    // There must be a comet that could be started and none that is already unlocking; otherwise
    // the player has nothing to do here.
    if (!inventory || !inventory->AnyMatchWinGachaReadyToUnlock() || inventory->AnyMatchWinGachaUnlocking() ||
        inventory->GetOwnedCometNumber() < 1)
        return false;
    // A short window, from five minutes after now to one hour after now.
    return Remind(Comet_EmptySlot, {}, HomeScreenLink, Now() + minutes(5), Now() + hours(1));
}

bool Scheduler::RequestCometReadyToOpenNotificationScheduling() {
    // Stands before all checks, so that an earlier request is also withdrawn on the paths that
    // return false, for instance when no box is unlocking any more.
    CancelRequestedNotificationOfType(Comet_ReadyToOpen);
    const PlayerInventory* const inventory = Inventory();
    if (!inventory) return false;
    for (const MatchWinGachaBox* const box : inventory->GetMatchWinGachaBoxList()) {
        // Passes over boxes that aren't unlocking. Without a valid server time each box is passed
        // over, as the time remaining couldn't be relied on.
        if (!box || !box->IsActivelyUnlocking() || !ServerTime::IsServerTimeValid()) continue;
        // The time remaining is a span, not a point in time, so it is added to the device's clock
        // without conversion. The first unlocking box ends the loop.
        const QM::DateTime ready = Now() + box->GetTimeRemaining();
        return Remind(Comet_ReadyToOpen, {.title = CometDefinition::Get(box->gachaBoxType).LocalizedName()},
                      HomeScreenLink, ready, ready + days(3));
    }
    return false;
}

// --- The guild's comet

bool Scheduler::RequestGuildChestEndingNotificationScheduling() {
    const GuildChestEventPtr chest = GuildChest();
    if (!chest) return false;
    const GuildChestEvent::Progress progress = chest->GetChestProgress();
    // With 420 points of 500 the body names the missing 80. A full chest gives 0 or less and needs
    // no reminder.
    const int missing = progress.levelTotal - progress.levelPoints;
    if (missing <= 0) return false;
    const QM::DateTime end = OnDevice(chest->EndTime());
    // A chest that ends on Saturday at 20:00 is spoken of from Friday 20:00 until Saturday 18:00.
    // If the start already lies behind, that does no harm: a slot has only to be no earlier than
    // it.
    return Remind(GuildChest_Ending, {.body = std::to_string(missing)}, Links::SocialScreen, end - hours(24),
                  end - hours(2));
}

bool Scheduler::RequestGuildChestStartingNotificationScheduling() {
    // The guild is taken from the event, so one test of it below covers both a missing event and a
    // missing guild. Players who have already contributed aren't called again.
    const GuildChestEventPtr chest = GuildChest();
    const GuildPtr guild = chest ? chest->Guild() : nullptr;
    // The device's time is meant to be compared with the universal one: here some hours don't matter.
    if (!guild || Now() + hours(24) >= chest->EndTime() ||
        SocialDataStore::Instance()->HasPlayerContributedToChest(chest->ChestIdx()))
        return false;
    // Closes 24 hours before the end, which is where the window of the ending reminder opens, so
    // the two don't overlap.
    return Remind(GuildChest_Starting, {.body = guild->Profile()->GuildDisplayName()}, Links::SocialScreen,
                  OnDevice(chest->StartTime()), OnDevice(chest->EndTime()) - hours(24));
}

// --- Events

bool Scheduler::TryToScheduleEventEndingNotification(const TimedEventInstance& eventEnding,
                                                     NotificationType notificationType, int minHoursBeforeEnd,
                                                     int maxHoursBeforeEnd, const std::string& localisedTitle,
                                                     const std::string& localisedBody, const UserData& userData) {
    // The last moment at which the reminder is still of use. It stays in server time for the
    // comparison with the event's start, while its converted twin is compared with the device's
    // clock.
    const QM::DateTime latest = eventEnding.CloseTimeUTC - hours(minHoursBeforeEnd);
    const QM::DateTime expiry = OnDevice(latest);
    // Turns down events too short for the reminder: one that lasts two hours, with a minimum of
    // two, has its latest moment at its very start. It also turns down those whose latest moment
    // has passed.
    if (latest <= eventEnding.StartTimeUTC || expiry <= Now()) return false;
    // The bracket is negative, so the start lies before the expiry. For a close at 20:00 with 2
    // and 24 hours, the expiry is 18:00 and the start is 22 hours earlier, at 20:00 the day
    // before.
    RequestNotification(localisedTitle, localisedBody, notificationType,
                        expiry + hours(minHoursBeforeEnd - maxHoursBeforeEnd), expiry, userData);
    return true;
}

bool Scheduler::TryToScheduleEventStartingNotification(const FutureTimedEvent& eventStarting,
                                                       NotificationType notificationType,
                                                       int minHoursRemainingAfterStart,
                                                       const std::string& localisedTitle,
                                                       const std::string& localisedBody, const UserData& userData) {
    // The given number of hours must still be left to play. An event open from Monday 10:00 to
    // Thursday 10:00, with 24 hours, is announced from Monday 10:00 until Wednesday 10:00.
    const QM::DateTime expiry = OnDevice(eventStarting.CloseTimeUTC) - hours(minHoursRemainingAfterStart);
    if (expiry <= Now()) return false;
    RequestNotification(localisedTitle, localisedBody, notificationType, OnDevice(eventStarting.StartTimeUTC), expiry,
                        userData);
    return true;
}

bool Scheduler::RequestEnrolledEventEndingNotificationScheduling() {
    const std::optional<EnteredEvent> entered = FirstEnteredToClose();
    const NotificationTypeData* const entry = GetDataFromNotificationType(Event_AlmostEndingEnrolled);
    // Asks for both a good start and something left to win: 7 wins of 10 qualify and put 3 in the
    // body, 10 of 10 don't.
    if (!entered || !entry || !entered->isWellOnTheWay || entered->winsStillOpen <= 0) return false;
    return TryToScheduleEventEndingNotification(*entered->event, Event_AlmostEndingEnrolled, 2, 24,
                                                QM::Text::GetFormatted(entry->TitleLocId, TitleOf(*entered->event)),
                                                QM::Text::GetFormatted(entry->BodyLocId, entered->winsStillOpen),
                                                GetUserData(Links::EventsScreen, Event_AlmostEndingEnrolled));
}

bool Scheduler::RequestNotEnrolledEventEndingNotificationScheduling() {
    const std::optional<EnteredEvent> entered = FirstEnteredToClose();
    const NotificationTypeData* const entry = GetDataFromNotificationType(Event_AlmostEndingNotEnrolled);
    // The opposite of the test in the method above, so the same event can't get both reminders.
    if (!entered || !entry || entered->isWellOnTheWay) return false;
    // The whole hours left serve as the upper bound, which lets the window open almost at once.
    // With 50 and a half hours left this is 50, and the window runs from 50 to 24 hours before the
    // close. With less than 24 left the expiry has passed, and the call below returns false.
    const auto untilClose =
        std::chrono::floor<hours>(entered->event->CloseTimeUTC - QM::DeviceTime::ToUniversal(Now()));
    return TryToScheduleEventEndingNotification(
        *entered->event, Event_AlmostEndingNotEnrolled, 24, static_cast<int>(untilClose.count()),
        QM::Text::GetFormatted(entry->TitleLocId, TitleOf(*entered->event)), QM::Text::Get(entry->BodyLocId),
        GetUserData(Links::EventsScreen, Event_AlmostEndingNotEnrolled));
}

bool Scheduler::RequestEventEndingNotificationScheduling() {
    if (!EventsAreOpen()) return false;
    // Takes the running events the player hasn't entered, so this reminder doesn't compete with
    // the two above over the same event.
    const TimedEventInstancePtr event = FirstToClose(TimedEventsDataStore::Instance()->GetRunningUnenrolledEvents());
    const NotificationTypeData* const entry = GetDataFromNotificationType(Event_AlmostEnding);
    if (!event || !entry) return false;
    return TryToScheduleEventEndingNotification(
        *event, Event_AlmostEnding, 2, 24, QM::Text::GetFormatted(entry->TitleLocId, TitleOf(*event)),
        QM::Text::Get(entry->BodyLocId), GetUserData(Links::EventsScreen, Event_AlmostEnding));
}

bool Scheduler::RequestEventStartingNotificationScheduling() {
    if (!EventsAreOpen()) return false;
    const std::vector<FutureTimedEventPtr>& future = TimedEventsDataStore::Instance()->FutureEvents();
    // Only the event that starts first is considered. If it is turned down below, the next one
    // isn't tried.
    const auto first = std::ranges::min_element(future, {}, &FutureTimedEvent::StartTimeUTC);
    const NotificationTypeData* const entry = GetDataFromNotificationType(Event_Starting);
    if (first == future.end() || !entry) return false;
    return TryToScheduleEventStartingNotification(**first, Event_Starting, 24, QM::Text::Get(entry->TitleLocId),
                                                  QM::Text::Get(entry->BodyLocId),
                                                  GetUserData(Links::EventsScreen, Event_Starting));
}

// --- Those who stay away

bool Scheduler::RequestLongTermRetentionNotificationsScheduling() {
    struct Absence {
        NotificationType type;
        int fromDay, toDay;
    };
    // Days of absence, counted from the moment of the request. Each window opens on the day the
    // one before it closes, so an absence of four days falls into the first and one of seven into
    // the second.
    constexpr Absence c_players[] = {{LongTermRetention1, 3, 5},
                                     {LongTermRetention2, 5, 10},
                                     {LongTermRetention3, 10, 15},
                                     {LongTermRetention4, 15, 30}};
    constexpr Absence c_payers[] = {{LongTermRetentionPayer1, 3, 5},
                                    {LongTermRetentionPayer2, 5, 10},
                                    {LongTermRetentionPayer3, 10, 15},
                                    {LongTermRetentionPayer4, 15, 30},
                                    {LongTermRetentionPayer5, 30, 40}};
    if (!PlayerManager::IsInstanceCreated()) return false;
    // A single purchase is enough for the other series, which has a fifth step that reaches to day
    // 40 instead of 30.
    const bool hasPaid = PlayerManager::Player().NumIAPs() >= 1;
    bool any = false;
    // The two arrays differ in length and so in type; the span gives both branches one type to
    // loop over.
    for (const auto& [type, fromDay, toDay] : hasPaid ? std::span<const Absence>(c_payers) : c_players) {
        const NotificationTypeData* const entry = GetDataFromNotificationType(type);
        // A step without an entry is left out on its own, and the later ones are still requested.
        if (!entry) continue;
        // Doesn't go through Remind, but puts the link into the user data directly under its key.
        RequestNotification(QM::Text::Get(entry->TitleLocId), QM::Text::Get(entry->BodyLocId), type,
                            Now() + days(fromDay), Now() + days(toDay), {{urlSchemeKey, HomeScreenLink}});
        any = true;
    }
    return any;
}

bool Scheduler::RequestFTUENotificationsScheduling() {
    struct Pause {
        NotificationType type;
        int fromHour, toHour;
    };
    bool any = false;
    // Hours from now, again without gaps: the last two windows run from day 2 to day 7 and from
    // day 7 to day 14. The results are joined with |=, which evaluates each call; || would stop
    // asking after the first success.
    for (const auto& [type, fromHour, toHour] : {Pause{FTUE_incomplete1, 1, 24},
                                                 {FTUE_incomplete2, 24, 48},
                                                 {FTUE_incomplete3, 48, 168},
                                                 {FTUE_incomplete4, 168, 336}})
        any |= Remind(type, {}, HomeScreenLink, Now() + hours(fromHour), Now() + hours(toHour));
    return any;
}

// --- Gifts, quests and deals

bool Scheduler::RequestDailyLoginRewardsReadyNotificationScheduling() {
    if (!ServerTime::IsServerTimeValid() || !DailyLoginRewardsProvider::HasInstance()) return false;
    const DailyLoginRewardsProvider& gifts = *DailyLoginRewardsProvider::Instance();
    constexpr int c_longestShortStreak = 2;
    // Only a streak of three or more is worth a reminder, and only if something has been claimed
    // at all.
    if (gifts.LastClaimDay() == 0 || gifts.RewardsStreak() <= c_longestShortStreak) return false;
    // The window opens a full day after this time and lasts one day: if the next gift is due on
    // Tuesday at 00:00, it runs from Wednesday 00:00 to Thursday 00:00.
    const QM::DateTime next = gifts.NextDailyLoginRewardsTimeUTC();
    // The epoch is treated as no time at all. Without this test the window would lie in January
    // 1970.
    if (next == QM::DateTimeHelper::UnixEpochDateTime) return false;
    // The universal time is meant to stand for the device's own: some hours more or less don't matter here.
    return Remind(DailyLoginRewardsRetention1, {.body = std::to_string(gifts.RewardsStreak())}, DailyLoginRewardsScreen,
                  next + days(1), next + days(2));
}

bool Scheduler::RequestDailyQuestReminderNotificationScheduling() {
    if (!QuestsProvider::HasInstance() || !ServerTime::IsServerTimeValid()) return false;
    const std::optional<Quest> quest = QuestsProvider::Instance()->GetClosestToCompletionDailyQuest();
    if (!quest) return false;
    // Built from the span that is left. With 30 hours to go, the window opens 18 hours from now
    // and closes 28 hours from now.
    const QM::DateTime end = Now() + quest->TimeRemaining();
    // With two hours or less to go the window would already be closed.
    if (end - hours(2) <= Now()) return false;
    return Remind(DailyQuest_Reminder, {.body = quest->LocalizedTitle()}, Links::QuestsScreen, end - hours(12),
                  end - hours(2));
}

bool Scheduler::RequestNewDailyQuestsNotificationScheduling() {
    if (!QuestsProvider::HasInstance()) return false;
    const int claimed = QuestsProvider::Instance()->GetClaimedDailyQuestCount();
    const std::optional<QM::DateTime> next = QuestsProvider::Instance()->NextQuestExpiryTimeUTC();
    // At least one quest must have been claimed, since the reminder counts the claimed ones, and a
    // next expiry must be known for the window to start from.
    if (claimed < 1 || !next) return false;
    const QM::DateTime local = QM::DeviceTime::FromUniversal(*next);
    // Used for two or more. A single claimed quest takes the plain title, which gets no number.
    const Texts several = {.title = std::to_string(claimed), .titleEnding = "_MULTIPLE"};
    return Remind(NewDailyQuest, claimed == 1 ? Texts{} : several, Links::QuestsScreen, local, local + days(3));
}

bool Scheduler::RequestDailyDealsReminderNotificationScheduling() {
    if (!DailyDealsProvider::HasInstance() || !DailyDealsProvider::Instance()->HasDeals()) return false;
    // The moment the present deals run out is where the window opens, so the reminder isn't due
    // while they still last.
    const QM::DateTime next = OnDevice(DailyDealsProvider::Instance()->CurrentDealsExpiryTimeUTC());
    return Remind(DailyDeals_Reminder, {}, StoreScreenLink, next, next + days(2));
}

bool Scheduler::RequestTimedDealNotificationScheduling() {
    if (!StoreManager::IsInstanceCreated()) return false;
    // Keeps reminders of several deals from crowding together: of those that expire less than this
    // apart, one is enough.
    constexpr hours c_leastApart(12);
    std::vector<QM::DateTime> selected;
    bool any = false;
    for (const StoreItemPtr& item : StoreManager::Instance()->StoreItems()) {
        const std::optional<QM::DateTime> expiry = item->GetExpiryTimeIfTimerIsActive();
        // Deals without a running timer, or that the player can't buy any more, are passed over
        // before they can take the place of another.
        if (!expiry || item->IsPurchaseLimitMet()) continue;
        const auto isNear = [&](QM::DateTime other) { return std::chrono::abs(*expiry - other) < c_leastApart; };
        // With expiries at 10:00, 18:00 and 23:00 of one day, the second is 8 hours from the first
        // and is dropped, while the third is 13 hours away and stays. The comparison is with
        // chosen deals only, so the order of the store's items matters.
        if (std::ranges::any_of(selected, isNear)) continue;
        selected.push_back(*expiry);
        const StoreItem::LocalisedTexts texts = item->GetLocalisedDisplayData();
        // The spacing is worked out in universal time; only the window needs the device's.
        const QM::DateTime local = QM::DeviceTime::FromUniversal(*expiry);
        any |= Remind(TimedDeals_Expire, {.title = texts.name, .body = texts.description}, StoreScreenLink,
                      local - hours(24), local - hours(2));
    }
    return any;
}

// --- Victory rewards

bool Scheduler::RequestNewVictoryChestNotificationScheduling() {
    const VictoryRewardsSlot* const slot = PlayerManager::Player().EarliestIncompleteVictoryRewardsSlot();
    if (!slot || !slot->IsCoolingDown() || !ServerTime::IsServerTimeValid()) return false;
    // Opens when the cooldown ends, but the expiry counts from now: after a cooldown of 6 hours,
    // 66 of the 72 hours are left.
    return Remind(NewVictoryChest, {}, HomeScreenLink, Now() + slot->GetCooldownTimeRemaining(), Now() + days(3));
}

bool Scheduler::RequestVictoryChestProgressNotificationScheduling() {
    const VictoryRewardsSlot* const slot = PlayerManager::Player().EarliestIncompleteVictoryRewardsSlot();
    const VictoryChestSettings* const settings = PropertyProvider::VictoryChestSettings();
    constexpr int c_hardlyBegun = 5;
    // A progress of 5 is still too little, 6 is enough. During a cooldown the method above takes
    // over, so the two exclude each other for the same slot.
    if (!slot || !settings || slot->IsCoolingDown() || slot->progress <= c_hardlyBegun) return false;
    // With 12 of 20 points the body names the remaining 8 in its "_MULTIPLE" wording; with 19 of
    // 20 the plain text is used, without a number.
    const int remaining = settings->victoryPointRequirement - slot->progress;
    const Texts several = {.body = std::to_string(remaining), .bodyEnding = "_MULTIPLE"};
    return Remind(VictoryChestProgress, remaining > 1 ? several : Texts{}, HomeScreenLink, Now(), Now() + days(1));
}

// --- Card requests

bool Scheduler::RequestCardDonationFreeRequestAvailableNotificationScheduling() {
    const std::optional<QM::DateTime> blockedUntil = CardDonationHelper::GetCardRequestBlockData().endTime;
    const CardDonationSettings* const settings = PropertyProvider::CardDonationSettings();
    // A block that has already run out needs no reminder, as the player can make a request right
    // away.
    if (!blockedUntil || !settings || OnDevice(*blockedUntil) <= Now()) return false;
    const QM::DateTime free = OnDevice(*blockedUntil);
    // The three days count from one interval before the block ends. With 8 hours and an end at
    // 14:00, the expiry is 06:00 three days later, 64 hours after the request becomes free.
    return Remind(CardDonations_freeRequestAvailable, {}, Links::SocialScreen, free,
                  free - hours(settings->requestTimeIntervalConfig.durationInHours) + days(3));
}

// --- Seasons

bool Scheduler::RequestSeasonsStartingNotificationScheduling() {
    // Any active season will do here, as the next one also concerns players who haven't entered
    // this one. A value also proves that the provider and its season exist, so they aren't tested
    // again below.
    const std::optional<QM::DateTime> end = EndOfSeason();
    if (!end) return false;
    const int next = SeasonsProvider::Instance()->GetActiveSeason()->seasonIndex + 1;
    // Opens as this season ends and stays open for three days.
    return Remind(Seasons_Starting, {.title = std::to_string(next)}, HomeScreenLink, OnDevice(*end),
                  OnDevice(*end) + days(3));
}

bool Scheduler::RequestSeasonsEndingSoonNotificationScheduling() {
    const std::optional<QM::DateTime> end = EndOfEnteredSeason();
    if (!end) return false;
    // For a season that ends on the 28th, the window runs from the 21st to the 24th and is closed
    // well before the reminders of the last day.
    const QM::DateTime lastWeek = OnDevice(*end - days(7));
    return Remind(Seasons_EndingDays, {}, HomeScreenLink, lastWeek, lastWeek + days(3));
}

bool Scheduler::RequestSeasonsEndingUnclaimedRewardsNotificationScheduling() {
    const std::optional<QM::DateTime> end = EndOfEnteredSeason();
    const RovorodRewardItem* const reward = RovorodRewardsProgressProvider::HasInstance()
                                                ? RovorodRewardsProgressProvider::Instance()->RewardReadyToClaim()
                                                : nullptr;
    // Needed to tell which tier the reward's points belong to. A reward outside the league tiers
    // counts as none, and RequestAll then tries the reminder about points.
    const ProgressionSettings* const ladder = PropertyProvider::ProgressionSettings();
    if (!end || !reward || !ladder ||
        !ladder->IsLeagueTier(ladder->GetTierForRankPoints(reward->rankPointsRequired, 0)))
        return false;
    return Remind(Seasons_EndingShortlyRewards, {}, HomeScreenLink, OnDevice(*end) - days(1), OnDevice(*end));
}

bool Scheduler::RequestSeasonsEndingRankPointsNotificationScheduling() {
    const std::optional<QM::DateTime> end = EndOfEnteredSeason();
    if (!end || !RovorodRewardsProgressProvider::HasInstance()) return false;
    // The provider's figure is taken as a total to reach, not as a difference: at 1200 with 1150
    // rank points, the body names the missing 50.
    const int missing =
        RovorodRewardsProgressProvider::Instance()->GetPointsUntilNextReward() - PlayerManager::Player().RankPoints();
    if (missing <= 0) return false;  // the track has no other reward
    // The last day of the season, the same window as for unclaimed rewards.
    return Remind(Seasons_EndingShortlyRankPoints, {.body = std::to_string(missing)}, HomeScreenLink,
                  OnDevice(*end) - days(1), OnDevice(*end));
}

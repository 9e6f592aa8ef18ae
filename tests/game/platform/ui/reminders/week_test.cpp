/*
 * Lives through a week in which the player returns only when a reminder calls. Each round pauses
 * the game, which makes it plan, picks a reminder from the PlanningPhone, moves the clock to its
 * time, resumes, checks that the reminder is true and follows its link. The tests start at
 * different stages of the game and name the kinds that must turn up. They share comeBack, which
 * says how the player gets back to where a round can start and which the learner's test replaces.
 */
#include "game/core/messages/application_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "game/platform/ui/reminders/notification_type.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/players/social_data_store.h"
#include "services/notifications.h"
#include "tests/game/client/frontend/front_end_client.h"
#include "tests/game/client/journeys/stages.h"

namespace {

// Keeps the plan, and taps what is due.
struct PlanningPhone : services::Notifications {
    bool IsSupported() const override { return true; }
    void Initialise(const Settings&, Listener received) override { listener = std::move(received); }
    bool AllowedByDevice() const override { return true; }
    bool IsEnabled() const override { return true; }
    bool IsPushEnabled() const override { return true; }
    // Adds to the plan, while CancelAll empties it; a plan made anew therefore replaces the old
    // one only if the game cancels first.
    void Schedule(const Notification& notification) override { plan.push_back(notification); }
    void CancelAll() override { plan.clear(); }

    Listener listener;
    std::vector<Notification> plan;
};

class AWeekAway : public FrontEndClient {
protected:
    AWeekAway() {
        Seed(7);  // what there is to remind of follows from the date
        beforeFirstFrame = [this] {
            // Without an offset local time is UTC, so the hours in the plan don't depend on the
            // machine.
            engine::Clock::SetLocalOffset(std::chrono::minutes(0));
            services::Notifications::Set(&phone);
        };
    }
    // Pausing is what makes the game plan, so phone.plan is read right after this.
    static void Leave() { engine::Loop::ApplicationPaused(true); }
    static void Return() { engine::Loop::ApplicationPaused(false); }
    // The first in the plan that isn't of these kinds.
    const services::Notifications::Notification* Next(const std::set<NotificationType>& besides = {}) const {
        // Points into phone.plan and holds only until the plan changes. It stays null if nothing
        // is left to choose.
        const services::Notifications::Notification* next = nullptr;
        for (const services::Notifications::Notification& planned : phone.plan) {
            const bool counts = !besides.contains(static_cast<NotificationType>(planned.id));
            // The plan needn't be sorted; of two at the same time the one planned first is kept.
            if (counts && (!next || planned.time < next->time)) next = &planned;
        }
        return next;
    }
    static void StartAComet() {
        // An empty slot is null in the list but still counts for the number: with nothing in the
        // first and a waiting comet in the second, "Slot[1]" is tapped. One must be waiting, or
        // the number would lie past the last slot.
        const auto waits = [](const auto* comet) { return comet && !comet->IsActivelyUnlockingOrUnlocked(); };
        const auto slots = Me().Inventory()->GetMatchWinGachaBoxList();
        Tap("Slot[" + std::to_string(std::ranges::find_if(slots, waits) - slots.begin()) + "]");
        Tap("Details/Start");
        // Waits until the unlocking has begun, so that the next pause plans with it.
        Await("the countdown", [] { return Me().Inventory()->AnyMatchWinGachaUnlocking(); });
    }

    // Comes back when he is reminded of something new, or else of anything, for a week. Each reminder comes at its
    // hour, says something that is true then, and leads to its screen. Answers which there were.
    std::set<NotificationType> LiveThroughTheWeek() {
        // Fixed once, since the clock jumps ahead with each reminder.
        const auto end = engine::Clock::UtcNow() + std::chrono::days(7);
        std::set<NotificationType> kinds;
        for (;;) {
            Leave();
            const services::Notifications::Notification* const unknown = Next(kinds);
            // A new kind is preferred even when a familiar one is due sooner, but only if it falls
            // within the week. Otherwise the earliest of all is taken, so time still moves on.
            const services::Notifications::Notification* const next =
                unknown && unknown->time <= end ? unknown : Next();
            if (!next) ADD_FAILURE() << "whoever is away for long is reminded at least of that";
            // ADD_FAILURE doesn't leave the function, so a missing reminder has to end the loop
            // here.
            if (!next || next->time > end) return kinds;
            // Copied, because the game may cancel or renew its plan after the return, and next
            // points into it.
            const services::Notifications::Notification due = *next;
            const auto kind = static_cast<NotificationType>(due.id);
            // Names the reminder in any failure of this round, including those inside Follow.
            SCOPED_TRACE(std::string(engine::EnumName(kind)) + ": " + due.title + " " + due.body);
            // One due now or earlier would not move the clock forward, and the loop might not end.
            EXPECT_GT(due.time, engine::Clock::UtcNow());
            // A bare "STR_" is a text that wasn't found, and "{0}" a value that wasn't filled in.
            EXPECT_THAT(due.title + due.body,
                        testing::Not(testing::AnyOf(testing::HasSubstr("STR_"), testing::HasSubstr("{0}"))));
            // The clock is set while the game is still paused, so it wakes at the hour of the
            // reminder. Only when the player is back is its claim tested, and only then is the
            // link followed, as that may change what is true.
            engine::Clock::SetUtcNow(due.time);
            Return();
            comeBack();
            EXPECT_TRUE(IsTrueNow(kind));
            Follow(due);
            kinds.insert(kind);
            // Fills the need the reminder spoke of; the unlocking comet can then bring the
            // reminder that it is ready.
            if (kind == NotificationType::Comet_EmptySlot) StartAComet();
            comeBack();
        }
    }
    void Follow(const services::Notifications::Notification& due) {
        phone.listener.clicked(due);
        // Without a screen manager there is no shown screen to compare, so only the tap itself is
        // tried.
        if (!ScreenManager::IsInstanceCreated()) return;
        Wait(2);
        const std::string link = due.userData.at(QM::NotificationsPayload::urlSchemeKey);
        EXPECT_EQ(Shown(), link.substr(link.rfind('/') + 1));
    }
    static bool IsTrueNow(NotificationType kind) {
        const PlayerInventory& comets = *Me().Inventory();
        const TimedEventsDataStore& events = *TimedEventsDataStore::Instance();
        const Season* const season = SeasonsProvider::Instance()->GetActiveSeason();
        switch (kind) {
            case NotificationType::Comet_ReadyToOpen:
                return std::ranges::any_of(comets.GetMatchWinGachaBoxList(),
                                           [](const auto* comet) { return comet && comet->IsUnlockCompleted(); });
            case NotificationType::Comet_EmptySlot:
                // A free place for unlocking needs both: a comet that waits and none that is being
                // unlocked.
                return comets.AnyMatchWinGachaReadyToUnlock() && !comets.AnyMatchWinGachaUnlocking();
            case NotificationType::Event_Starting:
            case NotificationType::Event_AlmostEnding:
                return !events.GetRunningUnenrolledEvents().empty();
            case NotificationType::Event_AlmostEndingEnrolled:
            case NotificationType::Event_AlmostEndingNotEnrolled:
                return !events.GetRunningEnrolledEvents().empty();
            case NotificationType::GuildChest_Starting:
            case NotificationType::GuildChest_Ending:
                return SocialDataStore::Instance()->GetActiveGuildChestEvent() != nullptr;
            case NotificationType::DailyLoginRewardsRetention1:
                return true;  // home has opened it by itself
            case NotificationType::DailyQuest_Reminder:
                return QuestsProvider::Instance()->GetClosestToCompletionDailyQuest().has_value();
            case NotificationType::TimedDeals_Expire:
                return std::ranges::any_of(StoreManager::Instance()->StoreItems(), [](const StoreItemPtr& item) {
                    // A deal counts only while its timer runs and it can still be bought.
                    return item->GetExpiryTimeIfTimerIsActive() && !item->IsPurchaseLimitMet();
                });
            case NotificationType::DailyDeals_Reminder:
                return DailyDealsProvider::Instance()->HasDeals();
            case NotificationType::CardDonations_freeRequestAvailable:
                // No end time means that no waiting period stands in the way of a request.
                return !CardDonationHelper::GetCardRequestBlockData().endTime;
            case NotificationType::Seasons_Starting:
            case NotificationType::Seasons_EndingDays:
            case NotificationType::Seasons_EndingShortlyRankPoints:
            case NotificationType::Seasons_EndingShortlyRewards:
                return season != nullptr;
            default:
                // Kinds without a case, such as the FTUE_incomplete ones, are checked only for
                // their time, text and screen.
                return true;
        }
    }

    PlanningPhone phone;
    std::function<void()> comeBack = [this] { GoHome(); };
};

using enum NotificationType;

TEST_F(AWeekAway, OfALearner) {
    BeginAt(Stage::Learner, *this);
    // A learner returns to the lesson and not to home, so each return plays on until the battle is
    // in progress.
    comeBack = [] {
        Await("the lesson", [] {
            GoOn();
            return GameManager::Instance()->IsInGameplayState();
        });
    };
    // Other kinds may turn up as well; these three must.
    EXPECT_THAT(LiveThroughTheWeek(), testing::IsSupersetOf({FTUE_incomplete1, FTUE_incomplete2, FTUE_incomplete3}));
}

TEST_F(AWeekAway, OfABeginnerWithAComet) {
    BeginAt(Stage::Beginner, *this);
    EXPECT_THAT(LiveThroughTheWeek(), testing::IsSupersetOf({Comet_EmptySlot, Comet_ReadyToOpen, DailyQuest_Reminder}));
}

TEST_F(AWeekAway, OfSomebodyWhoTriesEvents) {
    BeginAt(Stage::Events, *this);
    EXPECT_THAT(LiveThroughTheWeek(),
                testing::IsSupersetOf({Event_Starting, Event_AlmostEnding, Event_AlmostEndingNotEnrolled}));
}

TEST_F(AWeekAway, OfAMemberOfAGuild) {
    BeginAt(Stage::Guild, *this);
    EXPECT_THAT(LiveThroughTheWeek(), testing::Contains(GuildChest_Starting));
}

TEST_F(AWeekAway, OfSomebodyInTheLeague) {
    BeginAt(Stage::League, *this);
    // Five days before its end the season closes within the seven days that are lived through.
    engine::Clock::SetUtcNow(SeasonsProvider::Instance()->GetActiveSeason()->EndDate().value() - std::chrono::days(5));
    GoHome();
    EXPECT_THAT(LiveThroughTheWeek(), testing::Contains(Seasons_EndingShortlyRewards));
}

TEST_F(AWeekAway, WhileTheGameStartsNothingIsPlanned) {
    Start();
    Wait(0.3);
    // An entry put in by hand: finding the plan empty after the pause shows that the old plan was
    // cancelled and no new one made.
    phone.plan.push_back({});
    Leave();
    EXPECT_TRUE(phone.plan.empty());
}

}  // namespace

/*
 * Checks at which hours the scheduler places its reminders. A test sets the clock, makes requests
 * and calls Plan, which runs the scheduling and returns what reached the NotingDevice as id, day
 * and time. The scheduler comes from the game's own content, so the expected slots and priorities
 * depend on that data as well as on the code.
 */
#include "game/platform/ui/reminders/local_notification_scheduler.h"

#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/time/clock.h"
#include "game/client/game_types.h"
#include "game/core/text/device_time.h"
#include "game/platform/model/notifications/notification.h"

namespace {

using namespace std::chrono;
using testing::ElementsAre;
using testing::IsEmpty;
using enum NotificationType;

// Close to the end of the year, so a plan that runs for days crosses into January.
constexpr sys_days c_today = 2026y / December / 27;

struct PlannedReminder {
    int id;
    std::string time;
};

// Notes the plan as "27 13:00".
struct NotingDevice : NotificationProvider {
    // Writes into the fixture's list, which must outlive the device.
    explicit NotingDevice(std::vector<std::string>& plan) : plan(plan) {}
    using NotificationProvider::ScheduleLocalNotification;
    void ScheduleLocalNotification(const std::string&, const std::string&, int id, QM::DateTime time,
                                   const std::string& profile, const UserData&) override {
        EXPECT_EQ(profile, "cinder_fall");
        // Cuts day, hour and minute out of the text: "2026-12-27T13:05:00" gives "27T13:05", and
        // with the id "19 27T13:05".
        plan.push_back(std::to_string(id) + " " + QM::DeviceTime::ToText(time).substr(8, 8));
    }
    std::vector<std::string>& plan;
};

class Timetable : public testing::Test {
protected:
    Timetable() {
        // The types are registered before content is loaded, and the noting device is in place
        // before the scheduler is created.
        RegisterGameTypes();
        engine::Content::Open();
        QM::Notification::Instance()->Init(std::make_unique<NotingDevice>(plan));
        scheduler =
            engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load("notifications/reminders")))
                .GetComponent<LocalNotificationScheduler>();
    }
    // Runs before the members are destroyed, so the list still exists while the device that refers
    // to it goes.
    ~Timetable() override { engine::ResetProcess(); }
    void GoTo(minutes time) { engine::Clock::SetUtcNow(c_today + time); }
    // By default the window is open from midnight today for 40 days, so that only slots and
    // importance decide.
    void Request(NotificationType type, hours from = hours(0), hours to = hours(24 * 40)) {
        scheduler->RequestNotification("", "", type, c_today + from, c_today + to, {});
    }
    std::vector<std::string> Plan() {
        // Hands over the plan and leaves it empty, so a second call shows only what is new.
        scheduler->PerformNotificationScheduling();
        return std::exchange(plan, {});
    }

    std::vector<std::string> plan;
    LocalNotificationScheduler* scheduler = nullptr;
};

TEST_F(Timetable, HasASlotForEachAndTheMostImportantComesFirst) {
    GoTo(hours(9) + minutes(50));
    for (const auto type : {Seasons_EndingDays, DailyDeals_Reminder, GuildChest_Ending, Event_AlmostEnding})
        Request(type);
    // DailyDeals_Reminder, id 19, was requested second and still comes last.
    EXPECT_THAT(Plan(), ElementsAre("4 27T13:00", "7 27T20:00", "33 28T13:00", "19 28T20:00"));
}

TEST_F(Timetable, LeavesAQuarterOfAnHour) {
    GoTo(hours(12) + minutes(50));
    Request(DailyDeals_Reminder);
    // The slot at 13:00 is only ten minutes off, so it moves to 12:50 + 0:15 = 13:05 instead of
    // being dropped.
    EXPECT_THAT(Plan(), ElementsAre("19 27T13:05"));
}

TEST_F(Timetable, GoesOnFromTheFirstMorning) {
    GoTo(hours(21));
    for (const auto type : {DailyQuest_Reminder, NewDailyQuest, DailyDeals_Reminder, NewVictoryChest}) Request(type);
    // At 21:00 today's slots are over. The morning slot is used once, on the 28th; the 29th begins
    // at 13:00.
    EXPECT_THAT(Plan(), ElementsAre("17 28T08:00", "18 28T13:00", "19 28T20:00", "20 29T13:00"));
}

TEST_F(Timetable, OfTwoEquallyImportantTheFirstComesFirstWhileTheOtherLasts) {
    GoTo(hours(9));
    Request(TimedDeals_Expire, hours(0), hours(24));
    Request(TimedDeals_Expire, hours(0), hours(14));
    Request(TimedDeals_Expire, hours(0), hours(21));
    // Three requests share two slots: by the next one, at 13:00 on the 28th, all three windows
    // have closed.
    EXPECT_THAT(Plan(), ElementsAre("28 27T13:00", "28 27T20:00"));
}

TEST_F(Timetable, EndsAfterFiveDaysButForThoseWhoStayAway) {
    GoTo(hours(9));
    Request(DailyDeals_Reminder, hours(24 * 5));
    // Six days and nine hours on is 2 January, 09:00, and the next slot is at 13:00. The daily
    // deals would begin on the fifth day and are left out.
    Request(LongTermRetention2, hours(24 * 6 + 9));
    EXPECT_THAT(Plan(), ElementsAre("13 02T13:00"));
    EXPECT_THAT(Plan(), IsEmpty());
}

TEST_F(Timetable, IsPassedByWhatComesAtItsOwnTime) {
    GoTo(hours(9));
    Request(Comet_EmptySlot, hours(10), hours(11));
    // Reads the list itself, not Plan(): this kind is noted on request, at the start of its window
    // and outside the slots.
    EXPECT_THAT(plan, ElementsAre("2 27T10:00"));
    Request(Debug);
    // Drops the comet's entry, so that anything still planned could only come from Debug.
    plan.clear();
    EXPECT_THAT(Plan(), IsEmpty()) << "this type has no entry";
}

}  // namespace

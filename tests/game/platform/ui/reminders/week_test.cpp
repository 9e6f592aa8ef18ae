#include "game/core/messages/application_messages.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "game/platform/ui/reminders/notification_type.h"
#include "services/notifications.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using services::Notifications;

// Keeps the plan, and taps what is due.
struct PlanningPhone : Notifications {
    bool IsSupported() const override { return true; }
    void Initialise(const Settings&, Listener received) override { listener = std::move(received); }
    bool AllowedByDevice() const override { return true; }
    bool IsEnabled() const override { return true; }
    bool IsPushEnabled() const override { return true; }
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
            engine::Clock::SetLocalOffset(std::chrono::minutes(0));
            Notifications::Set(&phone);
        };
    }
    static void Leave() { engine::Loop::ApplicationPaused(true); }
    static void Return() { engine::Loop::ApplicationPaused(false); }
    const Notifications::Notification* Next() const {
        const auto next = std::ranges::min_element(phone.plan, {}, &Notifications::Notification::time);
        return next == phone.plan.end() ? nullptr : &*next;
    }

    PlanningPhone phone;
};

// Each reminder comes at its hour, says something, and leads to a screen.
TEST_F(AWeekAway, EveryReminderLeadsSomewhere) {
    GoHome();
    const auto end = engine::Clock::UtcNow() + std::chrono::days(7);
    std::set<int> kinds;
    for (int visit = 0; visit < 12; ++visit) {
        Leave();
        const Notifications::Notification* const next = Next();
        ASSERT_TRUE(next) << "whoever is away for long is reminded at least of that";
        if (next->time > end) break;
        const Notifications::Notification due = *next;
        EXPECT_GT(due.time, engine::Clock::UtcNow()) << due.title;
        EXPECT_THAT(due.title + due.body,
                    testing::Not(testing::AnyOf(testing::HasSubstr("STR_"), testing::HasSubstr("{0}"))));
        kinds.insert(due.id);
        engine::Clock::SetUtcNow(due.time);
        Return();
        GoHome();
        phone.listener.clicked(due);
        Wait(2);
        const std::string link = due.userData.at(QM::NotificationsPayload::urlSchemeKey);
        const std::string screen = link.substr(link.rfind('/') + 1);
        EXPECT_TRUE(Shown() == screen || screen == "DailyLoginRewardsScreen") << due.title << " leads to " << Shown();
        GoHome();
    }
    EXPECT_GE(kinds.size(), 3u) << testing::PrintToString(kinds);

    GachaManager::Dev_AwardNextMatchWinBox();
    Wait(2);
    Leave();
    EXPECT_EQ(Next()->id, static_cast<int>(NotificationType::Comet_EmptySlot));
}

TEST_F(AWeekAway, WhileTheGameStartsNothingIsPlanned) {
    Start();
    Wait(0.3);
    phone.plan.push_back({});
    Leave();
    EXPECT_TRUE(phone.plan.empty());
}

}  // namespace

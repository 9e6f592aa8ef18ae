#include <chrono>
#include <cstdint>
#include <string>
#include <utility>

#include "engine/base/work_done.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/date_time_helper.h"
#include "game/online/requests/server_time.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/timed_objects.h"
#include "game/widgets/widget_types.h"
#include "tests/game/ui/test_widgets.h"

namespace {

// A timer of each kind, all counting towards the same end.
class ServerClockTest : public WidgetsTest {
protected:
    static constexpr std::int64_t c_start = 1'000'000'000'000;  // milliseconds

    ServerClockTest() {
        RegisterWidgetTypes();
        WriteTexts(R"(<Str ID="STR_TIMER_HMS" Loc="{1}:{2}"/><Str ID="STR_COMET_SCREEN_COUNTDOWN" Loc="{1}m {2}s"/>
                      <Str ID="DONE" Loc="done"/>)");
        Make(R"({"components": [{"class": "HideByTimeRemaining", "m_hideRoot": "./Hurry", "m_hoursFromEnd": 0.01},
            {"class": "AutoExpireTimer", "m_timer": "./Offer", "m_expiredTimerLabel": "./Expired"}], "children": [
            {"name": "Clear", "place": "fill", "components": [{"class": "UIText"}, {"class": "FrontEndTimer"}]},
            {"name": "Zero", "place": "fill", "components": [{"class": "UIText"}, {"class": "FrontEndTimer", "m_completionBehavior": "DisplayTimerAtZero"}]},
            {"name": "Off", "place": "fill", "components": [{"class": "UIText"}, {"class": "FrontEndTimer", "m_completionBehavior": "DisableObject"}]},
            {"name": "Done", "place": "fill", "components": [{"class": "UIText"}, {"class": "FrontEndTimer", "m_completedString": "DONE"}]},
            {"name": "Offer", "place": "fill", "components": [{"class": "UIText"}, {"class": "FrontEndTimer"}]},
            {"name": "Light", "place": "fill", "components": [{"class": "UIText"}, {"class": "FrontEndCountdownWidget", "m_text": "./Light"}]},
            {"name": "Expired", "place": "fill", "components": [{"class": "UIText", "text": "expired"}]},
            {"name": "Hurry", "place": "fill", "components": [{"class": "UIText", "text": "hurry"}]}]})");
        ServerSays(0);
        m_end = ServerTime::UTCTimeNow() + std::chrono::milliseconds(100'400);
        for (const char* name : {"Clear", "Zero", "Off", "Done"}) {
            The<FrontEndTimer>(name).Start(m_end);
            The<FrontEndTimer>(name).OnTimerFinished.Add([this] { ++m_finished; });
        }
        The<AutoExpireTimer>().SetupFromEndTime(m_end);
        The<FrontEndCountdownWidget>("Light").EndTime = m_end;
        The<HideByTimeRemaining>().SetEndTime(m_end);
    }

    static void ServerSays(int seconds) {
        ServerTime::SetServerTime(c_start + seconds * 1000);
        ServerTime::SetClientOffset(0);
    }

    // The texts of all that are active.
    std::string Shown() const {
        Frames(2, 0.01);
        std::string texts;
        for (const UIText* label : m_made->GetComponentsBelow<UIText>()) texts += label->Text() + "|";
        return texts;
    }

    QM::DateTime m_end;
    int m_finished = 0;
};

TEST_F(ServerClockTest, OneThatIsLostAndComesBackEndsNoTimer) {
    EXPECT_EQ(Shown(), "1:40|1:40|1:40|1:40|1:40|1m 40s|");
    for (const auto& [seconds, texts] :
         {std::pair{0, "1:40|1:40|1:40|1:40|1:40|1m 40s|"}, {70, "0:30|0:30|0:30|0:30|0:30|0m 30s|hurry|"}}) {
        ServerTime::Forget();
        EXPECT_EQ(Shown(), "|0:0||done|||");
        ServerSays(seconds);
        EXPECT_EQ(Shown(), texts);
    }
    EXPECT_EQ(m_finished, 0);
}

TEST_F(ServerClockTest, AnEndThatPassedWithoutItIsToldOnceAndThenAllRest) {
    ServerTime::Forget();
    Frames(2);
    ServerSays(200);
    EXPECT_EQ(Shown(), "|0:0|done|0m 0s|expired|hurry|");
    const engine::WorkDone before = engine::WorkDone::SoFar();
    Frames(20);
    EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{});
    EXPECT_EQ(m_finished, 4);
}

TEST_F(ServerClockTest, AnOfferThatCameBeforeItCountsDownOnceItIsKnown) {
    ServerTime::Forget();
    ExpiryTimer item;
    item.SetTimerRunning(m_end + std::chrono::minutes(5));
    The<AutoExpireTimer>().SetupFromStoreItem(item);
    Frames(2);
    ServerSays(0);
    Shown();
    EXPECT_EQ(The<UIText>("Offer").Text(), "6:40");
}

}  // namespace

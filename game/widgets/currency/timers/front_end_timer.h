#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>

#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/types/enum_table.h"
#include "engine/types/event.h"
#include "engine/types/type_info.h"
#include "game/core/text/date_time_helper.h"
#include "game/widgets/currency/timers/time_left.h"

// The countdown label. It writes its text only when that can have changed.
class FrontEndTimer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndTimer>& type);

    enum class SummaryLevel { None = 0, Hour = 3, Day, Week };
    enum class CompletionBehaviour { ClearLabel, DisplayTimerAtZero, DisableObject };
    friend const engine::EnumTable& EnumTableOf(SummaryLevel);
    friend const engine::EnumTable& EnumTableOf(CompletionBehaviour);

    // Refused without the server's clock, and for an end that has come. A countdown that runs goes on then.
    bool Start(QM::DateTime endTime);
    void SetEndTime(QM::DateTime endTime) { Start(endTime); }
    void Stop() { m_timerRunning = false; }

    bool TimerIsRunningAndValid() const;
    TimeLeft RemainingTime() const;  // below 0 after the end; 0 without an end or a clock
    TimeLeft ClampedTimeRemaining() const { return std::max(RemainingTime(), TimeLeft::zero()); }
    TimeLeft TimeRemainingLastFrame() const { return m_timeRemainingLastFrame; }

    static std::int64_t AsBound(QM::DateTime time);  // for bindings, which know no dates: as "EndTime" takes it
    static std::string GetSimpleFormattedTime(TimeLeft timeLeft, bool hideSeconds, bool hideHours);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

    engine::Event<> OnTimerRequestsRefresh;  // the price of rushing a chest has changed, or the end has come
    engine::Event<> OnTimerFinished;

private:
    std::int64_t EndTimeInUnixMilliseconds() const;
    void StartUntilUnixMilliseconds(std::int64_t endTime);

    void FindLabel();
    void Finish();
    bool CrossesRushBucket(TimeLeft remaining) const;
    void RefreshIfOutdated(TimeLeft remaining);
    void RefreshTimerString(TimeLeft remaining);
    SummaryLevel SummaryLevelFor(TimeLeft remaining) const;
    void RenderPlainly(TimeLeft remaining);
    void RenderSummary(TimeLeft remaining, SummaryLevel level);
    void SetCompletedTimer();

    engine::Ref<engine::TextLabel> m_timerLabel;  // else the one on its object
    std::string m_completedString;                // a text id; it wins over the behaviour
    CompletionBehaviour m_completionBehavior = CompletionBehaviour::ClearLabel;
    SummaryLevel m_summarizeAtLevel = SummaryLevel::None;  // the smallest unit in which a long time is told
    int m_summaryThreshold = 2;                            // of these units
    float m_summaryRoundup = 0.07f;                        // this near to the next count, it shows that
    bool m_hideSeconds = false;
    float m_hideSecsThreshold_hrs = 1;
    bool m_hideHours = false;

    std::optional<QM::DateTime> m_endTime;
    bool m_timerRunning = false;
    TimeLeft m_timeRemainingLastFrame{};
    TimeLeft m_remainingAtBucketCheck{};                // 0 after a start, so that the first update asks for a refresh
    TimeLeft m_nextStringUpdateTime = TimeLeft::max();  // it is written again below this
    TimeLeft m_writtenFor{};                            // and above this
    std::string m_currentTimerString;
};

/*
 * Counts down to an end time on the server's clock and writes the time left into a label. Start
 * stores the end, and OnUpdate works out the time left anew in each frame, so no error builds up.
 * RefreshIfOutdated compares it with two marks, m_nextStringUpdateTime and m_writtenFor, and has
 * the text built again only outside them; code that writes the label must keep them in step. Below
 * zero Finish raises the events, and SetCompletedTimer then puts the label into its final state.
 */
#include "game/widgets/currency/timers/front_end_timer.h"

#include <chrono>
#include <cmath>
#include <cstdint>
#include <utility>

#include "engine/objects/scene_object.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/server_time.h"

namespace {

struct SummaryUnit {
    FrontEndTimer::SummaryLevel level;
    const char* textId;  // of one; with an "S" of any other count
    double hours;
};

// Smallest unit first: SummaryLevelFor keeps the last unit that fits, so another order could tell
// weeks as hours.
constexpr SummaryUnit c_summaryUnits[] = {
    {FrontEndTimer::SummaryLevel::Hour, "STR_TIMER_HOUR", 1},
    {FrontEndTimer::SummaryLevel::Day, "STR_TIMER_DAY", 24},
    {FrontEndTimer::SummaryLevel::Week, "STR_TIMER_WEEK", 7 * 24},
};

}  // namespace

// The numbers repeat those of the enum, with its gap between 0 and 3, so both must change
// together.
const engine::EnumTable& EnumTableOf(FrontEndTimer::SummaryLevel) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Hour", 3}, {"Day", 4}, {"Week", 5}};
    static constexpr engine::EnumTable table{"FrontEndTimer.SummaryLevel", members};
    return table;
}

const engine::EnumTable& EnumTableOf(FrontEndTimer::CompletionBehaviour) {
    static constexpr engine::EnumMember members[] = {
        {"ClearLabel", 0}, {"DisplayTimerAtZero", 1}, {"DisableObject", 2}};
    static constexpr engine::EnumTable table{"FrontEndTimer.CompletionBehaviour", members};
    return table;
}

void FrontEndTimer::Describe(engine::TypeBuilder<FrontEndTimer>& type) {
    type.Class<engine::Component>("FrontEndTimer");
    ENGINE_FIELDS(m_timerLabel, m_completedString, m_completionBehavior, m_summarizeAtLevel, m_summaryThreshold,
                  m_summaryRoundup, m_hideSeconds, m_hideSecsThreshold_hrs, m_hideHours);
    type.Member("EndTime", &FrontEndTimer::EndTimeInUnixMilliseconds, &FrontEndTimer::StartUntilUnixMilliseconds);
    type.Operation("Stop", &FrontEndTimer::Stop);
}

void FrontEndTimer::FindLabel() {
    if (!m_timerLabel) m_timerLabel = GetComponent<engine::TextLabel>();
}

void FrontEndTimer::OnCreated() {
    FindLabel();
    if (m_timerLabel) m_timerLabel->SetText({});
    m_nextStringUpdateTime = TimeLeft::max();
}

void FrontEndTimer::OnEnabled() {
    // The end does not wait while the object is disabled, so the old text is out of date by now.
    if (TimerIsRunningAndValid()) RefreshTimerString(ClampedTimeRemaining());
}

bool FrontEndTimer::Start(QM::DateTime endTime) {
    FindLabel();
    if (!IsStillAhead(endTime)) {
        // This can replace the text of a countdown that still runs; the next update then writes
        // its time again.
        SetCompletedTimer();
        return false;
    }
    m_endTime = endTime;
    m_remainingAtBucketCheck = {};
    m_timerRunning = true;
    RefreshTimerString(ClampedTimeRemaining());
    return true;
}

std::int64_t FrontEndTimer::AsBound(QM::DateTime time) {
    return static_cast<std::int64_t>(QM::DateTimeHelper::ToUnixTime_Milliseconds(time));
}

std::int64_t FrontEndTimer::EndTimeInUnixMilliseconds() const {
    return AsBound(m_endTime.value_or(QM::DateTime()));
}

void FrontEndTimer::StartUntilUnixMilliseconds(std::int64_t endTime) {
    Start(QM::DateTimeHelper::FromUnixTime_Milliseconds(endTime));
}

bool FrontEndTimer::TimerIsRunningAndValid() const {
    return m_timerRunning && ServerTime::IsServerTimeValid();
}

TimeLeft FrontEndTimer::RemainingTime() const {
    return m_endTime ? TimeUntil(*m_endTime).value_or(TimeLeft::zero()) : TimeLeft::zero();
}

void FrontEndTimer::OnUpdate() {
    // Runs in each idle frame, and sets no text that is already there. The clock may come back
    // later, so the countdown is not ended here.
    if (!TimerIsRunningAndValid()) return SetCompletedTimer();
    const TimeLeft remaining = RemainingTime();
    if (remaining < TimeLeft::zero()) return Finish();

    RefreshIfOutdated(remaining);
    m_timeRemainingLastFrame = remaining;
    // A listener may destroy this component, so members are touched afterwards only while this
    // reference holds.
    const engine::Ref<FrontEndTimer> alive = this;
    if (CrossesRushBucket(remaining)) OnTimerRequestsRefresh.Raise();
    // A listener that has started it again is not to be asked again in the next frame.
    if (alive) m_remainingAtBucketCheck = remaining;
}

void FrontEndTimer::Finish() {
    // Cleared before the events: a listener that calls Start sets it again, and clearing it
    // afterwards would stop the new countdown.
    m_timerRunning = false;
    const engine::Ref<FrontEndTimer> alive = this;
    OnTimerRequestsRefresh.Raise();
    if (alive) OnTimerFinished.Raise();
    if (alive && !m_timerRunning) SetCompletedTimer();  // a listener may have begun the next countdown
}

bool FrontEndTimer::CrossesRushBucket(TimeLeft remaining) const {
    const auto* const settings = PropertyProvider::GachaSettings();
    if (!settings || settings->rushTimeBucket <= 0) return false;
    // The bucket is in seconds. With one of 600, going from 1201 to 1199 seconds left takes the
    // number from 2 to 1, which counts as a crossing.
    const auto bucketOf = [&](std::chrono::duration<double> time) {
        return std::floor(static_cast<float>(time.count() / settings->rushTimeBucket));
    };
    return bucketOf(m_remainingAtBucketCheck) != bucketOf(remaining);
}

// --- The text

void FrontEndTimer::SetCompletedTimer() {
    if (!m_timerLabel) return;
    if (m_completedString.empty()) {
        if (m_completionBehavior == CompletionBehaviour::DisplayTimerAtZero)
            return RefreshIfOutdated(ClampedTimeRemaining());
        // One that still runs stays active, or it would never come back.
        if (m_completionBehavior == CompletionBehaviour::DisableObject && !m_timerRunning)
            return sceneObject().SetActive(false);
    }
    std::string text = QM::Text::GetIfNotNullOrEmpty(m_completedString);
    if (text != m_timerLabel->Text()) m_timerLabel->SetText(std::move(text));
    // Makes the next countdown text due at once, because the label no longer shows the one the
    // marks were set for.
    m_nextStringUpdateTime = TimeLeft::max();
}

// The time left grows when the server's clock comes back, or is put right.
void FrontEndTimer::RefreshIfOutdated(TimeLeft remaining) {
    if (remaining < m_nextStringUpdateTime || remaining > m_writtenFor) RefreshTimerString(remaining);
}

void FrontEndTimer::RefreshTimerString(TimeLeft remaining) {
    m_writtenFor = remaining;
    const SummaryLevel level = SummaryLevelFor(remaining);
    if (level == SummaryLevel::None) {
        RenderPlainly(remaining);
    } else {
        RenderSummary(remaining, level);
    }
    if (m_timerLabel) m_timerLabel->SetText(m_currentTimerString);
}

FrontEndTimer::SummaryLevel FrontEndTimer::SummaryLevelFor(TimeLeft remaining) const {
    SummaryLevel level = SummaryLevel::None;
    // None is 0 and so below the level of each unit; without this line the loop would summarize
    // anyway.
    if (m_summarizeAtLevel == SummaryLevel::None) return level;
    // By default 2 - 0.07 = 1.93 units must be exceeded. Summarized from Hour upwards, 50 hours
    // exceed 1.93 and 46.32 but not 324.24, so they are told in days.
    const float threshold = static_cast<float>(m_summaryThreshold) - m_summaryRoundup;
    for (const SummaryUnit& unit : c_summaryUnits) {
        if (m_summarizeAtLevel <= unit.level && TotalHours(remaining) > threshold * unit.hours) level = unit.level;
    }
    return level;
}

void FrontEndTimer::RenderPlainly(TimeLeft remaining) {
    const bool hidesSeconds = m_hideSeconds && TotalHours(remaining) >= m_hideSecsThreshold_hrs;
    m_currentTimerString = GetSimpleFormattedTime(remaining, hidesSeconds, m_hideHours);
    // The mark is the time as shown: 90.5 seconds left read as 90, and the text is due again once
    // less than 90 are left.
    m_nextStringUpdateTime = hidesSeconds ? std::chrono::floor<std::chrono::minutes>(remaining)
                                          : std::chrono::floor<std::chrono::seconds>(remaining);
}

void FrontEndTimer::RenderSummary(TimeLeft remaining, SummaryLevel level) {
    const SummaryUnit& unit = *std::ranges::find(c_summaryUnits, level, &SummaryUnit::level);
    // 47 hours are 1.96 days; with 0.07 added that makes 2.03, so 2 days are shown. This holds
    // down to (2 - 0.07) * 24 = 46.32 hours, which becomes the next mark.
    const float count = std::floor(m_summaryRoundup + static_cast<float>(TotalHours(remaining) / unit.hours));
    const std::chrono::duration<double, std::chrono::hours::period> nextCount((count - m_summaryRoundup) * unit.hours);
    m_nextStringUpdateTime = std::chrono::ceil<TimeLeft>(nextCount);

    if (!QM::Text::IsBlockRegistered(QM::Text::c_mainBlock)) QM::Text::LoadAndRegisterBlock(QM::Text::c_mainBlock);
    const std::optional<std::string> format =
        QM::Text::TryGetString(std::string(unit.textId) + (count == 1 ? "" : "S"));
    // Without a format the previous text stays.
    if (format) m_currentTimerString = QM::Format(*format, static_cast<int>(count));
}

std::string FrontEndTimer::GetSimpleFormattedTime(TimeLeft timeLeft, bool hideSeconds, bool hideHours) {
    const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(timeLeft).count();
    const std::int64_t minutes = seconds / 60, hours = minutes / 60;
    // From a day on both flags are ignored: 93784 seconds give 1, 2 and 3. Below that, hidden
    // seconds win over hidden hours.
    if (hours >= 24) return QM::Text::GetFormatted("STR_TIMER_DHM", hours / 24, hours % 24, minutes % 60);
    if (hideSeconds) return QM::Text::GetFormatted("STR_TIMER_HM", hours, minutes % 60);
    return QM::Text::GetFormatted(hideHours ? "STR_TIMER_MS" : "STR_TIMER_HMS", hours, minutes % 60, seconds % 60);
}

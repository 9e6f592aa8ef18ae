/*
 * Changes what is shown as time passes, in two independent ways. One compares the time left on the
 * server's clock with a limit in hours and acts when it is crossed; the other adds up frame times
 * and moves on through a list of objects.
 */
#include "game/widgets/currency/timers/timed_objects.h"

#include <utility>

#include "engine/time/clock.h"
#include "game/widgets/currency/timers/time_left.h"
#include "game/widgets/parts.h"

const engine::EnumTable& EnumTableOf(HideByTimeRemaining::Mode) {
    static constexpr engine::EnumMember members[] = {{"ShowAfterATime", 0}, {"HideAfterATime", 1}};
    static constexpr engine::EnumTable table{"HideByTimeRemaining.Mode", members};
    return table;
}

void HideByTimeRemaining::Describe(engine::TypeBuilder<HideByTimeRemaining>& type) {
    type.Class<engine::Component>("HideByTimeRemaining");
    ENGINE_FIELDS(m_hideRoot, m_hideMode, m_hoursFromEnd);
}

bool HideByTimeRemaining::SetEndTime(QM::DateTime endTime) {
    if (!IsStillAhead(endTime)) return false;
    m_endTime = endTime;
    RefreshVisibility(true);
    return true;
}

void HideByTimeRemaining::RefreshVisibility(bool force) {
    const std::optional<TimeLeft> remaining = m_endTime ? TimeUntil(*m_endTime) : std::nullopt;
    if (!remaining) return;
    // This pass still sets the visibility; later updates find no end and return at once.
    if (*remaining <= TimeLeft::zero()) m_endTime.reset();
    const bool below = TotalHours(*remaining) < m_hoursFromEnd;
    // A new end forces the change, as the flag may match although the object was never set.
    if (std::exchange(m_thresholdCrossed, below) == below && !force) return;
    // With a limit of 24 and 30 hours left, below is false: ShowAfterATime hides the object and
    // HideAfterATime shows it.
    ShowPart(m_hideRoot, below == (m_hideMode == Mode::ShowAfterATime));
}

void TimedObjectCycle::Describe(engine::TypeBuilder<TimedObjectCycle>& type) {
    type.Class<engine::Component>("TimedObjectCycle");
    ENGINE_FIELDS(m_objects, m_timeDelay);
}

void TimedObjectCycle::OnEnabled() {
    m_currentIndex = 0;
    m_timeCounter = 0;
}

void TimedObjectCycle::OnUpdate() {
    m_timeCounter += engine::Clock::UnscaledDeltaTime();
    if (m_timeCounter < m_timeDelay || m_objects.empty()) return;
    m_timeCounter = 0;
    // All are hidden before one is shown, so an object listed twice still appears.
    for (const engine::Ref<engine::SceneObject>& object : m_objects) ShowPart(object, false);
    m_currentIndex = (m_currentIndex + 1) % m_objects.size();
    ShowPart(m_objects[m_currentIndex], true);
}

#include "engine/canvas/tap_series.h"

#include "engine/base/process_state.h"
#include "engine/canvas/dispatch.h"
#include "engine/canvas/scroll_view.h"
#include "engine/time/clock.h"

namespace engine {
namespace {

constexpr double c_longestPause = 0.5;
constexpr double c_longestSeries = 2;

}  // namespace

TapSeries::Target::Target(SceneObject* pointed) : object(FindHandler<PointerClickHandler>(pointed)) {
    const ScrollView* const around = object ? object->GetComponentAbove<ScrollView>() : nullptr;
    if (!around) return;
    list = around->sceneObject();
    for (const SceneObject* at = object.Get(); at != list.Get(); at = at->Parent()) wayFromList += at->Name() + '/';
}

bool TapSeries::Target::IsSameAs(const Target& other) const {
    return object == other.object || (list && list == other.list && wayFromList == other.wayFromList);
}

TapSeries& TapSeries::Latest() {
    return ProcessState<TapSeries>();
}

bool TapSeries::GoesOnAt(Vec2 position, PressMoment press) const {
    // However long a frame takes: nobody aims at what it hasn't shown yet.
    const bool isSoon = press.time - m_latest.time < c_longestPause || press.frame - m_latest.frame <= 1;
    return (isSoon || press.isHurried) && press.time - m_began < c_longestSeries &&
           Length(position - m_place) < m_reach;
}

bool TapSeries::IsMeantFor(SceneObject* pointed, Vec2 position) const {
    return !GoesOnAt(position, {Clock::SinceStartUnscaled(), Clock::FrameCount()}) ||
           Target(pointed).IsSameAs(m_target);
}

bool TapSeries::Add(SceneObject* pointed, Vec2 position, float reach, PressMoment press) {
    ++m_presses;
    if (!GoesOnAt(position, press)) {
        m_target = Target(pointed);
        m_began = press.time;
        m_first = m_presses;
    }
    m_latest = press;
    m_place = position;
    m_reach = reach;
    return Target(pointed).IsSameAs(m_target);
}

void TapSeries::TakeBack() {
    if (m_first == m_presses) m_reach = 0;  // no other press belongs to it
}

void TapMoment::Note() {
    m_frame = Clock::FrameCount();
    m_press = TapSeries::Latest().m_presses;
}

bool TapMoment::IsStillTapped() const {
    const TapSeries& taps = TapSeries::Latest();
    return m_frame == Clock::FrameCount() || (taps.m_first <= m_press && m_press < taps.m_presses);
}

}  // namespace engine

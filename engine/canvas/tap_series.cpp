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

bool TapSeries::GoesOn() const {
    const double now = Clock::SinceStartUnscaled();
    return now - m_latest < c_longestPause && now - m_began < c_longestSeries;
}

bool TapSeries::IsMeantFor(SceneObject* pointed, Vec2 position) const {
    return !GoesOnAt(position) || Target(pointed).IsSameAs(m_target);
}

bool TapSeries::Add(SceneObject* pointed, Vec2 position, float reach) {
    const double now = Clock::SinceStartUnscaled();
    if (!GoesOnAt(position)) {
        m_target = Target(pointed);
        m_began = now;
    }
    m_latest = now;
    m_place = position;
    m_reach = reach;
    return IsMeantFor(pointed, position);
}

void TapSeries::TakeBack(double pressTime) {
    if (m_began == pressTime) *this = {};
}

bool TapSeries::HasGoneOnSince(double time) const {
    return GoesOn() && m_began <= time;
}

}  // namespace engine

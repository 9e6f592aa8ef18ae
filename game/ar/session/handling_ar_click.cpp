/*
 * Knows the latest click only by a weak pointer, so the caller's mark alone keeps it active. A new
 * Begin displaces an earlier mark.
 */
#include "game/ar/session/handling_ar_click.h"

#include "engine/base/process_state.h"

namespace {

struct LatestClick {
    std::weak_ptr<const HandlingArClick> mark;
};

}  // namespace

HandlingArClick::Mark HandlingArClick::Begin() {
    auto mark = std::make_shared<const HandlingArClick>();
    engine::ProcessState<LatestClick>().mark = mark;
    return mark;
}

bool HandlingArClick::IsActive() {
    return !engine::ProcessState<LatestClick>().mark.expired();
}

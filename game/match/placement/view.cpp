/*
 * Holds no view itself; both calls go through to the QM::Installed slot.
 */
#include "game/match/placement/view.h"

#include "game/core/services/installed.h"

PlacementView& PlacementView::Get() {
    return QM::Installed<PlacementView>::Get();
}
void PlacementView::Set(PlacementView* view) {
    QM::Installed<PlacementView>::Set(view);
}

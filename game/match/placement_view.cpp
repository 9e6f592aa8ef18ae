/*
 * Reads and replaces the installed view through QM::Installed, keeping nothing here.
 */
#include "game/match/placement_view.h"

#include "game/core/installed.h"

PlacementView& PlacementView::Get() {
    return QM::Installed<PlacementView>::Get();
}
void PlacementView::Set(PlacementView* view) {
    QM::Installed<PlacementView>::Set(view);
}

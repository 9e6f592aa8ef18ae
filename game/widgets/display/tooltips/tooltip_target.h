#pragma once

#include "engine/base/math.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/tap_series.h"
#include "game/ui/dialogs/dialog_instance.h"

// What a tooltip points at, and how things stood when it opened.
class TooltipTarget {
public:
    void PointAt(engine::RectTransform& target);
    engine::RectTransform* Get() const { return m_target.Get(); }

    // The target went or moved, a dialog came or went, a screen changes, or the back key was pressed.
    bool CallsForClosing() const;
    bool IsStillTapped() const { return m_shown.IsStillTapped(); }  // by what has opened the tooltip

private:
    engine::Ref<engine::RectTransform> m_target;
    engine::Ref<engine::RectTransform> m_anchor;  // what lies still while the target is pressed
    engine::Vec3 m_position;                      // the anchor's
    engine::TapMoment m_shown;
    DialogInstancePtr m_activeDialogWhenDisplayed;
};

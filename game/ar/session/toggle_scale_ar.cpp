/*
 * Shows or hides an object by its scale, so that it stays active and keeps hearing the events.
 * Both events lead to Apply, which works out the state afresh.
 */
#include "game/ar/session/toggle_scale_ar.h"

#include "engine/objects/transform.h"
#include "game/ar/session/ar_view.h"

void ToggleScaleAR::Describe(engine::TypeBuilder<ToggleScaleAR>& type) {
    type.Class<engine::Component>("ToggleScaleAR");
    ENGINE_FIELDS(m_showWhenInAR);
}

void ToggleScaleAR::SetShowWhenInAR(bool value) {
    m_showWhenInAR = value;
    Apply();
}

void ToggleScaleAR::OnEnabled() {
    m_modeChanged = ARView::Instance().OnARModeChanged.Add([this](bool) { Apply(); });
    m_environmentChanged = ARView::Instance().OnEnvironmentChanged.Add([this] { Apply(); });
    // Catches up with changes made while this was disabled and not subscribed.
    Apply();
}

void ToggleScaleAR::OnDisabled() {
    ARView::Instance().OnARModeChanged.Remove(m_modeChanged);
    ARView::Instance().OnEnvironmentChanged.Remove(m_environmentChanged);
}

void ToggleScaleAR::Apply() {
    const bool isOnSlab = ARView::IsOn() && ARView::Instance().showsNormalEnvironment;
    // Equal values show the object: off the slab, that is one whose flag is false.
    transform().SetLocalScale(isOnSlab == m_showWhenInAR ? engine::Vec3{1, 1, 1} : engine::Vec3{});
}

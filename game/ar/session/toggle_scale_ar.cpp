#include "game/ar/session/toggle_scale_ar.h"

#include "engine/objects/transform.h"
#include "game/ar/session/ar_messages.h"
#include "game/ar/session/ar_view.h"

void ToggleScaleAR::Describe(engine::TypeBuilder<ToggleScaleAR>& type) {
    type.Class<engine::Component>("ToggleScaleAR");
    ENGINE_FIELDS(m_showWhenInAR);
}

void ToggleScaleAR::SetShowWhenInAR(bool value) {
    m_showWhenInAR = value;
    Apply(ARView::IsOn(), ARView::Instance().showsNormalEnvironment);
}

void ToggleScaleAR::OnEnabled() {
    m_listener = ARView::Instance().OnARModeChanged.Add(
        [this](bool arActive) { Apply(arActive, ARView::Instance().showsNormalEnvironment); });
    QM::Messaging::AddListener(Messages::OnARFullEnvironmentToggleResult, this, &ToggleScaleAR::OnEnvironmentToggled);
    Apply(ARView::IsOn(), ARView::Instance().showsNormalEnvironment);
}

void ToggleScaleAR::OnDisabled() {
    ARView::Instance().OnARModeChanged.Remove(m_listener);
    QM::Messaging::RemoveListener(Messages::OnARFullEnvironmentToggleResult, this,
                                  &ToggleScaleAR::OnEnvironmentToggled);
}

void ToggleScaleAR::OnEnvironmentToggled(bool normalEnvironment) {
    Apply(ARView::IsOn(), normalEnvironment);
}

void ToggleScaleAR::Apply(bool arActive, bool normalEnvironment) {
    const bool visible = (arActive && normalEnvironment) == m_showWhenInAR;
    transform().SetLocalScale(visible ? engine::Vec3{1, 1, 1} : engine::Vec3{});
}

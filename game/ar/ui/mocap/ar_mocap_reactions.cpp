/*
 * Lets components react when the copying of a person's movements is switched on or off. The base
 * listens to the mode manager from creation to destruction and passes each change to one virtual
 * method, which the subclasses use to set a toggle, swap an animator's controller or hide
 * renderers. A subclass that overrides OnCreated has to call the base, or it hears nothing.
 */
#include "game/ar/ui/mocap/ar_mocap_reactions.h"

#include <utility>

#include "game/ar/model/ar_mode_manager.h"

void ARMocapReaction::Describe(engine::TypeBuilder<ARMocapReaction>& type) {
    type.Class<engine::Component>("ARMocapReaction");
}

void ARMocapReaction::OnCreated() {
    // Without a manager at this moment no listener is added, and the base does not try again
    // later.
    if (!ARModeManager::IsInstanceCreated()) return;
    m_listener =
        ARModeManager::Instance()->OnARMocapActivationChange.Add([this](bool active) { OnMocapSwitched(active); });
}

void ARMocapReaction::OnDestroyed() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->OnARMocapActivationChange.Remove(m_listener);
}

void ARMocapToggleCurrentValueUpdater::Describe(engine::TypeBuilder<ARMocapToggleCurrentValueUpdater>& type) {
    type.Class<ARMocapReaction>("ARMocapToggleCurrentValueUpdater");
    ENGINE_FIELDS(m_toggle);
}

void ARMocapToggleCurrentValueUpdater::OnEnabled() {
    // Catches up with the present state, as changes from before this component listened were not
    // heard.
    if (ARModeManager::IsInstanceCreated()) UpdateToggleWithValue(ARModeManager::Instance()->IsMocapActive());
}

void ARMocapToggleCurrentValueUpdater::UpdateToggleWithValue(bool value) {
    if (m_toggle) m_toggle->SetValue(value, true);
}

void ARMocapAnimSwapper::Describe(engine::TypeBuilder<ARMocapAnimSwapper>& type) {
    type.Class<ARMocapReaction>("ARMocapAnimSwapper");
    ENGINE_FIELDS(m_ArAnimationOverrideController);
}

void ARMocapAnimSwapper::OnCreated() {
    ARMocapReaction::OnCreated();
    m_animator = sceneObject().GetComponentBelow<engine::Animator>(engine::Inactive::Include);
}

void ARMocapAnimSwapper::ToggleAnimationOverride(bool activate) {
    if (!m_animator) return;
    if (!activate) {
        // Emptying the kept controller makes a second switch-off do nothing, and lets the next
        // switch-on keep whatever the animator has by then.
        if (const auto original = std::exchange(m_originalOverrideController, nullptr))
            m_animator->SetController(original);
        return;
    }
    // Kept once: at a second switch-on in a row the animator may already have the override, which
    // would then pass for the original.
    if (!m_originalOverrideController) m_originalOverrideController = m_animator->Controller();
    if (auto* const still = m_ArAnimationOverrideController.Load<engine::AnimatorController>())
        m_animator->SetController(still);
}

void ARMocapComponentToggle::Describe(engine::TypeBuilder<ARMocapComponentToggle>& type) {
    type.Class<ARMocapReaction>("ARMocapComponentToggle");
    ENGINE_FIELDS(m_componentsToToggle);
}

void ARMocapComponentToggle::ToggleComponents(bool activate) {
    for (const engine::Ref<engine::Renderer>& part : m_componentsToToggle) {
        // The value is reversed: active copying disables the renderers, and its end enables them.
        if (part) part->SetEnabled(!activate);
    }
}

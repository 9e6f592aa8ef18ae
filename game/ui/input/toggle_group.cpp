/*
 * Passes on the toggles' switch-ons as one group event. OnStarted subscribes to the direct
 * children that are there at that moment; a toggle added later isn't heard.
 */
#include "game/ui/input/toggle_group.h"

void BetterToggleGroup::Describe(engine::TypeBuilder<BetterToggleGroup>& type) {
    type.Class<engine::ToggleGroup>("BetterToggleGroup");
    type.Field("OnChange", &BetterToggleGroup::m_onChange);
}

void BetterToggleGroup::OnStarted() {
    for (const auto& child : sceneObject().Children()) {
        auto* const toggle = child->GetComponent<engine::Toggle>();
        if (!toggle) continue;
        // Switching off is ignored, so moving from one toggle to another isn't reported for the
        // old one. The Ref keeps a toggle from calling a group that is gone.
        toggle->OnValueChanged().Add([group = engine::Ref<BetterToggleGroup>(this)](bool on) {
            if (on && group) group->DoOnChange(group->Active());
        });
    }
}

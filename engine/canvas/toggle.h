/*
 * A toggle and the group that keeps its members exclusive. The toggle holds its own state and
 * enters or leaves the group's list itself, as a friend; the group only answers which are on and
 * switches the others off.
 */
#pragma once

#include <vector>

#include "engine/canvas/button.h"

namespace engine {

class Graphic;
class Toggle;

// Of its toggles only one is on.
class ToggleGroup : public CanvasComponent {
public:
    static void Describe(TypeBuilder<ToggleGroup>& type);

    bool AllowsSwitchOff() const { return m_allowSwitchOff; }  // none may be on
    // Takes effect at the next attempt to switch off; forbidding it switches no toggle on when all
    // are off.
    void SetAllowSwitchOff(bool allows) { m_allowSwitchOff = allows; }
    std::vector<Toggle*> Toggles() const;
    Toggle* FirstActive() const;  // or none
    bool AnyOn() const { return FirstActive() != nullptr; }

private:
    friend class Toggle;
    void SwitchedOn(Toggle& toggle);  // the others go off

    bool m_allowSwitchOff = false;
    // Enabled toggles in the order they joined, which decides what FirstActive returns. References
    // that have ended are skipped by Toggles.
    std::vector<Ref<Toggle>> m_toggles;
};

class Toggle : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<Toggle>& type);

    bool IsOn() const { return m_isOn; }
    void SetOn(bool on);
    ToggleGroup* Group() const { return m_group.Get(); }
    void SetGroup(Ref<ToggleGroup> group);
    Event<bool>& OnValueChanged() { return m_onValueChanged; }

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void JoinGroup();
    void LeaveGroup();
    void ShowCheckmark();

    bool m_isOn = false;
    Ref<ToggleGroup> m_group;
    Ref<Graphic> m_checkmark;  // shown while it is on
    Event<bool> m_onValueChanged;
};

}  // namespace engine

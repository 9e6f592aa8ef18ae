#pragma once

#include <vector>

#include "engine/shown/models/renderer.h"
#include "engine/shown/motion/animator.h"
#include "game/core/services/asset_resource.h"
#include "game/ui/input/buttons/slide_toggle.h"

// Base of what changes when a unit begins or ends to copy somebody's movements.
class ARMocapReaction : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARMocapReaction>& type);

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    virtual void OnMocapSwitched(bool active) = 0;

private:
    engine::Event<bool>::Token m_listener{};
};

// Shows the switch as it stands.
class ARMocapToggleCurrentValueUpdater : public ARMocapReaction {
public:
    static void Describe(engine::TypeBuilder<ARMocapToggleCurrentValueUpdater>& type);
    void UpdateToggleWithValue(bool value);
    void OnEnabled() override;

private:
    void OnMocapSwitched(bool active) override { UpdateToggleWithValue(active); }
    engine::Ref<UISlideToggle> m_toggle;
};

// Gives the model's animator clips that leave its bones alone.
class ARMocapAnimSwapper : public ARMocapReaction {
public:
    static void Describe(engine::TypeBuilder<ARMocapAnimSwapper>& type);
    void ToggleAnimationOverride(bool activate);
    void OnCreated() override;

private:
    void OnMocapSwitched(bool active) override { ToggleAnimationOverride(active); }
    QM::AssetResource m_ArAnimationOverrideController;
    engine::Ref<engine::AnimatorController> m_originalOverrideController;
    engine::Ref<engine::Animator> m_animator;
};

// Hides what would not follow.
class ARMocapComponentToggle : public ARMocapReaction {
public:
    static void Describe(engine::TypeBuilder<ARMocapComponentToggle>& type);
    void ToggleComponents(bool activate);

private:
    void OnMocapSwitched(bool active) override { ToggleComponents(active); }
    std::vector<engine::Ref<engine::Renderer>> m_componentsToToggle;
};

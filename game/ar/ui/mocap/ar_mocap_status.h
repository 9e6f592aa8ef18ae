/*
 * Declares the path from body tracking to what the player sees. One component raises an event for
 * a status and the state of copying, a second switches helper objects, and a third blends to a
 * look found in a list of setups. The controller does not know the other two; its events and their
 * operations are joined in content.
 */
#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "game/ar/model/bodies/ar_human_body_tracker.h"
#include "game/ui/tweens/kinds/color.h"

// Tells content how well the person before the camera is followed, and whether the unit copies it.
class ARMocapStatusController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARMocapStatusController>& type);
    using Status = ARMocapStatus;

    // Goes to the virtual method for the status, which by default raises the matching event, even
    // if the status is the same as before.
    void SetStatus(Status status);  // None changes nothing
    // Repeats the last status, so that content gets the event for the new state of copying.
    void OnARMocapActivationChange(bool value);

    // An override that does not call the base neither stores the status nor raises the event, as
    // both happen in Tell.
    virtual void OnMocapNotAvailable();
    virtual void OnHumanNeverDetected();
    virtual void OnHumanTracked();
    virtual void OnLostTracking();
    virtual void OnLostTrackingExtended();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    // Stores the status, then raises one of the two events, depending on whether copying is active
    // at that moment.
    void Tell(Status status, const engine::Event<>& whileInactive, const engine::Event<>& whileActive);

    engine::Event<> onMocapNotAvailable;
    engine::Event<> onHumanNeverDetected_MocapNotActive, onHumanNeverDetected_MocapActive;
    engine::Event<> onHumanTracked_MocapNotActive, onHumanTracked_MocapActive;
    engine::Event<> onLostTracking_MocapNotActive, onLostTracking_MocapActive;
    engine::Event<> onLostTrackingExtended_MocapNotActive, onLostTrackingExtended_MocapActive;

    // OnEnabled replaces this at once with NotAvailable through the default OnMocapNotAvailable.
    Status m_lastStatus = Status::HumanNeverDetected;
    // Both tokens are taken in OnEnabled and given back in OnDisabled.
    engine::Event<Status>::Token m_statusChanged{};
    engine::Event<bool>::Token m_mocapChanged{};
};

// One object for each status, before a common background.
class ARMocapStatusHelperAssets : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARMocapStatusHelperAssets>& type);

    void TurnOffHelperAssets();
    void ActivateHelperAsset(engine::Ref<engine::SceneObject> asset);
    // Starts with everything hidden, until content activates an asset.
    void OnEnabled() override { TurnOffHelperAssets(); }

private:
    engine::Ref<engine::SceneObject> m_backgroundAssets;
    std::vector<engine::Ref<engine::SceneObject>> m_assetList;
};

// One row of the list of looks: status and mocapActive are what is searched for, color and
// animated are the result. Of two rows with the same pair the later one is never used.
struct MocapStatusVisualSetup {
    static void Describe(engine::TypeBuilder<MocapStatusVisualSetup>& type);

    ARMocapStatus status = ARMocapStatus::NotAvailable;
    bool mocapActive = false;
    engine::Color color;
    bool animated = false;
};

// The colour of each status, and whether it pulses.
class ARMocapStatusVisualBlending : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARMocapStatusVisualBlending>& type);
    using Status = ARMocapStatus;

    // Leaves the colour and the animator as the status before set them.
    void OnMocapNotAvailable() {}
    void OnHumanNeverDetected_MocapNotActive() { BlendToVisualState(Status::HumanNeverDetected, false); }
    void OnHumanNeverDetected_MocapActive() { BlendToVisualState(Status::HumanNeverDetected, true); }
    void OnHumanTracked_MocapNotActive() { BlendToVisualState(Status::HumanTracked, false); }
    void OnHumanTracked_MocapActive() { BlendToVisualState(Status::HumanTracked, true); }
    void OnLostTracking_MocapNotActive() { BlendToVisualState(Status::LostTracking, false); }
    void OnLostTracking_MocapActive() { BlendToVisualState(Status::LostTracking, true); }
    void OnLostTrackingExtended_MocapNotActive() { BlendToVisualState(Status::LostTrackingExtended, false); }
    void OnLostTrackingExtended_MocapActive() { BlendToVisualState(Status::LostTrackingExtended, true); }

    void BlendToVisualState(Status status, bool mocapActive);
    // The first that matches; without one it is clear and still.
    MocapStatusVisualSetup GetVisualDataFromStatus(Status status, bool mocapActive) const;

private:
    std::vector<MocapStatusVisualSetup> m_statusSetupList;
    engine::Ref<TweenColor> m_colorTween;
    engine::Ref<engine::Animator> m_animator;
};

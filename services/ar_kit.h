#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/device/input.h"
#include "engine/shown/views/camera.h"
#include "engine/types/event.h"
#include "services/device_end.h"

namespace services {

// The device's own augmented reality: it knows where the device is in a room, and finds surfaces and people there. No
// desktop has one. The kit that answers until another is handed in supports nothing.
//
// While its session runs, the kit moves the camera that it was given below the camera's parent, the rig. The surfaces
// that it finds are colliders below the rig, on the layer "ARSceneObject".
class ARKit : public DeviceEnd<ARKit> {
public:
    enum class SessionState { None, CheckingAvailability, Unsupported, Ready, Tracking };

    // Of one frame of the device's camera. Either may be missing.
    struct LightEstimate {
        std::optional<float> averageBrightness, averageColorTemperature;  // the latter in kelvin
    };

    struct Joint {
        engine::Vec3 localPosition;  // relative to the joint above it
        engine::Quat localRotation;
        engine::Vec3 anchorPosition;  // relative to the body
        engine::Quat anchorRotation;
        bool tracked = false;
    };
    struct Body {
        std::string id;  // the same for as long as it is known
        engine::Vec3 position;
        engine::Quat rotation;
        std::vector<Joint> joints;  // by their number; empty when they are not available
    };
    struct BodyChanges {
        std::vector<Body> added, updated, removed;
    };

    virtual ~ARKit() = default;

    virtual bool IsSupported() const { return false; }
    virtual bool IsMocapSupported() const { return false; }  // it can follow people

    // The system's question whether the game may use the camera. The answer may come much later, or never.
    virtual void AskForCamera(std::function<void(bool granted)> answer) { answer(true); }

    // --- The session
    virtual SessionState State() const { return SessionState::Unsupported; }
    virtual void CheckAvailability() {}  // the answer is a later frame's state
    virtual void StartSession(engine::Camera& /*arCamera*/) {}
    virtual void StopSession() {}
    virtual void ResetSession() {}  // forgets the room
    virtual void SetBackgroundRendering(bool /*shown*/) {}
    virtual void SetBodyTracking(bool /*active*/) {}

    virtual std::vector<engine::Touch> Touches() const { return engine::Input::Touches(); }

    engine::Event<const LightEstimate&> OnCameraFrame;
    engine::Event<const BodyChanges&> OnBodiesChanged;
};

}  // namespace services

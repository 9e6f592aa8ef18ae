#pragma once

#include "game/camera/battle/camera_base.h"

// A closer look while a finger is held on the arena: aims at the ground that was touched, and follows the finger.
class ZoomedCamera : public CameraClamped {
public:
    static void Describe(engine::TypeBuilder<ZoomedCamera>& type);

    void SetTarget(engine::Vec2 normalisedScreenPos);  // each frame of the gesture
    void Deactivate() { m_hasInitialTarget = false; }  // the next target begins another
    bool ProcessCameraMovement(float dT, bool canProcessInput) override;

private:
    static engine::Vec3 GetGroundPosition(engine::Vec2 normalisedScreenPos, const engine::Camera* camera);

    engine::Ref<engine::Transform> m_lookTransform;
    engine::Ref<engine::Camera> m_groundPlaneCam;  // stands still, so that a finger at rest moves nothing
    engine::Vec2 m_minInitialXZ, m_maxInitialXZ;

    bool m_hasInitialTarget = false;
    engine::Vec3 m_initialGroundOfsPos;
    engine::Vec3 m_initialTarget;        // in this object's space
    engine::Vec3 m_localTargetSmoothed;  // too
    engine::Vec3 m_lookTarget;
};

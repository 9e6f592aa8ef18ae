#pragma once

#include "game/camera/battle/camera_base.h"
#include "game/camera/sequences/rig_camera_player.h"

// The battle camera that shows a sequence: the brain poses the engine camera below it. The shots of a match's end and
// the tutorial's look at the gate hold until someone ends them; the others finish with their timeline.
class RigCamera : public CameraBase {
public:
    static void Describe(engine::TypeBuilder<RigCamera>& type);

    float Play(RigCameraPlayer* cameraPlayer, RigCameraSet::SequenceType sequenceType);  // answers the blend-in time
    void Stop();

    bool ProcessCameraMovement(float dT, bool canProcessInput) override;
    bool IsFinished() override;
    float GetBlendTimeToNextCamera() const override { return m_blendTimeToNextCamera; }
    const CameraState& GetCameraState() override;

private:
    bool HoldsItsEnd() const;
    void Finish();

    engine::Ref<engine::TimelinePlayer> m_currentPlayableDirector;
    engine::Ref<RigCameraPlayer> m_cameraPlayer;
    RigCameraSet::SequenceType m_sequenceType = RigCameraSet::SequenceType::Disabled;
    bool m_finished = false;
    float m_blendTimeToNextCamera = 0;
};

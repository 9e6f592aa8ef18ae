/*
 * Plays one sequence through a RigCameraPlayer and reports when it is over. It ends either by Stop
 * or when IsFinished finds the timeline no longer playing, and both go through Finish, which
 * resets the shadow distance. IsFinished thus does work of its own and has to be polled.
 */
#include "game/camera/sequences/rig_camera.h"

#include "game/platform/performance/performance_manager.h"

namespace {

void OverrideShadowDistance(float distance) {
    if (const PerformanceManager* const levels = PerformanceManager::Instance())
        levels->SetShadowDistanceOverride(distance);
}

}  // namespace

void RigCamera::Describe(engine::TypeBuilder<RigCamera>& type) {
    type.Class<CameraBase>("RigCamera");
}

float RigCamera::Play(RigCameraPlayer* cameraPlayer, RigCameraSet::SequenceType sequenceType) {
    m_cameraPlayer = cameraPlayer;
    m_sequenceType = sequenceType;
    m_currentPlayableDirector = cameraPlayer ? cameraPlayer->Play(sequenceType, false) : nullptr;
    // With no timeline to play, the sequence counts as finished at once, even one that holds its
    // end.
    m_finished = !m_currentPlayableDirector;
    m_blendTimeToNextCamera = cameraPlayer ? cameraPlayer->BlendOutTime() : 0;
    if (!cameraPlayer) return 0;
    m_cameraState.m_showUnitsLayer = cameraPlayer->ShowUnits();
    OverrideShadowDistance(cameraPlayer->ShadowRangeOverride());
    sceneObject().SetActive(true);
    return cameraPlayer->BlendInTime();
}

void RigCamera::Stop() {
    if (!m_currentPlayableDirector) return;
    // The reference is cleared first, so a second Stop does nothing and ProcessCameraMovement
    // answers false from now on.
    std::exchange(m_currentPlayableDirector, nullptr)->Stop();
    Finish();
}

bool RigCamera::HoldsItsEnd() const {
    using enum RigCameraSet::SequenceType;
    return m_sequenceType == ArenaOutro || m_sequenceType == GeneralVictory || m_sequenceType == GeneralDefeat ||
           m_sequenceType == FTUE_ShowRiftdoor;
}

bool RigCamera::IsFinished() {
    // A sequence that holds its end stays unfinished here even when its timeline has run out,
    // until Stop sets the flag.
    if (m_finished || HoldsItsEnd()) return m_finished;
    // Not playing: at its end, or its player is inactive or gone.
    if (m_currentPlayableDirector && m_currentPlayableDirector->IsPlaying()) return false;
    // Reached once per sequence, as Finish sets the flag that the first line returns.
    if (m_cameraPlayer) m_cameraPlayer->Deactivate();
    Finish();
    return true;
}

void RigCamera::Finish() {
    m_finished = true;
    OverrideShadowDistance(0);
}

bool RigCamera::ProcessCameraMovement(float dT, bool canProcessInput) {
    CameraBase::ProcessCameraMovement(dT, canProcessInput);
    return static_cast<bool>(m_currentPlayableDirector);
}

const CameraBase::CameraState& RigCamera::GetCameraState() {
    return m_currentPlayableDirector ? CameraBase::GetCameraState() : m_cameraState;
}

/*
 * Turns an engine camera below the object into a pose and lens that can be blended with those of
 * other cameras. Init finds the engine camera, ProcessCameraMovement advances the shake, and
 * GetCameraState adds shake and screen offsets to the transform. Separately, SetActive sets a
 * direction and rate, and UpdateBlendWeight moves the weight along them.
 */
#include "game/camera/battle/camera_base.h"

#include "engine/objects/scene_object.h"
#include "game/camera/battle/camera_math.h"

const engine::EnumTable& EnumTableOf(CameraBase::Usage) {
    static constexpr engine::EnumMember members[] = {{"Gameplay", 0}, {"Cinematic", 1}, {"Special", 2}, {"Ability", 3}};
    static constexpr engine::EnumTable table{"CameraBase.Usage", members};
    return table;
}

void CameraBase::Describe(engine::TypeBuilder<CameraBase>& type) {
    type.Class<engine::Component>("CameraBase");
    ENGINE_FIELDS(m_cameraId, m_cameraUsage, m_fovAdjustFor4_3, m_fovAdjustForBigRatio, m_posAdjustFor4_3,
                  m_posAdjustFor16_9, m_posAdjustForBigRatio, m_rotAdjustFor4_3, m_rotAdjustFor16_9,
                  m_rotAdjustForBigRatio);
}

void CameraBase::Init(int /*playerIdx*/) {
    m_cameraComponent = sceneObject().GetComponentBelow<engine::Camera>(engine::Inactive::Include);
    if (m_cameraComponent) m_cameraComponent->SetEnabled(false);
    m_blendWeight = 0;
}

bool CameraBase::ProcessCameraMovement(float dT, bool /*canProcessInput*/) {
    m_camshake.Process(dT);
    return true;
}

const CameraBase::CameraState& CameraBase::GetCameraState() {
    // Without an engine camera the stored state is returned as it is; the lines below dereference
    // the component.
    if (!m_cameraComponent) return m_cameraState;
    m_cameraState.m_pos = CameraTransform().Position() + PosOffset() + CameraShakeOffset();
    m_cameraState.m_rot = CameraTransform().Rotation() * RotOffset();
    m_cameraState.m_fov = FoV();
    m_cameraState.m_near = m_cameraComponent->nearPlane;
    m_cameraState.m_far = m_cameraComponent->farPlane;
    return m_cameraState;
}

void CameraBase::SetActive(bool active, float blendTime) {
    m_active = active;
    // The rate is weight per second: a blend of 0.5 s gives 2, so a frame of 0.1 s moves the
    // weight by 0.2. A time of zero or less skips the fade.
    m_blendRate = blendTime > 0 ? 1 / blendTime : 1;
    if (blendTime <= 0) m_blendWeight = active ? 1 : 0;
}

void CameraBase::UpdateBlendWeight(float fTimeStep) {
    // Until the first SetActive the rate is 0, and a full step settles the weight at once.
    const float step = m_blendRate > 0 ? m_blendRate * fTimeStep : 1;
    m_blendWeight = CameraMath::Clamp01(m_blendWeight + (m_active ? step : -step));
    m_wasActive = m_active;
}

template <class T>
T CameraBase::ForScreen(T narrow, T usual, T wide) const {
    using namespace CameraMath;
    constexpr float c_nineteenPointFiveByNine = 2.1666667f;
    const float aspect = ScreenAspect();  // a window that gets narrower in mid-match must not lose the camps
    if (aspect > c_sixteenByNine) {
        // An aspect of 2 lies 0.57 of the way from 16:9 to 19.5:9; anything wider keeps the wide
        // value.
        return Mix(usual, wide, InverseLerp(c_sixteenByNine, c_nineteenPointFiveByNine, aspect));
    }
    // An aspect of 1.5 gives a factor of 0.625 from usual towards narrow; below 4:3 it stays at
    // narrow.
    return Mix(usual, narrow, InverseLerp(c_sixteenByNine, c_fourByThree, aspect));
}

float CameraBase::FoV() const {
    return m_cameraComponent->fieldOfView + ForScreen(m_fovAdjustFor4_3, 0.0f, m_fovAdjustForBigRatio);
}

engine::Vec3 CameraBase::PosOffset() const {
    return ForScreen(m_posAdjustFor4_3, m_posAdjustFor16_9, m_posAdjustForBigRatio);
}

engine::Quat CameraBase::RotOffset() const {
    return engine::Quat::Euler(ForScreen(m_rotAdjustFor4_3, m_rotAdjustFor16_9, m_rotAdjustForBigRatio));
}

void CameraClamped::Describe(engine::TypeBuilder<CameraClamped>& type) {
    type.Class<CameraBase>("CameraClamped");
    ENGINE_FIELDS(m_minXZ, m_maxXZ);
}

bool CameraClamped::ProcessCameraMovement(float dT, bool canProcessInput) {
    // The clamp works on the local position, so the rectangle moves along with the parent.
    transform().SetLocalPosition(CameraMath::ClampOnGround(transform().LocalPosition(), m_minXZ, m_maxXZ));
    CameraBase::ProcessCameraMovement(dT, canProcessInput);
    return false;
}

#pragma once

#include <string>

#include "engine/objects/transform.h"
#include "engine/shown/views/camera.h"
#include "game/camera/battle/camera_shake.h"

// A camera of the battle, which the camera manager blends with the others. The engine camera below it never draws: it
// gives the pose and the lens, to which come the shake and the offsets for the screen's shape.
class CameraBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CameraBase>& type);

    enum class Usage { Gameplay, Cinematic, Special, Ability };  // the manager returns to those for gameplay

    struct CameraState {
        engine::Vec3 m_pos;
        engine::Quat m_rot;
        float m_fov = 60;
        float m_near = 1;
        float m_far = 1000;
        bool m_showUnitsLayer = true;
    };

    virtual void Init(int playerIdx);                                    // once a match
    virtual bool ProcessCameraMovement(float dT, bool canProcessInput);  // whether it used the input
    virtual bool IsFinished() { return false; }
    virtual float GetBlendTimeToNextCamera() const { return 0.5f; }
    virtual const CameraState& GetCameraState();

    // --- Its share of the picture
    void SetActive(bool active, float blendTime);
    void UpdateBlendWeight(float fTimeStep);
    float BlendWeight() const { return m_blendWeight; }
    bool IsActive() const { return m_active; }

    void TriggerCameraSmallShake() { m_camshake.TriggerSmallShake(); }
    void TriggerCameraMediumShake() { m_camshake.TriggerMediumShake(); }
    void TriggerCameraBigShake() { m_camshake.TriggerBigShake(); }

    const std::string& CameraId() const { return m_cameraId; }
    Usage CameraUsage() const { return m_cameraUsage; }
    engine::Camera* CameraComponent() const { return m_cameraComponent.Get(); }
    engine::Transform& CameraTransform() const { return m_cameraComponent->transform(); }
    float FoV() const;
    engine::Vec3 PosOffset() const;
    engine::Quat RotOffset() const;
    engine::Vec3 CameraShakeOffset() const { return m_camshake.GetPositionOffset(); }

protected:
    bool WasActive() const { return m_wasActive; }  // at the last update of the weight

    CameraState m_cameraState;

private:
    template <class T>
    T ForScreen(T narrow, T usual, T wide) const;

    std::string m_cameraId;
    Usage m_cameraUsage = Usage::Gameplay;
    float m_fovAdjustFor4_3 = 0;
    float m_fovAdjustForBigRatio = 0;  // 19.5:9
    engine::Vec3 m_posAdjustFor4_3, m_posAdjustFor16_9, m_posAdjustForBigRatio;
    engine::Vec3 m_rotAdjustFor4_3, m_rotAdjustFor16_9, m_rotAdjustForBigRatio;

    engine::Ref<engine::Camera> m_cameraComponent;
    float m_blendWeight = 0;
    float m_blendRate = 0;  // a second
    bool m_active = false;
    bool m_wasActive = false;
    QM::CameraShake m_camshake;
};
const engine::EnumTable& EnumTableOf(CameraBase::Usage);

// A camera whose object stays inside a rectangle of its parent's ground.
class CameraClamped : public CameraBase {
public:
    static void Describe(engine::TypeBuilder<CameraClamped>& type);

    bool ProcessCameraMovement(float dT, bool canProcessInput) override;
    engine::Vec2 MinXZ() const { return m_minXZ; }
    engine::Vec2 MaxXZ() const { return m_maxXZ; }

private:
    engine::Vec2 m_minXZ, m_maxXZ;
};

#pragma once

#include "engine/shown/views/camera.h"
#include "engine/shown/views/virtual_camera.h"
#include "game/meta/chests/opening/gacha_opening.h"

// The camera of an opening. Its range leads from one virtual camera (0) to another (1); an animation may drive it.
class CometCameraController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometCameraController>& type);

    static CometCameraController* Instance();  // the one that was enabled last, or none

    engine::Camera* Camera() const { return m_camera.Get(); }
    float Range() const { return m_range; }
    void SetCameraRange(float range) { m_range = range; }
    void SetScreenStyle(GachaOpeningStyle style);  // what it sees

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    engine::Ref<engine::CameraBrain> m_rigMixingCamera;
    engine::Ref<engine::VirtualCamera> m_firstCamera, m_secondCamera;
    engine::Ref<engine::Camera> m_camera;
    int m_layersToRenderForComets = -1;
    int m_layersToRenderForChest = -1;

    float m_range = 0;
};

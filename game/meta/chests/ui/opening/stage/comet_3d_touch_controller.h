#pragma once

#include "engine/shown/motion/timeline.h"
#include "game/core/messages/listening.h"
#include "game/meta/chests/ui/opening/stage/comet_3d.h"
#include "game/meta/chests/ui/opening/stage/comet_3d_scene_controller.h"
#include "game/meta/chests/ui/opening/stage/comet_camera_controller.h"

// Begins an opening: the model goes onto the stage, and the camera looks at it.
class Comet3DTouchController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Comet3DTouchController>& type);

    void OpenGachaOpenInstant(const Comet3DSceneController::GachaOpeningInstance& instance,
                              const CometScreenPayload& payload);

    Comet3D* CurrentComet() const { return m_currentComet.Get(); }  // none for a chest

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

private:
    void OnGachaSequenceCometExplode();
    void OnGachaSequenceIntroSkipped();

    engine::Ref<CometCameraController> m_cometCamController;
    float m_cameraTransitionInSpeed = 1.5f;

    engine::Ref<Comet3DSceneController> m_cometSceneController;
    engine::Ref<Comet3D> m_currentComet;
    engine::Ref<engine::TimelinePlayer> m_chestPlayDirector;
    GachaOpeningStyle m_openingStyle = GachaOpeningStyle::Comets;
    float m_currentRange = 0;  // only the first chest moves the camera
    bool m_introSkipped = false;
    QM::Listening m_listening, m_listeningForSkip;
};

/*
 * Starts the opening of a chest: it has the scene controller build the model, sets the camera to
 * the style and then follows the model in one of two ways. A comet is kept as the current one, and
 * the camera goes to the end of its range at once. For the Chest style the first timeline below
 * the model is kept, OnUpdate eases the camera along its range, and a skipped intro jumps that
 * timeline to its end.
 */
#include "game/meta/chests/ui/opening/stage/comet_3d_touch_controller.h"

#include <algorithm>

#include "engine/objects/scene.h"
#include "engine/time/clock.h"

void Comet3DTouchController::Describe(engine::TypeBuilder<Comet3DTouchController>& type) {
    type.Class<engine::Component>("Comet3DTouchController");
    ENGINE_FIELDS(m_cometCamController, m_cameraTransitionInSpeed);
}

void Comet3DTouchController::OnCreated() {
    m_listening.To(Messages::OnGachaSequenceCometExplode, this, &Comet3DTouchController::OnGachaSequenceCometExplode);
}

void Comet3DTouchController::OnEnabled() {
    m_cometSceneController = engine::Scenes::FindFirst<Comet3DSceneController>();
}

void Comet3DTouchController::OpenGachaOpenInstant(const Comet3DSceneController::GachaOpeningInstance& instance,
                                                  const CometScreenPayload& payload) {
    if (!m_cometSceneController) return;
    engine::SceneObject* const model =
        m_cometSceneController->InstantiateAndSetupGachaBox(instance.OpeningSetup, payload);
    m_openingStyle = instance.OpeningSetup.OpeningStyle;
    if (m_cometCamController) m_cometCamController->SetScreenStyle(m_openingStyle);
    // What is left of the last opening is dropped first; otherwise a skip could still act on the
    // timeline of a model that has been cleared from the stage.
    m_currentComet = nullptr;
    m_chestPlayDirector = nullptr;
    m_listeningForSkip.Stop();
    if (m_openingStyle == GachaOpeningStyle::Chest) {
        if (model) {
            const auto players = model->GetComponentsBelow<engine::TimelinePlayer>();
            if (!players.empty()) m_chestPlayDirector = players.front();
        }
        // A comet needs no such listening here: its Comet3D hears the skip itself.
        m_listeningForSkip.To(Messages::OnGachaSequenceIntroSkipped, this,
                              &Comet3DTouchController::OnGachaSequenceIntroSkipped);
        return;
    }
    m_currentComet = model ? model->GetComponent<Comet3D>() : nullptr;
    if (m_currentComet) m_currentComet->sceneObject().SetActive(true);
    if (m_cometCamController) m_cometCamController->SetCameraRange(1);
}

void Comet3DTouchController::OnUpdate() {
    if (m_openingStyle != GachaOpeningStyle::Chest || !m_cometCamController) return;
    const float share = std::clamp(engine::Clock::DeltaTime() * m_cameraTransitionInSpeed, 0.0f, 1.0f);
    // At a speed of 1.5, frames of 0.02 seconds each cover 0.03 of what is left: 0, 0.03, 0.0591.
    // The range is kept between openings, so a later chest goes on from where the last one got to.
    m_currentRange = engine::Lerp(m_currentRange, 1, share);
    m_cometCamController->SetCameraRange(m_currentRange);
}

void Comet3DTouchController::OnGachaSequenceCometExplode() {
    if (!m_currentComet && !m_cometSceneController)
        m_cometSceneController = engine::Scenes::FindFirst<Comet3DSceneController>();
}

void Comet3DTouchController::OnGachaSequenceIntroSkipped() {
    m_listeningForSkip.Stop();
    m_introSkipped = true;
    if (!m_chestPlayDirector) return;
    m_chestPlayDirector->SetTime(m_chestPlayDirector->Duration());
    m_chestPlayDirector->Evaluate();
}

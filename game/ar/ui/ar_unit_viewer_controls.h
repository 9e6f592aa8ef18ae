/*
 * Declares touch controls for a staged character that take up a new model when one is reported as
 * loaded, from OnStarted until OnDestroyed.
 */
#pragma once

#include "game/ar/model/touch/ar_touch_controls.h"
#include "game/core/messages/listening.h"
#include "game/frontend/stage/character_stage.h"

// The unit that the details show in the room.
class ARUnitViewerControls : public ARTouchControls {
public:
    static void Describe(engine::TypeBuilder<ARUnitViewerControls>& type);

    void SetRotation(float turnAmount) override;
    void SetPosition(engine::Vec3 position) override;
    bool ShouldBlockInput() const override;
    void OnStarted() override;
    void OnDestroyed() override { m_listening.Stop(); }

private:
    void OnCharacterStageLoaded(UnitContainerFrontEnd* container);

    // Without a stage no model is taken up and SetRotation does nothing.
    engine::Ref<CharacterStage> m_characterStage;
    QM::Listening m_listening;
};

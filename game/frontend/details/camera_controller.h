#pragma once

#include "engine/objects/component.h"
#include "game/frontend/stage/character_stage.h"

// Glides to where each model is best seen from, turned aside so that the model stands beside the texts.
class UnitDetailsCameraController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UnitDetailsCameraController>& type);

    void OnStarted() override;
    void OnUpdate() override;

private:
    struct Pose {
        engine::Vec3 position;
        engine::Quat rotation;
    };

    Pose PoseFor(const UnitContainerFrontEnd& unit) const;
    void Take(const Pose& pose) const;

    engine::Ref<CharacterStage> m_stage;
    float m_narrowYaw = 0, m_wideYaw = 0, m_superWideYaw = 0;  // at 4:3, 16:9 and 2:1
    float m_narrowDistance = 1, m_wideDistance = 1, m_superWideDistance = 1;

    engine::Ref<UnitContainerFrontEnd> m_activeUnitContainer;
    Pose m_lerpSource, m_lerpDestination;
    float m_lerpTimer = 0;  // falls from 1
    int m_lerpFrameDelay = 0;
};

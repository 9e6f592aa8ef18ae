#pragma once

#include <string>
#include <vector>

#include "game/camera/sequences/rig_camera_set.h"

class GeneralUnit;

// Plays the sequences of an arena, or of the general above it, on the timeline player beside it. Its object holds their
// virtual cameras and props, and is inactive while it has nothing to show. A sequence that was made for the other side
// is mirrored, so that both generals are seen from the viewer's side of the field.
class RigCameraPlayer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RigCameraPlayer>& type);
    static RigCameraPlayer* AttachedTo(const engine::Component& general);  // none when it has none

    static constexpr float c_deactivateDelayLength = 2;  // seconds

    // From its start. None when it has no such sequence. Without the camera only animations and events play.
    engine::TimelinePlayer* Play(RigCameraSet::SequenceType sequenceType, bool disableCamera);
    void Deactivate() { m_deactivateDelay = c_deactivateDelayLength; }  // once the picture has left it

    // Of the sequence that was chosen last.
    float BlendInTime() const { return m_camData.m_blendInDuration; }
    float BlendOutTime() const { return m_camData.m_blendOutDuration; }
    float ShadowRangeOverride() const { return m_camData.m_shadowRangeOverride; }
    bool ShowUnits() const { return !m_camData.m_hideUnitsLayer; }
    const RigCameraSet* CameraSet() const { return m_cameraSet.Get(); }

    void OnCreated() override;
    void OnUpdate() override;

private:
    void Choose(RigCameraSet::SequenceType sequenceType, RigCameraSet::SequenceTarget side);
    void BindBrain(engine::TimelinePlayer& director) const;
    void BeginEntrance(GeneralUnit& general) const;
    void MirrorForSide();

    engine::Ref<RigCameraSet> m_cameraSet;
    RigCameraSet::CameraData m_camData;  // without a timeline: none was found
    bool m_mirrored = false;
    bool m_playing = false;
    float m_deactivateDelay = 0;
};

// Which player holds the sequences of each arena's environment.
class RigPlayerMappings : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<RigPlayerMappings>& type);

    struct ArenaRigCameraPlayerMapping {
        static void Describe(engine::TypeBuilder<ArenaRigCameraPlayerMapping>& type);
        std::string envId;
        engine::Ref<RigCameraPlayer> playerTemplate;
    };

    const RigCameraPlayer* GetCameraPlayerTemplateForArenaEnvironment(const std::string& arenaEnvId) const;

private:
    std::vector<ArenaRigCameraPlayerMapping> m_arenaRigPlayers;
};

#pragma once

#include <vector>

#include "engine/shown/motion/timeline.h"

// The sequences that an arena or a general can play. Of several for one occasion, one is drawn.
class RigCameraSet : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<RigCameraSet>& type);

    enum class SequenceType {
        Disabled,
        ArenaIntro,
        ArenaOutro,
        GeneralIntro,
        GeneralAbility,
        GeneralVictory,
        GeneralDefeat,
        FTUE_ShowRiftdoor,
    };
    enum class SequenceTarget { Player, Opponent };

    struct CameraData {
        static void Describe(engine::TypeBuilder<CameraData>& type);
        engine::Ref<engine::Timeline> m_timeline;
        int m_animVariantIdx = 0;  // of the general's Spawn, in an intro
        SequenceType m_sequenceType = SequenceType::Disabled;
        SequenceTarget m_sequenceTarget = SequenceTarget::Player;  // the side that it was made for
        bool m_allowMirroredReuse = true;
        float m_blendInDuration = 0;
        float m_blendOutDuration = 0;
        float m_shadowRangeOverride = 0;  // 0: as the graphics level says
        bool m_hideUnitsLayer = false;
    };

    const std::vector<CameraData>& Cameras() const { return m_cameras; }

private:
    std::vector<CameraData> m_cameras;
};
const engine::EnumTable& EnumTableOf(RigCameraSet::SequenceType);
const engine::EnumTable& EnumTableOf(RigCameraSet::SequenceTarget);

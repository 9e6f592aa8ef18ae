#include "game/camera/sequences/rig_camera_set.h"

const engine::EnumTable& EnumTableOf(RigCameraSet::SequenceType) {
    static constexpr engine::EnumMember members[] = {
        {"Disabled", 0},       {"ArenaIntro", 1},     {"ArenaOutro", 2},    {"GeneralIntro", 3},
        {"GeneralAbility", 4}, {"GeneralVictory", 5}, {"GeneralDefeat", 6}, {"FTUE_ShowRiftdoor", 7}};
    static constexpr engine::EnumTable table{"RigCameraSet.SequenceType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(RigCameraSet::SequenceTarget) {
    static constexpr engine::EnumMember members[] = {{"Player", 0}, {"Opponent", 1}};
    static constexpr engine::EnumTable table{"RigCameraSet.SequenceTarget", members};
    return table;
}

void RigCameraSet::CameraData::Describe(engine::TypeBuilder<CameraData>& type) {
    type.Record("RigCameraSet.CameraData");
    type.Field("m_timeline", &CameraData::m_timeline);
    type.Field("m_animVariantIdx", &CameraData::m_animVariantIdx);
    type.Field("m_sequenceType", &CameraData::m_sequenceType);
    type.Field("m_sequenceTarget", &CameraData::m_sequenceTarget);
    type.Field("m_allowMirroredReuse", &CameraData::m_allowMirroredReuse);
    type.Field("m_blendInDuration", &CameraData::m_blendInDuration);
    type.Field("m_blendOutDuration", &CameraData::m_blendOutDuration);
    type.Field("m_shadowRangeOverride", &CameraData::m_shadowRangeOverride);
    type.Field("m_hideUnitsLayer", &CameraData::m_hideUnitsLayer);
}

void RigCameraSet::Describe(engine::TypeBuilder<RigCameraSet>& type) {
    type.Class<engine::Asset>("RigCameraSet");
    type.Field("m_cameras", &RigCameraSet::m_cameras);
}

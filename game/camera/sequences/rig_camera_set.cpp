/*
 * Describes the camera sequences to the engine's type system, so that a set of them can be kept as
 * an asset: two tables pair the enumerators with their names and numbers, and the record and the
 * asset list their stored fields.
 */
#include "game/camera/sequences/rig_camera_set.h"

const engine::EnumTable& EnumTableOf(RigCameraSet::SequenceType) {
    // The numbers follow the order in which the header declares the enumerators, counted from 0,
    // so GeneralVictory is 5. An enumerator put in the middle there shifts those after it, and
    // this table must move with it.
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
    ENGINE_FIELDS(m_timeline, m_animVariantIdx, m_sequenceType, m_sequenceTarget, m_allowMirroredReuse,
                  m_blendInDuration, m_blendOutDuration, m_shadowRangeOverride, m_hideUnitsLayer);
}

void RigCameraSet::Describe(engine::TypeBuilder<RigCameraSet>& type) {
    type.Class<engine::Asset>("RigCameraSet");
    ENGINE_FIELDS(m_cameras);
}

/*
 * Ties joints to the bones of a model and can put those bones back to rest. The rest pose is read
 * once, in OnCreated, so nothing may have posed the model before then.
 */
#include "game/ar/model/bodies/ar_bone_mapper.h"

#include <algorithm>

void ARBoneMapper::BoneMapEntry::Describe(engine::TypeBuilder<BoneMapEntry>& type) {
    type.Record("ARBoneMapper.BoneMapEntry");
    // Offset isn't described, since BoneController works it out each time the rig is set up.
    ENGINE_FIELDS(JointIndex, Bone);
}

void ARBoneMapper::Describe(engine::TypeBuilder<ARBoneMapper>& type) {
    type.Class<engine::Component>("ARBoneMapper");
    ENGINE_FIELDS(m_boneMapList);
}

const ARBoneMapper::BoneMapEntry* ARBoneMapper::Find(JointIndices joint) const {
    const auto found = std::ranges::find(m_boneMapList, joint, &BoneMapEntry::JointIndex);
    return found == m_boneMapList.end() ? nullptr : &*found;
}

void ARBoneMapper::OnCreated() {
    for (engine::Transform* const bone :
         sceneObject().GetComponentsBelow<engine::Transform>(engine::Inactive::Include)) {
        // The model's own transform is left out, so a reset doesn't undo where the model was
        // placed.
        if (bone != &transform()) m_defaultBindPose.push_back({bone, bone->LocalPosition(), bone->LocalRotation()});
    }
}

void ARBoneMapper::ResetToBindPose() {
    for (const DefaultBoneEntry& entry : m_defaultBindPose) {
        if (!entry.bone) continue;
        entry.bone->SetLocalPosition(entry.position);
        entry.bone->SetLocalRotation(entry.rotation);
    }
}

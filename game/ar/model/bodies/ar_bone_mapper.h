#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "game/ar/model/bodies/joint_indices.h"

// On a model that can follow a body: which of its bones answers which joint. It remembers how the model stands at rest.
class ARBoneMapper : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARBoneMapper>& type);

    struct BoneMapEntry {
        static void Describe(engine::TypeBuilder<BoneMapEntry>& type);

        JointIndices JointIndex = JointIndices::Invalid;
        engine::Ref<engine::Transform> Bone;
        engine::Quat Offset;  // from the joint's rotation to the bone's; the rig finds it out
    };
    std::vector<BoneMapEntry>& BoneMapList() { return m_boneMapList; }
    const BoneMapEntry* Find(JointIndices joint) const;  // the first, or none

    void ResetToBindPose();  // scales stay

    void OnCreated() override;

private:
    struct DefaultBoneEntry {
        engine::Ref<engine::Transform> bone;
        engine::Vec3 position;
        engine::Quat rotation;
    };
    std::vector<BoneMapEntry> m_boneMapList;
    std::vector<DefaultBoneEntry> m_defaultBindPose;
};

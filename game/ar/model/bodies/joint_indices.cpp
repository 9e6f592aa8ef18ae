/*
 * Lists the joints by name and number for the engine's enum functions. BoneController relies on it
 * when it looks up a bone's name as a JointIndices value, so the spelling here decides which bones
 * of an unmapped model are found.
 */
#include "game/ar/model/bodies/joint_indices.h"

const engine::EnumTable& EnumTableOf(JointIndices) {
// Text and number come from the same word, so a row can't disagree with the enum: JOINT(Hips)
// becomes the name "Hips" with the number 1. The list itself is kept by hand, though: a joint
// added to the enum but not here still compiles and simply has no row.
#define JOINT(name) \
    { #name, static_cast < std::int64_t>(JointIndices::name) }
    // clang-format off
    static constexpr engine::EnumMember members[] = {
        JOINT(Invalid),
        JOINT(Root), JOINT(Hips), JOINT(LeftUpLeg), JOINT(LeftLeg), JOINT(LeftFoot), JOINT(LeftToes),
        JOINT(LeftToesEnd), JOINT(RightUpLeg), JOINT(RightLeg), JOINT(RightFoot), JOINT(RightToes),
        JOINT(RightToesEnd), JOINT(Spine1), JOINT(Spine2), JOINT(Spine3), JOINT(Spine4), JOINT(Spine5),
        JOINT(Spine6), JOINT(Spine7), JOINT(LeftShoulder1), JOINT(LeftArm), JOINT(LeftForearm), JOINT(LeftHand),
        JOINT(LeftHandIndexStart), JOINT(LeftHandIndex1), JOINT(LeftHandIndex2), JOINT(LeftHandIndex3),
        JOINT(LeftHandIndexEnd), JOINT(LeftHandMidStart), JOINT(LeftHandMid1), JOINT(LeftHandMid2),
        JOINT(LeftHandMid3), JOINT(LeftHandMidEnd), JOINT(LeftHandPinkyStart), JOINT(LeftHandPinky1),
        JOINT(LeftHandPinky2), JOINT(LeftHandPinky3), JOINT(LeftHandPinkyEnd), JOINT(LeftHandRingStart),
        JOINT(LeftHandRing1), JOINT(LeftHandRing2), JOINT(LeftHandRing3), JOINT(LeftHandRingEnd),
        JOINT(LeftHandThumbStart), JOINT(LeftHandThumb1), JOINT(LeftHandThumb2), JOINT(LeftHandThumbEnd),
        JOINT(Neck1), JOINT(Neck2), JOINT(Neck3), JOINT(Neck4), JOINT(Head), JOINT(Jaw), JOINT(Chin),
        JOINT(LeftEye), JOINT(LeftEyeLowerLid), JOINT(LeftEyeUpperLid), JOINT(LeftEyeball), JOINT(Nose),
        JOINT(RightEye), JOINT(RightEyeLowerLid), JOINT(RightEyeUpperLid), JOINT(RightEyeball),
        JOINT(RightShoulder1), JOINT(RightArm), JOINT(RightForearm), JOINT(RightHand),
        JOINT(RightHandIndexStart), JOINT(RightHandIndex1), JOINT(RightHandIndex2), JOINT(RightHandIndex3),
        JOINT(RightHandIndexEnd), JOINT(RightHandMidStart), JOINT(RightHandMid1), JOINT(RightHandMid2),
        JOINT(RightHandMid3), JOINT(RightHandMidEnd), JOINT(RightHandPinkyStart), JOINT(RightHandPinky1),
        JOINT(RightHandPinky2), JOINT(RightHandPinky3), JOINT(RightHandPinkyEnd), JOINT(RightHandRingStart),
        JOINT(RightHandRing1), JOINT(RightHandRing2), JOINT(RightHandRing3), JOINT(RightHandRingEnd),
        JOINT(RightHandThumbStart), JOINT(RightHandThumb1), JOINT(RightHandThumb2), JOINT(RightHandThumbEnd),
    };
    // clang-format on
#undef JOINT
    // Static, like the members it is built from, because the caller gets a reference that has to
    // outlive the call. The parameter has no name, as its type alone picks this overload.
    static constexpr engine::EnumTable table{"JointIndices", members};
    return table;
}

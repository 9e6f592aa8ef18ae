/*
 * Numbers the joints of a followed body and derives their count from the last one. The order is
 * part of the data: BoneController takes a joint's place in the report as its number.
 */
#pragma once

#include "engine/types/enum_table.h"

// The joints of a body that the device follows, by their number in its reports.
// clang-format off
enum class JointIndices {
    // Starting at -1 puts Root at 0, so the numbers can serve directly as array indices.
    Invalid = -1,
    Root, Hips, LeftUpLeg, LeftLeg, LeftFoot, LeftToes, LeftToesEnd, RightUpLeg, RightLeg, RightFoot, RightToes,
    RightToesEnd, Spine1, Spine2, Spine3, Spine4, Spine5, Spine6, Spine7, LeftShoulder1, LeftArm, LeftForearm,
    LeftHand, LeftHandIndexStart, LeftHandIndex1, LeftHandIndex2, LeftHandIndex3, LeftHandIndexEnd,
    LeftHandMidStart, LeftHandMid1, LeftHandMid2, LeftHandMid3, LeftHandMidEnd, LeftHandPinkyStart,
    LeftHandPinky1, LeftHandPinky2, LeftHandPinky3, LeftHandPinkyEnd, LeftHandRingStart, LeftHandRing1,
    LeftHandRing2, LeftHandRing3, LeftHandRingEnd, LeftHandThumbStart, LeftHandThumb1, LeftHandThumb2,
    // The left hand ends at 46 and Neck1 is 47; a name put in between would shift every later
    // joint.
    LeftHandThumbEnd, Neck1, Neck2, Neck3, Neck4, Head, Jaw, Chin, LeftEye, LeftEyeLowerLid, LeftEyeUpperLid,
    LeftEyeball, Nose, RightEye, RightEyeLowerLid, RightEyeUpperLid, RightEyeball, RightShoulder1, RightArm,
    RightForearm, RightHand, RightHandIndexStart, RightHandIndex1, RightHandIndex2, RightHandIndex3,
    RightHandIndexEnd, RightHandMidStart, RightHandMid1, RightHandMid2, RightHandMid3, RightHandMidEnd,
    RightHandPinkyStart, RightHandPinky1, RightHandPinky2, RightHandPinky3, RightHandPinkyEnd,
    RightHandRingStart, RightHandRing1, RightHandRing2, RightHandRing3, RightHandRingEnd, RightHandThumbStart,
    RightHandThumb1, RightHandThumb2, RightHandThumbEnd,
};
// clang-format on
const engine::EnumTable& EnumTableOf(JointIndices);

// RightHandThumbEnd is 90, so this is 91. It stays right only while that joint is last.
inline constexpr int c_trackedJoints = static_cast<int>(JointIndices::RightHandThumbEnd) + 1;

/*
 * Poses a model after the body that the device reports. RecordBodyPose turns a report into a frame
 * and keeps just the latest; late in each game frame, Apply turns the bones, moves the skeleton's
 * root and, if content asks for it, hands the horizontal movement on to the object's root.
 * OnEnabled must have mapped joints to bones first. While m_firstFrame is set, a pose is taken
 * whole instead of blended, and each report renews the start values.
 */
#include "game/ar/model/bodies/bone_controller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/ar/model/ar_mode_manager.h"

using engine::Quat;
using engine::Transform;
using engine::Vec3;

void BoneController::Describe(engine::TypeBuilder<BoneController>& type) {
    type.Class<engine::Component>("BoneController");
    ENGINE_FIELDS(m_objectRoot, m_skeletonRoot, m_scaledTransforms, m_applyPositionToSkeletonRoot,
                  m_applyPositionToObjectRoot, m_rootMotionScale, m_lerpFactor, m_loadFromFileInResources,
                  m_testDataName, m_loadedMocapClip, m_mapper);
}

// Tries the joint names first, then up to three digits: "Hips" gives 1, "12" gives 12, "1000" and
// an empty name give -1. A number may still lie beyond the rig, as 999 does, so MapByName checks
// the range.
int BoneController::GetJointIndex(const std::string& jointName) {
    const auto joint = engine::EnumFromName<JointIndices>(jointName);
    if (joint) return static_cast<int>(*joint);
    const bool isNumber = !jointName.empty() && jointName.size() < 4 &&
                          std::ranges::all_of(jointName, [](char letter) { return letter >= '0' && letter <= '9'; });
    return isNumber ? std::stoi(jointName) : -1;
}

void BoneController::SetModelAtUnitScale(bool unitScale) {
    // Saved scales exist only while the model is at unit scale, so asking twice for the same state
    // does nothing; a second save would overwrite the real scales with ones. They are matched by
    // index, so m_scaledTransforms must not change between the two calls.
    if (unitScale != m_savedScales.empty()) return;
    m_savedScales.resize(m_scaledTransforms.size());
    for (std::size_t index = 0; index < m_scaledTransforms.size(); ++index) {
        Transform* const part = m_scaledTransforms[index].Get();
        if (!part) continue;
        if (unitScale) m_savedScales[index] = part->LocalScale();
        part->SetLocalScale(unitScale ? Vec3{1, 1, 1} : m_savedScales[index]);
    }
    if (!unitScale) m_savedScales.clear();
}

namespace {

constexpr Vec3 c_up{0, 1, 0};

Quat Heading(float degrees) {
    return Quat::AngleAxis(degrees, c_up);
}

// Straight from one rotation to the other.
Quat Blend(Quat from, Quat to, float share) {
    const float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    // A quaternion and its negative are the same rotation, so flipping the sign takes the shorter
    // way round. For unit input and a share from 0 to 1 it also keeps the length below from being
    // zero.
    const float shareOfFrom = 1 - share, shareOfTo = cosine < 0 ? -share : share;
    const Quat between{from.x * shareOfFrom + to.x * shareOfTo, from.y * shareOfFrom + to.y * shareOfTo,
                       from.z * shareOfFrom + to.z * shareOfTo, from.w * shareOfFrom + to.w * shareOfTo};
    const float length =
        std::sqrt(between.x * between.x + between.y * between.y + between.z * between.z + between.w * between.w);
    return {between.x / length, between.y / length, between.z / length, between.w / length};
}

Vec3 AnchorOf(const MocapFrameEntry& frame, int bone) {
    const MocapBoneEntry* const entry = frame.GetBoneEntry(bone);
    return entry ? entry->m_anchorPos : Vec3{};
}
Vec3 AnchorOf(const MocapFrameEntry& frame, JointIndices joint) {
    return AnchorOf(frame, static_cast<int>(joint));
}

}  // namespace

// --- The rig

void BoneController::OnEnabled() {
    InitializeSkeletonJoints();
    m_objectRootPos = m_originalObjectRootPos = ObjectRoot().Position();
    m_firstFrame = true;
    m_currentFrameEntry.reset();
}

void BoneController::InitializeSkeletonJoints() {
    if (m_skeletonRoot) {
        m_objectStartPos = m_skeletonRoot->Position();
        m_startRot = m_skeletonRoot->Rotation();
    }
    if (!m_mapper) m_mapper = GetComponent<ARBoneMapper>();
    m_mapper ? MapByMapper() : MapByName();
    if (!m_skeletonRoot) return;
    // A mapper has put the bones back to rest by now, so x and z are read again; the height stays
    // as it was before the mapping.
    const Vec3 afterwards = m_skeletonRoot->Position();
    m_objectStartPos = {afterwards.x, m_objectStartPos.y, afterwards.z};
}

void BoneController::MapByName() {
    if (!m_skeletonRoot) return;
    for (Transform* const bone :
         m_skeletonRoot->sceneObject().GetComponentsBelow<Transform>(engine::Inactive::Include)) {
        // Other names give -1 and are passed over; of two bones for one joint, the later wins.
        // TurnBones needs a mapper, so bones found by name serve CapturePoseData.
        const int joint = GetJointIndex(bone->Name());
        if (joint >= 0 && joint < c_numSkeletonJoints) m_boneMapping[static_cast<std::size_t>(joint)] = bone;
    }
}

// Seen from behind, like the person at rest, the bones' rotations differ from the joints' by what the model is like.
void BoneController::MapByMapper() {
    // Offsets are measured on a model at rest; a bone still bent from an earlier pose would spoil
    // its Offset.
    m_mapper->ResetToBindPose();
    const Quat before = transform().Rotation();
    transform().SetRotation(Heading(c_robotForwardsHeading));
    MocapClipData atRest;
    atRest.LoadDataFromFile(c_controlledRobotTPose);
    for (ARBoneMapper::BoneMapEntry& entry : m_mapper->BoneMapList()) {
        const int joint = static_cast<int>(entry.JointIndex);
        if (joint < 0 || joint >= c_numSkeletonJoints || !entry.Bone) continue;
        m_boneMapping[static_cast<std::size_t>(joint)] = entry.Bone;
        const MocapBoneEntry* const rest =
            atRest.Frames().empty() ? nullptr : atRest.Frames().front().GetBoneEntry(joint);
        // Chosen so that the rest rotation times Offset gives the bone's own. About a single axis,
        // a joint at 90 degrees and a bone at 100 give 10, so a later report of 120 turns the bone
        // to 130.
        if (rest) entry.Offset = rest->m_anchorRot.Inverse() * entry.Bone->Rotation();
    }
    transform().SetRotation(before);
}

// Only the skeleton's root is put back; with a mapper, the other bones keep their last pose until
// the next OnEnabled resets them.
void BoneController::OnDisabled() {
    if (!m_skeletonRoot) return;
    m_skeletonRoot->SetLocalPosition({0, m_objectStartPos.y, 0});
    m_skeletonRoot->SetRotation(m_startRot);
}

// --- What is reported

void BoneController::RecordBodyPose(const services::ARKit::Body& body, bool first) {
    if (body.joints.empty()) return;
    MocapFrameEntry frame;
    // The body goes in under 100, which no joint from 0 to 92 can have; EstimateHipPosition reads
    // it from there.
    frame.m_boneUpdateData.push_back({.m_boneIndex = c_rootMotionBone,
                                      .m_localPos = body.position,
                                      .m_localRot = body.rotation,
                                      .m_anchorPos = body.position,
                                      .m_anchorRot = body.rotation,
                                      .m_tracked = true});
    m_rootPosition = body.position;
    m_rootRotation = body.rotation;
    const std::size_t joints = std::min<std::size_t>(body.joints.size(), c_numSkeletonJoints);
    for (std::size_t joint = 0; joint < joints; ++joint) {
        const services::ARKit::Joint& reported = body.joints[joint];
        frame.m_boneUpdateData.push_back({.m_boneIndex = static_cast<int>(joint),
                                          .m_localPos = reported.localPosition,
                                          .m_localRot = reported.localRotation,
                                          .m_anchorPos = reported.anchorPosition,
                                          .m_anchorRot = reported.anchorRotation,
                                          .m_tracked = reported.tracked});
    }
    // Only Apply clears m_firstFrame, so until it has run, each further report takes the start
    // values afresh.
    if (first || m_firstFrame) {
        m_firstFrame = true;
        m_rootMotionStartPos = EstimateHipPosition(frame);
        m_rootRotationStartRot = body.rotation;
        m_objectRootPos = ObjectRoot().Position();
    }
    if (m_capturedMocapClip.IsCapturing()) {
        m_capturedMocapClip.AddFrame(frame);
        m_capturedMocapClip.CreateNewFrame();
    }
    m_currentFrameEntry = std::move(frame);
}

// As high above the lower foot as the right leg is long.
Vec3 BoneController::EstimateHipPosition(const MocapFrameEntry& frame) {
    const Vec3 leftFoot = AnchorOf(frame, JointIndices::LeftFoot), rightFoot = AnchorOf(frame, JointIndices::RightFoot);
    const Vec3 lowest = rightFoot.y > leftFoot.y ? leftFoot : rightFoot;
    const Vec3 knee = AnchorOf(frame, JointIndices::RightLeg);
    const float leg =
        engine::Length(knee - rightFoot) + engine::Length(AnchorOf(frame, JointIndices::RightUpLeg) - knee);
    // Joint heights count from the body. Standing, with the body at 0.9, a leg of 0.9 and the foot
    // at -0.9, gives 0.9. Crouching, with the body at 0.7 and the foot at -0.7, gives 0.9 too, so
    // the crouch shows as 0.2 below the start.
    return AnchorOf(frame, c_rootMotionBone) + Vec3{0, leg + lowest.y, 0};
}

// --- Taking the pose

void BoneController::OnLateUpdate() {
    // The same frame is applied until a newer one comes, so the pose keeps easing in: at a factor
    // of 0.5, a bone 40 degrees off is 20 off after one frame, then 10, then 5.
    if (m_currentFrameEntry) Apply(*m_currentFrameEntry);
    if (std::exchange(m_loadFromFileInResources, false)) m_loadedMocapClip.LoadDataFromFile(m_testDataName);
}

void BoneController::Apply(const MocapFrameEntry& frame) {
    const Quat before = transform().Rotation();
    // The offsets were found in this heading. It also keeps the rotations remembered from the last
    // frame comparable when the model has been turned in between.
    transform().SetRotation(Heading(c_robotForwardsHeading));
    if (m_applyPositionToObjectRoot) {
        ObjectRoot().SetPosition({});
        if (m_skeletonRoot) {
            m_skeletonRoot->SetPosition(m_rootMotionStartPos);
            m_skeletonRoot->SetRotation(Heading(c_robotForwardsHeading));
        }
    }
    // Bones come before the root: they get world rotations, and turning the root afterwards
    // carries along those that hang below it.
    TurnBones(frame);
    ProcessRootMotion();
    transform().SetRotation(before);
    ApplyPositionToObjectRoot();
    m_firstFrame = false;
}

bool BoneController::MayMove(int joint) const {
    const std::vector<JointIndices>& allowed = m_loadedMocapClip.m_allowedBoneMask;
    // A mask that is in use but empty lets no joint move.
    return !m_loadedMocapClip.m_useBoneMask ||
           std::ranges::find(allowed, static_cast<JointIndices>(joint)) != allowed.end();
}

void BoneController::TurnBones(const MocapFrameEntry& frame) {
    if (!m_mapper) return;
    // Rising numbers turn LeftUpLeg (2) before LeftLeg (3) and LeftFoot (4). Turned after them, it
    // would swing the bones below it out of the world rotations they had just been given.
    for (int joint = 0; joint < c_numSkeletonJoints; ++joint) {
        const auto index = static_cast<std::size_t>(joint);
        const MocapBoneEntry* const reported = frame.GetBoneEntry(joint);
        const ARBoneMapper::BoneMapEntry* const mapped = m_mapper->Find(static_cast<JointIndices>(joint));
        if (!m_boneMapping[index] || !MayMove(joint) || !reported || !mapped) continue;
        const Quat target = reported->m_anchorRot * mapped->Offset;
        m_boneMapping[index]->SetRotation(m_firstFrame ? target
                                                       : Blend(m_lastFrameRotations[index], target, m_lerpFactor));
        m_lastFrameRotations[index] = m_boneMapping[index]->Rotation();
    }
}

void BoneController::ProcessRootMotion() {
    if (!m_skeletonRoot) return;
    // Undoes the way the person faced at the start: a start yaw of 30 degrees turns the movement
    // by -30.
    const Quat yawCorrection = Heading(-m_rootRotationStartRot.EulerAngles().y);
    if (m_applyPositionToSkeletonRoot) {
        const Vec3 target = yawCorrection * ((m_rootPosition - m_rootMotionStartPos) * m_rootMotionScale);
        m_skeletonRoot->SetPosition(m_firstFrame ? target : engine::Lerp(m_lastRootPos, target, m_lerpFactor));
        m_lastRootPos = m_skeletonRoot->Position();
    }
    // Without a mapper there is no Offset, so the reported rotation is taken as it is, unblended.
    if (!m_mapper) return m_skeletonRoot->SetRotation(m_rootRotation);
    const ARBoneMapper::BoneMapEntry* const hips = m_mapper->Find(JointIndices::Hips);
    const Quat target = m_rootRotation * yawCorrection * (hips ? hips->Offset : Quat{});
    m_skeletonRoot->SetRotation(m_firstFrame ? target : Blend(m_lastRootRot, target, m_lerpFactor));
    m_lastRootRot = m_skeletonRoot->Rotation();
}

void BoneController::ApplyPositionToObjectRoot() {
    if (m_applyPositionToObjectRoot && m_skeletonRoot) {
        const Vec3 place = m_skeletonRoot->Position() + m_objectStartPos;
        ObjectRoot().SetPosition({place.x, m_objectRootPos.y, place.z});
        const float aboveObject = m_skeletonRoot->Position().y - ObjectRoot().Position().y;
        // The object has taken the horizontal movement, so the skeleton keeps only height. With
        // the hips 0.2 below their start, and the skeleton at 1.4 and the object at 0.5 during
        // setup, that is -0.2 + 1.4 - 0.5 = 0.7.
        m_skeletonRoot->SetLocalPosition({0, aboveObject + m_objectStartPos.y - m_originalObjectRootPos.y, 0});
    }
    if (ARController* const controller = ARModeManager::Controller())
        controller->SetPointOfIntrest(ObjectRoot().Position());
}

// --- A model at rest, for the resource that says how people stand

void BoneController::CapturePoseData() {
    // Needs the mapping made in OnEnabled; joints without a bone are left out of the frame.
    m_capturedMocapClip.StartCapture();
    for (int joint = 0; joint < c_numSkeletonJoints; ++joint) {
        const Transform* const bone = m_boneMapping[static_cast<std::size_t>(joint)].Get();
        if (!bone) continue;
        m_capturedMocapClip.AddBoneDataToCurrentFrame({.m_boneIndex = joint,
                                                       .m_localPos = bone->LocalPosition(),
                                                       .m_localRot = bone->LocalRotation(),
                                                       .m_anchorPos = bone->Position(),
                                                       .m_anchorRot = bone->Rotation(),
                                                       .m_tracked = bone->HasChanged()});
    }
    m_capturedMocapClip.StopCapture();
    m_capturedMocapClip.SaveDataToFile(sceneObject().Name() + "_TPose.json", 0, -1);
}

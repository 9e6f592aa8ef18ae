#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "game/ar/model/bodies/ar_bone_mapper.h"
#include "game/ar/model/bodies/mocap_clip_data.h"
#include "services/ar_kit.h"

// On the root of a model that can follow a body in augmented reality, where its parts must be of their true size. While
// it is enabled its bones turn as the joints do, and its root moves with the hips, smoothed from frame to frame.
class BoneController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BoneController>& type);
    using JointIndices = ::JointIndices;

    static constexpr int c_numSkeletonJoints = 93;
    static constexpr int c_rootMotionBone = 100;  // the body itself, in a recording
    static constexpr const char* c_controlledRobotTPose = "ARMocap/ControlledRobot_TPose";  // somebody at rest
    static constexpr float c_robotForwardsHeading = 180;  // how the model is turned while it takes a pose

    static int GetJointIndex(const std::string& jointName);  // -1: there is none

    void SetModelAtUnitScale(bool unitScale);  // false gives them the scales that they had

    // What the device reports; `first`: it is somebody new. It is seen late in the frame.
    void RecordBodyPose(const services::ARKit::Body& body, bool first);
    MocapClipData& CapturedClip() { return m_capturedMocapClip; }  // while it captures, every pose goes there
    void CapturePoseData();                                        // as the model stands now, for a clip at rest

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

    std::vector<engine::Ref<engine::Transform>> m_scaledTransforms;

private:
    void InitializeSkeletonJoints();
    void MapByName();
    void MapByMapper();
    engine::Vec3 EstimateHipPosition(const MocapFrameEntry& frame);
    void Apply(const MocapFrameEntry& frame);
    void TurnBones(const MocapFrameEntry& frame);
    void ProcessRootMotion();
    void ApplyPositionToObjectRoot();
    bool MayMove(int joint) const;
    engine::Transform& ObjectRoot() const { return m_objectRoot ? *m_objectRoot : transform(); }

    std::vector<engine::Vec3> m_savedScales;  // while they are at unit scale

    // --- Set in content
    engine::Ref<engine::Transform> m_objectRoot;  // moved by the hips; else its own
    engine::Ref<engine::Transform> m_skeletonRoot;
    bool m_applyPositionToSkeletonRoot = true;
    bool m_applyPositionToObjectRoot = false;
    float m_rootMotionScale = 1;
    float m_lerpFactor = 0.5f;               // of the way to the pose, in each frame
    bool m_loadFromFileInResources = false;  // once, in the next frame
    std::string m_testDataName;
    MocapClipData m_loadedMocapClip;     // its mask says what may move
    engine::Ref<ARBoneMapper> m_mapper;  // else the one beside it; without one, bones have the joints' names

    // --- The rig
    MocapClipData m_capturedMocapClip;
    std::array<engine::Ref<engine::Transform>, c_numSkeletonJoints> m_boneMapping;
    engine::Vec3 m_objectStartPos;  // of the skeleton's root, as the rig was set up
    engine::Quat m_startRot;
    engine::Vec3 m_originalObjectRootPos;

    // --- The person
    std::optional<MocapFrameEntry> m_currentFrameEntry;
    bool m_firstFrame = true;  // the next pose is taken at once
    engine::Vec3 m_rootPosition, m_rootMotionStartPos, m_objectRootPos;
    engine::Quat m_rootRotation, m_rootRotationStartRot;

    // --- As the last pose left it
    std::array<engine::Quat, c_numSkeletonJoints> m_lastFrameRotations;
    engine::Vec3 m_lastRootPos;
    engine::Quat m_lastRootRot;
};

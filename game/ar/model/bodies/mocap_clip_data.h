#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/types/type_info.h"
#include "game/ar/model/bodies/joint_indices.h"

// Where one joint was in one moment: relative to the joint above it, and to the whole body.
struct MocapBoneEntry {
    int m_boneIndex = -1;  // of JointIndices, or BoneController::c_rootMotionBone
    engine::Vec3 m_localPos;
    engine::Quat m_localRot;
    engine::Vec3 m_anchorPos;
    engine::Quat m_anchorRot;
    bool m_tracked = false;
    bool operator==(const MocapBoneEntry&) const = default;
};

struct MocapFrameEntry {
    const MocapBoneEntry* GetBoneEntry(int boneIdx) const;  // the first of that number, or none

    std::vector<MocapBoneEntry> m_boneUpdateData;
    bool operator==(const MocapFrameEntry&) const = default;
};

// A recording of somebody's movements: an array of frames as JSON.
class MocapClipData {
public:
    static void Describe(engine::TypeBuilder<MocapClipData>& type);  // what content sets: the mask
    enum class State { Idle, Capturing, Playing, Paused };

    // --- Recording
    void StartCapture();  // a new one
    void CreateNewFrame() { m_mocapClipData.emplace_back(); }
    void StopCapture() { m_currentState = State::Idle; }
    void PauseCapture() { m_currentState = State::Paused; }
    void ResumeCapture() { m_currentState = State::Capturing; }
    void PlayCapture() { m_currentState = State::Playing; }
    bool IsCapturing() const { return m_currentState == State::Capturing; }
    void AddBoneDataToCurrentFrame(const MocapBoneEntry& bone);  // nothing without a frame, like the next
    void AddFrame(const MocapFrameEntry& frame);                 // in place of the last one
    bool DoesCurrentFrameHaveData() const;

    // --- As a file. What can't be read leaves the clip as it was.
    void LoadDataFromFile(const std::string& name);  // a text of the resources
    void LoadData(const std::string& data);
    std::string ToText() const;
    // Some of its frames, in the folder for what can be made again; -1 is the last one.
    void SaveDataToFile(const std::string& fileName, int startFrame, int endFrame) const;
    void ShareFile() const;
    void PrintData() const;

    const std::deque<MocapFrameEntry>& Frames() const { return m_mocapClipData; }

    std::vector<JointIndices> m_allowedBoneMask;  // the joints that a rig may move,
    bool m_useBoneMask = false;                   // if this is set

private:
    std::deque<MocapFrameEntry> m_mocapClipData;
    State m_currentState = State::Idle;
};

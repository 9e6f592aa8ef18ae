#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/objects/transform.h"
#include "engine/shown/motion/timeline.h"

namespace engine {

// Where a camera stands, and its lens.
struct Shot {
    Vec3 position;
    Quat rotation;
    float fieldOfView = 60;
    float nearPlane = 0.3f;
    float farPlane = 1000;
};

// A place from which a timeline can look. It draws nothing itself: a brain poses its camera like it. It stands where
// its object stands and looks as that does, or turns as little as it must to have its target inside `composer`.
class VirtualCamera : public Component {
public:
    static void Describe(TypeBuilder<VirtualCamera>& type);

    float fieldOfView = 40;  // degrees from bottom to top
    float nearPlane = 0.3f;
    float farPlane = 1000;
    float roll = 0;  // degrees
    Ref<Transform> target;
    Rect composer{0.5f, 0.5f, 0, 0};  // in fractions of the screen, from the bottom left

    // In a mirrored world the roll goes the other way, and the composer lies on the other side of the screen.
    Shot ShotFor(float aspect, bool mirrored) const;

private:
    Quat Composed(Quat own, float aspect, bool mirrored) const;
};

struct WeightedShot {
    Ref<VirtualCamera> camera;
    float weight = 1;
};

// Poses the Camera beside it as shot tracks ask, late in the frame. Without a shot the pose stays.
class CameraBrain : public Component {
public:
    static void Describe(TypeBuilder<CameraBrain>& type);
    static constexpr int c_updatePriority = 200;  // what starts timelines comes before it, what reads the pose after

    bool mirrorWorld = false;

    // For this frame. Of several timelines the one started last counts: `run` is TimelinePlayer::Run.
    void Show(std::vector<WeightedShot> shots, std::uint64_t run);
    void OnLateUpdate() override;

private:
    std::vector<WeightedShot> m_shots;
    std::uint64_t m_latestRun = 0;
};

struct ShotClip : TimelineClip {
    std::string camera;  // a reference of the timeline's player
    static void Describe(TypeBuilder<ShotClip>& type);
};

// Tells its brain through which virtual cameras to look. Overlapping clips blend; after a clip its shot holds.
class ShotTrack : public TimelineTrack {
public:
    static void Describe(TypeBuilder<ShotTrack>& type);
    const std::vector<ShotClip>& Clips() const { return m_clips; }

    const TypeInfo* TargetType() const override { return &TypeInfo::Of<CameraBrain>(); }
    double End() const override { return LastEnd(m_clips); }
    void Play(const TimelineStep& step) const override;

private:
    std::vector<ShotClip> m_clips;
};

}  // namespace engine

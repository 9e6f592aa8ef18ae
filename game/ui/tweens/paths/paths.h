#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/ui/tweens/paths/animatable_over_time.h"

// A curve from the first of its points to the last, drawn towards those between.
class BezierLerpOverTime : public BaseAnimatableOverTime {
public:
    static void Describe(engine::TypeBuilder<BezierLerpOverTime>& type);

    // Keeps that many points, and moves those that get a place. Nothing for fewer than three or more than it has.
    void SetPositions(std::span<const std::optional<engine::Vec3>> newPoints);

protected:
    bool TryGetPositionForProgress(float progress, engine::Vec3& position) override;

    std::vector<engine::Ref<engine::Transform>> m_points{3};

private:
    std::vector<engine::Vec3> m_vectorPoints;  // room for the calculation
};

// A straight line.
class LerpPositionOverTime : public BaseAnimatableOverTime {
public:
    static void Describe(engine::TypeBuilder<LerpPositionOverTime>& type);

protected:
    bool TryGetPositionForProgress(float progress, engine::Vec3& position) override;

    engine::Ref<engine::Transform> m_startingTransform;
    engine::Ref<engine::Transform> m_targetTransform;
};

// Keeps its object facing along the way from the start to the target.
class RotateTowardsTarget : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RotateTowardsTarget>& type);
    void OnUpdate() override;

protected:
    engine::Ref<engine::Transform> m_startingTransform;
    engine::Ref<engine::Transform> m_targetTransform;
};

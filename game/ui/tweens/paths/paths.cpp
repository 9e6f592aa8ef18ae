/*
 * Computes where a moving object stands for a given progress, on a curve or a straight line, and
 * turns an object along a direction. Both position methods read their transforms afresh at each
 * call, so ends that move are followed. They return false, with the position untouched, when a
 * transform they need is missing.
 */
#include "game/ui/tweens/paths/paths.h"

#include <algorithm>

void BezierLerpOverTime::Describe(engine::TypeBuilder<BezierLerpOverTime>& type) {
    type.Class<BaseAnimatableOverTime>("BezierLerpOverTime");
    ENGINE_FIELDS(m_points);
}

void BezierLerpOverTime::SetPositions(std::span<const std::optional<engine::Vec3>> newPoints) {
    // The resize below can therefore only shorten the list: three places given to five points drop
    // the last two. An empty place leaves its point where it stands.
    if (newPoints.size() < 3 || newPoints.size() > m_points.size()) return;
    m_points.resize(newPoints.size());
    for (std::size_t i = 0; i < newPoints.size(); ++i) {
        if (newPoints[i] && m_points[i]) m_points[i]->SetPosition(*newPoints[i]);
    }
}

bool BezierLerpOverTime::TryGetPositionForProgress(float progress, engine::Vec3& position) {
    m_vectorPoints.clear();
    for (const auto& point : m_points) {
        if (!point) return false;
        m_vectorPoints.push_back(point->Position());
    }
    if (m_vectorPoints.empty()) return false;
    // Each pass blends neighbours and leaves one value fewer, until the first is the result.
    // Points at 0, 10 and 0 with progress 0.5 become 5 and 5, then 5. Going upwards in place works
    // because entry i + 1 is read before it is overwritten.
    for (std::size_t left = m_vectorPoints.size() - 1; left > 0; --left) {
        for (std::size_t i = 0; i < left; ++i) {
            m_vectorPoints[i] = engine::Lerp(m_vectorPoints[i], m_vectorPoints[i + 1], progress);
        }
    }
    position = m_vectorPoints.front();
    return true;
}

void LerpPositionOverTime::Describe(engine::TypeBuilder<LerpPositionOverTime>& type) {
    type.Class<BaseAnimatableOverTime>("LerpPositionOverTime");
    ENGINE_FIELDS(m_startingTransform, m_targetTransform);
}

bool LerpPositionOverTime::TryGetPositionForProgress(float progress, engine::Vec3& position) {
    if (!m_startingTransform || !m_targetTransform) return false;
    position =
        engine::Lerp(m_startingTransform->Position(), m_targetTransform->Position(), std::clamp(progress, 0.0f, 1.0f));
    return true;
}

void RotateTowardsTarget::Describe(engine::TypeBuilder<RotateTowardsTarget>& type) {
    type.Class<engine::Component>("RotateTowardsTarget");
    ENGINE_FIELDS(m_startingTransform, m_targetTransform);
}

void RotateTowardsTarget::OnUpdate() {
    if (!m_startingTransform || !m_targetTransform) return;
    const engine::Vec3 direction = engine::Normalized(m_targetTransform->Position() - m_startingTransform->Position());
    // A zero direction gives nothing to face, so the last rotation stays.
    if (direction != engine::Vec3{}) transform().SetRotation(engine::Quat::LookRotation(direction));
}

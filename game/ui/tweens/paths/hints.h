#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/ui/tweens/paths/paths.h"
#include "game/ui/tweens/paths/stitched_marker.h"

// Paths whose points are markers, found by name. They halt when one of these is removed.

class BezierLerpOverTimeHint : public BezierLerpOverTime {
public:
    static void Describe(engine::TypeBuilder<BezierLerpOverTimeHint>& type);
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ResolveHints();
    void OnMarkerRemoved(const std::string& name);

    StitchedHint m_startTransformHint;
    StitchedHint m_midTransformHint;
    StitchedHint m_endTransformHint;
    QM::Listening m_listening;
};

class LerpPositionOverTimeHint : public LerpPositionOverTime {
public:
    static void Describe(engine::TypeBuilder<LerpPositionOverTimeHint>& type);
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ResolveHints();
    void OnMarkerRemoved(const std::string& name);

    StitchedHint m_startingTransformHint;
    StitchedHint m_targetTransformHint;
    QM::Listening m_listening;
};

class RotateTowardsTargetHint : public RotateTowardsTarget {
public:
    static void Describe(engine::TypeBuilder<RotateTowardsTargetHint>& type);
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ResolveHints();

    StitchedHint m_startingTransformHint;
    StitchedHint m_targetTransformHint;
    QM::Listening m_listening;
};

// Puts its object where the marker is: when it is enabled, and whenever a marker is added.
class SetPositionHint : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SetPositionHint>& type);
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ResolveHints();

    StitchedHint m_targetHint;
    QM::Listening m_listening;
};

/*
 * Ties two paths, a rotation and a placement to markers that are known only by name. When enabled,
 * each component first listens for additions to the registry and then resolves its names itself,
 * since a marker registered earlier is not announced again. Each later addition resolves all its
 * names anew, and a name without a holder resolves to no transform. The two paths also listen for
 * removals, and halt when one of their own names goes.
 */
#include "game/ui/tweens/paths/hints.h"

void BezierLerpOverTimeHint::Describe(engine::TypeBuilder<BezierLerpOverTimeHint>& type) {
    type.Class<BezierLerpOverTime>("BezierLerpOverTimeHint");
    ENGINE_FIELDS(m_startTransformHint, m_midTransformHint, m_endTransformHint);
}

void BezierLerpOverTimeHint::OnEnabled() {
    m_listening.To(Messages::OnTL_StitchedRegistryChanged, this, &BezierLerpOverTimeHint::ResolveHints);
    m_listening.To(Messages::OnTL_StitchedMarkerRemoved, this, &BezierLerpOverTimeHint::OnMarkerRemoved);
    // Comes before the base's OnEnabled, so that the base already finds the points in place.
    ResolveHints();
    BezierLerpOverTime::OnEnabled();
}

void BezierLerpOverTimeHint::OnDisabled() {
    m_listening.Stop();
}

void BezierLerpOverTimeHint::ResolveHints() {
    // The three names fill indices 0 to 2, so the list must have that length first. A list of five
    // would lose its last two points.
    m_points.resize(3);
    m_startTransformHint.CheckHintAgainstRegistry(m_points[0]);
    m_midTransformHint.CheckHintAgainstRegistry(m_points[1]);
    m_endTransformHint.CheckHintAgainstRegistry(m_points[2]);
}

void BezierLerpOverTimeHint::OnMarkerRemoved(const std::string& name) {
    // A removal only halts the path; the points change at the next addition. When another marker
    // takes over a name, its removal is announced first, so the path halts even though a new
    // holder follows.
    if (name == m_startTransformHint.HintID() || name == m_midTransformHint.HintID() ||
        name == m_endTransformHint.HintID()) {
        PrematureHalt();
    }
}

void LerpPositionOverTimeHint::Describe(engine::TypeBuilder<LerpPositionOverTimeHint>& type) {
    type.Class<LerpPositionOverTime>("LerpPositionOverTimeHint");
    ENGINE_FIELDS(m_startingTransformHint, m_targetTransformHint);
}

void LerpPositionOverTimeHint::OnEnabled() {
    m_listening.To(Messages::OnTL_StitchedRegistryChanged, this, &LerpPositionOverTimeHint::ResolveHints);
    m_listening.To(Messages::OnTL_StitchedMarkerRemoved, this, &LerpPositionOverTimeHint::OnMarkerRemoved);
    ResolveHints();
    LerpPositionOverTime::OnEnabled();
}

void LerpPositionOverTimeHint::OnDisabled() {
    m_listening.Stop();
}

void LerpPositionOverTimeHint::ResolveHints() {
    m_startingTransformHint.CheckHintAgainstRegistry(m_startingTransform);
    m_targetTransformHint.CheckHintAgainstRegistry(m_targetTransform);
}

void LerpPositionOverTimeHint::OnMarkerRemoved(const std::string& name) {
    if (name == m_startingTransformHint.HintID() || name == m_targetTransformHint.HintID()) PrematureHalt();
}

void RotateTowardsTargetHint::Describe(engine::TypeBuilder<RotateTowardsTargetHint>& type) {
    type.Class<RotateTowardsTarget>("RotateTowardsTargetHint");
    ENGINE_FIELDS(m_startingTransformHint, m_targetTransformHint);
}

void RotateTowardsTargetHint::OnEnabled() {
    m_listening.To(Messages::OnTL_StitchedRegistryChanged, this, &RotateTowardsTargetHint::ResolveHints);
    // Removals need no listener here: the inherited OnUpdate checks both transforms and leaves the
    // rotation alone while one is missing.
    ResolveHints();
}

void RotateTowardsTargetHint::OnDisabled() {
    m_listening.Stop();
}

void RotateTowardsTargetHint::ResolveHints() {
    m_startingTransformHint.CheckHintAgainstRegistry(m_startingTransform);
    m_targetTransformHint.CheckHintAgainstRegistry(m_targetTransform);
}

void SetPositionHint::Describe(engine::TypeBuilder<SetPositionHint>& type) {
    type.Class<engine::Component>("SetPositionHint");
    ENGINE_FIELDS(m_targetHint);
}

void SetPositionHint::OnEnabled() {
    m_listening.To(Messages::OnTL_StitchedRegistryChanged, this, &SetPositionHint::ResolveHints);
    ResolveHints();
}

void SetPositionHint::OnDisabled() {
    m_listening.Stop();
}

void SetPositionHint::ResolveHints() {
    engine::Ref<engine::Transform> target;
    m_targetHint.CheckHintAgainstRegistry(target);
    // Without a holder the object stays where it is. The position is copied once, so a marker that
    // moves later is not followed until the next addition.
    if (target) transform().SetPosition(target->Position());
}

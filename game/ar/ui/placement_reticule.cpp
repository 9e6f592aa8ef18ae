/*
 * Animates the reticule that marks where an item will be placed. In each frame the placement state
 * selects the visible containers and the rotation to aim for, then the plane selection progress
 * goes to the nodes, the placing progress to the fill, and the container is turned last. The nodes
 * scale one axis of their own transform in their own update. Scale and fill approach their targets
 * by a limited step, so sudden changes of progress look smooth.
 */
#include "game/ar/ui/placement_reticule.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/core/utilities/math.h"

using engine::Quat;
using engine::Vec3;

namespace {

// Moves by at most mostBy without passing the target: from 0.2 to 1 by 0.1 gives 0.3, from 0.95 it
// gives 1. mostBy must not be negative, as std::clamp needs its lower bound first.
float Towards(float from, float to, float mostBy) {
    return from + std::clamp(to - from, -mostBy, mostBy);
}

}  // namespace

// --- The parts

const engine::EnumTable& EnumTableOf(ARModePlacementReticuleAnimationMarkup::ComponentToAnimate) {
    // The numbers have to agree with the values of ComponentToAnimate.
    static constexpr engine::EnumMember members[] = {{"none", 0}, {"x", 1}, {"y", 2}, {"z", 3}};
    static constexpr engine::EnumTable table{"ComponentToAnimate", members};
    return table;
}

void ARModePlacementReticuleAnimationMarkup::Describe(
    engine::TypeBuilder<ARModePlacementReticuleAnimationMarkup>& type) {
    type.Class<engine::Component>("ARModePlacementReticuleAnimationMarkup");
    ENGINE_FIELDS(m_animationTransform, m_componentToAnimate, m_minScale, m_maxScale, m_animationBlendSpeed);
}

void ARModePlacementReticuleAnimationMarkup::OnUpdate() {
    // Advances even without a transform, so one that is set later starts at the current size.
    m_currentAnimationTime =
        Towards(m_currentAnimationTime, m_animationTarget, m_animationBlendSpeed * engine::Clock::DeltaTime());
    if (!m_animationTransform) return;
    Vec3 scale = m_animationTransform->LocalScale();
    // With scales of 0.5 and 1.5, a time of 0.25 gives 0.75. For "none" the scale is written back
    // unchanged.
    const float size = engine::Lerp(m_minScale, m_maxScale, std::clamp(m_currentAnimationTime, 0.0f, 1.0f));
    if (m_componentToAnimate == ComponentToAnimate::x) scale.x = size;
    if (m_componentToAnimate == ComponentToAnimate::y) scale.y = size;
    if (m_componentToAnimate == ComponentToAnimate::z) scale.z = size;
    m_animationTransform->SetLocalScale(scale);
}

// --- The whole

void ARModePlacementReticule::Describe(engine::TypeBuilder<ARModePlacementReticule>& type) {
    type.Class<engine::Component>("ARModePlacementReticule");
    ENGINE_FIELDS(m_enableReticule, m_placementNodes, m_reticuleContainer, m_searchingContainer, m_placingContainer,
                  m_placementFill, m_blendRotation, m_animationFillBlendSpeed, m_animationCurveFill,
                  m_reticleRotationBlendSpeed, m_defaultReticleRotationMarker);
}

Quat ARModePlacementReticule::DefaultRotation() const {
    return m_defaultReticleRotationMarker ? m_defaultReticleRotationMarker->Rotation() : Quat{};
}

void ARModePlacementReticule::Hide(bool force) const {
    // Both containers are needed; if one is missing, the other is not hidden either.
    if (!m_searchingContainer || !m_placingContainer) return;
    m_searchingContainer->Hide(force);
    m_placingContainer->Hide(force);
}

void ARModePlacementReticule::OnDisabled() {
    Hide(true);
    // Set without blending, so that the reticule does not start from an old plane's rotation when
    // it is enabled again.
    if (m_reticuleContainer) m_reticuleContainer->SetRotation(DefaultRotation());
}

void ARModePlacementReticule::OnUpdate() {
    if (!ARModeManager::IsInstanceCreated()) {
        m_targetRotation = DefaultRotation();
        if (m_reticuleContainer) m_reticuleContainer->SetRotation(m_targetRotation);
        return;
    }
    // Progress and rotation stand still while the reticule is switched off, and go on from there
    // afterwards.
    if (!m_enableReticule) return Hide(false);
    // Has to come before Turn, which works on the rotation chosen here.
    FollowState();
    for (const auto& node : m_placementNodes) {
        if (node) node->UpdateScaleAnimationTarget(ARModeManager::Instance()->GetNormalisedPlaneSelectionProgress());
    }
    Fill();
    Turn();
}

void ARModePlacementReticule::FollowState() {
    using enum ARModeManager::ARState;
    const auto state = ARModeManager::Instance()->PlacementState();
    const bool isOnPlane = state == HoveringOnPlane || state == PlaneSelected;
    // In other states the containers and the target rotation stay as they were.
    if (!isOnPlane && state != SearchingForPlane && state != ItemPlaced) return;
    // The searching part stays visible on a plane as well and goes when the item is placed, while
    // the placing part belongs to PlaneSelected alone.
    if (m_searchingContainer)
        state == ItemPlaced ? m_searchingContainer->Hide(false) : m_searchingContainer->Show(false);
    if (m_placingContainer) state == PlaneSelected ? m_placingContainer->Show(false) : m_placingContainer->Hide(false);
    m_targetRotation = isOnPlane ? ARModeManager::Instance()->GetPlaneRotation() : DefaultRotation();
}

void ARModePlacementReticule::Fill() {
    // The step is limited before the curve is applied, so the curve shapes an even movement. At a
    // speed of 2 and frames of 0.05 seconds the amount changes by at most 0.1, and a jump from 0
    // to 1 takes about ten frames.
    m_animationPreviousBlendAmount =
        Towards(m_animationPreviousBlendAmount, ARModeManager::Instance()->GetNormalisedPlaneItemPlaceProgress(),
                m_animationFillBlendSpeed * engine::Clock::DeltaTime());
    if (m_placementFill) m_placementFill->SetFillAmount(m_animationCurveFill.Evaluate(m_animationPreviousBlendAmount));
}

// Flat on the surface; of its turn only the part within a quarter counts, as the reticule looks the same after each.
void ARModePlacementReticule::Turn() {
    if (!m_reticuleContainer) return;
    // A target within 0.1 degrees of the default is used as it is, without the changes below.
    const bool isTurned = QM::Math::DegreesBetween(DefaultRotation(), m_targetRotation) > 0.1f;
    const Vec3 angles = m_targetRotation.EulerAngles();
    if (!m_blendRotation) {
        // Without blending the tilt of the plane is kept and its turn about y is dropped.
        if (isTurned) m_targetRotation = Quat::Euler({angles.x, 0, angles.z});
        return m_reticuleContainer->SetRotation(m_targetRotation);
    }
    // With blending the tilt is dropped instead. A y of 110 leaves 20 and becomes 200, and a y of
    // 200 gives 200 too, so planes a quarter apart share one target.
    if (isTurned) m_targetRotation = Quat::Euler({0, std::fmod(angles.y, 90.0f) + 180, 0});
    m_reticuleContainer->SetRotation(QM::Math::TurnedTowards(m_reticuleContainer->Rotation(), m_targetRotation,
                                                             m_reticleRotationBlendSpeed * engine::Clock::DeltaTime()));
}

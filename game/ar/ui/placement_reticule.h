#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "engine/shown/motion/curve.h"
#include "game/widgets/display/effects/fades.h"

// A part of the reticule that grows as the surface is being chosen.
class ARModePlacementReticuleAnimationMarkup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModePlacementReticuleAnimationMarkup>& type);

    enum class ComponentToAnimate { none, x, y, z };
    friend const engine::EnumTable& EnumTableOf(ComponentToAnimate);

    void UpdateScaleAnimationTarget(float value) { m_animationTarget = value; }

    void OnEnabled() override { m_currentAnimationTime = 0; }
    void OnUpdate() override;

private:
    engine::Ref<engine::Transform> m_animationTransform;
    ComponentToAnimate m_componentToAnimate = ComponentToAnimate::none;
    float m_minScale = 0.15f, m_maxScale = 1;
    float m_animationBlendSpeed = 0.2f;  // a second
    float m_currentAnimationTime = 1, m_animationTarget = 1;
};

// In the middle of the screen while a surface is searched for: it turns with the surface, and then fills.
class ARModePlacementReticule : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModePlacementReticule>& type);

    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Hide(bool force) const;
    engine::Quat DefaultRotation() const;
    void FollowState();
    void Fill();
    void Turn();

    bool m_enableReticule = true;
    std::vector<engine::Ref<ARModePlacementReticuleAnimationMarkup>> m_placementNodes;
    engine::Ref<engine::Transform> m_reticuleContainer;
    engine::Ref<CanvasGroupAlphaController> m_searchingContainer, m_placingContainer;
    engine::Ref<engine::Image> m_placementFill;
    bool m_blendRotation = true;
    float m_animationFillBlendSpeed = 2.5f;  // a second
    engine::Curve m_animationCurveFill = engine::Curve::Linear(0, 0, 1, 1);
    float m_reticleRotationBlendSpeed = 200;  // degrees a second
    engine::Ref<engine::Transform> m_defaultReticleRotationMarker;

    float m_animationPreviousBlendAmount = 0;
    engine::Quat m_targetRotation;
};

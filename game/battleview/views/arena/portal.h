#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/shown/models/renderer.h"
#include "engine/shown/motion/timeline.h"
#include "game/ar/session/ar_messages.h"
#include "game/battleview/effects/animation_vfx.h"
#include "game/camera/looks/point_light.h"
#include "game/core/messages/listening.h"

class CapturePoint;
class Player;

// Beside one of the portal's timelines, which moves both values: how far the portal takes which colour.
class PortalColorController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PortalColorController>& type);

    engine::Color TargetColor() const { return m_targetColor; }
    float Weight() const { return m_weight; }

private:
    engine::Color m_targetColor;
    float m_weight = 0;
};

// The gate's portal: it answers each unit that comes through, and flares when a side has claimed it.
class PortalRuneVisualManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PortalRuneVisualManager>& type);

    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void OnCaptureProgress(int playerIdx, CapturePoint* point);
    void OnOwnershipChange(Player* owner);
    void DisablePointLights();

    std::vector<engine::Ref<engine::MeshRenderer>> m_colorThemedMeshRenderers;
    engine::Color m_neutralPortalColor;
    engine::Ref<engine::TimelinePlayer> m_portalTimelineForFriendlyRuneActivation;
    engine::Ref<engine::TimelinePlayer> m_portalTimelineForFriendlyFullActivation;
    engine::Ref<engine::TimelinePlayer> m_portalTimelineForEnemyRuneActivation;
    engine::Ref<engine::TimelinePlayer> m_portalTimelineForEnemyFullActivation;
    engine::Ref<AnimationVFX> m_fullActivationSharedAnimationVFX;
    std::vector<engine::Ref<QM::PointLight>> m_pointLightsToDisable;  // in augmented reality

    std::optional<engine::Color> m_colorThemedMeshColor;  // as last written
    engine::Event<bool>::Token m_arModeListener{};
    QM::Listening m_listening;
};

// Plays the clip beside it as the battle begins; for a learner, only when the tutorial says so.
class PlayGateOpeningAnimationOnEvent : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayGateOpeningAnimationOnEvent>& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Open();
    void OnTutorialEvent(const std::string& id);

    std::string m_messageId;
    bool m_opensWithGameplay = false;
    QM::Listening m_listening;
};

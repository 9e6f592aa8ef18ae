/*
 * Declares a panel for one player's health and connection, and a pooled label for one targeting
 * score. Each is given its subject by Init and then refreshes itself in OnUpdate. The values kept
 * between frames serve effects that fade over time.
 */
#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/shown/models/particle_system.h"
#include "game/core/pools/pool.h"
#include "game/match/players/player.h"
#include "game/sim/entities/entity_handle.h"

// A player's name, health and connection, for developers.
class HUDPlayer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDPlayer>& type);

    void Init(Player* p);  // none: it hides

    void OnUpdate() override;

private:
    void ShowHealth(float health);
    void ShowConnection();

    engine::Ref<engine::TextLabel> m_playerNameLabel;
    engine::Ref<engine::TextLabel> m_clanNameLabel;
    engine::Ref<engine::TextLabel> m_pingLabel;
    engine::Ref<engine::TextLabel> m_jitterLabel;
    engine::Ref<engine::TextLabel> m_neutralUnitsLabel;
    engine::Ref<engine::Image> m_lockstepBufferBar;
    engine::Ref<engine::Image> m_healthBar;
    engine::Ref<engine::Image> m_healthBarBG;
    engine::Ref<engine::Image> m_healthBarLossSegment;
    engine::Ref<engine::ParticleSystem> m_healthBarParticles;

    engine::Ref<Player> m_player;
    // The stall count seen last frame. Only a difference matters, since each one restarts the
    // flash.
    int m_numStalls = 0;
    // Runs from 1 right after a stall down to 0, and mixes red into the buffer bar.
    float m_stallFlash = 0;
    float m_lastHealth = 1;
    float m_delayedHealth = 1;  // what was lost a moment ago is still seen
    // Seconds until the loss segment may shrink. It goes on falling below 0, which simply means
    // that no hold is active.
    float m_delayedHealthTimer = 0;
};

// What a unit's targeting thinks of one possible target, written over that target.
class HUDDebugTargettingInfo : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<HUDDebugTargettingInfo>& type);

    // The defaults describe an ordinary targetable unit with a score of 0, which the label shows
    // as a grey X.
    struct TargetScore {
        EntityHandle entity;
        bool isSelf = false;
        bool isNonAggroTarget = false;
        bool isTargetable = true;
        bool attacksThisUnit = false;
        bool isBest = false;
        float score = 0;
        float distanceRatio = 0;
        float subTypeMultiplier = 1;
    };

    void Init(const TargetScore& targetScore, engine::RectTransform& parentT, engine::Vec2 offset);
    // Replaces the whole record, entity included, while parent and offset stay. A new score
    // therefore needs no further Init.
    void UpdateTargetScoreData(const TargetScore& targetScore) { m_targetScore = targetScore; }

    void OnUpdate() override;

private:
    std::pair<std::string, engine::Color> Verdict() const;

    engine::Ref<engine::TextLabel> m_Label;

    TargetScore m_targetScore;
    engine::Ref<engine::RectTransform> m_parentRectT;
    engine::Vec2 m_offset;
};

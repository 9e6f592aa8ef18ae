#pragma once

#include <optional>

#include "engine/shown/motion/animator.h"
#include "game/core/messages/listening.h"
#include "game/meta/chests/opening/chest_messages.h"

// A comet's model while it is opened. It tells its animator what the player does: "Tap" before each reward, "Explode"
// before the last, "Skip" when the opening is cut short, and "Aside" for as long as a reward shows.
class Comet3D : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Comet3D>& type);

    void OnCreated() override;

private:
    void OnGachaSequenceIntroSkipped();
    void OnGachaSequenceTapComet();
    void OnGachaSequenceCometExplode();
    void OnGachaSequenceStep(GachaRewardStepType rewardType, std::optional<CurrencyType> currencyType);

    engine::Ref<engine::Animator> m_animator;  // may be none
    bool m_introSkipped = false;
    QM::Listening m_listening, m_listeningForSkip;
};

// Turns towards something, and back: one smooth step a call.
class CometExtractor : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometExtractor>& type);

    void LookAt(engine::Transform* target);
    void ReturnToStartRotation();

    void OnStarted() override;

private:
    void TurnTowards(engine::Quat rotation, float speed);

    float m_lerpToTargetSpeed = 3.5f;
    float m_lerpToStartingSpeed = 1;
    engine::Quat m_startingRotation;
};

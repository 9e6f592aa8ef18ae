#pragma once

#include <string>

#include "engine/shown/motion/state_behaviour.h"

class AttackOverTimeComponent;
class UnitBase;

// Sets back the switch that led into its state: at once, or as the clip ends. "Attack" stays on for a unit whose one
// clip shows several attacks.
class AnimatorTurnOffParameter : public engine::StateBehaviour {
public:
    static void Describe(engine::TypeBuilder<AnimatorTurnOffParameter>& type);

    void OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int layer) override;
    void OnStateUpdate(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

private:
    const AttackOverTimeComponent* ExceptedAttack() const;

    std::string m_parameter;
    bool m_exceptionForAnimOverlappingAttack = true;
    bool m_turnOffAtEnd = false;

    engine::Ref<UnitBase> m_unit;
};

// Its layer has this weight in its state, and comes to it during the transition.
class BlendAnimLayerWeight : public engine::StateBehaviour {
public:
    static void Describe(engine::TypeBuilder<BlendAnimLayerWeight>& type);

    void OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int layer) override;
    void OnStateUpdate(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

private:
    float m_weight = 1;
    float m_srcWeight = 1;
};

// So that a crowd doesn't move as one: a state whose offset parameter is "CycleOffset" begins anywhere in its clip.
class RandomizeAnimCycleOffset : public engine::StateBehaviour {
public:
    static void Describe(engine::TypeBuilder<RandomizeAnimCycleOffset>& type);

    void OnStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int layer) override;
};

struct AnimatorOverrideMultiplierValues {
    static void Describe(engine::TypeBuilder<AnimatorOverrideMultiplierValues>& type);

    float LocomotionMultiplier = 1;
    float AttackMultiplier = 1;
    float DeathMultiplier = 1;
    float IdleMultiplier = 1;
    float HeroAbilityMultiplier = 1;
};

#pragma once

#include <string_view>

#include "engine/objects/component.h"
#include "game/core/data/data_object.h"
#include "game/sim/entities/entity_component.h"
#include "game/units/animation/unit_animation_meta_data.h"

class GeneralUnit;
class HeroUnit;

// What a hero's ability does, from its start to its end. The hero's behaviour tree drives it; the kinds override what
// they need. Numbers come from the hero's stats.
class HeroAbilityComponentBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityComponentBase>& type);

    // Flags, for whoever wants to know what the ability does to its hero.
    enum class AbilityCategories : std::int32_t { None = 0, MovesSelf = 1, TEMPCATEGORY = 2 };

    virtual void Init(HeroUnit& hero);                 // at each use
    virtual void PassiveInit() {}                      // once a life
    virtual void PreInit(GeneralUnit& /*general*/) {}  // for generals, once a life, after the general is ready
    virtual bool LockstepSimulate(Fixed /*timeStep*/) { return m_completed; }         // true: it has finished
    virtual bool LockstepPassiveSimulate(Fixed /*timeStep*/) { return m_completed; }  // each frame, used or not
    virtual bool TriggerAbilityImpactAnim() { return false; }  // true: go on with the impact animation
    virtual void OnCompleted() {}
    virtual void OnImpactEvent() {}
    virtual void OnTriggerEvent(std::string_view id);  // overrides call this one first
    virtual Fixed GetAnimSpeedScale() const { return Fixed::One; }

    bool HasAbilityEffectStarted() const { return m_abilityEffectStarted; }  // from then on, freezing doesn't pause it
    AbilityCategories GetAbilityCategories() const { return m_abilityCategories; }
    Fixed GetSpeedModifier() const { return m_stateSpeedModifier; }
    bool PersistsAfterDeath() const { return m_persistsAfterDeath; }
    bool FaceTarget() const { return m_faceTarget; }
    bool HudTargetIsOwner() const { return m_hudTargetIsOwner; }

protected:
    void FlagAbilityEffectStarted() { m_abilityEffectStarted = true; }

    HeroUnit* m_hero = nullptr;
    QM::QMDataObjectPtr m_abilityDef;
    Fixed m_stateSpeedModifier = Fixed::One;
    bool m_completed = false;

private:
    bool m_faceTarget = false;
    bool m_persistsAfterDeath = false;
    AbilityCategories m_abilityCategories = AbilityCategories::None;
    bool m_hudTargetIsOwner = false;
    bool m_abilityEffectStarted = false;
};
const engine::EnumTable& EnumTableOf(HeroAbilityComponentBase::AbilityCategories);

// What a hero does without being asked, on events of its animations.
class HeroPassiveAbilityComponentBase : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<HeroPassiveAbilityComponentBase>& type);
    // Raises an error on a unit that is no hero.
    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) override;
    virtual void OnImpactEvent() {}  // of its idle animation
    virtual void OnTimelineTriggerEvent(const AnimationEventTimeLineData& /*event*/) {}

protected:
    HeroUnit* m_hero = nullptr;
};

// Heals those around it (HealPassiveComponent). On a hero it is stepped twice a frame, and its numbers count on that.
class HealPassiveBase : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<HealPassiveBase>& type);
};

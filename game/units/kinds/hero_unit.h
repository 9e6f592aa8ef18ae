#pragma once

#include "game/sim/commands/action.h"
#include "game/units/kinds/unit_base.h"

class HealPassiveBase;
class HeroAbilityComponentBase;
class HeroPassiveAbilityComponentBase;

namespace Messages {
inline constexpr QM::Message<const UnitDefinition*> OnAbilityStart{"OnAbilityStart"};
}

// A unit with an ability of its own, which its player triggers by a card once the hero stands on the arena. This class
// keeps what state the ability is in; the ability component does the rest.
class HeroUnit : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<HeroUnit>& type);

    // One use of the ability: ready until its card is played, expired when it has finished.
    class HeroAbility {
    public:
        enum class AbilityState { Ready, Triggered, Expired };

        HeroAbility(HeroUnit& hero, QM::QMDataObjectPtr definition, LockstepResourceBar* resourceBar);

        void TriggerAbility(const LockstepActionParams& params);
        void OnHeroAbilityStart() { m_heroAbilityInProgress = true; }
        void OnAbilityExecutionFinished();

        AbilityState GetState() const { return m_abilityState; }
        bool IsHeroAbilityTriggered() const { return m_abilityState == AbilityState::Triggered; }
        bool IsAbilityInProgress() const { return m_heroAbilityInProgress; }
        const LockstepActionParams& GetParms() const { return m_actionParms; }
        const QM::QMDataObjectPtr& GetAbilityDef() const { return m_heroAbilityDef; }
        LockstepAction_TriggerHeroAbility* HeroAbilityLockstepAction() const { return m_triggerAbilityAction; }

    private:
        QM::QMDataObjectPtr m_heroAbilityDef;
        LockstepAction_TriggerHeroAbility* m_triggerAbilityAction;  // none where the hero has no card for it
        AbilityState m_abilityState = AbilityState::Ready;
        LockstepActionParams m_actionParms;
        bool m_heroAbilityInProgress = false;
    };

    void PreInit() override;
    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;
    void ApplyUnitDefinition(const UnitDefinition* definition) override;
    void OnTimelineTriggerEvent(const AnimationEventTimeLineData& event) override;
    void Freeze(FreezeStyle style) override;
    HeroUnit* AsHero() override { return this; }

    // --- The ability
    void InitHeroAbility(QM::QMDataObjectPtr heroAbilityDef) override;     // readies it
    void TriggerHeroAbility(const LockstepActionParams& params) override;  // its card was played
    virtual int OnHeroAbilityStart(Fixed animSpeedScale);                  // the animation's variant, -1 without one
    virtual void OnHeroAbilityImpact();
    virtual void OnAbilityExecutionFinished();
    bool IsHeroAbilityTriggered() const { return m_heroAbility && m_heroAbility->IsHeroAbilityTriggered(); }
    bool IsHeroAbilityInProgress() const { return m_heroAbility && m_heroAbility->IsAbilityInProgress(); }
    const LockstepActionParams& GetAbilityParams() const { return m_heroAbility->GetParms(); }
    virtual Fixed GetAbilityDuration() const;  // seconds
    virtual Fixed GetHeroAbilitySpeedModifier() const { return m_heroAbilityServerSpeedModifier; }
    const HeroAbility* GetHeroAbility() const { return m_heroAbility ? &*m_heroAbility : nullptr; }

    // --- For abilities
    LockstepEntity* SpawnUnit(const std::string& unitId);  // where the hero stands; none when it was not prepared
    void SpawnVFX(const engine::SceneObject& effect);      // where the hero was spawned

    HeroAbilityComponentBase* GetHeroAbilityComp() const { return m_heroAbilityComp; }
    HeroPassiveAbilityComponentBase* GetHeroPassiveComp() const { return m_heroPassiveAbilityComp; }
    HealPassiveBase* GetHealPassiveComp() const { return m_healComponent; }
    LockstepAction_TriggerHeroAbility* GetHeroAbilityAction() const;

protected:
    void FindUnitComponents() override;
    void UpdateState_Alive(Fixed timeStep) override;

private:
    int SelectHeroAbilityAnimationVariant();

    HeroAbilityComponentBase* m_heroAbilityComp = nullptr;
    HeroPassiveAbilityComponentBase* m_heroPassiveAbilityComp = nullptr;
    HealPassiveBase* m_healComponent = nullptr;
    std::optional<HeroAbility> m_heroAbility;
    FixedVec3 m_spawnPos;
    Fixed m_heroAbilityServerSpeedModifier = Fixed::One;
};

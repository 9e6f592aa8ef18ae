#pragma once

#include "engine/fixed/fixed_animation_curve.h"
#include "game/abilities/general/base.h"
#include "game/sim/entities/entity_manager.h"

// Sends out two growing rings when the animation says so: one hurts enemies and throws them, the less the farther out;
// the other strengthens friends, but for generals and towers. Each reaches everybody at most once a use.
class GeneralAbilityComp_Brugnar : public GeneralAbilityComp_Base {
public:
    static void Describe(engine::TypeBuilder<GeneralAbilityComp_Brugnar>& type);

    void Init(HeroUnit& general) override;
    bool LockstepSimulate(Fixed timeStep) override;
    void OnTriggerEvent(std::string_view id) override;
    const FixedAnimationCurve& DamageCurve() const { return m_damageCurve; }

protected:
    void UpdateAbilityReadyPrevis() override;  // in time with the ability's button

private:
    struct Ring {
        bool isExpanding = false;  // a ring that a use leaves unfinished goes on in the next
        Fixed timer;               // seconds
        std::vector<EntityHandle> reached;
    };

    void StartRing(Ring& ring, Fixed& expandDuration) const;
    std::vector<LockstepEntity*> ExpandRing(Ring& ring, Fixed expandDuration, Fixed timeStep,
                                            const EntityFilterFunction& filter) const;
    bool FilterForNonDamagedEnemyUnits(const LockstepEntity& entity) const;
    bool FilterForNonBuffedFriendlyUnit(const LockstepEntity& entity) const;
    void DealDamageToNonDamagedUnits(const std::vector<LockstepEntity*>& enemies);
    void BuffFriendlyUnits(const std::vector<LockstepEntity*>& friends);

    static constexpr Fixed c_ringWidth = Fixed::CreateFromInt(16);
    static constexpr Fixed c_smallestRadius = Fixed::CreateFromInt(7);

    Fixed m_aoeRangeMax;
    bool m_hitFlyingUnits = true;
    Fixed m_damageAOEExpandDuration;  // seconds; shortened for good by a use that has less time left
    Fixed m_buffAOEExpandDuration;
    FixedAnimationCurve m_damageCurve;  // by the distance as a part of the range
    std::string m_damageVFXID;

    Ring m_damageRing;
    Ring m_buffRing;
    Fixed m_dmgToDealToEnemyInAOE;
    Fixed m_buffDuration;  // seconds
};

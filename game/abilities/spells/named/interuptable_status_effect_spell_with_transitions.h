#pragma once

#include <optional>
#include <vector>

#include "game/abilities/spells/with_transitions.h"
#include "game/units/attacks/tick_manager.h"
#include "game/units/health/status_effects.h"

class TargetZone;

// Holds one unit with a status effect, rooted unless content says otherwise, and goes where it goes. It lets go when
// that unit dies or its hero breaks free by an ability that moves it.
class InteruptableStatusEffect_SpellWithTransitions : public SpellWithTransitions {
public:
    static void Describe(engine::TypeBuilder<InteruptableStatusEffect_SpellWithTransitions>& type);

    // How big the spell looks on whom: the first that is not too big for the unit.
    struct ScalingData {
        static void Describe(engine::TypeBuilder<ScalingData>& type);

        Fixed MinUnitSize;
        Fixed MinMass;
        engine::Vec3 ScaleOfSceneObject;
    };

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void LockstepSimulate(Fixed timeStep) override;

    void AssignTarget(UnitBase* target);  // whoever spawned the spell names it, unless it looks for one itself
    void StopAbilityEarly();              // lets go; the spell runs on to its end

protected:
    void State_TransitionIn() override;
    void State_Active() override;
    void OnSpellStateChange_TransitionOut() override;

private:
    UnitBase* FindNearestTarget();
    void StartMultiApply();
    void ScaleWithTarget(const UnitBase& target);
    void CheckForInterruption();
    void ReleaseTarget();

    // --- Content
    bool m_moveWithTarget = true;
    StatusEffectType m_statusEffectToApply = StatusEffectType::Rooted;
    bool m_useMultiApplyStatusEffect = true;
    StatusEffectType m_statusEffectToMultiApply = StatusEffectType::Poison;  // kept fresh while the spell holds
    bool m_assignTargetAutomatically = false;
    engine::Ref<TargetZone> m_targetZoneForAutoAssign;
    bool m_scaleWithTarget = false;
    std::vector<engine::Ref<engine::Transform>> m_objectsToScale;
    std::vector<ScalingData> m_scaleData;

    // --- This cast
    EntityHandle m_targetUnit;
    bool m_spellInterrupted = false;
    std::optional<TickManager::TickInstance> m_tickInstance;
};

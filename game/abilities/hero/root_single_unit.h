/*
 * Declares a hero ability that chooses one unit at its start and acts on it at the impact, and
 * that answers the targeting questions for its card.
 */
#pragma once

#include "game/abilities/hero/single_target.h"

class TargetingComponent;

// Puts a spell that holds its victim on the unit nearest to the target point.
class HeroAbilityCompRootSingleUnit : public HeroAbilityComponentBase, public IHeroAbilityCompTargetSingleUnitBase {
public:
    static void Describe(engine::TypeBuilder<HeroAbilityCompRootSingleUnit>& type);

    void Init(HeroUnit& hero) override;
    void OnImpactEvent() override;

    bool FilterUnitTargetable(LockstepEntity& ent) const override;
    EntityFactionSet GetTargetFactionSet() const override;
    UnitSubTypes GetTargetSubTypes() const override;
    // The filter doesn't look at this flag, so a caller that goes by the filter has to ask for it
    // as well.
    bool ExcludeOwnerHeroFromTargeting() const { return m_excludeThisHeroFromAbilityTargetting; }

private:
    engine::Ref<TargetingComponent> m_targetingComponent;
    bool m_targetGenerals = true;
    bool m_targetTowers = true;
    bool m_excludeThisHeroFromAbilityTargetting = true;

    EntityHandle m_targetUnit;
};

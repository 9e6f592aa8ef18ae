#pragma once

#include "game/abilities/spell_effect.h"

class SpellAOEWithTransitions;

// Strikes everybody whom it finds in the zone, each once a cast.
class SpellEffect_Blast : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Blast>& type);

    void ResetSpell() override { m_alreadyHitEnts.clear(); }
    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect() override;
    // Those found in this frame for the first time, also when there are none. They count as struck already.
    virtual void ApplyBlast(const std::vector<LockstepEntity*>& victims);

    std::vector<EntityHandle> m_alreadyHitEnts;  // in this cast
    KnockbackStrength m_knockbackStrength = KnockbackStrength::High;

private:
    bool MayActNow() const;
    FixedVec3 KnockbackVector() const;
    void ShowImpactOn(const LockstepEntity& victim) const;

    UnitStatType m_damageStatSource = UnitStatType::None;
    KnockbackVectorType m_knockbackDirectionType = KnockbackVectorType::Source;
    HitFXStyle m_alternateDamageHitFXStyle = HitFXStyle::Normal;
    bool m_limitToSpellTransitionIn = false;
    bool m_limitToSpellActive = false;
    engine::Ref<engine::SceneObject> m_impactTemplate;

    engine::Ref<SpellAOEWithTransitions> m_spell;  // none for spells without phases
    Fixed m_alternateDamageAmount;                 // 0: by the attack component
};

// Its caster regains health for each one struck.
class SpellEffect_Lifedrain : public SpellEffect_Blast {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Lifedrain>& type);

protected:
    void InitEffect() override;
    void ApplyBlast(const std::vector<LockstepEntity*>& victims) override;

private:
    Fixed m_lifedrainAmount;  // for each victim
};

#pragma once

#include "game/abilities/effects/spell_effect.h"
#include "game/units/attacks/attack_info.h"

class SpellAOEWithTransitions;

// Strikes everybody whom it finds in the zone, each once a cast.
class SpellEffect_Blast : public SpellEffect {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Blast>& type);

    void ResetSpell() override { m_alreadyHitEnts.clear(); }
    void LockstepSimulate(Fixed timeStep) override;

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    // Those whom this frame found for the first time, maybe nobody. They count as struck already.
    virtual void ApplyBlast(const std::vector<LockstepEntity*>& victims);

    KnockbackStrength m_knockbackStrength = KnockbackStrength::High;
    std::vector<EntityHandle> m_alreadyHitEnts;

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

    SpellAOEWithTransitions* m_spell = nullptr;  // none for spells without phases
    Fixed m_alternateDamageAmount;               // 0: by the attack component
};

// Its caster regains health for each one struck.
class SpellEffect_Lifedrain : public SpellEffect_Blast {
public:
    static void Describe(engine::TypeBuilder<SpellEffect_Lifedrain>& type);

protected:
    void InitEffect(LockstepEntity& entity, const UnitDefinition* unitDef) override;
    void ApplyBlast(const std::vector<LockstepEntity*>& victims) override;

private:
    Fixed m_lifedrainAmount;  // for each victim
};

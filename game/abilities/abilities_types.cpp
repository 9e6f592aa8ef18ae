#include "game/abilities/abilities_types.h"

#include "game/abilities/spell_effect.h"
#include "game/abilities/spell_effect_apply_status_effect.h"
#include "game/abilities/spell_effect_blast.h"
#include "game/abilities/spell_effect_confuse.h"
#include "game/abilities/spell_effect_damage_over_time.h"
#include "game/abilities/spell_effect_freeze_effect.h"
#include "game/abilities/spell_effect_jade_vinecloud.h"
#include "game/abilities/spell_effect_multi_blast.h"
#include "game/abilities/spell_effect_pitlaunchers.h"
#include "game/abilities/spell_effect_rings_of_torment.h"
#include "game/abilities/spell_effect_slow_down.h"
#include "game/abilities/status_effect_apply_aoe.h"
#include "game/abilities/status_effect_apply_on_target.h"
#include "game/abilities/status_effect_manager.h"
#include "game/core/reflection_helper.h"

void RegisterAbilitiesTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<SpellEffect>();
    TypeRegistry::Add<SpellEffect_ApplyStatusEffect>();
    TypeRegistry::Add<SpellEffect_Blast>();
    TypeRegistry::Add<SpellEffect_Confuse>();
    TypeRegistry::Add<SpellEffect_DamageOverTime>();
    TypeRegistry::Add<SpellEffect_Freeze_Effect>();
    TypeRegistry::Add<SpellEffect_JadeVinecloud>();
    TypeRegistry::Add<SpellEffect_Lifedrain>();
    TypeRegistry::Add<SpellEffect_LifedrainOverTime>();
    TypeRegistry::Add<SpellEffect_MultiBlast>();
    TypeRegistry::Add<SpellEffect_Pitlaunchers>();
    TypeRegistry::Add<SpellEffect_RingsOfTorment>();
    TypeRegistry::Add<SpellEffect_SlowDown>();
    TypeRegistry::Add<SpellEffect_StatusEffect>();
    TypeRegistry::Add<SpellEffect_Wanderer>();
    TypeRegistry::Add<StatusEffectApply_AOE>();
    TypeRegistry::Add<StatusEffectApply_OnTarget>();

    UnitStatusEffects::SetCreator([](UnitBase& unit, LockstepAttackable* attackable, AttackComponentBase* attack,
                                     MoveComponentBase* move) -> std::unique_ptr<UnitStatusEffects> {
        return std::make_unique<StatusEffectManager>(StatusEffectVictim{unit, attackable, attack, move});
    });
}

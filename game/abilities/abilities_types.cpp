#include "game/abilities/abilities_types.h"

#include "game/abilities/spell_effect.h"
#include "game/abilities/status_effect_apply_aoe.h"
#include "game/abilities/status_effect_apply_on_target.h"
#include "game/abilities/status_effect_manager.h"
#include "game/core/reflection_helper.h"

void RegisterAbilitiesTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<SpellEffect>();
    TypeRegistry::Add<StatusEffectApply_AOE>();
    TypeRegistry::Add<StatusEffectApply_OnTarget>();

    UnitStatusEffects::SetCreator([](UnitBase& unit, LockstepAttackable* attackable, AttackComponentBase* attack,
                                     MoveComponentBase* move) -> std::unique_ptr<UnitStatusEffects> {
        return std::make_unique<StatusEffectManager>(StatusEffectVictim{unit, attackable, attack, move});
    });
}

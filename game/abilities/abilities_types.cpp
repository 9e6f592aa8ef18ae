#include "game/abilities/abilities_types.h"

#include "game/abilities/status_effect_apply_aoe.h"
#include "game/abilities/status_effect_apply_on_target.h"
#include "game/core/reflection_helper.h"

void RegisterAbilitiesTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<StatusEffectApply_AOE>();
    TypeRegistry::Add<StatusEffectApply_OnTarget>();
}

#include "game/abilities/abilities_types.h"

#include "game/abilities/bat_swarm_spell_aoe_with_transitions.h"
#include "game/abilities/damage_spell_progressive_rectangle.h"
#include "game/abilities/harvest_of_spirits_view.h"
#include "game/abilities/interuptable_status_effect_spell_with_transitions.h"
#include "game/abilities/life_drain_beam.h"
#include "game/abilities/multi_part_vfx.h"
#include "game/abilities/oozrik_trail_spell_aoe_with_transitions.h"
#include "game/abilities/spell_aoe.h"
#include "game/abilities/spell_aoe_with_repeatable_transitions.h"
#include "game/abilities/spell_aoe_with_transitions_with_thrown_entity.h"
#include "game/abilities/spell_effect.h"
#include "game/abilities/status_effect_apply_aoe.h"
#include "game/abilities/status_effect_apply_on_target.h"
#include "game/abilities/status_effect_manager.h"
#include "game/abilities/target_zone_box_travelling_rectangle.h"
#include "game/abilities/target_zone_circle.h"
#include "game/abilities/target_zone_frontal_cone.h"
#include "game/abilities/trundlebeast_stomp.h"
#include "game/abilities/wall_of_fire_spell.h"
#include "game/core/reflection_helper.h"

void RegisterAbilitiesTypes() {
    using engine::TypeRegistry;
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<BatSwarm_SpellAOEWithTransitions>();
    TypeRegistry::Add<Damage_SpellProgressiveRectangle>();
    TypeRegistry::Add<HarvestOfSpirits_View>();
    TypeRegistry::Add<InteruptableStatusEffect_SpellWithTransitions>();
    TypeRegistry::Add<LifeDrainBeam>();
    TypeRegistry::Add<MultiPartVFX>();
    TypeRegistry::Add<OozrikTrail_SpellAOEWithTransitions>();
    TypeRegistry::Add<SpellAOE>();
    TypeRegistry::Add<SpellAOEWithRepeatableTransitions>();
    TypeRegistry::Add<SpellAOEWithTransitions>();
    TypeRegistry::Add<SpellAOEWithTransitionsWithThrownEntity>();
    TypeRegistry::Add<SpellBase>();
    TypeRegistry::Add<SpellEffect>();
    TypeRegistry::Add<SpellProgressiveRectangleBase>();
    TypeRegistry::Add<SpellWithTransitions>();
    TypeRegistry::Add<StatusEffectApply_AOE>();
    TypeRegistry::Add<StatusEffectApply_OnTarget>();
    TypeRegistry::Add<TargetZone>();
    TypeRegistry::Add<TargetZone_Box>();
    TypeRegistry::Add<TargetZone_Box_TravellingRectangle>();
    TypeRegistry::Add<TargetZone_Circle>();
    TypeRegistry::Add<TargetZone_FrontalCone>();
    TypeRegistry::Add<TrundlebeastStomp>();
    TypeRegistry::Add<WallOfFireSpell>();

    UnitStatusEffects::SetCreator([](UnitBase& unit, LockstepAttackable* attackable, AttackComponentBase* attack,
                                     MoveComponentBase* move) -> std::unique_ptr<UnitStatusEffects> {
        return std::make_unique<StatusEffectManager>(StatusEffectVictim{unit, attackable, attack, move});
    });
}

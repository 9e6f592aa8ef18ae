/*
 * Pays an amount of resource into the player's deck entity each time a timer passes its period.
 * Init reads amount and period from the unit's stats, LockstepSimulate gathers time, and Generate
 * pays and then presents the gain. The timer stands still, without being reset, while the unit is
 * dead or after the match has ended.
 */
#include "game/abilities/passives/resource_generation_passive_component.h"

#include "engine/fixed/lock_step_entity_hash.h"
#include "engine/objects/transform.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/host/match_player.h"
#include "game/units/kinds/unit_base.h"

void ResourceGenerationPassiveComponent::Describe(engine::TypeBuilder<ResourceGenerationPassiveComponent>& type) {
    type.Class<ComponentBase>("ResourceGenerationPassiveComponent");
    ENGINE_FIELDS(m_vfxAnimationOnGeneration, m_audioOnResourceGeneration);
}

void ResourceGenerationPassiveComponent::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef,
                                              FixedVec3 target, LockstepEntityManager* entityMgr, MatchPlayer* player,
                                              Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    m_resourceGainAmount = entity->GetStatValueAsFixed(UnitStatType::AbilityUnitCount, Fixed());
    m_generationRate = entity->GetStatValueAsFixed(UnitStatType::AbilityChargeTime, Fixed());
    m_generationTimer = Fixed::Zero;
}

void ResourceGenerationPassiveComponent::LockstepSimulate(Fixed timeStep) {
    // A period of zero or less turns generation off and also protects the modulo below from
    // dividing by zero.
    if (m_generationRate <= Fixed::Zero || m_unit->IsDead() || LockstepManager::MatchHasEnded()) return;
    m_generationTimer = m_generationTimer + timeStep;
    if (m_generationTimer <= m_generationRate) return;
    // Keeps the remainder so no time is lost: with a period of 2, a timer of 2.1 goes on from 0.1.
    // A step spanning several periods still pays once, as 5 becomes 1.
    m_generationTimer = m_generationTimer % m_generationRate;
    Generate();
}

void ResourceGenerationPassiveComponent::Generate() {
    LockstepEntity* const deck = m_player ? m_player->DeckEntity() : nullptr;
    // Without a deck there is no payment and no animation, but the sound still plays.
    if (deck) deck->ResourceBar()->AddResources(m_resourceGainAmount);
    Present([&](BattleSound& sound) {
        for (const engine::Ref<engine::ClipPlayer>& animation : m_vfxAnimationOnGeneration) {
            if (deck) animation->Play();
        }
        sound.PlaySound(m_audioOnResourceGeneration, m_entity->Position.Interpolated());
    });
}

void ResourceGenerationPassiveComponent::CalcHashForSyncCheck(LockStepEntityHash& hash) {
    hash.Add(m_generationTimer.IntValue() ^ m_generationRate.RawValue,
             EntitySyncHashID::ComponentPassiveResourceGeneration);
}

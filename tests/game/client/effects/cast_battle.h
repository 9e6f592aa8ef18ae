#pragma once

#include "game/core/pools/pool_manager.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_units.h"
#include "game/units/movement/lockstep_collider.h"
#include "tests/game/client/camera/watched_battle.h"

// A watched battle in which either side gets a card where the test wants it.
class CastBattle : public WatchedBattle {
public:
    explicit CastBattle(const Setup& setup) : WatchedBattle(setup) { RunPastIntro(); }

    // On the near lane, so far ahead of the middle as that side sees it.
    static FixedVec3 Ahead(int side, int z, int x = 11) { return {Fixed(x), Fixed(), Fixed(side == 0 ? z : -z)}; }

    static LockstepEntity& Cast(int side, const std::string& card, FixedVec3 place) {
        LockstepEntity& cast = *Match().GetUnitLoader()->SpawnUnit(card, Match().GetPlayer(side)->Deck(), place,
                                                                   EntitySpawnType::Default, -1, nullptr, nullptr);
        if (cast.GetUnitDefinition()->IsHero()) cast.InitHeroAbility(cast.HeroAbilityDef());
        return cast;
    }
    // One who bears a lot, and neither moves nor strikes back.
    UnitBase& Dummy(int side, FixedVec3 place) {
        UnitBase& dummy = *Cast(side, "uFootman", place).AsUnit();
        RunUntil([&] { return !dummy.IsSpawning(); });
        dummy.Attackable()->m_currentHP = dummy.Attackable()->m_initialHP = Fixed(5000);
        LockstepCollider::Of(dummy)->Immoveable = true;
        dummy.SetBT_IsFrozen(true);
        dummy.SetMovementOverridden(true);
        return dummy;
    }
    static void UseAbility(LockstepEntity& user, FixedVec3 place) {
        user.Actions()->FindAction(NetMessageLockstepCommand::HeroAbilityActionId)->QueueCommand(place);
    }
    static engine::SceneObject& FreeEffects() {
        return QM::PoolManager::Instance()->GetActiveRootTransform(QM::PoolManager::Group::FX)->sceneObject();
    }
};

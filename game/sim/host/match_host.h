#pragma once

#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/core/services/installed.h"
#include "game/sim/entities/entity.h"
#include "game/sim/host/match_player.h"

class ArenaSpawnZone;
class EnvGrid;
class GameReplay;
class GameReplayRecorder;
class SpatialHashGrid;
class StatsData_Container;

// The match around the simulation: its players, its ground, its clock and rules. The match flow hands one in; without
// one there are no players and no arena, the intro is over and nothing is recorded.
class MatchHost : public QM::Installed<MatchHost> {
public:
    virtual ~MatchHost() = default;

    virtual const std::vector<MatchPlayer*>& Players() const;  // in order of creation
    MatchPlayer* LocalPlayer() const;
    MatchPlayer* RemotePlayer() const;
    MatchPlayer* GetPlayerByPeerId(int peerId) const;

    virtual EnvGrid* GetEnvGrid() const { return nullptr; }
    virtual SpatialHashGrid* GetSpatialGrid() const { return nullptr; }
    virtual void SimulateTerritories(Fixed /*timeStep*/) {}

    virtual bool IsFrozen() const { return false; }
    virtual bool HasIntroFinished() const { return true; }
    virtual bool ResourceGainEnabled() const { return true; }
    virtual std::string FinalGameplayStateCode() const { return {}; }

    // --- Gates, groups and generals. An override of 0 or less changes nothing.
    virtual const std::vector<ArenaSpawnZone*>& SpawnZones() const;  // in the arena's order
    virtual int AllocateUnitGroupIdx() { return 0; }                 // a new one each time
    virtual Fixed GeneralHealthOverride(bool /*ofLocalPlayer*/) const { return Fixed(); }
    virtual Fixed GeneralDamagePerHitOverride(bool /*ofLocalPlayer*/) const { return Fixed(); }
    virtual Fixed LocalGeneralAbilityCooldownOverride() const { return Fixed(); }
    virtual Fixed LocalGeneralAbilityDamageOverride() const { return Fixed(); }
    virtual bool GeneralAbilityTimersEnabled() const { return true; }
    virtual bool GeneralAbilityEnabled() const { return true; }

    // --- How this device shows the arena
    virtual bool GameplaySpaceMirrored() const { return false; }
    virtual bool IsBluetoothArMatch() const { return false; }  // two devices around one table
    virtual bool IsArHost() const { return false; }

    virtual GameReplay* GetReplay() const { return nullptr; }
    virtual void EndReplay() {}  // as its recording says: nothing that was simulated has ended it
    virtual GameReplayRecorder* GetReplayRecorder() const { return nullptr; }
};

// Where units come from: prepared templates with their definitions and stats. The unit loader implements it.
class UnitSource : public QM::Installed<UnitSource> {
public:
    virtual ~UnitSource() = default;

    virtual const UnitDefinition* GetUnitDefinition(const std::string& /*unitId*/) const { return nullptr; }
    // None when the unit was not prepared.
    virtual LockstepEntity* SpawnUnit(const std::string& /*unitId*/, LockstepEntity* /*parent*/, FixedVec3 /*pos*/,
                                      EntitySpawnType /*spawnType*/, int /*playerIdx*/,
                                      UnitStatsInfoPtr /*overrideStats*/,
                                      const StatsData_Container* /*parentStatsDataContainer*/) {
        return nullptr;
    }
    virtual StatsData_Container* GetUnitContainer(const std::string& /*unitId*/) const { return nullptr; }
    // The stats of an entity: by its own definition, parent and deck, or those given.
    virtual std::unique_ptr<EntityStats> CreateStats(LockstepEntity& /*entity*/, UnitStatsInfoPtr /*given*/) const {
        return nullptr;
    }
    virtual bool HasUnitInPlayerDeck(int /*peerId*/, const std::string& /*unitId*/) const { return false; }
    // From that player's deck, else at the given level (-1: level 1). Structures follow the match and their player.
    virtual UnitStatsInfoPtr GetStatsForUnit(int /*peerId*/, const std::string& unitId,
                                             int notInDeckLevelOverride) const {
        return std::make_shared<UnitStatsInfo>(
            UnitStatsInfo{unitId, notInDeckLevelOverride == -1 ? 1 : notInDeckLevelOverride});
    }
    virtual int GetMaxLevel(const UnitDefinition& definition) const;  // that its card can reach
    virtual std::string CardSprite(const std::string& /*unitId*/) const { return {}; }
    virtual std::string HeroAbilityCardSprite(const std::string& /*unitId*/) const { return {}; }
};

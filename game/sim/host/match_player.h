#pragma once

#include <string>

#include "game/sim/entities/entity_faction.h"
#include "game/sim/entities/entity_handle.h"

class CardHand;
class GeneralUnit;
class LockstepEntity;

// How far a player's client has come, for pacing and for the server.
struct PlayerLockStepState {
    int m_currentFrame = 0;
    int m_serverFrame = 0;  // the stop frame
    int m_stalls = 0;
};

// A participant of the match, as the simulation knows it. The match flow derives Player from it.
class MatchPlayer {
public:
    virtual ~MatchPlayer() = default;

    int PlayerIdx() const { return m_playerIdx; }  // 0 or 1
    int PeerId() const { return m_peerId; }
    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    EntityFaction Faction() const { return m_faction; }
    EntityFactionSet Factions() const { return m_faction; }
    int PlayDirection() const { return m_playerIdx == 0 ? 1 : -1; }  // with which its units read the flow field
    PlayerLockStepState& LockstepState() { return m_lockstepState; }

    virtual LockstepEntity* DeckEntity() const { return nullptr; }
    virtual CardHand* Hand() const { return nullptr; }
    virtual void SetGeneralUnit(GeneralUnit* /*general*/) {}
    virtual GeneralUnit* GetGeneralUnit() const { return nullptr; }  // alive or dead
    virtual bool IsGeneralAlive() const { return false; }
    virtual bool TriggersGeneralAbilityCameras() const { return false; }  // by a sequence of the battle's input
    virtual void LockHeroAbilityCard(LockstepEntity& /*hero*/, bool /*locked*/) {}  // a locked card is put down
    virtual int Score() const { return 0; }
    virtual int LoadingProgress() const { return 0; }
    virtual void SetLoadingProgress(int /*progress*/) {}
    virtual float AverageCardPlacementLatency() const { return 0; }

    // For the replay's record of who played.
    virtual int RankPoints() const { return 0; }
    virtual int Level() const { return 1; }
    virtual std::string DisplayName() const { return {}; }
    virtual std::string GuildName() const { return {}; }
    virtual std::string GuildEmblem() const { return {}; }

protected:
    int m_playerIdx = 0;
    int m_peerId = 0;
    bool m_isLocalPlayer = false;
    EntityFaction m_faction = EntityFaction::Neutral;
    PlayerLockStepState m_lockstepState;
};

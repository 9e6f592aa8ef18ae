#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/singleton.h"
#include "game/match/match_configuration.h"
#include "game/match/player.h"
#include "game/match/score_tracker.h"
#include "game/match/unit_loader.h"
#include "game/sim/lockstep_manager.h"
#include "game/sim/match_host.h"
#include "game/units/battle_host.h"

class Arena;
class ArenaSelector;
struct ArenaDefinition;
class BulletManager;
class MatchController;
class PlayerInputHandler;
class StatusEffectCollection;
class TerritoryManager;

// Runs one match at a time, from its preparation to its exit, and knows everything in it: the players, the arena, the
// clock, the score, the configuration. Made once, and used again for every match.
class GameManager : public QM::Singleton<GameManager>, public MatchHost, public BattleHost {
public:
    static void Describe(engine::TypeBuilder<GameManager>& type);

    enum class State {
        Idle,
        PrepareGame,
        LoadGame,
        InitGame,
        WaitForReadyToStart,
        Intro,
        Gameplay,
        Finishing,
        Invalidated,
        Results,
    };
    // Why a match is left.
    enum class QuitType {
        None,
        Quit,
        Won,
        Lost,
        Tied,
        ReplayEnded,
        Disconnected,
        Desynced,
        SessionKilled,
        ReloadApplication,
        Processing,
    };
    enum class LoadingProgress {
        Init,
        Started,
        UnitsDone,
        AudioControllerDone,
        MusicDone,
        WaitForAudioDone,
        ArenaDone,
        InitDone,
        GameplayDone,
        UIDone,
        Count,
    };

    // A card that capturing the gate can award.
    struct RiftdoorBonusCard {
        std::string m_unitId;
        int m_level = 1;
    };

    // --- Who and what is in the match
    State GetState() const { return m_state; }
    Player* GetPlayer(int idx) const;
    const std::vector<Player*>& GetPlayers() const { return m_players; }
    Player* GetLocalPlayer() const { return m_localPlayer; }
    Player* GetRemotePlayer() const { return m_remotePlayer; }
    MatchController* GetMatchController() const { return m_matchController; }
    Arena* GetArena() const { return m_arena; }
    TerritoryManager* GetTerritoryManager() const;  // of the arena; none without one
    UnitLoader* GetUnitLoader() const { return m_unitLoader.get(); }
    const std::string& GetArenaLayoutId() const { return m_arenaLayoutId; }
    const std::string& GetArenaEnvironmentId() const { return m_arenaEnvironmentId; }
    const std::string& GetArenaEnvironmentGroupId() const { return m_arenaEnvironmentGroupId; }
    const MatchConfiguration& MatchConfig() const { return m_matchConfig; }
    void SetMatchConfig(MatchConfiguration config) { m_matchConfig = std::move(config); }
    TeamColors* GetTeamColours(EntityFaction faction) const;
    int GetCurrentLeaderIdx() const;  // in victory points; -1: nobody
    void SetScoreForFaction(EntityFaction faction, int score);
    bool IsReplayMode() const;
    int MatchTier() const { return m_matchTier; }
    // None in the tutorial's; raises an error for a tier without an arena.
    const ArenaDefinition* GetArenaDefinitionForCurrentMatch() const;
    void InitGame(Arena& arena);  // by the arena, once its scene has started
    const std::vector<RiftdoorBonusCard>& RiftdoorBonusCards() const { return m_riftdoorBonusCards; }

private:
    State m_state = State::Idle;
    std::vector<Player*> m_players;  // index 0 first
    Player* m_localPlayer = nullptr;
    Player* m_remotePlayer = nullptr;
    MatchController* m_matchController = nullptr;
    Arena* m_arena = nullptr;
    std::unique_ptr<UnitLoader> m_unitLoader;
    std::unique_ptr<ScoreTracker> m_scoreTracker;
    int m_matchTier = 0;
    std::string m_arenaLayoutId;
    std::string m_arenaEnvironmentId;
    std::string m_arenaEnvironmentGroupId;
    MatchConfiguration m_matchConfig;
    std::vector<RiftdoorBonusCard> m_riftdoorBonusCards;
};
const engine::EnumTable& EnumTableOf(GameManager::State);
const engine::EnumTable& EnumTableOf(GameManager::QuitType);

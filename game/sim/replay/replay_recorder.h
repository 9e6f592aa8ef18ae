#pragma once

#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/online/requests/base_request.h"
#include "game/player/catalogue/deck_data.h"

class MatchPlayer;
class NetMessageLockstepCommand;

// What a replay tells of its match besides the commands.
struct ReplaySettings {
    int matchTier = 1;  // -1: the training level
    int matchType = 0;  // -1 invalid, 0 unranked, 1 ranked, 2 event
    QM::QMDataObjectPtr riftdoorUnits;
    std::string arenaEnvOverride;
    int structureLevelOverride = -1;
    bool isFtueMatch = false;
    std::string botAIArchetype;
    int botDifficultyIndex = 0;
};

struct ReplayParticipant {
    MatchPlayer* player = nullptr;
    const DeckData* deck = nullptr;
};

class Replay_PostClientReplayRequest : public BaseRequest {
public:
    Replay_PostClientReplayRequest(QM::QMDataObjectPtr replayData, const std::string& finalState);
};

// Writes down an offline match while it runs: settings, decks, seed, every command, and a hash now and then to prove
// that playback stays on track. Posted once, when the match ends.
class GameReplayRecorder {
public:
    GameReplayRecorder(const ReplaySettings& settings, std::vector<ReplayParticipant> participants);

    void RecordLockstepCommand(const NetMessageLockstepCommand& command);
    void RecordLockstepSyncCheck(int simFrame, std::int32_t frameHash);
    void Finalise(int winnerPeerId);  // -1: a draw

    const QM::QMDataObjectPtr& Document() const { return m_replay; }

private:
    void WriteGameSettings();
    void WritePlayer(const ReplayParticipant& participant);
    std::string MatchId();
    static QM::QMDataObjectPtr SerialiseUnitStatsInfo(const UnitStatsInfo& unit);

    ReplaySettings m_settings;
    std::vector<ReplayParticipant> m_participants;
    QM::QMDataObjectPtr m_replay = std::make_shared<QM::QMDataObject>();
    QM::QMDataObjectPtr m_gameSettings = std::make_shared<QM::QMDataObject>();
    QM::QMDataObjectPtr m_playerData = std::make_shared<QM::QMDataObject>();
    QM::DataListPtr m_players = std::make_shared<QM::DataList>();
    QM::DataListPtr m_commands = std::make_shared<QM::DataList>();
    QM::DataListPtr m_syncChecks = std::make_shared<QM::DataList>();
    std::vector<QM::QMDataObjectPtr> m_playerDataPlayers;
};

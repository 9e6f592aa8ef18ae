#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/core/services/installed.h"
#include "game/online/requests/base_request.h"
#include "game/player/catalogue/deck_data.h"
#include "game/sim/sync/lockstep_messages.h"

class LockstepManager;

// Fetches a stored replay; the answer holds the document under "replayData".
class Replay_RequestDataRequest : public BaseRequest {
public:
    explicit Replay_RequestDataRequest(const std::string& sessionId) : BaseRequest("Replay_RequestData") {
        SetEventAttribute("sessionId", sessionId);
    }
};

// One recorded player.
class ReplayPlayer {
public:
    explicit ReplayPlayer(QM::QMDataObject& data);

    int PeerId() const { return m_peerId; }
    const std::string& PlayerId() const { return m_playerId; }
    const std::string& DisplayName() const { return m_displayName; }
    const std::string& ClanId() const { return m_clanId; }
    const std::string& ClanName() const { return m_clanName; }
    const DeckData& Deck() const { return m_deck; }
    bool IsLoggedInPlayer() const;
    bool IsClanMate() const;

private:
    int m_peerId;
    std::string m_playerId;
    std::string m_displayName;
    std::string m_clanId;
    std::string m_clanName;
    DeckData m_deck;
};

// Whether the content that a replay shows is on the device; otherwise offers to download it. The content delivery
// implements it.
class ReplayContentCheck : public QM::Installed<ReplayContentCheck> {
public:
    virtual ~ReplayContentCheck() = default;

    static constexpr int c_approxDownloadSize = 30;  // megabytes

    struct Needed {
        int matchTier = 1;                 // -1: the training level
        std::vector<std::string> unitIds;  // of both decks, generals included
    };
    virtual bool IsOnDevice(const Needed& /*needed*/) const { return true; }
    // With a dialog of its own, or inside the feed that shows the replay.
    virtual void OfferDownload(const Needed& /*needed*/, bool /*insideFeed*/) {}
};

// Plays a recorded match: an ordinary one whose players, settings and commands come from a document. The commands are
// fed ahead of time, and the recorded hashes prove that it runs as it did.
class GameReplay {
public:
    explicit GameReplay(QM::QMDataObjectPtr document);

    // The document is complete and every command, hash and deck in it can be read.
    bool IsValid() const { return m_isReplayValid; }
    bool IsCompatible() const;  // with this client and its unit definitions
    bool IsFtueMatch() const { return m_matchId == "IsFtueMatch"; }
    bool IsOfOnlineMatch() const;
    bool ShouldHideActivityButtons() const { return IsFtueMatch(); }
    bool AreBundlesCompatible(bool showDialog, bool insideFeed) const;

    // The settings and players, as the server's game-init message carries them.
    std::string GameSettingsJson() const;
    std::string PlayersJson() const;
    const ReplayPlayer& GetPlayer(int idx) const { return m_players.at(static_cast<std::size_t>(idx)); }
    int GetLeftPlayerIdx() const;  // who is shown on the viewer's side

    void PrepareForPlayback();
    void Simulate(LockstepManager& manager, int currentFrame);
    // By then a battle that its players decided is over. Another one was ended by the server, when somebody had left.
    bool IsOverAfter(int frame) const { return m_lastFrame > 0 && frame >= m_lastFrame; }
    int WinnerPeerId() const { return m_winnerPeerId; }  // -1: nobody

    // Whether a command that was fed but has not run yet uses this entity's action; an empty action means any.
    bool IsActionUpcoming(std::int32_t entityId, const std::string& actionId) const;

    bool HasFrameHash(int frame) const { return m_nextSyncCheck < m_syncChecks.size() && SyncFrame() == frame; }
    bool CheckFrameHash(int frame, std::int32_t hash);

private:
    struct SyncCheck {
        int frame;
        std::vector<std::int32_t> hashes;  // of the players that have one
    };

    bool Read();
    void ReadCommands(const std::vector<QM::QMDataObjectPtr>& commands);
    void ReadSyncChecks(const std::vector<QM::QMDataObjectPtr>& checks);
    int SyncFrame() const { return m_syncChecks[m_nextSyncCheck].frame; }

    QM::QMDataObjectPtr m_document;
    QM::QMDataObjectPtr m_gameSettings;
    QM::QMDataObjectPtr m_playerData;
    std::string m_matchId;
    std::string m_matchMakingVersion;
    int m_unitDefsId = 0;
    int m_lastFrame = 0;  // 0: not told
    int m_winnerPeerId = -1;
    std::vector<ReplayPlayer> m_players;
    std::vector<NetMessageLockstepCommand> m_commands;
    std::vector<SyncCheck> m_syncChecks;
    std::size_t m_nextCommand = 0;
    std::size_t m_nextSyncCheck = 0;
    std::vector<std::shared_ptr<NetMessageLockstepCommand>> m_upcomingCommands;
    bool m_isReplayValid = false;
};

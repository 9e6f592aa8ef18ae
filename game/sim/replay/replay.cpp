/*
 * Turns a recorded match's document into players, commands and hashes, then plays them back. The
 * constructor reads everything at once and decides whether the replay is valid; the other
 * questions about settings and players rely on that. During playback one cursor walks through the
 * commands, which Simulate hands to the command manager ahead of their frames, and a second one
 * walks through the recorded hashes, which CheckFrameHash compares with those of the running
 * simulation.
 */
#include "game/sim/replay/replay.h"

#include <algorithm>

#include "game/core/data/json.h"
#include "game/sim/commands/command_manager.h"
#include "game/sim/commands/lockstep_manager.h"

// --- A recorded player

ReplayPlayer::ReplayPlayer(QM::QMDataObject& data)
    : m_peerId(data.GetInt("peerId", 0)),
      m_playerId(data.GetString("playerId", "MISSING")),
      m_displayName(data.GetString("displayName", "MISSING")),
      m_clanId(data.GetString("clanId", "MISSING")),
      m_clanName(data.GetString("clanName", "MISSING")) {
    // Text fields have stand-by values, but a match can't run without a deck, so its two parts are
    // looked for before the deck data takes it over.
    const QM::QMDataObjectPtr deck = data.GetQMDataObject("deck");
    if (!deck || !deck->GetQMDataObject("general") || !deck->GetQMDataObjectList("units")) {
        throw engine::Error("a recorded player has no deck");
    }
    m_deck.OnDeckUpdateReceived(*deck);
}

bool ReplayPlayer::IsLoggedInPlayer() const {
    return m_playerId == ClientIdentity::Get().BackendUserId();
}

bool ReplayPlayer::IsClanMate() const {
    return !IsLoggedInPlayer() && m_clanId == ClientIdentity::Get().GuildId();
}

// --- Reading the document

GameReplay::GameReplay(QM::QMDataObjectPtr document) : m_document(std::move(document)) {
    // It comes from the network. Read whole, once: a fault in the middle of a match would stop the playback half-way.
    try {
        // A missing document fails here without being read. Only a true answer promises settings,
        // player data and two players, which the methods below use without looking again.
        m_isReplayValid = m_document && Read();
    } catch (const std::runtime_error&) {
        m_isReplayValid = false;
    }
    if (m_isReplayValid) PrepareForPlayback();
}

// Clients record the others, and name them in their own ways.
bool GameReplay::IsOfOnlineMatch() const {
    const bool isOffline = m_matchId.empty() || m_matchId == "TEST match" || m_matchId.starts_with("BOT-");
    return !isOffline && !IsFtueMatch();
}

bool GameReplay::Read() {
    m_gameSettings = m_document->GetQMDataObject("gameSettings");
    m_playerData = m_document->GetQMDataObject("playerData");
    m_matchId = m_document->GetString("matchId", "");
    m_matchMakingVersion = m_document->GetString("matchMakingVersion", "");
    m_unitDefsId = m_document->GetInt("unitDefsId", 0);
    // Without a winner entry the last frame stays 0, and IsOverAfter is false for every frame.
    if (m_document->Contains("winnerPeerId")) {
        m_lastFrame = m_document->GetInt("numSimulatedFrames", 0);
        m_winnerPeerId = m_document->GetInt("winnerPeerId", -1);
    }
    const auto commands = m_document->GetQMDataObjectList("commands");
    const auto syncChecks = m_document->GetQMDataObjectList("syncChecks");
    if (!m_gameSettings || !m_playerData || !commands || !syncChecks) return false;
    // The longest matches have some hundred. Each may be a unit, and whoever shares a replay could have written it.
    constexpr std::size_t c_mostCommands = 2000;
    if (commands->size() > c_mostCommands) return false;

    const auto players = m_playerData->GetQMDataObjectList("players");
    // Exactly two, because the code below and GetLeftPlayerIdx index both directly.
    if (!players || players->size() != 2) return false;
    for (const QM::QMDataObjectPtr& player : *players) m_players.emplace_back(*player);
    // Sorted by peer id, whatever the document's order: peers 7 and 3 become 3 and 7, so index 0
    // is the lower one.
    if (m_players[1].PeerId() < m_players[0].PeerId()) std::swap(m_players[0], m_players[1]);

    ReadCommands(*commands);
    // Needs the players read above, since it looks for each one's hash by peer id.
    ReadSyncChecks(*syncChecks);
    return true;
}

void GameReplay::ReadCommands(const std::vector<QM::QMDataObjectPtr>& commands) {
    // Kept in the document's order. Simulate stops at the first command that is too far ahead, so
    // the execution frames are expected to rise.
    for (const QM::QMDataObjectPtr& data : commands) {
        NetMessageLockstepCommand command;
        command.m_commandIdx = static_cast<int>(m_commands.size());
        command.m_executionFrame = data->GetInt("xfr", 0);
        command.m_entityId = data->GetInt("ent", 0);
        command.m_actionId = data->GetString("act", "");
        command.m_unitId = data->GetString("uid", "");
        command.m_extraArg = data->GetString("arg", "");
        // Raw fixed-point numbers, taken over bit by bit: rounding through a float could move the
        // target and let the playback drift from the recording.
        command.m_targetPos = FixedVec2::CreateRaw(data->GetInt("tx", 0), data->GetInt("ty", 0));
        m_commands.push_back(std::move(command));
    }
}

void GameReplay::ReadSyncChecks(const std::vector<QM::QMDataObjectPtr>& checks) {
    for (const QM::QMDataObjectPtr& data : checks) {
        SyncCheck check{data->GetInt("f", -1), {}};
        const QM::QMDataObjectPtr hashes = data->GetQMDataObject("h");
        for (const ReplayPlayer& player : m_players) {
            const std::string peerId = std::to_string(player.PeerId());
            // A player without a hash for this frame is left out rather than given 0, which would
            // count as a mismatch later.
            if (hashes && hashes->Contains(peerId)) check.hashes.push_back(hashes->GetInt(peerId, 0));
        }
        m_syncChecks.push_back(std::move(check));
    }
}

// --- Can it be played here?

bool GameReplay::IsCompatible() const {
    const ClientIdentity& identity = ClientIdentity::Get();
    return m_matchMakingVersion == identity.MatchmakingVersion(false) &&
           m_unitDefsId == identity.UnitDefinitionsRevision();
}

bool GameReplay::AreBundlesCompatible(bool showDialog, bool insideFeed) const {
    ReplayContentCheck::Needed needed;
    needed.matchTier = m_gameSettings->GetInt("matchTier", 1);
    for (const ReplayPlayer& player : m_players) {
        for (std::string& unitId : player.Deck().UnitIds()) needed.unitIds.push_back(std::move(unitId));
        needed.unitIds.push_back(player.Deck().GeneralUnitId());
    }
    if (ReplayContentCheck::Get().IsOnDevice(needed)) return true;
    // Offering the download doesn't change the answer: the content is still missing when this
    // returns.
    if (showDialog) ReplayContentCheck::Get().OfferDownload(needed, insideFeed);
    return false;
}

std::string GameReplay::GameSettingsJson() const {
    return QM::Json::Serialize(*m_gameSettings);
}

std::string GameReplay::PlayersJson() const {
    return QM::Json::Serialize(*m_playerData);
}

int GameReplay::GetLeftPlayerIdx() const {
    const auto closeness = [](const ReplayPlayer& player) {
        // The viewer counts 10, a clan mate 1, a stranger 0. A clan mate at index 1 beats a
        // stranger at 0; on a tie, as with two strangers, index 0 is on the left.
        return (player.IsLoggedInPlayer() ? 10 : 0) + (player.IsClanMate() ? 1 : 0);
    };
    return closeness(m_players[1]) > closeness(m_players[0]) ? 1 : 0;
}

// --- Playback

void GameReplay::PrepareForPlayback() {
    m_upcomingCommands.clear();
    m_nextCommand = 0;
    m_nextSyncCheck = 1;  // the first recorded hash is never compared
}

void GameReplay::Simulate(LockstepManager& manager, int currentFrame) {
    constexpr int c_framesAhead = 30;
    for (; m_nextCommand < m_commands.size(); ++m_nextCommand) {
        // At frame 100 the commands up to frame 129 are handed over, and one for 130 waits for the
        // next call. The cursor stays on it, so none is fed twice.
        if (m_commands[m_nextCommand].m_executionFrame >= currentFrame + c_framesAhead) break;
        auto command = std::make_shared<NetMessageLockstepCommand>(m_commands[m_nextCommand]);
        manager.CommandManager()->AddReplayCommand(command);
        m_upcomingCommands.push_back(std::move(command));
    }
    // A command for the current frame still counts as upcoming; it goes once that frame has
    // passed.
    std::erase_if(m_upcomingCommands, [=](const auto& command) { return command->m_executionFrame < currentFrame; });
}

bool GameReplay::IsActionUpcoming(std::int32_t entityId, const std::string& actionId) const {
    return std::any_of(m_upcomingCommands.begin(), m_upcomingCommands.end(), [&](const auto& command) {
        return command->m_entityId == entityId && (actionId.empty() || command->m_actionId == actionId);
    });
}

bool GameReplay::CheckFrameHash(int frame, std::int32_t hash) {
    // False also means that nothing was recorded for this frame, so a caller who wants to tell
    // that from a mismatch asks HasFrameHash first.
    if (!HasFrameHash(frame)) return false;
    const std::vector<std::int32_t>& recorded = m_syncChecks[m_nextSyncCheck].hashes;
    const bool confirmed = std::all_of(recorded.begin(), recorded.end(), [=](std::int32_t own) { return own == hash; });
    // Only a match moves on to the next recorded frame. After a mismatch, HasFrameHash goes on
    // answering for the same frame and not for later ones.
    if (confirmed) ++m_nextSyncCheck;
    return confirmed;
}

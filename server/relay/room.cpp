#include "server/relay/room.h"

#include <algorithm>
#include <utility>

#include "server/relay/match_codes.h"

namespace server {
namespace {

using services::Delivery;
using services::NetData;
using services::Packet;

constexpr std::int64_t c_timeToEnter = 10'000;
constexpr std::int64_t c_timeForAnyLine = 5'000;  // who hasn't entered by then can't reach the relay
constexpr std::int64_t c_timeToSayHello = 8'000;  // clients wait 10 s for the other's first word,
constexpr std::int64_t c_timeToLoad = 20'000;     // and much longer until he is ready; then one may go
constexpr std::int64_t c_tickInterval = 100;
constexpr std::int64_t c_longestCatchUp = 1'000;
constexpr std::int64_t c_longestStall = 15'000;
constexpr std::int64_t c_stallForgiven = c_tickInterval / 5;  // for each tick without one
constexpr std::int64_t c_timeAfterwards = 20'000;
constexpr std::int64_t c_longestStart = 180'000;  // or one who never gets ready would hold the other for long
constexpr std::int64_t c_longestRoom = 600'000;
constexpr int c_firstFrame = 9;
constexpr int c_mostTicksBehind = 20;  // not frames: clients report by real time, whatever the game speed
constexpr int c_recordedHashInterval = 300;
constexpr int c_udpTestsSent = 15;
constexpr int c_udpTestsNeeded = 5;  // that a client must hear, so that a few may be lost
constexpr int c_mostScore = 3;
constexpr int c_entitiesOfEach = 100'000;  // by their ids: clients give peer 1's deck and units those from 100,000 on
constexpr size_t c_longestCommandText = 64;
constexpr int c_nobody = -1;

// The values under the keys 1, 2, ...
Packet PacketOf(int opCode, std::initializer_list<int> values = {}) {
    Packet packet{opCode};
    int key = 0;
    for (const int value : values) packet.data.SetInt(++key, value);
    return packet;
}

double FramesPerTick(const RoomOrder& order) {
    const auto settings = services::Json::Parse(order.gameSettingsJson).value_or(services::Json());
    return 3 * settings["gameSpeedMultiplier"].AsDouble(1);
}

}  // namespace

Room::Room(RoomOrder order, Outlets outlets, std::int64_t now, std::int64_t utcMilliseconds)
    : m_order(std::move(order)),
      m_outlets(std::move(outlets)),
      m_recording(m_order, utcMilliseconds),
      m_now(now),
      m_openedAt(now),
      m_framesPerTick(FramesPerTick(m_order)) {}

bool Room::Enter(int place, std::int64_t now) {
    m_now = now;
    if (m_phase != Phase::Gathering || m_players[place].presence != Player::Presence::Expected) return false;
    m_players[place].presence = Player::Presence::Here;
    Send(place, PacketOf(services::RelayCode::Entered, {PeerId(place)}));
    if (!m_players[1 - place].IsHere()) return true;

    m_phase = Phase::Introducing;
    Send(1 - place, PacketOf(services::RelayCode::PlayerConnected, {PeerId(place)}));
    SendToBoth(PacketOf(MatchCode::AllPlayersConnected));
    for (int number = 1; number <= c_udpTestsSent; ++number) {
        Packet test = PacketOf(MatchCode::TestUdp, {number, c_udpTestsNeeded});
        test.delivery = Delivery::UnreliableSequenced;
        SendToBoth(test);
    }
    return true;
}

void Room::Receive(int place, const Packet& packet, std::int64_t now) {
    m_now = now;
    if (!m_players[place].IsHere()) return;
    Handle(place, packet);
    WinIfAlone(place);
}

void Room::Handle(int place, const Packet& packet) {
    Player& player = m_players[place];
    if (packet.bytes.has_value() != (packet.opCode == MatchCode::DesyncInfo)) return;
    switch (packet.opCode) {
        case MatchCode::PingRequest: {
            Packet response{.opCode = MatchCode::PingResponse, .delivery = packet.delivery};
            response.data.SetFloat(1, packet.data.GetFloat(1));
            return Send(place, response);
        }
        case MatchCode::TestUdp:
            if (!std::exchange(player.sendsUnreliably, true)) Send(place, PacketOf(MatchCode::SupportsUdp));
            return;
        case MatchCode::ClientGameInit:
            return OnGameInit(player);
        case MatchCode::LoadingProgress:
            return PassOn(place, PacketOf(packet.opCode, {packet.data.GetInt(1)}));
        case MatchCode::ReadyToStart:
            return OnReady(player, packet.data);
        case MatchCode::Command:
            return OnCommand(place, packet.data);
        case MatchCode::ClientState:
            if (m_phase == Phase::Playing) player.frame = std::clamp(packet.data.GetInt(1), 0, m_frame);
            return;
        case MatchCode::SyncCheck:
            return OnSyncCheck(place, packet.data);
        case MatchCode::DesyncInfo:
            // Unasked, it would make the other client give up a sound match.
            if (m_desynced && !std::exchange(player.sentDesyncInfo, true)) PassOn(place, packet);
            return;
        case MatchCode::FinishGame:
            return OnFinish(player, packet.data);
    }
}

void Room::PassOn(int place, const Packet& packet) {
    Send(1 - place, {.opCode = packet.opCode, .data = packet.data, .bytes = packet.bytes, .sender = PeerId(place)});
}

void Room::OnGameInit(Player& player) {
    if (m_phase != Phase::Introducing) return;
    player.introduced = true;
    if (!std::ranges::all_of(m_players, &Player::introduced)) return;
    m_phase = Phase::Loading;
    const auto& [first, second] = m_order.participants;
    Packet init{MatchCode::ServerGameInit};
    init.data.SetText(1, m_order.gameSettingsJson);
    init.data.SetText(2, "{\"players\":[" + first.playerJson + "," + second.playerJson + "]}");
    SendToBoth(init);
}

void Room::OnReady(Player& player, const NetData& data) {
    if (m_phase != Phase::Loading || player.readyWith) return;
    player.readyWith = data.GetText(1);
    if (!m_players[0].readyWith || !m_players[1].readyWith) return;

    const int firstError = VersionError(*m_players[0].readyWith);
    const int error = firstError != 0 ? firstError : VersionError(*m_players[1].readyWith);
    SendToBoth(PacketOf(MatchCode::AllPlayersReady, {error}));
    for (Player& one : m_players) one.keptFromStarting = VersionError(*one.readyWith) != 0;
    if (error != 0) return Close();
    m_phase = Phase::Playing;
    m_frame = c_firstFrame;
    m_nextTickAt = m_now + c_tickInterval;
    AnnounceFrame(c_nobody);
}

int Room::VersionError(const std::string& versions) const {
    const std::string version = m_order.matchMakingVersion + "_UD";
    if (!versions.starts_with(version)) return 1;
    return versions == version + std::to_string(m_order.unitDefinitionsRevision) ? 0 : 2;
}

void Room::OnCommand(int place, const NetData& data) {
    const bool isEmote = data.GetText(4) == "em";
    const bool isForOwnEntity = data.GetInt(3) / c_entitiesOfEach == PeerId(place);
    if (!isForOwnEntity || (m_phase != Phase::Playing && !(m_phase == Phase::Afterwards && isEmote))) return;
    if (data.GetText(4).starts_with("cmd:")) return;  // a developer's: only replays would obey it
    Packet command{MatchCode::Command};
    for (const int key : {4, 5, 6}) {
        const std::string text = data.GetText(key);
        if (text.size() > c_longestCommandText || !services::IsUtf8(text)) return;
        command.data.SetText(key, text);
    }
    if (!m_players[place].commands.Take(m_now)) return;
    for (const int key : {3, 7, 8}) command.data.SetInt(key, data.GetInt(key));
    command.data.SetInt(1, m_frame + 1);
    command.data.SetInt(2, ++m_lastCommandIndex);
    if (m_phase == Phase::Playing) m_recording.AddCommand(command.data);
    SendToBoth(command);
}

void Room::OnSyncCheck(int place, const NetData& data) {
    const int frame = data.GetInt(1);
    if (m_phase != Phase::Playing || m_desynced || frame <= m_lastMatchingFrame || frame > m_frame) return;
    auto& hashes = m_hashes[frame];
    if (!hashes[place]) hashes[place] = data.GetInt(2);
    if (!hashes[1 - place]) return;

    m_desynced = hashes[0] != hashes[1];
    if (m_desynced || frame % c_recordedHashInterval == 0) m_recording.AddHashes(frame, {*hashes[0], *hashes[1]});
    if (m_desynced) return SendToBoth(PacketOf(MatchCode::Desync, {frame, m_lastMatchingFrame}));
    m_lastMatchingFrame = frame;
    m_hashes.erase(m_hashes.begin(), m_hashes.upper_bound(frame));
}

void Room::OnFinish(Player& player, const NetData& data) {
    const int winner = data.GetInt(1);
    const auto isScore = [](int score) { return score >= 0 && score <= c_mostScore; };
    if (m_phase != Phase::Playing || player.report || m_frame < m_order.shortestBattle) return;
    if (winner != c_nobody && winner != PeerId(0) && winner != PeerId(1)) return;
    if (!isScore(data.GetInt(3)) || !isScore(data.GetInt(4))) return;
    player.report = {winner, data.GetInt(3), data.GetInt(4), std::clamp(data.GetInt(5), 0, m_frame)};
    SettleIfReported();
}

void Room::Leave(int place, std::int64_t now) {
    m_now = now;
    if (m_phase < Phase::Playing) m_players[HasWaitedLongEnough(place) ? 1 - place : place].keptFromStarting = true;
    if (m_players[place].IsHere()) return Drop(place);
    if (m_phase == Phase::Gathering) Close();
}

bool Room::HasWaitedLongEnough(int place) const {
    if (m_phase == Phase::Gathering) return HasWaitedInVain(1 - place, m_now);
    const auto isDone = [this](const Player& player) {
        return m_phase == Phase::Introducing ? player.introduced : player.readyWith.has_value();
    };
    const std::int64_t enough = m_phase == Phase::Introducing ? c_timeToSayHello : c_timeToLoad;
    return isDone(m_players[place]) && !isDone(m_players[1 - place]) && m_now - m_openedAt >= enough;
}

bool Room::HasWaitedInVain(int place, std::int64_t now) const {
    return m_phase == Phase::Gathering && m_players[place].presence == Player::Presence::Expected &&
           now - m_openedAt >= c_timeForAnyLine;
}

void Room::Tick(std::int64_t now) {
    m_now = now;
    const bool isStarting = m_phase == Phase::Introducing || m_phase == Phase::Loading;
    const std::int64_t longest = m_phase == Phase::Afterwards  ? c_timeAfterwards
                                 : m_phase == Phase::Gathering ? c_timeToEnter
                                 : isStarting                  ? c_longestStart
                                                               : c_longestRoom;
    const bool isOver = now - (m_phase == Phase::Afterwards ? m_settledAt : m_openedAt) >= longest;
    if (isOver && isStarting) {
        for (const int place : {0, 1}) m_players[place].keptFromStarting = !HasWaitedLongEnough(place);
    }
    if (isOver) Close();
    RunClock();
}

void Room::RunClock() {
    // When the relay itself stood still, that is neither played in a rush nor held against a player.
    m_nextTickAt = std::max(m_nextTickAt, m_now - c_longestCatchUp + c_tickInterval);
    while ((m_phase == Phase::Playing || m_phase == Phase::Afterwards) && m_nextTickAt <= m_now) {
        m_nextTickAt += c_tickInterval;
        const std::optional<int> stalling = AdvanceClock();
        AnnounceFrame(stalling ? PeerId(*stalling) : c_nobody);
        for (const int place : {0, 1}) {
            const Player& player = m_players[place];
            if (m_phase == Phase::Playing && player.IsHere() && player.stalledFor >= c_longestStall) Drop(place);
        }
        SettleIfReported();
    }
}

// It runs on after the end: who didn't see that himself still shows the battle behind the results.
std::optional<int> Room::AdvanceClock() {
    const double mostFramesBehind = c_mostTicksBehind * m_framesPerTick;
    std::optional<int> stalling;
    for (const int place : {0, 1}) {
        Player& player = m_players[place];
        // Who has reported the end waits for the other, who needs the clock to get there.
        if (m_phase != Phase::Playing || !player.IsHere() || player.report) continue;
        if (m_frame - player.frame <= mostFramesBehind) {
            player.stalledFor = std::max<std::int64_t>(0, player.stalledFor - c_stallForgiven);
            continue;
        }
        player.stalledFor += c_tickInterval;
        if (!stalling || player.frame < m_players[*stalling].frame) stalling = place;
    }
    if (!stalling) m_frame = c_firstFrame + static_cast<int>(++m_ticksRun * m_framesPerTick);
    return stalling;
}

void Room::AnnounceFrame(int stallingPeerId) {
    Packet tick = PacketOf(MatchCode::ServerTick, {m_frame, m_lastCommandIndex, stallingPeerId, m_lastMatchingFrame});
    tick.delivery = Delivery::UnreliableSequenced;  // the next one says all that a lost one said
    SendToBoth(tick);
}

void Room::Drop(int place) {
    const bool hasStarted = m_phase >= Phase::Playing;
    Send(1 - place, PacketOf(services::RelayCode::PlayerDisconnected, {PeerId(place)}));
    if (hasStarted) SendToBoth(PacketOf(MatchCode::PlayerKicked, {PeerId(place)}));
    m_players[place].presence = Player::Presence::Gone;
    m_players[place].leftInFrame = m_frame;
    m_outlets.disconnect(place);
    SettleIfReported();
    if (!hasStarted || !m_players[1 - place].IsHere()) Close();
}

// A single report waits for the other player's while he may still send one: until he leaves, or the longest battle is
// over. Sooner, a lie in mid-battle would win.
void Room::SettleIfReported() {
    if (m_phase != Phase::Playing) return;
    std::optional<Recording::Ending> ending;
    bool agree = !m_desynced;
    for (const int place : {0, 1}) {
        const Player& player = m_players[place];
        if (!player.report && player.IsHere() && m_frame < m_order.longestBattle) return;
        if (!player.report) continue;
        std::array<int, 2> scores{};
        scores[place] = player.report->ownScore;
        scores[1 - place] = player.report->otherScore;
        if (!ending) {
            ending = {player.report->winnerPeerId, player.report->frame, scores};
            continue;
        }
        agree = agree && ending->winnerPeerId == player.report->winnerPeerId;
        ending->frames = std::max(ending->frames, player.report->frame);
        for (const int side : {0, 1}) ending->scores[side] = std::min(ending->scores[side], scores[side]);
    }
    if (!ending) return;
    if (!agree) ending->winnerPeerId = c_nobody;
    Settle(agree ? RoomOutcome::Kind::Decided : RoomOutcome::Kind::Void, *ending);
}

// Asked when this player is heard: if the relay's own line has broken, both are gone, and nobody has won.
void Room::WinIfAlone(int place) {
    const Player& other = m_players[1 - place];
    const bool nobodyReported = !m_players[place].report && !other.report;
    if (m_phase != Phase::Playing || other.IsHere() || !nobodyReported || m_desynced) return;
    if (m_players[place].frame < kIntroSeconds * kFramesASecond) return;  // a result would disturb it
    Recording::Ending ending{PeerId(place), m_frame};
    ending.scores[place] = 1;
    Settle(RoomOutcome::Kind::Decided, ending);
}

void Room::Settle(RoomOutcome::Kind kind, Recording::Ending ending) {
    ending.desynced = m_desynced;
    RoomOutcome outcome{
        kind, ending.winnerPeerId, {HasLeftEarly(0), HasLeftEarly(1)}, m_recording.Finish(ending), ending.scores};
    // Two accounts of one person would otherwise win in turns, in no time.
    for (const int place : {0, 1}) {
        const Player& other = m_players[1 - place];
        outcome.countsFor[place] = other.IsHere() || other.leftInFrame >= m_order.shortestBattle;
    }
    m_outlets.settle(outcome);
    m_phase = Phase::Afterwards;
    m_settledAt = m_now;
    SendToBoth(PacketOf(MatchCode::FinishGame, {ending.winnerPeerId}));
}

// Who was told that the two battles differ may go.
bool Room::HasLeftEarly(int place) const {
    const Player& player = m_players[place];
    const Player& other = m_players[1 - place];
    const bool isConfirmedWinner = other.report && other.report->winnerPeerId == PeerId(place);
    return !player.IsHere() && !player.report && !isConfirmedWinner && !m_desynced;
}

void Room::Close() {
    if (m_phase < Phase::Playing) {
        RoomOutcome outcome;
        for (const int place : {0, 1}) {
            outcome.stayedAway[place] = HasWaitedInVain(place, m_now);
            outcome.leftEarly[place] = m_players[place].keptFromStarting;
        }
        m_outlets.settle(outcome);
    }
    if (m_phase == Phase::Playing) Settle(RoomOutcome::Kind::Void, {c_nobody, m_frame});
    for (const int place : {0, 1}) {
        if (!m_players[place].IsHere()) continue;
        if (m_phase >= Phase::Playing) Send(place, PacketOf(MatchCode::PlayerKicked, {PeerId(place)}));
        m_players[place].presence = Player::Presence::Gone;
        m_outlets.disconnect(place);
    }
    m_phase = Phase::Closed;
}

void Room::Send(int place, const Packet& packet) {
    if (m_players[place].IsHere()) m_outlets.send(place, packet);
}

void Room::SendToBoth(const Packet& packet) {
    for (const int place : {0, 1}) Send(place, packet);
}

}  // namespace server

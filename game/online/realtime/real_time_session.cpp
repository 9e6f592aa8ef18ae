#include "game/online/realtime/real_time_session.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "game/online/realtime/disconnect_logger_provider.h"
#include "game/online/realtime/service_messages.h"
#include "game/online/requests/log_requests.h"
#include "game/online/session/game_server_backend.h"

namespace {

float PingClock() {
    return static_cast<float>(engine::Clock::SinceStartUnscaled());
}

}  // namespace

const engine::EnumTable& EnumTableOf(GameServerRealTime_QM::MatchmakingResult) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0}, {"Success", 1}, {"Cancelled", 2}, {"Timeout", 3}, {"Failure", 4}};
    static constexpr engine::EnumTable table{"MatchmakingResult", members};
    return table;
}

template <class Message, class Handle>
void GameServerRealTime_QM::Register(bool fromRelayOnly, Handle handle) {
    m_messageTypes[Message::UniqueMessageOpCode] = {
        &Message::Unpack, [=](const std::shared_ptr<NetMessage>& received) {
            const auto* const message = dynamic_cast<const Message*>(received.get());
            if (message && (!fromRelayOnly || message->SenderPeerId() == c_serverPeer)) handle(*message);
        }};
}

GameServerRealTime_QM::GameServerRealTime_QM() {
    Register<NetMessagePingRequest>(false, [this](const NetMessagePingRequest& ping) {
        SendNetMessage(NetMessagePingResponse(ping.m_fSendTime), {ping.SenderPeerId()}, false);
    });
    Register<NetMessagePingResponse>(true, [this](const NetMessagePingResponse& echo) {
        UpdateParticipantPing(m_localPeerId, PingClock() - echo.m_fSendTime);
    });
    Register<NetMessageTestUDP>(true, [this](const NetMessageTestUDP& test) { OnTestUDP(test); });
    Register<NetMessageSupportsUDP>(true, [this](const NetMessage&) { m_udp.canSend = true; });
    Register<NetMessageAllPlayersConnected>(true, [this](const NetMessage&) {
        for (const auto& [peerId, peer] : m_participants) SetParticipantConnected(peerId, true);
    });
}

void GameServerRealTime_QM::Update() {
    ProcessCancellationRequests();
    if (m_state == State::Connecting) UpdateConnecting();
    if (m_state == State::Connected) UpdateConnected();
}

// --- Searching

void GameServerRealTime_QM::BeginMatchmaking(const std::string& matchShortCode, const std::string& matchGroup) {
    StartSearch(services::BackendRequest::Matchmaking(matchShortCode, matchGroup), {matchShortCode, matchGroup},
                State::SearchingForMatch, {});
}

void GameServerRealTime_QM::BeginMatchmaking(const BaseRequest& matchmakingRequest, const std::string& matchShortCode,
                                             const std::string& matchGroup, ResponseConsumer customResponseCallback) {
    StartSearch(matchmakingRequest.Request(), {matchShortCode, matchGroup}, State::RequestingMatch,
                std::move(customResponseCallback));
}

void GameServerRealTime_QM::StartSearch(services::BackendRequest request, Search search, State state,
                                        ResponseConsumer consumer) {
    if (!m_client) {
        m_client = std::make_unique<services::RealTimeClient>();
        services::BackendClient& backend = services::BackendClient::Current();
        const engine::Ref<engine::Object> life(&Life());
        backend.matchFound.Add([this, life](const services::MatchFound& match) {
            if (life) OnMatchFound(match);
        });
        backend.matchNotFound.Add([this, life](const services::MatchNotFound& notice) {
            if (life) OnMatchNotFound(notice);
        });
    }
    ++m_searchNumber;
    m_search = std::move(search);
    m_state = state;
    m_responseConsumer = std::move(consumer);
    m_matchId.clear();
    m_matchmakingResult = MatchmakingResult::None;
    m_matchmakingStartTime = engine::Clock::SinceStartUnscaled();
    m_cancelRequested = false;
    SendForThisSearch(std::move(request), &GameServerRealTime_QM::OnBeginMatchmakingResponse);
}

void GameServerRealTime_QM::SendForThisSearch(services::BackendRequest request,
                                              void (GameServerRealTime_QM::*onAnswer)(const services::BackendAnswer&)) {
    GSRequestTracker::Send(std::move(request),
                           [this, onAnswer, search = m_searchNumber, life = engine::Ref(&Life())](const auto& answer) {
                               if (life && search == m_searchNumber) (this->*onAnswer)(answer);
                           });
}

void GameServerRealTime_QM::OnBeginMatchmakingResponse(const services::BackendAnswer& response) {
    const ResponseConsumer consumer = std::exchange(m_responseConsumer, {});
    if (response.HasErrors()) {
        m_matchmakingResult = MatchmakingResult::Failure;
        m_state = State::Idle;
        return;
    }
    // A search that is being cancelled stands in the server's queue all the same: its cancel must go out.
    if (consumer && consumer(response) && !m_cancelRequested && m_state != State::Cancelling) {
        m_state = State::Idle;
        return;
    }
    if (m_state == State::RequestingMatch) m_state = State::SearchingForMatch;
    const auto take = [&](const char* key, std::string& value) {
        if (response.ScriptData()[key].IsString()) value = response.ScriptData()[key].AsString();
    };
    take("matchGroup", m_search.matchGroup);
    take("matchID", m_search.id);
    take("shortCode", m_search.shortCode);
}

void GameServerRealTime_QM::OnMatchNotFound(const services::MatchNotFound& notice) {
    if (notice.hasErrors) return EndSearch(MatchmakingResult::Failure, "OnMatchNotFound()");
    m_matchId = notice.messageId;
    EndSearch(MatchmakingResult::Timeout);
}

void GameServerRealTime_QM::OnMatchFound(const services::MatchFound& match) {
    if (match.hasErrors) return EndSearch(MatchmakingResult::Failure, "OnMatchFound()");
    // The room was open before the cancel could go out: the opponent must not wait in it.
    if (m_cancelRequested) GSRequestTracker::Send(CancelRequest(m_search));
    if (m_state != State::SearchingForMatch || m_cancelRequested) return EndSearch(m_matchmakingResult);
    if (!TakeParticipants(match)) return EndSearch(MatchmakingResult::Failure, "OnMatchFound()");
    m_matchId = match.matchId;
    EndSearch(MatchmakingResult::Success, {}, State::Connecting);
    Connect(match);
}

void GameServerRealTime_QM::EndSearch(MatchmakingResult result, const std::string& diagnostics, State nextState) {
    if (m_state == State::Connecting || m_state == State::Connected) Disconnect("");
    m_matchmakingResult = result;
    m_state = nextState;
    m_cancelRequested = false;
    const std::string outcome = std::string(engine::EnumName(result)) + (diagnostics.empty() ? "" : ".") + diagnostics;
    const int seconds = static_cast<int>(engine::Clock::SinceStartUnscaled() - m_matchmakingStartTime);
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest("MatchMakingCompleted", outcome, "", seconds, 0));
}

// --- Cancelling

void GameServerRealTime_QM::CancelMatchmaking() {
    if (m_state == State::RequestingMatch || m_state == State::SearchingForMatch) m_cancelRequested = true;
}

void GameServerRealTime_QM::ProcessCancellationRequests() {
    if (m_cancelRequested && m_state == State::SearchingForMatch) {
        m_cancelRequested = false;
        m_state = State::Cancelling;
        m_cancelTimeout = c_cancelTimeoutDuration;
        m_matchId.clear();
        SendForThisSearch(CancelRequest(m_search), &GameServerRealTime_QM::OnCancelMatchmakingResponse);
    } else if (m_state == State::Cancelling) {
        m_cancelTimeout -= engine::Clock::UnscaledDeltaTime();
        if (m_cancelTimeout <= 0) EndSearch(MatchmakingResult::Cancelled, "Fallback cancel timeout");
    }
}

services::BackendRequest GameServerRealTime_QM::CancelRequest(const Search& search) const {
    return services::BackendRequest::Matchmaking(search.shortCode, search.matchGroup, true);
}

void GameServerRealTime_QM::OnCancelMatchmakingResponse(const services::BackendAnswer& response) {
    if (m_state != State::Cancelling) return;
    if (!response.HasErrors()) return EndSearch(MatchmakingResult::Cancelled);
    EndSearch(MatchmakingResult::Failure, "OnCancelMatchmakingResponse() response.HasErrors");
}

// The server takes requests in their order: the cancel finds a search that is still on its way.
void GameServerRealTime_QM::Abandon() {
    if (m_state == State::RequestingMatch || m_state == State::SearchingForMatch) {
        GSRequestTracker::Send(CancelRequest(m_search));
        EndSearch(MatchmakingResult::Cancelled);
    }
    ++m_searchNumber;
    Disconnect("");
}

// --- Connecting

// False for a list without the local player, or with a peer twice.
bool GameServerRealTime_QM::TakeParticipants(const services::MatchFound& match) {
    std::map<int, Peer> peers;
    std::vector<int> remotePeerIds;
    std::optional<int> localPeerId;
    for (const services::MatchFound::Participant& listed : match.participants) {
        const int peerId = listed.peerId.value_or(-1);
        const bool isLocal = listed.userId == GameServerBackend::Instance()->UserId();
        const Participant participant{peerId, isLocal, false, listed.userId, listed.displayName};
        if (!peers.emplace(peerId, Peer{participant}).second) return false;
        if (isLocal) {
            localPeerId = peerId;
        } else {
            remotePeerIds.push_back(peerId);
        }
    }
    if (!localPeerId && !peers.empty()) return false;
    m_participants = std::move(peers);
    m_allRemotePeerIds = std::move(remotePeerIds);
    m_localPeerId = localPeerId.value_or(m_localPeerId);
    return true;
}

void GameServerRealTime_QM::Connect(const services::MatchFound& match) {
    m_connectingTimeout = c_connectingTimeoutDuration;
    m_udp = {};
    m_client->Configure(match, {.ready = [this](bool ready) { OnReady(ready); },
                                .playerConnected = [](int) {},  // the relay tells when all are there
                                .playerDisconnected = [this](int peerId) { OnPlayerDisconnect(peerId); },
                                .packet = [this](const services::Packet& packet) { OnPacket(packet); }});
    m_client->Connect();
}

void GameServerRealTime_QM::OnReady(bool ready) {
    if (!ready) return Disconnect("");
    SetParticipantConnected(m_client->PeerId().value_or(-1), true);
    m_timeTillNextPing = 0;
}

void GameServerRealTime_QM::OnPlayerDisconnect(int peerId) {
    SetParticipantConnected(peerId, false);
    if (m_state != State::Connected) Disconnect("");
}

void GameServerRealTime_QM::UpdateConnecting() {
    if (std::ranges::all_of(m_participants, [](const auto& peer) { return peer.second.participant.isConnected; })) {
        m_state = State::Connected;
        return;
    }
    m_connectingTimeout -= engine::Clock::DeltaTime();
    if (m_connectingTimeout < 0) Disconnect("");
}

void GameServerRealTime_QM::Disconnect(const std::string& reason) {
    if (!reason.empty() && DisconnectLoggerProvider::HasInstance()) {
        DisconnectLoggerProvider::Instance()->LogDisconnect(reason);
    }
    if (m_state == State::Idle) return;
    m_client->Disconnect();
    m_participants.clear();
    m_state = State::Idle;
    m_matchId.clear();
}

// --- Participants

std::vector<RealTimeSession::Participant> GameServerRealTime_QM::Participants() const {
    std::vector<Participant> participants;
    for (const auto& [peerId, peer] : m_participants) participants.push_back(peer.participant);
    return participants;
}

const RealTimeSession::Participant* GameServerRealTime_QM::GetParticipant(int peerId) const {
    const auto found = m_participants.find(peerId);
    return found == m_participants.end() ? nullptr : &found->second.participant;
}

void GameServerRealTime_QM::SetParticipantConnected(int peerId, bool connected) {
    const auto found = m_participants.find(peerId);
    if (found == m_participants.end()) return;
    found->second.participant.isConnected = connected;
    m_numConnectedParticipants = static_cast<int>(
        std::ranges::count_if(m_participants, [](const auto& peer) { return peer.second.participant.isConnected; }));
}

void GameServerRealTime_QM::UpdateParticipantPing(int peerId, float pingTimeInSeconds) {
    const auto found = m_participants.find(peerId);
    if (found == m_participants.end() || !std::isfinite(pingTimeInSeconds)) return;
    Peer& peer = found->second;
    peer.pings.Record(pingTimeInSeconds);
    peer.participant.pingInSeconds = pingTimeInSeconds;
    peer.participant.pingJitterInSeconds = peer.pings.Jitter();
}

float GameServerRealTime_QM::GetParticipantPing(int peerId) const {
    const Participant* const participant = GetParticipant(peerId);
    return participant ? participant->pingInSeconds : 0;
}

float GameServerRealTime_QM::LocalPingJitterInSeconds() const {
    const Participant* const local = GetParticipant(m_localPeerId);
    return local ? local->pingJitterInSeconds : RealTimeSession::LocalPingJitterInSeconds();
}

// --- The line

void GameServerRealTime_QM::UpdateConnected() {
    m_timeTillNextPing -= engine::Clock::DeltaTime();
    if (m_timeTillNextPing <= 0) {
        SendNetMessage(NetMessagePingRequest(PingClock()), ServerPeerId(), false);
        m_timeTillNextPing = k_fTimeBetweenPings;
    }
    if (m_udp.sent >= c_numUdpTestPackets) return;
    m_udp.timer -= engine::Clock::UnscaledDeltaTime();
    if (m_udp.timer > 0) return;
    m_udp.timer = c_udpTestInterval;
    Send(NetMessageTestUDP(++m_udp.sent, c_numUdpTestPackets), ServerPeerId(), services::Delivery::UnreliableSequenced);
}

void GameServerRealTime_QM::OnTestUDP(const NetMessageTestUDP& message) {
    if (m_udp.canReceive || ++m_udp.received < message.m_count) return;
    SendNetMessage(NetMessageSupportsUDP(), ServerPeerId(), true);
    m_udp.canReceive = true;
}

// --- Messages

void GameServerRealTime_QM::RegisterNetMessageType(int opcode, Unpack unpack, Handler handler) {
    m_messageTypes.erase(opcode);
    if (handler) m_messageTypes[opcode] = {std::move(unpack), std::move(handler)};
}

void GameServerRealTime_QM::RegisterBinaryMessageType(int opcode, BinaryHandler handler) {
    m_binaryHandlers.erase(opcode);
    if (handler) m_binaryHandlers[opcode] = std::move(handler);
}

void GameServerRealTime_QM::SendNetMessage(const NetMessage& message, const std::vector<int>& peerIds, bool reliable) {
    using enum services::Delivery;
    Send(message, peerIds, reliable || !m_udp.canSend ? Reliable : UnreliableSequenced);
}

void GameServerRealTime_QM::Send(const NetMessage& message, const std::vector<int>& peerIds,
                                 services::Delivery delivery) {
    if (!m_client) return;
    NetData data;
    message.Pack(data);
    m_client->SendData(message.OpCode(), delivery, std::move(data), peerIds);
}

void GameServerRealTime_QM::SendBinaryMessage(int opcode, std::span<const std::uint8_t> bytes,
                                              const std::vector<int>& peerIds, bool reliable) {
    using enum services::Delivery;
    if (m_client) m_client->SendBytes(opcode, reliable ? Reliable : UnreliableSequenced, bytes, peerIds);
}

// Handlers are called as copies: one may remove itself.
void GameServerRealTime_QM::OnPacket(const services::Packet& packet) {
    if (packet.bytes) {
        const auto found = m_binaryHandlers.find(packet.opCode);
        if (found != m_binaryHandlers.end()) BinaryHandler{found->second}(packet.sender, *packet.bytes);
        return;
    }
    const auto found = m_messageTypes.find(packet.opCode);
    if (found == m_messageTypes.end() || !found->second.unpack) return;
    const std::shared_ptr<NetMessage> message = found->second.unpack(packet.data);
    if (!message) return;
    message->SetSenderPeerId(packet.sender);
    ProcessNetMessage(packet.opCode, message);
}

void GameServerRealTime_QM::ProcessNetMessage(int opcode, const std::shared_ptr<NetMessage>& message) {
    const auto found = m_messageTypes.find(opcode);
    if (found != m_messageTypes.end()) Handler{found->second.handler}(message);
}

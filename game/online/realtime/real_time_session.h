/*
 * Takes a player from the search for an opponent to a running match, with one State for the whole
 * way, so searching and being connected exclude each other. Answers from the backend carry the
 * search, packets from the relay carry the match, and Update gives both their time. The class is
 * abstract: a derived class supplies Life, has to see that Update is called, and can replace the
 * begin and cancel steps of the search. How a search ended is told by MatchmakingResult, apart
 * from the state.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/online/realtime/ping_history.h"
#include "game/online/requests/request_tracker.h"
#include "game/sim/sync/net_message.h"
#include "services/backend/real_time_client.h"

// The name alone is enough for the signature of OnTestUDP, which spares those who include this
// header service_messages.h.
class NetMessageTestUDP;

// Finds an opponent through the backend, connects to the match's relay, and carries the match's messages.
class GameServerRealTime_QM : public RealTimeSession {
public:
    enum class State { Idle, RequestingMatch, SearchingForMatch, Cancelling, Connecting, Connected };
    enum class MatchmakingResult { None, Success, Cancelled, Timeout, Failure };
    // Hears the answer to the search first. True: the caller has taken over, and the search ends.
    using ResponseConsumer = std::function<bool(const services::BackendAnswer&)>;

    static constexpr int c_numUdpTestPackets = 5;
    static constexpr float c_udpTestInterval = 0.25f;  // seconds, like those below
    static constexpr float c_connectingTimeoutDuration = 10;
    static constexpr float c_cancelTimeoutDuration = 5;
    static constexpr float k_fTimeBetweenPings = 0.5f;

    GameServerRealTime_QM();

    // --- Searching
    virtual void BeginMatchmaking(const std::string& matchShortCode, const std::string& matchGroup);
    // A derived class that overrides the other BeginMatchmaking hides this one by name, and needs
    // a using-declaration to keep both callable on its own type.
    void BeginMatchmaking(const BaseRequest& matchmakingRequest, const std::string& matchShortCode,
                          const std::string& matchGroup, ResponseConsumer customResponseCallback);
    void CancelMatchmaking();
    void Abandon();  // whatever it is doing, at once: a search is cancelled, the relay left
    State GetState() const { return m_state; }
    MatchmakingResult GetMatchmakingResult() const { return m_matchmakingResult; }

    // --- The match
    bool IsConnected() const override { return m_state == State::Connected; }
    void Disconnect(const std::string& reason) override;
    std::string MatchId() const override { return m_matchId; }

    std::vector<Participant> Participants() const override;
    const Participant* GetParticipant(int peerId) const;
    std::vector<int> AllRemotePeerIds() const override { return m_allRemotePeerIds; }
    void SetParticipantConnected(int peerId, bool connected) override;
    int GetNumParticipantsConnected() const { return m_numConnectedParticipants; }
    void UpdateParticipantPing(int peerId, float pingTimeInSeconds);
    float GetParticipantPing(int peerId) const;  // only the local player's is measured: to the relay and back
    float LocalPingJitterInSeconds() const override;

    // --- Its messages
    void RegisterNetMessageType(int opcode, Unpack unpack, Handler handler) override;
    void RegisterBinaryMessageType(int opcode, BinaryHandler handler) override;
    void SendNetMessage(const NetMessage& message, const std::vector<int>& peerIds, bool reliable) override;
    void SendBinaryMessage(int opcode, std::span<const std::uint8_t> bytes, const std::vector<int>& peerIds,
                           bool reliable) override;
    void ProcessNetMessage(int opcode, const std::shared_ptr<NetMessage>& message);
    void OnPacket(const services::Packet& packet);

protected:
    struct Search {
        std::string shortCode;
        std::string matchGroup;
        std::string id = {};  // the backend's, once it has answered
    };

    void Update();  // every frame
    void StartSearch(services::BackendRequest request, Search search, State state, ResponseConsumer consumer);

    virtual engine::Object& Life() = 0;  // answers are dropped once it is gone
    virtual void OnBeginMatchmakingResponse(const services::BackendAnswer& response);
    // A derived class that searches with a different request can override this so that the cancel
    // fits what was asked. The id in the search is empty as long as the backend has not answered.
    virtual services::BackendRequest CancelRequest(const Search& search) const;
    virtual void OnCancelMatchmakingResponse(const services::BackendAnswer& response);

private:
    struct Peer {
        Participant participant;
        PingHistory pings = {};
    };
    struct Registration {
        Unpack unpack;
        Handler handler;
    };
    struct UdpTest {
        bool canSend = false;     // the relay got all of ours
        bool canReceive = false;  // we got all of its
        int sent = 0;
        int received = 0;
        float timer = 0;
    };

    template <class Message, class Handle>
    void Register(bool fromRelayOnly, Handle handle);
    // The handler is a member pointer, and a call through one to a virtual method still reaches
    // the derived class's override, as with OnBeginMatchmakingResponse.
    void SendForThisSearch(services::BackendRequest request,
                           void (GameServerRealTime_QM::*onAnswer)(const services::BackendAnswer&));
    void ProcessCancellationRequests();
    void OnMatchFound(const services::MatchFound& match);
    void OnMatchNotFound(const services::MatchNotFound& notice);
    // Result and next state are separate, since a search can end with the session going on to
    // something other than Idle; a caller that wants this has to name the state.
    void EndSearch(MatchmakingResult result, const std::string& diagnostics = {}, State nextState = State::Idle);

    bool TakeParticipants(const services::MatchFound& match);
    void Connect(const services::MatchFound& match);
    void OnReady(bool ready);
    void OnPlayerDisconnect(int peerId);
    void UpdateConnecting();
    void UpdateConnected();
    void OnTestUDP(const NetMessageTestUDP& message);
    void Send(const NetMessage& message, const std::vector<int>& peerIds, services::Delivery delivery);

    State m_state = State::Idle;
    Search m_search;
    int m_searchNumber = 0;  // tells a late answer from one to this search
    ResponseConsumer m_responseConsumer;
    MatchmakingResult m_matchmakingResult = MatchmakingResult::None;
    double m_matchmakingStartTime = 0;
    // A cancel may be asked for while m_search.id is still empty, so the wish is kept as a flag
    // beside the state.
    bool m_cancelRequested = false;
    float m_cancelTimeout = 0;

    std::unique_ptr<services::RealTimeClient> m_client;  // from the first search on
    std::string m_matchId;
    // Map entries stay where they are when others are added or removed, so a pointer to a
    // Participant in here holds until its own entry is erased.
    std::map<int, Peer> m_participants;
    // Kept apart from the map, so whatever adds, removes or reconnects a participant has to keep
    // it in step. It counts peers, not calls: setting a connected peer to connected again must not
    // raise it.
    int m_numConnectedParticipants = 0;
    int m_localPeerId = -1;
    std::vector<int> m_allRemotePeerIds;
    float m_connectingTimeout = c_connectingTimeoutDuration;
    float m_timeTillNextPing = 0;
    UdpTest m_udp;

    std::map<int, Registration> m_messageTypes;
    std::map<int, BinaryHandler> m_binaryHandlers;
};
const engine::EnumTable& EnumTableOf(GameServerRealTime_QM::MatchmakingResult);

#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/types/event.h"
#include "services/backend/countdown.h"
#include "services/backend/messages.h"
#include "services/backend/transport.h"
#include "services/frame_callback.h"
#include "services/protected_storage.h"

namespace services {

// One player's line to the backend: it connects, keeps the session and carries requests and pushes. Whatever it tells,
// it tells in the Callbacks step of a later frame, in the server's order. docs/backend.md holds the whole contract.
class BackendClient {
public:
    using Callback = std::function<void(const BackendAnswer&)>;
    struct Settings {
        std::string apiKey;
        std::string apiSecret;
        std::string serverName;
        std::string keyPrefix;  // of the keys in the protected storage
    };
    static constexpr const char* c_tokenKey = "gameserver.authtoken";
    static constexpr double c_timeoutSeconds = 10;

    // The game's client, until a process reset. While none is installed, it is one that never connects.
    static BackendClient& Current();
    static bool IsInstalled();
    static BackendClient& Install(
        std::shared_ptr<Transport> transport);  // with its secrets in the player's data folder

    BackendClient(std::shared_ptr<Transport> transport, const std::filesystem::path& dataFolder);
    BackendClient(const BackendClient&) = delete;

    void Initialise();  // connects, unless it is connected or trying to
    void Reconnect();   // now, and anew if it is connected
    void Disconnect();
    void Reset();  // disconnects, ends the session here and on the server, and gives up the requests that wait

    bool IsAvailable() const { return m_available; }
    bool IsAuthenticated() const { return !m_userId.empty(); }
    const std::string& UserId() const { return m_userId; }

    // The callback is called exactly once.
    void Send(BackendRequest request, Callback callback = {});

    std::string FileAddress() const { return m_transport->FileAddress(); }  // a web address that ends with "/"
    ProtectedStorage& Secrets() { return m_secrets; }
    std::string SavedToken() const;  // empty for none
    const std::shared_ptr<Transport>& GetTransport() const { return m_transport; }

    Settings settings;  // read when it connects
    engine::Event<const std::string& /*userId*/> authenticated;
    engine::Event<const ScriptMessage&> scriptMessage;
    engine::Event<> sessionTerminated;
    engine::Event<const MatchFound&> matchFound;
    engine::Event<const MatchNotFound&> matchNotFound;

private:
    struct Pending {
        enum class Stage { Waiting, Sent, Failed };
        Stage stage = Stage::Waiting;
        std::string message;  // while it waits
        std::string error = "timeout";
        std::int64_t frame = 0;  // in which it was made, or failed: it completes in a later one
        Countdown countdown{c_timeoutSeconds};
        Callback callback;
    };

    void Update();
    void Open();
    void Close();
    void RetryLater();
    void Collect();
    void HandleArrived();
    void Handle(const Json& message);
    void OnConnected(const Json& message);
    void OnAnswer(const Json& message);
    void EndSession();
    void SaveToken(const std::string& token);
    void SendWaiting();
    void FailOverdue();

    std::shared_ptr<Transport> m_transport;
    ProtectedStorage m_secrets;
    const std::string m_clientId;  // of this running client alone: a copied data folder must not have it, too
    FrameCallback m_everyFrame;

    bool m_wanted = false;  // to be connected
    bool m_available = false;
    std::unique_ptr<Channel> m_channel;
    Countdown m_connecting{c_timeoutSeconds};
    std::deque<std::string> m_arrived;
    bool m_lostAfterThem = false;
    std::int64_t m_nextFrameToCollect = 0;
    int m_failedAttempts = 0;
    double m_retryTime = 0;

    std::string m_userId;
    std::string m_presentedToken;
    std::string m_tokenInUse;  // the last one that the server gave or took in this run

    std::int64_t m_lastRequestId = 0;
    std::map<std::int64_t, Pending> m_pending;
};

}  // namespace services

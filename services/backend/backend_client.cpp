#include "services/backend/backend_client.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "services/backend/traffic.h"
#include "services/crypto.h"

namespace services {
namespace {

using engine::Clock;

// A stored replay comes back inside an answer, which is inside a message.
constexpr int c_maxMessageDepth = 2 * Json::MaxDepth;

class NoServer : public Transport {
    class Refused : public Channel {
        void Send(std::string, Delivery) override {}
        std::optional<std::string> Receive() override { return std::nullopt; }
        bool IsLost() const override { return true; }
    };
    std::unique_ptr<Channel> OpenSession() override { return std::make_unique<Refused>(); }
    std::unique_ptr<Channel> OpenRelay(const std::string&) override { return std::make_unique<Refused>(); }
    std::string FileAddress() const override { return "http://local.invalid/none/"; }
    bool IsOnThisMachine() const override { return false; }
};

struct GameClient {
    std::unique_ptr<BackendClient> client;
};

}  // namespace

BackendClient& BackendClient::Current() {
    const auto& client = engine::ProcessState<GameClient>().client;
    return client ? *client : Install(std::make_shared<NoServer>());
}

bool BackendClient::IsInstalled() {
    const auto& client = engine::ProcessState<GameClient>().client;
    return client && !dynamic_cast<const NoServer*>(client->m_transport.get());
}

BackendClient& BackendClient::Install(std::shared_ptr<Transport> transport) {
    if (transport->IsOnThisMachine()) {
        engine::Device::Current().reachability = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
    }
    auto& client = engine::ProcessState<GameClient>().client;
    client = std::make_unique<BackendClient>(std::move(transport), engine::DataFolder::Path());
    return *client;
}

BackendClient::BackendClient(std::shared_ptr<Transport> transport, const std::filesystem::path& dataFolder)
    : m_transport(std::move(transport)), m_secrets(dataFolder, m_transport->FileAddress()), m_clientId(RandomHex(16)) {}

void BackendClient::Initialise() {
    if (!m_wanted) Reconnect();
}

void BackendClient::Reconnect() {
    m_everyFrame.Start([this] { Update(); });
    m_wanted = true;
    if (m_available) Close();
    if (!m_channel) Open();
}

void BackendClient::Disconnect() {
    m_wanted = false;
    m_failedAttempts = 0;
    Close();
}

void BackendClient::Reset() {
    if (m_channel) m_channel->Send(Json::Object({{"type", "endSession"}}).ToText(), Delivery::Reliable);
    Disconnect();
    SaveToken({});
    for (auto& [id, pending] : m_pending) {
        if (pending.stage != Pending::Stage::Waiting) continue;
        pending.stage = Pending::Stage::Failed;
        pending.frame = Clock::FrameCount();
    }
}

void BackendClient::Send(BackendRequest request, Callback callback) {
    m_everyFrame.Start([this] { Update(); });
    Pending& pending = m_pending[++m_lastRequestId];
    pending.frame = Clock::FrameCount();
    pending.callback = std::move(callback);
    if (!request.attributes.IsObject()) {
        pending.stage = Pending::Stage::Failed;
        pending.error = "the attributes are no JSON object";
        return;
    }
    Json message = Json::Object({{"type", "request"}, {"id", m_lastRequestId}, {"key", std::move(request.key)}});
    message["attributes"] = std::move(request.attributes);
    pending.message = message.ToText();
    Collect();
    SendWaiting();
}

std::string BackendClient::SavedToken() const {
    const std::string token = m_secrets.Get(settings.keyPrefix + c_tokenKey).value_or("");
    return token == "0" ? "" : token;
}

// What has arrived comes first: after a long frame, an answer that lay waiting is no time-out.
void BackendClient::Update() {
    Collect();
    HandleArrived();
    if (m_channel && !m_available && m_connecting.HasRunOut()) RetryLater();
    if (!m_channel && m_wanted && Clock::SinceStartUnscaled() >= m_retryTime) Open();
    FailOverdue();
}

void BackendClient::Open() {
    m_channel = m_transport->OpenSession();
    m_connecting = Countdown(c_timeoutSeconds);
    m_nextFrameToCollect = std::max(m_nextFrameToCollect, Clock::FrameCount() + 1);
    m_presentedToken = SavedToken();
    const Json hello = Json::Object({{"type", "connect"},
                                     {"apiKey", settings.apiKey},
                                     {"apiSecret", settings.apiSecret},
                                     {"token", m_presentedToken},
                                     {"client", m_clientId}});
    m_channel->Send(hello.ToText(), Delivery::Reliable);
}

void BackendClient::Close() {
    // Whoever looks once a frame must see that the connection was gone.
    if (m_available) m_nextFrameToCollect = Clock::FrameCount() + 2;
    m_channel.reset();
    m_arrived.clear();
    m_lostAfterThem = false;
    m_available = false;
    m_userId.clear();
    for (auto& [id, pending] : m_pending) {
        if (pending.stage != Pending::Stage::Sent) continue;
        pending.stage = Pending::Stage::Failed;
        pending.frame = Clock::FrameCount();
    }
}

void BackendClient::RetryLater() {
    Close();
    m_retryTime = Clock::SinceStartUnscaled() + (1 << std::min(m_failedAttempts++, 3));
}

// Once a frame, and before its first request leaves: what a request brings about is never told in its own frame.
void BackendClient::Collect() {
    if (!m_channel || Clock::FrameCount() < m_nextFrameToCollect) return;
    m_nextFrameToCollect = Clock::FrameCount() + 1;
    while (std::optional<std::string> text = m_channel->Receive()) m_arrived.push_back(std::move(*text));
    m_lostAfterThem = m_channel->IsLost();
}

void BackendClient::HandleArrived() {
    while (!m_arrived.empty()) {  // a listener may disconnect, which empties it
        const std::optional<Json> message = Json::Parse(m_arrived.front(), c_maxMessageDepth);
        m_arrived.pop_front();
        if (message) Handle(*message);
    }
    if (m_lostAfterThem) RetryLater();
}

void BackendClient::Handle(const Json& message) {
    const std::string& type = message["type"].AsString();
    if (!m_available) {
        if (type == "connected") OnConnected(message);
        return;
    }
    if (type == "answer") return OnAnswer(message);
    Traffic::Instance().pushReceived.Raise(message);
    if (type == "push") {
        ScriptMessage push{message};
        push.body.Erase("type");
        scriptMessage.Raise(push);
    } else if (type == "sessionTerminated") {
        EndSession();
    } else if (type == "matchFound") {
        matchFound.Raise(MatchFound::From(message["body"]));
    } else if (type == "matchNotFound") {
        matchNotFound.Raise({message.Has("error"), message["messageId"].AsString()});
    }
}

void BackendClient::OnConnected(const Json& message) {
    m_available = true;
    m_failedAttempts = 0;
    m_userId = message["userId"].AsString();
    SendWaiting();
    if (IsAuthenticated()) {
        m_tokenInUse = m_presentedToken;
        authenticated.Raise(message["userId"].AsString());
    } else if (message["tokenRefused"].AsBool()) {
        m_presentedToken == m_tokenInUse ? EndSession() : SaveToken({});
    }
}

void BackendClient::OnAnswer(const Json& message) {
    // Taken out first: a listener of the notice may reset the client, and this answer has come all the same.
    auto answered = m_pending.extract(message["id"].AsInt());
    // Also when the sign-in has timed out meanwhile: the server acts for that player from now on.
    if (message["token"].IsString()) {
        SaveToken(message["token"].AsString());
        m_userId = message["userId"].AsString();
        authenticated.Raise(message["userId"].AsString());
    }
    if (!answered || !answered.mapped().callback) return;
    engine::Guarded(nullptr, "a request's callback", [&] { answered.mapped().callback({message["body"]}); });
}

void BackendClient::EndSession() {
    m_userId.clear();
    SaveToken({});
    sessionTerminated.Raise();
}

void BackendClient::SaveToken(const std::string& token) {
    m_tokenInUse = token;
    engine::Guarded(nullptr, "saving the session", [&] {
        const std::string key = settings.keyPrefix + c_tokenKey;
        token.empty() ? m_secrets.Delete(key) : m_secrets.Set(key, token);
    });
}

void BackendClient::SendWaiting() {
    if (!m_available) return;
    for (auto& [id, pending] : m_pending) {
        if (pending.stage != Pending::Stage::Waiting) continue;
        const bool hasWaited = pending.frame < Clock::FrameCount();
        if (hasWaited && pending.countdown.HasRunOut()) continue;
        pending.stage = Pending::Stage::Sent;
        m_channel->Send(std::move(pending.message), Delivery::Reliable);
    }
}

void BackendClient::FailOverdue() {
    std::vector<Pending> overdue;
    for (auto next = m_pending.begin(); next != m_pending.end();) {
        Pending& pending = next->second;
        const bool mayComplete = pending.frame < Clock::FrameCount();
        if (mayComplete && (pending.stage == Pending::Stage::Failed || pending.countdown.HasRunOut())) {
            overdue.push_back(std::move(pending));
            next = m_pending.erase(next);
        } else {
            ++next;
        }
    }
    for (const Pending& pending : overdue) {
        if (!pending.callback) continue;
        engine::Guarded(nullptr, "a request's callback",
                        [&] { pending.callback(BackendAnswer::Failure(pending.error)); });
    }
}

}  // namespace services

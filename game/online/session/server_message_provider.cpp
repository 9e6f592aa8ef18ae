/*
 * Passes script messages from the backend client on to the registered listeners. The provider
 * subscribes to the client when it begins and unsubscribes when it ends, which follows the sign-in
 * state. The listeners lie in process state instead of the provider, so the static calls work
 * without an instance and the list outlasts it.
 */
#include "game/online/session/server_message_provider.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/online/session/game_server_backend.h"
#include "services/backend/backend_client.h"

namespace {

struct PushListeners {
    bool Has(const ServerMessageProvider::ServerMessageListener& listener) const {
        return std::ranges::find(all, listener) != all.end();
    }
    std::vector<ServerMessageProvider::ServerMessageListener> all;
};

}  // namespace

void ServerMessageProvider::Describe(engine::TypeBuilder<ServerMessageProvider>& type) {
    type.Class<Provider>("ServerMessageProvider");
}

void ServerMessageProvider::AddServerMessageListener(const ServerMessageListener& listener) {
    PushListeners& listeners = engine::ProcessState<PushListeners>();
    // Entries that no longer test true are swept out at each addition, which keeps the list from
    // growing with dead ones.
    std::erase_if(listeners.all, [](const ServerMessageListener& known) { return !known; });
    if (!listeners.Has(listener)) listeners.all.push_back(listener);
}

void ServerMessageProvider::RemoveServerMessageListener(const ServerMessageListener& listener) {
    std::erase(engine::ProcessState<PushListeners>().all, listener);
}

bool ServerMessageProvider::ShouldRun() const {
    return GameServerBackend::IsSignedIn();
}

void ServerMessageProvider::BeginPerformOperation() {
    m_subscription = services::BackendClient::Current().scriptMessage.Add(
        WhileAlive(this, &ServerMessageProvider::ScriptMessageListener));
}

void ServerMessageProvider::EndPerformOperation() {
    services::BackendClient::Current().scriptMessage.Remove(m_subscription);
}

void ServerMessageProvider::ScriptMessageListener(const services::ScriptMessage& message) {
    // Object data is dispatched first, even from a message with errors or without a code; only the
    // listeners are spared those.
    if (message.Data().IsObject())
        Messaging::Dispatch(Messages::OnBackEndResponseOrMessageReceived, message.DataJson());
    if (message.HasErrors() || message.ExtCode().empty()) return;
    const PushListeners& listeners = engine::ProcessState<PushListeners>();
    // The loop runs over a copy, since a listener may add or remove others. If A removes B during
    // a message, the Has test skips B; one added meanwhile waits for the next message.
    for (const ServerMessageListener& listener : std::vector(listeners.all)) {
        if (listener && listeners.Has(listener)) listener(message);
    }
}

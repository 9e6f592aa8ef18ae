#pragma once

#include <vector>

#include "engine/types/event.h"
#include "game/core/messages/bound_callback.h"
#include "game/core/services/provider.h"
#include "services/backend/messages.h"

// Hands the server's pushes to everyone who listens, while the player is signed in. A listener tests the code itself.
//
//     ServerMessageProvider::AddServerMessageListener({this, &QuestsProvider::BackEndServerMessageListener});
class ServerMessageProvider : public QM::Provider<ServerMessageProvider> {
public:
    static void Describe(engine::TypeBuilder<ServerMessageProvider>& type);
    using ServerMessageListener = QM::BoundCallback<const services::ScriptMessage&>;

    // A listener is held once, across sign-outs, and may be added before the provider exists.
    static void AddServerMessageListener(const ServerMessageListener& listener);
    static void RemoveServerMessageListener(const ServerMessageListener& listener);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override;

private:
    void ScriptMessageListener(const services::ScriptMessage& message);

    engine::Event<>::Token m_subscription = 0;
};

#pragma once

#include <functional>
#include <string>

#include "game/core/services/installed.h"
#include "services/backend/messages.h"

// Carries requests to the backend and answers back. A developer's tool may take longer over it, or lose one on the way.
class RequestDisruption : public QM::Installed<RequestDisruption> {
public:
    using Answered = std::function<void(const services::BackendAnswer&)>;
    using Send = std::function<void(Answered)>;

    virtual ~RequestDisruption() = default;
    virtual void Carry(const std::string& /*request*/, Send send, Answered answered) { send(std::move(answered)); }
};

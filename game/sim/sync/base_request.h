#pragma once

#include <functional>
#include <string>

#include "game/core/data/data_object.h"
#include "game/core/services/installed.h"

// One question to the backend: an event by its key, with named attributes.
class BaseRequest {
public:
    explicit BaseRequest(std::string eventKey) : m_eventKey(std::move(eventKey)) {}
    const std::string& EventKey() const { return m_eventKey; }
    const QM::QMDataObject& Attributes() const { return m_attributes; }

protected:
    QM::QMDataObject m_attributes;

private:
    std::string m_eventKey;
};

// Sends requests. The online services implement it; without them nothing is sent and no answer comes.
class RequestTracker : public QM::Installed<RequestTracker> {
public:
    // `scriptData` is none when the answer is an error.
    using Callback = std::function<void(const QM::QMDataObjectPtr& scriptData)>;

    virtual ~RequestTracker() = default;
    virtual void Send(const BaseRequest& /*request*/, Callback /*callback*/, bool /*retryOnTimeout*/,
                      int /*maxRetryAttempts*/) {}
};

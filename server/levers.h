#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "services/json.h"

namespace server {

// What a test can make a server do. Nothing of it can be reached over the wire.
class Levers {
public:
    struct SeenRequest {
        std::string userId;
        std::string key;
        services::Json attributes;  // without secrets; null when the request was longer than 4 KB
    };
    struct QueuedSearch {
        std::string userId;
        std::string shortCode;
        std::string matchGroup;
    };

    // Each is used up by the next request of that key, from anybody; several for one key take turns.
    virtual void LoseNextRequest(std::string key) = 0;
    virtual void LoseNextAnswer(std::string key) = 0;                    // the rule runs, and its pushes arrive
    virtual void DelayNext(std::string key, int64_t milliseconds) = 0;   // and all behind it on its connection
    virtual void FailNext(std::string key, services::Json error) = 0;    // a text stands for {"error": text}
    virtual void AnswerNextWith(std::string key, std::string body) = 0;  // the whole answer's text, as it is

    virtual void Push(const std::string& userId, const std::string& extCode, services::Json data) = 0;
    virtual void SendText(const std::string& userId, const std::string& message) = 0;
    virtual void EndSessions(const std::string& userId) = 0;   // and tells that player's connections
    virtual void RefuseTokens(const std::string& userId) = 0;  // from the next connection on
    virtual void SetOffline(bool offline) = 0;                 // drops all connections, and takes no new ones

    // Edits "definitions" or a file of content/server/ ("properties", "versions", ...) for this run. Raises
    // std::runtime_error, and changes nothing, when the data would have a fault.
    virtual void ChangeData(const std::string& file, const std::function<void(services::Json&)>& edit) = 0;
    virtual void MoveClock(int64_t milliseconds) = 0;
    virtual void Seed(uint64_t seed) = 0;

    virtual std::vector<SeenRequest> RequestsSeen() const = 0;  // the last thousand, oldest first
    virtual std::vector<QueuedSearch> Queue() const = 0;
    virtual int64_t TakeDatabaseSteps() = 0;  // how much the database has worked since the last call, on any machine

protected:
    ~Levers() = default;
};

}  // namespace server

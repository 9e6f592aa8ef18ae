#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "services/json.h"

// What the game asks of the backend, and what it hears from it. docs/backend.md lists the events.
namespace services {

struct BackendRequest {
    // Attributes that are no JSON object are never sent: the request completes with an error.
    static BackendRequest Event(std::string eventKey, std::string_view attributesJson = "{}");
    static BackendRequest Registration(std::string displayName, std::string userName, std::string password,
                                       std::string_view scriptDataJson = "{}");
    static BackendRequest Authentication(std::string userName, std::string password);
    // The platform is "GY" or "FB".
    static BackendRequest SocialConnect(std::string platform, std::string credential, std::string displayName,
                                        bool swap);
    static BackendRequest AccountDetails();
    static BackendRequest ChangeDisplayName(std::string displayName);
    static BackendRequest ChangeCredentials(std::string userName, std::string newPassword);
    static BackendRequest PropertySet(std::string shortCode);
    static BackendRequest Matchmaking(std::string shortCode, std::string matchGroup, bool cancel = false);

    std::optional<std::string> EventKey() const;  // none for the account requests

    std::string key;
    Json attributes = Json::Object();
};

struct BackendAnswer {
    static BackendAnswer Failure(std::string error);

    bool HasErrors() const { return body.Has("error"); }
    const std::string& Error() const { return body["error"]["error"].AsString(); }  // "timeout" when none came
    std::string ErrorJson() const;                                                  // empty without errors
    bool HasScriptData() const { return ScriptData().IsObject(); }
    const Json& ScriptData() const { return body["scriptData"]; }
    std::string ScriptDataJson() const;  // empty without script data
    std::string WholeJson() const { return body.ToText(); }

    Json body;
};

// A push of the server.
struct ScriptMessage {
    bool HasErrors() const { return body.Has("error"); }
    const std::string& ExtCode() const { return body["extCode"].AsString(); }
    const Json& Data() const { return body["data"]; }
    std::string DataJson() const { return Data().ToText(); }
    std::string WholeJson() const { return body.ToText(); }

    Json body;
};

struct MatchFound {
    struct Participant {
        std::string userId;
        std::optional<int> peerId;
        std::string displayName;
    };
    static MatchFound From(const Json& body);

    bool hasErrors = false;
    std::string matchId;
    std::vector<Participant> participants;
    std::string relayAddress;
    std::string matchToken;  // secret
};

struct MatchNotFound {
    bool hasErrors = false;
    std::string messageId;
};

}  // namespace services

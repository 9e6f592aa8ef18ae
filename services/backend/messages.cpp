/*
 * Builds the requests to the backend and unpacks what it sends back. Each request is a key with
 * JSON attributes, and a leading dot in the key marks an account request, which EventKey tells
 * from an event of the game. Answers stay JSON: the methods of BackendAnswer look into the body at
 * each call, while MatchFound::From copies the fields out once.
 */
#include "services/backend/messages.h"

namespace services {

BackendRequest BackendRequest::Event(std::string eventKey, std::string_view attributesJson) {
    // Text that doesn't parse becomes Json(), not an empty object, so that the request fails
    // instead of going out without its attributes.
    return {std::move(eventKey), Json::Parse(attributesJson).value_or(Json())};
}

BackendRequest BackendRequest::Registration(std::string displayName, std::string userName, std::string password,
                                            std::string_view scriptDataJson) {
    const std::optional<Json> scriptData = Json::Parse(scriptDataJson);
    // Bad script data spoils the whole request, so that no account is registered without it. Only
    // text that doesn't parse is caught here: "[1]" is passed on as it stands.
    if (!scriptData) return {".registration", Json()};
    return {".registration", Json::Object({{"displayName", std::move(displayName)},
                                           {"userName", std::move(userName)},
                                           {"password", std::move(password)},
                                           {"scriptData", *scriptData}})};
}

BackendRequest BackendRequest::Authentication(std::string userName, std::string password) {
    return {".authentication", Json::Object({{"userName", std::move(userName)}, {"password", std::move(password)}})};
}

BackendRequest BackendRequest::SocialConnect(std::string platform, std::string credential, std::string displayName,
                                             bool swap) {
    return {".socialConnect", Json::Object({{"platform", std::move(platform)},
                                            {"credential", std::move(credential)},
                                            {"displayName", std::move(displayName)},
                                            {"swap", swap ? 1 : 0}})};
}

BackendRequest BackendRequest::AccountDetails() {
    // The attributes keep their default, an empty object, so this request can be sent.
    return {".accountDetails"};
}

BackendRequest BackendRequest::ChangeDisplayName(std::string displayName) {
    return {".changeUserDetails", Json::Object({{"displayName", std::move(displayName)}})};
}

BackendRequest BackendRequest::ChangeCredentials(std::string userName, std::string newPassword) {
    // The same key as for a new display name: the attributes alone say what is to change.
    return {".changeUserDetails",
            Json::Object({{"userName", std::move(userName)}, {"newPassword", std::move(newPassword)}})};
}

BackendRequest BackendRequest::PropertySet(std::string shortCode) {
    return {".propertySet", Json::Object({{"shortCode", std::move(shortCode)}})};
}

BackendRequest BackendRequest::Matchmaking(std::string shortCode, std::string matchGroup, bool cancel) {
    Json attributes = Json::Object({{"shortCode", std::move(shortCode)}, {"matchGroup", std::move(matchGroup)}});
    // The action is there only to cancel; a search goes out without it.
    if (cancel) attributes["action"] = "cancel";
    return {".matchmaking", std::move(attributes)};
}

std::optional<std::string> BackendRequest::EventKey() const {
    // ".matchmaking" gives none, "matchmaking" gives itself.
    return key.starts_with('.') ? std::nullopt : std::optional(key);
}

BackendAnswer BackendAnswer::Failure(std::string error) {
    // Nested twice, as in {"error": {"error": "timeout"}}: HasErrors looks for the outer one,
    // Error reads the inner.
    return {Json::Object({{"error", Json::Object({{"error", std::move(error)}})}})};
}

std::string BackendAnswer::ErrorJson() const {
    return HasErrors() ? body["error"].ToText() : std::string();
}

std::string BackendAnswer::ScriptDataJson() const {
    return HasScriptData() ? ScriptData().ToText() : std::string();
}

MatchFound MatchFound::From(const Json& body) {
    MatchFound match;
    match.hasErrors = body.Has("error");
    match.matchId = body["matchId"].AsString();
    match.relayAddress = body["relayAddress"].AsString();
    match.matchToken = body["matchToken"].AsString();
    for (const Json& listed : body["participants"].Items()) {
        Participant& participant = match.participants.emplace_back();
        participant.userId = listed["userId"].AsString();
        participant.displayName = listed["displayName"].AsString();
        // An id that is missing or no integer stays empty. It must not become 0, which is the
        // relay's own number.
        if (listed["peerId"].IsInt()) participant.peerId = static_cast<int>(listed["peerId"].AsInt());
    }
    return match;
}

}  // namespace services

#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"
#include "game/core/services/singleton.h"
#include "game/online/requests/base_request.h"
#include "game/social/model/players/social_player.h"
#include "services/backend/messages.h"

// --- Requests and pushes

struct Player_UpdatePresenceRequest : BaseRequest {
    explicit Player_UpdatePresenceRequest(const std::string& presenceString) : BaseRequest("Player_UpdatePresence") {
        SetEventAttribute("presenceString", presenceString);
    }
};
struct Player_UpdateMessageListeningRequest : BaseRequest {
    explicit Player_UpdateMessageListeningRequest(bool interestedInPresenceUpdates)
        : BaseRequest("Player_UpdateMessageListening") {
        SetEventAttribute("interestedInPresenceUpdates", interestedInPresenceUpdates);
    }
};

struct UpdatedSocialPlayer {
    void Fields(RecordFields& field) { field("player", player); }
    std::optional<SocialPlayerData> player;
};
using SocialPlayerUpdateMessage = BaseMessage<UpdatedSocialPlayer>;  // "socialPlayerUpdate"

struct UpdatedPresence {
    void Fields(RecordFields& field) { field("id", id)("presence", presence)("online", online); }

    std::string id;
    std::string presence;
    bool online = false;
};
using SocialPlayerPresenceMessage = BaseMessage<UpdatedPresence>;  // "socialPlayerPresence"

// --- Who tells and hears it

// Tells the guild what the player is doing, and hears what its members do. Whoever begins something else says so to
// OwnPresence, which lies lower.
class SocialPlayerProvider : public QM::Provider<SocialPlayerProvider> {
public:
    static void Describe(engine::TypeBuilder<SocialPlayerProvider>& type);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;

private:
    void OnApplicationFocusChanged(bool hasFocus);
    void OnServerMessage(const services::ScriptMessage& message);

    QM::Listening m_listening;
    std::string m_knownCode;  // what the store was last told
    bool m_repostPresenceRequired = false;
    float m_repostPresenceTimer = 0;  // seconds of game time until the next regular post
};

// Whether the player looks at the guild's members, so that the backend tells what they do.
class SocialPresenceModel : public QM::Singleton<SocialPresenceModel> {
public:
    static void Describe(engine::TypeBuilder<SocialPresenceModel>& type);

    bool IsInterested() const { return m_isInterested; }  // as the backend knows it
    void MarkInterested(bool isInterested);
    std::optional<bool> PopNewValueIfAvailable();         // what the backend must be told now
    void TellAnew() { m_lastTimePushedInterested = {}; }  // a new session's backend may have forgotten it

private:
    struct InterestedUpdate {
        bool newIsInterested = false;
        std::chrono::system_clock::time_point timeCreated;
    };

    bool m_isInterested = false;
    std::optional<InterestedUpdate> m_pendingInterestedUpdate;
    std::chrono::system_clock::time_point m_lastTimePushedInterested;
};

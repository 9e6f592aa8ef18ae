#pragma once

#include <string>

#include "engine/objects/object.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/installed.h"

namespace Messages {
inline constexpr QM::Message<std::string> OnSocialPlayerUpdate{"OnSocialPlayerUpdate"};  // the player's id
inline constexpr QM::Message<> OnAutoRejectAllPrivateMatchInvites{"OnAutoRejectAllPrivateMatchInvites"};
}  // namespace Messages

// What the player is doing, for others to see: "FE" in the front end, "MM" searching, "MP" and "RP" in a match.
class SocialPlayerProvider {
public:
    static const std::string& PresenceString();
    static void SetCurrentPresenceString(std::string presence);
};

// Invitations are not shown while anybody holds a lock.
class PrivateUnrankedMatchInvitePrompt {
public:
    static void SetLock(engine::Object& owner);
    static void RemoveLock(engine::Object& owner);
    static bool IsLocked();
};

enum class PlayerGuildState { Unknown, InGuild, NotInGuild };

// What is known of other players. Until it is handed in, nobody is.
class SocialDataStore : public QM::Installed<SocialDataStore> {
public:
    virtual ~SocialDataStore() = default;
    virtual PlayerGuildState GetPlayerGuildState() const { return PlayerGuildState::NotInGuild; }
    virtual bool IsPlayerInGame(const std::string& /*playerId*/) const { return false; }
};

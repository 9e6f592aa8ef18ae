#pragma once

#include <string>

#include "engine/objects/object.h"

// What the player is doing, for others to see: "FE" in the front end, "MM" searching, "MP" and "RP" in a match.
class OwnPresence {
public:
    static const std::string& Code();
    static void Set(std::string code);
};

// Invitations are not shown while anybody holds a lock.
class PrivateUnrankedMatchInvitePrompt {
public:
    static void SetLock(engine::Object& owner);
    static void RemoveLock(engine::Object& owner);
    static bool IsLocked();
};

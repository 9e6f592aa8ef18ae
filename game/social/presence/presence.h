#pragma once

#include <string>

#include "engine/objects/object.h"

// What the player is doing, for others to see: "FE" in the front end, "MM" searching, "MP" and "RP" in a match.
class OwnPresence {
public:
    static const std::string& Code();
    static void Set(std::string code);
};

// An invitation to a match can't be answered while anybody holds a lock. One ends with its owner at the latest.
class MatchInviteLocks {
public:
    static void Add(engine::Object& owner);  // a second one counts as the same
    static void Remove(engine::Object& owner);
    static bool AnyIsHeld();
};

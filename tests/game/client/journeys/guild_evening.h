#pragma once

#include "tests/game/client/application/real_client.h"

// Evenings with guilds, by the fingers of a player at home. Whoever was cut short goes on where he stands.
void JoinAGuild(RealClient& client);
void TalkInAGuild(RealClient& client);  // writes, gives cards, asks for some, and hurries to ask again
void LeadAGuild(RealClient& client);    // leaves the one before, founds "Owls", and then closes it to strangers

#pragma once

// Names the classes of matchmaking and of the real-time session, and those below them.
void RegisterMatchmakingTypes();

// Makes what must exist before the first sign-in: the session, the player, the match's manager, and what links them.
// The providers must have been made.
void StartOnlineServices();

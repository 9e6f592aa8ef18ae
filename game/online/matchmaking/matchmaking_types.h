#pragma once

// Names the classes of matchmaking and of the real-time session, and those below them.
void RegisterMatchmakingTypes();

// Makes what must exist before the first sign-in: the session, the match's manager, and what links the two. The
// providers must have been made.
void StartOnlineServices();

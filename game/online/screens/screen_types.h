#pragma once

// Names the screens and dialogs of the online services, and the classes below them.
void RegisterOnlineScreenTypes();

// Lets the recovery of left-over results read rewards, which it only knows by name.
void InstallRecoveredRewards();

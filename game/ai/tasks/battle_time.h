#pragma once

#include "game/sim/commands/lockstep_manager.h"

// Seconds of the battle that have run. Opponents count in these: with fewer than four frames a second the engine's game
// time stands still, and the battle goes on.
inline float BattleTime() {
    return static_cast<float>(LockstepManager::Instance()->CurrentFrame()) * LockstepManager::c_frameTime;
}
// Of these, what the latest rendered frame has brought.
inline float BattleDeltaTime() {
    return LockstepManager::Instance()->LastStepsPerFrame() * LockstepManager::c_frameTime;
}

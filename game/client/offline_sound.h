#pragma once

#include <functional>

// A match without an application has no boot and no loading screen. This does what they would for its sound: it makes
// the director and loads the music and the sounds of the arena and of all units. For an OfflineMatch that hasn't run a
// frame yet; the match waits meanwhile, and `runFrame` lets time pass.
void LoadOfflineMatchSound(const std::function<void()>& runFrame);

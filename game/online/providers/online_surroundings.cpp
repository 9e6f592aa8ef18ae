/*
 * Recognises the home screen by looking its class up by name; while that name is unregistered, no
 * screen matches.
 */
#include "game/online/providers/online_surroundings.h"

#include "game/ui/screens/base_screen.h"

bool RecoveredRewards::IsHomeScreen(const BaseScreen& screen) const {
    const engine::TypeInfo* const home = engine::TypeRegistry::Find("HomeScreen");
    return home && screen.Type().IsA(*home);
}

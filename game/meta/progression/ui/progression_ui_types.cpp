#include "game/meta/progression/ui/progression_ui_types.h"

#include "game/meta/progression/ui/ladder/tier_progression_screen.h"

void RegisterProgressionUITypes() {
    engine::TypeRegistry::Add<TierProgressionScreen>();
}

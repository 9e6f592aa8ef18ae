#include "game/meta/progression/progression_types.h"

#include "game/meta/progression/seasons_provider.h"

void RegisterProgressionTypes() {
    engine::TypeRegistry::Add<SeasonsProvider>();
}

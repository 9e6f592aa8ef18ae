#pragma once

#include "engine/time/routine.h"
#include "game/ui/screens/screen_manifest.h"

class ScreenManager;

// Loads and unloads the scenes of screens. A screen that the manifest doesn't map has none.
class ScreenLoader {
public:
    static bool AnyScenesUnloading();

    // Ends when the scene is there and the manager knows its screens.
    static engine::Routine LoadAsync(engine::Ref<ScreenManifest> manifest, ScreenType screenToLoad,
                                     engine::Ref<ScreenManager> screenManager);
    static engine::Routine UnloadAsync(engine::Ref<ScreenManifest> manifest, ScreenType screenToUnload);
};

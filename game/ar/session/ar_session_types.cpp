/*
 * Adds the session's component types to the engine's type registry when called.
 */
#include "game/ar/session/ar_session_types.h"

#include "engine/types/type_info.h"
#include "game/ar/session/ar_controller.h"
#include "game/ar/session/toggle_scale_ar.h"

void RegisterARSessionTypes() {
    engine::TypeRegistry::Add<ARController, ToggleScaleAR>();
}

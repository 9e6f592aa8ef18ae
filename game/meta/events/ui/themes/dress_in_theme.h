#pragma once

#include "engine/objects/scene_object.h"
#include "game/widgets/display/effects/generic_event_ui.h"

// Gives the event to all that wears its theme, on this object and below it.
void DressInTheme(engine::SceneObject& root, const GenericEventUIPtr& eventUI);

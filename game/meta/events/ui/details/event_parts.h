#pragma once

#include "engine/objects/scene_object.h"
#include "game/meta/events/model/data/timed_event_instance.h"

// Gives the event to all that shows it or acts for it, on this object and below it: its theme, its texts and buttons,
// its ladder, deck and goods.
void ShowEventBelow(engine::SceneObject& root, const TimedEventInstancePtr& event);

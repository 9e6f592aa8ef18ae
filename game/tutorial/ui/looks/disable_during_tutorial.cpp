/*
 * Looks at the tutorial progress once per enabling: while the last set is incomplete the whole
 * object goes inactive, and nothing here reactivates it.
 */
#include "game/tutorial/ui/looks/disable_during_tutorial.h"

#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/core/services/tutorial_progress.h"

void DisableDuringTutorial::Describe(engine::TypeBuilder<DisableDuringTutorial>& type) {
    type.Class<engine::Component>("DisableDuringTutorial");
}

void DisableDuringTutorial::OnEnabled() {
    if (!TutorialProgress::Get().IsLastSetComplete()) sceneObject().SetActive(false);
}

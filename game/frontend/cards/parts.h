#pragma once

#include "engine/objects/scene_object.h"

// For the parts that a layout may leave out.
inline void ShowCardPart(const engine::Ref<engine::SceneObject>& part, bool shown) {
    if (part) part->SetActive(shown);
}

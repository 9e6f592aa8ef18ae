#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_builder.h"

// Marks a root object that stays when the application loads its scene: the dialogs, the login screen, the front end,
// the HUDs. A root without it is destroyed at once. QM::SceneProxy is another thing: it names a scene.
class SceneProxy : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SceneProxy>& type) { type.Class<engine::Component>("SceneProxy"); }
};

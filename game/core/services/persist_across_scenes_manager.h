#pragma once

#include <vector>

#include "engine/objects/scene_object.h"

namespace QM {

// Marks objects to survive scene loads, and remembers them.
class PersistAcrossScenesManager {
public:
    static void PersistAcrossScenes(engine::Object& object);  // says so in the log
    // Without a line in the log; with the flag, an object below another one is left alone.
    static void PersistAcrossScenes(engine::Object& object, bool surpressWarningIfNotRootObject);

    static const std::vector<engine::Ref<engine::Object>>& PersistedObjects();
    static void DestroyAll();
};

}  // namespace QM

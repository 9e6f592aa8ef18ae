#include "engine/objects/object_types.h"

#include "engine/objects/scene_object.h"

namespace engine {

void RegisterObjectTypes() {
    TypeRegistry::Add<SceneObject>();
    TypeRegistry::Add<Component>();
    TypeRegistry::Add<Transform>();
}

}  // namespace engine

/*
 * Destroys the component's own scene object on creation, either in every build or in all but
 * development builds.
 */
#include "game/core/components/build_conditional.h"

#include "engine/device/device.h"
#include "engine/objects/scene_object.h"

void DestroyOnAwake::OnCreated() {
    engine::Destroy(&sceneObject());
}

void DestroyIfNotDebugBuild::OnCreated() {
    if (!engine::Device::Current().developmentBuild) engine::Destroy(&sceneObject());
}

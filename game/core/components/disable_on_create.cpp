/*
 * Switches scene objects off on creation: DisableOnCreate those listed in its content field,
 * DisableThisOnCreate the one it sits on.
 */
#include "game/core/components/disable_on_create.h"

#include "engine/objects/scene_object.h"

namespace QM {

void DisableOnCreate::Describe(engine::TypeBuilder<DisableOnCreate>& type) {
    type.Class<engine::Component>("QM.DisableOnCreate");
    ENGINE_FIELDS(m_objectsToDisable);
}

void DisableOnCreate::OnCreated() {
    for (const engine::Ref<engine::SceneObject>& object : m_objectsToDisable) {
        // An entry may be empty or its object already destroyed; the others are still switched
        // off.
        if (object) object->SetActive(false);
    }
}

void DisableThisOnCreate::Describe(engine::TypeBuilder<DisableThisOnCreate>& type) {
    type.Class<engine::Component>("QM.DisableThisOnCreate");
}

void DisableThisOnCreate::OnCreated() {
    sceneObject().SetActive(false);
}

}  // namespace QM

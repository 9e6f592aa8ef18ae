/*
 * A routine started with the component sends one HEAD request to the configured address, looks
 * once per frame whether it is done, and then shows or hides the whole list by its result.
 */
#include "game/platform/ui/widgets/scene_object_toggler_web_url.h"

#include "services/web_request.h"

void SceneObjectTogglerWebURL::Describe(engine::TypeBuilder<SceneObjectTogglerWebURL>& type) {
    type.Class<Component>("SceneObjectTogglerWebURL");
    ENGINE_FIELDS(m_url, m_objectsToToggle);
}

void SceneObjectTogglerWebURL::Toggle(const Objects& objects, bool on) {
    for (const engine::Ref<engine::SceneObject>& object : objects) {
        if (object) object->SetActive(on);
    }
}

engine::Routine SceneObjectTogglerWebURL::Check() {
    const auto request = services::WebRequest::Head(m_url);
    while (!request->IsDone()) co_await engine::NextFrame{};
    // Until here the objects keep the state that they had. An empty error text shows them, any
    // other hides them.
    Toggle(m_objectsToToggle, request->Error().empty());
}

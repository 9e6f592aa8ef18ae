/*
 * Fills the wired fields of a component from the scene around it. For each class of the component
 * and each field that class describes, Setup searches in the field's direction, drops what the
 * field doesn't accept and assigns the rest.
 */
#include "game/core/components/auto_component.h"

#include "engine/objects/scene_object.h"

namespace QM {

namespace {

std::vector<engine::Component*> Search(const engine::SceneObject& object, const engine::WiredField& field) {
    const auto inactive = field.includeInactive ? engine::Inactive::Include : engine::Inactive::Skip;
    switch (field.direction) {
        case engine::SearchDirection::Down:
            return object.GetComponentsBelow<engine::Component>(inactive);
        case engine::SearchDirection::Up:
            // A single field never takes a component of an inactive ancestor.
            return object.GetComponentsAbove<engine::Component>(field.isList ? inactive : engine::Inactive::Skip);
        // Leaves the switch for the search on the object itself, at the end.
        case engine::SearchDirection::Here:
            break;
    }
    return object.GetComponents<engine::Component>();
}

}  // namespace

void AutoComponent::Setup(engine::Component& component) {
    // Climbs from the component's own class through its bases, so that inherited wired fields are
    // filled too.
    for (const engine::TypeInfo* type = &component.Type(); type; type = type->Base()) {
        for (const engine::WiredField& field : type->OwnWiredFields()) {
            std::vector<engine::Component*> found = Search(component.sceneObject(), field);
            // The search returns components of every class, so the field's own test picks the
            // fitting ones.
            std::erase_if(found, [&](const engine::Component* candidate) { return !field.accepts(*candidate); });
            field.assign(component, found);
        }
    }
}

}  // namespace QM

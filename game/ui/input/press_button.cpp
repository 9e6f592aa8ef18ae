/*
 * Clicks a button by name from code: finds the object, then triggers the first kind of button
 * component it carries, in a fixed order. Nothing here asks PointerInputModule_QM, so its blocks
 * and tag restrictions aren't consulted on the way.
 */
#include "game/ui/input/press_button.h"

#include "engine/canvas/button.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_object.h"
#include "game/ui/input/buttons/styled_button.h"

namespace {

engine::SceneObject* FindActiveBelow(const engine::SceneObject& root, const std::string& name) {
    for (const engine::Transform* place : root.GetComponentsBelow<engine::Transform>()) {
        if (place->Name() == name) return &place->sceneObject();
    }
    return nullptr;
}

}  // namespace

bool PressButton(const std::string& panelObj, const std::string& buttonObj) {
    // Without a panel the button is looked up directly; with one, the panel must be found first,
    // and the button is then sought only below it.
    const engine::SceneObject* found = engine::Scenes::FindObject(panelObj.empty() ? buttonObj : panelObj);
    if (found && !panelObj.empty()) found = FindActiveBelow(*found, buttonObj);
    if (!found) return false;
    if (auto* const plain = found->GetComponent<engine::Button>()) {
        plain->OnClick().Raise();
    } else if (auto* const styled = found->GetComponent<StyledButton>()) {
        engine::PointerEvent click;
        styled->OnPointerClick(click);
    } else if (auto* const handler = found->GetComponent<ButtonHandler>()) {
        handler->Clicked();
    } else {
        return false;
    }
    return true;
}

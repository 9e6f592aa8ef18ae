/*
 * Walks every scene object in the content files and lists the buttons that lack a visible press or
 * a sound. Each file's objects are searched downwards, each object is first judged to be a button
 * or not, and only then tested for its two answers. The faults are gathered as readable lines in
 * one list, which stays empty when there is nothing to report.
 */
#include "game/widgets/button_check.h"

#include "engine/canvas/toggle.h"
#include "engine/content/content.h"
#include "engine/content/objects_in_file.h"
#include "game/ui/input/buttons/slide_toggle.h"
#include "game/ui/skin/button_motion.h"
#include "game/ui/skin/press_feedback.h"
#include "game/widgets/navigation/carousel_parts.h"
#include "game/widgets/navigation/lists/list_snap_button.h"
#include "game/widgets/navigation/tabs/stats_tabs.h"
#include "game/widgets/navigation/tabs/tab_group.h"

namespace {

// One of the kinds is enough: a null component counts as false, and the fold stops at the first
// one found.
template <class... Kinds>
bool HasAnyOf(const engine::SceneObject& object) {
    return (object.GetComponent<Kinds>() || ...);
}

// Whoever leads them plays their sound, and only when the page changes.
bool IsATab(const engine::SceneObject& object) {
    return HasAnyOf<UITabButton, UIStatsTab, ListSnapButton, NavBarButtonLockHandler>(object);
}

// A ground behind a panel, on which a tap dismisses or skips, is no button to the player.
bool IsAButton(const engine::SceneObject& object) {
    // The exact name decides before any component is looked at, so a Shade that carries a Button
    // is still skipped.
    if (object.Name() == "Shade" || object.Name() == "Vignette") return false;
    return IsATab(object) || HasAnyOf<engine::Button, engine::Toggle, StyledButton>(object);
}

// Having the component isn't enough outside tabs: a StyledButton or PressFeedback counts only if
// its Sounds() says so.
bool SoundsWhenClicked(const engine::SceneObject& object) {
    const auto* const styled = object.GetComponent<StyledButton>();
    const auto* const feedback = object.GetComponent<PressFeedback>();
    return IsATab(object) || (styled && styled->Sounds()) || (feedback && feedback->Sounds());
}

void CheckButtonsBelow(const engine::SceneObject& root, const std::string& file, std::vector<std::string>& faults) {
    // Inactive objects are included, so that buttons hidden at first are checked as well.
    for (const engine::Transform* place : root.GetComponentsBelow<engine::Transform>(engine::Inactive::Include)) {
        const engine::SceneObject& object = place->sceneObject();
        if (!IsAButton(object)) continue;
        const std::string button = "content/" + file + ".json: the button \"" + object.Name() + "\"";
        // The two tests are independent, so one button can add two faults. A plain Button with
        // only ButtonMotion passes this one and fails the next.
        if (!HasAnyOf<ButtonMotion, PressFeedback, UISlideToggle>(object)) faults.push_back(button + " shows no press");
        if (!SoundsWhenClicked(object)) faults.push_back(button + " has no sound");
    }
}

}  // namespace

std::vector<std::string> CheckButtons() {
    std::vector<std::string> faults;
    for (const std::string& path : engine::Content::Paths("")) {
        for (engine::Object* loaded : engine::ObjectsInFile(path)) {
            // Objects of other types in a file give null here and are passed over.
            if (const auto* root = dynamic_cast<engine::SceneObject*>(loaded)) CheckButtonsBelow(*root, path, faults);
        }
    }
    return faults;
}

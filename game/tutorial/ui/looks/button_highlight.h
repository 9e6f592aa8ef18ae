#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/objects/scene_object.h"
#include "game/tutorial/ui/looks/button_highlight_manager.h"
#include "game/ui/text/tag.h"

// A ring or a hand over something that a lesson speaks of. It lies on the tagged object, and tells when one of the
// buttons there is pressed.
class FTUE_ButtonHighlight : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FTUE_ButtonHighlight>& type);

    void Initialise(const std::string& uiTagName, bool overwriteUISort);  // after its callbacks were added
    void Cleanup();

    const std::string& TagName() const { return m_uiTagName; }
    bool LiesOn(const UITag& tag) const { return m_target == &tag; }

    std::vector<HighlightActionComplete> OnComplete;

private:
    void HandleButtonPressed();
    template <class Button, class EventOf>
    void ListenTo(const engine::SceneObject& target, EventOf eventOf);

    HighlightType m_hintType = HighlightType::Undefined;
    engine::Ref<engine::SceneObject> m_backgroundFade;  // may be absent; it goes with the highlight

    std::string m_uiTagName;
    engine::Ref<UITag> m_target;
    std::vector<std::function<void()>> m_stopListening;
};

#pragma once

#include <string>

#include "engine/canvas/text_label.h"

// Stands in for a locked screen, and says why it is locked.
class LockedScreenOverlay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LockedScreenOverlay>& type);

    void Init(const std::string& titleText, const std::string& bodyText);  // in the player's language
    void ToggleScreenOverlay(bool enabled);
    bool OverlayActive() const { return m_visualRoot && m_visualRoot->IsActive(); }

private:
    engine::Ref<engine::SceneObject> m_visualRoot;
    engine::Ref<engine::SceneObject> m_screenVisualsRoot;
    engine::Ref<engine::TextLabel> m_titleText;
    engine::Ref<engine::TextLabel> m_bodyText;
};

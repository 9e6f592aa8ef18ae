/*
 * Swaps a screen's own visuals for a locked view with a title and a body, skipping whichever of
 * these parts is not set.
 */
#include "game/ui/overlays/locked_screen_overlay.h"

void LockedScreenOverlay::Describe(engine::TypeBuilder<LockedScreenOverlay>& type) {
    type.Class<engine::Component>("LockedScreenOverlay");
    ENGINE_FIELDS(m_visualRoot, m_screenVisualsRoot, m_titleText, m_bodyText);
}

void LockedScreenOverlay::Init(const std::string& titleText, const std::string& bodyText) {
    if (m_titleText) m_titleText->SetText(titleText);
    if (m_bodyText) m_bodyText->SetText(bodyText);
}

void LockedScreenOverlay::ToggleScreenOverlay(bool enabled) {
    if (m_visualRoot) m_visualRoot->SetActive(enabled);
    // Gets the opposite state, so the two roots are not shown together.
    if (m_screenVisualsRoot) m_screenVisualsRoot->SetActive(!enabled);
}

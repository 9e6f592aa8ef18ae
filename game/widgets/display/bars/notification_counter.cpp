/*
 * Draws a badge from two inputs, the display to show and a visibility switch. Both setters store
 * their input and call Refresh, which redraws the whole badge from the stored state, so they may
 * be called in any order. The first Refresh also looks up the text and images below the badge's
 * parent object.
 */
#include "game/widgets/display/bars/notification_counter.h"

#include <string>
#include <utility>

#include "game/widgets/parts.h"

void UINotificationCounter::Describe(engine::TypeBuilder<UINotificationCounter>& type) {
    type.Class<engine::Component>("UINotificationCounter");
    ENGINE_FIELDS(m_notificationParent);
    type.Operation("SetCounterVisible", &UINotificationCounter::SetCounterVisible);
}

void UINotificationCounter::SetNotificationCounterDisplay(std::optional<NotificationDisplay> display) {
    m_activeDisplay = std::move(display);
    Refresh();
}

void UINotificationCounter::SetCounterVisible(bool visible) {
    m_isVisible = visible;
    Refresh();
}

void UINotificationCounter::FindParts() {
    m_notificationText = m_notificationParent->GetComponentBelow<UIText>(engine::Inactive::Include);
    for (engine::Image* image : m_notificationParent->GetComponentsBelow<engine::Image>(engine::Inactive::Include)) {
        // The search also returns the image on the parent itself, which is the background. The
        // first image found further down is the slot for the sprite.
        if (m_notificationParent == &image->sceneObject()) {
            m_notificationBackground = image;
        } else if (!m_notificationSprite) {
            m_notificationSprite = image;
        }
    }
    // This value also marks the parts as found, so it is set even without a background; otherwise
    // Refresh would search again on each call.
    m_defaultBackgroundColor =
        m_notificationBackground ? m_notificationBackground->GetColor() : engine::Color{1, 0, 1, 1};
}

void UINotificationCounter::Refresh() {
    if (!m_defaultBackgroundColor) FindParts();
    // A count of 0 hides the badge unless a sprite comes with it.
    const bool visible =
        m_activeDisplay && m_isVisible && (m_activeDisplay->count >= 1 || m_activeDisplay->optionalSprite);
    m_notificationParent->SetActive(visible);
    if (!visible) return;

    const NotificationDisplay& display = *m_activeDisplay;
    // Without an image to hold the sprite, the number is shown instead.
    const bool showsSprite = display.optionalSprite && m_notificationSprite;
    if (!showsSprite) {
        // With c_maxValue at 9, a count of 8 reads "8" and a count of 9 or 12 reads "9+".
        m_notificationText->SetText(display.count < c_maxValue ? std::to_string(display.count)
                                                               : std::to_string(c_maxValue) + "+");
    }
    ShowPart(m_notificationText, !showsSprite);
    // Falling back to the default also undoes the colour of an earlier display.
    if (m_notificationBackground)
        m_notificationBackground->SetColor(display.backgroundColor.value_or(*m_defaultBackgroundColor));
    if (showsSprite) m_notificationSprite->SetSprite(display.optionalSprite);
    ShowPart(m_notificationSprite, showsSprite);
}

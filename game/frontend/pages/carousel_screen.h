#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/raycaster.h"
#include "game/core/messages/listening.h"
#include "game/frontend/pages/messages.h"
#include "game/ui/overlays/locked_screen_overlay.h"
#include "game/ui/screens/base_screen.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/navigation/carousel_overlay.h"

class TutorialSet;

// One of the six pages of the main menu. It follows the carousel, and is locked by the client's version, the tutorial
// or the player's level. Its template extends "frontend/page".
class CorvaneCarouselScreen : public BaseScreen, public engine::CanvasNotices {
public:
    static void Describe(engine::TypeBuilder<CorvaneCarouselScreen>& type);

    using NotificationDisplay = UINotificationCounter::NotificationDisplay;

    // None, or -1, for what isn't a living page.
    static CorvaneCarouselScreen* GetScreen(int index);
    static CorvaneCarouselScreen* GetScreen(std::string_view screenName);  // of its object
    static int GetIndex(const CorvaneCarouselScreen* screen);
    static int GetIndex(ScreenType exactType);
    static CarouselOverlay* SharedOverlay();

    bool IsLocked() const { return m_lockedOverlay && m_lockedOverlay->OverlayActive(); }
    bool IsDisabled() const { return m_isDisabled; }
    void SetIsDisabled(bool disabled) { m_isDisabled = disabled; }
    void DisableScreen(const std::string& titleText, const std::string& bodyText);  // in the player's language
    void EnableScreen();
    void SetScreenLockState();

    void SetToastSuppressed(bool suppressed) const;
    virtual std::optional<NotificationDisplay> GetNotificationDisplay() const { return std::nullopt; }  // on its tab

    // Overrides call them.
    void GoBack() override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnCreated() override;
    void OnLateUpdate() override;
    void OnRectSizeChanged() override { FollowCarousel(); }
    void OnDestroyed() override;

private:
    void FollowCarousel();
    void LockForTutorial();
    void LockBelowLevel(int unlockLevel);
    void OnTutorialSetComplete(const TutorialSet* set);

    int m_screenIndex = 0;
    engine::Ref<LockedScreenOverlay> m_lockedOverlay;

    engine::Ref<engine::CanvasRaycaster> m_graphicRaycaster;
    bool m_isDisabled = false;
    QM::Listening m_listening;
};

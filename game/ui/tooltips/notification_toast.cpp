/*
 * Decides when a toast shows, and hides it again after a while. RequestRefreshUI marks a refresh
 * as pending; RefreshUI runs once loading screens are finished, asks the subclass for a message
 * and hands the result to SetVisible. That plays the tween, records the toast as seen and starts
 * the AutoDismiss countdown, whose handle also tells whether the toast is shown. Seen and
 * suppressed toasts are kept per process, so they outlive the component.
 */
#include "game/ui/tooltips/notification_toast.h"

#include <cmath>
#include <set>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweenable.h"
#include "game/ui/ui_surroundings.h"

namespace {

struct ToastRecords {
    // Keyed by screen and id together: the same id on two screens makes two separate entries.
    std::set<std::pair<ScreenType, std::string>> seen, suppressed;
};

}  // namespace

void AbstractNotificationToast<>::Describe(engine::TypeBuilder<AbstractNotificationToast>& type) {
    type.Class<engine::Component>("AbstractNotificationToast");
    ENGINE_FIELDS(m_messageText, m_rootTween, m_secondsBeforeAutoDismiss, m_allowDisplayIfAlreadyOnAssociatedScreen,
                  m_flippableTransforms);
}

bool AbstractNotificationToast<>::ToastSeen() const {
    return engine::ProcessState<ToastRecords>().seen.contains({AssociatedScreen(), ToastId()});
}

bool AbstractNotificationToast<>::ToastSuppressed() const {
    return engine::ProcessState<ToastRecords>().suppressed.contains({AssociatedScreen(), ToastId()});
}

void AbstractNotificationToast<>::SetToastSuppressed(bool suppress) {
    auto& suppressed = engine::ProcessState<ToastRecords>().suppressed;
    if (suppress) {
        suppressed.emplace(AssociatedScreen(), ToastId());
    } else {
        suppressed.erase({AssociatedScreen(), ToastId()});
        // Only lifting the suppression asks for a refresh; setting it takes effect at the next
        // one.
        RequestRefreshUI();
    }
}

// --- Showing and hiding

void AbstractNotificationToast<>::RequestRefreshUI() {
    const BaseScreen* const current = ScreenManager::Instance() ? ScreenManager::Instance()->CurrentScreen() : nullptr;
    // Screens derived from the associated one count, too. With no current screen the player counts
    // as elsewhere.
    const bool isThere = current && current->Type().IsA(*AssociatedScreen());
    // A request refused because the player is there isn't remembered; someone has to ask again
    // later.
    if (m_pendingUiRefresh || (isThere && !m_allowDisplayIfAlreadyOnAssociatedScreen)) return;
    m_pendingUiRefresh = true;
    if (UILoadingScreens::Get().AreFinished()) RefreshUI();
}

void AbstractNotificationToast<>::RefreshUI() {
    m_pendingUiRefresh = false;
    // A suppressed toast doesn't even ask the subclass, and is hidden like one without a message.
    const std::optional<std::string> message = ToastSuppressed() ? std::nullopt : DetermineMessageToShow();
    if (message && !message->empty()) m_messageText->SetText(*message);
    SetVisible(message.has_value());
}

void AbstractNotificationToast<>::SetVisible(bool visible) {
    // Showing a toast that is already up thus starts its countdown anew.
    StopRoutine(m_autoDismiss);
    if (!m_rootTween) return;
    // An inactive toast can't animate: hiding jumps to the end, and showing is dropped without
    // being recorded as seen.
    if (!sceneObject().IsActiveInHierarchy()) {
        if (!visible) m_rootTween->SkipReverse();
        return;
    }
    // A toast at rest in the wanted state isn't played again.
    if (m_rootTween->GetTweenValue() != (visible ? 1 : 0) || m_rootTween->IsTweening()) {
        m_rootTween->PlayOrSkip(visible, false);
        if (visible && m_childLayoutGroup) engine::Routines::Start(LayOutAfresh(m_childLayoutGroup));
    }
    if (!visible) return;
    // OnUpdate switches the text off while the toast is fully hidden.
    m_messageText->sceneObject().SetActive(true);
    engine::ProcessState<ToastRecords>().seen.emplace(AssociatedScreen(), ToastId());
    m_autoDismiss = StartRoutine(AutoDismiss());
}

// Around the new text, even where the group has frozen. Not the toast's own routine, which would end with its object
// and leave the group off.
engine::Routine AbstractNotificationToast<>::LayOutAfresh(engine::Ref<engine::LayoutGroup> group) {
    group->SetEnabled(false);
    co_await engine::NextFrame{};
    // The group may have been destroyed during the frame of waiting.
    if (group) group->SetEnabled(true);
}

engine::Routine AbstractNotificationToast<>::AutoDismiss() {
    for (float elapsed = 0; elapsed < m_secondsBeforeAutoDismiss;) {
        co_await engine::NextFrame{};
        // Unscaled, so the toast also goes away while game time stands still.
        if (UILoadingScreens::Get().AreFinished()) elapsed += engine::Clock::UnscaledDeltaTime();
    }
    SetVisible(false);
}

void AbstractNotificationToast<>::SetFlipped(bool flipped) {
    for (const engine::Ref<engine::RectTransform>& rect : m_flippableTransforms) {
        if (!rect) continue;
        const engine::Vec3 scale = rect->LocalScale();
        // Sets the sign instead of toggling it, so repeated calls are harmless: flipping 0.8 gives
        // -0.8, and flipping again leaves -0.8.
        rect->SetLocalScale({std::copysign(scale.x, flipped ? -1.0f : 1.0f), scale.y, scale.z});
    }
}

// --- Notices

void AbstractNotificationToast<>::OnCreated() {
    m_childLayoutGroup = sceneObject().GetComponentBelow<engine::LayoutGroup>();
    // Starts out hidden, before OnEnabled asks for the first refresh.
    m_rootTween->SkipReverse();
    m_pendingUiRefresh = false;
}

void AbstractNotificationToast<>::OnEnabled() {
    m_listening.To(Messages::OnHideAllToasts, this, &AbstractNotificationToast::OnHideAllToasts);
    RequestRefreshUI();
}

void AbstractNotificationToast<>::OnUpdate() {
    if (m_rootTween->GetTweenValue() == 0 && !m_rootTween->IsTweening()) m_messageText->sceneObject().SetActive(false);
    if (m_pendingUiRefresh && UILoadingScreens::Get().AreFinished()) RefreshUI();
}

void AbstractNotificationToast<>::OnDisabled() {
    m_listening.Stop();
    SetVisible(false);
}

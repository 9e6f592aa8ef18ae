#pragma once

#include <string>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/messages/messaging.h"
#include "game/core/messages/screen_messages.h"
#include "game/ui/screens/base_ui.h"
#include "game/ui/screens/show_request.h"

class BaseScreen;
class ScreenManager;

namespace Messages {
inline constexpr QM::Message<BaseScreen*> OnScrnHideStart{"OnScrnHideStart"};
inline constexpr QM::Message<BaseScreen*> OnScrnShowCompl{"OnScrnShowCompl"};
}  // namespace Messages

// One full screen of the front end. A transition calls, of the screen that goes: OnHideStarted, TweenOut,
// UnLoadExtras, OnHideCompleted; then of the one that comes: LoadExtras, OnShowStarted, ActivateExtras, TweenIn,
// OnShowCompleted. Overrides of the hooks call these.
class BaseScreen : public BaseUI {
public:
    static void Describe(engine::TypeBuilder<BaseScreen>& type);

    // "AndHold" leaves all black until the screen that comes calls FadeInFromBlack.
    enum class TransitionStyle { Tweeners, FadeToBlack, FadeToBlackAndHold };
    static TransitionStyle GetTransitionStyle(std::string_view tweenerGroupId);

    bool IsTweening() const override;
    void TweenIn(std::string_view tweenerGroupId, bool immediate) override;
    void TweenOut(std::string_view tweenerGroupId, bool immediate) override;

    // Class names. Who changes them hands them to OverlayManager::ShowOverlays.
    const std::vector<std::string>& RequiredOverlays() const { return m_requiredOverlays; }
    void RemoveRequiredOverlay(const std::string& overlayToRemove);
    void RestoreRequiredOverlayList();

    virtual void OnLoaded(ScreenManager& screenManager);
    virtual void Process(float /*timeStep*/) {}  // each frame while it is the current one, with real time
    virtual void GoBack();

    // The transition waits for each.
    virtual engine::Routine LoadExtras() { co_return; }
    virtual engine::Routine ActivateExtras() { co_return; }
    virtual engine::Routine UnLoadExtras() { co_return; }

    virtual void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction);
    virtual void OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction);
    virtual void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction);
    virtual void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction);

    // Shown by a reset: the stack is empty, and what is inserted now will lie below this screen.
    virtual void HandleStackReset() {}

    void OnCreated() override;

protected:
    static void FadeInFromBlack(float seconds = 0.25f);

    engine::Ref<ScreenManager> m_screenManager;

private:
    static constexpr float c_fadeToBlackDuration = 0.3f;

    std::vector<std::string> m_requiredOverlays;
    std::vector<std::string> m_omittedOverlays;
    TransitionStyle m_transitionStyle = TransitionStyle::Tweeners;
};

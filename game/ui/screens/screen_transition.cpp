/*
 * Holds the data of a transition, and the change of screens that is moved along from outside.
 * There, FireStartedEvents opens the change, Process keeps both screens active in each frame, and
 * FireCompletedEvents does the switch itself: hooks, unload, current screen, overlays and stack.
 */
#include "game/ui/screens/screen_transition.h"

#include "game/core/services/module_log.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/screens/screen_manager.h"

ScreenTransition::ScreenTransition(ScreenPayload payload, ScreenType sourceScreenType, ScreenType destinationScreenType,
                                   StackInteraction stackInteraction)
    : m_payload(std::move(payload)),
      m_sourceScreenType(sourceScreenType),
      m_destinationScreenType(destinationScreenType),
      m_stackInteraction(stackInteraction) {}

void ScreenTransition::AppendToTransition(const ScreenTransition& transitionToAppendTo) {
    // Home -> Units, queued behind Home -> Store, becomes Store -> Units. Init then lets a derived
    // class catch up with the new source.
    if (m_sourceScreenType != transitionToAppendTo.m_sourceScreenType) return;
    m_sourceScreenType = transitionToAppendTo.m_destinationScreenType;
    Init();
}

std::string ScreenTransition::ToString() const {
    const auto name = [](ScreenType type) {
        return std::string(type ? type->ShortName() : ScreenManifest::c_noScreen);
    };
    return name(m_sourceScreenType) + " -> " + name(m_destinationScreenType);
}

void DrivenScreenTransition::Process(float, ScreenManager& screenManager) {
    for (const ScreenType type : {m_sourceScreenType, m_destinationScreenType}) {
        if (BaseScreen* const screen = screenManager.GetLoadedScreenByType(type)) screen->sceneObject().SetActive(true);
    }
}

void DrivenScreenTransition::FireStartedEvents(ScreenManager& screenManager) {
    m_isCompleted = false;
    BaseScreen* const source = screenManager.GetLoadedScreenByType(m_sourceScreenType);
    // The target's hooks wait for the end, since SetFinalScreen can still change which screen that
    // is.
    if (source) source->OnHideStarted(m_payload, m_stackInteraction);
}

void DrivenScreenTransition::FireCompletedEvents(ScreenManager& screenManager) {
    // A hook that shows another screen ends the manager's hold on this transition.
    const std::shared_ptr<ScreenTransition> alive = weak_from_this().lock();
    // Set before the hooks, so that a Show from one of them can start its transition at once if
    // none is queued.
    m_isCompleted = true;
    if (m_sourceScreenType == m_destinationScreenType) return;
    const engine::Ref<BaseScreen> target = screenManager.GetLoadedScreenByType(m_destinationScreenType);
    if (!target) return QM::ModuleLog::Get("DrivenScreenTransition").Error(ToString() + ": that screen is not loaded");

    BaseScreen* const source = screenManager.GetLoadedScreenByType(m_sourceScreenType);
    if (source) source->OnHideCompleted(m_payload, m_stackInteraction);
    // Popped without unloading, because the target isn't on the stack yet: UnloadSceneOf has to be
    // told of it, or a scene that both share would go.
    if (const BaseScreen* const left = screenManager.PopScreenOffStack(false)) {
        screenManager.UnloadSceneOf(*left, target.Get());
    }
    screenManager.SetCurrentScreen(target.Get());
    target->OnShowStarted(m_payload, m_stackInteraction);
    target->OnShowCompleted(m_payload, m_stackInteraction);
    if (OverlayManager::Instance()) OverlayManager::Instance()->ShowOverlays(target->RequiredOverlays(), false);
    // With the pop above, this swaps the top: Home, Store becomes Home, Units. While the show
    // hooks run, the target is current but not yet on the stack.
    screenManager.AddToStack(*target);
}

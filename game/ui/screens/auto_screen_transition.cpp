/*
 * Runs one change of screens as a routine: hide the source, change the stack, show the target.
 * OnStart starts ShowAsync, which runs these steps in turn through StartStep, and m_target carries
 * the screen found by ChangeStack to Show. A Running object in the routine's frame calls Finish
 * when the frame goes, so success, failure and Abort all end there. Screens hear of their part
 * through hooks, and a hook may itself abort the transition.
 */
#include "game/ui/screens/auto_screen_transition.h"

#include "engine/base/guard.h"
#include "engine/time/clock.h"
#include "game/core/services/module_log.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/overlays/overlay_manager.h"
#include "game/ui/screens/screen_ground.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/data_binding_manager.h"

// Blocks input while the routine lives, and completes the transition however that ends.
class AutoScreenTransitionAsync::Running {
public:
    // Shares ownership of the transition, so it outlives the routine even if its queue drops it.
    // The cast is needed because shared_from_this gives a pointer to the base class.
    explicit Running(AutoScreenTransitionAsync& transition)
        : m_transition(std::static_pointer_cast<AutoScreenTransitionAsync>(transition.shared_from_this())) {
        // The block is kept in the transition and not here, so Finish can lift it before the
        // routine's frame is gone.
        transition.m_block = std::make_shared<InputBlock>("the change of screens " + transition.ToString());
    }
    Running(const Running&) = delete;
    ~Running() { m_transition->Finish(); }

private:
    std::shared_ptr<AutoScreenTransitionAsync> m_transition;
    // Held until the frame is destroyed, so the request covers the whole change.
    const std::shared_ptr<void> m_ground = ScreenGround::Request();
};

AutoScreenTransitionAsync::AutoScreenTransitionAsync(ScreenPayload payload, ScreenType sourceScreenType,
                                                     ScreenType destinationScreenType,
                                                     StackInteraction stackInteraction)
    : ScreenTransition(std::move(payload), sourceScreenType, destinationScreenType, stackInteraction) {
    // Names the class because a virtual call in a constructor cannot reach an override in a
    // derived class anyway.
    AutoScreenTransitionAsync::Init();
}

void AutoScreenTransitionAsync::Init() {
    const engine::Ref<ScreenManager> manager = ScreenManager::Instance();
    if (!manager || !manager->Manifest()) return;
    ScreenType destination = m_destinationScreenType;
    // A step back ends at the screen below the present one on the stack, whatever destination was
    // passed in.
    if (m_stackInteraction == StackInteraction::PopOff) {
        const BaseScreen* const below = manager->PeekPrevScreenOnStack();
        destination = below ? &below->Type() : nullptr;
    }
    const auto name = [](ScreenType type) {
        return type ? std::string_view(type->FullName()) : ScreenManifest::c_noScreen;
    };
    m_tweenerGroupId = manager->Manifest()->GetTweenerGroupIDForTransition(name(m_sourceScreenType), name(destination));
}

void AutoScreenTransitionAsync::OnStart(ScreenManager& screenManager) {
    // Queued behind a step back, a swipe or several others, it could not know where those would end.
    if (screenManager.CurrentScreen() && m_sourceScreenType != &screenManager.CurrentScreen()->Type()) {
        m_sourceScreenType = &screenManager.CurrentScreen()->Type();
        // The tweener group depends on the source, so it must be looked up again.
        Init();
    }
    m_routine = screenManager.StartRoutine(ShowAsync(screenManager));
    // Also true when the routine has already run to its end inside StartRoutine. Running has then
    // called Finish, and this second call does nothing.
    if (m_routine.IsDone()) Finish();  // an inactive manager starts nothing
}

void AutoScreenTransitionAsync::Abort(ScreenManager&) {
    if (!m_routine.IsDone()) Finish();
}

void AutoScreenTransitionAsync::Finish() {
    // Stopping the routine below destroys Running, whose destructor calls Finish again; this line
    // ends that inner call.
    if (std::exchange(m_complete, true)) return;
    // Running may hold the last reference to this object, and it goes while the routine is being
    // stopped. This one keeps the members valid until the end.
    const std::shared_ptr<ScreenTransition> alive = shared_from_this();
    m_block.reset();
    // The inner step is stopped before the routine that awaits it. The handles are emptied first,
    // so a nested call finds nothing left to stop.
    engine::Routines::Stop(std::exchange(m_step, {}));
    engine::Routines::Stop(std::exchange(m_routine, {}));
}

// --- The routine

engine::Routine AutoScreenTransitionAsync::ShowAsync(engine::Ref<ScreenManager> screenManager) {
    // Comes before everything else, so the early return below also completes the transition and
    // lifts the block.
    const Running running(*this);
    QM::ModuleLog& log = QM::ModuleLog::Get("ScreenManager");
    const engine::Ref<BaseScreen> source = screenManager->GetLoadedScreenByType(m_sourceScreenType);
    if (const std::string why = WhyThereIsNoTarget(*screenManager, source.Get()); !why.empty()) {
        log.Error(why);
        co_return;
    }

    if (source && m_stackInteraction != StackInteraction::PopOff &&
        !screenManager->GetLoadedScreenByType(m_destinationScreenType)) {
        // Meanwhile the player looks at the present screen, and not at an empty ground.
        const std::function<void(BaseScreen*)> onLoaded = [](BaseScreen*) {};
        // The result is not needed here: ChangeStack asks for the same screen again and takes it
        // from there.
        co_await StartStep(*screenManager,
                           screenManager->GetOrLoadScreensByTypeAsync(m_destinationScreenType, onLoaded));
    }
    if (source) co_await StartStep(*screenManager, Hide(source));
    co_await StartStep(*screenManager, ChangeStack(screenManager));
    if (!m_target) {
        log.Error(ToString() + ": the screen could not be loaded");
        // The source is shown again in place of the missing target. ChangeStack has left the stack
        // alone in this case, so the source is still on it, and PopOff keeps Show from adding it
        // twice. The payload is dropped because it was meant for the other screen.
        m_target = source;
        m_payload = {};
        m_stackInteraction = StackInteraction::PopOff;  // to the screen it is as if the player came back
    }
    // Without a source there is nothing to fall back on, and the routine ends with no screen
    // shown.
    if (m_target) co_await StartStep(*screenManager, Show(screenManager, m_target));
}

engine::RoutineHandle AutoScreenTransitionAsync::StartStep(ScreenManager& screenManager, engine::Routine step) {
    m_step = screenManager.StartRoutine(std::move(step));
    // StartRoutine may run the step up to its first wait before the handle is stored. If a hook
    // aborts during that time, Finish cannot see the new step, so it is stopped here.
    if (m_complete) engine::Routines::Stop(m_step);  // aborted by its first hook
    return m_step;
}

// As far as that can be known before anything is hidden. Empty: there should be one.
std::string AutoScreenTransitionAsync::WhyThereIsNoTarget(const ScreenManager& screenManager,
                                                          const BaseScreen* source) const {
    if (m_stackInteraction == StackInteraction::PopOff) {
        if (screenManager.PeekPrevScreenOnStack()) return {};
        return "Tried to pop a target screen off the screen stack but the stack is currently empty! Source screen: " +
               (source ? source->Name() : "<NULL!>");
    }
    // A loaded screen will do even if the manifest does not list it; otherwise a mapping must tell
    // where to load it from.
    if (screenManager.GetLoadedScreenByType(m_destinationScreenType)) return {};
    if (screenManager.Manifest() && screenManager.Manifest()->GetMapping(m_destinationScreenType)) return {};
    return ToString() + ": the screen is neither loaded nor in the manifest";
}

engine::Routine AutoScreenTransitionAsync::Hide(engine::Ref<BaseScreen> source) {
    Call(*source, &BaseScreen::OnHideStarted);
    // The source is tested again after each hook and each wait, as it may have been destroyed in
    // between.
    if (source) source->TweenOut(m_tweenerGroupId, false);
    while (source && source->IsTweening()) co_await engine::NextFrame{};
    if (source) co_await source->UnLoadExtras();
    if (source) Call(*source, &BaseScreen::OnHideCompleted);
    // Deactivated after OnHideCompleted, so that hook still runs on an active object.
    if (source) source->sceneObject().SetActive(false);
}

// Finds the target, and leaves the stack alone when there is none.
engine::Routine AutoScreenTransitionAsync::ChangeStack(engine::Ref<ScreenManager> screenManager) {
    if (m_stackInteraction == StackInteraction::PopOff) {
        // Looked up before the pop, while the screen to return to still lies below the present
        // one.
        m_target = screenManager->PeekPrevScreenOnStack();
        if (m_target) screenManager->PopScreenOffStack(true);
        co_return;
    }

    // The loading goes on when this is aborted.
    const std::function<void(BaseScreen*)> take = [this, alive = shared_from_this()](BaseScreen* loaded) {
        m_target = loaded;
    };
    co_await screenManager->GetOrLoadScreensByTypeAsync(m_destinationScreenType, take);
    // Loading failed. Returning before the stack is touched is what lets ShowAsync fall back to
    // the source.
    if (!m_target) co_return;
    if (m_stackInteraction == StackInteraction::Reset) screenManager->ResetStack();
    // Reset has emptied the stack by now, and Show puts the target on it. Replace goes on to take
    // off the screen being left and unload its scene.
    if (m_stackInteraction != StackInteraction::Replace) co_return;
    if (const BaseScreen* const left = screenManager->PopScreenOffStack(false)) {
        screenManager->UnloadSceneOf(*left, m_target.Get());
    }
}

engine::Routine AutoScreenTransitionAsync::Show(engine::Ref<ScreenManager> screenManager,
                                                engine::Ref<BaseScreen> target) {
    co_await target->LoadExtras();
    // Made current while still inactive, and activated a frame later.
    screenManager->SetCurrentScreen(target.Get());
    co_await engine::NextFrame{};

    target->sceneObject().SetActive(true);
    Call(*target, &BaseScreen::OnShowStarted);
    co_await target->ActivateExtras();
    if (OverlayManager::Instance()) OverlayManager::Instance()->ShowOverlays(target->RequiredOverlays(), false);
    // Comes after the screen is active and its hook has run, so the bindings they set off are
    // waited for too.
    co_await WaitForDataBindings();

    target->TweenIn(m_tweenerGroupId, false);
    while (target->IsTweening()) co_await engine::NextFrame{};
    Call(*target, &BaseScreen::OnShowCompleted);
    // After a step back the target is on the stack already: from A, B the pop leaves A, and adding
    // it would give A, A.
    if (m_stackInteraction != StackInteraction::PopOff) screenManager->AddToStack(*target);
}

// So that a screen's texts and pictures are there before it is seen.
engine::Routine AutoScreenTransitionAsync::WaitForDataBindings() {
    float waited = 0;
    while (DataBindingManager::IsInstanceValid() && DataBindingManager::Instance()->HasAnyDataBindingPendingRefresh()) {
        // Unscaled time, so the limit is reached even while the game's time stands still. When it
        // is reached, the screen is shown with whatever has arrived.
        waited += engine::Clock::UnscaledDeltaTime();
        if (waited >= c_dataBindingMaxWaitTime) break;
        co_await engine::NextFrame{};
    }
}

// A hook that fails must not leave the player between two screens.
void AutoScreenTransitionAsync::Call(BaseScreen& screen, Hook hook) const {
    // Reads the payload and the interaction at the moment of the call, so after a failed load the
    // source's show hooks get the emptied payload and PopOff.
    engine::Guarded(&screen, "a change of screens", [&] { (screen.*hook)(m_payload, m_stackInteraction); });
}

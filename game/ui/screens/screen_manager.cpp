/*
 * Carries requests for a screen through to finished transitions, one after another. Show asks the
 * navigators, and a transition that comes back through SetActiveTransition either starts at once
 * or queues. OnUpdate moves the active one along and starts the next when it is complete.
 * Transitions in turn call back here to load screens, set the current one and change the stack.
 */
#include "game/ui/screens/screen_manager.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/services/global_routine_host.h"
#include "game/core/services/module_log.h"
#include "game/ui/screens/screen_loader.h"
#include "game/ui/screens/screen_navigator.h"
#include "game/ui/screens/url_scheme_processor.h"
#include "game/ui/ui_surroundings.h"

void ScreenManager::Describe(engine::TypeBuilder<ScreenManager>& type) {
    type.Class<SceneSingleton>("ScreenManager");
    ENGINE_FIELDS(m_screenManifest);
    type.Operation("GoBack", &ScreenManager::GoBack);
}

void ScreenManager::OnCreated() {
    OnAwake(this);
    // Inactive screens are registered too, since GetLoadedScreenByType finds only what is in the
    // list.
    for (BaseScreen* screen : sceneObject().GetComponentsBelow<BaseScreen>(engine::Inactive::Include)) {
        OnScreenLoaded(*screen);
    }
}

void ScreenManager::OnUpdate() {
    const float seconds = engine::Clock::UnscaledDeltaTime();
    // The local copy keeps the transition alive while Process runs, even if that replaces
    // m_activeTransition. The member is read afresh below for the same reason.
    if (const std::shared_ptr<ScreenTransition> transition = m_activeTransition) transition->Process(seconds, *this);
    if (m_activeTransition && m_activeTransition->IsComplete()) {
        std::shared_ptr<ScreenTransition> next;
        if (!m_pendingTransitions.empty()) {
            next = std::move(m_pendingTransitions.front());
            m_pendingTransitions.pop_front();
        }
        // With an empty queue this starts none, which makes IsActiveTransition false again. A
        // queued transition starts in this frame but is first processed in the next.
        Start(next);
    }
    if (m_currentScreen) m_currentScreen->Process(seconds);
}

// --- Requests

void ScreenManager::Show(ScreenType destinationScreenType, const ScreenPayload& payload,
                         StackInteraction stackInteraction) {
    if (!destinationScreenType && stackInteraction != StackInteraction::PopOff) return;
    const ScreenType source = m_currentScreen ? &m_currentScreen->Type() : nullptr;
    for (const std::unique_ptr<ScreenNavigator>& navigator : ScreenNavigator::All()) {
        if (navigator->HandleTransition(*this, source, destinationScreenType, stackInteraction, payload)) return;
    }
}

void ScreenManager::Show(std::string_view screenName, const ScreenPayload& payload, StackInteraction stackInteraction) {
    // A name that the manifest doesn't map becomes none, even if such a screen is loaded. The
    // request is then dropped, unless it is PopOff.
    Show(GetScreenTypeByName(screenName), payload, stackInteraction);
}

void ScreenManager::GoBack() {
    if (!IsActiveTransition() && m_screenStack.size() > 1) Show(ScreenType{}, {}, StackInteraction::PopOff);
}

bool ScreenManager::GoBackFromCurrentScreen() {
    if (!m_currentScreen || IsActiveTransition()) return false;
    m_currentScreen->GoBack();
    return true;
}

void ScreenManager::OnURLSchemeReceived(const std::string& urlScheme, StackInteraction stackInteraction) {
    QM::URLSchemeProcessor::ProcessURL(urlScheme, *this, stackInteraction);
}

void ScreenManager::HideAll() {
    // Works on a copy, because deactivating a screen may run code that reaches OnScreenLoaded,
    // which changes the list.
    for (const engine::Ref<BaseScreen>& screen : std::vector(m_loadedScreens)) {
        if (screen) screen->sceneObject().SetActive(false);
    }
}

// --- Transitions

void ScreenManager::SetActiveTransition(std::shared_ptr<ScreenTransition> transition) {
    const bool isFree = !m_activeTransition || m_activeTransition->IsComplete();
    // A complete transition doesn't let a new one pass those already queued, so the queue must be
    // empty too. None clears the slot here, but is ignored while something runs or waits.
    if (isFree && m_pendingTransitions.empty()) return Start(std::move(transition));
    if (!transition) return;
    transition->AppendToTransition(m_pendingTransitions.empty() ? *m_activeTransition : *m_pendingTransitions.front());
    m_pendingTransitions.push_back(std::move(transition));
}

void ScreenManager::Start(std::shared_ptr<ScreenTransition> transition) {
    // Set before OnStart, so that a request made from there finds this transition active and
    // queues behind it unless it is already complete.
    m_activeTransition = transition;
    if (transition) transition->OnStart(*this);
}

void ScreenManager::SetCurrentScreen(BaseScreen* targetScreen) {
    m_currentScreen = targetScreen;
    QM::CrashContext::SetCurrentScreen(targetScreen ? targetScreen->Name() : "");
}

// --- Loaded screens

void ScreenManager::OnScreenLoaded(BaseScreen& screenToAdd) {
    std::erase(m_loadedScreens, nullptr);
    // One that is already listed doesn't get OnLoaded again. A new one is listed before the hook
    // runs, so look-ups from there find it.
    if (std::find(m_loadedScreens.begin(), m_loadedScreens.end(), &screenToAdd) != m_loadedScreens.end()) return;
    m_loadedScreens.emplace_back(screenToAdd);
    screenToAdd.OnLoaded(*this);
}

BaseScreen* ScreenManager::GetLoadedScreenByType(ScreenType type) const {
    for (const engine::Ref<BaseScreen>& screen : m_loadedScreens) {
        if (screen && &screen->Type() == type) return screen.Get();
    }
    return nullptr;
}

BaseScreen* ScreenManager::GetLoadedScreenByName(std::string_view screenName) const {
    return GetLoadedScreenByType(GetScreenTypeByName(screenName));
}

ScreenType ScreenManager::GetScreenTypeByName(std::string_view screenName) const {
    return m_screenManifest ? m_screenManifest->GetScreenType(screenName) : nullptr;
}

const ScreenManifest::ManifestMapping* ScreenManager::MappingOf(const BaseScreen& screen) const {
    return m_screenManifest ? m_screenManifest->GetMapping(&screen.Type()) : nullptr;
}

// Waits for running unloads first, as a screen whose scene is going may still be listed and would
// pass for loaded. The load itself hands back no screen: that enters the list through
// OnScreenLoaded, and the second look-up tells whether it came.
engine::Routine ScreenManager::GetOrLoadScreensByTypeAsync(ScreenType screenType,
                                                           std::function<void(BaseScreen*)> onScreenLoaded) {
    while (ScreenLoader::AnyScenesUnloading()) co_await engine::NextFrame{};
    if (!GetLoadedScreenByType(screenType)) {
        const engine::RoutineHandle loading = QM::GlobalRoutineHost::Instance()->StartRoutine(
            ScreenLoader::LoadAsync(m_screenManifest, screenType, this));
        co_await loading;
    }
    onScreenLoaded(GetLoadedScreenByType(screenType));
}

// Take the screen off the stack before this call, or its own entry keeps the scene. The unload
// isn't awaited here; GetOrLoadScreensByTypeAsync holds back until it is over.
void ScreenManager::UnloadSceneOf(const BaseScreen& left, const BaseScreen* coming) {
    const ScreenManifest::ManifestMapping* const mapping = MappingOf(left);
    if (!mapping || mapping->ScreenMetaData().KeepLoaded) return;
    const engine::Scene* const scene = engine::Scenes::Find(mapping->SceneAsset().SceneName());
    const auto liesInIt = [scene](const engine::Component* user) {
        return user && user->sceneObject().GetScene() == scene;
    };
    if (liesInIt(this) || liesInIt(coming) ||
        std::ranges::any_of(m_screenStack, liesInIt, &engine::Ref<BaseScreen>::Get)) {
        return;
    }
    QM::GlobalRoutineHost::Instance()->StartRoutine(ScreenLoader::UnloadAsync(m_screenManifest, &left.Type()));
}

// --- The stack

void ScreenManager::AddToStack(BaseScreen& targetScreen) {
    const ScreenManifest::ManifestMapping* const mapping = MappingOf(targetScreen);
    if (mapping && mapping->ScreenMetaData().PreventDuplicates) {
        // Pushing Store onto Home, Store, Units erases Store and Units, and the push below leaves
        // Home, Store. If the screen isn't there, find gives the end and nothing is erased.
        m_screenStack.erase(std::find(m_screenStack.begin(), m_screenStack.end(), &targetScreen), m_screenStack.end());
    }
    m_screenStack.emplace_back(targetScreen);
}

BaseScreen* ScreenManager::PopScreenOffStack(bool allowScreenUnload) {
    BaseScreen* const top = PeekTopScreenOnStack();
    // Popped before the unload, because UnloadSceneOf searches the stack for screens that still
    // need the scene.
    if (!m_screenStack.empty()) m_screenStack.pop_back();
    if (top && allowScreenUnload) UnloadSceneOf(*top);
    return top;
}

BaseScreen* ScreenManager::PeekTopScreenOnStack() const {
    return m_screenStack.empty() ? nullptr : m_screenStack.back().Get();
}

BaseScreen* ScreenManager::PeekPrevScreenOnStack() const {
    return m_screenStack.size() < 2 ? nullptr : m_screenStack[m_screenStack.size() - 2].Get();
}

void ScreenManager::InsertIntoStackBeforeCurrent(BaseScreen& screenToInsert) {
    // Putting Units into Home, Store gives Home, Units, Store; on an empty stack it becomes the
    // only entry. PreventDuplicates isn't looked at here.
    m_screenStack.emplace(m_screenStack.empty() ? m_screenStack.end() : m_screenStack.end() - 1, screenToInsert);
}

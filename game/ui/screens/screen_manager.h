#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manifest.h"
#include "game/ui/screens/screen_transition.h"

// Shows one screen at a time, and keeps the stack of those to go back to. Requests that come during a transition wait
// their turn. Screens lie below its object, or in scenes that the manifest names.
class ScreenManager : public QM::SceneSingleton<ScreenManager> {
public:
    static void Describe(engine::TypeBuilder<ScreenManager>& type);

    // --- Requests. Without a destination only PopOff does anything.
    void Show(ScreenType destinationScreenType, const ScreenPayload& payload = {},
              StackInteraction stackInteraction = StackInteraction::PushOnto);
    void Show(std::string_view screenName, const ScreenPayload& payload = {},
              StackInteraction stackInteraction = StackInteraction::PushOnto);
    template <class T>
    void Show(const ScreenPayload& payload = {}, StackInteraction stackInteraction = StackInteraction::PushOnto) {
        Show(&engine::TypeInfo::Of<T>(), payload, stackInteraction);
    }
    void GoBack();                   // not during a transition, nor from the last screen
    bool GoBackFromCurrentScreen();  // leaves it to that screen; false when it was not asked
    void OnURLSchemeReceived(const std::string& urlScheme, StackInteraction stackInteraction);
    void HideAll();  // only deactivates their objects

    // --- Questions
    BaseScreen* CurrentScreen() const { return m_currentScreen.Get(); }
    ScreenManifest* Manifest() const { return m_screenManifest.Get(); }
    bool IsActiveTransition() const { return m_activeTransition != nullptr; }  // until the frame after its end
    template <class T>
    bool IsScreenActive() const {
        return dynamic_cast<const T*>(CurrentScreen()) != nullptr;
    }
    template <class T>
    bool IsScreenNextBackTarget() const {
        return PeekPrevScreenOnStack() && &PeekPrevScreenOnStack()->Type() == &engine::TypeInfo::Of<T>();
    }

    // Of exactly that class, or none.
    BaseScreen* GetLoadedScreenByType(ScreenType type) const;
    template <class T>
    T* GetLoadedScreenByType() const {
        return static_cast<T*>(GetLoadedScreenByType(&engine::TypeInfo::Of<T>()));
    }
    BaseScreen* GetLoadedScreenByName(std::string_view screenName) const;
    ScreenType GetScreenTypeByName(std::string_view screenName) const;  // none unless the manifest maps it

    // --- The stack: for transitions, and for screens that arrange what lies below them
    const std::vector<engine::Ref<BaseScreen>>& Stack() const { return m_screenStack; }  // the bottom first
    void AddToStack(BaseScreen& targetScreen);
    BaseScreen* PopScreenOffStack(bool allowScreenUnload);
    BaseScreen* PeekTopScreenOnStack() const;
    BaseScreen* PeekPrevScreenOnStack() const;
    void InsertIntoStackBeforeCurrent(BaseScreen& screenToInsert);
    template <class T>
    bool TryInsertIntoStackBeforeCurrent() {
        T* const screen = GetLoadedScreenByType<T>();
        if (screen) InsertIntoStackBeforeCurrent(*screen);
        return screen != nullptr;
    }
    void ResetStack() { m_screenStack.clear(); }

    // --- For transitions
    void SetCurrentScreen(BaseScreen* targetScreen);
    void SetCurrentScreen(std::string_view screenName) { SetCurrentScreen(GetLoadedScreenByName(screenName)); }
    void OnScreenLoaded(BaseScreen& screenToAdd);
    // Calls back with none when the screen can't be had.
    engine::Routine GetOrLoadScreensByTypeAsync(ScreenType screenType, std::function<void(BaseScreen*)> onScreenLoaded);
    // Unless the manifest keeps it, or a screen on the stack or the one that is coming lies in it.
    void UnloadSceneOf(const BaseScreen& left, const BaseScreen* coming = nullptr);
    void SetActiveTransition(std::shared_ptr<ScreenTransition> transition);

    void OnCreated() override;
    void OnUpdate() override;

private:
    const ScreenManifest::ManifestMapping* MappingOf(const BaseScreen& screen) const;
    void Start(std::shared_ptr<ScreenTransition> transition);

    engine::Ref<ScreenManifest> m_screenManifest;

    std::vector<engine::Ref<BaseScreen>> m_loadedScreens;
    engine::Ref<BaseScreen> m_currentScreen;
    std::vector<engine::Ref<BaseScreen>> m_screenStack;
    std::shared_ptr<ScreenTransition> m_activeTransition;
    std::deque<std::shared_ptr<ScreenTransition>> m_pendingTransitions;
};

#pragma once

#include <vector>

#include "engine/canvas/slider.h"
#include "engine/objects/scene_object.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/touch/ar_touch_controls.h"
#include "game/core/messages/listening.h"
#include "game/match/flow/quit_type.h"

class Player;
class UnitContainerFrontEnd;

// What a part of the interface does as augmented reality comes, changes and goes: all of it is content. The three
// events of the search come in every frame of it.
struct ArEventContainer {
    static void Describe(engine::TypeBuilder<ArEventContainer>& type);

    engine::Event<> OnAwake, OnEnableEvent, OnDisableEvent, OnSceneLoaded;
    engine::Event<> OnGameplayStart, OnMatchEnded, OnMatchQuit, OnCharacterStageLoaded;
    engine::Event<> OnArSupported, OnArNotSupported, OnArActivated, OnArDeactivated;
    engine::Event<> OnArPlaneSearchBegin, OnArPlaneHovering, OnArPlaneSelected, OnArItemPlaced;
    engine::Event<> OnArWorldScan, OnArWorldScanComplete, OnArWorldMatch, OnArWorldMatchComplete;
    engine::Event<> OnArWorldMapSaveAvailable, OnArWorldMapSaveUnavailable;
    engine::Event<> OnARFullEnvironmentSwitch, OnARNormalEnvironmentSwitch;
    engine::Event<> OnARShowReplayUI, OnARHideReplayUI;
};

// Connects content with augmented reality: it raises the events above, those of replays in one, and has the operations
// that buttons and sliders call.
class ARModeEventHook : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeEventHook>& type);

    // --- Switching. The first two do nothing during a change of screens.
    static bool IsChangingScreens();
    void OnArToggleButtonPressed();
    void OnArMocapToggleButtonPressed();
    void StopAr();
    void OnArWorldScanToggleButtonPressed();
    void OnArWorldMatchToggleButtonPressed();  // in AR: the place is found
    void CheckForArActivation();
    void ActivateARMap();

    // --- Sliders
    void UpdateSliderScalerFromController();
    void UpdateScalarsFromController();
    void UpdateRotationProxyFromController();
    void OnArScaleSliderChanged(float value);
    void OnArRotationSliderChanged(float value);

    // --- The local match
    void CheckForWorldMapSave();
    void OnSaveWorldMapPressed();
    void OnLoadWorldMapPressed();
    void OnHostScanComplete();
    void OnWorldMatchComplete();
    void OnPlaySharedARMatch();
    void CancelMatchMaking();

    // --- What else is seen
    void HideAllAssets();
    void PauseGame(bool value);  // a replay, or a battle that tests a deck
    static bool IsGameDeckTestOrReplay();
    void ShowOverlays(bool value);
    void OnShowUnitViewerInstructionsButton();
    void OnUnitViewerItemPlacedShowDialog();

    void OnCreated() override { Raise(&ArEventContainer::OnAwake); }
    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { Unregister(); }
    void OnSceneLoaded(engine::Scene& scene) override;

private:
    using ArEvent = engine::Event<> ArEventContainer::*;

    void Raise(ArEvent event) const;
    void Register();
    void Unregister();
    engine::Routine TellWhetherSupported();
    void OnStateChanged(ARModeManager::ARState state);

    void OnGameplayStart() { Raise(&ArEventContainer::OnGameplayStart); }
    void OnMatchEnded(Player* /*winner*/) { Raise(&ArEventContainer::OnMatchEnded); }
    void OnQuitMatch(QuitType /*type*/) { Raise(&ArEventContainer::OnMatchQuit); }
    void OnCharacterStageLoaded(UnitContainerFrontEnd* /*unit*/) { Raise(&ArEventContainer::OnCharacterStageLoaded); }
    void OnEnvironmentToggled(bool isNormal);
    void OnReplayUIToggled(bool isShown);

    std::vector<engine::Ref<engine::SceneObject>> m_assetList;
    bool m_unregisterEventsOnDisable = true;
    ArEventContainer m_normalEvents, m_replayEvents;
    engine::Ref<engine::Slider> m_scaleSlider, m_rotationSlider;
    engine::Ref<ARTouchControls> m_touchControls;

    bool m_eventsRegistered = false;
    QM::Listening m_listening;
    engine::Ref<ARModeManager> m_mode;  // that it listens to
    engine::Event<bool>::Token m_modeChanged{};
    engine::Event<ARModeManager::ARState>::Token m_stateChanged{};
};

#pragma once

#include <vector>

#include "engine/objects/scene_object.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/session/handling_ar_click.h"

// The way into a match of two devices around one table, and what content does as it goes on.
class ArLocalMultiplayerUIControl : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ArLocalMultiplayerUIControl>& type);

    void OnArLocalMultiplayerClicked();
    void CloseDialog();  // not during a switch
    void HideAllAssets();

    void OnStarted() override { StartRoutine(Listen()); }
    void OnDisabled() override { m_handlingClick.reset(); }
    void OnDestroyed() override;

private:
    using Availability = ARLocalMultiplayerManager::FeatureAvailablity;

    engine::Routine Listen();
    engine::Routine LaunchDialog();

    std::vector<engine::Ref<engine::SceneObject>> m_assetList;
    engine::Event<> OnAvailable, OnUnavailable, OnArActivated, OnArDeactivated;
    engine::Event<> OnDialogOpenedEvent, OnDialogClosedEvent, OnArSharedWorldMapSynced, OnArMatchMakingFailed;
    // For a device that tells how well it knows the room; none does.
    engine::Event<> OnArWorldMapStatus_NotAvailable, OnArWorldMapStatus_Limited, OnArWorldMapStatus_Extending,
        OnArWorldMapStatus_Mapped;

    HandlingArClick::Mark m_handlingClick;  // ends with this control at the latest
    bool m_checkedForServerChangesRequiredThisSession = false;

    bool m_isListening = false;
    engine::Event<Availability>::Token m_availability{};
    engine::Event<>::Token m_opened{}, m_closed{}, m_synced{}, m_failed{};
    engine::Event<bool>::Token m_modeChanged{};
};

/*
 * Checks which content events the AR hook raises for messages, mode changes and direct calls. The
 * hook is built from generated JSON in which an event switches on the child object of the same
 * name, so the active children are the record of what was raised. Reading that record also clears
 * it, which lets one hook serve a long row of cases. The last steps check that a disabled hook
 * stays silent, also when the mode manager was destroyed before it.
 */
#include "game/ar/ui/ar_mode_event_hook.h"

#include "engine/time/loop.h"
#include "game/ar/model/ar_model_types.h"
#include "game/ar/session/ar_messages.h"
#include "game/ar/ui/ar_ui_types.h"
#include "game/core/messages/screen_messages.h"
#include "game/match/flow/match_messages.h"
#include "game/match/flow/quit_type.h"
#include "tests/game/camera/camera_content.h"

namespace {

using ARState = ARModeManager::ARState;

// Each event shows the object that is called like it.
constexpr const char* c_events[] = {"OnAwake",
                                    "OnEnableEvent",
                                    "OnDisableEvent",
                                    "OnSceneLoaded",
                                    "OnGameplayStart",
                                    "OnMatchEnded",
                                    "OnMatchQuit",
                                    "OnCharacterStageLoaded",
                                    "OnArSupported",
                                    "OnArNotSupported",
                                    "OnArActivated",
                                    "OnArDeactivated",
                                    "OnArPlaneSearchBegin",
                                    "OnArPlaneHovering",
                                    "OnArPlaneSelected",
                                    "OnArItemPlaced",
                                    "OnArWorldScan",
                                    "OnArWorldScanComplete",
                                    "OnArWorldMatch",
                                    "OnArWorldMatchComplete",
                                    "OnArWorldMapSaveAvailable",
                                    "OnArWorldMapSaveUnavailable",
                                    "OnARFullEnvironmentSwitch",
                                    "OnARNormalEnvironmentSwitch",
                                    "OnARShowReplayUI",
                                    "OnARHideReplayUI"};

// The manager is created before the hook, so the hook finds it as soon as its components wake. The
// AR types are registered first, because the JSON names its component by class.
class EventHook : public CameraContentTest {
protected:
    EventHook() {
        RegisterARModelTypes();
        RegisterARUITypes();
        engine::SceneObject::New("AR").AddComponent<ARModeManager>();
        std::string events, objects;
        for (const std::string event : c_events) {
            events += (events.empty() ? "\"" : ", \"") + event + R"(": [{"target": "*/)" + event +
                      R"(", "operation": "SetActive", "argument": true}])";
            // The children begin inactive, as an active one would count as an event that was
            // raised.
            objects += (objects.empty() ? "" : ", ") + (R"({"active": false, "name": ")" + event + "\"}");
        }
        // Normal and replay events get the same actions, so the outcome does not depend on which
        // of the two sets the hook uses.
        hook = &Make<ARModeEventHook>(R"({"components": [{"class": "ARModeEventHook", "m_normalEvents": {)" + events +
                                      R"(}, "m_replayEvents": {)" + events + R"(}}], "children": [)" + objects + "]}");
    }
    // What was raised since it was last asked.
    std::string Raised() const {
        // The names come in the order of the children, which is that of c_events, and not in the
        // order of raising. An event raised twice between two readings appears once.
        std::string raised;
        for (const engine::Ref<engine::SceneObject>& object : hook->sceneObject().Children()) {
            if (object->IsActive()) raised += object->Name() + ' ';
            // Switching the object off again makes the next reading start from nothing.
            object->SetActive(false);
        }
        return raised;
    }
    static ARModeManager& Mode() { return *ARModeManager::Instance(); }

    ARModeEventHook* hook = nullptr;
};

TEST_F(EventHook, RaisesWhatHappens) {
    // Creating the hook already raises these two. Reading them here keeps them out of the next
    // comparison.
    EXPECT_EQ(Raised(), "OnAwake OnEnableEvent ");
    // Whether AR is supported is not told at creation but within these frames.
    engine::Loop::RunFrame(0.1);
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(Raised(), "OnArNotSupported ");

    // The cases run in this order on one hook. True in the environment message stands for the
    // normal environment and false for the full one. Idle is a state without an event and must
    // raise nothing. The three direct calls at the end depend on the manager's present state: AR
    // is off, no world map can be saved, and the full environment has not been made available.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { Messaging::Dispatch(Messages::OnGameplayStart); }, "OnGameplayStart "},
        {[] { Messaging::Dispatch(Messages::OnMatchEnded, nullptr); }, "OnMatchEnded "},
        {[] { Messaging::Dispatch(Messages::OnQuitMatch, QuitType::Won); }, "OnMatchQuit "},
        {[] { Messaging::Dispatch(Messages::OnCharacterStageLoaded, nullptr); }, "OnCharacterStageLoaded "},
        {[] { Messaging::Dispatch(Messages::OnARFullEnvironmentToggleResult, true); }, "OnARNormalEnvironmentSwitch "},
        {[] { Messaging::Dispatch(Messages::OnARFullEnvironmentToggleResult, false); }, "OnARFullEnvironmentSwitch "},
        {[] { Messaging::Dispatch(Messages::OnARToggleReplayUIResult, true); }, "OnARShowReplayUI "},
        {[] { Messaging::Dispatch(Messages::OnARToggleReplayUIResult, false); }, "OnARHideReplayUI "},
        {[] { Mode().OnARModeChanged.Raise(true); }, "OnArActivated "},
        {[] { Mode().OnARModeChanged.Raise(false); }, "OnArDeactivated "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::Idle); }, ""},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::SearchingForPlane); }, "OnArPlaneSearchBegin "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::HoveringOnPlane); }, "OnArPlaneHovering "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::PlaneSelected); }, "OnArPlaneSelected "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::ItemPlaced); }, "OnArItemPlaced "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::WorldScan); }, "OnArWorldScan "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::WorldScanComplete); }, "OnArWorldScanComplete "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::WorldMatch); }, "OnArWorldMatch "},
        {[] { Mode().OnARModeStateChanged.Raise(ARState::WorldMatchComplete); }, "OnArWorldMatchComplete "},
        {[&] { hook->CheckForArActivation(); }, "OnArDeactivated "},
        {[&] { hook->CheckForWorldMapSave(); }, "OnArWorldMapSaveUnavailable "},
        {[&] { hook->ActivateARMap(); }, "OnARNormalEnvironmentSwitch "},
    };
    for (const auto& [happens, raised] : cases) {
        happens();
        // The whole string is compared, so an additional event fails the case just as a missing
        // one does.
        EXPECT_EQ(Raised(), raised);
    }
    // The same call that chose the normal environment in the last case now chooses the full one,
    // because it has become available.
    Mode().SetFullArEnvironmentAvailable(true);
    hook->ActivateARMap();
    EXPECT_EQ(Raised(), "OnARFullEnvironmentSwitch ");
    EXPECT_FALSE(Mode().IsShowingNormalAREnvironment());

    // Disabling raises its own event first. After that neither a message nor a mode change may
    // reach the hook.
    hook->SetEnabled(false);
    EXPECT_EQ(Raised(), "OnDisableEvent ");
    Messaging::Dispatch(Messages::OnGameplayStart);
    Mode().OnARModeChanged.Raise(true);
    EXPECT_EQ(Raised(), "");

    hook->SetEnabled(true);
    // The hook is enabled while the manager goes, so it must still be able to unsubscribe
    // afterwards. The frame between lets the destruction take effect before the hook is disabled.
    engine::Destroy(&Mode().sceneObject());
    engine::Loop::RunFrame(0.1);
    hook->SetEnabled(false);
    // This drops what enabling and disabling have raised, so that the last check sees the mode
    // change alone.
    Raised();
    // The change is raised through the view, as the manager's object has been destroyed.
    ARView::Instance().OnARModeChanged.Raise(true);
    EXPECT_EQ(Raised(), "") << "also when the manager went first";
}

}  // namespace

/*
 * Plays the shared match at one table against a scripted second device. OtherDevice takes the
 * place of the service for nearby devices: the tests raise its events and call the handlers that
 * the game has registered, as if messages had come in, and read in heard and passedOn what the
 * game has sent. The tests follow the guest's way and the host's way into the match, and what
 * happens when the other side goes or the game reloads halfway.
 */
#include <map>

#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/local_match/apple_local_multiplayer_manager.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/model/local_match/transmission_data.h"
#include "game/ar/ui/ar_mode_event_hook.h"
#include "game/core/messages/application_messages.h"
#include "game/online/session/game_server_backend.h"
#include "services/nearby_devices.h"
#include "tests/game/devtools/developers_client.h"

namespace {

// The other device at the table: it does what the test says, and keeps what it hears.
struct OtherDevice : services::NearbyDevices {
    // A host is also its own client, so both events come within this call, the server's first.
    void Host(const std::map<std::string, std::string>& aboutThisDevice) override {
        EXPECT_EQ(aboutThisDevice.at("systemLanguage"), "English");
        isClientActive = true;
        OnServerStarted.Raise();
        OnClientStarted.Raise();
    }
    // With hosts false the call ends without an event, and the game sees a search that finds
    // nobody.
    void Connect() override {
        if (!hosts) return;
        isClientActive = true;
        OnClientStarted.Raise();
    }
    void Disconnect() override { isClientActive = false; }
    bool IsClientActive() const override { return isClientActive; }
    void Send(std::int16_t type, const std::string& body) override { heard[type].push_back(body); }
    // The receiver and the body are dropped, so a test can tell what type was passed on, and in
    // which order, but not its contents.
    void SendTo(Connection /*guest*/, std::int16_t type, const std::string& /*body*/) override {
        passedOn.push_back(type);
    }
    // A later handler for the same type replaces the earlier one, but none is ever removed, not
    // even by Disconnect.
    void HandleAtClient(std::int16_t type, Handler handler) override { client[type] = std::move(handler); }
    void HandleAtServer(std::int16_t type, Handler handler) override { server[type] = std::move(handler); }
    // 1 is the host's own client and 2 the guest, who counts as soon as a test sets hasGuest.
    std::vector<Connection> Connections() const override { return hasGuest ? std::vector{1, 2} : std::vector{1}; }

    bool hosts = true, isClientActive = false, hasGuest = false;
    std::map<std::int16_t, Handler> client, server;
    std::map<std::int16_t, std::vector<std::string>> heard;
    std::vector<std::int16_t> passedOn;  // to the guest
};

class OneTable : public DevelopersClient {
protected:
    void SetUp() override {
        GoHome();
        services::NearbyDevices::Set(&other);
        id = GameServerBackend::Instance()->UserId() + "20260302090503042";  // the server asks whose
        ChooseTheTable();
    }
    static void ChooseTheTable() {
        Tap("Ar/Options");
        Tap("DLG_ARFrontEndOptions/Table");
        Wait(1);
    }
    void TearDown() override {
        Stop();
        // The service was given a pointer to a member of this fixture. It is cleared before that
        // member is destroyed, but only after Stop, as the client may use it until then.
        services::NearbyDevices::Set(nullptr);
        DevelopersClient::TearDown();
    }
    static ARLocalMultiplayerManager& Local() { return *ARLocalMultiplayerManager::Instance(); }
    static bool Searches() { return MatchmakingManager::IsSearching(MatchmakingManager::Instance()->State()); }
    // If the game has not registered a handler for this type, at() throws and the test fails at
    // once.
    void TellGuest(std::int16_t type, const std::string& body) { other.client.at(type)(0, body); }
    // The vector {1, 2, 3} is the pivot and 55 the arena's scale, which the first test of a guest
    // reads back. mapBytes has to be the size of the data that the packets will carry, thus of the
    // map after Compress.
    void TellThePlace(std::size_t mapBytes) {
        TellGuest(MapMessageType::MapData,
                  MapDataMessage{{0, 30, 0}, {1, 2, 3}, 55, id, static_cast<std::uint32_t>(mapBytes)}.ToMessage());
    }
    // As the guest.
    void SearchFromTheTable() {
        Tap("Roles/Join");
        Frame();
        TransmissionData map(TransmissionData::Compress(std::string(3'000, 'm')));
        TellThePlace(map.data.size());
        while (!map.IsSent()) TellGuest(MapMessageType::MapPacket, map.TakePacket(3000).ToMessage());
        Wait(0.5);
        Tap("LookForIt/GoOn");
        Await("augmented reality", [] { return ARView::IsOn(); });
        Wait(0.5);
        Tap("FoundIt/GoOn");
        // The guest has found the place, but the search starts only when the host reports the
        // same.
        TellGuest(MapMessageType::SenderStatus, synced);
        Await("a search", [] { return Searches(); });
        Wait(0.5);
    }

    OtherDevice other;
    const std::string synced = ToMessage(ArSharedPlayState::SyncedEnvironment);
    std::string id;  // of the match
};

TEST_F(OneTable, CanBeClosedBeforeAnybodyIsThere) {
    Tap("DLG_ArLocalMultiplayer/Close");
    Wait(1);
    EXPECT_TRUE(IsAtHome());
}

TEST_F(OneTable, WhoJoinsLearnsThePlaceFindsItAndBothSearchTogether) {
    Step("roles");
    // The first attempt meets no host and is given up, which leads back to the choice of roles;
    // the second one finds the host.
    other.hosts = false;
    Tap("Roles/Join");
    Tap("Joining/GoOn");
    other.hosts = true;
    Tap("Roles/Join");
    Frame();
    EXPECT_TRUE(Find("Window/Waiting"));
    // Two different runs of letters make up the map, 25,000 bytes before Compress; the loop below
    // sends packets until none is left.
    TransmissionData map(TransmissionData::Compress(std::string(20'000, 'm') + std::string(5'000, '?')));
    TellThePlace(map.data.size());
    EXPECT_TRUE(Find("Window/Transfer"));
    while (!map.IsSent()) TellGuest(MapMessageType::MapPacket, map.TakePacket(3000).ToMessage());
    Wait(0.5);
    Step("the place is known");
    EXPECT_EQ(Local().MatchMakingId(), id);
    EXPECT_EQ(Local().GetSavedWorldPivot(), (engine::Vec3{1, 2, 3}));
    Tap("LookForIt/GoOn");
    Await("augmented reality", [] { return ARView::IsOn(); });
    EXPECT_EQ(ARModeManager::Instance()->GetArController()->Scale(), 55);
    Wait(0.5);
    Step("looking for the place");
    Tap("FoundIt/GoOn");
    // Both sides must have found the place. The guest reports its own match at once, yet may not
    // search before the host's report comes in.
    EXPECT_EQ(other.heard[MapMessageType::RecieverStatus].back(), synced);
    EXPECT_FALSE(Searches());
    TellGuest(MapMessageType::SenderStatus, synced);
    Await("a search", [] { return Searches(); });
    Wait(0.5);
    Step("the battle begins");
    Tap("AtTable/Searching/GoOn");
    EXPECT_FALSE(Searches());
    EXPECT_FALSE(Local().IsLaunching());
    Tap("AtTable/Ended/GoOn");  // while the server still ends the first one
    Await("another search", [] { return Searches(); });
    EXPECT_TRUE(ARView::IsOn()) << "the field still stands there";

    // The saved place is first expressed in the rig's own coordinates. As rig is a reference, the
    // second conversion uses the rig as the switch has left it, and the same point must now lie
    // within 0.01 of the world's origin.
    const engine::Transform& rig = *ARView::CurrentCamera()->transform().Parent();
    const engine::Vec3 placeInTheRoom = rig.InverseTransformPoint(Local().GetSavedWorldPivot());
    ARModeManager::Instance()->SwitchRenderSettingsForGameplay();  // as the battle comes
    EXPECT_LT(engine::Length(rig.TransformPoint(placeInTheRoom)), 0.01f) << "the arena's origin stands there";
    MatchmakingManager::Instance()->CancelFindMatch();
    Wait(1.5);
    EXPECT_FALSE(ARView::IsOn());
    Tap("DLG_General/First");
}

TEST_F(OneTable, AReloadOnTheWayToTheBattleLeadsHome) {
    // Lambdas without captures turn into plain function pointers, so a step can use static helpers
    // such as Tap and Wait but nothing of the fixture's instance.
    const std::pair<const char*, void (*)()> steps[] = {
        {"searching", [] {}},
        {"cancelled", [] { Tap("AtTable/Searching/GoOn"); }},
        {"the arena loads", [] {
             Tap("AtTable/Searching/GoOn");
             Wait(0.5);
             // A single-player battle is enough to bring up the loading screen, so no opponent has
             // to be found.
             MatchmakingManager::Instance()->BeginMatch(LockstepManager::Mode::Singleplayer,
                                                        MatchmakingManager::MatchEntryPoint::DeckTest);
             Await("the loading screen", [] { return Find("LoadingScreen") != nullptr; });
         }}};
    for (const auto& [step, arrive] : steps) {
        SCOPED_TRACE(step);
        SearchFromTheTable();
        arrive();
        EXPECT_TRUE(ARView::IsOn());
        Messaging::Dispatch(Messages::OnRequestReloadGame, "test");
        Wait(2);
        GoHome();
        EXPECT_FALSE(ARView::IsOn());
        EXPECT_TRUE(FindInReach("HomeScreen/Battle"));
        // This opens the table for the next round, as SetUp did for the first; SearchFromTheTable
        // expects to begin at the choice of roles.
        ChooseTheTable();
    }
}

TEST_F(OneTable, WhoHostsAfterHavingJoinedNoLongerListensAsAGuest) {
    Tap("Roles/Join");
    Frame();
    other.OnPeerLost.Raise();
    Wait(1.5);
    Tap("Roles/Host");
    // OtherDevice still holds a handler for this type from the time as a guest, so the message
    // does arrive. The game itself has to ignore it, or a host would see the window of a transfer
    // meant for guests.
    TellThePlace(3000);
    Frame();
    EXPECT_FALSE(Find("Window/Transfer"));
}

TEST_F(OneTable, WhoHasTheTableChoosesThePlaceAndSendsItOnceSomebodyIsThere) {
    Tap("Roles/Host");
    Tap("LookAbout/GoOn");
    Await("augmented reality", [] { return ARView::IsOn(); });
    Wait(1);
    Step("scanning");
    Await("the marker",
          [] { return ARModeManager::Instance()->PlacementState() == ARModeManager::ARState::ItemPlaced; });
    Wait(0.5);
    Step("placing the field");
    const engine::Transform* const marker = ARModeManager::Instance()->GetSelectedWorldPivotProxy();
    ASSERT_TRUE(marker);
    Local().SetProxyScale(2);
    EXPECT_EQ(marker->LocalScale(), (engine::Vec3{2, 2, 2}));
    Local().SetProxyScale(1);
    // The drag has to begin on the marker, so its place in the world is turned into a pixel first.
    // The same pixel is then the middle of the gesture with two fingers.
    const engine::Vec3 before = marker->Position();
    const engine::Vec3 pixel = ARView::CurrentCamera()->WorldToScreen(before);
    const engine::Vec2 middle{pixel.x, pixel.y};
    Drag(middle, middle + engine::Vec2{60, 0});
    EXPECT_NE(marker->Position(), before);
    const float scale = Local().SelectedCameraScale(), turn = Local().SelectedWorldRotation().y;
    // Two fingers spread and turn about the middle in one gesture. half goes from (60, 0) to (124,
    // 32), so their distance grows from 120 to about 256 pixels while the line between them turns
    // by about 14 degrees. Scale and rotation must both follow.
    for (int step = 0; step <= 16; ++step) {
        const engine::Vec2 half{60 + 4.0f * static_cast<float>(step), 2.0f * static_cast<float>(step)};
        const auto phase = step == 0 ? engine::TouchPhase::Began : engine::TouchPhase::Moved;
        Finger(phase, middle - half, 0);
        Finger(phase, middle + half, 1);
    }
    // Both fingers have to be lifted, or the tap that follows would fall into a gesture still
    // under way.
    Finger(engine::TouchPhase::Ended, middle, 0);
    Finger(engine::TouchPhase::Ended, middle, 1);
    EXPECT_NE(Local().SelectedCameraScale(), scale);
    EXPECT_NE(Local().SelectedWorldRotation().y, turn);
    Tap("Placing/Turn");
    EXPECT_NEAR(Local().SelectedWorldRotation().y, 180, 1);
    auto& hook = The<ARModeEventHook>();
    hook.CheckForWorldMapSave();
    hook.OnLoadWorldMapPressed();  // no device keeps one
    hook.OnPlaySharedARMatch();
    EXPECT_FALSE(Local().IsLaunching()) << "nobody else has its id yet";
    hook.CancelMatchMaking();
    Tap("Placing/GoOn");
    Wait(0.5);
    // The field is placed, but nobody is there yet, so nothing may have been sent.
    EXPECT_TRUE(other.heard[MapMessageType::MapData].empty());
    // hasGuest is set before the event, because the game may ask for the connections while it
    // handles it.
    other.hasGuest = true;
    other.OnClientReady.Raise(2);
    // The guest's receipt follows each frame until the host's window is ready, for 30 frames at
    // most. However many receipts that takes, the place itself must have been sent exactly once.
    for (int frame = 0; frame < 30 && !Find("Window/HostReady"); ++frame) {
        Frame();
        other.server.at(MapMessageType::RecieverStatus)(2, ToMessage(ArSharedPlayState::RecievedPacket));
    }
    ASSERT_EQ(other.heard[MapMessageType::MapData].size(), 1u);
    const auto place = MapDataMessage::From(other.heard[MapMessageType::MapData].front());
    ASSERT_TRUE(place);
    EXPECT_EQ(place->MatchMakingID, Local().MatchMakingId());
    EXPECT_GT(place->ArenaScale, 0);
    Step("the other device knows the place");
    Tap("HostReady/GoOn");
    EXPECT_EQ(other.heard[MapMessageType::SenderStatus].back(), synced);
    // This is the word of client 1, the host's own, and the server has to hand it on to the guest.
    // As the list must match exactly, it also shows that nothing went through SendTo before.
    other.server.at(MapMessageType::SenderStatus)(1, synced);
    EXPECT_THAT(other.passedOn, testing::ElementsAre(MapMessageType::SenderStatus));

    other.OnPeerLost.Raise();
    Wait(1.5);
    Step("the other device is gone");
    EXPECT_FALSE(ARView::IsOn());
    EXPECT_TRUE(Find("Window/Gone"));
    // After the loss the same window offers the roles again, and hosting a second time must work
    // without going home first.
    Tap("Roles/Host");
    Tap("LookAbout/GoOn");
    Await("augmented reality", [] { return ARView::IsOn(); });
    Wait(1);
    PressEscape();
    EXPECT_FALSE(ARView::IsOn());
    EXPECT_TRUE(IsAtHome());
    EXPECT_FALSE(other.isClientActive);
    // Both reports come after the player has left, as late messages would.
    Local().OnRemoteSenderWorldMapMatched();
    Local().OnRemoteRecieverWorldMapMatched();
    EXPECT_FALSE(Local().IsLaunching()) << "nobody is in the room any more";
}

}  // namespace

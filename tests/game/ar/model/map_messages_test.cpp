#include "game/ar/model/local_match/map_messages.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <sstream>

#include "engine/base/reset.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/model/local_match/transmission_data.h"
#include "game/ar/model/local_match/world_map_manager.h"

namespace {

MapDataMessage Sound() {
    return {.ArenaRotation = {0, 30, 0},
            .ArenaPosition = {1, 2, 3},
            .ArenaScale = 55,
            .MatchMakingID = "p720260302090503042",
            .MapDataLength = 3001};
}

TEST(MapMessages, ArriveAsTheyWereSent) {
    const auto place = MapDataMessage::From(Sound().ToMessage());
    ASSERT_TRUE(place);
    EXPECT_EQ(place->ArenaPosition, Sound().ArenaPosition);
    EXPECT_EQ(place->ArenaRotation, Sound().ArenaRotation);
    EXPECT_EQ(place->ArenaScale, 55);
    EXPECT_EQ(place->MatchMakingID, Sound().MatchMakingID);
    EXPECT_EQ(place->MapDataLength, 3001u);
    const auto packet = MapPacketMessage::From(MapPacketMessage{6000, std::string("\0a", 2)}.ToMessage());
    ASSERT_TRUE(packet);
    EXPECT_EQ(packet->offset, 6000);
    EXPECT_EQ(packet->bytes, std::string("\0a", 2));
    EXPECT_EQ(StatusFrom(ToMessage(ArSharedPlayState::SyncedEnvironment)), ArSharedPlayState::SyncedEnvironment);
}

// Whatever another device sends.
TEST(MapMessages, DamagedOnesAreNone) {
    const std::string whole = Sound().ToMessage();
    for (std::size_t size = 0; size < whole.size(); ++size) EXPECT_FALSE(MapDataMessage::From(whole.substr(0, size)));
    EXPECT_FALSE(MapDataMessage::From(whole + "x"));

    const std::function<void(MapDataMessage&)> damages[] = {
        [](MapDataMessage& message) { message.ArenaScale = std::nanf(""); },
        [](MapDataMessage& message) { message.ArenaPosition.y = INFINITY; },
        [](MapDataMessage& message) { message.MatchMakingID = ""; },
        [](MapDataMessage& message) { message.MatchMakingID = std::string(200, 'a'); },
        [](MapDataMessage& message) { message.MatchMakingID = "p7'; DROP TABLE players; --0503042"; },
        [](MapDataMessage& message) { message.MapDataLength = 0; },
        [](MapDataMessage& message) { message.MapDataLength = MapDataMessage::c_longest + 1; },
    };
    for (const auto& damage : damages) {
        MapDataMessage message = Sound();
        damage(message);
        EXPECT_FALSE(MapDataMessage::From(message.ToMessage())) << &damage - damages;
    }
    for (const char* const packet : {"", "\x01", "\x02\x00ab", "\xff\xff..."})
        EXPECT_FALSE(MapPacketMessage::From(packet));
    EXPECT_FALSE(StatusFrom(std::string("\x07\0\0\0", 4)));
}

TEST(TransmissionData, GoesInPacketsAndIsWholeOnlyWithAllOfThem) {
    constexpr std::int32_t c_packet = 3000;
    for (const auto& [size, packets] : {std::pair{10, 1}, {6000, 2}, {6001, 3}}) {
        TransmissionData sent(std::string(static_cast<std::size_t>(size), 'm'));
        TransmissionData received(std::string(sent.data.size(), '\0'));
        int count = 0;
        for (; !sent.IsSent(); ++count) {
            const MapPacketMessage packet = sent.TakePacket(c_packet);
            received.ValidateRecievedIndexList(c_packet);
            EXPECT_FALSE(received.missingIndexList.empty());
            EXPECT_TRUE(received.Receive(packet));
            EXPECT_TRUE(received.Receive(packet)) << "twice is no fault";
        }
        received.ValidateRecievedIndexList(c_packet);
        EXPECT_EQ(count, packets);
        EXPECT_TRUE(received.missingIndexList.empty());
        EXPECT_EQ(received.data, sent.data);
        EXPECT_EQ(received.Progress(c_packet), 1);
    }
    TransmissionData received(std::string(100, '\0'));
    for (const std::int32_t offset : {-1, 99, 100, INT32_MAX}) EXPECT_FALSE(received.Receive({offset, "ab"})) << offset;
}

TEST(TransmissionData, CopiesAStreamAndPacksVectors) {
    std::istringstream source("a map of a room");
    std::ostringstream copy;
    EXPECT_EQ(TransmissionData::CopyTo(source, copy, 4), 15);
    EXPECT_EQ(copy.str(), "a map of a room");
    const std::string bytes = TransmissionData::ConvertVector3ToBytes({1, 0, 0});
    EXPECT_EQ(bytes, std::string("\0\0\x80\x3f\0\0\0\0\0\0\0\0", 12));
    EXPECT_EQ(TransmissionData::ConvertBytesToVector3(bytes), (engine::Vec3{1, 0, 0}));
}

TEST(WorldMapManager, KeepsPlacesByNameAndPrintsWhatADeviceKnows) {
    engine::ResetProcess();
    WorldMapManager::SaveVector3IntoStoredSettingValues("Place", {1, 2, 3});
    EXPECT_EQ(WorldMapManager::LoadVector3FromStoredSettingValues("Place"), (engine::Vec3{1, 2, 3}));
    WorldMapManager::SaveFloatIntoStoredSettingValues("Place_Y", std::nanf(""));
    EXPECT_EQ(WorldMapManager::LoadVector3FromStoredSettingValues("Place"), (engine::Vec3{1, 0, 3}));
    EXPECT_EQ(WorldMapManager::LoadVector3FromStoredSettingValues("ARWorldPivot"), engine::Vec3{});
    EXPECT_EQ(WorldMapManager::GetByteArrayAsString("\x01\x02"), "new byte[] { 1, 2, }");
    EXPECT_EQ(WorldMapManager::CalculateMd5Hash("map").size(), 16u);
    EXPECT_FALSE(WorldMapManager::CalculateMd5Hash());
    EXPECT_EQ(WorldMapManager::path().filename(), "corvane.worldmap");
    engine::ResetProcess();
}

TEST(WorldMapManager, KeepsThePlaceThatTheOtherDeviceChose) {
    engine::ResetProcess();
    auto& local = engine::SceneObject::New("Local").AddComponent<ARLocalMultiplayerManager>();
    auto& store = engine::SceneObject::New("Store").AddComponent<WorldMapManager>();
    store.LoadFromByteArrayAndSave("a room", {1, 2, 3}, {0, 30, 0}, 55);
    store.ClearLoadedWorldMap();
    store.ClearCurrentLoadedRotation();
    EXPECT_EQ(local.SelectedWorldPivot(), engine::Vec3{});
    EXPECT_EQ(local.SelectedWorldRotation(), engine::Vec3{});
    store.ActivateLoadedWorldMap();
    EXPECT_EQ(local.SelectedWorldPivot(), (engine::Vec3{1, 2, 3}));
    EXPECT_EQ(local.SelectedWorldRotation(), (engine::Vec3{0, 30, 0}));
    EXPECT_EQ(local.SelectedCameraScale(), 55);
    engine::ResetProcess();
}

TEST(TransmissionData, InflatesNeitherWhatIsDamagedNorWhatIsEndless) {
    const std::string map(1'000'000, '\0');
    const std::string packed = TransmissionData::Compress(map);
    EXPECT_LT(packed.size(), 3000u);
    EXPECT_EQ(TransmissionData::Decompress(packed), map);
    EXPECT_FALSE(TransmissionData::Decompress(packed.substr(0, packed.size() / 2)));
    EXPECT_FALSE(TransmissionData::Decompress("no map"));
    EXPECT_FALSE(TransmissionData::Decompress(TransmissionData::Compress(std::string(65 * 1024 * 1024, '\0'))));
}

}  // namespace

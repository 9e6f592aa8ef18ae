/*
 * Checks the tools that show, disrupt and keep the traffic between client and server. The
 * TrafficEntries tests build entries by hand and check their titles, search, storage and masking
 * without a client. The TrafficInspector tests send real requests through GSRequestTracker while
 * CloudDisruptor delays or loses them, and read the outcome from the answers, the panel and
 * TrafficLog. The disruptor is one shared instance, so the test that chooses presets ends with
 * Off.
 */
#include "game/devtools/console/console_commands.h"
#include "game/devtools/traffic/cloud_disruptor.h"
#include "game/devtools/traffic/traffic_log.h"
#include "game/devtools/traffic/traffic_panel.h"
#include "game/online/realtime/service_messages.h"
#include "game/online/requests/request_tracker.h"
#include "tests/game/devtools/developers_client.h"

namespace {

using services::Json;

TEST(TrafficEntries, TellWhatTheyAreAndWhetherTheyFit) {
    DisplayedRequestResponsePair pair;
    pair.RequestClass = "LogEventRequest";
    pair.RequestEventKey = "Quests_Get";
    pair.RequestJSON = R"({"tier":3})";
    // Without a response the pair counts as under way, and its size is 0 although the request has
    // text.
    EXPECT_TRUE(pair.InProgress());
    EXPECT_EQ(pair.SizeInBytes(), 0);
    pair.ResponseJSON = R"({"quests":[]})";
    EXPECT_FALSE(pair.InProgress());
    EXPECT_EQ(pair.Message(), "LogEventRequest Quests_Get");
    // One fitting word is enough, and case does not matter: "nothing" is not found, but "QUESTS"
    // fits Quests_Get. An empty list of words fits no entry.
    EXPECT_TRUE(pair.MatchesSearch({"nothing", "QUESTS"}));
    EXPECT_FALSE(pair.MatchesSearch({}));
    pair.QueryCounts = {{"players", 2}, {"quests", 1}};
    pair.ProfilerTime = 1.5;
    pair.ResponseTime = pair.RequestTime + std::chrono::milliseconds(30);
    // The pair goes through text and back, so whatever ToJson or From left out would show in the
    // comparisons below.
    const auto stored = DisplayedRequestResponsePair::From(*Json::Parse(pair.ToJson().ToText()));
    EXPECT_EQ(stored.Message(), pair.Message());
    EXPECT_EQ(stored.QueryCounts, pair.QueryCounts);
    EXPECT_EQ(stored.ProfilerTime, 1.5);
    EXPECT_EQ(stored.RequestResponseDuration(), std::chrono::milliseconds(30));

    // Empty data names nothing, so the title is a space and MISSING instead of an error.
    EXPECT_EQ(DisplayedMessage(*Json::Parse(R"({"type":"push","data":{}})")).Message(), " MISSING");
    EXPECT_TRUE(DisplayedMessage(*Json::Parse(R"({"type":"push"})")).MatchesSearch({"PUSH"}));
    const DisplayedRealTimePacket packet(1002, DisplayedRealTimePacket::Direction::Outgoing);
    EXPECT_EQ(packet.Message(), "Outgoing Packet: 1002");
    // A part of the number is enough: "100" is found in 1002.
    EXPECT_TRUE(packet.MatchesSearch({"100"}));

    const NetMessageTestUDP message(1, 5);
    services::NetData data;
    message.Pack(data);
    // The size is returned as handed in, 12, and the search also reaches the message's contents:
    // the 5 given above is found as "2: 5".
    const DisplayedRealTimePacket received(message, data, 12, DisplayedRealTimePacket::Direction::Incoming);
    EXPECT_EQ(received.Message(), "Incoming Packet: 9002");
    EXPECT_EQ(received.SizeInBytes(), 12);
    EXPECT_TRUE(received.MatchesSearch({"2: 5"}));
}

// Masking goes by the key, also inside lists and nested objects. The whole value is replaced, so
// the object under SecretKey becomes a single "***", while userName keeps its value.
TEST(TrafficEntries, KeepNoSecrets) {
    EXPECT_EQ(
        TrafficLog::Masked(*Json::Parse(
            R"({"userName":"a","newPassword":"b","list":[{"authToken":"c"}],"scriptData":{"SecretKey":{"d":1}}})")),
        *Json::Parse(
            R"({"userName":"a","newPassword":"***","list":[{"authToken":"***"}],"scriptData":{"SecretKey":"***"}})"));
}

class TrafficInspector : public DevelopersClient {
protected:
    TrafficInspector() {
        // The server then reports its own work with its answers, which the last test reads as
        // ProfilerTime and QueryCounts.
        changeServerSettings = [](server::HostSettings& settings) { settings.server.tellsItsWork = true; };
    }
    static void Choose(CloudDisruptor::DisruptionPreset preset) { CloudDisruptor::Instance()->Choose(preset); }
    // The answers' places in the order of their requests, and how long the last took.
    static std::string AnswersTo(int count) {
        // The string is static because an answer may still come after this function has returned;
        // a local one would be gone by then. It is cleared at each call, or the answers of earlier
        // calls would stay in it.
        static std::string answers;
        answers.clear();
        for (int i = 0; i < count; ++i) {
            GSRequestTracker::Send(BaseRequest("Player_GetInventory"), [i](const services::BackendAnswer& answer) {
                // Only a timeout is marked: a single lost request gives "0! ", one that is
                // answered "0 ".
                answers += std::to_string(i) + (answer.Error() == "timeout" ? "! " : " ");
            });
        }
        // The wait has to outlast both the longest delay and the timeout of a lost request, or
        // answers would be missing from the result.
        Wait(13);
        return answers;
    }
};

TEST_F(TrafficInspector, ShowsEachRequestWhateverBecomesOfIt) {
    using Preset = CloudDisruptor::DisruptionPreset;
    GoHome();
    ConsoleCommands::Run("traffic");
    Wait(1.5);
    Step("traffic");
    EXPECT_TRUE(Find("Traffic/Lines"));
    Tap("Rows/Line");
    Step("traffic_details");
    DisplayedRequestResponsePair quests;
    // The event key alone is enough for the presets of this page, which apply to this request and
    // leave the others undisturbed.
    quests.RequestEventKey = "Quests_Get";
    The<TrafficPanel>().Open(quests);
    Tap("PresetsForThis/LostOut");
    EXPECT_TRUE(CloudDisruptor::Instance()->ConfigFor("Quests_Get").LostOnWayOut);
    EXPECT_FALSE(CloudDisruptor::Instance()->ConfigFor("Player_GetInventory").Disrupts());
    Tap("PresetsForThis/Off");
    Tap("Details/Close");
    EXPECT_FALSE(Find("Details/Texts"));
    Tap("Presets/Moderate");
    EXPECT_TRUE(CloudDisruptor::Instance()->IsOn());
    Tap("Presets/Off");
    ConsoleCommands::Run("traffic");
    EXPECT_FALSE(Find("Traffic/Lines"));

    Choose(Preset::ExtremeDelays);
    // Even when delayed, the answers must come in the order of their requests.
    EXPECT_EQ(AnswersTo(5), "0 1 2 3 4 ");
    Choose(Preset::LostOnWayOut);
    EXPECT_EQ(AnswersTo(1), "0! ");
    // On the way out or on the way back, a loss looks the same to the client: a timeout.
    Choose(Preset::LostOnWayBack);
    EXPECT_EQ(AnswersTo(1), "0! ");
    // A fresh instance reads back the preset last chosen, so Choose itself must have stored it.
    CloudDisruptor stored;
    stored.Load();
    EXPECT_TRUE(stored.GlobalDisruption.LostOnWayBack);
    Choose(Preset::Off);
    EXPECT_EQ(AnswersTo(2), "0 1 ");

    const std::string lostAlone = "disrupt Player_GetInventory LostOnWayOut";
    // An empty reply means that the command was carried out; a failure is told in words, as at the
    // end of the next test.
    EXPECT_EQ(ConsoleCommands::Run(lostAlone), "");
    EXPECT_EQ(AnswersTo(1), "0! ");
    EXPECT_FALSE(CloudDisruptor::Instance()->ConfigFor("Quests_Get").Disrupts());
    Choose(Preset::Off);
    EXPECT_FALSE(CloudDisruptor::Instance()->IsOn()) << "off is off for all";
}

TEST_F(TrafficInspector, KeepsWhatWasAskedAndWhatItCostTheServer) {
    GoHome();
    bool isAnswered = false;
    GSRequestTracker::Send(BaseRequest("Player_GetInventory"), [&](const auto&) { isAnswered = true; });
    Await("the answer", [&] { return isAnswered; });
    const std::string kept = ConsoleCommands::Run("trafficsave");
    ASSERT_THAT(kept, testing::StartsWith("Kept in "));
    const std::size_t before = TrafficLog::Instance().Entries().size();
    // "Kept in " has 8 characters, so the rest of the reply is the file's path.
    EXPECT_EQ(ConsoleCommands::Run("trafficopen " + kept.substr(8)), "");
    EXPECT_GT(TrafficLog::Instance().Entries().size(), before);
    const auto& entries = TrafficLog::Instance().Entries();
    // The search runs backwards, to meet the entries just read from the file before those of the
    // live traffic.
    const auto found = std::find_if(entries.rbegin(), entries.rend(),
                                    [](const auto& entry) { return entry->MatchesSearch({"unitList"}); });
    const auto& inventory = dynamic_cast<const DisplayedRequestResponsePair&>(**found);
    EXPECT_GT(inventory.ProfilerTime, 0);
    EXPECT_TRUE(inventory.QueryCounts.contains("cards"));
    EXPECT_EQ(ConsoleCommands::Run("trafficopen /dev/null"), "That file has no requests.");
}

}  // namespace

// Feeds a running client with damaged answers, pushes and relay packets, then lets the server be itself again. The
// client must come to rest: online_fuzz [SECONDS [SEED]]
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <random>

#include "engine/canvas/event_system.h"
#include "game/online/matchmaking/game_server_real_time.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/standard_dialogs/server.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::BackendRequest;
using services::Json;

std::mt19937 s_random;

std::size_t Below(std::size_t end) {
    return s_random() % end;
}

template <class List>
const auto& AnyOf(const List& list) {
    return *std::next(std::begin(list), static_cast<std::ptrdiff_t>(Below(std::size(list))));
}

// With one value somewhere in it missing, or of another kind.
Json Damaged(const Json& value) {
    static const Json c_odd[] = {nullptr,          true,          -1, 0, INT64_MAX, 1e300, "", "<b>{9}|",
                                 Json::Array({1}), Json::Object()};
    if (value.Size() == 0 || Below(8) == 0) return AnyOf(c_odd);
    if (value.IsObject()) {
        Json changed = value;
        const auto& [key, member] = AnyOf(value.Members());
        changed[key] = Damaged(member);
        return changed;
    }
    Json changed = Json::Array();
    const std::size_t hit = Below(value.Size());
    for (std::size_t i = 0; i < value.Size(); ++i) changed.Add(i == hit ? Damaged(value.At(i)) : value.At(i));
    return changed;
}

// One of each kind that reads more than texts.
const Json& Events() {
    static const Json c_events = *Json::Parse(R"([
        {"id": "c", "type": "chat", "playerId": "a", "playerName": "Ada", "time": 1, "expireAt": 9000000000000, "payload": {"msg": "Hoot"}},
        {"id": "m", "type": "match", "time": 2, "expireAt": 9000000000000, "payload": {"sessionId": "s", "winnerIndex": 1, "matchTier": 3,
         "players": ["a", "b"], "playerDisplayNames": ["Ada", "Ben"], "playerGuildNames": ["", ""], "playerRanks": [1, 2], "scores": [1, 2]}},
        {"id": "d", "type": "cardDonationRequest", "playerId": "a", "time": 3, "expireAt": 9000000000000, "payload": {"unitId": "uFootman",
         "endTime": 9000000000000, "requestedCount": 8, "receivedCount": 1, "donators": {"b": {"displayName": "Ben", "countDonated": 1}}}},
        {"id": "i", "type": "privateMatchInvite", "time": 4, "expireAt": 9000000000000, "payload": {"senderId": "a", "senderDisplayName": "Ada",
         "matchGroup": "g", "bundleData": {"playerBundles": [1], "playerDeckBundles": [0]}}},
        {"id": "r", "type": "roleChange", "time": 5, "expireAt": 9000000000000, "payload": {"isPromoted": true, "newRole": 1}},
        {"id": "t", "type": "tierChange", "time": 6, "expireAt": 9000000000000, "payload": {"tierBefore": 1, "tierAfter": 2}}])");
    return c_events;
}

std::map<std::string, Json> GoodAnswers() {
    TestClient client;
    client.SignIn();
    std::map<std::string, Json> answers;
    for (const BackendRequest& request :
         {BackendRequest::AccountDetails(), BackendRequest::PropertySet("Client"),
          BackendRequest::Event("GetServerTime"), SetClientVersionRequest("1.0.0", "").Request(),
          BackendRequest::Event("TrackedResponses_GetPending"), BackendRequest::Event("Store_GetVirtualGoodsRequest"),
          BackendRequest::Event("MatchMonitor_ResolveMatchState"),
          BackendRequest::Event("CheckIsReloadRequired", R"({"unitDefsId": 0})"),
          BackendRequest::Event("Matchmaking_Search", R"({"matchShortCode": "MULTI_1VS1", "matchGroup": ""})"),
          BackendRequest::Event("Matchmaking_StartBotMatch", R"({"type": 1})")}) {
        answers[request.key] = client.Ask(services::BackendClient::Current(), request).body;
    }
    answers["Feeds_Get"] = Json::Object(
        {{"scriptData",
          Json::Object(
              {{"feedData", Json::Object({{"feedType", "player"}, {"feedId", "me"}, {"events", Events()}})}})}});
    return answers;
}

void Disturb(TestClient& client) {
    static const Json c_notices = *Json::Parse(R"([
        {"type": "push", "extCode": "matchResult", "data": {"result": "Win", "rankPointsBefore": 0, "rankPointsAfter": 30}},
        {"type": "push", "extCode": "privateMatchAcknowledgement", "data": {"accepted": true, "bundlesRequired": [1]}},
        {"type": "matchFound", "body": {"matchId": "m", "participants": [{"userId": "a", "peerId": 1}]}},
        {"type": "matchNotFound", "messageId": "m"}])");
    constexpr int c_codes[] = {9000, 9001, 9002, 9003, 9100, 2100, 1100, 1101, 1001, 1005, 1102, 77};
    const Json feedEvent = Json::Object(
        {{"type", "push"},
         {"extCode", "FeedEvent"},
         {"data", Json::Object({{"feedType", "player"}, {"feedId", "me"}, {"event", AnyOf(Events().Items())}})}});
    const std::string& playerId = TestClient::Session().UserId();
    client.Levers().SendText(playerId, Damaged(AnyOf(c_notices.Items())).ToText());
    client.Levers().SendText(playerId, Damaged(feedEvent).ToText());
    services::Packet packet{.opCode = AnyOf(c_codes), .sender = static_cast<int>(Below(3))};
    Below(2) ? packet.data.SetText(1, "{") : packet.data.SetInt(1, static_cast<int>(s_random()));
    GameServerRealTime::Instance()->OnPacket(packet);
}

// What is wrong, or nothing.
const char* PlayRound(const std::map<std::string, Json>& answers) {
    TestClient client;
    client.Start();
    for (int i = 0; i < 6; ++i) {
        const auto& [key, answer] = AnyOf(answers);
        client.Levers().AnswerNextWith(key, Damaged(answer).ToText());
    }
    client.RunUntil([&] { return client.phase == TestClient::Phase::Login && client.Session().IsAvailable(); });
    client.Session().Login();
    if (!client.RunUntil([&] { return client.phase == TestClient::Phase::FrontEnd; }, 200)) {
        const bool isToldToUpdate =
            !ClientCompatibilityProvider::IsPending() && !ClientCompatibilityProvider::IsCompatible();
        return isToldToUpdate ? nullptr : "the boot doesn't end";
    }
    client.RunFor(1);
    MatchmakingManager& matchmaking = *MatchmakingManager::Instance();
    matchmaking.BeginMatch(LockstepManager::Mode::Multiplayer, MatchmakingManager::MatchEntryPoint::RemotePvp);
    for (int i = 0; i < 10; ++i) {
        client.RunFor(0.5);
        Disturb(client);
    }
    matchmaking.CancelFindMatch();
    client.RunFor(12);
    if (!client.IsInMatch() && matchmaking.State() != MatchmakingState::Idle) return "matchmaking doesn't end";
    if (PointerInputModule_QM::IsBlockingAllInput() || !engine::EventSystem::Current()) return "input stays off";
    if (UIDialogManager::Instance()->IsDialogActiveOrQueued<DialogInstance_Server>()) return "a spinner stays";
    return nullptr;
}

}  // namespace

int main(int argc, char** argv) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(argc > 1 ? std::atoi(argv[1]) : 10);
    const unsigned firstSeed = argc > 2 ? static_cast<unsigned>(std::atoll(argv[2])) : std::random_device()();
    const std::map<std::string, Json> answers = GoodAnswers();
    unsigned seed = firstSeed;
    do {
        s_random.seed(seed);
        if (const char* const fault = PlayRound(answers)) {
            std::fprintf(stderr, "seed %u: %s\n", seed, fault);
            return 1;
        }
        ++seed;
    } while (std::chrono::steady_clock::now() < end);
    std::printf("%u rounds from seed %u\n", seed - firstSeed, firstSeed);
}

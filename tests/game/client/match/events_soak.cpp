// events_soak [MATCHES [EVENT]]: computer players fight by the rules of each event, beside a ranked match. Tells how
// long the battles last, how many cards are played and how many end in a draw, and plays every tenth again from its
// recording. Fails on an error in the log, on a battle that never ends, on a replay that goes another way, and with
// enough matches on an event in which nobody wins. What there is to tune: content/server/events.
#include <cstdio>
#include <cstdlib>

#include "game/appflow/offline/offline_match.h"
#include "game/match/flow/match_messages.h"
#include "game/match/players/player_deck.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/sim/replay/replay.h"
#include "tests/game/client/online/test_client.h"

namespace {

using services::Json;

constexpr const char* c_ranked = "ranked";

// Matches as the server hands them out.
class Pairings : private TestClient {
public:
    Pairings() {
        Start();
        Levers().ChangeData("events", [this](Json& events) {
            const Json everyOtherDay = Json::Parse(
                                           "[[0,2],[2,4],[4,6],[6,8],[8,10],[10,12],[12,14],[14,16],[16,18],"
                                           "[18,20],[20,22],[22,24],[24,26],[26,28]]")
                                           .value();
            Json list = Json::Array();
            for (Json event : events["events"].Items()) {
                if (!event["match"].IsNull()) event["runs"] = everyOtherDay;
                list.Add(std::move(event));
            }
            events["events"] = std::move(list);
        });
        SignIn();
        const Json running = Ask("Events_GetEventsData").ScriptData();
        for (const Json& event : running["eventInstances"].Items()) {
            const std::string& id = event["eventInstanceId"].AsString();
            Ask("Events_EnrollPlayer", Json::Object({{"eventInstanceId", id}}).ToText());
            if (event["config"].Has("progression")) events.push_back(id);
        }
    }

    std::vector<OfflineMatch::Setup> Draw(const std::string& event, int matches) {
        const Json request =
            event == c_ranked ? Json::Object({{"type", 0}}) : Json::Object({{"type", 2}, {"eventInstanceId", event}});
        std::vector<OfflineMatch::Setup> setups;
        for (int seed = 1; seed <= matches; ++seed) {
            const auto answer = Ask("Matchmaking_StartBotMatch", request.ToText());
            const BotMatch match = ScriptDataOf<BotMatch>(answer).value();
            const bool isPreset = answer.ScriptData()["gameSettings"].Has("deckOverride");
            const auto deck = [&] { return isPreset ? *match.botData.botDeck : DeckData::ConstructRandomDeck(); };
            setups.push_back({.seed = seed, .decks = {deck(), deck()}, .gameSettings = match.gameSettings});
        }
        return setups;
    }

    std::vector<std::string> events;
};

class CardCounter : public engine::Object {
public:
    CardCounter() { QM::Messaging::AddListener(Messages::OnPlayCard, this, &CardCounter::OnPlayCard); }
    int cards = 0;

private:
    void OnPlayCard(PlayerDeck::CardSlot*) { ++cards; }
};

struct Played {
    OfflineMatch::Result result;
    int cards = 0;
};

Played Play(const OfflineMatch::Setup& setup) {
    OfflineMatch match(setup);
    const CardCounter counter;
    const OfflineMatch::Result& result = match.Run();
    return {result, counter.cards};
}

void PlayAgain(const OfflineMatch::Result& played) {
    OfflineMatch match(std::make_shared<GameReplay>(played.recording));
    const OfflineMatch::Result& again = match.Run();
    if (!again.divergence.empty() || again.stateHash != played.stateHash)
        engine::Log(engine::LogLevel::Error, "its replay goes another way: " + again.divergence);
}

int PercentDrawn(const std::string& event, const std::vector<OfflineMatch::Setup>& setups) {
    constexpr int c_matchesPerReplay = 10;
    int drawn = 0, cards = 0, frames = 0, overtimes = 0;
    for (const OfflineMatch::Setup& setup : setups) {
        const Played match = Play(setup);
        drawn += match.result.winnerIdx < 0;
        overtimes += match.result.overtime;
        frames += match.result.frames;
        cards += match.cards;
        if (setup.seed % c_matchesPerReplay == 1) PlayAgain(match.result);
    }
    const int matches = static_cast<int>(setups.size());
    std::printf("%-26s %4d frames, %2d cards a match, %2d %% drawn, %2d %% with overtime\n", event.c_str(),
                frames / matches, cards / matches, drawn * 100 / matches, overtimes * 100 / matches);
    std::fflush(stdout);
    return drawn * 100 / matches;
}

}  // namespace

int main(int argc, char** argv) {
    constexpr int c_enoughToJudge = 50, c_mostMoreDraws = 15;
    const int matches = std::max(argc > 1 ? std::atoi(argv[1]) : 100, 1);
    const std::string only = argc > 2 ? argv[2] : "";
    int faults = 0;
    engine::SetLogSink([&](engine::LogLevel level, std::string_view line) {
        if (level != engine::LogLevel::Error) return;
        ++faults;
        std::printf("  %s\n", std::string(line).c_str());
    });
    std::vector<std::string> events = Pairings().events;
    const int usual = PercentDrawn(c_ranked, Pairings().Draw(c_ranked, matches));
    for (const std::string& event : events) {
        if (!event.starts_with(only)) continue;
        const int drawn = PercentDrawn(event, Pairings().Draw(event, matches));
        if (matches < c_enoughToJudge || drawn <= usual + c_mostMoreDraws) continue;
        ++faults;
        std::printf("  too many draws\n");
    }
    return faults == 0 ? 0 : 1;
}

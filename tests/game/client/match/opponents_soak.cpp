// opponents_soak [MATCHES [TIER]]: how often somebody who plays cards as they come beats the opponents that the server
// hands out in each tier. Fails on an error in the log; with enough matches also when a new player doesn't mostly win
// in tier 1, or anybody doesn't mostly lose in tier 6. What there is to tune: content/server/opponents, resources/ai.
#include <cstdio>
#include <cstdlib>

#include "game/appflow/offline/offline_match.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/property_provider.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_requests.h"
#include "tests/game/client/match/naive_player.h"
#include "tests/game/client/online/test_client.h"

namespace {

// What a player has put into the first deck.
struct Career {
    const char* name;
    int firstTier;
    int gold;          // spent on upgrades
    int copiesFactor;  // of those that a new player gets
};
// Tier 6 is some hundred matches away, which pay about 3,500 gold.
constexpr Career c_careers[] = {{"new", 1, 0, 1}, {"upgraded", 2, 1000, 1}, {"with many more cards", 6, 4000, 8}};

// The player and the opponents, as the server has them.
class Pairings : private TestClient {
public:
    Pairings(const Career& career, int tier) {
        Start();
        Levers().ChangeData("new_player", [&](services::Json& data) {
            data["currencies"]["softCurrency"] = career.gold;
            services::Json copies = services::Json::Array();
            for (const services::Json& count : data["copiesByRarity"].Items())
                copies.Add(count.AsInt() * career.copiesFactor);
            data["copiesByRarity"] = copies;
            data["copiesOfGenerals"] = data["copiesOfGenerals"].AsInt() * career.copiesFactor;
        });
        SignIn();
        RunUntil([] { return PlayerManager::Player().HasReceivedDecks(); });
        tierCount = PropertyProvider::ProgressionSettings()->NumTiers();
        PlayerManager::Instance()->DEV_AwardRankPoints(
            PropertyProvider::ProgressionSettings()->GetMinRankPointsForTier(tier) -
            PlayerManager::Player().RankPoints());
        while (UpgradeEachCardOnce()) continue;
        Restart();
        RunUntil([] { return PlayerManager::Player().HasReceivedDecks(); });
        Levers().Seed(static_cast<std::uint64_t>(tier));
    }

    std::vector<OfflineMatch::Setup> Draw(int matches) {
        const PlayerData& player = PlayerManager::Player();
        std::vector<OfflineMatch::Setup> setups;
        for (int seed = 1; seed <= matches; ++seed) {
            const BotMatch match = ScriptDataOf<BotMatch>(Ask("Matchmaking_StartBotMatch", R"({"type": 0})")).value();
            setups.push_back({.seed = seed * 100 + player.Tier(),
                              .decks = {player.EquippedDeck()},
                              .byHand = true,
                              .playerLevel = player.Level(),
                              .opponent = match.botData,
                              .gameSettings = match.gameSettings});
        }
        return setups;
    }

    int tierCount = 0;

private:
    bool UpgradeEachCardOnce() {
        std::vector<std::string> cards = PlayerManager::Player().EquippedDeck().UnitIds();
        cards.push_back(PlayerManager::Player().EquippedDeck().GeneralUnitId());
        bool any = false;
        for (const std::string& card : cards) {
            const Player_UpgradeUnitRequest upgrade(UpgradeMethod::Level, card);
            any |= !Ask(services::BackendClient::Current(), upgrade.Request()).HasErrors();
        }
        return any;
    }
};

int PercentWon(const Career& career, const std::vector<OfflineMatch::Setup>& setups) {
    int won = 0, lost = 0, cardsPlayed = 0;
    for (const OfflineMatch::Setup& setup : setups) {
        engine::Content::Open();
        OfflineMatch match(setup);
        NaivePlayer player(setup.seed);
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) player.Step(OfflineMatch::c_frameSeconds);
        cardsPlayed += player.CardsPlayed();
        won += match.GetResult().winnerIdx == 0;
        lost += match.GetResult().winnerIdx == 1;
    }
    const OfflineMatch::Setup& first = setups.front();
    std::string levels;
    for (const UnitStatsInfoPtr& card : first.decks[0].Units()) levels += std::to_string(card->unitLevel);
    const int matches = static_cast<int>(setups.size());
    std::printf("tier %d, %s (level %d, cards %s): won %d %%; of %d, %d won and %d lost; %d cards a match\n",
                first.opponent->botTier, career.name, first.playerLevel, levels.c_str(), won * 100 / matches, matches,
                won, lost, cardsPlayed / matches);
    std::fflush(stdout);
    return won * 100 / matches;
}

}  // namespace

int main(int argc, char** argv) {
    constexpr int c_enoughToJudge = 50, c_mostly = 65, c_firstTier = 1, c_hardTier = 6;
    const int matches = std::max(argc > 1 ? std::atoi(argv[1]) : 100, 1);
    const int onlyTier = argc > 2 ? std::atoi(argv[2]) : 0;
    int faults = 0;
    const auto fault = [&faults](std::string_view what) {
        ++faults;
        std::printf("  %s\n", std::string(what).c_str());
    };
    engine::SetLogSink([&](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::Error) fault(line);
    });
    const int lastTier = onlyTier > 0 ? onlyTier : Pairings(c_careers[0], c_firstTier).tierCount;
    for (int tier = std::max(onlyTier, c_firstTier); tier <= lastTier; ++tier) {
        for (const Career& career : c_careers) {
            if (tier < career.firstTier) continue;
            const std::vector<OfflineMatch::Setup> setups = Pairings(career, tier).Draw(matches);
            const int percent = PercentWon(career, setups);
            if (matches < c_enoughToJudge) continue;
            if (tier == c_firstTier && percent < c_mostly) fault("the first opponents are too hard");
            if (tier == c_hardTier && percent > 100 - c_mostly) fault("these opponents are too easy");
        }
    }
    return faults == 0 ? 0 : 1;
}

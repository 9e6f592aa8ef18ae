#include <chrono>
#include <cstdio>
#include <random>

#include "game/meta/progression/model/seasons_provider.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "tests/game/client/online/test_client.h"

// Gives a signed-in client the server's own profile, inventory, decks, catalogue and season with values swapped for
// hostile ones, and then asks its model everything. Any error in the log is a fault: player_fuzz [SECONDS [SEED]]
namespace {

using services::Json;

Json Spoiled(const Json& value, std::mt19937& random, unsigned oneIn) {
    static const Json hostile = *Json::Parse(
        R"([null, true, 0, -1, 3, 2147483647, -2147483648, 9223372036854775807, 1e300, 0.5, "", "uFootman", [], [null], {}])");
    if (random() % oneIn == 0) return hostile.At(random() % hostile.Size());
    Json copy = value.IsArray() ? Json::Array() : value;
    for (const Json& item : value.Items()) copy.Add(Spoiled(item, random, oneIn));
    for (const auto& [name, member] : value.Members()) copy[name] = Spoiled(member, random, oneIn);
    return copy;
}

void AskEverything() {
    PlayerData& player = PlayerManager::Player();
    for (int mode = 0; mode < 6; ++mode) {
        player.GetUnownedUnits(CardSortMode(mode));
        for (const std::string& card : player.GetOwnedUnits(&player.EquippedDeck(), CardSortMode(mode))) {
            player.GetUnitOrDefault(card).LevelUpgradeAvailable();
        }
    }
    player.EquippedDeck().ToQMDataObject();
    player.GainXP(1);
    player.ActualTierIncludingWayfarer();
    RewardHelper::AwardUnit("uFootman", 5);
    SeasonsProvider::Instance()->GetNextSeasonPredictedRankPoints();
    SeasonsProvider::Instance()->GetLeagueFromPlayerTier(player.Tier());
}

}  // namespace

int main(int count, char** arguments) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(count > 1 ? std::atoi(arguments[1]) : 60);
    const unsigned seed = count > 2 ? static_cast<unsigned>(std::atoi(arguments[2])) : std::random_device()();
    std::printf("seed %u\n", seed);
    std::mt19937 random(seed);
    long rounds = 0;
    while (std::chrono::steady_clock::now() < end) {
        TestClient client;
        client.SignIn();
        std::map<std::string, Json> answers;
        for (const char* key :
             {"GetUnitDefinitions", "Player_GetInventory", "Player_GetDecks", "Seasons_GetCurrentSeason"}) {
            answers[key] = client.Ask(key).ScriptData();
        }
        const Json profile =
            client.Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails()).body;
        for (int round = 0; round < 20; ++round, ++rounds) {
            for (const auto& [key, data] : answers) {
                client.Levers().AnswerNextWith(key, Json::Object({{"scriptData", Spoiled(data, random, 60)}}).ToText());
            }
            Messaging::Dispatch(Messages::OnLogout);  // all is fetched anew
            UnitDefinitionsProvider::Instance()->BeginPerformOperation();
            client.RunFor(2.5);
            client.Levers().Push(client.Session().UserId(), "playerData",
                                 Json::Object({{"playerData", Spoiled(profile, random, 5)}}));
            client.RunFor(0.2);
            AskEverything();
        }
        for (const std::string& error : client.errors) std::printf("%s\n", error.c_str());
        if (!client.errors.empty()) return 1;
    }
    std::printf("%ld rounds without a fault\n", rounds);
}

/*
 * Plays rounds against fresh clients until the time is up. Each client signs in and collects good
 * answers once; each of its twenty rounds then queues spoiled copies, logs out, requests the data
 * again and pushes a spoiled profile. After that the three asking functions call the models,
 * partly just to see whether a call raises an error and partly to check results with Require.
 * Logged errors gather in the client and are looked at after its last round.
 */
#include <chrono>
#include <cstdio>
#include <random>

#include "game/meta/chests/model/claims/gacha_definitions_provider.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/chests/model/slots/slot_prices.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "game/meta/quests/model/gifts/daily_login_rewards_provider.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"
#include "tests/game/client/online/test_client.h"
#include "tests/services/spoiled_json.h"

// Gives a signed-in client the server's own profile, inventory, decks, catalogue, season, chests and quests with values
// swapped for hostile ones, and then asks its model everything. Any error in the log is a fault: player_fuzz [SECONDS
// [SEED]]
namespace {

using services::Json;

// Throws rather than logs. Main doesn't catch it, so a broken rule ends the run at once, whereas
// logged errors wait for the end of the client's rounds.
void Require(bool holds) {
    if (!holds) throw engine::Error("what was read makes no sense");
}

void LookInto(const GachaPotentialRewards& contents) {
    // Equal bounds are fine: a drop of 3 to 3 cards passes, one of 5 to 3 throws.
    for (const DroppableUnitStack& drop : contents.UnitDrops_Definitely()) Require(drop.MaxDrop() >= drop.MinDrop());
    for (const auto& group : contents.UnitDrops_XorSets()) Require(!group.empty());
    Require(contents.MaxTotalCardCount() >= contents.MinTotalCardCount());
}

void AskAboutChests(const Json& claimed) {
    for (const GachaDefinition& kind : GachaDefinitions::Instance().All()) {
        // Runs from -1 to 11, so a tier below zero is asked for too. A tier without contents gives
        // null and is skipped.
        for (int tier = -1; tier < 12; ++tier) {
            if (const auto* const contents = kind.GetDropsFromCombinedTier(tier)) LookInto(*contents);
        }
    }
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    // Without an inventory the loop walks an empty list, so the claimed chest below is still
    // looked at.
    for (const MatchWinGachaBox* chest :
         inventory ? inventory->GetMatchWinGachaBoxList() : std::vector<const MatchWinGachaBox*>()) {
        if (!chest) continue;
        Require(GetNowHardCurrencyCost(*chest) >= 0);
        // The result is dropped; the call is made only to see that it copes with the chest.
        AdvertValid(*chest);
        if (chest->gachaGuaranteedContents) LookInto(*chest->gachaGuaranteedContents);
    }
    // A spoiled claim that can't be read as a record is an acceptable outcome, not a fault. One
    // that is read must lead to cards with a count of at least 1.
    const auto chest = TryReadRecord<ClaimedGacha>(claimed);
    if (!chest) return;
    for (const UnitAward& card : CometScreenPayload(*chest, false).GachaDetails.GachaAwarded.units) {
        Require(card.count > 0);
    }
}

void AskAboutQuests() {
    const auto quests = QuestsProvider::Instance();
    // A list of its own, so that the achievements can be added and go through the same questions
    // as the quests.
    std::vector<Quest> all = quests->GetQuests();
    for (const AchievementTier& tier : AchievementsProvider::Instance()->AchievementTiers()) {
        all.insert(all.end(), tier.achievements.begin(), tier.achievements.end());
    }
    for (const Quest& quest : all) {
        for (const std::string& id : {quest.nameLocId, quest.locId, quest.infoDescriptionLocId}) {
            quest.GetLocalizedLabel(id);
        }
        quest.ProgressPercentage();
        quest.TimeRemaining();
        for (const auto& option : quest.rewardOptions) {
            for (const RewardItem& reward : option) reward.ToString();
        }
    }
    // What can be claimed is a part of what is there: with three daily quests a count of 3 passes
    // and 4 throws.
    Require(quests->GetClaimableDailyQuestCount() <= std::ssize(quests->CurrentDailyQuests()));
    Require(AchievementsProvider::Instance()->GetClaimableRewardsCount() >= 0);
    quests->GetClosestToCompletionDailyQuest();
    const auto gifts = DailyLoginRewardsProvider::Instance();
    gifts->NextDailyLoginRewardsTimeUTC();
    gifts->IsRewardAvailable();
}

// Not a mere reading: GainXP and AwardUnit change the player as well, so they run on top of the
// spoiled data.
void AskEverything() {
    PlayerData& player = PlayerManager::Player();
    for (int mode = 0; mode < 6; ++mode) {
        player.GetUnownedUnits(CardSortMode(mode));
        for (const std::string& card : player.GetOwnedUnits(&player.EquippedDeck(), CardSortMode(mode))) {
            // Inventory and definitions are spoiled independently, so an owned id may have no
            // matching definition; hence the look-up with a default.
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
    // Printed before the first round, so that a failing run can be started again with the same
    // seed.
    const unsigned seed = count > 2 ? static_cast<unsigned>(std::atoi(arguments[2])) : std::random_device()();
    std::printf("seed %u\n", seed);
    std::mt19937 random(seed);
    long rounds = 0;
    // The clock is read only between clients, so a run can outlast its time by up to twenty
    // rounds.
    while (std::chrono::steady_clock::now() < end) {
        TestClient client;
        client.SignIn();
        client.Ask("DEV_AwardToInventory", R"({"awardMatchWinBox": 1})");
        std::map<std::string, Json> answers;
        // Taken while the answers are still good. Each round spoils them afresh from these
        // originals, so damage doesn't pile up from round to round.
        for (const char* key : {"GetUnitDefinitions", "Player_GetInventory", "Player_GetDecks",
                                "Seasons_GetCurrentSeason", "GetGachaDefinitions", "Quests_GetDailyQuests",
                                "Player_GetAchievements", "DailyLoginRewards_GetRewardData"}) {
            answers[key] = client.Ask(key).ScriptData();
        }
        const Json profile =
            client.Ask(services::BackendClient::Current(), services::BackendRequest::AccountDetails()).body;
        const Json claimed =
            client.Ask("Gacha_ClaimBoxContents", R"({"claimType": "Periodic", "useResponseTracking": 0})").ScriptData();
        for (int round = 0; round < 20; ++round, ++rounds) {
            for (const auto& [key, data] : answers) {
                // Queued before the logout and the requests below, which are what these answers
                // are meant for.
                client.Levers().AnswerNextWith(key, Json::Object({{"scriptData", Spoiled(data, random, 60)}}).ToText());
            }
            Messaging::Dispatch(Messages::OnLogout);  // all is fetched anew
            UnitDefinitionsProvider::Instance()->BeginPerformOperation();
            GachaDefinitionsProvider::Instance()->BeginPerformOperation();
            QuestsProvider::Instance()->RequestDailyQuests();
            AchievementsProvider::Instance()->RequestAchievements();
            DailyLoginRewardsProvider::Instance()->FetchDailyLoginRewardsData();
            client.RunFor(2.5);
            // The profile travels as a push instead of an answer, and comes after the wait in
            // which the fetched data is taken in.
            client.Levers().Push(client.Session().UserId(), "playerData",
                                 Json::Object({{"playerData", Spoiled(profile, random, 5)}}));
            client.RunFor(0.2);
            AskEverything();
            AskAboutQuests();
            // The claimed chest skips the client: it is spoiled and handed straight to the record
            // reader.
            AskAboutChests(Spoiled(claimed, random, 10));
        }
        // Errors of all twenty rounds are printed together, and the exit code 1 tells a caller of
        // the failure.
        for (const std::string& error : client.errors) std::printf("%s\n", error.c_str());
        if (!client.errors.empty()) return 1;
    }
    std::printf("%ld rounds without a fault\n", rounds);
}

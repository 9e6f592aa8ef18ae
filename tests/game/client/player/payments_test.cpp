/*
 * Starts six kinds of claim and purchase while the connection breaks between the server's payment
 * and the client's hearing of it. EarnEverything first brings one player to where all six can
 * start; the test then takes them in turn, losing the answer, dropping the line for a frame and
 * waiting for the claim to end. The belongings shown afterwards must have changed and must match a
 * fresh fetch. The claims share that player, so each begins with what the former ones left.
 */
#include "game/match/surroundings/match_requests.h"
#include "game/meta/progression/model/track/claims.h"
#include "game/meta/progression/model/victory/claims.h"
#include "game/meta/quests/model/achievements/achievement_claims.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/deals/deal_purchases.h"
#include "game/player/model/cards/inventory_provider.h"
#include "tests/game/client/player/signed_in_player.h"

namespace {

class Payments : public SignedInPlayer {
protected:
    // A player in the league, with something to claim everywhere.
    void EarnEverything() {
        Start();
        // Changed before Enter signs the client in, so that the session begins with these
        // settings.
        Levers().ChangeData("properties", [](services::Json& data) {
            data["VictoryChestSettings"]["victoryPointRequirement"] = 3;
            data["VictoryChestSettings"]["chestCooldown"] = 0;
        });
        Enter();
        // The match is started, loaded and ended in this order, as the second request needs the id
        // that the first one's answer brings.
        const services::Json match = Ask("Matchmaking_StartBotMatch", R"({"type": 1})").ScriptData()["botData"];
        Ask("Matchmaking_OnMatchLoaded", services::Json::Object({{"matchId", match["botMatchSessionId"]}}).ToText());
        GSRequestTracker::Send(Matchmaking_EndBotMatchRequest(0, 3, 0));
        Ask("DEV_AwardRankPoints", R"({"rankPoints": 2700})");
        Ask("DEV_AwardToInventory", R"({"softCurrency": 5000})");
        // The awards above were asked for directly, not through the models, so season and
        // inventory are fetched again before a claim relies on them.
        SeasonsProvider::Instance()->FetchNow(true, true);
        FetchAgain();
    }
    void FetchAgain() {
        bool isFetched = false;
        PlayerInventoryProvider::FetchAgain([&] { isFetched = true; });
        ASSERT_TRUE(RunUntil([&] { return isFetched; }));
        RunFor(0.5);
    }
};

TEST_F(Payments, CountOnceThoughTheLineBreaksBetweenThemAndTheirAnswers) {
    EarnEverything();
    bool hasEnded = false;
    // The providers hand over different arguments, hence the generic tail. Success is ignored: the
    // belongings decide.
    const auto onEnded = [&](bool /*success*/, const auto&...) { hasEnded = true; };
    const struct {
        const char* request;
        std::function<bool()> start;
    } claims[] = {
        {"Quests_ClaimCompletedQuest",
         [&] {
             const Quest quest = QuestsProvider::Instance()->GetQuest("ftueWin").value();
             return QuestClaimProvider::Instance()->StartClaim(quest.questId, quest.slot, -1, true, true, onEnded);
         }},
        {"Player_ClaimAchievementReward",
         [&] { return AchievementClaimProvider::Instance()->StartClaim(0, 2, onEnded); }},
        {"Player_ClaimRovorodReward",
         [&] { return TrackRealmRewardClaimProvider::Instance()->StartClaim("realm1_400", onEnded); }},
        {"Seasons_ClaimLeagueReward",
         [&] {
             const SeasonsProvider& seasons = *SeasonsProvider::Instance();
             return TrackLeagueRewardClaimProvider::Instance()->StartClaim(
                 "silver_2800", seasons.GetLeagueFromPlayerTier(Player().ActualTier())->rewardSetId,
                 seasons.ActiveSeasonId(), onEnded);
         }},
        {"VictoryRewards_ClaimAttachedReward",
         [&] { return VictoryRewardsClaimAttachedRewardProvider::Instance()->Send(0, false, onEnded); }},
        {"DailyDeals_PurchaseDeal",
         [&] {
             // Needs at least one deal on offer.
             const DailyDeal deal = DailyDealsProvider::Instance()->Deals().front();
             return DailyDealsPurchaseProvider::Instance()->StartPurchase(
                 deal.unitId, UICost::FromInGameCurrency(deal.cost->CurrencyType(), deal.cost->Amount()), onEnded);
         }},
    };
    for (const auto& claim : claims) {
        SCOPED_TRACE(claim.request);
        const std::string before = Belongings();
        hasEnded = false;
        // Set before the claim starts, since it acts on the next answer to that request.
        Levers().LoseNextAnswer(claim.request);
        ASSERT_TRUE(claim.start());
        // The line may drop only after the request has arrived; dropped sooner, there might be no
        // payment to recover.
        ASSERT_TRUE(RunUntil([&] { return !RequestsSeen(claim.request).empty(); })) << "the server has paid";
        Levers().SetOffline(true);
        Frame();
        Levers().SetOffline(false);  // what is read on the next line holds the pay
        ASSERT_TRUE(RunUntil([&] { return hasEnded; }, 60));
        RunFor(2);
        const std::string shown = Belongings();
        // With 100 coins before and a pay of 50, showing 100 fails here, while showing 200 passes
        // here but fails against the fetched 150 below.
        EXPECT_NE(shown, before);
        FetchAgain();
        EXPECT_EQ(shown, Belongings()) << "is what the server has";
    }
}

}  // namespace

/*
 * Follows a player up the rank ladder through the running client: what tiers 0 to 8 show, and how
 * the rewards along the way are claimed. The tests award rank points, then read the views or call
 * the rewards provider, with the server's answers scripted beforehand through Levers(). Claim()
 * only sets a claim going and its outcome arrives later in m_outcomes, so AwaitClaim() has to come
 * before a look at outcomes or balances. The expected numbers rest on a player who starts with 200
 * rank points.
 */
#include "game/core/text/text.h"
#include "game/frontend/player/profile_dialog.h"
#include "game/frontend/player/spire_view.h"
#include "game/frontend/rank/info_widget.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/progression/model/tier_ladder.h"
#include "game/meta/progression/model/track/rewards.h"
#include "game/online/providers/claims/tracked_responses_provider.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

// Holds the outcomes that the claims report, in order. A claim turned down before it is sent adds
// nothing to the list, so its length says as much as its values.
class OnTheLadder : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    static RovorodRewardsProgressProvider& Track() { return *RovorodRewardsProgressProvider::Instance(); }
    // The answer is scripted before the refresh because it serves the next request of that name.
    // The single reward "a" needs 250 points, 50 more than the player has at the start.
    void OfferRewardAt250() {
        Levers().AnswerNextWith("Player_GetRovorodRewardProgress", R"({"scriptData": {"playerRovorodProgressData": {
            "rovorodRewardProgress": [{"rewardId": "a", "rankPointsRequired": 250}]}}})");
        Track().InvalidateAndRefresh();
        Await("the track", [] { return Track().IsReady(); });
    }
    // Tiers from 7 up are leagues and the last argument tells the provider so; the default tier 1
    // stands for a realm. The callback writes to the fixture.
    void Claim(const std::string& rewardId, int rankPoints, int tier = 1) {
        Track().ClaimRovorodReward(
            rewardId, rankPoints, [this](bool success) { m_outcomes.push_back(success); }, tier, tier >= 7);
    }
    // For a claim that was never sent the condition holds from the start, so this also works where
    // nothing is expected to happen.
    void AwaitClaim() {
        Await("the claim", [] { return !Track().ClaimingReward(); });
        Wait(1);
    }

    std::vector<bool> m_outcomes;
};

// The 2500 points come on top of the 200 the player has, which gives the 2700 read from
// CurrentBattlePoints and puts the player 100 points into the league of tier 7.
TEST_F(OnTheLadder, ATierViewAnswersForRealmsLeaguesAndNothing) {
    AwardRankPoints(2500);
    Wait(2);
    TierView& view = *CopyOf("frontend/parts/tier_badge").GetComponent<TierView>();
    // Members are read by name, and a row's value must have the type that the member gives. The
    // prediction for the next season keeps half of what lies above the threshold: 2600 + 50% of
    // (2700 - 2600) = 2650.
    const struct {
        int tier;
        const char* member;
        engine::Value value;
    } answers[] = {
        {0, "IsTutorialTier", true},
        {2, "TierNumber", 2},
        {2, "ArenaDefinition", std::string("dunes")},
        {2, "MatchPlayedSoftCurrencyReward", 25},
        {2, "PointsForNextTier", 740},
        {2, "IsLeague", false},
        {2, "IsCurrentLeague", false},
        {2, "CurrentBattlePoints", 2700},
        {2, "PointsForNextReward", 2700},
        {2, "HasRewardsToClaim", true},
        {2, "PlayerInWayfarer", false},
        {7, "IsCurrentLeague", true},
        {7, "Name", QM::Text::Get("STR_LEAGUE_1_NAME")},
        {7, "ShortName", QM::Text::Get("STR_LEAGUE_1_SHORT_NAME")},
        {7, "IsMaxTier", false},
        {7, "FormattedSeasonIndexTitle", "Season " + std::to_string(SeasonsProvider::Instance()->ActiveSeasonId())},
        {7, "SeasonPointsDecayPercentage", 50},
        {7, "SeasonPointsDecayThreshold", 2600},
        {7, "NextSeasonPrediction", 2650},
        {7, "ShowNextSeasonPrediction", true},
        {8, "IsMaxTier", true},
        {8, "IsCurrentLeague", false},
        {8, "Subtitle", QM::Text::Get("STR_LEAGUE_2_NAME")},
        {9, "Name", std::string()},
        {9, "TierNumber", 0},
        {9, "TierDefDefinition", std::string()},
        {9, "Color", engine::Color{1, 1, 1, 1}},
        {9, "MatchPlayedSoftCurrencyReward", 0},
    };
    for (const auto& [tier, member, value] : answers) {
        view.SetTier(tier);
        // Tier 8 is the last one with a definition. Tier 9 has none, yet its members must still
        // answer, with neutral values such as 0 and white.
        EXPECT_EQ(view.TierDefDefinition() != nullptr, tier < 9);
        EXPECT_EQ(view.Type().FindMember(member)->read(view), value) << member << " of tier " << tier;
    }
}

TEST_F(OnTheLadder, WidgetAndProfileShowALeagueAndTheTutorialsTier) {
    // Takes the place of the real ladder for the length of the test and notes the tiers that the
    // profile asks it to highlight.
    struct Ladder : HandedIn<TierLadder> {
        void HighlightTier(int tier, StackInteraction /*interaction*/) override { highlighted.push_back(tier); }
        std::vector<int> highlighted;
    } ladder;
    {
        // Lives only to the end of the inner block, so the tutorial's state is gone before the
        // league's points are awarded.
        const UnfinishedTutorial tutorial;
        Me().SetRankPoints_FTUE(50);
        Me().SetPendingVisibleRankPointChange(0);
        UIDialog_PlayerProfile::Enqueue();
        Wait(1);
        EXPECT_EQ(The<TierProgressView>().CurrentTier(), 0);
        // The tutorial's tier runs from 0 to 200 points, so 50 points leave 150 to go and fill 50
        // / 200 = 0.25 of the bar.
        EXPECT_EQ(The<TierProgressView>().PointsRemainingToNextTier(), 150);
        EXPECT_FLOAT_EQ(The<TierProgressView>().ProgressToNextTier(), 0.25f);
        The<UIDialog_PlayerProfile>().OnNextTierDetailsClicked();
    }
    AwardRankPoints(2650);
    UIDialog_PlayerProfile::Enqueue();
    Wait(2);
    EXPECT_EQ(The<RovorodInfoWidget>().GetFormattedTierText(), QM::Text::Get("STR_LEAGUE_1_NAME"));
    EXPECT_FLOAT_EQ(The<RovorodInfoWidget>().RewardProgressFloat(), 0.5f);
    EXPECT_TRUE(The<TierProgressView>().IsInLeagues());
    // 200 + 2650 = 2850 points, and the league begins at 2600, which leaves 250 within the tier.
    EXPECT_EQ(The<TierProgressView>().PointsWithinTier(), 250);
    EXPECT_EQ(The<RovorodInfoWidget>().DisplayedNextTier(), 8);
    EXPECT_EQ(The<RovorodInfoWidget>().DisplayedRankPointsToNextTier(),
              The<TierProgressView>().PointsRemainingToNextTier());
    EXPECT_TRUE(The<SpireView>().SpireImage());
    The<UIDialog_PlayerProfile>().OnNextTierDetailsClicked();
    // The button leads to the tier after the player's own: 1 from the tutorial's tier 0, and 8
    // from the league's tier 7.
    EXPECT_THAT(ladder.highlighted, testing::ElementsAre(1, 8));
}

// Five claims are made but only two reach the server. The one made too early, the one for an
// unlisted reward and the one repeated after success end without a callback.
TEST_F(OnTheLadder, ARealmsRewardIsClaimedOnceWhenItIsReached) {
    OfferRewardAt250();
    Claim("a", 250);
    EXPECT_FALSE(Track().ClaimingReward()) << "not reached";
    // 200 + 60 = 260 points, which is past the 250 that the reward needs.
    AwardRankPoints(60);
    Claim("unlisted", 250);
    EXPECT_FALSE(Track().ClaimingReward());

    // A failed claim reports false and brings up a dialog that has to be tapped away. The reward
    // stays open, so the same claim can be made again.
    Levers().FailNext("Player_ClaimRovorodReward", "NO");
    Claim("a", 250);
    AwaitClaim();
    Tap("DLG_Info/Button");

    // Read before the successful claim, so that the check at the end sees only the 30 that the
    // reward adds.
    const std::int64_t gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Levers().AnswerNextWith("Player_ClaimRovorodReward", R"({"scriptData": {
        "playerRovorodProgress": {"rovorodRewardProgress": [{"rewardId": "a", "claimed": true}]},
        "claimedRewards": [{"currencyType": "shardRare", "amountToGive": 50},
                           {"currencyType": "softCurrency", "amountToGive": 30}]}})");
    Claim("a", 250);
    AwaitClaim();
    Claim("a", 250);
    AwaitClaim();
    EXPECT_THAT(m_outcomes, testing::ElementsAre(false, true));
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::shardRare), 50);
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::softCurrency), gold + 30);
}

TEST_F(OnTheLadder, ALeaguesRewardIsClaimedOnceInItsSeason) {
    AwardRankPoints(2500);
    Await("the season's entry", [] { return SeasonsProvider::Instance()->CurrentSeasonEntry() != nullptr; });
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Levers().AnswerNextWith(
        "Seasons_ClaimLeagueReward",
        R"({"scriptData": {"awardedReward": {"currencyType": "hardCurrency", "amountToGive": 5}}})");
    // Tier 9 has no league, and the second claim for tier 7 finds the reward already taken. Only
    // the middle claim calls back, and the gems rise by 5 once.
    for (const int tier : {9, 7, 7}) {
        Claim("silver", 2400, tier);
        AwaitClaim();
    }
    EXPECT_THAT(m_outcomes, testing::ElementsAre(true));
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems + 5);
    const auto seen = Levers().RequestsSeen();
    // Looks the request up by its key to see that tier 7 was sent to the server as the reward set
    // "league_1".
    const auto request = std::ranges::find(seen, "Seasons_ClaimLeagueReward", &server::Levers::SeenRequest::key);
    ASSERT_NE(request, seen.end());
    EXPECT_EQ(request->attributes["rewardSetId"].AsString(), "league_1");
}

// While earlier responses are still pending, a new claim is refused with a dialog even though 260
// points have reached the reward.
TEST_F(OnTheLadder, AClaimThatWasLeftOverHoldsBackTheNextAndIsShownAtHome) {
    OfferRewardAt250();
    AwardRankPoints(60);
    // The leftovers are fetched away from home, so their dialogs don't come up before the refused
    // claim has been checked.
    Show("DeckScreen");
    Levers().AnswerNextWith("TrackedResponses_GetPending", R"({"scriptData": {"trackedResponses": {
        "rovorodRewards|1": {"claimedRewards": [{"currencyType": "softCurrency", "amountToGive": 30},
                                                {"unitId": "uArcher", "amountToGive": 2}]},
        "seasonRovorodRewards|2": {"awardedReward": {"currencyType": "hardCurrency", "amountToGive": 5}}}}})");
    TrackedResponsesProvider::Instance()->InvalidateStateAndRefetch();
    Wait(3);
    Claim("a", 250);
    EXPECT_FALSE(Track().ClaimingReward());
    Tap("DLG_Info/Button");

    Show("HomeScreen");
    // The two pending responses hold three rewards, two in the first and one in the second, and
    // each gets a dialog of its own. Escape brings on the next, and after the third none is left.
    for (int reward = 0; reward < 3; ++reward) {
        Await("a reward", [] { return Dialog() == "DLG_TrackedResponseRecovery"; });
        Wait(1);
        EXPECT_EQ(TextAt("DLG_TrackedResponseRecovery/Title"), "Your rank reward");
        PressEscape();
    }
    EXPECT_EQ(Dialog(), "");
}

}  // namespace

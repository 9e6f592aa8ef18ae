#include <algorithm>

#include "game/meta/quests/model/achievements/achievements_provider.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

// The achievements' tab with the real server, where cards that everybody has complete the whole first chapter.
class Chapters : public FrontEndClient {
protected:
    void SetUp() override {
        Start();
        Levers().ChangeData("achievements", [](services::Json& data) {
            services::Json chapters;
            for (services::Json chapter : data["chapters"].Items()) {
                if (!chapters.Size()) MakeEasy(chapter["achievements"]);
                chapters.Add(std::move(chapter));
            }
            data["chapters"] = std::move(chapters);
        });
        EnterFrontEnd();
        Tap("QuestsNavButton");
        Tap("AchievementsTab");
        Wait(1.5);
    }

    static void MakeEasy(services::Json& achievements) {
        services::Json easy;
        for (services::Json achievement : achievements.Items()) {
            achievement["deed"] = "cardOwned";
            achievement["target"] = 1;
            easy.Add(std::move(achievement));
        }
        achievements = std::move(easy);
    }
    static const AchievementTier& Chapter(std::size_t index) {
        return AchievementsProvider::Instance()->AchievementTiers().at(index);
    }
    static void Scroll(float pages) {
        const engine::Vec2 middle = MiddleOf(At("Achievements/Viewport"));
        const engine::Vec2 half{0, middle.y * pages / 2};
        Drag(middle - half, middle + half);
        Wait(1);
    }
};

TEST_F(Chapters, AClaimOfWhichAKilledClientNeverHeardIsToldAtHome) {
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    Levers().LoseNextAnswer("Player_ClaimAchievementReward");
    Tap("Entries/Claim");
    Await("the claim", [this] {
        return std::ranges::count(Levers().RequestsSeen(), "Player_ClaimAchievementReward",
                                  &server::Levers::SeenRequest::key) == 1;
    });
    Kill();
    EnterFrontEnd();
    Await("the news of it", [] { return Dialog() == "DLG_TrackedResponseRecovery"; });
    GoHome();
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems + 5);
}

TEST_F(Chapters, LeadFromLockedAchievementsToTheirCometAndTheNextChapter) {
    EXPECT_TRUE(Chapter(1).locked);
    const std::int64_t gems = Me().GetCurrencyCount(CurrencyType::hardCurrency);
    for (int claimed = 1; claimed <= 5; ++claimed) {
        EXPECT_FALSE(Find("Runes/Claim"));
        if (!FindInReach("Entries/Claim")) Scroll(0.5f);
        Tap("Entries/Claim");
        Await("the claim", [=] { return std::ranges::count_if(Chapter(0).achievements, &Quest::claimed) == claimed; });
        Wait(1);
    }
    EXPECT_EQ(Me().GetCurrencyCount(CurrencyType::hardCurrency), gems + 25);
    Scroll(-0.5f);
    Step("chapter_complete");
    Tap("Runes/Claim");
    Await("the comet", [] { return Shown() == "CometScreen"; });
    GoHome();
    Tap("QuestsNavButton");
    Wait(1.5);
    EXPECT_TRUE(Chapter(0).claimed);
    EXPECT_FALSE(Chapter(1).locked);
    Step("next_chapter");
}

}  // namespace

#include "engine/base/work_done.h"
#include "game/social/ui/chest/guild_chest_button.h"
#include "game/social/ui/chest/guild_chest_panel.h"
#include "tests/game/social/ui/guild_member.h"

namespace {

constexpr const char* c_contents = "Gacha_GetGuaranteedContents";

using CometOfGuild = GuildMember;

TEST_F(CometOfGuild, TellsWhatItHoldsLevelByLevelAndAsksForEachOnce) {
    BeIn(GuildRole::Member);
    TellComet({.startsIn = -1, .endsIn = 80, .score = 65, .ownPoints = 3});
    Levers().FailNext(c_contents, "SERVER_ERROR");
    const engine::SceneObject& page = Place("frontend/guild/comet/page");
    const auto& lower = PartOf<UIButton_Cor>(page, "Lower");
    const auto& higher = PartOf<UIButton_Cor>(page, "Higher");
    const auto& rewards = PartOf<GachaRewardsPreview>(page, "Preview").sceneObject();
    auto& contents = PartOf<GuildChestContentsPanel>(page, "Contents");
    RunFor(1);
    EXPECT_EQ(Says(page, "Level"), "Level 1");
    EXPECT_FALSE(lower.Interactable());
    EXPECT_FALSE(rewards.IsActiveInHierarchy());
    TellComet({.startsIn = -1, .endsIn = 80, .score = 66, .ownPoints = 3});
    RunFor(1);
    EXPECT_EQ(RequestsSeen(c_contents).size(), 1u) << "it failed, and isn't asked for again at each push";

    for (int tap = 0; tap < 6; ++tap) {
        contents.OnPressedRightArrow();
        RunFor(0.5);
        EXPECT_TRUE(rewards.IsActiveInHierarchy());
    }
    EXPECT_EQ(Says(page, "Level"), "Level 5");
    EXPECT_TRUE(lower.Interactable() && !higher.Interactable());
    contents.OnPressedLeftArrow();
    EXPECT_EQ(Says(page, "Level"), "Level 4");
    EXPECT_TRUE(lower.Interactable() && higher.Interactable());
    EXPECT_EQ(RequestsSeen(c_contents).size(), 5u);
}

TEST_F(CometOfGuild, IsLockedAndSilentWithoutAnEvent) {
    BeIn(GuildRole::Member);
    const engine::SceneObject& page = Place("frontend/guild/comet/page");
    EXPECT_EQ(Says(page, "UntilNext"), "Soon");
    EXPECT_EQ(Says(page, "Level") + Says(page, "ReachedLevel") + Says(page, "CanHold"), "");
    EXPECT_FALSE(PartOf<UIButton_Cor>(page, "Higher").sceneObject().IsActiveInHierarchy());
    EXPECT_TRUE(PartOf<engine::Image>(page, "Lock").sceneObject().IsActiveInHierarchy());
}

TEST_F(CometOfGuild, ItsBarBeginsAnewWithEachLevel) {
    BeIn(GuildRole::Member);
    TellComet({.startsIn = -1, .endsIn = 80, .score = 54});
    const engine::SceneObject& page = Place("frontend/guild/comet/page");
    const engine::Image& fill = PartOf<engine::Image>(page, "Fill");
    RunFor(3);
    const float nearlyFull = fill.rectTransform().GetRect().width;
    const engine::WorkDone before = engine::WorkDone::SoFar();
    RunFor(1);
    EXPECT_EQ(engine::WorkDone::Since(before), engine::WorkDone{}) << "it is at rest";
    TellComet({.startsIn = -1, .endsIn = 80, .score = 100});
    RunFor(0.05);
    EXPECT_LT(fill.rectTransform().GetRect().width, nearlyFull / 4);
    RunFor(3);
    EXPECT_NEAR(fill.rectTransform().GetRect().width, nearlyFull / 0.9f * 0.5f, 1);
    EXPECT_EQ(Says(page, "Towards") + ": " + Says(page, "Amount"), "On the way to level 2: 40 / 80");
    TellComet({.startsIn = -1, .endsIn = 80, .score = 500});
    EXPECT_EQ(Says(page, "Towards") + Says(page, "Amount"), "The comet is full!");
}

TEST_F(CometOfGuild, ItsButtonTellsHowItStands) {
    const struct {
        Comet comet;
        const char *text, *later;
    } cases[] = {
        {{.startsIn = 30, .endsIn = 60}, "Days to go: 1", "Days to go: 1"},
        {{.startsIn = 24, .endsIn = 60}, "Hours to go: 23", "Hours to go: 23"},
        {{.startsIn = 0.5, .endsIn = 60}, "Minutes to go: 29", "Minutes to go: 29"},
        {{.startsIn = -1, .endsIn = 80, .score = 59}, "Guild comet", "Days left: 3"},
        {{.startsIn = -1, .endsIn = 2.5, .score = 250}, "Level 3", "Hours left: 2"},
        {{.startsIn = -9, .endsIn = -1, .score = 60, .ownPoints = 1}, "Open your comet!", "Open your comet!"},
        {{.startsIn = -9, .endsIn = -1, .score = 59, .ownPoints = 1}, "Coming soon", "Coming soon"},
    };
    BeIn(GuildRole::Member);
    const engine::SceneObject& button = Place("frontend/guild/comet/button");
    const auto text = [&] { return Says(button, "Info") + Says(button, "Level") + Says(button, "TimeLeft"); };
    EXPECT_EQ(text(), "Coming soon");
    for (const auto& [comet, now, later] : cases) {
        TellComet(comet);
        RunFor(0.1);
        EXPECT_EQ(text(), now);
        RunFor(3);
        EXPECT_EQ(text(), later);
        EXPECT_EQ(PartOf<engine::Image>(button, "Badge").sceneObject().IsActiveInHierarchy(),
                  std::string_view(now) == "Open your comet!");
    }
}

}  // namespace

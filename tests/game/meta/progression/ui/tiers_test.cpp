/*
 * Opens tier and season views in the front end and checks what they show and when their
 * transitions change it. SetUp enters the front end before each test, so a test can go straight to
 * its dialog or screen. Since these need frames to appear, the tests let time pass with Wait,
 * Frame or Await before they look.
 */
#include "game/meta/progression/ui/dialogs/season_dialogs.h"
#include "game/meta/progression/ui/ladder/tier_progression_screen.h"
#include "game/meta/progression/ui/ladder/wayfarer_entry.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class TiersAndSeasons : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    // Finds the member by name in the view's runtime type. The name has to exist there, as the
    // result is used at once.
    static engine::Value Read(const engine::Component& view, const char* member) {
        return view.Type().FindMember(member)->read(view);
    }
    static std::size_t CardsShown() {
        return FindAll("Cards").front()->GetComponentsBelow<SimpleFrontEndCardView>().size();
    }
};

TEST_F(TiersAndSeasons, ATierShowsFiveOfItsNewCardsAtTheMost) {
    // Only the first element names its type, and the braced ones take it over. Each dialog is
    // closed before the next opens, because CardsShown counts below the first "Cards" it finds.
    for (const auto& [tier, cards] : {std::pair(2, 5u), {6, 4u}, {7, 0u}}) {
        DialogDefinition_TierDetail(TierDisplayMode::Details, tier).EnqueueNow();
        Wait(1);
        EXPECT_EQ(CardsShown(), cards) << tier;
        EXPECT_EQ(Find("DLG_TierDetail/Reached"), nullptr);
        Tap("DLG_TierDetail/Button");
        Wait(1);
    }
}

TEST_F(TiersAndSeasons, ASeasonWithoutAnEntryIsShownInWhite) {
    const SeasonProgressView& last = *CopyOf("resources/Dialogs/DLG_NewSeasonTransition")
                                          .GetComponentBelow<SeasonProgressView>(engine::Inactive::Include);
    EXPECT_EQ(Read(last, "GetHighestRankPoints"), engine::Value(0));
    EXPECT_EQ(Read(last, "HighestLeagueColor"), engine::Value(engine::Color{1, 1, 1, 1}));
    EXPECT_EQ(Read(last, "HasLeague"), engine::Value(false));
    EXPECT_EQ(Read(last, "CurrentLeagueName"), engine::Value(std::string()));
}

TEST_F(TiersAndSeasons, TheTrainingLeadsToTheFirstRealm) {
    TierProgressionScreen::HighlightTier(0, StackInteraction::PushOnto);
    Wait(2);
    TierProgressionScreen& ladder = The<TierProgressionScreen>();
    ladder.PlayFTUETierUpTransition();
    // Checked before another frame runs: the transition itself has to unlock the entry, not the
    // call that starts it.
    EXPECT_TRUE(ladder.EntryOf(1)->IsLocked());
    Await("the end", [&] { return !ladder.IsShowingTierChange(); });
    EXPECT_FALSE(ladder.EntryOf(1)->IsLocked());
    ladder.ShowFTUECometTooltip(Find("TierProgressionScreen/Help"));
    Wait(0.5);
    EXPECT_TRUE(CorvaneTooltip::Instance()->IsVisible());
}

TEST_F(TiersAndSeasons, BeyondTheLastLeagueStandsTheWayfarersEntry) {
    TierProgressionScreen::HighlightTier(8, StackInteraction::PushOnto);
    Wait(2);
    EXPECT_EQ(Find("Wayfarer"), nullptr) << "the ladder ends below it";
    // Find has just missed it, so the search includes inactive objects and the entry is switched
    // on by hand.
    auto& entry =
        *The<TierProgressionScreen>().sceneObject().GetComponentBelow<WayfarerEntry>(engine::Inactive::Include);
    entry.sceneObject().SetActive(true);
    entry.SetUnlockedState(false, false);
    Frame();
    EXPECT_NE(Find("Wayfarer/Locked"), nullptr);
    // Set before the reveal, which clears it; that is how the end is noticed.
    Me().SetIsNewTier(true);
    entry.SetUnlockedState(true, true);
    Await("the reveal", [] { return !Me().IsNewTier(); });
    EXPECT_NE(Find("Wayfarer/Glow"), nullptr);
    entry.ShowTierCometInfo();
    Await("its comets", [] { return Dialog() == "DLG_TierGachaDetails"; });
}

}  // namespace

#include "game/devtools/menu/debug_events.h"
#include "game/devtools/menu/dev_menu_screen.h"
#include "game/match/flow/game_manager.h"
#include "tests/game/devtools/developers_client.h"

namespace {

TEST(UnitFilterForDevelopers, GoesRoundItsCategoriesAndValues) {
    UnitFilter filter;
    EXPECT_TRUE(filter.ForRequest().IsEmpty());
    EXPECT_EQ(filter.SubcategoryName(), "-");
    filter.CycleCategory();
    EXPECT_EQ(filter.CategoryName() + " " + filter.SubcategoryName(), "Rarity Common");
    for (int i = 0; i < 4; ++i) filter.CycleSubcategory();
    EXPECT_EQ(filter.SubcategoryName(), "Common") << "after the last";
    filter.CycleCategory();
    EXPECT_EQ(filter.SubcategoryName(), "T1");
    for (int i = 0; i < 6; ++i) filter.CycleSubcategory();
    EXPECT_EQ(filter.SubcategoryName(), "T1");
    filter.CycleCategory();
    EXPECT_EQ(filter.SubcategoryName(), "General");
    filter.CycleCategory();
    EXPECT_TRUE(filter.IsAll());
}

class DevMenu : public DevelopersClient {
protected:
    void Open() {
        GoHome();
        Tap("Wrench");
        Await("the menu", [] { return ScreenName() == "DevMenuScreen"; });
        Wait(1);
    }
    static DevMenuScreen& Menu() { return The<DevMenuScreen>(); }
};

TEST_F(DevMenu, ChangesTheAccountAndTheNextMatch) {
    Open();
    SavePicture("/tmp/devtools/menu.png");
    const auto gold = Me().GetCurrencyCount(CurrencyType::softCurrency);
    Menu().AwardCurrency("SOFTcurrency");
    Await("the gold", [&] { return Me().GetCurrencyCount(CurrencyType::softCurrency) == gold + 2000; });
    Menu().AwardCurrency("nothing");
    Menu().AwardRankPointsAlmostToNextTier();
    Await("5 short of the next realm", [] {
        const std::string totals = TextAt("DevMenuScreen/Totals");
        const int current = std::stoi(totals.substr(totals.find(' ')));
        return std::stoi(totals.substr(totals.rfind(' '))) - current == 5;
    });

    for (const char* const shown : {"novice", "recruit", "soldier", "standard", "veteran", "<ASSIGNED BY SERVER>"}) {
        Menu().CycleAIDefinition();
        EXPECT_EQ(TextAt("AIDefinition/State"), shown);
    }
    for (int i = 0; i < 4; ++i) Menu().InstantBotMatchResult_AddVp();
    EXPECT_EQ(TextAt("Points/Value"), "3");
    Menu().InstantBotMatchResult(0);
    Await("the result", [] { return TextAt("DevMenuScreen/Outcome") == "Won"; });
}

TEST_F(DevMenu, ShowsEventsAndTheLastMatch) {
    Open();
    Menu().ShowEvents();
    Await("the events", [] { return Find("DLG_EventsDebug/Lists"); });
    Wait(1);
    SavePicture("/tmp/devtools/events.png");
    Tap("DLG_EventsDebug/Close");
    Wait(1);
    EXPECT_EQ(Dialog(), "") << "and nothing behind it is blocked";
    ViewReplayButtonController::ViewLastReplay();
}

}  // namespace

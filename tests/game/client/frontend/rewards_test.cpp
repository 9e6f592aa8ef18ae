/*
 * Checks how rewards appear in a list, in a choice panel and in the success dialog. The panels are
 * copied from their prefabs into the home screen, fed with rewards built by Cards() and Gold(),
 * and then read back through their labels. Layout and dialogs take some frames to settle, so the
 * tests wait between showing something and reading it.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/rewards/reward_panels.h"
#include "game/frontend/rewards/rewards_list.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/dialogs/store_dialogs.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

class ShownRewards : public FrontEndClient {
protected:
    void SetUp() override { EnterFrontEnd(); }

    // The copy hangs below the home screen, so that screen must be open and the prefab must carry
    // a T on its root.
    template <class T>
    static T& PutAtHome(const std::string& path) {
        return *CopyOf(path, Find("HomeScreen")).GetComponent<T>();
    }
    static RewardItem Cards(const std::string& unitId, int copies) {
        RewardItem item;
        item.SetUnitId(unitId);
        item.SetAmountToGive(copies);
        return item;
    }
    static RewardItem Gold(int amount) {
        RewardItem item;
        item.SetCurrencyType("softCurrency");
        item.SetAmountToGive(amount);
        return item;
    }
};

TEST_F(ShownRewards, AListHasAnEntryForWhatItCanShowAndExplainsASingleOne) {
    auto& list = PutAtHome<UIRewardsList>("frontend/rewards/list");
    auto& tooltip = *list.GetComponent<UIRewardsTooltipDisplayer>();
    RewardItem unknownComet;
    unknownComet.SetInstantGachaBoxId("noSuchComet");

    // The comet's id is unknown, so it gets no entry and two of the three rewards remain.
    list.ShowGenericRewards({Cards("hRanger", 3), unknownComet, Gold(12500)});
    ASSERT_EQ(list.InstantiatedRewards().size(), 2u);
    // The entries are made at once but can't be found on screen until a moment later. A refresh of
    // the player's data in between must not add to them or lose them.
    EXPECT_FALSE(Find("list/Entries"));
    Messaging::Dispatch(Messages::OnPlayerDataRefreshed);
    Wait(0.1);
    EXPECT_EQ(Find("list/Entries")->ChildCount(), 2);
    EXPECT_EQ(TextAt("list/Entries/unit/Count") + " " + TextAt("list/Entries/currency/Count"), "x3 x12,500");
    // With two rewards there is no single one to explain, so no tooltip opens.
    EXPECT_FALSE(tooltip.TryDisplayFirstAvailableRewardTooltip());

    int dismissed = 0;
    // The callback counts dismissals, which shows that Escape reports each tooltip's closing
    // exactly once. A currency is explained by the general tooltip and a card by the unit's own.
    const auto explain = [&] { return tooltip.TryDisplayFirstAvailableRewardTooltip([&] { ++dismissed; }); };
    list.ShowGenericRewards({Gold(5)});
    Wait(0.1);
    EXPECT_TRUE(explain());
    EXPECT_TRUE(CorvaneTooltip::Instance()->IsVisible());
    Wait(1);
    PressEscape();
    EXPECT_EQ(dismissed, 1);
    list.ShowGenericRewards({Cards("uArcher", 1)});
    Wait(0.1);
    EXPECT_TRUE(explain());
    EXPECT_TRUE(UnitTooltip::Instance()->IsVisible());
    Wait(1);
    PressEscape();
    EXPECT_EQ(dismissed, 2);
}

// Setup() refuses a unit that doesn't exist, and its callback never runs. A second Setup()
// replaces the callback of the first, so one tap gives "second" and not "firstsecond".
TEST_F(ShownRewards, AChoiceAnswersOnlyItsLastCaller) {
    auto& choice = PutAtHome<UIRewardChoicePanel>("frontend/rewards/choice");
    const RewardItem archers = Cards("uArcher", 4), nobody = Cards("noSuchUnit", 1);
    std::string chosen;
    EXPECT_FALSE(choice.Setup(&nobody, [&] { chosen += "nobody"; }));
    EXPECT_TRUE(choice.Setup(&archers, [&] { chosen += "first"; }));
    EXPECT_TRUE(choice.Setup(&archers, [&] { chosen += "second"; }));
    Tap("choice");
    EXPECT_EQ(chosen, "second");
}

TEST_F(ShownRewards, TheDialogShowsCardsOrACurrency) {
    for (const RewardItem& reward : {Cards("uArcher", 4), Gold(120)}) {
        // Only Cards() sets a unit id, so this tells the two kinds apart. Copies of a card are
        // shown as a bare "4", an amount of currency as "x120".
        const bool isCard = !reward.UnitId().empty();
        DialogDefinition_RewardSuccess("STR_DECK_COLLECTION", "STR_DECK_SQUAD", {"2"}, isCard ? "STR_DECK_DONE" : "",
                                       std::make_shared<RewardItem>(reward), "")
            .EnqueueNow();
        Wait(1);
        EXPECT_EQ(TextAt("DLG_RewardSuccess/Subtitle"), "Deck 2");
        EXPECT_EQ(TextAt("DLG_RewardSuccess/Button/Label"), isCard ? "Done" : "OK");
        EXPECT_EQ(TextAt(isCard ? "Cards/Copies" : "Currency/Count"), isCard ? "4" : "x120");
        Tap("DLG_RewardSuccess/Button");
        Wait(1);
        // The dialog must be gone before the next round, or the labels read there could belong to
        // the first reward.
        EXPECT_FALSE(UIDialogManager::Instance()->IsDialogActive());
    }
}

}  // namespace

/*
 * Plays chest openings in a running client and checks the order of the rewards, what the currency
 * counters show meanwhile and where the screen leads afterwards. A typical test builds its rewards
 * with Contents, shows them through a CometScreenPayload and waits in AwaitReward for a step to be
 * revealed before it taps, skips or leaves. Expected counters are relative to the balances noted
 * in SetUp, because the counter and the real balance differ while a chest is open. HeardSteps
 * listens to the message bus at the same time and turns the events into one string.
 */
#include <cstdlib>

#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/meta/chests/ui/opening/stage/comet_open_3d.h"
#include "game/player/model/cards/inventory_provider.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using State = GachaTapSequence::RevealAnimationState;

// What the bus tells of an opening, as one line.
class HeardSteps : public QM::MessageTarget {
public:
    // Subscribes at construction, so an instance has to exist before the chest opens, or steps
    // lacks the first messages.
    HeardSteps() {
        m_listening.To(Messages::OnGachaSequenceTapComet, this, &HeardSteps::OnTap);
        m_listening.To(Messages::OnGachaSequenceCometExplode, this, &HeardSteps::OnExplode);
        m_listening.To(Messages::OnGachaSequenceStep, this, &HeardSteps::OnStep);
        m_listening.To(Messages::OnGachaSequenceEnded, this, &HeardSteps::OnEnded);
    }
    std::string steps;

private:
    void OnTap() { steps += "tap "; }
    void OnExplode() { steps += "explode "; }
    // The currency is dropped, so a gold step and a gem step both add "Currency ".
    void OnStep(GachaRewardStepType type, std::optional<CurrencyType> /*currency*/) {
        steps += std::string(engine::EnumName(type)) + " ";
    }
    void OnEnded() { steps += "ended "; }

    // Declared after steps and therefore destroyed before it, so the string outlives the
    // subscription that writes to it.
    QM::Listening m_listening;
};

// At home, with a chest whose contents a test names.
class OpenedChest : public FrontEndClient {
protected:
    // Notes the counters before a chest opens, which lets the tests expect differences whatever
    // balance the player begins with.
    void SetUp() override {
        EnterFrontEnd();
        m_gold = Gold();
        m_gems = Gems();
    }

    // Reads what the counter displays, not what the player has. During an opening the two part:
    // after a chest of 100 gold opens, Owned is already 100 higher while Gold still gives the old
    // number. Use Owned to check the payment and Gold to check the display.
    static std::int64_t Gold() { return Me().GetApparentCurrencyCount(CurrencyType::softCurrency); }
    static std::int64_t Gems() { return Me().GetApparentCurrencyCount(CurrencyType::hardCurrency); }
    static std::int64_t Owned(CurrencyType currency) { return Me().GetCurrencyCount(currency); }
    static int Cards(const std::string& unitId) { return Me().GetUnitOrDefault(unitId).levelProgress; }
    static std::vector<std::string> NewUnits() { return Me().GetUnownedUnits(CardSortMode::Tier); }
    // An amount of 0 adds no entry to the map, so Contents(0, 0) describes a chest without
    // currencies instead of one with zero amounts.
    static GachaAwarded Contents(int gold, int gems, std::vector<UnitAward> units = {}) {
        GachaAwarded awarded;
        if (gold != 0) awarded.currencies[CurrencyType::softCurrency] = gold;
        if (gems != 0) awarded.currencies[CurrencyType::hardCurrency] = gems;
        awarded.units = std::move(units);
        return awarded;
    }

    // Returns without waiting, for chests that may close before a sequence can be seen. Open is
    // the variant that waits until the sequence exists, which Sequence() relies on.
    static void Show(const GachaAwarded& awarded, bool alreadyInInventory = false, bool skipSummary = false) {
        CometScreenPayload::ShowWithScreenManager(CometScreenPayload("MatchWinSilver", GachaVisualType::MatchWinSilver,
                                                                     awarded, "", alreadyInInventory, "", {}, {},
                                                                     skipSummary));
    }
    static void Open(const GachaAwarded& awarded, bool alreadyInInventory = false) {
        Show(awarded, alreadyInInventory);
        Await("the chest", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
    }
    static GachaTapSequence& Sequence() { return The<GachaTapSequence>(); }
    // Waits for the zero-based step to be revealed. The index alone isn't enough: it already
    // points at the new reward while the chest is still in BreakOpen.
    static void AwaitReward(int index) {
        Await("a reward", [index] {
            return Sequence().CurrentStepIndex() == index && Sequence().State() == State::RevealingReward;
        });
        // A tap right after RevealingReward begins is ignored, as the next test but one shows for
        // step 0. The extra 0.6 s bring up the prompt, after which a tap counts.
        Wait(0.6);
    }
    static constexpr auto Reveal = CometScreen::ScreenState::TapSequence;
    static constexpr auto Summary = CometScreen::ScreenState::Summary;
    // Goes through Instance() directly, so it may be called only while a CometScreen exists. Where
    // that isn't certain, check Instance() first, as the free chest test does.
    static CometScreen::ScreenState ScreenState() { return CometScreen::Instance()->CurrentScreenState(); }

    std::int64_t m_gold = 0, m_gems = 0;
};

TEST_F(OpenedChest, RevealsOneRewardATapAndTheCountersFollow) {
    const std::string newUnit = NewUnits().front();
    const int cards = Cards("uFootman");
    const HeardSteps heard;
    // The sequence has its own order: gold, gems, uFootman and last the new unit, though that is
    // listed first. uNobody gets no step, so the indices run from 0 to 3.
    Open(Contents(100, 10, {{newUnit, 4}, {"uFootman", 3}, {"uNobody", 5}}));
    EXPECT_EQ(Owned(CurrencyType::softCurrency), m_gold + 100) << "it is the player's from the start";
    EXPECT_EQ(Gold(), m_gold);
    EXPECT_EQ(Cards("uFootman"), cards + 3);

    AwaitReward(0);
    // Only the revealed reward is counted: gold has gone up at step 0, while the 10 gems wait for
    // step 1.
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold + 100, m_gems));
    EXPECT_EQ(TextAt("Gold/Quantity"), "x100");
    PressEscape();
    EXPECT_EQ(ScreenState(), Reveal) << "there is no way back now";
    Tap("TapArea");
    AwaitReward(1);
    EXPECT_EQ(Gems(), m_gems + 10);
    Tap("TapArea");
    AwaitReward(2);
    EXPECT_EQ(TextAt("Card/Quantity"), "x3");
    Tap("TapArea");
    AwaitReward(3);
    EXPECT_TRUE(Find("NewCard/Facts"));
    Await("its model", [] { return The<CharacterStage>().GetStagedCharacter() != nullptr; });
    EXPECT_TRUE(Find("NewCard/Progress/Arrow")) << "it can be upgraded at once";
    Tap("TapArea");
    Await("the summary", [] { return ScreenState() == Summary; });
    // The three ordinary rewards are each preceded by a tap message and the new card by an explode
    // message. None closes each reward, and the end is told once. The trailing space comes from
    // the handlers.
    EXPECT_EQ(heard.steps, "tap Currency None tap Currency None tap Unit None explode NewUnit None ended ");
    Tap("Done");
    Await("home", [] { return IsAtHome(); });
    EXPECT_FALSE(CometScreen::IsOpeningComet());
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold + 100, m_gems + 10));
    EXPECT_FALSE(AssetBundles::AssetBundleManager::IsAssetBundleLoaded("comet_screen"));
}

// Taps at four moments: during the first opening, right after it, once the prompt is up, and while
// the second reward breaks open. The first jumps to the reveal and pays the gold at once, the
// second does nothing, the third moves on to step 1, and the fourth leaves that step in BreakOpen.
TEST_F(OpenedChest, ATapCutsOnlyTheFirstOpeningShort) {
    Open(Contents(100, 10));
    Sequence().HandleTap();
    EXPECT_EQ(Sequence().State(), State::RevealingReward);
    EXPECT_EQ(Gold(), m_gold + 100);
    Sequence().HandleTap();
    Wait(0.3);
    EXPECT_EQ(Sequence().CurrentStepIndex(), 0) << "the prompt isn't there yet";
    AwaitReward(0);
    Sequence().HandleTap();
    Await("the next", [] { return Sequence().CurrentStepIndex() == 1; });
    Sequence().HandleTap();
    EXPECT_EQ(Sequence().State(), State::BreakOpen);
}

TEST_F(OpenedChest, ASkipPaysAllAndStopsAtEachNewCard) {
    const std::vector<std::string> newUnits = NewUnits();
    Open(Contents(100, 10, {{newUnits[0], 1}, {newUnits[1], 1}}));
    AwaitReward(0);
    // From step 0 the skip passes the gems at step 1 and halts at step 2, the first of the two new
    // cards.
    Tap("Skip");
    AwaitReward(2);
    Tap("Skip");
    // Asserted, not just expected, since the next tap on Skip proves something only while step 3
    // is still breaking open.
    ASSERT_EQ(std::pair(Sequence().CurrentStepIndex(), Sequence().State()), std::pair(3, State::BreakOpen));
    Tap("Skip");
    EXPECT_EQ(Sequence().CurrentStepIndex(), 3) << "it doesn't pass unseen while it breaks open";
    AwaitReward(3);
    Tap("Skip");
    EXPECT_EQ(ScreenState(), Summary);
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold + 100, m_gems + 10));
}

// With alreadyInInventory the balances include the contents from the start, so the counters first
// drop by them and then climb back reward by reward. After the gold, its counter is back at m_gold
// while the gems are still 10 short.
TEST_F(OpenedChest, WhatTheBalancesHoldAlreadyIsNotPaidTwice) {
    Open(Contents(100, 10), true);
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold - 100, m_gems - 10)) << "the counters go back first";
    AwaitReward(0);
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold, m_gems - 10));
    // The server's word in the middle of it.
    Me().UpdateCurrencies({.hardCurrency = static_cast<int>(m_gems), .softCurrency = static_cast<int>(m_gold)});
    // The balances were set anew in mid sequence with the gems still to be revealed. Skipping on
    // has to end at exactly those balances, not 10 gems above them.
    Tap("Skip");
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold, m_gems));
}

// Of the 100 gold from the chest only 40 are left. Taking 100 off would show -60, so the counter
// stops at 0, and the reveal brings it back to 40, not to 100.
TEST_F(OpenedChest, WhatWasSpentAlreadyIsNotTakenOffACounter) {
    Me().UpdateCurrencies({.hardCurrency = static_cast<int>(m_gems), .softCurrency = 40});
    Open(Contents(100, 0), true);
    EXPECT_EQ(Gold(), 0);
    AwaitReward(0);
    EXPECT_EQ(Gold(), 40);
    EXPECT_EQ(Owned(CurrencyType::softCurrency), 40);
}

TEST_F(OpenedChest, LeavingInTheMiddlePaysAllAndEndsTheSequenceForAll) {
    const HeardSteps heard;
    Open(Contents(100, 10, {{NewUnits().front(), 1}}));
    AwaitReward(0);
    // Resets the screen stack at step 0, with the gems and a new card not yet revealed. Both the
    // counters and the bus must still be brought to their final state.
    ScreenManager::Instance()->Show("HomeScreen", {}, StackInteraction::Reset);
    Await("home", [] { return IsAtHome(); });
    EXPECT_TRUE(heard.steps.ends_with("ended "));
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold + 100, m_gems + 10));
    EXPECT_EQ(Owned(CurrencyType::hardCurrency), m_gems + 10);
    EXPECT_FALSE(CometScreen::IsOpeningComet());
}

// No animation of ours does that.
TEST_F(OpenedChest, AnOpeningThatEndsByItselfPaysAllAndLeadsBack) {
    Open(Contents(100, 10));
    AwaitReward(0);
    // Finishes the 3D opening directly at step 0. The gems haven't been shown by then, yet they
    // have to be in the counter at home.
    The<CometOpen3D>().StartFinish();
    Await("home", [] { return IsAtHome() && ScreenFade::FadeAmount() == 0; });
    EXPECT_EQ(std::pair(Gold(), Gems()), std::pair(m_gold + 100, m_gems + 10));
}

TEST_F(OpenedChest, TheNextFreeOneTakesItsPlace) {
    Levers().MoveClock(9 * 3600 * 1000);
    bool isFetched = false;
    // The callback writes to a local by reference, so the Await below must stay in this scope. It
    // asks for the flag and the count together, so a count from before the fetch doesn't pass.
    PlayerInventoryProvider::FetchAgain([&] { isFetched = true; });
    Await("the free chests", [&] { return isFetched && Me().Inventory()->GetPeriodicCometCount() == 2; });
    ASSERT_TRUE(GachaManager::Instance()->ClaimAndOpen(GachaClaimType::Periodic));
    // The free chests left after each claim. Two are ready: opening the first leaves 1, opening
    // the second leaves 0. The third round asks again with none left and must find the same
    // summary, still at 0.
    for (int left : {1, 0, 0}) {
        Await("the summary", [] {
            // Looked up again at each poll, because the sequence doesn't exist until the chest has
            // loaded. The skip is repeated since one skip halts at a new card.
            GachaTapSequence* const sequence = engine::Scenes::FindFirst<GachaTapSequence>();
            if (sequence) sequence->SkipTapSequence();
            return CometScreen::Instance() && ScreenState() == Summary;
        });
        EXPECT_EQ(Me().Inventory()->GetPeriodicCometCount(), left);
        CometScreen::Instance()->GetAnotherComet();
        if (left > 0) Await("the next", [] { return ScreenState() != Summary; });
    }
    Tap("Done");
    Await("home", [] { return IsAtHome(); });
}

// Covers three ways back: a screen shown without a payload, a chest whose only unit is unknown,
// and a chest with one reward whose summary is skipped.
TEST_F(OpenedChest, NothingToShowLeadsBack) {
    ScreenManager::Instance()->Show("CometScreen");
    Await("home", [] { return IsAtHome() && ScreenFade::FadeAmount() == 0; });

    Show(Contents(0, 0, {{"uNobody", 3}}), false, true);
    // Home has to be left first; otherwise the next wait would be met at once by the home screen
    // the chest hasn't yet replaced.
    Await("the chest", [] { return !IsAtHome(); });
    Await("home", [] { return IsAtHome(); });

    Show(Contents(7, 0), false, true);
    Await("the chest", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
    AwaitReward(0);
    Tap("TapArea");
    Await("home, without a summary", [] { return IsAtHome(); });
    EXPECT_EQ(Gold(), m_gold + 7);
}

TEST_F(OpenedChest, LeadsHomeAlsoWhereNothingElseLiesBelow) {
    const CometScreenPayload payload("MatchWinSilver", GachaVisualType::MatchWinSilver, Contents(7, 0), "", false, "",
                                     {}, {}, true);
    CometScreenPayload::ShowWithScreenManager(payload, StackInteraction::Reset);
    Await("the chest", [] { return engine::Scenes::FindFirst<GachaTapSequence>() != nullptr; });
    AwaitReward(0);
    Tap("TapArea");
    Await("home", [] { return IsAtHome(); });
}

// CORVANE_FILM=FOLDER leaves a picture of each 0.2 s.
TEST_F(OpenedChest, TheWayInAndBackIsBlackForAMomentOnly) {
    const char* const folder = std::getenv("CORVANE_FILM");
    // The window is described before Restart so that the new client starts with it, and the front
    // end has to be entered again after that. Without the variable the test runs in the client
    // from SetUp.
    if (folder) {
        window = {.width = 1280, .height = 720, .offscreen = true};
        Restart();
        EnterFrontEnd();
    }
    int frames = 0, black = 0, longest = 0;
    // Steps the frames itself to look at the fade in each one. black counts the current run of
    // fully black frames and falls to 0 at the first lighter one; longest keeps the longest run.
    const auto film = [&](double seconds) {
        for (double at = 0; at < seconds; at += frameSeconds) {
            Frame();
            black = ScreenFade::FadeAmount() >= 1 ? black + 1 : 0;
            longest = std::max(longest, black);
            // Six frames are the 0.2 s between pictures. frames is counted only while filming, and
            // names begin at 1001 so that they sort in order.
            if (folder && ++frames % 6 == 0) SavePicture(folder + ("/" + std::to_string(1000 + frames / 6) + ".png"));
        }
    };
    Show(Contents(300, 8, {{"uFootman", 12}, {NewUnits().front(), 1}}));
    film(6);
    // Four rewards lie in this chest: gold, gems, uFootman and a new card. Three taps lead from
    // one to the next and the fourth to the summary.
    for (int reward = 0; reward < 4; ++reward) {
        Sequence().HandleTap();
        film(2.4);
    }
    Tap("Done");
    film(2);
    EXPECT_TRUE(IsAtHome());
    EXPECT_LE(longest * frameSeconds, 0.4);
}

}  // namespace

#include "game/match/players/player_deck.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/units/kinds/hero_unit.h"
#include "tests/game/client/match/card_field.h"

using testing::ElementsAre;

namespace {

class PlayerDeckTest : public testing::Test {
protected:
    PlayerDeckTest() { Fill(10); }
    ~PlayerDeckTest() override {
        field.reset();
        engine::ResetProcess();
    }

    PlayerDeck& Deck() { return *field->sides[0]->Deck(); }
    LockstepResourceBar& Bar() { return *Deck().ResourceBar(); }
    void Fill(double amount) {
        Bar().SetNoResourceCost(false);
        Bar().ConsumeResources(Bar().MaxValue);
        Bar().AddResources(Fixed::CreateFromDouble(amount));
    }
    Fixed Reserved() { return Bar().AvailableIgnoringPendingSpending() - Bar().Available(); }

    PlayerDeck::CardSlot& Slot(const std::string& card) {
        for (const auto& slot : Deck().Hand()) {
            if (!slot->IsEmpty() && slot->SpawnAction()->UnitId() == card) return *slot;
        }
        throw engine::Error(card + " is not in the hand");
    }
    PlayerDeck::CardSlot& BonusSlot() { return *Deck().Hand()[PlayerDeck::c_firstBonusCardSlot]; }
    bool Play(PlayerDeck::CardSlot& slot) { return Deck().RequestPlayCard(slot, CardField::At(0, 0)); }
    // The slot that now holds the hero's ability.
    PlayerDeck::CardSlot& PlayHero() {
        PlayerDeck::CardSlot& slot = Slot("hCrusher");
        Play(slot);
        field->Until([&] { return slot.IsHeroAbility() && !slot.Hero()->IsSpawning(); });
        Fill(10);
        return slot;
    }
    void Kill(HeroUnit& hero) { static_cast<LockstepAttackable*>(hero.Attackable())->Kill(); }

    std::optional<CardField> field{"generalBrugnarr uFootman hCrusher"};
};

}  // namespace

TEST_F(PlayerDeckTest, ACardIsPaidInFullAndOnce) {
    PlayerDeck::CardSlot& card = Slot("uFootman");
    card.CurrentAction()->SetCost(Fixed(3));
    Fill(2.9);
    EXPECT_FALSE(Play(card));
    EXPECT_EQ(Reserved(), Fixed::Zero);
    Fill(3);
    EXPECT_TRUE(Play(card));
    EXPECT_EQ(Bar().Available(), Fixed::Zero);
    Bar().AddResources(Fixed(4));
    EXPECT_FALSE(Play(card)) << "it is on its way";
    field->RunRecorded(9);
    EXPECT_EQ(field->Count("uFootman"), 1);
    EXPECT_EQ(Reserved(), Fixed::Zero);
    EXPECT_NEAR(Bar().GetResourceBarValue(), 4, 0.2);
}

TEST_F(PlayerDeckTest, AnAbilityLostWithItsHeroGivesBackItsOwnCostOnly) {
    PlayerDeck::CardSlot& ability = PlayHero();
    PlayerDeck::CardSlot& footman = Slot("uFootman");
    const Fixed cost = footman.CurrentAction()->Cost();
    EXPECT_TRUE(Play(ability));
    EXPECT_TRUE(Play(footman));
    EXPECT_GT(Reserved(), cost);
    Kill(*ability.Hero());
    field->RunRecorded(2);
    EXPECT_EQ(Reserved(), cost);
    EXPECT_FALSE(Slot("hCrusher").IsHeroAbility()) << "the hero can be played again";
    field->RunRecorded(9);
    EXPECT_EQ(Reserved(), Fixed::Zero);
}

TEST_F(PlayerDeckTest, ACommandForACardThatHasLeftTheHandChangesNothing) {
    PlayerDeck::CardSlot& ability = PlayHero();
    PlayerDeck::CardSlot& footman = Slot("uFootman");
    ability.SpawnAction()->QueueCommand(CardField::At(0, 0));  // from a peer: the hero once more
    Play(ability);
    field->RunRecorded(5);
    Play(footman);
    field->RunRecorded(5);
    EXPECT_EQ(field->Count("hCrusher"), 1);
    EXPECT_EQ(Reserved(), footman.CurrentAction()->Cost());
}

TEST_F(PlayerDeckTest, ADivergenceIsReportedWithTheCardsInTheHand) {
    std::string logged;
    const engine::LogSink before =
        engine::SetLogSink([&](engine::LogLevel, std::string_view line) { logged.append(line) += '\n'; });
    engine::SceneObject::New().AddComponent<PlayerDeck>().OnHashCheckCapture();  // before any card is dealt
    Deck().OnHashCheckCapture();
    engine::SetLogSink(before);
    std::string hand;
    for (const auto& slot : Deck().Hand()) {
        if (!slot->IsEmpty()) hand += slot->CurrentAction()->ActionId() + ", ";
    }
    EXPECT_NE(hand, "");
    EXPECT_THAT(logged, testing::HasSubstr("list of current Actions: \n"));
    EXPECT_THAT(logged, testing::EndsWith("list of current Actions: " + hand + '\n'));
}

// Objects of heroes are used again, also by the other player.
TEST_F(PlayerDeckTest, BurningAnAbilityTouchesNoOtherHand) {
    PlayerDeck::CardSlot& slot = PlayHero();
    HeroUnit& hero = *slot.Hero();
    Deck().RequestBurnCard(slot);
    field->RunRecorded(10);
    EXPECT_FALSE(Slot("hCrusher").IsHeroAbility());
    EXPECT_FALSE(hero.Attackable()->IsDead) << "only its card is gone";

    Kill(hero);
    field->Until([&] { return field->Count("hCrusher") == 0; });
    LockstepEntity* other = nullptr;
    for (int i = 0; i < 20 && other != &hero; ++i) {
        other = field->loader->SpawnUnit("hCrusher", field->sides[1]->Deck(), CardField::At(0, 9),
                                         EntitySpawnType::Default, -1, nullptr, nullptr);
    }
    ASSERT_EQ(other, &hero);
    const LockstepAction* const held = slot.CurrentAction();
    LockstepAction& burn = *hero.Actions()->FindAction(NetMessageLockstepCommand::BurnCardActionId);
    hero.Actions()->QueueCommand(burn, {}, "", "0");
    field->RunRecorded(10);
    EXPECT_EQ(slot.CurrentAction(), held);
    EXPECT_EQ(slot.ActivationDelay().Current, Fixed::Zero) << "it was not dealt anew";
}

TEST_F(PlayerDeckTest, OnlyAnAbilityCanBeBurnt) {
    HeroUnit& hero = *PlayHero().Hero();
    PlayerDeck::CardSlot& footman = Slot("uFootman");
    field->Until([&] { return footman.ActivationDelay().Current == Fixed::Zero; });
    const auto index = std::ranges::find(Deck().Hand(), &footman, [](const auto& slot) { return slot.get(); });
    hero.Actions()->QueueCommand(*hero.Actions()->FindAction(NetMessageLockstepCommand::BurnCardActionId), {}, "",
                                 std::to_string(index - Deck().Hand().begin()));  // from a peer
    field->RunRecorded(10);
    EXPECT_EQ(footman.ActivationDelay().Current, Fixed::Zero) << "it was dealt anew";
}

TEST_F(PlayerDeckTest, TheGatesCardIsFreeAndWaitsInItsOwnSlot) {
    Fill(0);
    Deck().BeginAwardBonusCard("uArcher", 3);
    field->RunRecorded(1);
    EXPECT_EQ(Deck().BonusCardActivationTimer(), Deck().BonusCardSequenceTime().FloatValue()) << "the sparks fly first";
    field->RunRecorded(119);
    EXPECT_TRUE(BonusSlot().IsEmpty());
    field->RunRecorded(5);
    EXPECT_EQ(BonusSlot().CurrentAction()->ActionId(), "b0");
    EXPECT_EQ(BonusSlot().Level(), 3);

    Deck().BeginAwardBonusCard("uGunner", 1);
    field->RunRecorded(125);
    EXPECT_EQ(BonusSlot().CurrentAction()->UnitId(), "uGunner") << "in place of the one not played";
    Fill(0);
    EXPECT_TRUE(Play(BonusSlot()));
    field->RunRecorded(10);
    EXPECT_EQ(field->Count("uGunner"), 1);
    EXPECT_TRUE(BonusSlot().IsEmpty());
    EXPECT_EQ(Deck().GetNextCardInDeck(), nullptr) << "neither went into the draw pile";
}

TEST_F(PlayerDeckTest, OnlyThePlayersOwnEmotesAreShown) {
    class View : public MatchView {
    public:
        View() { MatchView::Set(this); }
        ~View() override { MatchView::Set(nullptr); }
        void ShowEmote(const std::string& emoteId, EmoteType, Player&) override { shown.push_back(emoteId); }
        std::vector<std::string> shown;
    } view;
    const auto fromPeer = [&](const std::string& emote, int type) {
        TestMatch::Manager().CommandManager()->QueueCommand(Deck().EntityId(), NetMessageLockstepCommand::EmoteActionId,
                                                            "", emote, FixedVec2::CreateRaw(type, 0));
    };
    fromPeer("rude", 0);
    fromPeer("hello", 7);
    Deck().RequestEmote("hello");
    Deck().RequestEmote("happy");  // too soon
    field->RunRecorded(10);
    EXPECT_THAT(view.shown, ElementsAre("hello"));
    Deck().RequestEmote("happy");
    field->RunRecorded(10);
    EXPECT_THAT(view.shown, ElementsAre("hello", "happy"));
}

#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/device/render_settings.h"
#include "engine/objects/scene.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/score/capture_counter.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/text.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/placement/aiming_meshes.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/platform/performance/performance_manager.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/kinds/unit_base.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

using CardState = HUDCard::State;

TEST_F(BattleHUD, APlayedCardWaitsForItsCommandAndLeavesBeforeTheNextComes) {
    BeginQuiet();
    Drag(1, c_beforeOwnTower, [&] {
        RunFor(0.5f);
        LeavePicture("drag");
    });
    ASSERT_TRUE(CardAt(1).CardIsPending());
    RunFor(0.1f);
    EXPECT_EQ(CardAt(1).Card().CardState(), CardState::Selected);
    RunUntil([] { return !CardAt(1).CardIsPending(); });
    RunFor(0.4f);
    EXPECT_EQ(CardAt(1).Card().CardState(), CardState::Played);
    RunFor(0.3f);
    EXPECT_EQ(CardAt(1).Card().CardState(), CardState::SpawnNewCard);
    LeavePicture("draw");
    RunFor(2);
    EXPECT_EQ(CardAt(1).Card().CardState(), CardState::Unselected);
}

TEST_F(BattleHUD, ACardGoesBackToWhereItLayThoughTheHandHasShrunk) {
    BeginQuiet();
    const int last = PlayerDeck::c_numCardSlots - 2;  // beside the place for a card that is won
    const engine::Vec2 pickedUpAt = PixelOf(CardAt(last).sceneObject());
    Drag(last, c_beforeOwnTower, [&] {
        RunFor(0.5f);
        ASSERT_NE(PixelOf(CardAt(last).sceneObject()), pickedUpAt);
        Finger(engine::TouchPhase::Moved, pickedUpAt);
        Finger(engine::TouchPhase::Ended, pickedUpAt);
    });
    EXPECT_FALSE(CardAt(last).CardIsPending());
    EXPECT_EQ(Deck().GetSelectedCard(), nullptr);
}

TEST_F(BattleHUD, ARefusedCardReturnsAndALockedOneIsNotSelected) {
    BeginQuiet();
    Tap(CardAt(0).sceneObject());
    RunFor(0.4f);
    ASSERT_EQ(CardAt(0).Card().CardState(), CardState::Selected);
    LeavePicture("selected");
    PlayerDeck::CardSlot& slot = CardAt(0).GetCardSlot();
    slot.MarkPending();
    slot.Select(false);
    RunFor(0.2f);
    EXPECT_EQ(CardAt(0).Card().CardState(), CardState::Selected);
    slot.OnCardConsumed(false);  // no longer pending, and never played
    RunFor(0.2f);
    EXPECT_EQ(CardAt(0).Card().CardState(), CardState::Unselected);

    Messaging::Dispatch(Messages::OnFTUE_LockInputToCardSlots, 1, -1, -1);
    Tap(CardAt(2).sceneObject());
    EXPECT_EQ(Deck().GetSelectedCard(), nullptr);
    Tap(CardAt(1).sceneObject());
    EXPECT_EQ(Deck().GetSelectedCard(), &CardAt(1).GetCardSlot());
}

TEST_F(BattleHUD, AHerosCardBecomesItsAbilityAndIsLostWithIt) {
    BeginQuiet(DeckData("generalVesperine", {"hCrusher", "uArcher", "sFrost", "uDrake"}));
    int slot = 0;
    while (!CardAt(slot).HoldsUnit("hCrusher")) ++slot;
    Drag(slot, c_beforeOwnTower);
    RunFor(2);
    ASSERT_TRUE(CardAt(slot).Card().IsInAbilityMode());
    LeavePicture("hero");
    const engine::SceneObject& cost = *CardAt(slot).Card().sceneObject().FindChild("Root/Badge");
    EXPECT_EQ(cost.GetComponentBelow<engine::TextLabel>()->Text(),
              std::to_string(CardAt(slot).GetCardSlot().AbilityAction()->Cost().IntValue()));
    EXPECT_TRUE(cost.IsActiveInHierarchy());
    EXPECT_EQ(cost.GetComponent<engine::CanvasGroup>()->Alpha(), 1);
    LockstepAttackable::Of(*CardAt(slot).GetCardSlot().Hero())->Kill();
    RunFor(0.5f);
    EXPECT_EQ(CardAt(slot).Card().CardState(), CardState::HeroDied);
    RunFor(3);
    EXPECT_FALSE(CardAt(slot).Card().IsInAbilityMode());
}

class HeroAbilities : public BattleHUD {
protected:
    // Until its ability can be used. Answers where its card is.
    int Play(const std::string& hero) {
        BeginQuiet(DeckData("generalVesperine", {hero, "uArcher", "sFrost", "uDrake", "uFootman"}));
        while (!HUD::Instance()->GetButtonForUnit(hero)) {  // it may be the next card
            Drag(0, c_beforeOwnTower);
            RunFor(4);
        }
        int slot = 0;
        while (!CardAt(slot).HoldsUnit(hero)) ++slot;
        Drag(slot, c_beforeOwnTower);
        RunUntil([&] { return CardAt(slot).Card().IsInAbilityMode() && CardAt(slot).GetCardSlot().CanPlayCard(); });
        RunFor(1.5f);
        return slot;
    }
};

TEST_F(HeroAbilities, AConeOpensFromItsHeroTowardsTheFinger) {
    const int slot = Play("hRanger");
    const HeroUnit& hero = *CardAt(slot).GetCardSlot().Hero();
    const engine::Vec3 target{15, 0, -3};
    Drag(slot, target, [&] {
        RunFor(0.5f);
        const engine::Transform& cone = The<AimingConeMesh>().transform();
        const engine::Vec3 from = Match().GameplaySpaceToWorldSpace(hero.Position.Interpolated());
        EXPECT_NEAR(Length(cone.Position() - engine::Vec3{from.x, 0, from.z}), 0, 0.2);
        EXPECT_GT(Dot(cone.Forward(), Normalized(target - cone.Position())), 0.99);
        LeavePicture("hero_cone");
    });
    RunFor(0.5f);
    EXPECT_TRUE(hero.IsHeroAbilityInProgress());
}

TEST_F(HeroAbilities, AreUsedFromTheirHerosCard) {
    const int slot = Play("hLeaper");
    const HeroUnit& hero = *CardAt(slot).GetCardSlot().Hero();
    Drag(slot, {15, 0, -3}, [&] {
        RunFor(0.5f);
        LeavePicture("hero_aims");
    });
    RunFor(0.5f);
    EXPECT_TRUE(hero.IsHeroAbilityInProgress());
    EXPECT_EQ(CardAt(slot).Card().CardState(), CardState::Played);
}

TEST_F(BattleHUD, TouchesStayExactWhenTheGraphicsLevelChanges) {
    const engine::Device& device = engine::Device::Current();
    engine::RenderSettings::Current().WindowResized(2400, 1080);
    PerformanceManager::StartForDrawing(PerformanceConfigType::Ultra);
    BeginQuiet(DeckData("generalBrugnarr", {"uDrake", "uFootman", "uArcher", "uLancer"}));
    int slot = 0;  // of four cards, each comes back to its own
    while (!CardAt(slot).HoldsUnit("uDrake")) ++slot;
    // A window reports touches as parts of its size.
    const auto size = [&] {
        return engine::Vec2{static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
    };
    const auto partOf = [&](engine::Vec2 pixel) { return engine::Vec2{pixel.x / size().x, pixel.y / size().y}; };
    const auto touch = [&](engine::TouchPhase phase, engine::Vec2 part) {
        Finger(phase, {part.x * size().x, part.y * size().y});
    };
    const engine::Vec3 seen = BattleCamera()->WorldToScreen(c_beforeOwnTower);
    const engine::Vec2 ground = partOf({seen.x, seen.y});
    const engine::Vec2 card = partOf(PixelOf(CardAt(slot).sceneObject()));

    const auto ownDrake = []() -> UnitBase* {
        for (UnitBase* unit : engine::Scenes::FindAll<UnitBase>()) {
            if (unit->UnitId() == "uDrake") return unit;
        }
        return nullptr;
    };
    std::vector<engine::Vec3> placed;
    for (const auto& [level, width] :
         {std::pair(PerformanceConfigType::Ultra, 2400), {PerformanceConfigType::Low, 1280}}) {
        PerformanceManager::StartForDrawing(level);
        Deck().ResourceBar()->AddResources(Fixed::CreateFromInt(10));
        RunFor(0.5f);
        ASSERT_EQ(device.screenWidth, width);
        RunUntil([&] { return CardAt(slot).HoldsUnit("uDrake") && CardAt(slot).GetCardSlot().CanPlayCard(); });
        RunFor(2);
        touch(engine::TouchPhase::Began, card);
        for (int i = 0; i < 3; ++i) touch(engine::TouchPhase::Moved, ground);
        touch(engine::TouchPhase::Ended, ground);
        ASSERT_TRUE(CardAt(slot).CardIsPending()) << width;
        RunUntil([&] { return ownDrake() != nullptr; });
        RunFrame();
        placed.push_back(ownDrake()->transform().Position());
        RunFor(2);
        LockstepAttackable::Of(*ownDrake())->Kill();
        RunUntil([&] { return ownDrake() == nullptr; });
    }
    EXPECT_NEAR(placed[0].x, c_beforeOwnTower.x, 4) << "a dragged card lands a little above the finger";
    EXPECT_NEAR(placed[0].z, c_beforeOwnTower.z, 1.5f);
    EXPECT_NEAR(placed[1].x, placed[0].x, 0.01f);
    EXPECT_NEAR(placed[1].z, placed[0].z, 0.01f);
}

TEST_F(BattleHUD, TheGatesCardFliesIntoTheHand) {
    BeginQuiet();
    CapturePoint& gate = *Match().GetArena()->GetRiftdoorCapturePoint();
    UnitBase& unit = *Spawn("uFootman", true, -2, -8).AsUnit();
    for (int i = 1; i < gate.CaptureThreshold(); ++i) gate.AdvanceCaptureProgress(0, unit, 1);
    RunFor(0.5f);
    LeavePicture("crossing");
    RunFor(1);
    EXPECT_EQ(The<HUDCaptureCounter>().DisplayedCount(), gate.CaptureThreshold() - 1);
    gate.AdvanceCaptureProgress(0, unit, 1);
    RunFor(1.3f);
    EXPECT_TRUE(The<HUDBonusCardSequence>().IsPlaying());
    EXPECT_EQ(Announced().Showing(), QM::Text::Get("STR_YOU_CONTROL_RIFTDOOR"));
    LeavePicture("bonus_flight");
    RunFor(2);
    LeavePicture("bonus_midway");
    RunFor(1.2f);
    EXPECT_TRUE(CardAt(PlayerDeck::c_firstBonusCardSlot).ContainsCard());
    EXPECT_EQ(The<HUDCaptureCounter>().DisplayedCount(), 0);
    LeavePicture("bonus");

    // The counter goes on to the next card, whoever took the last.
    const auto showsNextCard = [&] {
        const engine::Sprite* const art =
            UnitMetaDataIndex::Instance()->GetUnitMetaData(gate.GetNextRiftdoorBonusCard()->m_unitId)->GetCardSprite();
        return art && std::ranges::any_of(The<HUDCaptureCounter>().sceneObject().GetComponentsBelow<engine::Image>(),
                                          [&](const engine::Image* image) { return image->GetSprite() == art; });
    };
    RunFor(1);
    EXPECT_TRUE(showsNextCard());
    const std::string second = gate.GetNextRiftdoorBonusCard()->m_unitId;
    UnitBase& enemy = *Spawn("uFootman", false, -2, 8).AsUnit();
    for (int i = 0; i < gate.CaptureThreshold(); ++i) gate.AdvanceCaptureProgress(1, enemy, 1);
    RunFor(1);
    ASSERT_NE(gate.GetNextRiftdoorBonusCard()->m_unitId, second);
    EXPECT_TRUE(showsNextCard());
}

TEST_F(BattleHUD, AGateCardThatIsAHeroAndASpellIsGoneOnceItIsPlayed) {
    BeginQuiet(DeckData("generalBrugnarr", {"hComet", "uFootman", "uArcher", "uLancer", "uDrake"}));
    constexpr int gate = PlayerDeck::c_firstBonusCardSlot;
    Deck().BeginAwardBonusCard("hComet", 1);
    RunUntil([] { return CardAt(gate).ContainsCard(); });
    RunFor(0.5f);
    ASSERT_EQ(CardAt(gate).Card().CardState(), CardState::Unselected);
    Drag(gate, c_beforeOwnTower);
    RunFor(1);
    EXPECT_FALSE(CardAt(gate).ContainsCard());
    EXPECT_EQ(CardAt(gate).Card().CardState(), CardState::Played);
}

TEST_F(BattleHUD, TheSecondPlayersButtonChargesAgainWithAndWithoutItsCinematic) {
    BeginQuiet(Footmen(), [](MatchConfiguration& config) {
        config.m_offlineLocalPlayerIdx = 1;
        config.m_localGeneralAbilityCooldownOverride = Fixed::CreateFromInt(10);
    });
    GeneralUnit& general = *Match().GetLocalPlayer()->GetGeneralUnit();
    EXPECT_LT(Bars().HealthBarOf(&general)->transform().LocalPosition().x, 600)
        << "everybody's own camp is on the left";
    HUDGeneralAbilityButton& button = The<HUDGeneralAbilityButton>();
    for (const bool first : {true, false}) {
        RunUntil([&] { return button.IsReady(); });
        Tap(button.sceneObject());
        RunFor(1.2f);
        EXPECT_EQ(HUD::IsIn(HUDState::GeneralAbilityCinematic), first);
        if (first) LeavePicture("cinematic");
        RunFor(4);
        EXPECT_TRUE(HUD::IsIn(HUDState::InGame));
        EXPECT_FALSE(button.IsReady());
    }
}

}  // namespace

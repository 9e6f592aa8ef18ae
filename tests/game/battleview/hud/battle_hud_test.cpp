#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/image.h"
#include "engine/device/render_settings.h"
#include "engine/objects/layers.h"
#include "engine/objects/object_life.h"
#include "engine/objects/scene.h"
#include "game/appflow/offline/offline_match.h"
#include "game/battleview/bars/bar.h"
#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/bars/combat_text.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/emotes/emote.h"
#include "game/battleview/emotes/panels.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/battleview/hud/game_mode.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud/player_panel.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/notices/banners.h"
#include "game/battleview/notices/intro.h"
#include "game/battleview/notices/messages.h"
#include "game/battleview/results/rewards.h"
#include "game/battleview/score/capture_counter.h"
#include "game/battleview/score/victory_points.h"
#include "game/battleview/toolbar/buttons.h"
#include "game/battleview/toolbar/toolbar.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/text.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/placement/aiming_meshes.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/platform/performance/performance_manager.h"
#include "game/platform/recording/recording_controls.h"
#include "game/platform/recording/screen_broadcasting.h"
#include "game/platform/recording/screen_recording.h"
#include "game/platform/screen_image_capture.h"
#include "game/player/catalogue/deck_data.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/player_messages.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/kinds/hero_unit.h"
#include "game/units/kinds/unit_base.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"
#include "tests/game/battleview/hud/played_battle.h"

namespace {

using CardState = HUDCard::State;

constexpr engine::Vec3 c_beforeOwnTower{9, 0, -12};
constexpr engine::Vec3 c_onGatePath{-2, 0, -13};

DeckData Footmen() {
    return DeckData("generalBrugnarr", {"uFootman", "uArcher", "uLancer", "uDrake", "uGunner"});
}

class BattleHUD : public testing::Test, public PlayedBattle {
public:
    ~BattleHUD() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    void BeginQuiet(DeckData deck = Footmen(), const std::function<void(MatchConfiguration&)>& change = nullptr) {
        Begin(std::move(deck), change);
        RunPastIntro();
        Deck().ResourceBar()->AddResources(Fixed::CreateFromInt(10));
        RunFor(0.2f);
    }
    static HUDBarManager& Bars() { return HUD::Instance()->HealthBarManager(); }
    static HUDMessages& Announced() { return HUD::Instance()->Announcements(); }
    static void Hurt(LockstepEntity& unit, float left) {
        LockstepAttackable& health = *LockstepAttackable::Of(unit);
        health.ApplyAttack(
            AttackInfo(nullptr, health.CurrentHP() - Fixed::CreateFromInt(static_cast<int>(left * health.InitialHP())),
                       HitFXStyle::Normal));
    }

    void BeginReplay(int lastFrame = 0, int winnerPeerId = -1) {
        Begin(Footmen(), [](MatchConfiguration& config) {
            config.m_localPlayerType = config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI;
        });
        RunUntil([] {
            return Match().IsInResultsState() && engine::Scenes::FindObject("Continue") &&
                   engine::Scenes::FindObject("Versus");
        });
        const QM::QMDataObjectPtr recording = Match().GetReplayRecorder()->Document();
        if (lastFrame > 0) {
            recording->SetValue("numSimulatedFrames", lastFrame);
            recording->SetValue("winnerPeerId", winnerPeerId);
        }
        RunFor(0.5f);
        Tap(Named("Continue"));
        RunUntil([&] { return IsOver(); });

        Match().SetReplay(std::make_shared<GameReplay>(recording));
        Match().PrepareGame(LockstepManager::Mode::Replay,
                            MatchConfigurationLibrary::Instance()->Lookup(EntryPoint::Replay));
        Lead();
    }

    // Plays whatever can be paid for, and the general's ability, up to the results and out of them.
    QM::QMDataObjectPtr PlayWholeMatch() {
        Begin(*OfflineMatch::LoadDeck("A"),
              [](MatchConfiguration& config) { config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI; });
        for (const char* shot : {"intro_arena", "intro_own", "intro_enemy", "intro_battle"}) {
            RunFor(shot == std::string_view("intro_arena") ? 1.5f : 2.05f);
            LeavePicture(shot);
        }
        RunPastIntro();
        int played = 0;
        int abilities = 0;
        for (int turn = 0; !Match().IsInGameFinishedState(); ++turn) {
            const int slot = turn % PlayerDeck::c_numCardSlots;
            if (The<HUDGeneralAbilityButton>().IsReady() && HUD::IsIn(HUDState::InGame)) {
                LeavePicture("ability_ready");
                Tap(The<HUDGeneralAbilityButton>().sceneObject());
                abilities += Match().GetLocalPlayer()->GetGeneralUnit()->AbilityTriggered();
                RunFor(1);
                LeavePicture("ability");
                RunFor(4);
            } else if (CardAt(slot).ContainsCard() && CardAt(slot).GetCardSlot().CanPlayCard() && turn % 40 < 25) {
                Drag(slot, turn % 3 == 0 ? c_onGatePath : c_beforeOwnTower);
                played += CardAt(slot).CardIsPending();
            }
            RunFor(0.5f);
            if (turn % 50 == 49) LeavePicture("fight_" + std::to_string(turn / 50));
        }
        EXPECT_GT(played, 5);
        EXPECT_GT(abilities, 0);
        RunFor(0.8f);
        LeavePicture("outro");
        RunUntil([] {
            return engine::Scenes::FindObject("Continue") && Match().IsInResultsState() &&
                   engine::Scenes::FindObject("Versus");
        });
        RunFor(0.5f);
        LeavePicture("results");
        const QM::QMDataObjectPtr recording = Match().GetReplayRecorder()->Document();
        Tap(Named("Continue"));
        RunUntil([&] { return IsOver(); });
        EXPECT_EQ(HUD::Instance(), nullptr);
        return recording;
    }
};

TEST_F(BattleHUD, APersonPlaysTwoMatchesWhoseRecordingReplaysWithoutIt) {
    PlayWholeMatch();
    const QM::QMDataObjectPtr recording = PlayWholeMatch();
    application.reset();
    OfflineMatch again(std::make_shared<GameReplay>(recording));
    EXPECT_EQ(again.Run().divergence, "");
}

TEST_F(BattleHUD, WhatComesBeforeTheSecondSceneIsKeptForIt) {
    BeginQuiet();
    HUD::Instance()->GameModeHUD()->CleanUp();
    engine::Destroy(&HUD::Instance()->GameModeHUD()->sceneObject());
    engine::Scenes::UnloadAsync("HUD_StandardBattle");
    RunFor(0.2f);
    ASSERT_EQ(HUD::Instance()->GameModeHUD(), nullptr);
    HUD::Instance()->InitDeck(Deck());
    HUD::Instance()->Show(HUDState::InGame);
    auto& needsOthers = engine::SceneObject::New("Piece", &Named("Overlay")).AddComponent<HUDHideIfDisconnected>();
    RunFor(0.2f);
    engine::Scenes::Load("HUD_StandardBattle", engine::LoadSceneMode::Additive);
    RunFor(1);
    EXPECT_EQ(HUD::Instance()->CurrentState(), HUDState::InGame);
    EXPECT_TRUE(CardAt(0).ContainsCard());

    EXPECT_FALSE(needsOthers.sceneObject().IsActive());
    needsOthers.RequiredPlayersConnected = 0;
    RunFrame();
    EXPECT_TRUE(needsOthers.sceneObject().IsActive()) << "the HUD brings it back";
}

TEST_F(BattleHUD, TheExitButtonLeavesAPracticeMatch) {
    BeginQuiet();
    EXPECT_EQ(engine::Scenes::FindFirst<HUDEmotesPickerPanel>(), nullptr);
    Tap(Named("Clock"));
    RunFor(0.5f);
    LeavePicture("toolbar");
    Tap(Named("Exit"));
    RunFor(2);
    EXPECT_TRUE(IsOver());
}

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

TEST_F(BattleHUD, AMatchInWhichNobodyScoresCountsDownTwiceAndIsDrawn) {
    BeginQuiet();
    std::vector<std::string> announced;
    bool boosted = false;
    RunUntil([&] {
        const std::string now = Announced().Showing();
        if (!now.empty() && (announced.empty() || announced.back() != now)) announced.push_back(now);
        boosted |= engine::Scenes::FindObject("Bolt") != nullptr;
        return Match().IsInResultsState();
    });
    EXPECT_TRUE(boosted);
    EXPECT_THAT(announced, testing::IsSupersetOf({"60", "30", "10", "1"}));
    EXPECT_THAT(announced, testing::Contains(QM::Text::Get("STR_SUDDEN_DEATH")));
    EXPECT_EQ(std::ranges::count(announced, "3"), 2);
    EXPECT_EQ(announced.back(), QM::Text::Get("STR_MATCH_OVER_HUD"));

    RunUntil([] { return engine::Scenes::FindObject("Continue") && engine::Scenes::FindObject("Versus"); });
    RunFor(0.5f);
    LeavePicture("drawn");
    for (const char* side : {"LocalWinner", "RemoteWinner"}) {
        EXPECT_EQ(Named(side).FindChild("Title/Word")->GetComponent<engine::TextLabel>()->Text(),
                  QM::Text::Get("STR_RESULTS_DRAW"));
    }
}

TEST_F(BattleHUD, BarsAndHandFollowAWindowThatChangesEvenToNothing) {
    BeginQuiet();
    LockstepEntity& general = *Match().GetRemotePlayer()->GetGeneralUnit();
    HUDHealthBar& bar = *Bars().HealthBarOf(&general);
    float health = 1;
    for (const auto& [width, height] : {std::pair(1600, 720), {0, 0}, {1600, 0}, {1200, 900}}) {
        SCOPED_TRACE(testing::Message() << width << " x " << height);
        engine::Device::Current().screenWidth = width;
        engine::Device::Current().screenHeight = height;
        Hurt(general, health -= 0.15f);  // numbers, and at last a flying point
        RunFor(0.3f);
        EXPECT_EQ(FirstObjectNowhere(), "");
        if (height == 0) continue;
        const engine::Vec3 over = BattleCamera()->WorldToScreen(bar.GetTrackedWorldPosition());
        const engine::Vec3 shown = UICamera::GetMainUICamera()->WorldToScreen(bar.transform().Position());
        EXPECT_NEAR(shown.x, over.x, 1);
        EXPECT_NEAR(shown.y, over.y, 1);
        EXPECT_NEAR(over.x / static_cast<float>(width), 0.87f, 0.07f) << "the field fills the screen";
        LeavePicture("resized_" + std::to_string(width));
        Tap(CardAt(3).sceneObject());
        EXPECT_EQ(Deck().GetSelectedCard(), &CardAt(3).GetCardSlot());
        Deck().DeselectAll();
    }
}

TEST_F(BattleHUD, AMatchWithoutCardsOrPointsShowsNoHandOrScore) {
    for (const bool hasCards : {false, true}) {
        Begin(Footmen(), [=](MatchConfiguration& config) {
            config.m_deckEnabled = hasCards;
            config.m_scoreBarEnabled = !hasCards;
        });
        RunPastIntro();
        EXPECT_EQ(engine::Scenes::FindFirst<HUDActionBar>() != nullptr, hasCards);
        EXPECT_EQ(engine::Scenes::FindFirst<HUDVictoryPoints>() != nullptr, !hasCards);
        LeavePicture(hasCards ? "no_score" : "no_hand");
        Match().GetMatchController()->EndMatch(true, "3");
        RunUntil([] { return engine::Scenes::FindObject("Continue") && engine::Scenes::FindObject("Versus"); });
        RunFor(0.5f);
        Tap(Named("Continue"));
        RunUntil([&] { return IsOver(); });
    }
}

TEST_F(BattleHUD, ALessonHasNoClockCountsItsPointsLateAndOffersAnotherTry) {
    struct : TutorialProgress {
        bool IsSetComplete(const std::string& /*setName*/) const override { return false; }
    } beginner;
    TutorialProgress::Set(&beginner);
    BeginQuiet(Footmen(), [](MatchConfiguration& config) { config.m_isFtueMatch = true; });
    EXPECT_EQ(engine::Scenes::FindFirst<HUDToolbar>(), nullptr);
    Match().GetMatchController()->EndMatch(false, "3");
    RunUntil([] { return engine::Scenes::FindObject("Continue") && engine::Scenes::FindObject("Versus"); });
    EXPECT_EQ(Named("Continue").GetComponentBelow<engine::TextLabel>()->Text(), QM::Text::Get("STR_RETRY"));
    Messaging::Dispatch(Messages::OnFTUEBattlePointsChanged, 12);
    RunFor(1);
    EXPECT_EQ(Named("RankPoints").GetComponent<engine::TextLabel>()->Text(), "+12");
    TutorialProgress::Set(nullptr);
}

TEST_F(BattleHUD, ALessonPointsAtACardAtTheResourceAndAtAFlyingPoint) {
    BeginQuiet(Footmen(), [](MatchConfiguration& config) { config.m_isFtueMatch = true; });
    const auto canSelect = [&](int slot) {
        Deck().DeselectAll();
        CardAt(slot).SelectCard();
        return Deck().GetSelectedCard() != nullptr;
    };
    Messaging::Dispatch(Messages::OnFTUE_LockInputToUnit, CardAt(2).GetCardSlot().GetUnitDefinition()->UnitId());
    Messaging::Dispatch(Messages::OnFTUE_LockInputToUnit, "notInTheHand");
    EXPECT_FALSE(canSelect(1));
    EXPECT_TRUE(canSelect(2));
    Messaging::Dispatch(Messages::OnFTUE_UnlockInputToCardSlots);
    EXPECT_TRUE(canSelect(1));

    const engine::SceneObject& outline = *The<HUDResourceBarSegment>().sceneObject().FindChild("Lesson");
    for (const bool shown : {true, false}) {
        Messaging::Dispatch(Messages::OnRequestEnergyBarFTUEAnimation, shown);
        bool seen = false;
        for (int frame = 0; frame < LockstepManager::c_fps; ++frame) {
            RunFrame();
            seen |= outline.IsActiveInHierarchy();
        }
        EXPECT_EQ(seen, shown);
    }

    auto& own = *Named("LocalScore").GetComponent<HUDVictoryPoints>();
    own.OnVictoryPointExtraHighlighting(true);
    Hurt(*Match().GetRemotePlayer()->GetGeneralUnit(), 0.4f);
    RunFor(0.3f);
    EXPECT_NE(engine::Scenes::FindObject("Highlight"), nullptr);
    own.OnVictoryPointExtraHighlighting(false);
    EXPECT_EQ(engine::Scenes::FindObject("Highlight"), nullptr);
}

TEST_F(BattleHUD, ANameIsNeverMarkupAndStaysOnItsSide) {
    const std::string name = "<size=200><b>Wwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwww";
    Begin(Footmen(), [&](MatchConfiguration& config) {
        config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI;
        config.m_botInitData.botDisplayName = config.m_botInitData.botGuildName = name;
    });
    const auto expectFits = [&](const char* picture) {
        LeavePicture(picture);
        int seen = 0;
        for (const engine::TextLabel* label : engine::Scenes::FindAll<engine::TextLabel>()) {
            if (label->Text() != name) continue;
            ++seen;
            const engine::Rect room = engine::RectTransform::Of(label->sceneObject())->GetRect();
            for (const auto& vertex : label->Mesh().Vertices())
                ASSERT_NEAR(vertex.position.x, room.Center().x, room.width / 2 + 16) << picture;
        }
        EXPECT_GE(seen, 2) << picture;
    };
    RunUntil([] {
        const auto* const panel = engine::Scenes::FindFirst<HUDIntroPlayerName>();
        return panel && panel->sceneObject().GetComponentBelow<GuildEmblemDisplay>();
    });
    RunFor(0.5f);
    expectFits("long_name_intro");
    RunPastIntro();
    expectFits("long_name");
    Match().GetMatchController()->EndMatch(true, "3");
    RunUntil([] { return engine::Scenes::FindObject("Continue") && engine::Scenes::FindObject("Versus"); });
    expectFits("long_name_results");
}

TEST_F(BattleHUD, FlippedTwiceItIsAsBeforeAndItsCardsNeverReadBackwards) {
    BeginQuiet();
    const auto nameX = [] {
        return PixelOf(Named("LocalScore").GetComponentBelow<engine::TextLabel>()->sceneObject()).x;
    };
    const float before = nameX();
    for (const bool flipped : {true, false}) {
        HUD::Instance()->ToggleFlipped();
        RunFor(0.2f);
        if (flipped) LeavePicture("flipped");
        EXPECT_NEAR(nameX(), flipped ? static_cast<float>(TestScreen().width) - before : before, 1);
        EXPECT_GT(CardAt(0).transform().LossyScale().x, 0);
        for (const engine::TextLabel* label : engine::Scenes::FindAll<engine::TextLabel>())
            EXPECT_GE(label->transform().LossyScale().x, 0) << label->Name() << " " << label->Text();
    }
}

TEST_F(BattleHUD, AroundOneTableBothDevicesGiveASideTheSameColor) {
    BeginQuiet(Footmen(), [](MatchConfiguration& match) { match.m_isBluetoothArMatch = true; });
    ASSERT_TRUE(IsMirroredDevice()) << "nobody hosts here";
    const auto slotOf = [](const char* side) {
        return Named(side).FindChild("Slot0")->GetComponent<engine::Image>()->GetSprite()->Name();
    };
    EXPECT_EQ(slotOf("LocalScore"), "slot_Ember");
    EXPECT_EQ(slotOf("RemoteScore"), "slot_Sky");
    engine::Scenes::Load("GameResults", engine::LoadSceneMode::Additive);
    RunUntil([] { return engine::Scenes::FindObject("Results") != nullptr; });
    RunFor(0.1f);
    const engine::Color theirs = SidePlayer(false)->GetTeamColors()->m_textColor;
    const engine::SceneObject& word = *Named("Results").FindChild("Canvas/Panel/RemoteWinner/Title/Word");
    EXPECT_EQ(word.GetComponent<engine::TextLabel>()->GetColor(), theirs);
    EXPECT_GT(theirs.b, theirs.r);
}

TEST_F(BattleHUD, DigitsReplaceEachOtherAndATextIsNeverCutShort) {
    BeginQuiet();
    HUDGameMode& mode = *HUD::Instance()->GameModeHUD();
    for (const int seconds : {30, 10, 3}) {
        mode.OnTimeRemainingThresholdReached(seconds);
        RunFor(0.3f);
        EXPECT_EQ(Announced().Showing(), std::to_string(seconds));
        LeavePicture("count_" + std::to_string(seconds));
    }
    RunFor(1);
    EXPECT_EQ(Announced().Showing(), "");
    HUD::Instance()->ShowMessage("STR_YOU_CONTROL_RIFTDOOR");
    RunFor(0.3f);
    EXPECT_EQ(Announced().Showing(), QM::Text::Get("STR_YOU_CONTROL_RIFTDOOR"));
    RunUntil([] { return Announced().Showing().empty(); });

    mode.OnExtraTimeReached();
    mode.OnTimeRemainingThresholdReached(9);
    Messaging::Dispatch(Messages::OnExtraPowerGranted);
    RunFor(0.8f);
    LeavePicture("overtime");
    RunFor(1.2f);
    EXPECT_EQ(Announced().Showing(), QM::Text::Get("STR_SUDDEN_DEATH"));
    RunFor(1);
    EXPECT_EQ(Announced().Showing(), "9");
}

TEST_F(BattleHUD, ANumberIsOverItsUnitFromTheFirstFrame) {
    BeginQuiet();
    LockstepEntity& general = *Match().GetLocalPlayer()->GetGeneralUnit();
    Hurt(general, 0.9f);
    EXPECT_NEAR(PixelOf(The<HUDCombatText>().sceneObject()).x,
                BattleCamera()->WorldToScreen(general.transform().Position()).x, TestScreen().width / 20.0);
}

TEST_F(BattleHUD, AReusedBarShowsNothingOfItsLastUnit) {
    BeginQuiet();
    std::set<const HUDHealthBar*> used;
    bool reused = false;
    while (!reused) {
        LockstepEntity& unit = Spawn("uFootman", true, 9, -12);
        HUDHealthBar& bar = *engine::Ref<HUDHealthBar>(Bars().HealthBarOf(&unit));
        reused = !used.insert(&bar).second;
        EXPECT_FALSE(bar.ColorOverridden());
        EXPECT_EQ(bar.CurrentScenario(), HUDBarBase::Scenarios::Spawn);
        RunFor(4);
        EXPECT_EQ(bar.CurrentVisibilityState(), HUDBarBase::FadeState::Hidden) << "until it is hurt";
        Hurt(unit, 0.5f);
        RunFor(0.5f);
        EXPECT_EQ(bar.CurrentVisibilityState(), HUDBarBase::FadeState::Active);
        EXPECT_TRUE(Bars().IsBarActive(unit, bar.BarType()));
        bar.SetBarTintOverride({}, {});
        bar.ForceShowBar();
        LockstepAttackable::Of(unit)->Kill();
        RunFor(2);
    }
    EXPECT_EQ(Bars().Bars().size(), 4u) << "generals and towers";
}

TEST_F(BattleHUD, ALevelBarStaysBehindWhenItsUnitGoesAndAFlashFades) {
    BeginQuiet();
    LockstepEntity& unit = Spawn("uFootman", true, 9, -12);
    const engine::Ref<HUDBarBase> level = Bars().ShowBar(unit, HUDBarType::LevelQualityBar);
    RunFor(0.3f);
    const engine::Vec3 place = level->GetTrackedWorldPosition();
    unit.Destroy();
    RunFrame();
    for (int i = 0; i < 8; ++i) Spawn("uFootman", true, 9, -2 - i);  // one of them is the same object
    RunFrame();
    EXPECT_LT(Length(level->GetTrackedWorldPosition() - place), 0.5f);

    HUDHealthBar& bar = *Bars().HealthBarOf(Match().GetLocalPlayer()->GetGeneralUnit());
    const auto& flash =
        *bar.sceneObject().FindChild("Bar/FirstGround/FirstRoom/FirstFill/FirstFlash")->GetComponent<engine::Image>();
    Hurt(*Match().GetLocalPlayer()->GetGeneralUnit(), 0.9f);
    RunFrame();
    EXPECT_FALSE(flash.Enabled()) << "no hit starts it";
    bar.StartWhiteFlash();
    RunFrame();
    EXPECT_TRUE(flash.Enabled());
    RunFor(0.15f);
    EXPECT_FALSE(flash.Enabled());
}

TEST_F(BattleHUD, ArgentorsHammersShowHisLevelForAMoment) {
    BeginQuiet(
        DeckData("generalLordArgentor", {"uFootman", "uArcher", "uLancer", "uDrake"}),
        [](MatchConfiguration& config) { config.m_localGeneralAbilityCooldownOverride = Fixed::CreateFromInt(10); });
    const auto fakeBar = []() -> HUDBarBase* {
        for (const engine::Ref<HUDBarBase>& bar : Bars().Bars()) {
            if (bar->BarType() == HUDBarType::LevelQualityBar && bar->TrackedEntities().empty()) return bar.Get();
        }
        return nullptr;
    };
    HUDGeneralAbilityButton& button = The<HUDGeneralAbilityButton>();
    for (const char* use : {"fake_bar_first", "fake_bar_again"}) {  // with the cinematic, and without
        RunUntil([&] { return button.IsReady(); });
        ASSERT_EQ(fakeBar(), nullptr) << use;
        Tap(button.sceneObject());
        int framesSeen = 0;
        for (int frame = 0; frame < 7 * LockstepManager::c_fps; ++frame) {
            RunFrame();
            const HUDBarBase* const bar = fakeBar();
            if (!bar || !bar->sceneObject().IsActiveInHierarchy() ||
                bar->CurrentVisibilityState() != HUDBarBase::FadeState::Active)
                continue;
            if (++framesSeen == 10) LeavePicture(use);
        }
        EXPECT_GE(framesSeen, 10) << use;
        EXPECT_EQ(fakeBar(), nullptr) << use;
    }
}

TEST_F(BattleHUD, AGroupFindsItsBarAndKeepsASharedOneWhileItLasts) {
    BeginQuiet(DeckData("generalBrugnarr", {"hCrusher", "uFootman", "uArcher", "uDrake"}));
    LockstepEntity& first = Spawn("uGrunt", true, 9, -12);
    LockstepEntity& second = Spawn("uGrunt", true, 8, -12);
    LockstepEntity& stranger = Spawn("uGrunt", true, 7, -12);
    LockstepEntity& hero = Spawn("hCrusher", true, 6, -12);
    for (LockstepEntity* member : {&first, &second, &hero}) member->SetGroupIdx(70);
    stranger.SetGroupIdx(71);
    ASSERT_NE(Bars().HealthBarOf(&first), nullptr);
    EXPECT_EQ(Bars().FindExistingBarForEntity(second), Bars().HealthBarOf(&first));
    EXPECT_EQ(Bars().FindExistingBarForEntity(stranger), Bars().HealthBarOf(&stranger));
    EXPECT_EQ(Bars().FindExistingBarForEntity(hero), nullptr) << "no minion";

    constexpr HUDBarType shared = HUDBarType::HealthBar_Basic_Long;
    const std::size_t before = Bars().Bars().size();
    for (LockstepEntity* partner : {&second, &second, &stranger}) {
        Bars().RefreshBarAggregation({{{first, *partner}, shared}});
        EXPECT_EQ(Bars().Bars().size(), before + 1);
        EXPECT_EQ(Bars().IsBarActive(second, shared), partner == &second);
        EXPECT_EQ(Bars().IsBarActive(stranger, shared), partner == &stranger);
    }
    Bars().RefreshBarAggregation({});
    EXPECT_EQ(Bars().Bars().size(), before);

    HUDBarBase& bar = *Bars().HealthBarOf(&first);
    const float between =
        (bar.GetTrackedWorldPosition().x + Bars().HealthBarOf(&stranger)->GetTrackedWorldPosition().x) / 2;
    for (int time = 0; time < 2; ++time) bar.RegisterSpawnedEntity(stranger);
    EXPECT_EQ(bar.TrackedEntities().size(), 2u);
    EXPECT_NEAR(bar.GetTrackedWorldPosition().x, between, 0.01f);
}

TEST_F(BattleHUD, CatchingUpIsCoveredOnlyAfterAPause) {
    BeginQuiet();
    const engine::SceneObject& cover = *Named("Resume").FindChild("Black");
    for (const bool paused : {false, true}) {
        if (paused) {
            engine::ObjectLife::NotifyPaused(true);
            engine::ObjectLife::NotifyPaused(false);
        }
        LockstepManager::Instance()->SetFastForwardDuration(20);
        RunFrame();
        RunFrame();
        ASSERT_TRUE(LockstepManager::Instance()->IsFastForwarding());
        EXPECT_EQ(cover.IsActiveInHierarchy(), paused);
        if (paused) LeavePicture("resuming");
        RunUntil([] { return !LockstepManager::Instance()->IsFastForwarding(); });
        RunFor(0.4f);
        EXPECT_FALSE(cover.IsActiveInHierarchy());
    }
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

TEST_F(BattleHUD, AWoundSendsAPointFlyingAndALateOneTakesNoneAway) {
    BeginQuiet();
    auto& own = *Named("LocalScore").GetComponent<HUDVictoryPoints>();
    Hurt(*Match().GetRemotePlayer()->GetGeneralUnit(), 0.4f);
    RunFor(0.7f);
    EXPECT_EQ(own.ShownPoints(), 0);
    LeavePicture("point");
    RunFor(1.2f);
    EXPECT_EQ(own.ShownPoints(), 1);
    own.UpdateVictoryPointCount(0);
    EXPECT_EQ(own.ShownPoints(), 1);
}

TEST_F(BattleHUD, APointFromAUnitWithoutABarBeginsWhereThatStands) {
    BeginQuiet();
    UnitBase& unit = *Spawn("uFootman", true, -2, -8).AsUnit();
    RunFor(1);
    HUDHealthBar* const bar = Bars().HealthBarOf(&unit);
    ASSERT_TRUE(bar && bar->CrownTransform());
    const engine::Vec3 above = MatchView::Get().CrownPositionOf(unit);
    Bars().ReleaseBar(*bar);
    const engine::Vec3 place = MatchView::Get().CrownPositionOf(unit);
    const auto corners =
        Named("Overlay").GetComponentAbove<engine::Canvas>()->GetComponent<engine::RectTransform>()->WorldCorners();
    const float height = corners[2].y - corners[0].y;
    EXPECT_NEAR(place.x, above.x, height * 0.03f);
    EXPECT_LT(place.y, above.y);
    EXPECT_NEAR(place.y, above.y, height * 0.15f);
}

TEST_F(BattleHUD, WhoIsLeftAloneIsTold) {
    BeginQuiet();
    const std::string name = "<size=999>██";
    Match().GetRemotePlayer()->InitMetaData(name, "Comet Chasers", "", 1200, 1, 1);
    Match().GetMatchController()->EndByServer(Match().GetLocalPlayer());
    MatchView::Get().OnOpponentLeft(*Match().GetRemotePlayer());
    RunFor(1);
    EXPECT_THAT(Announced().Showing(), testing::HasSubstr(engine::EscapeMarkup(name))) << "as he wrote it";
    LeavePicture("left_alone");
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

TEST_F(BattleHUD, TwoQuickEmotesCloseThePickerForAWhile) {
    BeginQuiet(Footmen(), [](MatchConfiguration& config) { config.m_type = MatchConfiguration::MatchType::Ranked; });
    EXPECT_EQ(Named("Toggle").Layer(), engine::LayerByName("UI"));
    for (const int entry : {0, 7}) {
        Tap(Named("Toggle"));
        RunFor(0.4f);
        ASSERT_EQ(HUD::Instance()->State(), HUDState::EmotePick);
        LeavePicture("emotes");
        Tap(Named("Entries").Child(entry));
        HUD::Instance()->ShowEmote(SidePlayer(false)->Emotes().at(9 - entry), *SidePlayer(false));
        RunFor(0.6f);
        EXPECT_EQ(Named("BubbleLocal").GetComponent<HUDEmoteActive>()->EmoteId(),
                  SidePlayer(true)->Emotes().at(entry).emoteId);
    }
    PlayerDeck::CardSlot& card = *SidePlayer(true)->Deck()->Hand().front();
    ASSERT_TRUE(card.CanPlayCard());
    card.Select(true);
    Tap(Named("Toggle"));
    EXPECT_EQ(HUD::Instance()->State(), HUDState::InGame);
    EXPECT_FALSE(card.ActionPending()) << "it would stand behind the button";
    RunFor(10);
    EXPECT_EQ(engine::Scenes::FindFirst<HUDEmoteActive>(), nullptr);
    Tap(Named("Toggle"));
    EXPECT_EQ(HUD::Instance()->State(), HUDState::EmotePick);

    HUD::Instance()->ShowEmote({"unheardOf", EmoteType::Icon}, *SidePlayer(false));
    RunFor(0.6f);
    EXPECT_TRUE(The<HUDEmoteActive>().ArtIsReadyForDisplay()) << "it is shown without its icon";
    std::erase_if(errors, [](const std::string& error) { return error.find("unheardOf") != std::string::npos; });
}

// Of all that is drawn of it: its least and its greatest corner. The same point twice for nothing.
std::pair<engine::Vec3, engine::Vec3> DrawnBox(const engine::SceneObject& object) {
    std::optional<std::pair<engine::Vec3, engine::Vec3>> box;
    for (const engine::Graphic* graphic : object.GetComponentsBelow<engine::Graphic>()) {
        if (!graphic->Enabled() || engine::CanvasGroup::Over(graphic->sceneObject()).alpha == 0) continue;
        for (const engine::Vec3 corner : engine::RectTransform::Of(graphic->sceneObject())->WorldCorners()) {
            if (!box) box.emplace(corner, corner);
            auto& [least, greatest] = *box;
            least = {std::min(least.x, corner.x), std::min(least.y, corner.y), 0};
            greatest = {std::max(greatest.x, corner.x), std::max(greatest.y, corner.y), 0};
        }
    }
    return box.value_or(std::pair<engine::Vec3, engine::Vec3>());
}

bool Meet(const engine::SceneObject& one, const engine::SceneObject& other) {
    const auto [a, aEnd] = DrawnBox(one);
    const auto [b, bEnd] = DrawnBox(other);
    return a.x < bEnd.x && b.x < aEnd.x && a.y < bEnd.y && b.y < aEnd.y;
}

TEST_F(BattleHUD, AllNoticesAtOnceCoverNeitherEachOtherNorTheHand) {
    BeginQuiet({"generalVesperine", {"uFootman"}}, [](MatchConfiguration& config) {
        config.m_type = MatchConfiguration::MatchType::Ranked;
        config.m_botInitData.botDeck = {"generalDuskAugur", {"uFootman"}};
    });
    const auto announce = [](HUDMessageAnimation animation) {
        Announced().QueueMessage(QM::Text::Get("STR_ENEMY_CONTROLS_RIFTDOOR"), HUDInfoMessageStyle::Negative, animation,
                                 0, "", false);
    };
    const std::function<void()> messages[] = {
        [&] { announce(HUDMessageAnimation::Tweener); },
        [&] { announce(HUDMessageAnimation::SuddenDeath); },
        [&] { announce(HUDMessageAnimation::MatchOver); },
        [] { Announced().QueueMessage(60, HUDMessageAnimation::SlowCountdown, 0, "", false); },
        [] { Announced().QueueMessage(10, HUDMessageAnimation::FastCountdown, 0, "", false); },
    };
    int kind = 0;
    for (const std::function<void()>& announceOne : messages) {
        // A square screen has more room above the field; and a face is higher than words.
        engine::Device::Current().screenWidth = kind % 2 == 0 ? 1280 : 960;
        for (const bool own : {true, false}) {
            HUD::Instance()->ShowEmote(SidePlayer(own)->Emotes().at(kind % 2 == 0 ? 0 : 7), *SidePlayer(own));
            The<HUDAbilityWarnings>().Trigger(*SidePlayer(own));
        }
        announceOne();
        Messaging::Dispatch(Messages::OnExtraPowerGranted);
        std::set<std::string> seen;
        for (int frame = 0; frame < 80; ++frame) {
            RunFrame();
            std::vector<const engine::SceneObject*> notices;
            for (const char* name :
                 {"LocalWarning", "RemoteWarning", "Motion", "Banner", "BubbleLocal", "BubbleRemote", "Panel"}) {
                const engine::SceneObject* const notice = engine::Scenes::FindObject(name);
                if (notice && notice->IsActiveInHierarchy()) notices.push_back(notice);
            }
            for (auto one = notices.begin(); one != notices.end(); ++one) {
                seen.insert((*one)->Name());
                for (auto other = one + 1; other != notices.end(); ++other) {
                    ASSERT_FALSE(Meet(**one, **other))
                        << (*one)->Name() << " and " << (*other)->Name() << ", frame " << frame << " of " << kind;
                }
            }
            if (frame == 18) LeavePicture("notices_" + std::to_string(kind));
        }
        EXPECT_EQ(seen.size(), 7u);
        ++kind;
        RunFor(10);
    }
}

TEST_F(BattleHUD, MarkersAndVerdictsFindTheirPlaces) {
    BeginQuiet();
    engine::RectTransform& layer = *engine::RectTransform::Of(Named("Numbers"));
    const auto newPiece = [&]() -> engine::SceneObject& {
        return engine::SceneObject::New("Piece", &layer.sceneObject())
            .AddComponent<engine::RectTransform>()
            .sceneObject();
    };
    LockstepEntity& general = *Match().GetLocalPlayer()->GetGeneralUnit();

    auto& verdict = newPiece().AddComponent<HUDDebugTargettingInfo>();
    verdict.Init({.entity = general, .score = 2, .distanceRatio = 0.5f, .subTypeMultiplier = 3}, layer, {});
    const engine::Ref<HUDResource> marker = newPiece().AddComponent<HUDResource>();
    marker->Init(general.transform().Position(), {500, 0}, layer);
    RunFor(0.9f);
    EXPECT_EQ(verdict.GetComponent<engine::TextLabel>()->Text(), "S = 2.0\nDR = 0.5 ST: x3.0");
    EXPECT_LT(verdict.cachedRectTrans()->AnchoredPosition().x, -400);
    EXPECT_GT(marker->cachedRectTrans()->AnchoredPosition().x, 300);
    RunFor(0.2f);
    EXPECT_FALSE(marker->sceneObject().IsActive());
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

TEST_F(BattleHUD, TheSparePiecesShowWhatTheyAreGiven) {
    BeginQuiet();
    const auto make = [](const char* path) -> engine::SceneObject& {
        return engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)), &Named("Overlay"));
    };
    const auto textOf = [](engine::SceneObject& piece, const char* path) {
        return piece.FindChild(path)->GetComponent<engine::TextLabel>()->Text();
    };
    const auto fillOf = [](engine::SceneObject& piece, const char* path) {
        return piece.FindChild(path)->GetComponent<engine::Image>()->FillAmount();
    };
    Player& player = *Match().GetLocalPlayer();
    engine::SceneObject& panel = make("hud/spare/player");
    panel.GetComponent<HUDPlayer>()->Init(&player);
    Hurt(*player.GetGeneralUnit(), 0.4f);
    RunFor(3);
    EXPECT_NEAR(fillOf(panel, "Gauge/Health"), 0.4f, 0.01f);
    EXPECT_NEAR(fillOf(panel, "Gauge/Lost"), 0.4f, 0.01f);

    engine::SceneObject& wounds = make("hud/spare/wounds");
    wounds.GetComponent<HUDGeneralWounds>()->Init(player);
    wounds.GetComponent<HUDGeneralWounds>()->SetHealth(0.375f);
    wounds.GetComponent<HUDGeneralWounds>()->TriggerWoundAnim(1);
    EXPECT_EQ(textOf(wounds, "Left"), "1");
    EXPECT_FLOAT_EQ(fillOf(wounds, "Block1/Fill1"), 0.5f);

    engine::SceneObject& burn = make("hud/spare/burn");
    for (int time = 0; time < 2; ++time) {
        burn.GetComponent<HUDBurnCard>()->Show(nullptr);
        RunFor(0.1f);
        EXPECT_GT(burn.Child(0).transform().LocalScale().x, 0.5f);
        RunFor(1);
        EXPECT_LT(burn.Child(0).transform().LocalScale().x, 0.1f);
    }

    engine::SceneObject& rank = make("hud/spare/rank_points");
    EXPECT_TRUE(rank.GetComponent<GameResultsRankPointsReward>()->Show(MatchResult(MatchResult::Outcome::Tie)));
    EXPECT_EQ(textOf(rank, "Change"), "+0");

    auto& chest = *make("hud/results/rewards").GetComponentBelow<GameResultsGachaReward>();
    MatchWinGachaBox box;
    for (const char* look : {"unknown", "MatchWinBronze"}) {
        box.visualDisplayId = look;
        chest.Show(&box);
        EXPECT_EQ(chest.CometIcon() != nullptr, box.visualDisplayId == "MatchWinBronze");
    }
}

TEST_F(BattleHUD, AReplayShowsBothHandsPausesAndRunsFaster) {
    BeginReplay();
    RunFor(25);
    LeavePicture("replay");
    EXPECT_EQ(FirstLabelOfNobody(), "");
    EXPECT_EQ(engine::Scenes::FindAll<HUDActionButton>().size(), 2u * PlayerDeck::c_numCardSlots);
    for (const auto& [button, speed] : {std::pair("Pause", 0), {"Play", 1}, {"Faster", 2}, {"Faster", 4}}) {
        Tap(Named(button));
        const int before = LockstepManager::Instance()->CurrentFrame();
        RunFor(1);
        EXPECT_NEAR(LockstepManager::Instance()->CurrentFrame() - before, speed * LockstepManager::c_fps, 3) << button;
    }
    HUD::Instance()->GameModeHUD()->OnCycleReplaySpeeds();
    EXPECT_EQ(Match().ReplaySpeed(), 1);
    RunUntil([&] { return IsOver(); });
}

TEST_F(BattleHUD, AReplayTellsWhoHadLeft) {
    BeginReplay(1000, 2);
    RunUntil([] { return Match().IsInGameFinishedState(); });
    EXPECT_EQ(LockstepManager::Instance()->CurrentFrame(), 1000);
    RunFor(1);
    EXPECT_THAT(Announced().Showing(), testing::HasSubstr(Match().GetLocalPlayer()->DisplayName()));
    LeavePicture("replay_left");
}

TEST_F(BattleHUD, AReplayShowsOnBothSidesWhoIsFrozenAndWhoseCardTheGateGives) {
    BeginReplay();
    RunPastIntro();
    const auto haloOf = [](const std::string& side) {
        return Named(side + "Ability").FindChild("Halo")->transform().LocalScale().x;
    };
    const auto flies = [](const std::string& side) {
        return Named(side + "BonusCard").GetComponent<HUDBonusCardSequence>()->IsPlaying();
    };
    const auto freeze = [&](bool frozen, bool own) {
        HUD::Instance()->OnGeneralFrozenStateChange(frozen, own);
        RunFor(0.4f);
    };
    const GeneralUnit& general = *SidePlayer(true)->GetGeneralUnit();
    const LockstepResourceBar& power = *SidePlayer(true)->Deck()->ResourceBar();
    RunUntil([&] { return power.Available() >= general.AbilityCost() && !general.AbilityIsCharged(); });
    freeze(false, true);
    EXPECT_NEAR(haloOf("Local"), 0, 0.01f) << "it still charges";
    for (const bool own : {true, false}) {
        const std::string side = own ? "Local" : "Remote";
        const std::string other = own ? "Remote" : "Local";
        PlayerDeck& deck = *SidePlayer(own)->Deck();
        RunUntil([&] { return haloOf(side) > 0.99f; });
        freeze(true, own);
        EXPECT_NEAR(haloOf(side), 0, 0.01f) << side;

        HUD::Instance()->GameModeHUD()->PlayBonusCardSequence(deck, "uLancer");
        EXPECT_FALSE(flies(side)) << "before its counter says so";
        Messaging::Dispatch("OnTL_Riftdoor_BeginCardAnim_" + side);
        EXPECT_TRUE(flies(side));
        EXPECT_FALSE(flies(other));
        RunFor(0.2f);
    }
}

// A device that can film and photograph its screen.
struct FilmingDevice : IScreenRecording, ScreenImageCapture {
    bool IsApiAvailable() const override { return true; }
    bool IsRecording() const override { return records; }
    bool IsRecordingAvailable() const override { return hasFilm; }
    void StartRecording() override { records = true; }
    void StopRecording() override { hasFilm = std::exchange(records, false); }
    void PreviewRecording() override { ++shows; }
    void DiscardRecording() override { hasFilm = false; }
    bool IsMicrophoneEnabled() const override { return listens; }
    void EnableMicrophone(bool value) override { listens = value; }
    void OnCaptureScreenPressed() override { ++photos; }

    bool records = false;
    bool hasFilm = false;
    bool listens = false;
    int photos = 0;
    int shows = 0;
};

TEST_F(BattleHUD, TheHiddenButtonsFilmAReplayOnceTheDrawerIsOutOfThePicture) {
    BeginReplay();
    RunPastIntro();
    FilmingDevice device;
    ScreenRecording::SetInterface(&device);
    ScreenImageCapture::Set(&device);
    for (const engine::Ref<engine::SceneObject>& button : Named("Drawer").Children()) button->SetActive(true);
    const auto press = [&](const char* name) {
        The<HUDToolbar>().SetFoldedState(true, true);
        RunFor(0.2f);
        Tap(Named(name));
    };
    for (const char* button : {"Display", "Photo", "Microphone"}) press(button);
    LeavePicture("toolbar_whole");
    EXPECT_FALSE(engine::Scenes::FindFirst<HUDArButton>()) << "this device has none";
    EXPECT_FALSE(engine::Scenes::FindFirst<HUDEnvButton>());
    EXPECT_EQ(device.photos, 1);
    EXPECT_TRUE(device.listens);

    press("Record");
    RunFor(The<HUDToolbar>().FoldDuration());
    EXPECT_FALSE(device.records);
    RunFor(0.3f);
    EXPECT_TRUE(device.records);
    press("Photo");
    EXPECT_EQ(device.photos, 1) << "not while it films";
    press("Record");
    EXPECT_FALSE(device.records);
    RunFor(3.1f);  // the film is being finished
    EXPECT_EQ(Match().ReplaySpeed(), 0);
    EXPECT_EQ(device.shows, 1);

    press("Display");  // it was hidden for the film
    RunFor(0.5f);
    Tap(Named("Preview"));
    EXPECT_EQ(device.shows, 2);
    Tap(Named("Discard"));
    RunFor(0.2f);
    EXPECT_FALSE(device.hasFilm);
    EXPECT_FALSE(engine::Scenes::FindObject("Film"));
    ScreenRecording::SetInterface(nullptr);
    ScreenImageCapture::Set(nullptr);
}

struct BroadcastingDevice : IScreenBroadcasting {
    bool IsApiAvailable() const override { return true; }
    bool IsBroadcasting() const override { return broadcasts; }
    bool IsMicrophoneEnabled() const override { return listens; }
    void StartBroadcasting() override { broadcasts = true; }
    void StopBroadcasting() override { broadcasts = false; }
    void EnableMicrophone(bool value) override { listens = value; }

    bool broadcasts = false;
    bool listens = false;
};

TEST_F(BattleHUD, WhatContentShowsOfAFilmAndABroadcastTakesItsOrders) {
    FilmingDevice camera;
    BroadcastingDevice sender;
    ScreenRecording::SetInterface(&camera);
    ScreenBroadcasting::SetInterface(&sender);
    BeginQuiet();
    auto& film = The<ScreenRecordingUIControls>();
    const std::pair<void (ScreenRecordingUIControls::*)(), bool> presses[] = {
        {&ScreenRecordingUIControls::OnStartRecordingPressed, true},
        {&ScreenRecordingUIControls::OnToggleRecordingPressed, false},
        {&ScreenRecordingUIControls::OnToggleRecordingPressed, true},
        {&ScreenRecordingUIControls::OnStopRecordingPressed, false}};
    for (const auto& [press, records] : presses) {
        (film.*press)();
        EXPECT_EQ(camera.records, records);
    }
    film.OnEnableMicPressed(true);
    EXPECT_TRUE(camera.listens);
    film.OnToggleMicPressed();
    EXPECT_FALSE(camera.listens);
    RunFor(3.1f);  // the film is being finished
    EXPECT_EQ(camera.shows, 1);

    auto& broadcast = The<ScreenBroadcastingUIControls>();
    bool wasHeard = false;
    ScreenBroadcasting::Instance()->OnScreenBroadcastingMicEnabled.Add([&](bool enabled) { wasHeard = enabled; });
    broadcast.OnEnableMicPressed(true);
    EXPECT_TRUE(sender.listens && wasHeard);
    broadcast.OnStartBroadcastingPressed();
    RunFor(0.2f);
    Tap(Named("Broadcasts"));
    EXPECT_FALSE(sender.broadcasts);
    RunFor(0.2f);
    EXPECT_FALSE(engine::Scenes::FindObject("Broadcasts"));

    broadcast.OnStartBroadcastingPressed();
    RunFor(0.2f);
    EXPECT_TRUE(sender.broadcasts);
    Match().GetMatchController()->EndMatch(true, "3");
    RunUntil([] { return Match().IsInGameFinishedState(); });
    RunFor(0.2f);
    EXPECT_FALSE(sender.broadcasts) << "the results are the player's own";
    ScreenRecording::SetInterface(nullptr);
    ScreenBroadcasting::SetInterface(nullptr);
}

}  // namespace

#include <gmock/gmock.h>

#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/objects/scene.h"
#include "game/appflow/offline/offline_match.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hand/bonus_card_sequence.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud/player_panel.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/notices/intro.h"
#include "game/battleview/results/rewards.h"
#include "game/battleview/score/capture_counter.h"
#include "game/battleview/score/victory_points.h"
#include "game/battleview/toolbar/toolbar.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/text.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/match_controller.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/player/model/player_messages.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity.h"
#include "game/sim/entities/resource_bar.h"
#include "game/sim/replay/replay.h"
#include "game/units/kinds/general_unit.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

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

}  // namespace

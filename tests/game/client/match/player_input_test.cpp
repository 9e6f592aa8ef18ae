#include "game/match/players/player_input_handler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/engine.h"
#include "engine/time/loop.h"
#include "game/client/game_types.h"
#include "game/match/flow/game_manager.h"
#include "game/match/offline/offline_application.h"
#include "game/match/placement/aiming_meshes.h"
#include "game/match/placement/area_indicator.h"
#include "game/match/placement/hud.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/general_unit.h"
#include "tests/game/client/match/local_match.h"

using engine::TouchPhase;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;
using Result = PlacementResult;
using InputState = PlayerInputHandler::State;

namespace {

// A person at a screen of 1000 x 1000 pixels, seen from above: 10 pixels are one unit, the arena's middle lies at
// (500, 500). The card's button is at the bottom.
class PlayerInputTest : public testing::Test,
                        public BattleCameras,
                        public PlacementView,
                        public BattleSound,
                        public LocalProfile {
protected:
    static constexpr Vec2 c_card{500, 20};
    static constexpr Vec2 c_ownGround{600, 300};

    ~PlayerInputTest() override {
        m_application.reset();
        engine::ResetProcess();
    }

    // Everybody has only this card, and it costs nothing.
    void PlayWith(const std::string& unitId) {
        RegisterGameTypes();
        engine::Content::Open();
        BattleCameras::Set(this);
        PlacementView::Set(this);
        BattleSound::Set(this);
        LocalProfile::Set(this);
        m_deck = DeckData("generalBrugnarr", {unitId});
        m_application.emplace();

        LocalMatch::Prepare(m_deck);
        m_application->StartMatch();
        BuildScreen();
        for (int frame = 0; frame < 1000 && !Match().IsInGameplayState(); ++frame) RunFrame();
        ASSERT_TRUE(Match().IsInGameplayState());
        Deck().ResourceBar()->SetNoResourceCost(true);
    }

    void BuildScreen() {
        engine::Device::Current().screenWidth = engine::Device::Current().screenHeight = 1000;
        engine::InputSource::SetTouchSupported(true);
        engine::SceneObject& eye = engine::SceneObject::New("eye");
        eye.transform().SetPosition({0, 50, 0});
        eye.transform().SetRotation(engine::Quat::Euler({90, 0, 0}));
        m_camera = &eye.AddComponent<engine::Camera>();
        m_camera->orthographic = true;
        m_camera->orthographicSize = 50;
        LocalMatch::ShowFirstCard();
    }

    void RunFrame() {
        m_application->Poll();
        engine::Loop::RunFrame(LockstepManager::c_frameTime + 1e-6);
    }
    void RunFrames(int count) {
        for (int i = 0; i < count; ++i) RunFrame();
    }
    void Finger(TouchPhase phase, Vec2 pixel) {
        engine::InputSource::Finger({.phase = phase, .position = pixel});
        RunFrame();
    }
    // Down at the first place, up at the last one.
    void Drag(const std::vector<Vec2>& way) {
        Finger(TouchPhase::Began, way.front());
        for (const Vec2 pixel : way) Finger(TouchPhase::Moved, pixel);
        Finger(TouchPhase::Ended, way.back());
    }

    // In seconds, until the object is no longer active.
    float TimeSeen(const engine::SceneObject& shown) {
        int frames = 0;
        for (; shown.IsActiveInHierarchy() && frames < 1000; ++frames) RunFrame();
        return static_cast<float>(frames) * LockstepManager::c_frameTime;
    }

    static GameManager& Match() { return *GameManager::Instance(); }
    static PlayerInputHandler& Input() { return *Match().GetPlayerInputHandler(); }
    static PlayerDeck& Deck() { return *Match().GetLocalPlayer()->Deck(); }
    static PlayerDeck::CardSlot& Card() { return *Deck().Hand().front(); }

    // --- What is around the match
    engine::Camera* GetMainCamera() const override { return m_camera; }
    bool IsCinematicCameraActive() const override { return cinematicRuns; }
    void SetZoomParams(bool, bool constrainToTerritory, float) override { staysInTerritory = constrainToTerritory; }
    void SetZoomedCamera(bool enable, Vec3) override { isZoomed = enable; }
    void PlayGeneralAbility(GeneralUnit&) override { cinematicRuns = true; }
    void PlayCardPlacementResultAudio(Result result) override { results.push_back(result); }
    const DeckData* EquippedDeck() const override { return &m_deck; }

    std::vector<Result> results;
    bool cinematicRuns = false;
    bool staysInTerritory = false;
    bool isZoomed = false;

private:
    DeckData m_deck;
    std::optional<OfflineApplication> m_application;
    engine::Camera* m_camera = nullptr;
};

}  // namespace

TEST_F(PlayerInputTest, EveryGestureEndsAsThePlayerMeansIt) {
    PlayWith("uFootman");
    struct Gesture {
        const char* name;
        std::vector<std::vector<Vec2>> drags;
        std::vector<Result> results;
        bool staysSelected;
        bool isPlayed;
    };
    const Gesture gestures[] = {
        {"onto the field", {{c_card, c_ownGround}}, {Result::Success}, false, true},
        {"out and back", {{c_card, c_ownGround, c_card}}, {Result::Cancelled}, false, false},
        {"a tap", {{c_card}}, {}, true, false},
        {"two taps", {{c_card}, {c_card}}, {}, false, false},
        {"a tap on the card, another on the field", {{c_card}, {c_ownGround}}, {Result::Success}, false, true},
    };
    for (const Gesture& gesture : gestures) {
        SCOPED_TRACE(gesture.name);
        results.clear();
        for (const std::vector<Vec2>& way : gesture.drags) Drag(way);
        EXPECT_EQ(results, gesture.results);
        EXPECT_EQ(Card().IsSelected(), gesture.staysSelected);
        EXPECT_EQ(Card().ActionPending(), gesture.isPlayed);
        EXPECT_TRUE(Input().IsIdle());
        RunFrames(12);  // the command has run
        Deck().DeselectAll();
    }
}

TEST_F(PlayerInputTest, AQuickClickOnlySelectsACardHoweverSoonTheMouseIsElsewhere) {
    PlayWith("uFootman");
    engine::InputSource::MoveMouse(c_card);
    engine::InputSource::Press(engine::MouseButton::Left);
    engine::InputSource::Release(engine::MouseButton::Left);
    engine::InputSource::MoveMouse(c_ownGround);
    RunFrames(2);
    EXPECT_TRUE(Card().IsSelected());
    EXPECT_FALSE(Card().ActionPending());
}

TEST_F(PlayerInputTest, ACardIsLetGoThoughAnotherFingerStays) {
    PlayWith("uFootman");
    Finger(TouchPhase::Began, c_card);
    Finger(TouchPhase::Moved, c_ownGround);
    engine::InputSource::Finger({.fingerId = 1, .phase = TouchPhase::Began, .position = {100, 900}});
    RunFrame();
    Finger(TouchPhase::Ended, c_ownGround);
    EXPECT_THAT(results, ElementsAre(Result::Success));
    EXPECT_TRUE(Card().ActionPending());
}

TEST_F(PlayerInputTest, TheUnitStandsWhereTheCardWasShown) {
    PlayWith("uFootman");
    Finger(TouchPhase::Began, c_card);
    Finger(TouchPhase::Moved, {600, 700});  // in the enemy's half
    const Vec3 shown = PlacementHUD::Instance()->GetConstrainedTargetPos();
    EXPECT_LT(shown.z, 0);
    EXPECT_FALSE(staysInTerritory) << "the camera waits a moment";
    RunFrames(10);
    EXPECT_TRUE(staysInTerritory);
    auto& spawn = dynamic_cast<LockstepAction_Spawn&>(*Card().CurrentAction());
    Finger(TouchPhase::Ended, {600, 700});
    RunFrames(9);
    ASSERT_TRUE(spawn.SpawnedUnit());
    EXPECT_NEAR(spawn.SpawnedUnit()->Position.Current().x.FloatValue(), shown.x, 0.5f);
    EXPECT_NEAR(spawn.SpawnedUnit()->Position.Current().z.FloatValue(), shown.z, 0.5f);
}

TEST_F(PlayerInputTest, ReleasedOnBadGroundNothingIsPlayed) {
    PlayWith("sMire");
    constexpr Vec2 c_rocks{525, 500};  // between the gate's lane and the field
    Drag({c_card, c_rocks});
    EXPECT_THAT(results, ElementsAre(Result::Failed));
    EXPECT_FALSE(Card().ActionPending());
    EXPECT_FALSE(Card().IsSelected());
}

TEST_F(PlayerInputTest, AHerosAbilityIsPlayedOnTheUnitNearThePointer) {
    PlayWith("hCaller");
    Drag({c_card, c_ownGround});
    for (int frame = 0; frame < 200 && !Card().CanPlayCard(); ++frame) RunFrame();
    ASSERT_TRUE(Card().IsHeroAbility());
    const HeroUnit& hero = *Card().Hero();
    Finger(TouchPhase::Began, c_card);
    Finger(TouchPhase::Moved, {700, 400});
    EXPECT_EQ(PlacementHUD::Instance()->NearestUnitOfType(), &hero) << "this one helps only its own hero";
    const Vec3 place = PlacementHUD::Instance()->GetConstrainedTargetPos();
    EXPECT_NEAR(place.x, hero.Position.Interpolated().x, 0.5f);
    EXPECT_NEAR(place.z, hero.Position.Interpolated().z, 0.5f);
    EXPECT_TRUE(PlacementHUD::Instance()->IsCurrentPositionValid());
}

TEST_F(PlayerInputTest, AnAbilityNearAFriendShowsItsReachAroundHim) {
    PlayWith("hCaller");
    Drag({c_card, c_ownGround});
    for (int frame = 0; frame < 200 && !Card().CanPlayCard(); ++frame) RunFrame();
    auto& ability = dynamic_cast<LockstepAction_HeroAbilityBase&>(*Card().CurrentAction());
    ability.InitHeroAbility(
        ability.GetResourceBar(),
        std::make_shared<QM::QMDataObject>(std::string_view(R"({"targetArea": "NearFriendlyUnit", "range": 6})")),
        ability.UnitId());
    const Vec3 general = Match().GetLocalPlayer()->GetGeneralUnit()->Position.Interpolated();
    Finger(TouchPhase::Began, c_card);
    const engine::SceneObject& ring = *Match().GameplayView()->FindChild("Area")->FindChild("Range");
    EXPECT_FALSE(ring.IsActiveInHierarchy()) << "nobody is chosen yet";
    Finger(TouchPhase::Moved, {500 + 10 * general.x, 500 + 10 * general.z});
    ASSERT_TRUE(ring.IsActiveInHierarchy());
    EXPECT_EQ(ring.GetComponent<AimingRangeMesh>()->m_radius, 6);
    const LockstepEntity* const friendly = PlacementHUD::Instance()->NearestUnitOfType();
    ASSERT_TRUE(friendly && friendly != Card().Hero());
    const Vec3 place = friendly->Position.Interpolated();
    EXPECT_EQ(ring.transform().LocalPosition(), Vec3(place.x, 0, place.z));
    Finger(TouchPhase::Moved, c_card);
    EXPECT_FALSE(ring.IsActiveInHierarchy()) << "the card is back over the hand";
}

TEST_F(PlayerInputTest, ABlockedPlayerLetsGoOfTheCard) {
    PlayWith("uFootman");
    Finger(TouchPhase::Began, c_card);
    Finger(TouchPhase::Moved, c_ownGround);
    EXPECT_EQ(Input().GetState(), InputState::Dragging);
    Match().BlockPlayerInteraction(true);
    Finger(TouchPhase::Moved, c_ownGround);
    EXPECT_THAT(results, ElementsAre(Result::Cancelled));
    EXPECT_TRUE(Input().IsIdle());
    EXPECT_FALSE(Card().IsSelected());
}

TEST_F(PlayerInputTest, ACardInMidDragGoesBackWhenThePlayerLooksElsewhere) {
    PlayWith("uFootman");
    for (const auto leave :
         {engine::Loop::ApplicationPaused, +[](bool away) { engine::Loop::ApplicationFocused(!away); }}) {
        results.clear();
        Finger(TouchPhase::Began, c_card);
        Finger(TouchPhase::Moved, c_ownGround);
        leave(true);
        EXPECT_THAT(results, ElementsAre(Result::Cancelled));
        Finger(TouchPhase::Canceled, c_ownGround);
        leave(false);
        Drag({c_ownGround});
        EXPECT_FALSE(Card().ActionPending());
        EXPECT_TRUE(Input().IsIdle());
    }
}

TEST_F(PlayerInputTest, AHoldOnTheFieldLooksCloser) {
    PlayWith("uFootman");
    Finger(TouchPhase::Began, c_ownGround);
    Finger(TouchPhase::Moved, c_ownGround);
    EXPECT_TRUE(isZoomed);
    Finger(TouchPhase::Ended, c_ownGround);
    EXPECT_FALSE(isZoomed);
    EXPECT_THAT(results, IsEmpty());
}

TEST_F(PlayerInputTest, ATapOnTheOwnGeneralAsksForItsAbility) {
    PlayWith("uFootman");
    const auto tap = [&](Player& player) {
        GeneralUnit& general = *player.GetGeneralUnit();
        for (int frame = 0; frame < 1000 && !general.AbilityIsCharged(); ++frame) RunFrame();
        const Vec3 place = general.Position.Interpolated();
        Drag({{500 + 10 * place.x, 500 + 10 * place.z}});
        return general.AbilityTriggered();
    };
    EXPECT_FALSE(tap(*Match().GetRemotePlayer()));
    for (const bool isTaught : {false, true}) {
        MatchConfiguration(Match().MatchConfig()).SetGeneralAbilityEnabled(isTaught);
        EXPECT_EQ(tap(*Match().GetLocalPlayer()), isTaught);
    }
}

TEST_F(PlayerInputTest, NoTouchCountsDuringTheGeneralsCinematic) {
    PlayWith("uFootman");
    Finger(TouchPhase::Began, c_card);
    Finger(TouchPhase::Moved, c_ownGround);
    Input().OnTriggerGeneralAbilitySequence();
    EXPECT_THAT(results, ElementsAre(Result::Cancelled));
    Input().OnBeginGeneralAbilitySequence();
    Finger(TouchPhase::Ended, c_ownGround);
    EXPECT_FALSE(cinematicRuns) << "it begins a second later";
    RunFrames(31);
    EXPECT_TRUE(cinematicRuns);
    Drag({c_card, c_ownGround});
    EXPECT_FALSE(Card().ActionPending());
    cinematicRuns = false;
    RunFrames(1);
    Drag({c_card, c_ownGround});
    EXPECT_TRUE(Card().ActionPending());
}

TEST_F(PlayerInputTest, WhatIsShownOnTheGroundHasItsLookFromTheFirstFrameOn) {
    PlayWith("uFootman");
    const engine::SceneObject& box = *PlacementHUD::Instance()->sceneObject().FindChild("Box");
    Finger(TouchPhase::Began, c_card);
    Finger(TouchPhase::Moved, c_ownGround);
    const engine::Renderer& shape = box.GetComponentBelow<AimingBoxMesh>()->GetRenderer();
    const engine::Material* const first = shape.SharedMaterial();
    RunFrame();
    EXPECT_EQ(shape.SharedMaterial(), first);
}

TEST_F(PlayerInputTest, WhatIsShownOnTheGroundFades) {
    PlayWith("uFootman");
    const engine::SceneObject& box = *PlacementHUD::Instance()->sceneObject().FindChild("Box");
    Drag({c_card, c_ownGround});
    EXPECT_NEAR(TimeSeen(box), 0.5f, 0.07f) << "the card was played";
    RunFrames(12);
    Drag({c_card, c_ownGround, c_card});
    EXPECT_NEAR(TimeSeen(box), 0.13f, 0.07f) << "it was taken back";

    const float fades = 0.25f + 0.25f;
    const float grows = 1 / AreaIndicator::c_territoryGrowthRate;
    Match().GetLocalPlayer()->AdvanceTerritory();
    EXPECT_NEAR(TimeSeen(*Match().GameplayView()->FindChild("Area")), fades + grows, 0.1f);
}

TEST_F(PlayerInputTest, TheTutorialsTerritoryIsSeenWhicheverCardComesFirst) {
    struct : TutorialProgress {
        bool IsLastSetComplete() const override { return false; }
    } learning;
    PlayWith("sMire");  // may go anywhere, so the player's own territory is not shown
    TutorialProgress::Set(&learning);
    Match().GetLocalPlayer()->SetFTUEPlacementTerritory(0);
    Finger(TouchPhase::Began, c_card);
    const auto& shown = Match().GameplayView()->FindChild("Area")->Children();
    EXPECT_EQ(std::ranges::count_if(shown, [](const auto& child) { return child->IsActiveInHierarchy(); }), 1);
    TutorialProgress::Set(nullptr);
}

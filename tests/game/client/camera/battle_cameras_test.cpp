/*
 * Plays battles on a simulated screen and measures where points of the world land in the picture,
 * instead of comparing pictures. A test begins a battle through the fixture, lets game time pass,
 * puts a finger on the screen and then asks which camera is active and what it sees. The fixture
 * holds one battle at a time and demands at its end that it logged no errors. Apart from the last
 * test, which compares state hashes with and without cameras, all run once for each player with
 * the same coordinates.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/objects/scene.h"
#include "game/appflow/offline/offline_match.h"
#include "game/camera/battle/camera_shake.h"
#include "game/sim/replay/replay.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/projectiles/projectile_unit.h"
#include "tests/game/client/camera/watched_battle.h"

using engine::TouchPhase;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// For each of the two players.
class BattleCamerasTest : public testing::TestWithParam<int> {
protected:
    // Ends the battle before, so a test can go through several in a loop; a reference from an
    // earlier call is dead after that. The player always comes from the test's parameter, whatever
    // the setup says.
    WatchedBattle& Begin(WatchedBattle::Setup setup = {}) {
        setup.playerIdx = GetParam();
        End();
        return m_battle.emplace(setup);
    }
    void End() {
        // Begin calls this before there is a battle, and TearDown calls it after the last one, so
        // having none is fine.
        if (!m_battle) return;
        EXPECT_THAT(m_battle->errors, IsEmpty());
        m_battle.reset();
    }
    void TearDown() override { End(); }

    static const std::string& ActiveCamera() { return WatchedBattle::Cameras().GetActiveCamera()->CameraId(); }
    // In the result x and y run from 0 to 1 across the picture, with 0.5 in its middle, and z is
    // the distance from the eye.
    static Vec3 Seen(Vec3 world) { return WatchedBattle::Eye().WorldToViewport(world); }
    static Vec3 GroundUnder(Vec2 pixel) { return PlayerInputHandler::RaycastGroundPosition(pixel).value(); }

    // From close by, on the viewer's side of the field, and on that half of the screen.
    static void ExpectPortrait(const GeneralUnit& general, float left, float right) {
        // The position is at the general's feet, so the point looked for lies 2 above it.
        const Vec3 chest = general.transform().Position() + Vec3{0, 2, 0}, seen = Seen(chest);
        EXPECT_GT(WatchedBattle::Eye().transform().Position().x, chest.x + 1);
        EXPECT_THAT(seen.x, testing::AllOf(testing::Gt(left), testing::Lt(right)));
        EXPECT_THAT(seen.z, testing::AllOf(testing::Gt(3), testing::Lt(15)));
    }

private:
    std::optional<WatchedBattle> m_battle;
};
INSTANTIATE_TEST_SUITE_P(Player, BattleCamerasTest, testing::Values(0, 1));

TEST_P(BattleCamerasTest, IntroShowsArenaThenBothGeneralsForAsLongAsTheClockWaits) {
    const struct {
        const char* general;
        int tier;
        float flight;
    } cases[] = {{"generalBrugnarr", 1, 3},
                 {"generalLordArgentor", 1, 3},
                 {"generalVesperine", 1, 3},
                 {"generalDuskAugur", -1, 5}};
    for (const auto& [general, tier, flight] : cases) {
        SCOPED_TRACE(general);
        WatchedBattle& battle = Begin({.general = general, .tier = tier});
        // With a flight of 3 this stops at 4, one second into the own general's portrait. Two more
        // seconds reach the enemy's at 6, and the battle should start one second later, at 7. With
        // a flight of 5 the same steps lead to 9.
        battle.Run(flight + 1);
        ExpectPortrait(battle.OwnGeneral(), 0.2f, 0.45f);
        battle.Run(2);
        ExpectPortrait(battle.EnemyGeneral(), 0.55f, 0.8f);
        EXPECT_FALSE(battle.Cameras().HasIntroCameraFinished());
        // RunUntil gives back how long it took, so this checks the length of the last portrait and
        // not just that it ends.
        EXPECT_NEAR(battle.RunUntil([] { return WatchedBattle::Match().IsInGameplayState(); }), 1, 0.15f);
        using enum HUDIntroPhase;
        EXPECT_THAT(battle.phases, ElementsAre(ArenaInfo, LocalPlayerInfo, RemotePlayerInfo, BattleStart));
    }
}

TEST_P(BattleCamerasTest, WholeFieldLiesBetweenTheHudsTopAndTheHand) {
    for (const auto& [width, height] : {std::pair{1024, 768}, {1280, 720}, {1600, 720}}) {
        WatchedBattle& battle = Begin({.width = width, .height = height});
        battle.RunPastIntro();
        // The corners lie at both ends of the field, near the viewer and far from him. Each has to
        // be inside the picture sideways, and in height above the hand and below the HUD's top.
        for (const Vec3 corner : {Vec3{18, 0, -32}, {18, 0, 32}, {-7, 0, -30}, {-7, 0, 30}}) {
            const Vec3 seen = Seen(corner);
            EXPECT_LT(std::abs(seen.x - 0.5f), 0.5f) << width;
            EXPECT_THAT(seen.y, testing::AllOf(testing::Gt(0.24f), testing::Lt(0.88f))) << width;
        }
        // A camera that is much too far away would pass the checks above. The near left corner has
        // to lie within the first tenth of the width, which rules that out.
        EXPECT_LT(Seen({18, 0, -32}).x, 0.1f) << "and as large as fits, at " << width;
        EXPECT_LT(Seen(battle.OwnGeneral().transform().Position()).x, 0.25f);
    }
}

TEST_P(BattleCamerasTest, HoldingTheGroundZoomsThereAndFollowsTheFinger) {
    WatchedBattle& battle = Begin();
    battle.RunPastIntro();
    const Vec3 before = battle.Eye().transform().Position(), touched{4, 0, 12}, movedTo{8, 0, -6};
    // Taken before the first touch: once the camera has zoomed, the same place lies under another
    // pixel. The finger is thus read against the unzoomed picture, and the zoomed one should
    // centre on the place meant there.
    const Vec2 later = battle.PixelOf(movedTo);
    battle.Finger(TouchPhase::Began, battle.PixelOf(touched));
    battle.Run(1);
    EXPECT_NEAR(Seen(touched).x, 0.5f, 0.01f);
    EXPECT_NEAR(Seen(touched).y, 0.5f, 0.1f);
    EXPECT_LT(Seen(touched).z, 35);

    battle.Finger(TouchPhase::Moved, later);
    battle.Run(2);
    EXPECT_NEAR(Seen(movedTo).x, 0.5f, 0.01f);
    battle.Finger(TouchPhase::Ended, later);
    battle.Run(0.5f);
    // Half a second after the finger has gone the camera must be back where it was before the
    // touch.
    EXPECT_LT(Length(battle.Eye().transform().Position() - before), 0.01f);
}

TEST_P(BattleCamerasTest, DraggedCardZoomsWhileTheGroundStaysUnderTheFinger) {
    for (const int width : {960, 1280, 1600}) {
        WatchedBattle& battle = Begin({.width = width});
        battle.RunPastIntro();
        const float unzoomed = battle.Eye().fieldOfView;
        // The card aims at a point 0.06 of the screen's height away from the finger. At 720 that
        // is 43.2 pixels, so the finger is put that much lower than the pixel that is meant.
        const Vec2 aimed = battle.PixelOf({13, 0, -12}), finger = aimed - Vec2{0, 0.06f * 720};
        const Vec3 ground = GroundUnder(aimed);
        battle.Finger(TouchPhase::Began, WatchedBattle::c_card);
        battle.Finger(TouchPhase::Moved, finger);
        for (int i = 0; i < 6; ++i) {
            battle.Run(0.5f);
            // Looked at every half second for three seconds, because the ground could slip away
            // during the zoom and be right again at its end.
            EXPECT_LT(Length(GroundUnder(aimed) - ground), 0.35f) << width << ", " << i;
        }
        // The ground would also stay in place if nothing zoomed at all, so the field of view has
        // to have become narrower by more than 5.
        EXPECT_LT(battle.Eye().fieldOfView, unzoomed - 5);
        battle.Finger(TouchPhase::Ended, finger);
        battle.Run(0.7f);
        EXPECT_FLOAT_EQ(battle.Eye().fieldOfView, unzoomed);
    }
}

TEST_P(BattleCamerasTest, HerosCardFollowsTheHero) {
    WatchedBattle& battle = Begin({.card = "hCrusher"});
    battle.RunPastIntro();
    const Vec2 place = battle.PixelOf({14, 0, -16});
    battle.Finger(TouchPhase::Began, WatchedBattle::c_card);
    battle.Finger(TouchPhase::Moved, place);
    battle.Finger(TouchPhase::Ended, place);
    battle.Run(2);
    // The hero's card stays in the hand after it was played and leads to the hero on the field.
    // Without a hero the test stops here, since the pointer is used below.
    const HeroUnit* const hero = battle.Deck().Hand().front()->Hero();
    ASSERT_TRUE(hero);

    // The second touch on the same card selects the hero that is already there, and this is what
    // starts the tracking.
    battle.Finger(TouchPhase::Began, WatchedBattle::c_card);
    battle.Run(1);
    EXPECT_EQ(ActiveCamera(), "hero_tracking_mid");
    const float start = battle.Eye().transform().Position().z;
    EXPECT_LT(start, -2);
    battle.Run(4);
    EXPECT_GT(battle.Eye().transform().Position().z, start + 1) << "it walks to the right";
    EXPECT_NEAR(Seen(hero->transform().Position()).x, 0.5f, 0.35f);

    battle.Deck().DeselectAll();
    battle.Run(0.1f);
    EXPECT_EQ(ActiveCamera(), "gameplay");
    // The radius picks the camera: 30 still gets the far one, 30.5 is beyond it and shows the
    // entire arena, and so does 0.
    for (const auto& [radius, id] : {std::pair{20.0f, "hero_tracking_mid"},
                                     {30, "hero_tracking_far"},
                                     {30.5f, "hero_tracking_entirearena"},
                                     {0, "hero_tracking_entirearena"}}) {
        battle.Cameras().InitHeroTrackingCamera(&battle.OwnGeneral(), radius);
        EXPECT_EQ(ActiveCamera(), id) << radius;
    }
}

class GeneralsAbilityTest : public BattleCamerasTest {
protected:
    // Returns with the ability's camera already active. The cooldown is shortened so that the wait
    // is brief, and the ability is started as a player would do it, with a tap on the general's
    // body, 1.5 above the ground.
    WatchedBattle& BeginAbilitySequence() {
        WatchedBattle& battle = Begin();
        battle.RunPastIntro();
        battle.OwnGeneral().OverrideGeneralAbilityCooldown(Fixed::One);
        battle.RunUntil([] { return WatchedBattle::OwnGeneral().IsAbilityReady(true); });
        const Vec2 general = battle.PixelOf(battle.OwnGeneral().transform().Position() + Vec3{0, 1.5f, 0});
        battle.Finger(TouchPhase::Began, general);
        battle.Finger(TouchPhase::Ended, general);
        EXPECT_LT(battle.RunUntil([] { return ActiveCamera() == "rig"; }), 1.6f);
        return battle;
    }
};
// An instantiation belongs to one suite and isn't inherited, so the derived fixture needs its own
// to run for both players.
INSTANTIATE_TEST_SUITE_P(Player, GeneralsAbilityTest, testing::Values(0, 1));

TEST_P(GeneralsAbilityTest, TapOnTheGeneralPlaysItsSequenceAndInputReturns) {
    WatchedBattle& battle = BeginAbilitySequence();
    const PlayerInputHandler& input = *battle.Match().GetPlayerInputHandler();
    battle.Run(0.4f);
    ExpectPortrait(battle.OwnGeneral(), 0.2f, 0.5f);
    EXPECT_FALSE(input.IsIdle());
    EXPECT_LT(battle.RunUntil([&] { return input.IsIdle(); }), 1.6f);
    // IsIdle alone wouldn't prove that input is back, so a touch on the ground has to zoom again.
    battle.Finger(TouchPhase::Began, {640, 400});
    battle.RunFrame();
    EXPECT_EQ(ActiveCamera(), "zoomed");
}

TEST_P(GeneralsAbilityTest, VictoryThatWaitedBehindItPlaysOnAndHolds) {
    WatchedBattle& battle = BeginAbilitySequence();
    // Asked for while the ability's sequence still has the camera, so the victory has to wait for
    // its end. After 8 seconds it must have been played through.
    battle.Cameras().PlayGeneralVictory(battle.OwnGeneral());
    battle.Run(8);
    const auto& director = *RigCameraPlayer::AttachedTo(battle.OwnGeneral())->GetComponent<engine::TimelinePlayer>();
    EXPECT_EQ(director.Asset()->Name(), "victory");
    // The time stands at the very end while the cinematic camera is still active: the last picture
    // is held and the battle's view doesn't come back.
    EXPECT_EQ(director.Time(), director.Duration());
    EXPECT_TRUE(battle.Cameras().IsCinematicCameraActive());
    ExpectPortrait(battle.OwnGeneral(), 0.4f, 0.6f);
}

TEST_P(GeneralsAbilityTest, SequenceWhosePlayerGoesHasFinished) {
    WatchedBattle& battle = BeginAbilitySequence();
    // Takes the player away in the middle of its sequence. Nothing can report an end any more, and
    // the cameras must still go back to the gameplay view.
    engine::Destroy(&RigCameraPlayer::AttachedTo(battle.OwnGeneral())->sceneObject());
    battle.Run(0.1f);
    EXPECT_EQ(ActiveCamera(), "gameplay");
}

TEST_P(BattleCamerasTest, OpponentsAbilityPlaysWithoutTheCamera) {
    WatchedBattle& battle = Begin();
    battle.RunPastIntro();
    // Puts the eye in a place of its own first. If the opponent's ability took the camera or gave
    // it back to the gameplay view, the position below would differ.
    battle.Cameras().TriggerSpecialArenaCamera(RigCameraSet::SequenceType::FTUE_ShowRiftdoor);
    battle.Run(4);
    const Vec3 atGate = battle.Eye().transform().Position();
    battle.Cameras().PlayGeneralAbilityCamera(battle.EnemyGeneral());
    battle.Run(0.5f);
    EXPECT_TRUE(battle.EnemyGeneral().sceneObject().FindChild("Cameras/Sparks")->IsActiveInHierarchy());
    EXPECT_EQ(battle.Eye().transform().Position(), atGate) << "although its intro has had the brain";
    battle.Cameras().RestoreGameplayCamera();
    EXPECT_EQ(ActiveCamera(), "gameplay");
    EXPECT_TRUE(battle.Cameras().HasIntroCameraFinished()) << "else nobody could zoom any more";
}

TEST_P(BattleCamerasTest, ExplosionsShakeThePicture) {
    WatchedBattle& battle = Begin();
    battle.RunPastIntro();
    // The camera must have come to rest before its position is noted, since it is compared exactly
    // after the shake.
    battle.Run(1);
    const Vec3 atRest = battle.Eye().transform().Position();
    CameraShake_New::ShakeNormalized(1);
    battle.Run(0.05f);
    EXPECT_NE(battle.Eye().transform().Position(), atRest);
    battle.Run(1);
    EXPECT_EQ(battle.Eye().transform().Position(), atRest);
}

// The second player sees the arena mirrored.
TEST_P(BattleCamerasTest, ArrowsFlyTipFirst) {
    WatchedBattle& battle = Begin({.card = "uArcher"});
    battle.RunPastIntro();
    // Worked out anew at each call, because the dragged card zooms and the same spot in the camp
    // lies under another pixel by the time the finger is lifted.
    const auto inOwnCamp = [&] { return battle.PixelOf({0, 0, -8}); };
    battle.Finger(TouchPhase::Began, WatchedBattle::c_card);
    battle.Finger(TouchPhase::Moved, inOwnCamp());
    battle.Run(0.3f);
    battle.Finger(TouchPhase::Ended, inOwnCamp());
    // Searches at each call instead of keeping a pointer, as a shot exists only for a short time.
    // Gives null while nothing flies.
    const auto flying = [] {
        const std::vector<ProjectileUnit*> shots = engine::Scenes::FindAll<ProjectileUnit>();
        return shots.empty() ? nullptr : &shots.front()->sceneObject().FindChild("Model")->transform();
    };
    battle.RunUntil([&] { return flying() != nullptr; });
    battle.Run(0.07f);
    const Vec3 before = flying()->Position();
    battle.RunFrame();
    const engine::Transform& arrow = *flying();
    // The arrow's own forward direction is compared with the way it went in the last frame. A dot
    // product of 0.9 allows about 26 degrees between them; an arrow that flies backwards gives -1.
    EXPECT_GT(Dot(Normalized(arrow.LocalToWorld().Direction({0, 0, 1})), Normalized(arrow.Position() - before)), 0.9f);
}

TEST_P(BattleCamerasTest, FallenGeneralIsShownUntilTheMatchIsLeft) {
    WatchedBattle& battle = Begin();
    battle.RunPastIntro();
    LockstepAttackable::Of(battle.EnemyGeneral())->Kill();
    battle.Run(3);
    ExpectPortrait(battle.EnemyGeneral(), 0.2f, 0.8f);
    EXPECT_FALSE(battle.EnemyGeneral().sceneObject().FindChild("Cameras/Sparks")->IsActive()) << "left from its intro";
    battle.RunUntil([] { return !CameraManager::IsInstanceCreated(); });
    // These are shared by the whole process. If they outlived the match, the next one would find
    // cameras of a scene that is gone.
    EXPECT_FALSE(BattleCameras::IsHandedIn());
    EXPECT_FALSE(BattleShots::IsHandedIn());
    EXPECT_EQ(engine::Camera::Main(), nullptr);
}

// The cameras may look at the match but not influence it. It is played once without them and once
// with them, then replayed from the recording of the second run, and all three must end with the
// same hash.
TEST(WatchedMatch, IsTheSameWithoutCamerasHashForHash) {
    RegisterGameTypes();
    engine::Content::Open();
    const OfflineMatch::Setup setup{7, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}};
    const std::int32_t unwatched = OfflineMatch(setup).Run().stateHash;
    // Content is opened afresh before each of the three matches, so that none starts from what
    // another one left.
    engine::Content::Open();
    OfflineMatch::Result watched;
    {
        // The inner block ends this match before the replay begins, so the two never exist
        // together.
        OfflineMatch match(setup);
        match.ShowArena();
        while (!engine::Camera::Main()) ASSERT_TRUE(match.RunFrame(OfflineMatch::c_frameSeconds));
        watched = match.Run();
    }
    EXPECT_EQ(watched.stateHash, unwatched);
    engine::Content::Open();
    OfflineMatch replay(std::make_shared<GameReplay>(watched.recording));
    EXPECT_EQ(replay.Run().divergence, "");
    EXPECT_EQ(replay.GetResult().stateHash, watched.stateHash);
}

}  // namespace

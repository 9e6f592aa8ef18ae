#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/bodies/collider.h"
#include "engine/shown/models/frame_draws.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/clip_player.h"
#include "engine/shown/motion/timeline.h"
#include "engine/shown/shown_types.h"
#include "engine/shown/views/camera.h"
#include "engine/shown/views/virtual_camera.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "engine/time/routine.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Writes down what clips call.
class Hearer : public Component {
public:
    static void Describe(TypeBuilder<Hearer>& type) {
        type.Class<Component>("Hearer");
        ENGINE_FIELDS(glow);
        type.Operation("Hear", &Hearer::Hear);
    }
    void Hear(const std::string& what) { heard.push_back(what); }
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
    float glow = 0;
};

// Tells the listener beside the animator what it hears, and how often it was entered.
class Doorkeeper : public StateBehaviour {
public:
    static void Describe(TypeBuilder<Doorkeeper>& type) {
        type.Class<StateBehaviour>("Doorkeeper");
        type.Field("door", &Doorkeeper::m_door);
    }
    void OnStateEntered(Animator& animator, const AnimatorStateInfo&, int) override {
        animator.GetComponent<Hearer>()->Hear("into " + m_door + std::to_string(++m_visits));
    }
    void OnStateUpdate(Animator& animator, const AnimatorStateInfo& state, int) override {
        animator.GetComponent<Hearer>()->glow = static_cast<float>(state.normalizedTime);
    }
    void OnStateLeft(Animator& animator, const AnimatorStateInfo&, int) override {
        animator.GetComponent<Hearer>()->Hear("out of " + m_door);
    }

private:
    std::string m_door;
    int m_visits = 0;
};

// Tells its listener of each run's start and end, counting the player's runs.
class RunCounter : public TimelineTrack {
public:
    static void Describe(TypeBuilder<RunCounter>& type) { type.Class<TimelineTrack>("RunCounter"); }
    void Play(const TimelineStep&) const override {}
    void OnRunStarted(const TimelineStep& step) const override {
        step.Bound<Hearer>()->Hear("run " + std::to_string(++step.State<int>()));
    }
    void OnRunStopped(const TimelineStep& step) const override { step.Bound<Hearer>()->Hear("over"); }
};

class ShownTest : public testing::Test {
protected:
    ShownTest() {
        RegisterShownTypes();
        TypeRegistry::Add<Hearer>();
        TypeRegistry::Add<Doorkeeper>();
        TypeRegistry::Add<RunCounter>();
    }
    ~ShownTest() override { ResetProcess(); }

    void Write(const std::string& name, const std::string& text) {
        std::ofstream(DataFolder::Path() / (name + ".json")) << text;
    }
    template <class T>
    static T& Asset(std::string_view name) {
        return dynamic_cast<T&>(*Content::Load(name));
    }
};

TEST(Curve, RunsThroughItsKeys) {
    const Curve linear = Curve::Linear(1, 10, 3, 20), ease = Curve::EaseInOut(0, 0, 1, 1);
    const Curve steep({{0, 0, 0, 4}, {2, 0, 0, 0}});
    const struct {
        const Curve& curve;
        float time, value;
    } cases[] = {
        {linear, 0, 10},    {linear, 2, 15},         {linear, 9, 20}, {ease, 0.25f, 0.15625f},
        {ease, 0.5f, 0.5f}, {ease, 0.75f, 0.84375f}, {steep, 1, 1},   {Curve(), 1, 0},
    };
    for (const auto& [curve, time, value] : cases) EXPECT_NEAR(curve.Evaluate(time), value, 1e-5f) << time;
}

TEST(NameHash, IsTheSameEverywhere) {
    EXPECT_EQ(NameHash("123456789").Value(), static_cast<std::int32_t>(0xCBF43926u));
}

// --- Animators

class AnimatorTest : public ShownTest {
protected:
    AnimatorTest() {
        Write("stand", R"({"asset": "AnimationClip", "length": 1, "loops": true,
            "events": [{"time": 0.5, "operation": "Hear", "argument": "breath"}]})");
        Write("strike", R"({"asset": "AnimationClip", "length": 2,
            "events": [{"time": 2, "operation": "Hear", "argument": "end"},
                       {"time": 0, "operation": "Hear", "argument": "start"}],
            "tracks": [{"component": "Hearer", "member": "glow", "curves": [[[0, 0], [2, 10]]]}]})");
        Write("quick", R"({"asset": "AnimationClip", "length": 0.5})");
        Write("soldier", R"({"asset": "AnimatorStates",
            "parameters": [{"name": "Attack", "kind": "Trigger"}, {"name": "AttackMult", "value": 1}],
            "layers": [{"states": [
                {"name": "Idle", "clip": "stand",
                 "transitions": [{"to": "Attack", "duration": 0.5, "conditions": [{"parameter": "Attack"}]}]},
                {"name": "Attack", "clip": "strike", "speedParameter": "AttackMult",
                 "transitions": [{"to": "Idle", "exitTime": 1}]}]}]})");
        Content::Open(DataFolder::Path());
        SceneObject& object = SceneObject::New("soldier");
        listener = &object.AddComponent<Hearer>();
        animator = &object.AddComponent<Animator>();
        animator->SetController(Asset<AnimatorController>("soldier"));
    }
    bool Is(NameHash state) const { return animator->CurrentState().hash == state; }

    Hearer* listener;
    Animator* animator;
};

TEST_F(AnimatorTest, TriggerLeadsIntoTheAttackOnceAndItsEndBack) {
    animator->SetTrigger("Attack");
    animator->Advance(0.25f);
    EXPECT_TRUE(animator->IsInTransition());
    EXPECT_TRUE(Is("Idle"));
    animator->Advance(0.75f);
    EXPECT_FALSE(animator->IsInTransition());
    EXPECT_TRUE(Is("Attack"));
    EXPECT_DOUBLE_EQ(animator->CurrentState().normalizedTime, 0.5);
    EXPECT_FLOAT_EQ(listener->glow, 5);

    animator->Advance(1.5f);
    EXPECT_TRUE(Is("Idle")) << "the trigger was used up";
    EXPECT_DOUBLE_EQ(animator->CurrentState().normalizedTime, 0.5) << "what the attack left of the step";
}

TEST_F(AnimatorTest, EventsFireOnceAPassWhateverTheStep) {
    for (const float step : {0.125f, 0.25f, 4.0f}) {
        animator->Play("Idle");
        for (float time = 0; time < 4; time += step) animator->Advance(step);
        EXPECT_THAT(listener->Take(), ElementsAre("breath", "breath", "breath", "breath")) << step;

        animator->Play("Base.Attack");
        for (float time = 0; time < 2; time += step) animator->Advance(std::min(step, 2.0f));
        EXPECT_THAT(listener->Take(), ElementsAre("start", "end")) << step;
    }
}

TEST_F(AnimatorTest, OverrideChangesTheClipOfOneUnitAlone) {
    ClipOverrides& overrides = ClipOverrides::New(*animator->Controller());
    overrides.Set("Attack", Asset<AnimationClip>("quick"));
    animator->SetController(overrides);
    EXPECT_TRUE(animator->HasParameter("AttackMult"));
    animator->SetFloat("AttackMult", 0.5f);
    animator->Play("Attack");
    animator->Advance(0.5f);
    EXPECT_DOUBLE_EQ(animator->CurrentState().normalizedTime, 0.5);

    const AnimatorStateInfo saved = animator->CurrentState();
    overrides.Set("Attack", nullptr);
    animator->Play(saved.fullHash, 0, saved.normalizedTime);
    animator->Advance(1);
    EXPECT_DOUBLE_EQ(animator->CurrentState().normalizedTime, 0.75) << "two seconds long again, at half speed";
}

TEST_F(AnimatorTest, BeginsAgainWhenItsObjectComesBack) {
    animator->Play("Attack", 0, 0.25);
    animator->sceneObject().SetActive(false);
    animator->SetTrigger("Attack");
    animator->sceneObject().SetActive(true);
    EXPECT_TRUE(Is("Idle"));
    EXPECT_FALSE(animator->GetBool("Attack"));
}

TEST_F(AnimatorTest, WhoComesDuringAFrameIsDrawnInItsFirstPose) {
    animator->sceneObject().SetActive(false);
    Routines::Start([](Ref<Animator> soldier) -> Routine {
        co_await NextFrame{};
        soldier->sceneObject().SetActive(true);
        soldier->Play("Attack");
    }(animator));
    listener->glow = -1;
    Loop::RunFrame(1);
    EXPECT_FLOAT_EQ(listener->glow, 0) << "whatever that frame took";
    Loop::RunFrame(0.5);
    EXPECT_FLOAT_EQ(listener->glow, 2.5f);
}

TEST_F(AnimatorTest, WhoComesDuringAFrameStaysInItsStateUntilTheNext) {
    animator->sceneObject().SetActive(false);
    Routines::Start([](Ref<Animator> soldier) -> Routine {
        co_await NextFrame{};
        soldier->sceneObject().SetActive(true);
        soldier->SetTrigger("Attack");
    }(animator));
    Loop::RunFrame(0.1);
    EXPECT_FALSE(animator->IsInTransition());
    Loop::RunFrame(0.1);
    EXPECT_TRUE(animator->IsInTransition());
}

TEST_F(AnimatorTest, ClipPlayerEndsAfterOnePassWithTheClock) {
    ClipPlayer& player = animator->sceneObject().AddComponent<ClipPlayer>();
    player.AddClip(Asset<AnimationClip>("strike"));
    animator->SetController(nullptr);
    EXPECT_FALSE(player.Play("stand")) << "it has no such clip";
    EXPECT_TRUE(player.Play("strike"));
    for (int i = 0; i < 3; ++i) Loop::RunFrame(0.5);
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_FLOAT_EQ(listener->glow, 7.5f);
    Loop::RunFrame(0.5);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_THAT(listener->Take(), ElementsAre("start", "end"));
}

TEST_F(AnimatorTest, EachAnimatorsOwnBehavioursHearOfEveryVisit) {
    Write("house", R"({"asset": "AnimatorStates", "parameters": [{"name": "Go", "kind": "Trigger"}],
        "layers": [{"states": [
            {"name": "Hall", "behaviours": [{"class": "Doorkeeper", "door": "hall"}],
             "transitions": [{"to": "Yard", "duration": 1, "conditions": [{"parameter": "Go"}]}]},
            {"name": "Yard", "tag": "Outside", "behaviours": [{"class": "Doorkeeper", "door": "yard"}]}]}]})");
    Content::Open(DataFolder::Path());
    animator->SetController(Asset<AnimatorController>("house"));
    animator->SetTrigger("Go");
    animator->Advance(0.25f);
    EXPECT_THAT(listener->Take(), ElementsAre("into hall1", "into yard1"));
    EXPECT_EQ(animator->NextState().tag, NameHash("Outside"));
    EXPECT_FLOAT_EQ(animator->TransitionProgress(), 0.25f);

    animator->Advance(1);
    animator->Play("Yard", 0, animator->CurrentState().normalizedTime);
    animator->Advance(0.25f);
    EXPECT_THAT(listener->Take(), ElementsAre("out of hall")) << "to restore a state is no new visit";
    EXPECT_FLOAT_EQ(listener->glow, 1.5f);

    animator->sceneObject().SetActive(false);
    animator->sceneObject().SetActive(true);
    animator->Advance(0.25f);
    EXPECT_THAT(listener->Take(), ElementsAre("out of yard", "into hall2"));

    Animator& twin = Instantiate(*animator);
    twin.Advance(0.25f);
    EXPECT_THAT(twin.GetComponent<Hearer>()->Take(), ElementsAre("into hall1"));
}

TEST_F(AnimatorTest, ClipWritesAParameterFromItsStartOffsetOnEvenInAPause) {
    Write("walk", R"({"asset": "AnimationClip", "loops": true,
        "parameters": [{"name": "footstep0", "curve": [[0, 0], [1, 8]]}]})");
    Write("walker", R"({"asset": "AnimatorStates",
        "parameters": [{"name": "footstep0"}, {"name": "CycleOffset", "value": 0.5}],
        "layers": [{"states": [{"name": "Walk", "clip": "walk", "offsetParameter": "CycleOffset"}]}]})");
    Content::Open(DataFolder::Path());
    animator->SetController(Asset<AnimatorController>("walker"));
    animator->SetIgnoreTimeScale(true);
    Clock::SetTimeScale(0);
    Loop::RunFrame(0.25);
    EXPECT_FLOAT_EQ(animator->GetFloat("footstep0"), 6);
}

// --- Timelines

TEST(TimelineClip, SharesItsWeightWithNeighboursAndEasesElsewhere) {
    const TimelineClip first{1, 3, 1, 0}, second{2, 4, 0, 2};
    const struct {
        double time;
        float first, second;
    } cases[] = {{0.5, 0, 0}, {1.5, 0.5f, 0}, {2, 1, 0}, {2.5, 0.75f, 0.25f}, {4, 0, 1}, {5.5, 0, 0.25f}, {6, 0, 0}};
    for (const auto& expected : cases) {
        EXPECT_FLOAT_EQ(first.WeightAt(expected.time, nullptr, &second), expected.first) << expected.time;
        EXPECT_FLOAT_EQ(second.WeightAt(expected.time, &first, nullptr), expected.second) << expected.time;
    }
}

TEST_F(ShownTest, TracksHearOfEachRunAndDeactivationEndsOne) {
    Write("show", R"({"asset": "Timeline", "duration": 1, "tracks": [{"class": "RunCounter", "name": "Runs"}]})");
    Write("stage", R"({"components": [{"class": "Hearer"},
        {"class": "TimelinePlayer", "timeline": "show", "bindings": [{"track": "Runs", "target": "./"}]}]})");
    Content::Open(DataFolder::Path());
    SceneObject &stage = Instantiate(Asset<SceneObject>("stage")), &other = Instantiate(Asset<SceneObject>("stage"));
    TimelinePlayer& player = *stage.GetComponent<TimelinePlayer>();
    player.Advance(1);
    player.Play();
    player.Advance(0.5f);
    stage.SetActive(false);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_THAT(stage.GetComponent<Hearer>()->Take(), ElementsAre("run 1", "over", "run 2", "over"));

    other.GetComponent<TimelinePlayer>()->Evaluate();
    EXPECT_THAT(other.GetComponent<Hearer>()->Take(), ElementsAre("run 1"));
}

class ShotTest : public ShownTest {
protected:
    ShotTest() {
        Write("film", R"({"asset": "Timeline", "duration": 4, "tracks": [{"class": "ShotTrack", "name": "Shots",
            "clips": [{"start": 0, "duration": 2, "camera": "Wide"}, {"start": 1, "duration": 2, "camera": "near"}]}]})");
        Write("set",
              R"({"components": [{"class": "TimelinePlayer", "timeline": "film", "references": {"near": "./Close"}}],
            "children": [
                {"name": "Star", "position": [3, 1, 9]},
                {"name": "Wide", "position": [0, 0, -8], "components": [{"class": "VirtualCamera", "fieldOfView": 60}]},
                {"name": "Close", "position": [4, 6, 0], "components": [
                    {"class": "VirtualCamera", "fieldOfView": 20, "target": "./Star", "composer": [0.2, 0.7, 0, 0]}]}]})");
        Content::Open(DataFolder::Path());
        camera = &SceneObject::New("camera").AddComponent<Camera>();
        brain = &camera->sceneObject().AddComponent<CameraBrain>();
    }
    SceneObject& StartFilm() {
        SceneObject& set = Instantiate(Asset<SceneObject>("set"));
        set.GetComponent<TimelinePlayer>()->SetBinding(*Asset<Timeline>("film").OutputTracks().front(), *brain);
        return set;
    }
    static void Pass(int quarters) {
        for (int i = 0; i < quarters; ++i) Loop::RunFrame(0.25);
    }

    Camera* camera;
    CameraBrain* brain;
};

TEST_F(ShotTest, OverlappingShotsBlendAndTheLastHoldsItsTargetInPlace) {
    SceneObject& set = StartFilm();
    Pass(6);
    EXPECT_FLOAT_EQ(camera->fieldOfView, 40);
    EXPECT_EQ(camera->transform().Position(), (Vec3{2, 3, -4}));

    Pass(8);
    for (const bool mirrored : {false, true}) {
        brain->mirrorWorld = mirrored;
        Pass(1);
        const Vec3 star = camera->WorldToViewport(set.FindChild("Star")->transform().Position());
        EXPECT_NEAR(star.x, mirrored ? 0.8f : 0.2f, 1e-3f);
        EXPECT_NEAR(star.y, 0.7f, 1e-3f);
        EXPECT_NEAR(camera->transform().Right().y, 0, 1e-4f);
    }
    set.FindChild("Close")->GetComponent<VirtualCamera>()->roll = 10;
    Pass(1);
    EXPECT_LT(camera->transform().Right().y, -0.1f) << "mirrored, it rolls the other way";
}

TEST_F(ShotTest, TimelineStartedLastCounts) {
    SceneObject &later = StartFilm(), &earlier = StartFilm();
    later.SetActive(false);
    Pass(12);
    later.SetActive(true);
    Pass(2);
    EXPECT_TRUE(earlier.GetComponent<TimelinePlayer>()->IsPlaying());
    EXPECT_FLOAT_EQ(camera->fieldOfView, 60);
}

TEST_F(AnimatorTest, TimelineReachesItsEndAndStaysThere) {
    Write("intro", R"({"asset": "Timeline", "tracks": [
        {"class": "TimelineGroup", "name": "People", "tracks": [
            {"class": "AnimationTrack", "name": "General", "clips": [{"start": 1, "duration": 2, "clip": "strike"}]}]},
        {"class": "ActivationTrack", "name": "Banner", "clips": [{"start": 2, "duration": 1}]}]})");
    Content::Open(DataFolder::Path());
    Timeline& intro = Asset<Timeline>("intro");
    const std::vector<TimelineOutput> outputs = intro.Outputs();
    ASSERT_EQ(outputs.size(), 2u);
    EXPECT_EQ(outputs[0].streamName, "General");
    EXPECT_EQ(intro.RootTracks().size(), 2u);

    SceneObject& banner = SceneObject::New("banner");
    TimelinePlayer& player = SceneObject::New("cinema").AddComponent<TimelinePlayer>();
    player.SetAsset(intro);
    player.SetBinding(*outputs[0].source, *animator);
    player.SetBinding(*outputs[1].source, banner);
    player.Play();
    player.Evaluate();
    EXPECT_FALSE(banner.IsActive());

    player.Advance(2);
    EXPECT_TRUE(banner.IsActive());
    EXPECT_FLOAT_EQ(listener->glow, 5);
    player.Advance(5);
    EXPECT_DOUBLE_EQ(player.Time(), player.Duration());
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_TRUE(banner.IsActive()) << "what was shown last stays";
    player.Advance(1);
    EXPECT_THAT(listener->Take(), ElementsAre("start", "end"));

    Clock::SetTimeScale(0);
    player.Play();
    Loop::RunFrame(0.5);
    EXPECT_EQ(player.Time(), 0);
    player.SetIgnoreTimeScale(true);
    Loop::RunFrame(0.5);
    EXPECT_EQ(player.Time(), 0.5) << "the game is paused, the timeline isn't";
}

// --- Particles

TEST_F(ShownTest, ParticlesAgeAndEndWithoutBeingDrawn) {
    SceneObject& parent = SceneObject::New("effect");
    ParticleSystem& smoke = SceneObject::New("smoke", &parent).AddComponent<ParticleSystem>();
    ParticleSystem& sparks = parent.AddComponent<ParticleSystem>();
    for (ParticleSystem* system : {&smoke, &sparks}) {
        system->loops = false;
        system->duration = 1;
        system->startLifetime = {1, 1};
    }
    smoke.rateOverTime = 8;
    sparks.rateOverTime = 0;
    sparks.bursts = {{0.5f, 3}};
    int ends = 0;
    sparks.ended.Add([&] { ++ends; });
    sparks.Play();

    Loop::RunFrame(0.5);
    EXPECT_EQ(smoke.ParticleCount(), 4);
    EXPECT_EQ(sparks.ParticleCount(), 0);
    Loop::RunFrame(0.25);
    EXPECT_EQ(sparks.ParticleCount(), 3);
    EXPECT_FLOAT_EQ(sparks.Particles().front().age, 0.25f);
    Loop::RunFrame(0.5);
    EXPECT_FALSE(sparks.IsEmitting());
    EXPECT_EQ(ends, 0);
    Loop::RunFrame(0.5);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(sparks.IsAlive()) << "the smoke below it still is";
    Loop::RunFrame(0.5);
    EXPECT_FALSE(sparks.IsAlive());
}

TEST_F(ShownTest, SameSeedMakesTheSameParticles) {
    ParticleSystem& system = SceneObject::New("effect").AddComponent<ParticleSystem>();
    system.autoRandomSeed = false;
    system.randomSeed = 7;
    std::vector<Vec3> positions[2];
    for (std::vector<Vec3>& seen : positions) {
        system.Stop();
        system.Clear();
        system.Play();
        system.Simulate(1);
        for (const Particle& particle : system.Particles()) seen.push_back(particle.position);
    }
    EXPECT_EQ(positions[0].size(), 10u);
    EXPECT_EQ(positions[0], positions[1]);
}

// --- Materials

TEST_F(ShownTest, RendererChangesItsOwnMaterialsOnly) {
    Write("steel", R"({"asset": "Material", "keywords": ["SHINE"],
        "values": {"_Fade": 0.5, "_Scales": [1, 2, 3], "_Color": "#ff0000"}})");
    Content::Open(DataFolder::Path());
    Material& steel = Asset<Material>("steel");
    EXPECT_EQ(steel.MainColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(steel.GetVector("_Scales"), (Vec4{1, 2, 3, 0}));

    MeshRenderer& renderer = SceneObject::New("sword").AddComponent<MeshRenderer>();
    renderer.SetSharedMaterial(steel);
    renderer.OwnMaterial()->SetFloat("_Fade", 1);
    renderer.OwnMaterial()->SetKeyword("SHINE", false);
    EXPECT_EQ(renderer.DrawnMaterials().front()->GetFloat("_Fade"), 1);
    EXPECT_EQ(steel.GetFloat("_Fade"), 0.5f);
    EXPECT_TRUE(steel.IsKeywordEnabled("SHINE"));

    renderer.SetSharedMaterials(renderer.SharedMaterials());
    EXPECT_EQ(renderer.OwnMaterial()->GetFloat("_Fade"), 0.5f) << "a fresh copy";
}

TEST_F(ShownTest, UnreadableTextureGivesAwayItsPixelsOnlyInACopy) {
    Write("map", R"({"asset": "Texture", "width": 2, "height": 1, "pixels": ["#ff0000", "#00ff00"]})");
    Content::Open(DataFolder::Path());
    const Texture& map = Asset<Texture>("map");
    EXPECT_THROW(map.Pixels(), Error);
    EXPECT_THAT(map.CopyReadable().Pixels(), ElementsAre(Color32{255, 0, 0, 255}, Color32{0, 255, 0, 255}));
}

TEST_F(ShownTest, MeshIsDrawnForOneFrame) {
    DrawThisFrame(Mesh::New(), nullptr, Matrix4());
    EXPECT_EQ(DrawnThisFrame().size(), 1u);
    Loop::RunFrame(0.1);
    EXPECT_THAT(DrawnThisFrame(), IsEmpty());
}

// --- Cameras and rays

TEST_F(ShownTest, MainCameraIsTheEnabledOneWithTheTag) {
    SceneObject::New("other").AddComponent<Camera>();
    Camera& camera = SceneObject::New("main").AddComponent<Camera>();
    camera.sceneObject().SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), &camera);
    camera.SetEnabled(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(ShownTest, TransformHasChangedWhenOneAboveItMoves) {
    SceneObject& parent = SceneObject::New("parent");
    Transform& child = SceneObject::New("child", &parent).transform();
    for (const float x : {1.0f, 2.0f}) {
        child.ClearChanged();
        EXPECT_FALSE(child.HasChanged());
        parent.transform().SetLocalPosition({x, 0, 0});
        EXPECT_TRUE(child.HasChanged());
    }
}

TEST_F(ShownTest, TapHitsTheNearestColliderUnderMirroredParents) {
    Device::Current().screenWidth = 200;
    Device::Current().screenHeight = 100;
    Camera& camera = SceneObject::New("camera").AddComponent<Camera>();
    camera.transform().SetPosition({0, 0, -10});

    SceneObject& arena = SceneObject::New("arena");
    arena.transform().SetLocalScale({-2, 1, -1});
    const auto place = [&](const char* name, Vec3 position) -> SceneObject& {
        SceneObject& object = SceneObject::New(name, &arena);
        object.transform().SetLocalPosition(position);
        return object;
    };
    BoxCollider& tower = place("tower", {-2, 0, -5}).AddComponent<BoxCollider>();  // at 4, 0, 5 in the world
    SphereCollider& hero = place("hero", {-2, 0, 0}).AddComponent<SphereCollider>();
    CapsuleCollider& general = place("general", {2, 0, 0}).AddComponent<CapsuleCollider>();
    general.radius = 0.25f;
    general.height = 4;
    hero.sceneObject().SetLayer(3);

    const auto tap = [&](Vec3 world, int layers = -1) -> Collider* {
        const Vec3 screen = camera.WorldToScreen(world);
        const auto hit = FirstHit(camera.ScreenRay({screen.x, screen.y}), 100, layers);
        return hit ? hit->collider : nullptr;
    };
    EXPECT_EQ(tap({4, 0, 0}), &hero);
    EXPECT_EQ(tap({4, 0, 5}), &tower);
    EXPECT_EQ(tap({4, 0, 0}, ~(1 << 3)), nullptr);
    EXPECT_EQ(tap({-4, 1.8f, 0}), &general);
    EXPECT_EQ(tap({-4, 2.2f, 0}), nullptr);
    EXPECT_EQ(tap({0, 0, 0}), nullptr);
    general.sceneObject().SetActive(false);
    EXPECT_EQ(tap({-4, 1, 0}), nullptr);
    EXPECT_LT(camera.WorldToScreen({0, 0, -20}).z, 0);
}

}  // namespace

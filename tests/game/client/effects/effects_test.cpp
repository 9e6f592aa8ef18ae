/*
 * Builds small scenes from JSON written in the tests, runs the engine frame by frame and checks
 * how battle effects begin, end and move. A typical case makes an object, starts it by a direct
 * call, an animation clip or a message, lets Run pass some tenths of a second and reads the state
 * back. The fixture registers itself as BattleLooks, so one flag decides whether the battle counts
 * as watched. Many waits end just before or after a limit that follows from the JSON, so whoever
 * changes a duration there has to work out the waits and expected values again.
 */
#include "game/battleview/effects/animate_material_property.h"
#include "game/battleview/effects/animation_vfx.h"
#include "game/battleview/views/arena/portal.h"
#include "game/battleview/views/models/listeners.h"
#include "game/battleview/views/models/placers.h"
#include "game/match/flow/match_messages.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/state_behaviours.h"
#include "game/units/animation/unit_effects_manager.h"
#include "tests/game/client/effects/made_effects.h"

namespace {

class Effects : public MadeEffects, public BattleLooks {
protected:
    // Registered before the test body runs, so the first effect played already gets its answer
    // from this object's IsWatched.
    Effects() { BattleLooks::Set(this); }
    bool IsWatched() const override { return watched; }

    // The group "Glow" is one effect from a pool, whose particles live for half a second.
    static UnitEffectsManager& Glowing(const std::string& effect, const std::string& particles) {
        // Both arguments are pasted in behind a comma, so each must hold at least one JSON member
        // and must not end in a comma. The particle system does not play by itself, which leaves
        // its start to the effect.
        Write("glow", R"({ "components": [{ "class": "SpawnedPoolableVFX", )" + effect +
                          R"( }, { "class": "ParticleSystem", "playsWhenEnabled": false, "startLifetime": 0.5, )" +
                          particles + " }] }");
        return Make<UnitEffectsManager>(R"({ "components": [{ "class": "UnitEffectsManager",
            "m_attackEffectGroups": [{ "ID": "Glow", "m_effect": { "m_fxObj": ["glow"] } }] }] })");
    }
    // Goes on until somebody stops it. Two particles a second that live for half a second leave
    // about one alive at a time.
    static UnitEffectsManager& Looping() { return Glowing(R"("m_looping": true)", R"("rateOverTime": 2)"); }

    bool watched = true;
};

// The time to live would end this after 1 s, but emission lasts 2 s and the last particle another
// 0.5 s. The longer time wins, so the group still plays at 2.2 s and is over at 3 s.
TEST_F(Effects, AOneShotLastsItsTimeOrItsParticlesWhicheverIsLonger) {
    const auto group = Glowing(R"("m_timeToLive": 1)", R"("loops": false, "duration": 2)").PlayEffectGroup("Glow", {});
    Run(2.2f);
    EXPECT_TRUE(group->IsPlaying());
    Run(0.8f);
    EXPECT_FALSE(group->IsPlaying());
}

TEST_F(Effects, NothingPlaysWhileNobodyWatches) {
    watched = false;
    EXPECT_EQ(Looping().PlayEffectGroup("Glow", {}), nullptr);
}

// A stale group must not touch a pooled instance that was handed out again. The first group's
// instance is forced back and the second group gets the same one, so the first may neither report
// it as playing nor stop it.
TEST_F(Effects, AGroupLeavesAloneWhatServesSomebodyElseByNow) {
    UnitEffectsManager& effects = Looping();
    engine::Transform* const place = &effects.transform();
    const auto first = effects.PlayEffectGroup("Glow", true, place, {}, -1);
    auto* const instance = effects.sceneObject().GetComponentBelow<SpawnedPoolableVFX>();
    instance->ForceStop();
    const auto second = effects.PlayEffectGroup("Glow", true, place, {}, -1);
    // The rest proves something only if the pool gave back the very same instance, hence an
    // assertion that ends the test.
    ASSERT_EQ(effects.sceneObject().GetComponentBelow<SpawnedPoolableVFX>(), instance);

    EXPECT_FALSE(first->IsPlaying());
    first->Stop(true);
    // Long enough for a wrongly stopped effect to run out, as its particles live for only 0.5 s.
    Run(3);
    EXPECT_TRUE(second->IsPlaying());
    second->Stop(true);
    // The effect leaves its carrier at once when stopped, but is switched off only after its
    // remaining particles have had time to die.
    EXPECT_EQ(effects.sceneObject().ChildCount(), 0);
    Run(1);
    EXPECT_FALSE(instance->IsActiveAndEnabled());
}

// The carrier comes from a pool itself. Returning it has to detach the effect and end the group,
// or the next user of the unit would get it with the old glow still on it.
TEST_F(Effects, AnAttachedEffectDoesNotShowInItsCarriersNextLife) {
    UnitEffectsManager& effects = Looping();
    engine::SceneObject& unit = QM::PoolManager::AllocFromPool(engine::SceneObject::New("unit"));
    const auto group = effects.PlayEffectGroup("Glow", true, &unit.transform(), {}, -1);
    Run(0.5f);
    QM::PoolManager::ReturnToPool(&unit);
    EXPECT_EQ(unit.ChildCount(), 0);
    EXPECT_FALSE(group->IsPlaying());
}

TEST_F(Effects, StagesFollowEachOtherAndTheLastParticlesEnd) {
    auto& stages =
        Make<MultiPartVFX>(R"({ "components": [{ "class": "MultiPartVFX", "m_multiPartVFXData": { "m_effectsTimeline": {
            "EnabledStates": ["Intro", "Center"], "VFXIntro": "./In", "VFXCenter": "./Mid" } } }],
        "children": [
          { "name": "In", "components": [{ "class": "AnimationVFX", "m_anim": "./In/Body", "m_showAnim": { "asset": "AnimationClip", "length": 4,
              "tracks": [{ "component": "Transform", "member": "position", "curves": [[[0, 0], [4, 8]], 0, 0] }] } }],
            "children": [{ "name": "Body", "components": [{ "class": "ClipPlayer" }] }] },
          { "name": "Mid", "components": [{ "class": "ParticlesVFX" }, { "class": "ParticleSystem", "playsWhenEnabled": false, "startLifetime": 1 }] }] })");
    const auto& body = Part<engine::Transform>(stages, "In/Body");
    const auto& particles = Part<engine::ParticleSystem>(stages, "Mid");
    // The intro takes 1 s, and the 2 given to Play replaces the centre's own 9 s, so the stages
    // end at 3 s. The intro's clip is 4 s long and has to be squeezed into its one second.
    stages.Init(1, 9, 0, 0);
    stages.Play(2);
    Run(0.5f);
    // Four of the five frames count: 0.4 s at fourfold speed is 1.6 s of the clip, whose curve
    // climbs by 2 a second, which gives 3.2.
    EXPECT_NEAR(body.LocalPosition().x, 3.2f, 0.01f);  // four times as fast, from the frame after it was shown
    EXPECT_EQ(particles.ParticleCount(), 0);
    Run(2);
    EXPECT_FALSE(body.sceneObject().IsActive());
    // The centre has run for about 1.5 s, longer than a particle lives, so the count has settled
    // at one second's worth of emission.
    EXPECT_NEAR(particles.ParticleCount(), 10, 1);
    Run(0.8f);
    EXPECT_FALSE(stages.IsPlaying());
    // Playing ends with the last stage at 3 s, but particles born just before that live until
    // about 4 s. This wait reaches 4.4 s.
    Run(1.1f);
    EXPECT_EQ(particles.ParticleCount(), 0);

    // With every stage at zero length, playing on its own duration must end within one frame
    // instead of waiting forever.
    stages.Init(0, 0, 0, 0);
    stages.Play(MultiPartVFX::c_ownDuration);
    Run(0.1f);
    EXPECT_FALSE(stages.IsPlaying());
}

// The first half hides the effect at 0.8 s, before its delay of 1 s is over, and checks that
// neither of the two Play calls starts it later. The second half lets the delay run out.
TEST_F(Effects, ADelayedEffectBeginsOnceAndNotAfterItsEnd) {
    auto& burst = Make<ParticlesVFX>(R"({
        "components": [{ "class": "ParticlesVFX", "m_delay": 1, "m_objectToEnable": "./Light" }],
        "children": [{ "name": "Light" },
          { "name": "Sparks", "components": [{ "class": "ParticleSystem", "playsWhenEnabled": false, "loops": false,
              "duration": 0.5, "startLifetime": 0.2 }] },
          { "name": "Smoke", "components": [{ "class": "ParticleSystem", "playsWhenEnabled": false, "loops": false,
              "duration": 1, "startLifetime": 9 }] }] })");
    const engine::SceneObject& light = Part<engine::Transform>(burst, "Light").sceneObject();
    const auto& smoke = Part<engine::ParticleSystem>(burst, "Smoke");
    burst.Play();
    Run(0.5f);
    burst.Play();
    Run(0.3f);
    burst.Hide();
    Run(2);
    EXPECT_FALSE(light.IsActive());
    EXPECT_EQ(smoke.ParticleCount(), 0);

    burst.Play();
    Run(0.9f);
    EXPECT_FALSE(light.IsActive());
    // Now 1.5 s after Play: the light came on at 1 s and stays while the sparks last, 0.5 s of
    // emission and 0.2 s of life, so until about 1.7 s.
    Run(0.6f);
    EXPECT_TRUE(light.IsActive());
    Run(0.7f);
    EXPECT_FALSE(light.IsActive()) << "the sparks are out";
    // Smoke particles live for 9 s, so the light evidently does not wait for them.
    EXPECT_GT(smoke.ParticleCount(), 0);
}

TEST_F(Effects, ParticlesRiseFromThePartThatContentNames) {
    UnitEffectsManager& effects = Glowing(R"("m_attachToParent": true, "m_particleEmitterMeshNames": ["Blade"])",
                                          R"("shape": { "kind": "MeshRenderer" })");
    // The blade is added after the manager was made, so its name has to be looked up when the
    // effect plays and not when the manager is created.
    const auto& mesh = engine::SceneObject::New("Blade", &effects.sceneObject()).AddComponent<engine::MeshRenderer>();
    effects.PlayEffectGroup("Glow", true, &effects.transform(), {}, -1);
    const auto* const particles = effects.sceneObject().GetComponentBelow<engine::ParticleSystem>();
    ASSERT_NE(particles, nullptr);
    EXPECT_EQ(particles->shape.meshRenderer, &mesh);
}

TEST_F(Effects, EachStartMovesAMaterialOnAndTheLastValueComesAtOnce) {
    auto& gauge = Make<AnimateMaterialProperty>(
        R"({ "components": [{ "class": "MeshRenderer", "materials": [{ "asset": "Material", "shader": "Lit" }] },
        { "class": "AnimateMaterialProperty", "m_incrementValues": [0, 0.5, 1], "m_incrementDuration": 1 }] })");
    // Each start runs from the preceding entry of the list to the next, wrapping round, and not
    // from where the last run was cut off. Halfway from 1 to 0 is 0.5, and from 0 to 0.5 is 0.25.
    // The step to the last entry jumps straight to 1, and then the round begins again with 0.5.
    for (const float halfWay : {0.5f, 0.25f, 1.0f, 0.5f}) {
        gauge.Play();
        Run(0.5f);
        EXPECT_NEAR(gauge.GetComponent<engine::Renderer>()->OwnMaterial()->MainTextureOffset().x, halfWay, 0.01f);
    }
}

TEST_F(Effects, BehavioursSetASwitchBackAndBlendTheirLayer) {
    auto& animator =
        Make<engine::Animator>(R"({ "components": [{ "class": "Animator", "controller": { "asset": "AnimatorStates",
        "parameters": [{ "name": "Show", "kind": "Bool" }, { "name": "CycleOffset", "value": -1 }],
        "layers": [{ "states": [{ "name": "Base" }] }, { "name": "Over", "states": [
          { "name": "Rest", "transitions": [{ "to": "Shown", "conditions": [{ "parameter": "Show" }], "duration": 1 }] },
          { "name": "Shown", "clip": { "asset": "AnimationClip", "length": 2 }, "behaviours": [{ "class": "RandomizeAnimCycleOffset" },
            { "class": "BlendAnimLayerWeight", "m_weight": 0 }, { "class": "AnimatorTurnOffParameter", "m_parameter": "Show", "m_turnOffAtEnd": true }] }] }] } }] })");
    animator.SetBool("Show", true);
    Run(0.5f);
    // The weight falls from 1 to 0 over the one-second transition. The tolerance leaves room for
    // one frame of 0.1 s.
    EXPECT_NEAR(animator.LayerWeight(1), 0.5f, 0.11f);
    // The parameter starts at -1, so any value from 0 up shows that the behaviour has set it.
    EXPECT_GE(animator.GetFloat("CycleOffset"), 0);
    Run(1);
    EXPECT_EQ(animator.LayerWeight(1), 0);
    // The switch goes back only at the end of the 2 s clip: still on at 1.5 s, off at 2.1 s.
    EXPECT_TRUE(animator.GetBool("Show"));
    Run(0.6f);
    EXPECT_FALSE(animator.GetBool("Show"));
}

TEST_F(Effects, AClipStartsOneSystemByItsNumberOrAllOfThem) {
    auto& handler = Make<VFXAnimEventHandler>(
        R"({ "components": [{ "class": "VFXAnimEventHandler", "m_particleSystems": ["./A", "./B"] },
        { "class": "ClipPlayer", "clip": { "asset": "AnimationClip", "length": 1, "events": [
            { "time": 0.1, "operation": "VFXTriggerParticles", "argument": 1 },
            { "time": 0.6, "operation": "VFXTriggerParticles", "argument": 5 }] } }],
      "children": [{ "name": "A", "components": [{ "class": "ParticleSystem", "playsWhenEnabled": false }] },
                   { "name": "B", "components": [{ "class": "ParticleSystem", "playsWhenEnabled": false }] }] })");
    // The first round ends at 0.4 s, after the event with argument 1, which counts from zero and
    // so starts only B. The second ends at 0.8 s, after the event with argument 5, which is no
    // valid index and therefore starts both.
    for (const bool all : {false, true}) {
        Run(0.4f);
        EXPECT_EQ(Part<engine::ParticleSystem>(handler, "A").IsPlaying(), all);
        EXPECT_TRUE(Part<engine::ParticleSystem>(handler, "B").IsPlaying());
    }
}

TEST_F(Effects, AClipShakesTheCameraAsHardAsItSays) {
    struct Shots : BattleShots {
        Shots() { BattleShots::Set(this); }
        // The object lives on the test's stack, so it has to unregister before it goes, or later
        // shakes would reach a dead object.
        ~Shots() override { BattleShots::Set(nullptr); }
        void ShakeCamera(CameraShake size) override { shakes.push_back(size); }
        std::vector<CameraShake> shakes;
    } shots;
    Make<VFXAnimEventHandler>(
        R"({ "components": [{ "class": "VFXAnimEventHandler" },
        { "class": "ClipPlayer", "clip": { "asset": "AnimationClip", "length": 1, "events": [
            { "time": 0.1, "operation": "VFXTriggerCameraShakeBig" },
            { "time": 0.3, "operation": "VFXTriggerCameraShakeMedium" },
            { "time": 0.5, "operation": "VFXTriggerCameraShakeSmall" }] } }] })");
    Run(0.8f);
    EXPECT_EQ(shots.shakes, (std::vector{CameraShake::Big, CameraShake::Medium, CameraShake::Small}));
}

// Nothing in the game holds such a record yet.
struct HeldMultipliers : engine::Component {
    static void Describe(engine::TypeBuilder<HeldMultipliers>& type) {
        type.Class<engine::Component>("HeldMultipliers");
        ENGINE_FIELDS(values);
    }
    AnimatorOverrideMultiplierValues values;
};

TEST_F(Effects, MultipliersThatContentLeavesOutAreOne) {
    // Has to come before Make, which finds the component by its class name in the JSON.
    engine::TypeRegistry::Add<HeldMultipliers>();
    const AnimatorOverrideMultiplierValues& read =
        Make<HeldMultipliers>(
            R"({ "components": [{ "class": "HeldMultipliers", "values": { "AttackMultiplier": 2 } }] })")
            .values;
    EXPECT_EQ(read.AttackMultiplier, 2);
    EXPECT_EQ(read.DeathMultiplier, 1);
}

TEST_F(Effects, ThePortalLaysTheOwnSidesColourOverTheEnemys) {
    auto& portal = Make<PortalRuneVisualManager>(
        R"({ "components": [{ "class": "MeshRenderer", "materials": [{ "asset": "Material", "shader": "Unlit" }] },
        { "class": "PortalRuneVisualManager", "m_colorThemedMeshRenderers": ["./"], "m_neutralPortalColor": "#000000",
          "m_portalTimelineForEnemyRuneActivation": "./Enemy", "m_portalTimelineForFriendlyRuneActivation": "./Own" }],
      "children": [
        { "name": "Own", "components": [{ "class": "TimelinePlayer" }, { "class": "PortalColorController", "m_targetColor": "#0000ff", "m_weight": 0.5 }] },
        { "name": "Enemy", "components": [{ "class": "TimelinePlayer" }, { "class": "PortalColorController", "m_targetColor": "#ff0000", "m_weight": 0.5 }] }] })");
    Run(0.1f);
    // Over black, the enemy's red at half weight gives (0.5, 0, 0), and the own blue at half
    // weight on top gives (0.25, 0, 0.5). The other order would give (0.5, 0, 0.25). Own stands
    // first among the children, so the order must come from the role and not from the hierarchy.
    EXPECT_EQ(portal.GetComponent<engine::Renderer>()->OwnMaterial()->MainColor(), (engine::Color{0.25f, 0, 0.5f, 1}));
}

TEST_F(Effects, TheGateOpensForItsOwnEventOnly) {
    auto& clips = Make<engine::ClipPlayer>(
        R"({ "components": [{ "class": "PlayGateOpeningAnimationOnEvent", "m_messageId": "Open" },
        { "class": "ClipPlayer", "playsWhenEnabled": false, "clip": { "asset": "AnimationClip" } }] })");
    // The clip does not play when enabled, so only a message can start it.
    Messaging::Dispatch(Messages::OnTutorialDrivenEvent, "Other");
    EXPECT_FALSE(clips.IsPlaying());
    Messaging::Dispatch(Messages::OnTutorialDrivenEvent, "Open");
    EXPECT_TRUE(clips.IsPlaying());
}

TEST_F(Effects, AnObjectStaysBetweenTwoOthersAndUnmirrored) {
    auto& between = Make<LerpWorldPositions>(
        R"({ "scale": [1, 1, -1], "children": [{ "name": "A" }, { "name": "B", "position": [4, 0, 8] },
        { "name": "C", "components": [{ "class": "LerpWorldPositions", "m_srcPos": "./A", "m_dstPos": "./B", "m_lerp": 0.25 }, { "class": "UnflipParticlesX" }] }] })");
    Run(0.1f);
    // A quarter of the way from A at the origin to B is (1, 0, 2) inside the parent, whose scale
    // of -1 turns z to -2 in the world.
    EXPECT_EQ(between.transform().Position(), (engine::Vec3{1, 0, -2}));
    // The parent mirrors along z, and a negative x scale on the child mirrors once more, which
    // cancels it out.
    EXPECT_EQ(between.transform().LocalScale().x, -1);
}

}  // namespace

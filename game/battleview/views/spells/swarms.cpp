/*
 * Draws two area spells as they open and close, and the flutter of single bats. Both spell views
 * measure the spell's zone, start animations in OnPhase and follow Transition() in ShowSpell. For
 * the bats, Begin derives the size and speed that the later frames use, so it has to run before
 * them. The phantoms keep a running angle that turns both ghosts and pool. The flutter knows
 * nothing of the spell and moves its own transform by rendered time.
 */
#include "game/battleview/views/spells/swarms.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/abilities/zones/box.h"
#include "game/abilities/zones/circle.h"
#include "game/battleview/effects/effect_random.h"
#include "game/match/flow/game_manager.h"

// --- Bats

void BatSwarm_View::Describe(engine::TypeBuilder<BatSwarm_View>& type) {
    type.Class<SpellPhaseView>("BatSwarm_View");
    ENGINE_FIELDS(m_groundEffectScaleTransform, m_groundEffectOrigin, m_groundEffectRenderer, m_animatedBatsRoot,
                  m_batParticleSystem, m_smokeParticleSystem, m_batsAnimator, m_batTrails);
}

void BatSwarm_View::Rewind() {
    m_batParticleSystem->sceneObject().SetActive(false);
    m_smokeParticleSystem->sceneObject().SetActive(false);
    m_batParticleSystem->startRotationX = GameManager::Instance()->GameplaySpaceMirrored() ? 90 : -90;
    m_groundEffectRenderer->SetEnabled(false);
    EnableTrails(false);
    m_trailInitDelay = 2;
}

void BatSwarm_View::Begin() {
    m_width = Zone<TargetZone_Box>().Width().FloatValue();
    m_height = Zone<TargetZone_Box>().Height().FloatValue();
    // Half the height back from the centre is the box's near edge: for a height of 10 the origin
    // moves to -5.
    m_groundEffectOrigin->SetLocalPosition({0, 0, -m_height / 2});
    m_groundEffectScaleTransform->SetLocalScale({m_width, 1, m_height});
    const float opening = Spell().TransitionInDuration().FloatValue();
    // The flock crosses the whole box while it opens: a height of 12 in 1.5 seconds makes 8 a
    // second. Without an opening time the flock stays in place.
    m_batSpeed = opening > 0 ? m_height / opening : 0;
    OpenEmitter(0);
}

void BatSwarm_View::OnPhase(Phase phase) {
    if (phase == Phase::Intro) m_batsAnimator->SetTrigger("Bats_Enter");
    if (phase == Phase::Active) m_batsAnimator->SetTrigger("Bats_Leave");
    if (phase != Phase::TransitionIn && phase != Phase::TransitionOut) return;
    for (const auto& particles : {m_batParticleSystem, m_smokeParticleSystem}) {
        // Closing only stops the emission. The objects stay active, so particles already in the
        // air can live out their time.
        particles->emissionEnabled = phase == Phase::TransitionIn;
        particles->sceneObject().SetActive(true);
    }
}

void BatSwarm_View::ShowSpell() {
    const bool closes = Spell().GetSpellState() >= Phase::TransitionOut;
    if (!closes) {
        OpenEmitter(Transition());
        m_groundEffectRenderer->SetEnabled(true);
    }
    // The value runs from -1 to 0 while the box opens. Transition() falls again as it closes,
    // which takes the value on from 0 to 1.
    SetShaderValue(m_groundEffectRenderer.Get(), "_FadeIn", closes ? 1 - Transition() : Transition() - 1);

    // This is negative during the intro: at a speed of 8, half a second before its end, the flock
    // is at -4. It passes 0 just as the box begins to open.
    const float sinceIntro = (Spell().GetElapsedTime(false) - Spell().IntroDuration()).FloatValue();
    m_animatedBatsRoot->SetLocalPosition({0, 0, sinceIntro * m_batSpeed});
    // Rewind sets 2, so the second ShowSpell of a cast turns the trails on, after the flock has
    // been moved to its new start. The first test keeps the count from going below 0.
    if (m_trailInitDelay > 0 && --m_trailInitDelay == 0) EnableTrails(true);
}

// The last stretch is left to the bats' own flight.
void BatSwarm_View::OpenEmitter(float part) const {
    // For a height of 20, half open gives 10 and fully open gives 16 instead of 20. A box shorter
    // than 4 would give a negative length, which becomes 0.
    const float length = std::max(std::min(m_height * part, m_height - 4), 0.0f);
    engine::ParticleShape& shape = m_batParticleSystem->shape;
    // The centre moves with half the length, so the near end stays at 0 and only the far end
    // advances.
    shape.position.z = length / 2;
    shape.scale = {m_width - 1, shape.scale.y, length};
}

void BatSwarm_View::EnableTrails(bool enabled) const {
    for (const auto& trail : m_batTrails) {
        if (trail) trail->SetEnabled(enabled);
    }
}

void BatSwarm_BatFlutter::Describe(engine::TypeBuilder<BatSwarm_BatFlutter>& type) {
    type.Class<engine::Component>("BatSwarm_BatFlutter");
    ENGINE_FIELDS(m_Freq0, m_Freq1, m_Amp0, m_Amp1);
}

void BatSwarm_BatFlutter::OnEnabled() {
    // A random start puts bats with equal frequencies out of step with each other.
    m_timer = DrawForEffect({0, 1000});
}

void BatSwarm_BatFlutter::OnUpdate() {
    m_timer += engine::Clock::DeltaTime();
    const auto wave = [this](engine::Vec3 frequency, engine::Vec3 amplitude) {
        const engine::Vec3 angle = frequency * m_timer;
        return Scale({std::sin(angle.x), std::sin(angle.y), std::sin(angle.z)}, amplitude);
    };
    // The local position is overwritten, so a bat's place in the flock has to come from its
    // parent. Amplitudes of 0.2 and 0.1 keep it within 0.3 on that axis.
    transform().SetLocalPosition(wave(m_Freq0, m_Amp0) + wave(m_Freq1, m_Amp1));
}

// --- Phantoms

void PhantomHordes_View::Describe(engine::TypeBuilder<PhantomHordes_View>& type) {
    type.Class<SpellPhaseView>("PhantomHordes_View");
    ENGINE_FIELDS(m_extendRadiusForGhosts, m_poolScaleTransform, m_ghostRotatorTransform, m_ghostRotatorSpeed,
                  m_ghostAnimators, m_poolRenderer);
}

void PhantomHordes_View::Rewind() {
    m_rotation = 0;
    m_poolScaleTransform->SetLocalScale({});
}

void PhantomHordes_View::OnPhase(Phase phase) {
    if (phase != Phase::Intro && phase != Phase::TransitionOut) return;
    // The radius is read afresh as the ghosts enter and as they leave. It goes to each ghost's
    // parent, not to the ghost's own transform.
    const float radius = Zone<TargetZone_Circle>().Radius().FloatValue() + m_extendRadiusForGhosts;
    for (const auto& ghost : m_ghostAnimators) {
        if (!ghost) continue;
        ghost->SetTrigger(phase == Phase::Intro ? "GhostEnter" : "GhostExit");
        ghost->transform().Parent()->SetLocalPosition({radius, 0, 0});
    }
}

void PhantomHordes_View::ShowSpell() {
    const float open = Transition();
    // The scale is a diameter: a radius of 3 gives 6 when fully open and 3 when half open.
    const float size = 2 * Zone<TargetZone_Circle>().Radius().FloatValue() * open;
    m_poolScaleTransform->SetLocalScale({size, size, size});
    SetShaderValue(m_poolRenderer.Get(), "_FadeIn", open);

    const bool leaves = Spell().GetSpellState() >= Phase::TransitionOut;
    // Both ends of the spell share one speed curve. Half of the intro reads it at 0.25; when the
    // ghosts leave, a Transition() of 0.5 reads it at 0.75.
    const float lived = leaves ? 1 - open / 2 : Spell().GetIntroPercentage(false).FloatValue() / 2;
    // The speed varies, so the angle is summed up frame by frame. The pool turns at 0.3 of it: 30
    // degrees for every 100 of the ghosts.
    m_rotation += engine::Clock::DeltaTime() * m_ghostRotatorSpeed.Evaluate(lived);
    m_ghostRotatorTransform->SetLocalRotation(engine::Quat::Euler({0, m_rotation, 0}));
    m_poolScaleTransform->SetLocalRotation(engine::Quat::Euler({0, 0.3f * m_rotation, 0}));
}

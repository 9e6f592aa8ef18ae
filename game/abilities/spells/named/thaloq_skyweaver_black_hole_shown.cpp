// What is seen and heard of the black hole. Nothing here reaches the simulation.
#include "engine/types/fixed_curve_kind.h"
#include "game/abilities/spells/named/black_hole_spining_info.h"
#include "game/sim/host/battle_presentation.h"

using BlackHoleSpinClass = ThaloqSkyweaverBlackHole::BlackHoleSpinClass;

const engine::EnumTable& EnumTableOf(BlackHoleSpinClass::Space) {
    static constexpr engine::EnumMember members[] = {{"World", 0}, {"Local", 1}};
    static constexpr engine::EnumTable table{"Space", members};
    return table;
}

void BlackHoleSpinClass::Describe(engine::TypeBuilder<BlackHoleSpinClass>& type) {
    type.Record("ThaloqSkyweaverBlackHole.BlackHoleSpinClass");
    ENGINE_FIELDS(Transform, SpeedMinMax, SpeedCurve, RotatingAxis, RotationSpace);
}

// The curve places the speed between the two ends of SpeedMinMax, and one unit of speed is a
// quarter turn a second. At speed 2, a step of 0.25 seconds turns the part by 2 * 0.25 * 90 = 45
// degrees.
void BlackHoleSpinClass::UpdateRotation(Fixed alpha, Fixed timeStep) const {
    constexpr float c_degreesPerSecond = 90;
    if (!Transform) return;
    // The clamp keeps a curve that overshoots from driving the speed beyond its two ends.
    const float curveAlpha = Fixed::Clamp01(SpeedCurve.EvaluateFixed(alpha)).FloatValue();
    const float speed = engine::Lerp(SpeedMinMax.x, SpeedMinMax.y, curveAlpha);
    const engine::Quat turn = engine::Quat::Euler(RotatingAxis * (speed * timeStep.FloatValue() * c_degreesPerSecond));
    // The order of the product chooses the axes: with the turn on the right the part spins about
    // its own, with the turn on the left about those of the world.
    if (RotationSpace == Space::Local) {
        Transform->SetLocalRotation(Transform->LocalRotation() * turn);
    } else {
        Transform->SetRotation(turn * Transform->Rotation());
    }
}

void ThaloqSkyweaverBlackHole::ShowAtTarget() {
    const float radius = m_blackHoleRadius.FloatValue();
    for (const engine::Ref<engine::Transform>& part : m_scaledTransforms) {
        if (part) part->SetLocalScale({radius, m_scaleYAxis ? radius : part->LocalScale().y, radius});
    }
    transform().SetLocalPosition(Position.Current().ToVector3());
    if (m_blackHoleSceneObject) m_blackHoleSceneObject->SetActive(false);
    if (m_implosionSceneObject) m_implosionSceneObject->SetActive(false);
}

void ThaloqSkyweaverBlackHole::ShowOrbsFlight() {
    if (m_startOrbs) {
        m_startOrbs->SetActive(true);
        // The orbs become a sibling of this object, so that their local positions are measured in
        // the same space as the hole's own, and are not carried along by an object that already
        // stands at the target. TakeOrbsBack undoes this.
        m_startOrbs->SetParent(sceneObject().Parent());
        m_startOrbs->transform().SetLocalRotation(
            engine::Quat::LookRotation((Position.Current() - m_orbStartPos).ToVector3()));
    }
    PlaceOrbs();
    const float flight = OrbsFlightSeconds();
    if (m_startOrbsAnimator) {
        // Fits the clip to the flight: a clip of 2 seconds over a flight of 0.5 plays at speed 4.
        // Without a clip or a flight time it plays at its normal speed.
        m_startOrbsAnimator->SetSpeed(m_startOrbsAnim && flight > 0 ? m_startOrbsAnim->Length() / flight : 1);
    }
    UpdateAudio(m_startOrbsSFX, 0);
}

// By their average speed, with a tenth more for the arc.
float ThaloqSkyweaverBlackHole::OrbsFlightSeconds() const {
    constexpr int c_samples = 10;
    // The start speed counts as the sample at zero, which makes eleven with the ten of the loop.
    // With speeds from 1 to 3 and a straight curve the average is 22 / 11 * 10 = 20, so 40 units
    // of ground take 2 seconds, and 2.2 with the arc.
    Fixed sum = m_startOrbsIntroSpeedStart;
    for (int i = 1; i <= c_samples; ++i) {
        sum += Fixed::Lerp(m_startOrbsIntroSpeedStart, m_startOrbsIntroSpeedEnd,
                           m_startOrbsSpeedCurve.EvaluateFixed(Fixed(i) / c_samples));
    }
    const float average = sum.FloatValue() / (c_samples + 1) * c_speedScale;
    const float distance = (Position.Current() - m_orbStartPos).MagnitudeXZ().FloatValue();
    return average > 0 ? distance / average * 1.1f : 0;
}

void ThaloqSkyweaverBlackHole::PlaceOrbs() const {
    if (m_startOrbs) m_startOrbs->transform().SetLocalPosition(m_orbCurrentPos.ToVector3());
}

void ThaloqSkyweaverBlackHole::TakeOrbsBack() {
    if (!m_startOrbs) return;
    m_startOrbs->SetParent(&sceneObject());
    m_startOrbs->SetActive(false);
}

void ThaloqSkyweaverBlackHole::BlackHoleUpdateVFXRotations(Fixed timeStep) const {
    // Needs a running tick, since the optional is read unchecked. A timer of 0.25 at a rate of 1
    // gives an alpha of 0.75.
    const Fixed untilTick = m_blackHoleTick->TickTimer() / m_blackHoleTick->TickRate();
    const Fixed alpha = m_blackHoleDuration > 0 ? Fixed::One - untilTick : Fixed::Zero;
    for (const BlackHoleSpinClass& part : m_blackHoleSpinSettings) part.UpdateRotation(alpha, timeStep);
}

void ThaloqSkyweaverBlackHole::StartImplosionEffects() {
    m_implosionEffectsRunning = true;
    UpdateAudio(m_preImplosionSFX, 0);
    if (m_implosionAnim) m_implosionAnim->Play();
}

// The fade belongs to the sound being started, not to the one it replaces: the old sound goes out
// over the length stored by the call before, and the new length is stored only afterwards. An
// empty id just fades out what is heard.
void ThaloqSkyweaverBlackHole::UpdateAudio(const std::string& id, float fadeOutLength) {
    Present([&](BattleSound& sound) {
        sound.FadeOutSoundsOn(*this, m_soundFadeOut);
        if (!id.empty()) sound.PlaySoundOn(id, *this);
    });
    m_soundFadeOut = fadeOutLength;
}

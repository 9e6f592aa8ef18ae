/*
 * Brings each unit of the spell in along its own path and shows its crash, following the state and
 * progress that the spell effect reports for each index. Begin builds one diver per unit, so the
 * index in m_divers is also the effect's unit index. Show then raises each diver's state to the
 * effect's, and OnStateChanged starts what belongs to each step. Between those steps Fly moves the
 * model, and Show dissolves it once the damage is done. Rewind empties the divers but keeps the
 * models for the next cast.
 */
#include "game/battleview/views/spells/pitlaunchers.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/battleview/effects/effect_random.h"
#include "game/core/utilities/math.h"

void Pitlaunchers_View::Describe(engine::TypeBuilder<Pitlaunchers_View>& type) {
    type.Class<EntityView>("Pitlaunchers_View");
    ENGINE_FIELDS(m_pitlaunchersAnimator, m_amountOfFlyVariants, m_impactEffectID, m_entranceRotationDifference,
                  m_moveProgressCurve, m_crashProgressCurve, m_faceAlongCurveAmountCurve, m_dissolveTimeRange,
                  m_deathSFXID, m_flyinSFXID, m_flySFXID, m_flyVOSFXID, m_flySFXDelay, m_flySFXFadeOut);
}

// Show can leave a model fully dissolved, so the amount goes back to 0 here before the model is
// used again.
void Pitlaunchers_View::Rewind() {
    m_divers.clear();
    for (const auto& animator : m_pitlaunchersAnimator) {
        animator->sceneObject().SetActive(false);
        SetDissolve(animator->sceneObject(), 0);
    }
}

void Pitlaunchers_View::Begin() {
    m_spell = GetComponent<SpellEffect_Pitlaunchers>();
    if (m_pitlaunchersAnimator.empty()) return;
    const engine::Animator& first = *m_pitlaunchersAnimator.front();
    // The list only grows: a later cast with fewer units leaves the surplus models inactive, as
    // Rewind put them. The reference is to the animator itself and not to the vector's slot, so it
    // outlives a reallocation.
    while (std::ssize(m_pitlaunchersAnimator) < m_spell->UnitCount()) {
        m_pitlaunchersAnimator.emplace_back(engine::Instantiate(first, first.sceneObject().Parent()));
    }
    for (int i = 0; i < m_spell->UnitCount(); ++i) {
        // Integer division fans the divers out to alternate sides. With a difference of 10
        // degrees, indices 0 to 4 get 0, 10, -10, 20 and -20.
        const float yaw = m_entranceRotationDifference * static_cast<float>((i + 1) / 2 * (i % 2 == 1 ? 1 : -1));
        const engine::Vec3 way = engine::Quat::Euler({0, yaw, 0}) * Facing() * m_spell->FlightDistance().FloatValue();
        Diver& diver = m_divers.emplace_back();
        diver.animator = m_pitlaunchersAnimator[i];
        diver.end = (m_targetPos + m_spell->GetPitlauncherFlyInOffset(i)).ToVector3();
        // The start lies one flight distance back from the end, so each diver travels along its
        // own way and arrives at its own offset.
        diver.start = diver.position = diver.end - way;
        diver.rotation = engine::Quat::LookRotation(way);
        Place(diver.animator->transform(), diver.position);
    }
}

void Pitlaunchers_View::Show() {
    for (int i = 0; i < std::ssize(m_divers); ++i) {
        Diver& diver = m_divers[i];
        // One by one: a short flight or a long frame leaves none out.
        while (diver.state < m_spell->GetDiverState(i)) {
            // Stepping by one needs State's values to be consecutive and in the order of play. A
            // reported state below the diver's own is ignored.
            diver.state = static_cast<State>(static_cast<int>(diver.state) + 1);
            OnStateChanged(diver);
        }
        if (diver.state == State::Flying || diver.state == State::Crashing) {
            Fly(diver, m_spell->GetFlightNormalizedProgress(i),
                m_spell->GetCrashNormalizedDurationFraction(i).FloatValue());
        }
        // With a range of 0.25 to 0.75, a progress of 0.5 gives (0.5 - 0.25) / 0.5 = 0.5. From the
        // upper end on it is 1, which also keeps a range of no width from dividing by 0.
        const auto [from, to] = m_dissolveTimeRange;
        const float lain = m_spell->GetPostDamageNormalizedProgress(i);
        if (diver.state == State::PostDamage && lain >= from) {
            SetDissolve(diver.animator->sceneObject(), lain < to ? (lain - from) / (to - from) : 1);
        }
    }
}

void Pitlaunchers_View::OnStateChanged(Diver& diver) const {
    engine::Transform& body = diver.animator->transform();
    switch (diver.state) {
        case State::Flying:
            return Launch(diver);
        case State::Crashing:
            diver.flight.StopAudio();
            AudioController::Play(m_flyVOSFXID, body);
            return;
        case State::Damage:
            // The last Fly may have stopped short of the end, and its height came from a curve, so
            // the exact end is set before the effect and the sound use it.
            Place(body, diver.end);
            diver.animator->SetTrigger("Crash");
            PlayEffect(m_impactEffectID, diver.end);
            AudioController::Play(m_deathSFXID, body.Position());
            return;
        case State::Done:
            return body.sceneObject().SetActive(false);
        case State::Idle:
        case State::PostDamage:
            return;
    }
}

void Pitlaunchers_View::Launch(Diver& diver) const {
    engine::Animator& animator = *diver.animator;
    animator.sceneObject().SetActive(true);
    animator.Play("Flying");
    // The variant is spread over a blend from 0 to 1: of 3 variants, number 1 gives 0.5 and number
    // 2 gives 1. A single variant gives 0, as the division would be by 0.
    const auto variant = static_cast<float>(EffectRandom().Range(0, m_amountOfFlyVariants));
    animator.SetFloat("FlyAnimBlend",
                      m_amountOfFlyVariants > 1 ? variant / static_cast<float>(m_amountOfFlyVariants - 1) : 0);
    AudioController::Play(m_flyinSFXID, animator.transform());
    diver.flight.Play(m_flySFXID, animator.transform(), 1, m_flySFXDelay);
    diver.flight.FadeOutLength = m_flySFXFadeOut;
}

// Only x and z come from the line between start and end; the curve replaces the height. Both
// curves are read at the progress of the whole flight, not of their own part: with a crash
// fraction of 0.2, the crash curve is read from 0.8 to 1.
void Pitlaunchers_View::Fly(Diver& diver, float progress, float crashFraction) const {
    constexpr float c_flightHeight = 15;
    const engine::Vec3 before = diver.position;
    diver.position = Lerp(diver.start, diver.end, progress);
    diver.position.y =
        c_flightHeight * (progress < 1 - crashFraction ? m_moveProgressCurve : m_crashProgressCurve).Evaluate(progress);

    // A diver that has not moved since the last frame has no direction to look along, so the
    // caster's facing takes its place.
    const engine::Vec3 moved = Normalized(diver.position - before);
    const engine::Quat wanted = Slerp(engine::Quat::LookRotation(Facing()),
                                      engine::Quat::LookRotation(moved == engine::Vec3() ? Facing() : moved),
                                      std::clamp(m_faceAlongCurveAmountCurve.Evaluate(progress), 0.0f, 1.0f));
    // The turn is limited by time, not by frame: a frame of 0.02 seconds allows 3 degrees, and 30
    // in the last tenth of the flight, where the path may bend sharply.
    const float mostDegrees = (progress > 0.9f ? 1500.0f : 150.0f) * engine::Clock::DeltaTime();
    diver.rotation = QM::Math::TurnedTowards(diver.rotation, wanted, mostDegrees);
    Place(diver.animator->transform(), diver.position);
    Turn(diver.animator->transform(), diver.rotation);
}

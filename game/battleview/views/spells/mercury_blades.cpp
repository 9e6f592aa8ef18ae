/*
 * Shows a spell of several blasts with a blade for each. Rewind hides the blades of earlier casts,
 * Begin brings out as many as the spell has timings, and Show compares the spell's timer with
 * those timings to launch each blade and let it strike. One index joins blade, offset and timing,
 * so Show relies on Begin having filled the list for this spell.
 */
#include "game/battleview/views/spells/mercury_blades.h"

#include "game/audio/playback/audio_controller.h"
#include "game/battleview/effects/effect_random.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/spawning/gameplay_space.h"

void MercuryBlades_View::Describe(engine::TypeBuilder<MercuryBlades_View>& type) {
    type.Class<EntityView>("MercuryBlades_View");
    ENGINE_FIELDS(m_mercuryBladeAnimator_Template, m_impactEffectID, m_startSFXID, m_launchSFXID);
}

void MercuryBlades_View::Rewind() {
    for (const auto& blade : m_mercuryBladeInstancesAnimators) blade->sceneObject().SetActive(false);
}

void MercuryBlades_View::Begin() {
    m_spell = GetComponent<SpellEffect_MultiBlast>();
    auto& blades = m_mercuryBladeInstancesAnimators;
    const auto angle = [](int from, int to) { return static_cast<float>(EffectRandom().Range(from, to)); };
    for (int i = 0; i < std::ssize(m_spell->GetBlastTimings()); ++i) {
        // Grows the list only past its end: with three blades kept and five timings, two are made.
        // Surplus blades stay hidden from Rewind.
        if (i == std::ssize(blades))
            blades.emplace_back(engine::Instantiate(*m_mercuryBladeAnimator_Template, &sceneObject()));
        engine::Animator& blade = *blades[i];
        blade.sceneObject().SetActive(true);
        // A kept blade may still be in its last pose and dissolved, so both are reset.
        blade.Play("Idle");
        SetDissolve(blade.sceneObject(), 0);
        blade.transform().SetLocalPosition(m_spell->GetBurstPositionOffset(i).ToVector3());
        blade.transform().SetLocalRotation(engine::Quat::Euler({angle(-30, 30), angle(0, 360), angle(-30, 30)}));
    }
    m_currentSpellTimer = -1;  // the first blade may be due at the very start
    AudioController::Play(m_startSFXID, GameplaySpaceToWorldSpace(m_targetPos.ToVector3()));
}

void MercuryBlades_View::Show() {
    const float before = std::exchange(m_currentSpellTimer, m_spell->GetCurrentSpellTimer().FloatValue());
    // True only in the step that reaches the time: going from 0.9 to 1.1 passes 1.0, and the next
    // step from 1.1 doesn't. A long step can pass several times at once, so no blast is skipped.
    const auto passes = [&](Fixed time) {
        return before < time.FloatValue() && time.FloatValue() <= m_currentSpellTimer;
    };
    const float remaining = m_spell->GetRemainingTimeToLive().FloatValue();
    const std::vector<Fixed>& impacts = m_spell->GetBlastTimings();
    for (std::size_t i = 0; i < impacts.size(); ++i) {
        engine::Animator& blade = *m_mercuryBladeInstancesAnimators[i];
        // The launch leads the impact: a blast at 2.0 with 0.5 before it flies in at 1.5.
        if (passes(impacts[i] - m_spell->GetTimeBeforeEachBlast())) {
            blade.SetTrigger("FlyIn");
            AudioController::Play(m_launchSFXID, blade.transform());
        }
        if (passes(impacts[i])) {
            const engine::Quat yaw = engine::Quat::Euler({0, static_cast<float>(EffectRandom().Range(0, 359)), 0});
            PlayEffect(m_impactEffectID, WorldSpaceToGameplaySpace(blade.transform().Position()), yaw);
            BattleShots::Get().ShakeCamera(CameraShake::Small);
        }
        // With 0.25 seconds left the blade is dissolved by 0.75.
        if (remaining >= 0 && remaining < 1) SetDissolve(blade.sceneObject(), 1 - remaining);
    }
}

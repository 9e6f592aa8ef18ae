/*
 * Animates two kinds of light over time: the emissive colour of a unit, worked out anew each
 * update, and the intensity of a light, raised by a routine each time its component is enabled.
 * The unit's colour starts from a pulse and is blended towards the ability's pulse and then the
 * dead colour.
 */
#include "game/camera/components/animators/glow.h"

#include "engine/time/clock.h"
#include "game/camera/battle/camera_math.h"
#include "game/camera/looks/material_fx_manager.h"
#include "game/core/components/auto_component.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

void PulseEmissive::Describe(engine::TypeBuilder<PulseEmissive>& type) {
    type.Class<engine::Component>("PulseEmissive");
    ENGINE_FIELDS(m_minCol, m_maxCol, m_curve, m_duration, m_minColSpecial, m_maxColSpecial, m_curveSpecial, m_deadCol);
}

void PulseEmissive::OnUpdate() {
    using CameraMath::Clamp01;
    if (!IsBattleWatched()) return;
    const float seconds = engine::Clock::DeltaTime();
    if (const auto* const health = GetComponent<LockstepAttackable>()) {
        // Death fades in over half a second, but a unit that is alive again loses the colour at
        // once.
        m_deadBlend = health->IsDead ? Clamp01(m_deadBlend + 2 * seconds) : 0;
    }
    if (const auto* const hero = GetComponent<HeroUnit>()) {
        // Rises in half a second and falls in a whole one.
        m_specialBlend = Clamp01(m_specialBlend + (hero->IsHeroAbilityInProgress() ? 2 * seconds : -seconds));
    }
    auto* const effects = GetComponent<MaterialFXManager>();
    if (!effects) return;

    // The timer is a fraction of the pulse that both curves share: at a duration of 2 seconds, 0.9
    // plus half a second gives 1.15, which wraps to 0.15. Without a duration it rests at the
    // curve's end.
    m_timer = m_duration > 0 ? std::fmod(m_timer + seconds / m_duration, 1.0f) : 1;
    const engine::Color usual = Lerp(m_minCol, m_maxCol, Clamp01(m_curve.Evaluate(m_timer)));
    const engine::Color special = Lerp(m_minColSpecial, m_maxColSpecial, Clamp01(m_curveSpecial.Evaluate(m_timer)));
    // The dead colour is blended last, so at full strength it hides both pulses.
    effects->SetEmissive(Lerp(Lerp(usual, special, m_specialBlend), m_deadCol, m_deadBlend));
}

void IncreaseLightIntensityOnEnable::Describe(engine::TypeBuilder<IncreaseLightIntensityOnEnable>& type) {
    type.Class<engine::Component>("IncreaseLightIntensityOnEnable");
    type.Wire("m_light", &IncreaseLightIntensityOnEnable::m_light);
    ENGINE_FIELDS(m_targetIntensity, m_duration, m_curve);
}

void IncreaseLightIntensityOnEnable::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void IncreaseLightIntensityOnEnable::OnEnabled() {
    // Without this, enabling again during a rise would leave two routines setting the same light.
    StopAllRoutines();
    StartRoutine(Increase());
}

engine::Routine IncreaseLightIntensityOnEnable::Increase() {
    // The light is tested each turn because it may go away between frames. The turn that reaches 1
    // still sets the final intensity; without a duration that is the first.
    for (float elapsed = 0, fraction = 0; fraction < 1 && m_light;) {
        fraction = m_duration > 0 ? CameraMath::Clamp01(elapsed / m_duration) : 1;
        m_light->SetIntensity(CameraMath::Mix(0.0f, m_targetIntensity, m_curve.Evaluate(fraction)));
        elapsed += engine::Clock::DeltaTime();
        co_await engine::NextFrame{};
    }
}

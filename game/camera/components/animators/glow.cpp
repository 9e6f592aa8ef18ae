#include "game/camera/components/animators/glow.h"

#include "engine/time/clock.h"
#include "game/camera/battle/camera_math.h"
#include "game/camera/looks/material_fx_manager.h"
#include "game/core/components/auto_component.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/hero_unit.h"

void PulseEmissive::Describe(engine::TypeBuilder<PulseEmissive>& type) {
    type.Class<engine::Component>("PulseEmissive");
    type.Field("m_minCol", &PulseEmissive::m_minCol);
    type.Field("m_maxCol", &PulseEmissive::m_maxCol);
    type.Field("m_curve", &PulseEmissive::m_curve);
    type.Field("m_duration", &PulseEmissive::m_duration);
    type.Field("m_minColSpecial", &PulseEmissive::m_minColSpecial);
    type.Field("m_maxColSpecial", &PulseEmissive::m_maxColSpecial);
    type.Field("m_curveSpecial", &PulseEmissive::m_curveSpecial);
    type.Field("m_deadCol", &PulseEmissive::m_deadCol);
}

void PulseEmissive::OnUpdate() {
    using CameraMath::Clamp01;
    if (!IsBattleWatched()) return;
    const float seconds = engine::Clock::DeltaTime();
    if (const auto* const health = GetComponent<LockstepAttackable>()) {
        m_deadBlend = health->IsDead ? Clamp01(m_deadBlend + 2 * seconds) : 0;
    }
    if (const auto* const hero = GetComponent<HeroUnit>()) {
        m_specialBlend = Clamp01(m_specialBlend + (hero->IsHeroAbilityInProgress() ? 2 * seconds : -seconds));
    }
    auto* const effects = GetComponent<MaterialFXManager>();
    if (!effects) return;

    m_timer = m_duration > 0 ? std::fmod(m_timer + seconds / m_duration, 1.0f) : 1;
    const engine::Color usual = Lerp(m_minCol, m_maxCol, Clamp01(m_curve.Evaluate(m_timer)));
    const engine::Color special = Lerp(m_minColSpecial, m_maxColSpecial, Clamp01(m_curveSpecial.Evaluate(m_timer)));
    effects->SetEmissive(Lerp(Lerp(usual, special, m_specialBlend), m_deadCol, m_deadBlend));
}

void IncreaseLightIntensityOnEnable::Describe(engine::TypeBuilder<IncreaseLightIntensityOnEnable>& type) {
    type.Class<engine::Component>("IncreaseLightIntensityOnEnable");
    type.Wire("m_light", &IncreaseLightIntensityOnEnable::m_light);
    type.Field("m_targetIntensity", &IncreaseLightIntensityOnEnable::m_targetIntensity);
    type.Field("m_duration", &IncreaseLightIntensityOnEnable::m_duration);
    type.Field("m_curve", &IncreaseLightIntensityOnEnable::m_curve);
}

void IncreaseLightIntensityOnEnable::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void IncreaseLightIntensityOnEnable::OnEnabled() {
    StopAllRoutines();
    StartRoutine(Increase());
}

engine::Routine IncreaseLightIntensityOnEnable::Increase() {
    for (float elapsed = 0, fraction = 0; fraction < 1 && m_light;) {
        fraction = m_duration > 0 ? CameraMath::Clamp01(elapsed / m_duration) : 1;
        m_light->SetIntensity(CameraMath::Mix(0.0f, m_targetIntensity, m_curve.Evaluate(fraction)));
        elapsed += engine::Clock::DeltaTime();
        co_await engine::NextFrame{};
    }
}

#include "game/units/animation/effect_group.h"

#include <algorithm>

void EffectSet::Describe(engine::TypeBuilder<EffectSet>& type) {
    type.Record("EffectSet");
    type.Field("m_fxParticles", &EffectSet::m_fxParticles);
}

void EffectSet::Play() {
    for (const engine::Ref<engine::ParticleSystem>& particles : m_fxParticles) {
        if (!particles) continue;
        particles->Clear();
        particles->Play();
    }
}

void EffectSet::Stop() {
    for (const engine::Ref<engine::ParticleSystem>& particles : m_fxParticles) {
        if (particles) particles->Stop();
    }
}

bool EffectSet::IsPlaying() const {
    return std::any_of(m_fxParticles.begin(), m_fxParticles.end(),
                       [](const auto& particles) { return particles && particles->IsPlaying(); });
}

void EffectGroup::Describe(engine::TypeBuilder<EffectGroup>& type) {
    type.Record("EffectGroup");
    type.Field("ID", &EffectGroup::ID);
    type.Field("m_effect", &EffectGroup::m_effect);
}

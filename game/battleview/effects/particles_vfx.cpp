/*
 * Plays a group of particle systems as one effect, with an optional object that is switched on for
 * the time of play. Playing turns emission on, restarts the systems and starts a routine that
 * switches the object off later. Hiding only ends emission. Particles() is the common way to the
 * list, which it fills and rids of null entries first.
 */
#include "game/battleview/effects/particles_vfx.h"

#include <algorithm>

#include "engine/objects/scene_object.h"

void FindParticlesIfNone(ParticleSystems& systems, const engine::Component& effect) {
    if (systems.empty()) {
        // Inactive objects count too, as the systems may lie below an object that is still
        // switched off.
        const auto below = effect.sceneObject().GetComponentsBelow<engine::ParticleSystem>(engine::Inactive::Include);
        systems.assign(below.begin(), below.end());
    }
}

void ParticlesVFX::Describe(engine::TypeBuilder<ParticlesVFX>& type) {
    type.Class<UnitAttachedVFX>("ParticlesVFX");
    ENGINE_FIELDS(m_objectToEnable, m_particlesToPlay, m_emissionEnabled, m_skipAwake);
}

void ParticlesVFX::OnCreated() {
    if (m_objectToEnable && !m_skipAwake) m_objectToEnable->SetActive(false);
}

const ParticleSystems& ParticlesVFX::Particles() {
    FindParticlesIfNone(m_particlesToPlay, *this);
    // If this empties the list, the next call searches below the effect again.
    std::erase(m_particlesToPlay, nullptr);
    return m_particlesToPlay;
}

void ParticlesVFX::SetAutoRandomSeed(bool automatic) {
    for (const auto& system : Particles()) system->autoRandomSeed = automatic;
}

void ParticlesVFX::ToggleEmission(bool enabled) {
    // IsPlaying reads this, so a hidden effect no longer counts as playing although its object may
    // still be active.
    m_emissionEnabled = enabled;
    for (const auto& system : Particles()) system->emissionEnabled = enabled;
}

void ParticlesVFX::Simulate(float timeStep) {
    std::vector<engine::ParticleSystem*> stepped;  // each once, though it may be listed and below another
    for (const auto& listed : Particles()) {
        for (auto* const system : listed->sceneObject().GetComponentsBelow<engine::ParticleSystem>()) {
            // A system stepped twice would run at double speed: 0.02 s would become 0.04 s.
            if (!system->IsAlive(false) || std::ranges::count(stepped, system) > 0) continue;
            stepped.push_back(system);
            system->Simulate(timeStep, false);
        }
    }
}

void ParticlesVFX::Internal_Play() {
    // Set first, so that an OnCreated which runs only after this does not switch the object off
    // again.
    m_skipAwake = true;
    UnitAttachedVFX::Internal_Play();
    ToggleEmission(true);
    if (m_objectToEnable) m_objectToEnable->SetActive(true);
    for (const auto& system : Particles()) system->Restart();
    // The ending of an earlier play would otherwise cut this one short: with 3 s systems replayed
    // after 2 s, it could switch the object off 1 s into the new play.
    StopRoutine(m_ending);
    if (m_objectToEnable && !Particles().empty()) m_ending = StartRoutine(DisableObjectWhenDone());
}

engine::Routine ParticlesVFX::DisableObjectWhenDone() {
    float longest = 0;
    for (const auto& system : Particles()) longest = std::max(longest, system->duration);
    // Just after a restart the counts can still be 0, so they are not looked at until the longest
    // duration is over.
    co_await engine::Seconds{longest};
    const auto isEmpty = [](const auto& system) { return system->ParticleCount() == 0; };
    while (std::ranges::none_of(Particles(), isEmpty)) co_await engine::NextFrame{};
    if (m_objectToEnable) m_objectToEnable->SetActive(false);
}

void ParticlesVFX::Internal_Hide() {
    UnitAttachedVFX::Internal_Hide();
    ToggleEmission(false);
    // Systems that Simulate has stepped go back to the clock, so that their last particles can end
    // without further steps.
    for (const auto& system : Particles()) system->Resume();
}

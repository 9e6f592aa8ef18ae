/*
 * Starts, stops and queries a set of effects of several kinds as one. Some are originals, from
 * which Play takes copies out of the pools; the others belong to the set and are restarted in
 * place. Copies are kept in m_spawnedVFXList until Stop, which is how Stop and IsPlaying reach
 * them.
 */
#include "game/battleview/effects/effect_group.h"

#include <algorithm>
#include <ranges>

#include "game/battleview/effects/effect_carrier.h"

void EffectSet::Describe(engine::TypeBuilder<EffectSet>& type) {
    type.Record("EffectSet");
    ENGINE_FIELDS(m_fxPoolableMultiPart, m_fxObj, m_fxParticles, m_fxAttached, m_fxMultiPart);
}

void EffectSet::Init() {
    for (const auto& effect : m_fxAttached) {
        if (effect) effect->Init();
    }
}

// The assignment would bring along the other set's spawned effects, and Stop here would then end
// them. The set's own list is put aside and restored.
void EffectSet::Copy(const EffectSet& setToCopy) {
    std::vector<Taken> own = std::move(m_spawnedVFXList);
    *this = setToCopy;
    m_spawnedVFXList = std::move(own);
}

template <class Effect>
Effect& EffectSet::Take(const Effect& original, engine::Vec3 position, engine::Quat rotation) {
    Effect& effect = *QM::PoolManager::AllocFromPool(original, QM::PoolManager::Group::FX, position, rotation);
    // The count of returns is noted with the pointer, so that a later life of the same pooled
    // object can be told from this one.
    m_spawnedVFXList.push_back({&effect, effect.TimesReturned()});
    return effect;
}

void EffectSet::Play(engine::Transform* parentEntity, engine::Vec3 position, engine::Quat rotation) {
    for (const auto& original : m_fxObj) {
        if (original) Take(*original, position, rotation).Play(parentEntity);
    }
    for (const auto& particles : m_fxParticles) {
        if (particles) particles->Restart();
    }
    for (const auto& effect : m_fxAttached) {
        if (effect) effect->Play();
    }
}

// Attaching needs both the flag and a transform. Multi-part effects get the transform even without
// the flag, as their own Play takes it.
void EffectSet::Play(engine::Transform* parentEntity, bool attachToTransform, engine::Transform* attachTransform,
                     engine::Vec3 offset, float duration) {
    const bool attaches = attachToTransform && attachTransform;
    for (const auto& original : m_fxObj) {
        if (!original) continue;
        SpawnedPoolableVFX& effect = Take(*original, {}, {});
        effect.Play(parentEntity);
        // An effect that ended at once is not attached, as it may be back in its pool already.
        if (attaches && effect.IsPlaying()) EffectCarrier::Attach(effect.sceneObject(), *attachTransform, offset);
    }
    for (const auto& effect : m_fxAttached) {
        if (!effect) continue;
        effect->Play();
        // These belong to the set and not to a pool, so no carrier has to return them.
        if (attaches) EffectCarrier::PutBelow(effect->sceneObject(), *attachTransform, offset);
    }
    for (const auto& original : m_fxPoolableMultiPart) {
        if (!original) continue;
        SpawnedPoolableMultiPartVFX& effect = Take(*original, {}, {});
        if (attachTransform) effect.transform().SetPosition(attachTransform->Position());
        effect.Play(attachTransform, offset, duration);
    }
}

void EffectSet::Stop(bool detach) {
    // The list is taken out first, so the set counts as having no spawned effects even while they
    // are being stopped. The latest is stopped first.
    const std::vector<Taken> spawned = std::exchange(m_spawnedVFXList, {});
    for (const Taken& taken : spawned | std::views::reverse) {
        if (taken.Get()) taken.Get()->Stop();
        // Asked again, because Stop may have sent the effect back to its pool.
        if (detach && taken.Get()) taken.Get()->Detach();
    }
    for (const auto& particles : m_fxParticles) {
        if (particles) particles->Stop();
    }
    for (const auto& effect : m_fxAttached) {
        if (effect) effect->Hide();
    }
    for (const auto& effect : m_fxMultiPart) {
        if (effect) effect->Stop();
    }
}

// Spawned effects that fade out after Stop no longer count, since Stop emptied their list.
bool EffectSet::IsPlaying() const {
    const auto anyPlays = [](const auto& effects) {
        return std::ranges::any_of(effects, [](const auto& one) { return one.Get() && one.Get()->IsPlaying(); });
    };
    return anyPlays(m_spawnedVFXList) || anyPlays(m_fxParticles) || anyPlays(m_fxAttached) || anyPlays(m_fxMultiPart);
}

void EffectGroup::Describe(engine::TypeBuilder<EffectGroup>& type) {
    type.Record("EffectGroup");
    ENGINE_FIELDS(ID, m_effect);
}

// The copy starts with no spawned effects, so stopping it leaves those of the original running.
std::shared_ptr<EffectGroup> EffectGroup::Clone() const {
    auto clone = std::make_shared<EffectGroup>();
    clone->ID = ID;
    clone->m_effect.Copy(m_effect);
    clone->Init();
    return clone;
}

/*
 * Ties effects to the pooled object that they were put on. Attach places the effect and notes it
 * in a carrier on the first pooled owner at or above the parent, adding that carrier if need be;
 * when the owner returns to its pool, the carrier sends back the effects still below it.
 */
#include "game/battleview/effects/effect_carrier.h"

#include <algorithm>

#include "game/core/pools/pool_manager.h"

void EffectCarrier::Describe(engine::TypeBuilder<EffectCarrier>& type) {
    type.Class<QM::Poolable>("EffectCarrier");
}

void EffectCarrier::PutBelow(engine::SceneObject& object, engine::Transform& parent, engine::Vec3 offset) {
    object.SetParent(&parent.sceneObject(), engine::Keep::LocalValues);
    object.transform().SetLocalPosition(offset);
    object.transform().SetLocalRotation({});
    object.transform().SetLocalScale({1, 1, 1});
}

void EffectCarrier::Attach(engine::SceneObject& effect, engine::Transform& parent, engine::Vec3 offset) {
    // On somebody who has gone already it would never run, and show in that object's next life.
    if (!parent.sceneObject().IsActiveInHierarchy()) return QM::PoolManager::ReturnToPool(&effect);
    PutBelow(effect, parent, offset);

    const auto pooled = parent.sceneObject().GetComponentsAbove<QM::Poolable>();
    const auto owner = std::ranges::find_if(pooled, [](const Poolable* above) { return above->GetPool() != nullptr; });
    // With no pooled owner the effect stays attached, but no carrier will return it.
    if (owner == pooled.end()) return;
    auto* carrier = (*owner)->GetComponent<EffectCarrier>();
    if (!carrier) carrier = &(*owner)->sceneObject().AddComponent<EffectCarrier>();
    carrier->ForgetThoseThatLeft();
    // An effect object that is attached again must not be listed twice, or it would be returned
    // twice.
    if (std::ranges::count(carrier->m_effects, &effect, &engine::Ref<engine::SceneObject>::Get) == 0) {
        carrier->m_effects.emplace_back(effect);
    }
}

void EffectCarrier::ForgetThoseThatLeft() {
    // One that has moved elsewhere may serve somebody else by now, and must not be returned from
    // here.
    std::erase_if(m_effects, [this](const auto& effect) { return !effect || !effect->IsBelow(sceneObject()); });
}

void EffectCarrier::OnReturnToPool() {
    ForgetThoseThatLeft();
    // The list is emptied before the first return, so nothing that happens during the returns can
    // change what is being walked.
    for (const auto& effect : std::exchange(m_effects, {})) QM::PoolManager::ReturnToPool(effect.Get());
}

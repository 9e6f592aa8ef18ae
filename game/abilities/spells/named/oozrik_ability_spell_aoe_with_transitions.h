#pragma once

#include "engine/shown/models/renderer.h"
#include "game/abilities/spells/aoe_with_transitions.h"

// A hero's thrown pool: the spell itself flies during its intro, and lies on the ground from then on.
class OozrikAbility_SpellAOEWithTransitions : public SpellAOEWithTransitions {
public:
    static void Describe(engine::TypeBuilder<OozrikAbility_SpellAOEWithTransitions>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;
    void OnUpdate() override;

protected:
    void OnSpellStateChange_TransitionIn() override;

private:
    void ShowGroundEffect(bool onGround);  // or the projectile

    engine::Ref<engine::SceneObject> m_groundEffectRoot;
    engine::Ref<engine::SceneObject> m_projectileRoot;
    engine::Ref<engine::Renderer> m_groundMesh;
};

/*
 * Fixes the order in which a spell's view runs: Init rewinds it for a cast, the first update calls
 * Begin, and every update with an entity calls Show. SpellPhaseView fills in Show, reporting each
 * new phase through OnPhase before it calls ShowSpell. The static helpers carry gameplay positions
 * and rotations over to the scene and set material values.
 */
#include "game/battleview/views/spells/view.h"

#include <algorithm>

#include "game/sim/host/battle_presentation.h"
#include "game/units/animation/unit_effects_manager.h"
#include "game/units/spawning/gameplay_space.h"

void EntityView::Describe(engine::TypeBuilder<EntityView>& type) {
    type.Class<ComponentBase>("EntityView");
}

void EntityView::Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
                      LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) {
    ComponentBase::Init(entity, parentEntityRef, target, entityMgr, player, speedModifier);
    // The same view can be initialised for many casts, so Begin has to become due again each time.
    m_hasBegun = false;
    SetEnabled(IsBattleWatched());
    if (Enabled()) Present([this] { Rewind(); });
}

void EntityView::OnUpdate() {
    if (!m_entity) return;
    if (!std::exchange(m_hasBegun, true)) Begin();
    Show();
}

void EntityView::Place(engine::Transform& body, engine::Vec3 position) {
    body.SetPosition(GameplaySpaceToWorldSpace(position));
}

// By directions: a mirror between the two spaces is no rotation.
void EntityView::Turn(engine::Transform& body, engine::Quat rotation) {
    // The matrix takes a gameplay direction through world space into the parent's space, so the
    // body must have a parent. Forward and up are mapped separately and a proper rotation is
    // rebuilt from them.
    const engine::Matrix4 toParent = body.Parent()->LocalToWorld().Inverse() * GameplayToWorldMatrix();
    body.SetLocalRotation(engine::Quat::LookRotation(toParent.Direction(rotation * engine::Vec3{0, 0, 1}),
                                                     toParent.Direction(rotation * engine::Vec3{0, 1, 0})));
}

void EntityView::SetDissolve(engine::SceneObject& body, float amount) {
    // Inactive objects are included because a view may hide its model before it resets the
    // dissolve, as Pitlaunchers_View::Rewind does.
    for (auto* const renderer : body.GetComponentsBelow<engine::Renderer>(engine::Inactive::Include)) {
        for (const engine::Ref<engine::Material>& material : renderer->Materials()) {
            if (!material) continue;
            material->SetKeyword("ENABLE_DISSOLVE", amount != 0);
            material->SetFloat("_DissolveAmount", amount);
        }
    }
}

void EntityView::SetShaderValue(engine::Renderer* renderer, std::string_view name, float value) {
    if (engine::Material* const material = renderer ? renderer->OwnMaterial() : nullptr)
        material->SetFloat(name, value);
}

void EntityView::PlayEffect(const std::string& groupID, engine::Vec3 position, engine::Quat rotation) const {
    auto* const effects = GetComponent<UnitEffectsManager>();
    if (effects && !groupID.empty()) effects->PlayEffectGroup(groupID, position, rotation);
}

void SpellPhaseView::Describe(engine::TypeBuilder<SpellPhaseView>& type) {
    type.Class<EntityView>("SpellPhaseView");
}

float SpellPhaseView::Transition() const {
    return std::clamp(Spell().GetTransitionPercentage(false).FloatValue(), 0.0f, 1.0f);
}

void SpellPhaseView::Show() {
    const Phase now = Spell().GetSpellState();
    // A jump of two phases calls OnPhase twice, in order, which needs consecutive enum values. If
    // the spell is back at an earlier phase, the view goes straight there with a single call.
    while (m_spellState != now) {
        m_spellState =
            m_spellState < now ? static_cast<Phase>(static_cast<int>(m_spellState) + 1) : now;  // or a repeat
        OnPhase(m_spellState);
    }
    ShowSpell();
}

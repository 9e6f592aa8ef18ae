#pragma once

#include <string>

#include "engine/objects/transform.h"
#include "game/abilities/spells/aoe_with_transitions.h"
#include "game/sim/entities/entity_component.h"

// Shows what its entity does, and changes nothing of it. While nobody watches the battle it does nothing at all.
//
// A view thinks in gameplay space, where the spell strikes: the arena's own transform mirrors that for the second
// player.
class EntityView : public ComponentBase {
public:
    static void Describe(engine::TypeBuilder<EntityView>& type);

    void Init(LockstepEntity* entity, LockstepEntityReference* parentEntityRef, FixedVec3 target,
              LockstepEntityManager* entityMgr, MatchPlayer* player, Fixed speedModifier) final;
    void OnUpdate() final;

protected:
    virtual void Rewind() {}  // in the simulated frame of the cast: nothing of the last one stays in sight
    virtual void Begin() {}   // before the first Show: only by then are the spell's area and effects ready
    virtual void Show() = 0;  // each rendered frame

    static void Place(engine::Transform& body, engine::Vec3 position);
    static void Turn(engine::Transform& body, engine::Quat rotation);
    static void SetDissolve(engine::SceneObject& body, float amount);
    static void SetShaderValue(engine::Renderer* renderer, std::string_view name, float value);
    void PlayEffect(const std::string& groupID, engine::Vec3 position, engine::Quat rotation = {}) const;
    engine::Vec3 Facing() const { return m_entity->Orientation.Forwards2D().ToVector3(); }

private:
    bool m_hasBegun = false;
};

// The view of a spell with phases.
class SpellPhaseView : public EntityView {
public:
    static void Describe(engine::TypeBuilder<SpellPhaseView>& type);

protected:
    using Phase = SpellWithTransitions::SpellState;

    virtual void OnPhase(Phase /*phase*/) {}  // also for one that began and ended between two rendered frames
    virtual void ShowSpell() {}

    SpellAOEWithTransitions& Spell() const { return *engine::Ref(GetComponent<SpellAOEWithTransitions>()); }
    template <class Kind>
    Kind& Zone() const {
        return *engine::Ref(GetComponent<Kind>());
    }
    float Transition() const;  // from 0 to 1

private:
    void Show() final;
    void DeInit() final { m_spellState = Phase::None; }

    Phase m_spellState = Phase::None;
};

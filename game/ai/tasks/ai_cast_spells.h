#pragma once

#include "game/ai/tasks/ai_base_state.h"

// A spell isn't placed by appeal, as troops are, but aimed at those whom it would meet, and worth its price only where
// these are enough. What a card says of its ability (`m_abilityCategories`) tells for whom it is meant.
class BT_Corvane_AI_AbstractSpellCaster : public BT_Corvane_AI_BaseState {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_AbstractSpellCaster>& type);

protected:
    struct Aim {
        FixedVec3 position;
        float worth = 0;  // of 1 on the spell pays
    };
    static bool IsSpell(const PlayerDeck::CardSlot& card);
    bool HasOtherCards() const;  // or would wait for ever with a hand of spells
    Aim BestAim(const PlayerDeck::CardSlot& spell) const;

private:
    struct Target {
        engine::Vec2 place;
        float worth;  // in resources
    };
    std::vector<Target> TargetsOf(const PlayerDeck::CardSlot& spell) const;
};

// The spell of the hand that is worth most. Fails where none pays, unless there are only spells, and where the player
// would have to save up for long.
class BT_Corvane_AI_ChooseSpell : public BT_Corvane_AI_AbstractSpellCaster {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_ChooseSpell>& type);
    engine::BehaviourStatus OnUpdated() override;
};

// Everybody has moved since the spell was chosen: aims it anew. Fails when too few are left; other cards just pass.
class BT_Corvane_AI_AimSpell : public BT_Corvane_AI_AbstractSpellCaster {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_AI_AimSpell>& type);
    engine::BehaviourStatus OnUpdated() override;
};

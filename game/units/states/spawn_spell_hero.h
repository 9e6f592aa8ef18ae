#pragma once

#include "game/units/states/spawn.h"

// A hero that appears to use its ability there.
class BT_Corvane_SpawnSpellHero : public BT_Corvane_Spawn {
public:
    static void Describe(engine::TypeBuilder<BT_Corvane_SpawnSpellHero>& type);
    void OnStarted() override;
    void OnEnded() override;

private:
    FixedVec3 m_abilityPos;
};

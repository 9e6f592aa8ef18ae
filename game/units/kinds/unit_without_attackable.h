#pragma once

#include "game/units/kinds/unit_base.h"

// A unit that nothing can hurt: it dies when it, or its timer, says so.
class UnitWithoutAttackable : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitWithoutAttackable>& type);

    void Init(LockstepEntity* parent, FixedVec3 target) override;

    bool IsMarkedForDeath() const override { return m_isMarkedForDeath; }
    void SetMarkedForDeath() override { m_isMarkedForDeath = true; }

private:
    bool m_isMarkedForDeath = false;
};

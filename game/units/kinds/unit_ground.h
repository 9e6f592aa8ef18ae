#pragma once

#include "game/units/kinds/unit_base.h"

// A unit that walks. It adds nothing to what every unit does.
class UnitGround : public UnitBase {
public:
    static void Describe(engine::TypeBuilder<UnitGround>& type) { type.Class<UnitBase>("UnitGround"); }
};

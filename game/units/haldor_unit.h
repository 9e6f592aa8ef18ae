#pragma once

#include "game/units/hero_unit.h"

// A hero that content knows by a class of its own.
class HaldorUnit : public HeroUnit {
public:
    static void Describe(engine::TypeBuilder<HaldorUnit>& type) { type.Class<HeroUnit>("HaldorUnit"); }
};

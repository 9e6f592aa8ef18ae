#pragma once

#include "game/units/kinds/hero_unit.h"

// A hero whose sword drains life: beams start there.
class HaldorUnit : public HeroUnit {
public:
    static void Describe(engine::TypeBuilder<HaldorUnit>& type) {
        type.Class<HeroUnit>("HaldorUnit");
        type.Field("SwordTransform", &HaldorUnit::m_swordTransform);
    }

    engine::Transform* SwordTransform() const { return m_swordTransform.Get(); }  // maybe none

private:
    engine::Ref<engine::Transform> m_swordTransform;
};

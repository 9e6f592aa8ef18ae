#pragma once

#include "engine/canvas/graphic.h"

// Lets an event colour a graphic.
class UITintable : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITintable>& type) {
        type.Class<engine::Component>("UITintable");
        type.Field("m_tintableGraphic", &UITintable::m_tintableGraphic);
        type.Operation("Tint", &UITintable::Tint);
    }

    void Tint(engine::Color color) {
        if (m_tintableGraphic) m_tintableGraphic->SetColor(color);
    }

private:
    engine::Ref<engine::Graphic> m_tintableGraphic;
};

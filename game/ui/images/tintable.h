#pragma once

#include "engine/canvas/graphic.h"

// Lets an event colour a graphic. Content names a colour of the palette as the argument.
class UITintable : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UITintable>& type);

    void Tint(engine::Color color);

private:
    void TintFromEvent(const engine::Value& color);

    engine::Ref<engine::Graphic> m_tintableGraphic;
};

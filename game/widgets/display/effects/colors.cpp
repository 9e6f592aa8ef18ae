/*
 * Two small colour helpers. One sets the colour of the graphic on its own object without touching
 * its alpha, and the other keeps one text in the colour of another.
 */
#include "game/widgets/display/effects/colors.h"

#include "engine/canvas/graphic.h"
#include "engine/objects/scene_object.h"

void GraphicColorKeepAlpha::Describe(engine::TypeBuilder<GraphicColorKeepAlpha>& type) {
    type.Class<engine::Component>("GraphicColorKeepAlpha");
    type.Member("Color", &GraphicColorKeepAlpha::Color, &GraphicColorKeepAlpha::SetColor);
}

engine::Color GraphicColorKeepAlpha::Color() const {
    const auto* const graphic = GetComponent<engine::Graphic>();
    // Without a graphic this gives a default colour, and the setter does nothing.
    return graphic ? graphic->GetColor() : engine::Color{};
}

void GraphicColorKeepAlpha::SetColor(engine::Color color) {
    // The alpha passed in is ignored: setting an alpha of 1 on a graphic faded to 0.3 leaves it at
    // 0.3.
    if (auto* const graphic = GetComponent<engine::Graphic>())
        graphic->SetColor({color.r, color.g, color.b, graphic->GetColor().a});
}

void UICopyTextColor::Describe(engine::TypeBuilder<UICopyTextColor>& type) {
    type.Class<engine::Component>("UICopyTextColor");
    ENGINE_FIELDS(m_srcText, m_destText);
}

void UICopyTextColor::OnLateUpdate() {
    // Copies alpha as well, every late update, so a colour set directly on the target doesn't
    // last.
    if (m_srcText && m_destText) m_destText->SetColor(m_srcText->GetColor());
}

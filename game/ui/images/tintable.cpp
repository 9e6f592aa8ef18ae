/*
 * Colours the graphic it refers to, from code with a colour or from an event with a colour or the
 * name of one in the palette.
 */
#include "game/ui/images/tintable.h"

#include "engine/content/palette.h"

void UITintable::Describe(engine::TypeBuilder<UITintable>& type) {
    type.Class<engine::Component>("UITintable");
    ENGINE_FIELDS(m_tintableGraphic);
    type.Operation("Tint", &UITintable::TintFromEvent);
}

void UITintable::Tint(engine::Color color) {
    if (m_tintableGraphic) m_tintableGraphic->SetColor(color);
}

void UITintable::TintFromEvent(const engine::Value& color) {
    if (const auto* const plain = std::get_if<engine::Color>(&color)) return Tint(*plain);
    const std::string name = engine::ValueAs<std::string>(color).value_or("");
    const std::optional<engine::Color32> named = engine::Palette::Find(name);
    // Thrown before Tint is reached, so the graphic keeps its colour. This happens even if no
    // graphic is set.
    if (!named) throw engine::Error("the palette has no colour \"" + name + "\"");
    Tint(engine::ToColor(*named));
}

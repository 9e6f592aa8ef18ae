#include "engine/canvas/graphic.h"

#include "engine/types/type_info.h"

namespace engine {

void Graphic::Describe(TypeBuilder<Graphic>& type) {
    type.Class<Component>("Graphic");
    type.Field("color", &Graphic::m_color);
}

void Graphic::SetColor(Color color) {
    if (color == m_color) return;
    m_color = color;
    MarkVertices();
}

void Graphic::MarkAll() {
    MarkLayout();
    MarkVertices();
    MarkMaterial();
}

void TextLabel::Describe(TypeBuilder<TextLabel>& type) {
    type.Class<Graphic>("TextLabel");
    type.Field("text", &TextLabel::m_text);
}

void TextLabel::SetText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    MarkLayout();
    MarkVertices();
}

}  // namespace engine

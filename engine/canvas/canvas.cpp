#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/types/type_info.h"

namespace engine {

void RectTransform::Describe(TypeBuilder<RectTransform>& type) {
    type.Class<Transform>("RectTransform");
    type.Field("anchorMin", &RectTransform::m_anchorMin);
    type.Field("anchorMax", &RectTransform::m_anchorMax);
    type.Field("pivot", &RectTransform::m_pivot);
    type.Field("anchoredPosition", &RectTransform::m_anchoredPosition);
    type.Field("sizeDelta", &RectTransform::m_sizeDelta);
}

Rect RectTransform::GetRect() const {
    const auto* above = dynamic_cast<const RectTransform*>(Parent());
    const Rect parent = above ? above->GetRect() : Rect{};
    const Vec2 anchored = m_anchorMax - m_anchorMin;
    const Vec2 size = Vec2{parent.width * anchored.x, parent.height * anchored.y} + m_sizeDelta;
    return {-m_pivot.x * size.x, -m_pivot.y * size.y, size.x, size.y};
}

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

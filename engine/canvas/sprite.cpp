#include "engine/canvas/sprite.h"

#include "engine/shown/new_asset.h"

namespace engine {

void Sprite::Describe(TypeBuilder<Sprite>& type) {
    type.Class<Asset>("Sprite");
    type.Field("texture", &Sprite::m_texture);
    type.Field("alphaTexture", &Sprite::m_alphaTexture);
    type.Field("rect", &Sprite::m_rect);
    type.Field("textureRect", &Sprite::m_textureRect);
    type.Field("border", &Sprite::m_border);
    type.Field("padding", &Sprite::m_padding);
    type.Field("pixelsPerUnit", &Sprite::m_pixelsPerUnit);
    type.Field("packed", &Sprite::m_packed);
    type.Field("textureRepeats", &Sprite::m_textureRepeats);
}

Sprite& Sprite::New(Ref<Texture> texture, const engine::Rect& rect, const Edges& border) {
    Sprite& sprite = NewAsset<Sprite>();
    sprite.m_texture = texture;
    sprite.m_rect = rect;
    sprite.m_border = {border.left, border.bottom, border.right, border.top};
    return sprite;
}

const engine::Rect& Sprite::TextureRect() const {
    return m_textureRect.width > 0 ? m_textureRect : m_rect;
}

Edges Sprite::Border() const {
    return {m_border.x, m_border.y, m_border.z, m_border.w};
}

Edges Sprite::Padding() const {
    return {m_padding.x, m_padding.y, m_padding.z, m_padding.w};
}

Edges Sprite::OuterUv() const {
    return {0, 0, 1, 1};
}

Edges Sprite::InnerUv() const {
    return OuterUv();
}

Vec2 Sprite::MinSize() const {
    return {m_border.x + m_border.z, m_border.y + m_border.w};
}

float Sprite::AlphaAt(Vec2 /*uv*/) const {
    return 1;
}

}  // namespace engine

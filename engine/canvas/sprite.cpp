/*
 * Holds which part of a texture is shown, turns its pixel rectangles, border and padding into
 * texture coordinates and reads the alpha between pixels. A rectangle without a width counts as
 * not set: TextureRect() then falls back on Rect(), and Rect() on the whole texture. The atlas
 * looks a sprite up by name in its list first and then in its folder.
 */
#include "engine/canvas/sprite.h"

#include <algorithm>
#include <cmath>

#include "engine/content/content_format.h"
#include "engine/shown/new_asset.h"
#include "engine/shown/pictures/picture_file.h"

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
    // The order left, bottom, right, top is what the readers of m_border and m_padding count on.
    sprite.m_border = {border.left, border.bottom, border.right, border.top};
    return sprite;
}

std::unique_ptr<Object> Sprite::FromFile(const PictureFile& file, Loading& loading) {
    PictureSource source = OpenPictureFile(file, loading);
    std::unique_ptr<Object> made = TypeInfo::Of<Sprite>().Create();
    auto& sprite = static_cast<Sprite&>(*made);
    // Border and repeats have to be read before the source is moved into the texture.
    sprite.m_border = source.border;
    sprite.m_textureRepeats = source.repeats;
    sprite.m_ownTexture = Texture::FromSource(std::move(source));
    sprite.m_ownTexture->SetName(file.source.path.stem());
    // The sprite owns this texture. The other methods read m_texture alone, so it has to point
    // there as well.
    sprite.m_texture = sprite.m_ownTexture.get();
    return made;
}

engine::Rect Sprite::Rect() const {
    if (m_rect.width > 0 || !m_texture) return m_rect;
    return {0, 0, static_cast<float>(m_texture->Width()), static_cast<float>(m_texture->Height())};
}

engine::Rect Sprite::TextureRect() const {
    if (m_textureRect.width > 0) return m_textureRect;
    const engine::Rect rect = Rect();
    // A rectangle from 10, 64 wide, with a padding of 4 on the left and 6 on the right leaves 54
    // pixels from 14.
    return {rect.x + m_padding.x, rect.y + m_padding.y, rect.width - m_padding.x - m_padding.z,
            rect.height - m_padding.y - m_padding.w};
}

Edges Sprite::Border() const {
    return {m_border.x, m_border.y, m_border.z, m_border.w};
}

Edges Sprite::Padding() const {
    return {m_padding.x, m_padding.y, m_padding.z, m_padding.w};
}

Edges Sprite::OuterUv() const {
    if (!m_texture) return {0, 0, 1, 1};
    const auto width = static_cast<float>(m_texture->Width()), height = static_cast<float>(m_texture->Height());
    const engine::Rect part = TextureRect();
    return {part.x / width, part.y / height, part.XMax() / width, part.YMax() / height};
}

Edges Sprite::InnerUv() const {
    if (!m_texture) return {0, 0, 1, 1};
    const auto width = static_cast<float>(m_texture->Width()), height = static_cast<float>(m_texture->Height());
    // With that rectangle and a left border of 12, the inner edge lies at 14 + 12 - 4 = 22, which
    // is 12 from the uncut edge at 10.
    const engine::Rect part = TextureRect();
    // The border is measured from the edge that the sprite had before its padding was cut off.
    return {(part.x + m_border.x - m_padding.x) / width, (part.y + m_border.y - m_padding.y) / height,
            (part.XMax() - m_border.z + m_padding.z) / width, (part.YMax() - m_border.w + m_padding.w) / height};
}

Vec2 Sprite::MinSize() const {
    return {m_border.x + m_border.z, m_border.y + m_border.w};
}

float Sprite::AlphaAt(Vec2 uv) const {
    // Without a texture the sprite counts as opaque everywhere.
    if (!m_texture) return 1;
    if (!m_texture->IsReadable()) {
        throw UnreadableTexture("The texture \"" + m_texture->Name() + "\" is not readable.");
    }
    const std::vector<Color32>& pixels = m_texture->Pixels();
    const auto at = [&](int index, int size) {
        // The remainder of a negative index is negative in C++, hence the second step: for -1 in a
        // size of 8 it makes 7 of -1. Without repeating, the edge pixel goes on outwards.
        return m_textureRepeats ? (index % size + size) % size : std::clamp(index, 0, size - 1);
    };
    const auto alpha = [&](int x, int y) {
        const int column = at(x, m_texture->Width()), row = at(y, m_texture->Height());
        // Widened before the multiplication, so that the index of a large texture doesn't overflow
        // an int.
        return static_cast<float>(pixels[static_cast<std::size_t>(row) * m_texture->Width() + column].a) / 255;
    };
    // Pixels have their value in their middle.
    const float x = uv.x * static_cast<float>(m_texture->Width()) - 0.5f;
    const float y = uv.y * static_cast<float>(m_texture->Height()) - 0.5f;
    // Rounds down and not towards zero: -0.5 has to become -1, or the share below would be
    // negative.
    const int left = static_cast<int>(std::floor(x)), bottom = static_cast<int>(std::floor(y));
    const float right = x - static_cast<float>(left), top = y - static_cast<float>(bottom);
    return Lerp(Lerp(alpha(left, bottom), alpha(left + 1, bottom), right),
                Lerp(alpha(left, bottom + 1), alpha(left + 1, bottom + 1), right), top);
}

void SpriteAtlas::Describe(TypeBuilder<SpriteAtlas>& type) {
    type.Class<Asset>("SpriteAtlas");
    type.Field("sprites", &SpriteAtlas::m_sprites);
    type.Field("folder", &SpriteAtlas::m_folder);
    type.AfterLoad(&SpriteAtlas::RequireFolder);
}

void SpriteAtlas::RequireFolder() {
    // Having no folder is allowed. A wrong one fails on loading, not at the first search.
    if (!m_folder.empty() && Content::Paths(m_folder).empty()) throw Error("no folder \"" + m_folder + "\"");
}

Sprite* SpriteAtlas::Find(std::string_view name) const {
    // Empty entries are passed over, and of equal names the first wins.
    const auto found = std::ranges::find_if(m_sprites, [&](const Ref<Sprite>& s) { return s && s->Name() == name; });
    if (found != m_sprites.end()) return found->Get();
    // An asset of another kind under that name gives none.
    return m_folder.empty() ? nullptr : dynamic_cast<Sprite*>(Content::Load(m_folder + "/" + std::string(name)));
}

}  // namespace engine

#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/content/content.h"
#include "engine/shown/pictures/texture.h"

namespace engine {

struct PictureFile;

// Left, bottom, right, top.
struct Edges {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const Edges&) const = default;
};

// A picture for the canvas: a part of a texture. Sizes are in its pixels.
class Sprite : public Asset {
public:
    static void Describe(TypeBuilder<Sprite>& type);
    static Sprite& New(Ref<Texture> texture, const engine::Rect& rect, const Edges& border = {});
    // Of an .svg or .png file of the content. Raises an error when not even its size can be read.
    static std::unique_ptr<Object> FromFile(const PictureFile& file, Loading& loading);

    engine::Rect Rect() const;
    engine::Rect TextureRect() const;  // where it ended up in the texture after packing
    Edges Border() const;              // the margins that are not stretched
    Edges Padding() const;             // the transparent margin that packing cut off
    Edges OuterUv() const;             // texture coordinates of the whole, and of what lies inside the border
    Edges InnerUv() const;
    Vec2 MinSize() const;  // both borders together
    float PixelsPerUnit() const { return m_pixelsPerUnit; }

    Texture* GetTexture() const { return m_texture.Get(); }
    Texture* AlphaTexture() const { return m_alphaTexture.Get(); }  // the alpha, where a texture of its own holds it
    Asset* Contained() const override { return GetTexture(); }
    bool IsPacked() const { return m_packed; }
    bool TextureRepeats() const { return m_textureRepeats; }

    // Of the texture, at texture coordinates, between its pixels. Raises UnreadableTexture.
    float AlphaAt(Vec2 uv) const;

private:
    Ref<Texture> m_texture;
    Ref<Texture> m_alphaTexture;
    engine::Rect m_rect;         // empty: the whole texture
    engine::Rect m_textureRect;  // empty: the same, without the padding
    Vec4 m_border;               // left, bottom, right, top
    Vec4 m_padding;
    float m_pixelsPerUnit = 100;
    bool m_packed = false;
    bool m_textureRepeats = false;
    std::unique_ptr<Texture> m_ownTexture;  // of a picture file
};

// Sprites that texts show by name: <sprite="atlas" name="sprite">. A resource named as in the tag.
class SpriteAtlas : public Asset {
public:
    static void Describe(TypeBuilder<SpriteAtlas>& type);
    Sprite* Find(std::string_view name) const;  // or none

private:
    void RequireFolder();

    std::vector<Ref<Sprite>> m_sprites;
    std::string m_folder;  // of the content: its pictures belong to it as well, by their file names
};

// Code asked for pixels of a texture that has none to read.
class UnreadableTexture : public Error {
public:
    using Error::Error;
};

}  // namespace engine

#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/image_mesh.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/raycast_filter.h"

namespace engine {

// A sprite drawn into the rectangle: stretched, with borders of their own size, repeated, or only a part of it.
class Image : public Graphic, public LayoutSource, public RaycastFilter {
public:
    static void Describe(TypeBuilder<Image>& type);

    Sprite* GetSprite() const { return m_sprite.Get(); }
    void SetSprite(Ref<Sprite> sprite);
    void SetOverrideSprite(Ref<Sprite> sprite);  // drawn instead; not stored
    Sprite* ActiveSprite() const { return m_overrideSprite ? m_overrideSprite.Get() : m_sprite.Get(); }

    ImageType GetType() const { return m_type; }
    void SetType(ImageType type) { Set(m_type, type); }
    bool PreservesAspect() const { return m_preserveAspect; }
    void SetPreserveAspect(bool preserves) { Set(m_preserveAspect, preserves); }
    void SetFillCenter(bool fills) { Set(m_fillCenter, fills); }
    void SetFillMethod(FillMethod method);  // a new one starts at origin 0
    float FillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount);
    bool FillsClockwise() const { return m_fillClockwise; }
    void SetFillClockwise(bool clockwise) { Set(m_fillClockwise, clockwise); }
    void SetFillOrigin(int origin) { Set(m_fillOrigin, origin); }
    float AlphaHitThreshold() const { return m_alphaHitThreshold; }
    void SetAlphaHitThreshold(float threshold) { m_alphaHitThreshold = threshold; }

    bool HasBorder() const;
    float PixelsPerUnit() const;  // of the sprite for one unit of the canvas

    Texture* MainTexture() const override;
    void SetNativeSize() override;
    float MinWidth() const override { return 0; }
    float PreferredWidth() const override;
    float MinHeight() const override { return 0; }
    float PreferredHeight() const override;
    bool IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const override;

protected:
    void BuildMesh(VertexStream& stream) override;
    void UpdateMaterial() override;
    ImageShape Shape() const;  // for whoever draws it otherwise; only with a sprite

private:
    template <class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        MarkVertices();
    }
    void SetSpriteField(Ref<Sprite>& field, const Ref<Sprite>& sprite);
    void CheckStoredFields();
    float PreferredSize(Axis axis) const;

    Ref<Sprite> m_sprite;
    Ref<Sprite> m_overrideSprite;
    ImageType m_type = ImageType::Simple;
    bool m_preserveAspect = false;
    bool m_fillCenter = true;
    FillMethod m_fillMethod = FillMethod::Radial360;
    float m_fillAmount = 1;
    bool m_fillClockwise = true;
    int m_fillOrigin = 0;
    float m_alphaHitThreshold = 0;
};

// A part of a texture, stretched over the rectangle.
class RawImage : public Graphic {
public:
    static void Describe(TypeBuilder<RawImage>& type);

    Texture* GetTexture() const { return m_texture.Get(); }
    void SetTexture(Ref<Texture> texture);
    const Rect& UvRect() const { return m_uvRect; }
    void SetUvRect(const Rect& rect);

    Texture* MainTexture() const override;
    void SetNativeSize() override;

protected:
    void BuildMesh(VertexStream& stream) override;

private:
    Ref<Texture> m_texture;
    Rect m_uvRect{0, 0, 1, 1};
};

}  // namespace engine

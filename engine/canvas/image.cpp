#include "engine/canvas/image.h"

#include <algorithm>

namespace engine {

const EnumTable& EnumTableOf(ImageType) {
    static constexpr EnumMember members[] = {{"Simple", 0}, {"Sliced", 1}, {"Tiled", 2}, {"Filled", 3}};
    static constexpr EnumTable table{"ImageType", members};
    return table;
}

const EnumTable& EnumTableOf(FillMethod) {
    static constexpr EnumMember members[] = {
        {"Horizontal", 0}, {"Vertical", 1}, {"Radial90", 2}, {"Radial180", 3}, {"Radial360", 4}};
    static constexpr EnumTable table{"FillMethod", members};
    return table;
}

void Image::Describe(TypeBuilder<Image>& type) {
    type.Class<Graphic>("Image");
    type.Field("sprite", &Image::m_sprite);
    type.Field("type", &Image::m_type);
    type.Field("preserveAspect", &Image::m_preserveAspect);
    type.Field("fillCenter", &Image::m_fillCenter);
    type.Field("fillMethod", &Image::m_fillMethod);
    type.Field("fillAmount", &Image::m_fillAmount);
    type.Field("fillClockwise", &Image::m_fillClockwise);
    type.Field("fillOrigin", &Image::m_fillOrigin);
    type.Field("alphaHitThreshold", &Image::m_alphaHitThreshold);
}

void Image::SetSprite(Ref<Sprite> sprite) {
    m_sprite = sprite;
}

void Image::SetOverrideSprite(Ref<Sprite> sprite) {
    m_overrideSprite = sprite;
}

void Image::SetType(ImageType type) {
    m_type = type;
}

void Image::SetPreserveAspect(bool preserves) {
    m_preserveAspect = preserves;
}

void Image::SetFillCenter(bool fills) {
    m_fillCenter = fills;
}

void Image::SetFillMethod(FillMethod method) {
    m_fillMethod = method;
}

void Image::SetFillAmount(float amount) {
    m_fillAmount = std::clamp(amount, 0.0f, 1.0f);
}

void Image::SetFillClockwise(bool clockwise) {
    m_fillClockwise = clockwise;
}

void Image::SetFillOrigin(int origin) {
    m_fillOrigin = origin;
}

bool Image::HasBorder() const {
    return ActiveSprite() && ActiveSprite()->Border() != Edges{};
}

float Image::PixelsPerUnit() const {
    return 1;
}

Texture* Image::MainTexture() const {
    return Graphic::MainTexture();
}

void Image::SetNativeSize() {}

float Image::PreferredWidth() const {
    return 0;
}

float Image::PreferredHeight() const {
    return 0;
}

bool Image::IsRaycastLocationValid(Vec2 /*screenPoint*/, const Camera* /*camera*/) const {
    return true;
}

void Image::BuildMesh(VertexStream& stream) {
    Graphic::BuildMesh(stream);
}

void Image::UpdateMaterial() {
    Graphic::UpdateMaterial();
}

void RawImage::Describe(TypeBuilder<RawImage>& type) {
    type.Class<Graphic>("RawImage");
    type.Field("texture", &RawImage::m_texture);
    type.Field("uvRect", &RawImage::m_uvRect);
}

void RawImage::SetTexture(Ref<Texture> texture) {
    m_texture = texture;
}

void RawImage::SetUvRect(const Rect& rect) {
    m_uvRect = rect;
}

Texture* RawImage::MainTexture() const {
    return m_texture ? m_texture.Get() : Graphic::MainTexture();
}

void RawImage::SetNativeSize() {}

void RawImage::BuildMesh(VertexStream& stream) {
    Graphic::BuildMesh(stream);
}

}  // namespace engine

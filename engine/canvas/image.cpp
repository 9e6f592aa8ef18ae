/*
 * Shows a sprite, or a bare texture, as a graphic of the canvas. Image gathers its settings in one
 * ImageShape, from which both the mesh and the test for transparent hits are made, so that the two
 * agree. RawImage needs no shape: it stretches a part of its texture over the rectangle. Both fall
 * back to what Graphic draws when they have nothing to show, and their setters mark only when a
 * value really changes.
 */
#include "engine/canvas/image.h"

#include <algorithm>

namespace engine {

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
    type.Member("sprite", &Image::GetSprite, &Image::SetSprite);
    type.Member("fillAmount", &Image::FillAmount, &Image::SetFillAmount);
    type.Member("type", &Image::GetType, &Image::SetType);
    type.Member("preserveAspect", &Image::PreservesAspect, &Image::SetPreserveAspect);
    type.Member("fillClockwise", &Image::FillsClockwise, &Image::SetFillClockwise);
    type.AfterLoad(&Image::CheckStoredFields);
}

// Loaded fields don't pass through the setters, so their ranges are restored here. Horizontal and
// vertical fills have origins 0 and 1, the others 0 to 3: a stored 3 becomes 0 for a horizontal
// fill but stays for the others. An amount of 1.4 becomes 1.
void Image::CheckStoredFields() {
    const bool hasTwoOrigins = m_fillMethod == FillMethod::Horizontal || m_fillMethod == FillMethod::Vertical;
    if (m_fillOrigin < 0 || m_fillOrigin > (hasTwoOrigins ? 1 : 3)) m_fillOrigin = 0;
    m_fillAmount = std::clamp(m_fillAmount, 0.0f, 1.0f);
}

// Everything is marked, because a sprite decides the preferred size, the mesh and the alpha
// texture.
void Image::SetSpriteField(Ref<Sprite>& field, const Ref<Sprite>& sprite) {
    if (field == sprite) return;
    field = sprite;
    MarkAll();
}

void Image::SetSprite(Ref<Sprite> sprite) {
    SetSpriteField(m_sprite, sprite);
}

void Image::SetOverrideSprite(Ref<Sprite> sprite) {
    SetSpriteField(m_overrideSprite, sprite);
}

void Image::SetFillMethod(FillMethod method) {
    if (method == m_fillMethod) return;
    Set(m_fillMethod, method);
    // Origins are counted per method, so one that the former method had may not exist in the new
    // one.
    m_fillOrigin = 0;
}

void Image::SetFillAmount(float amount) {
    Set(m_fillAmount, std::clamp(amount, 0.0f, 1.0f));
}

bool Image::HasBorder() const {
    return ActiveSprite() && ActiveSprite()->Border() != Edges{};
}

// Sprite pixels to one canvas unit: a sprite of 200 on a canvas with a reference of 100 gives 2.
// Without a sprite or a canvas, 100 stands in for its part.
float Image::PixelsPerUnit() const {
    const Canvas* const canvas = GetCanvas();
    const float reference = canvas ? canvas->ReferencePixelsPerUnit() : 100;
    return (ActiveSprite() ? ActiveSprite()->PixelsPerUnit() : 100) / reference;
}

// The sprite's texture comes first, then the material's, then plain white, so the result is not
// null.
Texture* Image::MainTexture() const {
    if (ActiveSprite() && ActiveSprite()->GetTexture()) return ActiveSprite()->GetTexture();
    Texture* const ofMaterial = GetMaterial()->MainTexture();
    return ofMaterial ? ofMaterial : Graphic::MainTexture();
}

// --- Size

void Image::SetNativeSize() {
    if (!ActiveSprite()) return;
    const Rect pixels = ActiveSprite()->Rect();
    // The anchors are brought together first: the size delta is the whole size only when they
    // don't stretch with the parent. A sprite of 200 by 100 pixels at 2 pixels to a unit becomes
    // 100 by 50.
    rectTransform().SetAnchorMax(rectTransform().AnchorMin());
    rectTransform().SetSizeDelta(Vec2{pixels.width, pixels.height} / PixelsPerUnit());
    MarkAll();
}

float Image::PreferredSize(Axis axis) const {
    if (!ActiveSprite()) return 0;
    const bool stretches = m_type == ImageType::Simple || m_type == ImageType::Filled;
    const Rect pixels = ActiveSprite()->Rect();
    // Simple and filled images want the sprite's full size; the other types can grow from its
    // smallest size, so they ask only for that.
    return Along(axis, stretches ? Vec2{pixels.width, pixels.height} : ActiveSprite()->MinSize()) / PixelsPerUnit();
}

float Image::PreferredWidth() const {
    return PreferredSize(Axis::Horizontal);
}

float Image::PreferredHeight() const {
    return PreferredSize(Axis::Vertical);
}

// --- Drawing and hits

ImageShape Image::Shape() const {
    const Rect own = rectTransform().GetRect();
    return {.sprite = ActiveSprite(),
            .rect = DrawnRect(),
            .size = {own.width, own.height},
            .pivot = rectTransform().Pivot(),
            .pixelsPerUnit = PixelsPerUnit(),
            .color = ToColor32(GetColor()),
            .type = m_type,
            .preserveAspect = m_preserveAspect,
            .fillCenter = m_fillCenter,
            .fillMethod = m_fillMethod,
            .fillAmount = m_fillAmount,
            .fillClockwise = m_fillClockwise,
            .fillOrigin = m_fillOrigin,
            .owner = Name()};
}

// A threshold of 0 or less accepts every point, and one above 1 none, as no alpha reaches it.
// Without a sprite the whole rectangle counts; a point that can't be brought into the rectangle's
// plane misses.
bool Image::IsRaycastLocationValid(Vec2 screenPoint, const Camera* camera) const {
    if (m_alphaHitThreshold <= 0) return true;
    if (m_alphaHitThreshold > 1) return false;
    if (!ActiveSprite()) return true;
    const std::optional<Vec2> local = rectTransform().ScreenToLocal(screenPoint, camera);
    if (!local) return false;
    const ImageShape shape = Shape();
    // Local points are measured from the pivot, the shape from its lower left corner: with the
    // rectangle starting at -50, a point at -20 becomes 30.
    return shape.IsHit(*local - Vec2{shape.rect.x, shape.rect.y}, m_alphaHitThreshold);
}

void Image::BuildMesh(VertexStream& stream) {
    if (!ActiveSprite()) return Graphic::BuildMesh(stream);
    BuildImageMesh(stream, Shape());
}

void Image::UpdateMaterial() {
    Graphic::UpdateMaterial();
    // Without a sprite this clears the alpha texture, which would otherwise remain from the sprite
    // before.
    SetAlphaTexture(ActiveSprite() ? ActiveSprite()->AlphaTexture() : nullptr);
}

// --- Raw image

void RawImage::Describe(TypeBuilder<RawImage>& type) {
    type.Class<Graphic>("RawImage");
    type.Field("texture", &RawImage::m_texture);
    type.Field("uvRect", &RawImage::m_uvRect);
    type.Member("texture", &RawImage::GetTexture, &RawImage::SetTexture);
}

// The layout isn't marked: a new texture leaves the rectangle as it is until SetNativeSize is
// called.
void RawImage::SetTexture(Ref<Texture> texture) {
    if (texture == m_texture) return;
    m_texture = texture;
    MarkVertices();
    MarkMaterial();
}

// The part shown lives in the vertices' texture coordinates, so the material can stay.
void RawImage::SetUvRect(const Rect& rect) {
    if (rect == m_uvRect) return;
    m_uvRect = rect;
    MarkVertices();
}

Texture* RawImage::MainTexture() const {
    return m_texture ? m_texture.Get() : Graphic::MainTexture();
}

void RawImage::SetNativeSize() {
    if (!m_texture) return;
    rectTransform().SetAnchorMax(rectTransform().AnchorMin());
    // The size of the part shown, one texel to a unit: a texture of 256 by 128 with a uv rectangle
    // 0.5 wide and 1 high gives 128 by 128. Unlike Image, no pixels per unit come in.
    rectTransform().SetSizeDelta({static_cast<float>(m_texture->Width()) * m_uvRect.width,
                                  static_cast<float>(m_texture->Height()) * m_uvRect.height});
}

void RawImage::BuildMesh(VertexStream& stream) {
    const Rect rect = DrawnRect();
    // The corners of the uv rectangle go to the corners of the drawn one, so the part is stretched
    // to fit, whatever its proportions.
    stream.AddQuad({rect.x, rect.y}, {rect.XMax(), rect.YMax()}, ToColor32(GetColor()), {m_uvRect.x, m_uvRect.y},
                   {m_uvRect.XMax(), m_uvRect.YMax()});
}

}  // namespace engine

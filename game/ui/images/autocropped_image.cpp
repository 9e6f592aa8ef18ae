/*
 * Shows part of a source texture in the raw image beside it, so that the picture fills the
 * rectangle without being distorted. Assigning or loading stores the source and leads to
 * ApplyTexture, which measures rectangle and picture, computes a UV window and hands both to the
 * raw image. Where either has no area yet, or the caller defers, a pending flag lets OnUpdate do
 * the work later. The proportions of the last crop tell RefreshLayout whether a new one is needed.
 */
#include "game/ui/images/autocropped_image.h"

#include <algorithm>

#include "engine/content/content.h"
#include "game/core/services/asset_resource.h"

namespace {

float ZoomWithinLimits(float zoom) {
    // Crop divides by the zoom, and below 1 its window would be larger than the picture.
    return std::clamp(zoom, 1.0f, 5.0f);
}

}  // namespace

const engine::EnumTable& EnumTableOf(AutocroppedImage::AtlasModes) {
    static constexpr engine::EnumMember members[] = {{"Full", 0}, {"TopHalf", 1}, {"BottomHalf", 2}};
    static constexpr engine::EnumTable table{"AtlasModes", members};
    return table;
}

void AutocroppedImage::LayoutParams::Describe(engine::TypeBuilder<LayoutParams>& type) {
    type.Record("AutocroppedImage.LayoutParams");
    ENGINE_FIELDS(FlipX, FlipY, V_Align, H_Align, Zoom);
}

void AutocroppedImage::Describe(engine::TypeBuilder<AutocroppedImage>& type) {
    type.Class<engine::CanvasComponent>("AutocroppedImage");
    ENGINE_FIELDS(m_vAlign, m_hAlign, m_autoRefreshOnEnable, m_atlasMode, m_zoom);
    type.Member("texture", &AutocroppedImage::GetTexture, &AutocroppedImage::SetTexture);
    type.Operation("SetZoom", &AutocroppedImage::SetZoom);
}

engine::Material* AutocroppedImage::GetMaterial() const {
    return RawImage() ? RawImage()->GetMaterial() : nullptr;
}

void AutocroppedImage::SetMaterial(engine::Ref<engine::Material> material) {
    if (RawImage()) RawImage()->SetMaterial(material);
}

engine::Texture* AutocroppedImage::GetTexture() const {
    return RawImage() ? RawImage()->GetTexture() : nullptr;
}

// --- The picture

void AutocroppedImage::AssignTexture(engine::Ref<engine::Texture> texture) {
    if (!texture) return;
    // ClearTexture gives back pixels only while this flag is set, so a texture handed in from
    // elsewhere keeps its own.
    m_textureLoadedFromResources = false;
    m_sourceTexture = texture;
    ApplyTexture();
}

void AutocroppedImage::LoadAndAssignResource(const std::string& textureResourcePath, AtlasModes atlasMode,
                                             bool deferOneFrame) {
    m_textureLoadedFromResources = true;
    TakeLoaded(engine::Resources::Load<engine::Texture>(textureResourcePath), atlasMode, deferOneFrame);
}

void AutocroppedImage::LoadAndAssignFromAssetBundle_UNTESTED(const std::string& bundleName,
                                                             const std::string& assetName, AtlasModes atlasMode,
                                                             bool deferOneFrame) {
    engine::Object* const asset = QM::BundleDelivery::Get().LoadAssetSync(bundleName, assetName);
    m_textureLoadedFromResources = false;
    TakeLoaded(engine::ResourceAs<engine::Texture>(asset), atlasMode, deferOneFrame);
}

void AutocroppedImage::TakeLoaded(engine::Texture* texture, AtlasModes atlasMode, bool deferOneFrame) {
    m_atlasMode = atlasMode;
    // A failed load leaves no source while the raw image keeps what it shows. LayoutNeedsUpdating
    // then answers false, so a resize doesn't crop that picture again.
    m_sourceTexture = texture;
    if (!texture) return;
    if (deferOneFrame) {
        m_pendingRefresh = true;
    } else {
        ApplyTexture();
    }
}

void AutocroppedImage::ClearTexture(bool unloadResource) {
    if (!RawImage()) return;
    RawImage()->SetTexture(nullptr);
    // The raw image has let go of the texture by now, and the source is still needed here, so it
    // is reset last.
    if (unloadResource && m_textureLoadedFromResources && m_sourceTexture) m_sourceTexture->UnloadPixels();
    m_sourceTexture = nullptr;
}

// --- The crop

void AutocroppedImage::SetAlignment(float h, float v) {
    m_hAlign = std::clamp(h, 0.0f, 1.0f);
    m_vAlign = std::clamp(v, 0.0f, 1.0f);
}

void AutocroppedImage::SetLayoutParams(const LayoutParams& params) {
    SetAlignment(params.H_Align, params.V_Align);
    m_zoom = ZoomWithinLimits(params.Zoom);
    // The flip mirrors the whole object through its scale and replaces whatever local scale it
    // had.
    transform().SetLocalScale({params.FlipX ? -1.0f : 1.0f, params.FlipY ? -1.0f : 1.0f, 1});
    // Applied directly, since the proportions leave out the alignment: RefreshLayout would see no
    // difference if only that had changed.
    ApplyTexture();
}

void AutocroppedImage::SetZoom(float zoom) {
    m_zoom = ZoomWithinLimits(zoom);
    RefreshLayout(false);
}

bool AutocroppedImage::LayoutNeedsUpdating() const {
    // The source has to be tested first, because Measure reads its size without asking.
    return m_sourceTexture && RawImage() && Measure() != m_lastUsed;
}

void AutocroppedImage::RefreshLayout(bool deferOneFrame) {
    if (!LayoutNeedsUpdating()) return;
    if (deferOneFrame) {
        m_pendingRefresh = true;
        return;
    }
    // Someone may have given the raw image another texture; but one of ours that waits for its crop is newer.
    if (GetTexture() && !m_pendingRefresh) m_sourceTexture = GetTexture();
    ApplyTexture();
}

void AutocroppedImage::ApplyTexture() {
    if (!m_sourceTexture || !RawImage()) return;
    const Proportions proportions = Measure();
    // Without an area there is no ratio to crop by. The flag stays set for OnUpdate, and the raw
    // image and m_lastUsed remain untouched.
    m_pendingRefresh = proportions.container <= 0 || proportions.texture <= 0;
    if (m_pendingRefresh) return;
    RawImage()->SetUvRect(Crop(proportions));
    RawImage()->SetTexture(m_sourceTexture);
    m_assignTexCount = 0;
    m_lastUsed = proportions;
}

// 0 for what has no area.
AutocroppedImage::Proportions AutocroppedImage::Measure() const {
    const auto aspect = [](float width, float height) { return width > 0 && height > 0 ? width / height : 0; };
    const engine::Rect rect = rectTransform().GetRect();
    // Half an atlas counts with half its height: a texture of 512 by 512 has the ratio 1 in full,
    // but 2 as TopHalf or BottomHalf.
    return {aspect(rect.width, rect.height),
            aspect(static_cast<float>(m_sourceTexture->Width()),
                   static_cast<float>(m_sourceTexture->Height()) * HeightPart()),
            ZoomWithinLimits(m_zoom)};
}

// Zoomed, the window is not quite where the alignment says. Pictures are aligned by eye to just this.
engine::Rect AutocroppedImage::Crop(const Proportions& proportions) const {
    // The window is in UV units. At zoom 1, full and centred, a picture of ratio 2 in a container
    // of ratio 1 has cut 0.5 and gives x 0.25, y 0, width 0.5, height 1. The other way round,
    // ratio 1 in a container of 2, it gives x 0, y 0.25, width 1, height 0.5.
    const auto [container, texture, zoom] = proportions;
    // What zooming hides at each side, as a share of the width: zoom 2 shows half, so the margin
    // is 0.25.
    const float margin = (zoom - 1) / (2 * zoom);
    const float bottom = (m_atlasMode == AtlasModes::TopHalf ? 0.5f : 0) + 2 * margin * m_vAlign;
    const float height = HeightPart() / zoom;
    if (texture > container) {
        const float cut = (texture - container) / texture;
        return {(cut + 2 * margin) * m_hAlign, bottom, (1 - cut) / zoom, height};
    }
    const float cut = (container - texture) / container;
    return {margin, bottom + m_vAlign * cut * height, 1 - 2 * margin, (1 - cut) * height};
}

// --- Notices

void AutocroppedImage::OnEnabled() {
    if (m_autoRefreshOnEnable) RefreshLayout(false);
}

void AutocroppedImage::OnStarted() {
    // Adopts a texture that was set on the raw image itself, so that it gets cropped too. If there
    // is none, AssignTexture does nothing.
    if (!m_sourceTexture) AssignTexture(GetTexture());
}

void AutocroppedImage::OnUpdate() {
    if (!m_pendingRefresh) return;
    ApplyTexture();
    // Four failed attempts leave the flag set; the fifth clears it and the count, so that an
    // object without area isn't measured in each frame. A later change of size still gets its crop
    // through RefreshLayout.
    if (!m_pendingRefresh || ++m_assignTexCount < c_maxAssignAttempts) return;
    m_pendingRefresh = false;
    m_assignTexCount = 0;
}

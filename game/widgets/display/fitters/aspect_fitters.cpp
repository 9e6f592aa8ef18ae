#include "game/widgets/display/fitters/aspect_fitters.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/rect_transform.h"

float BlendByAspect(float narrow, float wide, float superWide) {
    constexpr float c_narrowAspect = 1.3333334f, c_wideAspect = 1.7777778f, c_superWideAspect = 2;
    const engine::Device& device = engine::Device::Current();
    if (device.screenHeight <= 0) return wide;
    const float aspect =
        std::clamp(static_cast<float>(device.screenWidth) / device.screenHeight, c_narrowAspect, c_superWideAspect);
    if (aspect < c_wideAspect)
        return engine::Lerp(narrow, wide, (aspect - c_narrowAspect) / (c_wideAspect - c_narrowAspect));
    return engine::Lerp(wide, superWide, (aspect - c_wideAspect) / (c_superWideAspect - c_wideAspect));
}

void AdjustRectWithAspectRatio::EdgeOffsets::Describe(engine::TypeBuilder<EdgeOffsets>& type) {
    type.Record("AdjustRectWithAspectRatio.EdgeOffsets");
    ENGINE_FIELDS(left, right, top, bottom);
}

void AdjustRectWithAspectRatio::Describe(engine::TypeBuilder<AdjustRectWithAspectRatio>& type) {
    type.Class<engine::CanvasComponent>("AdjustRectWithAspectRatio");
    ENGINE_FIELDS(m_narrowAspectOffsets, m_wideAspectOffsets, m_superWideAspectOffsets);
}

void AdjustRectWithAspectRatio::OnLateUpdate() {
    const engine::PixelSize screen{engine::Device::Current().screenWidth, engine::Device::Current().screenHeight};
    if (std::exchange(m_screen, screen) == screen) return;
    const auto inset = [this](float EdgeOffsets::*edge) {
        return BlendByAspect(m_narrowAspectOffsets.*edge, m_wideAspectOffsets.*edge, m_superWideAspectOffsets.*edge);
    };
    rectTransform().SetOffsetMin({inset(&EdgeOffsets::left), inset(&EdgeOffsets::bottom)});
    rectTransform().SetOffsetMax({-inset(&EdgeOffsets::right), -inset(&EdgeOffsets::top)});
}

const engine::EnumTable& EnumTableOf(ContentPanelScaler::ScaleMode) {
    static constexpr engine::EnumMember members[] = {{"RectPreservingScale", 0}, {"JustScale", 1}};
    static constexpr engine::EnumTable table{"ContentPanelScaler.ScaleMode", members};
    return table;
}

void ContentPanelScaler::Describe(engine::TypeBuilder<ContentPanelScaler>& type) {
    type.Class<engine::CanvasComponent>("ContentPanelScaler");
    ENGINE_FIELDS(m_scaleMode, m_scale, m_scaleWithAspectRatio, m_narrowAspectScale, m_wideAspectScale,
                  m_superwideAspectScale);
}

void ContentPanelScaler::OnLateUpdate() {
    const float scale = m_scaleWithAspectRatio
                            ? BlendByAspect(m_narrowAspectScale, m_wideAspectScale, m_superwideAspectScale)
                            : m_scale;
    if (m_scaleMode == ScaleMode::JustScale) return transform().SetLocalScale({scale, scale, scale});

    engine::RectTransform& own = rectTransform();
    const engine::Rect parent = own.ParentRect() ? own.ParentRect()->GetRect() : engine::Rect{};
    if (parent == m_parentRect && scale == m_prevScale) return;
    own.SetLocalScale({scale, scale, scale});
    own.SetAnchorMin({});
    own.SetAnchorMax({});
    own.SetPivot({});
    own.SetAnchoredPosition({});
    if (scale <= 0 || parent.width <= 0) return;
    own.SetSizeDelta(engine::Vec2{parent.width, parent.height} / scale);
    m_prevScale = scale;
    m_parentRect = parent;
}

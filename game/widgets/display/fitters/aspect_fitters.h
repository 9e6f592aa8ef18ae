#pragma once

#include "engine/base/math.h"
#include "engine/canvas/canvas_component.h"
#include "engine/device/device.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"

// Between values for 4:3, 16:9 and 2:1, by the shape of the screen.
float BlendByAspect(float narrow, float wide, float superWide);

// Moves the edges of its rectangle inwards.
class AdjustRectWithAspectRatio : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<AdjustRectWithAspectRatio>& type);

    struct EdgeOffsets {
        static void Describe(engine::TypeBuilder<EdgeOffsets>& type);

        float left = 0, right = 0, top = 0, bottom = 0;
    };

    void OnLateUpdate() override;

private:
    EdgeOffsets m_narrowAspectOffsets, m_wideAspectOffsets, m_superWideAspectOffsets;
    engine::PixelSize m_screen;  // that it was fitted to
};

class ContentPanelScaler : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<ContentPanelScaler>& type);

    enum class ScaleMode {
        RectPreservingScale,  // covers its parent all the same
        JustScale,
    };
    friend const engine::EnumTable& EnumTableOf(ScaleMode);

    void OnLateUpdate() override;

private:
    ScaleMode m_scaleMode = ScaleMode::JustScale;
    float m_scale = 1;
    bool m_scaleWithAspectRatio = false;
    float m_narrowAspectScale = 1, m_wideAspectScale = 1, m_superwideAspectScale = 1;

    float m_prevScale = -1;
    engine::Rect m_parentRect;
};

#pragma once

#include "engine/base/math.h"
#include "engine/canvas/canvas_component.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/transform.h"
#include "engine/shown/views/camera.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"
#include "game/core/components/cached_component.h"

// Lies over a rectangle of any canvas. It follows when that changes its size, not when it only moves.
class FitOtherRectTransform : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<FitOtherRectTransform>& type);

    void SetTarget(engine::Ref<engine::RectTransform> target);

    void OnCreated() override { TryInit(); }
    void OnLateUpdate() override;

protected:
    virtual void TryInit();
    virtual const engine::Camera* GetTargetCamera(const engine::Transform& target) const;

private:
    engine::Ref<engine::RectTransform> m_target;
    engine::Ref<const engine::Camera> m_targetCanvasCamera, m_myCanvasCamera;
    engine::Ref<engine::RectTransform> m_myParent;
    engine::Rect m_target_previousRect;
    bool m_init = false;
};

// Shrinks the row or column beside it until its children fit, whenever their number changes.
class HorizontalOrVerticalLayoutGroupFitter : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<HorizontalOrVerticalLayoutGroupFitter>& type);

    void OnUpdate() override;

private:
    void Refit(engine::LineLayoutGroup& group);

    int m_latestChildCount = 0;
};

// Scales its rectangle to the width or height of another.
class ScaleFitter : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<ScaleFitter>& type);

    enum class FitMode { Width, Height };
    friend const engine::EnumTable& EnumTableOf(FitMode);

    void OnEnabled() override { OnUpdate(); }  // its first frame is drawn before its first update
    void OnUpdate() override;

private:
    engine::Ref<engine::RectTransform> m_fitWithinTransform;
    float m_maximumAspectRatio = 1;  // the largest scale
    FitMode m_fitMode = FitMode::Width;
};

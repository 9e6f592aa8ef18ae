#pragma once

#include <vector>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "game/core/components/cached_component.h"

// A tween without a clock: someone else says where it stands, as a page tab follows the scrolled position.
class DrivenTweener : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<DrivenTweener>& type);
    virtual void SetBlend(float normalizedValue) = 0;  // held between 0 and 1
};

// Fades the canvas group of its object, or else the graphic, which is not drawn while it can't be seen.
class DrivenTweenAlpha : public DrivenTweener {
public:
    static void Describe(engine::TypeBuilder<DrivenTweenAlpha>& type);
    void SetBlend(float normalizedValue) override;
    void OnEnabled() override;

private:
    engine::Ref<engine::Graphic> m_image;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    float m_alphaStart = 0;
    float m_alphaEnd = 1;
};

class DrivenTweenPosition : public DrivenTweener {
public:
    static void Describe(engine::TypeBuilder<DrivenTweenPosition>& type);
    void SetBlend(float normalizedValue) override;

private:
    engine::Vec3 m_startPosition{-10, 0, 0};
    engine::Vec3 m_endPosition;
};

class DrivenTweenScale : public DrivenTweener {
public:
    static void Describe(engine::TypeBuilder<DrivenTweenScale>& type);
    void SetBlend(float normalizedValue) override;

private:
    engine::Vec3 m_scaleStart;
    engine::Vec3 m_scaleEnd{1, 1, 1};
};

// Drives all that are on and below its object when it is created, inactive ones too.
class DrivenTweenerGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DrivenTweenerGroup>& type);
    void SetBlend(float normalizedValue);
    void OnCreated() override;

private:
    std::vector<engine::Ref<DrivenTweener>> m_tweeners;
};

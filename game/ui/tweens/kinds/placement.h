#pragma once

#include "engine/canvas/layout_element.h"
#include "game/ui/tweens/tweener.h"

// Moves the anchored position: either from a start by a movement, or from an offset to the end position.
class TweenPosition : public SmoothTweener {
public:
    static constexpr engine::Vec2 no_new_value{-69, -69};  // as the movement: the offset and the end position count

    static void Describe(engine::TypeBuilder<TweenPosition>& type);

    engine::Vec2 m_startOffset{-200, 0};
    engine::Vec2 m_endPosition;
    engine::Vec2 m_movement = no_new_value;
    engine::Vec2 m_startPosition;

protected:
    void Init() override;
    void ApplyValue() override;
};

// Turns from an offset into the rotation that the object was made with, or out of it when that is its start.
class TweenRotation : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenRotation>& type);

    engine::Vec3 m_startOffset{0, 0, -45};  // degrees

protected:
    void Init() override;
    void ApplyValue() override;

private:
    engine::Vec3 m_endRotation;
};

class TweenScale : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenScale>& type);

    engine::Vec3 m_scaleStart;
    engine::Vec3 m_scaleEnd{1, 1, 1};

protected:
    void ApplyValue() override;
};

// Moves both anchors. A progress bar sets the upper right one's end to how full it is.
class TweenRectAnchors : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenRectAnchors>& type);

    engine::Vec2 StartBottomLeft;
    engine::Vec2 StartTopRight{0, 1};
    engine::Vec2 EndBottomLeft;
    engine::Vec2 EndTopRight{1, 1};

protected:
    void ApplyValue() override;
};

// Changes the size delta as a whole.
class TweenRectSize : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenRectSize>& type);

    engine::Vec2 m_sizeStart;
    engine::Vec2 m_sizeEnd{1, 1};

protected:
    void ApplyValue() override;
};

// Changes the size delta along the chosen axes.
class TweenSize : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenSize>& type);

    bool Horizontal() const { return m_horizontal; }
    bool Vertical() const { return m_vertical; }

    float StartX = 0;
    float EndX = 200;
    float StartY = 0;
    float EndY = 200;

protected:
    void ApplyValue() override;

private:
    bool m_horizontal = false;
    bool m_vertical = false;
};

// Changes the room that its object asks of a layout group; an axis of the type None is left alone.
class TweenerUILayoutElement : public Tweener {
public:
    static void Describe(engine::TypeBuilder<TweenerUILayoutElement>& type);

private:
    void Init() override;
    void ApplyValue() override;
    float Between(float start, float target, TweenerUtil::TweenType type) const;

    TweenerUtil::TweenType m_preferredWidth = TweenerUtil::TweenType::None;
    TweenerUtil::TweenType m_preferredHeight = TweenerUtil::TweenType::None;
    float m_targetPreferredWidth = 0;
    float m_targetPreferredHeight = 0;
    float m_startPreferredWidth = 0;
    float m_startPreferredHeight = 0;

    engine::Ref<engine::LayoutElement> m_layoutElement;
};

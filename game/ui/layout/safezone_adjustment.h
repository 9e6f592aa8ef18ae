/*
 * Two components that move a rectangle out of the way of a device's screen features, one by an
 * amount that depends on the manager and the canvas, the other by a fixed offset. The first keeps
 * the mode it applied apart from the mode it is set up with, and destroying it takes the
 * adjustment back.
 */
#pragma once

#include "engine/canvas/canvas_component.h"

class SafezoneManager_QM;

// Keeps its rectangle clear of the screen's corners, notch or home bar. Decides once, when it starts.
class SafezoneAdjustment : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<SafezoneAdjustment>& type);

    enum class AdjustMode { None, PositionSlide, AnchorInset };
    // DodgeEverything matches each feature in the preset's clearance; the other values match just
    // the one they name.
    enum class DodgeMode { DodgeEverything = 1, DodgeCorners, DodgeNotch, DodgeHomebar };
    enum class SlideDirection { Right = 1, Left, Up, Down };
    // The values skip 4, so code must not count through them or use them as indices.
    enum class InsetDirection { FromLeft = 1, FromRight, FromLeftAndRight, FromBottom = 5 };
    friend const engine::EnumTable& EnumTableOf(AdjustMode);
    friend const engine::EnumTable& EnumTableOf(DodgeMode);
    friend const engine::EnumTable& EnumTableOf(SlideDirection);
    friend const engine::EnumTable& EnumTableOf(InsetDirection);

    // Goes by what was applied, not by m_adjustmentMode, which may be set while nothing has moved
    // yet.
    bool IsAdjustmentApplied() const { return m_appliedAdjustment != AdjustMode::None; }
    void ApplyAdjustment();  // once, however often it is called
    void UnApplyAdjustment();

    void OnCreated() override { SetEnabled(true); }
    void OnStarted() override;
    // Runs even if nothing was applied, so UnApplyAdjustment has to accept that state.
    void OnDestroyed() override { UnApplyAdjustment(); }

private:
    struct Offsets {
        engine::Vec2 slide, anchorMin, anchorMax;
    };

    engine::Vec2 Slide(const SafezoneManager_QM& manager, const engine::Rect& canvas) const;
    Offsets Insets(const SafezoneManager_QM& manager, const engine::Rect& canvas) const;
    void Move(const Offsets& offsets, float times);

    AdjustMode m_adjustmentMode = AdjustMode::None;
    DodgeMode m_dodgeMode = DodgeMode::DodgeEverything;
    SlideDirection m_slideDirection = SlideDirection::Right;
    InsetDirection m_insetDirection = InsetDirection::FromLeft;
    float m_adjustmentScale = 1;

    // None also means that nothing is applied at present.
    AdjustMode m_appliedAdjustment = AdjustMode::None;
    Offsets m_applied;
};

// Moves its rectangle by a fixed offset while safe zones are on.
class iPhoneXAdjustRectTransform : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<iPhoneXAdjustRectTransform>& type);

    void UpdateRectTransform();
    void OnStarted() override { UpdateRectTransform(); }

private:
    engine::Vec2 m_anchoredPositionOffset;
    engine::Vec2 m_appliedOffset;
};

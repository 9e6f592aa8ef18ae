#pragma once

#include <string>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/tap_series.h"
#include "engine/types/event.h"

class Tweener;
class UIButton_Base;
class UIText;

// A bubble with a text beside an element, and an arrow that points back at it. One passive tooltip is open at a time;
// while a blocking one is open, no other opens.
class UIToolTipLayout : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIToolTipLayout>& type);

    enum class AnchorTypes { Left, Right, Top, Bottom, Center };  // the point of the element
    enum class ExpansionTypes { Left, Right, Up, Down };          // where the bubble grows from there
    enum class TriggerTypes { OnButtonClick, Manual, OnEnabled, OnButtonClick_Enabled, OnButtonClick_Disabled };
    friend const engine::EnumTable& EnumTableOf(AnchorTypes);
    friend const engine::EnumTable& EnumTableOf(ExpansionTypes);
    friend const engine::EnumTable& EnumTableOf(TriggerTypes);

    static constexpr float DEFAULT_TOOLTIP_WIDTH = 500;

    // `slide` moves the bubble along its edge, from 0 to 1. While it is shown it lies below `holderRect`, if any.
    virtual void Initialise(TriggerTypes trigger, ExpansionTypes direction, AnchorTypes anchor, float slide,
                            engine::Vec2 positionalOffset, engine::Ref<UIButton_Base> triggerButton, float textWidth,
                            engine::Ref<engine::Transform> triggerRect, engine::Ref<engine::Transform> holderRect,
                            bool blockOtherTooltips, bool hideForOtherTooltips);
    void SetText(const std::string& text);
    virtual void SetTweenDelay(float delay);
    void Enable() { m_mayShow = true; }
    void Disable() { m_mayShow = false; }

    void Show();  // not without a text, nor while it is still going
    void Hide();  // as any press does, unless the trigger is Manual
    void SkipHide();
    bool IsCurrentlyShown() const { return m_currentlyShown; }
    bool IsTriggeredByButton() const;

    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { StopListening(); }

protected:
    virtual void Init_Internal();
    virtual void SetupAnchorsAndPositions();

    ExpansionTypes Expansion() const { return m_expansion; }

private:
    engine::Event<>* TriggerEvent() const;
    void StopListening();
    bool MayShow() const;
    bool IsTweening() const;
    void CountAsClosed();
    void FinishHiding();
    bool GrowsSideways() const { return m_expansion == ExpansionTypes::Left || m_expansion == ExpansionTypes::Right; }
    float LateralPivot() const;

    engine::Ref<engine::RectTransform> m_tooltipContent;
    ExpansionTypes m_expansion = ExpansionTypes::Left;
    TriggerTypes m_trigger = TriggerTypes::OnButtonClick;
    bool m_autoPosition = true;
    AnchorTypes m_anchor = AnchorTypes::Left;
    engine::Ref<UIText> m_text;
    engine::Ref<UIButton_Base> m_triggerButton;
    float m_padding = 0;  // between element and bubble
    float m_width = -1;
    engine::Ref<engine::SceneObject> m_arrow_left, m_arrow_right, m_arrow_top, m_arrow_bottom;
    float m_slide = 0.5f;
    engine::Vec2 m_extraOffset;

    engine::Ref<engine::Transform> m_triggerRect;
    engine::Ref<engine::Transform> m_holderRect;
    engine::Ref<Tweener> m_tweener;
    engine::Event<>::Token m_listening = 0;
    bool m_initialised = false;
    bool m_mayShow = true;
    bool m_currentlyShown = false;
    engine::TapMoment m_shown;
    bool m_hiding = false;
    bool m_layoutNextFrame = false;
    bool m_hideForOtherTooltips = true;
    bool m_blockOtherTooltips = false;
};

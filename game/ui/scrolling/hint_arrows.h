#pragma once

#include <optional>
#include <vector>

#include "engine/time/routine.h"
#include "game/ui/scrolling/hint_layout.h"

// Puts arrows at the edges of the scroll view beside it, where there is more to see.
class ScrollPanelHintArrows : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScrollPanelHintArrows>& type);

    enum class InitModes { OnCreated, OnFirstFrame, OnFirstFramePlusOneFrame, OnEnabled, OnEnabledPlusOneFrame };
    friend const engine::EnumTable& EnumTableOf(InitModes);

    static constexpr const char* c_defaultTemplatePath = "Prefabs/UIComponents/StandardScrollHintArrow";

    void InitOrReset();
    void Refresh();  // also stops the view's movement
    void Hide();     // for good

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    InitModes InitMode = InitModes::OnFirstFramePlusOneFrame;
    int DeadZone = 100;       // units that may lie beyond an edge without an arrow
    bool HideOnMove = false;  // once the player drags, until the next reset
    engine::Ref<ScrollPanelHintLayout> LeftArrow, RightArrow, TopArrow, BottomArrow;

private:
    struct Side;

    engine::Routine InitInNextFrame();
    void SetupArrows();
    ScrollPanelHintLayout& CreateArrow(const ScrollPanelHintLayout& original, const Side& side);
    void ForEachArrow(void (ScrollPanelHintLayout::*operation)());
    void CalculateScrollingLimits();
    void RefreshArrowVis();
    void OnScrolled(engine::Vec2 position);

    engine::Ref<ScrollPanelHintLayout> m_templateOrNone;

    engine::Ref<engine::ScrollView> m_scrollRect;  // set once the arrows are there
    engine::Event<engine::Vec2>::Token m_listening = 0;
    std::optional<engine::Vec2> m_lastKnownScrollPos;
    engine::Vec2 m_lastKnownContentSize;
    engine::Vec2 m_limitMin, m_limitMax;  // of the content's position
    bool m_hiddenByRequest = false;
    bool m_hiddenByMovement = false;
    bool m_beingReset = true;
    bool m_firstSetUpIsDue = false;  // its routine ends with the object's activity
};

/*
 * Puts arrows at the edges of a scroll view, each for the content that lies further on its side.
 * InitMode decides which event leads to InitOrReset, which builds the arrows once and afterwards
 * only resets them. From then on, scroll events and a regular look at the content's size compare
 * its position with the limits from CalculateScrollingLimits.
 */
#include "game/ui/scrolling/hint_arrows.h"

#include "engine/canvas/layout_element.h"
#include "engine/content/content.h"
#include "engine/device/input.h"
#include "engine/time/clock.h"

// The anchor is a fraction of the view, from 0 to 1, and inwards points from that edge to the
// middle. The degrees turn a template that points left, which is why the left side has 0.
struct ScrollPanelHintArrows::Side {
    char letter;
    engine::Vec2 anchor;
    engine::Vec2 inwards;
    float degrees;
};

const engine::EnumTable& EnumTableOf(ScrollPanelHintArrows::InitModes) {
    static constexpr engine::EnumMember members[] = {{"OnCreated", 0},
                                                     {"OnFirstFrame", 1},
                                                     {"OnFirstFramePlusOneFrame", 2},
                                                     {"OnEnabled", 3},
                                                     {"OnEnabledPlusOneFrame", 4}};
    static constexpr engine::EnumTable table{"InitModes", members};
    return table;
}

void ScrollPanelHintArrows::Describe(engine::TypeBuilder<ScrollPanelHintArrows>& type) {
    type.Class<engine::Component>("ScrollPanelHintArrows");
    ENGINE_FIELDS(InitMode, DeadZone, m_templateOrNone, HideOnMove);
}

// --- When it sets up

void ScrollPanelHintArrows::OnCreated() {
    if (InitMode == InitModes::OnCreated) InitOrReset();
}

void ScrollPanelHintArrows::OnEnabled() {
    if (InitMode == InitModes::OnEnabled) InitOrReset();
    // The flag is still set if the object was disabled before the frame that InitInNextFrame
    // awaits had passed, so the wait begins anew.
    if (InitMode == InitModes::OnEnabledPlusOneFrame || m_firstSetUpIsDue) StartRoutine(InitInNextFrame());
}

void ScrollPanelHintArrows::OnStarted() {
    if (InitMode == InitModes::OnFirstFrame) InitOrReset();
    m_firstSetUpIsDue = InitMode == InitModes::OnFirstFramePlusOneFrame;
    if (m_firstSetUpIsDue) StartRoutine(InitInNextFrame());
}

engine::Routine ScrollPanelHintArrows::InitInNextFrame() {
    co_await engine::NextFrame{};
    m_firstSetUpIsDue = false;
    InitOrReset();
}

void ScrollPanelHintArrows::OnDestroyed() {
    // The listener captures this, so it must not outlive the component.
    if (m_scrollRect) m_scrollRect->OnValueChanged().Remove(m_listening);
}

// --- The arrows

void ScrollPanelHintArrows::InitOrReset() {
    ForEachArrow(&ScrollPanelHintLayout::ResetAndHide);
    m_hiddenByMovement = false;
    m_beingReset = true;
    // A known scroll view marks the set-up as done. Hiding by request outlasts the reset, while
    // hiding by movement was cleared above.
    if (!m_scrollRect) SetupArrows();
    if (m_hiddenByRequest) Hide();
    Refresh();
    m_beingReset = false;
}

void ScrollPanelHintArrows::SetupArrows() {
    const ScrollPanelHintLayout* const original =
        m_templateOrNone ? m_templateOrNone.Get()
                         : engine::Resources::Load<ScrollPanelHintLayout>(c_defaultTemplatePath);
    // Thrown before m_scrollRect is set, so the next InitOrReset tries the set-up again.
    if (!original) throw engine::Error("there is no template \"" + std::string(c_defaultTemplatePath) + "\"");
    m_scrollRect = GetComponent<engine::ScrollView>();
    if (!m_scrollRect) throw engine::Error("hint arrows need a scroll view beside them");

    m_listening = m_scrollRect->OnValueChanged().Add([this](engine::Vec2 position) { OnScrolled(position); });
    if (m_scrollRect->ScrollsHorizontally()) {
        LeftArrow = CreateArrow(*original, {'L', {0, 0.5f}, {1, 0}, 0});
        RightArrow = CreateArrow(*original, {'R', {1, 0.5f}, {-1, 0}, 180});
    }
    if (m_scrollRect->ScrollsVertically()) {
        TopArrow = CreateArrow(*original, {'U', {0.5f, 1}, {0, -1}, 270});
        BottomArrow = CreateArrow(*original, {'D', {0.5f, 0}, {0, 1}, 90});
    }
    ForEachArrow(&ScrollPanelHintLayout::HideImmediate);
}

ScrollPanelHintLayout& ScrollPanelHintArrows::CreateArrow(const ScrollPanelHintLayout& original, const Side& side) {
    // The holder carries position and rotation, and the copy of the template sits centred in it.
    // It hangs on the view's object and ignores layout, so a layout group there doesn't move it.
    engine::SceneObject& holder = engine::SceneObject::New(std::string("Scroll_arrow_") + side.letter, &sceneObject());
    holder.SetLayer(sceneObject().Layer());
    auto& place = holder.AddComponent<engine::RectTransform>();
    holder.AddComponent<engine::LayoutElement>().SetIgnoreLayout(true);
    place.SetAnchorMin(side.anchor);
    place.SetAnchorMax(side.anchor);
    // An inset of 12 puts the right arrow at (-12, 0) from its anchor.
    place.SetAnchoredPosition(side.inwards * original.InsetFromEdge);
    place.SetLocalRotation(engine::Quat::Euler({0, 0, side.degrees}));

    ScrollPanelHintLayout& arrow = engine::Instantiate(original, &holder);
    arrow.Init(*m_scrollRect, side.letter);
    if (engine::RectTransform* const rect = engine::RectTransform::Of(arrow.sceneObject())) {
        rect->SetAnchorMin({0.5f, 0.5f});
        rect->SetAnchorMax({0.5f, 0.5f});
        rect->SetAnchoredPosition({});
    }
    return arrow;
}

void ScrollPanelHintArrows::ForEachArrow(void (ScrollPanelHintLayout::*operation)()) {
    for (const auto& arrow : {LeftArrow, RightArrow, TopArrow, BottomArrow}) {
        // An axis that doesn't scroll has no arrows.
        if (arrow) (*arrow.*operation)();
    }
}

void ScrollPanelHintArrows::Hide() {
    m_hiddenByRequest = true;
    ForEachArrow(&ScrollPanelHintLayout::HideImmediate);
}

// --- Following the view

void ScrollPanelHintArrows::Refresh() {
    if (!m_scrollRect || !m_scrollRect->Content()) return;
    m_scrollRect->SetNormalizedPosition(m_scrollRect->NormalizedPosition());  // stops it, but lets it spring back
    // Setting the position may already have led to OnScrolled with the old limits, so the arrows
    // are judged again once the new ones are known.
    CalculateScrollingLimits();
    RefreshArrowVis();
}

void ScrollPanelHintArrows::CalculateScrollingLimits() {
    constexpr float c_pixelError = 0.1f;
    const engine::RectTransform& content = *m_scrollRect->Content();
    const engine::Rect view = m_scrollRect->rectTransform().GetRect(), whole = content.GetRect();
    m_lastKnownContentSize = content.SizeDelta();
    const engine::Vec2 start{content.Pivot().x * m_lastKnownContentSize.x,
                             (1 - content.Pivot().y) * m_lastKnownContentSize.y};
    const float slack = static_cast<float>(DeadZone) + c_pixelError;
    // For content 500 high with its pivot at the top, a view of 200 and a DeadZone of 10, start.y
    // is 0 and slack 10.1. The limits become 289.9 and 10.1: at 0 only the bottom arrow applies,
    // at 150 both, at 300 only the top one. Content that is smaller than the view gets neither at
    // rest: a height of 100 gives -110.1 and 10.1. The horizontal limits mirror this, as x falls
    // while scrolling right.
    m_limitMin = {start.x - slack, start.y - slack + whole.height - view.height};
    m_limitMax = {start.x + slack + view.width - whole.width, start.y + slack};
}

void ScrollPanelHintArrows::RefreshArrowVis() {
    // Needs m_scrollRect, which both callers have by then.
    if (m_hiddenByMovement || m_hiddenByRequest || !m_scrollRect->Content()) return;
    const engine::Vec2 at = m_scrollRect->Content()->AnchoredPosition();
    if (LeftArrow) LeftArrow->UpdateArrowStatus(at.x < m_limitMin.x, m_beingReset);
    if (RightArrow) RightArrow->UpdateArrowStatus(at.x > m_limitMax.x, m_beingReset);
    if (TopArrow) TopArrow->UpdateArrowStatus(at.y > m_limitMax.y, m_beingReset);
    if (BottomArrow) BottomArrow->UpdateArrowStatus(at.y < m_limitMin.y, m_beingReset);
}

void ScrollPanelHintArrows::OnScrolled(engine::Vec2 position) {
    if (!m_hiddenByMovement && HideOnMove && engine::Input::PointerHeld()) {
        // From here RefreshArrowVis leaves the arrows to their fade, until InitOrReset clears the
        // flag. Movement without the pointer held doesn't hide them.
        m_hiddenByMovement = true;
        ForEachArrow(&ScrollPanelHintLayout::StartFadeOut);
    }
    if (position != m_lastKnownScrollPos) RefreshArrowVis();
    m_lastKnownScrollPos = position;
}

void ScrollPanelHintArrows::OnUpdate() {
    constexpr int c_framesBetweenLooks = 29;
    // A changed content size is noticed within 29 frames, about half a second at 60 frames a
    // second.
    if (engine::Clock::FrameCount() % c_framesBetweenLooks != 0 || !m_scrollRect || !m_scrollRect->Content()) return;
    if (m_scrollRect->Content()->SizeDelta() != m_lastKnownContentSize) Refresh();
}

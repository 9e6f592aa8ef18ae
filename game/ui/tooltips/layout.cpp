/*
 * Opens, places and closes a tooltip bubble, and keeps a process-wide record through which
 * tooltips close or block one another. Initialise, or else the first Show or OnStarted, runs
 * Init_Internal, which hides the object and subscribes to the button. Show enters the tooltip in
 * the record and activates the object; the next OnUpdate lays it out. Hide leaves the record at
 * once but lets the tween run back, and OnUpdate deactivates the object when that has ended. So a
 * tooltip is either closed, m_currentlyShown or m_hiding, never two of them.
 */
#include "game/ui/tooltips/layout.h"

#include <algorithm>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/image.h"
#include "engine/device/input.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"

namespace {

// One that was destroyed counts as closed.
struct OpenTooltips {
    // The one that gives way: Show hides it before the next takes its place.
    engine::Ref<UIToolTipLayout> passive;
    // While one is in here, MayShow turns down every tooltip, so Show never adds a second.
    std::vector<engine::Ref<UIToolTipLayout>> blocking;
};

}  // namespace

const engine::EnumTable& EnumTableOf(UIToolTipLayout::AnchorTypes) {
    // The numbers must follow the order of the enumerators, which also index c_anchors in
    // SetupAnchorsAndPositions.
    static constexpr engine::EnumMember members[] = {
        {"Left", 0}, {"Right", 1}, {"Top", 2}, {"Bottom", 3}, {"Center", 4}};
    static constexpr engine::EnumTable table{"AnchorTypes", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UIToolTipLayout::ExpansionTypes) {
    // Same order as the rows of growths in SetupAnchorsAndPositions; a new direction needs a row
    // there, too.
    static constexpr engine::EnumMember members[] = {{"Left", 0}, {"Right", 1}, {"Up", 2}, {"Down", 3}};
    static constexpr engine::EnumTable table{"ExpansionTypes", members};
    return table;
}

const engine::EnumTable& EnumTableOf(UIToolTipLayout::TriggerTypes) {
    static constexpr engine::EnumMember members[] = {{"OnButtonClick", 0},
                                                     {"Manual", 1},
                                                     {"OnEnabled", 2},
                                                     {"OnButtonClick_Enabled", 3},
                                                     {"OnButtonClick_Disabled", 4}};
    static constexpr engine::EnumTable table{"TriggerTypes", members};
    return table;
}

void UIToolTipLayout::Describe(engine::TypeBuilder<UIToolTipLayout>& type) {
    type.Class<engine::Component>("UIToolTipLayout");
    // The trigger and holder rects and the two flags about other tooltips are not listed; they get
    // their values from Initialise alone.
    ENGINE_FIELDS(m_tooltipContent, m_expansion, m_trigger, m_autoPosition, m_anchor, m_text, m_triggerButton,
                  m_padding, m_width, m_arrow_left, m_arrow_right, m_arrow_top, m_arrow_bottom, m_slide, m_extraOffset);
    type.Operation("Show", &UIToolTipLayout::Show);
    type.Operation("Hide", &UIToolTipLayout::Hide);
}

// --- Setting up

void UIToolTipLayout::Initialise(TriggerTypes trigger, ExpansionTypes direction, AnchorTypes anchor, float slide,
                                 engine::Vec2 positionalOffset, engine::Ref<UIButton_Base> triggerButton,
                                 float textWidth, engine::Ref<engine::Transform> triggerRect,
                                 engine::Ref<engine::Transform> holderRect, bool blockOtherTooltips,
                                 bool hideForOtherTooltips) {
    // Must come before the assignments: TriggerEvent finds the event through the old trigger and
    // button, and with the new ones the old subscription would stay behind.
    StopListening();
    m_trigger = trigger;
    m_expansion = direction;
    m_anchor = anchor;
    m_slide = slide;
    m_extraOffset = positionalOffset;
    m_triggerButton = triggerButton;
    m_width = textWidth;
    m_triggerRect = triggerRect;
    m_holderRect = holderRect;
    m_blockOtherTooltips = blockOtherTooltips;
    m_hideForOtherTooltips = hideForOtherTooltips;
    Init_Internal();
}

void UIToolTipLayout::Init_Internal() {
    m_initialised = true;
    m_tweener = GetComponent<Tweener>();
    if (m_tweener) m_tweener->Reset();
    // Takes a tooltip that is initialised again while open out of the shared record. It also sets
    // m_hiding, which has to be cleared before SetActive, or OnDisabled would take this for an
    // interrupted hide.
    CountAsClosed();
    m_hiding = false;
    sceneObject().SetActive(false);

    // Without its button it can only be opened by a call to Show. As Manual it also no longer
    // closes on a press or when its page is disabled.
    if (IsTriggeredByButton() && !m_triggerButton) m_trigger = TriggerTypes::Manual;
    if (engine::Event<>* const clicked = TriggerEvent()) m_listening = clicked->Add([this] { Show(); });
}

// Works by exclusion: a trigger type added later counts as a button's unless it is named here.
bool UIToolTipLayout::IsTriggeredByButton() const {
    return m_trigger != TriggerTypes::Manual && m_trigger != TriggerTypes::OnEnabled;
}

// Null when no button is involved or the button is gone. Subscribing and unsubscribing both go
// through here, so they reach the same event as long as trigger and button stay unchanged.
engine::Event<>* UIToolTipLayout::TriggerEvent() const {
    if (!IsTriggeredByButton() || !m_triggerButton) return nullptr;
    if (m_trigger == TriggerTypes::OnButtonClick_Enabled) return &m_triggerButton->onClick_Enabled();
    if (m_trigger == TriggerTypes::OnButtonClick_Disabled) return &m_triggerButton->onClick_Disabled();
    return &m_triggerButton->onClick_Any();
}

void UIToolTipLayout::StopListening() {
    if (engine::Event<>* const clicked = TriggerEvent()) clicked->Remove(std::exchange(m_listening, 0));
}

// Doesn't ask for a new layout; only Show does. The text has to be there before Show, as MayShow
// refuses an empty one.
void UIToolTipLayout::SetText(const std::string& text) {
    if (m_text) m_text->SetText(text);
}

void UIToolTipLayout::SetTweenDelay(float delay) {
    // Looked up afresh, since m_tweener is null until Init_Internal has run.
    if (auto* const tweener = GetComponent<Tweener>()) tweener->SetDelay(delay);
}

void UIToolTipLayout::OnEnabled() {
    if (m_trigger == TriggerTypes::OnEnabled) Show();
}

void UIToolTipLayout::OnStarted() {
    // Show may have come first. A second Init_Internal would close what it opened and subscribe to
    // the button twice.
    if (!m_initialised) Init_Internal();
}

// --- Showing and hiding

bool UIToolTipLayout::IsTweening() const {
    return m_tweener && m_tweener->IsTweening();
}

// Refuses while the tooltip is open or still on its way out, so repeated clicks don't restart the
// tween. References to destroyed tooltips compare equal to null and are dropped first; otherwise
// one destroyed while open would block the others for good.
bool UIToolTipLayout::MayShow() const {
    if (!m_mayShow || m_currentlyShown || m_hiding || IsTweening() || !m_text || m_text->Text().empty()) return false;
    auto& blocking = engine::ProcessState<OpenTooltips>().blocking;
    std::erase(blocking, nullptr);
    return blocking.empty();
}

void UIToolTipLayout::Show() {
    if (!m_initialised) Init_Internal();
    if (!MayShow()) return;
    auto& open = engine::ProcessState<OpenTooltips>();
    // Before this one is entered: Hide clears open.passive by way of CountAsClosed.
    if (open.passive) open.passive->Hide();
    if (m_blockOtherTooltips) open.blocking.emplace_back(this);
    if (m_hideForOtherTooltips) open.passive = this;

    // Set before the object is activated, so that an OnEnabled trigger which calls Show again is
    // turned away by MayShow.
    m_currentlyShown = true;
    m_shown.Note();
    m_layoutNextFrame = true;
    sceneObject().SetActive(true);
    if (m_tweener) m_tweener->Play(Tweener::Direction::Forward);
}

void UIToolTipLayout::Hide() {
    if (!m_currentlyShown) return;
    // Others may open from now on, while this one is still animating out.
    CountAsClosed();
    if (m_tweener) m_tweener->PlayReverse();
}

// Jumps to the end of the closing tween. The object itself stays active until the next OnUpdate
// finds m_hiding set and calls FinishHiding.
void UIToolTipLayout::SkipHide() {
    if (m_tweener) m_tweener->SkipReverse();
    if (m_currentlyShown) CountAsClosed();
}

// Leaves the record and marks the tooltip as hiding. Calling it for one that isn't in the record
// changes nothing there.
void UIToolTipLayout::CountAsClosed() {
    m_currentlyShown = false;
    m_hiding = true;
    auto& open = engine::ProcessState<OpenTooltips>();
    if (open.passive == this) open.passive = nullptr;
    std::erase(open.blocking, this);
}

void UIToolTipLayout::OnUpdate() {
    // The first update after Show only places the bubble; presses are looked at from the following
    // one on.
    if (std::exchange(m_layoutNextFrame, false)) return SetupAnchorsAndPositions();
    // The tap that opened the tooltip must not close it again while it is still going on.
    const bool isPressed = engine::Input::PointerPressed() && !m_shown.IsStillTapped();
    if (isPressed && m_trigger != TriggerTypes::Manual) Hide();
    // Without a tweener this holds in the same update in which a press called Hide.
    if (m_hiding && !IsTweening()) FinishHiding();
}

// One that was tapped open ends with its page. A lesson's stays until the lesson hides it.
void UIToolTipLayout::OnDisabled() {
    if (IsTriggeredByButton() && (m_currentlyShown || m_hiding)) SkipHide();
}

void UIToolTipLayout::FinishHiding() {
    // Cleared before SetActive, so that OnDisabled doesn't start another hide.
    m_hiding = false;
    sceneObject().SetActive(false);
    // Undoes the move below m_holderRect, so that the next layout is again relative to the
    // trigger.
    if (m_triggerRect) sceneObject().SetParent(&m_triggerRect->sceneObject());
}

// --- Where it lies

void UIToolTipLayout::SetupAnchorsAndPositions() {
    if (auto* const size = m_text->GetComponent<engine::LayoutElement>()) {
        // Widths up to 10 count as unset: -1 and 10 both give 500, while 320 stays 320.
        size->SetPreferredWidth(m_width > 10 ? m_width : DEFAULT_TOOLTIP_WIDTH);
    }
    // LateralPivot divides by the size of the content, which has to reflect the new text and width
    // by then.
    engine::CanvasUpdate::RebuildNow(*m_tooltipContent);

    engine::RectTransform& own = *engine::Ref(engine::RectTransform::Of(sceneObject()));
    if (m_autoPosition) {
        // Indexed by AnchorTypes. Minimum and maximum get the same point, so the position set
        // below is an offset from it.
        constexpr engine::Vec2 c_anchors[] = {{0, 0.5f}, {1, 0.5f}, {0.5f, 1}, {0.5f, 0}, {0.5f, 0.5f}};
        own.SetAnchorMin(c_anchors[static_cast<int>(m_anchor)]);
        own.SetAnchorMax(own.AnchorMin());
    }

    struct Growth {
        engine::Vec2 direction, pivot;
        const engine::Ref<engine::SceneObject>& arrow;
    };
    const float lateral = LateralPivot();
    // Indexed by ExpansionTypes. The pivot lies on the edge that faces the element: growing left,
    // x is 1, so the bubble's right edge is pinned and the right arrow shows.
    const Growth growths[] = {{{-1, 0}, {1, lateral}, m_arrow_right},
                              {{1, 0}, {0, lateral}, m_arrow_left},
                              {{0, 1}, {lateral, 0}, m_arrow_bottom},
                              {{0, -1}, {lateral, 1}, m_arrow_top}};
    const Growth& growth = growths[static_cast<int>(m_expansion)];
    // The chosen row is recognised by its address, so growth has to stay a reference into the
    // array.
    for (const Growth& other : growths) {
        if (other.arrow) other.arrow->SetActive(&other == &growth);
    }
    if (engine::RectTransform* const arrow = growth.arrow ? engine::RectTransform::Of(*growth.arrow) : nullptr) {
        // The arrow is anchored at the same fraction of the bubble as its pivot, so it stays at
        // the pinned point whatever the slide.
        arrow->SetAnchorMin(growth.pivot);
        arrow->SetAnchorMax(growth.pivot);
        arrow->SetAnchoredPosition({});
    }
    m_tooltipContent->SetPivot(growth.pivot);
    // With a padding of 20 and an extra offset of (0, 5), growing left gives (-20, 5).
    own.SetAnchoredPosition(growth.direction * m_padding + m_extraOffset);
    // Last, because anchors and position above are meant relative to the trigger's side of the
    // hierarchy, not to the holder.
    if (m_holderRect) sceneObject().SetParent(&m_holderRect->sceneObject());
}

// Where the arrow lies along the bubble's edge: clear of its rounded corners.
float UIToolTipLayout::LateralPivot() const {
    const auto* const image = m_tooltipContent->GetComponent<engine::Image>();
    // The left arrow is measured for all four directions.
    const engine::RectTransform* const arrow = m_arrow_left ? engine::RectTransform::Of(*m_arrow_left) : nullptr;
    const auto across = [this](const engine::Rect& rect) { return GrowsSideways() ? rect.height : rect.width; };
    const float extent = across(m_tooltipContent->GetRect());
    const bool isSliced = image && image->GetType() == engine::ImageType::Sliced && image->GetSprite();
    // Without a sliced sprite there are no corners to keep clear of, and an extent of 0 can't be
    // divided by. A slide of 0.25 then gives 0.75.
    if (!isSliced || !arrow || extent == 0) return 1 - m_slide;

    const engine::Edges border = image->GetSprite()->Border();
    // Corner plus half an arrow, as a fraction of the edge. With a border of 20, an arrow of 20
    // and an edge of 200 it is 0.15, so slides from 0 to 1 give pivots from 0.85 to 0.15.
    const float inset = ((GrowsSideways() ? border.bottom : border.left) + across(arrow->GetRect()) / 2) / extent;
    return 1 - engine::Lerp(inset, 1 - inset, std::clamp(m_slide, 0.0f, 1.0f));
}

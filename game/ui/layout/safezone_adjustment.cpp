/*
 * Moves or insets UI elements to keep them within the safe zone, and can take that back.
 * SafezoneAdjustment asks the manager at start whether its combination of modes and directions
 * applies, turns the settings' fractions into a slide and anchor changes, and remembers in
 * m_applied what it added, so that UnApplyAdjustment can subtract the same.
 * iPhoneXAdjustRectTransform handles a single fixed offset and remembers it in a similar way.
 */
#include "game/ui/layout/safezone_adjustment.h"

#include "engine/canvas/canvas.h"
#include "game/ui/layout/safezone_manager.h"

const engine::EnumTable& EnumTableOf(SafezoneAdjustment::AdjustMode) {
    // Static, because the returned reference is used after the call has ended.
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"PositionSlide", 1}, {"AnchorInset", 2}};
    static constexpr engine::EnumTable table{"AdjustMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SafezoneAdjustment::DodgeMode) {
    static constexpr engine::EnumMember members[] = {
        {"DodgeEverything", 1}, {"DodgeCorners", 2}, {"DodgeNotch", 3}, {"DodgeHomebar", 4}};
    static constexpr engine::EnumTable table{"DodgeMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SafezoneAdjustment::SlideDirection) {
    static constexpr engine::EnumMember members[] = {{"Right", 1}, {"Left", 2}, {"Up", 3}, {"Down", 4}};
    static constexpr engine::EnumTable table{"SlideDirection", members};
    return table;
}

const engine::EnumTable& EnumTableOf(SafezoneAdjustment::InsetDirection) {
    // The numbers skip 4: FromBottom is 5.
    static constexpr engine::EnumMember members[] = {
        {"FromLeft", 1}, {"FromRight", 2}, {"FromLeftAndRight", 3}, {"FromBottom", 5}};
    static constexpr engine::EnumTable table{"InsetDirection", members};
    return table;
}

void SafezoneAdjustment::Describe(engine::TypeBuilder<SafezoneAdjustment>& type) {
    type.Class<engine::CanvasComponent>("SafezoneAdjustment");
    ENGINE_FIELDS(m_adjustmentMode, m_dodgeMode, m_slideDirection, m_insetDirection, m_adjustmentScale);
}

void SafezoneAdjustment::OnStarted() {
    const engine::Ref<SafezoneManager_QM> manager = SafezoneManager_QM::Instance();
    if (!manager) return;
    const bool dodges =
        manager->SafeZonesActive() && manager->CurrentSettings()->ShouldDoAdjustment(
                                          m_adjustmentMode, m_dodgeMode, m_slideDirection, m_insetDirection);
    if (dodges) {
        ApplyAdjustment();
    } else {
        // Changes nothing unless an adjustment was applied before.
        UnApplyAdjustment();
    }
}

void SafezoneAdjustment::ApplyAdjustment() {
    const engine::Ref<SafezoneManager_QM> manager = SafezoneManager_QM::Instance();
    const engine::Canvas* const canvas = engine::Canvas::Above(sceneObject());
    // A second call while applied is turned away; otherwise the offsets would be added twice, and
    // m_applied could take back only one of them.
    if (IsAdjustmentApplied() || !manager || !manager->CurrentSettings() || !canvas) return;

    const engine::Rect screen = canvas->RootCanvas().rectTransform().GetRect();
    const Offsets insets = Insets(*manager, screen);
    // Stored with the scale already in, so a later change of scale or settings doesn't alter what
    // is taken back.
    m_applied = {Slide(*manager, screen) * m_adjustmentScale, insets.anchorMin * m_adjustmentScale,
                 insets.anchorMax * m_adjustmentScale};
    m_appliedAdjustment = m_adjustmentMode;
    Move(m_applied, 1);
}

void SafezoneAdjustment::UnApplyAdjustment() {
    if (!IsAdjustmentApplied()) return;
    m_appliedAdjustment = AdjustMode::None;
    Move(m_applied, -1);
}

// The setting is a fraction of the root canvas: 0.05 of a width of 2000 slides by 100, or by 50
// once the caller applies a scale of 0.5. Without a setting there is no slide.
engine::Vec2 SafezoneAdjustment::Slide(const SafezoneManager_QM& manager, const engine::Rect& canvas) const {
    const std::optional<float> part = manager.CurrentSettings()->GetSlideAdjustment(
        m_adjustmentMode, m_dodgeMode, m_slideDirection, manager.GetScreenAspect());
    if (!part) return {};
    switch (m_slideDirection) {
        case SlideDirection::Right:
            return {*part * canvas.width, 0};
        case SlideDirection::Left:
            return {-*part * canvas.width, 0};
        case SlideDirection::Up:
            return {0, *part * canvas.height};
        case SlideDirection::Down:
            return {0, -*part * canvas.height};
    }
    // Reached only with a value that is none of the four directions.
    return {};
}

SafezoneAdjustment::Offsets SafezoneAdjustment::Insets(const SafezoneManager_QM& manager,
                                                       const engine::Rect& canvas) const {
    const std::optional<float> part = manager.CurrentSettings()->GetAnchorAdjustment(
        m_adjustmentMode, m_dodgeMode, m_insetDirection, manager.GetScreenAspect());
    const engine::RectTransform* const parent = rectTransform().ParentRect();
    if (!part || !parent) return {};

    // Anchors are fractions of the parent, while the setting is a fraction of the screen: 0.05 of
    // 2000 is 100, and in a parent 1000 wide that is 0.1. A parent without extent gives 0 instead
    // of a division by zero.
    const auto inParent = [&](float screen, float room) { return room > 0 ? *part * screen / room : 0; };
    Offsets insets;
    if (m_insetDirection == InsetDirection::FromBottom) {
        insets.anchorMin.y = inParent(canvas.height, parent->GetRect().height);
        return insets;
    }
    const float inset = inParent(canvas.width, parent->GetRect().width);
    // FromLeftAndRight passes both tests and narrows the element from both sides; the right anchor
    // moves left, hence the minus.
    if (m_insetDirection != InsetDirection::FromRight) insets.anchorMin.x = inset;
    if (m_insetDirection != InsetDirection::FromLeft) insets.anchorMax.x = -inset;
    return insets;
}

// Adds to the present values instead of setting them, so changes made elsewhere between applying
// and taking back survive.
void SafezoneAdjustment::Move(const Offsets& offsets, float times) {
    engine::RectTransform& rect = rectTransform();
    rect.SetAnchoredPosition(rect.AnchoredPosition() + offsets.slide * times);
    rect.SetAnchorMin(rect.AnchorMin() + offsets.anchorMin * times);
    rect.SetAnchorMax(rect.AnchorMax() + offsets.anchorMax * times);
}

void iPhoneXAdjustRectTransform::Describe(engine::TypeBuilder<iPhoneXAdjustRectTransform>& type) {
    type.Class<engine::Component>("iPhoneXAdjustRectTransform");
    ENGINE_FIELDS(m_anchoredPositionOffset);
}

void iPhoneXAdjustRectTransform::UpdateRectTransform() {
    engine::RectTransform* const rect = engine::RectTransform::Of(sceneObject());
    if (!rect) return;
    const engine::Ref<SafezoneManager> manager = SafezoneManager::Instance();
    const engine::Vec2 offset = manager && manager->SafeZonesActive() ? m_anchoredPositionOffset : engine::Vec2{};
    // Moves by the difference from what was applied before, so repeated calls don't add up: an
    // offset of 30 gives +30 first, then 0, and -30 once the zones are off or the manager is gone.
    rect->SetAnchoredPosition(rect->AnchoredPosition() + offset - m_appliedOffset);
    m_appliedOffset = offset;
}

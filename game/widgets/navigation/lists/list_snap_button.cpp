/*
 * Lights the button whose section of a list is in view. Init binds a button to a list and a
 * section, and from then on each scroll event makes the button test its own section against a line
 * in the view. A button that passes lights itself and darkens the one lit before it. Two maps,
 * shared by the buttons of all lists, hold the lit button and the last button for each list. A
 * click goes the other way and hands the section's place to the callback.
 */
#include "game/widgets/navigation/lists/list_snap_button.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/canvas/button.h"
#include "engine/objects/scene.h"
#include "engine/time/routine.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/tutorial_progress.h"
#include "game/ui/text/tag.h"
#include "game/widgets/navigation/tabs/tab_look.h"
#include "game/widgets/parts.h"
#include "game/widgets/widget_surroundings.h"

namespace {

// By the instance id of their list.
struct SnapButtonsOfLists {
    // The first map lets a newly lit button find the one it must darken. The second holds the
    // button with the highest sibling index, whose section has no far end in IsInFocus.
    std::map<std::uint64_t, engine::Ref<ListSnapButton>> highlighted, last;
};

SnapButtonsOfLists& SnapButtons() {
    return engine::ProcessState<SnapButtonsOfLists>();
}

}  // namespace

void ListSnapButton::Describe(engine::TypeBuilder<ListSnapButton>& type) {
    type.Class<engine::Component>("ListSnapButton");
    ENGINE_FIELDS(m_label, m_iconImage, m_audioOnClicked, m_enableWhenSelected, m_enableWhenUnselected,
                  m_enableWhenNotSelectable);
}

void ListSnapButton::Init(const std::string& label, const std::string& sectionId, engine::Ref<engine::Sprite> icon,
                          engine::Ref<engine::ScrollView> scrollView, engine::Ref<engine::RectTransform> targetContent,
                          ClickCallback onClickCallback) {
    if (!label.empty()) {
        m_label->SetText(label);
        SetName(label);
    }
    if (!sectionId.empty()) m_sectionId = sectionId;
    if (icon && m_iconImage) m_iconImage->SetSprite(icon);

    // This has to come before the new list is stored, because the listener is removed from the
    // list that m_scrollContainer still names.
    StopListening();
    m_scrollContainer = scrollView;
    m_targetContent = targetContent;
    m_onClickCallback = std::move(onClickCallback);
    m_notificationCounter = GetComponent<UINotificationCounter>();
    StartDark();
    if (!scrollView) return;
    Listen();
    // A list seen for the first time gets an empty entry here, which the test below fills with
    // this button.
    engine::Ref<ListSnapButton>& last = SnapButtons().last[scrollView.TargetId()];
    if (!last || sceneObject().SiblingIndex() > last->sceneObject().SiblingIndex()) last = this;
}

void ListSnapButton::Listen() {
    const engine::Ref<ListSnapButton> self = this;
    m_scrollListener = m_scrollContainer->OnValueChanged().Add([self](engine::Vec2) {
        if (self) self->HighlightIfInView();
    });
    // The list can change with each Init, but the click handler and the tag are added once.
    // Without this flag, a button bound twice would answer each click twice.
    if (std::exchange(m_hearsClicks, true)) return;
    FindOrAddComponent<engine::Button>(sceneObject()).OnClick().Add([self] {
        if (self) self->OnClick();
    });
    sceneObject().AddComponent<UITag>().SetTagName(Name());
}

void ListSnapButton::StopListening() {
    if (m_scrollContainer) m_scrollContainer->OnValueChanged().Remove(m_scrollListener);
    // The entries are found by button, not by list, so this also works when there is no list any
    // more. Otherwise a later button would compare itself with one that has left the list.
    for (auto* byList : {&SnapButtons().highlighted, &SnapButtons().last}) {
        std::erase_if(*byList, [this](const auto& entry) { return entry.second == this; });
    }
}

// The buttons keep their looks and the last ones stay known. The next button to light up finds
// none to darken.
void ListSnapButton::Clear() {
    SnapButtons().highlighted.clear();
}

void ListSnapButton::OnClick() {
    if (!IsSelectable() || !m_targetContent) return;
    const engine::Scene* const scene = sceneObject().GetScene();
    const bool inStore = scene && scene->Name() == "StoreScreen";
    // What is needed after the callback is copied before it, so nothing below reads this button's
    // fields once the callback has run. A button named Gems sends "OnStoreGemsClicked".
    const std::string trigger = "OnStore" + Name() + "Clicked", sound = m_audioOnClicked;
    const engine::Vec3 section = m_targetContent->LocalPosition();
    // The content moves against the section's offset: a section at (0, -600) gives (0, 600).
    if (const ClickCallback callback = m_onClickCallback) callback({-section.x, -section.y});
    if (inStore) {
        Messaging::Dispatch(Messages::OnRequestTriggerTutorial, trigger);
        StoreNotifications::Get().ClearStoreNotifications();
    }
    AudioController::Play(sound);
}

// --- Which is lit

// The list tells nothing until it moves, so the button of its first section is lit from here.
void ListSnapButton::StartDark() {
    SetHighlighted(false);
    if (!sceneObject().IsActiveInHierarchy()) return;
    // The button is passed as a parameter, which the coroutine keeps in its own frame. A capture
    // would be gone with the lambda at the end of this statement, before the routine resumes.
    StartRoutine([](engine::Ref<ListSnapButton> self) -> engine::Routine {
        co_await engine::EndOfFrame{};
        self->HighlightIfInView();
    }(this));
}

void ListSnapButton::SetHighlighted(bool highlighted) {
    if (highlighted && IsSelectable()) {
        const engine::Ref<ListSnapButton> before =
            std::exchange(SnapButtons().highlighted[m_scrollContainer.TargetId()], this);
        // The map already names this button, and the call with false skips this block, so the
        // recursion ends after one step.
        if (before && before != this) before->SetHighlighted(false);
    }
    const TabLook look = TabLookOf(IsSelectable(), highlighted);
    ShowPart(m_enableWhenSelected, look == TabLook::Selected);
    ShowPart(m_enableWhenUnselected, look == TabLook::Unselected);
    ShowPart(m_enableWhenNotSelectable, look == TabLook::Disabled);
    if (m_label && m_label->textStyle())
        m_label->SetStyleColorIndex(m_label->textStyle()->GetStyleIndex(ColorNameOf(look)));
}

// A button out of focus returns without darkening itself. It stays lit until another one takes
// over, so a gap between sections leaves no list dark. The list is tested before its content is
// read, as OnEnabled can come before Init.
void ListSnapButton::HighlightIfInView() {
    if (!sceneObject().IsActiveInHierarchy() || !m_targetContent || !IsSelectable() || !m_scrollContainer->Content())
        return;
    if (m_scrollContainer->ScrollsVertically() && !IsInFocus(engine::Axis::Vertical)) return;
    if (m_scrollContainer->ScrollsHorizontally() && !IsInFocus(engine::Axis::Horizontal)) return;
    SetHighlighted(true);
}

bool ListSnapButton::IsInFocus(engine::Axis axis) const {
    const bool vertical = axis == engine::Axis::Vertical;
    const auto along = [&](auto vector) { return vertical ? vector.y : vector.x; };
    const auto sizeOf = [&](const engine::RectTransform& rect) {
        return vertical ? rect.GetRect().height : rect.GetRect().width;
    };
    const engine::RectTransform& content = *m_scrollContainer->Content();
    const float view = sizeOf(m_scrollContainer->Viewport()), scale = along(content.LocalScale());

    // Both count from the list's beginning: its content moves up, or to the left.
    const float normalized = m_scrollContainer->NormalizedPosition(axis);
    const float scrolled = vertical ? content.AnchoredPosition().y : -content.AnchoredPosition().x;
    const float place = vertical ? 1 - normalized : normalized;
    const float line =
        std::max(scrolled + (sizeOf(content) * scale > view ? GetFocusPoint(place) : place) * view, 0.0f);

    const float start = std::abs(along(m_targetContent->LocalPosition()));
    const bool isLast = SnapButtons().last[m_scrollContainer.TargetId()] == this;
    // A section at 600 with a size of 400 is in focus from 600 to 1000 at scale 1. The last one
    // stays in focus beyond its size, so space after it doesn't matter.
    return line >= start * scale && (isLast || line <= (start + sizeOf(*m_targetContent)) * scale);
}

float ListSnapButton::GetFocusPoint(float normScrollPos) {
    // The point rises to 0.25, rests there until 0.75, then covers the remaining 0.75 three times
    // as fast: 0.5 gives 0.25, 0.9 gives 0.7 and 1 gives 1. Both branches meet at 0.25, so the
    // line doesn't jump.
    return normScrollPos < 0.75f ? std::min(normScrollPos, 0.25f) : 0.25f + (normScrollPos - 0.75f) * 3;
}
